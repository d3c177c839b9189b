#pragma once
#include "engine/animation/AnimatorController.h"
#include "engine/math/Rotation.h"
#include "engine/tween/MemberPath.h"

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
    void Forget(); // the start pose, too
    void Reset();  // back to the pose that was found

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
        Pose start, pose; // `start` has no parts set
    };

    struct Target {
        Ref<Object> object;
        MemberPath member;
        std::size_t start = 0;
        float value = 0;
        bool isSet = false;
    };

    Ref<AnimatorController> bound;
    int version = 0;
    std::vector<Bone> bones;
    std::vector<Target> targets;

    // What the first controller found holds for those that follow it.
    struct Start {
        Ref<Object> object;
        std::string member;
        MemberPath link;
        TweenValue value;
    };

    std::unordered_map<Ref<SceneObject>, Pose> startPoses;
    std::vector<Start> startValues;
};
} // namespace Engine
