#pragma once
#include "engine/math/Rotation.h"
#include "engine/scene/Component.h"
#include <vector>

namespace Engine {
// Lets hair, ribbons and the like swing after the movement of their owner. Switched off, they stay as posed.
class SpringBones final : public Component {
  public:
    std::vector<Ref<SceneObject>> roots; // of the chains; each bone swings with all below it
    float stiffness = 0.1f;              // how much of the way back to its pose a bone goes in a 60th of a second
    float drag = 0.2f;                   // how much of its swing it loses in that time

    void Enabled() override;
    void LateFrame() override;

  private:
    struct Bone {
        Ref<SceneObject> object;
        Vec3 tip; // in the bone's own space
        Rotation rest;
        Vec3 now, before; // the tip in the world
    };

    void Swing(Bone& bone, float share);
    std::vector<Bone> bones;

    DESCRIBE(SpringBones, (Component), roots, stiffness, drag)
};
} // namespace Engine
