/*
 * Builds one record per player of the fight and works out figures and short texts from it. Some
 * figures are read through the record's link to the room player, others come from the record's own
 * fields and the loading times. After init has filled the list from the fight's players, the
 * indexed access, the walk and the sum work on that list.
 */
#include "core/Capped.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/fight/level/Fight.h"
#include "game/fight/results/Kills.h"
#include "game/fight/results/LevelLog.h"
#include "game/online/room/RoomPlayer.h"

REGISTER(Game::PlayerList)
REGISTER_AS(Game::PlayerList::player, "Game.PlayerList.player")
REGISTER_AS(Game::PlayerList::player::info, "Game.PlayerList.player.info")

namespace Game {
namespace {
using Online::RoomPlayer;

// Returns a field or a figure of the record's room player; nothing once she is gone.
template <class Member>
auto Of(const PlayerList::player& record, Member member) -> std::decay_t<std::invoke_result_t<Member, RoomPlayer&>> {
    // The lock holds a shared reference until the return, so she cannot vanish between the check
    // and the read.
    const auto player = record.roomPlayer.lock();
    // Gives 0 for the numbers and an empty string for SystemHardware.
    if (!player) return {};
    return std::invoke(member, *player);
}
} // namespace

int PlayerList::player::RescueTimes() const { return Of(*this, &RoomPlayer::RescueTimes); }

int PlayerList::player::BeRescuedTimes() const { return Of(*this, &RoomPlayer::BeRescuedTimes); }

int PlayerList::player::PayReviveTimes() const { return Of(*this, &RoomPlayer::PayReviveTimes); }

int PlayerList::player::SemiDuration() const { return Of(*this, &RoomPlayer::SemiDuration); }

int PlayerList::player::AutoDuration() const { return Of(*this, &RoomPlayer::AutoDuration); }

int PlayerList::player::BattleGroupId() const { return Of(*this, &RoomPlayer::BattleGroupId); }

int PlayerList::player::GraphicsSetting() const { return Of(*this, &RoomPlayer::GraphicsSetting); }

int PlayerList::player::OfflineTime() const { return static_cast<int>(Of(*this, &RoomPlayer::OfflineTime)); }

std::string PlayerList::player::SystemHardware() const { return Of(*this, &RoomPlayer::SystemHardware); }

int PlayerList::player::killCount() const { return Kills::LongestBurst(killLst, 1); }

std::string PlayerList::player::MeanFPS() const {
    // With 1800 frames in 60 seconds the second figure is 30. It is 0 while no time has been
    // counted, which avoids a division by zero.
    std::string text =
        Engine::Text::Format("{0}-{1}", LevelLog::LevelTime(), totalTime > 0 ? totalFrame / totalTime : 0);
    for (const int seconds : lstFps) text += "-" + std::to_string(seconds);
    return text;
}

std::string PlayerList::player::LoadTime() const {
    // Loading begun at 10, the scene done at 14 and the preload at 17.5 give 7.5-3.5-4.0: the
    // first span is the sum of the other two.
    const float begin = LevelLog::timeBeginLoading;
    return Engine::Text::Format("{0:N1}-{1:N1}-{2:N1}", timePreloadLoadingEnd - begin,
                                timePreloadLoadingEnd - timeSceneLoadingEnd, timeSceneLoadingEnd - begin);
}

void PlayerList::init() {
    players_info.clear();
    for (const auto& roomPlayer : Fight::Players())
        players_info.emplace_back(std::make_shared<player>())->roomPlayer = roomPlayer;
}

std::shared_ptr<PlayerList::player> PlayerList::Item(int index) const {
    return index >= 0 && index < size() ? players_info[index] : nullptr;
}

// An index outside the list is ignored and does not make it grow. A null record is stored as it
// is, so readers must expect null.
void PlayerList::SetItem(int index, const std::shared_ptr<player>& record) {
    if (index >= 0 && index < size()) players_info[index] = record;
}

void PlayerList::Foreach(const Engine::Callback<void(std::shared_ptr<player>)>& call) const {
    for (int index = 0; call && index < size(); ++index) call(Item(index));
}

int PlayerList::Sum(int player::*counter) const {
    int sum = 0;
    for (const auto& record : players_info)
        if (record) AddCapped(sum, (*record).*counter);
    return sum;
}
} // namespace Game
