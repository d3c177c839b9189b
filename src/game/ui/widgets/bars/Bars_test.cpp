/*
 * Drives the progress bars and the timed-tap prompt as a script would, and checks the texts and
 * places that they show. AddBar builds one object that serves as mask, background and slider at
 * once, and leaves the script variables `bar` and `it` for the test's later calls. Time passes
 * only in the steps that a test asks for, so half-way values can be checked.
 */
#include "engine/ui/Controls.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/bars/UI_CustomTextureButton.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Testing;

namespace {
struct BarTest : UiTest {
    // A bar of 200 by 100 with a text, and one more component, which scripts know as `it`.
    void AddBar(const std::string& type, const std::string& fields) {
        Add(R"({"name": "Bar", "components": [{"type": "UiRect", "size": [200, 100]}, {"type": "Image"},
            {"type": "Slider"}, {"type": "Game.UISlider", "rectMask": ".", "rectImg": "Fill"},
            {"type": ")" +
            type + "\", " + fields + R"(}], "children": [
            {"name": "Fill", "components": [{"type": "UiRect"}, {"type": "Image"}]}, {"name": "Text", "components": [{"type": "UiText"}]},
            {"name": "Exp", "components": [{"type": "UiText"}]}]})");
        RunLua("bar = find('Bar'):Get('Game.UISlider')  it = find('Bar'):Get('" + type + "')");
    }
};
} // namespace

TEST_F(BarTest, TheMaskSlidesWhileThePictureStandsStill) {
    AddBar("GradualText", R"("text": "Text")");
    // At 0.25 three quarters are hidden: 150 of the width of 200, or 75 of the height of 100.
    const Vec2 maskPlaces[] = {{-150, 0}, {150, 0}, {0, -75}, {0, 75}};
    for (int direction = 0; direction < 4; ++direction) {
        // Setting 1 first is needed from the second round on. The bar would otherwise still hold
        // 0.25, and the direct write to _value would count as no change.
        RunLua("bar.value = 1  bar.Direction = " + std::to_string(direction) + "  bar._value = 0.25");
        StepFrames();
        EXPECT_EQ(PlaceOf("Bar"), maskPlaces[direction]);
        // The picture is a child of the mask, so the two places add up to where it stands in the
        // bar's parent.
        EXPECT_THAT(PlaceOf("Bar") + PlaceOf("Fill"), IsAt(0, 0));
    }
}

TEST_F(BarTest, ExperienceCountsLevelsAndJumpsToItsEndWhenHidden) {
    AddBar("Game.UISliderExp", R"("slider": ".", "txtLevel": "Text")");
    RunLua("it:SetSliderValue(0.5, 2.25, 10)");
    // Half of the way from 0.5 to 2.25 is 1.375, one whole level above 10.
    StepSeconds(0.5);
    EXPECT_EQ(TextOf("Text"), "LV.11");
    Find("Bar")->SetActive(false);
    EXPECT_EQ(TextOf("Text"), "LV.12");
    EXPECT_EQ(Eval<float>("bar.value"), 0.25f);
}

TEST_F(BarTest, ALevelIsDrawnInOneCall) {
    AddBar("Game.CustomExpSlider", R"("imgBg": ".", "imgNormal": "Fill", "txtLevel": "Text", "txtExp": "Exp")");
    RunLua("it:Set(3, 3, 9, 10, 25, 100, 'Lv', '', 0)");
    EXPECT_EQ(TextOf("Text") + " " + TextOf("Exp"), "<color=#0096ff>Lv3</color>/9 25/100");
    EXPECT_THAT(PlaceOf("Fill"), IsAt(-150, 0));
    // With 0 of 0 experience the share counts as 1, so the bar's place is 0 and not the result of
    // a division by zero.
    RunLua("it:Set(9, 9, 9, 1, 0, 0, '', '', 0)");
    EXPECT_EQ(TextOf("Exp"), "MAX");
    EXPECT_TRUE(std::isfinite(PlaceOf("Fill").x));
}

TEST_F(BarTest, ACounterRunsToItsEnd) {
    AddBar("GradualText", R"("text": "Text", "slider": ".")");
    RunLua("it:FadePercent(0, 10, 20, 1)");
    // The count is at about 5.4 by then, far enough from 5 and 6 that the length of a frame
    // doesn't matter.
    StepSeconds(0.54);
    EXPECT_EQ(TextOf("Text"), "5/20");
    RunLua("it:FadePercent(10, 0, 0, 0)");
    StepSeconds(1);
    EXPECT_EQ(TextOf("Text"), "0/0");
    EXPECT_EQ(Find<Slider>("Bar")->Value(), 0);
}

TEST_F(BarTest, ThePromptRunsOnceItsTapIsAccepted) {
    RunLua("UI.Close = noting('close')");
    const auto prompt =
        Game::Panels::Instantiate("UI/UI_CustomTextureButton.prefab")->Get<Game::UI_CustomTextureButton>();
    bool accepts = false;
    prompt->onClickEvent.Add([&] {
        prompt->SetTime(1);
        return accepts;
    });
    // With no object to follow, the prompt leaves the button where the next line puts it.
    prompt->SetGameObject(nullptr, {});
    Find<UiRect>("CustonBtn")->SetAnchoredPosition({200, 200});

    Tap("CustonBtn");
    EXPECT_FALSE(IsShown("SliderCuston"));
    accepts = true;
    Tap("CustonBtn");
    StepSeconds(0.9);
    EXPECT_EQ(Notes(), "");
    // The bar fills after one second and the window closes a frame later, which the 1.2 seconds in
    // all cover.
    StepSeconds(0.3);
    EXPECT_EQ(Notes(), "close UI_CustomTextureButton");
}
