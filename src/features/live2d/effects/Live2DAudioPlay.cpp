/*
 * Starts the sounds of a motion in the order of its list. BeginPlay takes the motion and goes back
 * to the first sound; NotifyPlayTime starts the one at the index once its time has come, at most
 * one per call. A sound therefore holds back those behind it until it has started itself.
 */
#include "features/live2d/effects/Live2DAudioPlay.h"
#include "engine/reflect/Register.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/views/UI_VoiceBubble.h"
#include "game/audio/Audio.h"
#include "game/ui/dialogs/UI_Guide.h"

REGISTER(Game::Live2DAudioPlay)

namespace Game {
void Live2DAudioPlay::BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) {
    cfg = next ? next->motion : nullptr;
    index = 0;
}

void Live2DAudioPlay::NotifyPlayTime(float time) {
    // What falls due during a forced guide waits for its end.
    if (!cfg || index >= cfg->lstSound.size() || time < cfg->lstSound[index].startTime || UI_Guide::IsInForceGuide())
        return;
    const auto model = Object()->Get<Live2DModel>();
    if (!model) return;

    // The index moves on before anything plays, so a sound that is kept silent or gives id 0 isn't
    // tried again.
    const Live2D::SoundCfg& sound = cfg->lstSound[index++];
    const auto facade = model->Interface.lock();
    const bool isSilent = DontPlayL2dVoice && facade && facade->live2dCard;
    const bool hasId = sound.audio > 0;
    std::uint64_t id = 0;
    if (!isSilent) id = hasId ? Audio::PlayAudioById(sound.audio, model->girl) : Audio::PlaySound(sound.path);
    model->SetVoice({0, Live2DModel::AudioType::Event, id});
    if (id != 0)
        UI_VoiceBubble::Show(hasId ? Audio::LastPlayerAudioName().value_or("") : sound.path, model, id,
                             /*bRight=*/true);
}
} // namespace Game
