/*
 * Keeps the tree of scene objects: its links, its active state, and the components on each object
 * with their searches and messages. The scene is stored at the root only, while active and dying
 * are stored in each object and have to be spread whenever a switch or a link changes. Such a
 * change first marks the whole branch and gathers references to the components, and only then runs
 * hooks, because a hook may move, switch or destroy what is being walked through. SetParent brings
 * all of this together and also keeps the pose in the world if asked to.
 */
#include "engine/scene/SceneObject.h"
#include "engine/Error.h"
#include "engine/reflect/PartOf.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/routine/CallDepth.h"
#include "engine/scene/Hooks.h"
#include "engine/scene/Scene.h"
#include <algorithm>
#include <utility>

namespace Engine {
REGISTER(SceneObject)

SceneObject::~SceneObject() = default;

// Climbs to the root and puts each name in front, which gives "Root/Arm/Hand" in quotes.
std::string SceneObject::Describe() const {
    std::string path = name;
    for (SceneObject* above = parent; above; above = above->parent) path = above->name + "/" + path;
    return "\"" + path + "\"";
}

void SceneObject::SetLayer(int value) {
    if (value < 0 || value > 31) throw Error(Describe() + " can't be on layer " + std::to_string(value) + ".");
    layer = value;
}

void SceneObject::SetLayerBelow(int value) {
    SetLayer(value);
    for (SceneObject* child : children) child->SetLayerBelow(value);
}

// Here own is the object's own switch, and active is what results from it and the parents.
// Switching on below an inactive parent changes only own.
void SceneObject::SetActive(bool value) {
    if (own == value) return;
    own = value;
    UpdateActive();
}

void SceneObject::UpdateActive() {
    bool value = own && (!parent || parent->active);
    if (value == active) return;
    std::vector<Ref<Component>> touched;
    auto mark = [&](auto& self, SceneObject& object) -> void {
        object.active = value;
        ++object.switches;
        // Objects that don't stand, such as those of a prefab, only change their flags and get no
        // hooks.
        if (object.standing) touched.insert(touched.end(), object.components.begin(), object.components.end());
        // A child that is switched off itself is inactive either way, and so is everything below
        // it, so the walk skips that branch.
        for (SceneObject* child : object.children)
            if (child->own) self(self, *child);
    };
    mark(mark, *this);
    // Hooks may switch the same objects again, in which case the inner change has done its work for all of them.
    if (!value)
        for (auto& component : touched)
            if (component && component->busy && !component->object->active) component->StopRoutines();
    // When switching on, a component may still be running because a hook asked for this in the
    // middle of switching off. It rests first, so that Wake starts it anew. When switching off,
    // components that a hook has made active again are left alone.
    for (auto& component : touched)
        if (component && component->running && (value || !component->object->active)) component->Rest();
    if (value) Wake(touched);
}

// All Created hooks that are due, then all Enabled hooks.
void SceneObject::Wake(const std::vector<Ref<Component>>& components) {
    for (auto& component : components)
        if (component) component->Create();
    for (auto& component : components)
        if (component) component->Wake();
}

// Adds an object's components before those of its children. With activeOnly, an inactive object
// cuts off its whole branch.
void SceneObject::Collect(std::vector<Ref<Component>>& all, bool activeOnly) const {
    if (activeOnly && !active) return;
    all.insert(all.end(), components.begin(), components.end());
    for (const SceneObject* child : children) child->Collect(all, activeOnly);
}

// Marks the whole branch before any routine is stopped, as that may run other code, which should
// find every object below already dying. The busy components are held by reference because such
// code may destroy them.
void SceneObject::MarkForDestroy() {
    std::vector<Ref<Component>> busy;
    auto mark = [&](auto& self, SceneObject& object) -> void {
        object.dying = true;
        for (Component* component : object.components) {
            component->Leave();
            if (component->busy) busy.emplace_back(component);
        }
        for (SceneObject* child : object.children) self(self, *child);
    };
    mark(mark, *this);
    for (auto& component : busy) // may run others that waited for the end of its routines
        if (component) component->StopEverything();
}

// Undoes MarkForDestroy for a branch that was moved out of a dying parent. A part for which
// destruction was requested itself stays dying, with all below it. Running components rejoin their
// lists, and Wake then takes care of those still waiting.
void SceneObject::Rescue() {
    std::vector<Ref<Component>> rescued;
    auto mark = [&](auto& self, SceneObject& object) -> void {
        if (object.doomed) return;
        object.dying = false;
        for (Component* component : object.components) {
            if (component->running) component->JoinLists();
            rescued.emplace_back(component);
        }
        for (SceneObject* child : object.children) self(self, *child);
    };
    mark(mark, *this);
    if (standing) Wake(rescued);
}

bool SceneObject::HasEnded() const {
    return std::ranges::any_of(components, [](const Component* component) { return component->ending; }) ||
           std::ranges::any_of(children, [](const SceneObject* child) { return child->HasEnded(); });
}

// Takes ownership of the component. The unique_ptr frees it if CheckAdding throws; after that it
// belongs to this object. On an object that doesn't stand yet the hooks are left to
// Assembly::Finish.
Ref<Component> SceneObject::Attach(Component* component, std::uint32_t hooks) {
    std::unique_ptr<Component> made(component);
    Ending::CheckAdding();
    Ref<Component> added = made.release();
    component->object = this;
    component->hooks = hooks;
    components.push_back(component);
    if (standing) {
        component->Create();
        // The Created hook may have destroyed the component, in which case the result is null too.
        if (added) component->Wake();
    }
    return added;
}

Ref<Component> SceneObject::Add(const Type& type) {
    if (!type.make || ScriptLimits(*type.info).IsMadeByGame() || !type.Is(TypeOf<Component>()))
        throw Error(type.FullName() + " can't be added as a component.");
    return Attach(static_cast<Component*>(type.make()), type.hooks);
}

Ref<Component> SceneObject::Add(std::string_view className) {
    return Add(Type::Resolve(className, TypeOf<Component>()));
}

void SceneObject::ComponentsWith(Component::Hook hook, std::vector<Ref<Component>>& into) const {
    into.clear();
    for (Component* component : components)
        if (!component->removed && component->Has(hook)) into.push_back(component);
}

Ref<Component> SceneObject::Get(const Type& type) const {
    for (Component* component : components)
        if (!component->removed && type.fromObject && type.fromObject(component)) return component;
    return {};
}

Ref<Component> SceneObject::Get(std::string_view className) const {
    // Looks for a registered class of this name first; only if that finds no component here are
    // the short names of the components compared.
    if (const Type* type = Type::Find(className))
        if (Ref<Component> found = Get(*type)) return found;

    // A short name that several classes share.
    for (Component* component : components) {
        const Type* type = Type::Find(typeid(*component));
        if (!component->removed && type && type->Name() == className) return component;
    }
    return {};
}

// Both return whether the search has finished.
bool SceneObject::SearchHere(Match match, std::vector<Component*>*& all, Component*& first) const {
    // Without a list the first match ends the search. With one it returns false even after a
    // match, so that callers go on to the next object.
    for (Component* component : components) {
        if (component->removed || !match(*component)) continue;
        if (!all) {
            first = component;
            return true;
        }
        all->push_back(component);
    }
    return false;
}

bool SceneObject::SearchBelow(Include include, Match match, std::vector<Component*>*& all, Component*& first) const {
    if (include == Include::Active && !active) return false;
    if (SearchHere(match, all, first)) return true;
    return std::ranges::any_of(children,
                               [&](SceneObject* child) { return child->SearchBelow(include, match, all, first); });
}

// For Reach::Above the loop starts with this object and climbs to the root, without regard to
// include. For a search on this object alone it ends after one round.
Component* SceneObject::Search(Reach reach, Include include, Match match, std::vector<Component*>* all) const {
    Component* first = nullptr;
    if (reach == Reach::Below)
        SearchBelow(include, match, all, first);
    else
        for (const SceneObject* object = this; object; object = reach == Reach::Above ? object->parent : nullptr)
            if (object->SearchHere(match, all, first)) break;
    return first;
}

// The top of a prefab has neither parent nor scene and gets the shared empty list. Nothing may
// ever be added to that one, or such objects would seem to be siblings.
std::vector<SceneObject*>& SceneObject::Siblings() const {
    static std::vector<SceneObject*> none;
    return parent ? parent->children : scene ? scene->roots : none;
}

void SceneObject::Unlink() {
    // Has to come first, as Siblings finds the list through the parent and the scene cleared
    // below.
    std::erase(Siblings(), this);
    parent = nullptr;
    scene = nullptr;
}

// Sets no scene, since only a root has one; without a parent the caller has to enter the object
// among a scene's roots.
void SceneObject::Link(SceneObject* newParent) {
    parent = newParent;
    if (newParent) newParent->children.push_back(this);
}

void SceneObject::SetParent(Ref<SceneObject> newParent, Keep keep) {
    SceneObject* target = newParent.Get();
    // With the same parent the object only moves to the end of its siblings.
    if (target == parent && (parent || scene)) {
        SetIndex(INT32_MAX);
        return;
    }

    // The tests come before the first change, so a refused move leaves the tree as it was.
    if (target && IsOrIsAbove(target)) throw Error(Describe() + " can't be moved below itself.");
    if (target && standing && !target->standing && !Assembly::Running())
        throw Error(Describe() + " can't be moved into a prefab.");
    if (target && !standing && target->standing && !Assembly::Running())
        throw Error(Describe() + " is a prefab; only copies of it can stand in a scene.");
    if (dying && HasEnded()) throw Error(Describe() + " has been destroyed and can't be moved.");

    // Read while the old parent is still linked; afterwards these would give the pose below the
    // new one.
    const Vec3 worldPosition = Position();
    const Vec3 size = Scale();
    const Engine::Rotation worldTurn = Rotation();
    // An object that loses its parent becomes a root of the scene it is in now. This must be asked
    // before Unlink, which cuts the way to the old root.
    Scene* home = target ? nullptr : InScene().Get();
    Unlink();
    Link(target);
    if (!target && home) {
        scene = home;
        home->roots.push_back(this);
    }

    poseKnown = true; // so that the change spreads
    PoseChanged();
    if (keep == Keep::World) {
        const Vec3 outer = target ? target->Scale() : Vec3::One;
        // A world size of 6 below a parent of scale 2 needs 3 here. A parent scale of 0 can't be
        // divided out, so the old value stays.
        auto inner = [](float whole, float above, float old) { return above != 0 ? whole / above : old; };
        scale = {inner(size.x, outer.x, scale.x), inner(size.y, outer.y, scale.y), inner(size.z, outer.z, scale.z)};
        SetRotation(worldTurn);
        SetPosition(worldPosition);
    }

    const bool below = target && target->dying;
    if (below && !dying) MarkForDestroy();
    // Comes before Rescue, so that the components wake according to the active state at the new
    // place.
    UpdateActive();
    // Moving out of a dying parent saves an object, unless its own destruction was requested.
    if (dying && !doomed && !below) Rescue();
}

Ref<SceneObject> SceneObject::Root() const {
    const SceneObject* object = this;
    while (object->parent) object = object->parent;
    return const_cast<SceneObject*>(object);
}

Ref<Scene> SceneObject::InScene() const { return Root()->scene; }

Ref<SceneObject> SceneObject::Child(int index) const {
    if (index < 0 || index >= ChildCount())
        throw Error(Describe() + " has " + std::to_string(ChildCount()) + " children, so none at " +
                    std::to_string(index) + ".");
    return children[static_cast<std::size_t>(index)];
}

// Starts with the names of the children, not with its own. Each step takes the first child of that
// name and never goes back: if the first "Arm" has no "Hand", a second "Arm" isn't tried. Inactive
// children are found as well.
Ref<SceneObject> SceneObject::Child(std::string_view path) const {
    const SceneObject* object = this;
    while (true) {
        auto slash = path.find('/');
        std::string_view step = path.substr(0, slash);
        auto found = std::ranges::find_if(object->children, [&](SceneObject* child) { return child->name == step; });
        if (found == object->children.end()) return {};
        object = *found;
        if (slash == std::string_view::npos) return const_cast<SceneObject*>(object);
        path.remove_prefix(slash + 1);
    }
}

std::vector<Ref<SceneObject>> SceneObject::Children() const { return {children.begin(), children.end()}; }

std::vector<Ref<SceneObject>> SceneObject::Descendants() const {
    std::vector<Ref<SceneObject>> all;
    auto add = [&](auto& self, const SceneObject& object) -> void {
        for (SceneObject* child : object.children) {
            all.emplace_back(child);
            self(self, *child);
        }
    };
    add(add, *this);
    return all;
}

void SceneObject::DetachChildren() {
    // Goes over a copy, because SetParent takes each child out of the list.
    for (auto& child : Children())
        if (child) child->SetParent({});
}

// Gives 0 for the top of a prefab, which is in no list.
int SceneObject::Index() const {
    auto& siblings = Siblings();
    return static_cast<int>(std::ranges::find(siblings, this) - siblings.begin());
}

void SceneObject::SetIndex(int index) {
    auto& siblings = Siblings();
    if (siblings.empty()) return;
    std::erase(siblings, this);
    // The limit is the number of the other siblings, as this object is already taken out. Among
    // three, 9 becomes 2, the last place, and -1 becomes 0.
    auto place = std::clamp<std::ptrdiff_t>(index, 0, std::ssize(siblings));
    siblings.insert(siblings.begin() + place, this);
}

// An object counts as above itself, which also keeps SetParent from making it its own parent. For
// null the answer is false.
bool SceneObject::IsOrIsAbove(const Ref<SceneObject>& other) const {
    for (const SceneObject* object = other.Get(); object; object = object->parent)
        if (object == this) return true;
    return false;
}

static void SendTo(const std::vector<Ref<Component>>& receivers, std::string_view name, const Value& argument) {
    // Receivers may send messages in turn; the depth limit ends such a chain by dropping the
    // message.
    const CallDepth depth("a message");
    if (depth.IsExceeded()) return;

    for (const Ref<Component>& receiver : receivers) {
        if (!receiver) continue;
        Component& component = *receiver;
        // Asks for the component's actual class, so the method is looked up there and not in
        // Component.
        const Type* type = Type::Find(typeid(component));
        const Method* method = type ? type->FindMethod(name) : nullptr;
        if (!method) continue;
        // A method without parameters gets none, whatever was sent. An empty argument is passed
        // only if the method requires one; otherwise it is left out as optional.
        const bool takesIt = !method->parameters.empty() && (argument || method->MinArguments() > 0);
        std::span<const Value> arguments(&argument, takesIt ? 1 : 0);
        try {
            Invoke(*method, PartOf(component, *method->owner), arguments);
        } catch (...) {
            // Caught for each receiver, so that one failing doesn't keep the message from the
            // rest.
            Log::Exception("message " + std::string(name) + " to " + component.Describe());
        }
    }
}

void SceneObject::Send(std::string_view method, const Value& argument) { SendTo(All<Component>(), method, argument); }

void SceneObject::SendAbove(std::string_view method, const Value& argument) {
    SendTo(AllAbove<Component>(), method, argument);
}

// Unlike the active state, messages reach the components of inactive objects below as well.
void SceneObject::SendBelow(std::string_view method, const Value& argument) {
    SendTo(AllBelow<Component>(Include::Inactive), method, argument);
}
} // namespace Engine
