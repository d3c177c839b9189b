// A girl's voice, and her pose at the end of the game.
#include "core/events/Events.h"
#include "engine/random/Random.h"
#include "game/audio/Audio.h"
#include "game/audio/PlayerAudioState.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/FeatureManage.h"
#include "game/fight/level/GameEndType.h"
#include "game/fight/sound/LevelSound.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/team/KillData.h"

using namespace Engine;
using namespace Game;
using enum emGameEndType;

namespace {
constexpr int AnyGirl = -1;
constexpr float ParameterBlendSeconds = 0.2f;
constexpr float WholePercent = 100;

// A team fight ends in success for everybody.
bool HasLostTeamFight(const SchoolPlayerController& girl) {
    const auto player = Online::FightConfig::isTeamFight() ? girl.RoomPlayer() : nullptr;
    const auto record = player ? Online::KillData::Current().GetPlayerData(player->index) : nullptr;
    return record && record->winScore <= 0;
}
} // namespace

std::uint64_t SchoolPlayerController::PlayAudioFormPlayer(emPlayerAudioState state, const ObjectRef& target) {
    return Online::FightConfig::IsServer() ? 0 : Audio::PlayAudioFormPlayer(state, target, AnyGirl);
}

void SchoolPlayerController::AnimEventSetRTPC(const std::string& text) {
    const std::vector<std::string> parts = Text::Split(text, ";");
    if (parts.size() < 3) {
        Logger::Error("AnimEventSetRTPC needs \"name;min;max\", not \"{0}\"", text);
        return;
    }

    const float chance = parts.size() > 3 ? Text::To<float>(parts[3]) : WholePercent;
    if (Random::Float(0, WholePercent) >= chance) return;
    const float value = Random::Float(Text::To<float>(parts[1]), Text::To<float>(parts[2]));
    Audio::SetParameter(parts[0], value, /*playingId=*/0, ParameterBlendSeconds);
}

void SchoolPlayerController::GameEndPlayAudio(emGameEndType reason) {
    if (reason == GET_PlayerDied) return;

    const bool hasWon = reason == GET_Success;
    if (hasWon) LevelSound::Ins().PlayMissionCompleteVoice(this);
    PlayAudioFormPlayer(hasWon ? emPlayerAudioState::LevelPassSuccess : emPlayerAudioState::GameOver, Object());
}

void SchoolPlayerController::PlayWinnerOrLoserAnimation(bool hasWon) {
    const FeatureManage& features = FeatureManage::Instance();
    character->ChangeAnimators(features.GetWinLoseAnimator(fightingData->GirlID, fightingData->mainCardModelId));
    character->PlayAnimation(Text::Format(hasWon ? "winner_girl{0}" : "loser_girl{0}", fightingData->GirlID));
    if (hasWon) features.Settlement(fightingData);
}

void SchoolPlayerController::NotifyGameEnd(const Arguments& arguments) {
    if (arguments.empty() || !member) return;
    auto reason = arguments[0].As<emGameEndType>();
    if (reason == GET_PlayerDied) return;

    isEndGame = true;
    moveDirection = {};
    if (Online::FightConfig::IsServer()) return;
    if (Online::FightConfig::isEC() && IsDead()) return; // she has vanished, and others may have her weapons

    if (reason == GET_Success && HasLostTeamFight(*this)) reason = GET_Fail;
    GameEndPlayAudio(reason);
    RemoveControlStates();
    RemoveAllEffect();
    EndEvadeAndDash();
    ResetState();
    SetCharacterCamp(ECharacterCamp::ECP_Neutrally);
    character->HidenWeapon(true);

    const bool hasLost = reason == GET_NpcDied || reason == GET_TimeOver || reason == GET_Fail;
    if (reason == GET_Success || hasLost) PlayWinnerOrLoserAnimation(!hasLost);
    Events::Dispatch(Events::Type::RoleOnFireFlashLightDisable);
}
