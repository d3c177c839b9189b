/*
 * Gives SetAutoSkill a body that only names its job to NOT_BUILT; the mask is not read.
 */
#include "online/BaseRoom.h"
#include "engine/NotBuilt.h"

namespace Online {
void RoomPlayer::SetAutoSkill(std::uint32_t) { NOT_BUILT("tells the squad who casts skills by itself"); }
} // namespace Online
