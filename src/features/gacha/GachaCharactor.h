#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/SceneObject.h"
#include <array>
#include <string>
#include <vector>

namespace Engine {
class Animator;
}

namespace Game {
// A drawn girl on the stage. The stars that she throws show the rarity.
class GachaCharactor : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static constexpr int Places = 6; // girls at further ones don't throw

    static const std::array<std::string, 4> effSoap; // by rarity, from 1

    // Makes a girl in the outfit of a card; null for girl 0. If she lacks her looks or her card, that is logged, and
    // her object stays empty.
    static Engine::Ref<GachaCharactor> Create(int girl, int girdSuit);

    // Returns the prefabs of all girls' heads and hair, to be preloaded.
    static std::vector<std::string> resources();

    void Play(); // the throw of her place
    void PlayBodyAnimation(const std::string& name);
    void ThrowSoap(const ObjectPtr& to);

    int index = 0; // of her place, from 0
    int soap = 1;  // the rarity, 1 to 4
    bool npc = false;
    Engine::Ref<Engine::Animator> bodyAnimator;
    int girlId = 0;

    DESCRIBE_CLASS(GachaCharactor, (Engine::Component));

  private:
    bool Throws() const { return IsActive() && index < Places && !npc; }

    void Load(int suit);
};

// Puts something on the head of the girl who stands at this place.
class GachaMount : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    ObjectPtr mountObj;       // the template
    std::string relativePath; // of the bone, from "Bip001"
    Engine::Vec3 position;
    Engine::Vec3 rotation;

    void Mount();
    void DeMount();
    void Destroyed() override;

    DESCRIBE(GachaMount, (Engine::Component), mountObj, relativePath, position, rotation, Mount, DeMount)

  private:
    ObjectPtr cachedObj;
};

// Shuffles its children each time it is switched off.
class GachaRandomPos : public Engine::Component {
  public:
    int childCount = 0; // 0 takes the number at the first shuffle

    void Disabled() override;

    DESCRIBE(GachaRandomPos, (Engine::Component), childCount)
};
} // namespace Game
