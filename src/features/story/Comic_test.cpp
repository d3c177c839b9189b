/*
 * Plays whole comics on their screen, from scripts written in place or from files, and checks what
 * a player meets: typed lines, answers, skipping, pages that turn by themselves, patting, and what
 * the game gets back afterwards. The fixture adds the texts and scripts; the tests then step the
 * time, act through taps or Lua and read the labels. `ends` counts the plays that have told their
 * end, so many checks compare it before and after a step.
 */
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Sound.h"
#include "engine/time/Time.h"
#include "engine/ui/UiRect.h"
#include "features/live2d/Live2DInterface.h"
#include "features/story/CartoonMgr.h"
#include "game/assets/Pool.h"
#include "game/audio/Audio.h"
#include "game/config/settings/Localization.h"
#include "testing/ComicTest.h"
#include <random>

using namespace Game;
using namespace Testing;

namespace {
struct Comic : ComicTest {
    void SetUp() override {
        const auto addText = [this](const std::string& key, const std::string& text) {
            AddRow("Language/generate/en_US.txt", {{"key", key}, {"value", text}});
        };
        // The lengths matter to the tests that count seconds: of 60 letters about 30 are typed
        // after one second, and 35 letters are given 3 seconds to be read when pages turn by
        // themselves.
        addText("test.first", std::string(60, 'x'));
        addText("test.second", std::string(60, 'y'));
        addText("test.medium", std::string(35, 'z'));
        addText("test.answer", std::string(50, 'z'));
        AddFile("Setting/CartoonAutoPlay/CartoonAutoPlayConfig.json",
                R"({"playWaitTimes": [2], "isAutoChange": true})");
        // The four comics share a group and stand in the order of their play, each with its own
        // unlock level, so that test/a can lead on to test/b.
        AddFile("Setting/CartoonAutoPlay/CartoonAutoPlayList.txt", "INT\nid\nID\tType\tGroup\tCartoonPath\tUnlock\n"
                                                                   "1\t1\t1\ttest/a\t[1-1-1]\n"
                                                                   "2\t1\t1\ttest/b\t[1-1-2]\n"
                                                                   "3\t1\t1\ttest/c\t[1-1-3]\n"
                                                                   "4\t1\t1\ttest/d\t[1-1-4]\n");
        for (const char* name : {"a", "b", "c", "d"})
            AddFile(std::string("Setting/Cartoon/test/") + name + ".txt", "section start\n wait input\n");
        ComicTest::SetUp();
    }

    std::string Message() { return Eval("text(ui('UiRoot/PnlMessage/TxtMessage'))"); }

    std::string Title() { return Eval("text(ui('UiRoot/PnlTitle/ImgBG/Text'))"); }

    // SetChoice gives an answer the picture ending in 3 when it is new and in 4 when it was picked
    // before, so the sprite's name tells what is remembered.
    std::string PictureOf(int answer) {
        return Eval("ui('UiRoot/PnlChoices/BtnChoice" + std::to_string(answer) + "'):Get('Engine.Image').sprite.name");
    }
};

TEST_F(Comic, GirlsWalkToTheirPlacesBeforeTheLineIsTyped) {
    Play("story 1,1, , , 1   test.first\n story , , 1,1, 1   test.second");
    // About 30 letters are typed in a second: half of the 60 by now, and all of them at 2.1
    // seconds.
    StepSeconds(1);
    EXPECT_NEAR(Message().size(), 30, 2);
    StepSeconds(1.1);
    EXPECT_EQ(Message(), std::string(60, 'x'));

    Touch();
    // No letter is there 0.35 seconds after the tap and about 30 are there at 1.45, so typing
    // begins near 0.45 seconds.
    StepSeconds(0.35);
    EXPECT_EQ(Message().find('y'), std::string::npos) << "she is still walking";
    StepSeconds(1.1);
    EXPECT_NEAR(Message().size(), 30, 4);
    Touch();
    EXPECT_EQ(Message(), std::string(60, 'y')) << "a tap shows the whole line";
    EXPECT_TRUE(Eval<bool>("ui('UiRoot/PnlMessage/ImgHasNext'):IsActive()"));
    EXPECT_EQ(ends, 0);
    // The tap before only finished the line; this one turns the last page, and the end is told
    // within two frames.
    Touch();
    StepFrames(2);
    EXPECT_EQ(ends, 1);
}

TEST_F(Comic, SkippingStopsAtAChoiceWhichIsRemembered) {
    AddFile("Setting/Cartoon/test/choice.txt", "section start\n wait input\n"
                                               " if choice ui.story.skip goto section next\n"
                                               " if choice ui.story.auto goto section next\n wait choice\n"
                                               "section next\n wait input\n wait input\n");
    PlayFile("test/choice");
    // The first skip runs up to the choice and stops. The second meets the open choice, so it
    // isn't counted in SkipTimes.
    RunLua("screen:BeginSkipMode()  screen:BeginSkipMode()");
    EXPECT_EQ(PictureOf(1), "story_talk_choice3");
    EXPECT_EQ(CartoonMgr::SkipTimes(), 1) << "the second one is refused";
    RunLua("screen:Choice(1)");
    EXPECT_EQ(ends, 0);
    // Section next has two waits left. This skip passes both, and the end reports two skips for
    // the whole play.
    RunLua("screen:BeginSkipMode()");
    StepFrames(2);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(skips, 2);

    PlayFile("test/choice");
    // A tap leads to the choice this time. Answer 1 was recorded in the play before, answer 0 was
    // not.
    Touch();
    EXPECT_EQ(PictureOf(0), "story_talk_choice3");
    EXPECT_EQ(PictureOf(1), "story_talk_choice4") << "it was chosen before";
}

TEST_F(Comic, AnswersLeaveTheSpeakersNameFree) {
    const auto areaOf = [](const std::string& path) {
        // Corners 0 and 2 lie diagonally opposite, so their differences are the width and the
        // height.
        const auto corners = Engine::Scene::Find("UI_Cartoon/UiRoot/" + path)->Get<Engine::UiRect>()->WorldCorners();
        return Engine::Rect{corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
    };
    // Each case has the answer's text, how many answers there are, and whether their panel stays
    // centred on the message. Three short answers stay, five have to move aside, and so does a
    // single one of 50 letters. Centred cases follow shifted ones, so a place left over from an
    // earlier play would show.
    const std::tuple<const char*, int, bool> cases[] = {{"ui.story.skip", 3, /*isCentred=*/true},
                                                        {"ui.story.skip", 5, false},
                                                        {"test.answer", 1, false},
                                                        {"test.first", 2, true}, // above the name
                                                        {"ui.story.skip", 1, true}};
    for (const auto& [text, count, isCentred] : cases) {
        std::string lines = "load message as box\n set show box\n set speaker ui.story.skip\n";
        for (int i = 0; i < count; ++i) lines += Engine::Text::Format(" if choice {0} goto section start\n", text);
        Play(lines + " wait choice");
        StepSeconds(1);

        const Engine::Rect name = areaOf("PnlMessage/ImgSpeaker");
        for (int i = 0; i < count; ++i)
            EXPECT_FALSE(areaOf("PnlChoices/BtnChoice" + std::to_string(i)).Overlaps(name)) << text << " " << i;
        EXPECT_EQ(areaOf("PnlChoices").Center().x == areaOf("PnlMessage").Center().x, isCentred)
            << text << " " << count;
        RunLua("screen:End()");
    }
}

TEST_F(Comic, TurnsItsPagesAndGoesOnByItself) {
    // Set before Play, since a play takes the mode up as it begins.
    CartoonMgr::IsAutoNextMode = true;
    Play("load text as words\n play textfade words test.medium 0 1 0\n wait input\n set title ui.story.skip\n wait "
         "choice");
    StepSeconds(4.8); // 3 to read 35 letters, and the chosen 2
    EXPECT_EQ(Title(), "");
    // 4.8 and 0.4 make 5.2 seconds, just past the 5 at which the page turns.
    StepSeconds(0.4);
    EXPECT_EQ(Title(), "Skip");
    RunLua("screen:End()");

    // Only the level with the number 3 is locked, which is that of test/c. The paths are joined,
    // so a wrong call after test/b would leave test/btest/c and fail the last check.
    RunLua(R"(SystemUnlock.CheckLevelUnlock = function(_, _, number) return number ~= 3 end
              CartoonAutoPlay.OnAutoPlay = function(path) following = (following or '') .. path end)");
    PlayFile("test/a");
    RunLua("screen.cartoonAutoPlay:ClickAutoPlay()");
    StepSeconds(3);
    EXPECT_EQ(Eval("following"), "test/b");
    PlayFile("test/b");
    StepSeconds(3);
    EXPECT_EQ(Eval("following"), "test/b") << "the third one is locked";
}

TEST_F(Comic, EndsWhateverIsWrongWithItsScript) {
    // Each script stands with a part of the error that it has to log. A section that jumps to
    // itself would run forever without a wait, so even that has to be noticed and ended.
    const std::pair<const char*, const char*> scripts[] = {
        {"goto section nowhere", "nowhere"},
        {"goto section start", "jumps without a wait"},
        {"load rawimage Cartoon/none", "Cartoon/none"},
        {"set scale", "语法错误"},
        {"dance", "Cmd_dance"},
        {"call missing (1)", "missing"},
        {"load text as words\n play fade words x 1\n set title ui.story.skip", "错误"},
    };
    for (const auto& [line, error] : scripts) {
        SCOPED_TRACE(line);
        const int before = ends;
        Play(line);
        StepSeconds(0.7);
        EXPECT_EQ(ends, before + 1);
        EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr(error)));
        // -1 has every layer bit set, so the main camera draws everything again after a failed
        // comic too.
        EXPECT_EQ(Engine::Camera::Main()->layers, -1);
    }
    EXPECT_EQ(Title(), "Skip") << "a command that fails doesn't hold up the next one";

    PlayFile("test/none");
    StepSeconds(0.7);
    EXPECT_EQ(ends, std::ssize(scripts) + 1);
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("Can NOT load cartoon file")));
}

TEST_F(Comic, WaitsUntilAGirlsHeadIsPatted) {
    Play("load live2d 1 1 as girl\n set position girl 0 0\n set touchheadonce girl\n wait live2d TouchHead\n"
         " set title ui.story.skip\n wait input");
    // One second covers loading the girl and the half second that passes before patting is
    // allowed.
    StepSeconds(1);
    const auto head = Eval<Engine::Vec2>("Game.Live2DMgr.GetFirstActiveGirl(1):GetHeadScreenPoint()");
    // The finger rubs from side to side about the head: rub 1 is 30 to one side, rub 2 is 30 to
    // the other, both 40 off in y.
    const auto place = [head](int rub) { return head + Engine::Vec2{rub % 2 == 0 ? -30.0f : 30.0f, 40}; };
    Engine::InputFeed::Press(0, place(0));
    for (int rub = 1; rub < 45; ++rub) {
        StepFrames();
        Engine::InputFeed::Move(0, place(rub));
    }
    // However long the rubbing, the comic waits while the finger is down and goes on once it is
    // lifted.
    EXPECT_EQ(Title(), "");
    Engine::InputFeed::Lift(0, place(0));
    StepFrames(2);
    EXPECT_EQ(Title(), "Skip");
}

TEST_F(Comic, ReturnsGirlsMusicAndCameraWhenItsWindowCloses) {
    // The music starts before the comic, so it is the comic that has to pause it and let it go on.
    RunLua("Game.Audio.PlayMusic(1)");
    Play("load live2d 1 1 as girl\n wait input");
    EXPECT_EQ(Eval<int>("Game.Live2DMgr.GetActiveGirlNum()"), 1);
    // With no layer bit set, the main camera draws nothing behind the comic.
    EXPECT_EQ(Engine::Camera::Main()->layers, 0);
    StepSeconds(1.5);
    ASSERT_EQ(Engine::Sound::AllPlaying().size(), 1);
    EXPECT_TRUE(Engine::Sound::AllPlaying()[0].isPaused);

    RunLua("UI.Close('UI_Cartoon')");
    StepSeconds(0.5);
    EXPECT_EQ(Eval<int>("Game.Live2DMgr.GetActiveGirlNum()"), 0);
    EXPECT_EQ(Engine::Camera::Main()->layers, -1);
    ASSERT_EQ(Engine::Sound::AllPlaying().size(), 1);
    EXPECT_FALSE(Engine::Sound::AllPlaying()[0].isPaused);
    // Closing the window breaks the play off: girls, music and camera are given back, but no end
    // is told.
    EXPECT_EQ(ends, 0);
}

TEST_F(Comic, ItsWindowClosesEvenIfItCantBeRead) {
    ExpectError("test/none");
    // The look at IsPlaying is taken as a window closes, and `or` keeps a true result through
    // later closings.
    RunLua(R"(
        UI.WhenClosed(function() wasPlaying = wasPlaying or Game.CartoonMgr.IsPlaying() end)
        UI.Open('UI_Cartoon', 'test/none', function() isOver = true end))");
    StepSeconds(0.7);
    EXPECT_TRUE(Eval<bool>("isOver and not UI.IsOpen('UI_Cartoon')"));
    EXPECT_FALSE(Eval<bool>("wasPlaying")) << "other screens get the girls back";
}

TEST_F(Comic, TheNextOnePlaysIfAWindowWentWithItsScene) {
    // DestroyNow takes the window's object away without UI.Close, so the next UI.Open can't count
    // on the old screen.
    RunLua("Engine.Scene.DestroyNow(UI.GetWindowGameObject('UI_Cartoon'))  UI.Open('UI_Cartoon', 'test/a')");
    StepFrames();
    EXPECT_EQ(Eval("Game.CartoonMgr.Ins:GetCartoonName()"), "test/a");
}

TEST_F(Comic, TheNextOneNamesTheSameSpeaker) {
    for (int time = 0; time < 2; ++time) {
        Play("set speaker ui.story.skip\n wait input");
        EXPECT_EQ(Eval("text(ui('UiRoot/PnlMessage/ImgSpeaker/Text'))"), "Skip");
        // The window closes and opens between the rounds, while SpeakerName is static and outlives
        // it. The same name must still reach the label in the second round.
        RunLua("UI.Close('UI_Cartoon')  UI.Open('UI_Cartoon')");
    }
}

TEST_F(Comic, TheGameDoesNotStayFastAfterTheLastPage) {
    PlayFile("test/a");
    // Speed mode comes on after the comic has ended, so only the closing of the window is left to
    // bring the scale back to 1.
    RunLua("screen:End()  Game.CartoonMgr.SpeedMode = true  UI.Close('UI_Cartoon')");
    EXPECT_EQ(Engine::Time::Scale(), 1);
}

TEST_F(Comic, StartsAnewInAnotherLanguage) {
    Play("wait input\n set title ui.story.skip\n wait input");
    Touch();
    EXPECT_EQ(Title(), "Skip");
    // Emptied by hand, so that a later Skip can come only from the script having run again from
    // its start.
    RunLua("ui('UiRoot/PnlTitle/ImgBG/Text'):Get('Engine.UiText').text = ''");
    Localization::Reload();
    StepFrames();
    EXPECT_EQ(Title(), "");
    Touch();
    EXPECT_EQ(Title(), "Skip");
    EXPECT_EQ(ends, 0);
    Touch();
    StepFrames(2);
    EXPECT_EQ(ends, 1);
    Localization::Reload();
    StepSeconds(0.5);
    EXPECT_EQ(ends, 1) << "nothing plays any more";
}

// Whatever the player does, each play tells its end once and leaves the game as it was.
TEST_F(Comic, SurvivesAnyUse) {
    // OnTouch stands here twice, so it makes up 2 of the 14 entries and is drawn twice as often as
    // any other use.
    const char* const uses[] = {
        "playing():OnTouch()",
        "playing():OnTouch()",
        "screen:BeginSkipMode()",
        "screen:Choice(0)",
        "screen:Choice(1)",
        "playing():SetSuspend()",
        "playing():SetContinue()",
        "screen:ShowAllUI(false)",
        "screen:ShowAllUI(true)",
        "Game.CartoonMgr.SpeedMode = true",
        "Game.CartoonMgr.SpeedMode = false",
        "screen.cartoonAutoPlay:ClickAutoPlay()",
        "screen:Replay()",
        "screen:End()",
    };
    const float volume = Audio::GetVolume(Audio::TAudio::Music);
    RunLua("function playing() return screen:GetCartoonNow() end  CartoonAutoPlay.OnAutoPlay = function() end");
    // The fixed seed draws the same uses in the same order on each run, so a failure can be
    // repeated.
    std::mt19937 chance(7);
    for (int play = 1; play <= 12; ++play) {
        PlayFile(play % 2 == 0 ? "school/morning" : "school/evening");
        for (int use = 0; use < 40 && ends < play; ++use) {
            RunLua(uses[chance() % std::size(uses)]);
            // From 0 to 0.58 seconds, so that some uses follow at once and others come in the
            // middle of an animation.
            StepSeconds(0.02 * (chance() % 30));
        }
        // A play that has outlasted its 40 uses is ended here, so each round adds one end.
        if (ends < play) RunLua("screen:End()");
        StepFrames(2);
        // Stops at the first miscount, because the loop above compares `ends` with `play` and
        // later rounds would be off as well.
        ASSERT_EQ(ends, play);
        EXPECT_EQ(Engine::Camera::Main()->layers, -1);
        EXPECT_EQ(Audio::GetVolume(Audio::TAudio::Music), volume);
        EXPECT_EQ(Engine::Time::Scale(), 1);
        // Whatever the comic took from its own pools has to be back in them.
        for (const auto& [name, pool] : Pool::pools)
            if (name.starts_with("cartoon_")) EXPECT_EQ(pool->used.Count(), 0) << name;
    }
}
} // namespace
