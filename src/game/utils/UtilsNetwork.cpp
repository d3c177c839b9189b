/*
 * Sends web requests for the game and tells callers how they ended, besides answering a few
 * questions about the network. The requests run as routines that wait without blocking:
 * WaitVantroWebSendRequest turns the outcome into one of two callbacks, WaitVantroWebData adds the
 * answer's text, and ReqestVantroWebData finds a component to run it on. Routines take their
 * arguments by value because they outlive the call that starts them. CanOpenURL and GetPingTime
 * return their result directly instead.
 */
#include "core/Logger.h"
#include "engine/net/Http.h"
#include "engine/net/Network.h"
#include "engine/routine/Routine.h"
#include "engine/time/Time.h"
#include "game/account/Player.h"
#include "game/assets/Assets.h"
#include "game/audio/SoundListener.h"
#include "game/maps/Map.h"
#include "game/net/FileDownloadHandler.h"
#include "game/net/ReConnection.h"
#include "game/online/FightConfig.h"
#include "game/package/PackageInfo.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"

namespace Game {
using Engine::HttpRequest, Engine::Routine;

namespace {
// Without a '?' find gives npos, and substr then takes the whole address.
std::string WithoutQuery(const std::string& url) { return url.substr(0, url.find('?')); }
} // namespace

// Works byte by byte, so "ü" becomes "%c3%bc", with lower-case digits, and a space becomes "%20"
// rather than "+". The cast to unsigned char is needed because isalnum is undefined for negative
// values.
std::string Utils::EscapeForm(std::string_view text) {
    std::string escaped;
    for (const char c : text)
        if (std::string_view("()*-._~").find(c) != std::string_view::npos ||
            std::isalnum(static_cast<unsigned char>(c)))
            escaped += c;
        else
            escaped += "%" + Engine::Text::HexLower(Engine::Text::BytesOf({&c, 1}));
    return escaped;
}

Utils::RequestPtr Utils::HandlerVantroWebRequest(const std::string& url,
                                                 const std::shared_ptr<FileDownloadHandler>& downloadHander) {
    auto request = std::make_shared<HttpRequest>(url);
    const auto& package = PackageInfo::Instance;
    // The extra certificate check is added only for an https address, the ja_JP package and a key
    // that is set. The key is copied into the check, so a later change of serverKey doesn't affect
    // a request already made.
    if (url.find("https") != url.npos && package && package->langType == LangType::ja_JP &&
        !RunState::serverKey.empty())
        request->AddCertificateCheck([pinned = RunState::serverKey](std::string_view certificate) {
            // What precedes a raw RSA key of 2048 bits in the standard form
            const std::string key = Engine::CertificateKey(certificate);
            // The prefix is 32 Base64 characters, exactly 24 bytes with no padding. That is why
            // the key can be encoded by itself and simply appended.
            return "MIIBIjANBgkqhkiG9w0BAQEFAAOCAQ8A" + Engine::Text::Base64(Engine::Text::BytesOf(key)) == pinned;
        });
    if (downloadHander) {
        // One handler may serve several requests in turn, so it starts afresh before it is
        // attached.
        downloadHander->Reset();
        request->SetSink(downloadHander);
    }
    return request;
}

Routine Utils::WaitVantroWebSendRequest(RequestPtr w, Done callFail, Done callDone) {
    if (w) {
        w->Send();
        co_await w;
    }
    // A null request counts as failed, and testing it first keeps the later calls from
    // dereferencing it.
    const bool failed = !w || !w->ErrorText().empty() || w->HttpError() || w->NetworkError();
    (failed ? callFail : callDone)();
}

Routine Utils::WaitVantroWebData(std::string url, TextDone callCompleted, Done callFail, bool isGet,
                                 std::string jsonParam) {
    const auto request =
        std::make_shared<HttpRequest>(url, isGet ? HttpRequest::Method::Get : HttpRequest::Method::Post);
    if (!jsonParam.empty()) request->SetBody(std::move(jsonParam), "application/json");
    // Captured by reference below. It lives in this routine's frame, which lasts until the awaited
    // routine is done.
    bool failed = false;
    co_await WaitVantroWebSendRequest(request, [&failed] { failed = true; }, {});
    if (failed) {
        callFail();
        Logger::Error("WaitVantroWebData failed. url: {0}. ", WithoutQuery(url)); // which may hold secrets
    } else
        callCompleted(request->Text());
}

// A routine needs a component to run on: the current map, or else the sound listener. False means
// there was neither, and then no callback is called; true means only that the request was started.
bool Utils::ReqestVantroWebData(const std::string& url, const TextDone& callCompleted, const Done& callFail,
                                bool isGet) {
    Engine::Ref<Engine::Component> host = Map::current;
    if (!host && SoundListener::IsInitialized()) host = SoundListener::Get();
    if (!host) return false;
    host->Start(WaitVantroWebData(url, callCompleted, callFail, isGet, {}));
    return true;
}

// Joins the pairs as name=value with '&' between them, both sides escaped so that a '&' or '='
// inside a value can't split it. The answer isn't looked at and failure isn't reported.
Routine Utils::SendHttpData(std::string url, Engine::OrderedMap<std::string, std::string> dicData) {
    std::string form;
    for (auto& [name, value] : dicData) {
        if (!form.empty()) form += '&';
        form += EscapeForm(name) + "=" + EscapeForm(value);
    }
    const auto request = std::make_shared<HttpRequest>(url, HttpRequest::Method::Post);
    request->SetBody(std::move(form), "application/x-www-form-urlencoded");
    request->SetTimeout(10);
    request->Send();
    co_await request;
}

void Utils::ReportDisconnectData() {
    static float lastReportTime = 0;
    const auto& me = Player::me;
    const auto& package = PackageInfo::Instance;
    if (!Map::isOnline() || !me || me->isOffline || !package || !Assets::ins) return;
    const float now = Engine::Time::Real();
    // Drops a report that follows the last within 100: after one at 250, a call at 340 is ignored
    // and one at 351 goes through. The test for 0 lets the first report pass early in a run.
    if (lastReportTime > 0 && now - lastReportTime <= 100) return;
    lastReportTime = now;

    std::string server = package->sUrl(); // the report names the player, so it never goes in the clear
    if (server.empty()) return;
    if (const auto scheme = server.find("://"); scheme != server.npos) server.erase(0, scheme + 3);
    Assets::ins->Start(SendHttpData("https://" + server + "/uploadclientip",
                                    {{"account", me->account},
                                     {"id", std::to_string(me->id)},
                                     {"type", "udp"},
                                     {"serverip", Online::FightConfig::GetServerIP()},
                                     {"serverport", std::to_string(Online::FightConfig::GetServerPort())}}));
}

// Waits up to 3 seconds. Failure is -1, as 0 could be a real time.
std::int64_t Utils::GetPingTime(const std::string& host) {
    const Engine::Network::Echo echo = Engine::Network::Ping(host, std::chrono::seconds(3));
    return echo.success ? echo.milliseconds : -1;
}

// Only status 200 counts, so another success code such as 204 gives false. An address that can't
// be requested throws and gives false too.
bool Utils::CanOpenURL(const std::string& url) {
    try {
        return Engine::Http::Get(url).status == 200;
    } catch (const Engine::Error&) {
        return false;
    }
}

std::string Utils::GetMacAddress() {
    std::string address;
    for (const Engine::Network::Interface& card : Engine::Network::Interfaces()) {
        Engine::Log::Info(card.description);
        address = card.hardwareAddress;
        // Stops at the first card with an address, or at "en0" even if it has none. If no card has
        // one, the result is empty.
        if (card.description == "en0" || !address.empty()) break;
    }
    return address;
}

void Utils::SetReConnectionWaitTime(float time) { UNet::ReConnection::waitTime = time; }

float Utils::GetLastRevTimeOnline() { return UNet::ReConnection::LastRevTime; }
} // namespace Game
