#pragma once
#include "engine/math/Color.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include "features/gacha/GachaParts.h"
#include "game/audio/Audio.h"
#include <array>
#include <string>
#include <vector>

class ScreenFade;

namespace Engine {
class Animator;
class Material;
class MeshRenderer;
class ParticleSystem;
class Renderer;
class Texture;
} // namespace Engine

namespace Game {
class ShakeCamera;

// Presents a drawn weapon. The player holds a finger on the screen until the stand is charged; letting go early runs
// all back, and after half a second the charge completes by itself.
//
//     CameraAnimation() -> SetWeaponRarity(3) -> StartPressEffect(next), EndPressEffect()
//         -> next: ShowWeapon(guid, activeBtn) -> SetIsInAnimation(false), SetActive(false)
class WQGachaCamera : public Engine::Component, public GachaShakes {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using AnimatorPtr = Engine::Ref<Engine::Animator>;
    using Action = Engine::Callback<void()>;
    using Text = const std::string&;

    static inline Engine::Ref<WQGachaCamera> ins;

    // Of the room. What is empty is found by its name.
    Engine::Ref<ShakeCamera> shakeCamera;
    ObjectPtr weaponPos;
    std::vector<ObjectPtr> surface; // walls that light up
    ObjectPtr effectRoot;
    std::vector<float> delayTime; // until the weapon shows, by rarity
    float longPressTime = 2;
    float longPressValve = 0.5f; // held this long, the charge completes by itself
    float cameraMoveSpeed = 0.5f;
    float lightChangeSpeed = 0.7f;
    float taiziAnimChangeSpeed = 1;
    float clickEffectSpeed = 3;
    float clickEffScale = 1;
    AnimatorPtr taiziAnim; // the stand
    float uiMoveX = 100;
    float uiMoveTime = 1;
    float cameraAnimSpeed = 1;
    float screenFadeDelay = 0.5f;
    float dissolveDuration = 2;
    Engine::Color dissolveColor;
    Engine::Ref<Engine::Texture> dissolveText2d;
    float dissolveSize = 0.02f;
    AnimatorPtr cameraAnim;
    AnimatorPtr lightAnimator;
    Engine::Ref<Engine::MeshRenderer> backPlan;
    float effectShakeTime = 0;
    float effectDelay = 0;
    float effectStrength = 1;
    float effectCameraTime = 1;
    int effectVibrato = 10;
    float effectRandomness = 90;

    bool isTen = false; // ten weapons are drawn

    void CameraAnimation();
    void SetWeaponRarity(int Rarity);
    void ShowWeaponEffect();
    void InitWeaponParticleSystem();

    void StartPressEffect(const Action& next);
    void EndPressEffect();
    void DoEndPressNextFunc();
    void PlayAnimation(float fPercent, bool bReverse);

    void ShowClickEffect(bool bClickEnd);
    void ShowClickEffect(Text path, float scale);
    void HideClickEffect();
    void SetClickEffectParent(const ObjectPtr& trans);
    void UpdateClickEffectPosition();

    void ShakeOnce();
    void ShakeCameraBy(int iRarity); // 3 and 4, or 0 for the star effect

    void ShowWeapon(std::uint32_t guid, const Action& activeBtn);
    void ForceEnd();
    void ResetState();
    void SetActive(bool b);
    bool SetIsInAnimation(bool b);

    bool GetIsInAnimation() const { return isInAnimation; }

    void Created() override;
    void Started() override;
    void Frame() override;
    void Destroyed() override;

    DESCRIBE_CLASS(WQGachaCamera, (Engine::Component, GachaShakes));

  private:
    enum class Play { Idle, Forward, Backward };

    enum class Click { None, Press, Release };

    // A part of the room that moves with the charge.
    struct Part {
        AnimatorPtr WQGachaCamera::*animator;
        float WQGachaCamera::*speed;
        const char* state;
    };

    static const std::array<Part, 3> Parts;

    void InitSence();
    void SlideAside(const ObjectPtr& part, Engine::Vec3 way);
    void CancelWeaponTimers();
    void DestroyWeapon(bool withStar);
    void SetSurfaces(float share);
    void SetBackLight(float share);
    void RestartStar(bool isOn);
    float Held() const;
    void StopChargeSounds();
    void PrepareDissolve();
    void StartDissolve();
    void SetWeaponValue(const char* name, float value);
    ObjectPtr PutEffect(Text path) const;

    std::vector<Engine::Ref<Engine::Material>> surfaceMats;
    Engine::Ref<ScreenFade> fade;
    bool isInAnimation = false;
    int currentWeaponRarity = 0;
    std::string bgMusic; // from before the room's own

    ObjectPtr curWeapon;
    ObjectPtr curWeaponGachaEffect; // the star
    ObjectPtr curWeaponShowEffect;
    std::vector<Engine::Ref<Engine::Renderer>> renderers;
    std::vector<Engine::Ref<Engine::ParticleSystem>> particles;
    std::uint32_t process = 0;  // the dissolve
    std::uint32_t process2 = 0; // the weapon's appearance
    std::uint32_t complete = 0;

    bool bShowUIMove = false;

    std::array<Play, 3> playing{};
    Click currentClickEffectState = Click::None;
    ObjectPtr ClickEffectParent;
    ObjectPtr ClickEffectUI;
    Engine::Ref<Engine::Material> ClickEffectProcessingMat;
    float StartPressTime = 0; // real time; 0 while nobody presses
    float StartShakeTime = 0;
    bool isRunningBack = false;
    float runBackFrom = 0; // the share of the charge at the release, and when that was
    float runBackAt = 0;
    bool bAutoCameraAnim = false; // the charge completes by itself
    Action EndPressNextFunc;
    Audio::PlayingId Effect2ID = 0;
    Audio::PlayingId Effect3ID = 0;
};
} // namespace Game
