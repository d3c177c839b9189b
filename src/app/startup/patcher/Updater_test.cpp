// What both updaters of old-style packages must do.
#include "app/startup/App.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/patcher/MyWebClient.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/patcher/UpdaterThread.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/voice/BundleWwise.h"
#include "core/LogAlways.h"
#include "engine/bundle/BundleFile.h"
#include "engine/device/Device.h"
#include "engine/io/File.h"
#include "engine/scene/Scene.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/package/Dir.h"
#include "testing/FullDisk.h"
#include "testing/Nginx.h"
#include "testing/PatchTest.h"
#include "testing/TestServer.h"

namespace {
using namespace Engine;
using namespace Game;
using namespace Game::Update;
using namespace std::chrono_literals;
using testing::ElementsAre;
using Kind = Testing::PatchTest::UpdaterKind;
using Reply = TestServer::Reply;
using enum UpdaterErrorCode;

// The asset inside is called opening, so the movie is expected under that name after unpacking,
// whatever the bundle is called.
std::string MovieBundle(const std::string& name, std::string_view movie) {
    BundleWriter writer(name);
    writer.Add("Assets/Movies/opening.bytes", Text::BytesOf(movie));
    const Bytes bytes = writer.Finish();
    return {bytes.begin(), bytes.end()};
}

// The usual path of a test is to publish a build, install it, publish the next one and patch.
// Stored answers "missing" for a file that isn't in the storage folder, even if the installed
// package holds it.
class Patching : public Testing::PatchTest {
  protected:
    using Fault = std::function<void(Reply&)>;

    // Installs one build and publishes the next, which changes "b.u".
    void PrepareSmallPatch() {
        Publish({{"a.u", "same"}, {"b.u", "old"}});
        InstallPackage();
        Publish({{"a.u", "same"}, {"b.u", "new"}});
    }

    void ConnectToNginx(Kind kind) { Connect(nginx.emplace(served).Address(), kind); }

    // Returns the names of the files asked for since the last call.
    std::vector<std::string> TakeRequests() {
        std::vector<std::string> names = nginx->TakeRequests();
        for (std::string& name : names) name = Path::NameOf(name);
        return names;
    }

    // Serves the published folder and answers 404 for what isn't there. The query is cut off the
    // path, since addresses made to get past caches carry one. The fault changes the finished
    // reply last.
    void ConnectToFaultyServer(Kind kind) {
        faulty.emplace([this](const TestServer::Request& request) {
            const std::string path = served + request.path.substr(0, request.path.find('?'));
            Reply reply{.status = 404};
            if (File::Exists(path)) {
                const Bytes bytes = File::ReadBytes(path);
                reply = {.body = {bytes.begin(), bytes.end()}};
            }

            // Held while the fault runs as well, so a fault must not call SetFault, which takes
            // the same lock.
            const std::lock_guard guard(lock);
            // Compares the end of the path, so a short name can match more than one file.
            if (fault && path.ends_with(faultyFile)) fault(reply);
            return reply;
        });
        Connect(faulty->Address(), kind);
    }

    void SetFault(std::string file, Fault change) {
        const std::lock_guard guard(lock);
        faultyFile = std::move(file);
        fault = std::move(change);
    }

    // The worker has to end before the servers and the lock are destroyed, which happens after
    // TearDown.
    void TearDown() override { UpdaterThread::Get()->Destroy(); }

    std::mutex lock; // guards the next two
    std::string faultyFile;
    Fault fault;
    std::optional<Testing::Nginx> nginx;
    std::optional<TestServer> faulty;
};

class EachUpdater : public Patching, public testing::WithParamInterface<Kind> {};

INSTANTIATE_TEST_SUITE_P(, EachUpdater, testing::Values(Kind::PerFrame, Kind::Threaded),
                         testing::PrintToStringParamName());

TEST_P(EachUpdater, FetchesWhatHasChangedAndThenOnlyTheVersionCheck) {
    Publish({{"same.u", "same"}, {"ui/changed.u", "old"}, {"voice/declined.u", "old"}});
    InstallPackage();
    // Covers a plain change, an empty file in a folder whose name needs escaping, a voice bundle,
    // a movie stored as it is and one packed in a bundle.
    Publish({{"same.u", "same"},
             {"ui/changed.u", "new"},
             {"who? #1/empty.u", ""},
             {"voice/declined.u", "new"},
             {"logo__mp4.u", "a plain movie"},
             {"story__mp4_u.u", MovieBundle("story__mp4_u.u", "a packed movie")}});
    ConnectToNginx(GetParam());

    ASSERT_EQ(Patch(), None);
    EXPECT_EQ(Stored("ui/changed.u"), "new");
    EXPECT_EQ(Stored("who? #1/empty.u"), "");
    EXPECT_EQ(Stored("logo.mp4"), "a plain movie");
    EXPECT_EQ(Stored("opening.mp4"), "a packed movie");
    // The package already holds the same content, so nothing is fetched.
    EXPECT_EQ(Stored("same.u"), "missing");
    EXPECT_EQ(Stored("voice/declined.u"), "missing");
    EXPECT_EQ(File::ReadBytes(Dir::storage() + "remoteversion.data"), File::ReadBytes(serverBundles + "version.data"));
    EXPECT_EQ(UpdaterDB::GetBuildVersion(), "1.0.0.2");

    const auto manifest = StoredManifest();
    EXPECT_EQ(manifest->buildVersion, 2);
    EXPECT_TRUE(manifest->abinfo["ui/changed.u"].updated);
    EXPECT_FALSE(manifest->abinfo["same.u"].updated);
    // The voice bundle left out is noted with hash 0 instead of the server's, so the manifest
    // doesn't claim that the new one is in.
    EXPECT_EQ(manifest->GetBundleHash("voice/declined.u"), "0");

    TakeRequests();
    ASSERT_EQ(Patch(), None);
    EXPECT_THAT(TakeRequests(), ElementsAre("miniVersion.json"));
}

TEST_P(EachUpdater, ASmallPackageGetsItsBundlesInPacks) {
    // With 8 bytes at most, a.u and b.u share pack 0. c.u would make 4 + 6 = 10 and so gets pack
    // 1, and d.u, again 6 + 4 = 10, gets pack 2.
    options = {.packType = EPackType::Login, .maxPackBytes = 8};
    Publish({{"lua.u", "code"}, {"a.u", "aaaa"}, {"b.u", ""}, {"c.u", "cccccc"}, {"d.u", "dddd"}, {"voice/v.u", "vv"}});
    InstallPackage();
    Publish({{"lua.u", "code"}, {"a.u", "AAAA"}, {"b.u", ""}, {"c.u", "cccccc"}, {"d.u", "dddd"}, {"voice/v.u", "vv"}});
    ConnectToNginx(GetParam());
    Updater::packVoice().SetNeedUpdate(false);
    UpdaterDB::SetPackValue(1, UpdaterDB::PackDone); // of "c.u", which is missing nevertheless

    ASSERT_EQ(Patch(), None);
    std::vector<std::string> files = TakeRequests();
    std::erase_if(files, [](const std::string& name) { return !name.ends_with(".u") && !name.ends_with(".pack"); });
    // Pack 1 is noted as done, so it isn't asked for. c.u is found missing all the same and is
    // fetched by itself.
    EXPECT_THAT(files, ElementsAre("pack_0.pack", "pack_2.pack", "c.u"));
    EXPECT_EQ(Stored("a.u") + Stored("b.u") + Stored("c.u") + Stored("d.u"), "AAAAccccccdddd");
    EXPECT_EQ(Stored("voice/v.u"), "missing");
    EXPECT_TRUE(UpdaterDB::IsUnpacked());
    EXPECT_TRUE(UpdaterDB::IsCheckCRC());
}

TEST_P(EachUpdater, FetchesAgainWhatAPowerLossHasEmptied) {
    PrepareSmallPatch();
    ConnectToNginx(GetParam());
    ASSERT_EQ(Patch(), None);
    const std::string list = Dir::storage() + "bundles.signed";
    // A power loss can leave a file empty, garbled or gone. After each of these the next run must
    // end with the new bundle and a list that vouches for it.
    const std::function<void()> losses[] = {
        [] { File::Write(Dir::storage() + "b.u", ""); },
        [&] { File::Write(list, ""); },
        [&] { File::Write(list, "damaged"); },
        [&] { File::Delete(list); },
    };

    for (const auto& lose : losses) {
        lose();
        ASSERT_EQ(Patch(), None);
        EXPECT_EQ(Stored("b.u"), "new");
        EXPECT_TRUE(BundleTrust::IsTrusted("b.u", Sha256(Text::BytesOf("new")), Dir::storage()));
        (void)Testing::TakeErrors();
    }
}

TEST_P(EachUpdater, RepairsDamagedAndMissingBundles) {
    Publish({});
    InstallPackage();
    Publish({{"damaged.u", "good"}, {"gone.u", "good"}, {"wwisedata/bank.u", "good"}});
    ConnectToNginx(GetParam());
    ASSERT_EQ(Patch(), None);

    // Just as long as the right content, so only the checksum can tell.
    File::Write(Dir::storage() + "damaged.u", "evil");
    File::Delete(Dir::storage() + "gone.u");
    File::Delete(Dir::storage() + "wwisedata/bank.u");
    ASSERT_EQ(Patch(), None);
    Testing::ExpectError("failed to checkFileStatus: gone.u");
    Testing::ExpectError("check crc failed : damaged.u");
    EXPECT_EQ(Stored("damaged.u") + Stored("gone.u"), "goodgood");
    EXPECT_EQ(Stored("wwisedata/bank.u"), "missing") << "its banks have been taken out";
    EXPECT_TRUE(UpdaterDB::IsCheckCRC());
}

TEST_P(EachUpdater, ARunWithoutACleanCheckIsNotNotedAsClean) {
    Publish({});
    InstallPackage();
    Publish({{"a.u", "a"}});
    ConnectToNginx(GetParam());

    // A disk that keeps losing the file: it is deleted whenever the run has noted that it is in.
    const Log::Listener saboteur([](std::string_view line, auto, auto) {
        if (line.starts_with("downbundle") || line.starts_with("Write file: remoteversion"))
            File::Delete(Dir::storage() + "a.u");
    });
    // The saboteur acts on lines of this level. At a higher one they wouldn't be written, and it
    // would do nothing.
    Logger::SetLevel(static_cast<int>(Logger::Level::Info));
    ASSERT_EQ(Patch(), None);
    Testing::ExpectError("can not find bundle: a.u");
    EXPECT_FALSE(UpdaterDB::IsCheckCRC());
}

TEST_P(EachUpdater, AFullDiskLosesNothing) {
    Publish({{"big.u", "old"}});
    InstallPackage();
    // Put into storage as well, so that the test sees whether the failed write has harmed it.
    File::Write(Dir::storage() + "big.u", "old");
    Publish({{"big.u", std::string(100'000, 'n')}});
    ConnectToNginx(GetParam());
    {
        // A limit of half the new file makes the write fail partway. It ends with this block, so
        // the run that follows the question finds room again.
        const Testing::FullDisk disk(/*maxFileBytes=*/50'000);
        ASSERT_EQ(Patch(), DownloadFailed);
    }
    EXPECT_THAT(Testing::TakeErrors(), testing::Contains(testing::HasSubstr("can't write")));
    EXPECT_EQ(Stored("big.u"), "old");
    EXPECT_EQ(StoredManifest()->buildVersion, 1);

    ASSERT_EQ(Confirm(), None);
    EXPECT_EQ(Stored("big.u"), std::string(100'000, 'n'));
}

TEST_P(EachUpdater, GoesOnWithTheBuildThatTheServerHasGotMeanwhile) {
    PrepareSmallPatch();
    ConnectToNginx(GetParam());
    // Changed without a new manifest, so the file no longer fits the checksum of build 2 and each
    // attempt fails.
    File::Write(serverBundles + "b.u", "3rd");
    ASSERT_EQ(Patch(), DownloadFailed);
    EXPECT_FALSE(Testing::TakeErrors().empty());
    EXPECT_EQ(Stored("b.u"), "missing");

    // Now the manifest knows the content. Going on after the question must read it anew and not
    // insist on build 2.
    Publish({{"a.u", "same"}, {"b.u", "3rd"}});
    ASSERT_EQ(Confirm(), None);
    EXPECT_EQ(Stored("b.u"), "3rd");
    EXPECT_EQ(StoredManifest()->buildVersion, 3);
}

TEST_P(EachUpdater, UndoesAnInterruptedPatchThatTheServerHasTakenBack) {
    const Files first{{"lua.u", "good code"}, {"ui.u", "good"}};
    Publish(first);
    InstallPackage();
    ConnectToNginx(GetParam());
    ASSERT_EQ(Patch(), None);

    // What a patch leaves that is killed before it has saved the manifest.
    Publish({{"lua.u", "bad code"}, {"ui.u", "bad"}});
    // Only looks for the release and fetches no bundle. The next lines add by hand what the killed
    // patch would have left.
    ASSERT_EQ(Check(), None);
    UpdaterDB::SetCheckCRCOK(false);
    File::Write(Dir::storage() + "ui.u", "bad");
    const auto opens = [] { return BundleTrust::IsTrusted("ui.u", Sha256(Text::BytesOf("bad")), Dir::storage()); };

    Publish(first);
    ASSERT_EQ(Check(), None);
    // The bad ui.u doesn't make a patch necessary yet, because the scripts are right.
    EXPECT_EQ(found.result, PatchCheck::Result::UpToDate);
    EXPECT_TRUE(opens()) << "the game must get as far as the check after the login";

    File::Write(Dir::storage() + "lua.u", "bad code");
    Publish(first);
    ASSERT_EQ(Check(), None);
    EXPECT_EQ(found.result, PatchCheck::Result::Patch) << "the login needs the right scripts";

    ASSERT_EQ(Patch(), None);
    Testing::ExpectError("check crc failed : ui.u");
    EXPECT_EQ(File::ReadBytes(Dir::storage() + "lua.u"), File::ReadBytes(serverBundles + "lua.u"));
    EXPECT_EQ(Stored("ui.u"), "good");
    // After the repair, the content that was taken back must no longer be accepted.
    EXPECT_FALSE(opens());
}

TEST_P(EachUpdater, RefusesAFileWithTheRightChecksumThatIsNotSigned) {
    Publish({});
    InstallPackage();
    Publish({{"lua.u", "plumless"}});
    // Both are eight bytes long as well, so neither size nor checksum gives the swap away, and
    // only the signed list can.
    File::Write(serverBundles + "lua.u", "buckeroo"); // the two words have one CRC-32
    ConnectToNginx(GetParam());

    ASSERT_EQ(Patch(), DownloadFailed);
    EXPECT_THAT(Testing::TakeErrors(), testing::Contains(testing::HasSubstr("signed")));
    EXPECT_EQ(Stored("lua.u"), "missing");
}

// Every way of failing at every step. The threaded updater tries again by itself; the other one asks.
class Misbehaving : public Patching, public testing::WithParamInterface<std::tuple<Kind, const char*>> {};

INSTANTIATE_TEST_SUITE_P(, Misbehaving,
                         testing::Combine(testing::Values(Kind::PerFrame, Kind::Threaded),
                                          testing::Values("version.data", "bundles.signed", "pack_0.pack", "lua.u")));

TEST_P(Misbehaving, NetworkEndsInTheServersFiles) {
    const auto [kind, file] = GetParam();
    // One after the other: an error status, a foreign page, an empty body, one flipped bit, a
    // break halfway, a length one byte too small, 100,000 bytes too many, and a body that comes at
    // one byte an hour.
    const std::vector<Fault> faults = {
        [](Reply& reply) { reply = {.body = "<html>busy</html>", .status = 503}; },
        [](Reply& reply) { reply.body = "<html>log in to this hotspot</html>"; },
        [](Reply& reply) { reply.body.clear(); },
        [](Reply& reply) { reply.body.back() ^= 1; },
        [](Reply& reply) { reply.cutAfter = reply.body.size() / 2; },
        [](Reply& reply) { reply.length = std::ssize(reply.body) - 1; },
        [](Reply& reply) { reply.body += std::string(100'000, 'x'); },
        [](Reply& reply) { reply = {.body = reply.body, .piece = 1, .pause = 1h}; },
    };
    options.packType = EPackType::Login;
    Publish({{"lua.u", "old code"}, {"a.u", "packed"}});
    InstallPackage();
    Publish({{"lua.u", "new code"}, {"a.u", "packed"}});
    ConnectToFaultyServer(kind);
    // Short, so that the reply that trickles ends as a timeout within the test.
    MyWebClient::timeout = 1s;

    // Atomic, since the server's handler raises it and the test reads it at the end.
    std::atomic<std::size_t> next = 0;
    // A request for the file uses up one fault. Once all are used, the reply stays as it is and
    // the run can succeed.
    SetFault(file, [&](Reply& reply) {
        if (next < faults.size()) faults[next++](reply);
    });
    // Whatever has failed, a stored file is either absent or complete. How often the loop turns
    // depends on the updater, since one that tries again by itself asks less.
    for (UpdaterErrorCode question = Patch(); question != None; question = Confirm()) {
        EXPECT_THAT(Stored("lua.u"), testing::AnyOf("missing", "new code"));
        EXPECT_THAT(Stored("a.u"), testing::AnyOf("missing", "packed"));
        ASSERT_FALSE(Testing::TakeErrors().empty());
    }

    (void)Testing::TakeErrors();
    EXPECT_EQ(next, faults.size());
    EXPECT_EQ(Stored("lua.u") + Stored("a.u"), "new codepacked");
    EXPECT_TRUE(UpdaterDB::IsCheckCRC());
}

TEST_F(Patching, ThePerFrameUpdaterAsksWhenThereIsNoNetwork) {
    PrepareSmallPatch();
    ConnectToNginx(Kind::PerFrame);
    Device::Facts().network = NetworkKind::None;
    ASSERT_EQ(Patch(), NetworkNotAvailable);
    EXPECT_EQ(Updater::status, Updater::Status::Error);

    Device::Facts().network = NetworkKind::Local;
    ASSERT_EQ(Confirm(), None);
    EXPECT_EQ(Updater::status, Updater::Status::Done);
    EXPECT_EQ(Stored("b.u"), "new");
}

TEST_F(Patching, APackThatNamesAFileOutsideWritesNothingAndEndsTheRun) {
    options = {.packType = EPackType::Login, .maxPackBytes = 4};
    Publish({{"xx/a.u", "aaaa"}, {"z.u", "zzzz"}});
    InstallPackage();

    const std::string path = serverRoot + "Android/pack/pack_0.pack";
    // The new name has the same length, six characters, so the rest of the pack keeps its place.
    File::Write(path, Text::Replace(File::ReadText(path), "xx/a.u", "../a.u"));
    const auto manifest = VersionControl::LoadFromDir(serverBundles);
    // The changed pack no longer fits its old checksum, which would stop it before its names are
    // read. The manifest is then saved and signed again, since it has changed too.
    manifest->packInfo->files.at(PackInfo::KeyOf(0)).hash = "0";
    ASSERT_TRUE(manifest->SaveToDir(serverBundles));
    Sign();

    ConnectToNginx(Kind::PerFrame);
    ASSERT_EQ(Patch(), DownloadFailed);
    // Gives a run that hadn't really ended the time to go on and store z.u.
    Testing::StepSeconds(1);
    EXPECT_THAT(Testing::TakeErrors(), testing::Contains(testing::HasSubstr("would lie outside")));
    EXPECT_EQ(Stored("../a.u") + Stored("z.u"), "missingmissing");
    EXPECT_FALSE(UpdaterDB::IsPackDone(0));
    EXPECT_FALSE(UpdaterDB::IsUnpacked());
}

TEST_P(EachUpdater, TellsOfANewAppThatComesMeanwhile) {
    PrepareSmallPatch();
    ConnectToNginx(GetParam());
    // Makes the run fail, so that the new release comes while the question is open.
    File::Delete(serverBundles + "b.u");
    ASSERT_EQ(Patch(), DownloadFailed);

    ++release.versionCode;
    Publish({{"a.u", "same"}, {"b.u", "3rd"}});
    ASSERT_EQ(Confirm(), GotoDownloadApk);
    EXPECT_EQ(StoredManifest()->version, release.versionCode - 1);
    (void)Testing::TakeErrors();
}

TEST_F(Patching, TheThreadedUpdaterGoesOnWithAReleaseThatComesMeanwhile) {
    PrepareSmallPatch();
    ConnectToFaultyServer(Kind::Threaded);
    bool isReplaced = false;
    // The first request for b.u publishes build 3 while the worker still holds the manifest of
    // build 2. The answer is "3rd" from the start, so attempts fail until the worker has begun
    // again with the new manifest.
    SetFault("b.u", [&](Reply& reply) {
        if (!std::exchange(isReplaced, true)) Publish({{"a.u", "same"}, {"b.u", "3rd"}});
        reply.body = "3rd";
    });
    ASSERT_EQ(Patch(), None) << "the player needn't know";
    EXPECT_FALSE(Testing::TakeErrors().empty());
    EXPECT_EQ(Stored("b.u"), "3rd");
    EXPECT_EQ(StoredManifest()->buildVersion, 3);
}

TEST_F(Patching, TheThreadedUpdaterAsksForARestartAfterAPatchDuringPlay) {
    PrepareSmallPatch();
    ConnectToNginx(Kind::Threaded);
    // During play, a successful run ends in the question for a restart and not in None.
    BaseNode::IsCheckUpdateOnEntryScene = true;

    ASSERT_EQ(Patch(), RestartUpdateCompleted);
    EXPECT_EQ(Stored("b.u"), "new");
    EXPECT_EQ(UpdaterDB::GetCompletedBuildVersion(), 2);
    EXPECT_FALSE(UpdaterDB::IsCheckCRC()) << "the next start checks the bundles";
}

TEST_F(Patching, TheThreadedUpdaterWaitsForWifiAndStopsAtOnce) {
    PrepareSmallPatch();
    ConnectToFaultyServer(Kind::Threaded);
    // Long enough that the stalled download can't end as a timeout before the test stops it.
    MyWebClient::timeout = 1h;
    SetFault("b.u", [](Reply& reply) { reply = {.body = reply.body, .piece = 1, .pause = 1h}; });
    ASSERT_EQ(Run(BaseNode::RequireLocalVersion()), None);

    const auto updater = UpdaterThread::Get();
    // The test itself must call OnUpdate on each try, or nothing on this side would react to the
    // network and to the worker.
    const auto pumpUntil = [&](const std::function<bool()>& condition) {
        const auto step = [&] {
            updater->OnUpdate();
            return condition();
        };
        return Testing::WaitUntil(step, Testing::FrameSeconds);
    };
    updater->Begin(3, [](auto) { ADD_FAILURE() << "a stopped run doesn't complete"; });
    ASSERT_TRUE(pumpUntil([&] { return faulty->Requests().size() == 3; }));

    Device::Facts().network = NetworkKind::Carrier;
    ASSERT_TRUE(pumpUntil(UpdaterTip::IsShow));
    EXPECT_EQ(UpdaterTip::Ins->State(), NetworkNotStable);
    Device::Facts().network = NetworkKind::Local;
    // Nobody clicks: back on the local network, the question must go away by itself.
    ASSERT_TRUE(pumpUntil([] { return !UpdaterTip::IsShow(); }));

    // Has to return although the transfer is stalled for an hour, and must leave no part of b.u in
    // its place.
    updater->Destroy();
    EXPECT_EQ(Stored("b.u"), "missing");
}

TEST_F(Patching, APackIsWrittenInStepsWhileTheMoviePlays) {
    // Long enough for several steps, while the movie's bundle fits into one write.
    const std::string big(300'000, 'b');
    options.packType = EPackType::Login;
    Publish({{"big.u", big}, {"logo__mp4.u", "movie"}});
    InstallPackage();
    ConnectToNginx(Kind::Threaded);
    Game::App::isInited = true;
    Scene::LoadNow("Entry");
    Entry::Ins->SetMovePlaying(true);

    ASSERT_EQ(Run(BaseNode::RequireLocalVersion()), None);
    UpdaterThread::Get()->Begin(0, {});
    ASSERT_TRUE(Testing::WaitUntil(UpdaterDB::IsUnpacked));
    EXPECT_EQ(Stored("big.u"), big);
    EXPECT_EQ(Stored("logo.mp4"), "movie");
}

TEST_F(Patching, ASoundStepWaitsForAnotherOneUntilThatHasStalled) {
    ConnectToFaultyServer(Kind::PerFrame);
    BundleWwise::IsUseBundleWwise = true;
    Testing::AllowError("wwisedata");
    // Pretends that another step is running. Nothing else will clear the flag, so the new step
    // must give up waiting by itself and leave the flag down.
    Updater::isUnpackingWwise = true;
    const RoutineHandle step = Start(Updater::EnumPersistenceWwiseByBundle(std::nullopt, false, false));

    Testing::StepSeconds(29);
    EXPECT_FALSE(step.Done());
    ASSERT_TRUE(Testing::WaitUntil([&] { return step.Done(); }, Testing::FrameSeconds));
    EXPECT_FALSE(Updater::isUnpackingWwise);
}

TEST_F(Patching, CopiesEverySecondBundleOutOfThePackage) {
    ConnectToFaultyServer(Kind::PerFrame);
    Path::SetFolders({.app = shipped + "app"});
    const std::string packaged = Path::AppFolder() + "/StreamingAssets/";
    Folder::Create(packaged + "ui");
    // Each file holds its own name, so a mix-up would show.
    for (const char* name : {"a.u", "ui/b.u", "c.u"}) File::Write(packaged + name, name);

    const Ref<Updater> updater = Scene::New("UpdateProxy")->Add<Updater>();
    // Begins at index 1 and goes on by 2, so it takes ui/b.u and lost.u and leaves a.u and c.u.
    ASSERT_EQ(Run(updater->UnpackBundle({"a.u", "ui/b.u", "c.u", "lost.u"}, /*start=*/1, /*len=*/2)), None);
    Testing::ExpectError("lost.u ... [Failed]");
    EXPECT_EQ(Stored("ui/b.u"), "ui/b.u");
    EXPECT_EQ(Stored("a.u") + Stored("c.u"), "missingmissing");
    EXPECT_EQ(Updater::curBundles, 2);
    // 2 of the 4 names are done, the one that failed included.
    EXPECT_EQ(Updater::progress, 0.5f);
}

TEST_F(Patching, TheIntroComesFirst) {
    Publish({{"a.u", "old"}});
    InstallPackage();
    Publish({{"a.u", "new"}, {"introduce/intro_pic1.u", "one"}, {"introduce/intro_pic2.u", "two"}});
    Folder::Create(serverBundles + "Raw");
    File::Write(serverBundles + "Raw/intro.mp4", "movie");
    // By line: PVVersion 4, sound 1200, and the button at 0.25 and 0.75. The blanks around 1200
    // must do no harm.
    File::Write(serverBundles + "Raw/pv_sound.txt", "4\n 1200 \n0.25\n0.75");
    // The files in Raw came after Publish, so the list has to be signed again to cover them.
    Sign();
    ConnectToNginx(Kind::Threaded);
    EXPECT_EQ(UpdaterIntroduce::lstFiles().size(), 15);
    EXPECT_EQ(UpdaterIntroduce::GetPvSoundId(), 1079);
    EXPECT_FALSE(UpdaterIntroduce::HasMovieDownloadEnd());

    ASSERT_EQ(Run(UpdaterIntroduce::DownloadIntroJson()), None);
    ASSERT_EQ(Patch(), None);
    std::vector<std::string> files = TakeRequests();
    files.erase(files.begin(), std::ranges::find(files, "pv_sound.txt"));
    EXPECT_THAT(files, ElementsAre("pv_sound.txt", "intro.mp4", "intro_pic1.u", "intro_pic2.u", "a.u"));
    EXPECT_TRUE(UpdaterIntroduce::HasMovieDownloadEnd());
    EXPECT_TRUE(UpdaterIntroduce::HasPicDownload());
    EXPECT_EQ(UpdaterIntroduce::GetPvSoundId(), 1200);
    EXPECT_EQ(UpdaterIntroduce::GetBtnPosition(), Vec2(0.25f, 0.75f));
    EXPECT_EQ(UpdaterIntroduce::PVVersion, 4);

    // With the movie and one picture gone, Start must fetch both again without a run of the
    // patcher.
    File::Delete(Dir::storage() + "Raw/intro.mp4");
    File::Delete(Dir::storage() + "introduce/intro_pic2.u");
    bool hasEnded = false;
    ASSERT_EQ(Run(UpdaterIntroduce::Start([&] { hasEnded = true; })), None);
    EXPECT_TRUE(hasEnded);
    EXPECT_EQ(Stored("Raw/intro.mp4") + Stored("introduce/intro_pic2.u"), "movietwo") << "on the main thread";
}
} // namespace
