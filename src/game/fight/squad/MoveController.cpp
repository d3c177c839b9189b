/*
 * Moves a girl through a dash, frame by frame. StartMove stores the move's row, works out the
 * speeds and changes layer and collisions; RunMove then advances her until the time is used up or
 * the target is reached or dead. EndMove undoes the changes and may cast a closing skill. A
 * non-null curInfo marks a running dash, so whatever StartMove switches has to be restored
 * wherever curInfo is given up.
 */
#include "game/fight/squad/MoveController.h"
#include "engine/physics/CharacterMover.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Skills.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/triggers/GameTrigger.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/utils/Layers.h"

using namespace Engine;
using Game::LayerMasks;

REGISTER(MoveController)

namespace {
// The SpeedType of a move's row. Any other number eases to the row's speed.
constexpr int EaseToOwnSpeed = 0;
constexpr int ConstantSpeed = 1;

constexpr float OpeningShare = 0.125f; // of the dash's time, at the opening speed
constexpr float RunAnimationSpeed = 5;
constexpr float TriggerSweepRadius = 1;
// Solid colliders in the swept layers take up places too, not just triggers.
constexpr int MaxTriggerHits = 10;
} // namespace

void MoveController::Created() { playerController = Object()->Below<SchoolPlayerController>(); }

void MoveController::Frame() {
    if (!IsMove()) return;

    if (IsDead())
        EndMove();
    else
        RunMove(Time::Delta());
}

// A body that is replaced during its dash must not leave the others passing through monsters.
void MoveController::Destroyed() {
    if (curInfo && curInfo->IgnoreMonsterCollider) IgnoreLayerCollision(false);
}

// A missing controller counts as dead, so StartMove refuses to begin without one.
bool MoveController::IsDead() const { return !playerController || playerController->IsDead(); }

void MoveController::StartMove(const std::shared_ptr<Game::MoveBaseInfo>& info,
                               const Ref<SchoolBaseController>& pTarget) {
    if (!info || IsDead() || IsMove()) return;
    curInfo = info;
    target = pTarget;
    timeLeft = info->Time;
    startTime = Time::Now();
    isFirstStep = true;

    // With this opening speed the dash covers Speed × Time, whatever speed it ends with.
    endSpeed = info->SpeedType == EaseToOwnSpeed ? playerController->MoveSpeed() : info->Speed;
    // An eighth of the time runs at the opening speed, and the smooth ease over the other seven
    // eighths averages the two speeds: Speed = (9 × opening + 7 × end) / 16, solved here for the
    // opening. With Speed 10 and end speed 1 it gives 17. If the end speed equals Speed, so does
    // the opening.
    openingSpeed = (16 * info->Speed - 7 * endSpeed) / 9;

    // Must be read before the layer changes, since EndMove puts this value back.
    baseLayer = Object()->Layer();
    Object()->SetLayer(Game::Layers::PlayerCollider);
    IgnoreLayerCollision(info->IgnoreMonsterCollider);
    playerController->NavMeshOb(!info->IgnoreMonsterCollider);
}

void MoveController::RunMove(float deltaTime) {
    const auto team = playerController->Team();
    playerController->character->SetFloat("speed", team && team->outControMove ? RunAnimationSpeed : 0);
    // The first step may use up more than the time left, because it catches up with the clock; the
    // dash then ends here a frame later.
    if (timeLeft <= 0) {
        EndMove();
        return;
    }

    const bool isLastStep = deltaTime >= timeLeft;
    const Ref<SceneObject>& girl = playerController->Object();
    const Vec3 start = girl->Position();
    if (target && !isLastStep) {
        const Vec3 toTarget = (target->Object()->Position() - start).Normalized();
        // The height is left out so that a target above or below doesn't tilt her.
        girl->SetForward({toTarget.x, 0, toTarget.z});
    }

    // The last step covers the whole frame at the end speed, without turning her towards the
    // target again.
    const float distance = isLastStep ? GetSpeend(curInfo->Time) * deltaTime : Advance(deltaTime);
    const Vec3 dest = start + girl->Forward() * distance;
    playerController->MoveTo(dest);

    // Measured from the requested point, not from where MoveTo left her.
    const bool hasArrived =
        target && (target->IsDead() || Distance(dest, target->Object()->Position()) < curInfo->CheckRange);
    // Comes after the last use of curInfo, which it clears. The closing skill is therefore cast
    // before the triggers on this stretch fire.
    if (isLastStep || hasArrived) EndMove();
    EnabledTriggerEvent(*playerController->characterController(), start, dest);
}

// Uses up the step's time and returns the metres that it covers. The first step makes up for all time since the start.
float MoveController::Advance(float deltaTime) {
    const float seconds = std::exchange(isFirstStep, false) ? Time::Now() - startTime : deltaTime;
    // Deducted first, so the speed is the one at the end of the step.
    timeLeft -= seconds;
    return GetSpeend(curInfo->Time - timeLeft) * seconds;
}

float MoveController::GetSpeend(float t) const {
    if (!curInfo) return 0;
    if (curInfo->SpeedType == ConstantSpeed) return endSpeed;

    const float opening = curInfo->Time * OpeningShare;
    if (t < opening) return openingSpeed;
    // With a Time of 0.8 the opening lasts 0.1 seconds; at t = 0.45 this is 0.5, and the speed
    // lies halfway between opening and end, 9 for 17 and 1.
    const float eased = Clamp01((t - opening) / (curInfo->Time - opening));
    return openingSpeed + (endSpeed - openingSpeed) * (3 * eased * eased - 2 * eased * eased * eased);
}

void MoveController::EndMove() {
    // Cleared before anything else, so a second call does nothing and the closing skill already
    // finds the dash over. The local copy keeps the row alive meanwhile.
    const auto info = std::exchange(curInfo, nullptr);
    if (!info) return;

    Object()->SetLayer(baseLayer);
    if (info->IgnoreMonsterCollider) IgnoreLayerCollision(false);
    if (!playerController) return;
    playerController->NavMeshOb(true);

    // The first extra parameter is the skill to cast; an empty list or 0 means none.
    const int endSkill = info->ExtParam1.empty() ? 0 : info->ExtParam1[0];
    if (endSkill == 0) return;
    const auto& tacticalSkill = playerController->fightingData->tacticalSkill1;
    playerController->CastSkill(endSkill, tacticalSkill ? tacticalSkill->skillLevel : 1, target);
}

void MoveController::IgnoreLayerCollision(bool ignore) {
    Physics::IgnoreLayers(Game::Layers::Monster, Game::Layers::PlayerCollider, ignore);
    Physics::IgnoreLayers(Game::Layers::Monster, Game::Layers::Pawn, ignore);
}

void MoveController::EnabledTriggerEvent(Collider& controller, Vec3 start, Vec3 end) {
    const Vec3 way = end - start;
    // Without movement there is no direction to sweep in.
    if (!Game::IsNonZero(way)) return;

    std::array<Hit, MaxTriggerHits> hits;
    const int count = Physics::SphereAll(start, TriggerSweepRadius, way, way.Length(), hits,
                                         LayerMasks::Default | LayerMasks::Destructible | LayerMasks::DiyWall);
    for (const Hit& hit : std::span(hits).first(count)) {
        const auto trigger =
            hit && hit.collider->IsTrigger() ? hit.collider->Object()->Get<Game::GameTrigger>() : nullptr;
        if (!trigger) continue;

        trigger->ContactBegan(controller);
        // For a trigger that acts on leaving, the end is reported as well if she is already past
        // it. If she still overlaps it, only the beginning is.
        if (trigger->trigger == Game::ETriggerType::OnExit && !Physics::Overlap(controller, hit.collider))
            trigger->ContactEnded(controller);
    }
}
