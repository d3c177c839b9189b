/*
 * Measures the fight for one capture point. Contacts put players' records in a list, and the
 * server's physics step turns the time they stay into value for their teams, until the value is
 * full or the point's life has run out. OnComplete then picks the taker and tells the shared
 * OccupyData, which makes the next point current. Nearly everything hangs on IsCounting: contacts
 * and steps are ignored unless the match has begun and this point is the current one.
 */
#include "game/online/team/OccupyPoint.h"
#include "core/Random.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/Headings.h"
#include "game/online/FightConfig.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/team/OccupyData.h"

namespace Online {
using namespace Engine;
using Game::GameMode;

namespace {
constexpr float GroundHeight = 0.1f;
// One team needs 167 seconds of stay: 166 give 498, and the last takes the value to 501. Scoring 2
// for that one makes the players' scores add up to 500.
constexpr int LastSecondScore = 2; // for the player whose second fills the value
constexpr float EfficiencyScale = 0.25f;
constexpr int FullTurnDegrees = 360;
} // namespace

template <class Reader>
void OccupyPoint::DescribeMembers(Reader& d) {
    MEMBERS(OccupyPoint, index, Eff, revivePoint, OccupyVal, Life, complete, belong)
    d.Member("data", &OccupyPoint::data, NotSaved);
    d.Member("players", &OccupyPoint::players, NotSaved);
    MEMBERS(OccupyPoint, OccupyEff, GetBornPoint, IsInPoint, GetOccupyPer, GetOccupyEfficiency)
    PROPERTIES(OccupyPoint, postion)
    d.Constant("secondVal", secondVal);
    d.Constant("completeScore", completeScore);
    d.Constant("offsetAngle", offsetAngle);
    d.Constant("Radius", Radius);
}

REGISTER(OccupyPoint)

void OccupyPoint::Created() {
    Life = LifeSeconds;
    if (!Game::Fight::Ins->room) return;

    data = Game::Fight::Ins->room->occupyData;
    // The index is the key, so two points with the same index would replace each other and shorten
    // the sequence.
    data->points.insert_or_assign(index, this);
}

Vec3 OccupyPoint::postion() {
    if (!pos) pos = Headings::Flat(Object()->Position()) + Vec3::Up * GroundHeight;
    return *pos;
}

void OccupyPoint::OccupyEff(bool show) {
    if (Eff && FightConfig::IsOnlineClient()) Eff->SetActive(show);
}

OccupyPoint::ObjectRef OccupyPoint::RevivePointOf(int teamId) const {
    const std::size_t slot = TeamSlot(teamId);
    if (slot >= revivePoint.size() || !revivePoint[slot])
        throw Error(Text::Format("capture point {0} has no revive point for team {1}", index, teamId));
    return revivePoint[slot];
}

OccupyPoint::ObjectRef OccupyPoint::GetBornPoint(int teamId, int playerIndex) const {
    const ObjectRef place = Scene::New(std::to_string(playerIndex), RevivePointOf(teamId));
    // Places repeat after four players: index 5 gives 450 % 360 = 90 degrees, the same as index 1.
    // Every call makes a new object under the revive point, so call it once for each spawn.
    const int degrees = playerIndex * offsetAngle % FullTurnDegrees;
    place->SetLocalPosition(Headings::Turned(Vec3::Forward, static_cast<float>(degrees)));
    return place;
}

bool OccupyPoint::IsInPoint(std::uint8_t playerIndex) const {
    return std::ranges::any_of(players, [=](const auto& record) { return record->player->index == playerIndex; });
}

int OccupyPoint::GetOccupyPer(int teamId) const {
    // The product is taken in 64 bits and the result is rounded down: 300 gives 60, and an
    // overfull 501 still gives 100.
    return static_cast<int>(std::int64_t{OccupyVal[TeamSlot(teamId)]} * 100 / completeScore);
}

std::string OccupyPoint::GetOccupyEfficiency() const {
    // An untouched life would make the seconds below 0, so this also guards the division.
    if (belong < 0 || Life == LifeSeconds) return "0";

    // Life can end slightly below 0, and is cut there so that the time never exceeds 90 seconds.
    // Example: 501 taken with 30 seconds left is 501 / 60 * 0.25 = 2.09, written as "2.1".
    const float seconds = LifeSeconds - std::max(Life, 0.0f);
    return Text::Format("{0:0.#}", static_cast<float>(OccupyVal.at(belong)) / seconds * EfficiencyScale);
}

bool OccupyPoint::IsCounting() const { return data && data->IsBegin && data->curOccupyPointIndex == index; }

// Returns the record of the player whose girl touches the point; null for others, and while the point doesn't count.
std::shared_ptr<KillData::Data> OccupyPoint::RecordOf(Collider& visitor) const {
    const auto girl = IsCounting() ? visitor.Object()->Get<SchoolPlayerController>() : nullptr;
    const auto player = girl ? girl->RoomPlayer() : nullptr;
    return player ? data->GetPlayerData(player->index) : nullptr;
}

void OccupyPoint::ContactBegan(Collider& other) {
    const auto record = RecordOf(other);
    if (!record || !GameMode::instance) return;

    data->RefreshGuider(/*hide=*/true, record->player->index);
    record->Enter = true;
    // The match clock runs down, so counting waits until it has dropped by 1: a girl who enters at
    // 60 is counted from 59 on.
    record->CheckTime = GameMode::instance->GameleftTime() - 1;
    record->StayTime = 0;
    // A player who touches the point again before her record was dropped restarts her stay, but
    // must not be listed twice, or she would score double.
    if (!IsInPoint(record->player->index)) players.push_back(record);
}

void OccupyPoint::ContactEnded(Collider& other) {
    const auto record = RecordOf(other);
    if (!record) return;

    data->RefreshGuider(/*hide=*/false, record->player->index);
    // Enter is cleared only if the record was in this point's list.
    if (std::erase(players, record) > 0) record->Enter = false;
}

void OccupyPoint::PhysicsStep() {
    if (!FightConfig::IsServer() || !IsCounting() || complete || GameMode::IsEnd()) return;

    // Life is tested before it is reduced, so the step in which it runs out still counts stays,
    // and the point completes in the next one. Once complete is set, the check above keeps
    // OnComplete from running again.
    complete = Life <= 0;
    if (!complete) CountStays();

    if (complete)
        OnComplete();
    else
        std::erase_if(players, [](const auto& record) { return !record->Enter; });
}

void OccupyPoint::CountStays() {
    // The point's time runs down even while nobody is inside.
    Life -= Time::StepLength();
    for (const auto& record : players) {
        // Stops at the player who filled the value, so those after her in the list add nothing
        // more.
        if (complete) return;
        if (!record->Enter || GameMode::instance->GameleftTime() > record->CheckTime) continue;

        record->StayTime += Time::StepLength();
        if (record->StayTime < 1) continue;
        // Subtracting keeps the part beyond the full second, which resetting to 0 would lose at
        // each score.
        record->StayTime -= 1;

        int& value = OccupyVal[TeamSlot(record->player->teamId)];
        value += secondVal;
        complete = value >= completeScore;
        record->PointScore += complete ? LastSecondScore : secondVal;
    }
}

// Returns the team that takes the point: by value, then by players inside, then by chance.
int OccupyPoint::CheckResult() const {
    if (OccupyVal[0] != OccupyVal[1]) return OccupyVal[0] > OccupyVal[1] ? 1 : 2;

    std::array<int, 2> inside{};
    for (const auto& record : players)
        if (record->Enter) ++inside[TeamSlot(record->player->teamId)];
    if (inside[0] != inside[1]) return inside[0] > inside[1] ? 1 : 2;

    // The seed for the draw comes from the match clock; 1 means team 1, and anything else team 2.
    int cursor = Cut(GameMode::instance->GameleftTime());
    return RandomGlobal::Ins.Range(cursor, 0, 2) == 1 ? 1 : 2;
}

void OccupyPoint::OnComplete() {
    const int teamId = CheckResult();
    // Must be set before OnPointTaken, which may publish the state and end the level, because the
    // efficiency text reads "0" while there is no owner.
    belong = static_cast<int>(TeamSlot(teamId));
    data->OnPointTaken(teamId);

    // Once the next point is current, RecordOf returns null here and ContactEnded no longer clears
    // the flag, so it is done by hand for those still inside.
    for (const auto& record : players) record->Enter = false;
    players.clear();
}
} // namespace Online
