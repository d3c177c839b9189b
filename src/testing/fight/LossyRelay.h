#pragma once
#include "engine/io/Worker.h"
#include "engine/net/Socket.h"
#include <atomic>
#include <map>
#include <random>

namespace Testing {
// A bad network between UDP clients and their server on this machine: in both directions it loses, doubles and
// reorders datagrams. The server sees each client under an address of its own.
class LossyRelay {
  public:
    // Shares of all datagrams.
    struct Faults {
        double lost = 0.2;
        double doubled = 0.1;
        double overtaken = 0.1; // held back until the next one has passed
    };

    LossyRelay(int serverPort, Faults faults);

    // Returns the port for the clients.
    int Port() const { return front.Local().port; }

    // While the link is cut, nothing passes.
    void SetCut(bool value) { isCut = value; }

  private:
    using Datagram = std::vector<std::uint8_t>;

    struct Route {
        Engine::UdpClient back{Engine::Endpoint("127.0.0.1", 0)};
        Datagram heldUp;
        Datagram heldDown;
    };

    void Pump();
    void Pass(Datagram datagram, Datagram& held, Engine::UdpClient& socket, const Engine::Endpoint& target);
    bool Happens(double share);

    const Engine::Endpoint server;
    const Faults faults;
    Engine::UdpClient front{Engine::Endpoint("127.0.0.1", 0)};
    std::map<Engine::Endpoint, Route> routes; // by client
    Datagram buffer = Datagram(1 << 16);
    std::mt19937 random;
    std::atomic<bool> isCut = false;
    Engine::Worker worker;
};
} // namespace Testing
