// How a monster reacts to hits, status effects and breaks.
#include "engine/animation/Animator.h"
#include "engine/machine/StateMachine.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/time/Time.h"
#include "game/audio/SoundManager.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/Tags.h"
#include "game/config/records/Units.h"
#include "game/fight/ai/Reactions.h"
#include "game/fight/drops/DropOthers.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAICharacter_Shield.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/moves/Walks.h"
#include "game/online/FightConfig.h"

using namespace Engine;
using Online::FightConfig;
namespace Tags = Game::Tags;

// ---- Hits

bool SchoolAICharacter::IsLeftToServer() const {
    return FightConfig::isEC() && !FightConfig::IsServer() && Controller()->IsDestructible();
}

void SchoolAICharacter::OnTakeDamage(const OnTakeDamageInfo& info) {
    // Later hits on a corpse change nothing, not even through the base class.
    if (isHadDead || IsLeftToServer()) return;

    // The swap happens once, at the first hit that leaves the health at or below the limit. With a
    // limit of 0.5 that is half health; with 0 it is the hit that empties it.
    if (bSwitchModle && !bIsInFeign && Controller()->GetHealthPercent() <= feignHealthUpLimit) {
        EndFlash();
        bIsInFeign = true;
        FeignDeath();
    }
    Game::DropOthers::CheckHealth(*this);

    // The killing hit brings up no health bar and no hurt, but the base class still handles it
    // below.
    if (Controller()->IsAlive()) {
        if (Controller()->IsShowBlood && !FightConfig::IsOnlineClient())
            RegisterBloodIcon(/*bRegister=*/true, info.Damage);
        ReactToHit(info);
    }
    SchoolCharacterBase::OnTakeDamage(info);
}

void SchoolAICharacter::ReactToHit(const OnTakeDamageInfo& info) {
    // A hurt switches the agent off, which must not happen in the middle of a link.
    const bool isOnLink = navAgent && navAgent->IsEnabled() && navAgent->IsOnLink();
    if (info.DamageAnim == emDamageAnim::Null || isOnLink || IsFrozen || IsParalysis || IsStun || IsStiff) return;

    HurtAnimName = GetHurtAnimName(info.DamageAnim);
    if (bDamageFaceToCauser && info.Launcher) LookAtPawn(info.Launcher->Object(), /*bMoment=*/false);

    if (info.DamageAnim == emDamageAnim::Normal) {
        SetTrigger("blendHurt"); // a flinch that is blended over whatever it is doing
    } else if (!RefusesHurt(/*bIgnoreBirth=*/true)) {
        // Raised before the switch and taken back if the monster doesn't end up in the hurt state,
        // for instance because GotoHurtState ignores this animation.
        IsInHurt = true;
        GotoHurtState(info.DamageAnim, /*bForceHurt=*/false, /*bIgnoreBirth=*/true);
        if (navAgent && navAgent->IsEnabled()) navAgent->SetSpeed(0);

        // Only AI_Hurt clears the flag, and a machine that is switched off or has no such state never gets there.
        if (!IsInState(Tags::FSM_AI_HURT)) IsInHurt = false;
    }
    // Also runs after a flinch or a refused hurt. If the named clip isn't the one playing,
    // DoDamageAnimScale drops the stretch again.
    StretchHurt(info);
}

// An animation without a clip gives an empty name, which also keeps DoDamageAnimScale from doing
// anything.
std::string_view SchoolAICharacter::GetHurtAnimName(emDamageAnim anim, bool) {
    switch (anim) {
    case emDamageAnim::Normal:
        return Tags::HURT_DEFAULT;
    case emDamageAnim::Left:
        return Tags::HURT_LEFT;
    case emDamageAnim::Right:
        return Tags::HURT_RIGHT;
    case emDamageAnim::Fly:
        return Tags::HURT_FLY;
    default:
        return {};
    }
}

// A break refuses every hurt, even a forced one. A birth refuses only when the caller asks for it.
bool SchoolAICharacter::RefusesHurt(bool bIgnoreBirth) const {
    return !mainPms || (bIgnoreBirth && InBirth()) || ActiveAction().As<AI_Break>();
}

void SchoolAICharacter::GotoHurtState(emDamageAnim type, bool bForceHurt, bool bIgnoreBirth) {
    // The prefab's list applies to hits only; status effects force their hurt past it.
    if (mainPms && !bForceHurt && std::ranges::count(ignoredDamageAnims, type)) {
        IsInHurt = false;
        return;
    }
    if (RefusesHurt(bIgnoreBirth)) return;

    const bool isHurtAlready = IsInState(Tags::FSM_AI_HURT);
    // Kept from the first hurt of a row; a repeat would otherwise record the hurt state itself.
    if (!isHurtAlready) HurtLastStateName = mainPms->ActiveName();
    // A monster that is already hurt stays in the state and starts it over, so no event is sent
    // for it below.
    FinishFsmAction(/*bFinish=*/!isHurtAlready, /*FromDiedToFinish=*/false);
    // Frost, paralysis and a parry own the animator's speed, and a hurt must not set it going
    // again.
    if (CanPlayAnimation()) SetAnimtorSpeed(1);
    if (!isHurtAlready) SwitchFsmState(Tags::FSM_AI_HURT);
    HaltAgent();
}

void SchoolAICharacter::HaltAgent() {
    if (!navAgent) return;
    navAgent->SetVelocity({});
    navAgent->SetEnabled(false);
}

void SchoolAICharacter::StretchHurt(const OnTakeDamageInfo& info) {
    auto& config = *Game::DamageConfig::Instance;
    const float seconds = config.GetDamageAnimTime(info.SkillId);
    // A skill without a hurt time leaves an earlier stretch running.
    if (seconds <= 0) return;

    hurtStretch = {.animation = HurtAnimName,
                   .secondsLeft = seconds,
                   .start = config.GetDamageAnimPoolStart(info.DamageAnim),
                   .end = config.GetDamageAnimPoolEnd(info.DamageAnim),
                   .isFirstFrame = true};
}

void SchoolAICharacter::DoDamageAnimScale() {
    HurtStretch& stretch = hurtStretch;
    if (stretch.animation.empty() || stretch.secondsLeft <= 0 || stretch.start <= 0 || stretch.end <= 0) return;

    stretch.secondsLeft -= Time::Delta();
    // Skips the frame in which the stretch was set up, since the animator may still report the
    // previous clip and the check below would cancel the stretch. The time has already been
    // counted.
    if (std::exchange(stretch.isFirstFrame, false) || !animator()) return;

    const StateInfo playing = animator()->Current();
    if (!playing.Is(stretch.animation)) {
        stretch = {};
        return;
    }
    // The clip plays on until it passes the end of the middle part, and only then jumps back.
    if (playing.share <= stretch.end) return;

    // The last replay starts so late that the clip ends with the hurt time.
    const bool isLastReplay = stretch.secondsLeft < playing.length * (1 - stretch.start);
    // Take a clip of 1 second with start 0.3 and end 0.6. With 2 seconds left it jumps back to
    // 0.3; with 0.5 left, less than the 0.7 from start to finish, it jumps to 0.5 and plays out.
    PlayAnimation(stretch.animation, 0, isLastReplay ? 1 - stretch.secondsLeft / playing.length : stretch.start);
    if (isLastReplay) stretch.secondsLeft = 0;
}

// NotifySuicide calls this for monsters of every kind. One without a static model keeps its
// skeletal one shown and changes only by the sound, if its template has one.
void SchoolAICharacter::FeignDeath() {
    if (staticModel) staticModel->SetActive(false);
    if (skeletalModel) skeletalModel->SetActive(true);
    PlayDestructibleChangeSound();
}

void SchoolAICharacter::PlayDestructibleChangeSound() {
    if (templateInfo && !templateInfo->DesSoundID.empty())
        Game::SoundManager::PostEvent(templateInfo->DesSoundID, Object());
}

// ---- Status effects

std::string SchoolAICharacter::StanceAnimation() const {
    // Other stances have no standing animation; callers then leave the current one alone.
    if (StateIndex != 0 && StateIndex != 1) return {};
    return std::string(StateIndex == 0 ? Tags::STAND : Tags::STAND_F);
}

void SchoolAICharacter::PlayStance() {
    if (const std::string stance = StanceAnimation(); !stance.empty()) PlayAnimation(stance);
}

// Holds the monster in the middle of its movement.
void SchoolAICharacter::Immobilize(bool& flag) {
    if (IsInSpawnState) return;
    // Set before the hurt, because CanPlayAnimation reads it there and leaves the speed alone.
    flag = true;
    GotoHurtState(emDamageAnim::Null, /*bForceHurt=*/true, /*bIgnoreBirth=*/true);
    // Applies even when a birth or a break has refused the hurt, so the monster stops in whatever
    // pose it has.
    SetAnimtorSpeed(0);
}

// Lets a monster go that an effect has kept in its hurt state.
void SchoolAICharacter::EndHeldHurt() {
    // Does nothing if another action, such as a break, has taken over since.
    const auto hurt = ActiveAction().As<AI_Hurt>();
    if (!hurt) return;
    PlayStance();
    hurt->FinishAction();
}

void SchoolAICharacter::Frozen() {
    if (!IsInSpawnState) SchoolCharacterBase::Frozen(); // RemoveFrozen would not take the ice off again
    Immobilize(IsFrozen);
}

void SchoolAICharacter::RemoveFrozen() {
    // Removing an effect that isn't there must not touch the animator or cut short an ordinary
    // hurt.
    if (!std::exchange(IsFrozen, false)) return;
    SchoolCharacterBase::RemoveFrozen();
    SetAnimtorSpeed(1);
    EndHeldHurt();
}

void SchoolAICharacter::Paralysis() { Immobilize(IsParalysis); }

void SchoolAICharacter::RemoveParalysis() {
    if (!std::exchange(IsParalysis, false)) return;
    SetAnimtorSpeed(1);
    EndHeldHurt();
}

void SchoolAICharacter::Stun() {
    if (IsInSpawnState) return;
    IsStun = true;
    // Makes the standing pose the animation of this hurt. In another stance the previous hurt name
    // stays.
    if (const std::string stance = StanceAnimation(); !stance.empty()) HurtAnimName = stance;
    GotoHurtState(emDamageAnim::Null, /*bForceHurt=*/true, /*bIgnoreBirth=*/true);
}

void SchoolAICharacter::RemoveStun() {
    if (std::exchange(IsStun, false)) EndHeldHurt();
}

void SchoolAICharacter::Stiff() {
    if (IsInSpawnState || !animator()) return;
    IsStiff = true;
    HurtAnimName = Tags::HURT_DEFAULT;
    // Unlike the other effects that go through the hurt state, stiffness interrupts a birth.
    GotoHurtState(emDamageAnim::Null, /*bForceHurt=*/true, /*bIgnoreBirth=*/false);
}

void SchoolAICharacter::RemoveStiff() {
    // Only notes when it ended; the hurt is left to finish by itself.
    if (std::exchange(IsStiff, false) && Controller() && Controller()->HasDamageCom())
        Controller()->DamageCom()->lastStiffTime = Time::Now();
}

void SchoolAICharacter::Chaos() {
    if (IsInSpawnState) return;
    if (!mainPms) mainPms = Object()->Above<StateMachine>();
    if (!mainPms) return;

    const bool isConfusedAlready = IsInState(Tags::FSM_AI_CHAOS);
    // A confusion that is already active goes on rather than being finished, and so needs no new
    // event below.
    FinishFsmAction(/*bFinish=*/false, /*FromDiedToFinish=*/false);
    SetAnimtorSpeed(1);
    if (!isConfusedAlready) SwitchFsmState(Tags::FSM_AI_CHAOS);
    PlayStance();
    IsChaos = true;
}

void SchoolAICharacter::RemoveChaos() {
    if (!std::exchange(IsChaos, false)) return;
    if (const auto chaos = ActiveAction().As<AI_Chaos>()) chaos->FinishAction();
}

// ---- Breaks

void SchoolAICharacter::OnBreakDown() {
    IsBreak = true;
    GotoBreakState();
}

void SchoolAICharacter::GotoBreakState() {
    if (!mainPms) return;

    // Recorded before the actions are finished and the event is sent, while the old state is still
    // the active one.
    HurtLastStateName = mainPms->ActiveName();
    FinishFsmAction(/*bFinish=*/true, /*FromDiedToFinish=*/false);
    SetAnimtorSpeed(1);

    const bool wasEnabled = mainPms->IsEnabled(); // a paused machine takes the event as well
    mainPms->SetEnabled(true);
    SwitchFsmState(Tags::FSM_AI_BREAK);
    // Puts the pause back, so a break doesn't wake a machine that something else has stopped.
    mainPms->SetEnabled(wasEnabled);

    // This turns the obstacle off and the agent on, and HaltAgent then turns the agent off. In the
    // other order the agent would stay on during the break.
    DisableNavObstacle();
    HaltAgent();
}

void SchoolAICharacter::OnBreadDownOver() {
    if (const auto breaking = ActiveAction().As<AI_Break>()) breaking->BreakDownOver();
    IsBreak = false;
}

void SchoolAICharacter::OnBreakReduce() { RegisterBloodIcon(/*bRegister=*/true); }

void SchoolAICharacter::OnBreakRecover() { RegisterBloodIcon(/*bRegister=*/true); }

// ---- The weapon shield

const Ref<SchoolAICharacter_Shield>& SchoolAICharacter::FindShield() {
    // The shield is kept once found; while there is none, each call searches again.
    if (!shield) shield = Object()->Below<SchoolAICharacter_Shield>();
    return shield;
}

void SchoolAICharacter::InitShield() {
    if (FindShield()) shield->Init(*this, Object()->LocalScale());
}

void SchoolAICharacter::OnWeaponShieldTakeDamage(const OnTakeDamageInfo&, float HpRate) {
    if (FindShield()) shield->ShowHit(*this, HpRate);
}

// ---- Elite skills

void SchoolAICharacter::InitEliteSkill() {
    // Other kinds of monster ignore the list of skill ids even if the spawner has set one.
    if (Controller()->charType == AIData::EAICharType::EACT_Elite && !randomSkillId.empty())
        eliteSkills.Init(Controller(), randomSkillId);
}

void SchoolAICharacter::OnHit(const OnTakeDamageInfo&) { eliteSkills.OnHit(); }

void SchoolAICharacter::OnSkillHit(const OnTakeDamageInfo&) { eliteSkills.Reply(AIData::EliteSkillType::OnSkillHit); }

void SchoolAICharacter::OnCrit(const OnTakeDamageInfo&) { eliteSkills.Reply(AIData::EliteSkillType::OnCrit); }
