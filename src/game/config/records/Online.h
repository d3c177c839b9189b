#pragma once
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include "game/config/records/TextMap.h"
#include <string>
#include <vector>

namespace Online {
// Pvp/LevelsTag.txt
struct TagInfo {
    int TagId = 0;
    std::string Name;
    TextMap Argument;
    std::vector<int> Levels, Diffs;
    int Rarity = 0, OnlyOne = 0, Score = 0;

    // Returns true if the tag applies there. An empty list allows every level, or every difficulty.
    bool CheckLevelDiff(int level, int diff) const;

    // Returns a negative number if this tag is awarded before the other, a positive one if after it.
    int CompareTo(const TagInfo& other) const { return (Rarity > other.Rarity) - (Rarity < other.Rarity); }

    DESCRIBE(TagInfo, (), TagId, Name, Argument, Levels, Diffs, Rarity, OnlyOne, Score, CheckLevelDiff, CompareTo)
};

// EatingChicken/ItemDropConfig.txt by Type
struct DropItemRefreshConfig {
    int Type = 0;
    std::string Desc;
    float FixedIntervalTime = 0, RandomIntervalTime = 0;
    std::vector<int> RoundRandomNum;
    float PickupDistance = 0, LifeTime = 0;
    DESCRIBE(DropItemRefreshConfig, (), Type, Desc, FixedIntervalTime, RandomIntervalTime, RoundRandomNum,
             PickupDistance, LifeTime)
};

// EatingChicken/ItemDropPool.txt by ID
struct DropItemPoolConfig {
    int ID = 0;
    std::string Desc;
    int Type = 0;
    std::vector<int> GDPL;
    std::string Path;
    int Weight = 0, DisappearEffectID = 0, BoxItemID = 0, EmptyItemID = 0;
    std::string MountPoint;
    int BulletNum = 0;
    std::vector<int> DefaultScale;
    DESCRIBE(DropItemPoolConfig, (), ID, Desc, Type, GDPL, Path, Weight, DisappearEffectID, BoxItemID, EmptyItemID,
             MountPoint, BulletNum, DefaultScale)
};

// EatingChicken/ChickenScoreConfig.txt by ID
struct ChickenScoreConfig {
    int ID = 0;
    std::string Desc;
    int Type = 0;
    std::vector<int> Datas;
    int Integral = 0;
    DESCRIBE(ChickenScoreConfig, (), ID, Desc, Type, Datas, Integral)
};

// EatingChicken/ChickenTitleConfig.txt by ID
struct ChickenTitleConfig {
    int ID = 0;
    std::string Desc, Key;
    int Type = 0;
    std::vector<int> Datas;
    DESCRIBE(ChickenTitleConfig, (), ID, Desc, Key, Type, Datas)
};

// Pvp/GirlCardPos.txt
struct CardPosInfo {
    std::string TexPath, SingleOffset;
    float SingleScale = 0;
    int SingleZ = 0;
    std::string MulOffset;
    float MulScale = 0;
    int MulZ = 0;
    DESCRIBE(CardPosInfo, (), TexPath, SingleOffset, SingleScale, SingleZ, MulOffset, MulScale, MulZ)
};

// Pvp/Levels.txt
struct PvpLevelInfo {
    int Id = 0;
    std::string Name;
    int Diff = 0, Type = 0, Vigour = 0, EnemyLevel = 0, LevelTime = 0, MonsterStrength = 0, MapId = 0;
    std::string SmallPic, BigPic;
    int BaseZDL = 0, CloseLevelSuppress = 0;
    bool IsChallenge = false, CanPayRevive = false;
    int BaseScore = 0;

    bool Suppress() const { return CloseLevelSuppress == 1; }

    DESCRIBE_CLASS(PvpLevelInfo, ()) {
        MEMBERS(PvpLevelInfo, Id, Name, Diff, Type, Vigour, EnemyLevel, LevelTime, MonsterStrength, MapId, SmallPic,
                BigPic, BaseZDL, CloseLevelSuppress, IsChallenge, CanPayRevive, BaseScore)
        d.Property("Suppress", &PvpLevelInfo::Suppress);
    }
};

// Pvp/LevelsCondition.txt
struct PvpLevelCondition {
    int LevelId = 0, difficult = 0, Type = 0;
    std::string Dsc, Argument1, Argument2;

    // Returns the values of `Argument1`, a list such as "[3,60]", for the places of the text `Dsc`.
    std::vector<std::string> DscArg() const;

    DESCRIBE_CLASS(PvpLevelCondition, ()) {
        MEMBERS(PvpLevelCondition, LevelId, difficult, Type, Dsc, Argument1, Argument2)
        d.Property("DscArg", &PvpLevelCondition::DscArg);
    }
};

// Pvp/TeamFight/level_up.txt by Level
struct TeamFightConfigLevelUpExp {
    int Level = 0, Exp = 0;
    DESCRIBE(TeamFightConfigLevelUpExp, (), Level, Exp)
};

// EatingChicken/CircleShrink.txt
struct BattleGroundChangeStageGroundInfo {
    int Id = 0;
    float BeginChangeTime = 0, Range = 0, ChangeTime = 0;
    Engine::Vec3 GroundCenter;
    int DPS = 0;
    DESCRIBE(BattleGroundChangeStageGroundInfo, (), Id, BeginChangeTime, Range, ChangeTime, GroundCenter, DPS)
};
} // namespace Online
