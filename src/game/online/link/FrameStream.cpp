/*
 * Turns a TCP byte stream into frames and back without waiting. Received bytes collect in a cache,
 * from which whole frames are cut. Outgoing bytes that the socket doesn't take at once are kept,
 * and a later pump sends them on.
 */
#include "game/online/link/FrameStream.h"

namespace Online {
namespace {
constexpr std::size_t MaxUnsentBytes = 256 << 10;
}

void SocketCache::AppendBytes(ByteSpan more) {
    // Frames handed out earlier are removed only now, because their spans point into these bytes.
    bytes.erase(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(std::exchange(taken, 0)));
    bytes.insert(bytes.end(), more.begin(), more.end());
}

std::optional<ByteSpan> SocketCache::TakeFrame() {
    const ByteSpan rest = ByteSpan(bytes).subspan(taken);
    if (rest.size() < headLength) return std::nullopt;

    // A 7-byte header that announces 10 makes a frame of 17 bytes.
    const std::size_t total = headLength + LengthAt(rest);
    if (total > Frame::MaxBytes) throw Engine::Error("a frame is announced as longer than any can be");
    if (rest.size() < total) return std::nullopt;

    taken += total;
    return rest.first(total);
}

FrameStream::FrameStream(std::shared_ptr<Engine::TcpClient> connection, int headLength)
    : socket(std::move(connection)), socketCache(headLength) {
    socket->Set(Engine::SocketOption::NoDelay, 1);
}

void FrameStream::Pump(std::span<std::uint8_t> buffer) {
    if (const auto size = socket->TryReceive(buffer.data(), buffer.size())) {
        if (*size == 0) throw Engine::Error("the peer has closed the connection");
        socketCache.AppendBytes(buffer.first(*size));
    }
    if (unsent.empty()) return;

    const std::size_t sent = socket->TrySend(unsent.data(), unsent.size());
    unsent.erase(unsent.begin(), unsent.begin() + static_cast<std::ptrdiff_t>(sent));
}

void FrameStream::Send(ByteSpan frame) {
    // Only if nothing waits may a frame go out directly; otherwise it could land in the middle of
    // an older one.
    if (unsent.empty()) frame = frame.subspan(socket->TrySend(frame.data(), frame.size()));
    if (unsent.size() + frame.size() > MaxUnsentBytes) throw Engine::Error("the peer has stopped reading");
    unsent.insert(unsent.end(), frame.begin(), frame.end());
}
} // namespace Online
