/*
 * Drives the preview cameras and the level map through a running game, frame by frame, and checks
 * the scene objects that result. SetUp starts the services and item manager before the cameras,
 * and keeps the preview anchor under which shown models appear as children. Most tests then issue
 * requests, step frames where the work takes some, and count or inspect those children.
 */
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "features/preview/ChooseLevelCamera.h"
#include "features/preview/PreviewCamera.h"
#include "features/preview/PreviewItemCamera.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/ui/CanvasCamera.h"
#include "game/utils/Layers.h"
#include "testing/GameTest.h"

using namespace Engine;
using namespace Game;
using Testing::StepFrames;

namespace {
struct Previews : Testing::GameTest {
    void SetUp() override {
        StartServices();
        ItemMgr::Initialize();
        CanvasCamera::Initialize();
        PreviewCamera::Initialize();
        PreviewItemCamera::Initialize();
        anchor = PreviewCamera::ins->anchor;
    }

    Ref<SceneObject> anchor;
};

TEST_F(Previews, AGirlAppearsInTheThirdFrameAndGoesWithTheMap) {
    PreviewCamera::Show(1, 1, 1, 1, {0, 0, 25});
    StepFrames(1);
    EXPECT_EQ(anchor->ChildCount(), 0);
    StepFrames(1);
    EXPECT_EQ(anchor->ChildCount(), 1);
    EXPECT_NEAR(anchor->LocalAngles().y, 240, 0.01f) << "that is -120";

    // This second request is still under way when Clear comes. Five frames are more than the two a
    // girl needs above, so a request that survived would show up as a child.
    PreviewCamera::Show(1, 2, 1, 1, {0, 0, 25});
    CanvasCamera::Clear();
    StepFrames(5);
    EXPECT_EQ(anchor->ChildCount(), 0) << "neither the shown girl nor the one under way";
}

TEST_F(Previews, CachedGirlsOfOneNameAreToldApart) {
    int built = 0;
    // Genre and type stay at 1 and 2, so only the last two numbers can tell the cached girls
    // apart. The callback counts real builds, and a repeat of (1, 1) must leave the count at 1.
    const auto show = [&](std::uint32_t particular, std::uint32_t level) {
        PreviewCamera::AddCacheCharactor(ItemMgr::CreateItem(1, 2, particular, level), {}, {}, Vec3::One, "",
                                         [&](const Ref<SceneObject>&) { ++built; });
    };
    show(1, 1);
    show(1, 1);
    EXPECT_EQ(built, 1);
    show(7, 3);
    EXPECT_EQ(built, 2);
    EXPECT_EQ(PreviewCamera::ins->cache->ChildCount(), 2);
    EXPECT_FALSE(PreviewCamera::ins->cache->Child(0)->IsActive());
}

TEST_F(Previews, CachedModelsKeepTheirPlaceWhenShownAgain) {
    const std::string path = "Weapon/Preview/pistol.prefab";
    PreviewCamera::AddCache(path, {1, 2, 3}, {}, Vec3::One);
    const auto model = PreviewCamera::ins->cache->Child("pistol");
    EXPECT_EQ(model->Layer(), 0) << "as in the prefab";

    PreviewCamera::HideCache("pistol");
    // The second call passes a zero position, yet the model must stay at {1, 2, 3}: showing it
    // again changes activity and layer, not the place.
    PreviewCamera::AddCacheModel(path, {}, {}, Vec3::One);
    EXPECT_TRUE(model->IsActive());
    EXPECT_EQ(model->Layer(), Game::Layers::ShowModel);
    EXPECT_EQ(model->LocalPosition(), (Vec3{1, 2, 3}));
}

TEST_F(Previews, ARowPresentsOneWeapon) {
    for (int i = 0; i < 7; ++i) PreviewItemCamera::AddShow(ItemMgr::CreateItem(2, 1, 1, 1), {}, false, "");
    PreviewItemCamera::Show(3, 1);
    for (int i = 0; i < 7; ++i) EXPECT_EQ(anchor->Child(i)->IsActive(), i == 3) << i;
    EXPECT_NEAR(Distance(anchor->Child(3)->LocalPosition(), {0.2f, -0.014f, 25}), 0, 1e-5f);
    EXPECT_FLOAT_EQ(anchor->Child(3)->LocalScale().x, 1.04f);

    PreviewItemCamera::Hide();
    // Hide has emptied the row, so index 0 no longer exists; Show must cope with that and add
    // nothing.
    PreviewItemCamera::Show(0, 0);
    EXPECT_EQ(anchor->ChildCount(), 0);
}

TEST_F(Previews, TheMapTellsWhichLevelIsTouched) {
    Scene::LoadNow("LevelMap");
    StepFrames(1);
    // Replaces the script function by one that joins its arguments with spaces in the global
    // `told`, which Eval reads below.
    RunLua("UI.Call = function(...) told = table.concat({...}, ' ') end");
    const auto map = ChooseLevelCamera::ins();
    map->LoadLevelPrefab("LevelMap/Town.prefab", 1);
    for (int slot = 1; slot <= map->maxCount; ++slot) map->InitChildItem("LevelMap/School.prefab", slot);

    InputFeed::Press(0, map->GetScreenPosition(3, {0, 0.9f, 0}).XY());
    StepFrames(2);
    map->ClickModel();
    EXPECT_EQ(Eval("told"), "UI_LevelMapNew ModelEnterFight 3");

    map->childItems.clear(); // as a script may do
    map->UpdateChildItemState(3, Color::White);

    // Both errors are announced before the calls that log them.
    Testing::ExpectError("no slot 7");
    Testing::ExpectError("Gone.prefab");
    map->FocusOnChild(7, {}, true);
    const auto town = map->curLevelObj;
    map->LoadLevelPrefab("LevelMap/Gone.prefab", 1);
    EXPECT_TRUE(town->IsActive()) << "the camera stays in it";
}
} // namespace
