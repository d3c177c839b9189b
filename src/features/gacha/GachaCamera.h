#pragma once
#include "engine/render/Camera.h"
#include "engine/routine/Callback.h"
#include "features/gacha/GachaParts.h"
#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace Engine {
class Animator;
class Material;
} // namespace Engine

namespace Game {
class GachaCat;
class GachaMount;
class MaskController;
class ShakeCamera;

// Directs the stage on which drawn cards are shown. Scripts place the girls into the scenes, show the start with the
// door, which the player draws open (GachaOpener), and then one scene after the other:
//
//     local stage = Game.GachaCamera.ins
//     stage:SetBathGirl(2, 1, 4, 'SenceA4', 1, false)
//     stage:ShowStartSence('SenceStart', 4, function() stage:ShowSence('SenceA4', …) end)
//     … stage:ShowSence('SenceEnd', …)  stage:DestroyAll()
//
// A scene is the prefab Gacha/NAME, with a child "Camera", whose first clip is its camera move, and a child
// "Characters" with the girls' places. Rarities are 1 to 4.
class GachaCamera : public Engine::Component, public GachaShakes {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Action = Engine::Callback<void()>;
    using Text = const std::string&;

    static inline Engine::Ref<GachaCamera> ins;

    // Of the room.
    Engine::Ref<Engine::Camera> mainCamera;
    ObjectPtr programPoint; // the scenes stand below it
    Engine::Ref<Engine::Animator> cardCurtainAnimator;
    Engine::Ref<Engine::Animator> cardCameraAnimator;
    ObjectPtr smokeEffectPoint;
    float lowLevelDelay = 0.8f; // from the opened door to the first scene, beside the camera's move
    float highLevelDelay = 2.3f;
    int m_main_camera_mask = 0; // 0 takes the camera's

    int curMaxLevel = 0;          // 0 for a best rarity up to 2, 1 for 3, 2 for 4
    bool isCardAnimating = false; // the door has opened
    bool isInAnimation = false;   // kept for scripts
    ObjectPtr LastPoint;          // the scene that is shown
    Engine::Ref<GachaCat> gachaCat;

    void Awake(); // also scripts and the loader call it

    bool IsCard() const { return currentIsCard; }

    void SetIsCard(bool value) { currentIsCard = value; }

    void SetActive(bool isActive);
    void SetCameraEnabled(bool isEnabled);
    void CreateMask(const ObjectPtr& mask);

    // Puts a girl into a scene. A place or a rarity that doesn't exist is logged, and she isn't shown.
    void SetBathGirl(int girl, int index, int soap, Text name, int suit, bool randomPos);
    void HideAllBathGirls();
    void StartMount();
    void RemoveMount();

    void ShowStartSence(Text name, int maxLevel, const Action& next);
    void StartCardAnimtion(float delta);
    void CancelCardAnimation();
    void FinishDoorAnimation(float delta);
    void ShowSence(Text name, const Action& next);

    bool SetIsInAnimation(bool value) { return isInAnimation = value; }

    bool GetIsInAnimation() const { return isInAnimation; }

    void DestroyAll();

    // Scripts and animation events call these.
    void SetNpcGirl(int girl, int index) {}

    void EnableNpc() {}

    void SetBlur(bool isBlurred) {}

    void SetBlurParams(int downsample, float size, int iterations) {}

    void StopCardAnimation() {}

    void StartCharactorAnimation() {}

    void StartSoapAnimation() {}

    void PlaySoapHitEffect() {}

    void Created() override { Awake(); }

    void Started() override;
    void Destroyed() override;

    DESCRIBE_CLASS(GachaCamera, (Engine::Component, GachaShakes));

  private:
    ObjectPtr Scene(Text name); // loads it if need be; null when there is none
    ObjectPtr CameraNode(Text name);
    void MountCamera(Text name);
    void ShowAllScenes(bool isShown);
    void LeaveScenes();
    void HideBehindMask(const ObjectPtr& earlierScene);
    ObjectPtr ChoosePlace(const ObjectPtr& places, int index, bool isRandom, Text name, int girl) const;
    static void PutInPlace(const ObjectPtr& girl, const ObjectPtr& place);
    void MountAt(const ObjectPtr& place);
    void Animate(const ObjectPtr& girl, int girlId, int suit, std::string state) const;
    void AddLevelEffect(int rarity, Text name, const ObjectPtr& place);
    void PreloadExpressions(int girl) const;
    void RollMask(Text name);
    void PlaySceneSound(Text name);
    void Later(float seconds, const Action& action); // until DestroyAll
    void Shake(bool isGolden) const;

    std::vector<ObjectPtr> hideList;
    std::vector<ObjectPtr> destroyLst;
    std::vector<std::uint32_t> timmer;
    std::vector<Engine::Ref<GachaMount>> mounts;
    Action startAction;
    ObjectPtr smokeParent;
    ObjectPtr smokeEffect;
    ObjectPtr levelEffectPoint;
    ObjectPtr backUpCamera;
    Engine::Ref<Engine::RenderTexture> rt;
    Engine::Ref<MaskController> mc;
    Engine::Ref<ShakeCamera> shakeCamera;
    bool currentIsCard = true;
};
} // namespace Game
