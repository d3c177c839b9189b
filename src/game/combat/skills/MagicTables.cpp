/*
 * Builds the raw tables of skills and enchantments from JSON. A skill's attributes pass through
 * ReadSkill, which takes the rows either from a list in the JSON or from a separate text table the
 * JSON names; both ways give the same flat layout of level, value, level, value. Enchantments pass
 * through LoadEnchantInfo and ReadChange and gather in the static enchatInfo. In both maps the
 * first definition of a name stays, so the order in which files are read matters.
 */
#include "game/combat/skills/MagicTables.h"
#include "core/text/TableText.h"
#include "engine/text/Text.h"
#include "game/combat/damage/MagicDefine.h"
#include "game/config/tables/CsvFile.h"
#include "game/config/tables/JsonTable.h"
#include <algorithm>

namespace Game {
namespace {
using Engine::Json::Kind;
using Engine::Json::Node;

constexpr std::string_view MagicFolder = "Skill/Json/";

// Flattens [[1, 100], [10, 200]] into one row. What isn't a pair counts as 0, 0.
std::vector<int> Pairs(const Node& list) {
    std::vector<int> row;
    for (const Node& pair : list.Items()) {
        // A bad pair keeps its place as 0, 0, so the row stays even in length and later pairs stay
        // aligned: [[1, 100], [7]] becomes 1, 100, 0, 0.
        const bool fits = pair.Is(Kind::List) && pair.Size() == 2;
        row.push_back(fits ? pair[0].As<int>() : 0);
        row.push_back(fits ? pair[1].As<int>() : 0);
    }
    return row;
}

// Reads "value1", whose operations change the first value of an attribute.
OneEnchantBaseInfo ReadChange(std::string_view name, const Node& operations) {
    constexpr std::size_t PrefixLength = std::string_view("value").size();

    OneEnchantBaseInfo change;
    // Names count from 1 and ValIndex from 0, so "value1" gives 0. The min is needed because
    // substr throws when it starts behind the end of a shorter name.
    change.ValIndex = Engine::Text::To<int>(name.substr(std::min(PrefixLength, name.size()))) - 1;
    for (const auto& [operation, value] : operations.Fields()) {
        // An operation that is no emSkillEnchantType becomes Nul instead of failing. Of several
        // operations the last sets the type.
        const auto type = Engine::TypeOf<emSkillEnchantType>().EnumValue(operation, /*anyCase=*/true);
        change.Type = type ? static_cast<emSkillEnchantType>(*type) : emSkillEnchantType::Nul;

        if (value.Is(Kind::Integer)) {
            // A fixed number is a row of one, while levels and values come in twos, so the length
            // of Values tells the forms apart.
            change.Values = {value.As<int>()};
        } else if (value.Is(Kind::List)) {
            // Only the kind of the entries is checked here; a list of the wrong length gets past
            // and becomes 0, 0 in Pairs.
            if (!std::ranges::all_of(value.Items(), [](const Node& pair) { return pair.Is(Kind::List); }))
                throw Engine::Error(operation + " takes a number or a list of [level, value] pairs");
            change.Values = Pairs(value);
        }
    }
    return change;
}
} // namespace

Engine::Routine DomagicTb::ToObject(Skills& SkillMagicInfo) {
    constexpr std::size_t LoadFrames = 3;

    // The parsed files are kept here because the loop below refers to them across frames, and
    // their total size is needed before the work can be divided.
    std::vector<std::pair<std::string, Node>> files;
    std::size_t skillCount = 0;
    for (const std::string& path : TableText::List(MagicFolder, ".json"))
        skillCount += files.emplace_back(path, JsonTable::Load(path)).second.Size();

    // At least 1, since fewer than three skills would otherwise give 0 and a division by zero in
    // the remainder below.
    const std::size_t skillsPerFrame = std::max<std::size_t>(skillCount / LoadFrames, 1);
    std::size_t position = 0;
    for (const auto& [path, table] : files) {
        for (const auto& [name, magics] : table.Fields()) {
            JsonTable::ReadEntry(path, name, [&] { ReadSkill(SkillMagicInfo, path, name, magics); });
            // With 900 skills a share is 300 and the routine pauses after the skills at positions
            // 0, 300 and 600, which makes four frames.
            if (position++ % skillsPerFrame == 0) co_await Engine::NextFrame();
        }
    }
}

DomagicTb::Skills DomagicTb::ToObject() {
    Skills skills;
    // LoadJson appends ".json" itself, so the ending is cut off first.
    for (const std::string& path : TableText::List(MagicFolder, ".json"))
        LoadJson(skills, path.substr(0, path.rfind('.')), /*isContent=*/false);
    return skills;
}

void DomagicTb::LoadJson(Skills& SkillMagicInfo, std::string_view FileNameOrContent, bool isContent) {
    // For a given text this is only a label for messages; nothing is opened under that name.
    const std::string file = isContent ? "a given text" : std::string(FileNameOrContent) + ".json";
    const Node table = isContent ? JsonTable::Parse(FileNameOrContent, file) : JsonTable::Load(file);
    JsonTable::ForEach(table, file, [&](const std::string& name, const Node& magics) {
        ReadSkill(SkillMagicInfo, file, name, magics);
    });
}

void DomagicTb::ReadSkill(Skills& skills, std::string_view file, const std::string& name, const Node& magics) {
    if (skills.contains(name)) {
        Logger::Error("{0}:{1} is already define !!", file, name);
        return;
    }

    // The entry exists before its attributes are read, so a skill whose attributes are all
    // rejected stays in the map with an empty list.
    std::vector<KMagicConfigInfo>& attributes = skills[name];
    JsonTable::ForEach(magics, std::string(file) + ": " + name, [&](const std::string& magic, const Node& value) {
        const int id = MagicDefine::Instance().GetIdFormString(magic);
        // An unknown attribute costs only itself; the skill keeps its others.
        if (id < 0) {
            const std::string line = JsonTable::LineOf(file, {name, magic});
            Logger::Error("{0}{1}:{2}:{3} is not valid !!", file, line, name, magic);
            return;
        }

        auto attribute =
            value.Is(Kind::List) ? GetMagicConfigInfo(value, id) : LoadMagicValInfo(value.As<std::string>(), id);
        if (attribute)
            attributes.push_back(*std::move(attribute));
        else
            Logger::Error("{0}:{1}:{2} has no values and is left out; a switch is written [1]", file, name, magic);
    });
}

std::optional<KMagicConfigInfo> DomagicTb::GetMagicConfigInfo(const Node& data, int MagicType) {
    if (data.Size() == 0) return std::nullopt;

    KMagicConfigInfo info{MagicType, {}};
    // Each item is one value of the attribute: [5, [[1, 100], [10, 200]]] gives the rows 5 and 1,
    // 100, 10, 200.
    for (const Node& row : data.Items())
        info.Values.push_back(row.Is(Kind::Integer) ? std::vector{row.As<int>()} : Pairs(row));
    return info;
}

std::optional<KMagicConfigInfo> DomagicTb::LoadMagicValInfo(std::string valPath, int MagicType) {
    // This must come before the name is joined to the folder, so that it can't lead out of it.
    if (!TableText::IsPlainName(valPath)) throw Engine::Error("\"" + valPath + "\" is not a plain file name");
    if (valPath.find(".txt") == valPath.npos) valPath += ".txt";
    const CsvFile table = CsvFile::Load("Skill/MagicVal/" + valPath, 1);
    if (table.Count() == 0) return std::nullopt;

    KMagicConfigInfo info{MagicType, {}};
    const auto& columns = table.Keys();
    const std::string& levels = columns[0];
    for (std::size_t column = 1; column < columns.size(); ++column) {
        std::vector<int>& row = info.Values.emplace_back();
        // Repeats the level before each number, as Pairs does: levels 1 and 10 beside a column of
        // 100 and 200 give 1, 100, 10, 200.
        for (int line = 0; line < table.Count(); ++line)
            if (table.Cell(line, levels))
                row.insert(row.end(), {table.Get<int>(line, levels), table.Get<int>(line, columns[column])});
    }
    return info;
}

// ---- Enchantments

DoSkillEnchantBaseInfoTb::Enchants DoSkillEnchantBaseInfoTb::enchatInfo;

const DoSkillEnchantBaseInfoTb::Enchants& DoSkillEnchantBaseInfoTb::LoadEnchantJson(std::string_view FileName) {
    const std::string file = std::string(FileName) + ".json";
    const Node table = JsonTable::Load(file);
    for (const auto& [name, entries] : table.Fields()) {
        // Reading a file again changes nothing, and a later file can't replace an enchantment
        // already read.
        if (enchatInfo.contains(name)) continue;

        std::vector<SkillEnchantBaseInfo>& list = enchatInfo[name];
        JsonTable::ForEach(entries, file + ": " + name,
                           [&](const std::string&, const Node& entry) { list.push_back(LoadEnchantInfo(entry)); });
    }
    return enchatInfo;
}

SkillEnchantBaseInfo DoSkillEnchantBaseInfoTb::LoadEnchantInfo(const Node& data) {
    // Throwing lets the caller drop this one entry and go on with the rest of the list.
    if (!data["magic"].Is(Kind::Object)) throw Engine::Error("no magic");

    SkillEnchantBaseInfo enchant{data["RelatedSkillId"].As<int>(), {}};
    for (const auto& [magic, values] : data["magic"].Fields()) {
        const int id = MagicDefine::Instance().GetIdFormString(magic);
        // Unlike in ReadSkill, an unknown attribute is passed over without a message.
        if (id < 0) continue;

        std::vector<OneEnchantBaseInfo>& changes = enchant.DicMagics[id];
        for (const auto& [name, operations] : values.Fields()) changes.push_back(ReadChange(name, operations));
    }
    return enchant;
}
} // namespace Game
