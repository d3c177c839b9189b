/*
 * Drives note lanes with made-up song times and key presses, and checks the values they report.
 * Play is the common path of most lane tests: it builds a song from a list of notes, steps a lane
 * through ten seconds, and collects its reports in order. The last two tests start the game's
 * services with table files of their own, to check how broken tables are read and how recorded
 * keys become a chart.
 */
#include "engine/input/Input.h"
#include "features/cafe/rhythm/GMiniMusicMgr.h"
#include "features/cafe/rhythm/GMusicLogic.h"
#include "testing/GameTest.h"
#include <cmath>

namespace {
using namespace Game;
using Music = GMusicLoader::Music;
using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;

// Seconds before a note within which a tap counts.
constexpr float Window = 0.2f;
// A report is one of these two, or else the distance in seconds between the press and the note.
constexpr float Miss = -1, Tick = 0.001f;

// When the lane's button is down, in seconds of the song.
struct Press {
    // A press includes `from` but not `to`. It has to last longer than a frame of the slowest
    // rate, or it could fall between two frames and go unseen: 0.05 s is enough at 30 frames a
    // second.
    float from;
    float to;
};

// Plays notes of the yellow lane without a screen, and returns what is reported.
std::vector<float> Play(const std::vector<Music>& notes, const std::vector<Press>& presses, int framesPerSecond = 60) {
    const auto song = std::make_shared<GMusicLoader::Config>();
    GMusicLoader::Chart chart;
    for (const Music& note : notes) chart.push_back(std::make_shared<Music>(note));
    song->SetLstMusic(chart);

    std::vector<float> reported;
    GMusicLogic lane;
    const GMusicLogic::Settings settings{.window = Window, .report = [&](float value) { reported.push_back(value); }};
    lane.Init(song, /*startTime=*/0);
    bool wasDown = false;
    for (int frame = 0; frame < 10 * framesPerSecond; ++frame) {
        // Dividing the frame number, rather than adding up steps, keeps rounding errors from
        // growing over the song.
        const float time = static_cast<float>(frame) / static_cast<float>(framesPerSecond);
        const bool isDown = std::ranges::any_of(presses, [&](Press p) { return time >= p.from && time < p.to; });
        if (isDown && !wasDown) {
            // The tap is judged before the button counts as held, and both happen before Update,
            // which might otherwise report a note of this very frame as missed.
            lane.OnTap(time, settings);
            lane.Press(time);
        }
        if (!isDown && wasDown) lane.Release();
        wasDown = isDown;
        lane.Update(time, 1.0f / static_cast<float>(framesPerSecond), settings);
    }
    return reported;
}

// A press is noticed on the first frame at or after its start, so an offset may differ from the
// ideal by up to one frame.
constexpr float Frame = 1.0f / 60;

TEST(RhythmLane, ATapCountsWithinTheWindowBeforeItsNote) {
    const std::vector<Music> note{{5, 1, 0}};
    EXPECT_THAT(Play(note, {}), ElementsAre(Miss));
    EXPECT_THAT(Play(note, {{4.7f, 4.75f}}), ElementsAre(Miss)) << "0.3 s early: nothing, and the note goes by";
    EXPECT_THAT(Play(note, {{4.9f, 5}}), ElementsAre(FloatNear(0.1f, Frame)));
    EXPECT_THAT(Play(note, {{5.1f, 5.2f}}), ElementsAre(Miss)) << "late taps never count";
}

TEST(RhythmLane, AHoldIsJudgedByItsTicks) {
    const std::vector<Music> hold{{5, 1, 0.5f}};
    const auto offset = FloatNear(0.05f, Frame);
    // The press comes 0.05 s after the note. A plain note would be missed, but a hold can still be
    // caught, and then reports its offset and three ticks.
    EXPECT_THAT(Play(hold, {{5.05f, 6}}), ElementsAre(offset, Tick, Tick, Tick));
    // The first hold is never pressed and gives two misses. The second starts at 6, is pressed at
    // 6.05, and reports just as a single hold does.
    EXPECT_THAT(Play({{5, 1, 0.5f}, {6, 1, 0.5f}}, {{6.05f, 7}}), ElementsAre(Miss, Miss, offset, Tick, Tick, Tick))
        << "missed ticks of one hold don't keep back the next";
    EXPECT_THAT(Play({{0.1f, 1, 0.15f}}, {}), testing::Each(Miss)) << "an early hold needs a press, too";
}

TEST(RhythmLane, FrameRatesDontMatter) {
    const std::vector<Music> notes{{1, 1, 0}, {2, 1, 0.6f}, {4, 1, 0}, {5, 1, 0.3f}, {6, 1, 0}};
    // The third press is 0.4 s ahead of the note at 4, outside the window, so a miss is among the
    // compared reports.
    const std::vector<Press> presses{{0.95f, 1}, {2.04f, 2.7f}, {3.5f, 3.6f}, {4.96f, 5.4f}, {5.9f, 6}};
    const auto usual = Play(notes, presses);
    for (const int rate : {30, 144}) {
        const auto other = Play(notes, presses, rate);
        // The sizes must agree before the loop, which uses one index for both lists.
        ASSERT_EQ(other.size(), usual.size()) << rate;
        // At 30 frames a second a press may be seen 1/30 s late, which sets the tolerance.
        for (std::size_t i = 0; i < usual.size(); ++i) EXPECT_NEAR(other[i], usual[i], 1.0f / 30) << rate << ", " << i;
    }
}

TEST(RhythmLane, APerfectPlayIsJudgedAsOftenAsTheChartSays) {
    GMusicLoader::Config song;
    const auto note = [](float time, float duration) { return std::make_shared<Music>(Music{time, 1, duration}); };
    song.SetLstMusic({note(1, 0), note(2, 0.1f), note(3, 0.5f)});
    // The plain note and the short hold count once each, and the hold of 0.5 s counts four times:
    // 1 + 1 + 4 = 6.
    EXPECT_EQ(song.GetTapCount(), 6);
    // No frame falls between 0.99 and 1, so the first tap is seen at exactly 1.0, with an offset
    // of 0, and must still count.
    EXPECT_THAT(Play({{1, 1, 0}, {2, 1, 0.1f}, {3, 1, 0.5f}}, {{0.99f, 1.1f}, {1.99f, 2.1f}, {3, 4}}),
                testing::SizeIs(6));
    song.SetLstMusic({note(3, 0.45f)});
    EXPECT_EQ(song.GetTapCount(), 3) << "as the ticks are counted, in single precision";

    // Most of these numbers have no exact binary form, so a tick at the very end of a hold could
    // be counted in one place and lost in the other. Even the latest hold ends at 8.2 s, within
    // the ten seconds that Play runs.
    for (const float duration : {0.15f, 0.3f, 0.45f, 0.6f, 0.75f, 0.9f})
        for (const float time : {1.1f, 2.37f, 4.1f, 7.3f}) {
            song.SetLstMusic({note(time, duration)});
            const auto judged = Play({{time, 1, duration}}, {{time - 0.05f, 10}});
            EXPECT_EQ(judged.size(), song.GetTapCount()) << time << ", " << duration;
        }
}

TEST(RhythmLane, AMissMayEndTheSong) {
    const auto song = std::make_shared<GMusicLoader::Config>();
    song->SetLstMusic({std::make_shared<Music>(Music{1, 1, 0}), std::make_shared<Music>(Music{1.1f, 1, 0})});
    GMusicLogic lane;
    int misses = 0;
    const auto end = [&](float) {
        ++misses;
        // This empties the list while Update is still working on it, as UI_GMiniMusic::End does
        // when a script ends the song. Both notes are overdue at 2.0, but only the first may be
        // reported.
        lane.points.clear();
    };
    lane.Init(song, /*startTime=*/0);
    for (const float time : {0.5f, 2.0f, 2.1f}) lane.Update(time, 0.1f, {.window = Window, .report = end});
    EXPECT_EQ(misses, 1);
}

using RhythmTest = Testing::GameTest;

TEST_F(RhythmTest, BrokenTablesCostOneMessageEach) {
    const std::string head = "FLOAT\tINT\tFLOAT\n\t\t\nTime\tType\tDuration\n";
    // The rows are out of order, and hold a time that isn't a number and an enormous duration. The
    // notes at 5 and 3 are enough for the check of the order below.
    AddFile("Setting/MiniGame/Music/lanterns.txt", head + "5\t1\t0\n3\t1\t0\nnan\t1\t0\n4\t2\t1000000000\n");
    AddFile("Setting/MiniGame/Music/events.txt", "INT\tFLOATARR\tINT\n\t\t\nMusicId\tTime\tType\n1\t\t3\n1\t2\t3\n");
    StartServices();
    Testing::AllowError("the notes aren't in the order");
    Testing::AllowError("1 events have no time");
    Testing::AllowError("impossible times");
    Testing::AllowError("nan");

    GMusicLoader loader;
    loader.Initialize();
    EXPECT_THAT(loader.EventsOf(1), testing::SizeIs(1));
    const auto& chart = loader.FindSong(1)->LstMusic();
    ASSERT_GE(chart.size(), 2u);
    EXPECT_TRUE(std::ranges::is_sorted(chart, {}, &Music::Time));
    EXPECT_EQ(loader.GetComboScore(0), 0);
    EXPECT_EQ(loader.GetComboScore(80), loader.GetComboScore(50));
    // A name that leads out of the music folder must give no path.
    loader.FindSong(1)->File = "../../Lua/Rules";
    EXPECT_EQ(loader.FindSong(1)->GetFilePath(), "");
}

TEST_F(RhythmTest, KeysRecordAChart) {
    AddFile("Setting/MiniGame/Music/lanterns.txt", "");
    StartServices();
    const auto manager = GMiniMusicMgr::Get();
    manager->Initializa();
    manager->loader->BeginRecord();
    GMiniMusicMgr::IsRecord = true;
    GMusicLogic lane;
    lane.type = 1;
    lane.keyCode = 'f';
    lane.keyCodeLong = 'v';

    constexpr float Step = 0.02f;
    for (int frame = 0; frame < 250; ++frame) {
        // At 0.02 s a frame, the tap key goes down at 3.0 s and up at 3.1 s, and the hold key is
        // down from 4.0 to 4.6 s.
        if (frame == 150 || frame == 155) Engine::InputFeed::SetKey('f', frame == 150);
        if (frame == 200 || frame == 230) Engine::InputFeed::SetKey('v', frame == 200);
        Testing::StepFrames(1, Step);
        lane.Update(static_cast<float>(frame) * Step, Step, {});
    }
    // The flag is static, so it would stay on for whatever runs next.
    GMiniMusicMgr::IsRecord = false;
    const auto song = manager->loader->FindSong(1);
    ASSERT_TRUE(manager->loader->SaveRecored(song));

    // A second loader has to read the saved chart, since the first one still holds the recorded
    // notes in memory.
    GMusicLoader reader;
    const auto& chart = reader.FindSong(1)->LstMusic();
    ASSERT_THAT(chart, testing::SizeIs(2));
    EXPECT_THAT(chart[0]->Time, FloatNear(3, Step));
    EXPECT_EQ(chart[0]->Duration, 0);
    EXPECT_THAT(chart[1]->Time, FloatNear(4, Step));
    // Both ends of the hold may be a frame off, hence twice the tolerance.
    EXPECT_THAT(chart[1]->Duration, FloatNear(0.6f, 2 * Step));
}
} // namespace
