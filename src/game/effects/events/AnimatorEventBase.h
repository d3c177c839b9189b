#pragma once
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Describe.h"
#include <memory>
#include <string>
#include <vector>

class AnimatorEventHandler;

// Something that happens at a moment of an animation state. One object serves every handler that plays the controller,
// so what it remembers between firings is kept by handler. The described fields are those of the event files.
class AnimatorEventBase : public std::enable_shared_from_this<AnimatorEventBase> {
  public:
    DEFINE_NESTED_ENUM(EventType, int, Effect, Wwise, CameraShake, Msg, MsgType)

    static constexpr int AllLayers = -1;

    explicit AnimatorEventBase(EventType kind = EventType::Effect, int onLayer = AllLayers)
        : type(kind), layer(onLayer) {}

    virtual ~AnimatorEventBase() = default;

    // Returns the assets that firing will need.
    virtual std::vector<std::string> PreLoadPathList() const { return {}; }

    // Prepares the event once it has been read.
    virtual void OnLoad() {}

    // `fireTime` is the game time at which the animation passed the event's moment.
    virtual void OnFire(AnimatorEventHandler& handler, int layerIndex, int stateNameHash, float fireTime) {}

    virtual bool IsEquals(const AnimatorEventBase* obj) const;

    float normalizedTime() const { return m_normalizedTime; }

    void SetNormalizedTime(float value) { m_normalizedTime = Engine::Clamp01(value); }

    // Returns true if the event also fires when its state is left before its moment.
    bool triggeredBeforeChangeState() const { return triBCS; }

    void SetTriggeredBeforeChangeState(bool value) { triBCS = value; }

    bool IsOnLayer(int layerIndex) const { return layer == layerIndex || layer == AllLayers; }

    EventType type;
    std::string name;
    int layer;

    DESCRIBE_CLASS(AnimatorEventBase, ()) {
        using Self = AnimatorEventBase;
        MEMBERS(Self, type, name, layer, PreLoadPathList, OnLoad, IsEquals)
        d.Member("m_normalizedTime", &Self::m_normalizedTime, Engine::Private);
        d.Member("triBCS", &Self::triBCS, Engine::Private);
        d.Property("normalizedTime", &Self::normalizedTime, &Self::SetNormalizedTime);
        d.Property("triggeredBeforeChangeState", &Self::triggeredBeforeChangeState,
                   &Self::SetTriggeredBeforeChangeState);
    }

  protected:
    // Copies what the Clone of every kind copies.
    void CloneBase(const AnimatorEventBase& other);

  private:
    float m_normalizedTime = 0; // in lengths of the state
    bool triBCS = false;
};
