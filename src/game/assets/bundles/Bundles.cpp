// The asset loader's bundles: how they are opened, what needs them, and how they are let go.
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/Hooks.h"
#include "game/assets/Assets.h"
#include "game/assets/AssetsUnload.h"
#include "game/assets/bundles/BundleEncrypt.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "game/utils/RunState.h"
#include <algorithm>

namespace Game {
using namespace Engine;

// Without a PackageInfo the pack counts as an old one.
static bool IsNewPack() { return PackageInfo::Instance && PackageInfo::Instance->isNewPack; }

static bool IsScrambled(const std::string& name) { return !IsNewPack() && BundleEncrypt::names.contains(name); }

std::string Assets::Storage() { return Dir::storage() + (IsNewPack() ? "Build/" : ""); }

static std::string Shipped() { return Dir::GetStreamingAssetsPath() + (IsNewPack() ? "Build/" : ""); }

// A downloaded copy wins over the shipped one. A scrambled bundle is looked for in the storage
// even if it is missing there, so LoadBundleOne reports it instead of falling back to the shipped
// folder.
std::string Assets::FolderOf(const std::string& name) {
    return IsScrambled(name) || File::Exists(Storage() + name) ? Storage() : Shipped();
}

Ref<Bundle> Assets::Opened(std::string_view name) { return bundles->Get<Bundle>(name); }

// New packages list by asset what is needed, so without one it is what the bundle's earlier loads needed.
std::vector<std::string> Assets::NeedsOf(std::string_view name, std::string_view path) {
    std::vector<std::string> needs;
    if (!IsNewPack() || !path.empty())
        needs = version->GetBundleDependList(name, path);
    else if (const auto known = ab2ref.find(std::string(name)); known != ab2ref.end())
        needs = known->second.needs;
    // A bundle that needed itself would be its own open dependent in CountOpenDependents, and
    // would count as in use for as long as it is open.
    std::erase(needs, name);
    return needs;
}

Ref<Bundle> Assets::LoadBundle(const std::string& name, std::string_view path) {
    Names visited;
    return LoadBundle(name, path, visited);
}

// Opens what the bundle needs first and then the bundle itself. A need that fails to open is
// logged by LoadBundleOne but doesn't stop the rest.
Ref<Bundle> Assets::LoadBundle(const std::string& name, std::string_view path, Names& visited) {
    // Ends cycles: if a needs b and b needs a, the inner call for a returns empty, b is opened,
    // and then the outer call opens a.
    if (!visited.Add(name)) return {};

    const auto needs = NeedsOf(name, path);
    for (const std::string& need : needs) {
        if (Opened(need)) continue;
        if (IsNewPack())
            LoadBundleOne(need, Way::WithScene); // the list has everything
        else
            LoadBundle(need, path, visited);
    }

    Ref<Bundle> bundle = Opened(name);
    if (!bundle) bundle = LoadBundleOne(name, Way::WithScene);
    // Needs are recorded only for an open bundle, since AddNeeds would otherwise create an entry
    // without one. They are added for a bundle that was already open as well, because another
    // asset in it may need more.
    if (bundle) AddNeeds(name, needs);
    return bundle;
}

// The next version check fetches a downloaded bundle that is gone.
static void DeleteIfDamaged(const std::string& name) {
    Log::Guard(name, [&] {
        const std::string folder = Assets::Storage();
        // Without a readable list in the storage the file is kept, even if the shipped list could
        // tell that it is damaged.
        if (!BundleTrust::HasList(folder) || !BundleTrust::IsDamaged(name, folder)) return;

        File::Delete(folder + name);
        Hooks::calls->OnDamagedBundle();
    });
}

// Opens one bundle without its needs and registers it with its way of release. Each failure asks
// the hooks to fetch the bundle again, logs the reason and returns empty; `isLater` only selects
// the message.
Ref<Bundle> Assets::LoadBundleOne(const std::string& name, Way way, bool isLater) {
    const float start = Time::Real();
    const std::string folder = FolderOf(name);
    // The name is checked before it is used to open a file, so one that leads out of the folder is
    // treated as missing.
    if (!Path::StaysBelow(name) || !File::Exists(folder + name)) {
        Hooks::calls->FetchBundleAgain(name);
        if (IsScrambled(name))
            Logger::Error("--> Dir.storage not countains bundle : {0}", name);
        else if (isLater)
            Logger::Error("--> Assets.LoadBundleAsync missing bundle : {0}, path = {1}", name, folder + name);
        else
            Logger::Error("--> Assets.LoadBundle missing bundle : {0}", name);
        return {};
    }

    std::string reason;
    const Ref<Bundle> bundle = OpenFile(folder, name, reason);
    if (!bundle) {
        // Only a downloaded file may be deleted; a shipped one is left alone.
        if (folder == Storage()) DeleteIfDamaged(name);
        Hooks::calls->FetchBundleAgain(name);
        Logger::Error(isLater ? "--> Assets.LoadBundleAsync bundle broken : {0}, {1}"
                              : "--> Assets.LoadBundle missing bundle : {0}, {1}",
                      name, reason);
        return {};
    }

    bundles->Add(name, bundle, way, version->GetBundleSize(name));
    // An entry for this same bundle keeps its needs and instances. If the name now stands for a
    // newly opened bundle, the entry starts afresh, as the old instances belong to the previous
    // one.
    if (auto& known = ab2ref[name]; known.bundle != bundle) known = {bundle};
    if (bDebugShowLoadTime) Logger::Warn("load bundle {0}, use time {1}", name, Time::Real() - start);
    return bundle;
}

// Any exception on the way, such as a failed read, ends up as the text in `reason` and an empty
// result.
static Ref<Bundle> OpenScrambled(const std::string& file, const std::string& name, std::uint32_t offset,
                                 std::string& reason) try {
    Bytes bytes = File::ReadBytes(file);
    // The CRC is taken of the bytes as they are in the file, so this has to come before Decrypt
    // changes them in place.
    if (!Hooks::calls->CheckBundleCRC(name, bytes)) throw Error("its CRC is wrong");
    BundleEncrypt::Decrypt(bytes);
    // The bytes before the bundle are cut off here, which is why Open gets the offset 0. An offset
    // of 100 in a file of 40 bytes cuts all 40 instead of running past the end.
    bytes.erase(bytes.begin(), bytes.begin() + std::min<std::size_t>(offset, bytes.size()));
    return Bundle::Open(std::move(bytes), 0, &reason);
} catch (const std::exception& error) {

    reason = error.what();
    return {};
}

Ref<Bundle> Assets::OpenFile(const std::string& folder, const std::string& name, std::string& reason) {
    // Compared at the end with the count after opening, to tell a newly opened bundle from one
    // that was open already.
    const std::size_t before = Bundle::AllOpen().size();
    const std::uint32_t offset = version->GetBundleOffset(name);
    const Ref<Bundle> bundle = IsScrambled(name) ? OpenScrambled(folder + name, name, offset, reason)
                                                 : Bundle::Open(folder + name, 0, offset, &reason);
    if (!bundle) return {};

    // Where the maker has signed for the shipped bundles, downloaded ones need his signature as well.
    const bool needsTrust = BundleTrust::NeedsTrust(*bundle, folder) || BundleTrust::NeedsTrust(*bundle, Shipped());
    // A lambda, so that the file is hashed only if the name is right and a signature is needed.
    const auto isSigned = [&] {
        // The lists hold digests of files as they are served. The bundle's own digest can stand
        // for that only if it was neither descrambled nor cut out at an offset; otherwise the file
        // itself is hashed.
        const bool isWholeFile = !IsScrambled(name) && offset == 0;
        const Sha256Digest digest = isWholeFile ? bundle->Sha256() : Sha256OfFile(folder + name);
        return BundleTrust::IsTrusted(name, digest, folder) || BundleTrust::IsTrusted(name, digest, Shipped());
    };

    // The bundle's own name has to match, because AddObjectRef and others use it as the key into
    // `ab2ref`.
    if (bundle->Name() != name)
        reason = "it is the bundle " + bundle->Name();
    else if (needsTrust && !isSigned())
        reason = "its maker hasn't signed for it";
    else
        return bundle;

    // If 5 bundles were open before and 6 are now, the refused one was opened here and is
    // unloaded. If there are still 5, it was open before and others may be using it.
    const bool wasOpenedHere = Bundle::AllOpen().size() > before;
    if (wasOpenedHere) bundle->Unload(/*withObjects=*/true);
    return {};
}

// What needs a bundle

void Assets::AddNeeds(const std::string& name, const std::vector<std::string>& needs) {
    std::vector<std::string>& known = ab2ref[name].needs;
    for (const std::string& need : needs)
        if (std::ranges::find(known, need) == known.end()) known.push_back(need);
}

void Assets::AddObjectCache(const Ref<Engine::Object>& asset, std::string_view name) {
    if (!IsInit() || !asset) return;
    // Remembers which bundle an asset came from, so that AddObjectRef can pass it on to instances.
    // An asset that is already known keeps its first bundle.
    if (auto bundle = ins->bundles->Get<Bundle>(name)) ins->go2Bundle.try_emplace(asset.Id(), bundle);
}

void Assets::AddObjectRef(const Ref<Engine::Object>& source, const Ref<Engine::Object>& instance) {
    if (!IsInit() || !instance) return;
    const auto from = ins->go2Bundle.find(source.Id());
    if (from == ins->go2Bundle.end() || !from->second) return;

    const Ref<Bundle> bundle = from->second;
    // Registering an instance twice adds it to the bundle's list only once.
    if (ins->go2Bundle.try_emplace(instance.Id(), bundle).second)
        ins->ab2ref[bundle->Name()].objects.push_back(instance);
}

void Assets::DecObjectRef(const Ref<Engine::Object>& instance) {
    if (!IsInit()) return;
    const auto from = ins->go2Bundle.find(instance.Id());
    if (from == ins->go2Bundle.end()) return;
    // When the bundle is already closed there is no list to correct, and only the mapping goes.
    if (from->second) std::erase(ins->ab2ref[from->second->Name()].objects, instance);
    ins->go2Bundle.erase(from);
}

// If a and b are open and need x, and c needs it too but is closed, x has 2 dependents.
int Assets::CountOpenDependents(std::string_view name) const {
    return static_cast<int>(std::ranges::count_if(ab2ref, [&](const auto& entry) {
        const CBundleReference& other = entry.second;
        return other.bundle && std::ranges::find(other.needs, name) != other.needs.end();
    }));
}

// Also forgets the destroyed ones.
int Assets::CountLiveInstances(std::string_view name) {
    const auto found = ab2ref.find(std::string(name));
    if (found == ab2ref.end() || !found->second.bundle) return 0;

    auto& instances = found->second.objects;
    // The mappings go first, because the ids are taken from the references that the next step
    // removes.
    for (const auto& instance : instances)
        if (!instance) go2Bundle.erase(instance.Id());
    std::erase_if(instances, [](const auto& instance) { return !instance; });
    return static_cast<int>(instances.size());
}

bool Assets::CheckBundleRef(std::string_view name) {
    return IsInit() && (ins->CountLiveInstances(name) > 0 || ins->CountOpenDependents(name) > 0);
}

std::string Assets::GetBundleRefInfo() {
    if (!ins) return {};

    std::string info;
    for (const auto& [name, content] : ins->bundles->contents) {
        const int dependents = ins->CountOpenDependents(name);
        const int instances = ins->CountLiveInstances(name);
        if (dependents + instances > 0)
            info += Text::Format("abname:{0}, abRef:{1}, objRef:{2}\n", name, dependents, instances);
    }
    return info;
}

// The bundle's needs get the same way of release, so they don't follow a different rule than the
// bundle that uses them.
void Assets::ChangeBundleUnload(const Ref<Engine::Object>& object, Way way) {
    if (!IsInit()) return;
    const auto from = ins->go2Bundle.find(object.Id());
    if (from == ins->go2Bundle.end() || !from->second) return;

    const std::string name = from->second->Name();
    ins->bundles->ModifyUnload(name, way);
    for (const std::string& need : ins->NeedsOf(name, "")) ins->bundles->ModifyUnload(need, way);
}

// Letting go

void Assets::OnBundleReleased(std::string, Ref<Engine::Object> data, bool withObjects) {
    const auto bundle = data.As<Bundle>();
    if (!bundle) return;

    // These lines only report; the bundle is unloaded in any case.
    if (!RunState::IsServer()) {
        if (AssetsUnload::IsDontUnload(bundle->Name())) Logger::Error("警报：误卸载bundle: {0}", bundle->Name());
        if (PackageInfo::Instance && PackageInfo::Instance->openQtray)
            Logger::Warn("unload bundle {0} - {1}", bundle->Name(), withObjects);
    }
    UnloadBundle(bundle, withObjects);
    // Has to follow the unloading, since it finds the entries to drop by their empty bundle
    // references.
    ForgetClosed();
}

void Assets::ForgetClosed() {
    std::erase_if(ab2ref, [](const auto& entry) { return !entry.second.bundle; });
    std::erase_if(go2Bundle, [](const auto& entry) { return !entry.second; });
    // Called for its side effect of dropping destroyed instances. It changes `go2Bundle` and the
    // instance lists but adds or removes no entry of `ab2ref`, so the loop may go on.
    for (const auto& [name, reference] : ab2ref) CountLiveInstances(name);
}
} // namespace Game
