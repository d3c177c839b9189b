/*
 * Fetches the server list over HTTP and hands its text to a callback. ChangeBaseUrl builds the
 * address in sUrl and, given a callback, starts Initialize as a routine on the current map, which
 * must therefore exist. Initialize asks again after each failure, with an address from
 * EnvirPackage, until an answer is usable or the attempts run out. GetServerState asks just once
 * about a single server.
 */
#include "game/net/ServerList.h"
#include "core/Logger.h"
#include "engine/device/Device.h"
#include "engine/net/Http.h"
#include "engine/reflect/Register.h"
#include "game/maps/Map.h"
#include "game/net/EnvirPackage.h"
#include "game/package/PackageInfo.h"
#include "game/utils/Utils.h"

REGISTER(Game::ServerList)

namespace Game {
using namespace Engine;

namespace {
// Counts the first request too.
constexpr int MaxRequests = 11;
constexpr float RetrySeconds = 0.1f;
constexpr std::size_t MirrorsOfOwnService = 3;

std::string DeviceText() {
    std::string model = Device::Facts().model;
    // Takes unsigned char because isalnum is undefined for negative values. "abc-12 x" becomes
    // "ABC12X", which needs no escaping in the address.
    std::erase_if(model, [](unsigned char c) { return !std::isalnum(c); });
    return Text::Upper(model);
}

const PackageInfo& Package() {
    if (!PackageInfo::Instance) throw Error("the package settings are not loaded yet");
    return *PackageInfo::Instance;
}
} // namespace

void ServerList::ChangeBaseUrl(const std::string& sBaseUrl, const TextCallback& OnGetState, bool isSetServerList) {
    // Fills the whole list with copies of one address, so retries stay with that service. The
    // retries themselves pass false, or they would overwrite the list they read from.
    if (isSetServerList) EnvirPackage::Ins->SetServerList(std::vector(MirrorsOfOwnService, sBaseUrl));
    sUrl = Text::Format("{0}/serverlist?platform={1}&version={2}&device={3}", sBaseUrl,
                        Utils::EscapeForm(Package().GetPlatform()), Package().versionCode, DeviceText());
    if (OnGetState) Init(OnGetState);
}

void ServerList::Init(const TextCallback& OnGetData) { Map::current->Start(Initialize(OnGetData)); }

// Takes the callback by value: the routine goes on after Init has returned, when a reference could
// dangle.
Routine ServerList::Initialize(TextCallback OnGetData) {
    for (int count = 1; count <= MaxRequests; ++count) {
        Logger::Info("WWWGET: {0}", sUrl);
        const auto request = Utils::HandlerVantroWebRequest(sUrl, nullptr);
        co_await Utils::WaitVantroWebSendRequest(request, {}, {});
        if (IsRespinsevalid(request, count)) {
            serversData = request->Text();
            OnGetData(serversData);
            Logger::Info("Server List Get success");
            co_return;
        }

        co_await Seconds(RetrySeconds);
        // The empty callback matters: with one, ChangeBaseUrl would start a second routine beside
        // this loop.
        ChangeBaseUrl(EnvirPackage::Ins->PeekServerList(), {}, /*isSetServerList=*/false);
        Logger::Info("change base serverlist !!!");
    }
    // Empty text means failure. It can't be mistaken for an answer, since IsRespinsevalid rejects
    // empty ones.
    OnGetData("");
}

void ServerList::QueryServerState(int id, const TextCallback& OnGetState) {
    Map::current->Start(GetServerState(id, OnGetState));
}

Routine ServerList::GetServerState(int id, TextCallback OnGetState) {
    const std::string url = Text::Format("{0}/getstate?id={1}", Package().sUrl(), id);
    Logger::Info("send request: {0}", url);
    const auto request = Utils::HandlerVantroWebRequest(url, nullptr);
    co_await Utils::WaitVantroWebSendRequest(request, {}, {});
    // Unlike in Initialize, the callback isn't called at all on failure.
    if (!IsRespinsevalid(request, /*count=*/1)) co_return;

    // Initialize fills the same field, so it holds whichever answer came last.
    serversData = request->Text();
    OnGetState(serversData);
}

// A missing request, an error text or an empty body makes the answer unusable; count serves only
// the log.
bool ServerList::IsRespinsevalid(const std::shared_ptr<HttpRequest>& request, int count) {
    if (!request) return false;
    if (!request->ErrorText().empty()) {
        Logger::Info("ServerList URL Connect Failed");
        Logger::Error("{0}: {1} - {2}", sUrl, request->ErrorText(), count);
        return false;
    }

    if (!request->Text().empty()) return true;
    Logger::Info("No ServerList data - {0}", count);
    return false;
}

// The getters from here on store nothing and ask EnvirPackage::Ins at each call, so it must be set
// by then.
std::string ServerList::GetUrlErrorServerlist() { return EnvirPackage::Ins->GetUrlErrorServerlist(); }

std::string ServerList::GetUrlErrorGate() { return EnvirPackage::Ins->GetUrlErrorGate(); }

std::string ServerList::GetUrlErrorServer() { return EnvirPackage::Ins->GetUrlErrorServer(); }

std::string ServerList::GetHelpUrl() { return EnvirPackage::Ins->GetHelpUrl(); }

std::string ServerList::GetNoticeUrl() { return EnvirPackage::Ins->GetNoticeUrl(); }

std::string ServerList::GetWordUrl() { return EnvirPackage::Ins->GetWordUrl(); }

std::string ServerList::GetChargeCallbackUrl() { return EnvirPackage::Ins->GetChargeCallbackUrl(); }
} // namespace Game
