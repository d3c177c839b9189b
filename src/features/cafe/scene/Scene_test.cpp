/*
 * Plays through the cafe's scene by way of its controllers and checks both sides of the result:
 * the items' data, such as Parent and Room, and their objects in the scene. A test starts in a
 * freshly entered cafe, gives the player pieces with guids from 20001 on, places them and then
 * calls the scene or the editor. An item without a Pool has no object in the scene, and one with
 * Room 0 is stored. Low guids, such as those of walls and the counter, belong to pieces that the
 * house has from the start.
 */
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/editor/NCafeEditorController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/scene/NCafeHitGridController.h"
#include "features/cafe/scene/NCafeInput.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/ui/widgets/followers/Followers.h"
#include "protocol/gsproto/House.h"
#include "testing/CafeTest.h"

namespace {
using namespace Game;
using Engine::Vec3;
using M = NCafeManager;

class CafeSceneTest : public Testing::CafeTest {
  protected:
    void SetUp() override {
        CafeTest::SetUp();
        EnterCafe();
    }

    static constexpr std::uint32_t Theme = 1;

    // {Vase, 20002, 1} is a vase on the cell (1, 1) of the piece with guid 20002.
    struct ThemePiece {
        std::uint32_t kind;
        std::uint32_t carrier; // its guid
        std::uint32_t cell;    // in both directions
    };

    // Gives the player a theme of her own for the cafe.
    static void AddTheme(std::initializer_list<ThemePiece> pieces) {
        const auto theme = std::make_shared<gsproto::decorationTheme>();
        theme->set_themeId(Theme);
        theme->set_roomtype(static_cast<std::uint32_t>(NCafeAreaType::Cafe));
        for (const ThemePiece& piece : pieces) {
            const auto pose = std::make_shared<gsproto::objPose>();
            pose->set_templateId(piece.kind);
            // Takes the guid of the carrier, in spite of its name.
            pose->set_parentTemplateId(piece.carrier);
            pose->set_posX(piece.cell);
            pose->set_posY(piece.cell);
            theme->add_poses(pose);
        }
        M::Data->OnUpdateTheme(theme);
    }

    static std::pair<std::uint32_t, std::uint32_t> StartOf(std::uint32_t guid) {
        // The item must exist, as the pointer isn't checked.
        const auto item = M::Data->GetItem(guid);
        return {item->X, item->Y};
    }
};

TEST_F(CafeSceneTest, PiecesStandTurnAndLeaveTogether) {
    M::Editor->StartEditorMode();
    const auto table = AddPiece(RoundTable, 20001), vase = AddPiece(Vase, 20002);
    ASSERT_TRUE(Place(20001, CafeFloor, 3, 2));
    ASSERT_TRUE(Place(20002, 20001, 1, 1));
    EXPECT_EQ(vase->Pool->Obj->Parent(), table->Pool->Obj);
    EXPECT_TRUE(M::HitGrid->CheckItemPosValid(20001));
    EXPECT_FALSE(M::Scene->OnUpdateObjPosition(20001, 20002, {})); // it would stand on itself

    // Turns are relative: after 90 and -90 the table must be back on its first cell.
    M::Scene->RotateItem(20001, 90);
    EXPECT_EQ(table->RegionSize, SVector2(4, 5));
    M::Scene->RotateItem(20001, -90);
    EXPECT_EQ(StartOf(20001), std::pair(3u, 2u));

    const auto plant = AddPiece(Plant, 20003);
    // The table starts at (3, 2) and covers at least four cells each way, so (4, 4) lies in it.
    // Place still succeeds, since a piece may be put down where it doesn't fit and is judged by
    // CheckItemPosValid.
    ASSERT_TRUE(Place(20003, CafeFloor, 4, 4));
    EXPECT_FALSE(M::HitGrid->CheckItemPosValid(20003)); // where the table stands
    ASSERT_TRUE(Place(20003, CafeFloor, 20, 4) || M::Scene->OnUpdateObjPosition(20003, CafeFloor, {20, 4}));
    EXPECT_TRUE(M::HitGrid->CheckItemPosValid(20003));

    // The table is selected when it goes, and it has to take the vase along.
    M::Scene->OnDiyObjSelected(20001);
    M::Scene->OnRemoveObject(20001);
    EXPECT_FALSE(table->Pool);
    EXPECT_FALSE(vase->Pool);
    EXPECT_EQ(vase->Room, 0u);
}

TEST_F(CafeSceneTest, HiddenCustomersTakeNoTaps) {
    constexpr int Finger = 0;
    constexpr std::uint32_t Table = 20001;
    AddPiece(RoundTable, Table);
    ASSERT_TRUE(Place(Table, CafeFloor, 20, 10));
    M::Editor->StartEditorMode();
    Testing::StepSeconds(1); // the camera flies up
    const auto camera = Engine::Camera::Main();
    const Vec3 place = M::Data->GetItem(Table)->Pool->Obj->Position() + Vec3{0, 0.7f, 0};
    const auto customer = Engine::Scene::New("customer");
    // Halfway on the line to the camera, the customer covers the table at the very point that is
    // tapped.
    customer->SetPosition(Engine::Lerp(place, camera->Object()->Position(), 0.5f));
    customer->Add<Engine::BoxCollider>()->SetTrigger(true);

    // Worked out after the camera has come to rest, or the point on the screen would no longer
    // match the table.
    const Engine::Vec2 point = camera->WorldToScreen(place).XY();
    Engine::InputFeed::Press(Finger, point);
    Testing::StepFrames(2);
    Engine::InputFeed::Lift(Finger, point);
    Testing::StepFrames(2);
    EXPECT_EQ(M::Scene->SelectItemGuid(), Table);
}

TEST_F(CafeSceneTest, ReplacementsHideWhatTheyReplace) {
    constexpr std::uint32_t Counter = 58, Place7 = 7;
    const auto counter = M::Data->GetItem(Counter);
    ASSERT_TRUE(counter->Pool);
    const auto other = AddPiece(BlueCounter, 20001);
    ASSERT_TRUE(M::Scene->AddDiyObj(20001, Place7, 0, 0, nullptr));
    EXPECT_FALSE(counter->Pool && counter->Pool->Obj->IsActive());
    // The default piece comes back in two steps: the replacement leaves, then HandelDefaultShow is
    // called with it.
    M::Scene->OnRemoveObject(20001);
    M::Scene->HandelDefaultShow(other);
    EXPECT_TRUE(counter->Pool && counter->Pool->Obj->IsActive());
}

TEST_F(CafeSceneTest, TheGardenGetsItsTreadmillBack) {
    constexpr std::uint32_t Beach = 1000, BallGame = 1016, Outside = 71, Treadmill = 91;
    const auto isThere = [](std::uint32_t kind) {
        const auto pieces = M::Data->GetItemByTemplate(kind, /*onlyOne=*/false);
        // Exactly one: a second copy left behind would fail as well as a missing one.
        return pieces.size() == 1 && M::Utils->IsInSceneAndActive(pieces.front());
    };
    M::Scene->ChangeArea(NCafeAreaType::Outdoor, false, false);
    M::Editor->StartEditorMode();
    const auto beach = AddPiece(Beach, 20001); // the ball game comes with it
    ASSERT_TRUE(M::Scene->AddDiyObj(20001, Outside, 0, 0, nullptr));
    EXPECT_TRUE(isThere(BallGame));
    EXPECT_FALSE(isThere(Treadmill));

    M::Scene->OnRemoveObject(20001);
    M::Scene->HandelDefaultShow(beach);
    EXPECT_FALSE(isThere(BallGame));
    EXPECT_TRUE(isThere(Treadmill));
}

TEST_F(CafeSceneTest, WallsInFrontOfTheCameraFade) {
    constexpr std::uint32_t Walls[] = {9, 3, 4, 6};
    AddPiece(Picture, 20001);
    ASSERT_TRUE(Place(20001, Walls[2], 10, 3));
    // Puts the camera ten units from the origin at that angle, where 0 is towards +x and 90
    // towards -z, and returns the indices of the hidden walls.
    const auto lookFrom = [](float angle) {
        const float radians = angle / 180 * Engine::Pi;
        const Vec3 camera{10 * Engine::Cos(radians), 5, -10 * Engine::Sin(radians)};
        M::Scene->UpdateWallVisualByCamera(camera, {}, false);
        // Longer than the fade of half a second, as colliders go off at its end.
        Testing::StepSeconds(0.6f);
        std::vector<int> hidden;
        for (int i = 0; i < 4; ++i)
            if (!M::Scene->GetWallInfo(Walls[i])) hidden.push_back(i);
        return hidden;
    };
    // 40 lies in the arcs 290 to 70 and 10 to 170, so the first and third walls go. Further down,
    // 180 lies in 110 to 250 alone, which hides the fourth.
    EXPECT_EQ(lookFrom(40), (std::vector{0, 2}));
    const auto collider = M::Data->GetItem(20001)->Pool->Obj->Get<Engine::BoxCollider>();
    EXPECT_FALSE(collider->IsEnabled()); // nobody touches what he doesn't see
    EXPECT_EQ(lookFrom(180), std::vector{3});

    // Another room's walls go together when the camera is within 60 degrees of that room's
    // direction. At 180, still set from above, that is the rest room, and at 270 the dorm.
    constexpr std::uint32_t DormWall = 31, RestWall = 11;
    EXPECT_TRUE(M::Scene->GetWallInfo(DormWall));
    EXPECT_FALSE(M::Scene->GetWallInfo(RestWall)) << "the rest room stands on that side";
    lookFrom(270);
    EXPECT_FALSE(M::Scene->GetWallInfo(DormWall));
    EXPECT_TRUE(M::Scene->GetWallInfo(RestWall));
}

TEST_F(CafeSceneTest, AThemesVaseStandsOnWhicheverTableIsThere) {
    constexpr std::uint32_t Gone = 20009;
    AddTheme({{Vase, 20002, 1}, {RoundTable, CafeFloor, 4}, {Vase, Gone, 1}});
    const auto first = AddPiece(RoundTable, 20001);
    const auto second = AddPiece(RoundTable, 20002); // stood there when the theme was stored
    const auto vase = AddPiece(Vase, 20003);
    const auto other = AddPiece(Vase, 20004);
    M::Editor->StartEditorMode();
    M::Scene->OnApplyTheme(NCafeAreaType::Cafe, Theme);
    ASSERT_TRUE(first->Pool && vase->Pool);
    EXPECT_FALSE(second->Pool);
    EXPECT_EQ(vase->Pool->Obj->Parent(), first->Pool->Obj);
    EXPECT_EQ(other->Room, 0u) << "it is stored";
}

TEST_F(CafeSceneTest, WhoGivesUpAThemeGetsBackWhatItHadBorrowed) {
    const auto room = std::make_shared<gsproto::roomData>();
    room->set_roomId(static_cast<std::uint32_t>(NCafeAreaType::Cafe));
    M::Data->OnUpdateRoom(room);
    AddTheme({{Plant, CafeFloor, 4}});
    const auto plant = AddPiece(Plant, 20001);
    M::Scene->ChangeArea(NCafeAreaType::Rest, false, false);
    ASSERT_TRUE(Place(20001, RestFloor, 4, 4));
    M::Scene->ChangeArea(NCafeAreaType::Cafe, false, false);
    // The plant has to stand in the rest room before editing starts, since OnReset is expected to
    // return to that state.
    M::Editor->StartEditorMode();
    M::Scene->OnApplyTheme(NCafeAreaType::Cafe, Theme);
    // Applying the theme took the plant out of the rest room, as its Room differed from the cafe.
    EXPECT_EQ(plant->Parent, CafeFloor);
    M::Editor->OnReset();
    EXPECT_EQ(plant->Parent, RestFloor);
    EXPECT_TRUE(M::Utils->IsInSceneAndActive(plant));
}

TEST_F(CafeSceneTest, APreviewLeavesTheHouseAsItWas) {
    AddPiece(RoundTable, 20001);
    AddPiece(Plant, 20002);
    ASSERT_TRUE(Place(20001, CafeFloor, 3, 2));
    // The second round would show anything that the first had left behind.
    for (int i = 0; i < 2; ++i) {
        const auto carpet = M::Scene->GetYuLanItemByTmpId(Carpet);
        ASSERT_TRUE(carpet);
        carpet->Parent = CafeFloor;
        carpet->Room = static_cast<std::uint32_t>(NCafeAreaType::Cafe);
        M::Scene->OnYuLanTheme(NCafeAreaType::Cafe, {carpet});
        EXPECT_TRUE(M::Scene->IsYuanlan());
        EXPECT_TRUE(carpet->Pool);
        EXPECT_FALSE(M::Data->GetItem(20001) && M::Data->GetItem(20001)->Pool);
        M::Scene->YuLanReset();
        ASSERT_TRUE(M::Data->GetItem(20001)->Pool);
        EXPECT_EQ(StartOf(20001), std::pair(3u, 2u));
        EXPECT_EQ(M::Data->GetItem(20002)->Room, 0u);
    }
}

TEST_F(CafeSceneTest, APreviewedPieceEndsWithTheScene) {
    constexpr std::uint32_t Counter = 58, Place7 = 7;
    const auto guid = M::Scene->GetYuLanItemByTmpId(BlueCounter)->Guid;
    ASSERT_TRUE(M::Scene->AddDiyObj(guid, Place7, 0, 0, nullptr));
    LeaveCafe();
    EXPECT_FALSE(M::Data->GetItem(guid)) << "the player doesn't own it";
    EnterCafe();
    EXPECT_TRUE(M::Data->GetItem(Counter)->Pool) << "which it had replaced";
}

TEST_F(CafeSceneTest, EachViewOutsideHasItsWalls) {
    // Counts renderers, not materials: one with two matching materials counts once.
    const auto countOf = [](std::string_view name) {
        return std::ranges::count_if(Engine::Scene::All<Engine::Renderer>(), [&](const auto& renderer) {
            return std::ranges::any_of(renderer->SharedMaterials(), [&](const auto& material) {
                return material && material->Name().starts_with(name);
            });
        });
    };
    const auto walls = countOf("plaster");
    const auto furniture = countOf("brick");
    EXPECT_GT(walls, 0);
    M::Scene->UpdateWallMaterial("Assets/_Game/Resources/Materials/Cafe/brick.mat");
    EXPECT_EQ(countOf("plaster"), 0);
    // Some furniture may be of brick already, so 4 walls and 3 such pieces must give 7.
    EXPECT_EQ(countOf("brick"), walls + furniture);
}

TEST_F(CafeSceneTest, TrainingPlacesStandStillUnderAnUnknownSky) {
    constexpr int Unknown = 4711;
    const auto girl = Engine::Scene::New("girl_1", Engine::Scene::New("place", Engine::Scene::Find("Train1")));
    const auto follower = girl->Add<BindTransform>();
    // Under a sky that isn't known, nothing may go on moving the girl, so her follower has to be
    // gone.
    M::Scene->UpdateScenePoint(Unknown);
    EXPECT_FALSE(follower);
}

// Scripts may ask anything at any time. An error is fine, a crash is not.
TEST_F(CafeSceneTest, ScriptsCanCallEverything) {
    // Announced beforehand, as ItemTemplate(4711) reports it during the script.
    Testing::ExpectError("cannot find item template 4711");
    // The names calls and callAll are global, so that the second RunLua finds them after the cafe
    // was left. The pcall keeps one failing call from ending the loop before the rest have run.
    RunLua(R"(
        local M = Game.NCafeManager
        calls = {
            function() M.Scene:OnDiyObjSelected(4711) end, function() M.Scene:ShowObjGridList(4711) end,
            function() M.Scene:OnRemoveObject(4711) end, function() M.Scene:RotateSelectedItem(90) end,
            function() M.Scene:ChangeArea(Game.NCafeAreaType.Rest, false, false) end,
            function() M.Scene:YuLanReset() end, function() M.Scene:UpdateDefaultObjShow() end,
            function() M.Pool:UnloadItem(1, 4711) end, function() M.HitGrid:SetHitObject(4711) end,
            function() M.HitGrid:UpdateHitGrid(true) end, function() M.Grid:OnObjectSelected(4711) end,
            function() M.Settings:ItemTemplate(4711) end, function() M.Utils:GetItemPoint(4711, 'girl_1') end,
        }
        function callAll() for _, call in ipairs(calls) do pcall(call) end end
        callAll())");
    LeaveCafe();
    RunLua("callAll()");
}
} // namespace
