/*
 * Registers BulletStorm and defines its start, per-step, placement and casting methods. OnStart
 * keeps none of its arguments, so the getters do not depend on it having run. Update,
 * OnFixedUpdate and the cast methods do not call one another, and the placement getters return
 * value-initialised objects.
 */
#include "combat/girls/SchoolPlayerController.h"
#include "combat/patterns/BulletStorm.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(BulletStorm)

auto BulletStorm::OnStart(const Engine::Ref<SchoolBaseController>&, std::shared_ptr<const BulletStormCfg>,
                          std::span<const BulletStormEvent>, int, const Engine::Ref<Engine::SceneObject>&,
                          std::optional<Engine::Vec3>) -> void {
    // The events arrive as a std::span, which refers to the caller's storage without owning it.
    // Code that needs them after the call has to copy them or be sure that the storage outlives
    // the storm.
    NOT_BUILT("OnStart");
}

auto BulletStorm::Update() -> void { NOT_BUILT("Update"); }

auto BulletStorm::OnFree() -> void { NOT_BUILT("OnFree"); }

auto BulletStorm::skillId() const -> int {
    NOT_BUILT("skillId");
    // The 0 is not taken from the id passed to OnStart.
    return {};
}

auto BulletStorm::isCanCastGroup() const -> bool {
    NOT_BUILT("isCanCastGroup");
    return {};
}

auto BulletStorm::isBindChildren() const -> bool {
    NOT_BUILT("isBindChildren");
    return {};
}

auto BulletStorm::BindChilRotaType() const -> BsBindChildRotaType {
    NOT_BUILT("BindChilRotaType");
    // Value-initialised, which for an enum is zero.
    return {};
}

auto BulletStorm::GetBasePosition() const -> Engine::Vec3 {
    NOT_BUILT("GetBasePosition");
    // A value-initialised Vec3, unrelated to the bound object or to the optional start position.
    return {};
}

auto BulletStorm::GetBaseRotation() const -> Engine::Rotation {
    NOT_BUILT("GetBaseRotation");
    // What rotation this stands for depends on how Engine::Rotation initialises itself; do not
    // assume that it is the identity.
    return {};
}

auto BulletStorm::GetBindSocket() const -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetBindSocket");
    return {};
}

auto BulletStorm::GetBulletPosQua(int) const -> BulletStorm::CastEffctPosQua {
    NOT_BUILT("GetBulletPosQua");
    // The index is not read, so each bullet of a group gets an equal value.
    return {};
}

auto BulletStorm::AddMoveAngle(float) -> void { NOT_BUILT("AddMoveAngle"); }

auto BulletStorm::AngleNormalized(float) -> float {
    NOT_BUILT("AngleNormalized");
    // Gives 0.0f for each input: 370.0f and -90.0f both come back as 0, so the original angle is
    // lost unless the caller keeps it.
    return {};
}

auto BulletStorm::SampleBase() const -> BulletStorm::BaseSample {
    NOT_BUILT("SampleBase");
    return {};
}

auto BulletStorm::OnFixedUpdate() -> void { NOT_BUILT("OnFixedUpdate"); }

auto BulletStorm::UpdateSpeed() -> void { NOT_BUILT("UpdateSpeed"); }

auto BulletStorm::CastGroupBullet() -> float {
    NOT_BUILT("CastGroupBullet");
    // The float is 0.0f and comes from no bullet, as CastSKill is not called from here.
    return {};
}

auto BulletStorm::CastWholeGroup() -> void { NOT_BUILT("CastWholeGroup"); }

auto BulletStorm::UpdateCastGroupBullet() -> void { NOT_BUILT("UpdateCastGroupBullet"); }

auto BulletStorm::CastSKill(const BulletStorm::CastEffctPosQua&) -> void { NOT_BUILT("CastSKill"); }

auto BulletStorm::EffectDelay() const -> float {
    NOT_BUILT("EffectDelay");
    // A caller that waits for this delay waits 0 and goes on at once.
    return {};
}

auto BulletStorm::AnnounceSpot(const BulletStorm::CastEffctPosQua&, bool) -> void { NOT_BUILT("AnnounceSpot"); }

auto BulletStorm::ShowSpotEffect(const std::string&, const BulletStorm::CastEffctPosQua&, bool) -> void {
    NOT_BUILT("ShowSpotEffect");
}
