#pragma once
#include <functional>
#include <string>
#include <string_view>

namespace Testing {
// A TCP client on the system's own sockets: it shares no code with the servers that it tests.
class PlainSocket {
  public:
    // Connects to an address of this machine. Throws if nobody listens.
    explicit PlainSocket(int port, const std::string& address = "127.0.0.1");
    PlainSocket(const PlainSocket&) = delete;
    ~PlainSocket();

    void Send(std::string_view bytes);
    // Returns what has arrived since the last call, without waiting.
    std::string Receive();

    // Returns true once the server has closed the connection.
    bool IsClosed() const { return isClosed; }

  private:
    int socket;
    bool isClosed = false;
};
} // namespace Testing
