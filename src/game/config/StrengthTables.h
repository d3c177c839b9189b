#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/config/records/Strength.h"
#include <memory>

// The tables of monster strength, JSON files below Skill/MonsterStrength/. A broken entry is logged and left out.
namespace Engine::Json {
class Node;
}

namespace Game {
struct DoBaseStrengthTb {
    using Strengths = Engine::OrderedMap<std::string, std::shared_ptr<MonsterStrength>>;
    // By name, and the names by strength id. What the maps held before goes.
    static void ToObject(Strengths& baseMonStrength, Engine::OrderedMap<int, std::string>& DicIdStr);
    // Adds the entries of a parsed file; `path` is for messages.
    static void Add(const Engine::Json::Node& table, std::string_view path, Strengths& baseMonStrength,
                    Engine::OrderedMap<int, std::string>& DicIdStr);
    // 5, [3, 4] and [[1, 100], [10, 200]] in one flat list; anything else gives an empty list.
    static std::vector<int> Json2Arr(const Engine::Json::Node& data);
};

struct DoEliteStrengthConfigTb {
    using Strengths = Engine::OrderedMap<int, std::vector<EliteStrength>>; // by kind of monster, the levels rising
    static Strengths ToObject();
    static void Add(const Engine::Json::Node& table, std::string_view path, Strengths& strengths);
};

struct DoFixedStrengthTb {
    static Engine::OrderedMap<int, std::shared_ptr<MonsterStrength>> ToObject();
};

struct DoVariableStrengthConfigTb {
    using Strengths = Engine::OrderedMap<int, VariableStrength>;
    static Strengths ToObject();
    static void Add(const Engine::Json::Node& table, std::string_view path, Strengths& strengths);
};
} // namespace Game
