#pragma once
#include "engine/reflect/Describe.h"
#include <string>
#include <vector>

// How strong monsters are. The lists are pairs of a level and the value at it.
struct MonsterStrength {
    int ID = 0;
    std::vector<int> BaseHitPoint, Attack, Defence, CritRate, AddMoveSpeedRate;
    int ContainingEnergy = 0;
    float Break = 1;
    DESCRIBE(MonsterStrength, (), ID, BaseHitPoint, Attack, Defence, CritRate, AddMoveSpeedRate, ContainingEnergy,
             Break)
};

// Factors for elite monsters up to a level.
struct EliteStrength {
    int MaxLevel = 0;
    float HP = 1, ATK = 1;
    DESCRIBE(EliteStrength, (), MaxLevel, HP, ATK)
};

// What a level changes of its monsters' strength.
struct VariableStrength {
    struct Info {
        std::string type; // how the value counts; empty for a plain factor
        float value = 0;
    };

    Info HP, ATK, Defence, CritRate, AddMoveRate, Energy, Break;
};
