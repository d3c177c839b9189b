#pragma once
#include "core/SimpleDictionary.h"
#include "engine/containers/OrderedMap.h"
#include "engine/scene/SceneObject.h"
#include <deque>
#include <string>

namespace Game {
// Copies of one object of a scene, such as a row of a list, that come and go. They stand beside it.
class Pool : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static SimpleDictionary<std::string, Engine::Ref<Pool>> pools; // by name
    std::string id;
    ObjectPtr templ;
    SimpleDictionary<int, ObjectPtr> used;           // by instance id
    std::deque<ObjectPtr> unused;                    // the first goes out next
    Engine::OrderedMap<std::string, ObjectPtr> wait; // parked until the end of the frame; still among the used ones
    bool IsOptimizing = false;                       // hides far away instead of switching off

    static Engine::Ref<Pool> Create(const std::string& name, const ObjectPtr& templ); // null when the name is taken
    static Engine::Ref<Pool> Get(const std::string& name);

    ObjectPtr Spawn(const std::string& name = "");
    void Free(const ObjectPtr& object);
    // Who wants the same thing again within the frame gets it back instead of another one.
    void WaitFree(const std::string& key, const ObjectPtr& object);
    ObjectPtr RebootSpawn(const std::string& key);
    void FreeAll();
    void Destroyed() override; // owners also call it before they replace a pool

    DESCRIBE_CLASS(Pool, (Engine::Component)) {
        MEMBERS(Pool, IsOptimizing, Create, Get, Free, WaitFree, RebootSpawn, FreeAll)
        d.Member("Spawn", &Pool::Spawn, Engine::Defaults(std::string()));
        d.Member("OnDestroy", &Pool::Destroyed);
    }

  private:
    void LateFrame() override;
    void Hide(const ObjectPtr& object);
    void TakeBack(const ObjectPtr& object);
};
} // namespace Game
