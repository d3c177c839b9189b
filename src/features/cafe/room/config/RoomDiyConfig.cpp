/*
 * Loads the tables for furnishing a room and turns their raw text and number lists into values
 * that the game can use. RoomDiyTables::Load reads three tab files and one JSON file, and the
 * getters above it work on the rows and settings these give. The constants at the top declare what
 * the columns of the same files refer to, such as prefabs, rows of other tables, animation states
 * or texts, so a renamed column must be changed there too.
 */
#include "features/cafe/room/config/RoomDiyConfig.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/ContentNames.h"
#include "game/config/tables/CsvFile.h"
#include "game/config/tables/JsonTable.h"

REGISTER(Game::DiyObjCfg, Game::DiyThemeCfg, Game::DiyGirlActionCfg, Game::DiyGirlActionParticleCfg,
         Game::RoomDiyGridMat, Game::RoomDiyCameraPosCfg, Game::RoomDiyConfig)

// What the tables name.
namespace {
using Game::ContentNames, Game::Names;

constexpr Names SceneOrPart = Names::Part("Scenes/Room*.scene");

// Two columns take different forms, and the pattern picks the rule. A Prefab ending in ".prefab"
// names a prefab, while one without a dot names a part of a room scene. A Name such as "sofa_red"
// must have the text "item.sofa_red", the same key that ItemName builds.
const ContentNames pieces("Setting/RoomDiy/DiyObjs.txt", {{"Icon", Names::Sprite},
                                                          {"Prefab", Names::Prefab, R"(^(.+\.prefab)$)"},
                                                          {"Prefab", SceneOrPart, R"(^([^.]+)$)"},
                                                          {"DicArea", Names::Row("RoomDiy/DiyObjs.txt", "Type")},
                                                          {"DefaultShow", Names::Row("RoomDiy/DiyObjs.txt", "Index")},
                                                          {"ParentId", Names::Row("RoomDiy/DiyObjs.txt", "Index")},
                                                          {"Name", Names::Text("item.{0}"), R"(^(\w+_\w+)$)"}});
const ContentNames grids("Setting/RoomDiy/DiyConfig.json", {{"DicGridMat.*.*", Names::File("Resources/{0}")}});
// The animation columns hold pieces like "[sit,2]". The pattern takes the word between the bracket
// and the comma, here "sit", as the state's name.
const ContentNames actions(
    "Setting/RoomDiy/DiyActions.txt",
    {{"ObjIndex", Names::Row("RoomDiy/DiyObjs.txt", "Index")},
     {"PreAnimation", Names::State("Resources/Prefabs/Character/Player/AnimatorController/Player_Body/Cafe.controller"),
      R"(\[(\w+),)"},
     {"Animator", Names::State("Resources/Prefabs/Character/Player/AnimatorController/Player_Body/Cafe.controller"),
      R"(\[(\w+),)"},
     {"PostAnimation",
      Names::State("Resources/Prefabs/Character/Player/AnimatorController/Player_Body/Cafe.controller"), R"(\[(\w+),)"},
     {"Points", Names::Part("Resources/Prefabs/Room/*.prefab")}});
const ContentNames particles(
    "Setting/RoomDiy/DiyActionParticles.txt",
    {{"Path", Names::Prefab},
     {"Actions", Names::State("Resources/Prefabs/Character/Player/AnimatorController/Player_Body/Cafe.controller")},
     {"Socket", Names::Part("Resources/Prefabs/Character/*.prefab")}});
} // namespace

namespace Game {
namespace {
std::string ItemName(const std::string& stem) { return Localization::Get("item." + stem); }

std::string ItemDesc(const std::string& stem) { return Localization::Get("item." + stem + ".desc"); }

Engine::Vec2 PairOf(const std::vector<float>& numbers) {
    // A list that is too short gives the default vector instead of an error, and numbers after the
    // second are ignored.
    return numbers.size() < 2 ? Engine::Vec2() : Engine::Vec2{numbers[0], numbers[1]};
}
} // namespace

std::string DiyObjCfg::GetName() const { return ItemName(Name); }

std::string DiyObjCfg::GetDesc() const { return ItemDesc(Name); }

std::string DiyThemeCfg::GetName() const { return ItemName(Name); }

std::string DiyThemeCfg::GetDesc() const { return ItemDesc(Name); }

bool DiyGirlActionCfg::HasGirl(int id) const {
    // An entry of -1 lets every girl do the action. An empty list lets none.
    return std::ranges::any_of(Girls, [&](int girl) { return girl == -1 || girl == id; });
}

// Splits text such as "[sit,2];[stand]" into its animations: "sit" with 2 loops, and "stand" with
// the default of its type, since it has no second part.
std::vector<DiyActionAnimator> DiyGirlActionCfg::Animations() const {
    std::vector<DiyActionAnimator> all;
    for (const std::string_view piece : Engine::Text::Pieces(Animator, ";")) {
        std::string text(piece);
        std::erase_if(text, [](char c) { return c == '[' || c == ']'; });
        const auto parts = Engine::Text::Pieces(text, ",");
        // The name is copied into a string of its own, because the parts point into `text`, which
        // ends with this round of the loop.
        DiyActionAnimator& added = all.emplace_back(DiyActionAnimator{parts.empty() ? "" : std::string(parts[0])});
        if (parts.size() < 2) continue;
        const auto loops = Engine::Text::Try<float>(parts[1]);
        if (!loops)
            Logger::Error("RoomDiy: action {0} plays \"{1}\" \"{2}\" times", Id, added.name, std::string(parts[1]));
        // A count that can't be read has been logged and becomes 1, so the action still plays.
        added.loops = loops.value_or(1);
    }
    return all;
}

Engine::Vec2 RoomDiyConfig::GetGridStep() const { return PairOf(GridStep); }

Engine::Vec2 RoomDiyConfig::GetWallStep() const { return PairOf(WallStep); }

RoomDiyConfig::CellRanges RoomDiyConfig::GetBlockList(std::uint32_t id) const {
    // The keys of a JSON object are strings, so block 12 is looked up as "12".
    return DicBlocks.Get(std::to_string(id));
}

// The direction has to match exactly, in lower case; anything else throws.
SVector2 RoomDiyConfig::GetInteractiveSize(const std::string& type) {
    if (type == "up") return _up;
    if (type == "down") return _down;
    if (type == "left") return _left;
    if (type == "right") return _right;
    throw Engine::Error("参数异常");
}

RoomDiyGridMat RoomDiyConfig::GridMat(const std::string& style) const {
    const auto found = DicGridMat.Get(style);
    // The caller gets a copy, and for an unknown style a default one, which looks the same as a
    // style with nothing set.
    return found ? *found : RoomDiyGridMat();
}

void RoomDiyTables::Load() {
    // All three tab files need this layout. With another number of rows, the column names would be
    // looked for in the wrong row.
    constexpr int NamesBelow = 2; // rows above the column names
    objects = CsvFile::Load<int, DiyObjCfg>("RoomDiy/DiyObjs.txt", "Index", NamesBelow);
    actions = CsvFile::Load<int, DiyGirlActionCfg>("RoomDiy/DiyActions.txt", "Id", NamesBelow);
    particles = CsvFile::Load<int, DiyGirlActionParticleCfg>("RoomDiy/DiyActionParticles.txt", "Index", NamesBelow);
    config = LoadConfig();
}

std::shared_ptr<RoomDiyConfig> RoomDiyTables::LoadConfig() {
    // Each call fills a new object, so whoever still holds an earlier one keeps its values after a
    // reload.
    auto config = std::make_shared<RoomDiyConfig>();
    JsonTable::Fill("RoomDiy/DiyConfig.json", *config);
    return config;
}
} // namespace Game
