/*
 * Tests the notices of a fight on the assembled HUD, from messages and the clock to the combo,
 * bubbles, choices and cut-ins. The fixture starts a fight with one girl for each test. A test
 * then raises a notice by a direct call, a Lua script or a global event, steps the time to just
 * before or after a limit, and reads texts, pictures and visibility by their path in the window.
 */
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Features.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/hud/notices/FightKill.h"
#include "game/hud/notices/FightPop.h"
#include "game/hud/notices/FightStoryMsg.h"
#include "game/hud/notices/UI_CutIn.h"
#include "game/hud/notices/UI_FightChoices.h"
#include "game/hud/screen/UI_Fight.h"
#include "testing/fight/HudTest.h"

using namespace Engine;
using namespace Game;
using testing::ElementsAre;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
class FightNoticesTest : public Testing::HudTest {
  protected:
    void SetUp() override {
        // This row has no content and has to be skipped. The next one has the index 0 but still
        // plays after the rows before it, since the order in the file counts. Its content is a key
        // that is looked up as "_StoryMsg.Last".
        AddRow("Language/ignore/StoryMsg.txt", {{"Key", "rooftop"}, {"Index", "3"}});
        AddRow("Language/ignore/StoryMsg.txt", {{"Key", "rooftop"}, {"Index", "0"}, {"Content", "Last"}});
        AddRow("Language/generate/en_US.txt", {{"key", "_StoryMsg.Last"}, {"value", "Let's go."}});
        StartFight({.girls = 1});
    }

    // The texts come in the order of AllBelow, which the ElementsAre checks rely on.
    static std::vector<std::string> ShownTexts(std::string_view window) {
        std::vector<std::string> texts;
        for (const auto& label : Window(window)->AllBelow<UiText>()) texts.push_back(label->Text());
        return texts;
    }
};

TEST_F(FightNoticesTest, AStoryPlaysItsRowsInTheOrderOfTheFileAndSkipsEmptyOnes) {
    const std::string text = "UI_Fight/Bottom/StoryMsg/Text";
    UI_Fight::ShowStoryMsg("rooftop");
    EXPECT_EQ(TextOf(text), "Who folds all these paper cranes?\nWe'll find out.");

    // That is 2.25 seconds for the first 25 characters and 0.04 for each of the other 25. Steps to
    // 3.2 and 3.3 seconds enclose the change.
    StepSeconds(3.2); // 50 characters take 3.25 seconds
    EXPECT_THAT(TextOf(text), testing::StartsWith("Who"));
    StepSeconds(0.1);
    EXPECT_EQ(TextOf(text), "Let's go.");
    // Nine characters take the minimum of 2.25 seconds, so this line ends about 5.5 seconds after
    // the start, and the test is now at 5.6.
    StepSeconds(2.3);
    EXPECT_FALSE(IsShown(text));

    // An unknown key logs an error and leaves nothing on the screen.
    Testing::ExpectError("Story Message: cellar");
    UI_Fight::ShowStoryMsg("cellar");
    EXPECT_FALSE(IsShown(text));
}

TEST_F(FightNoticesTest, AGirlsMessageComesBeforeTheStoryAndReplacesHerLast) {
    UI_Fight::ShowStoryMsg("rooftop");
    UI_Fight::ShowMsg("low", /*time=*/3);
    StepSeconds(1);
    // The second message starts after 1 second and ends after 4. At 3.5 seconds it must still be
    // there, which fails if the timer of the first one, due at 3, is left running. The story is
    // asked for before and after it and must not show beside it.
    UI_Fight::ShowMsg("low", /*time=*/3);
    UI_Fight::ShowStoryMsg("rooftop");

    StepSeconds(2.5);
    EXPECT_THAT(ShownTexts("UI_Fight/Bottom"), ElementsAre("I need a break!"));
    StepSeconds(1);
    EXPECT_THAT(ShownTexts("UI_Fight/Bottom"), testing::IsEmpty());
}

TEST_F(FightNoticesTest, TheWarningClockStaysOnceItHasCome) {
    const auto clockAt = [](int second) {
        UI_Fight::ShowGameTime(second);
        return ShownTexts("UI_Fight/Top/Time");
    };
    UI_Fight::ShowOrHideTime(true);

    EXPECT_THAT(clockAt(75), ElementsAre("01:15"));
    EXPECT_THAT(clockAt(30), ElementsAre("00:30"));
    // The second text is the warning clock, which came at 30 seconds. It keeps its old text while
    // the ordinary clock goes on.
    EXPECT_THAT(clockAt(45), ElementsAre("00:45", "00:30"));
    clockAt(-1);
    EXPECT_FALSE(IsShown("UI_Fight/Top/Time"));
}

TEST_F(FightNoticesTest, AWaveIsAnnouncedWithThreeDigitsForItsTime) {
    // Numbers are padded to three digits: wave 3 becomes 003 and the total of 12 becomes 012, so
    // the second digit of the total is a 1.
    RunLua("Game.UIFightInterface.ShowWave(3, 12, 2)");
    EXPECT_EQ(PictureOf("UI_FightWarning/PanelTurn/Current/Num3"), "no3_03");
    EXPECT_EQ(PictureOf("UI_FightWarning/PanelTurn/Total/Num2"), "no3_01");

    RunLua("Game.UIFightInterface.ShowWarning(2)");
    // The warning takes the place of the wave panel, although less than a second has passed.
    StepSeconds(0.9);
    EXPECT_FALSE(IsShown("UI_FightWarning/PanelTurn"));
    EXPECT_GT(Window("UI_FightWarning/Warning/Text")->LocalScale().x, 0.89f);
    // Now 2.1 seconds have passed since a warning of 2 seconds, and looking up the closed window
    // throws.
    StepSeconds(1.2);
    EXPECT_THROW(Window("UI_FightWarning"), Error);
}

TEST_F(FightNoticesTest, TheComboCountsTheSquadsKillsWithinFiveSeconds) {
    const auto slime = SpawnDummy(101, {0, 0, 9});
    const auto crate = SpawnMonster(120, {5, 0, 9});
    const auto kill = [](const Value& victim, const Value& killer) {
        GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyKill, {victim, killer});
    };

    // Eleven kills, then one more after 4.5 seconds, which is still within five, make 12. The
    // slime killed by a slime has the wrong killer and the crate is a destructible, so neither
    // counts.
    for (int i = 0; i < 11; ++i) kill(slime, Girl());
    StepSeconds(4.5);
    kill(slime, Girl());
    kill(slime, slime);
    kill(crate, Girl());
    EXPECT_EQ(Eval<int>("Game.FightKillAni.GetSkillCount()"), 12);
    EXPECT_EQ(PictureOf("UI_Fight/Content/Info/Combo/Num2"), "no1_02");
    EXPECT_FALSE(IsShown("UI_Fight/Content/Info/Combo/Num3"));

    // Enough for the five seconds of the combo and the 0.7 seconds of the fade.
    StepSeconds(6);
    EXPECT_EQ(FightKillAni::GetSkillCount(), 0);
    EXPECT_EQ(Part<CanvasGroup>("UI_Fight/Content/Info/Combo")->alpha, 0);
}

TEST_F(FightNoticesTest, TheTaskLineShowsTheHighestDamageOfEachMonster) {
    const auto follow = [](const Value& monster) {
        // Only {0} is to be replaced. The other marks in the text have to come through unchanged.
        GlobalEvent::DispatchLuaEvent(eEventName::ShowMonsterHpPer, {monster, std::string("%d {1} {0}")});
    };
    const auto lineAfter = [](SchoolAIController& monster, float hpShare) {
        monster.SetCurrHitPoint(Cut(monster.MaxHitPoint() * hpShare));
        StepSeconds(0.1);
        return TextOf("UI_Fight/Content/Info/Tasks/ObjTask/TxtTask");
    };
    const auto first = SpawnDummy(101, {0, 0, 9});
    const auto second = SpawnDummy(101, {4, 0, 9});

    follow(first);
    EXPECT_EQ(lineAfter(*first, 0.5f), "%d {1} 150");
    // Half the hit points gone is 150 damage. Healing to three quarters leaves 75, but the line
    // keeps the highest value.
    EXPECT_EQ(lineAfter(*first, 0.75f), "%d {1} 150");
    follow(second);
    // The highest value starts anew with another monster; otherwise this line would still show
    // 150.
    EXPECT_EQ(lineAfter(*second, 0.75f), "%d {1} 75");
}

TEST_F(FightNoticesTest, ScriptsListGoalsAndMarkThem) {
    // Seven goals are given for six places, so the last is dropped. Of the marks, 0 and 7 lie
    // outside the range and must do no harm, while 2 marks the second goal.
    RunLua(R"(local raise, names = Game.GlobalEvent.DispatchLuaEvent, Game.eEventName
              raise(names.ShowSmallTowerInfo, {'a|b|c|d|e|f|too many'})
              for _, goal in ipairs{0, 2, 7} do raise(names.HighLightInfo, {goal}) end)");

    const std::string grid = "UI_Fight/Content/Info/Tasks/ObjSmallTower/Grid/";
    EXPECT_THAT(ShownTexts(grid + "Item6"), ElementsAre("x6", "f"));
    EXPECT_TRUE(IsShown(grid + "Item2/Got"));
    EXPECT_FALSE(IsShown(grid + "Item1/Got"));
}

TEST_F(FightNoticesTest, AnObjectHasOneBubbleUntilEitherEnds) {
    const auto talker = Scene::New("Talker");
    FightPop::ShowPopInfo(Girl()->Object(), "first", /*offset=*/2, /*time=*/2);
    // Dropped because the girl has a bubble already. If it replaced the first, a bubble would stay
    // for nine seconds and fail the last check.
    FightPop::ShowPopInfo(Girl()->Object(), "dropped", /*offset=*/2, /*time=*/9);
    FightPop::ShowPopInfo(talker, "other", /*offset=*/2, /*time=*/9);
    EXPECT_THAT(ShownTexts("UI_FightPop"), ElementsAre("first", "other"));

    Scene::Destroy(talker);
    StepSeconds(1);
    EXPECT_THAT(ShownTexts("UI_FightPop"), ElementsAre("first"));
    // Now at 2.6 seconds, past the 2 seconds of the bubble and the half second in which it closes.
    StepSeconds(1.6);
    EXPECT_THAT(ShownTexts("UI_FightPop"), testing::IsEmpty());
}

TEST_F(FightNoticesTest, AChoiceRunsItsOwnCallbackOnceAndCloses) {
    std::string chosen;
    const auto offer = [&](std::string_view letters) {
        std::vector<Callback<void()>> calls;
        // The letter is captured by value, so each callback adds its own to `chosen`.
        for (const char letter : letters) calls.push_back([&chosen, letter] { chosen += letter; });
        UI_FightChoices::ShowChoices(std::vector<std::string>(letters.size(), "ui.UI_sealtips"), calls, "", "");
        StepFrames();
    };
    Open("UI_FightChoices");

    offer("abcd");
    EXPECT_THAT(ShownTexts("UI_FightChoices"), testing::SizeIs(4));
    offer("xy");
    EXPECT_THAT(ShownTexts("UI_FightChoices"), testing::SizeIs(2));

    Tap("UI_FightChoices/PnlChoices/BtnChoice1");
    // Buttons count from 0, so this is the second choice. A single letter also shows that the
    // callback ran once and that the first offer's callbacks are gone.
    EXPECT_EQ(chosen, "y");
    EXPECT_FALSE(UI_FightChoices::ins);
}

TEST_F(FightNoticesTest, AnEmotionLastsFromItsLatestPictureAndGoesWithItsUnit) {
    Open("UI_FightEmotion");
    const auto unit = Scene::New("Unit");
    const auto show = [this] {
        RunLua("Game.UI_FightEmotion.Ins:Set(Engine.Scene.Find('Unit'), 'UI/UI_FightSkill/skill_heal.png')");
    };
    const auto shownImages = [] { return Window("UI_FightEmotion")->AllBelow<Image>().size(); };

    show();
    StepSeconds(2);
    // Showing the picture again restarts the time. Three seconds later the bubble is still there,
    // five seconds after the first call, and it is gone one second after that. A second bubble
    // would double the number of images.
    show();
    StepSeconds(3);
    EXPECT_EQ(shownImages(), 2) << "one bubble with its picture";
    StepSeconds(1);
    EXPECT_EQ(shownImages(), 0);

    show();
    Scene::Destroy(unit);
    StepFrames(3);
    EXPECT_EQ(shownImages(), 0);
}

TEST_F(FightNoticesTest, ASkillsCutInShowsItsPictureMirroredIfAsked) {
    const GirlSkillExpression expression{.ImgPath = "Npc/boss.png", .ImgSize = {2, 2, 1}, .ImgOerturn = true};
    UI_CutIn::InitCutIn(&expression);
    StepSeconds(1);

    const auto picture = Part<RawImage>("UI_CutIn/CutInSkill/Move/Picture/RawImage");
    EXPECT_EQ(picture->Texture()->Name(), "boss");
    // A mirrored picture is turned so that its right side points to the left.
    EXPECT_NEAR(picture->Object()->Right().x, -1, 0.001f);
    StepSeconds(2.1);
    EXPECT_FALSE(UI_CutIn::ins);
}

TEST_F(FightNoticesTest, ASwitchsCutInShowsTheStripAroundHerEyes) {
    AddFile("Resources/Assets/FastShadow/Materials/ImageMasked_Texture_out2.mat", R"({"shader": "UI/Default"})");
    // There is no girl to switch from, so only the new girl's holder gets the strip, which is
    // checked below.
    UI_CutIn::InitCutIn(/*from=*/nullptr, UIFightInterface::Current->GetGirlInfo(0)->mainCard.get());
    StepFrames();

    const auto materialOf = [](const std::string& holder) {
        return Part<RawImage>("UI_CutIn/CutInSwitchGirl/imgMove/" + holder + "/RawImage")->Material();
    };
    EXPECT_FLOAT_EQ(materialOf("juese2")->GetFloat("_startX"), 160 / 720.0f);
    EXPECT_FLOAT_EQ(materialOf("juese2")->GetFloat("_startY"), 595 / 1280.0f);
    EXPECT_EQ(materialOf("juese1")->GetFloat("_startX"), 0) << "each has its own material";
    EXPECT_FALSE(IsShown("UI_CutIn/CutInSkill"));
}
} // namespace
