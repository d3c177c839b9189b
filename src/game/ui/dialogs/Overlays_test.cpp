/*
 * Drives the loading screen, the touch blocker, the download bubble and the guide through scripts,
 * simulated touches and stepped time, then checks what the UI shows. Script callbacks record
 * themselves as notes, and reading the notes also empties them, so a later check sees just what
 * was added since. The order of taps, steps and reads is therefore part of what is tested.
 */
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "game/config/records/Levels.h"
#include "game/ui/dialogs/Blocking.h"
#include "game/ui/dialogs/Loading.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
struct OverlayTest : UiTest {
    // Hides first so that Show starts from a closed screen even when a test calls this repeatedly.
    // The result is the path of the picture that this Show has chosen.
    static std::string ShowLoading(const MapInfo& map = {}) {
        Loading::Hide();
        Loading::Show(std::make_shared<MapInfo>(map));
        return Loading::lastBgPath;
    }
};
} // namespace

TEST_F(OverlayTest, LoadingShowsProgressAndTellsOfItsClose) {
    RunLua("Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnUILoadingClosed, function() note('closed') end)");
    ShowLoading();
    EXPECT_NE(TextOf("PnlBG/Text"), "");
    // The second call passes no value and must leave the progress at 0.5.
    RunLua("Game.Loading.SetProgress(0.5)  Game.Loading.SetProgress()");
    StepFrames();
    EXPECT_EQ(Find<Slider>("SldProgress")->Value(), 0.5f);

    // Hiding a closed screen must not raise the event again, so two calls leave a single note.
    RunLua("Game.Loading.Hide()  Game.Loading.Hide()");
    EXPECT_EQ(Notes(), "closed");
    EXPECT_FALSE(Find<RawImage>("PnlBG/BG")->Texture());
}

TEST_F(OverlayTest, LoadingShowsAlthoughAListenerOfTheLoginMapsEventHidesIt) {
    // The listener hides the screen from inside the closing event. Show must still end with the
    // screen open.
    RunLua("Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnUILoadingClosed, function() Game.Loading.Hide() end)");
    const auto login = std::make_shared<MapInfo>();
    login->id = 1;
    Loading::Show(login);
    EXPECT_TRUE(Loading::IsOpen());
}

TEST_F(OverlayTest, LoadingDrawsAnotherUnlockedPictureEachTime) {
    std::string last;
    // The exchange stores the new picture and returns the one before, so a picture is compared
    // with its direct predecessor alone. It may come back after another one was drawn.
    for (int i = 0; i < 8; ++i) {
        const std::string picture = ShowLoading();
        EXPECT_NE(picture, std::exchange(last, picture));
    }

    // With a condition on every row and a script that grants none, no picture is unlocked, and the
    // fallback must appear.
    RunLua("SystemUnlock = {GetIsUnlock = function() return false end}");
    for (LoadInfo& row : Loading::content) row.unlockCondition = "late";
    EXPECT_EQ(ShowLoading(), "BG/bg_loading02.png");

    // A map that brings its own background gets it, although the rows are still locked.
    MapInfo map;
    map.useBg = true;
    map.bg = "BG/bg_loading01.png";
    EXPECT_EQ(ShowLoading(map), map.bg);
}

TEST_F(OverlayTest, LoadingPrefersTheMapsTipAndCanBePlainOnce) {
    AddRow("Load/LoadingTipsEvent.txt", {{"Key", "cards"}, {"SceneId", "77"}, {"Weight", "1"}});
    MapInfo map;
    map.id = 77;

    // Set once and not reset here: the first Show is plain, while the second must show text and
    // slider again.
    Loading::DontShowLoadingBG = true;
    ShowLoading(map);
    EXPECT_FALSE(IsShown("PnlBG/Text") || IsShown("SldProgress"));
    ShowLoading(map);
    // Six rounds of 5 seconds leave time for a change of tip, yet the text must stay the one tied
    // to scene 77.
    for (int i = 0; i < 6; ++i) {
        EXPECT_THAT(TextOf("PnlBG/Text"), testing::StartsWith("Cards grow"));
        StepSeconds(5, 0.25);
    }
    EXPECT_TRUE(IsShown("PnlBG/Text") && IsShown("SldProgress"));
}

TEST_F(OverlayTest, BlockingSwallowsTouchesForItsTime) {
    Add(R"({"name": "Buy", "components": [{"type": "Image"}, {"type": "Button"}]})");
    RunLua("find('Buy'):Get('Engine.Button').onClick:Add(noting('bought'))  Game.Blocking.Show(2)");
    // The touch is swallowed from the start, but the mask becomes visible only later: not yet
    // here, though by 1.2 seconds.
    Tap("Buy");
    EXPECT_FALSE(IsShown("Mask"));
    StepSeconds(1.2);
    EXPECT_TRUE(IsShown("Mask"));
    EXPECT_EQ(Notes(), "");

    // Now 2.2 seconds have passed, more than the 2 asked for, so the same tap gets through.
    StepSeconds(1);
    Tap("Buy");
    EXPECT_EQ(Notes(), "bought");
}

TEST_F(OverlayTest, TheDownloadBubbleOpensItsScreenAtATapButNotAfterADrag) {
    // Replacing UI.Open with the note function records the name of the screen instead of opening
    // it.
    RunLua("UI.Open = note  Game.UI_DownloadBubble.Open()");
    StepFrames();
    EXPECT_EQ(TextOf("Panel/Button/Progress"), "0%");
    Drag("Panel/Button", {-200, 0}, 20);
    EXPECT_EQ(Notes(), "");
    Tap("Panel/Button");
    EXPECT_EQ(Notes(), "UI_DownloadRes");
}

TEST_F(OverlayTest, TheGuideClosesInOnAControlAndTellsWhetherItIsHit) {
    Add(R"({"name": "Buy", "components": [{"type": "Image"}]})");
    Add(R"({"name": "Guide", "components": [{"type": "Game.UI_Guide"}], "children": [{"name": "PanelMask", "children": [
        {"name": "ImgLeft", "components": [{"type": "UiRect"}]}, {"name": "ImgRight", "components": [{"type": "UiRect"}]},
        {"name": "ImgTop", "components": [{"type": "UiRect"}]}, {"name": "ImgBottom", "components": [{"type": "UiRect"}]}]}]})");
    // The second animation replaces the first before it can finish, so "replaced" must never be
    // noted.
    RunLua(R"(guide = Game.UI_Guide.Ins
              local place = Engine.Vec2(-60, 0)
              for _, name in ipairs{'replaced', 'in'} do guide:PlayInAnimation(place, place, place, place, noting(name)) end
              guide:SetPointerDownCall(noting('hit'), 'Canvas/Buy'))");
    StepSeconds(0.5);
    EXPECT_THAT(PlaceOf("ImgLeft"), IsAt(-60, 0));

    Tap("Buy");
    // This press lies beside the control and is held until Lift, so it reports a miss.
    Press(Vec2{300, 0});
    RunLua("guide:PlayOutAnimation(noting('out'))");
    StepSeconds(0.5);
    EXPECT_EQ(Notes(), "in, hit true, hit false, out");

    // The tap below must leave no "hit" note, as the press callback is gone. Stillness is checked
    // every 3 frames, so 5 frames are enough for a call.
    RunLua("guide:ClearPointerDownCall()  guide:SetUIStaticTimeCall(noting('still'), find('Buy'))");
    Lift();
    Tap("Buy");
    StepFrames(5);
    EXPECT_THAT(Notes(), testing::StartsWith("still")) << "and nothing of the press";
    RunLua("guide:ClearUIStaticTimeCall()  Game.UI_Guide.SetGuideActive(false)  Game.UI_Guide.SetGuideActive(true)");
    // Drops the notes made so far, so that the next check sees only calls made after the clearing.
    Notes();
    StepFrames(5);
    EXPECT_EQ(Notes(), "");
    // The mask in this layout has no CanvasGroup, so the guide is enabled without counting as
    // forced.
    EXPECT_TRUE(Eval<bool>("Game.UI_Guide.IsEnable() and not Game.UI_Guide.IsInForceGuide()"));
    EXPECT_THAT(PlaceOf("ImgLeft"), IsAt(0, 0));
}
