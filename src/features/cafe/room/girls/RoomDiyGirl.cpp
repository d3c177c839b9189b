/*
 * Moves one girl along a list of points, frame by frame, and plays her animations. BeginWalk
 * stores the points; OnWalk then alternates between a turn and a stretch of path, ends with a turn
 * to the final facing and sets the status to Wait. What follows is up to the caller, who changes
 * fsmStatus from outside. Sidesteps are kept apart from the path in aside, so she can be pushed
 * out of the way without losing her route.
 */
#include "features/cafe/room/girls/RoomDiyGirl.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

REGISTER(Game::RoomDiyGirlFsmStatus, Game::RoomDiyGirl)

namespace Game {
using Engine::Rotation, Engine::Vec3;

constexpr Vec3 MiddleOfRoom;

bool RoomDiyGirl::InitGirl(int id) {
    girlId = id;
    animator = playerModel.Init(Object(), id);
    return animator != nullptr;
}

void RoomDiyGirl::SetActive(bool isShown) {
    Object()->SetActive(isShown);
    playerModel.SetActive(isShown);
}

// Clears aside too; otherwise StepBack would go on pulling her from the new place by the old
// sidestep.
void RoomDiyGirl::SetPosition(SVector2 cell, Vec3 position) {
    _curPos = _destPos = cell;
    aside = {};
    Object()->SetPosition(position);
}

void RoomDiyGirl::StepAside(Vec3 way) {
    aside += way;
    Object()->SetPosition(Object()->Position() + way);
}

void RoomDiyGirl::StepBack() {
    constexpr float MetresPerSecond = 0.6f;
    const float step = MetresPerSecond * Engine::Time::Delta();
    // With frames of 0.1 s she comes back 0.06 m in each. A smaller remainder is taken off whole,
    // so she doesn't swing about her place.
    StepAside(aside.Length() <= step ? -aside : aside.Normalized() * -step);
}

void RoomDiyGirl::PlayAnimation(const std::string& state, float passes) {
    loops = passes;
    if (animator) animator->Play(state);
    playerModel.OnBeginAnimation(state);
}

bool RoomDiyGirl::IsPlayingAnimation(const std::string& name) const {
    if (name.empty() || !animator) return false;
    const Engine::StateInfo state = animator->Current();
    return state.Is(name) && state.share < loops;
}

void RoomDiyGirl::BeginWalk(SVector2 cell, Points points, const std::optional<Rotation>& facing) {
    _destPos = cell;
    _paths = std::move(points);
    girlPos = 0;
    fPathTime = fMaxTime = 0;
    destRotation = facing;
    if (!_paths.empty()) {
        // The sidestep is taken out because OnWalk adds it to each position on the way; left in,
        // it would count twice.
        startPos = Object()->Position() - aside;
        TurnToPoint(_paths.front());
    }
    fsmStatus = RoomDiyGirlFsmStatus::Walk;
    PlayAnimation("diy_walk", 1);
}

void RoomDiyGirl::TurnTo(const Rotation& rotation) {
    constexpr float DegreesPerSecond = 240;
    pathState = PathState::Rotation;
    startRotation = Object()->Rotation();
    endRotation = rotation;
    fPathTime = 0;
    // A turn by 90 degrees takes 0.375 s. No turn at all gives 0, which OnWalk treats as over, so
    // it doesn't divide by it.
    fMaxTime = Engine::Angle(startRotation, endRotation) / DegreesPerSecond;
}

void RoomDiyGirl::TurnToPoint(Vec3 point) { TurnTo(Rotation::Along(point - Object()->Position())); }

void RoomDiyGirl::Frame() {
    if (!animator) return;
    if (fsmStatus == RoomDiyGirlFsmStatus::Walk) OnWalk();
    playerModel.Update(animator->Current().share);
}

void RoomDiyGirl::OnWalk() {
    const bool isIdle = _paths.empty() && pathState == PathState::None;
    if (pathState == PathState::Complete || isIdle) {
        pathState = PathState::None;
        _curPos = _destPos;
        fsmStatus = RoomDiyGirlFsmStatus::Wait;
        return;
    }

    fPathTime += Engine::Time::Delta();
    const bool isOver = fPathTime >= fMaxTime; // also when it takes no time
    const float share = isOver ? 1 : fPathTime / fMaxTime;
    if (pathState == PathState::Rotation) {
        Object()->SetRotation(Engine::Lerp(startRotation, endRotation, share));
        if (isOver) EndTurn();
    } else {
        if (girlPos < _paths.size()) Object()->SetPosition(Engine::Lerp(startPos, _paths[girlPos], share) + aside);
        if (isOver) EndStretch();
    }
}

void RoomDiyGirl::EndTurn() {
    constexpr float SecondsPerPoint = 1;
    // The turn after the last point finds girlPos past the end, and so the walk is known to be
    // complete.
    pathState = girlPos < _paths.size() ? PathState::Walk : PathState::Complete;
    fPathTime = 0;
    fMaxTime = SecondsPerPoint;
}

// Turns to the next point, or as she shall stand.
void RoomDiyGirl::EndStretch() {
    ++girlPos;
    if (girlPos < _paths.size()) {
        startPos = _paths[girlPos - 1];
        TurnToPoint(_paths[girlPos]);
    } else if (destRotation) {
        TurnTo(*destRotation);
    } else {
        TurnToPoint(MiddleOfRoom);
    }
}
} // namespace Game
