/*
 * Runs a monster's hurt, guard-break and death-fly states from entry to finish. Each action starts
 * its animation in Enter, then OnUpdate polls the playing clip to decide when to call
 * FinishAction. The hurt and the break leave by sending an event to the state machine, while the
 * death fly also reports to the character. The break cannot finish from OnUpdate until
 * BreakDownOver has set bEnd.
 */
#include "game/fight/ai/Reactions.h"
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/CharacterMover.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/combat/skills/Tags.h"
#include "game/effects/EffectPool.h"
#include "game/effects/screen/FakeMotionBlur.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/ui/widgets/followers/TrackTransform.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;
using Game::EffectPool;
using Game::Timer;
using Game::Utils;
namespace Tags = Game::Tags;

REGISTER(AI_Hurt, AI_Break, AI_DeathFly)

constexpr float AnimationDoneShare = 0.9f;

// ---- AI_Hurt

void AI_Hurt::Enter() {
    // Cleared before the checks, so that Exit still resets the speed and the hurt flag if Enter
    // returns early.
    isExit = false;
    if (DefersToServer() || !CheckLogic()) return;

    // While this is set, AI_FindTarget and AI_FindMonsterItem refuse to execute.
    character()->IsInHurt = true;
    PlayHurtAnim();
    OnLaterEnter();
}

void AI_Hurt::PlayHurtAnim() {
    bIsFirst = true;
    const std::string& name = character()->HurtAnimName;
    if (!character()->CanPlayAnimation() || name.empty()) return;
    if (name == Tags::HURT_FLY && CurrentAnimation().Is(name)) return;
    character()->PlayAnimation(name);
}

void AI_Hurt::OnUpdate() {
    // Skips one update after each start, since the animator may still report the previous clip,
    // whose share could end the hurt at once.
    if (std::exchange(bIsFirst, false)) return;

    const SchoolAICharacter& body = *character();
    // The clip may run out meanwhile; the hurt then ends on the first update with all three flags
    // clear.
    if (body.IsFrozen || body.IsParalysis || body.IsStun) return;
    if (!animator() || CurrentAnimation().share > AnimationDoneShare) FinishAction();
}

void AI_Hurt::Interrupt(bool isFinal) {
    if (isFinal)
        FinishAction();
    else
        PlayHurtAnim();
}

void AI_Hurt::FinishAction() {
    OnFinish();
    if (WaitsForServer()) return;
    Finish();
    FinishFunc();
}

void AI_Hurt::Exit() {
    OnFinish();
    FinishFunc();
}

void AI_Hurt::OnFinish() {
    // FinishAction and Exit both come here, so the reset runs once per entry.
    if (std::exchange(isExit, true)) return;
    character()->SetAnimtorSpeed(1);
    character()->IsInHurt = false;
}

void AI_Hurt::FinishFunc() {
    if (character()->IsChaos) {
        Send(Tags::FSM_AI_CHAOS);
        return;
    }

    character()->RemoveStiff();
    if (controller()->IsAlive()) Send(nextState);
}

// ---- AI_Break

constexpr float BreakEffectSeconds = 2;
constexpr float BreakMeshSearchMetres = 4;

void AI_Break::Enter() {
    bEnd = false;
    if (!CheckLogic()) return;

    ShowEffect();
    ShowCameraEffects();
    // The default of (1, 1, 1) gives a strength of about 1.73; a zero vector skips the shake.
    if (shakeCamera != Vec3{})
        Game::GameMode::ShakeCamera(shakeCamera.Length(), shakeCameraTime, shakeVibrato, shakeRandomness,
                                    /*fadeout=*/true, /*unscaled=*/false);
    // The delay applies even when there is no shake.
    if (timeScale < 1 && pauseTime > 0)
        Timer::Add(shakeCameraTime, {this, [this] { Timer::SetTimeScale(timeScale, pauseTime); }});
    PlayForStance(breakStartAnimName);
}

void AI_Break::ShowEffect() const {
    const auto effect =
        breakEffPath.empty() ? nullptr : EffectPool::Spawn(breakEffPath, Position(), Object()->Rotation());
    if (!effect) return;
    Utils::SetParticleScaler(effect, breakEffScale, /*bUseScale=*/true);
    EffectPool::Free(effect, BreakEffectSeconds);
}

static void Blur(SceneObject& camera, float seconds) {
    const auto blur = Utils::CheckandBindComponent<FakeMotionBlur>(&camera, /*bEnable=*/true);
    blur->sampleNum = 3;
    blur->offset = 0.01f;
    blur->disScale = 1.5f;
    blur->centerX = 0.5f;
    blur->centerY = 0.5f;
    blur->SetTime(0);
    // The callback captures the blur alone, so switching it off does not depend on this action.
    Timer::Add(seconds, {blur, [blur] { blur->SetEnabled(false); }});
}

void AI_Break::ShowCameraEffects() const {
    const Ref<Camera> camera = Utils::GetMainCamera();
    if (!camera) return;

    const Ref<SceneObject>& eye = camera->Object();
    if (fakeMotionBlurTime > 0) Blur(*eye, fakeMotionBlurTime);
    if (breakCameraEffPath.empty()) return;
    if (const auto effect = EffectPool::Spawn(breakCameraEffPath, eye->Position(), eye->Rotation())) {
        TrackTransform::SetParticleTrack(effect, eye);
        EffectPool::Free(effect, BreakEffectSeconds);
    }
}

// Returns false if there is no such animation.
bool AI_Break::PlayForStance(const std::vector<std::string>& names) const {
    if (names.empty()) return false;

    const auto stance = static_cast<std::size_t>(character()->StateIndex);
    // With two names, stance 1 takes the second and stance 5 the first. A negative stance becomes
    // a huge index and also takes the first.
    const std::string& name = names[stance < names.size() ? stance : 0];
    if (name.empty() || !character()->CheckAnimationState(name)) return false;
    character()->PlayAnimation(name);
    return true;
}

void AI_Break::OnUpdate() {
    // Without a mesh point within the search distance, the body stays where it is.
    if (Utils::IsCheckNavMesh && bCheckBreakNavMesh)
        if (const NavigationPoint ground = Navigation::Nearest(Position(), BreakMeshSearchMetres))
            Object()->SetPosition(ground.point);

    // Waits for the standing clip of the stance, not for a share of the end animation.
    if (bEnd && CurrentAnimation().Is(character()->StateIndex == 0 ? Tags::STAND : Tags::STAND_F)) FinishAction();
}

void AI_Break::BreakDownOver() {
    // Restored first, so that the end animation plays at normal speed.
    Timer::SetTimeScale(1);
    bEnd = PlayForStance(breakEndAnimName);
    if (!bEnd) FinishAction();
}

void AI_Break::FinishAction() {
    Finish();
    bEnd = false;
    // Repeated because FinishAction can also run without BreakDownOver.
    Timer::SetTimeScale(1);
    character()->SetAnimtorSpeed(1);
    Send(Tags::FSM_AI_THINK);
}

// ---- AI_DeathFly

constexpr float MaxDeathFlySeconds = 5;

void AI_DeathFly::Enter() {
    if (characterController()) characterController()->SetEnabled(true);
    elapedTime = 0;
    // Keeps the division below from dividing by zero.
    if (flyTime <= 0) flyTime = DefaultFlyTime;
    // A flyDistance of 7 in 0.7 seconds at a FlyDisPre of 1 gives 10.
    flySpeed = FlyDisPre * flyDistance / flyTime;

    Utils::setLayer(Object(), Game::Layers::DiyFloor);
    // The monster faces against its flight, so it travels backwards.
    Object()->SetForward(-flyDir);
    if (!animName.empty()) character()->PlayAnimation(animName);
}

void AI_DeathFly::Move() const {
    const Ref<CharacterMover> mover = characterController();
    if (!mover) return;

    const Vec3 fall = Vec3::Up * -gravity;
    // Past flyTime the flight goes on until the mover is grounded; after that only the fall is
    // applied.
    const bool isFlying = elapedTime < flyTime || !mover->Grounded();
    // The fall is scaled by the speed too: at speed 10, gravity 1 and no deceleration, it drops 10
    // metres a second.
    const Vec3 velocity = isFlying ? (flyDir + fall) * (flySpeed - flyDeceleration * Time::Delta()) : fall;
    mover->Move(velocity * Time::Delta());
}

void AI_DeathFly::OnUpdate() {
    elapedTime += Time::Delta();
    Move();

    const bool isAnimated = animator() && animator()->IsReady();
    const StateInfo playing = CurrentAnimation();
    const bool hasLanded = playing.Is(animName) && playing.share > AnimationDoneShare;
    // The time limit ends a flight whose clip never gets far enough; without a ready animator it
    // ends on the first update.
    if (isAnimated && !hasLanded && elapedTime < MaxDeathFlySeconds) return;

    FinishAction();
    character()->DeathFlyComplete(/*isDestoryImmediately=*/!isAnimated);
}
