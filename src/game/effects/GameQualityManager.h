#pragma once
#include "engine/scene/Component.h"
#include <limits>
#include <vector>

namespace Engine {
class Value;
}

namespace Game {
// Decides how expensively the game renders. The level and its switches are static and may be read at any time. The one
// instance keeps them up to date from the player's settings and the kind of scene, and applies them to the engine.
class GameQualityManager : public Engine::Component {
  public:
    DEFINE_NESTED_ENUM(QualityLevel, int, Low, Middle, High, Cinema, Custom)
    DEFINE_NESTED_ENUM(QualitySH, int, SD, HD)
    DEFINE_NESTED_ENUM(QualityEffect, int, LOW, MIDDLE, HIGH)
    DEFINE_NESTED_ENUM(QualityMSAA, int, NONE, X2, X4)

    // The bits of _reflectionLevel.
    static constexpr int REFLECTIONLEVEL_ENABLE = 1;
    static constexpr int REFLECTIONLEVEL_FULLSIZE = 2;
    static constexpr int REFLECTIONLEVEL_EVERYTICK = 4;
    static constexpr int REFLECTIONLEVEL_EFFECT = 8;

    static constexpr int Unlimited = std::numeric_limits<int>::max();

    // These initial values hold until the manager applies a level.
    static inline QualityLevel _configQualityLevel = QualityLevel::High;
    static inline QualitySH _Resolution = QualitySH::HD; // SD lets battles run at two thirds of the screen's size
    static inline QualityEffect _Effect = QualityEffect::HIGH;
    static inline QualityMSAA _MSAA = QualityMSAA::X4;
    static inline QualitySH _FrameRate = QualitySH::HD; // 60 or 30 a second
    static inline bool _RealReflection = true;
    static inline bool _RealShadow = true;
    static inline bool _Post = true;
    static inline bool _Outline = true;
    static inline bool _HDR = true;
    static inline bool _DynamicBone = true;
    static inline int _reflectionLevel = 7;
    static inline int _activeEffectNumLimit = Unlimited;
    static inline int _activeHitEffectLimit = Unlimited;
    static inline int _activeFloatTextLimit = Unlimited;

    // Creates the manager, unless it exists. It survives scene changes.
    static void Intialize();
    static void Destroy();

    static QualityLevel _qualityLevel() { return _configQualityLevel; }

    static bool IsLowQuality() { return _configQualityLevel == QualityLevel::Low; }

    static bool IsMiddleQuality() { return _configQualityLevel == QualityLevel::Middle; }

    static bool IsHighQuality() { return _configQualityLevel == QualityLevel::High; }

    static bool IsCinemaQuality() { return _configQualityLevel == QualityLevel::Cinema; }

    static bool IsPerformancePriority() { return IsLowQuality() || IsMiddleQuality(); }

    // Returns 1 for the level Low, up to 5 for Custom.
    static int GetGraphicsSetting() { return static_cast<int>(_configQualityLevel) + 1; }

    static bool IsEffectLow() { return _Effect == QualityEffect::LOW; }

    static bool IsEffectMiddle() { return _Effect == QualityEffect::MIDDLE; }

    static bool IsEffectHD() { return _Effect == QualityEffect::HIGH; }

    static bool _PostProcess() { return _Post && IsCinemaQuality(); }

    // Returns true if hair and clothes may swing, which they never do in an online fight.
    static bool IsDynamicBoneEnable();

    // How many effects, hit effects of one name, and floating texts may show at once.
    static int ActiveEffectNumLimit() { return _activeEffectNumLimit; }

    static int ActiveHitEffectLimit() { return _activeHitEffectLimit; }

    static int ActiveFloatTextLimit() { return _activeFloatTextLimit; }

    static bool IsReflectionEnable() { return _reflectionLevel > 0; }

    static bool IsReflectionFullSize() { return _reflectionLevel & REFLECTIONLEVEL_FULLSIZE; }

    static bool IsReflectionEveryTick() { return _reflectionLevel & REFLECTIONLEVEL_EVERYTICK; }

    static bool IsReflectionEffect() { return _reflectionLevel & REFLECTIONLEVEL_EFFECT; }

    // These return the new _reflectionLevel.
    static int SetReflectionFullSize() { return _reflectionLevel |= REFLECTIONLEVEL_FULLSIZE; }

    static int SetReflectionHalfSize() { return _reflectionLevel &= ~REFLECTIONLEVEL_FULLSIZE; }

    static int SetReflectionEveryTick() { return _reflectionLevel |= REFLECTIONLEVEL_EVERYTICK; }

    static int SetReflectionSkipTick() { return _reflectionLevel &= ~REFLECTIONLEVEL_EVERYTICK; }

    // Switch the global shader keywords for battles, or for everything else.
    static void SetFightShaderVariables();
    static void SetUsualShaderVariables();

    // Listeners for Game::Events that light the scene with a muzzle flash.
    using Argument = const Engine::Value&;
    static void EnableFlashLight(Argument position, Argument color, Argument range, Argument);
    static void DisableFlashLight(Argument, Argument, Argument, Argument);

    // Kept for the scripts that call them.
    static bool CanSpawnEffect(std::string_view effName) { return true; }

    static void ShowSceneEffects() {}

    static void DisableRealShadow() {}

    static void DisableReflection() {}

    // Each sets the switches to a level's preset. They reach the engine with the next RefreshGameQuality.
    void SetLowQuality() { ApplyPreset(QualityLevel::Low); }

    void SetMiddleQuality() { ApplyPreset(QualityLevel::Middle); }

    void SetHighQuality() { ApplyPreset(QualityLevel::High); }

    void SetCinemaQuality() { ApplyPreset(QualityLevel::Cinema); }

    // Applies the current level's preset, if it has one, and then RefreshGameQuality.
    void SetConfigQuality();

    // Hands the switches to the engine and the cameras.
    void RefreshGameQuality();

    // Shrinks the screen to two thirds if the resolution switch or `force` says so, and it has at least 720 rows.
    void ReduceResolution(bool force);
    void ResetResolution();

    void Created() override;
    void Destroyed() override;

  private:
    using Arguments = const std::vector<Engine::Value>&;

    static void ApplyPreset(QualityLevel level);

    void Listen(bool listens);
    void SetUsualQuality();
    void SetFbQuality();
    void RefreshMainCamera(Engine::Camera& camera) const;
    void RefreshBloom(Engine::SceneObject& camera) const;
    Engine::Routine ChangeResolutionDelay(float delay);
    void ChangeResolution();

    // Handlers on the global event bus.
    template <auto* item>
    void SetItem(Arguments args);
    void SetLevel(Arguments args);
    void SetOnlineQuality(Arguments);
    void SetConditionPlayerEnterFb(Arguments);
    void SetConditionPlayerLeaveFb(Arguments);
    void SetConditionPlayerEnterCafe(Arguments);
    void SetConditionPlayerLeaveCafe(Arguments);
    void SetConditionPlayerEnterGacha(Arguments);
    void SetConditionPlayerLeaveGacha(Arguments);
    void SetConditionUILoadingUIClosed(Arguments args);

    int originalWidth = 0; // of the screen before it was reduced
    int originalHeight = 0;
    bool bInFb = false; // a battle level is running
    bool bInCafe = false;
    bool bInGacha = false;
    bool bNeedReduceResolution = false; // once the loading screen has closed
    bool bNeedResetResolution = false;
    bool isReduceResolution = false;

    DESCRIBE_CLASS(GameQualityManager, (Engine::Component));
};
} // namespace Game
