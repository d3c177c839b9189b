#include "game/config/settings/GameSetting.h"
#include "core/events/GameEvent.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/tween/Tween.h"
#include "game/account/Player.h"
#include "game/assets/Assets.h"
#include "game/audio/SoundManager.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/online/room/RoomPlayer.h"
#include "game/ui/animation/UI_Fade.h"
#include "game/utils/RunState.h"
#include <algorithm>

REGISTER(Game::FGameSetting, Game::GameSetting)

namespace Game {
namespace Store = Engine::Settings;

namespace {
constexpr int Custom = 4; // the preset whose parts the player sets one by one

std::string KeyOf(SettingOwner owner, std::string_view key) {
    const bool isDevices = owner == SettingOwner::Session || owner == SettingOwner::Device;
    return isDevices ? std::string(key) : GameSetting::GetKey(key);
}

// Whether there are speech bubbles is stored the other way round.
bool IsInverted(std::string_view key) { return key.starts_with("SettingBubble"); }

template <class T>
T Load(const std::string& key, T otherwise) {
    if constexpr (std::is_same_v<T, float>)
        return Store::GetFloat(key, otherwise);
    else if constexpr (std::is_same_v<T, bool>)
        return (Store::GetInt(key, otherwise != IsInverted(key)) > 0) != IsInverted(key);
    else
        return static_cast<T>(Store::GetInt(key, static_cast<int>(otherwise)));
}

template <class T>
void Save(const std::string& key, T value) {
    if constexpr (std::is_same_v<T, float>)
        Store::SetFloat(key, std::max(value, 0.0f));
    else if constexpr (std::is_same_v<T, bool>)
        Store::SetInt(key, value != IsInverted(key));
    else
        Store::SetInt(key, static_cast<int>(value));
}

std::string Item(std::string_view name) { return std::string("GameGraph_").append(name); }

// The screen comes back out of black when its quality changes.
void Fade() {
    if (!Assets::IsInit()) return; // the entry flow reads the settings before

    UI_Fade::Init();
    UI_Fade::Display(true);
    UI_Fade::UpdateColor(Engine::Color::Black);
    Engine::Tween::Run(Engine::Color::Black, Engine::Color::Black.WithAlpha(0), 0.5f, &UI_Fade::UpdateColor)
        .Ease(Engine::Ease::Linear)
        .RealTime()
        .OnComplete([] { UI_Fade::Display(false); });
}
} // namespace

std::shared_ptr<GameSetting> GameSetting::_instance;

GameSetting& GameSetting::Instance() {
    if (_instance) return *_instance;

    _instance = std::make_shared<GameSetting>();
    if (RunState::IsServerStart())
        _instance->SwitchOff();
    else
        _instance->ReadDevice();
    return *_instance;
}

void GameSetting::Destroy() { _instance.reset(); }

std::string GameSetting::GetKey(std::string_view name) {
    return Engine::Text::Format("{0}{1}", name, Player::me ? Player::me->id : 0);
}

void GameSetting::SwitchOff() {
    FGameSetting& s = _settings;
    s.GS_music = s.GS_sound = s.GS_vibrate = s.GS_girlvoice = false;
    s.GS_gamequality_Reflection = s.GS_gamequality_Shadow = s.GS_gamequality_PostProcess = false;
    s.GS_gamequality_Outline = s.GS_gamequality_HDR = false;
    s.GS_gamequality_MSAA = s.GS_gamequality_Effect = s.GS_gamequality_Resolution = 0;
}

void GameSetting::ReadDevice() {
    SetMusicSetting(true); // each start begins with sound
    SetSoundSetting(true);
    SetGirlVoice(true);
    Read(SettingOwner::Device);
    ApplySetting();
    SoundManager::OnMusicSettingChanged();
    SoundManager::OnSoundSettingChanged();
    SoundManager::OnVoiceSettingChanged();
}

void GameSetting::ReadSetting() {
    Read(SettingOwner::Player);
    ApplySetting();
}

void GameSetting::ApplySetting() {
    Read(SettingOwner::Preset);
    if (GameQualitySetting() != Custom) return;

#define QUALITY(Name, Type, first, otherwise)                                                                          \
    SetGameQualitySetting_##Name(Load<Type>(GetKey(Item(#Name) + "_Save"), otherwise));
    QUALITY_SETTINGS(QUALITY)
#undef QUALITY
}

// All are read before any is set, since aiming by itself and the fire toggle switch each other off.
void GameSetting::Read(SettingOwner owner) {
    FGameSetting read;
#define SETTING(Name, Type, field, first, whose, key, otherwise)                                                       \
    if (SettingOwner::whose == owner) read.field = Load<Type>(KeyOf(owner, key), otherwise);
    STORED_SETTINGS(SETTING)
#undef SETTING
#define SETTING(Name, Type, field, first, whose, ...)                                                                  \
    if (SettingOwner::whose == owner) Set##Name(read.field);
    STORED_SETTINGS(SETTING)
#undef SETTING
}

#define SETTING(Name, Type, field, first, whose, key, ...)                                                             \
    void GameSetting::Set##Name(Type value) {                                                                          \
        BeforeChange(&FGameSetting::field, value);                                                                     \
        _settings.field = value;                                                                                       \
        Save(KeyOf(SettingOwner::whose, key), value);                                                                  \
        if (SettingOwner::whose == SettingOwner::Preset)                                                               \
            GlobalEvent::dispatch(eEventName::OnGameQulitySettingChanged, {GameQualitySetting()});                     \
    }
STORED_SETTINGS(SETTING)
#undef SETTING

#define SETTING(Name, Type, field, ...)                                                                                \
    void GameSetting::Set##Name(Type value) { _settings.field = value; }
PASSING_SETTINGS(SETTING)
#undef SETTING

void GameSetting::BeforeChange(bool FGameSetting::*field, bool value) {
    if (field == &FGameSetting::GS_AutoAim && value && OnOffFire()) SetOnOffFire(false);
    if (field == &FGameSetting::GS_OnOffFire && value != OnOffFire()) UI_Fight::ClearOnOffFireState();
}

void GameSetting::BeforeChange(std::uint32_t FGameSetting::*field, std::uint32_t value) const {
    if (field != &FGameSetting::GS_AutoSkill) return;
    if (const auto player = Fight::GetLocalPlayer()) player->SetAutoSkill(value);
}

void GameSetting::BeforeChange(int FGameSetting::*field, int value) const {
    if (field == &FGameSetting::GS_gamequality && value != GameQualitySetting()) Fade();
}

std::uint32_t GameSetting::AutoFight() const { return GameMode::CanAutoFight ? _settings.GS_autoFight : 0; }

template <class T>
void GameSetting::SetQuality(T& field, T value, std::string_view item, eEventName event) {
    field = value;
    Store::SetInt(GetKey(Item(item)), value);
    if (GameQualitySetting() == Custom) Store::SetInt(GetKey(Item(item) + "_Save"), value);
    GlobalEvent::dispatch(event, {value});
}

#define QUALITY(Name, Type, ...)                                                                                       \
    void GameSetting::SetGameQualitySetting_##Name(Type value) {                                                       \
        SetQuality(_settings.GS_gamequality_##Name, value, #Name, eEventName::OnGameQulitySettingChanged_##Name);      \
    }
QUALITY_SETTINGS(QUALITY)
#undef QUALITY
} // namespace Game
