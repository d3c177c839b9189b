#include "online/KillData.h"
#include "engine/NotBuilt.h"

namespace Online {
void KillData::OnChickenHisUpdate(std::uint16_t, const gsproto::TeamFightRepoUpdateNtf&) {
    NOT_BUILT("takes the history of team fights over");
}
} // namespace Online
