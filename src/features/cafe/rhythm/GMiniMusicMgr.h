#pragma once
#include "engine/math/Color.h"
#include "engine/render/SceneLight.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include "features/cafe/rhythm/GMusicLoader.h"
#include <optional>

namespace Engine {
class Camera;
}

namespace Game {
class GMusicSceneRoot;

// The rhythm game: opens and closes its stage and its screen.
//
//     GMiniMusicMgr::Get()->Begin(song, onBegin, onEnd);
//     // an opening cut-scene, the song, a closing one; the scripts end it with OnEnd or Replay
class GMiniMusicMgr {
  public:
    using Song = GMusicLoader::Song;
    using Done = Engine::Callback<void()>;

    static inline float LongpressInterval = 0.15f; // seconds between two ticks of a hold
    static inline bool IsRecord = false;           // a chart is recorded instead of played
    static inline float StartPlayTime = -1;        // seconds; above 0, a song starts there, without its cut-scene

    std::shared_ptr<GMusicLoader> loader = std::make_shared<GMusicLoader>();
    Engine::Ref<GMusicSceneRoot> sceneRoot;
    Song curConfig; // null while it is closed

    static std::shared_ptr<GMiniMusicMgr> Get(); // from the data centre

    // Returns how often a note of that length is judged.
    static int TicksOf(float duration);

    // Returns true if a note of that length is held.
    static bool IsHold(float duration) {
        return duration > 0 && LongpressInterval > 0 && duration >= LongpressInterval;
    }

    void Initializa();
    // Does nothing for an unknown song, or without the stage's prefab.
    void Begin(int id, const Done& pBeginPlay, const Done& pEndPlay);
    void Replay(int id); // 0 for the same song
    void OnEnd();
    void OnDestroy(); // the scene ends

    void BackupGlobalColor();
    void RestoreGlobalColor();

    int GetComboScore(int id);

    static std::vector<Song> NewMusicList() { return {}; } // for scripts, which hand it to GetAllMusic

    void GetAllMusic(std::vector<Song>& list);

    DESCRIBE_CLASS(GMiniMusicMgr, ()); // in the source

  private:
    struct Light {
        Engine::Color ambient;
        Engine::SceneLight::Fog fog;
    };

    bool LoadStage();
    void StartStage(bool hasOpening);

    Engine::Ref<Engine::Camera> mainCamera; // switched off meanwhile
    Done onEndPlay;
    std::optional<Light> backup; // the scene's, while the stage's is on
};
} // namespace Game
