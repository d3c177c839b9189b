#include "game/account/GachaInfoMgr.h"
#include "engine/NotBuilt.h"

namespace Game {
void GachaInfoMgr::GachaInfoData(const gsproto::PhoneMsgNtf&) { NOT_BUILT("replaces the history of draws"); }

void GachaInfoMgr::GachaDataUpdateNtf(std::uint16_t, const gsproto::GachaUpdateNtf&) {
    NOT_BUILT("takes the draws over");
}
} // namespace Game
