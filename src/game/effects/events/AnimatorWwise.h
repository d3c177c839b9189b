#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Value.h"
#include "engine/scene/Component.h"
#include "game/effects/events/AnimatorEventBase.h"
#include <optional>

DEFINE_ENUM(StopWwiseEventType, int, None, Death)

// The sound among an animator state's events. The names and types of its fields are those of the event files.
class AnimatorWwiseEvent : public AnimatorEventBase {
  public:
    struct SoundPath {
        Engine::Ref<Engine::SceneObject> obj;
        int pathIndex = 0;

        DESCRIBE(SoundPath, (), obj, pathIndex)
    };

    std::string eventName;
    bool isPlayAtPosition = false;          // the sound stays where it began
    bool onlySelf = false;                  // only units of the local squad play it
    bool disappearIfStateChanged = false;   // it ends when its layer leaves the state
    float duration = -1;                    // seconds; when above 0, it ends so long after the firing
    float setLoopDisappearTime = 0;         // seconds that it plays on after its end has been noticed
    float destroyDelay = 0;                 // seconds more before it is stopped
    float fadeoutTime = 0.3f;               // seconds
    std::vector<std::string> objsSoundPath; // to preload

    // The files carry these for the authoring tool.
    std::uint32_t akEventId = 0;
    std::uint32_t curPlayId = 0;
    std::vector<SoundPath> prefabRandomSounds;
    std::vector<float> objsVolume;
    bool isCheckMinTimeInterval = false;
    int maxNumPerHanler = 1;
    bool isNotAllowRepeat = false;
    int hashCode = 0;
    StopWwiseEventType stopType = StopWwiseEventType::None;

    AnimatorWwiseEvent() : AnimatorEventBase(EventType::Wwise) {}

    std::vector<std::string> PreLoadPathList() const override;

    void OnLoad() override { prefabRandomSounds.clear(); }

    void OnFire(AnimatorEventHandler& handler, int layerIndex, int stateNameHash, float fireTime) override;
    bool IsEquals(const AnimatorEventBase* obj) const override;

    void Clone(const AnimatorWwiseEvent& other) { CloneBase(other); }

    // Brings the three lists of random sounds to this length.
    void ResetRandomSound(int count);
    // Returns the playing id.
    std::uint32_t PostEvent(const Engine::Ref<Engine::SceneObject>& object) const;

    DESCRIBE(AnimatorWwiseEvent, (AnimatorEventBase), akEventId, curPlayId, prefabRandomSounds, objsSoundPath,
             objsVolume, isPlayAtPosition, isCheckMinTimeInterval, eventName, disappearIfStateChanged, fadeoutTime,
             maxNumPerHanler, isNotAllowRepeat, destroyDelay, duration, setLoopDisappearTime, onlySelf, hashCode,
             stopType, ResetRandomSound)
};

// Watches the sounds that the animator events of its object have started, and stops each when its end has come. It is
// enabled only while there are any. Hiding or destroying the object stops them all.
class AnimatorWwise : public Engine::Component {
  public:
    using Record = std::shared_ptr<const AnimatorWwiseEvent>;

    // Posts a record's sound on the handler's object, and returns the component that watches it.
    static Engine::Ref<AnimatorWwise> PostEvent(const Record& record, AnimatorEventHandler& handler, int layerIndex,
                                                int stateHash, float fireTime);
    // Stops the animator sounds of all objects.
    static void DestroyAll();
    // Stops every sound of this object, each with its fade.
    void StopSounds();

    void LateFrame() override;

    void Disabled() override { StopSounds(); }

  private:
    struct Element {
        std::uint32_t playingId = 0;
        float createTime = 0;          // game time
        std::optional<float> stopTime; // game time, once its end has been noticed
    };

    // The sounds of one record. All are judged against the state of the first firing.
    struct WwiseData {
        Record record;
        int belongedLayerIndex = 0;
        int belongedStateHash = 0;
        float lastCheckTime = 0; // when the sound engine was last asked whether they still play
        std::vector<Element> elems;
    };

    bool IsDisappear(WwiseData& data, const Element& element) const;
    static void StopPlay(const WwiseData& data, const Element& element);

    Engine::Ref<AnimatorEventHandler> m_handler; // the one that fired last
    std::vector<WwiseData> dicData;

    DESCRIBE(AnimatorWwise, (Engine::Component), DestroyAll, StopSounds)
};

// Authored objects may carry it; it only keeps its lists.
class StopWwiseEvent : public Engine::Component {
  public:
    Engine::OrderedMap<StopWwiseEventType, std::vector<int>> dicWwiseIndexs;

    // Takes a stop type and an object. Empties that type's list if this component is on or below the object.
    void StopWwise(const std::vector<Engine::Value>& pars);

    DESCRIBE(StopWwiseEvent, (Engine::Component), dicWwiseIndexs, StopWwise)
};
