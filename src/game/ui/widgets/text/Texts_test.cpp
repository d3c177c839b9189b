/*
 * Checks the text widgets from outside: objects are built from JSON, driven through Lua or direct
 * calls, and compared after some frames or seconds have passed. A fixture builds the usual text
 * with one component under test, records what a typewriter shows, and makes a glyph with round
 * numbers for the mesh tests. The expected values follow from the default fields of the
 * components, so a changed default can break a test.
 */
#include "engine/time/Time.h"
#include "engine/ui/UiText.h"
#include "game/ui/widgets/text/BubblePanel.h"
#include "game/ui/widgets/text/TextOutline.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Testing;

namespace {
struct TextTest : UiTest {
    // A text with one more component, which scripts know as `it`.
    Ref<UiText> AddText(const std::string& type, const std::string& fields = "") {
        // The fields are pasted in after the type, so they must begin with a comma.
        Add(R"({"name": "T", "components": [{"type": "UiText"}, {"type": ")" + type + "\"" + fields + "}]}");
        RunLua("it = find('T'):Get('" + type + "')");
        return Find<UiText>("T");
    }

    // Each text that shows until the writing ends, joined by "|".
    std::string Write(const std::string& message) {
        // The message stands between single quotes in the Lua code, so it must not contain one.
        RunLua("it:BeginAnimation('" + message + "', noting('end'))");
        // Beginning leaves the former text in place until the first step. This wait, still within
        // the opening delay, lets that step clear it, so the record starts with an empty text.
        StepSeconds(0.1);
        std::vector<std::string> seen{TextOf("T")};
        while (!Eval<bool>("it:IsEnd()")) {
            StepFrames();
            if (TextOf("T") != seen.back()) seen.push_back(TextOf("T"));
        }
        return Text::Join(seen, "|");
    }

    static UiMesh Glyph(const Rect& place = {0, 0, 10, 20}) {
        UiMesh mesh;
        // The texture part is 0.1 wide and 0.2 high on a place of 10 by 20, which makes 0.01 for
        // each unit on both axes.
        mesh.AddQuad(place, {0.1f, 0.2f, 0.1f, 0.2f}, Color::White);
        return mesh;
    }
};
} // namespace

TEST_F(TextTest, ColourTagsFollowTheAlpha) {
    const Ref<UiText> text = AddText("TextAlphaSync", R"(, "target": ".")");
    text->SetColor({1, 1, 1, 0.5f});
    // The first case has spaces in a tag and an alpha to replace. The second must stay as it is: a
    // colour name, a three-digit colour and a tag without an end.
    const std::pair<std::string, std::string> cases[] = {
        {"<color=#ff0000>a</color>x<color = #00ff00cc><b>b</b></color>",
         "<color=#ff00007f>a</color>x<color=#00ff007f><b>b</b></color>"},
        {"<color=magenta>a</color><color=#f00>b</color><color", "<color=magenta>a</color><color=#f00>b</color><color"}};
    for (const auto& [before, after] : cases) {
        text->SetText(before);
        StepFrames();
        EXPECT_EQ(text->Text(), after);
    }
}

TEST_F(TextTest, TheTypewriterNeverShowsHalfATag) {
    // Game time stands still, so the writing can only advance on real time.
    Time::SetScale(0);
    AddText("Game.TextAppearAnimation", R"(, "Text": ".")");
    EXPECT_EQ(Write("あbc"), "|あ|あb|あbc");
    EXPECT_EQ(Write("a<b>cd</b>e"), "|a<b></b>|a<b>c</b>|a<b>cd</b>|a<b>cd</b>e");
    EXPECT_EQ(Notes(), "end, end");

    // The empty message ends the long one at once, and only the callback that came with it may
    // run.
    RunLua("it:BeginAnimation('long', noting('old'))  it:BeginAnimation('', noting('new'))");
    // Writing the four letters would take 14 steps, or 0.7 seconds, so a message that had gone on
    // would show by now.
    StepSeconds(2);
    EXPECT_EQ(TextOf("T"), "");
    EXPECT_EQ(Notes(), "new");
}

TEST_F(TextTest, StylesWrapAtAnyWidth) {
    const ObjectPtr box = Add(
        R"({"name": "M", "components": [{"type": "UiRect"}, {"type": "Game.MultiStyleText", "Styles": ["S1", "S2"]}],
        "children": [{"name": "S1", "active": false, "components": [{"type": "UiText", "fontSize": 10}]},
                     {"name": "S2", "active": false, "components": [{"type": "UiText", "fontSize": 30}]}]})");
    const auto layOut = [&](float width, const std::string& content) {
        // The width is set before the text, so the new content wraps at it.
        box->Get<UiRect>()->SetWidth(width);
        RunLua("find('M'):Get('Game.MultiStyleText').text = '" + content + "'");
        StepFrames();
        return box->AllBelow<UiText>();
    };

    // Only the first and the last segment count. The styles 0 and 3 do not exist, "sx" has no
    // number, and a lone "x" names no style.
    auto pieces = layOut(500, "s1:ab|s0:x|s3:x|sx:x|x|s2:cd");
    ASSERT_EQ(pieces.size(), 2u);
    const UiRect &small = pieces[0]->Rect(), &large = pieces[1]->Rect();
    // The smaller piece is placed lower by the difference of the two heights.
    EXPECT_THAT(small.AnchoredPosition(), IsAt(2, small.Height() - large.Height()));
    EXPECT_THAT(large.AnchoredPosition(), IsAt(small.Width() + 4, 0));

    // Leaves room for three letters, so the fourth goes to the next line.
    pieces = layOut(Find<UiText>("S1")->WantedWidth("abc") + 2, "s1:abcd");
    ASSERT_EQ(pieces.size(), 2u);
    EXPECT_EQ(pieces[1]->Text(), "d");
    EXPECT_THAT(pieces[1]->Rect().AnchoredPosition(), IsAt(0, -pieces[0]->Rect().Height()));
    // A line takes one character even when none fits, so the layout still comes to an end.
    EXPECT_EQ(layOut(0, "s1:あいう").size(), 3u);
}

TEST_F(TextTest, SpacesBecomeUnbreakable) {
    // No frame is stepped, so the replacement has to come from the change event.
    AddText("Game.TextNonBreakingSpaceComponent")->SetText("a b");
    EXPECT_EQ(TextOf("T"), "a\u00A0b");
}

TEST_F(TextTest, AMarqueeRestsAtBothEnds) {
    // The box keeps its default width of 200, so the way is 100 units, or ten frames, from x = 150
    // to x = 50.
    AddText("Game.TextScoll", R"(, "bScoll": true, "speed": 10)")->Rect().SetWidth(300);
    StepSeconds(1);
    EXPECT_THAT(PlaceOf("T"), IsAt(50, 0));
    // The rest of one second ends early in this second, and ten frames later the text is back at
    // the start and rests again.
    StepSeconds(1);
    EXPECT_THAT(PlaceOf("T"), IsAt(150, 0));
}

TEST_F(TextTest, ABubbleChoosesItsStyleAndPages) {
    Game::BubblePanel bubble(Add(R"({"name": "Bubble", "children": [
        {"name": "Style1", "children": [{"name": "Text", "components": [{"type": "UiText"}]}]},
        {"name": "Style3", "children": [{"name": "Text", "components": [{"type": "UiText"}]}]},
        {"name": "Style2", "children": [{"name": "Mask", "components": [{"type": "UiRect"}], "children": [
          {"name": "Grids", "components": [{"type": "UiRect"}], "children": [
            {"name": "Text", "components": [{"type": "UiRect", "size": [100, 250]}, {"type": "UiText"}]}]}]}]}]})"));
    // The lengths lie on both sides of each limit. The last one leaves the bubble in style 2,
    // whose pages the steps below turn.
    for (const auto& [length, style] : {std::pair{10, 3}, {11, 1}, {29, 1}, {30, 2}})
        EXPECT_EQ(bubble.UpdateShow(std::string(length, 'a')), style);

    for (const float y : {101, 153}) {
        // Returns false while it still moves to another page, and true once there is none; the
        // wait lets the movement finish.
        EXPECT_FALSE(bubble.GotoNext());
        StepSeconds(0.4);
        EXPECT_THAT(PlaceOf("Grids"), IsAt(0, y));
    }
    EXPECT_TRUE(bubble.GotoNext());
}

TEST_F(TextTest, OutlineAndGlowGrowAGlyphWithItsTexture) {
    const ObjectPtr object = AddText("Game.TextOutline")->Object();
    // The mesh is passed by value and made anew for each call, so growth does not add up between
    // checks.
    const auto firstCorner = [](const Ref<MeshModifier>& modifier, UiMesh mesh = Glyph()) {
        modifier->ModifyMesh(mesh);
        return mesh.vertices.at(0);
    };

    const auto outline = object->Get<Game::TextOutline>();
    EXPECT_THAT(firstCorner(outline).position, IsAt(-1, -1, 0));
    EXPECT_THAT(firstCorner(outline).uv0, IsNear(Vec2{0.09f, 0.19f}, 1e-5f));
    // A glyph without a size must keep its texture coordinates, with no division by zero.
    EXPECT_THAT(firstCorner(outline, Glyph({})).uv0, IsAt(0.1f, 0.2f));
    outline->SetEnabled(false);
    // Set while disabled: the position must not move now, but the new distance has to show once
    // the outline is enabled again.
    outline->OutlineDistance = {2, 2};
    EXPECT_THAT(firstCorner(outline).position, IsAt(0, 0, 0));
    outline->SetEnabled(true);
    EXPECT_THAT(firstCorner(outline).uv3, IsAt(2, 2));

    // The default size of 3 moves the corner by 3 units and the texture by 0.03. The z of the
    // position holds the glow colour's alpha.
    const UiVertex glowing = firstCorner(object->Add<MeshModifyTextGlow>());
    EXPECT_THAT(glowing.position, IsAt(-3, -3, 0));
    EXPECT_THAT(glowing.uv0, IsNear(Vec2{0.07f, 0.17f}, 1e-5f));
}
