/*
 * Runs a game server on a local TCP port, within the program itself. Accept makes a Session for
 * each connection, Read fills its buffer, and Session::Take cuts the bytes into frames, which
 * State::Take hands to the handler of their id, unless the judge decides otherwise. Answers and
 * notices go through Session::Send and Write, which encode and frame them. A client must verify,
 * which sets its account and key, before it can log in. Tests can spoil, delay, refuse or cut this
 * traffic. One lock guards all of it, and it is held while handlers run.
 */
#include "app/localserver/LocalServer.h"
#include "engine/Error.h"
#include "engine/io/Compress.h"
#include "engine/io/Hash.h"
#include "engine/io/Log.h"
#include "engine/net/Socket.h"
#include "engine/text/Text.h"
#include "engine/time/Date.h"
#include "game/net/FrameHeader.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Login.h"
#include "protocol/gsproto/Player.h"
#include <map>
#include <mutex>
#include <random>

using Engine::Bytes;
using Engine::BytesView;
using UNet::FrameHeader;

namespace Game {
namespace {
constexpr std::size_t ReceiveBufferBytes = 1 << 16;
// Counts the header too, as the length field does.
constexpr std::uint32_t MaxRequestBytes = 1 << 20;
// A body of exactly 1000 bytes still goes uncompressed.
constexpr std::size_t MaxUncompressedBytes = 1000;
constexpr std::size_t KeyLength = 32;
constexpr std::uint64_t RoleIdBase = 1000;
// With the base, ids run from 1000 to 1,000,000,999.
constexpr std::uint64_t RoleIds = 1'000'000'000;
constexpr int TimeZoneHours = 8;                  // east of UTC
constexpr std::uint64_t OpenedAt = 1'735'689'600; // 2025-01-01

// Returns random letters and digits.
std::string NewKey() {
    constexpr std::string_view Characters = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    std::random_device random;
    std::string key(KeyLength, ' ');
    for (char& character : key) character = Characters[random() % Characters.size()];
    return key;
}
} // namespace

// Completions of the sockets hold it, so it outlives the server for a moment.
class LocalServer::State : public std::enable_shared_from_this<State> {
  public:
    std::mutex lock; // held while anything below is used, so by all handlers
    bool isOver = false;
    // While set, received bytes wait in their session's buffer and no new receive is started for
    // it.
    bool isStalled = false;
    // Port 0 lets the system choose a free one, which Port() tells.
    Engine::Listener listener{Engine::Endpoint("127.0.0.1", 0)};
    std::vector<std::shared_ptr<Session>> sessions;
    std::map<int, Handler> handlers;
    std::function<void(Session&)> onLoggedIn;
    // They wait here until the handler is done, so that the answer to the login goes out before
    // anything the listener sends.
    std::vector<std::shared_ptr<Session>> admitted; // sessions that `onLoggedIn` hasn't heard of
    std::map<std::string, gsproto::PlayerNtf> players;
    // Hits the next message to a logged in session, whichever that is, and is then used up.
    std::optional<Fault> fault;
    Judge judge;
    std::vector<std::pair<std::shared_ptr<Session>, Frame>> late; // requests
    // Counts both directions together. SIZE_MAX stands for no limit.
    std::size_t left = SIZE_MAX;                                  // bytes until all connections end

    void Accept();
    void Read(const std::shared_ptr<Session>& session);
    void Take(Session& session, const Frame& request);
    void Handle(Session& session, const Frame& request);
    void TellLogins();
    // Counts `size` bytes against `left`, and returns how many of them still get through.
    std::size_t Travel(std::size_t size);
    void CutAll();
    // Logs the other sessions of the same account out.
    void EndOthers(const Session& own);
};

void LocalServer::State::Accept() {
    listener.Accept([self = shared_from_this()](std::shared_ptr<Engine::TcpClient> client, const Engine::SocketError*) {
        std::lock_guard guard(self->lock);
        if (self->isOver || !client) return;

        // Sessions that were cut stay in the list until the next connection comes, so loops over
        // it may meet some without a socket.
        std::erase_if(self->sessions, [](const auto& old) { return !old->socket; });
        const auto& session = self->sessions.emplace_back(std::make_shared<Session>());
        session->server = self.get();
        session->socket = std::move(client);
        session->socket->Set(Engine::SocketOption::NoDelay, 1);
        session->buffer.resize(ReceiveBufferBytes);

        self->Read(session);
        // One call takes one connection, so the next has to be asked for.
        self->Accept();
    });
}

void LocalServer::State::Read(const std::shared_ptr<Session>& session) {
    if (!session->socket) return;

    const auto onReceived = [self = shared_from_this(), session](std::size_t size, const Engine::SocketError* error) {
        std::lock_guard guard(self->lock);
        // The session may have been cut while this completion was waiting for the lock.
        if (self->isOver || !session->socket) return;

        if (error || size == 0) {
            session->Cut();
        } else if (self->isStalled) {
            // The bytes stay in the buffer. Starting another receive now would write over them, so
            // Stall does that once it has taken them.
            session->unread = size;
        } else {
            session->Take(size);
            // Comes after Take, which has copied the bytes out, since the session has just this
            // one buffer.
            self->Read(session);
        }
    };
    session->socket->Receive(session->buffer.data(), session->buffer.size(), onReceived);
}

std::size_t LocalServer::State::Travel(std::size_t size) {
    if (left == SIZE_MAX) return size;
    // With 100 left, a first 60 bytes pass whole and leave 40. Of the next 60 only 40 pass, and
    // the caller, finding 0 left, cuts all connections.
    size = std::min(size, left);
    left -= size;
    return size;
}

void LocalServer::State::CutAll() {
    // Connections that are made afterwards have no limit.
    left = SIZE_MAX;
    for (auto& session : sessions) session->Cut();
}

void LocalServer::State::EndOthers(const Session& own) {
    // Sessions that have only verified lose the account as well, though without a notice, and must
    // verify again to log in.
    for (auto& session : sessions)
        if (session.get() != &own && session->account == own.account) session->LogOut(gsproto::ERR_PLAYERDOLOGIN);
}

void LocalServer::State::Take(Session& session, const Frame& request) {
    // A session stays silent for good once a request was lost. The client has to connect anew to
    // be heard.
    if (session.isSilent) return;
    // Requests before the login are never judged, so a judge can't keep a client from verifying or
    // logging in.
    switch (session.isLoggedIn && judge ? judge(request) : Fate::Handled) {
    case Fate::Handled:
        Handle(session, request);
        break;
    case Fate::Lost:
        session.isSilent = true;
        break;
    case Fate::Refused:
        // The refusal goes out under the id that follows the request's, with an empty message and
        // the error code.
        session.Answer(request, request.id + 1, gsproto::C2SCallRsp(), gsproto::ERR_PERMISION_DENIED);
        break;
    case Fate::Late:
        // Keeps the session alive as well, even if it is cut before HandleLate.
        late.emplace_back(session.shared_from_this(), request);
        break;
    }
}

void LocalServer::State::Handle(Session& session, const Frame& request) {
    const auto handler = handlers.find(request.id);
    if (handler == handlers.end()) {
        Engine::Log::Warning("the local server has no answer to message " + std::to_string(request.id));
        return;
    }

    Engine::Log::Guard("local server", [&] { handler->second(session, request); });
    TellLogins();
}

void LocalServer::State::TellLogins() {
    // The list is emptied first, so a session that is admitted during this loop goes into a new
    // one. Sessions that were logged out or cut meanwhile are passed over.
    for (const auto& session : std::exchange(admitted, {}))
        if (session->isLoggedIn && onLoggedIn) onLoggedIn(*session);
}

void LocalServer::Frame::Check(ProtoMessage::eReading reading) const {
    if (reading == ProtoMessage::eReading::Broken)
        throw Engine::Error("message " + std::to_string(id) + " from the client is broken");
}

void LocalServer::Session::Cut() {
    // The socket is null before it closes, and that is what Read, Take and Write look at to stop.
    if (socket) std::exchange(socket, nullptr)->Close();
    isLoggedIn = false;
}

void LocalServer::Session::LogOut(int retCode) {
    // Sent while she still counts as logged in, so a pending fault can spoil this message too. The
    // connection stays open.
    if (isLoggedIn) Send(gsproto::CMD_LOGOUT_NTF, gsproto::LoginRsp(), /*serial=*/0, retCode);
    isLoggedIn = false;
    account.clear();
}

void LocalServer::Session::SetKey(const std::string& key) { cipher.Init(key); }

// Handles the messages that `size` new bytes in the buffer complete.
void LocalServer::Session::Take(std::size_t size) {
    const std::size_t arrived = server->Travel(size);
    received.insert(received.end(), buffer.begin(), buffer.begin() + static_cast<std::ptrdiff_t>(arrived));

    std::size_t at = 0;
    // A handler may cut the session, so the socket is looked at before each message.
    while (socket && received.size() - at >= sizeof(FrameHeader)) {
        const BytesView rest = BytesView(received).subspan(at);
        const FrameHeader header = FrameHeader::Of(rest);
        // A length below the header's own size would make the body's size wrap around, and 0 would
        // never move `at` forward.
        if (header.length < sizeof header || header.length > MaxRequestBytes || header.magic != FrameHeader::Magic) {
            Engine::Log::Error("the local server got something that isn't a message");
            Cut();
            return;
        }
        // The rest of this message is still to come, so its start stays in `received` for the next
        // call.
        if (rest.size() < header.length) break;

        // Moves on before the handler runs, so a message whose handling fails isn't read again.
        at += header.length;
        const BytesView body = rest.subspan(sizeof header, header.length - sizeof header);
        Engine::Log::Guard("local server", [&] {
            server->Take(*this, {static_cast<int>(header.messageId), header.serial,
                                 body.empty() ? Bytes() : cipher.Decode(body)});
        });
    }

    // Only now, since the views above point into `received`. With 150 bytes and a first message of
    // 100, the last 50 remain.
    received.erase(received.begin(), received.begin() + static_cast<std::ptrdiff_t>(at));
    if (server->left == 0) server->CutAll();
}

void LocalServer::Session::Send(int id, const ProtoMessage& message, std::uint32_t serial, int retCode) {
    // Before the login no fault is used up, so it waits for the first message after it.
    const auto fault = isLoggedIn ? std::exchange(server->fault, std::nullopt) : std::nullopt;
    const FrameHeader header{.messageId = static_cast<std::uint32_t>(id),
                             .length = fault == Fault::BadLength ? 3u : 0,
                             .serial = serial,
                             .retCode = static_cast<std::uint16_t>(retCode)};
    Bytes body = message.Serialize();
    if (fault == Fault::BadBody) body = {0x0A, 0x7F, 1}; // field 1 claims 127 bytes
    if (fault == Fault::Late) {
        // Held back until this session's next message, which overtakes it.
        late.emplace(header, std::move(body));
        return;
    }
    Write(header, std::move(body));
    if (const auto kept = std::exchange(late, std::nullopt)) Write(kept->first, kept->second);
}

void LocalServer::Session::Write(FrameHeader header, Bytes body) {
    if (!socket) return;
    // Until a key is set, and for empty bodies, the bytes go as they are. Take likewise decodes no
    // empty body.
    if (cipher.Keyed() && !body.empty()) {
        // Compression has to come before the encoding, since encoded bytes hardly shrink.
        if (body.size() > MaxUncompressedBytes) {
            const Bytes packed = Engine::Compress(body); // goes without the header and the sum behind it
            body.assign(packed.begin() + 2, packed.end() - 4);
            header.flags = FrameHeader::Compressed;
        }
        body = cipher.Encode(body);
    }

    const auto frame = std::make_shared<Bytes>(sizeof header);
    frame->insert(frame->end(), body.begin(), body.end());
    // Keeps the wrong length that Send gives for a fault, though the whole frame still follows.
    if (!header.length) header.length = static_cast<std::uint32_t>(frame->size());
    header.WriteTo(frame->data());
    // The callback holds the frame, so its bytes last until the socket is done with them.
    socket->Send(frame->data(), server->Travel(frame->size()), [frame](const Engine::SocketError*) {});
    if (server->left == 0) server->CutAll();
}

LocalServer::LocalServer() : state(std::make_shared<State>()) {
    On(gsproto::CMD_VERIFY_REQ, [this](Session& session, const Frame& request) {
        const auto wanted = request.As<gsproto::VerifyReq>();
        const std::string key = NewKey();
        session.account = wanted.has_account() ? wanted.account() : "guest";
        gsproto::VerifyRsp answer;
        // The account's record is made here if there is none yet.
        answer.set_roleid(Player(session.account).roleid());
        answer.set_client_key(key);
        answer.set_account(session.account);
        session.Answer(request, gsproto::CMD_VERIFY_RSP, answer);
        // Only after the answer, which carries the key: the client couldn't read it if it were
        // already encoded with that key.
        session.SetKey(key);
    });
    On(gsproto::CMD_LOGIN_REQ, [this](Session& session, const Frame& request) {
        // Admit sends the player's record, so the client has it before this answer arrives.
        const int code = Admit(session) ? 0 : gsproto::ERR_INVALID_STATE;
        session.Answer(request, gsproto::CMD_LOGIN_RSP, gsproto::LoginRsp(), code);
    });
    On(gsproto::CMD_KEEP_ALIVE_REQ, [](Session& session, const Frame& request) {
        session.Answer(request, gsproto::CMD_KEEP_ALIVE_RSP, request.As<gsproto::KeepAlive>());
    });
    On(gsproto::CMD_TIME_REQ, [](Session& session, const Frame& request) {
        gsproto::TimeRsp answer;
        answer.set_servertime(static_cast<std::uint64_t>(Engine::Date::UnixNow()));
        answer.set_serverzone(TimeZoneHours);
        session.Answer(request, gsproto::CMD_TIME_RSP, answer);
    });
    // Last, so that all handlers above are in place before a client can connect. It also needs the
    // finished shared pointer, so State can't do it in its constructor.
    state->Accept();
}

LocalServer::~LocalServer() {
    std::lock_guard guard(state->lock);
    // Completions that still run later see this and stop before they reach a handler, as those
    // hold a pointer to this server.
    state->isOver = true;
    state->listener.Close();
    state->CutAll();
    state->sessions.clear();
}

int LocalServer::Port() const { return state->listener.Local().port; }

void LocalServer::Do(const std::function<void()>& function) {
    // The lock can't be taken twice by one thread. So neither `function` nor a handler or login
    // listener may call Do, or On, Push, Kick and the others that use it. Sessions, Player and
    // Admit take no lock and can be used there.
    std::lock_guard guard(state->lock);
    function();
    state->TellLogins();
}

void LocalServer::On(int id, Handler handler) {
    Do([&] { state->handlers[id] = std::move(handler); });
}

void LocalServer::Push(int id, const ProtoMessage& message) {
    Do([&] {
        for (auto& session : state->sessions)
            if (session->isLoggedIn) session->Send(id, message);
    });
}

void LocalServer::PushTo(const std::string& account, int id, const ProtoMessage& message) {
    Do([&] {
        for (auto& session : state->sessions)
            if (session->isLoggedIn && session->account == account) session->Send(id, message);
    });
}

void LocalServer::OnLoggedIn(std::function<void(Session&)> listener) {
    Do([&] { state->onLoggedIn = std::move(listener); });
}

void LocalServer::Kick(int retCode) {
    Do([&] {
        // The connections stay open, but their accounts are cleared, so these clients must verify
        // before they log in again.
        for (auto& session : state->sessions)
            if (session->isLoggedIn) session->LogOut(retCode);
    });
}

bool LocalServer::Admit(Session& session) {
    // True before verifying and after a logout. It also keeps clients out of the account with the
    // empty name, which LocalPlayers uses for what belongs to no player.
    if (session.account.empty()) return false;

    state->EndOthers(session);
    // A second login on the same session is answered, but the listener doesn't hear of it again.
    if (!session.isLoggedIn) state->admitted.push_back(session.shared_from_this());
    session.isLoggedIn = true;
    auto& player = Player(session.account);
    player.set_servertime(static_cast<std::uint64_t>(Engine::Date::UnixNow()));
    player.set_starttime(OpenedAt);
    session.Send(gsproto::NTF_PLAYERDATA, player);
    return true;
}

gsproto::PlayerNtf& LocalServer::Player(const std::string& account) {
    // A map doesn't move its entries, so the references that LocalPlayer keeps stay valid while
    // accounts are added.
    const auto [entry, isNew] = state->players.try_emplace(account);
    if (isNew) {
        // Depends on the name alone, so an account has the same id after each restart, whoever
        // logs in first.
        entry->second.set_roleid(RoleIdBase + Engine::Crc32(Engine::Text::BytesOf(account)) % RoleIds);
        entry->second.set_name(account);
        entry->second.set_level(1);
        entry->second.set_serverzone(TimeZoneHours);
    }
    return entry->second;
}

void LocalServer::Spoil(Fault fault) {
    // Replaces a fault that hasn't been used yet.
    Do([&] { state->fault = fault; });
}

void LocalServer::JudgeRequests(Judge judge) {
    Do([&] { state->judge = std::move(judge); });
}

void LocalServer::HandleLate() {
    Do([&] {
        // They go to Handle directly, so the judge isn't asked a second time. The list is emptied
        // first. Answers to a session that was cut go nowhere.
        for (const auto& [session, request] : std::exchange(state->late, {})) state->Handle(*session, request);
    });
}

void LocalServer::CutAfter(std::size_t bytes) {
    Do([&] {
        state->left = bytes;
        // The limit is otherwise looked at only when bytes travel, so 0 has to act at once.
        if (bytes == 0) state->CutAll();
    });
}

void LocalServer::Stall(bool isStalled) {
    Do([&] {
        state->isStalled = isStalled;
        if (isStalled) return;
        for (const auto& session : std::vector(state->sessions)) {
            // Without unread bytes the session's receive is still pending, and a second one would
            // share its buffer.
            if (!session->unread || !session->socket) continue;
            // Takes the bytes before Read starts the next receive into the same buffer.
            session->Take(std::exchange(session->unread, 0));
            state->Read(session);
        }
    });
}
} // namespace Game
