#pragma once
#include "engine/math/Color.h"
#include "engine/render/Camera.h"
#include "engine/routine/Event.h"
#include "engine/tween/Tween.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

// The plain switches of a model: name, setter, default.
#define LIVE2D_SWITCHES(SWITCH)                                                                                        \
    SWITCH(isDebug, SetIsDebug, false)                /* a mark for developers */                                      \
    SWITCH(isTouchable, SetIsTouchable, true)         /* she reacts to touches, and looks at a held finger */          \
    SWITCH(canTouchHead, SetCanTouchHead, false)      /* her head may be patted */                                     \
    SWITCH(canTouchHand, SetCanTouchHand, false)      /* her hand may be rubbed */                                     \
    SWITCH(onlyTouchHead, SetOnlyTouchHead, false)    /* only the head reacts */                                       \
    SWITCH(isFromCartoon, SetIsFromCartoon, false)    /* she belongs to a comic, where patting costs nothing */        \
    SWITCH(showPaopao, SetShowPaopao, false)          /* her touch bubbles show */                                     \
    SWITCH(forceLookAt, SetForceLookAt, false)        /* she looks at a held finger even if she isn't touchable */     \
    SWITCH(customPos, SetCustomPos, false)            /* the caller places her, not ui_pos.txt */                      \
    SWITCH(disableLoop, SetDisableLoop, false)        /* no idle motions */                                            \
    SWITCH(playActionSound, SetPlayActionSound, true) /* kept for the screens */                                       \
    SWITCH(print, SetPrint, false)                    /* logs every change of motion */

namespace Engine {
class Live2DVoiceInput;
class Texture;
} // namespace Engine

namespace Game {
class Live2DAnimation;
class Live2DCardViewer;
class Live2DModel;
class ShowConcertModel;

// What screens, comics and scripts hold of one girl model. The manager makes one for each model:
//
//     auto girl = Live2DMgr::Preload(/*girlId=*/3, /*suitId=*/1, /*forceNew=*/false);
//     girl->SetOffsetType("ui_main");        // her place, from ui_pos.txt
//     girl->SetIdelType(/*active=*/true, "");
//     girl->Play("touch", 0.3f);
//
// Once the model is destroyed, everything here does nothing and returns the defaults.
class Live2DInterface : public std::enable_shared_from_this<Live2DInterface> {
  public:
    using Ptr = std::shared_ptr<Live2DInterface>;
    using TouchHeadEvent = Engine::Event<void(int, Ptr)>; // rubs so far; 0 at the start, -1 at the end
    using TouchHandEvent = TouchHeadEvent;
    using Live2DActionEvent = Engine::Event<void(std::string)>;

    // Makes the facade of a model.
    static Ptr Of(const Engine::Ref<Live2DModel>& model);

    const Engine::Ref<Live2DModel>& Model() const { return model; }

    Engine::Ref<ShowConcertModel> subModel; // plays the sub-motions of her motions
    bool canShowPaopao = true;              // further touch bubbles may come
    int Mood = 0;                           // 1 unhappy, 3 happy, else normal; chooses her idle motions
    std::optional<int> layer;               // where she is drawn directly; that of the UI without one
    bool HideBubbleWhenSoundPlayEnd = true;
    Engine::Ref<Engine::Camera> renderCamera; // of the slot that shows her
    Engine::Ref<Live2DCardViewer> live2dCard; // the card that shows her

    TouchHeadEvent onTouchHead;
    TouchHandEvent onTouchHand;
    Engine::Callback<void()> onPointerDown; // a touch begins on an action that asks for it
    Engine::Callback<void()> onPointerUp;
    Live2DActionEvent eventActionEnd; // a touch has ended, with the action's name
    Live2DActionEvent eventMotionEnd; // with the clip's name

#define SWITCH(name, Set, otherwise)                                                                                   \
    bool name() const;                                                                                                 \
    void Set(bool value);
    LIVE2D_SWITCHES(SWITCH)
#undef SWITCH

    // Who she is
    int girl() const;
    void SetGirl(int value);
    int suit() const;
    void SetSuit(int value);
    int Level() const; // of the player's girl; 0 when he hasn't got her
    int UpdateMood();  // asks the scripts

    // Showing and hiding. Hidden models keep no slot, bubble or card.
    bool activeSelf() const;
    void SetActiveSelf(bool value);
    Engine::Color color() const;
    void SetColor(Engine::Color value); // with its alpha as the opacity
    void setColorNoRender(Engine::Color value);
    float opacity() const;
    void SetOpacity(float value); // 0 hides her, more shows her
    int orderInLayer() const;
    void SetOrderInLayer(int value);

    // Her place. Offsets are in a frame of 1280 by 720 around the centre of the screen.
    Engine::Vec3 offsetCamera() const;
    void SetOffsetCamera(Engine::Vec3 value);
    float scale() const;
    void SetScale(float value);
    void SetOffsetType(const std::string& name); // the place for a screen, from ui_pos.txt
    bool isDisableUpdatePosition() const;
    void SetIsDisableUpdatePosition(bool value); // somebody else moves her object
    Engine::Vec3 localPosition() const;          // of her object
    void SetLocalPosition(Engine::Vec3 value);
    Engine::Vec3 localScale() const;
    void SetLocalScale(Engine::Vec3 value);
    void SetParent(const Engine::Ref<Engine::SceneObject>& parent);
    Engine::Tween MoveTo(Engine::Vec3 to, float duration, const Engine::Callback<void(Ptr)>& onFinished);
    bool transformEnabled() const; // the player may move and zoom her
    void SetTransformEnabled(bool value);

    // Motions
    void Init(); // prepares a model that was shown before for the next screen
    void Play(const std::string& name, float fadeTime);
    void PlayAction(const std::string& actionName, bool force);
    void SetSequence(const std::string& key);
    void SetSequence(const std::vector<std::string>& motions);
    void ClearNext();                                       // replaces what waits by the stand motion
    void SetIdelType(bool active, const std::string& type); // an empty type is that of the hour
    bool loop() const;                                      // of a model made with 2D animation
    void SetLoop(bool value);
    void SetAnimatorEnabled(bool value);
    void ResetAnimatorController();
    void LoadAnimatorController();
    Engine::Ref<Live2DAnimation> live2dAnimation() const;
    void Reset(); // looks ahead again
    // Points of the screen at which she looks, and towards which from where she stands.
    std::optional<Engine::Vec3> lookAt() const;
    void SetLookAt(std::optional<Engine::Vec3> value);
    std::optional<Engine::Vec3> lookTo() const;
    void SetLookTo(std::optional<Engine::Vec3> value);

    // Voice
    void Speek(const std::string& audio, const std::string& msg);
    bool enabledAutoMouthInput();
    void SetEnabledAutoMouthInput(bool value);
    std::uint32_t currentVoiceId() const; // what moves the mouth; 0 for none
    void SetCurrentVoiceId(std::uint32_t value);
    void DestroyAutoMouthInput();

    void PlaySoundWithRelativePath(const std::string&, const std::string&) {} // kept for the scripts

    // Parameters and materials
    void ResetParameters();     // to their defaults
    void ResetParameterValue(); // what lies over the animation goes
    void ForceUpdate();
    void UpdateHXStatus();
    void ModifyMaterial(int id, int type, int slot);
    void ModifyMaterialValueFloat(int slot, const std::string& name, float value);

    // Touch
    bool enableEvent() const;
    void SetEnableEvent(bool value);
    std::optional<Engine::Vec2> GetHeadScreenPoint();
    bool IsTouchGift();
    bool has1520() const;
    void Play1520(int idx, int playerNumber, int playerGuess);
    bool enableDebug() const;
    void SetEnableDebug(bool value);
    void SetHitRegionShow(bool show);

    // Cards and slots
    bool IsHCard() const;
    bool bRolling() const; // the card's background rolls
    void SetRolling(bool value);
    Engine::Ref<Engine::Texture> GetRenderTexture();
    void HideL2dTexture();
    void UpdateRenderTarget();
    void VerticalRender();

    // Tables and textures
    void ReloadUIPos();
    void ReloadSetting();
    void ReloadTextures();
    void ReloadTexturesAsync(const Engine::Callback<void()>& pEnd);
    void UnLoadTextures();

    // Destroys the model and frees what it was made from.
    void Destroy();
    // Gives back slot, card and bubble; the model itself is being destroyed.
    void Forget();

  private:
    void HideCard();
    Engine::Ref<Engine::Live2DVoiceInput> MouthInput(); // added when first asked for
    void Render();

    Engine::Ref<Live2DModel> model;

    DESCRIBE_CLASS(Live2DInterface, ()); // in the source
};
} // namespace Game
