/*
 * Carries a squad through a jump as one action of a state machine. OnEnter sorts the girls by
 * distance to the landing point, works out where each one lands and schedules her take-off.
 * OnUpdate moves each girl on through Waiting, Flight, Landing and Complete, never backwards, and
 * finishes once all are complete. OnExit undoes what the jump changed on the girls and the physics
 * layers, even if the action is cut short.
 */
#include "game/fight/triggers/Game_PlayerJump.h"
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/physics/CharacterMover.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/utils/Layers.h"

using BulletMath::Horizontal;
using Engine::Vec3;

REGISTER(Game_PlayerJump)

namespace {
constexpr float LandingGapMetres = 1;
constexpr float TakeOffDoneShare = 0.95f; // of the take-off animation
constexpr float ColliderBackShare = 0.9f; // of the flight

// This holds for the whole layer and not just for these girls, so whoever turns it on must turn it
// off again.
void LetGirlsPassEachOther(bool pass) { Engine::Physics::IgnoreLayers(Game::Layers::Pawn, Game::Layers::Pawn, pass); }
} // namespace

// Blends twice between neighbouring points: t = 0 gives P0, t = 1 gives P2, and t = 0.5 gives (P0
// + 2 * P1 + P2) / 4. P1 only pulls the curve and is not touched.
Vec3 Game_PlayerJump::Bezier(Vec3 P0, Vec3 P1, Vec3 P2, float t) {
    return (1 - t) * ((1 - t) * P0 + t * P1) + t * ((1 - t) * P1 + t * P2);
}

void Game_PlayerJump::OnEnter() {
    Game_Base::OnEnter();

    jumpParam.clear();
    if (const auto team = playerTeam()) {
        for (const auto& member : team->members) jumpParam.push_back({member->playerController, member->Position()});
    }
    const Vec3 landing = landPoint.Get() ? landPoint.Get()->Position() : landPosition.Get();
    // The front entry becomes the reference for the landing places below; equal distances keep the
    // squad's order.
    std::ranges::stable_sort(jumpParam, {},
                             [&](const JumpInfo& jump) { return Distance(jump.startPosition, landing); });

    int place = 0;
    for (JumpInfo& jump : jumpParam) {
        // For the nearest girl this is zero, so she lands on the point itself. If she starts at
        // (0, 0, 0) and another at (0, 0, 3), a landing at (10, 0, 0) puts the other at (10, 0,
        // 1).
        const Vec3 side = Horizontal(jump.startPosition - jumpParam.front().startPosition).Normalized();
        jump.endPosition = landing + side * LandingGapMetres;
        // Only active girls use up a place, so an absent one causes no gap in the take-offs.
        if (jump.control->IsActive())
            Prepare(jump, place++);
        else
            jump.step = JumpInfo::Step::Complete;
    }
    LetGirlsPassEachOther(true);
}

void Game_PlayerJump::Prepare(JumpInfo& jump, int place) {
    jump.control->ResetState();
    jump.control->isJump = true;

    // The girl and the direction are captured by value, and she is checked again when the timer
    // fires, as she may be gone by then.
    const auto takeOff = [this, girl = jump.control, direction = Horizontal(jump.endPosition - jump.startPosition)] {
        if (girl) TakeOff(*girl, direction);
    };
    // With a delay of 0.3 s, the first three active girls get 0, 0.3 and 0.6 s.
    jump.takeOffTimer = Game::Timer::Add(delayTime.Get() * static_cast<float>(place), {this, takeOff});
    if (CheckJump(jump)) jump.step = JumpInfo::Step::Flight;
}

void Game_PlayerJump::TakeOff(SchoolPlayerController& girl, Vec3 direction) const {
    // A girl who starts right at her landing place has no direction to face.
    if (lookPos.Get() && direction != Vec3{}) girl.SetRotation(Engine::Rotation::Along(direction));
    if (!animPath.empty()) {
        girl.character->ChangeHeadAnimatorController(animPath);
        girl.character->PlayAnimation(animName);
    }
    if (disableColliser) girl.characterController()->SetEnabled(false);
}

bool Game_PlayerJump::CheckJump(JumpInfo& jump) const {
    if (!waitFirstAnimComplete || animPath.empty() || animName.empty()) return true;

    const Engine::StateInfo state = jump.control->animator()->Current();
    // Not playing the state means either that it has yet to begin or that it is already over;
    // `animJumping` tells the two apart. A frame that skips the last 5 % therefore cannot hold up
    // the flight.
    if (!state.Is(animName)) return jump.animJumping;
    jump.animJumping = true;
    return state.share > TakeOffDoneShare;
}

void Game_PlayerJump::OnUpdate() {
    for (JumpInfo& jump : jumpParam) Advance(jump);

    const auto isComplete = [](const JumpInfo& jump) { return jump.step == JumpInfo::Step::Complete; };
    // An empty list counts as complete, so without a squad the action ends at the first update.
    if (std::ranges::all_of(jumpParam, isComplete)) FinishAction();
}

void Game_PlayerJump::Advance(JumpInfo& jump) const {
    using enum JumpInfo::Step;
    // A girl who vanishes or is switched off must not keep the others from finishing.
    if (!jump.control || !jump.control->IsActive()) jump.step = Complete;

    if (jump.step == Waiting) {
        if (CheckJump(jump)) jump.step = Flight;
    } else if (jump.step == Flight) {
        Fly(jump);
    } else if (jump.step == Landing && jump.control->animator()->Current().Is("stand")) {
        jump.control->isJump = false;
        jump.control->character->ChangeHeadAnimatorController();
        jump.step = Complete;
    }
}

void Game_PlayerJump::Fly(JumpInfo& jump) const {
    jump.curFlyTime += Engine::Time::Delta();
    // A flight time of 0 skips the division and lands her at once. The share is capped at 1, so
    // she ends exactly on her place.
    const float share = jump.curFlyTime < flyTime.Get() ? jump.curFlyTime / flyTime.Get() : 1;
    if (share >= 1) Land(jump);

    // The curve rises half as high as its control point.
    const Vec3 control = (jump.startPosition + jump.endPosition) / 2 + Vec3::Up * (2 * jumpHeight);
    jump.control->Object()->SetPosition(Bezier(jump.startPosition, control, jump.endPosition, share));
    // The last frame has a share of 1 and passes too, so the collider comes back even if a long
    // frame skips the final tenth.
    if (disableColliser && share > ColliderBackShare) jump.control->characterController()->SetEnabled(true);
}

void Game_PlayerJump::Land(JumpInfo& jump) const {
    // A take-off still pending would otherwise start the jump animation on a girl who has landed.
    Game::Timer::Delete(jump.takeOffTimer);
    if (!triggerName.empty()) jump.control->animator()->SetTrigger(triggerName);

    // Without an animation there is no return to "stand" to wait for.
    jump.step = animPath.empty() ? JumpInfo::Step::Complete : JumpInfo::Step::Landing;
    if (animPath.empty()) jump.control->isJump = false;
}

void Game_PlayerJump::OnExit() {
    for (const JumpInfo& jump : jumpParam) {
        // Done before the null check, so that the timer of a vanished girl goes too.
        Game::Timer::Delete(jump.takeOffTimer);
        if (!jump.control) continue;

        jump.control->ResetState();
        jump.control->isJump = false;
        jump.control->characterController()->SetEnabled(true);
    }

    if (const auto team = playerTeam()) team->IsCastMovingSkill = false;
    LetGirlsPassEachOther(false);
}
