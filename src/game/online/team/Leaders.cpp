#include "game/online/team/Leaders.h"
#include "core/events/Timer.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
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
    const auto record = [=] {
        const auto& unit = girl->DamageCom();
        if (!unit || !unit->damageStatus) return;

        unit->damageStatus->DamageCastSkill().Cast(skillId, level, /*target=*/nullptr, /*position=*/std::nullopt,
                                                   /*seedOffset=*/0, /*bulletStormIdx=*/0, /*spawnPosition=*/{},
                                                   Rotation::Identity, Rotation::Identity);
    };
    Game::Timer::Add(DelaySeconds, {girl, record});
}
} // namespace Online
