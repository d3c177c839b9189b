#pragma once
#include "engine/math/Vec.h"
#include "engine/reflect/Value.h"
#include "game/effects/events/AnimatorEventBase.h"

class AnimatorEffect;

namespace Engine {
struct Method;
}

// Spawns an AnimatorEffect at a slot of the model. Times are in seconds, angles in degrees.
class AnimatorEffectEvent : public AnimatorEventBase {
  public:
    AnimatorEffectEvent() : AnimatorEventBase(EventType::Effect) {}

    std::vector<std::string> PreLoadPathList() const override { return {prefabFilePath}; }

    void OnLoad() override;
    void OnFire(AnimatorEventHandler& handler, int layerIndex, int stateNameHash, float fireTime) override;
    bool IsEquals(const AnimatorEventBase* obj) const override;
    void Clone(const AnimatorEffectEvent& other);

    // Turns the authoring tool's path of the prefab into the game's, and returns it.
    const std::string& GetEffectPath();

    Engine::Vec3 offsetPosition() const { return {offsetPositionX, offsetPositionY, offsetPositionZ}; }

    Engine::Vec3 offsetEuler() const { return {offsetEulerX, offsetEulerY, offsetEulerZ}; }

    Engine::Vec3 Scale() const { return {scaleX, scaleY, scaleZ}; }

    std::string prefabFilePath;
    std::string bornSlotName;
    float effectScale = 1; // of the particles

    // A locked axis stays as the slot had it when the effect was spawned.
    bool isFollowPosition = true;
    bool isLockedPositionX = false;
    bool isLockedPositionY = false;
    bool isLockedPositionZ = false;
    bool isFollowRotation = true;
    bool isLockedRotationX = false;
    bool isLockedRotationY = false;
    bool isLockedRotationZ = false;

    float offsetPositionX = 0; // in the slot's space, or in the world's with isWorldPosition
    float offsetPositionY = 0;
    float offsetPositionZ = 0;
    bool isWorldPosition = false;
    float offsetEulerX = 0; // likewise, with isWorldRotate
    float offsetEulerY = 0;
    float offsetEulerZ = 0;
    bool isWorldRotate = false;

    bool isScale = false; // the effect gets this local scale
    float scaleX = 1;
    float scaleY = 1;
    float scaleZ = 1;
    bool isMulFollowScale = false; // its scale is multiplied by the slot's

    float duration = -1; // 0 is no limit; a negative one becomes 20
    bool disappearIfStateChanged = false;
    bool isSeparateFromHandle = false; // it ends neither with its handler nor with the state
    float setLoopDisappearTime = -1;   // above 0, it lingers so long without looping
    float destroyDelay = 10;           // from being hidden to being released
    bool isNotAllowRepeat = false;     // firing again restarts the live effect
    bool isNotUsePool = false;         // it comes from the AssetCache, which is logged as an error
    bool doNotDestroy = false;         // it is a new copy of the prefab, and stays where it ended

    DESCRIBE_CLASS(AnimatorEffectEvent, (AnimatorEventBase)) {
        using Self = AnimatorEffectEvent;
        MEMBERS(Self, prefabFilePath, bornSlotName, effectScale, isFollowPosition, isLockedPositionX, isLockedPositionY,
                isLockedPositionZ, isFollowRotation, isLockedRotationX, isLockedRotationY, isLockedRotationZ, isScale,
                offsetPositionX, offsetPositionY, offsetPositionZ, offsetEulerX, offsetEulerY, offsetEulerZ, scaleX,
                scaleY, scaleZ)
        MEMBERS(Self, disappearIfStateChanged, duration, destroyDelay, isNotAllowRepeat, setLoopDisappearTime,
                isNotUsePool, doNotDestroy, isWorldPosition, isWorldRotate, isMulFollowScale, isSeparateFromHandle,
                Clone, GetEffectPath)
        d.Property("offsetPosition", &Self::offsetPosition);
        d.Property("offsetEuler", &Self::offsetEuler);
        d.Property("Scale", &Self::Scale);
    }

  private:
    // The effect that an event without repeats last spawned for a handler.
    struct LiveEffect {
        Engine::Ref<AnimatorEventHandler> handle;
        Engine::Ref<AnimatorEffect> effect;
        int index = -1; // its serial number then; a pooled object has a new one with each spawn
    };

    std::vector<LiveEffect> listEffects;
};

// Calls the method of AnimatorMsgRegister that is named "Event_" and `msgFunction`.
//
// If there is none, components of the model and above it may describe such a method, which then gets `msgParams` as it
// is. The prefix keeps event files, which are downloaded, from calling any other method.
class AnimatorMsgEvent : public AnimatorEventBase {
  public:
    AnimatorMsgEvent() : AnimatorEventBase(EventType::Msg) {}

    void OnLoad() override;
    void OnFire(AnimatorEventHandler& handler, int layerIndex, int stateNameHash, float fireTime) override;
    bool IsEquals(const AnimatorEventBase* obj) const override;
    void Clone(const AnimatorMsgEvent& other);

    std::string msgFunction;
    std::string msgParams;     // the arguments, with "|" between them
    bool msgBroadcast = false; // components below the model get it, in place of those above
    bool useInvoke = false;    // AnimatorMsgRegister has the method; set by OnLoad

    DESCRIBE(AnimatorMsgEvent, (AnimatorEventBase), msgFunction, msgParams, msgBroadcast, useInvoke, Clone)

  private:
    void ReadArguments();

    const Engine::Method* animMethod = nullptr; // descriptions last as long as the program
    std::vector<Engine::Value> args;
};

// Old files hold it, but it does nothing: animations shake the camera by the message "CameraShake".
class AnimatorCameraShakeEvent : public AnimatorEventBase {
  public:
    AnimatorCameraShakeEvent() : AnimatorEventBase(EventType::CameraShake) {}

    void Clone(const AnimatorCameraShakeEvent& other);

    float perSecondShakeTimes = 60;
    float shakeAmplitude = 0.5f;
    float shakeMaxTime = 0.5f;

    DESCRIBE(AnimatorCameraShakeEvent, (AnimatorEventBase), perSecondShakeTimes, shakeAmplitude, shakeMaxTime, Clone)
};
