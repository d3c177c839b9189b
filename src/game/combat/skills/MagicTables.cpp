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

// [[1, 100], [10, 200]] in one flat row; what isn't a pair counts as 0, 0.
std::vector<int> Pairs(const Node& list) {
    std::vector<int> row;
    for (const Node& pair : list.Items()) {
        const bool fits = pair.Is(Kind::List) && pair.Size() == 2;
        row.push_back(fits ? pair[0].As<int>() : 0);
        row.push_back(fits ? pair[1].As<int>() : 0);
    }
    return row;
}
} // namespace

Engine::Routine DomagicTb::ToObject(Skills& SkillMagicInfo) {
    std::vector<std::pair<std::string, Node>> files;
    std::size_t skillCount = 0;
    for (const std::string& path : TableText::List(MagicFolder, ".json"))
        skillCount += files.emplace_back(path, JsonTable::Load(path)).second.Size();

    const std::size_t step = std::max<std::size_t>(skillCount / 3, 1);
    std::size_t position = 0;
    for (const auto& [path, table] : files) {
        for (const auto& [name, magics] : table.Fields()) {
            JsonTable::ReadEntry(path, name, [&] { ReadSkill(SkillMagicInfo, path, name, magics); });
            if (position++ % step == 0) co_await Engine::NextFrame();
        }
    }
}

DomagicTb::Skills DomagicTb::ToObject() {
    Skills skills;
    for (const std::string& path : TableText::List(MagicFolder, ".json"))
        LoadJson(skills, path.substr(0, path.rfind('.')), /*isContent=*/false);
    return skills;
}

void DomagicTb::LoadJson(Skills& SkillMagicInfo, std::string_view FileNameOrContent, bool isContent) {
    const std::string file = isContent ? "a given text" : std::string(FileNameOrContent) + ".json";
    const Node table = isContent ? JsonTable::Parse(FileNameOrContent, file) : JsonTable::Load(file);
    JsonTable::ForEach(table, file, [&](const std::string& name, const Node& magics) {
        ReadSkill(SkillMagicInfo, file, name, magics);
    });
}

void DomagicTb::ReadSkill(Skills& skills, std::string_view file, const std::string& name, const Node& magics) {
    if (skills.contains(name)) return Logger::Error("{0}:{1} is already define !!", file, name);
    std::vector<KMagicConfigInfo>& list = skills[name];
    JsonTable::ForEach(magics, std::string(file) + ": " + name, [&](const std::string& magic, const Node& value) {
        const int id = MagicDefine::Instance().GetIdFormString(magic);
        if (id < 0) {
            const std::string line = JsonTable::LineOf(file, {name, magic});
            return Logger::Error("{0}{1}:{2}:{3} is not valid !!", file, line, name, magic);
        }
        auto info =
            value.Is(Kind::List) ? GetMagicConfigInfo(value, id) : LoadMagicValInfo(value.As<std::string>(), id);
        if (info)
            list.push_back(*std::move(info));
        else
            Logger::Error("{0}:{1}:{2} has no values and is left out; a switch is written [1]", file, name, magic);
    });
}

std::optional<KMagicConfigInfo> DomagicTb::GetMagicConfigInfo(const Node& data, int MagicType) {
    if (data.Size() == 0) return std::nullopt;
    KMagicConfigInfo info{MagicType, {}};
    for (const Node& row : data.Items())
        info.Values.push_back(row.Is(Kind::Integer) ? std::vector{row.As<int>()} : Pairs(row));
    return info;
}

// The first column holds the levels, each further one is a row. Lines without a level don't count.
std::optional<KMagicConfigInfo> DomagicTb::LoadMagicValInfo(std::string valPath, int MagicType) {
    if (!TableText::IsPlainName(valPath)) throw Engine::Error("\"" + valPath + "\" is not a plain file name");
    if (valPath.find(".txt") == valPath.npos) valPath += ".txt";
    const CsvFile table = CsvFile::Load("Skill/MagicVal/" + valPath, 1);
    if (table.Count() == 0) return std::nullopt;
    KMagicConfigInfo info{MagicType, {}};
    const auto& keys = table.Keys();
    for (std::size_t column = 1; column < keys.size(); ++column) {
        std::vector<int>& row = info.Values.emplace_back();
        for (int line = 0; line < table.Count(); ++line)
            if (table.Cell(line, keys[0]))
                row.insert(row.end(), {table.Get<int>(line, keys[0]), table.Get<int>(line, keys[column])});
    }
    return info;
}

DoSkillEnchantBaseInfoTb::Enchants DoSkillEnchantBaseInfoTb::enchatInfo;

const DoSkillEnchantBaseInfoTb::Enchants& DoSkillEnchantBaseInfoTb::LoadEnchantJson(std::string_view FileName) {
    const std::string file = std::string(FileName) + ".json";
    const Node table = JsonTable::Load(file);
    for (const auto& [key, enchants] : table.Fields()) {
        if (enchatInfo.contains(key)) continue;
        auto& list = enchatInfo[key];
        JsonTable::ForEach(enchants, file + ": " + key,
                           [&](const std::string&, const Node& enchant) { list.push_back(LoadEnchantInfo(enchant)); });
    }
    return enchatInfo;
}

SkillEnchantBaseInfo DoSkillEnchantBaseInfoTb::LoadEnchantInfo(const Node& data) {
    if (!data["magic"].Is(Kind::Object)) throw Engine::Error("no magic");
    SkillEnchantBaseInfo enchant{data["RelatedSkillId"].As<int>(), {}};
    for (const auto& [magic, values] : data["magic"].Fields()) {
        const int id = MagicDefine::Instance().GetIdFormString(magic);
        if (id < 0) continue;
        auto& list = enchant.DicMagics[id];
        for (const auto& [name, operations] : values.Fields()) { // "value1" is the first value
            OneEnchantBaseInfo one;
            one.ValIndex =
                Engine::Text::To<int>(std::string_view(name).substr(std::min<std::size_t>(5, name.size()))) - 1;
            for (const auto& [operation, value] : operations.Fields()) {
                const auto type = Engine::TypeOf<emSkillEnchantType>().EnumValue(operation, true);
                one.Type = static_cast<emSkillEnchantType>(type.value_or(int(emSkillEnchantType::Nul)));
                if (value.Is(Kind::Integer)) one.Values = {value.As<int>()};
                if (!value.Is(Kind::List)) continue;
                if (!std::ranges::all_of(value.Items(), [](const Node& pair) { return pair.Is(Kind::List); }))
                    throw Engine::Error(operation + " takes a number or a list of [level, value] pairs");
                one.Values = Pairs(value);
            }
            list.push_back(std::move(one));
        }
    }
    return enchant;
}
} // namespace Game
