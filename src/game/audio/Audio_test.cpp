/*
 * Starts sounds through scripts, components and direct calls, moves time on and asks the engine
 * which events still play. Playing joins the names of the running events, so an expected text also
 * fixes their order and shows that nothing else is heard. Where a duration matters, the steps end
 * just before and just after the limit. Many checks build on the earlier steps of their test, so
 * the order of the lines matters.
 */
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Banks.h"
#include "engine/ui/Controls.h"
#include "game/account/Player.h"
#include "game/audio/Audio.h"
#include "game/audio/AudioPlayer.h"
#include "game/audio/EventTools.h"
#include "game/audio/PlayerAudioInfo.h"
#include "game/audio/SoundComponents.h"
#include "game/config/GameConfig.h"
#include "game/config/settings/GameSetting.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/effects/events/AnimatorWwise.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
struct AudioTest : UiTest {
    static std::string Playing() {
        std::vector<std::string> names;
        for (const Sound::Playing& sound : Sound::AllPlaying()) names.push_back(sound.name);
        return Text::Join(names, " ");
    }
};
} // namespace

TEST_F(AudioTest, ScriptsPlayByIdKeyAndName) {
    const std::pair<std::string, std::string> cases[] = {
        {"PlaySound(100)", "Play_UI_Click"},
        {"PlaySound(100, find('Canvas'))", "Play_UI_Click"},
        {"PlaySound('Play_Hit', nil)", "Play_Hit"},
        {"PlaySound(424242)", ""},
        {"PlayInWorld('Play_Hit', Engine.Vec3(1, 0, 0))", "Play_Hit"},
        {"PlayInWorld('', Engine.Vec3(1, 0, 0))", ""},
        {"PlayVoice('girl2_start')", "Play_Vo_Girl02_Start"},
        {"PlayVoice('nobody', nil)", ""},
        {"PlayVoice(5, 'Play_Vo_Girl01_Kill', nil)", "Play_Vo_Girl01_Kill"},
        {"PlayMusic(2)", "Play_Music_Menu"},
        {"PlayMusic('Play_Music_Battle', nil)", "Play_Music_Battle"}};
    // The returned playing id is turned back into its event's name, so a case passes only if the
    // sound really started. Unknown ids, keys and empty names must give an empty name.
    for (const auto& [call, event] : cases)
        EXPECT_EQ(Eval("Game.Audio.GetEventNameFromPlayingID(Game.Audio." + call + ")"), event) << call;

    // This is the music of the last case, so the two music cases must keep their order.
    EXPECT_EQ(Eval("Game.Audio.GetIsLastPlayingMusics()"), "Play_Music_Battle");
    EXPECT_TRUE(Eval<bool>("Game.Audio.SetParameter('Speed', 3, 0, 0, Game.Audio.TParameter.RTPC)"));
    // The call with STATE must fail and leave the parameter alone: its 4 may not replace the 3
    // that was set as RTPC.
    EXPECT_FALSE(Eval<bool>("Game.Audio.SetParameter('Speed', 4, 0, 0, Game.Audio.TParameter.STATE)"));
    EXPECT_EQ(Sound::Parameter("Speed"), 3);
    RunLua("Game.Audio.StopMusic(nil, 0) Game.Audio.StopAllSound()");
    StepSeconds(1.1);
    EXPECT_EQ(Playing(), "");
}

TEST_F(AudioTest, EachSettingSilencesItsOwnKind) {
    GameSetting::Instance().SetSoundSetting(false);
    GameSetting::Instance().SetGirlVoice(false);
    GameSetting::Instance().SetMusicSetting(false);
    Audio::PlaySound(100);
    Audio::PlayVoice("girl1_start");
    Audio::PlayMusic(1);
    // A sound in the world falls under none of the three settings. That it is heard also shows
    // that the others are silent because of their settings and not for want of any output.
    Audio::PlayInWorld("Play_Hit", {});
    EXPECT_EQ(Playing(), "Play_Hit");
}

TEST_F(AudioTest, ASoundStartedByIdFadesAsItsRowSays) {
    const auto byId = Audio::PlaySound(101);
    const auto byName = Audio::PlaySound("Play_UI_Hold");
    // Both sounds are the same event and both stops ask for 2 seconds. The one started as 101 is
    // gone after 0.6 because its row's fade replaces the argument; the one started by name keeps
    // the 2 seconds.
    Audio::StopSound(byId, 2);
    Audio::StopSound(byName, 2);
    StepSeconds(0.6);
    EXPECT_FALSE(Audio::IsPlaying(byId));
    EXPECT_TRUE(Audio::IsPlaying(byName));
}

TEST_F(AudioTest, AnUninterruptibleLineKeepsOthersAway) {
    GameConfig::ReadConfigWithFileName<PlayerAudioInfo>("Feature/", "PlayerAudioInfoList");
    PlayerAudioInfo::Init(GameConfig::GetWithFileName<PlayerAudioInfo>("PlayerAudioInfoList"));
    EXPECT_NE(Audio::PlayAudio(emPlayerAudioState::ChuJi, 3), 0u);
    // A refused line returns 0 and leaves the last name as it was, so that name is still the one
    // of girl 3.
    EXPECT_EQ(Audio::PlayAudio(emPlayerAudioState::TongGuanPuTong, 1), 0u);
    EXPECT_EQ(Audio::LastPlayerAudioName(), "Play_Vo_Girl03_Start");
    StepSeconds(1.6);
    EXPECT_NE(Audio::PlayAudio(emPlayerAudioState::TongGuanPuTong, 1), 0u);
}

TEST_F(AudioTest, GirlsWithoutAThemeGetTheLoadingOne) {
    Logger::SetLevel(static_cast<int>(Logger::Level::Info));
    // The cases lie at the edges: 16 has a theme and 17 has none, 204 has one and 205 has none,
    // while 206 borrows the theme of 201.
    const std::pair<int, std::string> cases[] = {{0, "Loading"},   {1, "Girl_01_"},   {16, "Girl_16_"},
                                                 {17, "Loading"},  {150, "Loading"},  {204, "Girl_204_"},
                                                 {205, "Loading"}, {206, "Girl_201_"}};
    for (const auto& [girl, state] : cases) {
        Audio::SetGirlState(girl);
        EXPECT_THAT(TakeLog().back(), testing::HasSubstr("Audio.SetState(Girl," + state)) << girl;
    }
}

TEST_F(AudioTest, ALimitedEventGreetsOnceAndEachDayCountsOnce) {
    AddRow("Audio/DateVoiceCfg.txt", {{"type", "4"}, {"date", "[202605100000,202605202359]"}, {"ReadYear", "1"}});
    Player::me = std::make_shared<Player>();
    RunLua("Game.AudioMgr.LoadVoiceDate()");
    // The cases share one memory of greetings and must run in this order. Girl 1 greets at nine
    // and is silent at ten on the same day, while girl 2 still greets at ten, so each girl counts
    // for herself. In the limited event, girl 1 is silent on the second day although it lies
    // within the range.
    const std::pair<std::string, bool> cases[] = {
        {"GetDateType('202602140900', '02140900', 1)", true},    {"GetDateType('202602141000', '02141000', 1)", false},
        {"GetDateType('202602141000', '02141000', 2)", true},    {"GetDateType('202604030900', '04030900', 2)", false},
        {"IsGirlBirthDay(1, '202604030900', '04030900')", true}, {"GetDateType('202605110900', '05110900', 1)", true},
        {"GetDateType('202605120900', '05120900', 1)", false}};
    for (const auto& [call, greets] : cases) EXPECT_EQ(Eval<bool>("Game.AudioMgr." + call), greets) << call;
}

TEST_F(AudioTest, AButtonSoundsWhileItIsHeld) {
    // The button can't be clicked, yet it sounds: the audio player asks whether the control is
    // enabled, not whether it is interactable.
    Add(R"({"name": "Charge", "components": [{"type": "Image"}, {"type": "Button", "interactable": false},
        {"type": "Game.ButtonAudioPlayer", "eventType": "PointerDown", "eventName": "Play_UI_Hold",
         "isStopInPointerUp": true}]})");
    Press("Charge");
    StepSeconds(2);
    Lift();
    // The fade must end between 0.4 and 0.6 seconds after the finger is lifted.
    StepSeconds(0.4);
    EXPECT_EQ(Playing(), "Play_UI_Hold") << "still fading";
    StepSeconds(0.2);
    EXPECT_EQ(Playing(), "");
}

TEST_F(AudioTest, TogglesTweensAndSourcesSoundAsAuthored) {
    Add(R"({"name": "Mute", "components": [{"type": "Image"}, {"type": "Toggle"},
        {"type": "Game.ToggleAudioPlayer", "eventName": "Play_Hit"}]})");
    Tap("Mute");
    EXPECT_EQ(Playing(), "Play_Hit");

    const auto gift = Add(R"({"name": "Gift", "components": [{"type": "Image"}, {"type": "Button"},
        {"type": "DotweenEventFunction", "audioEvents": ["Play_Engine"], "audioKeys": [0, 101]}]})");
    // PlaySound1 finds no second event and so takes audioKeys[1], which is 101 and plays
    // Play_UI_Hold. PlaySound2 is beyond both lists and plays nothing. The 0 in audioKeys isn't
    // reached, because place 0 is taken by an event.
    for (const char* call : {"PlaySound0_Multiple", "PlaySound1", "PlaySound2", "ButtonInteractableFalse"})
        gift->Send(call);
    EXPECT_EQ(Playing(), "Play_Hit Play_Engine Play_UI_Hold") << "a place beyond the events is a sound id";
    EXPECT_FALSE(gift->Get<Button>()->Works());
    gift->Send("ButtonInteractableTrue");
    EXPECT_TRUE(gift->Get<Button>()->Works());

    const auto bird = Add(R"({"name": "Bird", "components": [{"type": "AudioSource"},
        {"type": "Game.AudioSourceExtend", "PitchMin": 1.2, "PitchMax": 1.4, "VolumeMin": 0.3, "VolumeMax": 0.4}]})");
    EXPECT_NEAR(bird->Get<AudioSource>()->Pitch(), 1.3f, 0.101f);
    EXPECT_NEAR(bird->Get<AudioSource>()->Volume(), 0.35f, 0.051f);
}

TEST_F(AudioTest, AnObjectPlaysItsTimedListWhileItIsShown) {
    const auto door = Add(R"({"name": "Door", "components": [{"type": "Game.PostEventSoundInObject",
        "playEventWhenDiable": "Play_Hit",
        "datas": [{"eventName": "Play_UI_Hold", "delayTime": 2}, {"eventName": "Play_Engine"}]}]})");
    EXPECT_EQ(Playing(), "Play_Engine");
    // Hiding the object ends Play_Engine and also the wait for Play_UI_Hold, so that only the
    // farewell sound is left.
    door->SetActive(false);
    EXPECT_EQ(Playing(), "Play_Hit");
    door->SetActive(true);
    // The delays count from zero again when the object is shown, so both entries are heard after
    // 2.1 seconds; Play_Hit has run out by then.
    StepSeconds(2.1);
    EXPECT_EQ(Playing(), "Play_Engine Play_UI_Hold");
}

TEST_F(AudioTest, AnAnimatorSoundStopsAfterItsDurationTailAndDelay) {
    const auto handler = Scene::New("unit")->Add<AnimatorEventHandler>();
    const auto event = std::make_shared<AnimatorWwiseEvent>();
    event->eventName = "Play_Engine";
    // The duration of 1, the tail of 2 and the delay of 0.5 add up to 3.5 seconds, and the checks
    // come at 3.4 and 3.6. A fade of 0 adds no time of its own.
    event->duration = 1;
    event->setLoopDisappearTime = 2;
    event->destroyDelay = 0.5f;
    event->fadeoutTime = 0;

    event->OnFire(*handler, 0, 0, Time::Now());
    StepSeconds(3.4);
    EXPECT_EQ(Playing(), "Play_Engine");
    StepSeconds(0.2);
    EXPECT_EQ(Playing(), "");

    event->isPlayAtPosition = true;
    event->OnFire(*handler, 0, 0, Time::Now());
    handler->Object()->SetActive(false);
    EXPECT_EQ(Playing(), "") << "a hidden unit's sounds end, also those that don't follow it";
}

TEST_F(AudioTest, AnAnimatorSoundListsItsFilesAndComparesByWhatIsHeard) {
    AnimatorWwiseEvent event;
    event.eventName = "Play_Engine";
    event.ResetRandomSound(2);
    event.objsSoundPath[1] = "Sound/engine.wav";
    EXPECT_THAT(event.PreLoadPathList(), testing::ElementsAre("Sound/engine.wav"));

    AnimatorWwiseEvent other = event;
    EXPECT_TRUE(event.IsEquals(&other));
    other.eventName = "Play_Hit";
    EXPECT_FALSE(event.IsEquals(&other));

    const auto stopper = Scene::New("Stopper")->Add<StopWwiseEvent>();
    stopper->dicWwiseIndexs[StopWwiseEventType::None] = {1, 2};
    stopper->StopWwise({StopWwiseEventType::None, canvas});
    EXPECT_EQ(stopper->dicWwiseIndexs[StopWwiseEventType::None].size(), 2u) << "it isn't below that object";
    stopper->StopWwise({StopWwiseEventType::None, stopper->Object()});
    EXPECT_TRUE(stopper->dicWwiseIndexs[StopWwiseEventType::None].empty());
}

TEST_F(AudioTest, PausingAMusicChangeSavesTheNewMusicsVolume) {
    const auto player = Scene::New("player")->Add<AudioPlayer>();
    const Ref<SoundClip> second = new SoundClip("second", 60);
    player->PlayMusic(new SoundClip("first", 60), {});
    player->PlayMusic(second, {.volume = 0.6f});
    // The pause comes while the change from the first music to the second is still under way. The
    // volume to restore is therefore the 0.6 that was asked for the second, not the level that the
    // source has at this moment.
    player->PauseMusic(0);
    StepFrames();
    const auto source = player->Object()->Get<AudioSource>();
    EXPECT_EQ(source->Volume(), 0);

    player->ResumeMusic(0);
    StepFrames();
    EXPECT_EQ(source->Clip(), second);
    EXPECT_EQ(source->Volume(), 0.6f);
}

TEST_F(AudioTest, ThePatchScreensMusicHandsItsPositionOver) {
    const auto object = Scene::New("music");
    object->Add<AudioSource>()->SetClip(new SoundClip("theme", 60));
    object->Add<StartGameBGM>();
    GlobalEvent::dispatch(eEventName::OnUpdater_BGMusic, {true});
    StepSeconds(3);
    object->SetActive(false);
    EXPECT_NEAR(StartGameBGM::GetSeekPosition(), 3, 0.05);

    StartGameBGM::Destroy();
    // The fade and the destruction must both be over within 2.1 seconds; a reference to a
    // destroyed object then tests as false.
    StepSeconds(2.1);
    EXPECT_FALSE(object);
    EXPECT_EQ(StartGameBGM::GetSeekPosition(), 0);
}

TEST_F(AudioTest, ToolsNormaliseListAndAuditionEvents) {
    // Only a word written exactly UI keeps its capitals, so ui becomes Ui. Outer and doubled
    // underscores vanish.
    const std::pair<std::string, std::string> names[] = {{"ui_button_CLICK", "Ui_Button_Click"},
                                                         {"UI_BUTTON_OK", "UI_Button_Ok"},
                                                         {"__Play__Voice_", "Play_Voice"},
                                                         {"", ""}};
    for (const auto& [name, valid] : names) EXPECT_EQ(AkWwiseVerification::GenerateValidEventName(name), valid);
    EXPECT_THAT(AkWwiseVerification::ParseGameWwiseConfig().at("Assets/_Game/Setting/Audio/audio.txt"),
                testing::Contains("Play_UI_Click"));

    EXPECT_TRUE(AkPlayInNonRuntime::Get()->EditorPlayEvent(canvas, "Play_Hit", /*failToRetry=*/true));
    // Play_Hit is over within half a second, and its end must release the bank that the tool
    // loaded for it.
    StepSeconds(0.5);
    EXPECT_FALSE(Sound::IsBankHeld("Battle"));
}
