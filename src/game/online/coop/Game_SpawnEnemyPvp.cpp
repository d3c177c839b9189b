/*
 * Spawns the wave of an online level, one monster per SpawnNext, either on a repeating timer or
 * all in one loop. On a client OnEnter only announces that it waits, and the monsters come one by
 * one through CallCreateEnemy with the server's number and unit index. Both routes end in
 * CreateEnemy, and spawnedCount tells which monster of the wave is next.
 */
#include "game/online/coop/Game_SpawnEnemyPvp.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/RoomAISync.h"
#include "game/online/coop/SyncSpawnEnemy.h"

using namespace Engine;
using namespace Game;
using Online::FightConfig, Online::RoomAISync;
REGISTER(Game_SpawnEnemyPvp)

void Game_SpawnEnemyPvp::OnEnter() {
    // The action is left unfinished, so the machine stays in this state.
    if (FightConfig::IsTestMode) return;
    if (FightConfig::IsOnlineClient()) {
        Send(RoomAISync::OnWaitServer);
        FinishAction();
        return;
    }

    StopTimer(); // of an earlier entry
    Init();
    if (internalTime > 0) {
        // An interval of 0.01 s becomes 0.2 s, which is five monsters a second.
        internalTime = std::max(internalTime, MinInternalTime);
        timerId = Timer::Add(/*delay=*/0, internalTime, {this, [this] { SpawnNext(); }});
        return;
    }

    // Zero or less means the whole wave at once. The loop ends because failed spawns are counted
    // too.
    internalTime = 0;
    while (SpawnNext()) {
    }
}

void Game_SpawnEnemyPvp::Init() {
    Game_Base::OnEnter();
    spawnedCount = 0;
    enemyLocation = PointsOf(bornPostions);
    // Without a count, each point gets one monster.
    if (enemyCount <= 0) enemyCount = static_cast<int>(enemyLocation.size());
}

// Returns false once the wave is over. A monster that cannot be spawned counts all the same, but is not recorded.
bool Game_SpawnEnemyPvp::SpawnNext() {
    if (!enemyLocation.empty() && !gameMode->isGameEnded()) {
        const ObjectRef monster = CreateEnemy(NextServerIndex);
        ++spawnedCount;

        if (const auto unit = monster ? monster->Get<SchoolBaseController>() : nullptr;
            unit && FightConfig::IsServer()) {
            const int stateId = gameMode->roomAISync ? gameMode->roomAISync->StateToStateId(State()) : 0;
            // The count has already been raised, so the first monster is recorded as number 1, as
            // CallCreateEnemy expects.
            Online::SyncSpawnEnemy::Get()->OnSpawnEnemy(stateId, spawnedCount, unit->Index());
        }
        // The last monster falls through and ends the wave in the same call.
        if (spawnedCount < enemyCount) return true;
    }

    StopTimer();
    FinishAction();
    return false;
}

// Forgets the id while deleting, so a later call cannot use the old number again.
void Game_SpawnEnemyPvp::StopTimer() { Timer::Delete(std::exchange(timerId, 0)); }

void Game_SpawnEnemyPvp::CallCreateEnemy(int spawnIdx, std::uint16_t index) {
    // A client leaves OnEnter before Init, so the first record has to prepare the points.
    if (enemyLocation.empty()) Init();
    if (spawnIdx < 1 || index == 0) {
        Logger::Error("error: monster dmgindex is null, please check server data !");
        return;
    }

    // The server's number picks the place, not the order of arrival: number 2 sets the count to 1
    // and so takes the second point, even if the first monster is still to come.
    spawnedCount = spawnIdx - 1;
    if (!gameMode->isGameEnded()) CreateEnemy(index);
}

Ref<SceneObject> Game_SpawnEnemyPvp::CreateEnemy(std::uint16_t damageIdx) {
    const ObjectRef place = NextBirthPoint();
    if (!place) return nullptr;

    const ObjectRef monster = gameMode->SpawnEnemy(enemyParams, place, BatchID.Get(), {}, damageIdx);
    if (!monster) return nullptr;

    ScheduleBirthEffect(place, /*scale=*/1);
    SetUpMonster(monster, lookAtPlayer ? GetNearestMemberPos(monster->Position()) : std::nullopt);
    return monster;
}

// Of two girls at the same distance the first one visited wins. The result is empty when nobody is
// alive.
std::optional<Vec3> Game_SpawnEnemyPvp::GetNearestMemberPos(Vec3 position) {
    const TeamMember* nearest = nullptr;
    Fight::Ins->ForeachTeamMember([&](const TeamMember& girl) {
        if (girl.IsAlive() && (!nearest || girl.GetDistance(position) < nearest->GetDistance(position)))
            nearest = &girl;
    });
    return nearest ? std::optional(nearest->Position()) : std::nullopt;
}
