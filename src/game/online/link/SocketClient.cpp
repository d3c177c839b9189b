/*
 * Carries frames between a client and the room server over UDP or TCP, behind one interface. Each
 * FixedUpdate first hands over what has arrived and then decides whether the silence has lasted
 * long enough for a new socket. A socket error closes the transport but keeps the client, so sends
 * are lost until a renewal succeeds. Sending passes through the simulated loss and delay before it
 * reaches the transport.
 */
#include "game/online/link/SocketClient.h"
#include "core/LogAlways.h"
#include "core/events/Timer.h"
#include "engine/random/Random.h"
#include "engine/time/Time.h"
#include "game/fight/level/GameMode.h"
#include "game/net/ReConnection.h"
#include "game/online/FightConfig.h"
#include "game/online/link/Complaints.h"
#include "game/utils/Utils.h"

namespace Online {
using namespace Engine;
using Game::Logger, Game::LogAlways;

namespace {
// Bounds one step, so that a steady stream of datagrams can't hold up the caller; the rest waits
// for the next step.
constexpr int MaxAnswersPerStep = 1000;
constexpr std::size_t MaxUsualFrameBytes = 1480;

// Below these, developers' simulations of a bad network are off.
constexpr float MinLossPercent = 0.1f;
constexpr float MinDelaySeconds = 0.001f;

class UDPClient : public FSocketClient {
    void CloseSocket() override { socket.reset(); }

    void CreateSocket(const Endpoint& server) override {
        socket.emplace().Connect(server);
        lossSum = 0;
    }

    void SendFrame(ByteSpan frame) override {
        if (socket) socket->TrySend(frame.data(), frame.size());
    }

    // The socket is tested on each round because a handler may send, and a failed send closes it.
    void ReceiveFrames(const Receiver& receive) override {
        for (int count = 0; socket && count < MaxAnswersPerStep; ++count) {
            const auto size = socket->TryReceive(recvBuffer.data(), recvBuffer.size());
            if (!size) return;

            const ByteSpan datagram = ByteSpan(recvBuffer).first(*size);
            // Only whole datagrams count towards the simulated loss.
            if (IsWhole(datagram) && !SimulatesLoss()) receive(datagram.subspan(Frame::ServerMsgHeadLength));
        }
    }

    const std::vector<float>& autoReconnectTime() const override { return Game::Utils::AutoReconnectTime; }

    static bool IsWhole(ByteSpan datagram) {
        // Signed, so that a datagram shorter than the header gives a negative number and is
        // refused before its length is read.
        const auto payloadBytes = std::ssize(datagram) - Frame::ServerMsgHeadLength;
        if (payloadBytes < 0) return false;
        if (LengthAt(datagram) == payloadBytes) return true;

        if (FightConfig::IsOpenGM) Complain("ReceiveMessage length: {0} {1}", LengthAt(datagram), payloadBytes);
        return false;
    }

    // Drops at even intervals instead of at random: at 30 per cent the sum goes 30, 60, 90, 120,
    // so the fourth datagram is lost and 20 carries over.
    bool SimulatesLoss() {
        lossSum += FightConfig::RecvPacketLossRate;
        if (FightConfig::RecvPacketLossRate <= MinLossPercent || lossSum < 100) return false;

        LogAlways("触发收包丢失，概率 {0}%", FightConfig::RecvPacketLossRate);
        lossSum -= 100;
        return true;
    }

    std::optional<UdpClient> socket;
    float lossSum = 0; // per cent
};

class TCPClient : public FSocketClient {
    void CloseSocket() override { stream.reset(); }

    void CreateSocket(const Endpoint& server) override {
        const auto socket = std::make_shared<TcpClient>();
        socket->Connect(server);
        stream = std::make_shared<FrameStream>(socket, Frame::ServerMsgHeadLength);
    }

    void SendFrame(ByteSpan frame) override {
        if (stream && stream->IsConnected()) stream->Send(frame);
    }

    void ReceiveFrames(const Receiver& receive) override {
        const auto current = stream; // a handler's failed send drops it
        if (!current || !current->IsConnected()) return;

        // This also sends what an earlier Send had to leave behind, so outgoing frames depend on
        // regular steps too.
        current->Pump(recvBuffer);
        while (const auto frame = current->TakeFrame()) receive(frame->subspan(Frame::ServerMsgHeadLength));
    }

    const std::vector<float>& autoReconnectTime() const override { return Game::Utils::AutoReconnectTimeTCP; }

    std::shared_ptr<FrameStream> stream;
};
} // namespace

// Returns a client even if the first attempt fails; the automatic renewal then tries again.
std::shared_ptr<FSocketClient> FSocketClient::Open(const std::string& hostName, int port) {
    std::shared_ptr<FSocketClient> client;
    if (FightConfig::UseTCP())
        client = std::make_shared<TCPClient>();
    else
        client = std::make_shared<UDPClient>();

    client->hostName = hostName;
    client->port = port;
    Logger::Info("set pvp server {0}:{1}", hostName, port);
    client->Connect();
    return client;
}

void FSocketClient::Connect() {
    CloseSocket();
    try {
        // Checked before the cast, which would turn 65536 into port 0.
        if (!std::in_range<std::uint16_t>(port)) throw Error(Text::Format("there is no port {0}", port));
        CreateSocket(Endpoint(hostName, static_cast<std::uint16_t>(port)));
    } catch (const Error& error) {
        Logger::Error("Set room server failed. Reason : {0}", error.what());
        CloseSocket();
    }
}

// That is usual when the room isn't open yet, or no longer.
void FSocketClient::Fail(const std::exception& error) {
    if (FightConfig::IsOpenGM) Logger::Warn("Receive Message exception: {0}", error.what());
    CloseSocket();
}

void FSocketClient::Send(ByteSpan frame) {
    const float lossPercent = FightConfig::SendPacketLossRate;
    if (lossPercent > MinLossPercent && lossPercent > static_cast<float>(Engine::Random::Int(0, 100))) {
        LogAlways("触发发包丢失，概率 {0}%", lossPercent);
        return;
    }
    if (FightConfig::SendDelayTime < MinDelaySeconds) {
        SendNow(frame);
        return;
    }

    // The frame is copied because its bytes may change before the timer fires. The weak pointer
    // keeps a pending send from prolonging the client's life.
    Game::Timer::Add(FightConfig::SendDelayTime,
                     [self = weak_from_this(), copy = std::vector(frame.begin(), frame.end())] {
                         if (const auto client = self.lock()) client->SendNow(copy);
                     });
}

void FSocketClient::SendNow(ByteSpan frame) {
    if (FightConfig::IsOpenGM && frame.size() > MaxUsualFrameBytes)
        LogAlways("客户端发给服务器的数据长度:{0}", frame.size());
    if (frame.empty() || FightConfig::TestOffline) return;

    // Errors end here, so a caller of Send doesn't learn that the socket was dropped.
    try {
        SendFrame(frame);
    } catch (const Error& error) {
        Fail(error);
    }
}

// An Engine::Error thrown by the receiver is caught here as well and closes the socket like a
// network error.
void FSocketClient::FixedUpdate(const Receiver& receive) {
    try {
        ReceiveFrames([this, &receive](ByteSpan payload) {
            // Noted before the handler runs, so a frame counts as a sign of life even if handling
            // it fails.
            lastAliveTime = Time::Real();
            autoReconnectIdx = 0;
            receive(payload);
        });
    } catch (const Error& error) {
        Fail(error);
    }
    // Comes after receiving, so that frames which were waiting prevent a needless renewal.
    AutoReconnect();
}

// With pauses of 3, 5 and 10 seconds, a silent server leads to attempts after 3, 5, 10 and again
// 10 seconds. Any frame starts the series over.
void FSocketClient::AutoReconnect() {
    const float now = Time::Real();
    const bool hasLevelEnded = Game::GameMode::instance && Game::GameMode::IsEnd(); // a client may join before it loads
    if (now < FightConfig::BeginReconnectTime || hasLevelEnded || !UNet::ReConnection::IsOpenAutoReconnect) return;

    const std::vector<float>& pauses = autoReconnectTime();
    // Keeps to the last pause once all are used. The list must not be empty, or the subtraction
    // would wrap around.
    autoReconnectIdx = std::min(autoReconnectIdx, pauses.size() - 1);
    if (now - lastAliveTime < std::max(pauses.front(), pauses[autoReconnectIdx])) return;

    ++autoReconnectIdx;
    // The next pause is counted from this attempt, not from the last frame.
    lastAliveTime = now;
    OnReconnet();
}

void FSocketClient::OnReconnet() {
    const float now = Time::SinceLevelLoad();
    // Level time starts over with a new level. A last renewal that then seems to lie in the future
    // doesn't hold this one back.
    if (now >= lastReconnectTime && now - lastReconnectTime < autoReconnectTime().front()) return;

    lastReconnectTime = now;
    LogAlways("online reconnect. level:{0} startup:{1} begin:{2}", now, Time::Real(), FightConfig::BeginReconnectTime);
    Connect();
}
} // namespace Online
