/*
 * Runs the asset pools, the preloading that fills them, the named object pools and the prefab
 * loaders against small made-up bundles. A typical test mounts its content with
 * TestContent::Begin, sets up the cache or the fight, acts, and then steps the app, because
 * Scene::Destroy and the loaders take effect only with a later frame. AssetCache::Ins and
 * Fight::Ins are static and outlive a single line of setup, so tests assign or initialize what
 * they rely on. Errors that a test provokes are announced beforehand with ExpectError.
 */
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/assets/AssetsUnload.h"
#include "game/assets/Loaders.h"
#include "game/assets/Pool.h"
#include "game/assets/PreloadAsset.h"
#include "game/config/records/Items.h"
#include "game/fight/level/Fight.h"
#include "game/fight/preload/AssetPreload.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include "testing/TestContent.h"
#include <gtest/gtest.h>

using namespace Game;
using namespace Engine;

namespace {
const std::string prefabFolder = "Assets/_Game/AssetBundle/Prefabs/";

// Mounts two prefabs and starts the cache. The template of "a" stands at x = 1, so a copy that
// keeps its place can be told from one that was reset to zero.
struct Instances : testing::Test {
    Instances() {
        TestContent::Begin({{"a.u",
                             {{{prefabFolder + "Character/a.prefab", R"({"position": [1, 0, 0]})"},
                               {prefabFolder + "b.prefab", "{}"}}}}});
        AssetCache::Init();
    }

    // Takes a full path that already has a pool.
    static int Idle(const std::string& path) {
        return static_cast<int>(AssetCache::Ins->cacheList[path]->unuseList.size());
    }
};

TEST_F(Instances, CloseTheirBundleWhenTheyGo) {
    const std::string path = prefabFolder + "b.prefab";
    const auto object = Scene::Copy(Assets::Load<SceneObject>(path, Assets::Way::WithScene));
    object->Add<UnloadBundleInDestroy>()->SetUnloadBundle(path, /*paramUnloadAllLoadedObjecgs=*/true);
    EXPECT_TRUE(AssetsUnload::DebugHasBundle("a.u"));
    // DestroyNow acts at once, so the bundle can be checked without stepping a frame.
    Scene::DestroyNow(object);
    EXPECT_FALSE(AssetsUnload::DebugHasBundle("a.u"));
}

TEST_F(Instances, AreReusedByPath) {
    // Meant for the last line of this test, where the short path "none" is completed to one ending
    // in "none.prefab".
    Testing::ExpectError("none.prefab");
    const std::string path = prefabFolder + "Character/a.prefab";
    const auto a = AssetCache::Alloc("Character/a", AssetType::Monster, Vec3{0, 5, 0});
    ASSERT_TRUE(a && a->IsActive());
    EXPECT_EQ(a->Position(), (Vec3{0, 5, 0}));
    // The full path leads to the same pool as the short one above. As `a` is still in use, a
    // second instance has to be made.
    const auto b = AssetCache::Alloc(path, AssetType::Monster);
    EXPECT_NE(a, b);
    EXPECT_EQ(b->Position(), Vec3::Right) << "as the template stands";
    EXPECT_EQ(AssetCache::GetPath(a), path);

    AssetCache::Free(a);
    // The second call must change nothing; otherwise the idle count below would be 2.
    AssetCache::Free(a);
    EXPECT_TRUE(!a->IsActive() && AssetCache::Has(a) && Idle(path) == 1);
    EXPECT_EQ(AssetCache::Alloc(path, AssetType::Monster), a);
    // Freed at height 5 and handed out without a position, it must stand at the zero that Free has
    // set, not at the template's x = 1.
    EXPECT_EQ(a->LocalPosition(), Vec3());

    // Two instances are in use, which is below 3, so all 9 are added. That makes 11, and the next
    // call, with a limit of 11, is refused.
    EXPECT_TRUE(AssetCache::Cache(path, 9, 3)) << "the limit is asked for only once";
    EXPECT_FALSE(AssetCache::Cache(path, 1, 11));
    // The nine idle instances go, while `a` and `b` keep the pool alive.
    AssetCache::DestroyFromCache(path);
    EXPECT_TRUE(AssetCache::Has(path) && Idle(path) == 0) << "some are handed out";
    // Leaves the pool without a template, so the path gives nothing until the pool itself is
    // removed below and the next Alloc loads the prefab anew.
    AssetCache::Destroy(path, false);
    EXPECT_FALSE(AssetCache::Alloc(path, AssetType::Monster));
    AssetCache::Destroy(path, true);
    EXPECT_TRUE(AssetCache::Alloc(path, AssetType::Monster));
    // The two instances were destroyed above, but their references turn null only once a frame has
    // passed.
    App::Step(0.1);
    EXPECT_FALSE(a || b);

    const auto other = Scene::New("other");
    AssetCache::Free(other);
    App::Step(0.1);
    EXPECT_FALSE(other) << "no pool made it";
    EXPECT_FALSE(AssetCache::Alloc("none", AssetType::Monster));
}

TEST_F(Instances, SingleOnesAreMadeAnew) {
    Testing::ExpectError("failed to load asset");
    const auto only = AssetCache::LoadOnly(prefabFolder + "b.prefab", {1, 2, 3}, Rotation::Identity);
    EXPECT_EQ(AssetCache::LoadOnly(prefabFolder + "b.prefab"), only);
    // The list still holds the dead reference; the next call must notice that and make another
    // instance.
    Scene::DestroyNow(only);
    EXPECT_TRUE(AssetCache::LoadOnly(prefabFolder + "b.prefab"));
    EXPECT_FALSE(AssetCache::LoadOnly("none.prefab"));

    using Mode = AssetCache::ObjectRef;
    // The failed load is held as null under its path, which is why Has is true afterwards. Not
    // then drops the entry.
    EXPECT_FALSE(AssetCache::LoadObject<SceneObject>("c.prefab", Mode::Always));
    EXPECT_TRUE(AssetCache::Has("c.prefab")) << "not tried again";
    AssetCache::LoadObject<SceneObject>("c.prefab", Mode::Not);
    EXPECT_FALSE(AssetCache::Has("c.prefab"));

    // Two caches exist for a moment. Clearing Ins by hand makes Init build a second one, and the
    // end of the first must not clear the reference to it.
    const auto first = AssetCache::Ins;
    AssetCache::Ins = nullptr;
    AssetCache::Init();
    Scene::DestroyNow(first->Object());
    EXPECT_TRUE(AssetCache::IsInit()) << "the end of an older one leaves it alone";
}

TEST(AssetPreloadScheme, MakesFullPaths) {
    // Short paths go below the prefab folder, or beside it if they begin with "Preload", and a
    // leading slash is dropped. What follows ".prefab" is cut off. A path that ends in a slash or
    // has another extension gets no ".prefab".
    const std::pair<const char*, std::string> cases[] = {
        {"Monster/Boss", prefabFolder + "Monster/Boss.prefab"},
        {"/Preload/Fx/a", "Assets/_Game/AssetBundle/Preload/Fx/a.prefab"},
        {"Preload/b.prefab", "Assets/_Game/AssetBundle/Preload/b.prefab"},
        {"/Role/c", prefabFolder + "Role/c.prefab"},
        {"Assets/_Game/AssetBundle/Prefabs/x.prefab.bak", prefabFolder + "x.prefab"},
        {"UI/Panel/", prefabFolder + "UI/Panel/"},
        {"Anim/Run.controller", prefabFolder + "Anim/Run.controller"}};
    for (auto& [path, full] : cases) EXPECT_EQ(AssetPreloadScheme::FixPrefabPath(path), full);
}

TEST(AssetPreload, FillsTheCacheAndFreesWhatNoMonsterNeeds) {
    const std::string root = "Assets/_Game/AssetBundle/Preload/";
    TestContent::Begin(
        {{"a.u",
          {{{prefabFolder + "x.prefab", "{}"},
            {prefabFolder + "y.prefab", "{}"},
            {prefabFolder + "girl.prefab", "{}"},
            {root + "GirlResource/Girl1-2-3-4.json", R"({"resource": {"girl": {"type": "Girl", "count": 20}}})"},
            {root + "LevelResource/Level-1.json", R"({
                "monInfo": {"5": {"resourceName": ["x"], "count": 3}, "6": {"resourceName": ["x", "y"], "count": 2}},
                "resource": {"x": {"count": 0}, "y": {"count": 2}, "girl": {"count": 1}, "z": {"dontPreload": true},
                             "w.png": {}}})"}}}}});
    AssetCache::Init();
    auto data = std::make_shared<PlayerFightingData>();
    data->mainCard = std::make_shared<CharacterCard>(std::make_shared<CharacterCardItemBaseInfo>());
    auto& info = *data->mainCard->TemplateInfo();
    // These four numbers form the name of the resource file mounted above, Girl1-2-3-4.json.
    info.Genre = 1, info.Detail = 2, info.Particular = 3, info.Level = 4;
    auto player = std::make_shared<Online::RoomPlayer>();
    player->fightData = {nullptr, data};
    Fight::Ins = std::make_shared<Fight>();
    Fight::Ins->room = std::make_shared<Online::BaseRoom>();
    Fight::Ins->room->players = {player};

    Testing::ExpectError("Lua.Initialize should be called"); // the level's list of drops is the scripts' to fill
    int ends = 0;
    const AssetPreload::Then end([&] { ++ends; });
    // No chapter is set yet, so there is nothing to load and the callback has run by the time DO
    // returns.
    AssetPreload::DO(end);
    EXPECT_TRUE(ends == 1 && AssetPreload::IsLoadEnd()) << "nothing to load without a scheme";
    AssetPreload::SetChapterId();
    AssetPreload::DO(end);
    // Loading is spread over frames, so the result can be checked only after some steps.
    Testing::StepFrames(10, 0.1);
    EXPECT_EQ(ends, 2);
    auto idle = [](const char* name) {
        return AssetCache::Ins->cacheList[prefabFolder + name + ".prefab"]->unuseList.size();
    };
    // The card asks for 20 of "girl" and the level for 1, and 8 are made. "x" asks for 0 and still
    // gets 1, while "y" gets its 2.
    EXPECT_EQ(idle("girl"), 8u);
    EXPECT_EQ(idle("x"), 1u);
    EXPECT_EQ(idle("y"), 2u);
    // Neither "z", which is marked dontPreload, nor the picture "w.png" is in the list.
    EXPECT_EQ(AssetPreload::Ins->loadedAssets, (std::vector<std::string>{"girl", "x", "y"}));

    // The level has 3 monsters of kind 5, which need "x", and 2 of kind 6, which need "x" and "y".
    // After these four one of kind 6 is left, so "x" must stay; the call below removes the last
    // one, and both prefabs go.
    for (int monster : {5, 5, 5, 6}) AssetPreload::CleanMonRes(monster);
    EXPECT_TRUE(AssetCache::Has(prefabFolder + "x.prefab"));
    AssetPreload::CleanMonRes(6);
    EXPECT_FALSE(AssetCache::Has(prefabFolder + "x.prefab") || AssetCache::Has(prefabFolder + "y.prefab"));

    // An end callback may start the next preload.
    AssetPreload::SetChapterId();
    AssetPreload::DO(AssetPreload::Then([&] { AssetPreload::DO(end); }));
    // Ends the first preload, whose callback starts the second at once. So loading isn't over yet,
    // and `ends` grows from 2 to 3 only with the next call.
    AssetPreload::ForceLoadEnd();
    EXPECT_FALSE(AssetPreload::IsLoadEnd());
    AssetPreload::ForceLoadEnd();
    EXPECT_TRUE(ends == 3 && AssetPreload::IsLoadEnd());
}

TEST(AssetPreloadScheme, CountsTheMonstersOfALevelThatPreloadsNothing) {
    TestContent::Begin({{"a.u",
                         {{{"Assets/_Game/AssetBundle/Preload/LevelResource/Level-1.json",
                            R"({"monInfo": {"5": {"count": 3, "dropCount": 2}}, "resource": {}})"}}}}});
    Fight::Ins = std::make_shared<Fight>();
    Fight::Ins->room = std::make_shared<Online::BaseRoom>();
    AssetPreloadScheme scheme;
    scheme.InitResource();
    // The 2 matches dropCount, not the 3 monsters in count, and it is found although "resource" is
    // empty.
    EXPECT_EQ(scheme.totalResource.dropMonCount(), 2);
}

// The order of the members matters: `row` is created below `list`, and the pool is created from
// `row`.
struct Pools : testing::Test {
    Ref<SceneObject> list = Scene::New("list"), row = Scene::New("row", list);
    Ref<Pool> pool = Pool::Create("rows", row);
};

TEST_F(Pools, HandOutCopiesBesideTheTemplate) {
    Testing::ExpectError("already has a pool named : rows");
    EXPECT_FALSE(Pool::Create("rows", row));
    // Creating the pool has hidden the template itself.
    EXPECT_FALSE(row->IsActive());
    // Changed after the pool was created, and the copy still shows it, so copies follow the
    // template's present state.
    row->SetLocalScale({2, 2, 2});
    const auto a = pool->Spawn("first");
    EXPECT_TRUE(a->IsActive() && a->Parent() == list && a->Name() == "first" && a->LocalScale().x == 2);
    pool->Free(a);
    EXPECT_FALSE(a->IsActive());
    EXPECT_EQ(pool->Spawn(), a);
    const auto foreign = Scene::New("foreign");
    // An object that the pool didn't make must not enter its list of unused ones.
    pool->Free(foreign);
    EXPECT_NE(pool->Spawn(), foreign);

    pool->IsOptimizing = true;
    pool->Free(a);
    // In this mode a freed object stays active and is moved far down instead of being hidden.
    EXPECT_TRUE(a->IsActive() && a->Position().y == -10000);

    // The name has to be free again before Create below, but Scene::Destroy acts only with the
    // next frame. When the old pool then really goes, it must not take the new one's entry with
    // it.
    pool->Destroyed(); // as its owner does to replace it
    Scene::Destroy(pool);
    const auto next = Pool::Create("rows", row);
    App::Step(0.1);
    EXPECT_EQ(Pool::Get("rows"), next);
}

TEST_F(Pools, KeepParkedObjectsUntilTheFrameEnds) {
    const auto a = pool->Spawn(), b = pool->Spawn();
    pool->WaitFree("buff", a);
    // A key parks one object at a time, so parking `b` sends `a` to the unused ones.
    pool->WaitFree("buff", b);
    EXPECT_EQ(pool->unused.size(), 1u) << "one for each key";
    EXPECT_EQ(pool->RebootSpawn("buff"), b);
    App::Step(0.1);
    // `b` was taken back before the frame ended, so the end of the frame must leave it active.
    EXPECT_TRUE(b->IsActive());
    pool->WaitFree("buff", b);
    // Frees the parked object too, so the two calls to Spawn below get `a` and then `b`.
    pool->FreeAll();
    EXPECT_EQ(pool->Spawn(), a);
    EXPECT_EQ(pool->Spawn(), b);
    App::Step(0.1);
    EXPECT_TRUE(b->IsActive()) << "handed out again";
    pool->WaitFree("buff", b);
    App::Step(0.1);
    // This time nobody took `b` back, so the end of the frame moved it to the unused ones, while
    // `a` is still handed out.
    EXPECT_EQ(pool->unused.size(), 1u);
}

TEST_F(Instances, ComeIntoScenesByLoaders) {
    Testing::ExpectError("ChangeLayer错误");
    // Takes away the content that the fixture has mounted, so the attached prefab can't load until
    // Begin is called again below.
    Assets::Destroy();
    const auto object = Scene::New("holder");
    // Kept inactive while the fields are filled, so the component doesn't start with half of them.
    object->SetActive(false);
    const auto attach = object->Add<AttachObject>();
    attach->objPath = "b.prefab";
    attach->objName = "attached";
    attach->layerName = "UI";
    object->SetActive(true);
    App::Step(0.1);
    EXPECT_FALSE(attach->obj) << "waits for the loader";
    TestContent::Begin({{"b.u", {{{prefabFolder + "b.prefab", "{}"}}}}});
    App::Step(0.1);
    ASSERT_TRUE(attach->obj);
    // The component switches itself off once its object is attached.
    EXPECT_TRUE(attach->obj == object->Child("attached") && attach->obj->Layer() == 5 && !attach->IsEnabled());

    const auto loader = object->Add<PrefabLoader>();
    loader->prefabPath = "b";
    loader->prefabLayer = "UI";
    loader->positionType = PrefabLoader::PositionType::LocalPosition;
    loader->position = {1, 2, 3};
    App::Step(0.1);
    ASSERT_TRUE(loader->obj);
    EXPECT_TRUE(loader->obj->Parent() == object && loader->obj->LocalPosition() == (Vec3{1, 2, 3}));

    // From here on Alloc returns null for this path, so the next loader must get its object in
    // another way, and it must be a copy and not the shared template.
    AssetCache::Destroy(prefabFolder + "b.prefab", false); // the pool gives none any more
    const auto next = Scene::New("next")->Add<PrefabLoader>();
    next->prefabPath = prefabFolder + "b.prefab";
    App::Step(0.1);
    ASSERT_TRUE(next->obj);
    EXPECT_NE(next->obj, Assets::Load<SceneObject>("b.prefab", Cache::Unload::Temp5)) << "a copy";
}

TEST(PreloadAsset, WarmsEachTemplateUpOnce) {
    Assembly template_(true);
    const auto source = Scene::New("t");
    template_.Finish();
    // The entry without a template must be passed over.
    const PreloadAsset::Templates loaded{
        {"a/Prefabs/Monster/m", source}, {"a/Prefabs/none", nullptr}, {"a/Prefabs/Bullet/b", source}};
    auto count = [] {
        const auto roots = Scene::Active()->Roots();
        return std::ranges::count_if(roots, [](auto& root) { return root->Name() == "t(Clone)"; });
    };
    PreloadAsset::CallbackCompletedLoadAsset(loaded, {9, 9, 9});
    PreloadAsset::CallbackCompletedLoadAsset(loaded, {9, 9, 9});
    // Two calls with two usable templates give 2 copies and not 4, because a path is warmed up
    // only once.
    EXPECT_EQ(count(), 2);
    App::Step(0.1);
    // One of the two copies goes with the first step, and the other is gone after a further
    // second.
    EXPECT_EQ(count(), 1);
    App::Step(1);
    App::Step(0.1);
    EXPECT_EQ(count(), 0);
    PreloadAsset lists;
    lists.Get(TLoadType::Object).push_back("x");
    lists.Add("y", TLoadType::Object);
    // Only "y" is in the list after Add, although "x" was pushed through Get before it.
    EXPECT_EQ(lists.Get(TLoadType::Object), std::vector<std::string>{"y"});
}
} // namespace
