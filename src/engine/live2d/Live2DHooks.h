#pragma once
#include "engine/io/Bytes.h"
#include "engine/live2d/Live2DData.h"
#include "engine/routine/Callback.h"
#include <optional>

namespace Engine {
class Material;
class SceneObject;

struct Live2DMaskSize {
    int pixels = 1024, subdivisions = 4;
    DESCRIBE(Live2DMaskSize, (), pixels, subdivisions)
};

// What the models ask the game for. Each may be empty.
struct Live2DHooks {
    // Called before and after scrambled model data is read: the first call makes the bytes readable, the second undoes
    // that.
    static inline Callback<void(Bytes& bytes)> scramble;
    // By the name of the model's object, when its masks first need a texture. Null means the shared one.
    static inline Callback<std::optional<Live2DMaskSize>(const std::string& name)> maskSize;
    // By the same name, when the renderers are first collected. True unless the game says otherwise.
    static inline Callback<bool(const std::string& name)> usesSharedMesh;
    // "Unlit", "UnlitAdditive", "UnlitMultiply", and each with "Masked" appended; "Mask" is what masks are drawn with.
    static inline Callback<Ref<Material>(const std::string& name)> material;
    static inline Callback<bool(const Ref<SceneObject>& model)> motionMovesMouth, ignoresPhysics;
    static inline Callback<Ref<Object>(const std::string& kind, const std::string& path)> asset;
    // The parameters that open a model's mouth. Null means those of its data.
    static inline const std::vector<Live2DModelData::Mouth>* (*mouth)(const SceneObject& model) = nullptr;
    static inline Live2DMaskSize sharedMasks; // counts when they are first needed
};
} // namespace Engine
