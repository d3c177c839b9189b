// Executing a monster's skills, and the animation events that complete them.
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/machine/StateMachine.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/skills/SkillData.h"
#include "game/combat/weapons/WeaponController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/FightConfig.h"
#include "game/utils/Utils.h"

using namespace Engine;
using Game::KillingSkill;

constexpr float PacedAttackSeconds = 0.1f;

// A request is dropped, not stored, while IsCanChangeDirection is false, so a caller that needs
// the change must raise that flag first.
void SchoolAIController::SetFaceTarget(bool value) {
    if (IsCanChangeDirection) _isFaceTarget = value;
}

// A skill without an animation takes effect inside this call. One with an animation only has its
// id, position and target stored here, and its damage follows when the Notify handlers below are
// called.
void SchoolAIController::Execute(const std::string& animStateName, int skillID, Vec3 castPosition,
                                 bool bUseDefaultTar) {
    character()->patrolHomeLoc = {};
    // A zero vector stands for "no position given", so the world origin cannot be passed as a cast
    // position. The current target is used only if no target was cached before.
    const bool takesCurrentTarget = !_cachedTarget && castPosition == Vec3{} && bUseDefaultTar && _currentTarget;
    const std::string animation = animStateName.empty() ? SkillData::GetSkillAnimStateName(skillID) : animStateName;

    if (animation.empty()) {
        const ObjectRef aim = takesCurrentTarget ? _currentTarget : _cachedTarget;
        if (_isFaceTarget) character()->LookAtPawn(aim, /*bMoment=*/false);
        // CastDamage is the fallback for when KillingSkill::Cast returns false; otherwise the
        // skill would be cast twice.
        if (!KillingSkill::Cast(skillID, DamageCom().get(), /*bRemove=*/true)) CastDamage(skillID, castPosition, aim);
        SetFaceTarget(false);
        return;
    }

    // NotifyAttackEnemy and UpdatePacedAttack read these fields later, so they are set before the
    // animation starts.
    currentSkillID = skillID;
    _relesedPosition = castPosition;
    if (takesCurrentTarget) AimSkillAt(_currentTarget);
    if (bFirstLookTarget && _cachedTarget != Object()) character()->LookAtPawn(_cachedTarget, /*bMoment=*/false);

    character()->CheckAnimationState(animation);
    character()->PlayAnimation(animation);
    AllSkillLoadProps(skillID);
}

// The unit branch needs both a target and an explicit zero position. An empty optional also
// compares unequal to Vec3{}, so it leads to a cast without a unit. A target with no
// SchoolBaseController on or above it gets no cast.
void SchoolAIController::CastDamage(int skillIndex, std::optional<Vec3> castPos, const ObjectRef& target) {
    if (!target || castPos != Vec3{})
        CastAt(skillIndex, nullptr, castPos);
    else if (const UnitRef unit = target->Above<SchoolBaseController>())
        CastAt(skillIndex, unit);
}

void SchoolAIController::CastAt(int skillId, const UnitRef& target, std::optional<Vec3> position) {
    CastSkill(skillId, monLevel(), target, position);
}

bool SchoolAIController::CanActOnSelf(int skillId) {
    return HasDamageCom() && DamageCom()->CheckRelation(skillId, DamageCom().get());
}

// The parameter "more" passes bRemove as false, for an animation with further hits to come; other
// text, or none, passes true.
void SchoolAIController::NotifyAttackEnemy(std::string_view szParam) {
    if (!KillingSkill::Cast(currentSkillID, DamageCom().get(), /*bRemove=*/szParam != "more"))
        CastDamage(currentSkillID, _relesedPosition, _cachedTarget);
    SetFaceTarget(false);
}

// An empty name is a normal case and stays silent, while a name that is not in the scene is
// logged. Both give nullopt.
static std::optional<Vec3> FindCastPoint(std::string_view name) {
    if (name.empty()) return std::nullopt;
    if (const auto point = Scene::Find(name)) return point->Position();

    Game::Logger::Error("[NotifyAttackEnemyAtSkill] can not find: {0}", name);
    return std::nullopt;
}

// For example, "12,x,15;Gate" casts skills 12 and 15 at the object Gate and skips x, which is no
// number. Pieces after the second are ignored.
void SchoolAIController::NotifyAttackEnemyAtSkill(std::string_view szParams) {
    std::string_view parts[2]; // the ids, and the name of the cast point
    for (std::size_t count = 0; const std::string_view part : Text::Pieces(szParams, ";"))
        if (count < std::size(parts)) parts[count++] = part;

    const std::optional<Vec3> castPoint = FindCastPoint(parts[1]);
    for (const std::string_view id : Text::Pieces(parts[0], ","))
        if (const std::optional<int> skillId = Text::Try<int>(id)) CastListedSkill(*skillId, castPoint);
}

void SchoolAIController::CastListedSkill(int skillId, std::optional<Vec3> castPoint) {
    if (Online::FightConfig::IsOnlineClient()) RemoveSkillCD(skillId);
    if (KillingSkill::Cast(skillId, DamageCom().get(), /*bRemove=*/true)) return;

    // A cast point or a skill that may act on its own caster goes out without a target unit. The
    // stored position and target serve only the remaining skills.
    if (castPoint || CanActOnSelf(skillId))
        CastAt(skillId, nullptr, castPoint);
    else
        CastDamage(skillId, _relesedPosition, _cachedTarget);
}

// The stored name is also the switch for UpdatePacedAttack. Resetting the timer makes the first
// strike wait for a full pace.
void SchoolAIController::NotifyAttackEnemyEachFrameStart(std::string_view attackName) {
    EachFrameCheckAtackName = attackName;
    eachFrameElapsTime = 0;
    SetFaceTarget(false);
}

void SchoolAIController::UpdatePacedAttack() {
    if (EachFrameCheckAtackName.empty()) return;

    eachFrameElapsTime += Time::Delta();
    if (eachFrameElapsTime <= PacedAttackSeconds) return;
    // Subtracting the pace, rather than clearing the timer, keeps the remainder. With frames of
    // 0.06 s the timer reaches 0.12, strikes and keeps 0.02. There is at most one strike per call,
    // so after a long frame the surplus is worked off in the next calls.
    eachFrameElapsTime -= PacedAttackSeconds;

    const Ref<Animator>& animator = character()->animator();
    // The animation is checked only when a strike is due. Once another state plays, or there is no
    // animator, clearing the name ends the series until the next start event.
    if (animator && animator->Current().Is(EachFrameCheckAtackName))
        CastDamage(currentSkillID, _relesedPosition, _cachedTarget);
    else
        EachFrameCheckAtackName.clear();
}

void SchoolAIController::NotifyEnemyHideOrShowWeapon(std::string_view szParam) {
    // Inactive weapons are included because a weapon to be shown may be inactive now.
    for (const auto& weapon : Object()->AllBelow<Game::WeaponController>(Include::Inactive))
        character()->ShowPart(weapon->Object(), !szParam.empty());
}

// A colon means show and its absence means hide: "Glow:1" shows the child Glow, "Glow" hides it.
// The text behind the colon is not read. Inactive children are searched only for showing.
void SchoolAIController::NotifyEffectHideOrShow(std::string_view szParam) {
    if (szParam.empty()) return;

    const std::size_t colon = szParam.find(':');
    const bool shows = colon != std::string_view::npos;
    const ObjectRef part = Game::Utils::FindNameAllChild(Object(), szParam.substr(0, colon), /*includeInactive=*/shows);
    character()->ShowPart(part, shows);
}

void SchoolAIController::NotifyGameModeFsmEvent(std::string_view EventName) {
    if (!Game::GameMode::instance) return;
    // The loop runs over a copy, so it stays valid if a machine's reaction to the event changes
    // gameFsm.
    for (const auto& machine : std::vector(Game::GameMode::instance->gameFsm))
        if (machine) machine->Send(EventName);
}
