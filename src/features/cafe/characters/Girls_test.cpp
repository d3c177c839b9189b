/*
 * Tests the girls of the cafe from outside: who is present after an assignment, what scripts and
 * the HUD learn about them, how the camera follows a steered girl, and how the assignment cells
 * react to taps. Typically a test writes an assignment into the data, enters the cafe and lets
 * frames or seconds pass before it looks, because girls, cameras and trainings change over time.
 * Where the scripts' answers matter, small Lua functions take their place, and fingers are fed
 * into the input by hand.
 */
#include "engine/bundle/Resources.h"
#include "engine/input/Input.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/UiText.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/assign/Girlassign.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/control/GirlJoystick.h"
#include "features/cafe/control/NCafeGirlCamera.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/editor/NCafeEditorController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/train/TrainControllers.h"
#include "features/cafe/view/NCafeCamera.h"
#include "features/cafe/view/NCafeCameraController.h"
#include "features/cafe/view/NCafeHUD.h"
#include "features/cafe/view/NCafeHUDController.h"
#include "game/config/Girl.h"
#include "game/net/ServerStatus.h"
#include "protocol/gsproto/House.h"
#include "testing/CafeTest.h"

namespace {
using namespace Game;
using M = NCafeManager;
using Area = NCafeAreaType;

// Gives each test data for the cafe, the rest room and the dormitory, and a script that answers
// "Idle" whenever a girl asks what to do.
class CafeGirlTest : public Testing::CafeTest {
  protected:
    void SetUp() override {
        CafeTest::SetUp();
        for (const Area area : {Area::Cafe, Area::Rest, Area::Dorm}) {
            const auto room = std::make_shared<gsproto::roomData>();
            room->set_roomId(static_cast<std::uint32_t>(area));
            M::Data->OnUpdateRoom(room);
        }
        RunLua("function NCafeLogic.OnGirlThink() return 'Idle' end");
    }

    static Engine::Ref<NCafeGirl> GirlOf(int id) { return M::Character->GetGirl(M::Data->RoleId(), id); }

    // Replaces all girls of the area, but only in the data: in a cafe that is already open, girls
    // appear or go with the next `OnUpdateGirls`.
    static void Assign(Area area, std::initializer_list<int> ids) {
        M::Data->ClearAreaGirl(area);
        for (const int id : ids) M::Data->UpdateAreaGirl(area, id, 1);
    }
};

TEST_F(CafeGirlTest, GirlsComeAndGoAsTheyAreAssigned) {
    EnterCafe();
    Assign(Area::Cafe, {1, 2});
    M::Character->OnUpdateGirls();
    const auto first = GirlOf(1);
    ASSERT_TRUE(first && GirlOf(2));

    Assign(Area::Cafe, {1});
    Assign(Area::Rest, {3});
    M::Character->OnUpdateGirls();
    Testing::StepFrames();
    EXPECT_EQ(GirlOf(1), first) << "she stays the same";
    EXPECT_FALSE(GirlOf(2));
    ASSERT_TRUE(GirlOf(3));
    EXPECT_EQ(GirlOf(3)->RealArea(), Area::Rest);
}

TEST_F(CafeGirlTest, NobodyStandsInTheWayOfTheDecoration) {
    EnterCafe();
    Assign(Area::Cafe, {1});
    M::Character->OnUpdateGirls();
    const auto isSeen = [] { return GirlOf(1)->Object()->Get<Engine::SkinnedMeshRenderer>()->IsEnabled(); };
    M::Editor->StartEditorMode();
    EXPECT_FALSE(isSeen());
    M::Editor->EndEditorMode();
    EXPECT_TRUE(isSeen());
    M::Scene->OnYuLanTheme(Area::Cafe, {});
    EXPECT_FALSE(isSeen()) << "a previewed theme";
    M::Scene->YuLanReset();
    EXPECT_TRUE(isSeen());
}

TEST_F(CafeGirlTest, ScriptsFindAGirlsAnimations) {
    const std::string folder = "Character/Player/AnimatorController/";
    EXPECT_EQ(Eval("Game.NCafeConst.PlayerAnimatorPath(1)"), folder + "Player_Body/Cafe.controller");
    EXPECT_EQ(Eval("Game.NCafeConst.HairAnimatorPath(1)"), folder + "Player_Hair/Girl01_Hair/Cafe_H.controller");
    EXPECT_EQ(Eval("Game.NCafeConst.CloakAnimatorPath(1)"), folder + "Player_Cloak/Girl01_Cloak/Cafe_H.controller");
}

TEST_F(CafeGirlTest, ScriptsLearnWhatAGirlCanUse) {
    EnterCafe();
    M::Scene->ChangeArea(Area::Rest, false, false);
    M::Editor->StartEditorMode();
    AddPiece(Sofa, 20001);
    ASSERT_TRUE(Place(20001, RestFloor, 8, 10));
    M::Editor->EndEditorMode();
    Assign(Area::Rest, {1});
    M::Character->OnUpdateGirls();
    RunLua(Engine::Text::Format("isFree, item, points, event = Game.NCafeManager.Utils:RandomAreaItemCanInteraction("
                                "Game.NCafeAreaType.Rest, {0})",
                                GirlOf(1)->Guid));
    EXPECT_EQ(Eval("tostring(isFree) .. ' ' .. item.Guid .. ' ' .. #points .. ' ' .. event"), "true 20001 2 Rest");
}

TEST_F(CafeGirlTest, OfThreeAtTheBallGameTheFirstPlaysTheLast) {
    Assign(Area::Cafe, {1, 2, 3});
    EnterCafe();
    constexpr std::uint32_t Beach = 1000, Outside = 71;
    M::Scene->ChangeArea(Area::Outdoor, false, false);
    M::Editor->StartEditorMode();
    AddPiece(Beach, 20001);
    ASSERT_TRUE(Place(20001, Outside, 0, 0));
    M::Editor->EndEditorMode();
    ASSERT_EQ(M::Data->GetOutDoorItem()->Id(), Beach);
    const auto closedHouse = M::Data->GetOutDoorItem()->Pool->Obj->Child("part1");
    EXPECT_FALSE(closedHouse->IsSwitchedOn()) << "the dormitory is open";

    Testing::AllowError("HUD cannot find type GirlTrain"); // no screen is open
    const auto game = Engine::Scene::First<TrainJiPPController>();
    ASSERT_TRUE(game);
    const std::array girls{GirlOf(1), GirlOf(2), GirlOf(3)};
    for (std::size_t i = 0; i < girls.size(); ++i) {
        girls[i]->UpdateTrainInfo(/*pos=*/11 + static_cast<int>(i), ServerStatus::Timestamp() + 900, 3600);
        game->AddGirls(girls[i]);
    }
    // The first girl plays against the third, so the answers for her and for the second differ.
    EXPECT_FALSE(game->GetPairJiWa(girls[0]));
    EXPECT_TRUE(game->GetPairJiWa(girls[1]));
    for (int round = 0; round < 20; ++round) {
        // Even rounds start with girl 0 and go on with girl 2, odd ones the other way round, so
        // exactly one of them must win whoever starts.
        game->NewRound(girls[round % 2 * 2]);
        game->NewRound(girls[2 - round % 2 * 2]);
        EXPECT_EQ(game->GetRoundWin(girls[0]) + game->GetRoundWin(girls[2]), 1);
    }

    const auto bar = Engine::Scene::New("bar");
    const auto progress = bar->Add<NCafeHUDProgress>();
    progress->Slider = bar->Add<Engine::Slider>();
    progress->TimeText = bar->Add<Engine::UiText>();
    progress->SetFollower(girls[0]->Guid, {});
    progress->LateFrame();
    // 2700 of 3600 seconds are over, hence 0.75. The tolerance of 0.001 allows for 3.6 seconds;
    // the 900 that are left read as 15 minutes.
    EXPECT_NEAR(progress->Slider->Value(), 0.75f, 0.001f);
    EXPECT_EQ(progress->TimeText->Text(), "00:15:00");

    Testing::StepSeconds(1); // they play
    M::Editor->StartEditorMode();
    // The piece is taken away and put back, which makes a new game controller; `game` belongs to
    // the old piece, so the controller is looked up again below.
    M::Scene->OnRemoveObject(20001);
    ASSERT_TRUE(Place(20001, Outside, 0, 0));
    M::Editor->EndEditorMode();
    Testing::StepSeconds(1);
    EXPECT_FALSE(Engine::Scene::First<TrainJiPPController>()->GetPairJiWa(girls[0])) << "they go on in the new scene";
}

TEST_F(CafeGirlTest, ASteeredGirlReportsEachNewArea) {
    Assign(Area::Cafe, {1});
    EnterCafe();
    RunLua("areas = {} Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnCafeGirlControlAreaChange, "
           "function(event) areas[#areas + 1] = event[0] end)");
    const auto girl = GirlOf(1);
    girl->SendEvent("Control");
    Testing::StepSeconds(1);
    // Forgets what the start of the steering reported, so only later reports count.
    RunLua("areas = {}");
    Testing::StepSeconds(1);
    EXPECT_EQ(Eval("#areas"), "0") << "she stands still";
    // The jump to z = 7 leads into another area. A whole second passes after it, yet one report is
    // expected, not one for each frame.
    girl->Object()->SetPosition({0, 0, 7});
    Testing::StepSeconds(1);
    EXPECT_EQ(Eval("#areas"), "1");
    EXPECT_EQ(Eval("tostring(areas[1])"), "6") << "the dormitory";
}

TEST_F(CafeGirlTest, TheCafeGetsItsCameraBackFromAGirlWhoIsSentAway) {
    Assign(Area::Cafe, {1, 2});
    EnterCafe();
    GirlOf(1)->SendEvent("Control");
    Testing::StepSeconds(0.5f); // in the middle of the flight to her
    ASSERT_FALSE(M::Camera->CafeCamera->IsEnabled());
    // She disappears while the camera is still on its way to her, so nobody is left to end the
    // steering by an event.
    Assign(Area::Cafe, {2});
    M::Character->OnUpdateGirls();
    Testing::StepSeconds(0.1f);
    EXPECT_TRUE(M::Camera->CafeCamera->IsEnabled());
    EXPECT_FALSE(M::Camera->CafeGirlCamera->IsEnabled());
}

TEST_F(CafeGirlTest, TheCameraStaysInTheRoomThatIsChosenWhileItFliesBack) {
    Assign(Area::Cafe, {1});
    EnterCafe();
    GirlOf(1)->SendEvent("Control");
    Testing::StepSeconds(1);
    GirlOf(1)->SendEvent("StopControl");
    // By now the cafe's camera is on again but still flying, which is the state in which the room
    // changes.
    Testing::StepSeconds(0.3f);
    ASSERT_TRUE(M::Camera->CafeCamera->IsEnabled());

    M::Scene->ChangeArea(Area::Dorm, /*NotChangeCameraPos=*/false, /*forceUpdate=*/false);
    // Read right after the change, which places the camera at once; two seconds later the flight
    // must not have pulled it away.
    const Engine::Vec3 place = M::Camera->CafeCamera->Object()->Position();
    Testing::StepSeconds(2);
    EXPECT_LT(Engine::Distance(M::Camera->CafeCamera->Object()->Position(), place), 0.01f);
}

TEST_F(CafeGirlTest, NobodyCallsASteeredGirlAway) {
    constexpr int ByLauncher = 1;
    Assign(Area::Cafe, {1});
    EnterCafe();
    Testing::StepSeconds(0.5f);
    RunLua("CafeSteering.Start()");
    M::Ai->LaunchEvent(GirlOf(1)->Guid, /*targeter=*/0, "Wave", ByLauncher);
    Testing::StepSeconds(0.5f);
    EXPECT_TRUE(M::Camera->CafeGirlCamera->IsEnabled());
    RunLua("CafeSteering.Stop()");
    Testing::StepSeconds(0.5f);
    EXPECT_FALSE(M::Camera->CafeGirlCamera->IsEnabled());
}

TEST_F(CafeGirlTest, NoFurnitureStaysOutlinedForAGirlWhoIsSentAway) {
    constexpr std::uint32_t Guid = 57;
    constexpr Engine::Vec3 InFront{0, 0, -1.2f};
    AddPiece(Sofa, Guid);
    Assign(Area::Rest, {1});
    EnterCafe();
    Testing::StepSeconds(0.5f); // until she has nothing to do
    M::Scene->ChangeArea(Area::Rest, false, false);
    ASSERT_TRUE(Place(Guid, RestFloor, 8, 8));
    M::Scene->OnDiyObjSelected(0);
    // Stands in for the script's screen and keeps the item she faces; a call without an item sets
    // it back to nil, which the last check expects.
    RunLua("function UI.Call(_, name, item) if name == 'Face2InteractiveItem' then faced = item end end");
    const auto sofa = M::Data->GetItem(Guid)->Pool->Obj;
    const auto layer = [&] { return sofa->Below<Engine::MeshRenderer>()->Object()->Layer(); };
    const int outlined = Engine::Layers::Number("BossColliderLayer");

    const auto girl = GirlOf(1);
    girl->SendEvent("Control");
    girl->Object()->SetPosition(sofa->Position() + InFront);
    girl->Object()->SetRotation(Engine::Rotation::Identity);
    Testing::StepSeconds(0.2f);
    EXPECT_EQ(layer(), outlined);
    EXPECT_EQ(Eval("faced and faced.Guid"), "57");

    // The steered girl is replaced without an end of the steering, and even so the sofa must lose
    // its outline and the script its item.
    M::Character->OnGirlChangeCloth(1); // makes her anew
    Testing::StepFrames(3);
    EXPECT_NE(layer(), outlined);
    EXPECT_EQ(Eval("tostring(faced)"), "nil");
}

TEST_F(CafeGirlTest, TheFingerBesideTheJoystickTurnsTheCamera) {
    Assign(Area::Cafe, {1});
    EnterCafe();
    const auto object = Engine::Scene::New("joystick");
    const auto move = Engine::Scene::New("Move", object);
    for (const char* part : {"Bg", "Touch", "Arrow"}) Engine::Scene::New(part, move)->Add<Engine::UiRect>();
    const auto joystick = object->Add<GirlJoystick>();
    GirlOf(1)->SendEvent("Control");
    Testing::StepSeconds(1.5f);

    constexpr int Turning = 0, Steering = 1;
    Engine::InputFeed::Press(Turning, {900, 300});
    Engine::InputFeed::Press(Steering, {100, 100});
    const auto press = std::make_shared<Engine::PointerData>();
    // Only this finger is handed to the joystick; the other is pressed in the input alone, and so
    // is free to turn the camera.
    press->pointer = Steering;
    joystick->OnMovePointerDown(press);
    Testing::StepFrames();
    const auto yawAfter = [](int finger, Engine::Vec2 position) {
        Engine::InputFeed::Move(finger, position);
        Testing::StepSeconds(0.5f);
        return M::Camera->CafeGirlCamera->Object()->Angles().y;
    };
    // Taken with the joystick already pushed, this is the angle against which both later ones are
    // measured. The steering finger then moves to the side without effect, while 60 to the side by
    // the other finger must turn the camera by more than 5 degrees.
    const float before = yawAfter(Steering, {100, 160});
    EXPECT_NEAR(yawAfter(Steering, {160, 100}), before, 0.1f);
    EXPECT_GT(std::abs(yawAfter(Turning, {960, 300}) - before), 5);
    Engine::InputFeed::Lift(Turning, {960, 300});
    Engine::InputFeed::Lift(Steering, {160, 100});
}

TEST_F(CafeGirlTest, APinchGoesOnFromTheDistanceOfTheOneBefore) {
    constexpr int First = 0, Second = 1;
    EnterCafe();
    const auto& camera = M::Camera->CafeCamera;
    camera->DisSpeed = 1;
    camera->MinDis = 1;
    camera->MaxDis = camera->Distance = 80;
    Engine::InputFeed::Press(First, {400, 300});
    const auto pinch = [](float from, float to) {
        Engine::InputFeed::Press(Second, {400 + from, 300});
        Testing::StepFrames(2);
        // The step of 1 makes the spread a round number before the pinch counts: 199 becomes 200,
        // then 400 doubles it and halves the distance from 80 to 40.
        for (const float spread : {from + 1, to}) { // it begins with the first movement
            Engine::InputFeed::Move(Second, {400 + spread, 300});
            Testing::StepFrames();
        }
        Engine::InputFeed::Lift(Second, {400 + to, 300});
        Testing::StepFrames(2);
    };
    pinch(199, 400);
    EXPECT_NEAR(camera->Distance, 40, 0.5f);

    const float yaw = camera->angleX;
    Engine::InputFeed::Move(First, {460, 300});
    Testing::StepFrames(2);
    EXPECT_EQ(camera->angleX, yaw) << "the finger that stays doesn't turn";
    // Back to where `pinch` expects the first finger, since its spreads are counted from x = 400.
    // Going from 100 to 200 halves the distance of 40 again.
    Engine::InputFeed::Move(First, {400, 300});
    pinch(99, 200);
    EXPECT_NEAR(camera->Distance, 20, 0.5f);

    // Only after a lift does the same finger count as a new touch; the same movement by 60 as
    // before now turns the camera.
    Engine::InputFeed::Lift(First, {400, 300});
    Testing::StepFrames(2);
    Engine::InputFeed::Press(First, {400, 300});
    Testing::StepFrames(2);
    Engine::InputFeed::Move(First, {460, 300});
    Testing::StepFrames(2);
    EXPECT_NE(camera->angleX, yaw) << "a new touch does";
    Engine::InputFeed::Lift(First, {460, 300});
}

// Makes a room of the assignment screen, with a cell for each girl. Returns their parent.
Engine::Ref<Engine::SceneObject> MakeRoom(const std::string& name, std::initializer_list<int> girls) {
    const auto cell = Engine::Resources::Load<Engine::SceneObject>("Prefabs/UI/Parts/AssignCell");
    // Nested as room, Scroll and grid, the path by which drops find the places, too; the room's
    // name on top tells the cells their area.
    const auto grid = Engine::Scene::New("grid", Engine::Scene::New("Scroll", Engine::Scene::New(name)));
    for (const int girl : girls) {
        const auto copy = Engine::Scene::Copy(cell, {.parent = grid});
        copy->SetName(name + std::to_string(girl));
        AssignCell(copy).PutGirl(Girl::GetNickName(girl), {});
    }
    return grid;
}

TEST_F(CafeGirlTest, WhoeverIsReplacedInTheCafeIsFreeAgain) {
    const auto list = MakeRoom("girl", {1, 2}), cafe = MakeRoom("caferoom", {1}), dorm = MakeRoom("dorm", {2});
    const auto tap = [&](const auto& grid, int index) {
        // The rooms are made by the test, so the fields of the tapped cell are filled here before
        // the click. `obj_Rests` isn't set, and a missing grid is skipped.
        const auto cell = grid->Child(index)->template Get<GirlassignClickcontrol>();
        cell->obj_girls_parent = cell->obj_All = list;
        cell->obj_Cafes = cafe;
        cell->obj_Dorms = dorm;
        cell->OnClick();
    };
    const auto badge = [&](int index) { return AssignCell(list->Child(index)).Badge(); };
    // Girl 1 is alone in the cafe, so she stays and only her place gets selected; the update then
    // gives her a badge in the list.
    tap(cafe, 0);
    EXPECT_EQ(AssignCell(cafe->Child(0)).Girl(), Girl::GetNickName(1)) << "the last one stays";
    EXPECT_NE(badge(0), "");
    // Moves girl 2 from the dormitory to the selected place, where she replaces girl 1, whose
    // badge goes.
    tap(dorm, 0);
    EXPECT_EQ(AssignCell(cafe->Child(0)).Girl(), Girl::GetNickName(2));
    EXPECT_EQ(badge(0), "");
    EXPECT_NE(badge(1), "");
}

TEST_F(CafeGirlTest, WidgetsHideWithTheMasterSwitchAndInTheEditor) {
    Assign(Area::Cafe, {1});
    EnterCafe();
    M::Scene->ChangeArea(Area::Outdoor, false, false);
    const auto girl = GirlOf(1);
    RunLua("function GirlCommon.CsGet() return 11 end"); // she trains
    EXPECT_TRUE(M::Hud->GetIsObjShowHud(girl->Guid));
    M::Hud->SetGlobalShow(false);
    EXPECT_FALSE(M::Hud->GetIsObjShowHud(girl->Guid));
    M::Hud->SetGlobalShow(true);
    // The switch is on again, so it is the editor alone that hides her widget.
    M::Editor->StartEditorMode();
    EXPECT_FALSE(M::Hud->GetIsObjShowHud(girl->Guid));
}

TEST_F(CafeGirlTest, ACafeLeavesNothingBehind) {
    Assign(Area::Cafe, {1, 2});
    const auto countAfter = [&](int visits) {
        for (int i = 0; i < visits; ++i) {
            EnterCafe();
            Testing::StepSeconds(1);
            LeaveCafe();
            // Resources that nobody uses would otherwise be counted as left over.
            Engine::Resources::UnloadUnused();
            Testing::StepSeconds(1);
        }
        return Engine::Scene::AllLive<Engine::Object>().size();
    };
    // Two visits come first, since something may stay loaded for good after a visit; three more
    // may not add an object to that.
    const std::size_t first = countAfter(2);
    EXPECT_LE(countAfter(3), first);
}
} // namespace
