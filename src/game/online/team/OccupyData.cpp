/*
 * Keeps the shared state of a fight for capture points and moves it from one point to the next.
 * Each OccupyPoint enters itself in the points map and reports here when it is taken; the count
 * then either advances curOccupyPointIndex or settles the winner and ends the level. On the
 * server, a timer started by BeginTimer publishes the state until the match is over. On clients,
 * the same class drives the guide icon, the effects and the capture screen. Init comes first,
 * since scores and revive places are worked out from the players' records.
 */
#include "game/online/team/OccupyData.h"
#include "core/events/EventName.h"
#include "core/events/GameEvent.h"
#include "core/events/Timer.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/Headings.h"
#include "game/hud/modes/UI_FightPvp.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/team/OccupyPoint.h"

namespace Online {
using namespace Engine;
using namespace Game;

namespace {
constexpr float PublishPeriodSeconds = 0.5f;
constexpr int CircleDegrees = 360;
} // namespace

template <class Reader>
void OccupyData::DescribeMembers(Reader& d) {
    MEMBERS(OccupyData, players, points, IsBegin, curOccupyPointIndex, OccupyNum, onUpdate)
    MEMBERS(OccupyData, Init, BeginTimer, GetCurOccupyPoint, GetPreOccupyPoint, GetNextOccupyPoint, UpdateSuccess,
            OnPlayerDeath, GetPlayerData, GetTeamScore, GetTeamPointCount, GetBronPos, GetOccupyEfficiency,
            RefreshGuider, ShowGuider, RefreshEff, OnChange)
    PROPERTIES(OccupyData, Require)
}

REGISTER(OccupyData)

OccupyData& OccupyData::Current() {
    if (!Fight::Ins->room) throw Error("there are no capture points without a room");
    return *Fight::Ins->room->occupyData;
}

void OccupyData::Init(const BaseRoom& room) { players = room.killData->players; }

void OccupyData::BeginTimer() {
    if (!FightConfig::isOccupy()) return;
    IsBegin = true;

    if (FightConfig::IsServer()) {
        // A repeated call must not add a second timer, which would publish the state twice as
        // often and lose the first timer's id.
        if (publishTimer == 0)
            publishTimer = Timer::Add(0, PublishPeriodSeconds, {weak_from_this(), &OccupyData::OnPublishTimer});
        return;
    }

    ShowGuider();
    RefreshEff();
    if (UI_FightPvp::Ins) UI_FightPvp::Ins->OpenOccupyUI();
    UI_FightProxy::ShowTime(false);
}

void OccupyData::OnPublishTimer() {
    // The stored id goes back to 0 as the timer is deleted, so that BeginTimer can start a new
    // one.
    if (GameMode::IsEnd())
        Timer::Delete(std::exchange(publishTimer, 0));
    else
        Publish();
}

void OccupyData::Publish() { Fight::Ins->room->roomStatus->RoomStatusOccupyInfo().Update(shared_from_this()); }

OccupyData::Point OccupyData::GetCurOccupyPoint() const { return points.Get(curOccupyPointIndex); }

OccupyData::Point OccupyData::GetPreOccupyPoint() const { return points.Get(curOccupyPointIndex - 1); }

OccupyData::Point OccupyData::GetNextOccupyPoint() const { return points.Get(curOccupyPointIndex + 1); }

void OccupyData::OnPointTaken(int teamId) {
    // With 5 points Require is 3, so a team that takes the first three wins and the last two are
    // never played. With 4 points it is also 3, so 2:2 is possible, and the fight then ends
    // because no point follows. The index stays on the last point in that case.
    const int taken = ++OccupyNum[TeamSlot(teamId)];
    if (taken < Require() && curOccupyPointIndex + 1 < std::ssize(points)) {
        ++curOccupyPointIndex;
        return;
    }

    UpdateSuccess();
    GameMode::instance->GameEnd(emGameEndType::GET_Success);
}

void OccupyData::UpdateSuccess() {
    KillData::Current().SetWinner(OccupyNum[0] > OccupyNum[1] ? 1 : 2);
    Publish(); // so that the deciding point arrives with the end
}

void OccupyData::OnPlayerDeath(const RoomPlayer& player) {
    // Clearing the flag is enough: the point stops counting a record without it, and drops the
    // record from its own list in its next physics step.
    if (const auto data = GetPlayerData(player.index)) data->Enter = false;
}

int OccupyData::GetTeamScore(int teamId) const {
    int score = 0;
    for (const auto& [index, data] : players)
        if (data->player->teamId == teamId) score += data->PointScore;
    return score;
}

int OccupyData::GetTeamPointCount(int teamId) const {
    // An id other than 1 or 2 gives 0 here, so it can't index outside the two counters.
    return teamId == 1 || teamId == 2 ? OccupyNum[TeamSlot(teamId)] : 0;
}

Vec3 OccupyData::GetBronPos(std::uint8_t playerIndex) const {
    // The point before serves as a fallback when no point is entered under the current index.
    const Point point = GetCurOccupyPoint() ? GetCurOccupyPoint() : GetPreOccupyPoint();
    const auto player = Fight::Ins->room ? Fight::Ins->room->FindPlayerByIndex(playerIndex) : nullptr;
    if (!point || !player) throw Error(Text::Format("there is no capture point to revive player {0} at", playerIndex));

    // Spreads the players evenly on a circle around the revive point. With 8 players each gets 45
    // degrees, so index 3 stands at 135. The division is in whole degrees and comes before the
    // multiplication: 7 players get 51 each.
    const int degrees = players.empty() ? 0 : CircleDegrees / static_cast<int>(players.size()) * playerIndex;
    return point->RevivePointOf(player->teamId)->Position() +
           Headings::Turned(Vec3::Forward, static_cast<float>(degrees));
}

std::string OccupyData::GetOccupyEfficiency() const {
    if (points.empty()) return "NULL";

    std::string text;
    for (int index = 0; index < std::ssize(points); ++index) {
        // A missing index still writes "0", so that a number's position in the text tells which
        // point it belongs to.
        const Point point = points.Get(index);
        if (index > 0) text += '-';
        text += point ? point->GetOccupyEfficiency() : "0";
    }
    return text;
}

void OccupyData::RefreshGuider(bool hide, std::uint8_t index) const {
    // Contacts are reported for any player, but the guide belongs to the screen, so other players'
    // indexes are ignored.
    if (!FightConfig::IsOnlineClient() || index != Fight::Ins->LocalPlayerIndex) return;

    if (hide)
        GlobalEvent::dispatch(eEventName::OnHideFbGuideIcon, {0});
    else if (GetCurOccupyPoint())
        ShowGuider();
}

void OccupyData::ShowGuider() const {
    const Point point = GetCurOccupyPoint();
    GlobalEvent::dispatch(eEventName::OnShowFbGuideIcon, {point ? point->Object() : nullptr});
}

// All earlier points, since a client that rejoins may pass several at once.
void OccupyData::RefreshEff() const {
    for (const auto& [index, point] : points)
        if (point && index <= curOccupyPointIndex) point->OccupyEff(/*show=*/index == curOccupyPointIndex);
}

void OccupyData::OnChange() {
    // The lambda holds a bare pointer and the weak reference doesn't keep the object alive, so the
    // two must be passed together.
    Timer::Add(ScreenRefreshDelay, {weak_from_this(), [this] { onUpdate(); }});
}
} // namespace Online
