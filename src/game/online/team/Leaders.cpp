/*
 * Looks up a squad leader's controller through the player's team, and records a girl's skill casts
 * in her damage status from a timer shortly after the call.
 */
#include "game/online/team/Leaders.h"
#include "core/events/Timer.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/config/records/Bullets.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/units/DamageStatus.h"

namespace Online {
using namespace Engine;

Ref<SchoolPlayerController> LeaderOf(const RoomPlayer& player) {
    const auto& leader = player.team->leader;
    return leader ? leader->playerController : nullptr;
}

void ReplayCastOnClients(const Ref<SchoolPlayerController>& girl, int skillId, int level) {
    constexpr float DelaySeconds = 0.01f;
    // What is sent about the girl is read when the timer fires, not at the call: her random
    // offset, her rotation and her damage status, which may be missing by then. A skill without
    // bullet info is cast from her unit's own position instead of a spawn point.
    const auto record = [=] {
        const auto& unit = girl->DamageCom();
        if (!unit || !unit->damageStatus) return;

        const auto bullet = Game::DamageConfig::Instance->GetBulletBaseInfo(skillId);
        unit->damageStatus->DamageCastSkill().Cast(
            {.SkillId = skillId,
             .Level = level,
             .SeedOffset = unit->random.offset,
             .SpawnPosition = bullet ? girl->GetSpawnBulletPoint(bullet->SpawnPointIndex) : unit->CurrPostion(),
             .SpawnRotation = girl->Object()->Rotation()});
    };
    Game::Timer::Add(DelaySeconds, {girl, record});
}
} // namespace Online
