#pragma once
#include "game/online/link/MemStream.h"
#include <optional>

// What travels between a client and the room server: over UDP one frame in each datagram, over TCP one after another.
//
//     to the server:  u16 payload bytes, u8 sender's index, u32 her join code, records
//     to a client:    u16 payload bytes, records
//     record:         u16 bytes (with these two), then the command: [u8 subject's index,] u8 Command, body
//
// Only the server's commands have a subject.
namespace Online {
// One outgoing frame, which is used again and again.
class Frame {
  public:
    static constexpr int ClientMsgHeadLength = 7;
    static constexpr int ServerMsgHeadLength = 2;
    static constexpr int MaxBytes = 65'507; // what a datagram holds

    explicit Frame(bool isClient);

    // Starts anew. A client's frame takes the local player's index and code of this moment.
    void Reset();

    bool HasData() const { return write.GetSize() > HeadLength; }

    // Returns true if what the frame holds should be sent before this command is appended.
    bool IsFullFor(ByteSpan command) const;
    // A command that no frame can hold is logged and dropped.
    void AppendCommand(ByteSpan command);
    // Completes the header and returns the frame, which is valid until the next change.
    ByteSpan Ready();

    const bool IsClient;
    const int HeadLength;

  private:
    MemWrite write;
};

// The header of a client's frame.
struct ClientHead {
    // The frame must be at least as long as a header.
    explicit ClientHead(ByteSpan frame);

    int payloadBytes;
    std::uint8_t index; // 0 until the server has told her
    std::uint32_t code;
};

// Takes the next record off a payload and returns its command. Returns null if the payload ends here, or if the record
// is shorter than `minCommandBytes` or reaches past the end; the payload then stays as it is.
std::optional<ByteSpan> TakeRecord(ByteSpan& payload, std::size_t minCommandBytes);

// Returns the 16-bit length with which frames and records begin.
inline int LengthAt(ByteSpan bytes) { return bytes[0] | bytes[1] << 8; }
} // namespace Online
