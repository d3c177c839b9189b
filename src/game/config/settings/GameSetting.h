#pragma once
#include "core/events/EventName.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <string>

namespace Game {
// Whose a stored setting is, and when it is read.
enum class SettingOwner {
    Session, // the device's, but each start begins anew
    Device,
    Player,
    Preset, // the player's, and read with the graphics
};

// clang-format off
// All settings, a row each. The stored ones: what scripts call it, its type, its field and that field's first value,
// whose it is, its key, and what is read when nothing is stored.
#define STORED_SETTINGS(ROW)                                                                                           \
    ROW(MusicSetting,       bool,          GS_music,             true,  Session, "GameMusic",      true)               \
    ROW(SoundSetting,       bool,          GS_sound,             true,  Session, "GameSound",      true)               \
    ROW(GirlVoice,          bool,          GS_girlvoice,         true,  Session, "PlayerVoice",    true)               \
    ROW(VoiceChatSetting,   bool,          GS_voiceChat,         false, Session, "ChatVoice",      false)              \
    ROW(VibrateSetting,     bool,          GS_vibrate,           true,  Device,  "GameVibrate",    true)               \
    ROW(SoundScale,         float,         GS_soundScale,        1,     Device,  "GameSoundScale", 1)                  \
    ROW(VoiceScale,         float,         GS_voiceScale,        1,     Device,  "GameVoiceScale", 1)                  \
    ROW(AudioScale,         float,         GS_audioScale,        1,     Device,  "GameAudioScale", 1)                  \
    ROW(OnOffLoadingWwise,  bool,          GS_OnOffLoadingWwise, true,  Device,  "LoadingWwise",   false)              \
    ROW(FirstOpen,          bool,          GS_first,             true,  Device,  "FirstOpen",      true)               \
    ROW(FloatJoystick,      bool,          GS_floatjoystick,     false, Device,  "FloatJoystick",  false)              \
    ROW(SlipMoveSkill,      bool,          GS_slipMoveSkill,     false, Device,  "SlipMoveSkill",  false)              \
    ROW(TankMode,           bool,          GS_tankMode,          false, Device,  "TankMode",       false)              \
    ROW(StorySetting,       bool,          GS_story,             false, Player,  "Story",          true)               \
    ROW(StoryIsAutoPlay,    bool,          GS_storyAutoPlay,     false, Player,  "AutoPlay",       false)              \
    ROW(AutoFightForUI,     std::uint32_t, GS_autoFight,         0,     Player,  "AutoFight",      0)                  \
    ROW(AutoSkill,          std::uint32_t, GS_AutoSkill,         0,     Player,  "GS_AutoSkill",   7)                  \
    ROW(AutoAimForUI,       bool,          GS_AutoAim,           false, Player,  "GS_AutoAim",     false)              \
    ROW(OnOffFire,          bool,          GS_OnOffFire,         false, Player,  "GS_OnOffFire",   false)              \
    ROW(BubbleSetting,      bool,          GS_bubble,            true,  Player,  "SettingBubble",  true)               \
    ROW(GameQualitySetting, int,           GS_gamequality,       1,     Preset,  "GameGraph",      1)

// The parts of the graphics, each the player's: its name and type, its field's first value, and what is read when
// nothing is stored. Its key is "GameGraph_" and the name. What belongs to the custom preset is stored once more.
#define QUALITY_SETTINGS(ROW)                                                                                          \
    ROW(Resolution,  int,  1,    1)                                                                                    \
    ROW(Effect,      int,  1,    1)                                                                                    \
    ROW(MSAA,        int,  2,    2)                                                                                    \
    ROW(FrameRate,   int,  1,    0)                                                                                    \
    ROW(Reflection,  bool, true, true)                                                                                 \
    ROW(Shadow,      bool, true, true)                                                                                 \
    ROW(PostProcess, bool, true, false)                                                                                \
    ROW(Outline,     bool, true, true)                                                                                 \
    ROW(HDR,         bool, true, true)

// What is forgotten when the program ends.
#define PASSING_SETTINGS(ROW)                                                                                          \
    ROW(MoiveSetting,         bool, GS_moive,         true)                                                            \
    ROW(GameScreenNumSetting, int,  GS_gamescreennum, 1)                                                               \
    ROW(AutoAimMelee,         bool, GS_autoAimMelee,  true)                                                            \
    ROW(LockMoveJoy,          bool, GS_lockMoveJoy,   true)                                                            \
    ROW(LeftHandMode,         bool, GS_leftHandMode,  false)                                                           \
    ROW(UseBroadcast,         bool, GS_boradcast,     false)                                                           \
    ROW(UseGunVC,             bool, GS_GunVC,         true)                                                            \
    ROW(UseCamera,            bool, GS_camera,        false)                                                           \
    ROW(UseMicrophone,        bool, GS_microphone,    false)

// clang-format on

// The player's choices.
struct FGameSetting {
#define FIELD(Name, Type, field, first, ...) Type field = first;
#define QUALITY(Name, Type, first, ...) Type GS_gamequality_##Name = first;
    STORED_SETTINGS(FIELD)
    QUALITY_SETTINGS(QUALITY)
    PASSING_SETTINGS(FIELD)
#undef FIELD
#undef QUALITY

    DESCRIBE_CLASS(FGameSetting, ()) {
#define FIELD(Name, Type, field, ...) d.Member(#field, &FGameSetting::field);
#define QUALITY(Name, ...) d.Member("GS_gamequality_" #Name, &FGameSetting::GS_gamequality_##Name);
        STORED_SETTINGS(FIELD)
        QUALITY_SETTINGS(QUALITY)
        PASSING_SETTINGS(FIELD)
#undef FIELD
#undef QUALITY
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

// bool VibrateSetting() const and void SetVibrateSetting(bool), and so on for each row above.
#define SETTING(Name, Type, field, ...)                                                                                \
    Type Name() const { return _settings.field; }                                                                      \
    void Set##Name(Type value);
#define QUALITY(Name, Type, ...)                                                                                       \
    Type GameQualitySetting_##Name() const { return _settings.GS_gamequality_##Name; }                                 \
    void SetGameQualitySetting_##Name(Type value);
    STORED_SETTINGS(SETTING)
    QUALITY_SETTINGS(QUALITY)
    PASSING_SETTINGS(SETTING)
#undef SETTING
#undef QUALITY

    // Returns 0 in levels that don't allow it.
    std::uint32_t AutoFight() const;

    void SetAutoFight(std::uint32_t value) { SetAutoFightForUI(value); }

    bool AutoAim() const { return isAutoAimForced || (_settings.GS_AutoAim && !_settings.GS_OnOffFire); }

    void SetAutoAim(bool value) { SetAutoAimForUI(value); }

    DESCRIBE_CLASS(GameSetting, ()) {
        MEMBERS(GameSetting, CanFlush, ReadSetting, ApplySetting, Destroy, GetKey)
        d.Property("Instance", &GameSetting::Instance);
        d.Property("Settings", &GameSetting::Settings);
#define SETTING(Name, ...) d.Property(#Name, &GameSetting::Name, &GameSetting::Set##Name);
#define QUALITY(Name, ...) SETTING(GameQualitySetting_##Name)
        STORED_SETTINGS(SETTING)
        QUALITY_SETTINGS(QUALITY)
        PASSING_SETTINGS(SETTING)
        SETTING(AutoFight)
        SETTING(AutoAim)
#undef SETTING
#undef QUALITY
    }

  private:
    void ReadDevice();
    void SwitchOff(); // on a room server
    void Read(SettingOwner owner);
    template <class T>
    void SetQuality(T& field, T value, std::string_view item, eEventName event);

    // What a setting changes besides itself.
    void BeforeChange(bool FGameSetting::*field, bool value);
    void BeforeChange(std::uint32_t FGameSetting::*field, std::uint32_t value) const;
    void BeforeChange(int FGameSetting::*field, int value) const;

    void BeforeChange(float FGameSetting::*, float) const {}

    static std::shared_ptr<GameSetting> _instance; // shared with the scripts that keep it beyond Destroy
    FGameSetting _settings;
};
} // namespace Game
