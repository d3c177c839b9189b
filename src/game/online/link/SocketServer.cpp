#include "game/online/link/SocketServer.h"
#include "engine/time/Time.h"
#include "game/online/FightConfig.h"
#include "game/online/link/Complaints.h"
#include "game/online/link/FrameStream.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/ServerRoom.h"
#include <chrono>

namespace Online {
using namespace Engine;
using namespace std::chrono_literals;
using Game::Logger;

namespace {
constexpr int SocketBufferBytes = 655'360;
constexpr auto MaxDrainTime = 5ms; // of a step of 50 ms, for what has arrived
constexpr int ArrivalsPerLookAtTheClock = 64;

constexpr std::size_t MaxStrangers = 400; // connections that haven't proved to be a player's
constexpr float MaxStrangerSeconds = 60;  // a client connects before it loads its level, and speaks afterwards
constexpr std::size_t MaxStrangerBytesPerStep = 2048;

// The limits on guessing, in so many seconds. Players of a mobile network share an address, so that of a machine is
// high: at that rate, a guesser finds one code of a match of ten minutes with a chance of 1 in 700.
constexpr float WrongCodeSeconds = 5;
constexpr int MaxWrongCodesOfSender = 20;
constexpr int MaxWrongCodesOfMachine = 50'000;
constexpr float TakeOverSeconds = 1; // of silence, before another address may have a seat that no code protects

// Calls `takeNext` until it returns false, or the step's time for that is used up.
void Drain(auto takeNext) {
    const auto end = std::chrono::steady_clock::now() + MaxDrainTime;
    for (int count = 1; takeNext(); ++count)
        if (count % ArrivalsPerLookAtTheClock == 0 && std::chrono::steady_clock::now() >= end) return;
}

void SetBuffers(Socket& socket) {
    socket.Set(SocketOption::ReceiveBuffer, SocketBufferBytes);
    socket.Set(SocketOption::SendBuffer, SocketBufferBytes);
}

void NoteFailure(const Endpoint& peer, const std::exception& error) {
    if (FightConfig::IsOpenGM && MayComplain()) Logger::Warn("{0}: {1}", peer, error.what());
}

class UDPServer : public FSocketServer {
  public:
    explicit UDPServer(const Endpoint& local) : udpClient(local) {
        SetBuffers(udpClient);
        Logger::Info("udpClient.Client.ReceiveBufferSize: {0}", udpClient.Get(SocketOption::ReceiveBuffer));
    }

    void FixedUpdate(ServerRoom& room) override {
        Endpoint sender;
        Drain([&] {
            const auto size = udpClient.TryReceive(buffer.data(), buffer.size(), sender);
            if (size && *size > Frame::ClientMsgHeadLength) Take(room, ByteSpan(buffer).first(*size), sender);
            return size.has_value();
        });
    }

    void SendMsg(const RoomPlayer& player, ByteSpan frame) override {
        try {
            if (player.address) udpClient.TrySend(*player.address, frame.data(), frame.size());
        } catch (const SocketError& error) {
            NoteFailure(*player.address, error);
        }
    }

  private:
    void Take(ServerRoom& room, ByteSpan datagram, const Endpoint& sender) {
        const ClientHead head(datagram);
        const ByteSpan payload = datagram.subspan(Frame::ClientMsgHeadLength);
        if (head.payloadBytes != std::ssize(payload)) {
            if (FightConfig::IsOpenGM)
                Complain("消息长度不对，忽略。理论长度:{0} 实际长度:{1}", head.payloadBytes, payload.size());
            return;
        }
        if (const auto player = Admit(room, head, sender)) room.ProcessMsg(*player, payload);
    }

    UdpClient udpClient;
};

class TCPServer : public FSocketServer {
  public:
    explicit TCPServer(const Endpoint& local) : server(local) { SetBuffers(server); }

    void FixedUpdate(ServerRoom& room) override {
        Accept();
        for (ClientData& client : clients) Guard(client, [&] { Serve(room, client); });
        std::erase_if(clients, [](const ClientData& client) { return client.IsOver(); });
    }

    void SendMsg(const RoomPlayer& player, ByteSpan frame) override {
        for (ClientData& client : clients)
            if (client.remote == player.address) Guard(client, [&] { client.stream->Send(frame); });
    }

  private:
    struct ClientData {
        // It has failed, was never a player's, or she has made a newer one.
        bool IsOver() const {
            if (hasFailed) return true;
            return player ? player->address != remote : Time::Real() - acceptedAt > MaxStrangerSeconds;
        }

        std::unique_ptr<FrameStream> stream;
        Endpoint remote;
        float acceptedAt = 0;
        std::shared_ptr<RoomPlayer> player; // from its first valid frame on
        bool hasFailed = false;
    };

    static void Guard(ClientData& client, auto work) {
        try {
            if (!client.hasFailed) work();
        } catch (const Error& error) {
            client.hasFailed = true;
            NoteFailure(client.remote, error);
        }
    }

    // The oldest stranger makes way, so that idle connections can't keep a player out.
    void Accept() {
        const auto isStranger = [](const ClientData& client) { return !client.player; };
        auto strangers = static_cast<std::size_t>(std::ranges::count_if(clients, isStranger));
        Drain([&] {
            try {
                const auto socket = server.TryAccept();
                if (!socket) return false;

                if (strangers == MaxStrangers)
                    clients.erase(std::ranges::find_if(clients, isStranger));
                else
                    ++strangers;
                clients.push_back({std::make_unique<FrameStream>(socket, Frame::ClientMsgHeadLength), socket->Remote(),
                                   Time::Real()});
            } catch (const SocketError& error) {
                NoteFailure(server.Local(), error);
            }
            return true;
        });
    }

    void Serve(ServerRoom& room, ClientData& client) {
        client.stream->Pump(std::span(buffer).first(client.player ? buffer.size() : MaxStrangerBytesPerStep));
        while (const auto frame = client.stream->TakeFrame()) {
            if (client.player && client.IsOver()) return; // what is left on an old connection takes nothing back

            const auto player = Admit(room, ClientHead(*frame), client.remote);
            if (!player) continue;

            client.player = player;
            room.ProcessMsg(*player, frame->subspan(Frame::ClientMsgHeadLength));
        }
    }

    Listener server;
    std::vector<ClientData> clients; // oldest first
};
} // namespace

std::shared_ptr<FSocketServer> FSocketServer::Open(const Endpoint& local) {
    std::shared_ptr<FSocketServer> server;
    if (FightConfig::UseTCP())
        server = std::make_shared<TCPServer>(local);
    else
        server = std::make_shared<UDPServer>(local);
    Logger::Info("start server: {0}:{1}", local.Address(), local.port);
    return server;
}

std::shared_ptr<RoomPlayer> FSocketServer::Admit(ServerRoom& room, const ClientHead& head, const Endpoint& sender) {
    const auto player = room.FindPlayerByIndex(head.index);
    if (player && player->isRobot) return nullptr;

    if (FightConfig::isFromEntry()) {
        if (!player && FightConfig::IsOpenGM) Complain("failed to FindPlayerByIndex {0}", sender);
        if (!player || !HasRightCode(*player, head, sender)) return nullptr;
    } else if (!player || player->index == 0) {
        return room.UpdatePlayerIndex(sender);
    } else if (player->address != sender && Time::Real() - player->lastBreathTime < TakeOverSeconds) {
        return nullptr;
    }

    if (player->address != sender) player->SetAddress(sender);
    return player;
}

// Who keeps guessing isn't answered for a while, except where a player is already.
bool FSocketServer::HasRightCode(const RoomPlayer& player, const ClientHead& head, const Endpoint& sender) {
    if (player.address == sender) return head.code == player.code;

    if (Time::Real() - wrongCodesSince > WrongCodeSeconds) {
        std::ranges::fill(wrongCodesOfSender, 0);
        std::ranges::fill(wrongCodesOfMachine, 0);
        wrongCodesSince = Time::Real();
    }
    constexpr std::uint32_t Mixer = 0x9E3779B1;
    const std::uint32_t machine = sender.address * Mixer;
    std::uint8_t& ofSender = wrongCodesOfSender[(machine + sender.port) * Mixer >> 16];
    int& ofMachine = wrongCodesOfMachine[machine >> 20];
    if (ofSender >= MaxWrongCodesOfSender || ofMachine >= MaxWrongCodesOfMachine) return false;
    if (head.code == player.code) return true;

    ++ofSender;
    ++ofMachine;
    if (FightConfig::IsOpenGM) Complain("code error {0} {1}", player.index, sender);
    return false;
}
} // namespace Online
