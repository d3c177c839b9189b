/*
 * Starts sounds, voices and films for the script and records their ids, so that later commands can
 * reach them by name. An id of 0 means throughout that nothing has started. Voices spoken for the
 * comic go through TakeVoice, which makes them the current voice. A girl's line without a voice of
 * its own falls back to the voice of her last motion, and either one can drive her mouth.
 */
#include "core/Logger.h"
#include "engine/io/Log.h"
#include "engine/text/Text.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/story/CartoonMgr.h"
#include "features/story/animation/CartoonAnimation.h"
#include "features/story/script/Cartoon.h"
#include "features/story/stage/CartoonObjects.h"
#include "game/audio/Audio.h"

// Sounds, voices and films. A sound that has begun is known by the command's name.
namespace Game::Cartoon {
namespace {
void PlaySound(Execution& run) {
    if (const auto id = CartoonObjects::LoadSound(run.Int(0))) run.RegisterSound(id);
}

// The comic's voice, which the next one stops.
void TakeVoice(Execution& run, std::uint32_t voice) {
    CartoonMgr::CurrVoice = voice;
    run.RegisterSound(voice);
    // Only a named command is passed on to the animations, under a new id.
    if (!run.command.name.empty()) CartoonAnimation::OnPlayVoice(run.NewId(), voice);
}

void PlayVoice(Execution& run) {
    if (!CartoonMgr::Ins) return;
    // The old voice ends even if the new one then fails to start.
    CartoonMgr::StopPlayVoice();
    if (const auto voice = Audio::PlayVoice(run.Text(0))) TakeVoice(run, voice);
}

// "3" is girl 3 in any suit, "3_2" in her second.
Live2DMgr::Girl GirlNamed(const std::string& word) {
    std::vector<int> numbers;
    for (const auto& part : Engine::Text::Split(word, "_")) {
        const auto number = Engine::Text::Try<int>(part);
        // A single part that isn't a number makes the whole word name nobody. So do three or more
        // parts.
        if (!number) return {};
        numbers.push_back(*number);
    }
    if (numbers.size() == 1) return Live2DMgr::GetFirstActiveGirl(numbers[0]);
    return numbers.size() == 2 ? Live2DMgr::GetActiveGirl(numbers[0], numbers[1]) : nullptr;
}

// Plays the voice of her last motion, once for each time that it becomes the last one. Returns 0 if there is none.
std::uint32_t PlayMotionVoice(const Live2DModel& girl, const Cartoon& cartoon) {
    const std::string& motion = girl.lastMotionPlay();
    const auto row = Live2DConfig::GetMotionVoice(motion);
    if (!CartoonMgr::OpenAutoLive2DVoice || !row) return 0;
    if (row->VoiceId.empty()) {
        Logger::Error("动作: {0}没有配置对应的声音", motion);
        return 0;
    }
    // The order matters: exchange marks the row as played, so it comes last. While voices are
    // muted it isn't reached, and the motion keeps its turn for later.
    if ((CartoonMgr::IsPlaying() && cartoon.isMuteMotionVoice) || std::exchange(row->isPlayed, true)) return 0;
    std::uint32_t voice = Audio::PlayVoice(row->VoiceId);
    // The second way of playing is tried only if the first found nothing; the error is logged when
    // both fail.
    if (voice == 0) voice = Audio::PlayVoiceInner(row->VoiceId);
    if (voice == 0) Logger::Error("注意，声音引擎中不存在此声音: {0}", row->VoiceId);
    return voice;
}

void PlayGirlVoice(Execution& run) {
    if (!CartoonMgr::Ins || CartoonMgr::IsSkipMode) return;
    const auto girl = GirlNamed(run.Text(0));
    // The new voice is tried before the old one is stopped, so a failure leaves the old one
    // running. TakeVoice follows the stop, because it makes the new voice the current one.
    std::uint32_t voice = Audio::PlayVoice(run.Text(1));
    bool isTone = false; // a sound without words
    if (voice != 0) {
        CartoonMgr::StopPlayVoice();
        TakeVoice(run, voice);
    } else if (girl && girl->Model()) {
        // A motion's voice isn't registered under the command's name and doesn't replace the
        // current voice.
        voice = PlayMotionVoice(*girl->Model(), run.cartoon);
        const auto row = Live2DConfig::GetMotionVoice(girl->Model()->lastMotionPlay());
        isTone = row && row->VoiceId.find("Tone") != std::string::npos;
    }
    if (voice == 0 || !girl || !girl->Model() || girl->Model()->IsDisableAutoMouth()) return;
    // A tone has no words, so her mouth must not follow it. The id is still handed to her.
    girl->SetEnabledAutoMouthInput(!isTone);
    girl->SetCurrentVoiceId(voice);
}

// "play movie PATH SKIP SOUND": SKIP other than 0 lets the player skip it; SOUND begins with it.
void PlayMovie(Execution& run) {
    const bool isStarted = Engine::Log::Guard("play movie", [&] {
        const std::string path = run.Text(0);
        const bool canSkip = run.Int(1, 0) != 0;
        const int sound = run.Int(2, 0);
        // Runs when the film begins, perhaps long after this command has returned. It therefore
        // copies the name and holds the cartoon weakly instead of keeping the Execution; if the
        // cartoon is gone by then, no sound is loaded.
        const auto begin = [name = run.command.name, sound, document = std::weak_ptr(run.cartoon.shared_from_this())] {
            const auto cartoon = document.lock();
            const std::uint32_t id = sound != 0 && cartoon ? CartoonObjects::LoadSound(sound) : 0;
            // Without a name the sound still plays, but no later command can address it.
            if (id != 0 && !name.empty()) cartoon->AddAudioKey(name, id);
        };
        CartoonAnimation::PlayMovie(run.NewId(), path, canSkip, begin);
    });
    if (!isStarted) Engine::Log::Error("无法播放电影 可能 参数错误");
}

constexpr CommandKind soundCommands[] = {
    {"playmusic", "u", [](Execution& run) { CartoonObjects::LoadMusic(run.Text(0)); }},
    {"playsound", "*us", &PlaySound},
    {"playsoundinworld", "s", [](Execution& run) { Audio::PlayInWorld(run.Text(0), Engine::Vec3()); }},
    {"playvoice", "v", &PlayVoice},
    {"playlive2dvoice", "wv", &PlayGirlVoice},
    {"playmovie", "*xsu", &PlayMovie},
};
} // namespace

std::span<const CommandKind> SoundCommands() { return soundCommands; }
} // namespace Game::Cartoon
