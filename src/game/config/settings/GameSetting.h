#pragma once
#include "core/events/EventName.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <string>

namespace Game {
// The player's choices, with what counts before anything is stored.
struct FGameSetting {
    bool GS_music = true, GS_sound = true, GS_vibrate = true;
    float GS_soundScale = 1, GS_voiceScale = 1, GS_audioScale = 1;
    bool GS_girlvoice = true, GS_voiceChat = false;
    bool GS_story = false; // stories are skipped
    bool GS_storyAutoPlay = false, GS_bubble = true;
    int GS_gamequality = 1; // 0 low, 1 middle, 2 high, 3 cinema, 4 custom
    int GS_gamequality_Resolution = 1, GS_gamequality_Effect = 1, GS_gamequality_MSAA = 2;
    int GS_gamequality_FrameRate = 1;
    bool GS_gamequality_Reflection = true, GS_gamequality_Shadow = true, GS_gamequality_PostProcess = true;
    bool GS_gamequality_Outline = true, GS_gamequality_HDR = true;
    bool GS_OnOffLoadingWwise = true, GS_first = true;
    std::uint32_t GS_autoFight = 0; // a bit for each kind of level
    bool GS_floatjoystick = false, GS_slipMoveSkill = false, GS_tankMode = false;
    std::uint32_t GS_AutoSkill = 0; // a bit for each member of the squad
    bool GS_AutoAim = false, GS_OnOffFire = false, GS_autoAimMelee = true, GS_moive = true, GS_lockMoveJoy = true;
    bool GS_leftHandMode = false, GS_boradcast = false, GS_camera = false, GS_microphone = false;
    int GS_gamescreennum = 1;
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
    static GameSetting& Instance(); // reads the device's settings first, unless that is done

    static void Init() { Instance(); }

    void ReadSetting();  // those of the player, after each login
    void ApplySetting(); // of these, the graphics
    static void Destroy();

    FGameSetting& Settings() { return _settings; }

    static std::string GetKey(std::string_view name); // of the player, or of nobody: "Story0"

    void WriteSettingLog() {}

    bool CanFlush = true;         // of the scripts
    bool isAutoAimForced = false; // by the open screen, whatever the player has stored

#define SETTING(Type, Name, field)                                                                                     \
    Type Name() const { return _settings.field; }                                                                      \
    void Set##Name(Type value);
    // Of the device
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
    // Of the player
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
    std::uint32_t AutoFight() const; // 0 in levels that don't allow it
    void SetAutoFight(std::uint32_t value);

    bool AutoAim() const { return isAutoAimForced || (_settings.GS_AutoAim && !_settings.GS_OnOffFire); }

    void SetAutoAim(bool value) { SetAutoAimForUI(value); }

#undef SETTING
    // Until the program ends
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
