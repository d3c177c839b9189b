/*
 * Turns table ids, voice keys and game situations into sound event names and hands these to
 * SoundManager, with the player's settings able to turn most plays into a 0. Initialize has to run
 * before any lookup by id or key, as it fills the dictionaries they read. A play by numeric id
 * also records the row's fade-out under the new playing id, and StopSound or StopMusic takes that
 * record out again. Girls' lines share one slot that holds the line which may not be interrupted.
 * The music of particular screens is chosen by setting state groups, not by starting events.
 */
#include "game/audio/Audio.h"
#include "core/Logger.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/account/Player.h"
#include "game/audio/AudioPlayer.h"
#include "game/audio/SoundManager.h"
#include "game/audio/VoiceAsset.h"
#include "game/config/FeatureManage.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/GameSetting.h"
#include "game/config/settings/Localization.h"
#include "game/utils/RunState.h"

using namespace Engine;

namespace Game {
// Describes the members by name for reflection. Overloads share a name and are picked by the
// signature given to Overload. A function pointer carries no default arguments, so those of the
// header have to be repeated here, and the two must be kept in step.
template <class Reader>
void Audio::DescribeMembers(Reader& d) {
    using Name = std::string_view;
    using Object = const ObjectPtr&;
    using Id = std::uint32_t;
    const auto noOwner = Defaults(nullptr);

    MEMBERS(Audio, Initialize, CheckVoice, GetAudioNameFromAudioConfig, GetGirlLanguage, SetGirlLanguage, IsPlaying,
            GetEventNameFromPlayingID, AddDoppler, RemoveDoppler, UnTrack, PlayAudioById, PlayAudio,
            IsPlayingPlayerAudio, LastPlayerAudioName, SeekMusicPosition, GetIsPlayingMusics, GetIsPlayingMusic,
            GetPlayingIdFromCurrentMusic, GetVolume, SetState, SetLoginBGMusicState, SetGirlState,
            SetUpdaterLoadingBGMState, SetPromiseGirlState)
    d.Member("GetIsPlayingsMusics", &Audio::GetIsPlayingMusics);
    // This and the member above are second names for functions that MEMBERS already lists; either
    // name reaches the same function.
    d.Member("GetIsLastPlayingMusics", &Audio::GetIsPlayingMusic);

    d.Member("PlaySound", Overload<PlayingId(int, Object)>(&Audio::PlaySound), noOwner);
    d.Member("PlaySound", Overload<PlayingId(Name, Object)>(&Audio::PlaySound), noOwner);
    d.Member("PlayInWorld", Overload<PlayingId(Name, Vec3)>(&Audio::PlayInWorld));
    d.Member("PlayInWorld", Overload<PlayingId(Object, Vec3)>(&Audio::PlayInWorld));
    d.Member("StopSound", &Audio::StopSound, Defaults(0.0f));
    d.Member("StopAllSound", &Audio::StopAllSound, Defaults(false));

    d.Member("PlayVoiceInner", &Audio::PlayVoiceInner, noOwner);
    d.Member("PlayVoice", Overload<Id(Name, Object)>(&Audio::PlayVoice), noOwner);
    d.Member("PlayVoice", Overload<Id(int, Name, Object)>(&Audio::PlayVoice), noOwner);
    d.Member("PlayAudioFormPlayer", &Audio::PlayAudioFormPlayer, Defaults(1));

    d.Member("PlayMusic", Overload<Id(int, Object)>(&Audio::PlayMusic), noOwner);
    d.Member("PlayMusic", Overload<Id(Name, Object)>(&Audio::PlayMusic), noOwner);
    d.Member("StopMusic", Overload<void(Id)>(&Audio::StopMusic));
    d.Member("StopMusic", Overload<void(Object, float)>(&Audio::StopMusic));
    d.Member("DestroyMusic", &Audio::DestroyMusic, noOwner);
    MEMBERS(Audio, PauseMusic, ResumeMusic)

    d.Member("SetVolume", &Audio::SetVolume, Defaults(0.0f));
    d.Member("SetParameter", &Audio::SetParameter, Defaults(TParameter::RTPC));
    d.Member("SetSwitch", Overload<SoundResult(Name, Name, Object)>(&Audio::SetSwitch));
    d.Member("SetSwitch", Overload<SoundResult(Name, Name, Id)>(&Audio::SetSwitch));
}

REGISTER(Audio, Audio::Language, Audio::TAudio, Audio::TParameter, emPlayerAudioState, PromiseBGMusicState)

namespace {
constexpr float MusicFadeSeconds = 1; // of music that wasn't started by its id
constexpr float StopAllFadeSeconds = 0.5f;

SimpleDictionary<int, AudioInfo> allAudio;
SimpleDictionary<std::string, AudioInfo> allVoice;
SimpleDictionary<int, Audio::Language> girlLanguage;
SimpleDictionary<Audio::PlayingId, Ref<AudioPlayer>> allPlayer;
OrderedMap<std::string, std::string> japaneseVoiceNames; // by the Chinese ones
Ref<AudioPlayer> defaultPlayer;

SimpleDictionary<std::uint32_t, float> recordedFades; // by playing id, of what was started by its sound id
// 0 when no line bars the next one. The id stays here after its line has ended, so it counts only
// while that sound still plays.
Audio::PlayingId uninterruptibleLine = 0;
std::optional<std::string> lastPlayerAudioName;

// Loses nothing for ids that came from SoundManager, since those are 32 bits wide and were merely
// widened.
std::uint32_t Narrow(Audio::PlayingId id) { return static_cast<std::uint32_t>(id); }

// Ids of sounds that have ended by themselves are dropped now and then, so that the record doesn't grow for ever.
std::uint32_t Record(std::uint32_t playingId, const AudioInfo& row) {
    // This is the size at which a clean-up is tried, not a hard limit: if all 256 recorded sounds
    // still play, none is dropped and the next one makes 257.
    constexpr int maxRecords = 256;
    if (recordedFades.Count() >= maxRecords) {
        std::vector<std::uint32_t> ended;
        // The ended ids are collected first and removed in a second loop, so that the dictionary
        // isn't changed while it is being walked.
        for (const auto& [id, fade] : recordedFades)
            if (!SoundManager::IsPlaying(id)) ended.push_back(id);
        for (const std::uint32_t id : ended) recordedFades.Remove(id);
    }

    // An id of 0 means that nothing was started, so there is no fade to keep.
    if (playingId != 0) recordedFades.Add(playingId, row.fadeOut);
    return playingId;
}

// Gives nullopt for an id without a record, which is not the same as a recorded fade of 0: with
// value_or, the 0 is kept and the caller's own fade is ignored. A record serves one stop only.
std::optional<float> TakeRecordedFade(std::uint32_t playingId) {
    const float* recorded = recordedFades.Find(playingId);
    if (!recorded) return std::nullopt;
    // Copied before the removal, because `recorded` points at the entry that is about to go.
    const float fade = *recorded;
    recordedFades.Remove(playingId);
    return fade;
}

} // namespace

void Audio::Initialize() {
    // On a server the tables stay empty, so plays by id or key find no row and return 0.
    if (RunState::IsServer()) return;
    // The check keeps a repeated call from creating a second proxy object; the tables below are
    // read again each time.
    if (!defaultPlayer) {
        defaultPlayer = Scene::New("AudioProxy")->Add<AudioPlayer>();
        defaultPlayer->followCamera = true;
        Scene::Survive(defaultPlayer->Object());
    }

    allAudio.Clear();
    // Only the path comes from the file. The other fields of the row, the fade-out among them,
    // keep the defaults of AudioInfo. A key that isn't a number is logged and skipped, so one bad
    // row doesn't cost the others.
    for (const auto& [key, eventName] : VoiceAsset::LoadFile(VoiceAsset::AudioPath)) {
        if (const auto id = Text::Try<int>(key))
            allAudio.Add(*id, {.path = eventName});
        else
            Logger::Error("Id:{0}", key);
    }

    allVoice.Clear();
    for (const auto& [key, eventName] : VoiceAsset::LoadFile(VoiceAsset::VoicePath))
        allVoice.Add(key, {.path = eventName});

    allPlayer.Clear();
    girlLanguage.Clear();
    japaneseVoiceNames = FileAudioInfoReader::LoadFile();
}

bool Audio::CheckVoice(std::string_view key) { return allVoice.ContainsKey(key); }

std::optional<std::string> Audio::GetAudioNameFromAudioConfig(int audioId) {
    const AudioInfo* row = allAudio.Find(audioId);
    return row ? std::optional(row->path) : std::nullopt;
}

Audio::Language Audio::GetGirlLanguage(int girl) {
    const Language* chosen = girlLanguage.Find(girl);
    return chosen ? *chosen : Language::Chinese;
}

void Audio::SetGirlLanguage(int girl, Language type) {
    girlLanguage.Add(girl, type);
    Settings::SetInt("girl_language_" + std::to_string(girl), static_cast<int>(type));
}

// Sound effects

Audio::PlayingId Audio::PlaySound(int key, const ObjectPtr& owner) {
    // The overload by path does the playing and checks the sound setting. If that is off it
    // returns 0, and Record then stores nothing. Sounds started directly by path never pass
    // through Record, so StopSound uses the caller's fade for them.
    const AudioInfo* row = allAudio.Find(key);
    return row ? Record(Narrow(PlaySound(row->path, owner)), *row) : 0;
}

Audio::PlayingId Audio::PlaySound(std::string_view path, const ObjectPtr& owner) {
    return GameSetting::Instance().SoundSetting() ? SoundManager::PostEvent(path, owner) : 0;
}

Audio::PlayingId Audio::PlayInWorld(std::string_view path, Vec3 position) {
    return SoundManager::PostEvent(path, position);
}

Audio::PlayingId Audio::PlayInWorld(const ObjectPtr& sound, Vec3) {
    // The error is logged only when a prefab was given and sounds are on, which is when the caller
    // would expect to hear something. The result is 0 either way.
    if (sound && GameSetting::Instance().SoundSetting()) Logger::Error("~~~~~~~~~~~~~~~~~PlayInWorld");
    return 0;
}

bool Audio::IsPlaying(PlayingId id) { return SoundManager::IsPlaying(Narrow(id)); }

void Audio::StopSound(PlayingId id, float paramFade) {
    // The recorded fade wins over the parameter. With 0.5 on record and 0.3 passed in, the sound
    // fades over 0.5 seconds; the record is then gone, so a second call with the same id would use
    // its own 0.3. A fade of 0 or less is passed on as 0.
    const float fade = TakeRecordedFade(Narrow(id)).value_or(paramFade);
    SoundManager::StopPlayingID(Narrow(id), fade > 0 ? SoundManager::Milliseconds(fade) : 0);
}

void Audio::StopAllSound(bool isContainBGM) {
    SoundManager::StopAll(isContainBGM, StopAllFadeSeconds);
    // The whole record is emptied, whatever isContainBGM says. A later StopMusic for an id
    // recorded before this falls back to MusicFadeSeconds.
    recordedFades.Clear();
}

std::string Audio::GetEventNameFromPlayingID(std::uint32_t playingId) {
    return SoundManager::GetEventNameFromPlayingID(playingId);
}

void Audio::AddDoppler(std::uint32_t playingId, float emitterFactor, float listenerFactor, float speedOfSound,
                       float dopplerFactor) {
    // SoundManager takes the speed of sound and the Doppler factor first, then the emitter and
    // listener factors. All four are floats, so the compiler wouldn't notice a swap.
    SoundManager::AddDoppler(playingId, speedOfSound, dopplerFactor, emitterFactor, listenerFactor);
}

void Audio::RemoveDoppler(std::uint32_t playingId) { SoundManager::RemoveDoppler(playingId); }

void Audio::UnTrack(PlayingId id) { allPlayer.Remove(id); }

// Voices

std::uint32_t Audio::PlayVoiceInner(std::string_view soundName, const ObjectPtr& owner) {
    // Both PlayVoice overloads end here, so the voice setting is checked in one place. Lines from
    // PlayAudioFormPlayer don't come this way: they go through PlaySound and obey the sound
    // setting.
    return GameSetting::Instance().GirlVoice() ? SoundManager::PostEvent(soundName, owner) : 0;
}

// The girl's id is ignored; the path alone decides what plays.
std::uint32_t Audio::PlayVoice(int, std::string_view path, const ObjectPtr& owner) {
    return PlayVoiceInner(path, owner);
}

std::uint32_t Audio::PlayVoice(std::string_view key, const ObjectPtr& owner) {
    const AudioInfo* row = allVoice.Find(key);
    return row ? PlayVoiceInner(row->path, owner) : 0;
}

Audio::PlayingId Audio::PlayAudioFormPlayer(emPlayerAudioState state, const ObjectPtr& iTarget, int curGirlIdx,
                                            int playerNum) {
    if (RunState::IsServer()) return 0;
    const int girl = curGirlIdx < 0 ? Player::CurrGirlIndex() : curGirlIdx;
    bool canInterrupted = false;
    // Yields the line and, through the last argument, whether later lines may cut in on it.
    const std::string line = FeatureManage::GetPlayerAudio(static_cast<int>(state), girl, playerNum, canInterrupted);
    // Only a line stored as uninterruptible blocks a new one. The line has been drawn by then, but
    // a blocked call leaves lastPlayerAudioName as it was.
    if (line.empty() || IsPlayingPlayerAudio()) return 0;

    // Set before the sound is posted, so it names the chosen line even if PlaySound returns 0
    // because sounds are off.
    lastPlayerAudioName = line;
    const PlayingId id = PlaySound(line, iTarget);
    // An interruptible line empties the slot, so the next call isn't held up by it.
    uninterruptibleLine = canInterrupted ? 0 : id;
    return id;
}

Audio::PlayingId Audio::PlayAudioById(int state, int curGirlIdx) {
    return PlayAudio(static_cast<emPlayerAudioState>(state), curGirlIdx);
}

Audio::PlayingId Audio::PlayAudio(emPlayerAudioState state, int curGirlIdx) {
    return PlayAudioFormPlayer(state, nullptr, curGirlIdx);
}

bool Audio::IsPlayingPlayerAudio() { return IsPlaying(uninterruptibleLine); }

std::optional<std::string> Audio::LastPlayerAudioName() { return lastPlayerAudioName; }

// Music

std::uint32_t Audio::PlayMusic(int key, const ObjectPtr& owner) {
    // Recorded like a sound effect, so that StopMusic by playing id fades the music as its row
    // says. Music started by event name has no record and gets MusicFadeSeconds.
    const AudioInfo* row = allAudio.Find(key);
    return row ? Record(PlayMusic(row->path, owner), *row) : 0;
}

std::uint32_t Audio::PlayMusic(std::string_view eventName, const ObjectPtr& owner) {
    if (!GameSetting::Instance().MusicSetting()) return 0;
    return SoundManager::PlayMusic(eventName, owner, /*isCloseSameFollow=*/true);
}

void Audio::SeekMusicPosition(int key, float time) {
    const AudioInfo* row = allAudio.Find(key);
    // Seeks by event name and not by playing id, so callers need only the table key. An unknown
    // key is ignored.
    if (row && GameSetting::Instance().MusicSetting()) SoundManager::SeekAudioPosition(row->path, time);
}

void Audio::StopMusic(std::uint32_t playingId) {
    SoundManager::StopMusic(playingId, TakeRecordedFade(playingId).value_or(MusicFadeSeconds));
}

void Audio::StopMusic(const ObjectPtr& owner, float fadeOutTime) { SoundManager::StopMusic(owner, fadeOutTime); }

void Audio::DestroyMusic(const ObjectPtr& owner) { SoundManager::StopMusic(owner, MusicFadeSeconds); }

void Audio::PauseMusic(const ObjectPtr& owner, float fadeTime) { SoundManager::PauseMusic(owner, fadeTime); }

void Audio::ResumeMusic(const ObjectPtr& owner, float fadeTime) { SoundManager::ResumeMusic(owner, fadeTime); }

std::vector<std::string> Audio::GetIsPlayingMusics() { return SoundManager::GetIsPlayingMusicEvents(); }

std::optional<std::string> Audio::GetIsPlayingMusic() {
    const std::uint32_t music = GetPlayingIdFromCurrentMusic();
    return music ? std::optional(GetEventNameFromPlayingID(music)) : std::nullopt;
}

std::uint32_t Audio::GetPlayingIdFromCurrentMusic() {
    const std::vector<std::uint32_t> ids = SoundManager::GetPlayingIdsFromMusic();
    return ids.empty() ? 0 : ids.front();
}

// Mixing

std::string_view Audio::GetAudioTypeName(TAudio audioType) {
    switch (audioType) {
    case TAudio::Music:
        return SoundManager::MusicRTPC;
    case TAudio::Sound:
        return SoundManager::SoundRTPC;
    case TAudio::Voice:
        return SoundManager::VoiceRTPC;
    }
    // Reached only by a value that is none of the enumerators; SetVolume and GetVolume would then
    // pass on an empty name.
    return "";
}

void Audio::SetVolume(TAudio audioType, float volume, float fadeTime) {
    SoundManager::SetVolume(GetAudioTypeName(audioType), volume, fadeTime, FadeCurve::Exp3);
}

float Audio::GetVolume(TAudio audioType) { return SoundManager::GetVolume(GetAudioTypeName(audioType)); }

bool Audio::SetParameter(std::string_view parameterName, float val, std::uint32_t playingId, float durTime,
                         TParameter paramType) {
    if (paramType != TParameter::RTPC) return false;
    // Times in this class are in seconds, while SoundManager takes this fade in milliseconds.
    const int fade = SoundManager::Milliseconds(durTime);
    return SoundManager::SetRTPCValueByPlayingID(parameterName, val, playingId, fade) == SoundResult::Success;
}

SoundResult Audio::SetSwitch(std::string_view group, std::string_view state, const ObjectPtr& object) {
    return SoundManager::SetSwitch(group, state, object);
}

SoundResult Audio::SetSwitch(std::string_view group, std::string_view state, std::uint32_t playingId) {
    return SoundManager::SetSwitch(group, state, playingId);
}

SoundResult Audio::SetState(std::string_view group, std::string_view state) {
    const SoundResult result = SoundManager::SetState(group, state);
    Logger::Info("Audio.SetState({0},{1})={2}", group, state, result);
    return result;
}

// The music of particular screens

static int ServerOfLanguage(LangType language) {
    // The result is an index into the `servers` array of SetLoginBGMusicState: 2 is "Japan", 3 is
    // "Korea", and 0, for all other languages, is "China". Reordering that array means changing
    // these numbers too.
    switch (language) {
    case LangType::zh_TC:
    case LangType::ja_JP:
    case LangType::en_US:
        return 2;
    case LangType::ko_KR:
        return 3;
    default:
        return 0;
    }
}

void Audio::SetLoginBGMusicState(int serverId, int girlId) {
    constexpr std::string_view servers[] = {"China", "Germany", "Japan", "Korea"};
    constexpr int maxMainGirlId = 300;
    if (serverId < 0) serverId = ServerOfLanguage(Localization::GetLang());
    if (girlId < 0) {
        // Only a main girl from 0 to 300 is used as she is. Any other becomes 0, for which
        // SetGirlState chooses "Loading". An id passed in by the caller isn't limited this way.
        const int mainGirl = Player::MainGirlId();
        girlId = mainGirl >= 0 && mainGirl <= maxMainGirlId ? mainGirl : 0;
    }

    // Ids past the end wrap round: 5 % 4 is 1, "Germany". std::size is unsigned, so a negative id
    // would first turn into a huge number; replacing negative ids above rules that out.
    SetState("Server", servers[serverId % std::size(servers)]);
    SetGirlState(girlId);
}

// The names that the sound project uses stand in config.txt.
std::string Audio::GirlStateName(int girlId) {
    // The id is padded to two digits in the state name but not in the config key: girl 7 gives
    // "Girl_07_" and looks up "7", while 201 stays "201" in both.
    return Text::Format("Girl_{0:D2}_{1}", girlId, Configure::Get("GirlSoundNames", std::to_string(girlId)));
}

// Girls 1 to 16 and 201 to 204 have a theme. Ids above those take the guests' themes and the loading theme in turn.
void Audio::SetGirlState(int girlId) {
    constexpr int lastGirl = 16;
    constexpr int firstGuest = 201;
    constexpr int guests = 4;
    if (girlId < firstGuest) {
        // Takes in 0, negative ids and the gap from 17 to 200, all of which get "Loading".
        SetState("Girl", girlId >= 1 && girlId <= lastGirl ? GirlStateName(girlId) : "Loading");
        return;
    }

    // The cycle is five long, four guests and one turn of "Loading". Id 201 gives 0 and 204 gives
    // 3, which are guests; 205 gives 4, which is "Loading"; 206 gives 0 and starts again with the
    // theme of 201.
    const int guest = (girlId - firstGuest) % (guests + 1);
    const std::string state = guest < guests ? GirlStateName(firstGuest + guest) : "Loading";
    Logger::Info("girlid={0}, girlstate={1}", girlId, state);
    SetState("Girl", state);
}

void Audio::SetUpdaterLoadingBGMState() {
    const LangType language = Localization::GetLang();
    // For other languages the state "Girl" is left as it was.
    if (language == LangType::ja_JP || language == LangType::en_US) SetState("Girl", "Loading");
}

void Audio::SetPromiseGirlState(int girlId, PromiseBGMusicState musicState) {
    // At most one of these tests holds. The value NULL matches none, so it leaves all the states
    // alone.
    if (musicState == PromiseBGMusicState::Grass) PlayMusicGrass();
    if (musicState == PromiseBGMusicState::BigGirl) PlayMusicBigGirl(girlId);
    if (musicState == PromiseBGMusicState::StageCompele) PlayMusicStageCompele(girlId);
    if (musicState == PromiseBGMusicState::StageInCompele) PlayMusicStageInCompele(girlId);
}

void Audio::PlayMusicGrass() { SetState("Oath_State", "Grass_Stars"); }

// Also the first step of both stage variants. It closes "Oath_UI", so they have to open it after
// this call and not before.
void Audio::PlayMusicBigGirl(int girlId) {
    SetState("Oath_State", "Girl_UI");
    SetGirlState(girlId);
    SetState("Oath_UI", "Close");
}

void Audio::PlayMusicStageCompele(int girlId) {
    PlayMusicBigGirl(girlId);
    SetState("Oath_UI", "Open");
    SetState("Oath_Rate", "Complete");
}

void Audio::PlayMusicStageInCompele(int girlId) {
    PlayMusicBigGirl(girlId);
    SetState("Oath_UI", "Open");
    SetState("Oath_Rate", "Incomplete");
}
} // namespace Game
