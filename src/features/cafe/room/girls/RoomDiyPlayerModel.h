#pragma once
#include "engine/animation/Animator.h"
#include "engine/containers/OrderedMap.h"
#include "features/cafe/room/config/RoomDiyConfig.h"

namespace Game {
// The body of a girl in her room, in her first outfit, and the effects that go with her animations.
class RoomDiyPlayerModel {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Returns the girl's animator, or null, with a note in the log, if a part of her is missing.
    Engine::Ref<Engine::Animator> Init(const ObjectPtr& girl, int girlId);

    void OnBeginAnimation(const std::string& name);
    void Update(float passes); // of the present animation
    void SetActive(bool isShown);

  private:
    struct ItemState {
        ObjectPtr obj; // null if the effect is missing
        std::shared_ptr<DiyGirlActionParticleCfg> cfg;
    };

    ObjectPtr ParticleOf(const std::string& path);

    ObjectPtr object;
    Engine::OrderedMap<std::string, ObjectPtr> dicParticles; // by their prefabs
    std::vector<ItemState> particleStates;                   // of the present animation
};
} // namespace Game
