/*
 * Plays presses, drags and holds against the input widgets and checks what they report, where
 * things end up and what is shown. Most tests build a small scene from JSON, attach Lua functions
 * that write notes, move a finger and then compare the notes. Notes() hands out what was noted
 * since it was last asked, so each check covers just the steps before it. AddItem makes the scene
 * that many of them share, a list with one item, and sets the Lua names that they use.
 */
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "game/ui/dialogs/MessageBox.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Testing;

namespace {
struct InputTest : UiTest {
    // The image "Item" in a scroll view, with a component that scripts know as `it`.
    void AddItem(const std::string& type, const std::string& fields = "") {
        // `fields` goes straight behind the component's type, so it must begin with a comma.
        // Inertia is off so that the grid stays where a drag leaves it and its place can be
        // compared later.
        Add(R"({"name": "List", "components": [{"type": "UiRect"}, {"type": "ScrollView", "content": "Grid", "limit": "None",
            "inertia": false}], "children": [{"name": "Grid", "components": [{"type": "UiRect"}], "children": [
              {"name": "Item", "components": [{"type": "Image"}, {"type": ")" +
            type + "\"" + fields + "}]}]}]}");
        // `word` returns a function that ignores its arguments, so it suits events with any
        // signature.
        RunLua("item = find('Item')  it = item:Get('" + type +
               "')  function word(text) return function() note(text) end end");
    }

    void Hold(double seconds) {
        Press("Item");
        StepSeconds(seconds);
        Lift();
    }
};
} // namespace

TEST_F(InputTest, ADragMovesTheElementOrScrollsTheListAndEndsOnce) {
    AddItem("Game.DragEvent");
    RunLua("it.onBeginDrag, it.onEndDrag = word('begin'), word('end')");
    Drag("Item", {0, 90}, 3);
    EXPECT_EQ(Notes(), "");
    const Vec2 scrolled = PlaceOf("Grid");
    EXPECT_GT(scrolled.y, 0);

    // A drag may end by the release, by losing the focus or by hiding the item. The later Lift and
    // the second loss of focus must not add another "end". Hiding comes last, because nothing
    // shows the item again.
    for (const std::string cut : {"", "it:FocusChanged(false)", "item:SetActive(false)"}) {
        Press("Item");
        MoveBy({90, 0}, 3);
        RunLua(cut);
        Lift();
        RunLua("it:FocusChanged(false)");
        EXPECT_EQ(Notes(), "begin, end") << cut;
    }
    // The sideways drags must not have scrolled the list any further.
    EXPECT_EQ(PlaceOf("Grid"), scrolled);
}

TEST_F(InputTest, ADraggerDropsItsProxyOnATarget) {
    AddItem("Game.Dragger");
    Add(R"({"name": "Proxy", "components": [{"type": "UiRect"}]})");
    Add(R"({"name": "Slot", "components": [{"type": "UiRect", "anchoredPosition": [300, 0]}]})");
    // The item is registered for dragging twice, yet a drag must note "took" only once.
    RunLua(R"(local function rect(name) return find(name):Get('Engine.UiRect') end
              local function named(text) return function(object) note(text, object.name) end end
              it:SetDragCallback(rect('Proxy'), named('took'), named('dropped'))
              it:RegisterPointerEventLong(named('held'), named('let go'))
              it:AddDragTarget(rect('Slot'))  it:RegisterDragEvent(item)  it:RegisterDragEvent(item))");
    Drag("Item", {300, 0}, 15);
    EXPECT_EQ(Notes(), "took Item, dropped Slot");
    EXPECT_FALSE(IsShown("Proxy"));
    Hold(1);
    EXPECT_EQ(Notes(), "held Item, let go Item");
}

TEST_F(InputTest, ADestroyedCardFreesTheOthers) {
    // The paths start at the item: "../.." is List, which takes the copy, and "." is the item
    // itself, which is copied.
    AddItem("Game.RoleCardDrag", R"(, "CloneParent": "../..", "OriginObj": ".")");
    RunLua("it.onDragItem:Add(noting('at'))  it.onClick:Add(word('click'))");
    Tap("Item");
    EXPECT_EQ(Notes(), "click");
    // 300 pixels exceed the card's ClickRange of 200, so no click is noted ahead of the place.
    Drag("Item", {300, 0}, 15);
    EXPECT_THAT(Notes(), testing::StartsWith("at 300"));

    Press("Item");
    MoveBy({300, 0}, 15);
    EXPECT_TRUE(Eval<bool>("Game.RoleCardDrag.Draging"));
    Scene::Destroy(Find("Grid/Item"));
    Lift();
    EXPECT_FALSE(Eval<bool>("Game.RoleCardDrag.Draging"));
    // The copy was put under List, so a single child means that Grid alone is left and the copy is
    // gone.
    EXPECT_EQ(Find("List")->ChildCount(), 1);
}

TEST_F(InputTest, AGiftIsDraggedOutOfItsList) {
    AddItem("Game.GirlGiftDragItem", R"(, "Container": "../..", "LoopItemIcon": ".")");
    // The icon takes no hits, so it can't catch a press that is meant for the item.
    Add(R"({"name": "Icon", "components": [{"type": "Image", "takesHits": false}]})");
    RunLua("it.DragIcon = find('Icon'):Get('Engine.Image')");
    RunLua("it.onBeginDrag:Add(word('begin'))  it.onDragItem:Add(word('given'))");
    // Straight up is 0 degrees off the vertical, so this scrolls, and the release gives nothing
    // away. The sideways drag below is 90 degrees off and ends outside List, the container.
    Drag("Item", {0, 200}, 10);
    EXPECT_EQ(Notes(), "begin");
    Drag("Item", {200, 0}, 10);
    EXPECT_EQ(Notes(), "begin, given");
}

TEST_F(InputTest, ALongPressCountsUntilItsButtonIsHidden) {
    AddItem("Game.LongPressButton");
    RunLua("it.onCount:Add(function(count) last = count end)  it.onFinish:Add(word('finish'))");
    Hold(0.5);
    EXPECT_TRUE(Eval<bool>("last == 1"));
    EXPECT_EQ(Notes(), "finish");

    Press("Item");
    StepSeconds(3);
    // Hides and shows the item while the finger is still down. `reached` keeps the count at that
    // moment, which another second of holding must not raise.
    RunLua("item:SetActive(false)  item:SetActive(true)  reached = last");
    StepSeconds(1);
    EXPECT_TRUE(Eval<bool>("reached > 5 and last == reached"));
}

TEST_F(InputTest, MovingAwayEarlyCancelsTheClick) {
    AddItem("Game.LongPushCount");
    RunLua("it.onFinish:Add(word('finish'))  it.onClick:Add(word('click'))");
    // The finger leaves before the push is complete, so only the end is reported. The hold of 1.5
    // seconds below stays in place and gives the click first.
    Drag("Item", {200, 0}, 4);
    EXPECT_EQ(Notes(), "finish");
    Hold(1.5);
    EXPECT_EQ(Notes(), "click, finish");
}

TEST_F(InputTest, OnlyQuickClicksAreCrazy) {
    AddItem("Game.CrazyClick");
    RunLua("it:AddListener(word('crazy'))");
    // Eight taps with 30 frames after each must give nothing, while eight without a pause give
    // exactly one call.
    for (const auto& [pause, heard] : {std::pair{30, ""}, {0, "crazy"}}) {
        for (int click = 0; click < 8; ++click) {
            Tap("Item");
            StepFrames(pause);
        }
        EXPECT_EQ(Notes(), heard);
    }
}

TEST_F(InputTest, ColoursFollowTheButton) {
    // The empty second entry has no graphic and must not disturb the first.
    Add(R"({"name": "Item", "components": [{"type": "Image"}, {"type": "Button"}, {"type": "Game.ChangeColor",
        "changeOnPress": true, "affected": [{"graphic": ".", "onPress": [0, 0, 0, 1], "onDisable": [0, 0, 0, 0]}, {}]}]})");
    const Ref<Image> image = Find<Image>("Item");
    Press("Item");
    EXPECT_EQ(image->Color(), Color::Black);
    Lift();
    EXPECT_EQ(image->Color(), Color::White);

    Press("Item");
    RunLua("find('Item'):SetActive(false)");
    Lift();
    RunLua("find('Item'):SetActive(true)");
    StepFrames();
    EXPECT_EQ(image->Color(), Color::White) << "hidden, it doesn't hear of the release";

    Find<Button>("Item")->SetInteractable(false);
    StepFrames();
    EXPECT_EQ(image->Color().a, 0);
}

TEST_F(InputTest, AnOutlineDecidesWhatIsHit) {
    Add(R"({"name": "Item", "components": [{"type": "Button"},
        {"type": "Game.ColliderImage", "points": [[-50, -50], [50, -50], [-50, 50]]}]})");
    RunLua("find('Item'):Get('Engine.Button').onClick:Add(noting('hit'))");
    // The outline is a triangle whose long side runs through the middle. For (-20, -20) a ray to
    // the right crosses that side at x = 20, once, so the point is inside. (20, 20) lies beyond
    // the side, though still within the square around the corners, and crosses nothing.
    for (const auto& [place, heard] : {std::pair{20.0f, ""}, {-20.0f, "hit"}}) {
        Press(Vec2{place, place});
        Lift();
        EXPECT_EQ(Notes(), heard);
    }
}

TEST_F(InputTest, OnlyWebLinksAreOfferedToThePlayer) {
    AddItem("ClickLinkEvent");
    // The class "URL" alone doesn't open anything: the address must also begin like a web address.
    // Below, an empty class is treated as "URL".
    RunLua("ChatCommon = {ClickHyperText = note}  it:OnClickHyperText('file:///etc/passwd', 'URL')");
    EXPECT_FALSE(Game::MessageBox::IsDialogShow());
    RunLua("it:OnClickHyperText('https://example.org', '')");
    EXPECT_TRUE(Game::MessageBox::IsDialogShow());
}

TEST_F(InputTest, PagesSnapToAWholeOne) {
    Add(R"({"name": "List", "components": [{"type": "UiRect", "size": [200, 100]}, {"type": "Image"},
        {"type": "ScrollView", "content": "Grid", "vertical": false},
        {"type": "RaidDragControl", "list": ".", "grid": "Grid", "time": 0.2, "changeScale": 0.3}], "children": [
        {"name": "Grid", "components": [
          {"type": "UiRect", "anchorMin": [0, 0.5], "anchorMax": [0, 0.5], "pivot": [0, 0.5], "size": [600, 100]},
          {"type": "GridLayout", "cellSize": [200, 100]}]}]})");
    for (int page = 0; page < 3; ++page) Scene::New("Page", Find("Grid"))->Add<UiRect>();

    // A page is 200 wide and `changeScale` is 0.3, so a forward drag must pass 60. 40 falls back
    // to the first page, 100 goes on to the second, and 180 the other way returns from there. Each
    // drag starts where the last one ended, and the second of waiting outlasts the snap of 0.2.
    for (const auto& [pixels, place] : {std::pair{-40.0f, 0.0f}, {-100.0f, -200.0f}, {180.0f, 0.0f}}) {
        Drag("List", {pixels, 0}, 10);
        StepSeconds(1);
        EXPECT_THAT(PlaceOf("Grid"), IsAt(place, 0)) << pixels;
    }
}

TEST_F(InputTest, TwoFingersZoomAPictureWithinItsLimits) {
    Add(R"({"name": "Frame", "components": [{"type": "UiRect", "size": [400, 400]}], "children": [{"name": "Picture",
        "components": [{"type": "UiRect", "size": [500, 500]}, {"type": "Image"}, {"type": "UITouchScale"}]}]})");
    InputFeed::Press(0, {600, 360});
    InputFeed::Press(1, {700, 360});
    StepFrames(2);
    // The fingers start 100 apart. At 720 they are 120 apart, which gives 1.2; at 900 they are 300
    // apart, but the scale stops at 1.5; at 610 only 10 are left, and it stops at 0.8, where the
    // picture of 500 is just as wide as its frame of 400.
    for (const auto& [x, scale] : {std::pair{720.0f, 1.2f}, {900.0f, 1.5f}, {610.0f, 0.8f}}) {
        InputFeed::Move(1, {x, 360});
        StepFrames(2);
        EXPECT_NEAR(Find("Picture")->LocalScale().x, scale, 1e-3f);
    }
    EXPECT_THAT(PlaceOf("Picture"), IsAt(0, 0));
}

TEST_F(InputTest, ScriptsReplaceAListenersEventWithOneOfTheirOwn) {
    AddItem("Game.EventTriggerListener");
    // Assigning an event drops the old one together with its functions, so "old" must not be
    // heard. The types are made by the names that the listener's aliases give them.
    RunLua(R"(it.onPointerClick:Add(word('old'))
              local click = Game.EventTriggerListener.PointerEvent()
              click:Add(word('new'))
              it.onPointerClick, it.onSelect = click, Game.EventTriggerListener.BaseEvent()
              assert(Game.UI_LevelMapBg.ClickMapEvent()))");
    Tap("Item");
    EXPECT_EQ(Notes(), "new");
}

TEST_F(InputTest, AVerticalDragIsReportedInSmallAndLargeSteps) {
    AddItem("Game.LongDrag");
    // Replaces the call into the script screens, so that its arguments, without the screen's name,
    // become notes.
    RunLua("UI.Call = function(screen, ...) note(...) end");
    Press("Item");
    MoveBy({0, 12});
    MoveBy({0, 43});
    Lift();
    EXPECT_EQ(Notes(), "DoDrapWeaponMove true 0, DoDrapWeapon true, DoDrapWeapon 0");
}

TEST_F(InputTest, LinksOpenOnceThePlayerAgrees) {
    std::string opened;
    Device::WhenAddressOpens().Add([&](std::string address) {
        opened = std::move(address);
        return true;
    });
    Add(R"({"name": "Text", "components": [{"type": "UiRect", "size": [300, 80]},
        {"type": "UiText", "text": "<a href=https://example.org>example</a>", "fontSize": 40, "alignment": "Center"},
        {"type": "TextLinks", "clickCalls": [{"target": ".", "method": "OpenInfoURL"}]},
        {"type": "OpenURL", "links": [{"Key": "help", "URL": "https://example.org/help"}]}]})");
    Tap("Text");
    ASSERT_TRUE(Game::MessageBox::IsDialogShow());
    // The dialog is only a question so far, so the address must not have been opened yet.
    EXPECT_EQ(opened, "");
    // "unknown" matches no key and must leave `opened` as the link before it set it.
    RunLua("find('Text'):Get('OpenURL'):Open('help')  find('Text'):Get('OpenURL'):Open('unknown')");
    EXPECT_EQ(opened, "https://example.org/help") << "an authored link needs no question";
}

TEST_F(InputTest, AToggleShowsSomeObjectsAndHidesOthers) {
    Add(R"({"name": "Switch", "components": [{"type": "Image"},
        {"type": "Game.ToggleUtils", "cells": [{"obj": "A"}, {"obj": "B", "funType": "SetHide"}]},
        {"type": "Toggle", "isOn": true, "changeCalls": [{"target": ".", "method": "Changed"}]}],
        "children": [{"name": "A"}, {"name": "B"}]})");
    // The toggle starts on, so the first tap turns it off. A has the default, SetActive, and
    // follows the toggle; B does the opposite.
    Tap("Switch");
    EXPECT_FALSE(IsShown("A"));
    EXPECT_TRUE(IsShown("B"));
    Tap("Switch");
    EXPECT_TRUE(IsShown("A"));
    EXPECT_FALSE(IsShown("B"));
}

TEST_F(InputTest, APanelPlaysItsTweensBeforeItHides) {
    // The tween doesn't play by itself, so its second begins with Play: after 0.5 the panel must
    // still be there, and after 1.1 it is hidden and the callback has run.
    Add(R"({"name": "Panel", "components": [{"type": "UiRect"}, {"type": "Game.OnDisableEvent"},
        {"type": "TweenAnimation", "kind": "Scale", "end": [0, 0, 0, 0], "seconds": 1, "playsByItself": false}]})");
    RunLua(R"(panel = find('Panel'):Get('Game.OnDisableEvent')
              panel._tweens = {find('Panel'):Get('Engine.TweenAnimation')}  panel:Play(noting('closed')))");
    StepSeconds(0.5);
    EXPECT_TRUE(IsShown("Panel"));
    StepSeconds(0.6);
    EXPECT_FALSE(IsShown("Panel"));
    EXPECT_EQ(Notes(), "closed");
}
