#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

namespace Game {
// How the camera moves when a monster is killed, authored on a template. Times are seconds.
class GlobalLevelArgConfig : public Engine::Component {
  public:
    static Engine::Ref<GlobalLevelArgConfig> Ins;

    Engine::Curve KillMonster; // how far it moves forward
    float KillMonsterAnimationTime = 1.5f;
    Engine::Curve LastMonsterKill; // from its place to the target, at the level's last kill
    float LastMonsterKillTime = 1.6f;
    int LastMonsterKillFakeId = 0;

    static void Load(); // once a scene

    void Created() override { Ins = this; }

    void Destroyed() override {
        if (Ins == Engine::Ref(*this)) Ins = nullptr;
    }

    DESCRIBE(GlobalLevelArgConfig, (Engine::Component), Ins, KillMonster, KillMonsterAnimationTime, LastMonsterKill,
             LastMonsterKillTime, LastMonsterKillFakeId, Load)
};
} // namespace Game
