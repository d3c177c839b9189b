#include "features/live2d/Live2DMgr.h"
#include "engine/NotBuilt.h"
#include "engine/text/Text.h"

namespace Game {
std::string Live2DMgr::GetName(int girlId, int suitId) {
    return Engine::Text::Format("girl{0:D2}_l2d{1:D2}", girlId, suitId);
}

std::string Live2DMgr::GetPath(int girlId, int suitId, const std::string& name) {
    NOT_BUILT("tells suits that are made with 2D animation");
    return Engine::Text::Format("Assets/_Game/AssetBundle/Live2D/girl{0:D2}/l2d{1:D2}/{2}_model.prefab", girlId, suitId,
                                name);
}

void Live2DMgr::Initialize() { NOT_BUILT("sets the models' manager up"); }

void Live2DMgr::UnloadAll() { NOT_BUILT("unloads all models"); }

void Live2DMgr::CustomUpdate() { NOT_BUILT("steps the models"); }

void Live2DMgr::CustomLateUpdate() { NOT_BUILT("poses the models"); }

void Live2DMgr::PreloadHidden(int, int) { NOT_BUILT("loads a model and hides it"); }

void Live2DMgr::NoticeLive2dEnableLevel(std::uint16_t, const gsproto::NoticeLive2dEnableLevel&) {
    NOT_BUILT("sets how far a model may be touched");
}

void Live2DMgr::NoticeLive2dHX(std::uint16_t, const gsproto::NoticeLive2dHX&) { NOT_BUILT("sets a state of models"); }

void Live2DMgr::NoticeLive2dEnableLevelGirls(std::uint16_t, const gsproto::NoticeGirlEnableLevel&) {
    NOT_BUILT("sets how far girls may be touched");
}

void Live2DMgr::NoticeLive2dHXGirls(std::uint16_t, const gsproto::NoticeGirlHX&) { NOT_BUILT("sets a state of girls"); }

void Live2DMgr::PlayAudio(emPlayerAudioState, int, bool) { NOT_BUILT("queues a voice line of a girl's character"); }
} // namespace Game
