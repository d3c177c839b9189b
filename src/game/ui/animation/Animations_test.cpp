/*
 * Plays animation components of the interface in a test scene and checks them as a script would
 * see them. A test adds objects from JSON, starts the motion through Lua, steps the time and
 * compares properties with the values due at that moment. Functions made by noting leave words
 * behind when they are called, and Notes gives these back in order, so callbacks are checked along
 * with the motion. Steps of 1.1 seconds leave a little room after motions of one second.
 */
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "game/ui/animation/UI_Fade.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Testing;

namespace {
struct AnimationTest : UiTest {
    // A panel with an image and one more component, which scripts know as `it`.
    ObjectPtr AddWith(const std::string& type, const std::string& fields = "") {
        // Cases in a loop reuse the name, so the former panel has to go first, even when it is
        // inactive. Otherwise find('P') could return the old one.
        if (const ObjectPtr old = Scene::Find("P", Include::Inactive)) Scene::DestroyNow(old);
        const ObjectPtr panel = Add(R"({"name": "P", "components": [{"type": "Image"}, {"type": "Button"},
            {"type": "CanvasGroup"}, {"type": ")" +
                                    type + "\"" + (fields.empty() ? "" : ", ") + fields + "}]}");
        RunLua("p = find('P')  it = p:Get('" + type +
               "')  image = p:Get('Engine.Image')  rect = p:Get('Engine.UiRect')");
        return panel;
    }

    // The place of a step in this list, counted from 0, is the index that Restart, Rewind and the
    // callbacks take.
    void AddSteps(const std::string& steps) { AddWith("UIMultipleAnimation", "\"moveDatas\": [" + steps + "]"); }

    float Read(const std::string& expression) { return Eval<float>(expression); }
};
} // namespace

TEST_F(AnimationTest, EachKindOfStepRunsItsPropertyThereAndBack) {
    const std::pair<std::string, std::string> kinds[] = {{"Position", "rect.anchoredPosition.x"},
                                                         {"Scale", "p.localScale.x"},
                                                         {"GraphicColor", "image.color.r"},
                                                         {"GraphicAlpha", "image.color.a"},
                                                         {"GraphicAlphaScale", "image.color.a"},
                                                         {"UIWidthHeight", "rect.size.x"},
                                                         {"CanvasGroupAlpha", "p:Get('Engine.CanvasGroup').alpha"}};
    for (const auto& [kind, property] : kinds) {
        SCOPED_TRACE(kind);
        // Kinds that animate a single number read the first component of the vectors. Half of the
        // second gives 0.2 + 0.4 / 2 = 0.4, whatever the property.
        AddSteps(R"({"from": [0.2, 0, 0], "to": [0.6, 0, 0], "duration": 1, "moveType": ")" + kind + "\"}");
        RunLua("it:Restart(0, noting('done'), false, true)");
        StepSeconds(0.5);
        EXPECT_NEAR(Read(property), 0.4f, 0.02f);
        StepSeconds(0.6);
        EXPECT_NEAR(Read(property), 0.6f, 1e-4f);
        EXPECT_EQ(Notes(), "done");

        // The way back takes the same second and ends at `from`, not at the value the property had
        // before the test.
        RunLua("it:Rewind(0)");
        StepSeconds(1.1);
        EXPECT_NEAR(Read(property), 0.2f, 1e-4f);
        EXPECT_EQ(Notes(), "done");
    }
}

TEST_F(AnimationTest, GroupsAreSteeredTogetherAndBadIndexesIgnored) {
    AddSteps(R"({"to": [100, 0, 0], "duration": 1, "group": 1},
                {"moveType": "Scale", "to": [2, 2, 2], "duration": 0, "delayTime": 0.8, "group": 1})");
    // The panel has steps 0 and 1 in group 1, so the first three calls name nothing that exists.
    // They must neither fail nor disturb the group that starts after them.
    RunLua("it:Restart(7)  it:Pause(-1)  it:RestartGroup(9)  it:RestartGroup(1)");
    StepSeconds(0.5);
    // At 0.5 seconds the move is half done, and the scale step is still waiting out its delay of
    // 0.8. The pause has to hold both: the panel stays near 50 for the next second.
    RunLua("it:PauseGroup(1)");
    StepSeconds(1);
    EXPECT_THAT(PlaceOf("P"), IsNear(Vec2{50, 0}, 3));

    // Completion must finish a half-run step as well as one whose delay isn't over. No time is
    // stepped before the checks, so both end values have to be set within the call.
    RunLua("it:ResumeGroup(1)  it:CompleteGroup(1, false)");
    EXPECT_THAT(PlaceOf("P"), IsAt(100, 0));
    EXPECT_THAT(Find("P")->LocalScale(), IsAt(2, 2, 2));
}

TEST_F(AnimationTest, AStepPlaysAtEachActivationAndMayDestroyItsPanel) {
    AddSteps(R"({"to": [100, 0, 0], "trigger": "Enabled"})");
    StepSeconds(1);
    EXPECT_THAT(PlaceOf("P"), IsAt(100, 0));

    // The callback destroys the panel from inside its own animation, so the component must not
    // touch itself after the call. Switching the object off and on is what plays the step again.
    RunLua(R"(it:SetCallbackComplete(0, function() note('end') Engine.Scene.DestroyNow(p) end, true)
              p:SetActive(false)  p:SetActive(true))");
    StepFrames();
    // The panel stood at 100 before, so a small x shows that the step began anew from its start.
    EXPECT_LT(PlaceOf("P").x, 20);
    StepSeconds(1);
    EXPECT_EQ(Notes(), "end");
}

TEST_F(AnimationTest, ATouchPlaysAStepThatOtherObjectsCopy) {
    AddSteps(R"({"moveType": "GraphicAlpha", "from": [1, 0, 0], "to": [0.5, 0, 0]})");
    // The copy takes no hits, so the tap can reach the panel where the two overlap.
    Add(R"({"name": "Copy", "components": [{"type": "Image", "takesHits": false}]})");
    // Nothing here starts the step directly. The pointer component plays index 0 of its root when
    // touched, and the element component carries the result over to the copy.
    RunLua(R"(local pointer = p:Add('UIMultipleAnimationPointer')
              pointer.root, pointer.animationIndexs = it, {0}
              local element = find('Copy'):Add('UIMultipleAnimationElement')
              element.root, element.animationIndex, element.synObjs = it, 0, {find('Copy')}
              element:ForceUpdate(true))");
    Tap("P");
    StepSeconds(1);
    EXPECT_FLOAT_EQ(Find<Image>("Copy")->Color().a, 0.5f);
}

TEST_F(AnimationTest, TweenComponentsPlayAndRewind) {
    const std::string vectors = R"("from": [0, 0, 10], "to": [0, 0, 30])";
    // The alpha is multiplied by 100, so that 0.1 and 0.3 become the same 10 and 30 as in the
    // other cases and one set of checks serves them all.
    const std::tuple<std::string, std::string, std::string> cases[] = {
        {"Game.Fade", R"("from": [1, 1, 1, 0.1], "to": [1, 1, 1, 0.3])", "image.color.a * 100"},
        {"Game.Rotater", vectors, "p.angles.z"},
        {"Game.Scaler", vectors, "p.localScale.z"},
        {"Game.Translator", vectors, "p.position.z"}};
    for (const auto& [type, fields, property] : cases) {
        SCOPED_TRACE(type);
        AddWith(type, fields);
        RunLua("it:Play(noting('there'))");
        // Read before any time is stepped: Play has to put the property at its start value at
        // once.
        EXPECT_NEAR(Read(property), 10, 0.1f);
        StepSeconds(1.1);
        EXPECT_NEAR(Read(property), 30, 0.1f);
        RunLua("it:Rewind(noting('back'))");
        // No duration is given in the fields, so the half-way value 30 - 20 / 2 = 20 rests on a
        // default of one second.
        StepSeconds(0.5);
        EXPECT_NEAR(Read(property), 20, 0.5f);
        StepSeconds(0.6);
        EXPECT_EQ(Notes(), "there, back");
    }
}

TEST_F(AnimationTest, OneCallTweensEndAtTheirValue) {
    // The second case has a duration of 0 and must still reach its value and call back. The last
    // would run for 99 seconds, but Kill with `true` completes it at once, callback included.
    const std::pair<std::string, std::string> cases[] = {
        {"DoFade(image, 0, 0.5, 1, 1, done)", "image.color.a"},
        {"DoFade(p:Get('Engine.CanvasGroup'), 0, 0.5, 0, 1, done)", "p:Get('Engine.CanvasGroup').alpha"},
        {"DoScale(p, 0, 0.5, 1, 6, done)", "p.localScale.y"},
        {"DoAnchoredPosition(rect, Engine.Vec2(9, 9), Engine.Vec2(0.5, 0), 1, 1, done)", "rect.anchoredPosition.x"},
        {"Kill(Game.DoTweenHelpter.DoScale(p, 0, 0.5, 99, 1, done), true)", "p.localScale.y"}};
    for (const auto& [call, property] : cases) {
        AddWith("Game.UIFinishDoTween");
        // `done` is a global of the script because the text of each case refers to it by name.
        RunLua("done = noting('done')  Game.DoTweenHelpter." + call);
        StepSeconds(1.1);
        EXPECT_NEAR(Read(property), 0.5f, 1e-3f) << call;
        EXPECT_EQ(Notes(), "done") << call;
    }
}

TEST_F(AnimationTest, ASliderRunsThroughItsLaps) {
    Add(R"({"name": "Bar", "components": [{"type": "Slider"}, {"type": "Game.SliderAnimation"}]})");
    RunLua(R"(local it = find('Bar'):Get('Game.SliderAnimation')
              it.onFull:Add(noting('lap'))  it.onCompleted:Add(noting('end'))  it:DoAnim(0.5, 0.25, 2))");
    StepSeconds(1.1);
    // The number behind each lap comes with the onFull event. The bar fills twice before it
    // settles at 0.25, and only then does onCompleted follow.
    EXPECT_EQ(Notes(), "lap 1, lap 2, end");
    EXPECT_FLOAT_EQ(Find<Slider>("Bar")->Value(), 0.25f);
}

TEST_F(AnimationTest, TheGameReachesItsSpeedEvenWhenThePanelIsGone) {
    const ObjectPtr panel = AddWith("Game.UI_OpenTimeScaleAnimation");
    RunLua("it:ShowTimeScaleAnimation(1, 0, 1, noting('done'), 'outcirc', 0)");
    RunLua("it:ShowCanvasFadeAnimation(0.5, noting('faded'))");
    // Game time stands still from here, so the way back to 1 can't be measured in it.
    EXPECT_EQ(Time::Scale(), 0);
    // The panel goes before any time is stepped, yet the speed must still arrive at 1 and both
    // callbacks must still run. Otherwise the game would stay frozen.
    Scene::DestroyNow(panel);
    StepSeconds(1.1);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(Notes(), "faded, done");
}

TEST_F(AnimationTest, ABreathingPictureHopsAtATouchAndRestsWhileHidden) {
    const ObjectPtr picture = AddWith("Game.WeaponGirlAnimation");
    StepSeconds(2);
    EXPECT_THAT(PlaceOf("P"), IsNear(Vec2{0, 8}, 0.1f));

    RunLua("it:OnTouch(true)");
    StepSeconds(0.25);
    EXPECT_THAT(PlaceOf("P"), IsNear(Vec2{0, 24}, 0.5f));
    // The first 0.25 seconds finish the hop. The second after that is half of the two seconds
    // which a bob takes to rise to 8, hence 4.
    StepSeconds(0.25 + 1);
    EXPECT_THAT(PlaceOf("P"), IsNear(Vec2{0, 4}, 0.5f)) << "half-way up a fresh bob";

    // A hidden picture must keep its place: had the bob gone on, it would be near 8 after this
    // second.
    picture->SetActive(false);
    StepSeconds(1);
    EXPECT_THAT(PlaceOf("P"), IsNear(Vec2{0, 4}, 0.5f));
}

TEST_F(AnimationTest, ImagesFlashInTurnUntilTheyAreStopped) {
    Add(R"({"name": "Row", "components": [{"type": "Game.Alternate", "Images": ["A", "B"], "frameNum": 2}], "children": [
        {"name": "A", "active": false, "components": [{"type": "Image"}]},
        {"name": "B", "active": false, "components": [{"type": "Image"}]}]})");
    // The second start has to replace the first, not run beside it, or two routines would change
    // the same images.
    RunLua("it = find('Row'):Get('Game.Alternate')  it:StartFlash()  it:StartFlash()");
    // Two steps in and two out share the default second, 0.25 each. At 0.4 A is in its second
    // step, and at 1.4 B is in its own.
    StepSeconds(0.4);
    EXPECT_TRUE(IsShown("A") && !IsShown("B"));
    StepSeconds(1);
    EXPECT_TRUE(!IsShown("A") && IsShown("B"));

    RunLua("it:StopFlash()");
    // B's step ends at about 1.5 seconds. The routine sees the cleared flag there and hides the
    // images, well before this wait is over at 1.7.
    StepSeconds(0.3);
    EXPECT_FALSE(IsShown("A") || IsShown("B"));
    EXPECT_EQ(Find<Image>("B")->Color().a, 1);
}

TEST_F(AnimationTest, TheFadeIsClearDuringAPauseOnly) {
    StepSeconds(1); // the settings have faded the screen in
    RunLua("Game.UI_Fade.Display(true)  Game.UI_Fade.UpdateColor(Engine.Color(0, 0, 0, 0.5))");
    Time::SetScale(0);
    StepFrames();
    // Asking for the overlay again must not bring the colour back while the game stands still.
    RunLua("Game.UI_Fade.Display(true)");
    EXPECT_EQ(Game::UI_Fade::Ins->img->Color().a, 0);
    Time::SetScale(1);
    StepFrames();
    // The colour set before the pause has to be remembered, since nothing sets it again.
    EXPECT_EQ(Game::UI_Fade::Ins->img->Color().a, 0.5f);
}

TEST_F(AnimationTest, AFadingImageHidesItselfWhateverItsDuration) {
    for (const std::string duration : {"0", "0.5"}) {
        AddWith("Game.FadeImage", R"("img": ".", "duration": )" + duration);
        StepSeconds(0.6);
        EXPECT_FALSE(IsShown("P"));
        // A duration of 0 makes the fade time 0 too, and a division by it could leave an alpha
        // that isn't finite.
        EXPECT_TRUE(std::isfinite(Read("image.color.a")));
    }
}

TEST_F(AnimationTest, MotionsArrive) {
    AddWith("Game.EffectFly", R"("orderNumber": 4, "Pb": [5, 5, 0], "Pc": [9, 5, 0], "Pd": [20, 0, 0])");
    RunLua("Landed = noting('script')  it:SetEndCall(noting('call'))  it:SetLuaFuncName('Landed')");
    // The flight takes its default 2 seconds. Both listeners are set beforehand, and the note of
    // the callback must come before that of the script.
    StepSeconds(3);
    EXPECT_THAT(Find("P")->Position(), IsNear(Vec3{20, 0, 0}, 0.1f));
    EXPECT_EQ(Notes(), "call, script");

    // The place must be set before DoStart, which records it for ReSetAll.
    AddWith("Game.ScrewMove", R"("_surround": ".")")->SetLocalPosition({5, 0, 0});
    RunLua("it:DoStart()");
    // The share left falls by 0.4 - 0.2 * share a second, from 1 to 0 in about 3.47 seconds, so
    // 3.6 is just enough.
    StepSeconds(3.6);
    EXPECT_THAT(Find("P")->LocalPosition(), IsAt(0, 0, 0));
    RunLua("it:ReSetAll()");
    EXPECT_THAT(Find("P")->LocalPosition(), IsAt(5, 0, 0));

    // With game time stopped, only real time can turn the object: 10 degrees in a second by
    // default.
    Time::SetScale(0);
    AddWith("Game.CircleRotate");
    StepSeconds(1);
    EXPECT_NEAR(Find("P")->Angles().z, 10, 0.5f);
}
