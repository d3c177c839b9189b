#pragma once
#include "engine/routine/Callback.h"
#include <array>
#include <memory>
#include <string>
#include <vector>

class Game_Base;

namespace Engine {
class Camera;
class CutScene;
} // namespace Engine

namespace Game {
// Plays the cut-scenes of a level.
class PlayCG {
  public:
    using Call = Engine::Callback<void()>;
    using Sequence = Engine::Ref<Engine::CutScene>;
    // The caller's vote for skipping, and the skip itself, which PlayeCG fills in.
    using OnlineSkip = std::array<Call, 2>;

    // How a cut-scene treats the main camera.
    struct CameraInfo {
        DESCRIBE_CLASS(CameraInfo, ()) {}
    };

    std::shared_ptr<CameraInfo> curCamInfo;

    static PlayCG& Ins();

    // Returns the sequence that plays. If there is none, it calls `pEndCall` at once.
    Sequence PlayeCG(const std::string& CG, const std::string& sequenceCG, bool _isHideMainCamera,
                     bool isCullMainCamera, bool _bHideSkipMovieMenu, bool isPauseBGMusicInBegin,
                     bool _isResumeBGMusicInEnd, const Sequence& sequence, const Call& pEndCall, const Call& pSkipMovie,
                     const Call& FinishCGCall, bool _needOpenBossDescripte,
                     const std::shared_ptr<OnlineSkip>& onlineSkip);
    // Calls `pEndCall` when the boss's introduction is due, and finishes `user` when the sequence is over.
    void OnUpdate(const Sequence& sequence, float transitionPreTime, Game_Base& user, const Call& pEndCall);
    void OnDestroy(const Sequence& sequence);
    static std::vector<Engine::Ref<Engine::Camera>> GetCameras();
};
} // namespace Game
