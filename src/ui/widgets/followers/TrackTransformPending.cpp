/*
 * Registers TrackTransform for reflection and defines the methods that take its track, target and
 * forward direction, along with its late-frame, disable and follow steps. Each gives its name to
 * NOT_BUILT. The objects, offsets and callbacks passed in are left unnamed in the signatures, so
 * nothing is stored and no callback is run here.
 */
#include "config/records/Levels.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "ui/widgets/followers/TrackTransform.h"

REGISTER(TrackTransform)

auto TrackTransform::SetParticleTrack(const Engine::Ref<Engine::SceneObject>&, const Engine::Ref<Engine::SceneObject>&,
                                      Engine::Vec3, PoolType, const Engine::Callback<void()>&,
                                      std::optional<Engine::Vec3>, bool) -> void {
    NOT_BUILT("SetParticleTrack");
}

auto TrackTransform::GetParticleTrack(const Engine::Ref<Engine::SceneObject>&) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetParticleTrack");
    // The caller gets a default-made Ref if control comes this far.
    return {};
}

auto TrackTransform::SetTrackTarget(const Engine::Ref<Engine::SceneObject>&, std::optional<Engine::Vec3>, PoolType,
                                    const Engine::Callback<void()>&, bool) -> void {
    NOT_BUILT("SetTrackTarget");
}

auto TrackTransform::SetLocalForward(Engine::Vec3) -> void { NOT_BUILT("SetLocalForward"); }

auto TrackTransform::LateFrame() -> void { NOT_BUILT("LateFrame"); }

auto TrackTransform::Disabled() -> void { NOT_BUILT("Disabled"); }

// Const, so it can't reassign the component's own non-mutable fields.
auto TrackTransform::Follow() const -> void { NOT_BUILT("Follow"); }
