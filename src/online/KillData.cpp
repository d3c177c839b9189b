/*
 * Gives the team fight's bookkeeping bodies that describe their job to NOT_BUILT. No kill or hit
 * time is stored here, and LastHitTime and IsGameOver return what NOT_BUILT yields, converted to
 * their own type.
 */
#include "online/KillData.h"
#include "engine/NotBuilt.h"

namespace Online {
void KillData::OnTakeDamage(RoomPlayer&) { NOT_BUILT("notes the time of a player's last damage"); }

float KillData::LastHitTime(int) { return NOT_BUILT("returns the time of a player's last damage"); }

// Neither pointer is dereferenced, so a null killer is accepted.
void KillData::OnServerKill(const std::shared_ptr<RoomPlayer>&, const std::shared_ptr<RoomPlayer>&) {
    NOT_BUILT("counts a kill of a team fight");
}

bool KillData::IsGameOver() { return NOT_BUILT("compares the teams' kills with the target"); }

void KillData::UpdateSuccess() { NOT_BUILT("decides the winner of a team fight"); }

void KillData::OnChickenHisUpdate(std::uint16_t, const gsproto::TeamFightRepoUpdateNtf&) {
    NOT_BUILT("takes the history of team fights over");
}
} // namespace Online
