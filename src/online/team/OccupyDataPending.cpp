/*
 * Passes each method's name to NOT_BUILT, leaving players and the point untouched.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/team/OccupyData.h"

auto Online::OccupyData::OnPlayerDeath(Online::RoomPlayer&) -> void { NOT_BUILT("OnPlayerDeath"); }

auto Online::OccupyData::UpdateSuccess() -> void { NOT_BUILT("UpdateSuccess"); }

auto Online::OccupyData::RefreshGuider(bool, unsigned char) -> void { NOT_BUILT("RefreshGuider"); }

auto Online::OccupyData::GetBronPos(unsigned char) -> Engine::Vec3 {
    NOT_BUILT("GetBronPos");
    // Yields a value-initialised Vec3 that does not depend on the player index.
    return {};
}
