// Tools for sound bundles that a manifest lists. What they copy is proved by nothing, so the patch doesn't use them.
#include "app/startup/voice/BundleWwise.h"
#include "engine/bundle/Bundle.h"
#include "engine/bundle/BundleManifest.h"
#include "engine/net/Http.h"
#include "engine/text/Text.h"
#include "game/utils/Utils.h"

using namespace Engine;
using Hashes = OrderedMap<std::string, std::string>;

// The request is already under way when it is returned; callers must await it before they read its
// error or body.
static std::shared_ptr<HttpRequest> Send(const std::string& address) {
    auto request = Game::Utils::HandlerVantroWebRequest(address, nullptr);
    request->Send();
    return request;
}

static bool LogFailure(const HttpRequest& request) {
    if (request.ErrorText().empty()) return false;
    Log::Error("www fail:" + request.Address() + " error:" + request.ErrorText());
    return true;
}

// Returns the hashes by bundle, or null if the bytes are no bundle with a manifest.
static std::optional<Hashes> ReadManifest(BytesView bytes) {
    // The bundle gets its own copy of the bytes, as the view belongs to the caller.
    const Ref<Bundle> bundle = Bundle::Open(Bytes(bytes.begin(), bytes.end()));
    if (!bundle) return std::nullopt;

    std::optional<Hashes> hashes;
    // If several objects are manifests, the last one counts; if none is, the result stays null.
    for (const std::string& path : bundle->Paths())
        if (const auto manifest = bundle->Load<BundleManifest>(path)) hashes = manifest->hashes;
    // The hashes have been copied out by now, so the manifest may go together with its bundle.
    bundle->Unload(/*withObjects=*/true);
    return hashes;
}

static std::string FindRecordBundle(const Hashes& hashes) {
    for (const auto& [name, hash] : hashes) {
        // Only the comparison uses lower case. The name is returned as the manifest spells it, and
        // the first match wins.
        const std::string lower = Text::Lower(name);
        if (lower.find(BundleWwise::BankBundleFolder) != lower.npos &&
            lower.find(Text::Lower(BundleWwise::RecordWwiseFileName)) != lower.npos)
            return name;
    }
    return {};
}

Routine BundleWwise::EnumGetRecordJsonNameFromManifest(std::string bundleFolder, std::string ManifestName,
                                                       std::string recordJsonBundleName,
                                                       Callback<void(std::string)> call) {
    const auto request = Send(bundleFolder + ManifestName);
    co_await request;
    // After a failed request, or without a manifest, `call` is never invoked, so a caller must not
    // wait for it alone.
    if (LogFailure(*request)) co_return;

    // The wanted name is kept if the manifest has a hash for it; otherwise the bundle is searched
    // for by parts of its name.
    if (const auto hashes = ReadManifest(request->Body()))
        call(hashes->Get(recordJsonBundleName).empty() ? FindRecordBundle(*hashes) : recordJsonBundleName);
    else
        Log::Error("manifest error.");
}

Routine BundleWwise::EnumUpdateManifestAssetBundles(std::string bundleFolder, std::string ManifestName,
                                                    std::string saveBundleFolder) {
    const auto saved = Send(Url(saveBundleFolder + ManifestName));
    co_await saved;
    const bool hasSaved = saved->ErrorText().empty();
    if (!hasSaved) Log::Info("dont load local manifest." + saved->Address());
    // Without a saved manifest the empty map makes each bundle count as changed. A saved one that
    // can't be read gives null instead and ends the run.
    const std::optional<Hashes> oldHashes = hasSaved ? ReadManifest(saved->Body()) : Hashes();
    if (!oldHashes) {
        Log::Error("manifestOld error.");
        co_return;
    }

    const auto manifest = Send(bundleFolder + ManifestName);
    co_await manifest;
    const auto hashes = LogFailure(*manifest) ? std::nullopt : ReadManifest(manifest->Body());
    if (!hashes) co_return;

    Names updated;
    bool hasAll = true;
    for (const auto& [name, hash] : *hashes) {
        if (oldHashes->contains(name) && oldHashes->at(name) == hash) continue;

        const std::string lower = Text::Lower(name);
        // The saved name loses the hash: "Voice_ab12" with the hash "ab12" is fetched as
        // "voice_ab12" and stored as "voice". An empty hash is handled apart, since removing a
        // lone "_" would turn "a_b" into "ab".
        const std::string file =
            Path::Below(saveBundleFolder, hash.empty() ? lower : Text::Replace(lower, "_" + hash, ""));
        const auto request = Send(bundleFolder + lower);
        co_await request;
        // One failed bundle doesn't stop the others, but it keeps the new manifest from being
        // saved. The next run then compares with the old one and fetches the changed bundles
        // again, including those that succeeded now.
        if (request->ErrorText().empty()) {
            Write(file, request->Body(), /*checkDir=*/true);
            updated.push_back(name);
        } else {
            Log::Error("www error: " + request->Address());
            hasAll = false;
        }
    }

    // Last, since the next run skips whatever it lists.
    if (hasAll) Write(saveBundleFolder + ManifestName, manifest->Body(), /*checkDir=*/true);
    Log::Info(Text::Format("update bundles(num={0}):\n{1}", updated.size(), Text::Join(updated, "\n")));
}
