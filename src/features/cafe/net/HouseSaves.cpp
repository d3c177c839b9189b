#include "features/cafe/net/HouseSaves.h"
#include "game/net/Net.h"
#include "protocol/gsproto/House.h"
#include "protocol/gsproto/Ids.h"

namespace Game {
namespace {
struct Unanswered {
    HouseSaves::Save save;
    HouseSaves::Stored onStored;
};

std::vector<Unanswered> unanswered;
} // namespace

void HouseSaves::Send(const Save& save, const Stored& onStored) {
    const bool canRepeat = save->themes().empty(); // a theme would be made twice
    if (canRepeat) unanswered.push_back({save, onStored});

    const auto onAnswer = [save, onStored](std::uint16_t code, const gsproto::UpdateHouseRsp&) {
        std::erase_if(unanswered, [&](const Unanswered& one) { return one.save == save; });
        if (code == 0) onStored(*save);
    };
    UNet::Net::Send<gsproto::UpdateHouseRsp>(gsproto::CMD_UPDATE_HOUSE_REQ, *save, onAnswer);
}

void HouseSaves::Repeat(std::uint64_t roleId) {
    for (const Unanswered& one : std::exchange(unanswered, {}))
        if (one.save->roleid() == roleId) Send(one.save, one.onStored);
}
} // namespace Game
