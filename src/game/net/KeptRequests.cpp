#include "game/net/KeptRequests.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "game/account/Player.h"
#include "game/net/Connection.h"
#include <map>

REGISTER(UNet::KeptRequests)

namespace UNet {
namespace {
struct Unanswered {
    std::uint64_t roleId;
    std::function<void()> send;
};

std::map<std::uint64_t, Unanswered> unanswered; // by ticket
} // namespace

std::uint64_t KeptRequests::lastTicket = 0;

void KeptRequests::Keep(std::uint64_t ticket, std::function<void()> send) {
    send(); // an error, such as a message that is too long, would come each time
    const auto& player = Game::Player::me;
    if (player && !player->isOffline) unanswered[ticket] = {player->id, std::move(send)};
}

bool KeptRequests::Forget(std::uint64_t ticket) { return unanswered.erase(ticket) > 0; }

void KeptRequests::Repeat() {
    if (!Game::Player::me || !Connection::IsLogin()) return; // the login will repeat them
    for (const auto& [ticket, request] : std::map(unanswered))
        if (request.roleId == Game::Player::me->id) Engine::Log::Guard("kept request", request.send);
}
} // namespace UNet
