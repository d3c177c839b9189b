/*
 * Points the engine's paths and its asset system at a plain folder or at a package of bundles, and
 * swaps scenes on top of whichever was chosen. The choice lives in `bundles`: UseFolder empties
 * it, UsePackage fills it, and ChangeScene goes by it. Both openers settle it before they set the
 * paths and the package info, and start the asset system last.
 */
#include "testing/Content.h"
#include "app/startup/App.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "core/events/Events.h"
#include "core/events/Timer.h"
#include "engine/Error.h"
#include "engine/bundle/Resources.h"
#include "engine/io/File.h"
#include "engine/routine/Routine.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/assets/Assets.h"
#include "game/assets/AssetsUnload.h"
#include "game/assets/bundles/BundleScene.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"

using namespace Engine;
using namespace Game;
using Update::BuildBundleMgr;

static std::shared_ptr<BuildBundleMgr> bundles; // none when the content isn't packed

static void Begin(const std::string& app, const std::string& data) {
    Path::SetFolders({.data = data, .app = app, .package = app});
    PackageInfo::Instance = std::make_shared<PackageInfo>();
    // Follows `bundles`, so callers must set or reset that before they call Begin.
    PackageInfo::Instance->isNewPack = bool(bundles);
}

void Content::UseFolder(const std::string& content, const std::string& data) {
    // Checked before anything changes, so that a wrong path leaves the content that was open as it
    // is.
    if (!Folder::Exists(content)) throw Error("There is no folder \"" + content + "\".");
    bundles.reset();
    Game::App::UseBundle = false;
    Begin(content, data);
    Assets::Initialize(nullptr);
}

// The tables of the bundles are read from the writable folder, where updates replace them.
static void CopyTables(const std::string& shipped) {
    constexpr int version = 3;
    const auto& files = BuildBundleMgr::ConstFiles;
    // A missing file counts as empty text, so an empty data folder differs from a package whose
    // version file says something.
    auto text = [](const std::string& file) { return File::Exists(file) ? File::ReadText(file) : ""; };
    bool isCurrent = text(Dir::storage() + files[version]) == text(shipped + files[version]);
    // Equal versions are not enough: one table that is missing from the writable folder has the
    // whole set copied again.
    for (auto& file : files) isCurrent = isCurrent && File::Exists(Dir::storage() + file);
    if (isCurrent) return;
    Folder::Create(Update::BuildBundleDef::Storage());
    File::Delete(Dir::storage() + files[version]); // comes last, so that a broken copy is made again
    for (auto& file : files)
        if (file != files[version]) File::Copy(shipped + file, Dir::storage() + file);
    File::Copy(shipped + files[version], Dir::storage() + files[version]);
}

void Content::UsePackage(const std::string& package, const std::string& data) {
    if (!Folder::Exists(package)) throw Error("There is no package \"" + package + "\": \"squad pack\" makes it.");
    bundles = BuildBundleMgr::Create();
    Begin(package + "/app", data);
    CopyTables(Dir::GetStreamingAssetsPath());
    // Has to follow CopyTables, since the tables are read from the writable folder.
    bundles->Init();
    Assets::Initialize(bundles->bundleStateAll);
}

// Takes the name by value, because the routine outlives the temporary string that it is given.
// `isOpen` belongs to ChangeScene, which waits for the end of the routine and so keeps it alive.
static Routine Change(std::string name, bool& isOpen) {
    Timer::OnDestroy();
    Events::OnDestroy();
    AssetsUnload::UnloadAll();
    // The empty scene displaces the old one first; while that stood, its assets would still be in
    // use and UnloadUnused would keep them.
    Scene::LoadNow("Empty");
    co_await Resources::UnloadUnused();
    const std::string path = BundleScene::GetScenePath(name), bundle = BundleScene::GetBundleName(name);
    bool isLoaded = false;
    co_await Assets::LoadSceneBundleSync(
        bundle, path, [&](const Ref<Bundle>& opened) { isLoaded = bool(opened); }, {}, nullptr, Assets::Way::WithScene);
    // A bundle that exists but didn't open gives false without trying the scene. When there is no
    // such bundle, the scene is loaded by its name alone.
    isOpen = (isLoaded || !Assets::ExistsBundle(bundle)) && Scene::LoadNow(name); // some are built into the app
}

bool Content::ChangeScene(std::string_view name) {
    if (!bundles) return bool(Scene::LoadNow(name));
    bool isOpen = false;
    // Steps the engine here until the routine ends, so the caller needs no frame loop. If the
    // routine ends before its last line, `isOpen` stays false.
    const RoutineHandle change = Start(Change(std::string(name), isOpen));
    while (!change.Done()) Engine::App::Step(0);
    return isOpen;
}
