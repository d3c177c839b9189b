#pragma once
#include "engine/reflect/Describe.h"
#include <array>
#include <memory>
#include <vector>

namespace Game {
class DamageStatistic;
}

namespace Online {
struct TagInfo;

// The keys of a tag's `Argument`. EGT is "at least" and LT "less than"; R compares a share, in thousandths.
DEFINE_ENUM(TagRule, int, KillMonEGT, KillMonLT, KillMonMax, KillMonMin, MakeDmgEGT, MakeDmgLT, MakeDmgREGT, MakeDmgRLT,
            MakeDmgRMax, MakeDmgRMin, SufferDmgEGT, SufferDmgLT, SufferDmgRMax, SufferDmgRMin, CastSkillEGT, RescueEGT,
            BeRescueEGT, AutoFightEGT, AutoFightREGT, FightTimeLT, FightTimeEGT, BeOppress, Alive, PartnerGirlAlive,
            count)

// One player's totals at the end of a match.
struct PlayerBaseData {
    // Fills the statics.
    static void CacheBaseData(const Game::DamageStatistic& statistics);
    // Returns the totals at a place in the room, from 0; zeros outside the list.
    static PlayerBaseData At(int i);

    // Return that player's share of all damage dealt, all damage taken and all kills; NaN if there was none.
    static float GetDmgPre(int i);
    static float GetSufPre(int i);
    static float GetKillPre(int i);

    int totalMakeDmg = 0;
    int totalSufDmg = 0;
    int totalKillMon = 0;

    static std::vector<PlayerBaseData> baseData; // in room order
    static inline int AllPlayerMakeDmg = 0;
    static inline int AllPlayerSufDmg = 0;
    static inline int AllPlayerKillMon = 0;
};

// The titles that players earn in a match: the rows of "Pvp/LevelsTag.txt" whose rules all hold for them.
class OnlineTagMgr {
  public:
    // What winning scores at the difficulties 1 to 5, in a level that names no score of its own.
    static constexpr std::array<int, 5> DifficultyScore{5000, 10000, 20000, 30000, 50000};

    // Loads the table, once in a process. A row with an unknown rule or a bad argument is logged and never awarded.
    static void Initialize();
    // Returns null for an unknown id.
    static std::shared_ptr<TagInfo> GetTagInfoById(int tagId);
    // Awards every player her tags, the lowest `Rarity` first.
    static void StatisticsTag();

    DESCRIBE(OnlineTagMgr, (), Initialize, GetTagInfoById, StatisticsTag)
};
} // namespace Online
