/*
 * Builds the addresses of the patch server, sends single requests, and fetches a build's manifest
 * together with the signed list that proves it. A PatchRequest keeps its first failure as text,
 * whether it came from the network or from the code that used the reply. RemoteBuild relies on
 * this: it reads and proves inside `Use`, so that a bad signature is logged and moves on to the
 * next server just as a lost connection does.
 */
#include "app/startup/versions/PatchRequest.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/patcher/MyWebClient.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/versions/VersionControl.h"
#include "core/Logger.h"
#include "engine/io/ByteStream.h"
#include "engine/net/Http.h"
#include "engine/random/Random.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using namespace Engine;

constexpr std::int64_t MaxReplyBytes = 64 * 1024 * 1024; // of a manifest, a signed list or an answer

static int MaxReplySeconds() {
    // Rounds up to whole seconds, so that a limit of 1.5 s becomes 2 s and never a shorter one.
    return static_cast<int>(std::chrono::ceil<std::chrono::seconds>(MyWebClient::replyTimeout).count());
}

std::string NameInUrl(std::string_view name) {
    return Text::Replace(Text::Replace(Text::EscapeAddress(name), "?", "%3F"), "#", "%23"); // which would end the path
}

std::string UpdateUrl(std::string_view name) { return Dir::update() + NameInUrl(name); }

std::string UncachedUrl(std::string_view name, int number) { return UpdateUrl(name) + "?time=" + Text::Of(number); }

int DrawUrlNumber() { return Engine::Random::Int(1, 100'000); }

void SwitchUpdateServer() { Dir::SetBaseUpdateUrl(PackageInfo::Instance->PeekUrl()); }

PatchRequest::PatchRequest(std::string url, Into into) {
    if (into == Into::Memory) {
        request = Utils::HandlerVantroWebRequest(url, nullptr);
        request->SetMaxBytes(MaxReplyBytes);
        request->SetTimeout(MaxReplySeconds());
        return;
    }

    // This kind gets no limit on size or total time here; only the idle timeout set in Send
    // applies.
    request = Utils::HandlerVantroWebRequest(url, EntryMgr::AllocDownloadHandler());
    buffer = EntryMgr::GetDownloadBuffer();
}

PatchRequest::PatchRequest(std::string url, std::string json)
    : request(std::make_shared<HttpRequest>(std::move(url), HttpRequest::Method::Post)) {
    request->SetBody(std::move(json), "application/json");
    request->SetMaxBytes(MaxReplyBytes);
    request->SetTimeout(MaxReplySeconds());
}

void PatchRequest::ShowIn(Progress& progress, std::int64_t size) const { progress.UpdateWww(request, size); }

Routine PatchRequest::Send() {
    request->SetIdleTimeout(MyWebClient::timeout);
    co_await Utils::WaitVantroWebSendRequest(request, {}, {});
    error = request->ErrorText();
}

// A throw from `use` becomes the request's error, so later calls return false without calling
// `use` again.
bool PatchRequest::Use(const std::function<void(BytesView)>& use) {
    try {
        if (!error.empty()) return false;

        use(Bytes());
        return true;
    } catch (const std::exception& problem) {
        error = problem.what();
        return false;
    }
}

const std::string& PatchRequest::Url() const { return request->Address(); }

BytesView PatchRequest::Bytes() const {
    if (!buffer) return request->Body();
    // The buffer can be longer than the reply, and the count of received bytes isn't trusted to
    // stay within it.
    return BytesView(*buffer).first(std::min<std::size_t>(request->Received(), buffer->size()));
}

// Returns false, having logged why and chosen the next server, if the request has failed or `use` throws.
static bool UseOrSwitch(PatchRequest& request, const std::function<void(BytesView)>& use) {
    if (request.Use(use)) return true;

    Logger::Error("Download bundle information failed : {0}. Reason : {1}", request.Url(), request.Error());
    SwitchUpdateServer();
    return false;
}

// Starts from a cleared object, so `version` stays null unless both requests and the proof
// succeed.
Routine RemoteBuild::Download() {
    *this = {};
    const int number = DrawUrlNumber();
    PatchRequest manifest(UncachedUrl(VersionControl::FileName, number));
    co_await manifest.Send();
    // Copies the reply, since the bytes are needed after this request has gone.
    if (!UseOrSwitch(manifest, [&](BytesView reply) { bytes.assign(reply.begin(), reply.end()); })) co_return;

    PatchRequest list(UncachedUrl(BundleTrust::FileName, number));
    co_await list.Send();
    UseOrSwitch(list, [&](BytesView reply) { Prove(reply, EntryMgr::Ins->localVersion().get()); });
}

void RemoteBuild::Prove(BytesView signedList, const VersionControl* local) try {
    const BundleTrust::Offer offer(signedList, Dir::storage());
    // The manifest is compared with the signed list before it is parsed, so unproved bytes never
    // reach the reader.
    offer.Check(VersionControl::FileName, bytes);

    auto manifest = std::make_shared<VersionControl>();
    ByteReader reader(bytes);
    manifest->InitFrom(reader);
    // With local version 3 and a manifest for version 4, the list is not accepted, as nothing of
    // that build will be installed over this package. `version` is set all the same, so the caller
    // can see the difference.
    const bool needsNewPackage = local && local->version != manifest->version;
    if (!needsNewPackage) offer.Accept();
    version = std::move(manifest);
} catch (const BundleTrust::OutdatedList&) {

    // Only the code for the player changes; the error goes on to the caller like others.
    failure = UpdaterErrorCode::OutdatedServer;
    throw;
}
} // namespace Game::Update
