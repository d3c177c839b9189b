#include "engine/scene/Scene.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include <algorithm>

namespace Engine {
REGISTER(Scene)

namespace {
struct GivenUp {
    Ref<Object> target;
    double due; // game time; 0 is the end of this frame
};
struct World {
    std::vector<Ref<Scene>> scenes;
    Ref<Scene> active, surviving;
    std::vector<Scene::Source> sources;
    std::vector<GivenUp> givenUp;
    std::vector<Object*> destroyed; // freed when no hook of theirs can be running
    std::vector<std::pair<std::shared_ptr<SceneLoad>, Scene::Mode>> loads;
    Event<void(Ref<Scene>)> whenLoaded;
};
World& TheWorld() {
    static World& world = *new World; // never destroyed: objects may refer to it until the very end
    return world;
}
Assembly* assembly = nullptr;
} // namespace

Assembly::Assembly(bool isTemplate) : outer(assembly), forTemplate(isTemplate || (outer && outer->forTemplate)) {
    assembly = this;
}

Assembly::~Assembly() {
    if (!finished) assembly = outer;
}

bool Assembly::Running() { return assembly; }

void Assembly::Finish() {
    finished = true;
    assembly = outer;
    if (forTemplate) return;
    if (outer) {
        outer->made.insert(outer->made.end(), made.begin(), made.end());
        return;
    }
    std::vector<Ref<SceneObject>> tops;
    for (auto& object : made)
        if (object && (!object->parent || object->parent->standing)) tops.push_back(object);
    std::vector<Ref<Component>> all;
    for (auto& object : made)
        if (object) object->standing = true;
    for (auto& top : tops)
        for (auto& component : top->AllBelow<Component>()) all.push_back(std::move(component));
    for (auto& component : all)
        if (component) component->Create();
    for (auto& component : all)
        if (component && component->created) component->Wake();
}

std::string Scene::Describe() const { return "the scene \"" + name + "\""; }
std::vector<Ref<SceneObject>> Scene::Roots() const { return {roots.begin(), roots.end()}; }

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

Ref<SceneObject> Scene::New(std::string_view name, Ref<SceneObject> parent) {
    Ref<SceneObject> object = new SceneObject(name);
    if (assembly) assembly->made.push_back(object);
    object->standing = !assembly;
    if (parent) {
        object->Link(parent.Get());
        object->standing = object->standing && parent->standing;
    } else if (!assembly || !assembly->forTemplate) {
        object->scene = Active().Get();
        object->scene->roots.push_back(object.Get());
    }
    object->active = !parent || parent->active;
    return object;
}

void Scene::Survive(const Ref<SceneObject>& object) {
    Ref<Scene>& home = TheWorld().surviving;
    if (!home) {
        home = new Scene;
        home->name = "Surviving";
    }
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

Ref<SceneObject> Scene::Find(std::string_view path, Include include) {
    bool rootsOnly = path.starts_with('/');
    if (rootsOnly) path.remove_prefix(1);
    auto slash = path.find('/');
    std::string_view first = path.substr(0, slash), rest = slash == path.npos ? "" : path.substr(slash + 1);
    auto resolve = [&](const Ref<SceneObject>& start) {
        Ref<SceneObject> end = rest.empty() ? start : start->Child(rest);
        return end && (end->IsActive() || include == Include::Inactive) ? end : Ref<SceneObject>();
    };
    auto roots = AllRoots();
    for (SceneObject* root : roots)
        if (root->name == first)
            if (auto found = resolve(root)) return found;
    if (rootsOnly) return {};
    for (SceneObject* root : roots) {
        std::vector<Ref<SceneObject>> starts;
        FindBelow(
            root, first, include, [](SceneObject& o, std::string_view name) { return o.name == name; }, &starts);
        for (auto& start : starts)
            if (auto found = resolve(start)) return found;
    }
    return {};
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

Ref<Object> Scene::ById(int id) {
    Ref<Object> found;
    ForEachLive([&](Object& object) {
        if (object.InstanceId() == id) found = &object;
    });
    return found;
}

void Scene::Bury(Object* object) {
    object->EndReferences();
    TheWorld().destroyed.push_back(object);
}

void Scene::FreeDestroyed() {
    auto destroyed = std::move(TheWorld().destroyed);
    TheWorld().destroyed.clear();
    for (Object* object : destroyed) delete object;
}

// From now on the object and all below it get no steps, frames and contacts.
void Scene::GiveUp(SceneObject& object) {
    object.dying = true;
    for (Component* component : object.components) {
        component->dying = true;
        component->Leave();
        if (component->busy) component->StopEverything();
    }
    for (SceneObject* child : object.children) GiveUp(*child);
}

void Scene::Destroy(const Ref<Object>& target, float seconds) {
    if (!target) return;
    if (seconds > 0) {
        TheWorld().givenUp.push_back({target, double(Time::Now()) + seconds});
        return;
    }
    if (auto object = target.As<SceneObject>()) {
        if (object->dying) return;
        GiveUp(*object);
    } else if (auto component = target.As<Component>()) {
        if (component->removed) return;
        component->dying = component->removed = true;
        component->Leave();
        component->StopEverything();
    }
    TheWorld().givenUp.push_back({target, 0});
}

void Scene::DestroyNow(const Ref<Object>& target) {
    if (auto object = target.As<SceneObject>())
        DestroyObject(*object);
    else if (auto component = target.As<Component>())
        DestroyComponent(*component);
    else if (target)
        Bury(target.Get()); // an asset
}

static void EndHooks(const std::vector<Ref<Component>>& components, auto rest, auto end) {
    for (auto& component : components)
        if (component) rest(*component);
    for (auto& component : components)
        if (component) end(*component);
}

void Scene::DestroyComponent(Component& component) {
    if (component.ended) return;
    component.dying = component.removed = true;
    component.StopEverything();
    component.Rest();
    if (component.ended) return; // by its own hook
    component.ended = true;
    if (component.created) Log::Guard("Destroyed", [&] { component.Destroyed(); });
    std::erase(component.object->components, &component);
    Bury(&component);
}

void Scene::DestroyObject(SceneObject& object) {
    GiveUp(object);
    // Hooks may add to the tree that is ending; what they add ends, too.
    for (bool more = true; more;) {
        more = false;
        for (auto& component : object.AllBelow<Component>(Include::Inactive))
            if (component && !component->ended) component->dying = true, component->Rest();
        for (auto& component : object.AllBelow<Component>(Include::Inactive)) {
            if (!component || component->ended) continue;
            component->ended = more = true;
            if (component->created) Log::Guard("Destroyed", [&] { component->Destroyed(); });
        }
    }
    if (!Ref<SceneObject>(object)) return; // a hook has destroyed it meanwhile
    object.Unlink();
    auto bury = [](auto& self, SceneObject& o) -> void {
        for (SceneObject* child : o.children) self(self, *child);
        for (Component* component : o.components) Bury(component);
        Bury(&o);
    };
    bury(bury, object);
}

void Scene::DestroyGivenUp() {
    auto& list = TheWorld().givenUp;
    for (std::size_t i = 0; i < list.size(); ++i) { // hooks may give up more, which ends in this frame, too
        if (list[i].due > Time::Now()) continue;
        Ref<Object> target = std::move(list[i].target);
        list[i].target = {};
        if (target) DestroyNow(target);
    }
    std::erase_if(list, [](const GivenUp& entry) { return !entry.target; });
}

void Scene::AddSource(Source source) { TheWorld().sources.push_back(std::move(source)); }
Event<void(Ref<Scene>)>& Scene::WhenLoaded() { return TheWorld().whenLoaded; }

Ref<Scene> Scene::LoadNow(std::string_view sceneName, Mode mode) {
    std::string wanted(sceneName);
    std::optional<Plan> plan;
    for (auto& source : TheWorld().sources)
        if (!plan) Log::Guard("scene source", [&] { plan = source(wanted); });
    if (!plan) {
        Log::Error("There is no scene \"" + wanted + "\".");
        return {};
    }
    World& world = TheWorld();
    if (mode == Mode::Replace) {
        for (auto& old : std::vector(world.scenes)) {
            for (auto& root : old->Roots())
                if (root) DestroyObject(*root);
            Bury(old.Get());
        }
        world.scenes.clear();
        world.active = nullptr;
    }
    Ref<Scene> scene = new Scene;
    scene->name = wanted;
    scene->index = plan->index;
    world.scenes.push_back(scene);
    Ref<Scene> before = world.active;
    world.active = scene; // receives the new objects
    if (mode == Mode::Replace) Time::LevelLoaded();
    Assembly whole;
    Log::Guard("building " + scene->Describe(), plan->build);
    if (before) world.active = before;
    whole.Finish();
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
    auto loads = std::move(TheWorld().loads);
    TheWorld().loads.clear();
    for (auto& [load, mode] : loads) {
        load->scene = LoadNow(load->name, mode);
        load->progress = 1;
        load->done = true;
    }
}
} // namespace Engine
