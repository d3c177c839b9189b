/*
 * Holds placeholder bodies for RoomStatusDestructible that pass their name to NOT_BUILT.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/royale/RoomStatusDestructible.h"

// Neither the position nor the controller is kept, so Update has no entry to find.
auto Online::RoomStatusDestructible::Register(Engine::Vec3, const Engine::Ref<SchoolDestructibleController>&) -> void {
    NOT_BUILT("Register");
}

auto Online::RoomStatusDestructible::Update(Engine::Vec3) -> void { NOT_BUILT("Update"); }
