#pragma once
#include "engine/scene/SceneObject.h"
#include <set>
#include <unordered_map>

namespace Online {
// Shows developers where the room server has the units: an online client draws a cube for each one that is reported.
class FightDebug {
  public:
    struct Data {
        Engine::Ref<Engine::SceneObject> obj;
        int updateFrame = 0; // the level's step at the last report
    };

    static FightDebug& instence();

    // Returns the marker of a live unit, which is made on first use.
    Data& FindByIndex(std::uint16_t unitIndex);
    void DestroyCube(std::uint16_t unitIndex);
    void DestroyCube();
    // Destroys the markers of units that are no longer reported.
    void Update();
    static void End();

    // The room server reports the positions to these players in every step, by their room indexes.
    static inline std::set<std::uint8_t> watchers;

    static bool isOpen() { return !watchers.empty(); }

    DESCRIBE_CLASS(FightDebug, ()) {
        MEMBERS(FightDebug, Update, End)
        d.Property("instence", &FightDebug::instence);
        d.Property("isOpen", &FightDebug::isOpen);
        d.Member("DestroyCube", Engine::Overload<void(std::uint16_t)>(&FightDebug::DestroyCube));
        d.Member("DestroyCube", Engine::Overload<void()>(&FightDebug::DestroyCube));
    }

  private:
    FightDebug() = default;

    Engine::Ref<Engine::SceneObject> pRoot;
    std::unordered_map<std::uint16_t, Data> posDic; // by the unit's index
};
} // namespace Online
