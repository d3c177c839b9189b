/*
 * Speaks the room's wire format from the far side, over UDP or TCP. Commands become records,
 * records become the payload of a frame, and SendBytes puts the frame on whichever socket the
 * constructor opened. Incoming frames are collected only when a method calls Receive, and stay in
 * one list that Bodies searches and TakeFrames empties. A server learns whom to answer from what
 * arrives, so it can send nothing until a client has spoken or connected.
 */
#include "testing/fight/Peer.h"
#include "game/online/FightConfig.h"
#include "game/online/status/Status.h"
#include "game/online/units/UnitRecord.h"
#include <future>

namespace Testing {
using namespace Engine;
using namespace Online;

namespace {
using Byte = std::uint8_t;

std::shared_ptr<TcpClient> ConnectedTo(const Endpoint& server) {
    const auto socket = std::make_shared<TcpClient>();
    // The callback shares the promise, which thus lives until set_value has returned, even if the
    // waiting thread is already further. The wait ends when the attempt does, whatever its result.
    const auto done = std::make_shared<std::promise<void>>();
    socket->Connect(server, [done](const SocketError*) { done->set_value(); });
    done->get_future().wait();
    return socket;
}
} // namespace

Bytes BytesFromHex(std::string_view spaced) { return Text::FromHex(Text::Replace(spaced, " ", "")); }

Peer::Peer(Role role, const Endpoint& address, int index, std::uint32_t code) : index(index), code(code), role(role) {
    const bool isClient = role == Role::Client;
    if (isClient) remote = address;

    if (!FightConfig::UseTCP())
        udp.emplace(isClient ? Endpoint("127.0.0.1", 0) : address);
    else if (isClient)
        stream.emplace(ConnectedTo(address), IncomingHeadLength());
    else
        listener.emplace(address);
}

Bytes Peer::Record(Command command, ByteSpan body) const {
    MemWrite record;
    // Holds the place of the length, which counts itself too: a client's command with a four-byte
    // body has 2 + 1 + 4 = 7 bytes, a server's 8 because of the index.
    record.WriteUShort(0);
    if (role == Role::Server) record.WriteByte(static_cast<std::uint8_t>(index));
    record.WriteByte(static_cast<std::uint8_t>(command));
    record.WriteBytes(body);
    record.InsertUShort(0, static_cast<std::uint16_t>(record.GetSize()));
    return {record.GetBuffer().begin(), record.GetBuffer().end()};
}

// An even first byte names a command. After an odd one, three bytes name an entity and one of its records.
Bytes Peer::RecordOfNoise(ByteSpan noise) {
    constexpr int StatusTypes = 5;
    constexpr int OwnerIndexes = 16;
    constexpr int RecordTypes = static_cast<int>(DamageStatusType::Max); // no entity has more
    // Length, type and version: 2 + 1 + 4. The body's head is length, status type, owner and a
    // count, 2 + 1 + 2 + 1. With 8 bytes of values the inner length is 15 and the outer 21.
    constexpr int RecordHeadBytes = 7;
    constexpr int BodyHeadBytes = 6;

    if (noise.empty()) return {};
    // A first byte of 10 gives command 5, before the modulo. An odd one with fewer than three
    // bytes after it also ends up here.
    if (noise[0] % 2 == 0 || noise.size() < 4)
        return Record(static_cast<Command>(noise[0] / 2 % static_cast<int>(Command::Max)), noise.subspan(1));

    // For a client, 251 of the 256 values of this byte select its own input, and only 0 to 4
    // another type. A server always takes the remainder, so 7 becomes type 2.
    const bool isOwnInput = role == Role::Client && noise[1] >= StatusTypes;
    const ByteSpan values = noise.subspan(4);
    MemWrite body;
    body.WriteUShort(static_cast<std::uint16_t>(BodyHeadBytes + RecordHeadBytes + values.size()));
    body.WriteByte(isOwnInput ? static_cast<int>(StatusType::PlayerLocal) : noise[1] % StatusTypes);
    body.WriteUShort(isOwnInput ? index : noise[2] % OwnerIndexes);
    body.WriteByte(1);

    body.WriteUShort(static_cast<std::uint16_t>(RecordHeadBytes + values.size()));
    body.WriteByte(noise[3] % RecordTypes);
    // Rises with each status record, whichever entity it names, so no later record looks older
    // than an earlier one.
    body.WriteUInt(++noiseVersion);
    body.WriteBytes(values);
    return Record(Command::NotifyStatus, body.GetBuffer());
}

void Peer::SendNoise(int records) {
    constexpr int MaxValues = 20;
    // As floats, the last ones are 1, -3, 3e38, infinity and not a number.
    constexpr std::uint32_t Words[] = {
        0, 0, 1, 2, 3, 20068, 0x7FFFFFFF, 0x80000000, 0x3F800000, 0xC0400000, 0x7F61B1E6, 0x7F800000, 0xFFFFFFFF};
    MemWrite payload;
    for (int count = 0; count < records; ++count) {
        MemWrite noise;
        const auto kind = static_cast<std::uint32_t>(chance());
        noise.WriteByte(static_cast<std::uint8_t>(kind));
        // A braced list is evaluated from left to right. That fixes the order of the draws, and as
        // the generator starts from its default seed, a run can be repeated.
        if (kind % 2 != 0) noise.WriteBytes(Bytes{Byte(chance()), Byte(chance()), Byte(chance())});

        for (auto values = chance() % MaxValues; values > 0; --values) {
            if (chance() % 4 == 0)
                noise.WriteByte(Byte(chance() % 12));
            else
                noise.WriteUInt(Words[chance() % std::size(Words)]);
        }
        payload.WriteBytes(RecordOfNoise(noise.GetBuffer()));
    }
    SendRecords(payload.GetBuffer());
}

void Peer::Send(Command command, std::string_view body) { SendRecords(Record(command, BytesFromHex(body))); }

void Peer::SendRecords(ByteSpan records) {
    MemWrite frame;
    // The length leaves out the frame's own head and has 16 bits, so the payload must stay below
    // 65,536 bytes. A record of SendNoise has at most 93, so 704 of them fit.
    frame.WriteUShort(static_cast<std::uint16_t>(records.size()));
    if (role == Role::Client) {
        frame.WriteByte(static_cast<std::uint8_t>(index));
        frame.WriteUInt(code);
    }
    frame.WriteBytes(records);
    SendBytes(frame.GetBuffer());
}

void Peer::SendBytes(ByteSpan bytes) {
    if (role == Role::Server) Receive(); // to know whom to answer
    if (udp && remote.port != 0) udp->TrySend(remote, bytes.data(), bytes.size());

    try {
        if (stream) stream->Send(bytes);
    } catch (const Error&) {
        // An empty stream marks the connection as gone: later sends do nothing, and IsClosed
        // returns true.
        stream.reset();
    }
}

int Peer::IncomingHeadLength() const {
    // Heads differ by sender: a client's frame also carries its index and code, so each role
    // expects the other's length.
    return role == Role::Client ? Frame::ServerMsgHeadLength : Frame::ClientMsgHeadLength;
}

void Peer::Receive() {
    if (udp)
        ReceiveDatagrams();
    else
        ReceiveStream();
}

void Peer::ReceiveDatagrams() {
    Endpoint sender;
    while (const auto size = udp->TryReceive(buffer.data(), buffer.size(), sender)) {
        // The latest sender becomes the one to answer, also when several clients speak to one
        // server.
        remote = sender;
        frames.emplace_back(buffer.data(), buffer.data() + *size);
    }
}

void Peer::ReceiveStream() {
    while (const auto socket = listener ? listener->TryAccept() : nullptr) stream.emplace(socket, IncomingHeadLength());
    // A newly accepted connection has replaced the earlier stream by now, along with any
    // unfinished frame in it.
    if (!stream) return;

    try {
        stream->Pump(buffer);
        while (const auto frame = stream->TakeFrame()) frames.emplace_back(frame->begin(), frame->end());
    } catch (const Error&) {
        stream.reset();
    }
}

std::vector<std::string> Peer::Bodies(Command command) {
    Receive();
    // A client finds the subject at 0, the command at 1 and the body from 2. A server finds the
    // command at 0, so the command is just before the body for both.
    const std::size_t bodyStart = role == Role::Client ? 2 : 1; // the server's commands begin with their subject

    std::vector<std::string> bodies;
    for (const Bytes& frame : frames) {
        ByteSpan payload = ByteSpan(frame).subspan(IncomingHeadLength());
        while (const auto record = TakeRecord(payload, bodyStart))
            if (static_cast<Command>((*record)[bodyStart - 1]) == command)
                bodies.push_back(Text::Hex(record->subspan(bodyStart)));
    }
    // The frames stay in the list, so a second call returns the same bodies again, followed by new
    // ones.
    return bodies;
}

std::vector<std::string> Peer::TakeFrames() {
    Receive();
    std::vector<std::string> taken;
    for (const Bytes& frame : std::exchange(frames, {})) taken.push_back(Text::Hex(frame));
    return taken;
}

bool Peer::IsClosed() {
    Receive();
    // Over UDP this is always false. A TCP server counts as closed until its first client has
    // connected.
    return !udp && !stream;
}
} // namespace Testing
