/*
 * Tests the asset helpers against small bundles that TestContent builds in memory from names,
 * paths and texts. The Sprites fixture holds a packed sheet and a plain picture, and its tests
 * follow them through atlases, the loader's cache and unloading. The other tests each set up their
 * own content, files or panel. Much of the tested state is static, such as the atlas manager, the
 * collector's switch and the load times, so the order of steps within a test matters.
 */
#include "engine/render/Material.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiText.h"
#include "game/assets/AssetCartoon.h"
#include "game/assets/AssetCollector.h"
#include "game/assets/AssetsUnload.h"
#include "game/assets/RecordAsset.h"
#include "game/assets/SpriteAtlasMgr.h"
#include "game/assets/bundles/BundlePanel.h"
#include "game/assets/bundles/BundleScene.h"
#include "game/package/Dir.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include "testing/TestContent.h"
#include <gtest/gtest.h>

using namespace Game;
using namespace Engine;

namespace {
const std::string textures = "Assets/_Game/AssetBundle/Textures/";

// The picture is 8 by 4 pixels, so two sprites of 4 by 4 fill it exactly.
std::string Picture() {
    const Ref<Texture> texture = new Texture(8, 4);
    const Bytes png = texture->ToPng();
    return {png.begin(), png.end()};
}

// "common.u" has a sheet with the sprites "ok" on the left and "no" on the right, and an atlas
// that lists the sheet. "card.u" has a picture without sprites, and a material that uses it by its
// full path.
struct Sprites : testing::Test {
    Sprites() {
        const std::string common = textures + "UI/Common/Common";
        TestContent::Begin(
            {{"common.u",
              {{{common + ".png", Picture()},
                {common + ".png.sprites",
                 R"([{"name": "ok", "area": [0, 0, 4, 4]}, {"name": "no", "area": [4, 0, 4, 4]}])"},
                {common + ".spriteatlas", "[\"" + common + ".png\"]"}}}},
             {"card.u",
              {{{textures + "Card/1.png", Picture()},
                {textures + "Card/1.mat",
                 R"({"shader": "Standard", "values": {"_MainTex": "Assets/_Game/AssetBundle/Textures/Card/1.png"}})"}}}}});
    }
};

TEST_F(Sprites, ComeFromAtlasesAndSheets) {
    Testing::ExpectError("can not load");
    Testing::ExpectError("Missing.spriteatlas");
    auto& atlases = *SpriteAtlasMgr::Ins;
    const auto ok = Assets::LoadSprite("UI/Common/ok.png");
    ASSERT_TRUE(ok);
    EXPECT_EQ(ok->Area(), (Rect{0, 0, 4, 4}));
    // The first path finds the atlas but no such sprite in it. The second has no folder, so its
    // atlas name is empty and no atlas is looked for.
    EXPECT_FALSE(atlases.LoadSprite("UI/Common/none.png") || atlases.LoadSprite("x.png"));
    const auto card = Assets::LoadSprite("Card/1.png");
    ASSERT_TRUE(card);
    // The whole picture serves as the sprite, 8 pixels wide, unlike the 4 pixels of a packed one.
    EXPECT_EQ(card->Area().width, 8);
    EXPECT_EQ(Assets::Load<Texture>("Card/1.png", Cache::Unload::Temp5), card->Texture()) << "one path, two kinds";
    const auto material = Assets::Load<Material>(textures + "Card/1.mat", Cache::Unload::Temp5);
    EXPECT_EQ(material->MainTexture(), card->Texture());

    Ref<Sprite> loaded;
    Start(Assets::ins->LoadAssetAsync<Sprite>(
        "UI/Common/no.png", Assets::Then<Sprite>([&](Ref<Sprite> s) { loaded = s; }), Cache::Unload::Temp10));
    // The load waits for the bundle and then for its sprites, so it needs some frames before the
    // callback has run.
    Testing::StepFrames(5, 0.1);
    EXPECT_TRUE(loaded && loaded->Name() == "no");
    EXPECT_TRUE(Assets::ins->Load<Sprite>("UI/Common/ok.png", Cache::Unload::Temp10)) << "came in with the other";

    int answers = 0;
    // Called twice on purpose: with two handlers the request for "Common" would be answered twice.
    atlases.InitAtlasRequested();
    atlases.InitAtlasRequested();
    atlases.OnLoadingScene();
    // Unloading the atlas destroys its sprites, and a Ref to a destroyed object reads as null.
    EXPECT_FALSE(ok);
    SpriteAtlas::Request("Common",
                         SpriteAtlas::Taker([&](Ref<SpriteAtlas> atlas) { answers += atlas->Find("ok") ? 1 : 100; }));
    SpriteAtlas::Request("Missing", SpriteAtlas::Taker([&](Ref<SpriteAtlas>) { answers += 100; }));
    // Exactly 1 means that "Common" was loaded afresh and answered once with "ok" in it, and that
    // "Missing" got no answer. A second handler would make it 2, and the other failures add 100.
    EXPECT_EQ(answers, 1);
}

TEST(SpriteAtlasMgr, KnowsThePathsOfAtlases) {
    EXPECT_EQ(SpriteAtlasMgr::GetAtlasName("Num/3.png"), "Num");
    // The empty piece between the two slashes is dropped and doesn't count as a folder.
    EXPECT_EQ(SpriteAtlasMgr::GetAtlasName("UI//Common/ok.png"), "Common");
    EXPECT_EQ(SpriteAtlasMgr::GetAtlasPath("Num"), textures + "Num/Num.spriteatlas");
    EXPECT_EQ(SpriteAtlasMgr::GetAtlasPath("UI_CommonD"), textures + "UI/Dynamic/UI_CommonD/UI_CommonD.spriteatlas");
    EXPECT_EQ(SpriteAtlasMgr::GetAtlasPath("Common"), textures + "UI/Common/Common.spriteatlas");
}

TEST_F(Sprites, TrackedTexturesGoWithTheScene) {
    const auto texture = Assets::Load<Texture>("Card/1.png", Cache::Unload::WithScene);
    AssetsUnload::AddTextures("Card/1.png", texture);
    // Bundles are known by their full file name, with the ending.
    EXPECT_TRUE(AssetsUnload::DebugHasBundle("card.u") && !AssetsUnload::DebugHasBundle("card"));
    AssetsUnload::RemoveTexture2D(texture);
    // Removing the texture destroys it and also closes the bundle it came from.
    EXPECT_FALSE(texture || AssetsUnload::DebugHasBundle("card.u"));
    EXPECT_EQ(AssetsUnload::loadedTextures.Count(), 0);
    // The names match by how they begin, and case counts: "settingx.u" is kept, but neither
    // "Setting.u" nor "ui_lua.u" is.
    EXPECT_TRUE(AssetsUnload::IsDontUnload("settingx.u") && AssetsUnload::IsDontUnload("lua.u"));
    EXPECT_FALSE(AssetsUnload::IsDontUnload("Setting.u") || AssetsUnload::IsDontUnload("ui_lua.u"));
}

// The script mixes commands with comments, an empty line and an id that is no number. The assets
// must come out in the order of the script.
TEST(AssetCartoon, ListsWhatAScriptNeeds) {
    TestContent::Begin({{"setting.u",
                         {{{"Assets/_Game/SettingGen/Audio/audio.txt",
                            "INT\tSTR\nnote\tnote\nId\tpath\n7\tAudio/seven\n12\tAudio/twelve\n"}}}}});
    const std::string file = Path::DataFolder() + "/comic.txt";
    File::Write(file,
                "particle fx/boom -- big flash\n-- particle no\n\nrawimage bg/room.png\ncall load_l2d_alba (3, 1)\n"
                "call load_l2d_lora (12, 1)\nsound 12 music 7\nsound abc\nparticle rawimage x\n");
    const auto needs = AssetCartoon::RunAnalysisAsset(file);
    // The first number of a call picks the "l2d" folder, 3 giving "l2d03". The girl's folder
    // depends on the command, too: the same 1 gives "girl01" for alba and "girl103" for lora. In
    // the last line "particle" has no path of its own, so only the raw image counts.
    EXPECT_EQ(needs.assets,
              (std::vector<std::string>{"Assets/_Game/AssetBundle/Prefabs/fx/boom.prefab", textures + "bg/room.png",
                                        "Assets/_Game/AssetBundle/Live2D/girl01/l2d03",
                                        "Assets/_Game/AssetBundle/Live2D/girl103/l2d12", textures + "x.png"}));
    // The ids 12 and 7 are looked up in the audio table; "abc" adds nothing.
    EXPECT_EQ(needs.audios, (std::vector<std::string>{"Audio/twelve", "Audio/seven"}));
    EXPECT_TRUE(AssetCartoon::RunAnalysisAsset("/none").assets.empty());
    File::Write(file, "call load_l2d_alba");
    // A call without its numbers throws, whereas a missing file just gives empty lists.
    EXPECT_ANY_THROW(AssetCartoon::RunAnalysisAsset(file));
}

TEST(AssetCollector, WritesEachMissingPathOnce) {
    Testing::ExpectError("目录不存在");
    Testing::ExpectError("未设置保存路径");
    const std::string folder = Dir::storage() + std::string(AssetCollector::DefaultPath);
    AssetCollector::AddAsset("a");
    EXPECT_FALSE(Folder::Exists(folder)) << "off at first";
    AssetCollector::SetOpen(true);
    for (auto path : {"a", "a", "b"}) AssetCollector::AddAsset(path); // in the same moment
    // Counted before the merge, which writes its total into the same folder.
    EXPECT_EQ(Folder::Files(folder).size(), 2u);
    AssetCollector::MergeAllAssets();
    EXPECT_EQ(File::ReadText(folder + "AssetCollection_total.json"),
              "{\n  \"assets\": [\n    \"a\",\n    \"b\"\n  ]\n}");
    EXPECT_EQ(AssetCollector::ReadAllAssets()->size(), 2u);
    AssetCollector::SavePath = "../outside/";
    AssetCollector::AddAsset("c");
    // A save path that leads out of the storage folder is refused with an error, and nothing is
    // created there.
    EXPECT_FALSE(Folder::Exists(Dir::storage() + "../outside"));
}

TEST(RecordAsset, ReadsPreloadFilesAndKeepsTheLongestTime) {
    Testing::ExpectError("Preload/5.txt");
    TestContent::Begin(
        {{"setting.u", {{{"Assets/_Game/SettingGen/Preload/1001.txt", R"({"0": ["a"], "1": ["b", "c"]})"}}}}});
    EXPECT_EQ(RecordAsset::GetPreload(1001).Get(RecordAsset::FILE_OTHEROBJECT_ID).size(), 2u);
    EXPECT_TRUE(RecordAsset::GetPreload(1).empty() && RecordAsset::GetPreload(5).empty());
    // The longest time stands in the middle, so it must replace a shorter one and then withstand
    // another.
    for (float seconds : {0.25f, 0.5f, 0.125f}) RecordAsset::SetLoadTimeLength("a", seconds);
    RecordAsset::SetLoadTimeLength("b", 1);
    EXPECT_EQ(RecordAsset::LoadTimeToString(), "[a=0.5],[b=1]");
}

TEST(BundlePanel, ListsTheLargestBundlesFirst) {
    TestContent::Begin({});
    const auto screen = Scene::New("panel"), row = Scene::New("row", screen), name = Scene::New("Name", row);
    name->Add<UiText>();
    // The panel stays inactive until its fields and the bundles are set, because activating it is
    // what fills the rows.
    screen->SetActive(false);
    const auto panel = screen->Add<BundlePanel>();
    panel->Template = row;
    panel->TextSize = Scene::New("size")->Add<UiText>();
    const auto bundles = Assets::GetBundles();
    bundles->Add("b", nullptr, Cache::Unload::Never, 5);
    bundles->Add("a", nullptr, Cache::Unload::Never, 5);
    // 3 << 30 is 3,221,225,472 bytes, more than an int holds, so this also covers the size text
    // for large numbers.
    bundles->Add("huge", nullptr, Cache::Unload::Never, std::int64_t(3) << 30);
    screen->SetActive(true);
    ASSERT_EQ(panel->objs.size(), 3u);
    auto shown = [&](int i) { return panel->objs[i]->Child("Name")->Get<UiText>()->Text(); };
    // The two bundles of 5 bytes were added as "b", "a" and must appear by name.
    EXPECT_EQ(shown(0) + shown(1) + shown(2), "hugeab");
    EXPECT_EQ(panel->TextSize->Text(), "总大小: 3,072.000M");
    bundles->UnloadAll();
    panel->Refresh();
    // With no bundles left one placeholder row remains, and the spare rows are hidden but still in
    // objs.
    EXPECT_TRUE(shown(0) == "Test Data" && !panel->objs[1]->IsActive());
}

TEST(BundleScene, NamesTheBundleOfAScene) {
    TestContent::Begin({{"setting.u",
                         {{{"Assets/_Game/SettingGen/Map/ScenePath.txt",
                            R"({"sceneToPaths": {"Hall": "Assets/Scenes/Hall.scene"}})"}}}},
                        {"scenes/hall.u", {{{"Assets/Scenes/Hall.scene", "[]"}}}}});
    EXPECT_EQ(BundleScene::GetBundleName("Hall"), "scenes/hall.u");
    // A scene that the table doesn't list gets a name made from its own, in lower case.
    EXPECT_EQ(BundleScene::GetBundleName("Yard"), "scenes/ssc_yard.u");
    EXPECT_EQ(BundleScene::GetBundleName(""), "");
    EXPECT_EQ(BundleScene::GetDontUpdateBundleName("Yard"), "dontupdate/scenes/ssc_yard.u");
    EXPECT_EQ(BundleScene::GetScenePath("Yard"), "Yard");
    const std::string own = Path::DataFolder() + "/x";
    // Making a URL of something that is one already must not add a second prefix.
    EXPECT_EQ(BundleScene::Url(BundleScene::Url(own)), "file:///" + own);
}
} // namespace
