/*
 * Keeps the loaded scenes and makes, finds and destroys the objects in them, with all shared state
 * in one World. New objects are noted in the innermost Assembly, if there is one, and their hooks
 * wait for its Finish. Destruction goes in stages: Destroy marks and queues, DestroyPending
 * carries it out through DestroyNow, Bury cuts the references, and FreeDestroyed releases the
 * memory. Loads are queued likewise, until FinishLoads passes them to LoadNow. Hooks can run in
 * the middle of many of these steps and change the same objects and lists, which is why references
 * are tested again and lists are copied.
 */
#include "engine/scene/Scene.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Hooks.h"
#include "engine/scene/SceneChange.h"
#include "engine/time/Time.h"
#include <algorithm>

namespace Engine {
REGISTER(Scene)

namespace {
struct PendingDestroy {
    Ref<Object> target;
    double due; // game time; 0 is the end of this frame
};

struct World {
    std::vector<Ref<Scene>> scenes;
    Ref<Scene> active, surviving;
    std::vector<Scene::Source> sources;
    std::vector<PendingDestroy> pendingDestroy;
    std::vector<Object*> destroyed; // freed when no hook of theirs can be running
    std::vector<std::pair<std::shared_ptr<SceneLoad>, Scene::Mode>> loads;
    Event<void(Ref<Scene>)> whenLoaded;
    Event<void()> whenReplaced;
    // While this is set, LoadNow only queues the load, so that no scene is built while others are
    // being closed.
    bool replacing = false;
};

World& TheWorld() {
    static World& world = *new World; // never destroyed: objects may refer to it until the very end
    return world;
}

// The innermost one under way. Together with the outer pointers it forms a stack, so assemblies
// must end in the reverse order of their making.
Assembly* assembly = nullptr;
} // namespace

Assembly::Assembly(bool isPrefab)
    : outer(assembly), separate(isPrefab), forPrefab(isPrefab || (outer && outer->forPrefab)) {
    assembly = this;
}

// Reached without Finish when an exception leaves the building code, for example. The outer
// assembly is put back first, so that whatever the hooks make during the destruction is noted
// there.
Assembly::~Assembly() {
    if (finished) return;
    assembly = outer;
    for (auto& object : made) Scene::DestroyNow(object);
}

bool Assembly::Running() { return assembly; }

// Has three outcomes. A nested assembly hands its objects to the outer one, and their hooks wait
// for that. A prefab's objects never begin to stand, so they get no hooks. Otherwise the objects
// stand and wake here.
void Assembly::Finish() {
    finished = true;
    assembly = outer;
    if (outer && !separate) {
        outer->made.insert(outer->made.end(), made.begin(), made.end());
        return;
    }
    if (forPrefab) return;
    std::vector<Ref<SceneObject>> tops;
    // The tops must be found before the next loop sets standing. Afterwards each child would have
    // a standing parent and count as a top too, and its components would be collected several
    // times.
    for (auto& object : made)
        if (object && (!object->parent || object->parent->standing)) tops.push_back(object);
    for (auto& object : made)
        if (object) object->standing = true;
    std::vector<Ref<Component>> all;
    // Components of inactive objects are left out; UpdateActive wakes them once their object
    // becomes active.
    for (auto& top : tops) top->Collect(all, true);
    SceneObject::Wake(all);
}

std::string Scene::Describe() const { return "the scene \"" + name + "\""; }

std::vector<Ref<SceneObject>> Scene::Roots() const { return {roots.begin(), roots.end()}; }

// Makes an unnamed scene when there is no active one, so that New has a place for its objects even
// before the first load.
Ref<Scene> Scene::Active() {
    World& world = TheWorld();
    if (!world.active) {
        world.active = new Scene;
        world.scenes.push_back(world.active);
    }
    return world.active;
}

void Scene::SetActive(const Ref<Scene>& scene) {
    if (!scene) throw Error("No scene to make active.");
    TheWorld().active = scene;
}

std::vector<Ref<Scene>> Scene::AllLoaded() {
    // Called for its side effect: it adds a scene if none is active.
    Active();
    std::vector<Ref<Scene>> all = TheWorld().scenes;
    if (TheWorld().surviving) all.push_back(TheWorld().surviving);
    return all;
}

Ref<Scene> Scene::Loaded(std::string_view name) {
    for (auto& scene : AllLoaded())
        if (scene->name == name) return scene;
    return {};
}

// Only the top of a tree is entered in a scene; objects with a parent find theirs through the
// root. The top of a prefab gets no scene at all. An object stands at once only outside of an
// assembly and, if it has a parent, below a standing one.
Ref<SceneObject> Scene::New(std::string_view name, Ref<SceneObject> parent) {
    Ending::CheckAdding();
    Ref<SceneObject> object = new SceneObject(name);
    if (assembly) assembly->made.push_back(object);
    object->standing = !assembly;
    if (parent) {
        object->Link(parent.Get());
        object->standing = object->standing && parent->standing;
    } else if (!assembly || !assembly->forPrefab) {
        object->scene = Active().Get();
        object->scene->roots.push_back(object.Get());
    }
    object->active = !parent || parent->active;
    // Something made below an object that is about to end must end with it.
    object->dying = parent && parent->dying;
    return object;
}

void Scene::Survive(const Ref<SceneObject>& object) {
    if (object->IsPrefab() && !assembly) throw Error(object->Describe() + " is a prefab and belongs to no scene.");
    Ref<Scene>& home = TheWorld().surviving;
    if (!home) {
        home = new Scene;
        home->name = "Surviving";
    }
    // This makes it a root of the scene it was in. If that is already the surviving one, nothing
    // is left to do, and a second call for the same object changes nothing.
    if (object->parent) object->SetParent({});
    if (object->scene == home.Get()) return;
    object->Unlink();
    object->scene = home.Get();
    home->roots.push_back(object.Get());
}

std::vector<SceneObject*> Scene::AllRoots() {
    std::vector<SceneObject*> all;
    for (auto& scene : AllLoaded()) all.insert(all.end(), scene->roots.begin(), scene->roots.end());
    return all;
}

// Without a list the first fit ends the search. With one, each fit is added and the result stays
// empty, which keeps the loops going. An inactive object hides everything below it unless inactive
// ones are included.
static Ref<SceneObject> FindBelow(const Ref<SceneObject>& object, std::string_view path, Include include,
                                  bool (*fits)(SceneObject&, std::string_view), std::vector<Ref<SceneObject>>* all) {
    if (include == Include::Active && !object->IsActive()) return {};
    if (fits(*object, path)) {
        if (!all) return object;
        all->push_back(object);
    }
    for (int i = 0; i < object->ChildCount(); ++i)
        if (auto found = FindBelow(object->Child(i), path, include, fits, all)) return found;
    return {};
}

// The object at the end of a path that begins with this one.
SceneObject* SceneObject::Follow(std::string_view path, Include include) {
    if (include == Include::Active && !active) return nullptr;
    // For "a/b/c" the object "a" passes "b/c" on to its children. Each child is tried, so a second
    // "b" is still searched when the first one has no "c".
    const auto slash = path.find('/');
    if (name != path.substr(0, slash)) return nullptr;
    if (slash == path.npos) return this;
    for (SceneObject* child : children)
        if (SceneObject* found = child->Follow(path.substr(slash + 1), include)) return found;
    return nullptr;
}

SceneObject* SceneObject::FollowBelow(std::string_view path, Include include) {
    if (include == Include::Active && !active) return nullptr;
    if (SceneObject* found = Follow(path, include)) return found;
    for (SceneObject* child : children)
        if (SceneObject* found = child->FollowBelow(path, include)) return found;
    return nullptr;
}

// Tries the path from the roots of all scenes before looking deeper, so a root called "Door" is
// found before a "Door" below some earlier root. A leading slash leaves out the second step.
Ref<SceneObject> Scene::Find(std::string_view path, Include include) {
    const bool rootsOnly = path.starts_with('/');
    if (rootsOnly) path.remove_prefix(1);
    const auto roots = AllRoots();
    for (SceneObject* root : roots)
        if (SceneObject* found = root->Follow(path, include)) return found;
    if (rootsOnly) return {};
    for (SceneObject* root : roots)
        if (SceneObject* found = root->FollowBelow(path, include)) return found;
    return {};
}

std::vector<Ref<SceneObject>> Scene::AllObjects(Include include) {
    std::vector<Ref<SceneObject>> all;
    for (SceneObject* root : AllRoots())
        FindBelow(
            root, {}, include, [](SceneObject&, std::string_view) { return true; }, &all);
    return all;
}

static bool HasTag(SceneObject& object, std::string_view tag) { return object.Tag() == tag; }

Ref<SceneObject> Scene::FindTagged(std::string_view tag) {
    for (SceneObject* root : AllRoots())
        if (auto found = FindBelow(root, tag, Include::Active, HasTag, nullptr)) return found;
    return {};
}

std::vector<Ref<SceneObject>> Scene::AllTagged(std::string_view tag) {
    std::vector<Ref<SceneObject>> all;
    for (SceneObject* root : AllRoots()) FindBelow(root, tag, Include::Active, HasTag, &all);
    return all;
}

// References become null at once, but the memory stays, since a hook of this very object may still
// be on the call stack.
void Scene::Bury(Object* object) {
    object->InvalidateRefs();
    TheWorld().destroyed.push_back(object);
}

void Scene::FreeDestroyed() {
    // Taken out first, so that objects buried during the deletion, and pinned ones, wait for the
    // next call.
    auto destroyed = std::move(TheWorld().destroyed);
    TheWorld().destroyed.clear();
    for (Object* object : destroyed)
        if (object->IsPinned())
            TheWorld().destroyed.push_back(object); // a routine of its own still runs elsewhere
        else
            delete object;
}

// With a delay nothing is marked until the time has come. Without one, the target leaves its lists
// and its routines stop here, while its Destroyed hooks wait for DestroyPending. The flags doomed
// and removed keep a second call from queueing it again.
void Scene::Destroy(const Ref<Object>& target, float seconds) {
    if (!target) return;
    if (seconds > 0) {
        TheWorld().pendingDestroy.push_back({target, Time::PreciseNow() + seconds});
        return;
    }
    if (auto object = target.As<SceneObject>()) {
        if (object->doomed) return;
        object->doomed = true;
        // An object that is dying already was marked together with an ancestor.
        if (!object->dying) object->MarkForDestroy();
    } else if (auto component = target.As<Component>()) {
        if (component->removed) return;
        component->removed = true;
        component->Leave();
        component->StopEverything();
    }
    TheWorld().pendingDestroy.push_back({target, 0});
}

void Scene::DestroyNow(const Ref<Object>& target) {
    if (auto object = target.As<SceneObject>())
        DestroyObject(*object);
    else if (auto component = target.As<Component>())
        DestroyComponent(*component);
    else if (auto scene = target.As<Scene>())
        scene->Close();
    else if (target)
        Bury(target.Get()); // an asset
}

void Scene::DestroyComponent(Component& component) {
    component.removed = true;
    component.StopEverything();
    component.RunDestroyed();
    // Without this test the component would be buried, and so deleted, twice.
    if (!Ref<Component>(component)) return; // a hook has destroyed it meanwhile
    std::erase(component.object->components, &component);
    Bury(&component);
}

// Works in passes, because hooks may attach components or add children, which must end as well. It
// stops when every component below has ended; with no components that is so at once. In each pass
// all components rest before the first Destroyed hook runs, so that hook meets no neighbour still
// at work. What a hook has moved out of the dying tree is passed over.
void Scene::DestroyObject(SceneObject& object) {
    object.doomed = true;
    object.MarkForDestroy();
    for (int pass = 0;; ++pass) {
        if (!Ref<SceneObject>(object)) return; // a hook has destroyed it meanwhile
        std::vector<Ref<Component>> all;
        object.Collect(all, false);
        if (std::ranges::all_of(all, [](auto& component) { return component->ended; })) break;
        const Ending ending(pass);
        for (auto& component : all) // some may have been moved out
            if (component && component->object->dying) component->Rest();
        for (auto& component : all)
            if (component && component->object->dying) component->RunDestroyed();
    }
    BuryTree(object);
}

void Scene::BuryTree(SceneObject& object) {
    // Only the top has to leave its siblings; everything below is buried with it, so those links
    // can stay.
    object.Unlink();
    auto bury = [](auto& self, SceneObject& o) -> void {
        for (SceneObject* child : o.children) self(self, *child);
        for (Component* component : o.components) Bury(component);
        Bury(&o);
    };
    bury(bury, object);
}

// Hooks may add new roots, so it repeats until none are left. Each pass goes over a copy, as
// DestroyObject takes roots out of the list.
void Scene::Close() {
    for (int pass = 0; !roots.empty(); ++pass) {
        const Ending ending(pass);
        for (auto& root : Roots())
            if (root) DestroyObject(*root);
    }
    const Ref<Scene> self = this;
    if (!self) return; // closed by a hook meanwhile
    std::erase(TheWorld().scenes, self);
    Bury(this);
}

void Scene::EndAll() {
    World& world = TheWorld();
    // Makes loads that hooks ask for now wait in the queue instead of building scenes during the
    // shutdown.
    world.replacing = true;
    while (!world.scenes.empty()) Ref(world.scenes.back())->Close();
    if (world.surviving) world.surviving->Close();
    while (!world.scenes.empty()) Ref(world.scenes.back())->Close(); // what the survivors' hooks have made
    world.replacing = false;
    FreeDestroyed();
}

void Scene::DestroyPending() {
    auto& list = TheWorld().pendingDestroy;
    // Uses an index, since a hook that calls Destroy can make the vector grow and move. An entry
    // made at time 10 with 2 seconds is due at 12 and is skipped until then.
    for (std::size_t i = 0; i < list.size(); ++i) { // hooks may add more, which are destroyed in this frame, too
        if (list[i].due > Time::PreciseNow()) continue;
        Ref<Object> target = std::move(list[i].target);
        // An empty target marks the entry as done for the sweep below, which also drops entries
        // whose target has ended in another way.
        list[i].target = {};
        if (target) DestroyNow(target);
    }
    std::erase_if(list, [](const PendingDestroy& entry) { return !entry.target; });
}

void Scene::AddSource(Source source) { TheWorld().sources.push_back(std::move(source)); }

Event<void(Ref<Scene>)>& Scene::WhenLoaded() { return TheWorld().whenLoaded; }

Event<void()>& WhenSceneReplaced() { return TheWorld().whenReplaced; }

// Returns the first source's plan for a scene, or nothing if none has it.
static std::optional<Scene::Plan> FindPlan(const std::string& name) {
    // Sources are asked in the order they were added, and no more of them once there is a plan.
    std::optional<Scene::Plan> plan;
    for (auto& source : TheWorld().sources)
        if (!plan) Log::Guard("scene source", [&] { plan = source(name); });
    return plan;
}

Ref<Scene> Scene::LoadNow(std::string_view sceneName, Mode mode) {
    // Copied, because the view may point into something that ends with the scenes closed below.
    const std::string wanted(sceneName);
    World& world = TheWorld();
    if (world.replacing) { // asked by a hook of an object that ends with its scene
        Load(wanted, mode);
        return {};
    }

    // Looked up before anything is closed, so an unknown name leaves the present scenes as they
    // are.
    const std::optional<Plan> plan = FindPlan(wanted);
    if (!plan) {
        Log::Error("There is no scene \"" + wanted + "\".");
        return {};
    }

    if (mode == Mode::Replace) {
        world.replacing = true;
        while (!world.scenes.empty()) Ref(world.scenes.front())->Close();
        world.replacing = false;
    }

    Ref<Scene> scene = new Scene;
    scene->name = wanted;
    scene->index = plan->index;
    world.scenes.push_back(scene);
    // Null after a replacement that closed the active scene; then the new one stays active. With
    // Mode::Beside the former scene becomes active again.
    Ref<Scene> before = world.active;
    world.active = scene; // receives the new objects
    if (mode == Mode::Replace) {
        Time::LevelLoaded();
        world.whenReplaced();
    }

    Assembly whole;
    Log::Guard("building " + scene->Describe(), plan->build);
    // Put back before Finish, so objects that the Created and Enabled hooks make go to the former
    // scene.
    if (before) world.active = before;
    whole.Finish();
    // One of the hooks may have closed the new scene already.
    if (scene) world.whenLoaded(scene);
    return scene;
}

std::shared_ptr<SceneLoad> Scene::Load(std::string_view sceneName, Mode mode) {
    auto load = std::make_shared<SceneLoad>();
    load->name = sceneName;
    TheWorld().loads.emplace_back(load, mode);
    return load;
}

void Scene::FinishLoads() {
    // Taken out first: loads requested by hooks of these scenes wait for the next call. A load
    // with an unknown name is done as well, with a null scene.
    auto loads = std::move(TheWorld().loads);
    TheWorld().loads.clear();
    for (auto& [load, mode] : loads) {
        load->scene = LoadNow(load->name, mode);
        load->progress = 1;
        load->done = true;
    }
}
} // namespace Engine
