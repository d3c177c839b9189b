/*
 * Drives the card widgets through pointer input and Lua calls, and checks where cards end up and
 * what the listeners heard. Each test builds its scene from JSON with one of the Add helpers or
 * directly, acts on it, and lets time pass in steps. Listeners write to a common list of notes,
 * and comparing that list checks the order of events as well as their content. The ring, the
 * strip, the album, a swiped picture and a flying card each have tests of their own.
 */
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Testing;

namespace {
struct CardTest : UiTest {
    // A widget that scripts know as `it`, beside the template "Card".
    void AddWidget(const std::string& type, const std::string& fields, const std::string& others = "") {
        // `fields` lands inside the widget's component, while `others` follows the template as
        // further children of Root and so has to begin with a comma.
        Add(R"({"name": "Root", "children": [{"name": "W", "components": [{"type": "UiRect"}, {"type": ")" + type +
            "\", " + fields + R"(}]},
            {"name": "Card", "active": false, "components": [{"type": "Image"}, {"type": "Button"}]})" +
            others + "]}");
        RunLua("it = find('W'):Get('" + type + "')");
    }

    void AddRing(int cards) {
        // At this moveSpeed one pixel turns the ring by one degree, which lets the tests give
        // drags in degrees.
        AddWidget("Game.CardRoundSelector", R"("template": "../Card", "radius": 250, "moveSpeed": 1)");
        // Spawned cards join the ring at Init, so it has to follow the loop.
        RunLua("for i = 1, " + std::to_string(cards) + " do it:Spawn('c' .. i) end  it:Init()");
    }

    void AddStrip() {
        AddWidget("Game.CardCollection", R"("template": "../Card", "pageTemplate": "../Dots/Dot", "offset": [150, 0])",
                  R"(, {"name": "Dots", "children": [{"name": "Dot", "active": false,
                        "children": [{"name": "On"}, {"name": "Off"}]}]})");
        // The listener comes before the first Spawn, so the notes of a strip begin with "c_1
        // true".
        RunLua(R"(it.onTopChanged:Add(function(card, auto) note(card.name, auto) end)
                  for i = 1, 3 do it:Spawn('c_' .. i) end)");
    }

    void AddAlbum() {
        AddWidget("Game.UICardAlbum",
                  R"("TouchPanel": ".", "CardsParent": ".", "CardItem": "../Card", "PoolName": "album")");
        // Numbers the cards so that the notes can name them; the listeners are in place before
        // Init reports the first states.
        RunLua(R"(index = {}
                  for i = 0, 2 do index[it:AddCard(i)] = i end
                  it:OnClickItem(function(card) note('click', index[card]) end)
                  it:OnEnableItem(function(card, front) note(index[card], front) end)
                  it:Init())");
    }

    // The front card once all has come to rest; it must also be drawn last.
    std::string Top() {
        // Longer than the 0.2 seconds that a turn of the ring takes.
        StepSeconds(0.3);
        const std::string top = Eval("it:GetTop().name");
        EXPECT_EQ(Find("W")->Children().back()->Name(), top);
        return top;
    }
};
} // namespace

TEST_F(CardTest, TheRingTurnsByOneCardAndClicksTheFrontOne) {
    AddRing(4);
    RunLua("find('c2'):Get('Engine.Button').onClick:Add(noting('pressed'))");
    // The first card stands at -90 degrees, which is (0, -250) at radius 250.
    EXPECT_THAT(PlaceOf("c1"), IsAt(0, -250));
    Tap("c2");
    EXPECT_EQ(Top(), "c2");
    // The first tap turned the ring without pressing the button of c2; the second one finds c2 in
    // front and presses it.
    EXPECT_EQ(Notes(), "");
    Tap("c2");
    EXPECT_EQ(Notes(), "pressed");

    // Four cards are 90 degrees apart and the limit is a quarter of that, 22.5. So -21 springs
    // back, -24 moves on to c3, and 200 goes back by a single card. Each drag starts from where
    // the last one ended.
    for (const auto& [pixels, top] : {std::pair{-21.0f, "c2"}, {-24.0f, "c3"}, {200.0f, "c2"}}) {
        Drag(Top(), {pixels, 0});
        EXPECT_EQ(Top(), top) << pixels;
    }
}

TEST_F(CardTest, ALargeRingReachesEveryCard) {
    // A step of 360 / 13 degrees is not a whole number, so this also tests the rounding of the
    // angles.
    AddRing(13);
    for (const std::string card : {"c7", "c13", "c2"}) {
        // BringUp changes GetTop at once; that the turn really arrived shows in Top's check of the
        // drawing order.
        RunLua("it:BringUp('" + card + "')");
        EXPECT_EQ(Top(), card);
    }
    RunLua("it:UpdateTargetTransform(find('c13'))  it.isAutoChangeTop = true");
    EXPECT_EQ(Top(), "c13");
    // Just over the 5.6 seconds of rest before the ring advances; after the last card it goes on
    // to the first.
    StepSeconds(5.7);
    EXPECT_EQ(Top(), "c1");
}

TEST_F(CardTest, ARingHiddenMidDragComesToRestAndReusesCards) {
    AddRing(4);
    Press("c1");
    // 40 degrees is past the limit of 22.5, so hiding the ring must bring c2 to the front without
    // waiting for a turn.
    MoveBy({-40, 0});
    Find("W")->SetActive(false);
    Lift();
    EXPECT_THAT(PlaceOf("c2"), IsAt(0, -250));

    const ObjectPtr removed = Find("c2");
    // c2 is removed last and is therefore the card that Spawn takes again.
    RunLua("for i = 4, 2, -1 do it:Remove('c' .. i) end  it:Spawn('new')");
    EXPECT_EQ(Find("new"), removed);
    // c2 was in front when it was removed, so there is no top now. Two cards are left, c1 and the
    // new one, so index 2 is past the end.
    EXPECT_TRUE(Eval<bool>("it:GetTop() == nil and it:SetCardName(2, 'x') == nil"));
}

TEST_F(CardTest, TheStripSnapsAndSaysWhoMovedIt) {
    AddStrip();
    // 70 pixels at the default 0.01 cards for each pixel is 0.7 of a card, and the nearest whole
    // card is the second.
    Drag("c_1", {-70, 0});
    EXPECT_EQ(Top(), "c_2");
    EXPECT_THAT(PlaceOf("c_3"), IsAt(150, 0));
    EXPECT_EQ(Find<CanvasGroup>("c_1")->alpha, 0.7f);
    // The dot template is child 0, which makes child 2 the dot of c_2.
    EXPECT_TRUE(Find("Dots")->Child(2)->Child("On")->IsActive());

    Tap("c_3");
    EXPECT_EQ(Top(), "c_3");
    RunLua("it:Remove('c_3')  it:BringUp('c_1')");
    // In order: the first Spawn, the drag, the tap, the removal of the centre card and BringUp.
    // The flag is true for the first and the last.
    EXPECT_EQ(Notes(), "c_1 true, c_2 false, c_3 false, c_2 false, c_1 true");
}

TEST_F(CardTest, TheStripWalksToAndFroAndFreezesForAFlight) {
    AddStrip();
    RunLua("it.AutoChangeTop = true");
    StepSeconds(21, 0.1);
    EXPECT_EQ(Notes(), "c_1 true, c_2 true, c_3 true, c_2 true, c_1 true");

    RunLua("it:Move(Engine.Vec2(0, 90), 2, 0)");
    StepFrames();
    // The strip is frozen during the flight, so this drag must not move the card from (0, 90).
    Drag("c_1", {-100, 0});
    EXPECT_THAT(PlaceOf("c_1"), IsAt(0, 90));
    EXPECT_FALSE(IsShown("c_2") || IsShown("Dots"));
    RunLua("it:MoveBack(0.2)");
    StepSeconds(0.3);
    EXPECT_TRUE(IsShown("c_2") && !Eval<bool>("it.disableDrag"));
}

TEST_F(CardTest, TheAlbumSettlesOnACardAtAnyFrameRate) {
    AddAlbum();
    EXPECT_EQ(Notes(), "0 true, 1 false, 2 false");
    // Zero pixels makes a plain tap. Time then passes in coarse steps of 0.3 seconds, after which
    // the card drawn last must stand exactly in the middle.
    const auto dragSlowly = [&](Vec2 from, float pixels) {
        Press(from);
        if (pixels != 0) MoveBy({pixels, 0}, 20);
        Lift();
        StepSeconds(0.6, 0.3);
        EXPECT_THAT(Find("W")->Children().back()->LocalPosition(), IsAt(0, 0, 0));
        return Notes();
    };
    // A tap to the right brings card 1 to the front, and a tap in the middle then clicks it. The
    // drag to the left changes nothing, while the one to the right returns to card 0.
    EXPECT_EQ(dragSlowly({250, 0}, 0), "0 false, 1 true");
    EXPECT_EQ(dragSlowly({}, 0), "click 1");
    EXPECT_EQ(dragSlowly({}, -150), "");
    EXPECT_EQ(dragSlowly({}, 150), "0 true, 1 false");

    Scene::DestroyNow(Find("Root"));
    AddAlbum(); // gets the pool's name again
}

TEST_F(CardTest, ASwipeAsksForTheNextCardOnce) {
    Add(R"({"name": "Picture", "components": [{"type": "Image"}, {"type": "Game.CardMask"}]})");
    // Stands in for the scripts' own UI.Call: it notes each request and, once `refuses` is set,
    // answers it with false.
    RunLua(
        "function UI.Call(_, what, next, answer) note(what, next)  if refuses and answer then answer(false) end end");
    Press("Picture");
    MoveBy({349, 0});
    // The picture follows at three tenths of the pointer's way: 349 * 0.3 = 104.7.
    EXPECT_THAT(PlaceOf("Picture"), IsAt(104.7f, 0));
    MoveBy({20, 0}, 2);
    Lift();
    EXPECT_EQ(Notes(), "ShowNextCard true");

    RunLua("refuses = true");
    Drag("Picture", {-540, 0}, 3);
    StepFrames();
    Tap("Picture");
    // When requests are refused, the one long drag asks twice, and a tap afterwards still asks for
    // the details.
    EXPECT_EQ(Notes(), "ShowNextCard false, ShowNextCard false, ShowDetailCard nil");
}

TEST_F(CardTest, ARoguelikeCardFliesAndFades) {
    AddWidget("Game.UI_RoguelikeCardAnim", R"("startPos": ["../Far"], "uiGraphic": ["../Card"], "inTime": 0.5)",
              R"(, {"name": "Far", "position": [300, 0, 0]})");
    const auto alpha = [] { return Find<Image>("Card")->Color().a; };
    RunLua("it:PlayIn(noting('in'), false)");
    // Nearly half of inTime, so the card is about halfway from 300 to 0 and about half opaque; the
    // tolerances leave room for the size of the steps.
    StepSeconds(0.24);
    EXPECT_THAT(Find("W")->LocalPosition(), IsNear(Vec3{150, 0, 0}, 15));
    EXPECT_NEAR(alpha(), 0.5f, 0.05f);
    StepSeconds(0.3);
    RunLua("it.startPos = {}  it:PlayOut(noting('out'), true)  it:ClickCard(noting('click'), false)");
    StepFrames();
    // One frame is enough here for both later callbacks, and they arrive in the order of the
    // calls.
    EXPECT_EQ(Notes(), "in, out, click");
    EXPECT_EQ(alpha(), 0);
}
