/*
 * Defines the members of Game::Audio for sounds, voices, music, volumes and switches, so that
 * calls to them link. Each body hands the function's own name to NOT_BUILT and, where a result is
 * due, ends in a value-initialised one, such as false, 0 or an empty string. No argument is read
 * and no state is kept from one call to the next, so these bodies ask for no order of calls.
 */
#include "audio/Audio.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

// Stands outside any namespace, hence the full name of the class.
REGISTER(Game::Audio)

auto Game::Audio::Initialize() -> void { NOT_BUILT("Initialize"); }

auto Game::Audio::CheckVoice(std::basic_string_view<char>) -> bool {
    NOT_BUILT("CheckVoice");
    return {};
}

// The string is returned by value, so the caller owns it, unlike the view that GetAudioTypeName
// returns.
auto Game::Audio::GetAudioNameFromAudioConfig(int) -> std::basic_string<char> {
    NOT_BUILT("GetAudioNameFromAudioConfig");
    return {};
}

// Braces value-initialise the Language; for an enum that is the value 0, whichever enumerator has
// it.
auto Game::Audio::GetGirlLanguage(int) -> Game::Audio::Language {
    NOT_BUILT("GetGirlLanguage");
    return {};
}

auto Game::Audio::SetGirlLanguage(int, Game::Audio::Language) -> void { NOT_BUILT("SetGirlLanguage"); }

// The id is an unsigned long, but AddDoppler and GetEventNameFromPlayingID take an unsigned int.
// Passing it on narrows it where long has 64 bits.
auto Game::Audio::PlaySound(int, const Engine::Ref<Engine::SceneObject>&) -> unsigned long {
    NOT_BUILT("PlaySound");
    return {};
}

// Shares its name and its NOT_BUILT text with the overload above; only the first argument, a
// number or a string, chooses between them.
auto Game::Audio::PlaySound(std::basic_string_view<char>, const Engine::Ref<Engine::SceneObject>&) -> unsigned long {
    NOT_BUILT("PlaySound");
    return {};
}

auto Game::Audio::PlayInWorld(std::basic_string_view<char>, Engine::Vec3) -> unsigned long {
    NOT_BUILT("PlayInWorld");
    return {};
}

// Differs from the overload above in taking an object instead of a name; both need a point.
auto Game::Audio::PlayInWorld(const Engine::Ref<Engine::SceneObject>&, Engine::Vec3) -> unsigned long {
    NOT_BUILT("PlayInWorld");
    return {};
}

// Answers false for each id, which fits the 0 that the Play functions here return.
auto Game::Audio::IsPlaying(unsigned long) -> bool {
    NOT_BUILT("IsPlaying");
    return {};
}

auto Game::Audio::StopSound(unsigned long, float) -> void { NOT_BUILT("StopSound"); }

auto Game::Audio::StopAllSound(bool) -> void { NOT_BUILT("StopAllSound"); }

auto Game::Audio::GetEventNameFromPlayingID(unsigned int) -> std::basic_string<char> {
    NOT_BUILT("GetEventNameFromPlayingID");
    return {};
}

auto Game::Audio::AddDoppler(unsigned int, float, float, float, float) -> void { NOT_BUILT("AddDoppler"); }

auto Game::Audio::RemoveDoppler(unsigned int) -> void { NOT_BUILT("RemoveDoppler"); }

auto Game::Audio::UnTrack(unsigned long) -> void { NOT_BUILT("UnTrack"); }

auto Game::Audio::PlayVoiceInner(std::basic_string_view<char>, const Engine::Ref<Engine::SceneObject>&)
    -> unsigned int {
    NOT_BUILT("PlayVoiceInner");
    return {};
}

// The number in front tells this overload from the one with two arguments.
auto Game::Audio::PlayVoice(int, std::basic_string_view<char>, const Engine::Ref<Engine::SceneObject>&)
    -> unsigned int {
    NOT_BUILT("PlayVoice");
    return {};
}

auto Game::Audio::PlayVoice(std::basic_string_view<char>, const Engine::Ref<Engine::SceneObject>&) -> unsigned int {
    NOT_BUILT("PlayVoice");
    return {};
}

// The state's type needs no qualifier, because names after "Game::Audio::" are looked up in the
// class and then in its namespace. In front of the function's name it would have to be qualified.
auto Game::Audio::PlayAudioFormPlayer(emPlayerAudioState, const Engine::Ref<Engine::SceneObject>&, int, int)
    -> unsigned long {
    NOT_BUILT("PlayAudioFormPlayer");
    return {};
}

auto Game::Audio::PlayAudioById(int, int) -> unsigned long {
    NOT_BUILT("PlayAudioById");
    return {};
}

auto Game::Audio::PlayAudio(emPlayerAudioState, int) -> unsigned long {
    NOT_BUILT("PlayAudio");
    return {};
}

auto Game::Audio::IsPlayingPlayerAudio() -> bool {
    NOT_BUILT("IsPlayingPlayerAudio");
    return {};
}

auto Game::Audio::LastPlayerAudioName() -> std::basic_string<char> {
    NOT_BUILT("LastPlayerAudioName");
    return {};
}

// This id is an unsigned int, the type that StopMusic takes, so it passes between them without
// narrowing.
auto Game::Audio::PlayMusic(int, const Engine::Ref<Engine::SceneObject>&) -> unsigned int {
    NOT_BUILT("PlayMusic");
    return {};
}

auto Game::Audio::PlayMusic(std::basic_string_view<char>, const Engine::Ref<Engine::SceneObject>&) -> unsigned int {
    NOT_BUILT("PlayMusic");
    return {};
}

auto Game::Audio::SeekMusicPosition(int, float) -> void { NOT_BUILT("SeekMusicPosition"); }

auto Game::Audio::StopMusic(unsigned int) -> void { NOT_BUILT("StopMusic"); }

// Stops by object and takes a further float, where the overload above has only an id.
auto Game::Audio::StopMusic(const Engine::Ref<Engine::SceneObject>&, float) -> void { NOT_BUILT("StopMusic"); }

auto Game::Audio::DestroyMusic(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("DestroyMusic"); }

auto Game::Audio::PauseMusic(const Engine::Ref<Engine::SceneObject>&, float) -> void { NOT_BUILT("PauseMusic"); }

auto Game::Audio::ResumeMusic(const Engine::Ref<Engine::SceneObject>&, float) -> void { NOT_BUILT("ResumeMusic"); }

// An empty list, so a loop over the result runs zero times and needs no check of its own.
auto Game::Audio::GetIsPlayingMusics() -> std::vector<std::basic_string<char>> {
    NOT_BUILT("GetIsPlayingMusics");
    return {};
}

auto Game::Audio::GetIsPlayingMusic() -> std::basic_string<char> {
    NOT_BUILT("GetIsPlayingMusic");
    return {};
}

// 0 stands here in place of an id, as in the functions that play.
auto Game::Audio::GetPlayingIdFromCurrentMusic() -> unsigned int {
    NOT_BUILT("GetPlayingIdFromCurrentMusic");
    return {};
}

// A default view has size 0 and a null data(), so it must not go to a function that expects a
// terminated string. Since a view owns nothing, any text returned here has to outlive the call, as
// a literal does.
auto Game::Audio::GetAudioTypeName(Game::Audio::TAudio) -> std::basic_string_view<char> {
    NOT_BUILT("GetAudioTypeName");
    return {};
}

auto Game::Audio::SetVolume(Game::Audio::TAudio, float, float) -> void { NOT_BUILT("SetVolume"); }

// Doesn't depend on SetVolume, which keeps nothing: after a volume of 0.5 is set, this still
// returns 0.
auto Game::Audio::GetVolume(Game::Audio::TAudio) -> float {
    NOT_BUILT("GetVolume");
    return {};
}

auto Game::Audio::SetParameter(std::basic_string_view<char>, float, unsigned int, float, Game::Audio::TParameter)
    -> bool {
    NOT_BUILT("SetParameter");
    return {};
}

// The result is a value-initialised SoundResult, so callers should compare it with a named value
// and not take it for a bool.
auto Game::Audio::SetSwitch(std::basic_string_view<char>, std::basic_string_view<char>,
                            const Engine::Ref<Engine::SceneObject>&) -> Engine::SoundResult {
    NOT_BUILT("SetSwitch");
    return {};
}

// Chosen when the third argument is a number instead of an object.
auto Game::Audio::SetSwitch(std::basic_string_view<char>, std::basic_string_view<char>, unsigned int)
    -> Engine::SoundResult {
    NOT_BUILT("SetSwitch");
    return {};
}

auto Game::Audio::SetState(std::basic_string_view<char>, std::basic_string_view<char>) -> Engine::SoundResult {
    NOT_BUILT("SetState");
    return {};
}

auto Game::Audio::SetLoginBGMusicState(int, int) -> void { NOT_BUILT("SetLoginBGMusicState"); }

auto Game::Audio::SetGirlState(int) -> void { NOT_BUILT("SetGirlState"); }

auto Game::Audio::SetUpdaterLoadingBGMState() -> void { NOT_BUILT("SetUpdaterLoadingBGMState"); }

auto Game::Audio::SetPromiseGirlState(int, PromiseBGMusicState) -> void { NOT_BUILT("SetPromiseGirlState"); }

auto Game::Audio::PlayMusicGrass() -> void { NOT_BUILT("PlayMusicGrass"); }

auto Game::Audio::PlayMusicBigGirl(int) -> void { NOT_BUILT("PlayMusicBigGirl"); }

auto Game::Audio::PlayMusicStageCompele(int) -> void { NOT_BUILT("PlayMusicStageCompele"); }

auto Game::Audio::PlayMusicStageInCompele(int) -> void { NOT_BUILT("PlayMusicStageInCompele"); }
