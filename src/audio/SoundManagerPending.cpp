/*
 * Defines the members of Game::SoundManager: posting events, loading banks, playing music, and
 * setting volumes, switches and languages. Each body gives its own name to NOT_BUILT, and those
 * with a result then return a value-initialised one; sound_object throws instead, since it must
 * return a reference. The functions don't call each other and share no state here, so a bank
 * loaded or a volume set leaves no trace for a later call.
 */
#include "audio/SoundManager.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::SoundManager::Initialize() -> void { NOT_BUILT("Initialize"); }

auto Game::SoundManager::FixRecordJson() -> void { NOT_BUILT("FixRecordJson"); }

auto Game::SoundManager::LoadConfig() -> void { NOT_BUILT("LoadConfig"); }

auto Game::SoundManager::CheckAndInitEventBankInfo() -> void { NOT_BUILT("CheckAndInitEventBankInfo"); }

auto Game::SoundManager::Clear() -> void { NOT_BUILT("Clear"); }

// The three overloads are told apart by their types: a name or a number comes first, an object or
// a point second. All return an unsigned int, here 0.
auto Game::SoundManager::PostEvent(std::basic_string_view<char>, const Engine::Ref<Engine::SceneObject>&)
    -> unsigned int {
    NOT_BUILT("PostEvent");
    return {};
}

auto Game::SoundManager::PostEvent(unsigned int, const Engine::Ref<Engine::SceneObject>&) -> unsigned int {
    NOT_BUILT("PostEvent");
    return {};
}

auto Game::SoundManager::PostEvent(std::basic_string_view<char>, Engine::Vec3) -> unsigned int {
    NOT_BUILT("PostEvent");
    return {};
}

auto Game::SoundManager::PostEventFindAkObject(std::basic_string_view<char>, unsigned int) -> unsigned int {
    NOT_BUILT("PostEventFindAkObject");
    return {};
}

// False for each id, also for the 0 that PostEvent returns.
auto Game::SoundManager::IsPlaying(unsigned int) -> bool {
    NOT_BUILT("IsPlaying");
    return {};
}

// Maps one unsigned int to another, so the compiler can't notice when an event's id and a playing
// id are mixed up.
auto Game::SoundManager::GetEventIDFromPlayingID(unsigned int) -> unsigned int {
    NOT_BUILT("GetEventIDFromPlayingID");
    return {};
}

auto Game::SoundManager::GetEventNameFromPlayingID(unsigned int) -> std::basic_string<char> {
    NOT_BUILT("GetEventNameFromPlayingID");
    return {};
}

// The reference is empty, so check it before use.
auto Game::SoundManager::GetAkGameObjectByPlayingID(unsigned int) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetAkGameObjectByPlayingID");
    return {};
}

// The second parameter is an int here but a float in PauseAudio and ResumeAudio. A fraction passed
// here is cut off: 0.5 becomes 0.
auto Game::SoundManager::StopPlayingID(unsigned int, int, Engine::FadeCurve) -> void { NOT_BUILT("StopPlayingID"); }

auto Game::SoundManager::PauseAudio(unsigned int, float) -> void { NOT_BUILT("PauseAudio"); }

auto Game::SoundManager::ResumeAudio(unsigned int, float) -> void { NOT_BUILT("ResumeAudio"); }

// The overload for names; the one above takes a playing id.
auto Game::SoundManager::PauseAudio(std::basic_string_view<char>, float) -> void { NOT_BUILT("PauseAudio"); }

auto Game::SoundManager::ResumeAudio(std::basic_string_view<char>, float) -> void { NOT_BUILT("ResumeAudio"); }

auto Game::SoundManager::SeekAudioPosition(std::basic_string_view<char>, float) -> void {
    NOT_BUILT("SeekAudioPosition");
}

// The two bools stand side by side, so swapping them by mistake still compiles.
auto Game::SoundManager::ExecuteActionOnAllEvent(Engine::SoundAction, bool, bool, float) -> void {
    NOT_BUILT("ExecuteActionOnAllEvent");
}

auto Game::SoundManager::PausePlayingAudios(bool) -> void { NOT_BUILT("PausePlayingAudios"); }

auto Game::SoundManager::ResumePlayingAudios(bool) -> void { NOT_BUILT("ResumePlayingAudios"); }

auto Game::SoundManager::StopAll(bool, float) -> void { NOT_BUILT("StopAll"); }

auto Game::SoundManager::AddDoppler(unsigned int, float, float, float, float) -> void { NOT_BUILT("AddDoppler"); }

auto Game::SoundManager::RemoveDoppler(unsigned int) -> void { NOT_BUILT("RemoveDoppler"); }

// Each callback gets its last argument by non-const reference and can hand data back by writing
// into it; the first also returns a bool. Both are taken by value, so a caller may move them in.
auto Game::SoundManager::SetAudioInputCallbacks(Engine::Callback<bool(unsigned int, int, std::vector<float>&)>,
                                                Engine::Callback<void(unsigned int, Engine::Sound::Format&)>) -> void {
    NOT_BUILT("SetAudioInputCallbacks");
}

auto Game::SoundManager::GetBankNameFromEvent(std::basic_string_view<char>) -> std::basic_string<char> {
    NOT_BUILT("GetBankNameFromEvent");
    return {};
}

// A new list for each call, which the caller may change freely.
auto Game::SoundManager::GetAllEvents() -> std::vector<std::basic_string<char>> {
    NOT_BUILT("GetAllEvents");
    return {};
}

auto Game::SoundManager::IsValidEvent(std::basic_string_view<char>) -> bool {
    NOT_BUILT("IsValidEvent");
    return {};
}

// The callback comes by reference, so it must be copied if it is to be kept beyond the call. This
// body doesn't invoke it.
auto Game::SoundManager::LoadBank(std::basic_string_view<char>, bool, const Engine::Callback<void()>&) -> void {
    NOT_BUILT("LoadBank");
}

auto Game::SoundManager::IsLoadBankInBankManager(std::basic_string_view<char>) -> bool {
    NOT_BUILT("IsLoadBankInBankManager");
    return {};
}

auto Game::SoundManager::UnloadBank(std::basic_string_view<char>, bool) -> void { NOT_BUILT("UnloadBank"); }

auto Game::SoundManager::UnloadAllBanks() -> void { NOT_BUILT("UnloadAllBanks"); }

auto Game::SoundManager::UnloadIdleBanks() -> void { NOT_BUILT("UnloadIdleBanks"); }

auto Game::SoundManager::AddDelayUnload(std::basic_string_view<char>) -> void { NOT_BUILT("AddDelayUnload"); }

// The only unload function here that returns something: a float, in this body 0.
auto Game::SoundManager::UnloadDueBanks() -> float {
    NOT_BUILT("UnloadDueBanks");
    return {};
}

auto Game::SoundManager::LogDelayUnload(std::basic_string_view<char>, bool, std::basic_string_view<char>) -> void {
    NOT_BUILT("LogDelayUnload");
}

auto Game::SoundManager::PrepareBank(Engine::Sound::Preparation, const Engine::SoundName&) -> Engine::SoundResult {
    NOT_BUILT("PrepareBank");
    return {};
}

// The span only views the names. They belong to the caller and must stay alive during the call,
// and an empty span is allowed.
auto Game::SoundManager::PrepareEvent(Engine::Sound::Preparation, std::span<const Engine::SoundName>)
    -> Engine::SoundResult {
    NOT_BUILT("PrepareEvent");
    return {};
}

auto Game::SoundManager::UnprepareEvent(std::basic_string_view<char>) -> Engine::SoundResult {
    NOT_BUILT("UnprepareEvent");
    return {};
}

auto Game::SoundManager::ClearPreparedEvents() -> Engine::SoundResult {
    NOT_BUILT("ClearPreparedEvents");
    return {};
}

// Takes the object by value, so it holds a reference of its own while it runs; PostEvent borrows
// the caller's.
auto Game::SoundManager::PlayPrepareEvent(std::basic_string_view<char>, Engine::Ref<Engine::SceneObject>)
    -> unsigned int {
    NOT_BUILT("PlayPrepareEvent");
    return {};
}

auto Game::SoundManager::PlayMusic(std::basic_string_view<char>, Engine::Ref<Engine::SceneObject>, bool)
    -> unsigned int {
    NOT_BUILT("PlayMusic");
    return {};
}

auto Game::SoundManager::StopMusic(unsigned int, float) -> void { NOT_BUILT("StopMusic"); }

// For an object instead of a single id. PauseMusic and ResumeMusic come in the same two forms.
auto Game::SoundManager::StopMusic(const Engine::Ref<Engine::SceneObject>&, float) -> void { NOT_BUILT("StopMusic"); }

auto Game::SoundManager::PauseMusic(unsigned int, float) -> void { NOT_BUILT("PauseMusic"); }

auto Game::SoundManager::PauseMusic(const Engine::Ref<Engine::SceneObject>&, float) -> void { NOT_BUILT("PauseMusic"); }

auto Game::SoundManager::ResumeMusic(unsigned int, float) -> void { NOT_BUILT("ResumeMusic"); }

auto Game::SoundManager::ResumeMusic(const Engine::Ref<Engine::SceneObject>&, float) -> void {
    NOT_BUILT("ResumeMusic");
}

auto Game::SoundManager::GetIsPlayingMusicEvents() -> std::vector<std::basic_string<char>> {
    NOT_BUILT("GetIsPlayingMusicEvents");
    return {};
}

// Several ids may be returned, so the result is a list; empty means that there is none to go
// through.
auto Game::SoundManager::GetPlayingIdsFromMusic() -> std::vector<unsigned int> {
    NOT_BUILT("GetPlayingIdsFromMusic");
    return {};
}

auto Game::SoundManager::SetCurrentMusicRTPC(std::basic_string_view<char>, float, float) -> void {
    NOT_BUILT("SetCurrentMusicRTPC");
}

// Takes a SoundName where SetRTPCValue takes a string view, and a playing id to say which sound is
// meant.
auto Game::SoundManager::SetRTPCValueByPlayingID(const Engine::SoundName&, float, unsigned int, int)
    -> Engine::SoundResult {
    NOT_BUILT("SetRTPCValueByPlayingID");
    return {};
}

auto Game::SoundManager::SetSwitch(std::basic_string_view<char>, std::basic_string_view<char>,
                                   const Engine::Ref<Engine::SceneObject>&) -> Engine::SoundResult {
    NOT_BUILT("SetSwitch");
    return {};
}

// The last argument decides between the overloads: a number leads here, an object to the one
// above.
auto Game::SoundManager::SetSwitch(std::basic_string_view<char>, std::basic_string_view<char>, unsigned int)
    -> Engine::SoundResult {
    NOT_BUILT("SetSwitch");
    return {};
}

auto Game::SoundManager::SetState(std::basic_string_view<char>, std::basic_string_view<char>) -> Engine::SoundResult {
    NOT_BUILT("SetState");
    return {};
}

// The volume is chosen by a string, where Audio::SetVolume has an enumerated type. A misspelt name
// therefore still compiles.
auto Game::SoundManager::SetVolume(std::basic_string_view<char>, float, float, Engine::FadeCurve) -> void {
    NOT_BUILT("SetVolume");
}

// Returns 0 whatever was given to SetVolume.
auto Game::SoundManager::GetVolume(std::basic_string_view<char>) -> float {
    NOT_BUILT("GetVolume");
    return {};
}

auto Game::SoundManager::SetRTPCValue(std::basic_string_view<char>, float, float, Engine::FadeCurve)
    -> Engine::SoundResult {
    NOT_BUILT("SetRTPCValue");
    return {};
}

auto Game::SoundManager::GetRTPCValue(std::basic_string_view<char>) -> float {
    NOT_BUILT("GetRTPCValue");
    return {};
}

// Used as a factor, the 0 returned here silences what it scales: 0.8 times 0 is 0. The same goes
// for the three scales below.
auto Game::SoundManager::GetScale(std::basic_string_view<char>) -> float {
    NOT_BUILT("GetScale");
    return {};
}

auto Game::SoundManager::GetSoundScale() -> float {
    NOT_BUILT("GetSoundScale");
    return {};
}

auto Game::SoundManager::GetAudioScale() -> float {
    NOT_BUILT("GetAudioScale");
    return {};
}

auto Game::SoundManager::GetVoiceScale() -> float {
    NOT_BUILT("GetVoiceScale");
    return {};
}

// Returns a bool, here false whether the flag passed was true or false.
auto Game::SoundManager::SetOnOff(std::basic_string_view<char>, bool, float) -> bool {
    NOT_BUILT("SetOnOff");
    return {};
}

auto Game::SoundManager::SetOnAllSound(bool, float) -> void { NOT_BUILT("SetOnAllSound"); }

auto Game::SoundManager::OnMusicSettingChanged() -> void { NOT_BUILT("OnMusicSettingChanged"); }

auto Game::SoundManager::OnSoundSettingChanged() -> void { NOT_BUILT("OnSoundSettingChanged"); }

auto Game::SoundManager::OnVoiceSettingChanged() -> void { NOT_BUILT("OnVoiceSettingChanged"); }

auto Game::SoundManager::ResumeAllSound() -> void { NOT_BUILT("ResumeAllSound"); }

// False, and the language passed isn't kept, so GetCurrentLanguage doesn't reflect it.
auto Game::SoundManager::SetCurrentLanguage(Game::SoundManager::Language) -> bool {
    NOT_BUILT("SetCurrentLanguage");
    return {};
}

// A value-initialised Language; for an enum that is the value 0.
auto Game::SoundManager::GetCurrentLanguage() -> Game::SoundManager::Language {
    NOT_BUILT("GetCurrentLanguage");
    return {};
}

auto Game::SoundManager::IsLanguageBank(std::basic_string_view<char>) -> bool {
    NOT_BUILT("IsLanguageBank");
    return {};
}

// A reference has to bind to a real object, so empty braces can't serve as the result here. The
// throw ends the function instead, as running off its end would be undefined behaviour. A caller
// that wants to go on has to catch std::logic_error.
auto Game::SoundManager::sound_object() -> Game::SoundObject& {
    NOT_BUILT("sound_object");
    throw std::logic_error("Game::SoundManager::sound_object is not built");
}

auto Game::SoundManager::IsOn() -> bool {
    NOT_BUILT("IsOn");
    return {};
}

// The pointer is null here, so test it before looking up a bank. The mapping is const and can't be
// changed through it.
auto Game::SoundManager::BankMap() -> const Game::AkEventToBankMapping* {
    NOT_BUILT("BankMap");
    return {};
}

// Takes both an object and a point, which covers the two kinds of target that PostEvent has. The
// optional keeps "no point" apart from a point at the origin, which a plain Vec3 couldn't do.
auto Game::SoundManager::Post(std::basic_string_view<char>, const Engine::Ref<Engine::SceneObject>&,
                              std::optional<Engine::Vec3>) -> unsigned int {
    NOT_BUILT("Post");
    return {};
}

// Returns a list because one object may have several pieces of music; here it is empty.
auto Game::SoundManager::GetMusicIdsFromTransform(const Engine::Ref<Engine::SceneObject>&)
    -> std::vector<unsigned int> {
    NOT_BUILT("GetMusicIdsFromTransform");
    return {};
}

// Takes one object and returns another, so the result needn't be the one passed in; here it is an
// empty reference.
auto Game::SoundManager::MusicTarget(const Engine::Ref<Engine::SceneObject>&) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("MusicTarget");
    return {};
}
