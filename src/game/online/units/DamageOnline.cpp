/*
 * Moves one girl on an online client from her synced records, once a frame: stage changes first,
 * then drift, then walking direction and speed, then facing. Each step works from the place where
 * the earlier ones left her, and lastMoveDir is stored last because steering still compares it
 * with the new direction. Position, direction and rotation come from the DamageStatus shared with
 * her damage component, the joystick and sync mode from the owning RoomPlayer. Her place is set
 * outright only for a stage change or a lasting gap; otherwise she gets a direction and, in some
 * cases, a speed factor.
 */
#include "game/online/units/DamageOnline.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/units/UnitMath.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/StageMgr.h"
#include "game/online/units/DamageStatus.h"
#include "game/utils/Utils.h"

namespace Online {
using namespace Engine;
using Game::IsNonZero, Game::Utils;
using MoveSyncType = RoomPlayer::MoveSyncType;

namespace {
constexpr float ArrivalMetres = 0.35f;
constexpr float MaxServerSilenceSeconds = 0.35f; // after that, the local girls follow the joystick
constexpr float SteadySeconds = 1;               // of one direction, after which the gap counts more than her pace
constexpr float TurnSeconds = 0.2f;

// While the player steers a squad that her client moves.
constexpr float SquaredCatchUpMetres = 2;
constexpr float CatchUpInputWeight = 0.3f;

// Factors on her speed.
constexpr float InputSpeed = 0.75f;
constexpr float NewDirectionSpeed = 0.9f;
constexpr float MinSpeed = 0.5f;
constexpr float MaxSpeed = 1.5f;
constexpr float EarlyGapWeight = 0.25f;
constexpr float SteadyGapWeight = 0.75f;

// A silent server hands control to the joystick even when the stick is at rest, so she then stops.
// While messages still arrive, the joystick leads only if it is pushed and the server reports no
// direction.
bool IsInputAhead(const RoomPlayer& local, Vec3 serverDir) {
    const bool isServerSilent = Game::GameMode::GameTime - local.LastRecvMsgTime > MaxServerSilenceSeconds;
    return isServerSilent || (!IsNonZero(serverDir) && IsNonZero(local.clientMoveDir));
}
} // namespace

DamageOnline::DamageOnline(Game::DamageCompent& compent)
    : playerController(compent.PlayerController), status(compent.damageStatus) {
    // Without a squad, player stays empty and OnUpdate returns at once in every frame.
    if (const auto squad = compent.team.lock()) player = squad->roomPlayer;
}

float DamageOnline::GetTeamAdditionSpeed(float speed) { return std::clamp(speed, MinSpeed, MaxSpeed); }

void DamageOnline::OnUpdate() {
    const auto owner = player.lock();
    if (!playerController || !owner || !status->GetStatusPosition().hasSync) return;

    // Cleared in each frame and set again only by WalkTo, so it holds only while she still has
    // ground to cover to the target.
    playerController->isServerMove = false;
    if (playerController->isJump) return;

    const Vec3 target = status->GetStatusPosition().position;
    const Vec3 dir = status->GetStatusMoveDir().dir;
    FollowStageChange(target);
    CorrectDrift(target);
    Steer(*owner, target, dir);
    Turn(/*isStanding=*/!IsNonZero(owner->clientMoveDir) && !IsNonZero(dir));
    lastMoveDir = dir;
}

Vec3 DamageOnline::Position() const { return playerController->Object()->Position(); }

// A new stage may put the squad elsewhere. It follows a frame later, when that position has been applied.
void DamageOnline::FollowStageChange(Vec3 target) {
    // The exchange clears the flag even when the stage is GameOver, so a change teleports the
    // squad at most once.
    if (std::exchange(stageChanged, false) && lastStage != EStageType::GameOver)
        playerController->Team()->TelePortation(target);

    const auto& stages = Game::Fight::Ins->stageMgr;
    if (stages && stages->curStage)
        stageChanged = std::exchange(lastStage, stages->curStage->Id) != stages->curStage->Id;
}

// The local girls get some time to close the gap on foot.
void DamageOnline::CorrectDrift(Vec3 target) {
    const Vec3 offset = target - Position();
    if (playerController->InLocalTeam()) {
        // One frame within range sets the timer back to 0, so only an unbroken gap moves a local
        // girl. Height counts here, but not for the girls of other squads below, who are placed
        // without delay.
        const bool isFar = offset.SquaredLength() > Utils::sqrLocalPlayerDebugMoveDistance;
        continueFarFromTime = isFar ? continueFarFromTime + Time::StepLength() : 0;
        if (continueFarFromTime <= Utils::DebugMoveTimeLimit) return;
    } else if (OnGround(offset).SquaredLength() <= Utils::sqrOtherPlayerDebugMoveDistance) {
        return;
    }

    continueFarFromTime = 0;
    playerController->Object()->SetPosition(target);
}

void DamageOnline::Steer(const RoomPlayer& owner, Vec3 target, Vec3 dir) {
    const bool isLocal = owner.IsLocalPlayer();
    // Her direction stays untouched in this mode, but drift correction has already run and turning
    // still follows.
    if (isLocal && owner.moveSyncType == MoveSyncType::DontMove) return;

    if (isLocal && owner.moveSyncType == MoveSyncType::MovePos) {
        if (IsNonZero(owner.clientMoveDir))
            CatchUpWhileSteered(owner.clientMoveDir, target);
        else
            WalkTo(target);
    } else if (isLocal && IsInputAhead(owner, dir)) {
        playerController->teamAdditionSpeed = InputSpeed;
        playerController->SetMoveDirection(owner.clientMoveDir);
    } else if (IsNonZero(dir)) {
        FollowDirection(target, dir);
    } else {
        WalkTo(target);
    }
}

void DamageOnline::CatchUpWhileSteered(Vec3 input, Vec3 target) {
    const Vec3 offset = target - Position();
    // The threshold is a squared length, so it lies at about 1.41 m. The gap has weight 1 and the
    // input 0.3: a stick pulled straight away from the target still leaves 0.7 towards it. The
    // last girl alive is left to the joystick.
    if (playerController->Team()->AliveGirlCount > 1 && offset.SquaredLength() > SquaredCatchUpMetres)
        playerController->SetMoveDirection(offset.Normalized() + input.Normalized() * CatchUpInputWeight);
}

// She heads for a point one metre ahead of the server's position, and faster the farther that is.
void DamageOnline::FollowDirection(Vec3 target, Vec3 dir) {
    const Vec3 offset = target + dir - Position();
    playerController->SetMoveDirection(OnGround(offset).Normalized());

    if (!Near(dir, lastMoveDir)) {
        playerController->teamAdditionSpeed = NewDirectionSpeed;
        continueMoveTime = 0;
        return;
    }

    continueMoveTime += Time::StepLength();
    const float gapWeight = continueMoveTime < SteadySeconds ? EarlyGapWeight : SteadyGapWeight;
    // On the server's position the offset is 1 m, which gives a factor of 1 with either weight.
    // With 2 m it is 2 * 0.25 + 0.75 = 1.25 at first, then 2 * 0.75 + 0.25 = 1.75, limited to 1.5.
    playerController->teamAdditionSpeed = GetTeamAdditionSpeed(offset.Length() * gapWeight + (1 - gapWeight));
}

void DamageOnline::WalkTo(Vec3 target) {
    SchoolPlayerController& girl = *playerController;
    continueMoveTime = 0;

    const Vec3 offset = OnGround(target - Position());
    if (offset.Length() <= ArrivalMetres) {
        girl.SetMoveDirection({});
        return;
    }

    girl.isServerMove = true;
    girl.serverMoveDir = offset.Normalized();
    girl.teamAdditionSpeed = 1;
    girl.SetMoveDirection(girl.serverMoveDir);
}

void DamageOnline::Turn(bool isStanding) {
    if (!isStanding || !playerController->IsCanRotate()) {
        NowRotateTime = 0;
        return;
    }

    NowRotateTime += Time::StepLength();
    const Rotation current = playerController->Object()->Rotation();
    const Rotation wanted = status->GetStatusRotation().rotation;
    // The share applies to the angle that is left, since current already holds the last frame's
    // turn. Steps of 0.05 s give shares of 0.25, 0.5, 0.75 and 1. The time keeps growing while she
    // stands, so a later rotation is taken over in one frame.
    if (!Near(current, wanted))
        playerController->SetRotation(Slerp(current, wanted, std::min(NowRotateTime / TurnSeconds, 1.0f)));
}
} // namespace Online
