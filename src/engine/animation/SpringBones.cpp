/*
 * Lets chains of bones trail behind their pose. The first LateFrame after Enabled records each
 * bone's rest rotation and tip; each step then moves the tips on with their momentum, pulls them
 * towards the pose and turns the bones to them.
 */
#include "engine/animation/SpringBones.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

namespace Engine {
REGISTER(SpringBones)

void SpringBones::Enabled() { bones.clear(); }

void SpringBones::LateFrame() {
    if (bones.empty())
        for (const auto& root : roots) {
            if (!root) continue;
            std::vector<Ref<SceneObject>> chain = root->Descendants();
            chain.insert(chain.begin(), root);
            for (const auto& object : chain) {
                const Vec3 tip = object->ChildCount() ? object->Child(0)->LocalPosition() : Vec3{0, -0.1f, 0};
                const Vec3 world = object->ToWorld(tip);
                bones.push_back({object, tip, object->LocalRotation(), world, world});
            }
        }
    // 1 at 60 frames a second, 0.5 at 120; a slower frame still counts as one step.
    const float share = Clamp01(Time::Delta() * 60);
    if (share <= 0) return;
    for (Bone& bone : bones) // parents first
        if (bone.object) Swing(bone, share);
}

void SpringBones::Swing(Bone& bone, float share) {
    SceneObject& object = *bone.object;
    // Back to rest first, or posed would include the swing of the frame before.
    object.SetLocalRotation(bone.rest);
    const Vec3 base = object.Position(), posed = object.ToWorld(bone.tip);
    Vec3 next = bone.now + (bone.now - bone.before) * (1 - Clamp01(drag * share));
    next += (posed - next) * Clamp01(stiffness * share);
    const float length = Distance(base, posed);
    const Vec3 direction = (next - base).Normalized();
    if (!(length > 0) || direction == Vec3{}) return;
    bone.before = bone.now;
    // Put back at the bone's length, so that it turns without stretching.
    bone.now = base + direction * length;
    object.SetRotation(Rotation::Between(posed - base, direction) * object.Rotation());
}
} // namespace Engine
