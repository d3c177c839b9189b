#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include <vector>

class SchoolPlayerController;

// What lies on the map of a team fight for girls to walk into.
namespace Online {
// Reports each girl who touches its object.
class OnlinePickup : public Engine::Component {
  public:
    using Handler = Engine::Callback<void(std::uint8_t place, SchoolPlayerController& girl)>;

    void SetData(std::uint8_t place, Handler handler);
    void ContactBegan(Engine::Collider& other) override;

    std::uint8_t idx = 0; // its place
    Handler onPick;

    DESCRIBE(OnlinePickup, (Engine::Component), idx)
};

class OnlinePickItem : public OnlinePickup {
  public:
    int itemType = 0;

    DESCRIBE(OnlinePickItem, (OnlinePickup), itemType)
};

class OnlinePickSkill : public OnlinePickup {
  public:
    int skillData = 0; // the skill's id

    DESCRIBE(OnlinePickSkill, (OnlinePickup), skillData)
};

// The places of one kind of pickup. Each gets an object at its first drop, and keeps it for all later ones.
class PickupPlaces {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    // Takes the children of the map's object of that name as the places.
    void FindInMap(std::string_view name);

    int Count() const { return static_cast<int>(places.size()); }

    // Returns the place's object, or null if it has none or there is no such place.
    ObjectRef ObjectAt(std::uint8_t place) const;
    // Gives a place an object with a trigger, still hidden. Returns null if there is no such place or prefab.
    ObjectRef Create(std::uint8_t place, std::string_view prefab);
    void Show(std::uint8_t place);
    // Hides the place's object and returns it. Returns null if nothing is lying there.
    ObjectRef Take(std::uint8_t place);

    // Hides the objects of all places for which `stays` returns false.
    void HideUnless(auto stays) {
        for (int place = 0; place < Count(); ++place)
            if (!stays(static_cast<std::uint8_t>(place))) Take(static_cast<std::uint8_t>(place));
    }

    void HideAll();

  private:
    struct Place {
        ObjectRef marker;
        ObjectRef object;
    };

    std::vector<Place> places;
};
} // namespace Online
