// A new-style package with its patch server: the version check, the update pass, and stages in the background.
#include "app/devtools/build/ContentFolder.h"
#include "app/devtools/build/NewStyle.h"
#include "app/localserver/PatchServer.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/bundles/BuildBundleDownload.h"
#include "app/startup/bundles/BuildBundleDownloadMgr.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/bundles/BuildBundleUpdater.h"
#include "app/startup/patcher/MyWebClient.h"
#include "app/startup/patcher/Progress.h"
#include "engine/io/File.h"
#include "engine/text/Json.h"
#include "game/config/records/Levels.h"
#include "game/config/settings/Localization.h"
#include "game/package/Dir.h"
#include "game/ui/dialogs/Loading.h"
#include "game/utils/RunState.h"
#include "testing/FullDisk.h"
#include "testing/Kills.h"
#include "testing/Nginx.h"
#include "testing/PatchTest.h"
#include "testing/TestServer.h"
#include <random>
#include <thread>

namespace {
using namespace Engine;
using namespace Game;
using namespace Game::Update;
using namespace std::chrono_literals;
using namespace testing;
using EState = BuildBundleDownloadMgr::EState;
using Reply = TestServer::Reply;

constexpr auto NoQuestion = UpdaterErrorCode::None;
constexpr auto DownloadFailed = UpdaterErrorCode::DownloadFailed;
const std::string Bank = "AutoAudio/Windows/Music.json";

// What a network can do to a bundle of 100 KB. The last one stalls.
constexpr void (*Faults[])(Reply&) = {
    [](Reply& reply) { reply.status = 500; },
    [](Reply& reply) { reply.cutAfter = 1000; },
    [](Reply& reply) { reply.length = 1000; },
    [](Reply& reply) { reply.body += reply.body; },
    [](Reply& reply) { reply.body[5000] ^= 1; },
    [](Reply& reply) { reply = {.body = reply.body, .piece = 10, .pause = 1h}; },
};

class NewStyleTest : public Testing::PatchTest {
  protected:
    // Installs the release "one". Its "stage1" has the scripts, the pictures and the sound; "stage2" is the arena.
    NewStyleTest() {
        Publish("one");
        File::Move(shipped, installed);
        Install();
    }

    void Write(const std::string& name, std::string_view text) const {
        Folder::Create(Path::FolderOf(source + name));
        File::Write(source + name, text);
    }

    // Makes a release in which every file differs by `mark`, and which has a bundle more.
    void Publish(const std::string& mark) {
        std::string noise(100'000, ' ');
        std::ranges::generate(noise, std::mt19937(release.version));
        Write("Resources/Big/noise.bytes", noise);
        Write("Resources/" + mark + "/new.bytes", mark);
        Write("Lua/Main.lua", "return '" + mark + "'");
        Write("Scenes/Arena.scene", R"([{"name": ")" + mark + R"("}])");
        Write("Build/StageOne.txt", "arena\n");
        Write(Bank, mark);

        const ContentFolder content(source.substr(0, source.size() - 1));
        release = Release::Of(content, release.version + 1);
        Folder::Delete(serverRoot);
        NewStyle::Write(release, content, shipped, serverRoot);
        File::Write(serverBundles + "stages.json",
                    R"({"sceneLoadDatas": {"stage1": ["common", "audio"], "stage2": ["arena"]}})");
        Sign();
    }

    // Leaves the data folder as after the first run, in which the player has asked for `stage1` so.
    void Install(EState stage1 = EState::Complete) const {
        Folder::Delete(Dir::storage());
        Folder::Create(BuildBundleDef::Storage());
        for (const std::string& file : BuildBundleMgr::ConstFiles)
            File::Copy(installed + Path::NameOf(file), Dir::storage() + file);
        File::Write(BuildBundleDownloadMgr::FullPath(),
                    Text::Format(R"({{"stages": [{{"state": {0}, "stageName": "stage1"}}]}})", int(stage1)));
    }

    void StartGame(const std::string& address) {
        Connect(address, UpdaterKind::PerFrame);
        PackageInfo::Instance->isNewPack = true;
        Restart();
    }

    void Restart() {
        mgr = EntryMgr::Ins->buildBundleMgr = BuildBundleMgr::Create();
        mgr->Init();
    }

    UpdaterErrorCode Check() { return Run(mgr->DownloadVersionFile()); }

    static Routine UpdatePass(std::shared_ptr<BuildBundleMgr> mgr) {
        bool isOver = false;
        mgr->Clear();
        mgr->Init();
        mgr->bundleUpdater->CheckUpdate([&] { isOver = true; });
        while (!isOver) co_await NextFrame();
    }

    UpdaterErrorCode Update() { return Run(UpdatePass(mgr)); }

    EState StateOf(const std::string& stage) const { return mgr->downloadMgr->FindStageByName(stage)->state; }

    bool WaitFor(const std::string& stage, EState state) const {
        return Testing::WaitUntil([&] { return StateOf(stage) == state; });
    }

    bool IsServers(const std::string& name) const {
        const std::string path = BuildBundleDef::PathOf(name);
        return File::Exists(path) && File::ReadBytes(path) == File::ReadBytes(serverBundles + name);
    }

    // Returns a server of the release that lets `spoil` change its replies for one file.
    TestServer SpoilingServer(const std::string& file, std::function<void(Reply&)> spoil) const {
        return TestServer([=, folder = served](const TestServer::Request& request) {
            Reply reply = PatchServer::FileReply(folder, request);
            if (request.path.ends_with(file)) spoil(reply);
            return reply;
        });
    }

    static std::vector<std::string> NamesAsked(Testing::Nginx& server) {
        std::vector<std::string> names = server.TakeRequests();
        for (std::string& name : names) name = Path::NameOf(name);
        return names;
    }

    static void AllowDownloadErrors() {
        for (auto text : {"download fail: ", "url=", "download error: ", "[Failed]", "invalid update state"})
            Testing::AllowError(text);
    }

    const std::string source = served + "../source/";
    const std::string installed = served + "../installed/";
    const std::string arena = "scenes/ssc_arena.u";
    std::shared_ptr<BuildBundleMgr> mgr;
};

TEST_F(NewStyleTest, PatchesTheRequestedStagesOnce) {
    Write("Resources/who? #1/new.bytes", "a name that an address would cut off");
    Publish("two");
    Testing::Nginx server(served);
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);
    ASSERT_EQ(Update(), NoQuestion);

    EXPECT_TRUE(IsServers("lua.u") && IsServers("two.u") && IsServers("big.u") && IsServers("who? #1.u"));
    EXPECT_EQ(Stored(Bank), "two");
    EXPECT_EQ(Stored("Build/" + arena), "missing") << "of a stage that the player hasn't asked for";
    EXPECT_EQ(Stored("Build/shaders.u"), "missing") << "the package's is current";
    EXPECT_EQ(mgr->GetBundleNameByPath("Assets/_Game/AssetBundle/two/new.bytes"), "two.u");
    EXPECT_EQ(BaseNode::progress().AlreadyDownload, BaseNode::progress().NeedDownload);

    (void)server.TakeRequests();
    Restart();
    ASSERT_EQ(Check(), NoQuestion);
    ASSERT_EQ(Update(), NoQuestion);
    EXPECT_THAT(NamesAsked(server), ElementsAre("bundles.signed", "version.json", "stages.json"));

    Testing::ExpectError("check crc error. file:lua.u");
    const std::string scripts = BuildBundleDef::PathOf("lua.u");
    File::Write(scripts, std::string(File::Length(scripts), 'x'));
    File::Delete(BuildBundleDef::PathOf("two.u"));
    ASSERT_EQ(Update(), NoQuestion);
    EXPECT_THAT(NamesAsked(server), ElementsAre("two.u", "lua.u"));
    EXPECT_TRUE(IsServers("lua.u"));
}

TEST_F(NewStyleTest, AsksForANewPackageOnlyWhenTheServerDoes) {
    Testing::ExpectError("version.json");
    Path::SetFolders({.app = served + "../app"});
    Folder::Create(Dir::GetStreamingAssetsPath());
    File::Move(installed, Dir::GetStreamingAssetsPath() + "Build");
    File::Write(BuildBundleDef::PathOf("version.json"), "{\"Cur");
    const PatchServer server(served);
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);
    EXPECT_FALSE(mgr->needDownloadAPK) << "the package's own version stands in for a damaged one";

    File::Write(serverBundles + "version.json", R"({"CurVersion": 9, "VersionCode": 1})");
    Sign();
    Restart();
    ASSERT_EQ(Check(), NoQuestion);
    EXPECT_TRUE(mgr->needDownloadAPK);
    EXPECT_FALSE(mgr->bundleStateAllRemote);
}

TEST_F(NewStyleTest, WithoutAReadableListTheStagesOnTheDeviceCountAsAskedFor) {
    auto states = BuildBundleMgr::LoadBundleStateAll()->lstBundleState;
    std::erase_if(states, [&](const auto& state) { return state->bundleID == arena; });
    BundleStateListSeriallizer::SaveToBinaryFile(states, BuildBundleDef::PathOf(BuildBundleDef::BundleStateName));
    const PatchServer server(served);
    StartGame(server.Address());
    for (const char* damaged : {"", "{\"stages\": [{\"sta"}) {
        File::Write(BuildBundleDownloadMgr::FullPath(), damaged);
        ASSERT_EQ(Check(), NoQuestion);
        EXPECT_EQ(StateOf("stage1"), EState::Complete);
        EXPECT_EQ(StateOf("stage2"), EState::Wait);
    }
    Testing::ExpectError("download_mgr.json");
}

TEST_F(NewStyleTest, KeepsItsTablesAndAsksOnceWhileTheCheckFails) {
    AllowDownloadErrors();
    Publish("two");
    std::atomic<bool> isForged = true;
    const auto server = SpoilingServer("bundleIds.bytes", [&](Reply& reply) {
        if (isForged) reply.body = R"({"bundles": ["evil.u"]})";
    });
    StartGame(server.Address());
    const std::string before = Stored("Build/BundleDepend.bytes");

    EXPECT_EQ(Check(), DownloadFailed);
    EXPECT_EQ(Stored("Build/BundleDepend.bytes"), before) << "the new one has come, but doesn't fit the old ids";
    isForged = false;
    EXPECT_EQ(Confirm(), NoQuestion);
    EXPECT_TRUE(IsServers("BundleDepend.bytes") && IsServers("bundleIds.bytes"));
}

TEST_F(NewStyleTest, AListThatTricklesDoesntHoldUpTheStart) {
    AllowDownloadErrors();
    const auto server =
        SpoilingServer("bundles.signed", [](Reply& reply) { reply = {.body = reply.body, .piece = 1, .pause = 50ms}; });
    StartGame(server.Address());
    MyWebClient::replyTimeout = 300ms;
    EXPECT_EQ(Check(), DownloadFailed);
}

TEST_F(NewStyleTest, UpdateAsksAfterEachFaultAndKeepsTheOldBundle) {
    AllowDownloadErrors();
    Publish("two");
    std::atomic<std::size_t> next = 0;
    const auto server = SpoilingServer("big.u", [&](Reply& reply) {
        if (next < std::size(Faults)) Faults[next](reply);
    });
    File::Write(BuildBundleDef::PathOf("big.u"), "old");
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);

    for (; next < std::size(Faults); ++next) {
        if (next == std::size(Faults) - 1) MyWebClient::timeout = 200ms;
        ASSERT_EQ(next == 0 ? Update() : Confirm(), DownloadFailed) << next;
        EXPECT_EQ(Stored("Build/big.u"), "old") << next;
    }
    MyWebClient::timeout = 1min;
    {
        const Testing::FullDisk full(50'000);
        EXPECT_EQ(Confirm(), DownloadFailed);
        EXPECT_EQ(Stored("Build/big.u"), "old");
    }
    EXPECT_EQ(Confirm(), NoQuestion);
    EXPECT_TRUE(IsServers("big.u"));
}

TEST_F(NewStyleTest, UpdateGoesOnWithAReleaseThatComesMeanwhile) {
    AllowDownloadErrors();
    Publish("two");
    const PatchServer server(served);
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);

    Publish("three");
    ASSERT_EQ(Update(), NoQuestion) << "the player needn't know";
    EXPECT_TRUE(IsServers("lua.u") && IsServers("three.u"));
    EXPECT_EQ(Stored(Bank), "three");
}

TEST_F(NewStyleTest, UpdateTellsOfANewAppThatComesMeanwhile) {
    AllowDownloadErrors();
    Testing::ExpectError("get apk url error");
    Publish("two");
    const PatchServer server(served);
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);

    Publish("three");
    File::Write(serverBundles + "version.json", R"({"VersionCode": 10124})");
    Sign();
    ASSERT_EQ(Update(), UpdaterErrorCode::GotoDownloadApk);
}

TEST_F(NewStyleTest, AStageOfAReplacedReleaseTellsThePlayerAndRestsUntilTheNextCheck) {
    AllowDownloadErrors();
    Write("AutoAudio/Windows/Long.json", std::string(300'000, 'a'));
    Publish("two");
    std::atomic<int> asked = 0;
    const auto server = SpoilingServer("audio.pack", [&](Reply&) { ++asked; });
    StartServices();
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);
    RunState::isAutoTest = true;
    RunLua("AutoTest = {OnDisplaySimple = function(text) toast = text end}");

    Publish("six"); // its sound pack has the same length, so each try brings all of it
    mgr->downloadHandler()->RunStage("stage1", mgr->GetNeedDownloadBundles({"audio.pack"}), {});
    ASSERT_TRUE(Testing::WaitUntil([&] { return Eval<bool>("toast ~= nil"); }, Testing::FrameSeconds));
    EXPECT_EQ(Eval("toast"), TipLoad::Get("Tip19"));
    std::this_thread::sleep_for(300ms);
    EXPECT_EQ(asked, 5) << "of a round of 11";

    mgr->downloadMgr->ChangeStageState("stage1", EState::Downlonding);
    ASSERT_EQ(Check(), NoQuestion);
    EXPECT_TRUE(WaitFor("stage1", EState::Verify));
    EXPECT_TRUE(IsServers("audio.pack"));
}

TEST_F(NewStyleTest, TakesABundleThatIsLargerThanTheSharedBuffer) {
    constexpr std::int64_t BankBytes = 36 << 20;
    const std::string longBank = "AutoAudio/Windows/Long.json";
    Write(longBank, std::string(BankBytes, 'a'));
    Publish("two");
    const Testing::Nginx server(served);
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);
    ASSERT_EQ(Update(), NoQuestion);
    EXPECT_EQ(File::Length(Dir::storage() + longBank), BankBytes);

    File::Delete(BuildBundleDef::PathOf("audio.pack"));
    File::Delete(Dir::storage() + longBank);
    mgr->downloadMgr->ChangeStageState("stage1", EState::Downlonding);
    ASSERT_TRUE(WaitFor("stage1", EState::Verify));
    Run(mgr->downloadMgr->OnVerify());
    EXPECT_EQ(File::Length(Dir::storage() + longBank), BankBytes) << "also in the background";
}

TEST_F(NewStyleTest, TheBackgroundWaitsForTheLoadingScreenAndOutlastsEachFault) {
    AllowDownloadErrors();
    Testing::ExpectError("big.u timeout");
    Testing::ExpectError("File too large");
    Publish("two");
    std::atomic<std::size_t> asked = 0;
    const auto server = SpoilingServer("big.u", [&](Reply& reply) {
        if (asked++ < std::size(Faults)) Faults[asked - 1](reply);
    });
    File::Write(BuildBundleDef::PathOf("big.u"), "old");
    StartServices();
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);

    bool isStored = false;
    MyWebClient::timeout = 1s;
    Loading::Show(std::make_shared<MapInfo>());
    Testing::StepFrames();
    mgr->downloadHandler()->Run(mgr->GetNeedDownloadBundles({"big.u"}),
                                [&](bool isComplete) { isStored = isComplete; });
    std::this_thread::sleep_for(300ms);
    EXPECT_EQ(asked, 0u);

    Loading::Destroy();
    ASSERT_TRUE(Testing::WaitUntil([&] { return asked >= std::size(Faults); }));
    {
        const Testing::FullDisk full(50'000);
        ASSERT_TRUE(Testing::WaitUntil([&] { return asked > std::size(Faults) + 1; }));
        EXPECT_EQ(Stored("Build/big.u"), "old");
    }
    EXPECT_TRUE(Testing::WaitUntil([&] { return isStored; }));
    EXPECT_TRUE(IsServers("big.u"));
}

TEST_F(NewStyleTest, DownloadsStagesInTurnAndQueuesADamagedOneAgain) {
    Install(EState::Wait);
    Publish("two");
    Testing::Nginx server(served);
    StartServices();
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);

    Loading::Show(std::make_shared<MapInfo>()); // which holds the download back
    Testing::StepFrames();
    const auto stages = mgr->downloadMgr;
    stages->ChangeStageState(std::vector<std::string>{"stage2", "unknown", "stage1"}, EState::Downlonding);
    EXPECT_EQ(mgr->downloadHandler()->downloadingStageName(), "stage2");
    EXPECT_EQ(stages->GetProgress(), "0.00");
    Loading::Destroy();
    ASSERT_TRUE(WaitFor("stage1", EState::Verify));
    EXPECT_EQ(StateOf("stage2"), EState::Verify);
    EXPECT_EQ(stages->GetProgress(), "100");
    EXPECT_EQ(mgr->downloadHandler()->downloadingStageName(), "");

    Testing::ExpectError("verify bundle crc error: file-lua.u");
    File::Write(BuildBundleDef::PathOf("lua.u"), "damaged");
    (void)server.TakeRequests();
    Run(stages->OnVerify());
    EXPECT_EQ(StateOf("stage2"), EState::Complete);
    EXPECT_NE(StateOf("stage1"), EState::Complete);
    EXPECT_EQ(Stored(Bank), "two");

    ASSERT_TRUE(WaitFor("stage1", EState::Verify));
    Run(stages->OnVerify());
    EXPECT_THAT(NamesAsked(server), ElementsAre("lua.u"));
    Restart();
    ASSERT_EQ(Check(), NoQuestion);
    EXPECT_EQ(StateOf("stage1"), EState::Complete);
    EXPECT_THAT(mgr->downloadMgr->GetAllNeedUpdateBundles(), IsEmpty());
}

TEST_F(NewStyleTest, TakesOverWhatHadArrivedWhenTheAppWasClosed) {
    Publish("two");
    const PatchServer server(served);
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);
    mgr->downloadMgr->ChangeStageState("stage1", EState::Downlonding);
    ASSERT_TRUE(WaitFor("stage1", EState::Verify));

    Restart();
    ASSERT_EQ(Check(), NoQuestion);
    EXPECT_TRUE(mgr->IsStageDownloadComplete("stage1"));
    EXPECT_EQ(Stored(Bank), "two");
}

TEST_F(NewStyleTest, AStageAndAVersionCheckDoNotLoseEachOther) {
    Publish("two");
    const PatchServer server(served);
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);

    const RoutineHandle check = Start(mgr->DownloadVersionFile());
    mgr->downloadMgr->ChangeStageState("stage2", EState::Downlonding); // drops the check's first file
    EXPECT_TRUE(Testing::WaitUntil([&] { return check.Done(); }));
    EXPECT_EQ(check.State(), RoutineState::Finished);
    EXPECT_TRUE(WaitFor("stage2", EState::Verify));
    EXPECT_TRUE(IsServers(arena));
}

TEST_F(NewStyleTest, AMissingFileLetsTheOthersPassUntilItIsDropped) {
    AllowDownloadErrors();
    Publish("two");
    const auto server = SpoilingServer("lua.u", [](Reply& reply) { reply.status = 404; });
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);

    std::vector<bool> ends;
    const auto download = mgr->downloadHandler();
    download->Run(mgr->GetNeedDownloadBundles({"lua.u", arena}), [&](bool isComplete) { ends.push_back(isComplete); });
    EXPECT_TRUE(Testing::WaitUntil([&] { return IsServers(arena); }));
    EXPECT_THAT(ends, IsEmpty());
    download->Destroy();
    EXPECT_THAT(ends, ElementsAre(false));

    const BundleState outside{.bundleID = "../outside.u"};
    EXPECT_THROW(download->Run({std::make_shared<BundleState>(outside)}, {}), Error);
    EXPECT_FALSE(download->IsBusy());
}

TEST_F(NewStyleTest, ScriptsSteerTheStages) {
    AllowDownloadErrors(); // the server may end before the download that a script has begun
    Publish("two");
    const PatchServer server(served);
    StartGame(server.Address());
    ASSERT_EQ(Check(), NoQuestion);
    RunLua(R"(
        mgr = Game.Utils.GetBuildBundleMgr()
        stages, State = mgr.downloadMgr, Game.Update.BuildBundleDownloadMgr.EState
        list = stages:GetAllDownloadedStages()
        waiting = Game.Update.BuildBundleDownloadMgr.Data().stages
        stages:GetDownloadSizeSync(stages.data.stages, function(name, size) last = name .. ' ' .. size end)
    )");
    Testing::StepFrames(3);

    const std::string arenaBytes = Text::Of(File::Length(serverBundles + arena));
    const std::pair<std::string, std::string> cases[] = {
        {"last", "stage2 " + arenaBytes},
        {"stages:GetStageSize(stages:FindStageByName('stage2'))", arenaBytes},
        {"stages:GetStageSize(nil)", "0"},
        {"stages:FindStageByName('stage9')", "nil"},
        {"stages:GetAllDownloadedStages()[0]", "stage1"},
        {"mgr:GetAllNeedBundles({'arena', 'unknown'})[0]", arena},
        {"#mgr:GetNeedDownloadBundles({'lua.u', 'lua.u', 'unknown.u'}, nil)", "1"},
        {"stages:GetAllNeedUpdateBundles({})[0].bundleID", "lua.u"},
        {"stages:CheckBundleValid(mgr.bundleStateAllRemote:GetBundleStateByName('lua.u'), false)",
         "verify bundle error, file not exist: lua.u"},
        {"stages:GetAllDownloadedBundles(list) and list[1]", "audio"},
        {"stages:GetStages(waiting, State.Wait) and waiting[0].stageName", "stage2"},
        {"stages:Swap(stages.data.stages, 0, 1) or stages.data.stages[0].stageName", "stage2"},
        {"stages:OnVerify(nil) ~= nil and stages:OnVerify() ~= nil", "true"},
        {"mgr:GetAllBundles({'arena'}, {}) or 'done'", "done"},
        {"mgr:IsStageDownloadComplete('stage2')", "false"},
        {"stages:ChangeStageState('stage2', State.Downlonding) or stages:getNeedDownloadBundleSize()", arenaBytes},
        {"mgr.downloadHandler.downloadingStageName", "stage2"},
        {"stages:GetStages({}, State.Complete)", "1"},
        {"stages:ChangeStageState({'stage1'}, State.None) or #stages.data.stages", "1"},
        {"Game.Update.BuildBundleMgr.ConstFiles[3]", "Build/version.json"},
        {"Game.Update.BuildBundleDownloadMgr.GetAudioRootName()", "Windows"},
    };
    for (const auto& [expression, result] : cases)
        EXPECT_EQ(Eval("tostring(" + expression + ")"), result) << expression;
}

// Kills the update pass, or the download of a stage with its verification.
class NewStyleKills : public NewStyleTest, public WithParamInterface<EState> {
  protected:
    bool PatchFrom(const std::string& address) {
        StartGame(address);
        if (Check() != NoQuestion) return false;
        if (GetParam() == EState::Complete) return Update() == NoQuestion;

        mgr->downloadMgr->ChangeStageState("stage1", EState::Downlonding);
        return WaitFor("stage1", EState::Verify) && Run(mgr->downloadMgr->OnVerify()) == NoQuestion;
    }

    void ExpectWholeFiles() const {
        for (const std::string& path : Folder::Files(BuildBundleDef::Storage(), ".u"))
            EXPECT_TRUE(IsServers(Path::NameOf(path))) << path;
        EXPECT_THAT(Stored(Bank), AnyOf("missing", "two"));
        EXPECT_TRUE(BundleStateListSeriallizer::CheckCRC(File::ReadBytes(BuildBundleDef::PathOf("BundleState.bytes"))));
        for (auto name : {"Build/version.json", "Build/bundleIds.bytes", "download_mgr.json"})
            EXPECT_TRUE(Json::Parse(Stored(name))) << name;
    }

    void ExpectServersFiles() const {
        const auto local = BuildBundleMgr::LoadBundleStateAll();
        for (auto name : {"lua.u", "big.u", "two.u", "audio.pack"}) {
            EXPECT_TRUE(IsServers(name)) << name;
            EXPECT_EQ(local->GetBundleStateByName(name)->storePos, BundleStorePos::PersistentDataPath) << name;
        }
        for (auto table : {"BundleDepend.bytes", "SceneToBundleID.bytes", "bundleIds.bytes"})
            EXPECT_TRUE(IsServers(table));
        EXPECT_EQ(Stored(Bank), "two");
    }
};

INSTANTIATE_TEST_SUITE_P(, NewStyleKills, Values(EState::Complete, EState::Wait),
                         [](const auto& test) { return test.param == EState::Complete ? "UpdatePass" : "Stage"; });

TEST_P(NewStyleKills, TheNextStartGoesOn) {
    Publish("two");
    const Testing::Nginx server(served);
    Testing::KillAtRandom({.reinstall = [&] { Install(GetParam()); },
                           .patch = [&] { return PatchFrom(server.Address()); },
                           .expectWhole = [&] { ExpectWholeFiles(); },
                           .expectDone = [&] { ExpectServersFiles(); }});
}

TEST(BuildBundleDownloadMgr, PlacesAStageByItsState) {
    // Letters are the states Downlonding, Wait, Verify, Complete and None; the capital one is the stage that is placed.
    constexpr std::string_view States = "ndwvc";
    const std::pair<std::string, std::string> cases[] = {
        {"D", "D"},       {"wvD", "Dwv"},   {"Ddwd", "dwdD"}, {"cdwW", "cdWw"}, {"wvV", "Vwv"},
        {"Vwvc", "wvVc"}, {"Cwcc", "wCcc"}, {"Cwv", "wvC"},   {"wNv", "wv"},
    };
    for (const auto& [before, after] : cases) {
        BuildBundleDownloadMgr::Stages list;
        for (const char letter : before)
            list.emplace_back(new BuildBundleDownloadMgr::Stage{EState(States.find(std::tolower(letter))), {letter}});
        BuildBundleDownloadMgr().InsertStage(list, list[before.find_first_of("NDWVC")]);

        std::string order;
        for (const auto& stage : list) order += stage->stageName;
        EXPECT_EQ(order, after) << before;
    }
}
} // namespace
