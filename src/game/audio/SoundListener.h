#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <cstdint>
#include <vector>

// Where the player hears from: at the 3D camera or, in a level, at the player and facing as the camera does. Its object
// lasts as long as the game, and also gives back the sound banks whose time has come.
class SoundListener : public Engine::Component {
  public:
    bool isBindToPlayer = true;
    float unloadMinimumInterval = 3; // seconds between two looks at the banks

    static bool IsInitialized() { return static_cast<bool>(mInstance); }

    // Both return the listener and create it when it is missing.
    static Engine::Ref<SoundListener> Get();
    static Engine::Ref<SoundListener> Create();
    // Removes the listener that a scene's main camera may have been authored with.
    static void ClearCameraMainListener();

    // Returns the way from the followed camera to the listener.
    Engine::Vec3 OffsetPosition() const;
    // Returns the object that travels with the local player; null outside levels.
    static Engine::Ref<Engine::SceneObject> GetPlayerTransform();

    void Created() override;
    void Started() override;
    void Frame() override;
    void Destroyed() override;
    void FocusChanged(bool hasFocus) override;

  private:
    void SearchCamera();

    static inline Engine::Ref<SoundListener> mInstance;
    Engine::Ref<Engine::Camera> followCamera;
    float nextUnloadTime = 0;       // game time
    float nextCameraSearchTime = 0; // game time

    DESCRIBE(SoundListener, (Engine::Component), isBindToPlayer, unloadMinimumInterval, IsInitialized, Get)
};

// On a sound object: sets the parameter "DopplerPitch" of its sound from how it and the listener move.
class SoundDoppler : public Engine::Component {
  public:
    float speedOfSound = 343.3f; // metres a second
    float dopplerFactor = 1;
    float emitterFactor = 1;
    float listenerFactor = 1;

    void SetData(float speed, float doppler, float emitter, float listener, std::uint32_t paramPlayingID);
    void SetSoundPlayingId(std::uint32_t id);

    Engine::Ref<Engine::SceneObject> GetTransform() const { return Object(); }

    void PhysicsStep() override;

  private:
    std::uint32_t playingId = 0;
    Engine::Ref<Engine::SceneObject> akObj; // found at the sound's first step
    Engine::Vec3 emitterLastPosition;
    Engine::Vec3 listenerLastPosition;

    DESCRIBE(SoundDoppler, (Engine::Component), speedOfSound, dopplerFactor, emitterFactor, listenerFactor)
};
