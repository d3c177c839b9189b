#pragma once
#include "engine/math/Color.h"
#include "engine/math/Rotation.h"
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include "features/cafe/rhythm/GMusicPlayer.h"

namespace Engine {
class Camera;
}

namespace Game {
// The stage of the rhythm game, with its dancers, its light and its camera. Cut-scenes take the camera along.
class GMusicSceneRoot : public Engine::Component {
  public:
    using Node = Engine::Ref<Engine::SceneObject>;
    using Player = Engine::Ref<GMusicPlayer>;
    using Done = Engine::Callback<void()>;

    Node Position1; // stands
    Node Position2;
    Node Position3;
    Engine::Ref<Engine::Camera> sceneCamera;
    Engine::Color colorAmbient{0.5f, 0.5f, 0.5f, 1};
    Engine::Color colorFog{0.5f, 0.5f, 0.5f, 1};
    Engine::OrderedMap<std::string, Player> players; // "GIRL_MODEL_ACTION"; kept for the next songs

    // Brings the dancers on. With a callback, an opening cut-scene plays first, and then calls it.
    void OnBegin(const GMusicLoader::Song& cfg, const Done& onBegin);
    void OnEnd();      // the dancers go
    void OnComplete(); // the song has been played
    void OnUpdate(float time);
    void SetPaused(bool isPaused); // the dancers and the cut-scene; until the dancers go

    Player LoadPlayer(int girlId, int modelId, int actionId);
    Node Stand(int index) const; // from 1; the stage itself for others than the five
    void Destroy();              // the dancers

    void PlayActionReady();
    void PlayActionGame();
    void PlayActionEnd();
    // Lets a girl's dancers do something else, until a song time if that is above 0.
    void PlayAnimation(int girlIdx, const std::string& controller, const std::string& animation, float endTime);

    void PlayCG(const std::string& name, const std::string& animation);
    void StopCG();
    void ResetCamera();

    void Created() override;
    void Destroyed() override;

    DESCRIBE_CLASS(GMusicSceneRoot, (Engine::Component)); // in the source

  private:
    void ForEachShown(auto function) const;
    void PlayCutScene(const std::string& name, const std::string& animation, const Done& onEnd);
    Engine::Routine WatchCG(Done onEnd);
    void PlayCutSceneSound();
    void StopCutSceneSound();

    Node initCameraRoot;
    Engine::Vec3 initCameraPositon;
    Engine::Rotation initCameraRotation;
    Node currentCG;
    Engine::RoutineHandle watcher;
    std::uint64_t audioCGID = 0;
};
} // namespace Game
