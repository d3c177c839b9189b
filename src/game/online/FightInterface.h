#pragma once
#include "engine/reflect/Describe.h"
#include "engine/routine/Callback.h"
#include <cstdint>

namespace Game {
class DamageCompent;
}

namespace Online {
// The two halves of a map id, which name a row of Pvp/Levels.txt.
struct LevelKey {
    static constexpr int RoyaleId = 100; // the levels below are co-operative, those above team fights

    static LevelKey Of(std::uint32_t mapId) {
        return {static_cast<int>(mapId >> 16), static_cast<int>(mapId & 0xFFFF)};
    }

    int id = 0;
    int difficulty = 0;
};

// What scripts know of the fight.
class FightInterface {
  public:
    // Returns true if each player brings one girl instead of a squad.
    static bool IsOneGirl();
    // Lets an online client tell the room server that it has loaded the level.
    static void SetLoadingEnd();
    static bool IsInit();
    static void SetFightStartCall(const Engine::Callback<void(int)>& call);
    // A map id has the level in its upper 16 bits, and the difficulty in the lower ones.
    static std::uint32_t LevelIdxToMapId(int levelId, int difficulty);
    static void MapIdToLevelIdx(std::uint32_t mapId, int& levelId, int& difficulty);
    // On an online client, lets the scripts repair the screens.
    static void CheckUIStatus();

    DESCRIBE(FightInterface, (), IsOneGirl, SetLoadingEnd, IsInit, SetFightStartCall, LevelIdxToMapId, MapIdToLevelIdx,
             CheckUIStatus)
};

// Places to hook into the fight. The game neither calls them nor does anything in them.
struct FightEvent {
    static void OnGirlRevive(Game::DamageCompent& unit) {}

    static void OnHpChange(Game::DamageCompent& unit, int hp) {}
};
} // namespace Online
