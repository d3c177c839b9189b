#pragma once
#include "engine/render/ImageEffect.h"
#include "engine/tween/Tween.h"
#include "game/effects/OwnedMaterial.h"

namespace Game {
// Shakes its object sideways and up and down, around the place where it stands.
class ShakeCamera : public Engine::Component {
  public:
    // Starts a shake with the present settings, and stops the running one where it is.
    void Shake();

    float shakeStrength = 1;
    float shakeCameraTime = 1; // seconds
    int shakeVibrato = 10;
    float shakeRandomness = 90;      // degrees
    float fakeMotionBlurTime = 0.5f; // for whoever starts the shake
    bool fadeout = true;

    DESCRIBE(ShakeCamera, (Engine::Component), Shake, shakeStrength, shakeCameraTime, shakeVibrato, shakeRandomness,
             fakeMotionBlurTime, fadeout)

  private:
    Engine::Tween tweenCameraShake;
};

// Lets the calls of an animation clip shake the fight camera.
class ShakeItem : public Engine::Component {
  public:
    // `id` is the number of a row of CameraShakeInfo; any other string does nothing.
    void CameraShake(std::string_view id);

    DESCRIBE(ShakeItem, (Engine::Component), CameraShake)
};

// Darkens the picture of the camera on its object, by a factor that is kept in its material. 1 is no darkening.
class CameraDarkenRender : public Engine::ImageEffect {
  public:
    // Without the material there is no darkening.
    void LoadMaterial();
    void SetDarkenFactor(float f);
    float GetDarkenFactor() const;

    void Apply(const Engine::Ref<Engine::RenderTexture>& picture,
               const Engine::Ref<Engine::RenderTexture>& target) override;

    std::string matPath = "Assets/FastShadow/Materials/ImageDarken.mat";

    DESCRIBE(CameraDarkenRender, (Engine::ImageEffect), LoadMaterial, SetDarkenFactor, GetDarkenFactor, matPath)

  private:
    OwnedMaterial mat;
};

// Pushes the main camera along its view when a monster dies or a shield breaks. It keeps its pace in slow motion.
class KillMonsterAnimation : public Engine::Component {
  public:
    static void Play(float playtime, float strength);

    // Stops every push where it is, until the next one begins.
    static void EndPlay() { IsEnd = true; }

    void SetMaxPlayTimeAndStrengh(float playtime, float strength);
    void beginPlay();

    void Frame() override;

    DESCRIBE(KillMonsterAnimation, (Engine::Component), Play, EndPlay, SetMaxPlayTimeAndStrengh, beginPlay)

  private:
    static inline bool IsEnd = false;

    float playTime = 0;
    float maxPlayTime = 2;
    bool IsTimeSet = false; // else the level's tuning gives maxPlayTime
    float strength_ = 1;    // metres
    Engine::Vec3 cameraPosition;
};
} // namespace Game
