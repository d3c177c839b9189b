#pragma once
#include "engine/containers/OrderedSet.h"
#include "engine/scene/SceneObject.h"
#include <optional>

class AnimatorEffectEvent;
class AnimatorEventHandler;

namespace Engine {
class Animator;
class ParticleSystem;
class SimpleAnimation;
} // namespace Engine

// The effect of an AnimatorEffectEvent. It follows its slot until one of the event's rules ends it; then it may linger
// while its particles run out, is hidden, and after a last delay goes back to the EffectPool. The component stays on
// the pooled object for the next spawn. All effects hang below one object, "AnimatorEffects".
class AnimatorEffect : public Engine::Component {
  public:
    // Returns null, and logs why, if the slot or the prefab is missing. A missing prefab is not tried again.
    static Engine::Ref<AnimatorEffect> CreateNew(const std::shared_ptr<AnimatorEffectEvent>& effectEvent,
                                                 AnimatorEventHandler& handler, int layerIndex, int stateNameHash,
                                                 float createTime);
    static void DestroyAll();

    // Starts over, also when it lingers or is hidden. Returns false if the spawn of that number has been released.
    bool ResetCreateTime(int lastEffectIndex, float createTime);

    // Returns the serial number of this spawn, or -1 once it is released.
    int GetEffectIndex() const { return effectIndex; }

    // Releases the effect at once.
    void DestroyEffect();

    // Stops following, and poses the effect as it looks so many seconds into its life; for previews.
    void Simulate(float playbackTime);

    void Created() override;
    void LateFrame() override;

    DESCRIBE(AnimatorEffect, (Engine::Component), DestroyAll, GetEffectIndex, DestroyEffect, Simulate)

    static inline Engine::OrderedSet<std::string> nullObjects; // prefabs that failed to load in this level

  private:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // These two remember what the prefab had.
    struct ParticleData {
        Engine::Ref<Engine::ParticleSystem> ps;
        bool loop = false;
    };

    struct AnimatorData {
        Engine::Ref<Engine::Animator> an;
        bool enable = false;
    };

    static ObjectPtr Instantiate(AnimatorEffectEvent& event, const ObjectPtr& slot, const ObjectPtr& model);

    bool IsOver() const;
    void HideAndReleaseLater();
    void UpdateTransformInfo();
    void FollowRotation();
    void FollowPosition();
    void MultiplyFollowParentScaler();
    void SetParticleScaler(bool isActive);
    void ResetAnimator(bool toPlay);
    void RestoreLoops();

    static inline ObjectPtr ms_parent;
    static inline int ms_effectIndex = 0;

    std::vector<ParticleData> particleSystemDatas;
    std::vector<AnimatorData> animatorDatas;
    std::vector<Engine::Ref<Engine::SimpleAnimation>> animations;

    std::shared_ptr<const AnimatorEffectEvent> m_event;
    Engine::Ref<AnimatorEventHandler> m_handler;
    ObjectPtr m_followParent; // the slot
    int m_belongedLayerIndex = -1;
    int m_belongedStateHash = 0;
    float m_createTime = 0;
    Engine::Vec3 bornPosition; // of the slot
    Engine::Vec3 bornAngles;
    std::optional<float> disableLoopTime; // while it lingers, the game time at which it is hidden
    int effectIndex = -1;
};
