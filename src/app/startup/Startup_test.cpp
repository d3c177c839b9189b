/*
 * Checks how the app gets from its settings to a running game: patch addresses, package settings,
 * server lists, notices, permissions, signed patches, reporters and repeated starts. A test sets
 * up the device, files and settings, calls the code from C++ or through Lua, and lets frames pass
 * until an answer has come. Settings, the current map and the environment are shared objects that
 * the tests change in place, so the steps within a test build on each other and their order
 * matters. Expected errors are announced before the call that causes them.
 */
#include "app/devtools/build/Signing.h"
#include "app/localserver/LocalChannel.h"
#include "app/startup/AdjustConfig.h"
#include "app/startup/App.h"
#include "app/startup/MendrixLoader.h"
#include "app/startup/ProtoRegister.h"
#include "app/startup/SpriteLoader.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "core/events/GameEvent.h"
#include "engine/device/Device.h"
#include "engine/device/Reporting.h"
#include "engine/io/File.h"
#include "engine/scene/Scene.h"
#include "game/account/Player.h"
#include "game/account/channel/NRVSDK2.h"
#include "game/assets/Assets.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Levels.h"
#include "game/maps/Map.h"
#include "game/net/EnvirPackage.h"
#include "game/net/ServerList.h"
#include "game/net/ServerStatus.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "game/package/PermissionManager.h"
#include "game/utils/Utils.h"
#include "testing/GameTest.h"
#include "testing/TestServer.h"

using namespace Game;
using namespace Testing;
using Engine::Device, Engine::Platform, Engine::TestServer;
using testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::Not;

namespace {
struct Startup : GameTest {
    // The expression is Lua source and the expected value is its tostring text, so a missing value
    // is written as "nil" and a number as "60".
    struct Case {
        std::string expression;
        std::string expected;
    };

    static PackageInfo& Package() { return *PackageInfo::Instance; }

    // Lets frames pass until the routine is done. A failed ASSERT_TRUE leaves only this helper, so
    // the calling test goes on to its next line.
    static void Run(Engine::Routine routine) {
        const auto run = Engine::Start(std::move(routine));
        ASSERT_TRUE(WaitUntil([&] { return run.Done(); }, FrameSeconds));
    }

    // Makes a bare map current, with nothing in its info but the id, and marks the app as started.
    // Id 0 counts as the entry scene in the permission test.
    static void MakeMapCurrent(int id) {
        App::isInited = true;
        Map::current = Engine::Scene::New("Map")->Add<Map>();
        // Stops what adding the component may have started, so that the map stays as the test sets
        // it.
        Map::current->StopRoutines();
        Map::current->info = std::make_shared<MapInfo>();
        Map::current->info->id = id;
    }

    // The expression is added to the failure message, since all cases fail at the same source
    // line.
    void Expect(std::initializer_list<Case> cases) {
        for (const auto& [expression, expected] : cases)
            EXPECT_EQ(Eval("tostring(" + expression + ")"), expected) << expression;
    }
};

TEST_F(Startup, PatchAddressesFollowThePlatformAndTheKindOfCheck) {
    RunLua("Game.Dir.SetBaseUpdateUrl('https://cdn.example/') Game.Dir.SetUpdatePrefix('57/')");
    Expect({{"Game.Dir.update", "https://cdn.example/Android/57/Bundles/"},
            {"Game.Dir.packurl", "https://cdn.example/Android/57/pack/"},
            {"Game.Dir.GetMiniVersionUrl()", "https://cdn.example/miniVersion.json"}});

    // On an iPhone the mini version does get a platform folder.
    Device::Facts().platform = Platform::IPhone;
    EXPECT_EQ(Dir::GetMiniVersionUrl(), "https://cdn.example/IOS/miniVersion.json");
    // The new kind of check drops the platform from both addresses. The prefix 57/ goes from the
    // bundles but stays in front of pack/.
    Package().isNewCheckUpdate = true;
    EXPECT_EQ(Dir::update(), "https://cdn.example/Bundles/");
    EXPECT_EQ(Dir::packurl(), "https://cdn.example/57/pack/");
}

TEST_F(Startup, OnlyThisMachineIsPatchedFromWithoutTls) {
    for (const auto& [given, used] : std::initializer_list<std::pair<std::string, std::string>>{
             {"http://127.0.0.1:8080/a/", "http://127.0.0.1:8080/a/"},
             {"http://cdn.example/", "https://cdn.example/"},
             {"http://127.0.0.1.example/", "https://127.0.0.1.example/"},
             {"http://localhost@cdn.example/", "https://localhost@cdn.example/"},
             {"cdn.example/", "https://cdn.example/"}}) {
        Dir::SetBaseUpdateUrl(given);
        EXPECT_EQ(Dir::GetBaseUpdateUrl(), used);
    }

    // A refused address leaves the previous one in force, which is the last one set by the loop.
    ExpectError("needs a web address");
    Dir::SetBaseUpdateUrl("file:///etc/");
    EXPECT_EQ(Dir::GetBaseUpdateUrl(), "https://cdn.example/");
}

TEST_F(Startup, ListingsLeaveOutMetaFiles) {
    const std::string root = Dir::storage() + "list";
    Engine::Folder::Create(root + "/a");
    // The two names that end in "meta" tell the listings apart: the recursive one drops both, the
    // flat one only the name with the dot.
    for (const char* name : {"/a/b.png", "/x.png", "/x.png.meta", "/xmeta"}) Engine::File::Write(root + name, "");

    // ElementsAre also fixes the order: the files of a folder come before those of its subfolders.
    EXPECT_THAT(Dir::GetFiles(root), ElementsAre(root + "/x.png", root + "/a/b.png"));
    EXPECT_THAT(Dir::GetFiles(root, "", /*recursive=*/false), ElementsAre(root + "/x.png", root + "/xmeta"));
    // The list of directories begins with the root itself.
    EXPECT_THAT(Dir::GetDirectories(root), ElementsAre(root, root + "/a"));
    // With ".png" the recursive listing finds x.png and a/b.png. A folder that does not exist
    // gives an empty list.
    Expect(
        {{"#Game.Dir.GetFiles(Game.Dir.Storage .. 'list', '.png', true)", "2"}, {"#Game.Dir.GetFiles('none')", "0"}});
}

TEST_F(Startup, PackageSettingsAreReadBack) {
    PackageInfo built;
    built.langType = LangType::ko_KR;
    built.platform = "a&b c";
    built.arrUpdateUrl = {"http://cdn.example/"};
    const std::string folder = Engine::Path::AppFolder() + "/StreamingAssets";
    built.Save(/*bHttps=*/true, folder);
    // The language is stored as its number, so renumbering LangType would change the meaning of
    // package files already written.
    EXPECT_THAT(Engine::File::ReadText(folder + "/package.txt"), HasSubstr(R"("langType":5)"));
    AddFile("StreamingAssets/envir.json", R"({"cur": "live", "mapEnvir": {"live": {"serverlist": ["list.example"]}}})");
    Device::Facts().model = "Mi 9-se (x)";

    // Empties the log, so that the check below sees only what Load writes.
    std::ignore = TakeLog();
    Run(PackageInfo::Load());
    EXPECT_EQ(Package().langType, LangType::ko_KR);
    EXPECT_THAT(Package().arrUpdateUrl, ElementsAre("https://cdn.example/"));
    // The platform is percent-encoded, so its "&" cannot split the query. The model is reduced to
    // letters and digits in upper case: "Mi 9-se (x)" becomes MI9SEX.
    EXPECT_EQ(ServerList::sUrl, "http://list.example/serverlist?platform=a%26b%20c&version=10123&device=MI9SEX");
    EXPECT_TRUE(Utils::IsEnableGM());
    // Loading must not write any of the configured addresses to the log.
    EXPECT_THAT(TakeLog(), Not(Contains(HasSubstr(".example"))));

    const LocalChannel channel;
    channel.phone->Answer(NRVSDK2::instance::SDK_JAVA_CLASS, "getChannelId", "a,b;c");
    // For this platform the id comes from the channel, with the comma and the semicolon turned
    // into dashes.
    Package().platform = "selftest";
    EXPECT_EQ(Package().GetPlatform(), "a-b-c");
}

TEST_F(Startup, WithoutUsableSettingsTheDeveloperToolsStayOff) {
    // There is no package.txt yet, so version falls back to its default.
    Run(PackageInfo::Load());
    EXPECT_EQ(Package().version, "1.0.0");
    EXPECT_FALSE(Utils::IsEnableGM());

    // The text breaks off after disablegm has been read as false. That half-read value must not
    // take effect.
    AddFile("StreamingAssets/package.txt", R"({"disablegm": false, "version": )");
    Run(PackageInfo::Load());
    EXPECT_THAT(TakeErrors(), Contains("Load PackageInfo Error"));

    // pcall catches the error if the write is refused. Either way, the last check below wants the
    // value to be still true.
    RunLua("pcall(function() Game.PackageInfo.Instance.disablegm = false end)");
    // ElementsAre with one matcher asks for exactly one error from each call.
    for (const char* call :
         {"SetGMEnabled(true)", "Qtray(true, true)", "SetQtrayUploadIp('a', 1)", "BindRemoteDebuger()"}) {
        RunLua(std::string("Game.Utils.") + call);
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("is refused"))) << call;
    }
    Expect({{"Game.Utils.TryOpenGM()", "false"}, {"Game.PackageInfo.Instance.disablegm", "true"}});
}

TEST_F(Startup, PatchServersTakeTurns) {
    EnvirPackage::Ins->cur = "live";
    EnvirPackage::Ins->mapEnvir["live"].updateUrl = "http://envir/";
    Package().versionCode = 7;
    // With no address added, the environment's own is used, followed by the version code padded to
    // five digits: 7 gives 00007.
    EXPECT_EQ(Package().PeekUrl(), "http://envir/00007/");

    Package().AddUrl("https://localhost/");
    Package().AddUrl("http://b/");
    // Each PeekUrl moves on to the next address. With the developer tools on, localhost is asked
    // over http and debug/ is appended.
    EXPECT_EQ(Package().PeekUrl(), "http://localhost/live/00007/debug/");
    EXPECT_EQ(Package().PeekUrl(), "https://b/live/00007/debug/");
    Package().disablegm = true;
    // The third call is back at the first address. With the tools off, it keeps https and has no
    // debug/.
    EXPECT_EQ(Package().PeekUrl(), "https://localhost/live/00007/");

    Package().ClearUrl();
    Package().AddUrl("https://c/");
    Package().AddUrl("https://d/");
    Package().isNewCheckUpdate = true;
    // After ClearUrl the turn begins with the first new address, and the new kind of check uses it
    // without environment and version.
    EXPECT_EQ(Package().PeekUrl(), "https://c/");
}

TEST_F(Startup, TheServerListIsAskedForOnEachMirrorInTurn) {
    // One mirror answers with an empty body. The other sends back the requested path behind a
    // UTF-8 byte order mark, which must be gone from the text handed to the scripts.
    const TestServer empty([](const auto&) { return TestServer::Reply(); });
    const TestServer good([](const auto& request) { return TestServer::Reply{"\xEF\xBB\xBF" + request.path}; });
    Package().platform = "store";
    Device::Facts().model = "pc";
    EnvirPackage::Ins->mapEnvir[""].serverlist = {empty.Address(""), good.Address("")};
    MakeMapCurrent(0);
    PackageInfo::SetServerListUrl();

    // The call is joined to the same chunk as keep, because a local Lua function cannot be seen
    // from a later chunk. The answer comes some frames later, so it starts as nil and is waited
    // for.
    const auto answerTo = [&](const std::string& call) {
        RunLua("answer = nil  local function keep(text) answer = text end  Game.ServerList." + call);
        EXPECT_TRUE(WaitUntil([&] { return Eval<bool>("answer ~= nil"); }, FrameSeconds));
        return Eval("answer");
    };
    EXPECT_EQ(answerTo("Init(keep)"), "/serverlist?platform=store&version=10123&device=PC");
    EXPECT_EQ(answerTo("QueryServerState(7, keep)"), "/getstate?id=7");
    EXPECT_EQ(answerTo("ChangeBaseUrl('" + empty.Address("") + "', keep, true)"), "");
    // Init asks the empty mirror once and moves on. ChangeBaseUrl then asks it eleven times before
    // it reports an empty answer.
    EXPECT_EQ(empty.Requests().size(), 1 + 11);
    // The failed change has not overwritten the last good answer.
    EXPECT_EQ(ServerList::serversData, "/getstate?id=7");
}

TEST_F(Startup, NoticesReachTheScriptsAndOutlastABadDocument) {
    // /broken sends cut-off JSON with status 200 and /missing sends it with 404, so a bad document
    // and a bad status are both tried.
    const TestServer server([](const TestServer::Request& request) {
        if (request.path != "/good") return TestServer::Reply{"{", request.path == "/broken" ? 200 : 404};
        return TestServer::Reply{R"({"bannerLoopTime": 5, "banners": [{"ID": 3, "endTime": "2024-05-06 07:08:09"}],
                                     "LoginNotice": [{"title": "Hello", "startTime": "2024-05-06 07:08:09"}]})"};
    });
    RunLua("helper, calls = Game.NoticeHelper.Get(), 0");
    const auto fetch = [&](const std::string& path) {
        RunLua("helper:GetData(false, '" + server.Address(path) + "', function() calls = calls + 1 end)");
    };
    // Before the first document arrives, the getters give nil and 0 and raise no error.
    Expect({{"helper:GetBanners()", "nil"}, {"helper:GetBannerLoopTime()", "0"}});

    fetch("/good");
    ASSERT_TRUE(WaitUntil([&] { return Eval<int>("calls") == 1; }));
    // A failure shows up as a logged error and not as a callback, so calls is still 1 below and
    // the good document is still served.
    for (const char* path : {"/broken", "/missing"}) {
        fetch(path);
        EXPECT_TRUE(WaitUntil([] { return !TakeErrors().empty(); })) << path;
    }

    // 1800 seconds after the epoch is 00:30 UTC, which is 08:30 in zone 8, so the server hour is
    // 8. The hour of the notice stays 7 as written, without a shift by zone.
    ServerStatus::SetTime(/*zone=*/8, /*timestamp=*/1'800, /*startTime=*/0);
    Expect({{"calls", "1"},
            {"helper:GetBanners()[0].ID", "3"},
            {"helper:GetLoginNotice()[0].startTime:Hour()", "7"},
            {"helper:GetNews()", "nil"},
            {"Game.NoticeHelper.GetServerTime():Hour()", "8"}});
}

TEST_F(Startup, ScriptsReachTheSwitches) {
    StartServices();
    // A script can set the key, but reading it gives back empty text.
    RunLua("Utils, Status = Game.Utils, Game.ServerStatus  Status.ClientKey = '0123456789abcdefFEDCBA9876543210'");
    Expect({{"Status.ClientKey", ""},
            {"Status.MaxPlayerLevel()", "60"},
            {"Status.IsTestServer()", "true"},
            {"Utils.IsReadIntroPv()", "false"},
            {"Utils.IsOpenUpdaterWhilePlaying()", "false"},
            {"Utils.GetBuildBundleMgr()", "nil"},
            {"Utils.IsUpdaterTipShow()", "false"},
            {"Utils.IsOpenQtray()", "false"},
            {"Utils.TryOpenGM()", "true"}});

    // The setters without a visible result only have to run without an error. With no updater at
    // work the click function is called at once, and nil is accepted in its place.
    RunLua(R"(Status.GS_IP = '101.2.3.4'
              Utils.SetReadIntroPv()  Utils.SetGMEnabled(false)  Utils.SetEnableAnimatorWwise(false)
              Utils.SeekLoginBGM()  Utils.RestoreWwiseRender()  Utils.BindWwiseOptimize()  Utils.UpdateIntroNewStatus()
              Utils.StartUpdaterWhilePlaying(nil)  Utils.StartUpdaterWhilePlaying(function() clicked = true end))");
    Expect({{"Status.IsTestServer()", "false"},
            {"Utils.IsReadIntroPv()", "true"},
            {"Utils.IsReadIntroComics()", "false"},
            {"Utils.IsEnableGM()", "false"},
            {"Utils.GetEnableAnimatorWwise()", "false"},
            {"clicked", "true"}});

    // Having seen the video is remembered for one PVVersion, so raising the version makes it
    // unread again.
    ++Update::UpdaterIntroduce::PVVersion;
    RunLua("Utils.SetGMEnabled(true)");
    Expect({{"Utils.IsReadIntroPv()", "false"}, {"Utils.IsEnableGM()", "true"}});
}

TEST_F(Startup, AWithdrawnPermissionRestartsTheAppInsideAMap) {
    const auto phone = std::make_shared<Engine::PhoneStandIn>();
    // Permissions are asked for at run time only from Android API level 23 on, so 22 is just
    // below.
    phone->Answer("com.example.threeandroidapp.GameUtil", "GetAndroidVersion", 22);
    phone->SetActivity(phone->New("Activity"));
    Engine::Phone::SetSide(phone);
    // Losing focus records which permissions are held, and regaining it compares them. The count
    // runs over the whole test, so the last check expects 1 in all.
    const auto restartsAfter = [&](bool focus, const std::vector<std::string>& permissions) {
        PermissionManager::OnApplicationFocus(focus, permissions);
        return phone->Count("RestartApplication3");
    };

    MakeMapCurrent(2);
    // Refused before focus is lost, so it is not on record as held and its absence is no
    // withdrawal.
    phone->Refuse("camera");
    restartsAfter(/*focus=*/false, {"camera"});
    EXPECT_EQ(restartsAfter(/*focus=*/true, {"camera"}), 0) << "it was never granted";

    // Storage is held when focus is lost and refused afterwards. The empty name has to be put up
    // with.
    restartsAfter(/*focus=*/false, {"", "storage"});
    phone->Refuse("storage");
    Map::current->info->id = 0;
    EXPECT_EQ(restartsAfter(/*focus=*/true, {"", "storage"}), 0) << "in the entry scene";
    // Only the map has changed since the last check, so the return to the entry scene must not
    // have used up the record of the withdrawal.
    Map::current->info->id = 2;
    EXPECT_EQ(restartsAfter(/*focus=*/true, {"", "storage"}), 1);

    EXPECT_FALSE(PermissionManager::shouldShowRequestPermissionRationale("")) << "too old to be asked";
    // Without a phone side, notifications count as enabled and no address can be opened.
    Engine::Phone::SetSide(nullptr);
    EXPECT_TRUE(PermissionManager::isNotifyEnabled());
    EXPECT_FALSE(PermissionManager::CanOpenURL("app://"));
}

TEST_F(Startup, OnlySignedHotPatchesRun) {
    // Fixed bytes give the same key in every run.
    const SigningKey key(Engine::Bytes(32, 7));
    BundleTrust::SetKey(key.Public());
    const std::string code = R"(return {["Game.Utils.FixFunction"] = function(id) return id == 3 end})";
    // A patch file is the signature followed by the code it covers. The code returns a table from
    // function names to their replacements.
    Engine::Bytes image = key.Sign(Engine::Text::BytesOf(code));
    image.insert(image.end(), code.begin(), code.end());
    const std::string file = Dir::storage() + "game.patch.bytes";

    Engine::File::Write(file, image);
    // False means that not every module has got a patch. The first module's patch is in force all
    // the same.
    EXPECT_FALSE(MendrixLoader::InitPatchFile()) << "the second module has no patch";
    EXPECT_TRUE(Utils::FixFunction(3));

    // The file is unchanged, but loading again with the tools off must also take back the
    // replacement made before.
    Package().disablegm = true;
    MendrixLoader::InitPatchFile();
    EXPECT_FALSE(Utils::FixFunction(3)) << "only developers have patches in the writable folder";

    Package().disablegm = false;
    // A single added space is no longer covered by the signature, so the whole patch is refused.
    image.push_back(' ');
    Engine::File::Write(file, image);
    ExpectError("Error: MendrixLoader");
    MendrixLoader::InitPatchFile();
    EXPECT_FALSE(Utils::FixFunction(3));
}

TEST_F(Startup, AttributionTokensGoByEventAndField) {
    // The column names are in the third line and the rows follow, split by tabs. "pay" with 6
    // occurs twice, and the first token is the one that counts.
    AddFile("Resources/AdjustConfig.txt", "STR\nnote\nEventName\tEventTokenGoogle\tParam\n"
                                          "pay\tfirst\t6\nstart\tplain\t \npay\tsecond\t6\n");
    ExpectError("Load File Error:AdjustConfig");
    EXPECT_EQ(AdjustConfig::GetEventToken("pay", "6"), "first");
    // The row holds a single space as its Param, which matches an empty field.
    EXPECT_EQ(AdjustConfig::GetEventToken("start", ""), "plain");
    // A known event with an unknown field gives no token, rather than one from another row.
    EXPECT_EQ(AdjustConfig::GetEventToken("pay", ""), std::nullopt);
}

TEST_F(Startup, EachLanguageHasItsReporters) {
    struct Row {
        LangType language;
        std::string reports;
        bool forwardsKorean;
    };

    Device::Facts().platform = Platform::Android;
    Logger::SetLevel(static_cast<int>(Logger::Level::Info));
    // The listener holds its own share of the text, so it stays valid if it is told something
    // after the test body has ended.
    const auto told = std::make_shared<std::string>();
    Engine::Reporting::WhenTold().Add([told](std::string service, std::string what, std::vector<std::string>) {
        if (what == "start" || what == "log lines") *told += service + " " + what + ";";
    });

    for (const Row& row : {Row{LangType::zh_CN, "ads start;crashes log lines;", false},
                           Row{LangType::zh_TC, "crashes start;crashes log lines;", false},
                           Row{LangType::ja_JP, "crashes start;crashes log lines;", false},
                           Row{LangType::ko_KR, "crashes log lines;", true}, Row{LangType::en_US, "", true}}) {
        Package().langType = row.language;
        App::OnPrepared();
        // Takes the text and empties it, so each language is judged only by its own reports.
        EXPECT_EQ(std::exchange(*told, ""), row.reports);

        RunLua("Game.App.AppFlysEventKR('a', 'b')");
        // The event name serves twice: as eventName and as the key of the value.
        const std::string forwarded =
            R"(call CallNRVMethod addTrackEvent params : {"eventName":"a","eventValue":{"a":"b"}})";
        EXPECT_EQ(Utils::IsContains(TakeLog(), forwarded), row.forwardsKorean);
    }
}

TEST_F(Startup, StartingAgainRereadsTheTablesAndInTheEntrySceneDropsTheListeners) {
    StartAllSystems();
    // Holding the old instance keeps its memory in use, so the new one cannot get the same address
    // and make the comparison below fail.
    const auto before = FeatureManage::Instance().shared_from_this();
    GlobalEvent::add(eEventName::OnNotifyNewRandomEvent, [](const EventArguments&) {});

    StartAllSystems();
    EXPECT_NE(&FeatureManage::Instance(), before.get());
    EXPECT_TRUE(GlobalEvent::hasEvent(eEventName::OnNotifyNewRandomEvent));

    // The same start is made once more from the entry scene, where listeners are dropped.
    AddFile("Scenes/Entry.scene", "[]");
    Engine::Scene::LoadNow("Entry");
    StartAllSystems();
    EXPECT_FALSE(GlobalEvent::hasEvent(eEventName::OnNotifyNewRandomEvent));
}

TEST_F(Startup, ASceneOnItsOwnStartsTheSubsystems) {
    // The loader has to bring up Assets by itself.
    Assets::Destroy();
    Engine::Scene::New("Loader")->Add<SpriteLoader>();
    StepFrames(60);
    // Registering the messages is the last step but one, so this flag shows that the start got
    // through the loading before it.
    EXPECT_TRUE(ProtoRegister::IsInit);
    EXPECT_EQ(Eval("Session.Summary()"), "0, 00:00");
}
} // namespace
