/*
 * Checks the sound engine with small banks that the fixture writes and loads before each of its
 * tests. App::Step lets the given seconds pass in one frame, in which sounds move on and ends are
 * told, so the expected positions and volumes follow from adding up the steps. The last two tests
 * do without the fixture: one is for the room server, one for AudioSource.
 */
#include "engine/bundle/Resources.h"
#include "engine/io/File.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Banks.h"
#include "engine/sound/Sound.h"
#include "engine/time/Time.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
using Ids = std::vector<std::uint32_t>;

struct SoundTest : testing::Test {
    SoundTest() {
        Testing::ExpectError("Play_Typo: unknown name");
        // This folder is what makes Japanese a known language.
        Folder::Create(Sound::BankFolder() + "Japanese");
        File::Write(Sound::BankFolder() + "Main.json", R"({"events": {
            "Play_Hit": {"length": 1}, "Play_Rain": {"length": 0.4, "loop": true}, "Play_Typo": {"lenght": 1},
            "Play_Battle": {"loop": true, "switch": "Mood", "parts": {"Calm": 60, "Boss": 42}},
            "Play_Radio": {"input": true}}})");
        File::Write(Sound::BankFolder() + "Japanese/Greeting.json", R"({"events": {"Play_Hello": {"length": 2}}})");
        Sound::Initialize();
        Sound::LoadBank("Main");
        App::Step(0.1);
    }

    // Posts on the shared object and notes the ends in the order in which they are told.
    std::uint32_t Post(std::string_view event) {
        return Sound::Post(event, girl, [this](std::uint32_t id, const Value&) { ended.push_back(id); });
    }

    static Sound::Playing First() { return Sound::AllPlaying().at(0); }

    Ref<SceneObject> girl = Scene::New("girl");
    Ids ended;
};

TEST_F(SoundTest, EndsAfterItsLengthAndTellsSoOnce) {
    Time::SetScale(0); // slow motion doesn't stretch a voice
    const auto hit = Post("play_hit"), rain = Post("Play_Rain");
    EXPECT_EQ(Sound::EventOf(hit), SoundName("Play_Hit").id);
    // This is 0.9 s of 1 s, so the sound still plays, and the next step completes it. The rain
    // loops and outlasts several rounds of 0.4 s.
    Testing::StepFrames(9, 0.1);
    EXPECT_NE(Sound::EventOf(hit), 0u);
    App::Step(0.1);
    EXPECT_EQ(Sound::EventOf(hit), 0u);
    EXPECT_THAT(ended, ElementsAre(hit));

    Sound::Stop(rain);
    EXPECT_EQ(Sound::EventOf(rain), 0u);
    EXPECT_EQ(ended.size(), 1u); // never inside the stop
    Sound::DeliverCallbacks();
    Sound::Stop(rain);
    App::Step(1);
    EXPECT_THAT(ended, ElementsAre(hit, rain));
    EXPECT_EQ(Post("Play_Typo"), 0u);
    EXPECT_EQ(Sound::Post("Play_Hit", nullptr), 0u);
    EXPECT_GT(Post("Play_Hit"), rain);
}

TEST_F(SoundTest, AClickIsHeardAfterALongFrame) {
    const auto hit = Post("Play_Hit");
    // 3 s are more than half the length of 1 s, so the sound starts anew instead of being over.
    // The next step isn't its first and counts in full.
    App::Step(3);
    EXPECT_EQ(First().id, hit);
    EXPECT_EQ(First().position, 0);
    App::Step(1);
    EXPECT_THAT(ended, ElementsAre(hit));
}

TEST_F(SoundTest, PausesFadesAndSeeks) {
    const auto hit = Post("Play_Hit"), other = Sound::Post("Play_Hit", Scene::New("other"));
    Sound::Act(SoundAction::Pause, "Play_Hit", girl, 400, FadeCurve::Linear);
    App::Step(0.2);
    EXPECT_FLOAT_EQ(First().volume, 0.5f);
    // 0.7 s have passed, but the fade ended at 0.4 s, so only that much counts.
    App::Step(0.5);
    EXPECT_TRUE(First().isPaused);
    EXPECT_EQ(First().position, 400); // it went on while it faded
    App::Step(5);
    EXPECT_EQ(Sound::EventOf(other), 0u);
    EXPECT_NE(Sound::EventOf(hit), 0u);

    Sound::Act(SoundAction::Resume, hit);
    // No object means every instance, and only this one is left. It goes on from 100 ms: 100 + 800
    // = 900.
    Sound::Seek("Play_Hit", nullptr, 100);
    App::Step(0.8);
    EXPECT_EQ(First().position, 900);
    Sound::Seek("Play_Hit", girl, 0);
    Sound::Stop(hit, 300);
    Sound::Stop(hit, 5000); // doesn't prolong it
    // A stop under way can't be resumed: after 0.2 s the fade of 300 ms still runs, after 0.4 s it
    // is over.
    Sound::Act(SoundAction::Resume, hit);
    App::Step(0.2);
    EXPECT_THAT(ended, IsEmpty());
    App::Step(0.2);
    EXPECT_THAT(ended, ElementsAre(hit));
}

TEST_F(SoundTest, EndsWithItsObjectButOutlivesItsBank) {
    const auto rain = Post("Play_Rain");
    Sound::ReleaseBank("Main");
    EXPECT_FALSE(Sound::IsBankHeld("Main"));
    // The bank is unloaded at the end of this frame. New posts fail, while the rain keeps its
    // share of the event's data.
    App::Step(3);
    EXPECT_EQ(Post("Play_Rain"), 0u);
    EXPECT_NE(Sound::EventOf(rain), 0u);
    Scene::DestroyNow(girl);
    EXPECT_EQ(Sound::SetParameter("Pitch", 1, girl), SoundResult::Failed); // not taken for "all"
    App::Step(0.1);
    EXPECT_THAT(ended, ElementsAre(rain));
}

TEST_F(SoundTest, KeepsParametersSwitchesAndStates) {
    const auto battle = Post("Play_Battle");
    EXPECT_EQ(Sound::Parameter("Music"), std::nullopt);
    EXPECT_EQ(Sound::SetParameter("Music", 100), SoundResult::Success);
    Sound::SetParameter("Music", 0, {}, 1000, FadeCurve::Linear);
    // A quarter of the way from 100 to 0 leaves 75.
    App::Step(0.25);
    EXPECT_EQ(Sound::Parameter("Music"), 75);
    EXPECT_EQ(Sound::ParameterOf(battle, "Music"), 75);
    Sound::SetParameter("Music", 40, girl);
    // Starts at the object's 40, so halfway to 20 it is 30. The value for all is at 25 by then,
    // after 0.75 s.
    Sound::SetParameterOf(battle, "Music", 20, 1000, FadeCurve::Linear);
    App::Step(0.5);
    EXPECT_EQ(Sound::ParameterOf(battle, "Music"), 30);
    EXPECT_EQ(Sound::Parameter("Music"), 25);

    EXPECT_EQ(First().part, "Calm");
    // Each setting from here on outranks the one before: the state, the switch for all, the switch
    // of the object.
    Sound::SetState("Mood", "Boss");
    App::Step(1);
    EXPECT_EQ(First().part, "Boss");
    Sound::SetSwitch("Mood", "Calm");
    App::Step(1);
    EXPECT_EQ(First().part, "Calm");
    Sound::SetSwitch("Mood", "Boss", girl);
    App::Step(1);
    EXPECT_EQ(First().part, "Boss");
    // Forgets the object's Boss but not the Calm for all, which still outranks the state.
    Sound::UnregisterAllObjects();
    Post("Play_Battle");
    EXPECT_EQ(First().part, "Calm");
}

TEST_F(SoundTest, CountsBanks) {
    Testing::ExpectError("sound bank");
    std::vector<std::pair<SoundResult, int>> told;
    const auto tell = [&](std::uint32_t, SoundResult result, int, const Value& cookie) {
        told.emplace_back(result, cookie.As<int>());
    };
    // Greeting stands only in the Japanese folder, and the language is still English(US).
    EXPECT_EQ(Sound::LoadBank("Greeting"), SoundResult::Failed);
    EXPECT_EQ(Sound::SetLanguage("Latin"), SoundResult::Failed);
    EXPECT_EQ(Sound::Language(), "English(US)");
    EXPECT_EQ(Sound::SetLanguage("Japanese"), SoundResult::Success);
    Sound::LoadBankLater("Greeting", tell, 1);
    Sound::LoadBankLater("../Greeting", tell, 2);
    Sound::PrepareBank(Sound::Preparation::Load, SoundName("Greeting").id, tell, 3);
    // The load is only queued; the next step carries it out and tells the three results in order.
    EXPECT_EQ(Post("Play_Hello"), 0u);
    App::Step(0.1);
    using enum SoundResult;
    EXPECT_THAT(told, ElementsAre(std::pair(Success, 1), std::pair(Failed, 2), std::pair(Success, 3)));
    EXPECT_NE(Post("Play_Hello"), 0u);

    const SoundName events[] = {"Play_Hello"};
    EXPECT_EQ(Sound::PrepareEvents(Sound::Preparation::Load, events), Success);
    Sound::PrepareBank(Sound::Preparation::Release, "Greeting");
    for (int i = 0; i < 2; ++i) Sound::ReleaseBank("Greeting");
    Sound::UnloadReleasedBanks();
    EXPECT_NE(Post("Play_Hello"), 0u); // prepared
    Sound::ReleasePreparedEvents();
    Sound::UnloadReleasedBanks();
    EXPECT_EQ(Post("Play_Hello"), 0u);

    Sound::ClearBanks();
    EXPECT_EQ(Post("Play_Hit"), 0u);
    Sound::LoadBank("Main"); // only counted, but loads again
    EXPECT_NE(Post("Play_Hit"), 0u);
}

TEST_F(SoundTest, ADamagedBankMakesRoomForAGoodOne) {
    const std::string path = Sound::BankFolder() + "Cut.json";
    // Cut off in the middle of a name, so it can't be read as JSON. The failed load deletes the
    // file, and the next one tries again with the good file.
    File::Write(path, R"({"events": {"Play_)");
    Testing::ExpectError("sound bank \"Cut\"");
    EXPECT_EQ(Sound::LoadBank("Cut"), SoundResult::Failed);
    EXPECT_FALSE(File::Exists(path));

    File::Write(path, R"({"events": {}})");
    EXPECT_EQ(Sound::LoadBank("Cut"), SoundResult::Success);
}

TEST_F(SoundTest, TakesSamplesFromTheGame) {
    std::size_t taken = 0;
    Sound::SetInputHooks(
        [&](std::uint32_t, int, std::vector<float>& samples) { return (taken += samples.size()) < 1000; },
        [](std::uint32_t, Sound::Format& format) {
            format = {2, 1000};
        });
    const auto radio = Post("Play_Radio");
    App::Step(0.25);
    // Two channels of 0.25 s at 1000 samples a second: 2 * 250 = 500.
    EXPECT_EQ(taken, 500u);
    EXPECT_NE(Sound::EventOf(radio), 0u);
    App::Step(0.25);
    // The first channel brings the sum to 750, the second to 1000. That is no longer below the
    // limit, so the hook returns false and the sound ends.
    EXPECT_EQ(Sound::EventOf(radio), 0u);
}

TEST(Sound, DoesNothingOnTheRoomServer) {
    // Has to come before Initialize, which keeps an earlier success: the test needs a process in
    // which the engine hasn't been initialised yet.
    App::SetServer(true);
    EXPECT_FALSE(Sound::Initialize());
    EXPECT_EQ(Sound::LoadBank("Main"), SoundResult::Cancelled);
    EXPECT_EQ(Sound::SetParameter("Music", 1), SoundResult::Cancelled);
    EXPECT_EQ(Sound::Post("Play_Hit", Scene::New("girl")), 0u);
    Sound::Stop(1);
    App::Step(0.1);
}

TEST(AudioSource, PlaysAClipOnce) {
    Path::SetFolders({.app = Path::DataFolder()});
    App::Step(0.1);
    auto source = Scene::New("player")->Add<AudioSource>();
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
    Folder::Create(Path::AppFolder() + "/Resources");
    File::Write(Path::AppFolder() + "/Resources/theme.sound", R"({"length": 2})");
    source->SetClip(Resources::Load<SoundClip>("theme"));
    source->SetPitch(2);
    source->Play();
    App::Step(0.5);
    EXPECT_FLOAT_EQ(source->Position(), 1);
    // Held at -3, so 0.25 s take the position back by 0.75 s, from 1 to 0.25.
    source->SetPitch(-5);
    EXPECT_EQ(source->Pitch(), -3);
    App::Step(0.25);
    EXPECT_FLOAT_EQ(source->Position(), 0.25f);
    source->SetLoops(true);
    // 0.25 - 0.75 = -0.5, which wraps round the clip of 2 s to 1.5.
    App::Step(0.25);
    EXPECT_FLOAT_EQ(source->Position(), 1.5f);
    source->SetPitch(1);
    source->SetLoops(false);
    source->SetEnabled(false);
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_FLOAT_EQ(source->Position(), 1.5f);
    source->SetEnabled(true);
    source->Play();
    // Long enough to reach the end of the 2 s clip from any position, after which the position is
    // 0 again.
    App::Step(2);
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(source->Position(), 0);
}
} // namespace
