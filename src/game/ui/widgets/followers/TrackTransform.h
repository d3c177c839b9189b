#pragma once
#include "engine/math/Rotation.h"
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include <optional>

DEFINE_ENUM(PoolType, int, Player, NPC, Monster, Effect, DamageInfo, TopName, MonsterHP, TalkInfo, Count)

// Keeps a pooled effect at a target, and returns it to the effect pool when the target is hidden or destroyed.
// Disabling the component leaves the effect where it is.
class TrackTransform : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Action = Engine::Callback<void()>;

    Engine::Vec3 LocalPosition; // added to the target's position, along the world's axes
    Engine::Rotation localRotation = Engine::Rotation::Identity;
    PoolType poolType = PoolType::Player;
    bool isLockRotate = false; // the effect's rotation is left alone

    // Lets the effect `selfTarget` follow `targetObj`. `parentHiden` runs just before the effect is freed.
    static void SetParticleTrack(const ObjectPtr& selfTarget, const ObjectPtr& targetObj, Engine::Vec3 offsetVect = {},
                                 PoolType type = PoolType::Effect, const Action& parentHiden = {},
                                 std::optional<Engine::Vec3> forward = {}, bool isLockRotate = false);
    // Returns what an effect follows, or null.
    static ObjectPtr GetParticleTrack(const ObjectPtr& selfTarget);

    // Without a position the old offset stays.
    void SetTrackTarget(const ObjectPtr& target, std::optional<Engine::Vec3> position, PoolType type,
                        const Action& onHidden, bool lockRotation);
    // Turns the effect by the rotation that leads from the target's forward direction to `forward`.
    void SetLocalForward(Engine::Vec3 forward);

    const ObjectPtr& GetTrackTarget() const { return trackTrans; }

    const ObjectPtr& TrackObj() const { return trackTrans; }

    void LateFrame() override;
    void Disabled() override;

  private:
    void Follow() const;

    ObjectPtr trackTrans;
    Action parentHiden;

    DESCRIBE_CLASS(TrackTransform, (Engine::Component)) {
        MEMBERS(TrackTransform, trackTrans, LocalPosition, localRotation, poolType, isLockRotate, GetParticleTrack)
        d.Property("TrackObj", &TrackTransform::TrackObj);
    }
};
