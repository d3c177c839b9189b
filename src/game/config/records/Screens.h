/*
 * Declares the rows of small tables for screen layout, boss colours, loading tips and assets
 * looked up by id. Each struct holds one row, and its DESCRIBE line hands the type, its bases in
 * parentheses and its own fields to reflection. A new field has to be added to that line too, or
 * reflection does not know it. Numbers start at 0 and texts empty, so a fresh row has defined
 * values before anything fills it.
 */
#pragma once
#include "engine/reflect/Describe.h"
#include <string>

// UIBgOffset.txt
struct UIBgAdaptationUIBgoffset {
    std::string BgPath, offset;
    DESCRIBE(UIBgAdaptationUIBgoffset, (), BgPath, offset)
};

namespace Game {
// Skill/BossHpColor.txt
struct HUD_HpHpColor {
    int layer = 0;
    std::string colorPath, borderPath;
    DESCRIBE(HUD_HpHpColor, (), layer, colorPath, borderPath)
};

// UISafeArea.txt by deviceModel
struct ModifyUISafePosScreenAndSafePos {
    int fullScreenWidth = 0, fullScreenHeight = 0, safeAreaWidth = 0, safeAreaHeight = 0;
    std::string UIOffset;
    DESCRIBE(ModifyUISafePosScreenAndSafePos, (), fullScreenWidth, fullScreenHeight, safeAreaWidth, safeAreaHeight,
             UIOffset)
};

// Load/LoadingTipsEvent.txt
struct LoadingTipsEvent {
    std::string Key;
    int TypeId = 0;
    std::string StartEvent, EndEvent;
    int SceneId = 0;
    std::string SceneType;
    // May be a fraction, while the weight of a type in LoadingTipsTypeWeight is a whole number.
    float Weight = 0;
    DESCRIBE(LoadingTipsEvent, (), Key, TypeId, StartEvent, EndEvent, SceneId, SceneType, Weight)
};

// Load/TipsTypeWeight.txt
struct LoadingTipsTypeWeight {
    int Type = 0, Weight = 0;
    DESCRIBE(LoadingTipsTypeWeight, (), Type, Weight)
};

// Adds no columns; it gives the base's row a type of its own.
struct WwiseResLoadingLoadingTipsEvent : LoadingTipsEvent {
    // No field is listed because the base named in the parentheses describes them all.
    DESCRIBE(WwiseResLoadingLoadingTipsEvent, (LoadingTipsEvent))
};

struct WwiseResLoadingTipsTypeWeight : LoadingTipsTypeWeight {
    DESCRIBE(WwiseResLoadingTipsTypeWeight, (LoadingTipsTypeWeight))
};

// GSetting/GImages.txt by Id
struct GSettingImageData {
    int Id = 0, Type = 0;
    std::string Path;
    DESCRIBE(GSettingImageData, (), Id, Type, Path)
};

// GSetting/GPrefabs.txt by Id
struct GSettingPrefabData {
    int Id = 0;
    std::string Path;
    float Scale = 0;
    std::string Type;
    DESCRIBE(GSettingPrefabData, (), Id, Path, Scale, Type)
};

// GSetting/GString.txt by Id
struct GSettingStringData {
    int Id = 0;
    std::string Value, Type;
    DESCRIBE(GSettingStringData, (), Id, Value, Type)
};
} // namespace Game
