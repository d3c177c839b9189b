#pragma once
#include "core/events/EventName.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <string>

namespace Game {
// The player's choices, with what counts before anything is stored.
struct FGameSetting {
    // Sound
    bool GS_music = true;
    bool GS_sound = true;
    bool GS_girlvoice = true;
    bool GS_voiceChat = false;
    float GS_soundScale = 1;
    float GS_voiceScale = 1;
    float GS_audioScale = 1;

    // Stories
    bool GS_story = false; // they are skipped
    bool GS_storyAutoPlay = false;

    // Graphics
    int GS_gamequality = 1; // 0 low, 1 middle, 2 high, 3 cinema, 4 custom
    int GS_gamequality_Resolution = 1;
    int GS_gamequality_Effect = 1;
    int GS_gamequality_MSAA = 2;
    int GS_gamequality_FrameRate = 1;
    bool GS_gamequality_Reflection = true;
    bool GS_gamequality_Shadow = true;
    bool GS_gamequality_PostProcess = true;
    bool GS_gamequality_Outline = true;
    bool GS_gamequality_HDR = true;

    // Fights
    std::uint32_t GS_autoFight = 0; // a bit for each kind of level
    std::uint32_t GS_AutoSkill = 0; // a bit for each member of the squad
    bool GS_AutoAim = false;
    bool GS_autoAimMelee = true;
    bool GS_OnOffFire = false;
    bool GS_floatjoystick = false;
    bool GS_lockMoveJoy = true;
    bool GS_slipMoveSkill = false;
    bool GS_tankMode = false;
    bool GS_leftHandMode = false;

    // The rest
    bool GS_vibrate = true;
    bool GS_bubble = true;
    bool GS_OnOffLoadingWwise = true;
    bool GS_first = true;
    bool GS_moive = true;
    int GS_gamescreennum = 1;
    bool GS_boradcast = false;
    bool GS_camera = false;
    bool GS_microphone = false;
    bool GS_GunVC = true;

    DESCRIBE_CLASS(FGameSetting, ()) {
        MEMBERS(FGameSetting, GS_music, GS_sound, GS_vibrate, GS_soundScale, GS_voiceScale, GS_audioScale, GS_girlvoice,
                GS_voiceChat, GS_story, GS_storyAutoPlay, GS_bubble, GS_gamequality, GS_gamequality_Resolution,
                GS_gamequality_Effect, GS_gamequality_MSAA, GS_gamequality_FrameRate, GS_gamequality_Reflection,
                GS_gamequality_Shadow, GS_gamequality_PostProcess, GS_gamequality_Outline, GS_gamequality_HDR)
        MEMBERS(FGameSetting, GS_OnOffLoadingWwise, GS_first, GS_autoFight, GS_floatjoystick, GS_slipMoveSkill,
                GS_tankMode, GS_AutoSkill, GS_AutoAim, GS_OnOffFire, GS_autoAimMelee, GS_moive, GS_lockMoveJoy,
                GS_leftHandMode, GS_boradcast, GS_camera, GS_microphone, GS_gamescreennum, GS_GunVC)
    }
};

// The player's settings. Setting one stores it at once, for the device or for the player who is logged in, and tells
// those whom it concerns. A room server stores nothing, and has all sounds and extras switched off.
//
//     if (GameSetting::Instance().VibrateSetting()) …
//     GameSetting::Instance().SetVibrateSetting(false);
class GameSetting : public std::enable_shared_from_this<GameSetting> {
  public:
    // The first call reads the device's settings.
    static GameSetting& Instance();

    static void Init() { Instance(); }

    static void Destroy();

    // Reads the player's settings; the login calls it.
    void ReadSetting();
    // Reads the player's graphics settings alone.
    void ApplySetting();

    FGameSetting& Settings() { return _settings; }

    // Returns the key under which a setting of the player is stored. That of nobody ends in 0.
    static std::string GetKey(std::string_view name);

    bool CanFlush = true;         // only scripts use it
    bool isAutoAimForced = false; // by the open screen, whatever the player has stored

#define SETTING(Type, Name, field)                                                                                     \
    Type Name() const { return _settings.field; }                                                                      \
    void Set##Name(Type value);

    // ---- Settings of the device

    SETTING(bool, MusicSetting, GS_music)
    SETTING(bool, SoundSetting, GS_sound)
    SETTING(bool, GirlVoice, GS_girlvoice)
    SETTING(bool, VoiceChatSetting, GS_voiceChat)
    SETTING(bool, VibrateSetting, GS_vibrate)
    SETTING(float, SoundScale, GS_soundScale)
    SETTING(float, VoiceScale, GS_voiceScale)
    SETTING(float, AudioScale, GS_audioScale)
    SETTING(bool, OnOffLoadingWwise, GS_OnOffLoadingWwise)
    SETTING(bool, FirstOpen, GS_first)
    SETTING(bool, FloatJoystick, GS_floatjoystick)
    SETTING(bool, SlipMoveSkill, GS_slipMoveSkill)
    SETTING(bool, TankMode, GS_tankMode)

    // ---- Settings of the player

    SETTING(bool, StorySetting, GS_story)
    SETTING(bool, StoryIsAutoPlay, GS_storyAutoPlay)
    SETTING(bool, BubbleSetting, GS_bubble)
    SETTING(std::uint32_t, AutoSkill, GS_AutoSkill)
    SETTING(bool, AutoAimForUI, GS_AutoAim)
    SETTING(bool, OnOffFire, GS_OnOffFire) // the fire button stays pressed; excludes aiming by itself
    SETTING(int, GameQualitySetting, GS_gamequality)
    SETTING(int, GameQualitySetting_Resolution, GS_gamequality_Resolution)
    SETTING(int, GameQualitySetting_Effect, GS_gamequality_Effect)
    SETTING(int, GameQualitySetting_MSAA, GS_gamequality_MSAA)
    SETTING(int, GameQualitySetting_FrameRate, GS_gamequality_FrameRate)
    SETTING(bool, GameQualitySetting_Reflection, GS_gamequality_Reflection)
    SETTING(bool, GameQualitySetting_Shadow, GS_gamequality_Shadow)
    SETTING(bool, GameQualitySetting_PostProcess, GS_gamequality_PostProcess)
    SETTING(bool, GameQualitySetting_Outline, GS_gamequality_Outline)
    SETTING(bool, GameQualitySetting_HDR, GS_gamequality_HDR)
    // Returns 0 in levels that don't allow it.
    std::uint32_t AutoFight() const;
    void SetAutoFight(std::uint32_t value);

    bool AutoAim() const { return isAutoAimForced || (_settings.GS_AutoAim && !_settings.GS_OnOffFire); }

    void SetAutoAim(bool value) { SetAutoAimForUI(value); }

#undef SETTING

    // ---- Settings that are forgotten when the program ends

#define SETTING(Type, Name, field)                                                                                     \
    Type Name() const { return _settings.field; }                                                                      \
    void Set##Name(Type value) { _settings.field = value; }
    SETTING(bool, MoiveSetting, GS_moive)
    SETTING(int, GameScreenNumSetting, GS_gamescreennum)
    SETTING(bool, AutoAimMelee, GS_autoAimMelee)
    SETTING(bool, LockMoveJoy, GS_lockMoveJoy)
    SETTING(bool, LeftHandMode, GS_leftHandMode)
    SETTING(bool, UseBroadcast, GS_boradcast)
    SETTING(bool, UseGunVC, GS_GunVC)
    SETTING(bool, UseCamera, GS_camera)
    SETTING(bool, UseMicrophone, GS_microphone)
#undef SETTING

    DESCRIBE_CLASS(GameSetting, ()) {
        MEMBERS(GameSetting, CanFlush, ReadSetting, ApplySetting, Destroy, GetKey)
        d.Property("Instance", &GameSetting::Instance);
        d.Property("Settings", &GameSetting::Settings);
#define SETTING(Class, Name) d.Property(#Name, &Class::Name, &Class::Set##Name);
        ENGINE_FOR_EACH(SETTING, GameSetting, MusicSetting, SoundSetting, GirlVoice, VoiceChatSetting, VibrateSetting,
                        SoundScale, VoiceScale, AudioScale, OnOffLoadingWwise, FirstOpen, FloatJoystick, SlipMoveSkill,
                        TankMode, StorySetting, StoryIsAutoPlay, BubbleSetting, AutoSkill, AutoAimForUI, AutoAim,
                        OnOffFire, AutoFight)
        ENGINE_FOR_EACH(SETTING, GameSetting, GameQualitySetting, GameQualitySetting_Resolution,
                        GameQualitySetting_Effect, GameQualitySetting_MSAA, GameQualitySetting_FrameRate,
                        GameQualitySetting_Reflection, GameQualitySetting_Shadow, GameQualitySetting_PostProcess,
                        GameQualitySetting_Outline, GameQualitySetting_HDR, MoiveSetting, GameScreenNumSetting,
                        AutoAimMelee, LockMoveJoy, LeftHandMode, UseBroadcast, UseGunVC, UseCamera, UseMicrophone)
#undef SETTING
    }

  private:
    void ReadDevice();
    void SwitchOff(); // on a room server
    template <class T>
    void SetQuality(T& field, T value, std::string_view item, eEventName event);

    static std::shared_ptr<GameSetting> _instance; // shared with the scripts that keep it beyond Destroy
    FGameSetting _settings;
};
} // namespace Game
