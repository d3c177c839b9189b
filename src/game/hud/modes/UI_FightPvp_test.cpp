/*
 * Drives the online room's screen with taps, Lua calls and server commands, and checks the texts
 * and parts it shows and the bytes it sends. Each test builds its party and opens the screen
 * through StartScreen. Two tests reach further: one places the screen beside UI_HUD, and the last
 * goes through the revive and result windows.
 */
#include "engine/render/Screen.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/modes/UI_FightPvp.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "testing/fight/PartyTest.h"

using namespace Engine;
using Game::UI_FightPvp, Online::Command, Online::FightConfig;
using testing::ElementsAre;

namespace {
class PvpScreen : public Testing::PartyTest {
  protected:
    // The local player has room index 1, Ann 2 and the rival 3. Only Ann shares the local team, so
    // she alone gets a panel. Her name carries markup to show that it isn't interpreted.
    void StartScreen(int difficulty = 1) {
        StartParty();
        AddPlayer("<b>Ann</b>", {5, 0, 0}, /*girls=*/2);
        AddPlayer("Rival", {-5, 0, 0}, /*girls=*/1).teamId = 2;
        // The level is in the upper bits and the difficulty in the lower 16: level 1 with
        // difficulty 6 is 65542. It has to be set before opening, because Started reads it.
        FightConfig::MapId = 1 << 16 | difficulty;
        Open("UI_FightPvp");
        Testing::StepSeconds(0.1);
    }

    static std::string Path(const std::string& part) { return "UI_FightPvp/Panel/" + part; }

    // Child 0 is the hidden pattern, so Ann's clone is child 1.
    static ObjectRef AnnsPart(std::string_view part) { return Window(Path("Player"))->Child(1)->Child(part); }

    // Lists the visible messages in child order, which is from the oldest to the newest.
    static std::vector<std::string> Messages() {
        std::vector<std::string> texts;
        for (const auto& slot : Window(Path("Message"))->Children())
            if (slot->IsActive()) texts.push_back(slot->Child("Text")->Get<UiText>()->Text());
        return texts;
    }
};

TEST_F(PvpScreen, ShowsTheLevelAndItsMissions) {
    StartScreen();
    EXPECT_EQ(TextOf(Path("Target/TxtName")), "Rooftop together <color=#FFFFFF>[Easy]</color>");
    EXPECT_EQ(TextOf(Path("Target/MissionMask/Mission/List2/Text")), "Win within 120 seconds");
    // The level has two conditions, so the third row and its star must be hidden.
    EXPECT_FALSE(IsShown(Path("Target/MissionMask/Mission/List3")) || IsShown(Path("Target/BtnStar/Star3")));

    Tap(Path("BtnVoice"));
    EXPECT_TRUE(IsShown(Path("BtnVoice/Img")) && !IsShown(Path("BtnVoice/Disable")));

    RunLua("screen = Game.UI_FightPvp.Ins; screen:OpenOccupyUI(); screen:UpdateAutoFight(true, false)");
    EXPECT_TRUE(IsShown(Path("TopInfo")) && IsShown(Path("Auto")));
    // The second call no longer says that the time is up, yet the marker has to stay hidden.
    RunLua("screen:UpdateAutoFight(true, true); screen:UpdateAutoFight(true, false); screen.voiceCom:Pause()");
    EXPECT_FALSE(IsShown(Path("Auto"))) << "the time has been up";
}

TEST_F(PvpScreen, ShowsTheBossBesideTheOthersInANarrowWindow) {
    StartScreen();
    PlayClient();
    Screen::SetResolution(960, 720);
    Testing::StepFrames();
    // Both windows are opened anew after the change of resolution, so that the positions below
    // belong to the narrow window.
    RunLua("for _, name in ipairs {'UI_HUD', 'UI_FightPvp'} do UI.Close(name)  UI.Open(name) end");
    Testing::StepSeconds(0.1);

    const auto sidesOf = [](const std::string& path) {
        const auto corners = Window(path)->Get<UiRect>()->WorldCorners();
        return std::pair(corners[0], corners[2]); // below on the left, above on the right
    };
    const auto [bossMin, bossMax] = sidesOf("UI_HUD/Content/BossHp");
    // The boss's bar must begin to the right of the team-mates' list and lie wholly above the
    // missions.
    EXPECT_GT(bossMin.x, sidesOf(Path("Player")).second.x);
    EXPECT_GT(bossMin.y, sidesOf(Path("Target")).second.y);
}

TEST_F(PvpScreen, BearsADifficultyWithoutAColour) {
    // Five difficulties have a colour, so 6 is the first one past the array. Its name comes out
    // empty, which leaves bare brackets.
    AddRow("Pvp/Levels.txt", {{"Id", "1"}, {"Name", "RooftopCoop"}, {"Diff", "6"}});
    StartScreen(/*difficulty=*/6);
    EXPECT_EQ(TextOf(Path("Target/TxtName")), "Rooftop together []");
}

TEST_F(PvpScreen, FollowsATeamMate) {
    StartScreen();
    ASSERT_EQ(Window(Path("Player"))->ChildCount(), 2) << "the pattern and Ann";
    EXPECT_FALSE(AnnsPart("Name/Text")->Get<UiText>()->TakesMarks());
    EXPECT_FALSE(AnnsPart("Dots/Dot3")->IsActive());

    Game::TeamFighting& team = *Player(2).team;
    const float hpWidth = AnnsPart("Hp/Icon")->Get<UiRect>()->Width();
    // Health and shield share a bar 270 units wide in proportion to their maxima. With a shield
    // half as large as the health, the health part would be 180 wide.
    EXPECT_NEAR(hpWidth, 270.0f * team.maxTeamHp / (team.maxTeamHp + team.maxShield), 0.01f);

    team.currTeamHp = team.maxTeamHp / 2;
    Player(2).playerStatus->PlayerAutoController().open = true;
    // Stepping the screen by hand refreshes the panel from the values just set, without running
    // the rest of the fight.
    UI_FightPvp::Ins->PhysicsStep();
    // At half health the shield moves left by half the health bar's width, so that it still
    // follows on directly.
    EXPECT_NEAR(AnnsPart("Hp/Shield")->Get<UiRect>()->AnchoredPosition().x, -hpWidth / 2, 0.5f);
    EXPECT_TRUE(AnnsPart("State/Auto")->IsActive());

    Receive(Command::DebugOnlineDead, "FFFFFFFF 00000000", 2);
    // A maximum of 0 must give an empty bar, not a division by zero.
    team.maxTeamHp = 0;
    UI_FightPvp::Ins->PhysicsStep();
    EXPECT_TRUE(AnnsPart("Dead")->IsActive() && AnnsPart("Dots/Dot2/Dead")->IsActive());
    // The auto controller is still open, but a dead squad must not show its mark.
    EXPECT_FALSE(AnnsPart("State/Auto")->IsActive());
    EXPECT_EQ(AnnsPart("Hp/Icon")->Get<Image>()->FillShare(), 0);

    UI_FightPvp::Ins->UpdateLookStatus({2, 1});
    EXPECT_TRUE(AnnsPart("Select")->IsActive());
}

TEST_F(PvpScreen, KeepsTheLastTwoMessagesForThreeSeconds) {
    StartScreen();
    // Player 9 isn't in the room, so "x" is dropped and both slots keep "a" and "b".
    RunLua("screen = Game.UI_FightPvp.Ins; screen:GetMsg(1, 'a'); screen:GetMsg(2, 'b'); screen:GetMsg(9, 'x')");
    Testing::StepSeconds(2);
    Receive(Command::NotifyFightMsg, "01 63 03");
    // "a" and "b" came at 0 s and last until 3 s. "c" comes at 2 s, takes the slot of "a" and
    // lasts until 5 s, so at 3.2 s only "c" is left.
    EXPECT_THAT(Messages(), ElementsAre("b", "c"));
    Testing::StepSeconds(1.2);
    EXPECT_THAT(Messages(), ElementsAre("c"));
}

TEST_F(PvpScreen, SendsAndShowsEmojisAndQuickMessages) {
    StartScreen();
    Tap(Path("BtnChat"));
    // The mask passes its click on to the chat button, so this closes the list that the line
    // before opened.
    Tap(Path("EmotionList/mask"));
    EXPECT_FALSE(IsShown(Path("EmotionList")));
    Tap(Path("BtnChat"));
    Tap(Path("EmotionList/ListBg/List/em10"));
    Window(Path("ChatList"))->SetActive(true);
    Testing::StepFrames();
    // Child 0 is the pattern, so this is the third quick message. The clone gets a name of its own
    // for the path in the next tap.
    Window(Path("ChatList/Grid"))->Child(3)->SetName("Thanks");
    Tap(Path("ChatList/Grid/Thanks"));
    EXPECT_THAT(TakeSent(), ElementsAre(Hex("0D 09000000"), Hex("0C 0A 5468616E6B20796F7521")));
    EXPECT_FALSE(IsShown(Path("EmotionList")) || IsShown(Path("ChatList")));

    // Emoji 15 is past the end of the list, and player 3 is the rival, who has no panel. Neither
    // may show a bubble.
    Receive(Command::NotifyFightEmoji, "0F000000 01");
    Receive(Command::NotifyFightEmoji, "00000000 03");
    EXPECT_FALSE(IsShown(Path("ChatPop")) || AnnsPart("ChatPop")->IsActive());
    Receive(Command::NotifyFightEmoji, "09000000 01");
    Receive(Command::NotifyFightEmoji, "00000000 02");
    // Index 9 is the tenth emoji, em10, whose picture is named "10".
    EXPECT_EQ(PictureOf(Path("ChatPop/Emoji")), "10");
    EXPECT_TRUE(AnnsPart("ChatPop")->IsActive());

    RunLua("Game.UI_FightPvp.ClearEmoji()");
    EXPECT_FALSE(IsShown(Path("ChatPop")) || AnnsPart("ChatPop")->IsActive());
}

TEST_F(PvpScreen, OffersAFallenSquadItsPaidRevive) {
    StartScreen();
    PlayClient();
    RunLua("PvpClient.TeamFallDown()");
    Testing::StepFrames();
    EXPECT_EQ(TextOf("UI_PvpRevive/Panel/Revive/Text"), "Revive for 10 gold");
    Tap("UI_PvpRevive/Panel/Revive");
    EXPECT_THAT(TakeSent(), ElementsAre("15"));

    RunLua("Game.UI_PvpRevive.SetTime(5)");
    EXPECT_EQ(TextOf("UI_PvpRevive/Panel/TxtTime"), "下次加油哦");
    RunLua("PvpClient.TeamStandUp(); Game.UI_PvpRevive.SetTime(5)");

    // The score and tags are set before the result opens, since its summary is made from them.
    Player(1).LastScore = 150;
    Player(1).showTags = {3};
    RunLua("PvpClient.ShowResult(true)");
    EXPECT_EQ(TextOf("UI_Result/Board/Summary"), "Score: 150\nSwift");
}
} // namespace
