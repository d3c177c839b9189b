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
    SetVibrateSetting(Store::GetInt("GameVibrate", 1) == 1);
    SetSoundScale(Store::GetFloat("GameSoundScale", 1));
    SetVoiceScale(Store::GetFloat("GameVoiceScale", 1));
    SetAudioScale(Store::GetFloat("GameAudioScale", 1));
    SetOnOffLoadingWwise(Store::GetInt("LoadingWwise", 0) > 0);
    SetFirstOpen(Store::GetInt("FirstOpen", 1) > 0);
    SetFloatJoystick(Store::GetInt("FloatJoystick", 0) > 0);
    SetSlipMoveSkill(Store::GetInt("SlipMoveSkill", 0) == 1);
    SetTankMode(Store::GetInt("TankMode", 0) == 1);
    ApplySetting();
    SoundManager::OnMusicSettingChanged();
    SoundManager::OnSoundSettingChanged();
    SoundManager::OnVoiceSettingChanged();
}

void GameSetting::ReadSetting() {
    // All are read before any is set, since aiming by itself and the fire toggle switch each other off.
    const auto stored = [](std::string_view name, int otherwise) { return Store::GetInt(GetKey(name), otherwise); };
    const int story = stored("Story", 1);
    const int autoPlay = stored("AutoPlay", 0);
    const int autoFight = stored("AutoFight", 0);
    const int autoSkill = stored("GS_AutoSkill", 7);
    const int autoAim = stored("GS_AutoAim", 0);
    const int onOffFire = stored("GS_OnOffFire", 0);
    const int bubble = stored("SettingBubble", 0);

    SetStorySetting(story > 0);
    SetStoryIsAutoPlay(autoPlay > 0);
    SetAutoFight(autoFight);
    SetAutoSkill(autoSkill);
    SetAutoAim(autoAim == 1);
    SetOnOffFire(onOffFire == 1);
    SetBubbleSetting(bubble == 0);
    ApplySetting();
}

void GameSetting::ApplySetting() {
    SetGameQualitySetting(Store::GetInt(GetKey("GameGraph"), 1));
    if (GameQualitySetting() != Custom) return;

    const auto saved = [](std::string_view item, int otherwise) {
        return Store::GetInt(GetKey(Item(item) + "_Save"), otherwise);
    };
    SetGameQualitySetting_Resolution(saved("Resolution", 1));
    SetGameQualitySetting_Effect(saved("Effect", 1));
    SetGameQualitySetting_MSAA(saved("MSAA", 2));
    SetGameQualitySetting_FrameRate(saved("FrameRate", 0));
    SetGameQualitySetting_Reflection(saved("Reflection", 1) > 0);
    SetGameQualitySetting_Shadow(saved("Shadow", 1) > 0);
    SetGameQualitySetting_PostProcess(saved("PostProcess", 0) > 0);
    SetGameQualitySetting_Outline(saved("Outline", 1) > 0);
    SetGameQualitySetting_HDR(saved("HDR", 1) > 0);
}

void GameSetting::SetMusicSetting(bool value) { Store::SetInt("GameMusic", _settings.GS_music = value); }

void GameSetting::SetSoundSetting(bool value) { Store::SetInt("GameSound", _settings.GS_sound = value); }

void GameSetting::SetGirlVoice(bool value) { Store::SetInt("PlayerVoice", _settings.GS_girlvoice = value); }

void GameSetting::SetVoiceChatSetting(bool value) { Store::SetInt("ChatVoice", _settings.GS_voiceChat = value); }

void GameSetting::SetVibrateSetting(bool value) { Store::SetInt("GameVibrate", _settings.GS_vibrate = value); }

void GameSetting::SetSoundScale(float value) {
    Store::SetFloat("GameSoundScale", std::max(_settings.GS_soundScale = value, 0.0f));
}

void GameSetting::SetVoiceScale(float value) {
    Store::SetFloat("GameVoiceScale", std::max(_settings.GS_voiceScale = value, 0.0f));
}

void GameSetting::SetAudioScale(float value) {
    Store::SetFloat("GameAudioScale", std::max(_settings.GS_audioScale = value, 0.0f));
}

void GameSetting::SetOnOffLoadingWwise(bool value) {
    Store::SetInt("LoadingWwise", _settings.GS_OnOffLoadingWwise = value);
}

void GameSetting::SetFirstOpen(bool value) { Store::SetInt("FirstOpen", _settings.GS_first = value); }

void GameSetting::SetFloatJoystick(bool value) { Store::SetInt("FloatJoystick", _settings.GS_floatjoystick = value); }

void GameSetting::SetSlipMoveSkill(bool value) { Store::SetInt("SlipMoveSkill", _settings.GS_slipMoveSkill = value); }

void GameSetting::SetTankMode(bool value) { Store::SetInt("TankMode", _settings.GS_tankMode = value); }

void GameSetting::SetStorySetting(bool value) { Store::SetInt(GetKey("Story"), _settings.GS_story = value); }

void GameSetting::SetStoryIsAutoPlay(bool value) {
    Store::SetInt(GetKey("AutoPlay"), _settings.GS_storyAutoPlay = value);
}

void GameSetting::SetBubbleSetting(bool value) {
    _settings.GS_bubble = value;
    Store::SetInt(GetKey("SettingBubble"), !value); // stored the other way round
}

std::uint32_t GameSetting::AutoFight() const { return GameMode::CanAutoFight ? _settings.GS_autoFight : 0; }

void GameSetting::SetAutoFight(std::uint32_t value) {
    Store::SetInt(GetKey("AutoFight"), static_cast<int>(_settings.GS_autoFight = value));
}

void GameSetting::SetAutoSkill(std::uint32_t value) {
    Store::SetInt(GetKey("GS_AutoSkill"), static_cast<int>(_settings.GS_AutoSkill = value));
    if (const auto player = Fight::GetLocalPlayer()) player->SetAutoSkill(value);
}

void GameSetting::SetAutoAimForUI(bool value) {
    if (value && OnOffFire()) SetOnOffFire(false);
    Store::SetInt(GetKey("GS_AutoAim"), _settings.GS_AutoAim = value);
}

void GameSetting::SetOnOffFire(bool value) {
    if (value != OnOffFire()) UI_Fight::ClearOnOffFireState();
    Store::SetInt(GetKey("GS_OnOffFire"), _settings.GS_OnOffFire = value);
}

void GameSetting::SetGameQualitySetting(int value) {
    if (value != GameQualitySetting()) Fade();
    Store::SetInt(GetKey("GameGraph"), _settings.GS_gamequality = value);
    GlobalEvent::dispatch(eEventName::OnGameQulitySettingChanged, {value});
}

template <class T>
void GameSetting::SetQuality(T& field, T value, std::string_view item, eEventName event) {
    field = value;
    Store::SetInt(GetKey(Item(item)), value);
    if (GameQualitySetting() == Custom) Store::SetInt(GetKey(Item(item) + "_Save"), value);
    GlobalEvent::dispatch(event, {value});
}

#define QUALITY(Type, Name)                                                                                            \
    void GameSetting::SetGameQualitySetting_##Name(Type value) {                                                       \
        SetQuality(_settings.GS_gamequality_##Name, value, #Name, eEventName::OnGameQulitySettingChanged_##Name);      \
    }
QUALITY(int, Resolution)
QUALITY(int, Effect)
QUALITY(int, MSAA)
QUALITY(int, FrameRate)
QUALITY(bool, Reflection)
QUALITY(bool, Shadow)
QUALITY(bool, PostProcess)
QUALITY(bool, Outline)
QUALITY(bool, HDR)
#undef QUALITY
} // namespace Game
