/*
 * Tests the kill feed on a small screen built from prefabs, with commands sent through the real
 * dispatcher. The fixture opens the screen and steps frames so that the component is set up before
 * a test begins. One test follows lines through entering, moving up, clearing and hiding; its
 * steps build on each other, so their order matters. The other checks how names become texts.
 */
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/hud/notices/KillTips.h"
#include "game/online/royale/ChickenCommandControl.h"
#include "testing/fight/HudTest.h"

using namespace Online;

namespace {
class KillFeed : public Testing::HudTest {
  protected:
    // Three lines, at the heights 40, 0 and -40.
    KillFeed() {
        AddFile("Resources/Prefabs/UI/Line.prefab", R"({"components": [{"type": "UiRect"}, {"type": "CanvasGroup"}],
            "children": [{"name": "Winer", "template": "Prefabs/UI/Parts/Label"},
                         {"name": "Loser", "template": "Prefabs/UI/Parts/Label"}]})");
        AddFile("Resources/Prefabs/UI/Feed.prefab",
                R"({"components": [{"type": "UiRect"}, {"type": "Canvas"}], "children": [
            {"name": "Top", "children": [{"name": "Right", "children": [{"name": "PlayerInfo", "children": [
                {"name": "Txt1", "children": [{"name": "Num", "template": "Prefabs/UI/Parts/Label"}]},
                {"name": "Txt2", "children": [{"name": "Num", "template": "Prefabs/UI/Parts/Label"}]}]}]}]},
            {"name": "Lines", "components": [{"type": "UiRect"}, {"type": "KillTips"}], "children": [
                {"name": "1", "template": "Prefabs/UI/Line", "components": [{"type": "UiRect", "anchoredPosition": [0, 40]}]},
                {"name": "2", "template": "Prefabs/UI/Line"},
                {"name": "3", "template": "Prefabs/UI/Line",
                 "components": [{"type": "UiRect", "anchoredPosition": [0, -40]}]}]}]})");
        AddRow("Language/generate/en_US.txt", {{"key", "ui.robot"}, {"value", "Robot {0}"}});
        // One girl makes the room's count of living players 1, which the first check expects.
        StartFight({.girls = 1});
        Open("Feed");
        Testing::StepFrames();
    }

    static void Announce(const std::string& killer) {
        ChickenRoomKilledCommandData kill;
        kill.survivalPeopleNum = 7;
        kill.killer = killer;
        ClientChickenCommandControl::GetInstance().DispatchCommand(ChickenCommandType::RoomBeKilled, kill);
    }

    static float HeightOf(const std::string& line) { return Window("Feed/Lines/" + line)->LocalPosition().y; }
};

TEST_F(KillFeed, ShowsTwoLinesAndClearsItself) {
    EXPECT_EQ(TextOf("Feed/Top/Right/PlayerInfo/Txt2/Num"), "1");
    Announce("Ann");
    // No frame has passed, so the line is still at its start: 40 less the interval of 40.
    EXPECT_NEAR(HeightOf("1"), 0, 0.1f) << "it enters from below";
    Announce("Bea");
    // Each announcement ends the tweens of the one before, so three in a row work without frames
    // between them. Here Ann leaves, Bea goes from 0 to 40 and Cat from -40 to 0.
    Announce("Cat");
    // A little longer than the one second of a slide or fade.
    Testing::StepSeconds(1.1);
    EXPECT_FALSE(IsShown("Feed/Lines/1"));
    EXPECT_NEAR(HeightOf("2"), 40, 0.1f);
    EXPECT_NEAR(HeightOf("3"), 0, 0.1f);
    EXPECT_EQ(TextOf("Feed/Lines/3/Winer"), "Cat");
    // The announced 7 outlives the frames, since the room's own count has stayed at 1.
    EXPECT_EQ(TextOf("Feed/Top/Right/PlayerInfo/Txt2/Num"), "7");

    // Together with the frames of the 1.1 seconds, these outlast the feed's 100.
    Testing::StepFrames(50);
    EXPECT_FALSE(IsShown("Feed/Lines/3"));
    // Clearing restarts the numbering, so Dot takes the first item again.
    Announce("Dot");
    RunLua("find('Feed/Lines', 'KillTips'):KillAllAnim()");
    EXPECT_NEAR(HeightOf("1"), 40, 0.1f);

    Girl()->eventNewKilledCount(3);
    // Hiding the screen disables the component, so neither the count of 4 nor Eve may reach it.
    Window("Feed")->SetActive(false);
    Girl()->eventNewKilledCount(4);
    Announce("Eve");
    EXPECT_EQ(TextOf("Feed/Top/Right/PlayerInfo/Txt1/Num"), "3");
    // Eve would have taken the second item. Its own switch is checked, because the hidden screen
    // hides it in either case.
    EXPECT_FALSE(Window("Feed/Lines/2")->IsSwitchedOn());
}

TEST_F(KillFeed, TakesANameAsAKeyOnlyIfThatExists) {
    for (const auto& [name, shown] : {std::pair("Ann", "Ann"),
                                      {"ui.robot#7", "Robot 7"},
                                      {"ui.robot", "Robot {0}"},
                                      {"Rui.K#1", "Rui.K#1"},
                                      {"ui.robot#1#2", "ui.robot#1#2"}})
        EXPECT_EQ(KillTips::GetName(name), shown);
}
} // namespace
