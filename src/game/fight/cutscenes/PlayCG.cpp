#include "game/fight/cutscenes/PlayCG.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

namespace Game {
REGISTER(PlayCG::CameraInfo)

PlayCG& PlayCG::Ins() {
    static PlayCG player;
    return player;
}

PlayCG::Sequence PlayCG::PlayeCG(const std::string&, const std::string&, bool, bool, bool, bool, bool, const Sequence&,
                                 const Call& pEndCall, const Call&, const Call&, bool,
                                 const std::shared_ptr<OnlineSkip>&) {
    NOT_BUILT("finds and starts a cut-scene");
    pEndCall();
    return nullptr;
}

void PlayCG::OnUpdate(const Sequence&, float, Game_Base&, const Call&) { NOT_BUILT("watches for the cut-scene's end"); }

void PlayCG::OnDestroy(const Sequence&) { NOT_BUILT("ends the cut-scene"); }

std::vector<Engine::Ref<Engine::Camera>> PlayCG::GetCameras() { return NOT_BUILT("lists the cameras of the scene"); }
} // namespace Game
