#include "app/localserver/LocalAccounts.h"
#include "app/localserver/LocalSubject.h"
#include "app/localserver/subjects/Mail.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/io/Post.h"
#include "engine/time/Time.h"
#include "game/account/Login.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Login.h"

namespace Game {
using namespace gsproto;
using Session = LocalServer::Session;
using Frame = LocalServer::Frame;

namespace {
std::vector<LocalSubject>& Subjects() {
    static std::vector<LocalSubject> all;
    return all;
}
} // namespace

bool LocalSubject::Add(LocalSubject subject) {
    Subjects().push_back(std::move(subject));
    return true;
}

const std::vector<LocalSubject>& LocalSubject::All() { return Subjects(); }

class LocalAccounts::State : public std::enable_shared_from_this<State> {
  public:
    using Handler = std::function<void(const std::shared_ptr<Session>& session, const Frame& request)>;

    State(LocalServer& server, std::string folder) : server(server), players(server, std::move(folder)) {}

    void Serve();
    void LogIn(const std::shared_ptr<Session>& session, const Frame& request);
    // Keeps what has changed. While the disk refuses it, this player is told so now and then, and it is tried again.
    void Save(const std::string& account);

    LocalServer& server;
    LocalPlayers players;
    int version = Login::version;
    std::map<std::string, LoginRsp> bans;

  private:
    void On(int id, Handler handler);
    LocalPlayer& Enter(const std::shared_ptr<Session>& session);
    static void Call(LocalPlayer& player, const Frame& request);

    void SaveLater(const std::string& account);

    float nextTry = 0;     // real time
    float nextWarning = 0; // real time
    bool isSavedLater = false;
};

// Hands requests over to the main thread, where subjects may use the game.
void LocalAccounts::State::On(int id, Handler handler) {
    server.On(id, [weak = weak_from_this(), handler = std::move(handler)](Session& session, const Frame& request) {
        Engine::App::Post([weak, handler, session = session.shared_from_this(), request] {
            const auto self = weak.lock();
            if (!self) return;
            self->server.Do([&] { Engine::Log::Guard("local server", [&] { handler(session, request); }); });
            if (!session->account.empty()) self->Save(session->account);
        });
    });
}

void LocalAccounts::State::Save(const std::string& account) try {
    players.Save();
    nextWarning = 0;
} catch (const std::exception& error) {

    constexpr float RetryPeriod = 5;
    nextTry = Engine::Time::Real() + RetryPeriod;
    SaveLater(account);

    constexpr float WarningPeriod = 60;
    if (Engine::Time::Real() < nextWarning) return;
    nextWarning = Engine::Time::Real() + WarningPeriod;
    Engine::Log::Exception(error);
    server.Do([&] { players.Get(account).CallClient("Unsaved", "{}"); });
}

void LocalAccounts::State::SaveLater(const std::string& account) {
    if (std::exchange(isSavedLater, true)) return;
    Engine::App::Post([weak = weak_from_this(), account] {
        const auto self = weak.lock();
        if (!self) return;
        self->isSavedLater = false;
        if (Engine::Time::Real() < self->nextTry)
            self->SaveLater(account);
        else
            self->Save(account);
    });
}

void LocalAccounts::State::Serve() {
    On(CMD_LOGIN_REQ, [this](const auto& session, const Frame& request) { LogIn(session, request); });

    const auto answer = [this](int id, void (*function)(LocalPlayer&, const Frame&)) {
        On(id, [this, function](const std::shared_ptr<Session>& session, const Frame& request) {
            if (session->isLoggedIn) function(players.Get(session->account), request);
        });
    };
    answer(CMD_C2S_CALL_REQ, &State::Call);
    for (const LocalSubject& subject : LocalSubject::All())
        for (const auto& [id, function] : subject.requests) answer(id, function);
}

LocalPlayer& LocalAccounts::State::Enter(const std::shared_ptr<Session>& session) {
    LocalPlayer& player = players.Get(session->account);
    player.session = session;
    if (!player.IsNew()) return player;

    for (const LocalSubject& subject : LocalSubject::All())
        if (subject.begin) Engine::Log::Guard("new account", [&] { subject.begin(player); });
    if (players.HasLost(player)) SendMail(player, "mail.lost", {});
    return player;
}

void LocalAccounts::State::LogIn(const std::shared_ptr<Session>& session, const Frame& request) {
    const auto answer = [&](int code, const LoginRsp& reasons = {}) {
        session->Answer(request, CMD_LOGIN_RSP, reasons, code);
    };

    if (session->account.empty()) {
        answer(ERR_INVALID_STATE);
    } else if (request.As<LoginReq>().version() != version) {
        answer(WrongVersion);
    } else if (bans.contains(session->account)) {
        answer(Banned, bans[session->account]);
    } else {
        LocalPlayer& player = Enter(session);
        server.Admit(*session);
        for (const LocalSubject& subject : LocalSubject::All())
            if (subject.greet) subject.greet(player);
        answer(0);
    }
}

void LocalAccounts::State::Call(LocalPlayer& player, const Frame& request) {
    const auto call = request.As<C2SCallReq>();
    for (const LocalSubject& subject : LocalSubject::All()) {
        const auto function = subject.calls.find(call.sFunction());
        if (function == subject.calls.end()) continue;
        try {
            function->second(player, Engine::Json::Parse(call.sJsonParam()));
            player.Answer(request, CMD_C2S_CALL_RSP, C2SCallRsp());
        } catch (const Engine::Error& refusal) {
            Engine::Log::Warning("The local server refuses " + call.sFunction() + ": " + refusal.what());
            player.Answer(request, CMD_C2S_CALL_RSP, C2SCallRsp(), ERR_PERMISION_DENIED);
        }
        return;
    }
    Engine::Log::Warning("The local server has no function " + call.sFunction() + ".");
    player.Answer(request, CMD_C2S_CALL_RSP, C2SCallRsp(), ERR_PERMISION_DENIED);
}

LocalAccounts::LocalAccounts(LocalServer& server, std::string folder)
    : state(std::make_shared<State>(server, std::move(folder))) {
    state->Serve();
}

LocalAccounts::~LocalAccounts() {
    Engine::Log::Guard("saving the accounts", [&] { state->players.Save(); });
}

void LocalAccounts::Ban(const std::string& account, const LoginRsp& reasons) { state->bans[account] = reasons; }

bool LocalAccounts::Pay(const std::string& account, int gold) {
    bool isPaid = false;
    state->server.Do([&] { isPaid = state->players.Get(account).Earn(gold); });
    state->Save(account);
    return isPaid;
}

void LocalAccounts::RequireVersion(int version) { state->version = version; }
} // namespace Game
