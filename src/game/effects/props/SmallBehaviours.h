#pragma once
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/scene/SceneObject.h"

// Small components that content places on characters, effects, props and images. Each does nothing while the thing that
// it works on is missing.
namespace Engine {
class Shader;
class SpringBones;
class Sprite;
class TrailRenderer;
} // namespace Engine

// Turns its object towards each camera that draws it.
class MyBillBoard : public Engine::Component {
  public:
    bool bTurnOver = false; // looks along the camera's view instead of back at it
    float zRevolve = 0;     // degrees of roll a second

    void BeforeDraw(Engine::Camera& camera) override;

  private:
    float zAdd = 0;

    DESCRIBE(MyBillBoard, (Engine::Component), bTurnOver, zRevolve)
};

// Spawns an effect at its object, a frame after each time it is enabled.
class ObjStartEff : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> EffectObject;
    float CustomScale = 1;
    float DeleteDelay = 2; // seconds

    void Enabled() override;

  private:
    Engine::Routine Spawn();

    DESCRIBE(ObjStartEff, (Engine::Component), EffectObject, CustomScale, DeleteDelay)
};

// Lets hair and clothes swing only while the quality allows it.
class DynamicBoneChecker : public Engine::Component {
  public:
    Engine::Ref<Engine::SpringBones> dynamicBone;

    void Frame() override;

    DESCRIBE(DynamicBoneChecker, (Engine::Component), dynamicBone)
};

// Sweeps the highlight direction "_View" of its renderer's shared material to and fro.
class RollSpecularControl : public Engine::Component {
  public:
    Engine::Vec3 mBeginVector{-1, -1, 0.5f};
    Engine::Vec3 mEndVector{1, 1, 1};
    float mSwapTime = 7; // seconds for one way

    void Frame() override;

  private:
    float mDelayTime = 0;
    bool runsBack = false;

    DESCRIBE(RollSpecularControl, (Engine::Component), mBeginVector, mEndVector, mSwapTime)
};

// Orbits another object, about that one's up axis.
class RotateAroundUp : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> cube;
    float H = 0; // degrees a second

    void Frame() override;

    DESCRIBE(RotateAroundUp, (Engine::Component), cube, H)
};

// Tells shaders, as the global vector "_Rect", where the sprite of the image on its object lies in its atlas.
class Spriteuvinatlas : public Engine::Component {
  public:
    Engine::Rect UVs;

    // Stores the sprite's area as shares of its texture in UVs, and returns it.
    Engine::Rect getUVs(const Engine::Ref<Engine::Sprite>& sprite);

    void Frame() override;

    DESCRIBE(Spriteuvinatlas, (Engine::Component), UVs, getUVs)
};

// Wipes the trails below its object each time it is enabled.
class TrailRenderClear : public Engine::Component {
  public:
    // Returns the trail renderers that were active at the first call.
    const std::vector<Engine::Ref<Engine::TrailRenderer>>& GetTrailRenderers();

    void Enabled() override;

  private:
    std::optional<std::vector<Engine::Ref<Engine::TrailRenderer>>> trails;

    DESCRIBE(TrailRenderClear, (Engine::Component), GetTrailRenderers)
};

// Holds the level of detail of a character's shader, and so of everything else that this shader draws.
class TranspanceLodControl : public Engine::Component {
  public:
    int mLod = 400;

    void Created() override;
    void Frame() override;

  private:
    Engine::Ref<Engine::Shader> mShader;

    DESCRIBE(TranspanceLodControl, (Engine::Component), mLod)
};

// Flips the image on its object through sprites, by the game's clock. Without sprites it deactivates the object.
class AnimationSprite : public Engine::Component {
  public:
    std::vector<Engine::Ref<Engine::Sprite>> sprites;
    int fps = 24;

    void Frame() override;

    DESCRIBE(AnimationSprite, (Engine::Component), sprites, fps)
};

// Flips its renderer's texture through a grid of frames, row by row from the top, by the game's clock.
class AnimationSpriteSheet : public Engine::Component {
  public:
    int uvX = 4; // columns
    int uvY = 2; // rows
    float fps = 24;

    void Frame() override;

    DESCRIBE(AnimationSpriteSheet, (Engine::Component), uvX, uvY, fps)
};

namespace Game {
struct MathUtils {
    // Raises red, green and blue to a power.
    static Engine::Color PowRGB(Engine::Color colour, float v);

    DESCRIBE(MathUtils, (), PowRGB)
};
} // namespace Game
