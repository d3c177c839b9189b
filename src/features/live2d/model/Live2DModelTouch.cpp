/*
 * Turns touches on the model into motions and reactions. A touch passes through BeginHit, Hitting
 * and EndHit, which share its info: hitting marks a touch that has been taken up, and without it
 * EndHit neither reacts nor reports. Motions are picked from the action by Level, which comes from
 * the player's girl, so a locked action or a missing level leads to no motion of its own.
 */
#include "engine/time/Time.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/touch/L2DTouchInfo.h"
#include "features/live2d/touch/Live2DEvent.h"
#include "game/account/Player.h"
#include "game/config/Girl.h"

using namespace Engine;

namespace Game {
constexpr float StandFade = 0.3f;        // seconds
constexpr float SecondFingerRest = 0.3f; // seconds after the second finger's reaction in which the first has none

// A touch begins: she plays the action's drag motion, or stands and waits for the end.
void Live2DModel::BeginHit(L2DTouchInfo& info) {
    const auto action = info.cfg;
    if (!action || IsLocked(*action)) return;
    // Cleared before the event check, so a touch of another kind cannot carry an earlier mark into
    // EndHit.
    info.hitting = false;
    if (!action->IsPointerEvent() && !action->IsDragEvent()) return;

    const auto level = action->GetLevel(Level());
    const bool isDragPlayed = level && action->IsDragEvent() && PlayMotionOrSequence(level->GetDragMotion());
    if (!isDragPlayed) PlayStand();
    info.hitting = true;
}

void Live2DModel::PlayStand() {
    if (const MotionPtr stand = CurrentStand()) Play(stand->name, StandFade);
}

void Live2DModel::Hitting(L2DTouchInfo& info) {
    const auto action = info.cfg;
    // Takes up a drag that BeginHit has not, and only once: hitting, set below, keeps the motion
    // from starting anew at each call.
    if (!action || IsLocked(*action) || !action->IsDragEvent() || !info.isDragging || info.hitting) return;
    if (const auto level = action->GetLevel(Level())) PlayMotionOrSequence(level->GetDragMotion());
    info.hitting = true;
}

void Live2DModel::EndHit(L2DTouchInfo& info, int idx) {
    if (!info.hitting) return;
    const auto action = info.cfg;
    const bool isSecondFinger = idx == 1;
    // A second finger may react at any time. If its reaction was at 10.0 s, a first finger lifted
    // at 10.2 plays nothing, not even the stand, yet its touch still ends below and is reported.
    if (isSecondFinger || Time::Real() - lastSecondHitTime > SecondFingerRest) {
        if (action && PlayReaction(*action, info.isDragging)) {
            nextMotions.push_back(StandEntry());
            nextMotions.push_back(StandEntry());
            if (isSecondFinger) lastSecondHitTime = Time::Real();
        } else if (!isDisableAllAction()) {
            PlayStand();
        }
    }
    info.hitting = false;
    const auto facade = Interface.lock();
    if (action && facade) facade->eventActionEnd(action->action);
}

bool Live2DModel::PlayReaction(const Live2D::Action& action, bool wasDragged) {
    if (IsLocked(action) || (l2dEvent && l2dEvent->IsTouchHeadLove(action))) return false;
    const auto level = action.GetLevel(Level());
    // Entry 1 is used only when IsBoth holds and the touch was dragged; a plain tap on the same
    // action takes entry 0.
    return level && PlayMotionOrSequence(level->GetMotion(action.IsBoth() && wasDragged ? 1 : 0));
}

std::shared_ptr<Live2D::Action> Live2DModel::GetAction(const std::string& action) const {
    const auto found = std::ranges::find(actions, action, [](const auto& entry) { return entry->action; });
    return found == actions.end() ? nullptr : *found;
}

std::shared_ptr<Girl> Live2DModel::GetGirl() {
    // Looked up until it is found and then kept; until then Level gives 0.
    if (!girlInfo && Player::me) girlInfo = Player::me->GetGirl(girl);
    return girlInfo;
}

int Live2DModel::Level() {
    const auto owned = GetGirl();
    return owned ? static_cast<int>(owned->Level) : 0;
}

std::optional<Vec2> Live2DModel::GetHeadScreenPoint() {
    return l2dEvent ? l2dEvent->GetHeadScreenPoint() : std::nullopt;
}

bool Live2DModel::IsTouchGift() { return l2dEvent && l2dEvent->IsTouchGiftRegion(); }
} // namespace Game
