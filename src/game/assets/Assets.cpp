/*
 * Loads content by path and keeps it cached. Load completes the path, looks in `cache` and
 * otherwise goes to LoadNew, which asks the manifest for the bundle, opens it and takes the asset
 * from it; a path without a bundle goes to LoadBuiltIn. Most of this works on the single instance
 * `ins`, which Initialize creates and Destroy drops, and loading is refused until Finish has set
 * `isValid`. One cache holds bundles by name, the other assets by path, and the unloading methods
 * empty them. The rest questions the manifest, counts prefabs that a fight loads late and
 * describes the class to scripts.
 */
#include "game/assets/Assets.h"
#include "core/Logger.h"
#include "core/text/TableText.h"
#include "engine/bundle/Resources.h"
#include "engine/bundle/TextAsset.h"
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "engine/render/Sprite.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/account/Player.h"
#include "game/assets/AssetsUnload.h"
#include "game/assets/MissingAsset.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"
#include <algorithm>

namespace Game {
using namespace Engine;
using Online::FightConfig;

Ref<Assets> Assets::ins;
bool Assets::bDebugShowLoadTime = true;
Event<void(std::string, Ref<SceneObject>)> Assets::EventAssetLoad;
Vec3 Assets::preloadPos{9999, 9999, 9999};
int Assets::PreloadFileMissingCount = 0;
std::string Assets::ResWarning;
std::string Assets::LocalTables;

namespace {
constexpr std::string_view GeneratedTables = "Assets/_Game/SettingGen/";
constexpr std::string_view BundledAssets = "Assets/_Game/AssetBundle/";
const std::string BaseBundles[] = {"lua.u", "shaders.u", "first_shader.u", "setting.u"};

// More prefabs than this may come late in a fight before its developers are warned.
constexpr int MaxMissingPreloads = 20;

// Returns the names of the tables directly in a folder, as far as the open bundles hold them.
std::vector<std::string> TablesInBundles(std::string_view folder) {
    // With the folder "cartoon/", the path "assets/_game/settinggen/cartoon/a.txt" gives "a.txt",
    // while "cartoon/old/b.txt" below the same root is skipped for its further slash. A folder
    // that isn't empty must end with a slash, or the one after it would exclude its tables. Only
    // the prefix is put in lower case here, so the bundles' paths must come that way.
    const std::string prefix = Text::Lower(std::string(GeneratedTables).append(folder));
    std::vector<std::string> names;
    for (const Ref<Bundle>& bundle : Bundle::AllOpen())
        for (const std::string& path : bundle->Paths())
            if (path.starts_with(prefix) && path.find('/', prefix.size()) == path.npos)
                names.push_back(path.substr(prefix.size()));
    return names;
}

// Scripts and tables of old packages stay in bundles of their own.
bool IsInRightBundle(std::string_view path, std::string_view bundle) {
    if (RunState::IsServer() || (PackageInfo::Instance && PackageInfo::Instance->isNewPack)) return true;

    const auto has = [&](std::string_view part) { return path.find(part) != path.npos; };
    if (has("/LuaGen/") && bundle != "lua.u") return false;
    // Tables belong in setting.u, but those of comics, animator events and generated languages may
    // lie in any bundle.
    return !has("SettingGen/") || has("SettingGen/Cartoon/") || has("SettingGen/AnimatorEvent") ||
           has("Language/generate/") || bundle == "setting.u";
}

// Some assets are optional, and their absence is no error.
template <class... T>
void ReportMissing(bool isError, std::string_view text, const T&... arguments) {
    if (isError)
        Logger::Error(text, arguments...);
    else
        Logger::Debug(text, arguments...);
}

// Content that isn't packed keeps the files of the settings beside its resources. Returns null for any other asset.
Ref<Engine::Object> LoadUnpackedSetting(const std::string& bundlePath, const Type& type) {
    if (&type != &TypeOf<TextAsset>() || !bundlePath.starts_with(GeneratedTables)) return {};

    const std::string name = bundlePath.substr(GeneratedTables.size());
    // For "Assets/_Game/SettingGen/Audio/a.txt" this is the file Setting/Audio/a.txt in the app's
    // folder.
    const std::string file = Path::AppFolder() + "/Setting/" + name;
    if (!Path::StaysBelow(name) || !File::Exists(file)) return {};

    const Ref<TextAsset> text = new TextAsset(File::ReadBytes(file), Path::StemOf(name));
    Resources::Adopt(text);
    return text;
}

// Quitting destroys everything at once.
bool IsQuitting() { return Utils::IsApplyExitGame || App::IsQuitting(); }
} // namespace

// Life

void Assets::Initialize(std::shared_ptr<IVersionControl> manifest, const Callback<void()>& then, bool moment) {
    // A second call keeps the first manifest and ignores the new one; Destroy must come between to
    // change it.
    if (ins) return then();

    Logger::Warn("Asset Initialize ab count:{0}", manifest ? manifest->GetBundleCount() : 0);
    ins = Scene::New("ResourceProxy")->Add<Assets>();
    Scene::Survive(ins->Object());
    // An empty manifest stands in for a missing one, so the other methods use `version` without a
    // test for null.
    ins->version = manifest ? std::move(manifest) : std::make_shared<IVersionControl>();
    if (moment)
        ins->Finish(then);
    else
        ins->Prepare(then);
}

void Assets::Created() {
    bundles = Object()->Add<Cache>();
    cache = Object()->Add<Cache>();
    bundles->onUnload.Add(this, &Assets::OnBundleReleased);
}

void Assets::Prepare(const Callback<void()>& then) {
    // A base bundle that can't be opened is passed over, and the start goes on without it.
    if (version->GetBundleCount() > 0)
        for (const std::string& name : BaseBundles)
            if (const auto bundle = LoadBundle(name, "")) bundles->Add(name, bundle, Way::Never);
    Finish(then);
}

void Assets::Finish(const Callback<void()>& then) {
    // Comes before `then`, which may load at once and would otherwise be refused by IsInit.
    isValid = true;
    if (version->GetBundleCount() > 0) TableText::SetSource(&LoadText, &TablesInBundles);
    then();
}

void Assets::Destroy() {
    if (ins) Scene::Destroy(ins->Object());
    ins = nullptr;
    // LoadText can no longer load from bundles without `ins`, so TableText must stop calling it.
    TableText::SetSource(nullptr);
}

bool Assets::IsInit() { return ins && ins->isValid; }

// Loading

std::string Assets::BundlePath(std::string_view path, const Type& type) {
    return Dir::GetPathInBundle(Dir::GetPathByType(path, type));
}

Ref<Engine::Object> Assets::Load(std::string_view path, const Type& type, Way way, bool showError) {
    if (path.empty()) return {};
    if (!IsInit()) {
        Logger::Error("--> Assets.Load<T> can NOT be called before Assets.Initialize");
        return {};
    }

    // The usual case, a whole path of a cached asset, copies no text.
    const bool isWhole = path.starts_with(BundledAssets);
    const std::string completed = isWhole ? "" : BundlePath(path, type);
    const std::string_view bundlePath = isWhole ? path : completed;

    Ref<Engine::Object> found = ins->cache->Get(bundlePath);
    // The cache goes by path alone and may hold an object of another class there. That counts as
    // not found, since the typed Load casts the result without a test.
    if (found && !type.fromObject(found.Get())) found = nullptr;
    // Listeners hear of the request before anything is loaded: an asset that isn't cached yet
    // reaches them as null.
    if (EventAssetLoad.Any()) EventAssetLoad(std::string(path), found.As<SceneObject>());
    return found ? found : ins->LoadNew(path, std::string(bundlePath), type, way, showError);
}

// Tries the bundle that the manifest names, and without one the built-in resources. Only a success
// is cached, so the next Load after a failure tries everything again. A path that has a bundle
// doesn't fall back to the built-in resources, even if that bundle can't be opened.
Ref<Engine::Object> Assets::LoadNew(std::string_view path, const std::string& bundlePath, const Type& type, Way way,
                                    bool showError) {
    Log::SetCrashContext(std::string(path));
    const bool isAbsent = !showError && !version->Lists(bundlePath); // asking for its bundle would log an error
    const std::string name = isAbsent ? "" : version->GetBundleNameByFileName(bundlePath);
    if (name.empty()) return LoadBuiltIn(path, bundlePath, type, way, showError);

    if (!IsInRightBundle(bundlePath, name)) {
        Logger::Error("文件的bundle名不合法:{0}-{1}", name, bundlePath);
        return {};
    }
    if (name.starts_with("dontupdate")) { // scenes that ship with the package
        Logger::Error("try load dont update bundle: {0}", name);
        return {};
    }

    const bool wasOpen = bool(Opened(name));
    float start = Time::Real();
    const Ref<Bundle> bundle = LoadBundle(name, bundlePath);
    if (!bundle) {
        if (RunState::isShowLog)
            Logger::Error("--> Assets.Load<T> failed to load bundle {0} for asset : {1}", name, bundlePath);
        return {};
    }
    if (bDebugShowLoadTime && !wasOpen) Logger::Info("Assets.Load bundle {0} times = {1}", name, Time::Real() - start);

    start = Time::Real();
    const Ref<Engine::Object> found = bundle->Load(bundlePath, type);
    if (bDebugShowLoadTime) Logger::Info("Asset.Load(ab) file {0}, use time {1}", bundlePath, Time::Real() - start);
    if (!found) {
        ReportMissing(showError, "Asset.Load(ab) file {0} is null", bundlePath);
        return {};
    }
    cache->Add(bundlePath, found, way);
    // Instances made from the asset are later counted for this bundle, which keeps it from being
    // closed by time.
    AddObjectCache(found, name);
    return found;
}

// The built-in resources go without an ending.
std::string Assets::ResourcePath(std::string_view path, const Type& type) {
    // For example, "Assets/_Game/AssetBundle/Prefabs/Girl.prefab" ends up as "Prefabs/Girl"; a
    // path outside that folder loses only its ending.
    const std::string whole = Path::WithEnding(Dir::GetPathByType(path, type), "");
    return whole.starts_with(BundledAssets) ? whole.substr(BundledAssets.size()) : whole;
}

Ref<Engine::Object> Assets::LoadBuiltIn(std::string_view path, const std::string& bundlePath, const Type& type, Way way,
                                        bool showError) {
    const float start = Time::Real();
    Ref<Engine::Object> found = Resources::Load(ResourcePath(path, type), type);
    if (!found) found = LoadUnpackedSetting(bundlePath, type);
    if (bDebugShowLoadTime) Logger::Info("Asset.Load(rs) file {0}, use time {1}", bundlePath, Time::Real() - start);

    // The key is the path in the bundle, not the one used for the resources, because Load looks
    // there.
    if (found)
        cache->Add(bundlePath, found, way);
    else if (RunState::isShowLog)
        ReportMissing(showError, "failed to load asset: {0}{1}", path, showError ? MissingAsset::Source(path) : "");
    CheckPath(bundlePath, found);
    return found;
}

std::string Assets::LoadText(std::string_view path) {
    // "Audio/a.txt" becomes "Assets/_Game/SettingGen/Audio/a.txt"; a path from "Assets" on has the
    // settings folder swapped for the generated one.
    const std::string table = path.starts_with("Assets") ? Text::Replace(path, Dir::SettingPath, GeneratedTables)
                                                         : std::string(GeneratedTables).append(path);
    // All three conditions must hold, and a table that the local folder lacks still comes from the
    // bundles.
    if (!LocalTables.empty() && RunState::IsServer() && FightConfig::IsOpenGM) {
        const std::string name = Text::Replace(table, GeneratedTables, "");
        const std::string file = LocalTables + "/" + name;
        if (Path::StaysBelow(name) && File::Exists(file)) return File::ReadText(file);
    }

    const auto text = Load<TextAsset>(table, Way::Temp10);
    return text ? text->Text() : "";
}

std::string Assets::LoadFile(const std::string& path) {
    if (!File::Exists(path)) {
        Logger::Error("can not load file: {0}", path);
        return {};
    }

    std::string text;
    Log::Guard("LoadFile", [&] { text = File::ReadText(path); });
    return text;
}

std::string Assets::LoadOwnFile(const std::string& path) {
    const std::string own = Dir::storage();
    // The prefix alone isn't enough: the rest could climb out again, as "../x" does, so it is
    // tested too.
    if (path.starts_with(own) && Path::StaysBelow(path.substr(own.size()))) return LoadFile(path);

    Logger::Error("can not load file: {0}", path);
    return {};
}

// Questions to the manifest

bool Assets::Exists(std::string_view path) {
    // The manifest is asked for generated files: "Assets/_Game/Setting/a.txt" is looked up as
    // "Assets/_Game/SettingGen/a.txt". An asset that only the built-in resources have counts as
    // absent.
    const std::string generated = Text::Replace(Text::Replace(path, "/Setting/", "/SettingGen/"), "/Lua/", "/LuaGen/");
    return !GetBundleNameByAssetPath(generated).empty();
}

bool Assets::ExistsBundle(std::string_view name) { return ins && !name.empty() && ins->version->ExistsBundle(name); }

bool Assets::IsBundleFileExists(std::string_view path) {
    if (!ins || !ins->version->Lists(path)) return false; // asking for its bundle would log an error

    const std::string name = GetBundleNameByAssetPath(path);
    // Looks only among the downloaded bundles; one that just ships with the package gives false.
    return !name.empty() && Path::StaysBelow(name) && File::Exists(Storage() + name);
}

std::string Assets::GetBundleNameByAssetPath(std::string_view path) {
    return ins ? ins->version->GetBundleNameByFileName(path) : "";
}

std::vector<std::string> Assets::GetBundleDependList(std::string_view name) {
    return ins ? ins->NeedsOf(name, "") : std::vector<std::string>();
}

void Assets::ToSimpleDictionary() {
    if (ins) ins->version->ToSimple();
}

Ref<Cache> Assets::GetBundles() { return ins ? ins->bundles : nullptr; }

Ref<Cache> Assets::GetAssets() { return ins ? ins->cache : nullptr; }

// Unloading

void Assets::ModifyUnloadWay(std::string_view path, Way way) {
    if (ins) ins->cache->ModifyUnload(path, way);
}

void Assets::RemoveKeyFromCache(std::string_view path) {
    if (ins && !IsQuitting()) ins->cache->Del(path);
}

void Assets::UnloadBundle(const Ref<Bundle>& bundle, bool unloadAllLoadedObjects) {
    if (bundle && !IsQuitting()) bundle->Unload(unloadAllLoadedObjects);
}

void Assets::UnloadBundleByPath(std::string_view path, bool unloadAllLoadedObjects) {
    if (!ins || IsQuitting()) return;

    const std::string name = GetBundleNameByAssetPath(path);
    // For such a bundle nothing happens at all: the asset stays cached too.
    if (!name.empty() && AssetsUnload::IsDontUnload(name)) return;
    if (const auto bundle = name.empty() ? nullptr : ins->Opened(name)) {
        UnloadBundle(bundle, unloadAllLoadedObjects);
        ins->bundles->Del(name);
        Logger::Warn("unloadAllLoadedObjects: {0} {1}", path, name);
    }
    // Also reached when there is no bundle or it isn't open, so that the next Load fetches the
    // asset anew.
    ins->cache->Del(path);
}

void Assets::UnloadAll(const Names& keep) {
    if (!ins) return;
    // `keep` protects bundles only; it isn't applied to the cached assets, even those from a
    // bundle that stays.
    ins->cache->UnloadAll();
    ins->bundles->UnloadAll(keep);
    ins->ForgetClosed();
}

// The check of preloading

void Assets::CheckPath(std::string_view path, const Ref<Engine::Object>& asset) {
    if (!asset || !Utils::IsEnableGM()) return;
    // Outside an online fight the count goes back to zero, so it covers one fight. A warning
    // already written stays until TryShowResWarning takes it.
    if (!Player::me || Player::me->isOffline || !UIFightInterface::Current || !Map::isFight()) {
        PreloadFileMissingCount = 0;
        return;
    }

    if (!path.ends_with(".prefab")) return;
    for (const std::string_view exempt : {"UI", "Live2D", "mon_162_mesh_cg", "Aim"})
        if (path.find(exempt) != path.npos) return;

    Logger::Warn("【警觉】资源没在预加载列表中，需要检查下是什么原因:{0}", path);
    ++PreloadFileMissingCount;
    // The 21st late prefab writes the first warning, and each further one replaces it with the
    // higher count, as long as the other two conditions hold.
    if (PreloadFileMissingCount > MaxMissingPreloads && Utils::OpenAssetPreloadWarning && !FightConfig::isEC())
        ResWarning = Text::Format(
            "有<color=red>{0}</color>个资源未在预加载文件中，这会导致关卡莫名卡顿。请相关负责人尽快处理下。",
            PreloadFileMissingCount);
}

void Assets::TryShowResWarning() {
    // Taking the text out empties it, so a warning is shown once.
    if (!ResWarning.empty()) MessageBox::Dialog("资源预加载警告", std::exchange(ResWarning, ""), "好的", {});
}

// For scripts

std::string Assets::GetDirectoryName(std::string_view path) { return Path::FolderOf(Path::WithSlashes(path)); }

std::string Assets::Byte2Hex(const Bytes& bytes) { return Text::HexLower(bytes); }

Bytes Assets::StringToByteArray(std::string_view hex) { return Text::FromHex(hex); }
} // namespace Game

// The names given here are the ones that scripts call. Their LoadFile is bound to LoadOwnFile,
// which refuses paths outside the writable folder; binding the C++ LoadFile instead would lift
// that limit.
template <class Reader>
void Game::Assets::DescribeMembers(Reader& d) {
    MEMBERS(Assets, bDebugShowLoadTime, EventAssetLoad, PreloadFileMissingCount, ResWarning, Destroy, IsInit, LoadText,
            Exists, IsBundleFileExists, GetBundleNameByAssetPath, GetBundleDependList, Storage, GetBundles,
            AddObjectRef, AddObjectCache, DecObjectRef, CheckBundleRef, GetBundleRefInfo, ChangeBundleUnload,
            ModifyUnloadWay, RemoveKeyFromCache, UnloadBundleByPath, TryShowResWarning, GetDirectoryName, HasSyncBundle,
            Byte2Hex, StringToByteArray)
    d.Member("LoadFile", &Assets::LoadOwnFile);
    MEMBERS(Assets, ExistsBundle, Preload, LoadSprite)

    // Scripts name the asset's class: Game.Assets.Load(path, Engine.Texture, way).
    using Asset = Ref<Engine::Object>;
    // The cast picks the overload that takes a Type, since scripts can't give a template argument.
    // The default is for `showError`, the last parameter.
    d.Member("Load", static_cast<Asset (*)(std::string_view, const Type&, Way, bool)>(&Assets::Load), Defaults(true));
    d.Member(
        "LoadAsync", +[](std::string_view path, const Type& type, const Callback<void(Asset)>& then, Way way) {
            // Runs before LoadAsync returns, so a script must have set up beforehand what its
            // callback uses.
            then(Load(path, type, way, /*showError=*/true));
        });
    d.Member("UnloadBundle", static_cast<void (*)(const Ref<Bundle>&, bool)>(&Assets::UnloadBundle));
    d.Member(
        "UnloadBundle", +[](std::string_view path, const Type& type, bool unloadAllLoadedObjects) {
            UnloadBundleByPath(BundlePath(path, type), unloadAllLoadedObjects);
        });
    d.Member(
        "UnloadAll", +[](const std::vector<std::string>& keep) { UnloadAll(Names(keep.begin(), keep.end())); },
        Defaults(std::vector<std::string>()));
}

REGISTER(Game::Assets)
