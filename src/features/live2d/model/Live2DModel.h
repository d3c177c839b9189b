#pragma once
#include "engine/containers/OrderedSet.h"
#include "engine/live2d/Live2DData.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include "features/live2d/Live2DInterface.h"
#include "features/live2d/config/Live2DAction.h"
#include "features/live2d/config/Live2DMotionCfg.h"
#include "features/live2d/model/Live2DAudioInfo.h"
#include "features/live2d/model/Live2DIdle.h"
#include "features/live2d/model/Live2DMotionStop.h"
#include <deque>
#include <map>
#include <unordered_map>

namespace Engine {
class Animator;
class AnimatorController;
class Live2DBlinkController;
class Live2DBody;
class Live2DHarmonicController;
class Live2DLookController;
class Live2DMaskController;
class Live2DMouthController;
class Live2DParameter;
class Live2DPhysicsController;
class Live2DRenderController;
class Live2DRenderer;
class Live2DVoiceInput;
class MeshRenderer;
class Skeleton2D;
class UiRect;
} // namespace Engine

namespace Game {
class Girl;
class L2DAnimator;
class L2DTouchInfo;
class Live2DAnimation;
class Live2DBreath;
class Live2DDebug;
class Live2DEffectBase;
class Live2DEvent;
class Live2DLookAt;
class Live2DTextures;
class Live2DTransform;

// One Live2D girl. Live2DLoader puts her together, Live2DMgr drives her frame by frame, and everybody else holds her
// Live2DInterface. She has either a Live2D body or, for some suits, a flat skeleton.
//
// She plays one motion after another. Play asks for one; otherwise she goes through her idle list; and when that is
// empty, she stands.
class Live2DModel : public Engine::Component {
  public:
    template <class T>
    using Ref = Engine::Ref<T>;
    using MotionPtr = std::shared_ptr<Live2D::MotionCfg>;

    using AudioType = Live2DAudioType;
    using AudioInfo = Live2DAudioInfo;

    // Who she is
    int girl = 0;
    int suit = 0;
    std::weak_ptr<Live2DInterface> Interface; // may be missing
#define SWITCH(name, Set, otherwise) bool name = otherwise;
    LIVE2D_SWITCHES(SWITCH)
#undef SWITCH
    bool isMultGirl = false;           // one of several copies
    bool isMultGirlAndHasUsed = false; // a copy that a comic has taken
    float lastActiveTime = 0;          // real time at which she was shown last
    bool isReady = false;

    // What she consists of. Either `body` or `live2dAnimaton` is there; the other parts may be missing.
    Ref<Engine::Live2DBody> body;
    Ref<Engine::Live2DRenderController> renderController;
    Ref<Engine::Live2DMaskController> maskController;
    Ref<Engine::Live2DPhysicsController> physicController;
    Ref<Engine::Live2DMouthController> mouthController;
    Ref<Engine::Live2DLookController> lookController;
    Ref<Engine::Live2DBlinkController> eyeBlinkController;
    Ref<Engine::Live2DVoiceInput> mouthInput;
    Ref<Engine::Live2DHarmonicController> harmonicController;
    Ref<Engine::Live2DParameter> hxParameter;
    Ref<Live2DAnimation> live2dAnimaton;
    std::shared_ptr<L2DAnimator> animators;
    Ref<Live2DEvent> l2dEvent;
    std::vector<Ref<Live2DEffectBase>> effects;
    Ref<Live2DTransform> l2dTransform;
    Ref<Live2DLookAt> l2dLookAt;
    Ref<Live2DBreath> breath;
    Ref<Live2DTextures> l2dTexture;

    bool isMadeWith2DAnimation() const { return static_cast<bool>(live2dAnimaton); }

    // Set-up, in this order
    void InitController(); // finds the parts that her prefab has
    void InitComponents(); // … and those that the loader has added
    void OnReady();

    // The manager calls these in every frame in which she is shown.
    void CustomUpdate();
    void CustomLateUpdate();

    // Motions (Live2DModelMotions.cpp)
    MotionPtr curMotion;                           // the one that started last
    MotionPtr standMotion;                         // her rest
    std::deque<Live2D::NextMotionCfg> nextMotions; // the first one comes next
    bool needToNext = false;                       // the next one needn't wait for the end of this one
    Live2DIdle idle;
    std::string szIdel;                         // the action that chose the idle list
    Engine::OrderedSet<std::string> allMotions; // the clips of her animator
    bool autoLoadAnimatorController = false;    // when she is shown
    bool animatorControllerLoaded = false;
    Live2DMotionStop motionStop{*this};

    void UpdateMotion();
    // Returns her row of a motion. Without one it is a plain motion of that name.
    MotionPtr GetMotionCfg(const std::string& name);
    std::string GetStandMotion() const;           // the clip
    void SetStandMotion(const std::string& name); // an empty name means the usual one

    const MotionPtr& StandMotion() const { return standMotion; }

    void ResetStandMotions(); // jumps to the stand motion
    // Returns false when she can't play it now, or has no such clip.
    bool Play(const std::string& name, float fadeTime);
    bool Play(const std::vector<std::string>& names); // one after the other
    // Plays a part of a motion; the times are seconds. Without an end it goes on.
    void PlayWithStop(const std::string& name, float startTime, float endTime);
    void PlayWithStopWithFade(const std::string& name, float startTime, float endTime, float FadeTime);
    bool PlayMotionOrSequence(const std::string& name);
    void PlayAction(const std::string& actionName, bool force);
    bool IsPlay(const std::string& name) const; // the clip

    bool IsStand() const { return curMotion && curMotion->IsStand(); }

    void ClearNext();

    void ClearSequence() { idle.idelMotions.clear(); }

    void SetSecondSequence(const std::string& name);
    void SetSequence(const std::string& key);
    void SetSequence(const std::vector<std::string>& motions);
    void SetIdelType(bool active, std::string type);
    void LoadAnimatorController(bool immediately = false);
    void OnAnimatorControllerLoaded(const Ref<Engine::AnimatorController>& controller, bool isTest);
    void SetAnimatorEnabled(bool value);
    void ForeachAnimator(const Engine::Callback<void(Ref<Engine::Animator>)>& pCall,
                         const Engine::Callback<void(Ref<Engine::Skeleton2D>)>& pSpineCall);

    std::shared_ptr<L2DAnimator> FirstAnimator() const { return animators; }

    const std::string& lastMotionPlay() const { return _lastMotionPlay; } // by a comic

    void SetLastMotionPlay(const std::string& value);
    bool IsDisableAutoMouth() const; // this motion or the next one keeps the mouth still in comics
    bool HasCartoonConf() const;     // … or has a row for that at all

    // Voices (Live2DModelMotions.cpp)
    std::deque<AudioInfo> lstAudio; // wait until she stands
    AudioInfo audioInfo;            // of the voice now
    float aliveTime = 0;            // seconds since she was shown
    void TryPlayAudio(bool moment);
    void StopAudioPlay();
    void Speek(const std::string& audio, const std::string& msg);
    void SetVoice(const AudioInfo& voice); // attaches it to her mouth

    // Effects that follow her motions
    template <class Call>
    void ForeachEffect(const Call& call) {
        for (std::size_t i = 0; i < effects.size(); ++i)
            if (effects[i]) call(*effects[i]);
    }

    // Place and look (Live2DModelPlacement.cpp)
    Engine::Color color = Engine::Color::White;
    float opacity = 1;
    Engine::Vec3 offsetCamera; // from the centre of a frame of 1280 by 720
    float scale = 9.5f;
    std::string offsetUI; // the screen whose place she has
    std::shared_ptr<Live2D::UIPos::Info> offsetInfo;
    bool isDisableUpdatePosition = false;
    static inline int IsModifyUI = 0; // how ReloadUIPos fits her to the screen; scripts set it
    void UpdatePosition();
    void SetScale(float _scale);
    void SetOffsetType(const std::string& name);
    void ReloadUIPos();
    // Places her for another screen, and returns that place within a rectangle.
    Engine::Vec3 GetOffsetTypePos(const std::string& name, const Ref<Engine::UiRect>& rect);
    Engine::Tween MoveTo(Engine::Vec3 to, float duration,
                         const Engine::Callback<void(Live2DInterface::Ptr)>& onFinished);
    void Init();
    void SetActive(bool active);

    int layer() const { return _layer; }

    void SetLayer(int value) { _layer = value; }

    void SetOrderInLayer(int n);
    void MirrorTransition(bool isInMirror);
    Engine::Ref<Engine::Camera> renderCamera() const;
    Engine::Vec3 GetSocketPosition(const std::string& socket) const;
    void Reset();

    // Parameters, materials and textures (Live2DModelMaterials.cpp)
    bool isHX = false;
    std::map<std::string, Ref<Engine::MeshRenderer>> ClothMeshes;
    Ref<Engine::SceneObject> BoneTrans;                 // carries the clothes of a skeleton
    std::vector<Engine::Live2DModelData::Mouth> mouths; // what opens her mouth; empty for what her data says
    void UpdateHXStatus();
    void ResetParameters();
    void ResetParameterValue();
    void SetParameterValue(const std::string& param, std::optional<float> value); // over the animation
    void ModifyMaterial(int id, int type, int slot);
    void ModifyMaterialValue(int slot, const std::string& name, const Engine::Value& value); // floats only
    void UpdateClothMeshInfo();
    void UpdateClothBoneInfo();
    void ReloadTextures(const Engine::Callback<void()>& pEnd = {});
    void UnLoadTextures(bool needUpdateTexture);
    void ReloadSetting();
    void ForeachModels(const Engine::Callback<void(Ref<Engine::Live2DBody>)>& pCall);
    void ForeachRendererController(const Engine::Callback<void(Ref<Engine::Live2DRenderController>)>& action);
    void ForeachMouth(const Engine::Callback<void(Ref<Engine::Live2DMouthController>)>& action);

    const Ref<Engine::Live2DMouthController>& GetMouthController() const { return mouthController; }

    const Ref<Engine::Live2DPhysicsController>& GetPhysicsController() const { return physicController; }

    bool isCustomMouth = false; // the motion moves the mouth
    bool ignorePhysic = false;  // the motion keeps physics off

    bool IsCustomMouthMovement() const { return isCustomMouth; }

    bool IsIgnorePhysic() const { return ignorePhysic; }

    // Touch (Live2DModelTouch.cpp)
    int enableLevel = 0; // how many of her reactions the server allows
    std::vector<std::shared_ptr<Live2D::Action>> actions;

    const std::vector<std::shared_ptr<Live2D::Action>>& Actions() const { return actions; }

    void BeginHit(L2DTouchInfo& info);
    void Hitting(L2DTouchInfo& info);
    void EndHit(L2DTouchInfo& info, int idx);

    bool CanTouch() const { return curMotion && !curMotion->dontBreak; }

    bool isDisableAllAction() const { return enableLevel < 1; }

    std::shared_ptr<Live2D::Action> GetAction(const std::string& name) const;
    std::shared_ptr<Girl> GetGirl();
    int Level();
    std::optional<Engine::Vec2> GetHeadScreenPoint();
    bool IsTouchGift();

    const std::string& Name();

    void PlaySoundWithRelativePath(const std::string&, const std::string&) {} // kept for the scripts

    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
    void BeforeDraw(Engine::Camera& camera) override;
    void SelfOnEnable();

  private:
    Ref<Live2DModel> Self() { return this; }

    void ReadMouths();
    void TakePlace(const std::string& screen);
    struct Playing; // what the animators do now
    Playing NowPlaying() const;
    void FollowVoice(bool isVoicePlaying);
    void TakeNextMotion(const Playing& playing, bool isVoicePlaying);
    bool MayStartNext(const Live2D::NextMotionCfg& next, const Playing& playing, bool isReached) const;
    void ChooseNext(Live2D::NextMotionCfg& next, bool isVoicePlaying, bool isReached);
    void StartMotion(const Live2D::NextMotionCfg& next, const Playing& playing, bool isReached);
    void Refill();
    void Queue(Live2D::NextMotionType type, const std::string& motion);
    bool StartSecondSequence(const std::string& sequence);
    void StartSequence(Live2D::RandomMotions list, const std::string& key);
    MotionPtr CurrentStand();
    Live2D::NextMotionCfg StandEntry(Live2D::NextMotionType type = Live2D::NextMotionType::Normal);
    bool HasCartoonRow(const std::string& clip, bool (*fits)(const Live2D::L2dCartoon&)) const;
    void SpeakNext();
    bool IsRolling() const;
    void PlayStand();
    bool PlayReaction(const Live2D::Action& action, bool wasDragged);

    bool IsLocked(const Live2D::Action& action) const { return action.lockLevel > enableLevel; }

    void Render();
    std::vector<Ref<Engine::Live2DRenderer>> RenderersOf(const Live2D::L2dMaterialEffect& row) const;

    std::string _lastMotionPlay;
    std::unordered_map<std::string, MotionPtr> motions; // by name
    float lastPlayTime = 0;                             // real time of the last change
    double nextEnd = 0;                                 // passes after which the motion has reached its end
    std::optional<Engine::Vec3> lastOffsetCamera;       // where she was placed last
    int _layer = 0;
    std::shared_ptr<Girl> girlInfo;
    float lastSecondHitTime = 0;
    bool isUpdated = false;
    bool isRenderer = false;
    int currentRenderFrame = -1;
    std::string name;

    DESCRIBE_CLASS(Live2DModel, (Engine::Component)); // in Live2DModel.cpp
};
} // namespace Game
