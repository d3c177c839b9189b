// The pose of scene objects.
#include "engine/io/Log.h"
#include "engine/scene/SceneObject.h"
#include <cmath>
#include <utility>

namespace Engine {
// A flattened axis has no inverse; 0 keeps infinities and NaN from a zero scale out of local
// positions.
static float Divide(float value, float scale) { return scale == 0 ? 0 : value / scale; }

static Vec3 Divide(Vec3 value, Vec3 scale) {
    return {Divide(value.x, scale.x), Divide(value.y, scale.y), Divide(value.z, scale.z)};
}

// Shared by all objects. It grows with every call of PoseChanged, even one that returns early, so
// an equal value means that no pose was changed in between.
static std::uint32_t poseChanges = 1;

std::uint32_t SceneObject::PoseChanges() { return poseChanges; }

// Relies on the rule that below an object with an unknown pose no pose is known, which UpdatePose
// keeps by bringing the parents up to date first. Three changes without a read in between walk
// through the children only once.
void SceneObject::PoseChanged() {
    ++poseChanges;
    if (!poseKnown) return; // nobody has read it since the last change, so all below are marked already
    poseKnown = false;
    ++poseStamp;
    // The flag keeps a watch from being listed twice; it is listed again only after its entered
    // flag has been cleared.
    for (PoseWatch* watch = watches; watch; watch = watch->next)
        if (!std::exchange(watch->entered, true)) watch->moved->push_back(watch);
    for (SceneObject* child : children) child->PoseChanged();
}

// The list runs through the watches themselves, so a watch must stay where it is in memory until
// Unwatch, and must not be added while it is already in the list.
void SceneObject::Watch(PoseWatch& watch) { watch.next = std::exchange(watches, &watch); }

// Walks over the links instead of the watches, so the first one needs no special case. A watch
// that isn't in the list changes nothing.
void SceneObject::Unwatch(PoseWatch& watch) {
    for (PoseWatch** place = &watches; *place; place = &(*place)->next)
        if (*place == &watch) {
            *place = std::exchange(watch.next, nullptr);
            return;
        }
}

// Climbs only as far as the nearest ancestor whose pose is known, then fills the caches on the way
// back down.
void SceneObject::UpdatePose() const {
    if (poseKnown) return;
    toWorld = Matrix::Pose(position, rotation, scale);
    worldRotation = rotation.OrIdentity();
    worldScale = scale;
    if (parent) {
        parent->UpdatePose();
        // The parent's matrix stands on the left: a point passes through the object's own pose
        // first.
        toWorld = parent->toWorld * toWorld;
        worldRotation = parent->worldRotation * worldRotation;
        worldScale = parent->worldScale * worldScale;
    }
    poseKnown = true;
}

const Matrix& SceneObject::LocalToWorld() const {
    UpdatePose();
    return toWorld;
}

Vec3 SceneObject::Position() const {
    UpdatePose();
    return {toWorld(0, 3), toWorld(1, 3), toWorld(2, 3)};
}

Rotation SceneObject::Rotation() const {
    UpdatePose();
    return worldRotation;
}

Vec3 SceneObject::Scale() const {
    UpdatePose();
    return worldScale;
}

void SceneObject::SetLocalPosition(Vec3 value) {
    // Checked before anything is stored, because a NaN would spread through the matrices to all
    // objects below.
    if (!std::isfinite(value.x) || !std::isfinite(value.y) || !std::isfinite(value.z)) [[unlikely]] {
        Log::Error(Describe() + " was given a position that is not a finite number, and stays where it is.");
        return;
    }
    position = value;
    PoseChanged();
}

void SceneObject::SetLocalRotation(Engine::Rotation value) {
    rotation = value;
    PoseChanged();
}

void SceneObject::SetLocalScale(Vec3 value) {
    scale = value;
    PoseChanged();
}

void SceneObject::SetPosition(Vec3 value) { SetLocalPosition(parent ? parent->ToLocal(value) : value); }

void SceneObject::SetRotation(Engine::Rotation value) {
    // The parent's inverse cancels out when UpdatePose multiplies the parent's rotation in again.
    SetLocalRotation(parent ? parent->Rotation().Inverse() * value : value);
}

Vec3 SceneObject::ToWorld(Vec3 point) const { return LocalToWorld().Point(point); }

// Undoes the poses from the root downwards, and in each the position, then the rotation, then the
// scale. Without parent and rotation, at x = 10 with scale 2, the world's 16 becomes (16 - 10) / 2
// = 3.
Vec3 SceneObject::ToLocal(Vec3 point) const {
    if (parent) point = parent->ToLocal(point);
    return Divide(rotation.OrIdentity().Inverse() * (point - position), scale);
}

void SceneObject::SetForward(Vec3 direction) {
    if (direction != Vec3{}) SetRotation(Engine::Rotation::Along(direction));
}

void SceneObject::LookAt(Vec3 point, Vec3 up) {
    Vec3 direction = point - Position();
    if (direction != Vec3{}) SetRotation(Engine::Rotation::Along(direction, up));
}

void SceneObject::Move(Vec3 shift, Space space) {
    SetPosition(Position() + (space == Space::Own ? DirectionToWorld(shift) : shift));
}

// A turn on the right goes around the object's own axes, one on the left around those of the
// world.
void SceneObject::Turn(Vec3 degrees, Space space) {
    Engine::Rotation turn = Engine::Rotation::FromAngles(degrees);
    if (space == Space::Own)
        SetLocalRotation((rotation * turn).Normalized());
    else
        SetRotation((turn * Rotation()).Normalized());
}

void SceneObject::TurnAround(Vec3 point, Vec3 axis, float degrees) {
    Engine::Rotation turn = Engine::Rotation::About(axis, degrees);
    Vec3 place = point + turn * (Position() - point);
    SetRotation((turn * Rotation()).Normalized());
    SetPosition(place);
}
} // namespace Engine
