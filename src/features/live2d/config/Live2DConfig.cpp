/*
 * Loads the settings of the Live2D girls from tables, a JSON file and config.txt into collections
 * shared by the whole class, and loads a table again when its file changes. SourceOf ties each
 * Table to its path, its reader and the work that follows. Initialize goes through the tables in
 * order and calls Reload with an empty path, which marks the first load; later calls pass the
 * file's path, and may set off the motions and Live2DMgr::ReloadSetting as well. Readers that go
 * row by row use ForEachRow, where a bad row is logged and the others still count.
 */
#include "features/live2d/config/Live2DConfig.h"
#include "core/Logger.h"
#include "core/events/GameEvent.h"
#include "engine/bundle/TextAsset.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Json.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/model/Live2DModel.h"
#include "game/assets/Assets.h"
#include "game/config/settings/Configure.h"
#include "game/config/tables/JsonTable.h"
#include "game/config/tables/TableReaders.h"

using namespace Engine;

namespace Game {
namespace {
// Read along with action.txt under Table::Action, so it has no entry of its own in SourceOf.
constexpr std::string_view pathSequence = "Assets/_Game/Setting/Live2D/sequence.txt";

// One row of a table whose cells have a notation of their own.
class Row {
  public:
    // Keeps only a reference to the table, which lives in ForEachRow. A Row is good for the length
    // of the callback and must not be stored.
    Row(const CsvFile& csv, int number) : table(csv), index(number) {}

    template <class T>
    T Get(std::string_view column, T otherwise = {}) const {
        return table.Get<T>(index, column, std::move(otherwise));
    }

    std::string Text(std::string_view column) const { return Get<std::string>(column); }

    // Only 1 sets a flag; 0, 2 or -1 all read as false.
    bool Flag(std::string_view column) const { return Get<int>(column) == 1; }

    // Calls read(cell), unless the cell is empty. What it throws gets the column's name.
    void Read(std::string_view column, const auto& read) const {
        // A column that the table lacks is treated like an empty cell. In both cases read isn't
        // called, and the field keeps the default of its record.
        const std::string_view cell = table.Cell(index, column).value_or("");
        if (cell.empty()) return;
        try {
            read(cell);
        } catch (const std::exception& error) {
            // The error gains its place in two steps: the column and cell here, the file and line
            // in ForEachRow. A region with three numbers ends up in the log as the path and line,
            // then: region, "[1,2,3]": a region has four numbers.
            throw Error(Text::Format("{0}, \"{1}\": {2}", column, Parser::Excerpt(cell), error.what()));
        }
    }

  private:
    const CsvFile& table;
    int index;
};

// Calls read(row) for every row of a table. `header` counts the lines above the columns' names. An error is logged with
// its place and costs the row.
void ForEachRow(std::string_view path, int header, const auto& read) {
    // Loading stands outside the try below, so an error about the table as a whole goes to the
    // caller, while an error in a row stays in the loop.
    const CsvFile table = CsvFile::Load(path, header);
    for (int i = 0; i < table.Count(); ++i) {
        try {
            read(table, Row(table, i));
        } catch (const std::exception& error) {
            Logger::Error("{0}:{1}, {2}", path, table.Line(i), error.what());
        }
    }
}

// Returns the items of "[1,2]" or "night,22".
std::vector<std::string> Items(std::string_view text) { return Text::SplitAtAny(text, "[],", Text::Empty::Drop); }
} // namespace

// Where a table comes from, and what must be read again after it.
struct Live2DConfig::Source {
    // The work after a table is read. The two IfChanged kinds do nothing on the first load, as
    // Initialize reads Motions itself, after the tables that ask for it. Settings calls
    // Live2DMgr::ReloadSetting on the first load too. Unhandled reads the table anew but then logs
    // that nothing else took up the change.
    enum Then { Nothing, MotionsIfChanged, SettingsIfChanged, Settings, Unhandled };

    std::string_view path;
    void (*read)();
    Then then = Nothing;
};

const Live2DConfig::Source& Live2DConfig::SourceOf(Table table) {
    // The entries stand in the order of Table's enumerators, since the enumerator's value is the
    // index. Texts, effects, replacements, fakes, blurs and shader effects have to stay before the
    // motions, because on the first load nothing reads the motions again after them.
    static constexpr Source sources[] = {
        {"Assets/_Game/Setting/Live2D/action.txt", [] { ReadActions(), ReadSequences(); }, Source::Settings},
        {"Assets/_Game/Setting/Live2D/ui_pos.txt", &ReadUIPos, Source::Settings},
        {"Assets/_Game/Setting/Live2D/texts.txt", &ReadTexts, Source::MotionsIfChanged},
        {"Assets/_Game/Setting/Live2D/effects.txt", &ReadById<&effects, Table::Effects>, Source::MotionsIfChanged},
        {"Assets/_Game/Setting/Live2D/replace.txt", &ReadById<&replaces, Table::Replaces>, Source::MotionsIfChanged},
        {"Assets/_Game/Setting/Live2D/fake.txt", &ReadById<&fakes, Table::Fakes>, Source::MotionsIfChanged},
        {"Assets/_Game/Setting/Live2D/blur.txt", &ReadById<&blurs, Table::Blurs>, Source::MotionsIfChanged},
        {"Assets/_Game/Setting/Live2D/harmonic.txt", &ReadList<&harmonics, Table::Harmonic, 1>, Source::Settings},
        {"Assets/_Game/Setting/Live2D/shader_effect.txt", &ReadById<&shaderEffects, Table::ShaderEffect>,
         Source::MotionsIfChanged},
        {"Assets/_Game/Setting/Live2D/paopao_effect.txt", &ReadPaopao, Source::Settings},
        {"Assets/_Game/Setting/Live2D/look_at.txt", &ReadList<&lookats, Table::LookAt, 2>, Source::Unhandled},
        {"Assets/_Game/Setting/Live2D/bodyeffect.txt", &ReadList<&bodyEffect, Table::BodyEffect, 2>, Source::Unhandled},
        {"Assets/_Game/Setting/Live2D/cartoon.txt", &ReadList<&l2dCartoons, Table::Cartoon, 2>},
        {"Assets/_Game/Setting/Live2D/l2dGyroscope.txt", &ReadList<&gyroscopes, Table::Gyroscope, 2>},
        {"Assets/_Game/Setting/Live2D/l2d_Controller.txt", &ReadController},
        {"Assets/_Game/Setting/Live2D/motions.txt", &ReadMotions, Source::SettingsIfChanged},
        {"Assets/_Game/Setting/Live2D/game/game.txt", &ReadList<&games, Table::Game, 1>},
        {"Assets/_Game/Setting/Live2D/game/punish.txt", &ReadById<&punishs, Table::Punish>},
        {"Assets/_Game/Setting/Live2D/game/15_20.txt", &ReadList<&game1520, Table::Game15_20, 1>},
        {"Assets/_Game/Setting/Live2D/mouth.txt", &ReadMouths},
        {"Assets/_Game/Setting/Audio/voice_live2d.txt", &ReadVoices},
        {"Assets/_Game/Setting/Live2D/ui_l2dcard_adapter.txt", &ReadById<&L2dCardAdps, Table::L2dCardAdp, 2>},
        {"Assets/_Game/Setting/Live2D/2d_animation.txt", &Read2DAnimation},
        {"Assets/_Game/Setting/Live2D/Cloth.txt", &ReadCloth}};
    // Catches an entry that was forgotten, but not two that changed places: a wrong order would
    // compile and give a table the path and reader of another.
    static_assert(std::size(sources) == static_cast<std::size_t>(Table::Count));
    return sources[static_cast<std::size_t>(table)];
}

template <class Reader>
void Live2DConfig::DescribeMembers(Reader& d) {
    using Self = Live2DConfig;
    MEMBERS(Self, motions, uipos, actions, sequences, texts, effects, replaces, fakes, blurs, gyroscopes, harmonics,
            loops, punishs, games, game1520, shaderEffects, paopaoEffects, lookats, bodyEffect, l2dCartoons,
            l2dControllers, UIMainIdles, l2dMouths, l2dMotionVoices, L2dCardAdps, ClothCfg)
    MEMBERS(Self, loop_main_normal_audio_weight, loop_main_audio_cd, maskConfigs, Initialize, Clear, ReloadLoopType,
            InitEncrypt, OnLanguageReload, GetTextTexture, GetEffets, GetReplace, GetFake, GetBlur, GetShaderEffect,
            GetPunishInfo, GetMotionVoice, GetClothCfg, GetGame1520Info, GetGameConfig, HasGame1520, GetHarmonics,
            GetLive2DGyroscope, IsMadeWith2DAnimation)
    MEMBERS(Self, GetMotionCfg, GetMotionCfgs, GetActions, GetSequence, GetMotion, IsSequence, GetLoopType, GetUIPos,
            GetLive2DMouths, GetL2dMaterialEffect, GetPaopaoEffect, GetL2dCardAdp, AddMaskConfig, GetMaskConfigByName,
            BuiltinLoadAssetAtPath)
    d.Constant("ResRoot", ResRoot);

    // Each table by the names that scripts use: its path, and the function that reads it anew.
#define TABLE(table, pathName, reloadName)                                                                             \
    d.Constant(pathName, SourceOf(Table::table).path);                                                                 \
    d.Member(reloadName, &Self::ReloadFromScript<Table::table>);
    // The script names are written out because they don't follow from the enumerator: Gyroscope
    // goes by "ReloadCard" and BodyEffect by "ReloadMaterialEffect". A script that uses a name
    // breaks when it changes here. The path comes from SourceOf, so scripts and readers can't
    // drift apart.
    TABLE(Action, "PathAction", "ReloadSetting")
    TABLE(UIPos, "PathUIPos", "ReloadUIPos")
    TABLE(Texts, "PathTexts", "ReloadTexts")
    TABLE(Effects, "PathEffects", "ReloadEffects")
    TABLE(Replaces, "PathReplaces", "ReloadReplaces")
    TABLE(Fakes, "PathFakes", "ReloadFake")
    TABLE(Blurs, "PathBlurs", "ReloadBlur")
    TABLE(Harmonic, "PathHarmonic", "ReloadHarmonic")
    TABLE(ShaderEffect, "PathShaderEffect", "ReloadShaderEffect")
    TABLE(PaopaoEffect, "PathPaopaoEffect", "ReloadPaopaoEffect")
    TABLE(LookAt, "PathLookAt", "ReloadLookAt")
    TABLE(BodyEffect, "PathBodyEffect", "ReloadMaterialEffect")
    TABLE(Cartoon, "PathCartoon", "ReloadCartoonCfg")
    TABLE(Gyroscope, "PathGyroscope", "ReloadCard")
    TABLE(Controller, "PathController", "ReloadController")
    TABLE(Motions, "PathMotions", "ReloadMotions")
    TABLE(Game, "PathGame", "ReloadGame")
    TABLE(Punish, "PathPunish", "ReloadPunish")
    TABLE(Game15_20, "PathGame15_20", "ReloadGame1520")
    TABLE(Mouth, "PathMouth", "ReloadMouthConfig")
    TABLE(MotionVoice, "PathMotionVoice", "ReloadMotionVoice")
    TABLE(L2dCardAdp, "PathL2dCardAdp", "ReloadL2dCardAdp")
    TABLE(Animation2D, "Path2DAnimation", "Reload2DAnimationConfig")
    TABLE(ClothCfg, "PathClothCfg", "ReloadClothCfg")
#undef TABLE
    d.Constant("PathSequence", pathSequence);
}

REGISTER(Live2DConfig, Live2DConfig::MaskConfig)

void Live2DConfig::Initialize() {
    ReloadLoopType();
    // A new enumerator before Count is loaded and watched without a change here, once SourceOf has
    // its entry.
    for (int i = 0; i < static_cast<int>(Table::Count); ++i) {
        const auto table = static_cast<Table>(i);
        FileModifyListenter::Register(SourceOf(table).path, [table](const std::string& path) { Reload(table, path); });
        // The empty path tells Reload that this is the first load, not a change.
        Reload(table, "");
    }
    InitEncrypt();
    // Taken off before it is added, so that running Initialize again doesn't leave the handler
    // registered twice.
    GlobalEvent::RemoveLuaEvent(eEventName::OnLanguageReload, &Live2DConfig::OnLanguageReload);
    GlobalEvent::AddLuaEvent(eEventName::OnLanguageReload, &Live2DConfig::OnLanguageReload);
}

void Live2DConfig::Reload(Table table, const std::string& path) {
    const Source& source = SourceOf(table);
    const bool isFirst = path.empty();
    // The reader runs before any follow-up, since the motions and the manager's settings are to be
    // built on the new rows.
    source.read();
    if (source.then == Source::MotionsIfChanged && !isFirst)
        Reload(Table::Motions, std::string(SourceOf(Table::Motions).path));
    // A change of effects.txt gets here by a detour: it reloads Motions with a path, and Motions,
    // being SettingsIfChanged, then calls ReloadSetting. The effects' own call skips this line, so
    // the settings are reloaded once.
    if (source.then == Source::Settings || (source.then == Source::SettingsIfChanged && !isFirst))
        Live2DMgr::ReloadSetting();
    // The message says that a hot reload was not handled.
    if (source.then == Source::Unhandled && !isFirst) Logger::Error("未处理热加载: {0}", path);
}

void Live2DConfig::OnLanguageReload(const std::vector<Value>&) {
    // Texts depend on the language. The path is passed on purpose: with an empty one this would
    // count as a first load, and neither the motions nor the settings would follow.
    Reload(Table::Texts, std::string(SourceOf(Table::Texts).path));
}

// Most tables fill a collection of records by the columns' names alone.
template <auto* rows, Live2DConfig::Table table, int header>
void Live2DConfig::ReadById() {
    using Record = std::remove_pointer_t<decltype(rows)>::mapped_type::element_type;
    *rows = CsvFile::Load<int, Record>(SourceOf(table).path, "Id", header);
}

// Works like ReadById for collections without a key. The type of the record is taken from the
// collection that rows points to, so a new table needs only its member and an entry in SourceOf.
// The collection is replaced in one assignment: if Load throws, the old rows stay.
template <auto* rows, Live2DConfig::Table table, int header>
void Live2DConfig::ReadList() {
    using Record = std::remove_pointer_t<decltype(rows)>::value_type::element_type;
    *rows = CsvFile::Load<Record>(SourceOf(table).path, header);
}

void Live2DConfig::ReadTexts() {
    Clear();
    ReadById<&texts, Table::Texts>();
}

void Live2DConfig::ReadActions() {
    actions.clear();
    std::vector<Live2D::Action::LevelKey> levels;
    ForEachRow(SourceOf(Table::Action).path, 1, [&](const CsvFile& table, const Row& row) {
        // The level columns belong to the header and are the same for each row, so they are worked
        // out once, at the first row.
        if (levels.empty()) levels = LevelColumns(table);

        const auto action = std::make_shared<Live2D::Action>();
        action->id = row.Get<int>("id");
        // An action without a dressId keeps an empty list of suits, and ContainSuit then accepts
        // any suit.
        row.Read("dressId", [&](auto cell) { action->SetSuit(cell); });
        action->action = row.Text("action");
        row.Read("region", [&](auto cell) { action->region = std::make_shared<Live2D::Region>(cell); });
        row.Read("activate", [&](auto cell) { action->activate = Text::Split(cell, ","); });
        row.Read("dragEvent", [&](auto cell) { action->SetDragEvent(cell); });
        action->SetEventType(row.Text("eventType"));
        action->sendPointerEvent = row.Flag("sendPointerEvent");
        action->preAction = row.Text("preAction");
        action->lockLevel = row.Get<int>("lockLevel");
        action->disablePhysics = row.Flag("disablePhysics");
        action->onlyStand = row.Flag("onlyStand");
        action->dislikeMood = row.Get<int>("dislikeMood");
        action->level = row.Get<int>("level");
        // The levels are added in the order that LevelColumns found, even when the cell is empty.
        // That order matters to GetLevel: it takes the first range that fits, and falls back to
        // the first column when none does.
        for (const auto& [key, min, max] : levels)
            action->levels.push_back(std::make_shared<Live2D::Action::Level>(
                Live2D::Action::Level{min, max, Text::Split(row.Text(key), ",")}));
        // Comes last, so a row that throws in one of its cells leaves no half-read action behind.
        actions[action->id].push_back(action);
    });
}

// The columns of an action's levels are called "[1,3]".
std::vector<Live2D::Action::LevelKey> Live2DConfig::LevelColumns(const CsvFile& table) {
    std::vector<Live2D::Action::LevelKey> levels;
    for (const std::string& key : table.Keys()) {
        // Columns such as "id" or "region" are passed over in silence. Only a name in brackets is
        // taken for a range and can be reported.
        if (!key.starts_with('[') || !key.ends_with(']')) continue;
        const std::vector<std::string> range = Items(key);
        // "[4,99]" gives the items 4 and 99, hence min 4 and max 99. The whole name is kept as the
        // key, because ReadActions fetches the cell by it.
        if (range.size() == 2)
            levels.push_back({key, Text::To<int>(range[0]), Text::To<int>(range[1])});
        else
            Logger::Error("{0}: the column \"{1}\" names no two levels", table.Name(), key);
    }
    return levels;
}

void Live2DConfig::ReadSequences() {
    constexpr int MaxActionColumns = 34;
    sequences.clear();
    ForEachRow(pathSequence, 1, [](const CsvFile&, const Row& row) {
        const std::string key = row.Text("key");
        if (key.empty()) return;
        // Thrown so that ForEachRow logs the line. The sequence read earlier isn't touched.
        if (sequences.contains(key)) throw Error("the key \"" + key + "\" stands there twice; the first counts");

        const auto sequence = sequences[key] = std::make_shared<Live2D::SequenceInfo>();
        for (int i = 1; i <= MaxActionColumns; ++i) {
            const std::string column = "action" + std::to_string(i);
            // The first empty column ends the sequence: with action1, action2 and action4 filled,
            // only two steps are read. The return leaves just this row, not the table.
            if (row.Text(column).empty()) return;
            row.Read(column, [&](auto cell) { sequence->Add(cell); });
        }
    });
}

void Live2DConfig::ReadMotions() {
    motions.clear();
    ForEachRow(SourceOf(Table::Motions).path, 1, [](const CsvFile&, const Row& row) {
        const int girl = row.Get<int>("GirlId");
        const std::string name = row.Text("Name");
        // Rows without a girl or a name, such as blank lines, are skipped without a message.
        if (girl < 1 || name.empty()) return;

        const auto motion = std::make_shared<Live2D::MotionCfg>();
        using Ids = std::vector<int>;
        motion->name = name;
        motion->arrSuitIds = row.Get<Ids>("SuitId");
        motion->motion = row.Text("Motion");
        motion->sound = row.Text("Sound");
        motion->totalFrame = row.Get<float>("TotalFrame", 1);
        motion->effectIds = row.Get<Ids>("EffectIds");
        motion->closeEffectIds = row.Get<Ids>("CloseEffectIds");
        motion->textsIds = row.Get<Ids>("Texts");
        motion->replaceIds = row.Get<Ids>("ReplaceIds");
        motion->fakeIds = row.Get<Ids>("FakeIds");
        motion->blurIds = row.Get<Ids>("BlurIds");
        motion->dontBreak = row.Flag("DontBreak");
        motion->customMouth = row.Get<std::vector<std::vector<float>>>("CustomMouth");
        motion->ignorePhysic = row.Get<std::vector<float>>("IgnorePhysic");
        motion->shaderEffectIds = row.Get<Ids>("ShaderEffectIds");
        motion->SubMotion = row.Text("SubMotion");
        // Init must follow the last field, so that it works on the complete record, and it runs
        // before the motion can be found in motions.
        motion->Init();
        // One girl may have several rows of the same name, for instance for different SuitIds.
        // They are all kept, in the order of the file.
        motions[girl][name].push_back(motion);
    });
}

void Live2DConfig::ReadUIPos() {
    uipos.clear();
    ForEachRow(SourceOf(Table::UIPos).path, 2, [](const CsvFile& table, const Row& row) {
        const auto place = std::make_shared<Live2D::UIPos>();
        place->girlId = row.Get<int>("girlId");
        place->suitId = row.Get<int>("suitId");
        // Checked before the screens are read, so that the cells of a row without a girl can't
        // cause errors.
        if (place->girlId < 1) return;
        // Every column but the two keys is taken as the name of a screen. A new screen needs a new
        // column and no code; a column for another purpose has to be excluded here.
        for (const std::string& screen : table.Keys())
            if (screen != "girlId" && screen != "suitId")
                row.Read(screen, [&](auto cell) { place->AddInfo(screen, cell); });
        uipos[place->girlId].push_back(place);
    });
}

// A bubble's row is found by girl, type and suit.
static std::int64_t PaopaoKey(int girl, int type, int suit) {
    // Girl 12, type 3 and suit 45 give 120300045. The keys stay distinct as long as a type is
    // below 100 and a suit below 100000: type 100 would run into the next girl. The factors are
    // widened to 64 bits first, as 32 bits would overflow from girl 215 on.
    return std::int64_t{girl} * 10'000'000 + std::int64_t{type} * 100'000 + suit;
}

void Live2DConfig::ReadPaopao() {
    paopaoEffects.clear();
    ForEachRow(SourceOf(Table::PaopaoEffect).path, 2, [](const CsvFile&, const Row& row) {
        const auto bubble = std::make_shared<Live2D::Paopao>();
        bubble->GirlId = row.Get<int>("GirlId");
        bubble->Type = row.Get<int>("Type");
        if (bubble->GirlId < 1 || bubble->Type < 1) return;

        bubble->DeltaTime = static_cast<float>(row.Get<int>("Delta"));
        bubble->Layer = row.Get<int>("Layer");
        row.Read("Position", [&](auto cell) {
            // "[1.5,2]" gives x 1.5 and y 2. Further numbers are ignored, and z is 0.
            const auto place = Items(cell);
            if (place.size() < 2) throw Error("a place is written \"[x,y]\"");
            bubble->Position = {Text::To<float>(place[0]), Text::To<float>(place[1]), 0};
        });
        row.Read("Effects", [&](auto cell) {
            // "[a,0.5];[b,1]" gives two effects, a with 0.5 and b with 1 second. If a path is
            // repeated, the later time replaces the earlier.
            for (const std::string_view entry : Text::Pieces(cell, ";", Text::Empty::Drop)) {
                const auto parts = Items(entry);
                if (parts.size() < 2) throw Error("an effect is written \"[path,seconds]\"");
                bubble->Effect[parts[0]] = Text::To<float>(parts[1]);
            }
        });
        // DressIndex 0 is the row for suits that have none of their own, see GetPaopaoEffect. A
        // later row with the same three numbers replaces the earlier.
        paopaoEffects[PaopaoKey(bubble->GirlId, bubble->Type, row.Get<int>("DressIndex"))] = bubble;
    });
}

void Live2DConfig::ReadController() {
    l2dControllers.clear();
    constexpr std::string_view path = "Live2D/controller.json";
    // The content comes from this JSON file, not from the path in SourceOf. Without any text the
    // controllers stay empty, and Fill isn't tried.
    if (Assets::LoadText(path).empty()) return;

    // Filled apart and then moved, so an exception in Fill leaves l2dControllers empty rather than
    // half read.
    Live2D::L2dController read;
    JsonTable::Fill(path, read);
    l2dControllers = std::move(read.controList);
}

void Live2DConfig::ReadMouths() {
    l2dMouths.clear();
    ForEachRow(SourceOf(Table::Mouth).path, 2, [](const CsvFile&, const Row& row) {
        const int girl = row.Get<int>("GirlId");
        if (girl < 1) return;
        const auto mouth = std::make_shared<Live2D::L2dMouth>();
        mouth->SuitId = static_cast<float>(row.Get<int>("SuitId"));
        mouth->Param = row.Text("Param");
        mouth->Default = row.Get<float>("Default");
        mouth->isMouthOpen = row.Get<bool>("IsMouthOpen");
        mouth->Range = row.Get<std::vector<float>>("Range");
        l2dMouths[girl].push_back(mouth);
    });
}

void Live2DConfig::ReadVoices() {
    // The key is the motion's name and not a number under "Id", so ReadById doesn't fit here.
    l2dMotionVoices =
        CsvFile::Load<std::string, Live2D::L2dMotionVoice>(SourceOf(Table::MotionVoice).path, "Motion", 2);
}

// Packages have this file as an asset of its own, or among the tables.
void Live2DConfig::Read2DAnimation() {
    const std::string_view path = SourceOf(Table::Animation2D).path;
    // That the asset is missing is normal for some packages, hence no error is shown; the text is
    // then looked for among the tables.
    const auto file = Assets::Load<TextAsset>(path, Cache::Unload::Temp10, /*showError=*/false);
    const std::string text = file ? std::string(file->Text()) : Assets::LoadText(path);
    for (const std::string_view line : Text::Pieces(text, "\n")) {
        const auto parts = Text::Pieces(line, "_");
        // A line is written "girl_suit": "111_2" stands for girl 111 and suit 2. Empty lines and
        // those without exactly two numbers are skipped without a message.
        if (parts.size() != 2) continue;
        const auto girl = Text::Try<int>(parts[0]);
        const auto suit = Text::Try<int>(parts[1]);
        if (girl && suit) MadeWith2DAnimation[*girl].insert(*suit);
    }
}

// Girl 12 with suit 3 has the key 1203. A suit has to stay below 100, or it would meet another
// girl: suit 100 of girl 12 and suit 0 of girl 13 both give 1300.
constexpr int ClothKeyBase = 100;

void Live2DConfig::ReadCloth() {
    // The rows are loaded by material but are looked up by girl and suit, so they are put under a
    // new key. When several materials share a girl and suit, try_emplace keeps the one that the
    // loop meets first.
    ClothCfg.clear();
    for (const auto& [material, cloth] :
         CsvFile::Load<std::string, Live2D::L2DCloth>(SourceOf(Table::ClothCfg).path, "ClothMat", 2))
        ClothCfg.try_emplace(cloth->girlId * ClothKeyBase + cloth->suitId, cloth);
}

// Reads the numbered entries of config.txt, such as "loop_1 = [22,23,night]", which have three items each.
static void ForEachSetting(const std::string& countKey, const std::string& prefix, const auto& read) {
    const int count = Configure::Get("Live2D", countKey, 0);
    // The entries are numbered from 1 up to the count. One that is missing or too short is passed
    // over and doesn't end the loop, while entries beyond the count are never read.
    for (int i = 1; i <= count; ++i) {
        const std::string key = prefix + std::to_string(i);
        std::vector<std::string> items = Items(Configure::Get("Live2D", key));
        if (items.size() < 3) continue;
        // Splitting leaves the blanks in place: "[22, 23, night]" gives " 23", which has to become
        // "23".
        for (std::string& item : items) item = Text::Trim(item);
        Log::Guard("config.txt, Live2D, " + key, [&] { read(items); });
    }
}

void Live2DConfig::ReloadLoopType() {
    loops.clear();
    // "[22,23,night]" becomes the numbers 22 and 23 and the word "night". Items after the third
    // are ignored.
    ForEachSetting("loop_count", "loop_", [](const auto& items) {
        loops.push_back(std::make_shared<Live2D::LoopInfo>(
            Live2D::LoopInfo{Text::To<int>(items[0]), Text::To<int>(items[1]), items[2]}));
    });
    UIMainIdles.clear();
    // Here all three items are numbers, and the first may have a fraction.
    ForEachSetting("ui_main_idle_audio_count", "ui_main_idle_audio_", [](const auto& items) {
        UIMainIdles.push_back(std::make_shared<Live2D::IdleInfo>(
            Live2D::IdleInfo{Text::To<float>(items[0]), Text::To<int>(items[1]), Text::To<int>(items[2])}));
    });
    loop_main_normal_audio_weight = Configure::Get("Live2D", "ui_main_loop_normal_audio_weight", 0);
    loop_main_audio_cd = Configure::Get("Live2D", "ui_main_loop_audio_cd", 0);
}

void Live2DConfig::InitEncrypt() {
    constexpr std::string_view path = "Assets/_Game/AssetBundle/Live2D/girl111/l2d999/encrypt.txt";
    const auto mark = Assets::Load<TextAsset>(path, Cache::Unload::Temp10, /*showError=*/false);
    // A mark that loads decides by its text: exactly "1" turns IsEncrypt on, anything else off. If
    // it doesn't load although its bundle file is there, the flag goes off. If there is neither,
    // the flag keeps the value it had.
    if (mark || Assets::IsBundleFileExists(path)) Live2DMgr::IsEncrypt = mark && mark->Text() == "1";
}

Live2DConfig::Ptr<Live2D::Paopao> Live2DConfig::GetPaopaoEffect(int id, int dressId, int type) {
    // The row for this very suit comes before the one for suit 0. Mind the order: this method
    // takes the suit before the type, PaopaoKey the type before the suit, and as all are ints the
    // compiler won't notice a swap.
    const auto* own = paopaoEffects.Find(PaopaoKey(id, type, dressId));
    return own ? *own : paopaoEffects.Get(PaopaoKey(id, type, 0));
}

Live2DConfig::Ptr<Live2D::L2DCloth> Live2DConfig::GetClothCfg(int girl, int suit) {
    // Must build the key just as ReadCloth does, or no cloth is found.
    return ClothCfg.Get(girl * ClothKeyBase + suit);
}
} // namespace Game
