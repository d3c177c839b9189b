#pragma once
#include "engine/reflect/Type.h" // for arguments of any type
#include "engine/routine/Event.h"

namespace Game {
// A small bus between combat, HUD and the level guide. Listeners that aren't registered as persistent end with the map.
class Events {
  public:
    DEFINE_NESTED_ENUM(Type, int, None,
                       RoleOnFireFlashLightEnable,  // raised by scripts
                       RoleOnFireFlashLightDisable, // the player's unit has seen the end of the game
                       OnUpdateFbGuideEnemy,        // list of markers, number of hostages among the marked units
                       OnWeaponBulletChange,        // rate of ammunition left (float)
                       OnAssistEnd,                 // the assisting character
                       Max)
    using Value = Engine::Value;
    using Event = Engine::Event<void(const Value&, const Value&, const Value&, const Value&)>;
    using Listener = Event::Listener;

    static void Initialize() {} // the events stand from the start; scripts may ask for them all the same

    static void Register(Type type, const Listener& listener, bool dontDestroyOnLoad = false);
    static void Remove(Type type, const Listener& listener);
    static void Dispatch(Type type, const Value& a = {}, const Value& b = {}, const Value& c = {}, const Value& d = {});
    static void OnDestroy(); // a new map is being loaded

    DESCRIBE_CLASS(Events, ()) {
        MEMBERS(Events, Initialize, Remove, OnDestroy)
        d.Member("Register", &Events::Register, Engine::Defaults(false));
        d.Member("Dispatch", &Events::Dispatch, Engine::Defaults(nullptr, nullptr, nullptr, nullptr));
    }
};
} // namespace Game
