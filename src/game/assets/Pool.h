#pragma once
#include "core/SimpleDictionary.h"
#include "engine/containers/OrderedMap.h"
#include "engine/scene/SceneObject.h"
#include <deque>
#include <string>

namespace Game {
// Copies of one object of a scene, such as a row of a list, that come and go. They stand beside it:
//
//     const auto rows = Pool::Create("ranking", firstRow);
//     const auto row = rows->Spawn();
//     rows->Free(row);
class Pool : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static SimpleDictionary<std::string, Engine::Ref<Pool>> pools; // by name

    std::string id; // the pool's name
    ObjectPtr templ;
    SimpleDictionary<int, ObjectPtr> used;           // by instance id
    std::deque<ObjectPtr> unused;                    // the first goes out next
    Engine::OrderedMap<std::string, ObjectPtr> wait; // the parked ones by key; they are still among the used ones
    bool IsOptimizing = false;                       // hides copies far away instead of switching them off

    // Returns null, and logs an error, when the name is taken.
    static Engine::Ref<Pool> Create(const std::string& name, const ObjectPtr& templ);
    static Engine::Ref<Pool> Get(const std::string& name);

    // Hands out a copy; null when the template is gone. Only a new copy takes the name.
    ObjectPtr Spawn(const std::string& name = "");
    void Free(const ObjectPtr& object);
    void FreeAll();

    // Parks a copy until the end of the frame. A RebootSpawn with the same key gets it back; else it is freed.
    void WaitFree(const std::string& key, const ObjectPtr& object);
    ObjectPtr RebootSpawn(const std::string& key);

    // Owners also call this before they replace a pool.
    void Destroyed() override;

    DESCRIBE_CLASS(Pool, (Engine::Component)) {
        MEMBERS(Pool, IsOptimizing, Create, Get, Free, WaitFree, RebootSpawn, FreeAll)
        d.Member("Spawn", &Pool::Spawn, Engine::Defaults(std::string()));
        d.Member("OnDestroy", &Pool::Destroyed);
    }

  private:
    void LateFrame() override;
    void Show(const ObjectPtr& object);
    void Hide(const ObjectPtr& object);
    void TakeBack(const ObjectPtr& object);
};
} // namespace Game
