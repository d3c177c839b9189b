#pragma once
#include "engine/animation/AnimatorController.h"
#include "engine/math/Rotation.h"
#include "engine/tween/Member.h"

namespace Engine {
class SceneObject;

// Names the bones of a skeleton: for a name in the clips that of the scene object, where they differ.
struct Avatar {
    std::string name;
    std::unordered_map<std::string, std::string> bones;
    DESCRIBE(Avatar, (), name, bones)
};

// The scene objects and members that a controller's clips move, found below one object, and the pose in the making.
class Rig {
  public:
    // Finds everything anew when the controller, one of its clips or the skeleton has changed.
    void Bind(const AnimatorController& controller, const Ref<SceneObject>& root, const Avatar* avatar = nullptr);
    void Forget() { bound = nullptr; }
    bool IsBound() const { return static_cast<bool>(bound); }
    void Reset(); // back to the pose that was found

    // Blends a moment of a clip over what has been added since the last Show; a weight of 1 replaces it.
    void Add(const AnimatorController& controller, int clip, float seconds, float weight);
    void Show();

  private:
    struct Pose {
        Vec3 position, scale;
        Rotation rotation;
        std::uint8_t parts = 0; // that the clips have set: position, rotation, scale
    };
    struct Bone {
        Ref<SceneObject> object;
        Pose start, pose;
    };
    struct Target {
        Ref<Object> object;
        Engine::Member member;
        TweenValue start;
        float value = 0;
        bool isSet = false;
    };
    static void Write(const Bone& bone, const Pose& pose);

    Ref<AnimatorController> bound;
    int version = 0;
    std::vector<Bone> bones;
    std::vector<Target> targets;
};
} // namespace Engine
