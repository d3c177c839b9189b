/*
 * Handles the message with the player's fight history by passing a text to NOT_BUILT; code and
 * message are left unread.
 */
#include "online/royale/ChickenInfoMgr.h"
#include "engine/NotBuilt.h"

namespace Game {
void ChickenInfoMgr::OnChickenHisUpdate(std::uint16_t, const gsproto::ChickenHisUpdateNtf&) {
    NOT_BUILT("takes the history over");
}
} // namespace Game
