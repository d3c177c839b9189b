/*
 * Runs the script commands that concern the comic as a whole rather than one object on its stage.
 * The handlers write to three places: the current CartoonMgr and its static switches, the running
 * cartoon, and the audio engine. Short ones stand as lambdas in the table, longer ones as
 * functions above it. Those that need the comic's screen do nothing while CartoonMgr::Ins is
 * empty. Sounds are found by the name that a play command registered, so that command has to run
 * first.
 */
#include "core/Lua.h"
#include "engine/text/Text.h"
#include "features/live2d/Live2DInterface.h"
#include "features/story/CartoonMgr.h"
#include "features/story/script/Cartoon.h"
#include "features/story/stage/CartoonObjects.h"
#include "game/audio/Audio.h"
#include "game/config/settings/Localization.h"

// What is set for the whole comic: the speaker, sounds and modes.
namespace Game::Cartoon {
namespace {
// Calls a method of the comic's screen, if there is one.
template <void (CartoonMgr::*method)()>
void OnScreen(Execution&) {
    // The method is a template argument, so each use is a plain function that fits the table.
    if (CartoonMgr::Ins) ((*CartoonMgr::Ins).*method)();
}

// "set music stop|pause|resume SECONDS SCOPE": any scope but "cartoon" means the game's own music.
void SetMusic(Execution& run) {
    if (run.Count() == 0 || !CartoonMgr::Ins) return;
    // "set music stop" alone takes 1 second and applies to the comic's own music.
    const float seconds = run.Float(1, 1);
    const ObjectPtr owner = run.Text(2, "cartoon") == "cartoon" ? CartoonMgr::Ins->Object() : nullptr;
    // A word that is none of the three matches no branch and changes nothing.
    const std::string& operation = run.Text(0);
    if (operation == "stop") Audio::StopMusic(owner, seconds);
    if (operation == "pause") Audio::PauseMusic(owner, seconds);
    if (operation == "resume") Audio::ResumeMusic(owner, seconds);
}

// "set sound stop NAME SECONDS"
void SetSound(Execution& run) {
    // Key 0 means that no sound is known by this name, and then there is nothing to stop.
    const std::uint32_t sound = run.cartoon.GetAudioKey(run.Text(1, ""));
    const float seconds = run.Float(2, 0);
    if (sound != 0 && run.Text(0) == "stop") Audio::StopSound(sound, seconds);
}

void SetAudioVolume(Execution& run) {
    using Kind = Audio::TAudio;
    const std::string& word = run.Text(0);
    // Every word other than "voice" and "sound" sets the music volume.
    const Kind kind = word == "voice" ? Kind::Voice : word == "sound" ? Kind::Sound : Kind::Music;
    Audio::SetVolume(kind, run.Float(1), run.Float(2));
}

// "set audioparam NAME PARAMETER VALUE SECONDS"
void SetAudioParam(Execution& run) {
    // As in SetSound, an unknown name gives 0 and the command is passed over.
    if (const std::uint32_t sound = run.cartoon.GetAudioKey(run.Text(0)))
        Audio::SetParameter(run.Text(1), run.Float(2), sound, run.Float(3));
}

void SetMotionVoice(Execution& run) {
    // The number says whether voices are wanted while the flag says whether they are muted, so 0
    // sets it and 1 clears it. Other numbers leave it as it was. PlayMotionVoice reads it.
    if (run.Int(0) == 0 || run.Int(0) == 1) run.cartoon.isMuteMotionVoice = run.Int(0) == 0;
}

// The time that a player needs for a message
void SetAutoPlayWaitTime(Execution& run) {
    if (!CartoonMgr::Ins) return;
    CartoonAutoPlay& autoPlay = *CartoonMgr::Ins->cartoonAutoPlay();
    // Counts the characters of the message in its shown form, not those of its key.
    const auto characters = static_cast<float>(Engine::Text::Length(CartoonObjects::GetMsg(run.Text(0))));
    // Word 1 is the time per character: 0.1 with 20 characters at speed 1 gives 2 seconds.
    const float seconds = run.Float(1) * characters * autoPlay.AutoPlayWaitTimeSpeed;
    // The wait is capped: with a maximum of 5, a result of 8 becomes 5. A negative maximum counts
    // as 0, which leaves no wait.
    autoPlay.autoPlayWaitTime = std::min(seconds, std::max(autoPlay.AutoPlayMaxWaitTime, 0.0f));
}

// Switches come in two forms here: those with the letter "s" are on only for the exact word
// "true", those with "i" for numbers above 0. Ending skip mode is the one entry marked as not
// skippable.
constexpr CommandKind settingCommands[] = {
    {"setspeaker", "k", [](Execution& run) { CartoonObjects::SetSpeaker(run.Text(0)); }},
    {"settitle", "t", [](Execution& run) { CartoonObjects::SetTitle(Localization::Get(run.Text(0))); }},
    {"sethistory", "tss", [](Execution& run) { CartoonObjects::SetHistory(run.Text(0), run.Text(1), run.Text(2)); }},
    {"setskipshow", "s", [](Execution& run) { CartoonObjects::SetSkipBtnShow(run.Text(0) == "true"); }},
    {"sethidemenu", "i",
     [](Execution& run) {
         // A number above 0 passes true to ShowMenu; 0 or less passes false.
         if (CartoonMgr::Ins) CartoonMgr::Ins->ShowMenu(run.Int(0) > 0);
     }},
    {"setmusic", "*", &SetMusic},
    {"setsound", "*", &SetSound},
    {"setsoundstate", "ss", [](Execution& run) { Audio::SetState(run.Text(0), run.Text(1)); }},
    {"setallsoundstop", "", [](Execution&) { Audio::StopAllSound(/*isContainBGM=*/false); }},
    {"setaudiovolume", "sff", &SetAudioVolume},
    {"setaudioparam", "ssff", &SetAudioParam},
    {"setignoreglobalmusic", "i", [](Execution& run) { CartoonMgr::IgnoreGlobalMusic = run.Int(0) > 0; }},
    {"setmotionvoice", "i", &SetMotionVoice},
    {"setplotboom", "i", [](Execution& run) { Game::Lua::Call("GirlCommon.GirlMoodBoom", run.Int(0)); }},
    {"setconfig", "si", [](Execution& run) { CartoonMgr::cartoonTempConfig[run.Text(0)] = run.Int(1); }},
    {"setcanspeedmode", "i", [](Execution& run) { CartoonMgr::CanSpeedMode = run.Int(0) > 0; }},
    {"setendskipmode", "", &OnScreen<&CartoonMgr::EndSkipMode>, /*isSkippable=*/false},
    {"setrevertcameramask", "", &OnScreen<&CartoonMgr::RevertCameraMask>},
    {"setdisablecameramask", "", &OnScreen<&CartoonMgr::DisableCameraMask>},
    {"setaspectmatch", "s", [](Execution& run) { CartoonMgr::SetApplyMatch(run.Text(0) == "true"); }},
    {"setbloomeffect", "s", [](Execution& run) { CartoonObjects::SetUICameraBloom(run.Text(0) == "true"); }},
    {"setautoplaywaittime", "sf", &SetAutoPlayWaitTime},
};
} // namespace

std::span<const CommandKind> SettingCommands() { return settingCommands; }
} // namespace Game::Cartoon
