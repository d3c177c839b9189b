#pragma once
#include "engine/Error.h"
#include <compare>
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

struct Endpoint {
    std::uint32_t address = 0; // 127.0.0.1 is 0x7F000001, 0 is any address
    std::uint16_t port = 0;

    Endpoint() = default;

    explicit Endpoint(std::uint16_t port) : port(port) {}

    Endpoint(std::string_view address, std::uint16_t port); // numeric, anything else is an error
    static Endpoint Resolve(const std::string& host,
                            std::uint16_t port); // a name or numeric text; waits for the answer
    std::string Address() const;                 // "127.0.0.1"
    std::string Text() const;                    // "127.0.0.1:80"
    auto operator<=>(const Endpoint&) const = default;
};

inline std::string ToText(const Endpoint& endpoint) { return endpoint.Text(); }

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
    void Send(const Endpoint& peer, const void* data, std::size_t size, Done done);
    std::size_t Receive(void* buffer, std::size_t size, Endpoint& sender); // waits
};

class Listener : public Socket {
  public:
    // Port 0 takes any free one. A port that is taken is an error; one that was just closed is free.
    explicit Listener(const Endpoint& local, int backlog = 0); // 0: the system's longest

    std::shared_ptr<TcpClient> Accept(); // waits
    // One connection, or null and the error, which is of kind Stopped after a close.
    void Accept(std::function<void(std::shared_ptr<TcpClient> client, const SocketError* error)> done);
};
} // namespace Engine
