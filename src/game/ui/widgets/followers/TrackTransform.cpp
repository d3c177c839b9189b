/*
 * Ties an effect to a target by a component that stays on the effect and can be used again.
 * Setting a target places the effect at once, and each late frame then repeats it. When the target
 * is gone or inactive, the callback runs, the component is disabled, which clears its state, and
 * the effect goes to the pool.
 */
#include "game/ui/widgets/followers/TrackTransform.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "game/effects/EffectPool.h"

REGISTER(TrackTransform)

using namespace Engine;

void TrackTransform::SetParticleTrack(const ObjectPtr& selfTarget, const ObjectPtr& targetObj, Vec3 offsetVect,
                                      PoolType type, const Action& parentHiden, std::optional<Vec3> forward,
                                      bool isLockRotate) {
    if (!selfTarget) return;
    const Ref<TrackTransform> track = selfTarget->GetOrAdd<TrackTransform>();
    // An earlier use may have left the component disabled, and then no late frame would run.
    track->SetEnabled(true);
    track->SetTrackTarget(targetObj, offsetVect, type, parentHiden, isLockRotate);
    // The target must be set first, since SetLocalForward does nothing without one.
    if (forward) track->SetLocalForward(*forward);
}

TrackTransform::ObjectPtr TrackTransform::GetParticleTrack(const ObjectPtr& selfTarget) {
    const Ref<TrackTransform> track = selfTarget ? selfTarget->Get<TrackTransform>() : nullptr;
    return track ? track->trackTrans : nullptr;
}

void TrackTransform::SetTrackTarget(const ObjectPtr& target, std::optional<Vec3> position, PoolType type,
                                    const Action& onHidden, bool lockRotation) {
    trackTrans = target;
    LocalPosition = position.value_or(LocalPosition);
    poolType = type;
    parentHiden = onHidden;
    isLockRotate = lockRotation;
    Follow();
}

void TrackTransform::SetLocalForward(Vec3 forward) {
    // Measured once, so later turns of the target carry the effect along.
    if (trackTrans) localRotation = Rotation::Between(trackTrans->Forward(), forward);
}

void TrackTransform::Follow() const {
    if (!trackTrans) return;
    Object()->SetPosition(trackTrans->Position() + LocalPosition);
    if (!isLockRotate) Object()->SetRotation(trackTrans->Rotation() * localRotation);
}

void TrackTransform::LateFrame() {
    Follow();
    if (trackTrans && trackTrans->IsActive()) return;

    // Fetched before the callback, which may destroy the effect and this component with it. After
    // that no member may be touched.
    const ObjectPtr effect = Object();
    parentHiden();
    if (!effect) return;
    SetEnabled(false); // also where the pool doesn't hide the effect at once
    Game::EffectPool::Free(effect);
}

// Leaves nothing for the next use. An old offset would otherwise return when SetTrackTarget gets
// no position.
void TrackTransform::Disabled() {
    trackTrans = nullptr;
    LocalPosition = {};
    localRotation = Rotation::Identity;
    parentHiden = nullptr;
}
