#pragma once
#include "engine/scene/SceneObject.h"
#include "online/room/StageMgr.h"

namespace Online {
// The first stage of a team fight.
class BattleTeamReadyStage : public BaseStage {
  public:
    // Spawn the squads of both teams, for a fight about kills and for one about a point.
    static void SpawnPlayer(const Engine::Ref<Engine::SceneObject>& bronPlace);
    static void OccupySpawnPlayer(const Engine::Ref<Engine::SceneObject>& bronPlace);
};
} // namespace Online
