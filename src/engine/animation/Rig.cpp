/*
 * Turns clips into movement of scene objects. Bind resolves the names in a controller's clips to
 * objects and members and remembers how they were at first; Add then blends clips one by one into
 * a pending pose, and Show writes that pose and clears it. Bind must come before Add, because Add
 * uses the controller's indices for the lists that Bind fills. The remembered start values are the
 * base of each new pose and what Reset returns to.
 */
#include "engine/animation/Rig.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(Avatar)

void Rig::Bind(const AnimatorController& controller, const Ref<SceneObject>& root, const Avatar* avatar) {
    const Ref<AnimatorController> wanted = const_cast<AnimatorController&>(controller);
    // Cheap to call often: the search runs again only for another controller or a changed version.
    if (bound == wanted && version == controller.Version()) return;
    bound = wanted;
    version = controller.Version();
    bones.clear();
    targets.clear();
    if (controller.Bones().empty() && controller.Members().empty()) return;

    std::unordered_map<std::string, Ref<SceneObject>> named; // the first of each name, depth first
    // try_emplace keeps the first object when several share a name.
    for (auto& object : root->Descendants()) named.try_emplace(object->Name(), object);
    auto find = [&](std::string name) -> Ref<SceneObject> {
        if (name.empty()) return root;
        if (avatar)
            if (auto other = avatar->bones.find(name); other != avatar->bones.end()) name = other->second;
        if (auto found = named.find(name); found != named.end()) return found->second;
        return root->Child(name);
    };
    for (const std::string& name : controller.Bones()) {
        // Added even if no object is found, so that positions here stay those in
        // controller.Bones(), by which Add reaches them.
        Bone& bone = bones.emplace_back();
        bone.object = find(name);
        if (!bone.object) continue;
        const Pose present{bone.object->LocalPosition(), bone.object->LocalScale(), bone.object->LocalRotation()};
        // A pose already on record wins over the present one, which an earlier controller may have
        // moved.
        bone.start = startPoses.try_emplace(bone.object, present).first->second;
    }
    for (const auto& wantedMember : controller.Members()) {
        Target& target = targets.emplace_back();
        const Ref<SceneObject> object = find(wantedMember.object);
        if (!object) continue;
        const Ref<Object> owner =
            wantedMember.component.empty() ? Ref<Object>(object) : object->Get(wantedMember.component);
        if (!owner) continue;
        target.member = MemberPath(owner->DynamicType(), wantedMember.member);
        if (!target.member || target.member.IsText()) continue;
        target.object = owner;
        // Looks for a start value recorded earlier for the same member of the same object. If
        // there is none, `start` ends at the size, which is just the index that push_back fills.
        while (target.start < startValues.size() &&
               (startValues[target.start].object != owner || startValues[target.start].member != wantedMember.member))
            ++target.start;
        if (target.start == startValues.size())
            startValues.push_back({owner, wantedMember.member, target.member, target.member.Read(*owner)});
    }
}

// Clearing `bound` makes the next Bind search anew. That must happen before another Add, as
// targets hold indices into the cleared values.
void Rig::Forget() {
    bound = nullptr;
    startPoses.clear();
    startValues.clear();
}

void Rig::Reset() {
    for (const auto& [object, pose] : startPoses) {
        if (!object) continue;
        object->SetLocalPosition(pose.position);
        object->SetLocalRotation(pose.rotation);
        object->SetLocalScale(pose.scale);
    }
    for (const Start& start : startValues)
        if (start.object) start.link.Write(*start.object, start.value);
}

// False without keys, leaving `value` alone, so that the caller does not mark the part as set.
static bool Sample(const std::array<Curve, 3>& curves, float time, Vec3& value) {
    if (curves[0].keys.empty()) return false;
    value = {curves[0].At(time), curves[1].At(time), curves[2].At(time)};
    return true;
}

// The order of calls counts, as each one blends over the result so far: x = 0.5 at weight 1 and
// then 10 at weight 0.5 give 5.25. A negative index, as of a state without a clip, adds nothing.
void Rig::Add(const AnimatorController& controller, int index, float seconds, float weight) {
    if (index < 0 || !(weight > 0)) return;
    const auto& linked = controller.Clips()[static_cast<std::size_t>(index)];
    for (std::size_t i = 0; i < linked.bones.size(); ++i) {
        const auto& curves = linked.clip->bones[i];
        Bone& bone = bones[static_cast<std::size_t>(linked.bones[i])];
        if (!bone.object) continue;
        // The first clip since the last Show starts from the start pose, not from where the object
        // is now, so weights below 1 do not pile up from frame to frame.
        if (!bone.pose.parts) bone.pose = bone.start;
        Vec3 value;
        if (Sample(curves.position, seconds, value))
            bone.pose.position = Lerp(bone.pose.position, value, weight), bone.pose.parts |= 1;
        if (Sample(curves.angles, seconds, value))
            bone.pose.rotation = Slerp(bone.pose.rotation, Rotation::FromAngles(value), weight), bone.pose.parts |= 2;
        if (Sample(curves.scale, seconds, value))
            bone.pose.scale = Lerp(bone.pose.scale, value, weight), bone.pose.parts |= 4;
    }
    for (std::size_t i = 0; i < linked.members.size(); ++i) {
        Target& target = targets[static_cast<std::size_t>(linked.members[i])];
        if (!target.object) continue;
        // The same rule for members: the first value blends with the recorded start, later ones
        // with what is pending.
        const float before = target.isSet ? target.value : startValues[target.start].value.As<float>();
        target.value = Lerp(before, linked.clip->members[i].curve.At(seconds), weight);
        target.isSet = true;
    }
}

// Writes just the parts that a clip has set, so a clip with positions alone leaves rotation and
// scale to others.
void Rig::Show() {
    for (Bone& bone : bones) {
        // Cleared before the check for the object, so each bone begins the next pose afresh.
        const auto parts = std::exchange(bone.pose.parts, 0);
        if (!parts || !bone.object) continue;
        if (parts & 1) bone.object->SetLocalPosition(bone.pose.position);
        if (parts & 2) bone.object->SetLocalRotation(bone.pose.rotation);
        if (parts & 4) bone.object->SetLocalScale(bone.pose.scale);
    }
    for (Target& target : targets)
        if (std::exchange(target.isSet, false) && target.object) target.member.Write(*target.object, target.value);
}
} // namespace Engine
