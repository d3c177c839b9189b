#pragma once
#include "engine/io/Bytes.h"
#include "game/online/commands/Command.h"
#include "game/online/link/FrameStream.h"
#include <random>

namespace Testing {
// Returns the bytes that are written in hexadecimal, with any spaces.
Engine::Bytes BytesFromHex(std::string_view spaced);

// The far end of a room's link on a loopback socket, over the transport that the configuration names. It does nothing
// by itself. Bytes are written in hexadecimal; those that it returns have no spaces.
class Peer {
  public:
    enum class Role { Client, Server };

    // A client connects to the address. A server listens there, and answers whoever has connected or spoken last.
    Peer(Role role, const Engine::Endpoint& address, int index, std::uint32_t code = 0);

    // Sends a frame with one command: a client as the player `index`, a server about her.
    void Send(Online::Command command, std::string_view body = "");
    // Sends a frame with this payload.
    void SendRecords(Online::ByteSpan records);
    // Sends a datagram, or a piece of the stream, as it stands.
    void SendBytes(Online::ByteSpan bytes);
    // Makes a record of any bytes, with lengths and a version that let them reach a command's or a status record's
    // reader.
    Engine::Bytes RecordOfNoise(Online::ByteSpan noise);
    // Sends a frame with so many records of pseudo-random bytes, many of which are small or extreme numbers.
    void SendNoise(int records);

    // Takes in what has arrived. The methods below do that too.
    void Receive();
    // Returns the bodies of the commands of this kind among the frames that have not been taken.
    std::vector<std::string> Bodies(Online::Command command);
    // Returns the frames with their headers, and forgets them.
    std::vector<std::string> TakeFrames();
    // Returns true if the other side has closed the TCP connection.
    bool IsClosed();

    int index;
    std::uint32_t code;

  private:
    Engine::Bytes Record(Online::Command command, Online::ByteSpan body) const;
    int IncomingHeadLength() const;
    void ReceiveDatagrams();
    void ReceiveStream();

    const Role role;
    std::optional<Engine::UdpClient> udp;
    Engine::Endpoint remote;
    std::optional<Engine::Listener> listener;
    std::optional<Online::FrameStream> stream;
    std::mt19937 chance;
    std::uint32_t noiseVersion = 0;

    Engine::Bytes buffer = Engine::Bytes(1 << 18);
    std::vector<Engine::Bytes> frames;
};
} // namespace Testing
