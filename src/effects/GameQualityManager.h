#pragma once
#include "engine/reflect/Describe.h"
#include <limits>

namespace Game {
// How expensively the game renders. The initial values hold until a level of quality is applied.
class GameQualityManager {
  public:
    DEFINE_NESTED_ENUM(QualityLevel, int, Low, Middle, High, Cinema, Custom)
    DEFINE_NESTED_ENUM(QualityEffect, int, LOW, MIDDLE, HIGH)

    static bool IsPerformancePriority() { return _configQualityLevel <= QualityLevel::Middle; }

    static bool IsEffectLow() { return _Effect == QualityEffect::LOW; }

    static bool IsEffectHD() { return _Effect == QualityEffect::HIGH; }

    // Returns 1 for the level Low, up to 5 for Custom.
    static int GetGraphicsSetting() { return static_cast<int>(_configQualityLevel) + 1; }

    // How many hit effects of one name, and how many floating texts, may show at once.
    static int ActiveHitEffectLimit() { return _activeHitEffectLimit; }

    static int ActiveFloatTextLimit() { return _activeFloatTextLimit; }

    static inline QualityLevel _configQualityLevel = QualityLevel::High;
    static inline QualityEffect _Effect = QualityEffect::HIGH;
    static inline bool _RealShadow = false;
    static inline bool _RealReflection = false;
    static inline int _activeHitEffectLimit = std::numeric_limits<int>::max();
    static inline int _activeFloatTextLimit = std::numeric_limits<int>::max();
};
} // namespace Game
