#pragma once
#include "engine/net/Socket.h"
#include "game/online/link/Frame.h"

namespace Online {
// Cuts the frames out of a stream of bytes.
class SocketCache {
  public:
    explicit SocketCache(int headLength) : headLength(headLength) {}

    void AppendBytes(ByteSpan more);
    // Returns the next frame with its header once it is whole; it is valid until the next AppendBytes.
    std::optional<ByteSpan> TakeFrame();

  private:
    const std::size_t headLength;
    std::vector<std::uint8_t> bytes;
    std::size_t taken = 0;
};

// A TCP connection that carries frames. It never waits, and what it keeps in either direction is bounded. Its methods
// throw Engine::Error once the connection is of no more use.
class FrameStream {
  public:
    // `headLength` is that of the frames that come in.
    FrameStream(std::shared_ptr<Engine::TcpClient> socket, int headLength);

    bool IsConnected() const { return socket->Connected(); }

    // Takes in as much of what has arrived as `buffer` holds, and sends what was left over.
    void Pump(std::span<std::uint8_t> buffer);

    std::optional<ByteSpan> TakeFrame() { return socketCache.TakeFrame(); }

    void Send(ByteSpan frame);

  private:
    std::shared_ptr<Engine::TcpClient> socket;
    SocketCache socketCache;
    std::vector<std::uint8_t> unsent; // what the system had no room for
};
} // namespace Online
