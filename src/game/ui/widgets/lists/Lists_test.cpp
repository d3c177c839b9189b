/*
 * Tests the list widgets in small scenes that are built from JSON text and driven by Lua, passing
 * time and simulated touches. The tests check what a player would notice: which objects are shown,
 * where they are and which callbacks ran. Callbacks made by noting() leave their name, and Notes()
 * returns the names left since it was last read.
 */
#include "engine/scene/Scene.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Testing;

namespace {
struct ListTest : UiTest {
    // A scroll view whose content, 400 high, holds these objects.
    void AddList(const std::string& items, const std::string& components = "") {
        // Both strings are pasted into the JSON as they stand. `components` follows the ScrollView
        // entry, so it must begin with a comma unless it is empty.
        Add(R"({"name": "List", "components": [{"type": "ScrollView", "content": "Grid", "limit": "None",
            "inertia": false})" +
            components + R"(], "children": [
            {"name": "Grid", "components": [{"type": "UiRect", "size": [100, 400]}], "children": [)" +
            items + "]}]}");
    }

    // Each cell takes the name of the item it shows, so a test finds an item by name wherever it
    // is on the arch. The names count from 0, Lua's list from 1.
    void AddArch(int items) {
        Add(R"({"name": "Arch", "components": [{"type": "Image"}, {"type": "ArchingScroll", "PrefabSource": "Cell",
            "ArchingCircleR": 400, "BeginY": 300, "EndY": -300, "CellSize": [0, 100], "deltaChangeY": 2}],
            "children": [{"name": "Cell", "active": false}]})");
        RunLua(R"(it = find('Arch'):Get('ArchingScroll')
                  it.onItemUpdateData = function(cell, item) cell.name = item end
                  local items = {}
                  for i = 1, )" +
               std::to_string(items) + R"( do items[i] = 'item' .. (i - 1) end
                  it.listToFill = items
                  it:RefillCells())");
    }
};
} // namespace

TEST_F(ListTest, DelayedObjectsComeBackAtEachActivation) {
    const ObjectPtr root = Add(R"({"name": "Root", "components": [{"type": "Game.DelayShow", "datas": [
        {"trans": "B", "delayTime": 0.5}, {"trans": "A", "delayTime": 0.2}]}],
        "children": [{"name": "A"}, {"name": "B"}, {"name": "C"}]})");
    RunLua("it = find('Root'):Get('Game.DelayShow')  it:Add(find('C'), 9)");
    EXPECT_FALSE(Eval<bool>("it:Remove(find('A'))") || IsShown("C"));
    // At 0.3 s A's delay of 0.2 has passed and B's 0.5 has not. Switching the root off and on
    // starts both over, while C, added by script, is shown without its 9 seconds.
    for (int round = 0; round < 2; ++round) {
        StepSeconds(0.3);
        EXPECT_TRUE(IsShown("A") && !IsShown("B"));
        root->SetActive(false);
        root->SetActive(true);
        EXPECT_TRUE(!IsShown("A") && IsShown("C"));
    }
}

TEST_F(ListTest, StaggeringTwiceLosesNothing) {
    AddList(R"({"children": [{"name": "A"}, {"name": "Off", "active": false}]}, {"active": false},
               {"children": [{"name": "B"}]})",
            R"(, {"type": "Game.DelayShowNew", "Rect1": ".", "Delay": 0.1})");
    // The second call finds A already hidden by the first, and must still tell it from Off, which
    // was inactive before and has to stay so.
    RunLua("for i = 1, 2 do find('List'):Get('Game.DelayShowNew'):StartDelayShow() end");
    StepSeconds(0.2);
    EXPECT_TRUE(IsShown("A") && !IsShown("B"));
    StepSeconds(0.5);
    EXPECT_TRUE(IsShown("B") && !IsShown("Off"));
}

TEST_F(ListTest, RecycledCellsAreStaggeredAsTheyComeIntoView) {
    Add(R"({"name": "List", "components": [{"type": "RecyclingList", "content": "Grid", "cell": "Cell", "count": 50},
        {"type": "Game.DelayShowNew", "Rect2": "."}], "children": [
        {"name": "Grid", "components": [{"type": "UiRect"}]},
        {"name": "Cell", "active": false, "components": [{"type": "UiRect"}, {"type": "LoopScrollCallback"}],
         "children": [{"name": "Face"}]}]})");
    // The first Refill makes the cells that the callbacks are put on; the second runs the
    // callbacks, which give the cells the names that the staggering goes by.
    RunLua(R"(list = find('List'):Get('Engine.RecyclingList')  list:Refill()
              for _, cell in ipairs(find('Grid'):Children()) do
                  local relay = cell:Get('LoopScrollCallback')
                  relay.OnItemUpdateIndex = function(index) relay:ChangeName(index) end
              end
              list:Refill()  find('List'):Get('Game.DelayShowNew'):StartDelayShow()  list:ShowItem(20))");
    StepSeconds(0.4);
    EXPECT_FALSE(IsShown("Item20/Face"));
    StepSeconds(0.2);
    EXPECT_TRUE(IsShown("Item20/Face"));
}

TEST_F(ListTest, AnItemTellsClickPushAndDragApart) {
    AddList(
        R"({"name": "Item", "components": [{"type": "Image"}, {"type": "Game.ScrollItemPushEvent", "Scroll": "../.."}]})");
    RunLua(R"(local it = find('Item'):Get('Game.ScrollItemPushEvent')
              it.onPush:Add(noting('push'))  it.onClick:Add(noting('click')))");
    Tap("Item");
    EXPECT_EQ(Notes(), "click");

    Drag("Item", {0, 90}, 3);
    EXPECT_EQ(Notes(), "");
    EXPECT_GT(PlaceOf("Grid").y, 50);

    // Held for 0.3 s, past the 0.08 that a push needs. Switching the item off ends the push, so
    // the later Lift adds no click and no second end.
    Press("Item");
    StepSeconds(0.3);
    Find("Item")->SetActive(false);
    Lift();
    EXPECT_EQ(Notes(), "push true, push false");
}

TEST_F(ListTest, ALeaningListShiftsTheContents) {
    AddList(R"({"name": "Item", "components": [{"type": "UiRect", "anchoredPosition": [0, -300]}],
                "children": [{"name": "Content"}]})",
            R"(, {"type": "Game.ScrollItemLean", "ScrollGrid": "Grid", "XOffset": 20, "YItemDelta": 100})");
    // The slope is 20 / 100 = 0.2, and -300 * 0.2 = -60.
    EXPECT_THAT(PlaceOf("Content"), IsAt(-60, 0));
    RunLua("local it = find('List'):Get('Game.ScrollItemLean')  it:SetSelect(find('Item'):Get('Engine.UiRect'))  "
           "it.YItemDelta = 0");
    StepFrames();
    EXPECT_THAT(PlaceOf("Content"), IsAt(-10, 0));
}

TEST_F(ListTest, AFastDragKeepsTheArchFilled) {
    AddArch(30);
    EXPECT_EQ(Find("Arch")->ChildCount(), 1 + 8);
    EXPECT_THAT(PlaceOf("item3"), IsAt(400, 0));

    Drag("Arch", {0, 270});
    // deltaChangeY doubles 270 to 540, which takes item 6 from y = -300 to 240. On the circle of
    // radius 400 that is x = sqrt(160000 - 57600) = 320.
    EXPECT_THAT(PlaceOf("item6"), IsAt(320, 240));
    EXPECT_THAT(PlaceOf("item12"), IsNear(Vec2{174, -360}, 1));
    Drag("Arch", {0, -270});
    EXPECT_THAT(PlaceOf("item3"), IsAt(400, 0));
}

TEST_F(ListTest, TheArchJumpsToAnyItem) {
    AddArch(30);
    for (const int item : {29, 0, 15, 24, 3}) {
        RunLua("it:SetShowCellId(" + std::to_string(item) + ")");
        EXPECT_LE(std::abs(PlaceOf("item" + std::to_string(item)).y), 300) << item;
    }

    // With no items, the refill still reports its end once, and the jump and the drag leave no
    // further note.
    RunLua("it.listToFill = {}  it.onRefillEnd = noting('end')  it:RefillCells()  it:SetShowCellId(0)");
    Drag("Arch", {0, 50});
    EXPECT_EQ(Notes(), "end");
}

TEST_F(ListTest, PagesSlideInAfterTheFirst) {
    Add(R"({"name": "Book", "components": [{"type": "Game.SlideSelector", "template": "Page"}],
            "children": [{"name": "Page"}]})");
    RunLua(R"(it = find('Book'):Get('Game.SlideSelector')
              function show(name) it.Back.name = name  it:DoAnim(1, true, noting(name)) end
              show('one')  show('two'))");
    EXPECT_EQ(Notes(), "one");
    EXPECT_THAT(PlaceOf("two"), IsAt(-100, 0));
    StepSeconds(1.1);
    EXPECT_EQ(Notes(), "two");
    EXPECT_THAT(PlaceOf("two"), IsAt(0, 0));
    EXPECT_FALSE(IsShown("one"));
}

TEST_F(ListTest, ABannerCompletesOneSlideBeforeTheNext) {
    Add(R"({"name": "Banner", "components": [{"type": "NoticeBannerPlayer"}], "children": [
        {"name": "Mask1", "children": [{"name": "Pic1"}]},
        {"name": "Mask2", "components": [{"type": "UiRect", "anchoredPosition": [300, 0]}], "children": [{"name": "Pic2"}]}]})");
    RunLua("local it = find('Banner'):Get('NoticeBannerPlayer')  it:PlayMoveToLeft(noting('left'))  "
           "it:PlayMoveToRight(noting('right'))");
    // The second call completes the first slide at once, making Mask2 current. The slide to the
    // right then brings Mask1 from -300 to 0 and takes Mask2 to 300.
    EXPECT_EQ(Notes(), "left");
    StepSeconds(0.6);
    EXPECT_EQ(Notes(), "right");
    EXPECT_THAT(PlaceOf("Mask1"), IsAt(0, 0));
    EXPECT_THAT(PlaceOf("Mask2"), IsAt(300, 0));
}
