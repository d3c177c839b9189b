/*
 * Changes a unit's combat records and marks the changes with a new version. Most updates store
 * their values first and call UpdateVersion last; a special state calls it first, because its
 * entry copies Version and Order. The resets restore starting values without a new version, and
 * the effect helpers work on player controllers instead of records.
 */
#include "combat/girls/SchoolPlayerController.h"
#include "effects/EffectPool.h"
#include "fight/level/Fight.h"
#include "fight/level/GameMode.h"
#include "fight/squad/PlayerFightingData.h"
#include "fight/squad/TeamFighting.h"
#include "fight/squad/TeamMember.h"
#include "online/units/DamageStatus.h"
#include "ui/fight/UI_FightProxy.h"

namespace Online {
using namespace Engine;

namespace {
void FreeEffect(Ref<SceneObject>& effect) {
    if (effect) Game::EffectPool::Free(effect);
    // The parameter is a reference to the controller's own field, so clearing it here keeps a
    // second call from freeing the effect again.
    effect = nullptr;
}
} // namespace

void DamageStatusBreak::Update(float value, bool isDown) {
    if (breakVal == value && isBreakDown == isDown) return;
    breakVal = value;
    isBreakDown = isDown;
    UpdateVersion();
}

void DamageStatusBreak::Reset() {
    breakVal = 0;
    isBreakDown = false;
}

void DamageStatusSkills::Add(int skillId) {
    skills.push_back(skillId);
    SetSkill(skillId);
    UpdateVersion();
}

void DamageStatusSkills::SetSkill(int skillId) {
    const auto girl = DamageStatus::GirlOf(*this);
    if (!girl) return;

    const Game::PlayerFightingData& data = *girl->fightingData;
    data.tacticalSkill1->SetSkill(skillId, 1);
    // An id of 0 or below still goes into the slot above but has no cooldown to remove.
    if (skillId > 0) girl->RemoveSkillCD(skillId);
    if (data.girlInfo) Game::UI_FightProxy::SetSkill(data.girlInfo);
}

void DamageStatusSpecialState::Update(emSpecialState type, float secondsLeft, int skillId, std::uint16_t launcher) {
    // Throws std::out_of_range for a type beyond the table.
    StateInfo& state = states.at(static_cast<std::size_t>(type));
    const bool isOpen = secondsLeft > 0;
    // A state that is already open is not extended: 5 seconds followed by 3 keeps the first end
    // time, skill and launcher until a call with 0 or less closes it.
    if (state.open == isOpen) return;

    UpdateVersion();
    UpdateOrder(0);
    // Replaces the whole entry, so a closed state keeps no end time, skill or launcher from its
    // last opening.
    state = {.version = Version, .order = Order, .open = isOpen};
    if (!isOpen) return;
    state.endTime = Game::GameMode::GameTime + secondsLeft;
    state.skillId = skillId;
    state.launcher = launcher;
}

void DamageStatusRevive::Update(ReviveState newState, float rescueTime, float remainTime) {
    state = newState;
    RescueTime = rescueTime;
    RemainTime = remainTime;
    UpdateVersion();
}

void DamageStatusRevive::OnDeath() {
    isDeath = true;
    UpdateVersion();
}

void DamageStatusRevive::OnRevive() {
    isDeath = false;
    UpdateVersion();
}

void DamageStatusRevive::Reset() {
    state = ReviveState::Alive;
    isDeath = false;
    RescueTime = 0;
    RemainTime = Game::TeamFighting::MaxTeamRemainTime();
}

void DamageStatusRevive::ClearReviveEffect(SchoolPlayerController& controller) { FreeEffect(controller.IsInRescue); }

void DamageStatusRevive::ClearDeadEffect(SchoolPlayerController& controller) {
    FreeEffect(controller.DeadEffect);
    FreeEffect(controller.DeadEffect1);
}

void DamageStatusRevive::ClearPlayerAllEffect() {
    Game::Fight::Ins->ForeachTeamMember([](Game::TeamMember& member) {
        // Members without a controller have no effects to free.
        if (!member.playerController) return;
        ClearReviveEffect(*member.playerController);
        ClearDeadEffect(*member.playerController);
    });
}
} // namespace Online
