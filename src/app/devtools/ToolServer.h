#pragma once
#include "engine/net/Socket.h"
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game {
// A TCP port by which a tool on the developer's machine reaches the game. It is polled on the main thread and never
// keeps a frame waiting. Ports open only if the command line asked for them (--listen).
//
// A peer that sends or holds back too much is closed, and so is one that begins with an HTTP request: a web page can
// reach this machine's ports, too.
class ToolServer {
  public:
    static constexpr std::size_t MaxReceivedBytes = 1 << 20;
    static constexpr std::size_t MaxUnsentBytes = 16 << 20;
    static constexpr std::size_t MaxPeers = 8;

    struct Peer {
        std::shared_ptr<Engine::TcpClient> socket;
        std::string name;     // its address and port, for the log
        std::string received; // what the handler has not taken yet
        std::string unsent;
        float since = 0; // real time of the connection
        bool isAdmitted = false;
        bool isClosing = false; // once all is sent

        void Send(std::string_view bytes);
    };

    using PeerPtr = std::shared_ptr<Peer>;

    // Takes what it understands from the front of `peer->received`. An exception closes the peer.
    using Handler = std::function<void(const PeerPtr& peer)>;

    enum class Serves {
        Everybody,
        FirstComer, // the port is closed while a peer is connected
        Newcomer,   // a new peer replaces the one before
    };

    // The address to listen on; empty while the command line asks for no ports.
    static inline std::string address;

    // Opens the port. Throws if it is taken, or if another machine could connect without a token (SQUAD_DEV_TOKEN).
    ToolServer(int port, Handler handler, Serves serves = Serves::Everybody);
    // Accepts, reads, calls the handler, and sends.
    void Poll();
    // Opens the port again while a first comer keeps it closed.
    void Listen();

    const std::vector<PeerPtr>& Peers() const { return peers; }

    std::uint16_t Port() const { return port; }

  private:
    void Accept();
    // Returns false if the peer is to be closed.
    bool Serve(const PeerPtr& peer);
    // Returns false once the peer has closed.
    static bool Read(Peer& peer);
    bool Admit(Peer& peer);
    void CloseOthers(const Peer& newcomer);
    static bool Write(Peer& peer);

    std::string token;
    std::uint16_t port;
    std::optional<Engine::Listener> listener;
    Handler handler;
    Serves serves;
    std::vector<PeerPtr> peers;
    bool hasLeft = false; // a peer, since the port was last opened
    float nextTry = 0;    // to open it, in real time
};
} // namespace Game
