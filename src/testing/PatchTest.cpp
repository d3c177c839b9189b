/*
 * Plays both sides of an update: it writes signed builds into a server's folder, prepares a data
 * folder like that of an installed package, and runs an updater between them. Publish and
 * InstallPackage work on files, while Connect sets the global state that the updaters read, so it
 * comes before any run. Run starts a routine and keeps it in `running`; GoOn steps it until it
 * ends or the dialog opens, and Confirm answers the dialog and goes on with the same routine.
 */
#include "testing/PatchTest.h"
#include "app/devtools/build/Signing.h"
#include "app/startup/App.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterThread.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/voice/AvaliableUpdate.h"
#include "app/startup/voice/BundleWwise.h"
#include "engine/io/File.h"
#include "engine/ui/Controls.h"
#include "game/assets/bundles/BundleEncrypt.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/net/EnvirPackage.h"
#include "game/package/Dir.h"

namespace Testing {
using namespace Engine;
using namespace Game;
using namespace Game::Update;

// The fixed bytes give the same key at each call, so what Sign signs matches the public key that
// the constructor hands to BundleTrust.
static SigningKey MakersKey() { return SigningKey(Bytes(32, 7)); }

// The folders lie beside the data folder, not in it. Each path is built from the ones before it,
// so the order in which the class declares them matters.
PatchTest::PatchTest()
    : shipped(Path::FolderOf(Path::DataFolder()) + "/shipped/"),
      served(Path::FolderOf(Path::DataFolder()) + "/server/"), serverRoot(served + "test/10123/debug/"),
      serverBundles(serverRoot + std::string(Release::BundleFolder)) {
    BundleTrust::SetKey(MakersKey().Public());
    BundleEncrypt::IsOpen = false;
    BundleWwise::IsUseBundleWwise = false;
    release.version = 0;
}

void PatchTest::Publish(const Files& bundles) {
    // Counts before writing, so the first build has version 1.
    ++release.version;
    // A bundle that isn't named this time is gone from the new build, not carried over from the
    // last.
    release.bundles.clear();
    // A bundle "voice/a.u" gets VoiceFlag, and "a.u" gets 0.
    for (auto& [name, text] : bundles)
        release.bundles[name] = {.bytes = {text.begin(), text.end()},
                                 .assets = {"Assets/" + name},
                                 .updateFlag = name.starts_with("voice/") ? AvaliableUpdate::VoiceFlag : 0};

    Folder::Delete(serverRoot);
    // The shipped files are replaced too. InstallPackage therefore has to run before the next
    // Publish if the data folder is to hold the older build.
    Folder::Delete(shipped);
    OldStyle::Write(release, shipped, serverRoot, options);
    Sign();
}

void PatchTest::Sign() { MakersKey().SignFolder(serverBundles, {release.version}, serverRoot + "Android/pack/"); }

void PatchTest::InstallPackage() {
    const auto manifest = VersionControl::LoadFromDir(shipped);
    for (auto& [name, node] : manifest->abinfo) {
        // Bundles that come inside the package keep their entries; the rest are marked as absent.
        if (node.instream) continue;
        node.hash = BundleNode::Absent;
        node.updated = true;
    }

    Folder::Create(Dir::storage());
    ASSERT_TRUE(manifest->SaveToStorage());
}

void PatchTest::Connect(const std::string& address, UpdaterKind kind) {
    // The language is all that differs between the two kinds here; CheckAndUpdate later asks
    // EntryMgr which updater to use.
    PackageInfo& package = *(PackageInfo::Instance = std::make_shared<PackageInfo>());
    package.langType = kind == UpdaterKind::Threaded ? LangType::en_US : LangType::ja_JP;
    package.packType = options.packType;
    package.enableUpdate = true;
    package.AddUrl(address);
    EnvirPackage::Ins->cur = "test";
    Dir::SetBaseUpdateUrl(package.PeekUrl());

    Game::App::UseBundle = true;
    EntryMgr::Init();
    UpdaterDB::Initialize();
}

Routine PatchTest::CheckAndUpdate() {
    PatchCheck check;
    co_await BaseNode::UpdateCheckStatus(check);
    // Stops only if no patch is due and IsCheckCRC holds. While that is false, the updater runs
    // even when the check found nothing to patch.
    if (check.result != PatchCheck::Result::Patch && UpdaterDB::IsCheckCRC()) co_return;

    std::shared_ptr<VersionControl> patched;
    const auto take = [&](std::shared_ptr<VersionControl> version) { patched = std::move(version); };
    if (EntryMgr::IsOpenUpdaterThread())
        UpdaterThread::Get()->Begin(check.bytes, take);
    else
        Updater::Check(take);

    // The updater hands over a version when it is done, and until then `patched` is null. This
    // loop has no limit of its own; GoOn limits the wait.
    while (!patched) {
        UpdaterThread::Get()->OnUpdate();
        co_await NextFrame();
    }
    UpdaterThread::Get()->Destroy();
    Updater::Quit();
    Updater::DestroyData();
    EntryMgr::DestroyData();
}

UpdaterErrorCode PatchTest::Run(Routine routine) {
    // Starts on EntryMgr's instance, so Connect has to come first.
    running = EntryMgr::Ins->Start(std::move(routine));
    return GoOn();
}

// The result goes to a member because the routine can pause at the dialog and go on in Confirm,
// after this call has returned.
UpdaterErrorCode PatchTest::Check() { return Run(BaseNode::UpdateCheckStatus(found)); }

UpdaterErrorCode PatchTest::Patch() { return Run(CheckAndUpdate()); }

UpdaterErrorCode PatchTest::Confirm() {
    UpdaterTip::Ins->btnOK->Click();
    return GoOn();
}

UpdaterErrorCode PatchTest::GoOn() {
    EXPECT_TRUE(WaitUntil([&] { return running.Done() || UpdaterTip::IsShow(); }, FrameSeconds));
    // None also comes back when the time runs out, but then the expectation above has failed the
    // test.
    return UpdaterTip::IsShow() ? UpdaterTip::Ins->State() : UpdaterErrorCode::None;
}

std::string PatchTest::Stored(const std::string& name) {
    const std::string path = Dir::storage() + name;
    if (!File::Exists(path)) return "missing";

    const Bytes bytes = File::ReadBytes(path);
    return {bytes.begin(), bytes.end()};
}

std::shared_ptr<VersionControl> PatchTest::StoredManifest() { return VersionControl::LoadFromDir(Dir::storage()); }

// GoogleTest finds this by the type's namespace and prints the kind by name in its messages.
void PrintTo(PatchTest::UpdaterKind kind, std::ostream* to) {
    *to << (kind == PatchTest::UpdaterKind::Threaded ? "Threaded" : "PerFrame");
}
} // namespace Testing
