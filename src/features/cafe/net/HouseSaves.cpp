/*
 * Sends a save of the house and hands that same save to the caller's callback once the server
 * answers with code 0.
 */
#include "features/cafe/net/HouseSaves.h"
#include "game/net/KeptRequests.h"
#include "protocol/gsproto/House.h"
#include "protocol/gsproto/Ids.h"

namespace Game {
void HouseSaves::Send(const Save& save, const Stored& onStored) {
    // The copied pointer keeps the save alive until the answer comes.
    const auto onAnswer = [save, onStored](std::uint16_t code, const gsproto::UpdateHouseRsp&) {
        if (code == 0) onStored(*save);
    };
    const bool bearsRepetition = save->themes().empty(); // a theme would be made twice
    if (bearsRepetition)
        UNet::KeptRequests::Send<gsproto::UpdateHouseRsp>(gsproto::CMD_UPDATE_HOUSE_REQ, *save, onAnswer);
    else
        UNet::Net::Send<gsproto::UpdateHouseRsp>(gsproto::CMD_UPDATE_HOUSE_REQ, *save, onAnswer);
}
} // namespace Game
