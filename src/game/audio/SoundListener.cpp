/*
 * Keeps one listener object alive through the game and shifts the pitch of moving sounds. Get or
 * Create makes the object, Created claims mInstance, and Frame then places the object and calls
 * SoundManager::UnloadDueBanks from time to time, so the timed release of banks depends on the
 * listener being there. SoundDoppler measures movement from one physics step to the next, and
 * needs SetSoundPlayingId again for each new sound on its object.
 */
#include "game/audio/SoundListener.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/sound/SoundComponents.h"
#include "engine/time/Time.h"
#include "game/audio/SoundManager.h"
#include "game/fight/level/LevelGuider.h"
#include "game/package/PackageInfo.h"
#include "game/package/PermissionManager.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

REGISTER(SoundListener, SoundDoppler)

using namespace Engine;
using Game::SoundManager;

constexpr float CameraSearchSeconds = 1;
// Squared metres, so a distance of about 3 cm. Nearer than that the pitch stays as it was, because
// PhysicsStep divides by the squared distance.
constexpr float MinDopplerSquaredDistance = 0.001f;
constexpr float MinDopplerDivisor = 1; // metres a second; an emitter at the speed of sound would make it 0

Ref<SoundListener> SoundListener::Get() { return mInstance ? mInstance : Create(); }

Ref<SoundListener> SoundListener::Create() {
    if (mInstance) return mInstance;
    Scene::New("SoundListener")->Add<SoundListener>();
    // Created subscribes to later scene loads, so the scene that is already there has to be
    // cleared here.
    ClearCameraMainListener();
    return mInstance;
}

void SoundListener::ClearCameraMainListener() {
    const Ref<Camera> camera = Camera::Main();
    const Ref<AudioListener> listener = camera ? camera->Object()->Get<AudioListener>() : nullptr;
    if (!listener) return;
    Scene::Destroy(listener);
    if (const auto emitter = camera->Object()->Get<SoundEmitter>()) Scene::Destroy(emitter);
}

void SoundListener::Created() {
    if (mInstance) {
        Game::Logger::Error("SoundListener always exist.");
        Scene::DestroyNow(this);
        return;
    }

    mInstance = this;
    Scene::Survive(Object());
    Scene::New("WGlobal", Object())->Add<SoundStarter>();
    Object()->GetOrAdd<AudioListener>();
    nextUnloadTime = Time::Now() + unloadMinimumInterval;
    Scene::WhenLoaded().Add(this, [](const Ref<Scene>&) { ClearCameraMainListener(); });
}

void SoundListener::Started() { Object()->GetOrAdd<SoundEmitter>()->heedsEnvironments = false; }

void SoundListener::Frame() {
    // The wait is the time until the next bank is due plus the interval: with 120 seconds left and
    // an interval of 3, the next look comes after 123. If no bank waits, it comes after 3.
    if (Time::Now() > nextUnloadTime)
        nextUnloadTime = Time::Now() + unloadMinimumInterval + SoundManager::UnloadDueBanks();

    // While the followed camera isn't the main one, the search repeats about once a second, so
    // that the main camera takes over when it appears.
    if (Time::Now() > nextCameraSearchTime && !(followCamera && followCamera == Camera::Main())) SearchCamera();
    if (!followCamera) return;
    Object()->SetPosition(followCamera->Object()->Position() + OffsetPosition());
    Object()->SetRotation(followCamera->Object()->Rotation());
}

// The main camera wins; otherwise the last 3D camera.
void SoundListener::SearchCamera() {
    nextCameraSearchTime = Time::Now() + CameraSearchSeconds;
    followCamera = nullptr;

    std::vector<Ref<Camera>> cameras;
    Camera::All(cameras);
    for (const Ref<Camera>& camera : cameras) {
        if (camera->isParallel || camera->Object()->Layer() == Game::Layers::UI) continue;
        followCamera = camera;
        if (camera == Camera::Main()) return;
    }
}

// Frame adds the result to the camera's position, which cancels out: with the camera at (0, 10,
// -5) and the player at (2, 0, 3) the way is (2, -10, 8), and the listener stands at (2, 0, 3).
Vec3 SoundListener::OffsetPosition() const {
    const Ref<SceneObject> player = GetPlayerTransform();
    if (!isBindToPlayer || !player || !followCamera || followCamera != Camera::Main()) return {};
    return player->Position() - followCamera->Object()->Position();
}

Ref<SceneObject> SoundListener::GetPlayerTransform() {
    return Game::LevelGuider::Instance ? Game::LevelGuider::Instance->Object() : nullptr;
}

// A duplicate that Created turned away isn't mInstance, so its end must not clear the sounds of
// the real listener.
void SoundListener::Destroyed() {
    if (mInstance == this && !Game::Utils::IsApplyExitGame) SoundManager::Clear();
}

void SoundListener::FocusChanged(bool hasFocus) {
    const auto& package = Game::PackageInfo::Instance;
    if (!package || (package->langType != Game::LangType::zh_TC && package->langType != Game::LangType::ko_KR)) return;
    Game::PermissionManager::OnApplicationFocus(hasFocus, {"android.permission.WRITE_EXTERNAL_STORAGE"});
}

void SoundDoppler::SetData(float speed, float doppler, float emitter, float listener, std::uint32_t paramPlayingID) {
    speedOfSound = speed;
    dopplerFactor = doppler;
    emitterFactor = emitter;
    listenerFactor = listener;
    SetSoundPlayingId(paramPlayingID);
}

// Forgetting akObj makes the next step a first step, which sets no pitch. Otherwise the jump from
// the old sound's object to the new one's would count as movement.
void SoundDoppler::SetSoundPlayingId(std::uint32_t id) {
    playingId = id;
    akObj = nullptr;
}

void SoundDoppler::PhysicsStep() {
    if (!SoundManager::IsPlaying(playingId)) return;
    const bool isFirstStep = !akObj;
    if (isFirstStep) akObj = SoundManager::GetAkGameObjectByPlayingID(playingId);
    if (!akObj) return;

    // Both velocities are negated: the last position minus the present one.
    const Vec3 emitter = akObj->Position();
    const Vec3 listener = SoundListener::Get()->Object()->Position();
    const float step = Time::StepLength();
    // The exchange stores the present positions ahead of the return below, so a step that sets no
    // pitch still gives the next one its starting point.
    const Vec3 emitterVelocity = (std::exchange(emitterLastPosition, emitter) - emitter) * emitterFactor / step;
    const Vec3 listenerVelocity = (std::exchange(listenerLastPosition, listener) - listener) * listenerFactor / step;

    const Vec3 way = listener - emitter;
    if (isFirstStep || way.SquaredLength() < MinDopplerSquaredDistance) return;
    const auto shifted = [&](Vec3 velocity) {
        const float along = std::min(Dot(way, velocity) / way.SquaredLength(), speedOfSound / dopplerFactor);
        return speedOfSound + along * dopplerFactor;
    };
    const float pitch = shifted(listenerVelocity) / std::max(shifted(emitterVelocity), MinDopplerDivisor);
    Sound::SetParameter("DopplerPitch", pitch, akObj);
}
