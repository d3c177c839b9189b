/*
 * Forwards datagrams on a worker thread that polls every 2 ms. What a client sends to the front
 * socket goes to the server through the socket of that client's route, and the answers to that
 * socket return through the front one.
 */
#include "testing/fight/LossyRelay.h"

namespace Testing {
using namespace Engine;
using namespace std::chrono_literals;

LossyRelay::LossyRelay(int serverPort, Faults faults)
    : server("127.0.0.1", static_cast<std::uint16_t>(serverPort)), faults(faults), worker("relay", [this] {
          while (Worker::Sleep(2ms)) Pump();
      }) {}

void LossyRelay::Pump() {
    Endpoint sender;
    const auto take = [&](UdpClient& socket) -> std::optional<Datagram> {
        const auto size = socket.TryReceive(buffer.data(), buffer.size(), sender);
        return size ? std::optional(Datagram(buffer.begin(), buffer.begin() + *size)) : std::nullopt;
    };

    while (auto datagram = take(front)) {
        Route& route = routes[sender];
        Pass(std::move(*datagram), route.heldUp, route.back, server);
    }
    for (auto& [client, route] : routes)
        while (auto datagram = take(route.back)) Pass(std::move(*datagram), route.heldDown, front, client);
}

// With A held back, B passes first: B, A, or B, B, A if B is doubled. A lost datagram does not
// release the held one.
void LossyRelay::Pass(Datagram datagram, Datagram& held, UdpClient& socket, const Endpoint& target) {
    if (isCut || Happens(faults.lost)) return;
    if (held.empty() && Happens(faults.overtaken)) {
        held = std::move(datagram);
        return;
    }

    socket.TrySend(target, datagram.data(), datagram.size());
    if (Happens(faults.doubled)) socket.TrySend(target, datagram.data(), datagram.size());
    if (!held.empty()) socket.TrySend(target, held.data(), held.size());
    held.clear();
}

bool LossyRelay::Happens(double share) { return std::bernoulli_distribution(share)(random); }
} // namespace Testing
