#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

class Game_Base;

namespace Engine {
class Action;
class Camera;
class CutScene;
} // namespace Engine

// What the scripts' skip button holds.
struct LuaSkipMovie {
    Engine::Callback<void()> call;

    void CallSkip() const {
        if (call) call();
    }

    DESCRIBE(LuaSkipMovie, (), call, CallSkip)
};

namespace Game {
// How an online cut-scene is skipped: the button votes, and the level's action skips as soon as everybody agrees.
struct SkipCalls {
    Engine::Callback<void()> vote;
    Engine::Callback<void()> skip; // PlayCG fills it in
};

// Plays the cut-scenes of a level, one at a time. Meanwhile the level's camera is off, and so are the fight's screens.
//
// The camera comes back in the last second, the boss is introduced right before the end, and the screens return 2 s
// after it. Skipping does at once what is left of the scene.
class PlayCG {
  public:
    using Call = Engine::Callback<void()>;
    using Sequence = Engine::Ref<Engine::CutScene>;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    struct Request {
        Sequence sequence; // when null, the child `sequenceCG` of the object `CG`
        std::string CG;
        std::string sequenceCG;
        bool isHideMainCamera = false;
        bool isCullMainCamera = false;
        bool bHideSkipMovieMenu = false;
        bool isPauseBGMusicInBegin = false;
        bool isResumeBGMusicInEnd = false;
        bool needOpenBossDescripte = false;
        Call whenSkipped; // also called when there is nothing to play
        Call whenFinished;
        Call introduceBoss;                   // after a skip; OnUpdate does it otherwise
        std::shared_ptr<SkipCalls> skipCalls; // only online
    };

    // How a cut-scene treats the main camera.
    class CameraInfo {
      public:
        Sequence seq;
        bool isHideMainCamera = false; // switches it off
        bool isCullMainCamera = false; // lets it draw nothing

        void Active(bool isActive);
        Engine::Ref<Engine::Camera> GetMainCamera();

      private:
        Engine::Ref<Engine::Camera> _mainCamera;
        std::optional<int> lastMainCameraCull;

        DESCRIBE(CameraInfo, (), seq, isHideMainCamera, isCullMainCamera, Active, GetMainCamera)
    };

    std::shared_ptr<CameraInfo> curCamInfo; // while a cut-scene has the camera

    static PlayCG& Ins();

    // Returns the sequence that plays; null if there is none.
    Sequence PlayeCG(const Request& request);
    // Calls `pEndCall` when the boss's introduction is due, and finishes `user` when the sequence is over. That is at
    // the share `transitionPreTime` of its length.
    void OnUpdate(const Sequence& sequence, float transitionPreTime, Game_Base& user, const Call& pEndCall);
    void OnDestroy(const Sequence& sequence);

    static std::vector<Engine::Ref<Engine::Camera>> GetCameras();
    static std::shared_ptr<CameraInfo> GetCameraInfo(const Sequence& sequence); // null unless it has the camera

  private:
    static Sequence Find(const std::string& CG, const std::string& sequenceCG);
    static void Show(const Sequence& sequence);
    void NoteParents();
    void TakeCamera(const Request& request);
    void OpenSkipButton(const Request& request);
    void FinishSequence();
    void SkipToEnd() const;
    void GiveBack();
    void RecoverCamera();
    void FinishState();

    Sequence playing;
    bool isExecuted = false; // from the start of a cut-scene until it has been finished
    float length = 0;        // of the cut-scene, which may destroy itself at its end
    bool bHideSkipMovieMenu = false;
    bool isResumeBGMusicInEnd = false;
    bool needOpenBossDescripte = false; // … is still to come
    std::shared_ptr<LuaSkipMovie> skip;
    Engine::Ref<Engine::Action> user; // the level's action
    std::uint32_t hudTimer = 0;
    std::vector<std::pair<ObjectPtr, ObjectPtr>> parents; // of what a cut-scene may hang below itself
};
} // namespace Game
