#include "app/devtools/build/TableCheck.h"
#include "app/devtools/build/NameCheck.h"
#include "app/devtools/build/TextCheck.h"
#include "core/Logger.h"
#include "core/text/TableText.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/text/Nearest.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include "engine/text/TypedValue.h"
#include "features/cafe/rhythm/GMusicLoader.h"
#include "features/cafe/room/config/RoomDiyConfig.h"
#include "game/combat/damage/MagicDefine.h"
#include "game/combat/skills/MagicTables.h"
#include "game/config/records/Bullets.h"
#include "game/config/records/Levels.h"
#include "game/config/records/Skills.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/ContentNames.h"
#include "game/config/tables/JsonTable.h"
#include "game/config/tables/TableReaders.h"
#include "game/online/coop/OnlineTagMgr.h"

namespace Game::TableCheck {
using namespace Engine;

namespace {
constexpr std::string_view MagicTexts = "Language/ignore/MagicDes.txt";

std::string folder; // the content, without a "/" behind

// Returns a file's name as a table, below Setting/, or nothing for any other file.
std::string TableOf(std::string_view file) {
    constexpr std::string_view Tables = "Setting/";
    return std::string(file.starts_with(Tables) ? file.substr(Tables.size()) : "");
}

bool Exists(const std::string& name) { return File::Exists(folder + "/" + name); }

// Reads a table's rows as the game does when it needs them.
void ReadTable(const std::string& name, const ContentTable& described) {
    if (name.ends_with(".json")) {
        Temporary record(described.record());
        JsonTable::Fill(name, described.record(), record.At());
        return;
    }

    const bool isOneOfMany = described.where.find('*') != described.where.npos;
    if (isOneOfMany && TableText::Load(name).find('\t') == std::string::npos) // notes may lie among them
        return Log::Hint(Text::Format("{0} is no table: no tab separates its columns", name));

    const CsvFile table = CsvFile::Load(name, described.rowsAboveNames);
    if (!described.key.empty()) {
        table.ReportRepeatedKeys(described.key);
        if (std::ranges::find(table.Keys(), described.key) == table.Keys().end())
            Logger::Error("{0} lacks the column \"{1}\"", name, described.key);
    }
    const std::string& first = table.Keys().empty() ? "" : table.Keys()[0];
    if (described.key.empty() && !first.empty() && !described.record().FindField(first)) // it may be for notes
        Log::Hint(Text::Format("{0}: the column \"{1}\" has no meaning here", name, first));

    const RecordReader reader(table, described.record());
    for (int row = 0; row < table.Count(); ++row) {
        Temporary record(described.record());
        reader.Read(row, record.At());
    }
}

// Checks the numbers of a table that only some screen or mode reads later. Its first row says what each column holds,
// its third one has the names. A column without a number may be for notes.
void CheckNumbers(const std::string& name) {
    const std::vector<std::string> lines = File::ReadLines(folder + "/Setting/" + name);
    if (lines.size() < 3) return;

    const std::vector<std::string> types = Text::Split(lines[0], "\t");
    const std::vector<std::string> columns = Text::Split(lines[2], "\t");
    for (std::size_t i = 0; i < std::min(types.size(), columns.size()); ++i) {
        if (types[i] != "INT" && types[i] != "FLOAT") continue;
        bool hasNumbers = false;
        std::vector<std::string> misfits;
        for (std::size_t line = 3; line < lines.size(); ++line) {
            const std::vector<std::string> cells = Text::Split(lines[line], "\t");
            const std::string cell = i < cells.size() ? Text::Trim(cells[i]) : "";
            if (cell.empty()) continue;
            const bool fits = types[i] == "INT" ? Text::Try<int>(cell).has_value() : Text::Try<float>(cell).has_value();
            hasNumbers |= fits;
            if (!fits)
                misfits.push_back(Text::Format("{0}:{1}, {2}: \"{3}\" is no number", name, line + 1, columns[i], cell));
        }
        for (const std::string& misfit : misfits) (hasNumbers ? &Log::Error : &Log::Hint)(misfit);
    }
}

void CheckSkills() {
    struct Child {
        emSkillType type;
        std::string_view table;
        bool (*exists)(int id);
    };

    static const auto bullets = FileBulletInfoReader::LoadFile();
    static const auto ranges = FileRangeDamageInfoReader::LoadFile();
    static const auto bombings = FileBombingBaseInfoReader::LoadFile();
    const Child children[] = {
        {emSkillType::emKSKILL_TYPE_BULLET, FileBulletInfoReader::FilePath,
         [](int id) { return bullets.contains(id); }},
        {emSkillType::emKSKILL_TYPE_RANGE, FileRangeDamageInfoReader::FilePath,
         [](int id) { return ranges.contains(id); }},
        {emSkillType::emKSkILL_TYPE_BOMBING, FileBombingBaseInfoReader::FilePath,
         [](int id) { return bombings.contains(id); }},
    };
    const DomagicTb::Skills magic = DomagicTb::ToObject();
    for (const auto& [id, skill] : FileFightSkillBaseInfoReader::LoadFile()) {
        if (!magic.contains(skill->ClassName))
            Logger::Error("{0}: the ClassName \"{1}\" of skill {2} is in no file of Skill/Json/",
                          FileFightSkillBaseInfoReader::FilePath, skill->ClassName, id);
        const auto child = std::ranges::find(children, skill->SkillType, &Child::type);
        if (child != std::end(children) && !child->exists(skill->ChildID))
            Logger::Error("{0}: the ChildID {1} of skill {2} is no row of {3}", FileFightSkillBaseInfoReader::FilePath,
                          skill->ChildID, id, child->table);
    }
}

void CheckMaps() {
    // Which the program treats in a special way; scripts may have others.
    static const OrderedSet<std::string> MapTypes{"Chapter", "Activity", "Online", "Club",  "SkillAutoTest",
                                                  "Gacha",   "Login",    "Main",   "NCafe", "RoomDiy"};
    for (const auto& [id, map] : FileMapBaseInfoReader::LoadFile()) {
        const std::string_view table = FileMapBaseInfoReader::FilePath;
        const bool isLevel = map->isFight() || map->isOnline(); // others may stand in their scene
        if (isLevel && !map->prefab.empty() && !Exists("Resources/Prefabs/Map/" + map->prefab))
            Logger::Error("{0}: map {1} names Prefabs/Map/{2}, which is missing", table, id, map->prefab);
        if (!MapTypes.contains(map->type) && NameCheck::IsMisspelt(MapTypes, map->type))
            Log::Hint(Text::Format("{0}: map {1} has the unknown type \"{2}\"{3}", table, id, map->type,
                                   NameCheck::Suggest(MapTypes, map->type)));
        if (isLevel && map->name().empty())
            Logger::Error("{0}: there is no text \"map.{1}.name\" for map {2}", table, map->i18n, id);
    }
}

void CheckMagicTexts() {
    const CsvFile table = CsvFile::Load(MagicTexts, 2);
    for (int row = 0; row < table.Count(); ++row)
        if (const auto name = table.Get<std::string>(row, "Name"); MagicDefine::Instance().GetIdFormString(name) < 0)
            Logger::Error("{0}:{1}: there is no effect \"{2}\"", MagicTexts, table.Line(row), name);
}

constexpr std::string_view UsualTypes[] = {"INT", "FLOAT", "STR", "BOOL", "INTARR", "FLOATARR", "STRARR", "VECTOR"};

bool IsUsualType(std::string_view type) { return std::ranges::find(UsualTypes, type) != std::end(UsualTypes); }

// Looks for misspelt words in the first row, which has a type for each column. A game may have types of its own.
void CheckTypes(const std::string& name) {
    const std::vector<std::string> lines = File::ReadLines(folder + "/Setting/" + name);
    if (lines.size() < 3) return;

    const std::vector<std::string> types = Text::Split(lines[0], "\t");
    if (std::ranges::none_of(types, IsUsualType)) return; // it has no such row
    for (const std::string& type : types)
        for (const std::string_view usual : UsualTypes)
            if (!IsUsualType(type) && type.size() == usual.size() && Text::Distance(type, usual) == 1)
                Log::Hint(Text::Format("{0}:1: there is no type \"{1}\"; did you mean \"{2}\"?", name, type, usual));
}

// Returns true if a spreadsheet may have put other signs than tabs between the types of the columns. Notes have spaces.
bool HasOtherSigns(std::string_view types) {
    return types.find_first_of("\t ") == types.npos && types.find_first_of(",;") != types.npos;
}

// Returns true if the file begins with the types of its columns, as notes don't. A spreadsheet may have put quotation
// marks around them, or other signs than tabs between them, or saved each letter as two bytes.
bool HasTypes(const std::string& name) {
    const std::vector<std::string> lines = File::ReadLines(folder + "/Setting/" + name);
    if (lines.empty()) return false;
    return std::ranges::any_of(Text::SplitAtAny(lines[0], HasOtherSigns(lines[0]) ? ",;" : "\t"), [](std::string cell) {
        std::erase_if(cell, [](char c) { return c < 'A' || c > 'Z'; });
        return IsUsualType(cell);
    });
}

// Returns true if a spreadsheet has put quotation marks around the cell, in which it doubles others. A text may have
// some of its own, and if it begins with one, the game takes the spreadsheet's off.
bool IsQuoted(std::string_view cell, bool isText) {
    if (cell.size() < 2 || !cell.starts_with('"') || !cell.ends_with('"')) return false;
    const std::string inner(cell.substr(1, cell.size() - 2));
    const bool hasDoubled = inner.find("\"\"") != inner.npos;
    if (isText && (!hasDoubled || inner.starts_with("\"\""))) return false;
    return Text::Replace(inner, "\"\"", "").find('"') == inner.npos;
}

// Tells what a spreadsheet does to a table when it saves it in its own way, and returns false then. Other words than
// names, numbers and a language's texts are notes, which may have quotation marks.
bool CheckSaving(const std::string& name, void (*log)(std::string_view)) {
    static const Text::Regex names(R"(^"[\w/.,;|:-]*"$)");
    constexpr std::string_view Unreadable = "\uFFFD"; // stands for bytes that are no character
    constexpr int NotesLine = 2;
    constexpr std::size_t TextColumn = 1;
    const bool isOfTexts = name.starts_with("Language/");
    int number = 0;
    const auto tell = [&](std::string_view problem, std::string_view cell = "") {
        log(Text::Format("{0}:{1}: ", name, number) + Text::Format(problem, cell));
        return false;
    };
    for (const std::string& line : File::ReadLines(folder + "/Setting/" + name)) {
        ++number;
        if (line.find(Unreadable) != line.npos) return tell("this isn't UTF-8; save the table with that character set");
        if (number == NotesLine) continue; // a word there may be quoted
        const std::vector<std::string> cells = Text::Split(line, "\t");
        for (std::size_t i = 0; i < cells.size(); ++i) {
            const std::string cell = Text::Trim(cells[i]);
            const bool isNote = !names.Occurs(cell) && !(isOfTexts && i == TextColumn);
            if (!isNote && IsQuoted(cell, isOfTexts && i > 0))
                return tell("{0} has quotation marks around it; save the table without any", cell);
        }
    }
    return true;
}

bool CheckTabs(const std::string& name) {
    const bool hasOthers = HasOtherSigns(File::ReadLines(folder + "/Setting/" + name)[0]);
    if (hasOthers) Logger::Error("{0}:1: there are no tabs between the columns; save the table with tabs", name);
    return !hasOthers;
}
} // namespace

bool AreSavedWell(const std::string& content, const std::vector<std::string>& files) {
    folder = content;
    bool isGood = true;
    for (const std::string& name : files)
        if (const std::string table = TableOf(name); table.ends_with(".txt") && HasTypes(table))
            isGood &= CheckTabs(table) && CheckSaving(table, &Log::Error);
    return isGood;
}

void ReadOthers(const std::vector<std::string>& files, const OrderedSet<std::string>& read) {
    for (const std::string& table : TextCheck::TablesIn(files)) LangAsset::LoadFile(table);
    RoomDiyTables().Load();
    GMusicLoader().Initialize();
    Online::OnlineTagMgr::Initialize();
    for (const ContentTable* described : ContentTable::All())
        for (const std::string& name : files)
            if (const std::string table = TableOf(name);
                NameCheck::Fits(described->where, table) && !read.contains(table))
                ReadTable(table, *described);
}

void Run(const std::string& content, const std::vector<std::string>& files, const OrderedSet<std::string>& read) {
    folder = content;
    CheckSkills();
    CheckMaps();
    CheckMagicTexts();
    TextCheck::Run(content, files);
    for (const std::string& name : files) {
        const std::string table = TableOf(name);
        if (!table.ends_with(".txt")) continue;
        const bool isRead = read.contains(table); // others may be notes
        const bool hasColumns = isRead || File::ReadText(content + "/" + name).find('\t') != std::string::npos;
        if (hasColumns && !table.starts_with("Cartoon/")) // these are scripts
            CheckSaving(table, isRead ? &Log::Error : &Log::Hint);
        CheckTypes(table);
        if (!isRead) CheckNumbers(table);
    }
}
} // namespace Game::TableCheck
