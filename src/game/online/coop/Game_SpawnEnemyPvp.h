#pragma once
#include "game/fight/script/Game_SpawnWave.h"

// The wave of an online level. The room server runs it and records each monster; a client waits for those records and
// creates the same monsters through CallCreateEnemy. A state can have one such action.
class Game_SpawnEnemyPvp final : public Game_SpawnWave {
  public:
    // Returns where the nearest living girl of any player stands.
    static std::optional<Engine::Vec3> GetNearestMemberPos(Engine::Vec3 position);

    void OnEnter() override;
    // On a client, creates the wave's monster number `spawnIdx`, from 1, under the server's unit index.
    void CallCreateEnemy(int spawnIdx, std::uint16_t index);

    DESCRIBE(Game_SpawnEnemyPvp, (Game_SpawnWave), GetNearestMemberPos, CallCreateEnemy)

  private:
    static constexpr float MinInternalTime = 0.2f;

    void Init();
    bool SpawnNext();
    void StopTimer();
    ObjectRef CreateEnemy(std::uint16_t damageIdx);

    std::uint32_t timerId = 0;
};
