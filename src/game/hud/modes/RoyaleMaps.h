#pragma once
#include "engine/scene/SceneObject.h"

namespace Engine {
class UiRect;
}

namespace Game {
// The two maps of the battle-royale screen: a small one that scrolls under the player, and the whole one, which a click
// on it opens. Both pictures have the same size.
class RoyaleMaps {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Finds the parts below the screen, and hides both maps.
    explicit RoyaleMaps(const ObjectPtr& screen);

    void ShowMiniMap(bool show) const { MiniObj->SetActive(show); }

    // Moves the player and the safe circles, a few times a second.
    void Update(float seconds);

  private:
    using RectPtr = Engine::Ref<Engine::UiRect>;

    struct CircleMarker {
        RectPtr onMiniMap;
        RectPtr onMaxMap;
    };

    Engine::Vec2 PlaceOn(const Engine::UiRect& map, Engine::Vec3 point) const;
    void ShowCircle(const CircleMarker& marker, Engine::Vec3 center, float radius) const;

    ObjectPtr MiniObj;
    RectPtr MiniMap;
    ObjectPtr MaxObj;
    RectPtr MaxMap;
    RectPtr MaxMapPlayer;
    CircleMarker nowCircle;
    CircleMarker nextCircle;

    Engine::Vec3 origin; // the map's corner in the world
    Engine::Vec2 extent; // metres along x and z; zero before the first update
    float PosUpdateCD = 0.1f;
};
} // namespace Game
