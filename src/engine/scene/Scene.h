#pragma once
#include "engine/routine/Event.h"
#include "engine/scene/SceneObject.h"
#include <functional>
#include <memory>
#include <optional>

namespace Engine {
// The load of a scene in the background. Routines can wait for it.
struct SceneLoad {
    std::string name;
    bool done = false;
    float progress = 0;
    Ref<Scene> scene; // null when the name is unknown

    bool Done() const { return done; }
};

struct Placement {
    Ref<SceneObject> parent;          // with the source's local values, unless a position is given
    std::optional<Vec3> position;     // in the world
    std::optional<Rotation> rotation; // in the world
};

// A loaded scene, and everything that makes, copies, finds and destroys scene objects.
class Scene final : public Object {
  public:
    const std::string& Name() const { return name; }

    int Index() const { return index; } // in the project's list; -1 for a scene from a bundle

    std::vector<Ref<SceneObject>> Roots() const;
    std::string Describe() const override;

    // Objects
    static Ref<SceneObject> New(std::string_view name, Ref<SceneObject> parent = {});
    // Copies a prefab or a live object with all below it; references within it point into the copy. The copy is
    // called like its source with "(Clone)" appended.
    static Ref<SceneObject> Copy(const Ref<SceneObject>& source, const Placement& placement = {});

    template <class T>
    static Ref<T> Copy(const Ref<T>& component, const Placement& placement = {}) { // with its object
        return CopyWithObject(component, placement).template As<T>();
    }

    // At the end of the frame, or after some seconds of game time. DestroyNow does it inside the call.
    static void Destroy(const Ref<Object>& objectOrComponent, float seconds = 0);
    static void DestroyNow(const Ref<Object>& objectOrComponent);
    static void Survive(const Ref<SceneObject>& object); // scene changes leave it alone; it moves to the top first

    // Searches in all loaded scenes, the surviving objects included, depth first in scene order.
    static Ref<SceneObject> Find(std::string_view nameOrPath, Include include = Include::Active);
    static Ref<SceneObject> FindTagged(std::string_view tag);
    static std::vector<Ref<SceneObject>> AllTagged(std::string_view tag);

    template <class T>
    static Ref<T> First(Include include = Include::Active) {
        for (SceneObject* root : AllRoots())
            if (Ref<T> found = root->Below<T>(include)) return found;
        return {};
    }

    template <class T>
    static std::vector<Ref<T>> All(Include include = Include::Active) {
        std::vector<Ref<T>> all;
        for (SceneObject* root : AllRoots())
            for (Ref<T>& found : root->AllBelow<T>(include)) all.push_back(std::move(found));
        return all;
    }

    static Ref<Object> ById(int instanceId) { return FindLive(instanceId); } // any live object, component or asset

    static std::vector<Ref<SceneObject>> AllObjects(Include include = Include::Active);

    // Every live instance: assets, prefabs and inactive ones as well.
    template <class T>
    static std::vector<Ref<T>> AllLive() {
        std::vector<Ref<T>> all;
        ForEachLive([&](Object& object) {
            if (auto* one = dynamic_cast<T*>(&object)) all.push_back(one);
        });
        return all;
    }

    // Scenes
    static Ref<Scene> Active(); // receives new objects
    static void SetActive(const Ref<Scene>& scene);
    static Ref<Scene> Loaded(std::string_view name);
    static std::vector<Ref<Scene>> AllLoaded(); // that of the surviving objects is the last
    enum class Mode : bool { Replace, Beside };
    static Ref<Scene> LoadNow(std::string_view name, Mode mode = Mode::Replace);
    static std::shared_ptr<SceneLoad> Load(std::string_view name, Mode mode = Mode::Replace);
    static Event<void(Ref<Scene>)>& WhenLoaded(); // after the new objects' Created and Enabled hooks

    // Where scenes come from. A source returns how to build the scene of a name, or null when it doesn't know it; the
    // building makes the scene's objects with Scene::New and Copy, whose hooks run when the whole tree stands.
    struct Plan {
        std::function<void()> build;
        int index = -1;
    };

    using Source = std::function<std::optional<Plan>(std::string_view name)>;
    static void AddSource(Source source);

    // For the frame loop.
    static void FinishLoads();
    static void DestroyPending();
    static void FreeDestroyed();
    static void EndAll(); // every scene, at the end of the program

  private:
    friend class SceneObject;
    friend class Assembly;
    static std::vector<SceneObject*> AllRoots();
    static void DestroyComponent(Component& component);
    static void DestroyObject(SceneObject& object);
    static void BuryTree(SceneObject& object);
    static Ref<Component> CopyWithObject(const Ref<Component>& component, const Placement& placement);
    static Ref<SceneObject> Copy(const Ref<SceneObject>& source, const Placement& placement, Ref<Component>* part);
    static void Bury(Object* object);
    void Close(); // ends its objects and itself

    std::string name;
    int index = -1;
    std::vector<SceneObject*> roots;

    DESCRIBE_CLASS(Scene, (Object)) {
        MEMBERS(Scene, Name, Index, Roots, Survive, FindTagged, AllTagged, Active, Loaded)
        d.Member("Find", &Scene::Find, Defaults(Include::Active));
        d.Member("New", &Scene::New, Defaults(Ref<SceneObject>()));
        d.Member("Destroy", &Scene::Destroy, Defaults(0.0f));
        d.Member("DestroyNow", &Scene::DestroyNow);
        d.Member(
            "Copy", +[](Ref<SceneObject> source) { return Copy(source); });
    }
};

// While one is alive, new objects are only put together. Finish() then makes the whole tree stand: all Created hooks,
// then all Enabled hooks. Copies, prefabs and scenes are built within one. What isn't finished is taken back.
class Assembly {
  public:
    explicit Assembly(bool forPrefab = false);
    ~Assembly();
    Assembly(const Assembly&) = delete;
    void Finish();
    static bool Running();

  private:
    friend class Scene;
    friend class SceneObject;
    Assembly* outer;
    bool separate, forPrefab, finished = false;
    std::vector<Ref<SceneObject>> made;
};
} // namespace Engine
