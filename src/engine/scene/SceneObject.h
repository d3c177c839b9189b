#pragma once
#include "engine/math/Matrix.h"
#include "engine/reflect/Value.h"
#include "engine/scene/Component.h"
#include <typeinfo>
#include <vector>

namespace Engine {
class Scene;
class Type;

enum class Include : bool { Active, Inactive }; // searches reach active objects only, or all
enum class Keep : bool { World, Local };        // what a new parent leaves as it is
enum class Space : bool { World, Own };

// Hears of every change of an object's world pose, once until it has looked at the pose. Lives longer than its place in
// the object's list.
struct PoseWatch {
    std::vector<PoseWatch*>* moved = nullptr; // where it enters itself
    PoseWatch* next = nullptr;                // on the same object
    bool entered = false;
};

// A node of the scene's tree, with a pose and components. Made by Scene::New and Scene::Copy.
class SceneObject final : public Object {
  public:
    ~SceneObject() override;

    const std::string& Name() const { return name; }

    void SetName(std::string value) { name = std::move(value); }

    const std::string& Tag() const { return tag; }

    void SetTag(std::string value) { tag = std::move(value); }

    int Layer() const { return layer; } // 0 to 31, see Layers.h

    void SetLayer(int value);      // throws outside 0 to 31
    void SetLayerBelow(int value); // of the object and all below it
    std::string Describe() const override;

    // Switching acts inside the call: the hooks of everything whose state changes run at once, in tree order.
    bool IsSwitchedOn() const { return own; } // the own flag

    bool IsActive() const { return active; } // with all its ancestors

    void SetActive(bool value);

    std::uint32_t Switches() const { return switches; } // how often IsActive has changed

    bool IsPrefab() const { return !standing; } // belongs to no scene, gets no hooks

    // Components. Searches take a base class, too, find disabled components, and give null when there is nothing.
    template <class T>
    Ref<T> Add() {
        auto* component = new T;
        return static_cast<T*>(Attach(component, Component::HooksOf<T>()).Get());
    }

    Ref<Component> Add(const Type& type);
    Ref<Component> Add(std::string_view className);

    template <class T>
    Ref<T> Get() const {
        return Found<T>(Search(Reach::Here, Include::Inactive, &As<T>, nullptr));
    }

    template <class T>
    Ref<T> GetOrAdd() {
        Ref<T> found = Get<T>();
        return found ? found : Add<T>();
    }

    template <class T>
    std::vector<Ref<T>> All() const {
        return FoundAll<T>(Reach::Here, Include::Inactive);
    }

    template <class T>
    Ref<T> Below(Include include = Include::Active) const { // this object first, then depth first
        return Found<T>(Search(Reach::Below, include, &As<T>, nullptr));
    }

    template <class T>
    std::vector<Ref<T>> AllBelow(Include include = Include::Active) const {
        return FoundAll<T>(Reach::Below, include);
    }

    template <class T>
    Ref<T> Above() const { // this object, then each parent, inactive ones too
        return Found<T>(Search(Reach::Above, Include::Inactive, &As<T>, nullptr));
    }

    template <class T>
    std::vector<Ref<T>> AllAbove() const {
        return FoundAll<T>(Reach::Above, Include::Inactive);
    }

    Ref<Component> Get(const Type& type) const;
    Ref<Component> Get(std::string_view className) const;

    std::vector<Ref<Component>> Components() const { return All<Component>(); }

    // Replaces the list's content by the components that override a hook. A list that is kept doesn't allocate again.
    void ComponentsWith(Component::Hook hook, std::vector<Ref<Component>>& into) const;

    // The tree. Later siblings are drawn on top; the order is that of the data in every process.
    Ref<SceneObject> Parent() const { return parent; }

    void SetParent(Ref<SceneObject> newParent, Keep keep = Keep::World); // becomes the last child
    Ref<SceneObject> Root() const;

    int ChildCount() const { return static_cast<int>(children.size()); }

    Ref<SceneObject> Child(int index) const;             // throws outside the list
    Ref<SceneObject> Child(std::string_view path) const; // "Panel/Bar": direct children by exact name; or null
    std::vector<Ref<SceneObject>> Children() const;      // a copy, so that they may be moved meanwhile
    std::vector<Ref<SceneObject>> Descendants() const;   // depth first
    void DetachChildren();
    int Index() const;        // the place among the siblings
    void SetIndex(int index); // at or past the end means last
    bool IsOrIsAbove(const Ref<SceneObject>& other) const;
    Ref<Scene> InScene() const;

    // The pose. A write holds at once, for all children and for the next cast, too.
    Vec3 Position() const;
    Engine::Rotation Rotation() const;

    Vec3 Angles() const { return Rotation().Angles(); }

    Vec3 Scale() const; // in the world; read only
    void SetPosition(Vec3 value);
    void SetRotation(Engine::Rotation value);

    void SetAngles(Vec3 value) { SetRotation(Engine::Rotation::FromAngles(value)); }

    Vec3 LocalPosition() const { return position; }

    Engine::Rotation LocalRotation() const { return rotation; }

    Vec3 LocalAngles() const { return rotation.Angles(); }

    Vec3 LocalScale() const { return scale; }

    void SetLocalPosition(Vec3 value);
    void SetLocalRotation(Engine::Rotation value);

    void SetLocalAngles(Vec3 value) { SetLocalRotation(Engine::Rotation::FromAngles(value)); }

    void SetLocalScale(Vec3 value);

    Vec3 Forward() const { return Rotation() * Vec3::Forward; }

    Vec3 Right() const { return Rotation() * Vec3::Right; }

    Vec3 Up() const { return Rotation() * Vec3::Up; }

    void SetForward(Vec3 direction); // a zero vector leaves it as it is
    void LookAt(Vec3 point, Vec3 up = Vec3::Up);
    void Move(Vec3 shift, Space space = Space::Own);
    void Turn(Vec3 degrees, Space space = Space::Own);
    void TurnAround(Vec3 point, Vec3 axis, float degrees);

    Vec3 ToWorld(Vec3 localPoint) const;
    Vec3 ToLocal(Vec3 worldPoint) const; // 0 along an axis of scale 0

    Vec3 DirectionToWorld(Vec3 direction) const { return Rotation() * direction; } // only turned

    Vec3 DirectionToLocal(Vec3 direction) const { return Rotation().Inverse() * direction; }

    const Matrix& LocalToWorld() const;

    // Changes whenever the world pose may have changed since it was last read.
    std::uint32_t PoseStamp() const { return poseStamp; }

    static std::uint32_t PoseChanges(); // the same over all objects
    void Watch(PoseWatch& watch);
    void Unwatch(PoseWatch& watch);

    // Calls a method at once on every component that declares it; no receiver is no error.
    void Send(std::string_view method, const Value& argument = {});
    void SendAbove(std::string_view method, const Value& argument = {}); // also on all ancestors
    void SendBelow(std::string_view method, const Value& argument = {}); // also on all descendants
    void StopEverything(); // ends every routine and delayed call of the object's components

  private:
    friend class Scene;
    friend class Component;
    friend class Assembly;
    enum class Reach : std::uint8_t { Here, Below, Above };
    using Match = bool (*)(Component&);

    explicit SceneObject(std::string_view objectName) : name(objectName) {}

    template <class T>
    static bool As(Component& component) {
        return typeid(component) == typeid(T) || dynamic_cast<T*>(&component);
    }

    template <class T>
    static Ref<T> Found(Component* component) {
        return component ? static_cast<T*>(component) : nullptr;
    }

    template <class T>
    std::vector<Ref<T>> FoundAll(Reach reach, Include include) const {
        std::vector<Component*> found;
        Search(reach, include, &As<T>, &found);
        std::vector<Ref<T>> all;
        all.reserve(found.size());
        for (Component* component : found) all.push_back(static_cast<T*>(component));
        return all;
    }

    // The first match, or all of them into the list.
    Component* Search(Reach reach, Include include, Match match, std::vector<Component*>* all) const;
    bool SearchHere(Match match, std::vector<Component*>*& all, Component*& first) const;
    bool SearchBelow(Include include, Match match, std::vector<Component*>*& all, Component*& first) const;
    Ref<Component> Attach(Component* component, std::uint32_t hooks);
    SceneObject* Follow(std::string_view path, Include include);
    SceneObject* FollowBelow(std::string_view path, Include include);
    void Link(SceneObject* newParent);
    void Unlink();
    std::vector<SceneObject*>& Siblings() const;
    void UpdateActive();
    static void Wake(const std::vector<Ref<Component>>& components);
    void MarkForDestroy(); // no steps, frames, routines and contacts any more, for all below it, too
    void Rescue();         // it was moved away from one that is marked for destruction
    bool HasEnded() const;
    void Collect(std::vector<Ref<Component>>& all, bool activeOnly) const; // with those that searches don't find
    void PoseChanged();
    void UpdatePose() const;

    std::string name, tag;
    // The tree owns its objects and components, so these are the only plain pointers that are kept.
    SceneObject* parent = nullptr;
    Scene* scene = nullptr; // of a root
    std::vector<SceneObject*> children;
    std::vector<Component*> components;
    Vec3 position, scale = Vec3::One;
    Engine::Rotation rotation = Engine::Rotation::Identity;
    mutable Matrix toWorld;
    mutable Engine::Rotation worldRotation;
    mutable Vec3 worldScale;
    mutable bool poseKnown = false;
    std::uint32_t poseStamp = 1;
    std::uint32_t switches = 0;
    int layer = 0;
    bool own = true, active = false;
    bool standing = false; // part of a scene that is built, not of a prefab
    bool doomed = false;   // marked for destruction itself
    bool dying = false;    // … or one above it
    PoseWatch* watches = nullptr;

    DESCRIBE_CLASS(SceneObject, (Object)) {
        d.Property("name", &SceneObject::Name, &SceneObject::SetName);
        d.Property("tag", &SceneObject::Tag, &SceneObject::SetTag);
        d.Property("layer", &SceneObject::Layer, &SceneObject::SetLayer);
        d.Property("position", &SceneObject::Position, &SceneObject::SetPosition);
        d.Property("rotation", &SceneObject::Rotation, &SceneObject::SetRotation);
        d.Property("angles", &SceneObject::Angles, &SceneObject::SetAngles);
        d.Property("localPosition", &SceneObject::LocalPosition, &SceneObject::SetLocalPosition);
        d.Property("localRotation", &SceneObject::LocalRotation, &SceneObject::SetLocalRotation);
        d.Property("localAngles", &SceneObject::LocalAngles, &SceneObject::SetLocalAngles);
        d.Property("localScale", &SceneObject::LocalScale, &SceneObject::SetLocalScale);
        d.Property("forward", &SceneObject::Forward, &SceneObject::SetForward);
        MEMBERS(SceneObject, SetLayerBelow, IsSwitchedOn, IsActive, SetActive, Parent, ChildCount, Children,
                DetachChildren, Index, SetIndex, Components, ToWorld, ToLocal, StopEverything)
        d.Member("SetParent", &SceneObject::SetParent, Defaults(Keep::World));
        d.Member("Child", Overload<Ref<SceneObject>(int) const>(&SceneObject::Child));
        d.Member("Child", Overload<Ref<SceneObject>(std::string_view) const>(&SceneObject::Child));
        d.Member("Add", static_cast<Ref<Component> (SceneObject::*)(std::string_view)>(&SceneObject::Add));
        d.Member("Get", static_cast<Ref<Component> (SceneObject::*)(std::string_view) const>(&SceneObject::Get));
        d.Member("Add", static_cast<Ref<Component> (SceneObject::*)(const Type&)>(&SceneObject::Add));
        d.Member("Get", static_cast<Ref<Component> (SceneObject::*)(const Type&) const>(&SceneObject::Get));
        d.Member("LookAt", &SceneObject::LookAt, Defaults(Vec3::Up));
        d.Member("Turn", &SceneObject::Turn, Defaults(Space::Own));
        d.Member("Send", &SceneObject::Send, Defaults(Value()));
    }
};
} // namespace Engine
