/*
 * Handles objects that girls pick up by touch, and the map places where they lie. PickupPlaces
 * finds the markers, then Create gives a place its hidden object, Show puts it on the marker and
 * Take removes it again. OnlinePickup passes each touch by a girl to the handler from SetData,
 * which must therefore be set before the object is shown.
 */
#include "game/online/team/Pickups.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "game/assets/AssetCache.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/maps/Map.h"

namespace Online {
using namespace Engine;

REGISTER(OnlinePickup, OnlinePickItem, OnlinePickSkill)

void OnlinePickup::SetData(std::uint8_t place, Handler handler) {
    idx = place;
    onPick = std::move(handler);
}

void OnlinePickup::ContactBegan(Collider& other) {
    if (const auto girl = other.Object()->Get<SchoolPlayerController>()) onPick(idx, *girl);
}

void PickupPlaces::FindInMap(std::string_view name) {
    constexpr int MaxPlaces = 255; // what a room record can count
    const ObjectRef group = Game::Map::current ? Game::Map::current->Object()->Child(name) : nullptr;
    if (!group) return;

    // The cap keeps indexes within 0 to 254, so they fit the std::uint8_t used for places.
    places.resize(std::min(group->ChildCount(), MaxPlaces));
    for (int i = 0; i < Count(); ++i) places[i].marker = group->Child(i);
}

PickupPlaces::ObjectRef PickupPlaces::ObjectAt(std::uint8_t place) const {
    return place < Count() ? places[place].object : nullptr;
}

PickupPlaces::ObjectRef PickupPlaces::Create(std::uint8_t place, std::string_view prefab) {
    // The place is checked first, so that no object is allocated for one that doesn't exist.
    const ObjectRef object = place < Count() ? Game::AssetCache::Alloc(prefab, Game::AssetType::Effect) : nullptr;
    if (!object) return nullptr;

    // Hidden before the trigger is switched on, so that nobody can touch it before Show.
    object->SetActive(false);
    const auto trigger = object->GetOrAdd<BoxCollider>();
    trigger->SetEnabled(true);
    trigger->SetTrigger(true);
    places[place].object = object;
    return object;
}

void PickupPlaces::Show(std::uint8_t place) {
    // Throws for an unknown place. The place must already have an object from Create.
    const Place& shown = places.at(place);
    shown.object->SetPosition(shown.marker->Position());
    shown.object->SetActive(true);
}

PickupPlaces::ObjectRef PickupPlaces::Take(std::uint8_t place) {
    const ObjectRef object = ObjectAt(place);
    // A hidden object counts as taken, so a second Take before the next Show returns null.
    if (!object || !object->IsSwitchedOn()) return nullptr;

    object->SetActive(false);
    return object;
}

void PickupPlaces::HideAll() {
    HideUnless([](std::uint8_t) { return false; });
}
} // namespace Online
