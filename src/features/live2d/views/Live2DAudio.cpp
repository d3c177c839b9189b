/*
 * Chooses voice lines for events around a girl and plays them through Live2DMgr, through Audio, or
 * through the second when the first fails. Lines for cards are computed from the kind of suit. The
 * idle timer is static state shared by all callers: it starts from zero at BeginIdleTimer and
 * grows by what UpdateIdleTimer receives while it is open.
 */
#include "features/live2d/views/Live2DAudio.h"
#include "engine/reflect/Register.h"
#include "features/live2d/Live2DMgr.h"
#include "game/audio/Audio.h"
#include "game/audio/PlayerAudioState.h"
#include "game/config/records/Items.h"
#include "game/items/kinds/CharacterCard.h"

REGISTER(Game::Live2DAudio)

namespace Game {
using State = emPlayerAudioState;

void Live2DAudio::TryPlayAudioByLive2D(State state, int girl) {
    if (!Live2DMgr::PlayAudio(state, girl, /*moment=*/false)) Audio::PlayAudio(state, girl);
}

void Live2DAudio::PlayGirlLevelUpAudio(int girl, bool high) {
    TryPlayAudioByLive2D(high ? State::HaoGanDuGaoDengJi : State::HaoGanDuDiDengJi, girl);
}

void Live2DAudio::PlayGirlGiftAudio(int girl, bool liked) {
    // Unlike the level-up lines, this has no fallback to Audio when the call fails.
    Live2DMgr::PlayAudio(liked ? State::SongXiHaoLiWu : State::SongPuTongLiWu, girl, /*moment=*/true);
}

// Returns the line for a card's kind of suit: `first` is that of the first kind, and the others follow.
static std::optional<State> LineFor(const std::shared_ptr<CharacterCardItemBaseInfo>& card, State first) {
    // A missing card or a kind outside this range has no line, and the callers then play nothing.
    if (!card || card->SuitType < CharacterCardSuitType::ZhanShu || card->SuitType > CharacterCardSuitType::QianWei)
        return std::nullopt;
    // A card two places after ZhanShu gets the line two places after `first`. Both enums must
    // therefore keep these values consecutive and in the same order.
    const int place = static_cast<int>(card->SuitType) - static_cast<int>(CharacterCardSuitType::ZhanShu);
    return static_cast<State>(static_cast<int>(first) + place);
}

void Live2DAudio::PlayChangeClothesAudio(const std::shared_ptr<CharacterCardItemBaseInfo>& card) {
    if (const auto line = LineFor(card, State::GengYiShiZhanDou))
        Live2DMgr::PlayAudio(*line, static_cast<int>(card->Detail), /*moment=*/false);
}

void Live2DAudio::PlayerGachaGetAudio(const std::shared_ptr<CharacterCard>& card) {
    const auto info = card ? card->TemplateInfo() : nullptr;
    // LineFor gives nothing for a null info, so info is only read here when it exists.
    if (const auto line = LineFor(info, State::XinKaZhanDou)) Audio::PlayAudio(*line, static_cast<int>(info->Detail));
}

void Live2DAudio::BeginIdleTimer(int) {
    openIdle = true;
    idleTime = 0;
}

void Live2DAudio::UpdateIdleTimer(float deltaTime) {
    if (openIdle) idleTime += deltaTime;
}
} // namespace Game
