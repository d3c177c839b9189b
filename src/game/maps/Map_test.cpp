/*
 * Tests the change of maps from the outside, mostly through what the scripts hear. The fixture
 * writes scenes, a prefab and table rows, and installs Lua handlers that append to the string
 * `told`. A test loads maps, and Told then steps the game and hands over what was appended since
 * the last call. The order of the words in that string is thus the order of the events. The last
 * tests cover the music rules and the packed map ids.
 */
#include "core/events/Timer.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/account/Player.h"
#include "game/audio/Audio.h"
#include "game/config/records/Levels.h"
#include "game/maps/Map.h"
#include "testing/GameTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
constexpr int Hall = 50;    // its map object comes from a prefab
constexpr int Cafe = 51;    // its scene has one
constexpr int Nowhere = 52; // its scene is missing

struct MapTest : GameTest {
    void SetUp() override {
        AddFile("Scenes/Hall.scene", "[]");
        AddFile("Scenes/Cafe.scene", R"([{"name": "Own", "components": [{"type": "Game.Map"}]}])");
        AddFile("Resources/Prefabs/Map/HallRoot.prefab", R"({"components": [{"type": "Game.Map"}]})");
        AddRow("Map/map.txt",
               {{"id", "50"}, {"scene", "Hall"}, {"type", "Main"}, {"prefab", "HallRoot.prefab"}, {"music", "1"}});
        AddRow("Map/map.txt", {{"id", "51"}, {"scene", "Cafe"}, {"type", "NCafe"}, {"prefab", "HallRoot.prefab"}});
        AddRow("Map/map.txt", {{"id", "52"}, {"scene", "Nowhere"}});
        StartAllSystems();

        // Each handler adds its word, the map's id if it gets one, and a blank, as in "enter50 ".
        // InitLuaCB runs last, when the handlers are in place.
        RunLua(R"(told = ''
                  local function Tell(what) return function(info) told = told .. what .. (info and info.id or '') .. ' ' end end
                  Map = {OnLeave = Tell('leave'), OnLoading = Tell('loading'), OnEnter = Tell('enter'),
                         OnMissing = Tell('missing')}
                  GM.RefreshScrennRate, GameManager.OnPhoneBack = Tell('resized'), Tell('back')
                  Zare = {GetMapBGM = function(info) return info.id end}
                  Game.Map.InitLuaCB())");
    }

    // Returns what the scripts hear within the next second.
    std::string Told() {
        // The step gives a load time to finish. Clearing `told` afterwards keeps old events out of
        // the next expectation.
        StepSeconds(1);
        const std::string told = Eval("told");
        RunLua("told = ''");
        return told;
    }
};

TEST_F(MapTest, ScriptsFollowAChangeOfMap) {
    EXPECT_TRUE(Eval<bool>("Game.Map.Load(50)"));
    EXPECT_EQ(Told(), "loading50 enter50 ");
    EXPECT_EQ(Map::current->Object()->Name(), "HallRoot");
    EXPECT_EQ(Eval("Game.Map.scene .. tostring(Game.Map.isMain and Game.Map.current.info.isMain)"), "Halltrue");

    bool hasFired = false;
    // Told steps a whole second, so a timer that outlived its map would have had time to fire.
    Timer::Add(0.5f, [&] { hasFired = true; });
    Timer::SetTimeScale(0.5f);
    // The recovery takes 60 seconds and Told steps only one, so the scale of 1 can't come from the
    // recovery itself.
    Timer::SetTimeScale(0.1f, /*_recoverTime=*/60, /*bLerp=*/true);
    Timer::DontUpdateScale = false;
    Map::Load(Cafe);
    EXPECT_EQ(Told(), "leave50 loading51 enter51 ");
    EXPECT_EQ(Time::Scale(), 1) << "slow motion ends with its map";
    // The row of the cafe names a prefab, too. A single Map shows that it wasn't added to the
    // scene's own, and that the hall's map is gone.
    EXPECT_EQ(Scene::All<Map>().size(), 1u);
    EXPECT_FALSE(hasFired) << "timers end with their map";

    // The first load has ended by now, so the same map is left and entered anew instead of being
    // refused.
    Map::Load(Cafe);
    EXPECT_EQ(Told(), "leave51 loading51 enter51 ");
}

TEST_F(MapTest, ARefusedLoadDoesNotDisturbTheRunningOne) {
    Map::Load(Hall);
    // Refused because this very map is still loading; the next one because the table has no row
    // 777.
    EXPECT_FALSE(Map::Load(Hall));
    EXPECT_FALSE(Map::Load(777));
    EXPECT_EQ(Told(), "loading50 enter50 ");
}

TEST_F(MapTest, AMapThatIsAskedForDuringALoadTakesItsPlace) {
    // Notes the active scene at each entry, so that a map entered while another scene is active
    // shows up. InitLuaCB is called again after the handler has been replaced.
    RunLua(
        R"(Map.OnEnter = function(info) told = told .. info.scene .. ' in ' .. Engine.Scene.Active():Name() .. ', ' end
              Game.Map.InitLuaCB())");
    // Lets the second request fall on a different frame of the first load each time, from the same
    // frame up to nine later.
    for (int frames = 0; frames < 10; ++frames) {
        SCOPED_TRACE(frames);
        Map::Load(Hall);
        StepFrames(frames);
        Map::Load(Cafe);
        const std::string told = Told();
        // Only the end is fixed, since the hall may have been entered before the cafe was asked
        // for.
        EXPECT_THAT(told, testing::EndsWith("Cafe in Cafe, "));
        EXPECT_THAT(told, testing::Not(testing::HasSubstr("Cafe in Hall")));
        EXPECT_EQ(Map::id(), Cafe);
    }
}

TEST_F(MapTest, AMapWhoseLoadFailedCanBeAskedForAgain) {
    ExpectError("There is no scene \"Nowhere\"");
    Map::Load(Nowhere);
    EXPECT_EQ(Told(), "loading52 missing52 ");

    // The scene appears only after the failure, so the second load succeeds only if the first left
    // nothing behind that blocks it.
    AddFile("Scenes/Nowhere.scene", R"([{"components": [{"type": "Game.Map"}]}])");
    EXPECT_TRUE(Map::Load(Nowhere));
    EXPECT_EQ(Told(), "loading52 enter52 ");
}

TEST_F(MapTest, APlayerLoadsOnlyListedScenes) {
    AddFile("Setting/BundleScene.txt", R"({"dicBundleScene": {}, "buildinPkgScenes": ["Scenes/Cafe.scene"]})");
    // Without a player every scene would pass. The list holds "Scenes/Cafe.scene", which counts as
    // "Cafe"; the hall isn't in it.
    Player::me = std::make_shared<Player>();
    EXPECT_FALSE(Map::Load(Hall));
    EXPECT_TRUE(Map::Load(Cafe));
}

TEST_F(MapTest, TheMapWatchesTheScreenAndTheBackKey) {
    Map::Load(Hall);
    // Drops the events of the load, so that the next strings hold only the reactions.
    Told();
    Screen::SetResolution(800, 600);
    EXPECT_EQ(Told(), "resized ");
    InputFeed::SetKey(static_cast<int>(Key::Escape), true);
    EXPECT_EQ(Told(), "back ");
}

TEST_F(MapTest, MusicSurvivesBetweenNeighbouringMaps) {
    const auto mapOf = [](const char* type, int id) {
        const auto info = std::make_shared<MapInfo>();
        info->type = type;
        info->id = id; // also its cafe music
        return info;
    };
    EXPECT_TRUE(Map::CheckNeedIgnoreMusic(mapOf("SelectChapter", 1), mapOf("Main", 2)));
    EXPECT_TRUE(Map::CheckNeedIgnoreMusic(mapOf("NCafe", 1), mapOf("NCafe", 2)));
    EXPECT_TRUE(Map::CheckNeedIgnoreMusic(mapOf("Main", 1), mapOf("NCafe", 1)));
    EXPECT_FALSE(Map::CheckNeedIgnoreMusic(mapOf("NCafe", 1), mapOf("Main", 2)));
    // Both ids are 1 here and the music still changes, so an equal id alone isn't enough.
    EXPECT_FALSE(Map::CheckNeedIgnoreMusic(mapOf("Main", 1), mapOf("Chapter", 1)));
}

TEST_F(MapTest, OnlyTheMapsOwnMusicPlaysOnWhenItIsLoadedAgain) {
    const auto musicAfterLoad = [this] {
        Map::Load(Hall);
        Told();
        return Audio::GetPlayingIdFromCurrentMusic();
    };
    const std::uint32_t first = musicAfterLoad();
    // Rules out that the next comparison succeeds with two zeros.
    EXPECT_NE(first, 0u);
    EXPECT_EQ(musicAfterLoad(), first);

    // Other music now plays on the same map, and loading it again has to bring back the map's own.
    Audio::PlayMusic("Play_Mission_Success");
    musicAfterLoad();
    EXPECT_EQ(Audio::GetIsPlayingMusic(), "Play_Music_Battle");
}

TEST_F(MapTest, MapIdsPackChapterLevelAndDifficulty) {
    EXPECT_EQ(Eval<int>("Game.MapList.GetMapId(1, 2, 3)"), 0x10203);
    // Lua gets the three reference parameters as three results, which the table collects.
    EXPECT_EQ(Eval("table.concat({Game.MapList.GetChapterLevelInfoByMapId(0x10203)}, ' ')"), "1 2 3");
    Player::me = std::make_shared<Player>();
    RunLua("Game.MapList.ReflashLevelList(5, 3)");
    // Map 5 gives the stored 3 and map 6, without an entry, -1, which join to "3-1".
    EXPECT_EQ(Eval("Game.MapList.GetLevel(5) .. Game.MapList.GetLevel(6)"), "3-1");
}
} // namespace
