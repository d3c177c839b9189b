#include "game/config/StrengthTables.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/config/tables/JsonTable.h"

REGISTER(MonsterStrength, EliteStrength)

namespace Game {
namespace {
using Engine::Json::Kind;
using Engine::Json::Node;

constexpr std::string_view BasePath = "Skill/MonsterStrength/BaseStrength.json",
                           ElitePath = "Skill/MonsterStrength/EliteStrength.json",
                           FixedPath = "Skill/MonsterStrength/FixedStrength.json",
                           VariablePath = "Skill/MonsterStrength/VariableStrength.json";

// Throws one error that names all the missing members.
void Need(const Node& strength, std::initializer_list<std::string_view> names) {
    std::vector<std::string> missing;
    for (const std::string_view name : names)
        if (!strength[name]) missing.emplace_back(name);
    if (!missing.empty()) throw Engine::Error("no " + Engine::Text::Join(missing, ", "));
}

std::vector<int> Curve(const Node& strength, std::string_view name) {
    return DoBaseStrengthTb::Json2Arr(strength[name]);
}

std::shared_ptr<MonsterStrength> ReadStrength(const Node& node) {
    Need(node, {"HP", "ATK", "Defence", "CritRate", "AddMoveRate", "Energy"});
    auto strength = std::make_shared<MonsterStrength>();
    strength->BaseHitPoint = Curve(node, "HP");
    strength->Attack = Curve(node, "ATK");
    strength->Defence = Curve(node, "Defence");
    strength->CritRate = Curve(node, "CritRate");
    strength->AddMoveSpeedRate = Curve(node, "AddMoveRate");
    strength->ContainingEnergy = node["Energy"].As<int>();
    if (node["Break"]) strength->Break = node["Break"].As<float>();
    return strength;
}

// 1.5, or ["ATK", 1.5]
VariableStrength::Info ReadInfo(const Node& node) {
    if (node.Is(Kind::List) && node.Size() == 2) return {node[0].As<std::string>(), node[1].Or(0.0f)};
    return {"", node.Or(0.0f)};
}

template <class T>
void AddOnce(Engine::OrderedMap<int, T>& map, const std::string& id, T value) {
    if (!map.try_emplace(Engine::Text::To<int>(id), std::move(value)).second) throw Engine::Error("the id is repeated");
}
} // namespace

std::vector<int> DoBaseStrengthTb::Json2Arr(const Node& data) {
    if (data.Is(Kind::Integer)) return {data.As<int>()};
    std::vector<int> list;
    for (const Node& item : data.Items()) {
        if (item.Is(Kind::List))
            list.insert(list.end(), {item[0].As<int>(), item[1].As<int>()});
        else if (item.Is(Kind::Integer))
            list.push_back(item.As<int>());
    }
    return list;
}

void DoBaseStrengthTb::ToObject(Strengths& baseMonStrength, Engine::OrderedMap<int, std::string>& DicIdStr) {
    baseMonStrength.clear();
    DicIdStr.clear();
    Add(JsonTable::Load(BasePath), BasePath, baseMonStrength, DicIdStr);
}

void DoBaseStrengthTb::Add(const Node& table, std::string_view path, Strengths& baseMonStrength,
                           Engine::OrderedMap<int, std::string>& DicIdStr) {
    JsonTable::ForEach(table["tbBaseStrength"], path, [&](const std::string& id, const Node& value) {
        const std::string name = value.As<std::string>();
        AddOnce(DicIdStr, id, name);
        if (baseMonStrength.contains(name)) return;
        if (!table[name])
            Logger::Error("invalid strength name: {0} - {1}", path, name);
        else
            baseMonStrength[name] = ReadStrength(table[name]);
    });
}

DoEliteStrengthConfigTb::Strengths DoEliteStrengthConfigTb::ToObject() {
    Strengths strengths;
    Add(JsonTable::Load(ElitePath), ElitePath, strengths);
    return strengths;
}

void DoEliteStrengthConfigTb::Add(const Node& table, std::string_view path, Strengths& strengths) {
    JsonTable::ForEach(table, path, [&](const std::string& name, const Node& steps) {
        const int key = Engine::Text::To<int>(name);
        if (strengths.contains(key)) return Logger::Error("EliteStrength {0}:{1} is already define !!", path, name);
        std::vector<EliteStrength> list;
        for (const Node& step : steps.Items()) {
            Need(step, {"MaxLevel", "HP", "ATK"});
            list.push_back({step["MaxLevel"].As<int>(), step["HP"].Or(0.0f), step["ATK"].Or(0.0f)});
        }
        strengths[key] = std::move(list);
    });
}

Engine::OrderedMap<int, std::shared_ptr<MonsterStrength>> DoFixedStrengthTb::ToObject() {
    Engine::OrderedMap<int, std::shared_ptr<MonsterStrength>> strengths;
    JsonTable::ForEach(JsonTable::Load(FixedPath), FixedPath, [&](const std::string& id, const Node& strength) {
        AddOnce(strengths, id, ReadStrength(strength));
    });
    return strengths;
}

DoVariableStrengthConfigTb::Strengths DoVariableStrengthConfigTb::ToObject() {
    Strengths strengths;
    Add(JsonTable::Load(VariablePath), VariablePath, strengths);
    return strengths;
}

void DoVariableStrengthConfigTb::Add(const Node& table, std::string_view path, Strengths& strengths) {
    JsonTable::ForEach(table, path, [&](const std::string& id, const Node& node) {
        VariableStrength strength{ReadInfo(node["HP"]),       ReadInfo(node["ATK"]),         ReadInfo(node["Defence"]),
                                  ReadInfo(node["CritRate"]), ReadInfo(node["AddMoveRate"]), ReadInfo(node["Energy"]),
                                  ReadInfo(node["Break"])};
        if (strength.Break.value == 0) strength.Break.value = 1;
        AddOnce(strengths, id, std::move(strength));
    });
}
} // namespace Game
