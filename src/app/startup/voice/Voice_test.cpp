// Sound banks in the bundles of an old-style package: their unpacking, and the download of voice packs.
#include "app/devtools/build/ContentFolder.h"
#include "app/localserver/PatchServer.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/versions/BaseNode.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/voice/BundleWwise.h"
#include "app/startup/voice/LuaWwiseUpdate.h"
#include "core/events/EventName.h"
#include "engine/bundle/Bundle.h"
#include "engine/bundle/BundleFile.h"
#include "engine/device/Device.h"
#include "engine/io/Settings.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/text/Json.h"
#include "engine/ui/Controls.h"
#include "game/config/settings/Localization.h"
#include "game/package/Dir.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/RunState.h"
#include "testing/FullDisk.h"
#include "testing/Kills.h"
#include "testing/Nginx.h"
#include "testing/PatchTest.h"
#include "testing/TestServer.h"
#include <random>

namespace {
using namespace Engine;
using namespace Game;
using namespace std::chrono_literals;
using namespace testing;
using Names = BundleWwise::Names;
using Reply = TestServer::Reply;
using Voices = LuaWwiseUpdate;

const std::string BankFolder = "AutoAudio/Windows/";
// Both packs need "Jp/Both", and the first lists "Jp/Mia" twice, so the two together make three
// downloads. "Music" belongs to no pack.
constexpr std::string_view Packs = R"({"buildId": 3, "dicInfo": {
    "1": {"id": 1, "paths": ["Jp/Mia", "Jp/Both", "Jp/Mia"], "audition": "Play_Mia", "isNewAsset": true},
    "2": {"id": 2, "paths": ["Jp/Both", "Jp/Rin Two"]}}})";

// Each test starts with an installed package and a storage that holds the record's bundle and the
// music, but no voices. Tests of the unpacking add bundles by hand; the others let the downloader
// fetch them from a local server.
class VoiceTest : public Testing::PatchTest {
  protected:
    // Publishes and installs a release whose music is shipped and whose voices are optional.
    VoiceTest() {
        // This is static and one test turns it off, so it is set anew for each.
        BundleWwise::IsUseBundleWwise = true;
        AddFile("Setting/Audio/SoundBatchUpdate.json", Packs);
        BundleWwise::Write(source + "/Setting/Audio/SoundBatchUpdate.json", Text::BytesOf(Packs), /*checkDir=*/true);
        // The default seed gives the same bytes on each run. Random bytes hardly shrink when
        // packed, which suits the tests that cut a reply after 1000 bytes or change its byte 5000.
        std::mt19937 chance;
        for (auto& [name, text] : banks) {
            // Passed by reference, so that the generator moves on. A copy would start each bank
            // with the same bytes.
            std::ranges::generate(text, std::ref(chance));
            BundleWwise::Write(source + "/" + BankFolder + name + ".json", Text::BytesOf(text), /*checkDir=*/true);
        }

        release.version = 1;
        release.AddSoundBundles(ContentFolder(source));
        OldStyle::Write(release, shipped, serverRoot);
        Sign();
        Install();
    }

    void Install() {
        // Starts from an empty storage, because the kill test calls this again to set everything
        // back.
        Folder::Delete(Dir::storage());
        InstallPackage();
        // The storage gets the server's manifest and signature, as if an update had finished.
        File::Copy(serverBundles + "version.data", Dir::storage() + "remoteversion.data");
        File::Copy(serverBundles + "bundles.signed", Dir::storage() + "bundles.signed");
        Download(BundleWwise::GetRecordPathBundleName());
        Download("wwisedata/music.u");
    }

    // Copies straight from the server's folder, without the downloader or a request.
    void Download(const std::string& name) const {
        BundleWwise::Write(Dir::storage() + name, File::ReadBytes(serverBundles + name), /*checkDir=*/true);
    }

    // Such a bundle is in no manifest. It is unpacked all the same, since SoundBundle checks for
    // outdated files just in the package.
    static void StoreBundle(const std::string& name, const std::string& asset, std::string_view text) {
        BundleWriter writer(name);
        writer.Add(asset, Text::BytesOf(text));
        File::Write(Dir::storage() + name, writer.Finish());
    }

    // The script notes the events and the opening of the download screen in `heard`, in the order
    // in which they come. It has to run before the downloader is created again, or early ones
    // would be missed.
    void StartGame(const std::string& address) {
        Connect(address, UpdaterKind::PerFrame);
        RunLua(R"(
            heard = ''
            AudioLogic = {OnOpenVoiceDownloadSmall = function() heard = heard .. 'screen ' end}
            for _, name in ipairs({'DownloadAllComplete', 'AllComplete'}) do
                Game.GlobalEvent.AddLuaEvent(Game.eEventName['OnWwiseUpdate_' .. name], function() heard = heard .. name .. ' ' end)
            end
        )");
        Restart();
    }

    // The question in the loop creates the new downloader. Until it has read its packs, pack 1 is
    // unknown and has 0 bytes.
    static void Restart() {
        BatchUpdate::Destroy();
        ASSERT_TRUE(Testing::WaitUntil([] { return Voices::GetTotalBytes(1) > 0; }));
    }

    // Both are asked, as the unpacking can go on after the last download.
    static bool WaitForTheEnd() {
        const auto isIdle = [] { return !Voices::IsDownloading() && !Voices::IsUnpacking(); };
        return Testing::WaitUntil(isIdle, Testing::FrameSeconds);
    }

    // Sets the bundle root itself, so tests needn't give one.
    static void Unpack(BundleWwise::UnpackOptions options) {
        options.bundleRoot = BundleWwise::Url(Dir::storage());
        const RoutineHandle run = Start(BundleWwise::EnumDownloadAndPersistenceWwiseByBundle(std::move(options)));
        ASSERT_TRUE(Testing::StepUntil([&] { return run.Done(); }));
    }

    // An absent file reads as "missing", which equals no bank, so this compares presence and
    // content at once.
    bool HasBank(const std::string& name) const { return Stored(BankFolder + name + ".json") == banks.at(name); }

    static Names Recorded() {
        Names keys;
        const Json::Node record = Json::Parse(Stored(BankFolder + "RecordPath.json"));
        for (const auto& [key, value] : record["path"].Fields()) keys.push_back(key);
        return keys;
    }

    const std::string source = served + "../source";
    // The constructor replaces the blanks, so just the lengths count here. "Jp/Mia" is by far the
    // largest, for the test with the full disk.
    Files banks{{"Jp/Both", std::string(2'000, ' ')},
                {"Jp/Mia", std::string(90'000, ' ')},
                {"Jp/Rin Two", std::string(3'000, ' ')},
                {"Music", std::string(1'000, ' ')}};
};

TEST_F(VoiceTest, UnpacksWhatIsThereAndWantedOnce) {
    Download("wwisedata/jp/both.u");
    // Music is wanted and there, Mia is wanted but absent, and Both is there but not wanted. The
    // odd case of the first name must make no difference.
    Unpack({.isRemoveUpdateFile = true, .bundleNames = Names{"WwiseData/Music.u", "wwisedata/jp/mia.u"}});
    EXPECT_THAT(Recorded(), ElementsAre("Music"));
    EXPECT_TRUE(HasBank("Music"));
    EXPECT_EQ(Stored("wwisedata/music.u"), "missing");

    Unpack({});
    const std::string record = Dir::storage() + BankFolder + "RecordPath.json";
    // Mia and Rin Two are still absent, so WriteRecord builds its content again, finds it equal to
    // the file and leaves that alone.
    const auto written = File::LastWrite(record);
    Unpack({});
    EXPECT_EQ(File::LastWrite(record), written) << "nothing has changed";

    for (auto name : {"wwisedata/jp/mia.u", "wwisedata/jp/rin two.u"}) Download(name);
    Unpack({});
    EXPECT_THAT(Recorded(), SizeIs(banks.size()));
    EXPECT_NE(Stored("wwisedata/jp/both.u"), "missing");

    std::vector<float> progress;
    // With no entry to unpack, the values are those of the preparation and the end.
    Unpack({.progressCall = [&](float value, bool) { progress.push_back(value); }});
    EXPECT_THAT(progress, ElementsAre(0.1f, 0.12f, 0.14f, 0.16f, 0.18f, 1.0f));

    // The record still lists Mia, so the comparison has to look for the file itself.
    File::Delete(Dir::storage() + BankFolder + "Jp/Mia.json");
    Unpack({});
    EXPECT_TRUE(HasBank("Jp/Mia")) << "a lost bank is unpacked again";
    // Each SoundBundle must have closed its bundle, on the paths without a bank too.
    EXPECT_THAT(Bundle::AllOpen(), IsEmpty());
}

TEST_F(VoiceTest, ThePackagesOldBanksDontReplaceThePatchedOnes) {
    // Unpacks the patched music and deletes its bundle, so that later the package's is the one to
    // be found.
    Unpack({.isRemoveUpdateFile = true});
    Path::SetFolders({.data = Path::DataFolder(), .app = served + "../app", .package = served + "../app"});
    // Its hash differs from the one in the stored manifest, which makes it outdated.
    BundleWwise::Write(Dir::GetStreamingAssetsPath() + "wwisedata/music.u", Text::BytesOf("the package's own"),
                       /*checkDir=*/true);
    // Without the local record every entry is due again, the music included.
    File::Delete(Dir::storage() + BankFolder + "RecordPath.json");

    Unpack({.isRemoveUpdateFile = true});
    EXPECT_TRUE(HasBank("Music"));
    EXPECT_THAT(Recorded(), IsEmpty()) << "so the next version check fetches them";

    const Testing::Nginx server(served);
    Connect(server.Address(), UpdaterKind::PerFrame);
    auto manifest = StoredManifest();
    // The manifest claims that the music is up to date, so the check has to notice that the file
    // is gone and count its bytes as a download.
    manifest->GetBundleNode("wwisedata/music.u")->updated = true;
    manifest->buildVersion = 1;
    ASSERT_TRUE(manifest->SaveToStorage());
    ASSERT_EQ(Check(), UpdaterErrorCode::None);
    EXPECT_GE(found.bytes, manifest->abinfo["wwisedata/music.u"].size);
    Testing::ExpectError("failed to checkFileStatus: wwisedata/music.u");
}

TEST_F(VoiceTest, AFullDiskEndsTheUnpackingAndKeepsTheBundles) {
    Testing::ExpectError("Mia.json Failed.");
    for (auto name : {"wwisedata/jp/both.u", "wwisedata/jp/mia.u"}) Download(name);
    const auto failed = std::make_shared<Names>();
    {
        // Entries go in the order of their keys: Both fits with 2,000 bytes, Mia with 90,000
        // doesn't and ends the run before Rin Two and Music. The block gives the room back before
        // the next run.
        const Testing::FullDisk full(50'000);
        Unpack({.isRemoveUpdateFile = true, .writeFailFiles = failed});
    }
    EXPECT_THAT(*failed, ElementsAre("Jp/Mia"));
    EXPECT_THAT(Recorded(), ElementsAre("Jp/Both"));

    // This works because the failed run kept the bundles of the entries that it didn't record.
    Unpack({});
    EXPECT_TRUE(HasBank("Jp/Mia") && HasBank("Music"));

    StartServices();
    const RoutineHandle box = Start(BundleWwise::EnumUnpackFailInfoTip());
    // One second before its time is up the box must still be there, and one second after it must
    // be gone.
    Testing::StepSeconds(BundleWwise::unpackFailCloseTipTimeInv - 1);
    EXPECT_TRUE(MessageBox::IsDialogShow());
    Testing::StepSeconds(2);
    EXPECT_TRUE(box.Done() && !MessageBox::IsDialogShow());
}

TEST_F(VoiceTest, RecordsNoEntryThatLacksAFileOrLeadsOutside) {
    Testing::ExpectError("assetbundle error. abName:../out");
    // "half" lacks its second file and "out" has a name that leads outside. "../../up" would have
    // its bundle outside, and "bare" has neither bundle nor depends. "whole" shows that the run
    // goes on after all of them.
    StoreBundle("wwisedata/half.u", "r/a.bytes", "a");
    StoreBundle("wwisedata/out.u", "r/../out.bytes", "out");
    StoreBundle("wwisedata/whole.u", "r/c.bytes", "c");
    StoreBundle(BundleWwise::GetRecordPathBundleName(), "record.bytes", R"({"root": "R\\",
        "path": {"half": "1", "out": "1", "../../up": "1", "bare": "1", "whole": "1"},
        "wwiseInfos": {"half": {"depends": ["a", "b"]}, "out": {"depends": ["../out"]}, "whole": {"depends": ["C"]}}})");

    Unpack({});
    EXPECT_THAT(Recorded(), ElementsAre("whole"));
    EXPECT_EQ(Stored(BankFolder + "C"), "c");
    // "../out" would land here, one level above the bank folder.
    EXPECT_EQ(Stored("AutoAudio/out"), "missing");
}

TEST_F(VoiceTest, ALongUnpackingFreesItsBundlesOnTheWay) {
    // One byte more than the 64 MiB that may wait for deletion, and less than the 80 MiB of a
    // stage. The flush after this entry is thus due to the first limit.
    StoreBundle("wwisedata/long.u", "a.bytes", std::string((64 << 20) + 1, 'a'));
    StoreBundle("wwisedata/next.u", "b.bytes", "b");
    StoreBundle(BundleWwise::GetRecordPathBundleName(), "record.bytes", R"({"path": {"long": "1", "next": "1"},
        "wwiseInfos": {"long": {"depends": ["a"]}, "next": {"depends": ["b"]}}})");

    Names recordedWhenFreed;
    // Keeps what the record lists at the first report after the bundle is gone. If the deletion
    // came before the record, "long" would be absent from it.
    const auto watch = [&](float, bool) {
        if (recordedWhenFreed.empty() && !File::Exists(Dir::storage() + "wwisedata/long.u"))
            recordedWhenFreed = Recorded();
    };
    Unpack({.isRemoveUpdateFile = true, .progressCall = watch});
    EXPECT_THAT(recordedWhenFreed, ElementsAre("long"));
    EXPECT_THAT(Recorded(), ElementsAre("long", "next"));
}

TEST_F(VoiceTest, DownloadsASharedFileOnceAndRemembersIt) {
    Testing::Nginx server(served);
    StartGame(server.Address());
    // The second callback was never added, so its removal must leave the first one in place.
    RunLua(R"(
        Voices = Game.LuaWwiseUpdate
        Voices.SetProgressCallback(true, function(id, done, total) if id == 2 then reported = total end end)
        Voices.SetProgressCallback(false, function() end)
        Voices.AddToDownloadlist(1)
        Voices.AddToDownloadlist(2)
    )");
    EXPECT_EQ(Settings::GetText("WwiseDownloadingIds"), "1|2");
    ASSERT_TRUE(WaitForTheEnd());

    // One request each for Mia, Both and Rin Two, although the packs list five paths.
    EXPECT_THAT(server.TakeRequests(), SizeIs(3));
    EXPECT_TRUE(HasBank("Jp/Mia") && HasBank("Jp/Both") && HasBank("Jp/Rin Two"));
    EXPECT_EQ(Eval("heard"), "DownloadAllComplete AllComplete ");
    EXPECT_EQ(Settings::GetText("WwiseDownloadingIds"), "");

    // Asked through scripts, so that the registration of the class is covered too. Pack 99 doesn't
    // exist and has to count as complete and empty.
    const std::pair<std::string, std::string> cases[] = {
        {"reported == Voices.GetTotalBytes(2)", "true"},
        {"Voices.GetDownloadedBytes(1) == Voices.GetInfo(1).totalBytes", "true"},
        {"Voices.GetDownloadCompletedSize() == Voices.GetDownloadingTotalSize()", "true"},
        {"Voices.IsCompleted(1) and Voices.IsCompleted(99) and Voices.IsCompletedAll()", "true"},
        {"Voices.IsDownloading() or Voices.IsDownloading(1) or Voices.HaveDownloadable()", "false"},
        {"Voices.IsPause(1) and Voices.IsNewAsset(1) and Voices.HaveNewAsset()", "true"},
        {"Voices.GetAuditionEvent(1) .. Voices.GetAuditionEvent(99)", "Play_Mia"},
        {"Voices.GetInfo(99)", "nil"},
        {"Voices.Is3G4G()", "false"},
    };
    for (const auto& [expression, result] : cases)
        EXPECT_EQ(Eval("tostring(" + expression + ")"), result) << expression;

    // The manifest takes up the new bundles some time after the download, and the restart must not
    // come before that.
    ASSERT_TRUE(Testing::WaitUntil([] { return StoredManifest()->GetBundleHash("wwisedata/jp/mia.u") != "0"; }));
    Restart();
    EXPECT_TRUE(Voices::IsCompletedAll());
    EXPECT_EQ(Settings::GetInt("WwiseBuildId"), 3);
}

TEST_F(VoiceTest, APausedListOutlivesTheDownloaderAndCanLoseAPack) {
    Testing::Nginx server(served);
    StartGame(server.Address());
    // Both packs share "Jp/Both", so the removal of the first must not take that file from the
    // second.
    Voices::AddToDownloadlist(1);
    Voices::AddToDownloadlist(2);
    Voices::SetPauseDownload(true);
    EXPECT_TRUE(Voices::IsPause(1) && !Voices::IsDownloading());

    Restart();
    // A paused list that is found at the start opens the download screen instead of going on by
    // itself.
    EXPECT_EQ(Eval("heard"), "screen ");
    Voices::RemoveFromDownloadlist(1);
    Voices::SetPauseDownload(false);
    ASSERT_TRUE(WaitForTheEnd());
    EXPECT_TRUE(HasBank("Jp/Both") && HasBank("Jp/Rin Two"));
    EXPECT_FALSE(HasBank("Jp/Mia") || Voices::IsCompleted(1));
}

TEST_F(VoiceTest, WaitsLongerAfterEachFaultAndStoresOnlyTheSignedFile) {
    Testing::ExpectError("wwise download error: wwisedata/jp/mia.u---");
    // A missing file, a connection cut short, a wrong length and a single changed bit. The fifth
    // request gets the true file.
    static constexpr void (*faults[])(Reply&) = {
        [](Reply& reply) { reply.status = 404; },
        [](Reply& reply) { reply.cutAfter = 1000; },
        [](Reply& reply) { reply.length = 1000; },
        [](Reply& reply) { reply.body[5000] ^= 1; },
    };
    std::atomic<std::size_t> asked = 0;
    const TestServer server([&](const TestServer::Request& request) {
        Reply reply = PatchServer::FileReply(served, request);
        // The count goes up for Mia's bundle alone, since the path is tested first; the other file
        // comes without faults.
        if (request.path.ends_with("mia.u") && asked++ < std::size(faults)) faults[asked - 1](reply);
        return reply;
    });
    StartGame(server.Address());
    Voices::AddToDownloadlist(1);

    // The entry of the file holds a request while one runs and is null during a pause.
    const auto isRequested = [] { return bool(Voices::GetInfo(1)->dicWaitPath.Get("wwisedata/jp/mia.u")); };
    ASSERT_TRUE(Testing::WaitUntil(isRequested));
    // The pause doubles after each fault. Each is tested 0.1 seconds before and 0.1 seconds after
    // its end.
    for (const float pause : {0.25f, 0.5f, 1.0f, 2.0f}) {
        ASSERT_TRUE(Testing::WaitUntil(std::not_fn(isRequested)));
        EXPECT_EQ(Stored("wwisedata/jp/mia.u"), "missing");
        Testing::StepFrames(1, pause - 0.1);
        EXPECT_FALSE(isRequested()) << pause;
        Testing::StepFrames(1, 0.2);
        EXPECT_TRUE(isRequested()) << pause;
    }
    ASSERT_TRUE(WaitForTheEnd());
    EXPECT_TRUE(HasBank("Jp/Mia"));
}

TEST_F(VoiceTest, TellsThePlayerOnceOfAFailingDownloadAndOfAFailedUnpacking) {
    Testing::ExpectError("wwise download error");
    Testing::ExpectError("Mia.json Failed.");
    constexpr int Failures = 8;
    std::atomic<int> asked = 0;
    const TestServer server([&](const TestServer::Request& request) {
        return ++asked <= Failures ? Reply{.status = 500} : PatchServer::FileReply(served, request);
    });
    // A folder in the place of the bank makes its write fail, so the unpacking fails after a good
    // download.
    Folder::Create(Dir::storage() + BankFolder + "Jp/Mia.json/in the way");
    StartServices();
    StartGame(server.Address());
    RunState::isAutoTest = true;
    RunLua("toasts = ''  AutoTest = {OnDisplaySimple = function(text) toasts = toasts .. text end}");
    Voices::AddToDownloadlist(1);

    // Frames of half a second get through the growing pauses sooner.
    ASSERT_TRUE(Testing::WaitUntil([&] { return asked > Failures; }, /*frameSeconds=*/0.5));
    // Eight requests have failed by now, but the text is there just once.
    EXPECT_EQ(Eval("toasts"), TipLoad::Get("Tip19"));
    ASSERT_TRUE(WaitForTheEnd());
    Testing::StepSeconds(2);
    EXPECT_THAT(Eval("toasts"), EndsWith(Localization::Get("ui.wwiseparse.fail")));
}

TEST_F(VoiceTest, TheOtherRoutineRunsSeveralRequestsAtOnce) {
    const Testing::Nginx server(served);
    StartGame(server.Address());
    Voices::AddToDownloadlist(1);
    // Paused while the routine and the number of requests are changed, so that the new values hold
    // from the next start on.
    Voices::SetPauseDownload(true);
    BatchUpdate::DownloadFunction = "EnumOriginDownload";
    BatchUpdate::Get()->concurrentNumber = 2;

    Voices::SetPauseDownload(false);
    // Mia is listed twice but waits once, so there are two files, each with a request of its own
    // right after the pause.
    EXPECT_THAT(Voices::GetInfo(1)->dicWaitPath, ElementsAre(Pair(_, NotNull()), Pair(_, NotNull())));
    ASSERT_TRUE(WaitForTheEnd());
    EXPECT_TRUE(HasBank("Jp/Mia") && HasBank("Jp/Both"));
}

TEST_F(VoiceTest, AsksOnlyBeforeItUsesMobileData) {
    StartServices();
    std::vector<bool> answers;
    const auto check = [&](NetworkKind network) {
        Device::Facts().network = network;
        Start(BatchUpdate::EnumCheckNetwork([&](bool goesOn) { answers.push_back(goesOn); }));
        Testing::StepFrames();
    };
    // Goes on without a question, which gives the first answer, true.
    check(NetworkKind::Local);
    EXPECT_FALSE(MessageBox::IsDialogShow());

    // The first button declines and the second agrees.
    for (const std::string button : {"BtnOpt1", "BtnOpt2"}) {
        check(NetworkKind::Carrier);
        ASSERT_TRUE(MessageBox::IsDialogShow());
        Scene::Find("PanelBox/ImgBG/PnlOptions/" + button)->Get<Button>()->Click();
        Testing::StepFrames();
    }
    EXPECT_THAT(answers, ElementsAre(true, false, true));
}

TEST_F(VoiceTest, SwitchesTheIgnoreFlagWithoutADownloaderOnTheServer) {
    // On the room server Downloader() returns null, so the list call below does nothing but log.
    App::SetServer(true);
    UpdaterDB::Initialize();
    RunLua(R"(
        Game.LuaWwiseUpdate.AddToDownloadlist(1)
        Game.LuaWwiseUpdate.SetIgnoreUpdateFlag(true, function(isWritten) written = isWritten end)
        Game.LuaWwiseUpdate.SetIgnoreUpdateFlag(true)
    )");
    EXPECT_TRUE(Eval<bool>("written and Game.LuaWwiseUpdate.IsCompletedAll()"));
    EXPECT_TRUE(UpdaterDB::IsIgnoreUpdateFlag());
    // Setting the flag has put the stored version one below the release, here to 0.
    EXPECT_EQ(StoredManifest()->buildVersion, release.version - 1);
    EXPECT_FALSE(Scene::Find("VoiceUpdate"));
}

TEST_F(VoiceTest, CountsPacksOfMoreThanTwoGiB) {
    BundleWwise::IsUseBundleWwise = false;
    constexpr std::int64_t FourGiB = std::int64_t{1} << 32;
    // Cut to 32 bits, 2^32 + 5 is 5, the same as the bytes that are done, and the pack would
    // wrongly seem complete.
    BatchUpdate::Get()->config.dicInfo[1].reset(
        new BatchUpdate::Info{.totalBytes = FourGiB + 5, .completedFilesBytes = 5});
    EXPECT_EQ(Voices::GetTotalBytes(1), std::numeric_limits<int>::max());
    EXPECT_FALSE(Voices::IsCompleted(1));
}

// After a kill at any point the storage must be usable, and the same steps run again must finish
// the work.
TEST_F(VoiceTest, TheNextStartGoesOnAfterAKill) {
    const Testing::Nginx server(served);
    const auto download = [&] {
        StartGame(server.Address());
        for (const int id : {1, 2}) Voices::AddToDownloadlist(id);
        return WaitForTheEnd();
    };
    const auto expectWhole = [&] {
        // A bank is either absent or complete, never half written. The stored manifest must
        // likewise keep all its bundles.
        for (const auto& [name, text] : banks) EXPECT_THAT(Stored(BankFolder + name + ".json"), AnyOf("missing", text));
        EXPECT_EQ(StoredManifest()->abinfo.Count(), std::ssize(release.bundles));
    };
    const auto expectDone = [&] {
        for (const auto& [name, text] : banks) EXPECT_TRUE(HasBank(name)) << name;
        EXPECT_THAT(Recorded(), SizeIs(banks.size()));
    };
    Testing::KillAtRandom({[&] { Install(); }, download, expectWhole, expectDone});
}
} // namespace
