#pragma once
#include "config/records/Strength.h"
#include "engine/containers/OrderedMap.h"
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
    // 5, [3, 4] and [[1, 100], [10, 200]] in one flat list; anything else gives none.
    static std::vector<int> Json2Arr(const Engine::Json::Node& data);
};

struct DoEliteStrengthConfigTb {
    static Engine::OrderedMap<int, std::vector<EliteStrength>> ToObject(); // by kind of monster, the levels rising
};

struct DoFixedStrengthTb {
    static Engine::OrderedMap<int, std::shared_ptr<MonsterStrength>> ToObject();
};

struct DoVariableStrengthConfigTb {
    static Engine::OrderedMap<int, VariableStrength> ToObject();
};
} // namespace Game
