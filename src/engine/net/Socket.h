#pragma once
#include "engine/Error.h"
#include "engine/net/Endpoint.h"
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

// IPv4 sockets. Nothing here keeps a frame waiting: connecting, sending and accepting go on by themselves and end with
// a completion, and TryReceive never blocks. What does wait (marked so) belongs on a Worker; it ends at once when the
// socket is closed or the worker is asked to stop.
//
// Completions run one after another on the thread of the sockets, so they should be short.
namespace Engine {
struct SocketError : Error {
    // Stopped: closed on this side, or the waiting worker was asked to stop.
    enum class Kind { WouldBlock, Pending, NoBuffers, Stopped, Other };

    SocketError(std::string_view what, int code);
    int code; // the system's
    Kind kind;
};

enum class SocketOption {
    SendBuffer,    // bytes; the system reports twice the size set, or with less if its limit is lower
    ReceiveBuffer, // the same
    NoDelay,       // small packets leave at once
    ReuseAddress,
    SendTimeout, // milliseconds without progress that a waiting send bears; 0 is no limit
};

class Socket {
  public:
    // From any thread. Every wait ends at once, and the port is free when the call returns.
    void Close();
    void Set(SocketOption option, int value);
    int Get(SocketOption option) const;
    Endpoint Local() const;

    // Waits until the sockets of this process have nothing to do: what they have sent each other has arrived, and its
    // completions have run. A game whose servers run in its own process then gets each answer in the same frame in
    // every run. Gives up after a second, since other programs may go on sending.
    static void Settle();

    class Core;

  protected:
    explicit Socket(std::shared_ptr<Core> core);
    Socket(const Socket&) = delete;
    ~Socket(); // closes
    const std::shared_ptr<Core> core;
};

class Client : public Socket {
  public:
    // `error` is null when it worked.
    using Done = std::function<void(const SocketError* error)>;
    using Received = std::function<void(std::size_t size, const SocketError* error)>;

    // A host name that can't be resolved is thrown. For UDP this fixes the peer and sends nothing.
    void Connect(const std::string& host, std::uint16_t port, Done done = nullptr);
    void Connect(const Endpoint& peer, Done done = nullptr);
    bool Connected() const; // as last known: true until an error or the peer's close is noticed
    Endpoint Remote() const;

    // All of the buffer goes out, after what was sent before. The buffer stays with the socket until the completion,
    // which comes exactly once whatever happens, and never inside this call.
    void Send(const void* data, std::size_t size, Done done);
    void Send(const void* data, std::size_t size); // waits
    // Neither waits nor queues: returns how many bytes the system took, which of a datagram are all or none. Not for
    // a socket whose other sends are under way.
    std::size_t TrySend(const void* data, std::size_t size);

    // A size of 0 means that the peer has closed, or an empty datagram. A failed connect and a port that refuses
    // datagrams are errors of the receive.
    std::size_t Receive(void* buffer, std::size_t size); // waits
    void Receive(void* buffer, std::size_t size, Received done);
    std::optional<std::size_t> TryReceive(void* buffer, std::size_t size); // null when nothing is there yet
    std::size_t Available() const;                                         // bytes that wait to be read

  protected:
    using Socket::Socket;
};

class TcpClient : public Client {
  public:
    TcpClient();
    explicit TcpClient(std::shared_ptr<Core> accepted);
};

class UdpClient : public Client {
  public:
    UdpClient();
    explicit UdpClient(const Endpoint& local);
    void Bind(const Endpoint& local);

    using Client::Receive;
    using Client::Send;
    using Client::TryReceive;
    using Client::TrySend;
    void Send(const Endpoint& peer, const void* data, std::size_t size, Done done);
    std::size_t Receive(void* buffer, std::size_t size, Endpoint& sender); // waits
    std::size_t TrySend(const Endpoint& peer, const void* data, std::size_t size);
    std::optional<std::size_t> TryReceive(void* buffer, std::size_t size, Endpoint& sender);
};

class Listener : public Socket {
  public:
    // Port 0 takes any free one. A port that is taken is an error; one that was just closed is free.
    explicit Listener(const Endpoint& local, int backlog = 0); // 0: the system's longest

    std::shared_ptr<TcpClient> Accept();    // waits
    std::shared_ptr<TcpClient> TryAccept(); // null when nobody is waiting
    // One connection, or null and the error, which is of kind Stopped after a close.
    void Accept(std::function<void(std::shared_ptr<TcpClient> client, const SocketError* error)> done);
};
} // namespace Engine
