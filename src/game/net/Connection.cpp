/*
 * Runs one TCP connection from the game's frames, with buffers from a pool. Send queues a plain
 * copy, Start seals it and gives it to the socket, and Sent takes it off the queue or lets it wait
 * for a later connection. The socket's callbacks touch the connection only through App::Post. Each
 * connect and each close raises `link`, and whatever comes later compares its own number with it,
 * so news of an old connection can't change the new one. Frame either runs one deferred action or
 * looks after sending, receiving and the signs of a dead server.
 */
#include "game/net/Connection.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/io/Post.h"
#include "engine/net/Socket.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/net/Net.h"
#include "game/utils/RunState.h"
#include <cstring>

REGISTER(UNet::Connection)

using Engine::SocketError;
using Game::Logger;

namespace UNet {
namespace {
struct Pools {
    std::mutex mutex; // the thread of the sockets returns buffers, too
    std::vector<std::unique_ptr<Buffer>> free[3];

    static Pools& Get() {
        static Pools& pools = *new Pools; // buffers may return while the program ends
        return pools;
    }
};

constexpr std::size_t Sizes[] = {Buffer::SMALL_SIZE, Buffer::NORMAL_SIZE, Buffer::BIG_SIZE};
constexpr float MaxStallSeconds = 30; // seconds in which a server must take something of what waits for it
} // namespace

std::shared_ptr<Buffer> Buffer::Alloc(std::size_t size) {
    if (size > BIG_SIZE) throw Engine::Error("a message of " + std::to_string(size) + " bytes is too long to be sent");
    // 1024 bytes still fit a small buffer, 1025 take a normal one and 4097 a big one.
    const int mode = size <= SMALL_SIZE ? 0 : size <= NORMAL_SIZE ? 1 : 2;
    std::unique_ptr<Buffer> buffer;
    {
        std::lock_guard guard(Pools::Get().mutex);
        if (auto& free = Pools::Get().free[mode]; !free.empty()) {
            buffer = std::move(free.back());
            free.pop_back();
        }
    }
    if (!buffer)
        buffer = std::make_unique<Buffer>(std::make_unique_for_overwrite<std::uint8_t[]>(Sizes[mode]), 0, Mode(mode));
    // This is the length in use, not the capacity. The bytes are whatever was there before, so the
    // caller has to fill them all.
    buffer->size = size;
    // The deleter frees nothing: it puts the buffer back into the list of its mode, whose storage
    // has the right capacity for the next Alloc.
    return {buffer.release(), [](Buffer* returned) {
                std::lock_guard guard(Pools::Get().mutex);
                Pools::Get().free[int(returned->mode)].emplace_back(returned);
            }};
}

std::shared_ptr<Buffer> Buffer::Copy(Engine::BytesView bytes) {
    auto buffer = Alloc(bytes.size());
    std::memcpy(buffer->data.get(), bytes.data(), bytes.size());
    return buffer;
}

Engine::Ref<Connection> Connection::ins;
std::chrono::duration<float> Connection::maxSilence = std::chrono::seconds(15);

Connection& Connection::Get() {
    if (!ins) {
        const auto proxy = Engine::Scene::New("NetworkProxy");
        ins = proxy->Add<Connection>();
        Engine::Scene::Survive(proxy);
    }
    return *ins;
}

std::string Connection::SocketText() const {
    try {
        return socket ? socket->Remote().Text() : "nullptr";
    } catch (const SocketError&) {
        return "a socket without a peer";
    }
}

static void TellLoginScreen() {
    if (Game::RunState::IsServer()) return; // a room server has no screens
    Engine::Log::Guard("login screen", [] { Game::Lua::Call("UI.Call", "UI_Login", "ClearAuthInfo"); });
}

void Connection::Defer(std::function<void()> action) { deferred.push_back(std::move(action)); }

// A newer connection by then isn't lost.
void Connection::DeferServerLost() {
    Defer([this, own = link] {
        if (own == link && !isConnected) Net::OnServerLost();
    });
}

void Connection::Connect(const std::string& ip, int port, const Handle& handle) {
    Logger::Info("Connect {0}", SocketText());
    if (socket) Logger::Info("Disconnect from {0}", SocketText());
    // A lost connection leaves `isLogin` set without a socket, and a new connect has to clear
    // that, too.
    if (socket || isLogin) Disconnect();
    Logger::Info("Start connect to {0}:{1} ...", ip, port);
    try {
        // Must come before the cast to 16 bits, which would turn 65537 into port 1.
        if (port <= 0 || port > 65535) throw Engine::Error("no such port");
        const auto server = Engine::Endpoint::Resolve(ip, static_cast<std::uint16_t>(port));
        socket = std::make_unique<Engine::TcpClient>();
        socket->Set(Engine::SocketOption::SendBuffer, 65536);
        socket->Set(Engine::SocketOption::NoDelay, 1);
        // Set before the connect starts, since its outcome is handed to this callback.
        onConnected = handle;
        socket->Connect(server, [own = ++link](const SocketError* error) {
            Engine::App::Post([own, text = std::string(error ? error->what() : "")] {
                if (ins && ins->link == own) ins->Connected(text);
            });
        });
    } catch (const std::exception& error) {
        Logger::Warn("Connect to {0}:{1} failed. Reason : {2}", ip, port, error.what());
        // Clears `onConnected` as well, so the direct call below is the only one that `handle`
        // gets.
        Disconnect();
        handle(false);
    }
}

void Connection::Connected(const std::string& error) {
    isConnected = error.empty();
    if (isConnected)
        Logger::Info("Connected to {0} successfully ...", SocketText());
    else
        Logger::Warn("Connect to server failed... reson:{0}", error);
    // Frame runs deferred actions before it receives, so the callback normally comes ahead of the
    // server's first message. The exchange empties `onConnected` first, so the callback may call
    // Connect and its new handle isn't wiped.
    Defer([this, own = link, success = isConnected] {
        if (own == link) std::exchange(onConnected, nullptr)(success);
    });
    if (!isConnected) socket = nullptr;

    if (isConnected) {
        // Starts only what belongs to no login. Lasting frames stay in the queue until Resend
        // finds the player logged in.
        for (Outgoing& next : outgoing)
            if (next.WaitsForConnect()) Start(next);
    } else {
        std::erase_if(outgoing, std::mem_fn(&Outgoing::WaitsForConnect));
    }
}

// What the socket was still sending is cancelled, which Sent hears soon.
void Connection::Close() {
    // From here on, posted outcomes and deferred actions of this connection no longer match.
    ++link;
    socket = nullptr;
    isConnected = false;
    onConnected = nullptr;
    sendError.clear();
    stalled = 0;
    isAnswerDue = false;
    std::erase_if(outgoing, std::mem_fn(&Outgoing::WaitsForConnect));
    // What is left in the queue is either lasting or was still with the socket; Net is told the
    // serials of both.
    std::vector<std::uint32_t> unsent;
    for (const Outgoing& next : outgoing) unsent.push_back(Net::SerialOf(next.frame->View()));
    Net::ForgetConnection(std::move(unsent));
}

void Connection::Disconnect() {
    Logger::Info("Disconnect {0}", SocketText());
    // Lose keeps this flag instead, so what is sent after a loss is still queued for the next
    // connection.
    isLogin = false;
    Close();
}

void Connection::Lose(std::string_view reason) {
    Logger::Warn("Disconnect with server : {0}", reason);
    Close();
    Net::OnServerLost();
}

void Connection::Send(Engine::BytesView frame) {
    if (frame.empty()) return;
    if (IsConnecting()) {
        outgoing.push_back({.frame = Buffer::Copy(frame), .ticket = ++lastTicket, .link = link, .isLasting = isLogin});
        return;
    }

    const bool hasSocket = socket != nullptr;
    if (!isConnected) {
        Logger::Warn("Try to send message to an disconnected server.");
        TellLoginScreen();
    }
    // Before the login only the messages of the login itself come here. Whoever connects again repeats them.
    const bool isWaiting = isLogin && (!isConnected || (!outgoing.empty() && outgoing.front().sending != link));
    // If this connection isn't sending the front frame, older ones still wait. The new one then
    // only joins the queue, and Resend starts it after them.
    if (isConnected || isLogin) {
        outgoing.push_back({.frame = Buffer::Copy(frame), .ticket = ++lastTicket, .link = link, .isLasting = isLogin});
        try {
            if (!isWaiting) Start(outgoing.back());
        } catch (...) {
            // The caller hears of the failure, so the frame must not stay and go out later after
            // all.
            outgoing.pop_back();
            throw;
        }
    }
    if (isConnected) return;
    if (hasSocket)
        DeferServerLost();
    else
        Net::OnServerLost();
}

void Connection::Start(Outgoing& next) {
    const std::shared_ptr<Buffer> sealed = Net::Seal(next.frame);
    next.sending = link;
    lastSendMsgTime = Engine::Time::Real();
    // The callback holds `sealed`, so the bytes live until the socket is done with them. It takes
    // the ticket and not a reference, because the entry may leave the queue earlier.
    socket->Send(sealed->data.get(), sealed->size, [sealed, ticket = next.ticket](const SocketError* error) {
        Engine::App::Post([ticket, text = std::string(error ? error->what() : "")] {
            if (ins) ins->Sent(ticket, text);
        });
    });
}

void Connection::Sent(std::uint64_t ticket, const std::string& error) {
    const auto sent = std::ranges::find(outgoing, ticket, &Outgoing::ticket);
    // The frame may have been dropped meanwhile, for example by ResendClear.
    if (sent == outgoing.end()) return;
    stalled = 0;
    // A late error of an old connection must not end the present one.
    if (!error.empty() && sent->sending == link) sendError = error;
    if (error.empty() || !sent->isLasting)
        outgoing.erase(sent);
    else
        sent->sending = 0;
}

void Connection::Resend() {
    // After a send error this connection is about to be closed, and new attempts would only fail
    // on it.
    if (!isLogin || !sendError.empty()) return;
    for (Outgoing& next : outgoing) {
        if (next.sending == link) continue;
        // Keeps the order: with A still in the hands of an old connection and B waiting, B would
        // overtake A if A came back unsent.
        if (next.sending) return; // an old connection hasn't told yet whether this one has left
        Start(next);
    }
}

void Connection::ResendClear() {
    std::erase_if(outgoing, [this](const Outgoing& frame) { return frame.link != link; });
}

void Connection::Frame() {
    if (!deferred.empty()) {
        // Taken out of the queue before it runs, since the action may defer others.
        const auto action = std::move(deferred.front());
        deferred.pop_front();
        return action();
    }
    if (!isConnected) return;
    const bool isSending = !outgoing.empty() && outgoing.front().sending == link;
    // Sent sets this back whenever a frame is done. A pause of 60 seconds adds only 1, so it takes
    // at least 30 frames to reach the limit.
    stalled = isSending ? stalled + std::min(Engine::Time::RealDelta(), 1.0f) : 0; // the app may have slept
    if (stalled > MaxStallSeconds) return Lose("it takes nothing any more");
    Resend();
    // Ends the frame after anything received, also after a loss, so a send error is acted on only
    // when nothing is left to read.
    if (Receive()) return;
    if (IsSilentTooLong()) return Lose("it doesn't answer any more");
    if (sendError.empty()) return;
    // All that the server said before it went away has been heard.
    Logger::Warn("Disconnect with server : {0}", sendError);
    Close();
    TellLoginScreen();
    // Has to follow Close, which raises `link`: a number taken earlier wouldn't match, and nobody
    // would hear of the loss.
    DeferServerLost();
}

void Connection::AwaitAnswer() {
    // While an answer is due, further calls don't start the silence anew, so repeated requests
    // can't put off the limit.
    if (!isConnected || isAnswerDue) return;
    isAnswerDue = true;
    silence = {};
    lastLook = Clock::now();
}

bool Connection::IsSilentTooLong() {
    if (!isAnswerDue) return false;
    constexpr std::chrono::duration<float> MaxFrame = std::chrono::seconds(1); // the app may have slept
    const auto now = Clock::now();
    // A gap of 10 seconds between two frames counts as 1. The exchange makes this look the start
    // of the next gap.
    silence += std::min<std::chrono::duration<float>>(now - std::exchange(lastLook, now), MaxFrame);
    return silence > maxSilence;
}

// Whether there was anything to receive.
bool Connection::Receive() {
    recvBuffer.resize(65536);
    try {
        const auto count = socket->TryReceive(recvBuffer.data(), recvBuffer.size());
        // No count means that nothing has arrived, while a count of 0 means that the server has
        // closed the connection.
        if (!count) return false;
        if (*count) {
            // Cleared before the dispatch, so a handler that calls AwaitAnswer starts a new wait
            // that isn't wiped here.
            isAnswerDue = false;
            lastReceiveTime = Engine::Time::Real();
            Net::AppendReceive({recvBuffer.data(), *count});
            Net::Dispatch();
        } else {
            Lose("closed by the server");
        }
    } catch (const SocketError& error) {
        if (error.kind == SocketError::Kind::NoBuffers) return false; // the system is short of memory for a moment
        Lose(error.what());
    }
    // Also reached after Lose, so that Frame stops there and doesn't go on with a closed
    // connection.
    return true;
}
} // namespace UNet
