#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include <optional>

class AnimatorEffect;
class AnimatorEventData;
class AnimatorMsgRegister;
class SchoolPlayerController;

namespace Engine {
class Animator;
struct StateInfo;
} // namespace Engine

// Fires the events of AnimatorEventData as the animator on its object passes them: each once in every pass of its
// state. The data is named after the animator's controller, so call LoadData after changing that.
class AnimatorEventHandler : public Engine::Component {
  public:
    using PreloadCallback = Engine::Callback<void(std::vector<std::string>)>;

    static inline bool EnableAnimatorWwise = true; // false silences the sound events of all handlers

    // While it is set, new handlers load their data as they are created, not just before their first frame.
    static void SetLoadInAwake(bool flag);

    // While there is one, it hears which assets the events of newly read data will need.
    static void SetCallbackPreloadPaths(PreloadCallback callback);

    void Init();
    void LoadData(bool isReuseData = true);

    // Returns the data, which is loaded if there is none yet; null without a controller.
    const std::shared_ptr<AnimatorEventData>& animatorEventData();

    // Fires what is due, as every frame does. For callers that have just advanced the animator by hand.
    void UpdateAnimatorLayers();

    // Returns the state that a layer plays, or the one that it is changing to.
    Engine::StateInfo GetCurrentStateInfo(int layerIndex);

    // Slots are the descendants whose names begin with "FX_"; effects are placed at them.
    Engine::Ref<Engine::SceneObject> GetSlotTransform(std::string_view slotName);
    std::vector<std::string> slotsName();
    void ParseSlotsInformation();

    bool IsDisableAnimatorEffects() const { return disableAnimatorEffects; }

    // Suppressing effects also releases those that are showing.
    void SetIsDisableAnimatorEffects(bool value);

    bool IsEnable() const { return isEnable; }

    // Switches events, effects and sounds together.
    void SetIsEnable(bool value);

    void AddEffectRef(const Engine::Ref<AnimatorEffect>& effect);
    void RemoveEffectRef(const Engine::Ref<AnimatorEffect>& effect);

    // Returns true if the model belongs to a girl of the local squad.
    bool InLocalTeam();

    // For the authoring tool.
    void SaveData();
    void SaveSelectedStateData(const std::string& suffixName, const AnimatorEventData* data);
    void CombineData();
    bool ClearRedundancyData(const std::vector<int>& stateHashs);

    void Created() override;
    void Enabled() override;
    void Started() override;
    void Frame() override;

    bool IsDisableAnimatorWwises = false;
    bool IsUpdateEventInStateEndFrame = false;  // a state that is left first fires what it passed in its last frame
    bool IsExcuteAllEventInChangeState = false; // … and then counts as played to its end
    std::shared_ptr<AnimatorMsgRegister> msgRegister;

    DESCRIBE_CLASS(AnimatorEventHandler, (Engine::Component)) {
        using Self = AnimatorEventHandler;
        MEMBERS(Self, EnableAnimatorWwise, SetLoadInAwake, SetCallbackPreloadPaths, Init, UpdateAnimatorLayers,
                GetCurrentStateInfo, GetSlotTransform, ParseSlotsInformation, InLocalTeam, SaveData,
                SaveSelectedStateData, CombineData, ClearRedundancyData, IsDisableAnimatorWwises,
                IsUpdateEventInStateEndFrame, IsExcuteAllEventInChangeState)
        // As prefabs name the two settings.
        d.Member("isUpdateEventInStateEndFrame", &Self::IsUpdateEventInStateEndFrame);
        d.Member("isExcuteAllEventInChangeState", &Self::IsExcuteAllEventInChangeState);
        d.Member("LoadData", &Self::LoadData, Engine::Defaults(true));
        d.Property("animatorEventData", &Self::animatorEventData);
        d.Property("slotsName", &Self::slotsName);
        d.Property("IsDisableAnimatorEffects", &Self::IsDisableAnimatorEffects, &Self::SetIsDisableAnimatorEffects);
        d.Property("IsEnable", &Self::IsEnable, &Self::SetIsEnable);
    }

  private:
    // The state that a layer was last seen in.
    struct LayerRuntime {
        int stateNameHash = 0;
        float stateNormalizedTime = -0.000001f; // up to which its events have fired
        float stateLength = 1;                  // seconds
        bool stateLoop = false;
    };

    enum class Leaving : bool { No, Yes };
    using Slots = Engine::OrderedMap<std::string, Engine::Ref<Engine::SceneObject>>;

    const Engine::Ref<Engine::Animator>& GetAnimator();
    std::string ControllerName();
    void ResetLayers();
    void UpdateLayer(int layerIndex);
    void FireUpTo(int layerIndex, float share, Leaving leaving);
    Slots& KnownSlots();
    void FindSlots(bool reportsRepeats);

    static inline bool m_isLoadInAwake = false;
    static inline PreloadCallback m_callbackPreloadPaths;

    Engine::Ref<Engine::Animator> m_animator;
    Engine::Ref<SchoolPlayerController> playerController;
    std::shared_ptr<AnimatorEventData> m_animatorEventData;
    std::optional<Slots> m_slotDictionary;
    std::vector<LayerRuntime> layers;
    std::vector<Engine::Ref<AnimatorEffect>> effects;
    bool disableAnimatorEffects = false;
    bool isEnable = true;
};
