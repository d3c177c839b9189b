/*
 * Packs room commands into frames and takes them apart again. A frame starts with the length of
 * its payload, followed on a client by the player's index and a code; each command then carries
 * its own length.
 */
#include "game/online/link/Frame.h"
#include "core/Logger.h"
#include "game/fight/level/Fight.h"
#include "game/online/FightConfig.h"

namespace Online {
namespace {
constexpr std::size_t LengthBytes = 2;
}

Frame::Frame(bool isClient) : IsClient(isClient), HeadLength(isClient ? ClientMsgHeadLength : ServerMsgHeadLength) {
    Reset();
}

void Frame::Reset() {
    write.Reset();
    // Holds the place of the payload length, which Ready fills in once it is known.
    write.WriteUShort(0);
    if (!IsClient) return;

    write.WriteByte(static_cast<std::uint8_t>(Game::Fight::Ins->LocalPlayerIndex));
    write.WriteUInt(FightConfig::CODE);
}

bool Frame::IsFullFor(ByteSpan command) const {
    // An empty frame is never full, so a command above the limit still gets a frame of its own.
    return HasData() && write.GetSize() + std::ssize(command) >= FightConfig::MaxMsgLength;
}

void Frame::AppendCommand(ByteSpan command) {
    if (write.GetSize() + LengthBytes + command.size() > MaxBytes) {
        Game::Logger::Error("A room command of {0} bytes fits no frame.", command.size());
        return;
    }
    // The length counts its own two bytes: a command of 5 bytes is announced as 7.
    write.WriteUShort(static_cast<std::uint16_t>(LengthBytes + command.size()));
    write.WriteBytes(command);
}

ByteSpan Frame::Ready() {
    write.InsertUShort(0, static_cast<std::uint16_t>(write.GetSize() - HeadLength));
    return write.GetBuffer();
}

ClientHead::ClientHead(ByteSpan frame) {
    // The reads must keep the order in which Reset writes the head.
    MemReader reader(frame);
    payloadBytes = reader.ReadUShort();
    index = reader.ReadByte();
    code = reader.ReadUInt();
}

std::optional<ByteSpan> TakeRecord(ByteSpan& payload, std::size_t minCommandBytes) {
    if (payload.size() < LengthBytes) return std::nullopt;

    const std::size_t length = LengthAt(payload);
    // The lower bound keeps the subtraction below from wrapping and makes each taken record
    // shorten the payload. On failure the payload stays as it was.
    if (length < LengthBytes + minCommandBytes || length > payload.size()) return std::nullopt;

    const ByteSpan command = payload.subspan(LengthBytes, length - LengthBytes);
    payload = payload.subspan(length);
    return command;
}
} // namespace Online
