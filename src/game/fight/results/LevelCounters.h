#pragma once
#include "game/fight/results/Kills.h"
#include <map>
#include <memory>
#include <vector>

// The numbers behind LevelAchieve, for the sources of that class.
namespace Game::LevelCounters {
using Tally = std::map<int, int>;

inline int CountOf(const Tally& tally, int key) {
    const auto found = tally.find(key);
    return found == tally.end() ? 0 : found->second;
}

// What ends with the level.
struct Running {
    struct Death {
        float time = 0;
    };

    std::vector<Death> deaths; // of all but girls, with a known killer
    int destructibleKills = 0;
    int skillKills = 0;
    Tally killsOfTemplate;
    Tally killsByAttribute, killsByProfession;   // the killer's
    Tally girlStates, monsterStates, bossStates; // by state key
    Tally castsByEnergy;
    int breaks = 0;
    int dashes = 0;
    int girlDeaths = 0;
    float lowestGirlHealth = 1;
    float pickedHealth = 0;
    int watchedDamage = 0; // on the monster that the HUD shows
    int passedWave = 0;
    std::shared_ptr<std::vector<int>> enemiesByWave;
};

// What stays until the next level begins.
struct Kept {
    int monsterKills = 0, eliteKills = 0, bossKills = 0; // by girls
    Tally killsByWeapon;
    Kills::ByAttribute killsOfAttribute{};
    int bossKillWeapon = 0;
    int longestStreak = 0;
    int challengePoints = 0;
    int bossBreaks = 0;
    int tacticalCasts = 0;
    int recoveredHitPoints = 0;
    int dropsLost = 0;                                    // picked up by others than the squad
    std::int64_t monsterHitPoints = 0, bossHitPoints = 0; // of all that have spawned
    std::uint32_t hostageHitPoints = 0;
    std::int64_t hitPointsLeft = 0, bossHitPointsLeft = 0; // at the end
};

inline Running running;
inline Kept kept;
} // namespace Game::LevelCounters
