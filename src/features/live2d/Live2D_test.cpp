/*
 * Drives a girl the way the game does, through Lua calls and fed finger input, then steps frames
 * and checks what her C++ model or the scripts report. Start leaves the same girl in the Lua
 * global named girl and in the field model, so a test can act on one side and read the other.
 * Tests of cards, pledges and mouth tables skip Start and bring up just the systems they need.
 * Table files have to be added before the systems start, and scripts hand results back through Lua
 * globals that Eval reads.
 */
#include "engine/input/Input.h"
#include "engine/live2d/Live2DBody.h"
#include "engine/live2d/Live2DControllers.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/Live2DRTRenderer.h"
#include "features/live2d/lipsync/CRIDataConfig.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/pledge/PromiseCamera.h"
#include "features/live2d/pledge/PromiseStages.h"
#include "features/live2d/views/UI_VoiceBubble.h"
#include "game/maps/Map.h"
#include "game/ui/CanvasCamera.h"
#include "protocol/gsproto/Girls.h"
#include "testing/GameTest.h"
#include "testing/Memory.h"
#include <set>

using namespace Engine;
using namespace Game;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
// Girl 1 in the main menu, and scripts that know her as "girl".
struct Live2DGirlTest : Testing::GameTest {
    // Null until Start has run, so Clip and OnScreen need Start first. It turns null again when
    // she is destroyed, which one test waits for.
    Ref<Live2DModel> model;

    // The tables must stand before.
    void Start(int id = 1) {
        StartAllSystems();
        Map::ReleaseLuaCB(); // no menu opens
        Scene::New("Map")->Add<Map>();
        StepFrames();
        // The next script uses girl at once, with no frame between, so this relies on the callback
        // having run by the time Load returns.
        RunLua(Text::Format("Game.Live2DMgr.Load({0}, 1, function(loaded) girl = loaded end)", id));
        RunLua("girl:Init() girl:SetOffsetType('ui_main') girl:SetIdelType(true, '')"
               "ended = {} girl.eventActionEnd:Add(function(name) ended[#ended + 1] = name end)");
        // Taken only after the scripts have set her up; the half second then lets her settle
        // before a test touches her.
        model = Live2DMgr::GetGirl(id)->Model();
        StepSeconds(0.5);
    }

    std::string Clip() const { return model->curMotion ? model->curMotion->motion : ""; }

    // A point of her own space.
    Vec2 OnScreen(Vec3 point) const {
        // Goes from her space to the world and through the camera of the canvas, so the point
        // stays right wherever the table has placed her.
        return CanvasCamera::Camera()->WorldToScreen(model->Object()->LocalToWorld().Point(point)).XY();
    }

    Vec2 Middle(std::string_view drawable) const {
        return OnScreen(model->body->Drawable(drawable)->ShownMesh()->Bounds().center);
    }

    // The frames after the press and after the lift keep the two apart, so that they are seen as
    // separate events.
    static void Tap(Vec2 point) {
        InputFeed::Press(0, point);
        StepFrames(2);
        InputFeed::Lift(0, point);
        StepFrames(2);
    }
};

void ExpectNear(Vec3 found, Vec3 expected) {
    EXPECT_NEAR(found.x, expected.x, 0.001f);
    EXPECT_NEAR(found.y, expected.y, 0.001f);
    EXPECT_NEAR(found.z, expected.z, 0.001f);
}

TEST_F(Live2DGirlTest, StandsWhereTheTableSays) {
    // The first lines give the types and names of the columns, the last one is the row for girl 1
    // in suit 1.
    AddFile("Setting/Live2D/ui_pos.txt", "INT\tINT\tSTR\tSTR\nid\tsuit\tmenu\tlimit\ngirlId\tsuitId\tui_main\tlimit\n"
                                         "1\t1\t10;100,50\t16;60,-200\n");
    Start();
    // The row's 100 and 50 come out divided by 72: 100 / 72 is 1.389 and 50 / 72 is 0.694.
    ExpectNear(Eval<Vec3>("girl.localPosition"), {1.389f, 0.694f, 10});
    Screen::SetResolution(1024, 768);
    // The offset type is set anew after the change to a 4:3 screen, and the values below are those
    // for that shape.
    RunLua("girl:SetOffsetType('ui_main')");
    EXPECT_NEAR(Eval<float>("girl.scale"), 9, 0.001f);
    ExpectNear(Eval<Vec3>("girl.offsetCamera"), {128, 13.5f, 1});
}

TEST_F(Live2DGirlTest, FollowsTheTimesOfAMotion) {
    Start();
    // Idling is switched off so that no idle motion follows the hop and adds changes of its own.
    RunLua("girl:Play('hop', 0) girl:SetIdelType(false, '')");
    std::vector<float> changes;
    bool was = false;
    for (float time = 0; time < 1.5f; time += Testing::FrameSeconds) {
        StepFrames();
        // exchange hands back the value of the last frame while storing the new one, so a time is
        // noted only when the flag flips. As was begins false, the first entry is the switch to
        // true and the second the way back.
        if (std::exchange(was, model->ignorePhysic) != model->ignorePhysic) changes.push_back(time);
    }
    ASSERT_EQ(changes.size(), 2u);
    EXPECT_NEAR(changes[0], 0.5f, 0.05f);
    EXPECT_NEAR(changes[1], 1, 0.05f);
}

TEST_F(Live2DGirlTest, ReactsWhenAFingerLeaves) {
    constexpr Vec3 cheek{0.05f, 0.08f, 0};
    Start();
    InputFeed::Press(0, OnScreen(cheek));
    StepFrames(3);
    // A finger that merely rests must not set off anything; the reaction belongs to the lift
    // below.
    EXPECT_TRUE(model->IsStand());
    EXPECT_EQ(Eval<int>("#ended"), 0);
    InputFeed::Lift(0, OnScreen(cheek));
    StepSeconds(0.5);
    EXPECT_FALSE(model->IsStand());
    EXPECT_EQ(Eval("table.concat(ended, ' ')"), "touch_head");

    // The server allows only some reactions.
    model->GetAction("touch_head")->lockLevel = 2;
    // Waits until she stands again before tapping, since a reaction still running from before
    // would look like an answer to this tap. She has reacted if she no longer stands 0.3 seconds
    // later.
    const auto reacts = [&] {
        EXPECT_TRUE(Testing::StepUntil([&] { return model->IsStand(); }, 10));
        Tap(OnScreen(cheek));
        StepSeconds(0.3);
        return !model->IsStand();
    };
    // The action now has lock level 2, so a notice of level 1 must keep her still, and the same
    // tap must work again after the notice of -11.
    gsproto::NoticeGirlEnableLevel notice;
    notice.set_girlId(1);
    notice.set_level(1);
    Live2DMgr::NoticeLive2dEnableLevelGirls(0, notice);
    EXPECT_FALSE(reacts());
    notice.set_level(-11); // her own level goes
    Live2DMgr::NoticeLive2dEnableLevelGirls(0, notice);
    EXPECT_TRUE(reacts());
}

TEST_F(Live2DGirlTest, IsPatted) {
    Start();
    // Both callbacks write the one global result: the first stores the word full, the second the
    // filled part it is given. The checks below tell from it how far the patting got.
    RunLua(R"(
        girl.canTouchHead = true
        local pat = Game.LuaUtils.LoadPrefab('UI/UI_Girl.prefab'):Child('Pat')
        pat = Game.Utils.Clone(pat, Game.CanvasCamera.Root, true):Get('Game.GirlTouchHead')
        pat:RegisterEvent(girl, function() result = 'full' end, function(filled) result = filled end, function() end, 0))");
    // One stroke goes 30 to the right of the head, the next 30 to the left, so after the first
    // each covers 60. Lifting at the head ends the patting.
    const auto rub = [&](int times) {
        const Vec2 head = OnScreen({0, 0.28f, 0});
        InputFeed::Press(0, head);
        StepFrames(2);
        for (int i = 0; i < times; ++i) {
            InputFeed::Move(0, head + Vec2{i % 2 == 0 ? 30.0f : -30.0f, 0});
            StepFrames(2);
        }
        InputFeed::Lift(0, head);
        StepFrames(2);
    };
    rub(20);
    EXPECT_NEAR(Eval<float>("result"), 0.53f, 0.01f);
    rub(38);
    EXPECT_EQ(Eval("result"), "full");
}

TEST_F(Live2DGirlTest, DraggedRibbonSpringsBack) {
    Start();
    const auto ribbon = model->body->Parameter("PARAM_RIBBON_X");
    // A point on the ribbon in her own space; the press must land there for the drag to take hold
    // of it.
    const Vec2 from = OnScreen({0.11f, 0.31f, 0});
    InputFeed::Press(0, from);
    StepFrames(2);
    InputFeed::Move(0, from + Vec2{40, 0});
    StepFrames(5);
    EXPECT_GT(ribbon->Value(), 0.1f);
    // Lifts where the drag ended, so the return to the default value comes from letting go and not
    // from another move.
    InputFeed::Lift(0, from + Vec2{40, 0});
    StepSeconds(0.4);
    EXPECT_NEAR(ribbon->Value(), ribbon->Default(), 0.001f);
}

TEST_F(Live2DGirlTest, SpeaksWithAMovingMouth) {
    Start();
    RunLua("girl:Play('wave', 0)");
    StepSeconds(0.6);
    const auto mouth = model->mouthController;
    std::set<int> openings;
    for (int i = 0; i < 20; ++i) {
        StepFrames();
        // Sorts the openings into steps of 0.05, so that tiny jitter doesn't count: 0.52 and 0.54
        // both give 10, while 0.56 gives 11. More than three different steps mean that the mouth
        // really moves.
        openings.insert(static_cast<int>(mouth->opening * 20));
    }
    EXPECT_GT(openings.size(), 3u);
    EXPECT_TRUE(Eval<bool>("UI.IsOpen('UI_VoiceBubble')"));
    // Long enough for the line to end, after which the mouth must be shut exactly and the bubble
    // gone.
    StepSeconds(3);
    EXPECT_EQ(mouth->opening, 0);
    EXPECT_FALSE(Eval<bool>("UI.IsOpen('UI_VoiceBubble')"));
}

TEST_F(Live2DGirlTest, HerBubbleStandsWhereItsTextWantsIt) {
    Start();
    // Replaces the script's own lookup: the text 30,40 for this key has to arrive as OffsetX 30
    // and OffsetY 40.
    RunLua("GirlCommon.GetMsgKeyOffset = function(key) return key == 'ui.story.skip' and '30,40' or '' end");
    UI_VoiceBubble::ShowMsg("ui.story.skip", model, /*bRight=*/true);
    ASSERT_TRUE(UI_VoiceBubble::Ins);
    EXPECT_EQ(UI_VoiceBubble::Ins->OffsetX, 30);
    EXPECT_EQ(UI_VoiceBubble::Ins->OffsetY, 40);
}

TEST_F(Live2DGirlTest, OutlivesCardsAndMaps) {
    StartAllSystems();
    Map::ReleaseLuaCB();
    for (int round = 0; round < 5; ++round) {
        Scene::New("Map")->Add<Map>();
        StepFrames();
        RunLua("local picture = Engine.Scene.New('Picture') picture:Add('Engine.RawImage')"
               "card = Game.Live2DMgr.ShowCard('Card01', picture, nil)");
        StepFrames(5);
        ASSERT_TRUE(Eval<bool>("card ~= nil and card.activeSelf"));
        // The scene goes while the card is still shown, so each round leaves behind whatever the
        // manager kept of the last one.
        Scene::LoadNow("Empty"); // and nobody has tidied up
        StepFrames();
        RunLua("Game.Live2DMgr.OpenRenderTexture = false");
    }
    Scene::New("Map")->Add<Map>();
    RunLua("Game.Live2DMgr.Load(1, 1, function(loaded) girl = loaded end) girl:Init()");
    StepFrames(2);
    EXPECT_TRUE(Eval<bool>("girl.activeSelf"));
    // Just the girl loaded last may count as active; a card left over from the five rounds would
    // raise the number.
    EXPECT_EQ(Live2DMgr::GetActiveGirlNum(), 1);
}

TEST_F(Live2DGirlTest, SteadyFrameAllocatesNothing) {
    Start();
    RunLua("girl:SetIdelType(false, '')");
    // Gives loading and first use time to finish, so that only the steady state is measured.
    StepSeconds(3);
    const std::size_t before = Testing::Allocations();
    for (int i = 0; i < 10; ++i) {
        // Calls the manager directly instead of stepping frames, which keeps allocations of other
        // systems out of the count.
        Live2DMgr::CustomUpdate();
        Live2DMgr::CustomLateUpdate();
    }
    EXPECT_EQ(Testing::Allocations(), before);
}

TEST_F(Live2DGirlTest, HeldLineOfAPledgeFills) {
    StartAllSystems();
    Map::ReleaseLuaCB();
    Scene::LoadNow("Stars"); // nobody is logged in, as when a session ends while the sky is loaded
    StepFrames();
    RunLua(R"(
        function GirlPromise.IsGirlActivation() return false end
        Game.GlobalEvent.DispatchLuaEvent(Game.eEventName.OnRecivePromiseOpenList, {{3}}))");
    const auto sky = Scene::Find("Eye")->Get<PromiseCamera>();
    // The sky must have finished its setup before it can be told to look at a girl, and the camera
    // must be near her before the press can hit her.
    ASSERT_TRUE(Testing::StepUntil([&] { return !sky->bInit(); }, 5));
    sky->Look2Girl(3);
    ASSERT_TRUE(Testing::StepUntil([&] { return sky->viewState == ViewState::Near; }, 5));
    StepSeconds(2);
    // She stands in the sky's scene, so her position goes through the main camera, not through
    // that of the canvas as in OnScreen.
    InputFeed::Press(0, Camera::Main()->WorldToScreen(sky->GetGirlByID(3)->girlObj->Position()).XY());
    int frames = 0;
    while (sky->storingState < 2 && frames < 100) StepFrames(), ++frames;
    // Counts the frames from the press until the state reaches 2. The limit of 100 ends the loop
    // if it never does.
    EXPECT_EQ(frames, 32);
}

TEST_F(Live2DGirlTest, PlaysWhatAButtonCallsForAfterALongPress) {
    Start();
    const Vec2 button{1200, 100};
    InputFeed::Press(0, button);
    StepSeconds(0.5); // she looks at the finger
    InputFeed::Lift(0, button);
    // No frame passes between the lift and this call, so the end of the long press and the new
    // motion meet in the same frame; the motion asked for must win.
    RunLua("girl:Play('sign', 0.3)");
    StepFrames(2);
    EXPECT_EQ(Clip(), "Mgirl01_sign");
}

TEST_F(Live2DGirlTest, BearsListenersThatDestroyHer) {
    Start();
    // One listener for each round, and a new girl each time, because the listener has destroyed
    // the one before.
    for (const char* event : {"eventActionEnd:Add", "eventMotionEnd:Add", "onTouchHead:Add"}) {
        SCOPED_TRACE(event);
        RunLua("Game.Live2DMgr.Load(1, 1, function(loaded) girl = loaded end)"
               "girl:Init() girl:SetOffsetType('ui_main') girl.canTouchHead = true");
        ASSERT_TRUE(Live2DMgr::GetGirl(1));
        model = Live2DMgr::GetGirl(1)->Model();
        StepSeconds(0.5);
        // The nod brings about the ends of an action and a motion, the tap below the touch of the
        // head, so each of the three listeners gets its event.
        RunLua("girl." + std::string(event) + "(function() girl:Destroy() end) girl:Play('nod', 0)");
        Tap(OnScreen({0, 0.28f, 0}));
        EXPECT_TRUE(Testing::StepUntil([&] { return !model; }, 5));
    }
}

TEST_F(Live2DGirlTest, StepsOfAPledgeIgnoreLateAnswers) {
    StartAllSystems();
    // PlayPlot keeps its callbacks instead of calling them, so the test decides when each step is
    // answered, and how often. closed counts how often the back button is shown again.
    RunLua(R"(
        answers, closed = {}, 0
        function GirlPromise.PlayPlot(_, done) answers[#answers + 1] = done end
        function GirlPromise.SetBack(isShown) if isShown then closed = closed + 1 end end)");
    using namespace VantroEditor::UI;
    const auto control = Scene::New("UI_PromiseTarget")->Add<PromiseTranslateControl>();
    const PromiseUnit story{.translateType = TranslateType::Plot, .plot = "girl?"};
    const PromiseUnit unknown{.translateType = static_cast<TranslateType>(42)};
    control->Stages = {{.normalUnits = {story, unknown, story}}, {.normalUnits = {story}}};

    control->PlayNormalStage(0);
    // The first call ends the first story, the unknown step is passed over and the second story
    // asks for answer 2. The repeated call must not end that one too, so the stage still runs and
    // clicks stay blocked.
    RunLua("answers[1]() answers[1]()"); // twice
    StepFrames(3);
    EXPECT_EQ(Eval<int>("#answers"), 2);
    EXPECT_FALSE(PromiseTasks::isAllowClick);

    control->PlayNormalStage(1);
    // Answer 2 belongs to stage 0, which stage 1 has replaced, so it must not finish the story now
    // waiting for answer 3.
    RunLua("answers[2]()"); // of the replaced list
    StepFrames(3);
    EXPECT_TRUE(control->IsPlaying());
    RunLua("answers[3]()");
    StepFrames(3);
    EXPECT_FALSE(control->IsPlaying());
    EXPECT_TRUE(PromiseTasks::isAllowClick);
    EXPECT_EQ(Eval<int>("closed"), 1);
}

TEST_F(Live2DGirlTest, ReadsMouthsBetweenRows) {
    // Three heading lines, two good rows and a broken one, which has to be reported without
    // spoiling the rows before it.
    AddFile("Setting/Live2D/cri/Hello.csv", "a\nb\nc\n0,0,0.5,0,0,1,0,0,0,0,1\n1,17,0.7,1,0,0,0,0,0,1,1\nbad,row\n");
    StartServices();
    const auto data = CRIDataConfig::GetInstance();
    Testing::ExpectError("cri config ' data error.");
    // A quarter of the way from row 0 to row 1 at 60 rows a second. Height rises from 0 to 1 and
    // gives 0.25, A falls from 1 to 0 and gives 0.75.
    const auto mouth = data->GetData("Live2D/cri/Hello.csv", 0.25f / 60);
    ASSERT_TRUE(mouth);
    EXPECT_NEAR(mouth->height, 0.25f, 0.001f);
    EXPECT_NEAR(mouth->A, 0.75f, 0.001f);
    // Row 2 is the broken one, so there is nothing to read at that time.
    EXPECT_FALSE(data->GetData("Live2D/cri/Hello.csv", 2.0f / 60));
    EXPECT_FALSE(data->GetData("../../secret.csv", 0));
}

// Whatever scripts leave out, the game goes on.
TEST_F(Live2DGirlTest, BearsWhatScriptsForget) {
    Start();
    // All calls go to the same girl, so harm done by one can show in a later one. The entry that
    // destroys her stands last, since the others need her alive.
    for (const char* call :
         {"girl:Play(nil, nil)", "girl:Play('')", "girl:PlayAction(nil, nil)", "girl:PlayAction('nothing', true)",
          "girl:SetSequence('nothing')", "girl:SetIdelType(true, nil)", "girl:SetOffsetType(nil)",
          "girl:SetOffsetType('nowhere')", "girl:Speek(nil, nil)", "girl:SetParent(nil)", "girl.lookAt = nil",
          "girl:ModifyMaterial(0, 0, 0)", "girl:ModifyMaterialValueFloat(0, 'x', 1)", "girl:Play1520(9, 3, 7)",
          "Game.Live2DMgr.Hide(99)", "Game.Live2DMgr.Load(99, 99, function() end)", "Game.Live2DMgr.ShowCard('none')",
          "girl:Destroy() girl:Play('hop', 0.3) girl.scale = 3 girl:Init() girl:Destroy()"}) {
        SCOPED_TRACE(call);
        Testing::AllowError("");
        try {
            RunLua(call);
        } catch (const LuaError&) { // a script's own mistake may be an error, but no more
        }
        // Lets work that a call has put off until a later frame run while its trace is still set.
        StepFrames(2);
    }
}
} // namespace
