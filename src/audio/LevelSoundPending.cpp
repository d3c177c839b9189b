/*
 * Defines the members of Game::LevelSound, which deal with the voices and sounds of a level, from
 * its enemies and team to its end. Callers reach the shared object through Ins and call the rest
 * on it. Apart from Ins, each body passes its own name to NOT_BUILT and, where a result is due,
 * returns a value-initialised one. None of these reads or changes the object's fields.
 */
#include "audio/LevelSound.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

// The instance is made at the first call, not at program start, and the language lets only one
// thread make it while others wait. It then lives until the program ends, so a reference to it may
// be kept.
Game::LevelSound& Game::LevelSound::Ins() {
    static LevelSound instance;
    return instance;
}

auto Game::LevelSound::Init() -> void { NOT_BUILT("Init"); }

auto Game::LevelSound::InitGirlSequence() -> void { NOT_BUILT("InitGirlSequence"); }

auto Game::LevelSound::FixedUpdate(float) -> void { NOT_BUILT("FixedUpdate"); }

auto Game::LevelSound::AddEnemy(const Engine::Ref<Game::DamageCompent>&) -> void { NOT_BUILT("AddEnemy"); }

auto Game::LevelSound::PickItem(const Game::DropItem&, const Game::TeamMember&) -> void { NOT_BUILT("PickItem"); }

// The controllers' types are found without a qualifier because the parameters follow the class
// name.
auto Game::LevelSound::KillMonster(const Engine::Ref<SchoolBaseController>&, const Engine::Ref<SchoolAIController>&)
    -> void {
    NOT_BUILT("KillMonster");
}

auto Game::LevelSound::ShieldBreak() -> void { NOT_BUILT("ShieldBreak"); }

auto Game::LevelSound::CheckTeamHp(const Engine::Ref<SchoolPlayerController>&) -> void { NOT_BUILT("CheckTeamHp"); }

// The configuration comes as a plain pointer, so the type allows null for it.
auto Game::LevelSound::PlayGirlTacticalSkillVoice(const Engine::Ref<SchoolBaseController>&, int, const SkillAimCfg*)
    -> void {
    NOT_BUILT("PlayGirlTacticalSkillVoice");
}

auto Game::LevelSound::GirlDefeat(const Engine::Ref<SchoolPlayerController>&) -> void { NOT_BUILT("GirlDefeat"); }

auto Game::LevelSound::PlayStartVoice() -> void { NOT_BUILT("PlayStartVoice"); }

auto Game::LevelSound::PlayMissionCompleteVoice(const Engine::Ref<SchoolPlayerController>&) -> void {
    NOT_BUILT("PlayMissionCompleteVoice");
}

auto Game::LevelSound::PlayMissionFailedVoiceByDead() -> void { NOT_BUILT("PlayMissionFailedVoiceByDead"); }

auto Game::LevelSound::PlayAssistGirlVoice(const Engine::Ref<SchoolPlayerController>&) -> void {
    NOT_BUILT("PlayAssistGirlVoice");
}

auto Game::LevelSound::ReadTutorialSilence() -> void { NOT_BUILT("ReadTutorialSilence"); }

// Returns a null pointer, so a caller must test the result before it reads the Speaker.
auto Game::LevelSound::Find(const Engine::Ref<SchoolPlayerController>&) -> Game::LevelSound::Speaker* {
    NOT_BUILT("Find");
    return {};
}

auto Game::LevelSound::Arm(const Engine::Ref<SchoolPlayerController>&, Game::LevelSound::emGirlSoundBoolType) -> void {
    NOT_BUILT("Arm");
}

auto Game::LevelSound::Step(float) -> void { NOT_BUILT("Step"); }

// False, the same answer that CanPlay and PlayAndEnterCD give.
auto Game::LevelSound::SpeakArmedLine() -> bool {
    NOT_BUILT("SpeakArmedLine");
    return {};
}

auto Game::LevelSound::Reset() -> void { NOT_BUILT("Reset"); }

// Const, as is PlayAudioFormPlayer: neither may change the shared instance.
auto Game::LevelSound::CheckIsIgnore(emPlayerAudioState, int) const -> bool {
    NOT_BUILT("CheckIsIgnore");
    return {};
}

auto Game::LevelSound::PlayAudioFormPlayer(emPlayerAudioState, const Engine::Ref<SchoolPlayerController>&) const
    -> bool {
    NOT_BUILT("PlayAudioFormPlayer");
    return {};
}

auto Game::LevelSound::CanPlay(const Engine::Ref<SchoolPlayerController>&) -> bool {
    NOT_BUILT("CanPlay");
    return {};
}

auto Game::LevelSound::PlayAndEnterCD(emPlayerAudioState, const Engine::Ref<SchoolPlayerController>&) -> bool {
    NOT_BUILT("PlayAndEnterCD");
    return {};
}

// An empty reference, to be tested before a member is used through it.
auto Game::LevelSound::RadomAliveMember(bool) -> Engine::Ref<SchoolPlayerController> {
    NOT_BUILT("RadomAliveMember");
    return {};
}
