/*
 * Drives the sound system through its public calls on a sample set of events and banks, and checks
 * objects, bank references, music, volumes and saved files. Tests step frames or seconds to get
 * past fades and waits, then look at the manager or ask the engine directly. Most of them use a
 * fixture that starts the services first. The server test uses the plain one, because it has to
 * set the server flag before it initializes the manager.
 */
#include "core/events/GameEvent.h"
#include "engine/io/File.h"
#include "engine/io/Settings.h"
#include "engine/render/Camera.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/audio/AkEventToBankMapping.h"
#include "game/audio/SoundListener.h"
#include "game/audio/SoundManager.h"
#include "game/audio/SoundObject.h"
#include "game/config/settings/GameSetting.h"
#include "testing/GameTest.h"
#include <random>
#include <set>

using namespace Engine;
using namespace Testing;
using Game::SoundManager;
using testing::ElementsAre;

namespace {
constexpr float LongFrame = 5; // seconds, for the minutes that a bank lingers

struct SoundManagerTest : GameTest {
    void SetUp() override { StartServices(); }

    static Ref<SceneObject> ObjectOf(std::uint32_t id) { return SoundManager::GetAkGameObjectByPlayingID(id); }

    // An element counts as busy until it is released, so this shows leaks that IsPlaying would
    // not.
    static std::size_t BusyCount() { return SoundManager::sound_object().GetBusys().size(); }
};
} // namespace

TEST_F(SoundManagerTest, EveryEventOfTheSampleMapPlays) {
    // With an empty list the loop below would pass without checking anything.
    ASSERT_FALSE(SoundManager::GetAllEvents().empty());
    for (const std::string& event : SoundManager::GetAllEvents())
        EXPECT_EQ(SoundManager::GetEventNameFromPlayingID(SoundManager::PostEvent(event)), event);
}

TEST_F(SoundManagerTest, SoundsOfATargetShareAnObjectThatFollowsItAndFadeWhenItGoes) {
    const auto car = Scene::New("car");
    const auto first = SoundManager::PostEvent("Play_Engine", car);
    const auto second = SoundManager::PostEvent("Play_Engine", car);
    const auto placed = SoundManager::PostEvent("Play_Engine", Vec3{1, 2, 3});
    const auto shared = ObjectOf(first);
    EXPECT_EQ(shared, ObjectOf(second));

    car->SetPosition({7, 0, 0});
    // The emitter copies its target's position during a frame, so the move shows only after a
    // step.
    StepFrames();
    EXPECT_EQ(shared->Position(), car->Position());
    EXPECT_EQ(ObjectOf(placed)->Position(), (Vec3{1, 2, 3}));

    // Losing the target starts a fade of about one second. At 0.9 seconds the car's sounds can
    // still be heard; at 1.1 both are gone and only the placed one is busy.
    Scene::DestroyNow(car);
    StepSeconds(0.9);
    EXPECT_TRUE(SoundManager::IsPlaying(second)) << "still fading";
    StepSeconds(0.2);
    EXPECT_EQ(BusyCount(), 1u);
    EXPECT_FALSE(shared->IsActive());
    // The shared object went back to the pool when its second user was released, so the next sound
    // without a target takes it from there.
    EXPECT_EQ(ObjectOf(SoundManager::PostEvent("Play_Hit")), shared) << "reused";

    // An unknown event must give back whatever it had taken: the count stays at two, the placed
    // sound and the hit.
    EXPECT_EQ(SoundManager::PostEvent("Play_Nothing"), 0u);
    EXPECT_EQ(BusyCount(), 2u);
}

TEST_F(SoundManagerTest, ABankLingersAfterItsLastSound) {
    SoundManager::PostEvent("Play_Hit");
    StepSeconds(100, LongFrame);
    SoundManager::PostEvent("Play_Hit");
    // Counted from the start this is 90 seconds past the linger time, so the first sound's wait is
    // over. Only the second sound, started at 100, can still hold the bank.
    StepSeconds(SoundManager::BankLingerSeconds - 10, LongFrame);
    EXPECT_TRUE(Sound::IsBankHeld("Battle")) << "the second sound's reference";
    StepSeconds(30, LongFrame);
    EXPECT_FALSE(Sound::IsBankHeld("Battle"));
}

// Random calls in random order must keep one rule after each step: a bank whose sound is playing
// is held. Where idle banks are unloaded, the reverse must hold as well.
TEST_F(SoundManagerTest, BanksFollowTheirUseThroughAnySequence) {
    const std::string events[] = {"Play_Hit",     "Play_Engine",          "Play_UI_Click",
                                  "Play_UI_Hold", "Play_Vo_Girl01_Start", "Play_Vo_Girl02_Kill"};
    // Asks the engine what is playing instead of the manager's lists, so the expected banks don't
    // depend on the bookkeeping under test.
    const auto playingBanks = [] {
        std::set<std::string> banks;
        for (const auto& sound : Sound::AllPlaying()) banks.insert(SoundManager::GetBankNameFromEvent(sound.name));
        return banks;
    };

    // The fixed seed repeats the same sequence in each run, so the step in a failure message can
    // be reached again.
    std::mt19937 random(7);
    // The 0 keeps the stop branch from indexing an empty list. Ids are never taken out, so sounds
    // that have already ended get stopped again too.
    std::vector<std::uint32_t> ids = {0};
    for (int step = 0; step < 3000; ++step) {
        // Of 20 values, 7 start a sound, 3 stop one, 4 each pick one rarer action, and the other 6
        // let time pass.
        const unsigned choice = random() % 20;
        if (choice < 7) {
            ids.push_back(SoundManager::PostEvent(events[random() % std::size(events)]));
            ASSERT_NE(ids.back(), 0u) << step;
        } else if (choice < 10) {
            // Stops either at once or with a fade of 500 milliseconds.
            SoundManager::StopPlayingID(ids[random() % ids.size()], random() % 2 * 500);
        } else if (choice == 10) {
            SoundManager::PlayMusic("Play_Music_Menu", nullptr, /*isCloseSameFollow=*/true);
        } else if (choice == 11) {
            SoundManager::SetCurrentLanguage(random() % 2 ? SoundManager::Language::English
                                                          : SoundManager::Language::Janpanese);
        } else if (choice == 12) {
            // Between these calls a bank may linger without a sound. Once the idle ones are gone,
            // held and playing must agree both ways.
            SoundManager::UnloadIdleBanks();
            for (const std::string bank : {"Battle", "Interface", "Music", "Voice"})
                ASSERT_EQ(Sound::IsBankHeld(bank), playingBanks().contains(bank)) << bank << " at " << step;
        } else if (choice == 13) {
            // Clear runs about once in eight of these rounds; the others stop everything with or
            // without the music.
            random() % 8 ? SoundManager::StopAll(random() % 2, 0) : SoundManager::Clear();
        } else {
            // Steps are usually 0.1 seconds long. The 9-second ones pass up to 99 seconds at once,
            // so that lingering banks expire in the middle of the sequence.
            StepFrames(random() % 12, choice == 19 ? 9 : 0.1);
        }
        for (const std::string& bank : playingBanks()) ASSERT_TRUE(Sound::IsBankHeld(bank)) << bank << " at " << step;
    }

    SoundManager::StopAll(/*isContainMusic=*/true, 0);
    // Twice the linger time lets the last waits run out, so a bank still held here has a reference
    // that nobody gave back.
    StepSeconds(SoundManager::BankLingerSeconds * 2, LongFrame);
    for (const char* bank : {"Battle", "Interface", "Music", "Voice"}) EXPECT_FALSE(Sound::IsBankHeld(bank)) << bank;
}

TEST_F(SoundManagerTest, ALanguageChangeGivesEachVoiceReferenceBackOnce) {
    const auto english = SoundManager::PostEvent("Play_Vo_Girl01_Start");
    EXPECT_TRUE(SoundManager::SetCurrentLanguage(SoundManager::Language::Janpanese));
    EXPECT_EQ(SoundManager::GetCurrentLanguage(), SoundManager::Language::Janpanese);
    // No time has been stepped, so the old voice must have been stopped within the language change
    // itself.
    EXPECT_FALSE(SoundManager::IsPlaying(english));

    const auto japanese = SoundManager::PostEvent("Play_Vo_Girl01_Start");
    // Long enough for the English line to have ended, so a voice still playing shows that the bank
    // was loaded anew.
    StepSeconds(1.6);
    EXPECT_TRUE(SoundManager::IsPlaying(japanese)) << "the Japanese line is longer";
    // Nothing waits: the English reference went back during the change, and the Japanese sound
    // still needs its own.
    EXPECT_TRUE(SoundManager::DelayUnloads().empty());
    EXPECT_FALSE(SoundManager::SetCurrentLanguage(SoundManager::Language::Chinese)) << "the sample has no such banks";
}

TEST_F(SoundManagerTest, MusicReplacesThatOfItsTargetAndIsSparedByStopsAndPauses) {
    const auto radio = Scene::New("radio");
    const auto menu = SoundManager::PlayMusic("Play_Music_Menu", nullptr, true);
    SoundManager::PlayMusic("Play_Music_Menu", radio, true);
    const auto battle = SoundManager::PlayMusic("Play_Music_Battle", nullptr, true);
    // The first menu music is still fading but has already left the list. The menu entry seen here
    // is the radio's, which has a target of its own and so wasn't replaced.
    EXPECT_THAT(SoundManager::GetIsPlayingMusicEvents(), ElementsAre("Play_Music_Menu", "Play_Music_Battle"));
    StepSeconds(1.1);
    EXPECT_FALSE(SoundManager::IsPlaying(menu));

    std::vector<bool> rain;
    // Collects the flag that each event carries: false from the pause, then true from the resume.
    Game::GlobalEvent::add(Game::eEventName::OnCameraEffect_RainningSetEnablePlayAudio,
                           [&](const Game::EventArguments& arguments) { rain.push_back(arguments[0].As<bool>()); });
    const auto engine = SoundManager::PostEvent("Play_Engine");
    SoundManager::PausePlayingAudios(/*isContainMusic=*/false);
    StepSeconds(1.1);
    EXPECT_FALSE(Sound::IsHeard(engine));
    EXPECT_TRUE(Sound::IsHeard(battle));
    SoundManager::ResumePlayingAudios(/*isContainMusic=*/false);
    EXPECT_THAT(rain, ElementsAre(false, true));

    // The engine sound isn't tracked as music, so StopMusic logs an error and leaves it playing.
    // It is the StopAll below that ends it, while sparing the music.
    ExpectError("StopMusic faild:Play_Engine");
    SoundManager::StopMusic(engine, 0);
    SoundManager::StopAll(/*isContainMusic=*/false, 0);
    SoundManager::StopMusic(radio, 0);
    EXPECT_FALSE(SoundManager::IsPlaying(engine));
    EXPECT_THAT(SoundManager::GetPlayingIdsFromMusic(), ElementsAre(battle));
}

TEST_F(SoundManagerTest, VolumesFollowThePlayersSettings) {
    Game::GameSetting& settings = Game::GameSetting::Instance();
    settings.SetSoundScale(0.8f);
    SoundManager::SetVolume("Music", 0.5f, 0, FadeCurve::Linear);
    // 0.8 from the player times 0.5 from the caller, on a base of 100.
    EXPECT_FLOAT_EQ(SoundManager::GetRTPCValue("Music"), 40);
    EXPECT_FLOAT_EQ(SoundManager::GetVolume("Music"), 0.5f);

    settings.SetMusicSetting(false);
    SoundManager::OnMusicSettingChanged();
    StepSeconds(1.1);
    // The switch has faded the bus to 0 by now, and a volume set while it is off must not bring it
    // back.
    SoundManager::SetVolume("Music", 1, 0, FadeCurve::Linear);
    EXPECT_EQ(SoundManager::GetRTPCValue("Music"), 0);
    EXPECT_EQ(SoundManager::GetRTPCValue("Unknown"), -1);
}

TEST_F(SoundManagerTest, TheListenerFollowsTheMainCameraAndHearsTheDopplerShift) {
    const auto eye = Scene::New("eye");
    eye->SetTag("MainCamera");
    eye->Add<Camera>();
    // Far from the origin, so the listener can't match the camera by chance.
    eye->SetPosition({500, 0, 0});
    StepSeconds(1.1);
    EXPECT_EQ(SoundListener::Get()->Object()->Position(), eye->Position());

    const auto car = Scene::New("car");
    car->SetPosition({510, 0, 0});
    const auto id = SoundManager::PostEvent("Play_Engine", car);
    SoundManager::AddDoppler(id, 343.3f, 1, 1, 1);
    // Moves the car along x, steps one frame and reads the pitch. The emitter is moved by hand as
    // well, so the reading doesn't depend on which component runs first in the frame.
    const auto pitchAfter = [&](float way) {
        car->Move({way, 0, 0});
        SoundManager::GetAkGameObjectByPlayingID(id)->SetPosition(car->Position());
        StepFrames(1, Time::StepLength());
        return Sound::ParameterOf(id, "DopplerPitch");
    };
    EXPECT_EQ(pitchAfter(0), std::nullopt) << "the first step only takes the positions";
    EXPECT_EQ(pitchAfter(0), 1);
    // The listener is at 500. Going from 510 to 509 brings the car nearer and raises the pitch;
    // going back to 510 lowers it.
    EXPECT_GT(pitchAfter(-1), 1);
    EXPECT_LT(pitchAfter(1), 1);
    // Ends at 500.1, still short of the listener. Above the speed of sound the plain Doppler
    // formula would turn negative, yet the pitch must stay above 1.
    EXPECT_GT(pitchAfter(-9.9f), 1) << "faster than sound";
}

TEST_F(SoundManagerTest, TheRecordLosesEntriesWhoseBundlesStillLieThere) {
    const std::string record = Sound::BankFolder() + "RecordPath.json";
    Folder::Create(Sound::BankFolder());
    Folder::Create(Path::DataFolder() + "/wwisedata");
    // An empty file is enough, since its name alone ties it to the Voice entry. Music has no such
    // file and must stay in the record.
    File::Write(Path::DataFolder() + "/wwisedata/voice_1.u", "");
    // Writes the same record anew for each run and tells whether Voice has gone from both path and
    // wwiseInfos.
    const auto repaired = [&] {
        File::Write(record, R"({"root":"r","path":{"Voice":"a","Music":"b"},"wwiseInfos":{"Voice":{}}})");
        SoundManager::FixRecordJson();
        return File::ReadText(record) == R"({"root":"r","path":{"Music":"b"},"wwiseInfos":{}})";
    };
    // Four repairs are allowed, and the fifth run leaves the record as it is. Once the stored text
    // differs, repairs begin again.
    for (int run = 0; run < 4; ++run) EXPECT_TRUE(repaired());
    EXPECT_FALSE(repaired());
    Settings::SetText("WwiseFixKey", "an older build");
    EXPECT_TRUE(repaired());
}

TEST_F(SoundManagerTest, AnInconsistentMapLoadsAndIsSavedAsItWas) {
    // The event points to bank 8, but only bank 7 has a name. Loading logs an error and keeps the
    // rest, and the event's bank name comes back empty.
    const std::string text = R"({"bankIDName":{"7":"Battle"},"eventIDName":{"12":"Hit"},"eventBank":{"12":8}})";
    AddFile("Setting/Audio/odd.txt", text);
    ExpectError("wwise error: MappingNameToID");
    const auto map = Game::AkEventToBankMapping::LoadConfig("Audio/odd.txt", /*isMappingNameToID=*/true);
    EXPECT_EQ(map->GetEventID("Hit"), 12u);
    EXPECT_EQ(map->GetBankNameByEvent("Hit"), "");

    Game::AkEventToBankMapping::SaveConfig(*map, Path::DataFolder() + "/map.txt");
    // The text must match exactly, so saving neither drops nor repairs the odd entry.
    EXPECT_EQ(File::ReadText(Path::DataFolder() + "/map.txt"), text);
}

using SoundServerTest = GameTest;

TEST_F(SoundServerTest, TheRoomServerCreatesAndPlaysNothing) {
    App::SetServer(true);
    SoundManager::Initialize();
    EXPECT_EQ(SoundManager::PostEvent("Play_Hit"), 0u);
    EXPECT_EQ(SoundManager::PlayMusic("Play_Music_Menu", nullptr, true), 0u);
    // Finding music by target returns early when sound is off, before the listener is asked for,
    // so even a null target must not create one.
    SoundManager::StopMusic(nullptr, 1);
    EXPECT_FALSE(SoundListener::IsInitialized());
}
