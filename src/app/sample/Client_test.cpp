#include "app/devtools/ToolServer.h"
#include "app/devtools/automation/TesselRuner.h"
#include "app/devtools/build/Packer.h"
#include "app/devtools/build/Signing.h"
#include "app/devtools/gm/GM.h"
#include "app/devtools/inspector/NetServer.h"
#include "app/devtools/panels/ImageStatistic.h"
#include "app/sample/Client.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/bundles/BuildBundleDownloadMgr.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/io/File.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Sound.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "game/account/Player.h"
#include "game/assets/Assets.h"
#include "game/audio/SoundManager.h"
#include "game/config/settings/GameSetting.h"
#include "game/fight/level/GameMode.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/ui/dialogs/Loading.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/Panels.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gmock/gmock.h>

using namespace Game;
using Engine::Scene;
using Update::EntryMgr;

namespace {
// The packed sample game, in its menu.
struct LoggedIn : testing::Test {
    void SetUp() override {
        Packer::Run(job);
        client.emplace(Sample::Options{.package = job.package, .data = base + "/data"});
        ASSERT_TRUE(client->StartAndLogIn());
    }

    void TearDown() override { Engine::App::End(); }

    static bool Await(const std::function<bool()>& condition) { return Testing::WaitUntil(condition, 0.01); }

    static bool ReachesMenu() {
        return Await([] { return Map::isMain() && !Loading::IsOpen(); });
    }

    static bool IsAskedWhoPlays() {
        return Await([] { return Map::isLogin() && Scene::Find("UI_Login/Choices/Account1"); });
    }

    static void Click(std::string_view path) { Scene::Find(path)->Get<Engine::Button>()->Click(); }

    static void Run(std::string_view statements) { Lua::lua->Run(statements, "test"); }

    const std::string base = Engine::Path::DataFolder();
    Packer::Job job{"content", base + "/package", base + "/signing.key"};
    std::optional<Sample::Client> client;
};

TEST_F(LoggedIn, TheMenuLeadsIntoALevelAndItsResultBack) {
    Run("Screens.Open('level2')");
    ASSERT_TRUE(Await(GameMode::IsBegin));
    EXPECT_EQ(Map::mapName(), "Gym");
    const auto shadow = Assets::Load<Engine::Material>("Assets/FastShadow/Materials/yinying.mat", Assets::Way::Temp10);
    EXPECT_TRUE(shadow->MainTexture()) << "the packer has to resolve what assets outside the game's folder name";

    Run("LevelManager.WriteLog()  LevelManager.ShowResult(false)");
    Click("Board/Menu");
    ASSERT_TRUE(Await([] { return static_cast<bool>(Scene::Find("UI_LevelMapNew")); }));
    Run("Screens.Back()");
    ASSERT_TRUE(ReachesMenu());
    Testing::StepSeconds(1);
    EXPECT_TRUE(Scene::Find("UI_MainRoom/BG")->Get<Engine::RawImage>()->Texture());
}

TEST_F(LoggedIn, EachPlaceHasItsMusicAndTheMenuItsOwnAgain) {
    const auto isHeard = [](const std::string& music) {
        return Await([&] {
            std::vector<std::string> heard;
            for (const auto id : SoundManager::GetPlayingIdsFromMusic())
                if (Engine::Sound::IsHeard(id)) heard.push_back(SoundManager::GetEventNameFromPlayingID(id));
            return heard == std::vector{music};
        });
    };
    const std::pair<const char*, const char*> places[] = {{"map", "Play_Music_Menu"},
                                                          {"cafe", "Play_Music_Cafe"},
                                                          {"room", "Play_Music_Cafe"},
                                                          {"comic", "Play_Music_Comic"},
                                                          {"level1", "Play_Music_Battle"}};
    for (const auto& [screen, music] : places) {
        SCOPED_TRACE(screen);
        Run(Engine::Text::Format("Screens.Open('{0}')", screen));
        EXPECT_TRUE(isHeard(music));
        Run("Lobby.GoToMenu()");
        ASSERT_TRUE(ReachesMenu());
        EXPECT_TRUE(isHeard("Play_Music_Menu"));
    }
}

TEST_F(LoggedIn, CheckingTheFilesGoesThroughTheEntryScreenAndANewLogin) {
    Run("Game.LuaUtils.CheckResource()");
    ASSERT_TRUE(Await([] { return EntryMgr::curType() == Update::ENodeType::Login; }));
    EXPECT_TRUE(ReachesMenu());

    Run("GameManager.ReLogin()");
    ASSERT_TRUE(Await(Map::isLogin));
    EXPECT_TRUE(ReachesMenu());
}

TEST_F(LoggedIn, ABrokenOffLoginOffersAnother) {
    for (const char* disturbance : {"GameManager.ReLogin()", "Game.Login.DisConnect()"}) {
        SCOPED_TRACE(disturbance);
        Run("GameManager.ReLogin()");
        ASSERT_TRUE(Await([] { return Lua::GetInPath<std::string>("Account.state") == "server"; }));
        Run(disturbance);
        const auto offersAnother = [] { return static_cast<bool>(Scene::Find("UI_Login/Choices/Account1")); };
        ASSERT_TRUE(Testing::WaitUntil(offersAnother, /*frameSeconds=*/0.1));
        Click("UI_Login/Choices/Account1");
        ASSERT_TRUE(ReachesMenu());
    }
}

TEST_F(LoggedIn, NobodyIsLeftOutsideWithoutAnAccount) {
    Run("GameManager.ReLogin()  Map.LoadById(22)");
    ASSERT_TRUE(Await([] { return Map::isLogin(); }));
    EXPECT_TRUE(ReachesMenu()) << "a map that can't be entered leads to the login";

    Run("NRVSDK.OnLogoutFinish()");
    ASSERT_TRUE(Await([] { return static_cast<bool>(Scene::Find("UI_Login/Choices/Account1")); }));
    Click("UI_Login/Choices/Account1");
    EXPECT_TRUE(ReachesMenu());
}

TEST_F(LoggedIn, AScreenThatFailsLeadsBack) {
    Testing::ExpectError("broken on purpose");
    Run("Screens.Get('board').Open = function() error('broken on purpose') end  Screens.Open('board')");
    ASSERT_TRUE(Await([] { return Map::id() == 22; }));
    EXPECT_TRUE(ReachesMenu());
}

TEST_F(LoggedIn, ALevelThatBeginsWhileSheIsAwayWaitsForHer) {
    const auto isPaused = [] { return Lua::Call<bool>("UI.IsOpen", "UI_MissionPause"); };
    Engine::App::SetPaused(true);
    Run("Screens.Open('level1')");
    EXPECT_TRUE(Await([&] { return GameMode::IsBegin() && isPaused(); }));
    Engine::App::SetPaused(false);
    EXPECT_TRUE(isPaused());
    Run("Screens.Back()");
    EXPECT_FALSE(isPaused());

    // She comes back between two maps, when there is nobody to tell.
    Engine::App::SetPaused(true);
    Run("Screens.Open('level2')");
    ASSERT_TRUE(Await([] { return !Map::current; }));
    Engine::App::SetPaused(false);
    ASSERT_TRUE(Await(GameMode::IsBegin));
    EXPECT_FALSE(isPaused());
}

TEST_F(LoggedIn, TheResultOfAPlayerWhoseSessionHasEndedLeadsToTheLogin) {
    Run("Screens.Open('level1')");
    ASSERT_TRUE(Await(GameMode::IsBegin));
    Player::Logout(); // she has logged in elsewhere
    Run("LevelManager.WriteLog()  LevelManager.ShowResult(true)");
    Click("Board/Menu");
    EXPECT_TRUE(IsAskedWhoPlays());
}

// If both devices logged in by themselves, each would log the other out for ever.
TEST_F(LoggedIn, WhoeverIsLoggedOutByAnotherDeviceIsAskedWhoPlays) {
    Run("Screens.Open('cafe')");
    Player::Logout(); // while the map loads
    ASSERT_TRUE(IsAskedWhoPlays());

    Click("UI_Login/Choices/Account1");
    ASSERT_TRUE(Await([] { return Lua::GetInPath<std::string>("Account.state") == "in"; }));
    EXPECT_EQ(EntryMgr::curType(), Update::ENodeType::CheckUpdate);
    Player::Logout();
    ASSERT_TRUE(IsAskedWhoPlays());

    Click("UI_Login/Choices/Account1");
    EXPECT_TRUE(ReachesMenu());
}

TEST_F(LoggedIn, ADoubleClickOpensAShortListAndTouchesNothingInIt) {
    const auto tap = [](Engine::Vec2 place) {
        Engine::InputFeed::Press(0, place);
        Testing::StepSeconds(0.1);
        Engine::InputFeed::Lift(0, place);
        Testing::StepSeconds(0.1);
    };
    const auto placeOf = [](std::string_view path) { return Panels::ScreenPoint(Scene::Find(path)); };
    Engine::Screen::SetResolution(960, 720); // where the list lies over its button
    Testing::StepSeconds(1);

    const Engine::Vec2 cafe = placeOf("UI_Main/Ways/cafe");
    tap(cafe);
    tap(cafe);
    EXPECT_EQ(Lua::Call<std::string>("UI.Front"), "UI_Short");

    Testing::StepSeconds(0.5);
    tap(placeOf("UI_Short/Board/Choices/song"));
    EXPECT_EQ(Lua::Call<std::string>("UI.Front"), "UI_Songs");
}

TEST_F(LoggedIn, AimingByADragStaysOffOnceItIsSwitchedOff) {
    EXPECT_TRUE(GameSetting::Instance().AutoAim()) << "a new player can do so";
    GameSetting::Instance().SetAutoAim(false);
    Run("Screens.Open('level1')");
    ASSERT_TRUE(Await(GameMode::IsBegin));
    Run("Lobby.GoToMenu()");
    ASSERT_TRUE(ReachesMenu());
    EXPECT_FALSE(GameSetting::Instance().AutoAim());
}

TEST_F(LoggedIn, AMissingMapLeadsBackAndIsFetchedByTheNextCheck) {
    constexpr int Gym = 102;
    const std::string enter = "Map.LoadById(102)";
    Engine::File::Delete(job.package + "/app!assets/Build/scenes/ssc_gym.u");
    Run(enter);
    ASSERT_TRUE(Await([] { return Map::loadingId() == Gym; }));
    EXPECT_TRUE(ReachesMenu());
    Testing::ExpectError("missing bundle : scenes/ssc_gym.u");
    Testing::ExpectError("There is no scene \"Gym\"");

    Run("Game.LuaUtils.CheckResource()");
    ASSERT_TRUE(Await([] { return EntryMgr::curType() == Update::ENodeType::Login; }));
    ASSERT_TRUE(ReachesMenu());
    Run(enter);
    EXPECT_TRUE(Await([] { return Map::id() == Gym; }));
}

TEST_F(LoggedIn, AMatchWhoseMapIsMissingIsOver) {
    Engine::File::Delete(job.package + "/app!assets/Build/scenes/ssc_yard.u");
    Run("PvpClient.JoinRoom('127.0.0.1', 9)");
    EXPECT_TRUE(Online::FightConfig::IsOnline());
    ASSERT_TRUE(Await([] { return Map::loadingId() == 203; }));
    EXPECT_TRUE(ReachesMenu());
    EXPECT_FALSE(Online::FightConfig::IsOnline()) << "the next level would wait for its room";
    Testing::ExpectError("missing bundle : scenes/ssc_yard.u");
    Testing::ExpectError("There is no scene \"Yard\"");
}

TEST_F(LoggedIn, ADownloadWhilePlayingIsOfferedWhenTheFirstChapterLacksAnything) {
    const std::string served = job.package + "/server/" + Packer::VersionFolder() + "Android/Bundles/";
    Engine::File::Write(served + "stages.json",
                        R"({"sceneLoadDatas": {"chapter1": ["rooftop"], "stage1": ["rooftop"]}})");
    SigningKey::FromFile(job.key).SignFolder(served,
                                             {std::numeric_limits<std::int64_t>::max(), Packer::NameOf(job.style)});
    const auto isClicked = [] { return Lua::Get<bool>("clicked"); };
    const std::string ask = "clicked = false  Game.Utils.StartUpdaterWhilePlaying(function() clicked = true end)";

    Run(ask);
    ASSERT_TRUE(Await(isClicked));
    EXPECT_FALSE(MessageBox::IsDialogShow());

    const auto bundles = EntryMgr::Ins->buildBundleMgr;
    bundles->bundleStateAll->GetBundleStateByName("scenes/ssc_rooftop.u")->crc = 0;
    Run(ask);
    ASSERT_TRUE(Await(MessageBox::IsDialogShow));
    EXPECT_FALSE(isClicked());
}

// The same for players, started with all options of the developers.
struct InAReleasePackage : LoggedIn {
    InAReleasePackage() {
        job.isRelease = true;
        GM::Open = true;
        ToolServer::address = "127.0.0.1";
        Testing::AllowError("is refused: this package has no developer tools.");
    }
};

TEST_F(InAReleasePackage, NoToolStartsWhateverAScriptTries) {
    Run(R"(
        for _, switch in ipairs({
            function() Game.Utils.SetGMEnabled(true) end, Game.Utils.TryOpenGM, Game.GM.Create, Game.DebugEditor.Create,
            Game.Utils.BindRemoteDebuger, Game.Utils.BindWwiseOptimize,
            function() Game.Utils.Qtray(true, true) end, function() Game.Utils.QtrayStopRecord(true, true, true) end,
            function() Game.GM.SetQtrayUploadIp('127.0.0.1', 80) end, function() Game.DevelopPanel.Init('') end,
            function() Game.ImageStatistic.IsOpen = true end, function() Game.RaycastTargetStatistic.IsOpen = true end,
        }) do pcall(switch) end)");
    Testing::StepSeconds(1);
    for (const char* object : {"UI_GM", "DebugEditor", "UI_LogBubble(Clone)"})
        EXPECT_FALSE(Scene::Find(object)) << object;
    EXPECT_FALSE(ImageStatistic::IsOpen() || RaycastTargetStatistic::IsOpen());
    EXPECT_FALSE(TesselSDK::TesselSdkInit::Runner);
    EXPECT_FALSE(Assets::ins->Object()->Get<RemoteDebugger::RemoteServer>());
}
} // namespace
