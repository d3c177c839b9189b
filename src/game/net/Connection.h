#pragma once
#include "engine/io/Bytes.h"
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>

namespace Engine {
class TcpClient;
}

namespace UNet {
// A frame on its way out. Its storage comes from a pool, and returns there when the last holder lets go of it.
struct Buffer {
    enum class Mode { Small, Normal, Big };
    static constexpr std::size_t SMALL_SIZE = 1024, NORMAL_SIZE = 4096, BIG_SIZE = 65536;

    std::unique_ptr<std::uint8_t[]> data;
    std::size_t size = 0;
    Mode mode = Mode::Small;

    // A larger one than BIG_SIZE is an error.
    static std::shared_ptr<Buffer> Alloc(std::size_t size);
    static std::shared_ptr<Buffer> Copy(Engine::BytesView bytes);

    Engine::BytesView View() const { return {data.get(), size}; }
};

// The one connection to the game server, or, on the room server, to its manager. Nothing here waits: each frame takes
// over what has arrived by then, and the socket sends by itself.
//
// What is sent stands in one ordered queue until it has left whole. Frames of a logged-in player that a lost connection
// kept back go out after the next login, unless that calls ResendClear. Frames that left are never sent again.
class Connection : public Engine::Component {
  public:
    using Handle = Engine::Callback<void(bool)>;

    static Engine::Ref<Connection> ins;
    static Connection& Get(); // makes it when there is none

    static bool IsLogin() { return ins && ins->isLogin; }

    static void SetIsLogin(bool value) {
        if (ins) ins->isLogin = value;
    }

    bool IsConnected() const { return isConnected; }

    // Returns true while a connect is pending. What is sent meanwhile goes out when it succeeds.
    bool IsConnecting() const { return socket && !isConnected; }

    // The outcome comes in a later frame; at once when the connect can't even start. A later Connect or Disconnect
    // cancels this one, and nobody hears of it any more.
    void Connect(const std::string& ip, int port, const Handle& handle);
    void Disconnect();
    void Lose(std::string_view reason); // ends a connection that is of no use any more

    // Takes over what has arrived by now, without waiting for this frame's turn.
    void ReceiveNow() {
        if (isConnected) Receive();
    }

    void Send(Engine::BytesView frame);
    void ResendClear(); // forgets what earlier connections left behind

    float GetLastSendTime() const { return lastSendMsgTime; } // real time

    float GetLastReceiveTime() const { return lastReceiveTime; } // real time

    // Tells that the server owes an answer. The connection is lost if nothing at all comes within `maxSilence`.
    void AwaitAnswer();
    static std::chrono::duration<float> maxSilence;

    DESCRIBE_CLASS(Connection, (Engine::Component)) {
        MEMBERS(Connection, GetLastSendTime)
        d.Property("IsConnected", &Connection::IsConnected);
    }

  private:
    // A frame that hasn't left whole. It keeps its plain form, since each connection has a cipher of its own.
    struct Outgoing {
        std::shared_ptr<Buffer> frame;
        std::uint64_t ticket;
        std::uint32_t link;        // the connection it was meant for
        std::uint32_t sending = 0; // the one that is sending it; 0 while it waits
        bool isLasting;            // a later connection may send it

        bool WaitsForConnect() const { return !sending && !isLasting; }
    };

    void Frame() override;

    void Destroyed() override { Close(); }

    void Close();
    void Connected(const std::string& error);
    void Sent(std::uint64_t ticket, const std::string& error);
    void Start(Outgoing& outgoing);
    void Resend();
    bool Receive();
    bool IsSilentTooLong(); // once a frame
    void Defer(std::function<void()> action);
    void DeferServerLost();
    std::string SocketText() const;

    std::unique_ptr<Engine::TcpClient> socket;
    std::uint32_t link = 0; // counts the connections, so that what comes late from an old one is recognised
    bool isConnected = false, isLogin = false;
    Handle onConnected;
    std::string sendError; // why the connection doesn't take any more
    std::deque<Outgoing> outgoing;
    std::uint64_t lastTicket = 0;
    float stalled = 0;                          // seconds for which the system has taken none of the frames that wait
    std::deque<std::function<void()>> deferred; // one a frame
    std::vector<std::uint8_t> recvBuffer;
    float lastSendMsgTime = 0;
    float lastReceiveTime = 0;

    // By the machine's clock, since a game that is advanced from outside runs ahead of the server.
    using Clock = std::chrono::steady_clock;
    bool isAnswerDue = false;
    std::chrono::duration<float> silence{}; // while an answer is due
    Clock::time_point lastLook;             // of the latest frame that has counted the silence
};
} // namespace UNet
