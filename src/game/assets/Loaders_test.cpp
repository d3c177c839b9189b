/*
 * Runs asset components and rules inside the app's test setting. The tests cover a navigation mesh
 * that follows its component, a map's manual unloading called from Lua, the path rules for
 * bundles, and a map that works through its preload lists. Several of them set static state of the
 * game, such as the table source or the current map.
 */
#include "app/startup/App.h"
#include "core/text/TableText.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/assets/AssetsUnload.h"
#include "game/assets/Loaders.h"
#include "game/assets/PreloadAsset.h"
#include "game/config/records/Levels.h"
#include "game/maps/Map.h"
#include "testing/UiTest.h"

using namespace Engine;

using LoadersTest = Testing::UiTest;

TEST_F(LoadersTest, APrefabsGroundIsThereWhileItIsEnabled) {
    const auto bridge = Scene::New("Bridge");
    bridge->SetPosition({500, 2, 0});
    const auto ground = bridge->Add<Game::PrefabNavMesh>();
    // Switched off until it has its data, because Enabled does nothing without a mesh.
    ground->SetEnabled(false);
    // The box is 1 high around y = -0.5, so its top is at 0. With the bridge at y = 2 the ground
    // lies at 2, right where the queries look.
    ground->m_NavMeshData =
        NavigationMesh::Read(R"({"boxes": [{"center": [0, -0.5, 0], "size": [8, 1, 8]}]})", "bridge.json");
    ground->SetEnabled(true);
    EXPECT_TRUE(Navigation::Nearest({500, 2, 0}, 1));
    // Switching off the whole object must take the mesh away too, not just disabling the
    // component.
    bridge->SetActive(false);
    EXPECT_FALSE(Navigation::Nearest({500, 2, 0}, 1));
}

TEST_F(LoadersTest, AMapGivesUpItsHeavyObjects) {
    const auto heavy = Scene::New("Heavy");
    const auto pool = Scene::New("EffectPool");
    const auto light = Scene::New("Light");
    // The pool isn't listed but is expected to go as well, and the null entry must do no harm. The
    // object that carries the component stays.
    light->Add<MapAssetsManualUnload>()->needUnloadRoots = {heavy, nullptr};
    RunLua("MapAssetsManualUnload.instance:Unload()");
    Testing::StepFrames();
    EXPECT_FALSE(heavy || pool);
    EXPECT_TRUE(light);
}

TEST_F(LoadersTest, ASubfolderRuleForbidsFilesBesideTheFolders) {
    // The source ignores the name it is asked for, so every table read during this test has these
    // two rules.
    Game::TableText::SetSource([](std::string_view) -> std::string {
        return "STR\tSTR\n-\nPath\tType\nAssets/Music\tSubFolder\nAssets/Maps\tFolder\n";
    });
    Testing::ExpectError("路径不合法");
    // Music is a SubFolder rule, so a file needs a folder such as Battle in between, while Maps
    // takes files directly. Elsewhere has no rule and is refused. The Editor path has none either,
    // yet is allowed.
    const std::pair<const char*, bool> cases[] = {{"Assets/Music/Battle/a.ogg", true},
                                                  {"Assets/Music/a.ogg", false},
                                                  {"Assets/Maps/a.scene", true},
                                                  {"Assets/Elsewhere/a.scene", false},
                                                  {"Assets/_Game/Editor/a.txt", true}};
    for (const auto& [path, isAllowed] : cases) EXPECT_EQ(Game::AssetBundleCheck::Check(path), isAllowed) << path;
    // Takes the test's table away again, so that later tests don't read it.
    Game::TableText::SetSource(nullptr);
}

TEST_F(LoadersTest, AMapLoadsWhatScriptsHaveListed) {
    const auto info = std::make_shared<Game::MapInfo>();
    info->id = 990;
    info->type = "Gacha";
    info->preload->Add("Monster/Slime", TLoadType::Template);
    info->preload->Add("Assets/FastShadow/Materials/yinying.mat", TLoadType::Object);
    Game::App::isInited = true; // or the map would begin the entry flow
    const auto map = Scene::New("Map")->Add<Game::Map>();
    map->info = info;
    Game::Map::current = map;
    // An empty handler stands in for whatever would otherwise follow on entering the map.
    Game::Map::onEnter = [](const std::shared_ptr<Game::MapInfo>&) {};
    map->EnterGame();
    // The emptied Template list is the sign that the map has dealt with it. The Object entry is
    // listed too but not checked.
    EXPECT_TRUE(Testing::StepUntil([&] { return info->preload->Get(TLoadType::Template).empty(); }, 5));
}
