// The room records of a team fight.
#include "game/config/settings/Localization.h"
#include "game/online/link/Plausible.h"
#include "game/online/status/Entries.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/team/KillData.h"
#include "game/online/team/OccupyData.h"
#include "game/online/team/OccupyPoint.h"
#include "game/online/team/TeamStages.h"
#include "game/ui/dialogs/MessageBox.h"

namespace Online {
namespace {
using Numbers = KillData::Data;

// In the order of the wire.
constexpr std::array Scores{&Numbers::killScore, &Numbers::damageScore,  &Numbers::survivalScore,
                            &Numbers::kdScore,   &Numbers::killMaxScore, &Numbers::mvpScore,
                            &Numbers::winScore,  &Numbers::totalScore};
// The writer and the reader both walk this list, so its order is the order of the bytes. Version
// isn't in it and doesn't travel.
constexpr std::array KillBytes{&RoomStatusMsg::Data::killerId, &RoomStatusMsg::Data::killerC,
                               &RoomStatusMsg::Data::deathId, &RoomStatusMsg::Data::deathC,
                               &RoomStatusMsg::Data::deathKillC};

// The count must fit in one byte: 255 is the largest size that arrives intact, and 256 would be
// written as 0.
void WriteCount(MemWrite& write, std::size_t count) { write.WriteByte(static_cast<std::uint8_t>(count)); }

// The pairs go out in the order in which they were inserted, not sorted by place.
void WritePlaces(MemWrite& write, const RoomStatusGlobalSkill::ByPlace& places) {
    WriteCount(write, places.size());
    for (const auto& [place, value] : places) {
        write.WriteByte(place);
        write.WriteByte(value);
    }
}

void ReadPlaces(MemReader& reader, RoomStatusGlobalSkill::ByPlace& places) {
    // The body holds the whole map, so a place that has been emptied is recognised only by its
    // absence.
    places.clear();
    for (int left = reader.ReadByte(); left > 0; --left) {
        // The place needs a statement of its own: in an assignment the right side is evaluated
        // first, so reading both in one line would take the value for the place.
        const std::uint8_t place = reader.ReadByte();
        places[place] = reader.ReadByte();
    }
}

// A point that the map lacks travels as zeros.
void WritePoint(MemWrite& write, const OccupyData::Point& point) {
    // The fraction is dropped, so a Life of 12.7 arrives as 12.
    write.WriteByte(point ? static_cast<std::uint8_t>(static_cast<int>(point->Life)) : 0);
    for (const int value : point ? point->OccupyVal : std::array<int, 2>{}) write.WriteInt(value);
}

void ReadPoint(MemReader& reader, const OccupyData::Point& point) {
    // All nine bytes are read before the null check. Otherwise the next point would start in the
    // middle of this one.
    const float life = reader.ReadByte();
    const std::array values{Plausible(reader.ReadInt()), Plausible(reader.ReadInt())};
    if (!point) return;

    point->Life = life;
    point->OccupyVal = values;
}
} // namespace

// ---- Scores

void RoomStatusKillInfo::Update(std::shared_ptr<KillData> data) {
    // The object is shared, not copied, so Write sends what it holds at that moment. Later changes
    // to it need another Update to get a new version.
    killData = std::move(data);
    UpdateVersion();
}

// Needs killData, which Update or Read sets. Each player takes 35 bytes: the index, two counts and
// eight scores of four bytes.
void RoomStatusKillInfo::Write(MemWrite& write) {
    WriteCount(write, killData->players.size());
    for (const auto& [index, player] : killData->players) {
        write.WriteByte(index);
        write.WriteByte(player->killCount);
        write.WriteByte(player->deathCount);
        for (const auto score : Scores) write.WriteInt((*player).*score);
    }
}

void RoomStatusKillInfo::Read(MemReader& reader) {
    if (!killData) killData = KillData::Current().shared_from_this();

    for (int left = reader.ReadByte(); left > 0; --left) {
        const auto player = killData->GetPlayerData(reader.ReadByte());
        // An unknown player ends the reading. The players before her keep their new values, but
        // OnChange isn't called.
        if (!player) return;

        player->killCount = reader.ReadByte();
        player->deathCount = reader.ReadByte();
        for (const auto score : Scores) (*player).*score = Plausible(reader.ReadInt());
    }
    killData->OnChange();
}

// ---- The kill feed

void RoomStatusMsg::Send(std::uint8_t killId, std::uint8_t killC, std::uint8_t death, std::uint8_t deathC,
                         std::uint8_t deathKillC) {
    // The version must move first, because the entry is stamped with it. With the old number, the
    // kill would count as known to a receiver who has acknowledged the previous one.
    UpdateVersion();
    Results.push_back({Version, killId, killC, death, deathC, deathKillC});
    // A fifth kill pushes out the oldest, even if some receiver still lacks it.
    if (Results.size() > MaxResults) Results.pop_front();
}

void RoomStatusMsg::WriteSince(std::uint32_t acknowledged, MemWrite& write) {
    // The callback writes only the five bytes of one kill. The count that Read expects in front
    // comes from WritePendingEntries.
    WritePendingEntries(write, acknowledged, Results, [&](const Data& kill) {
        for (const auto field : KillBytes) write.WriteByte(kill.*field);
    });
}

// Results stays untouched here: each kill goes straight to the current KillData.
void RoomStatusMsg::Read(MemReader& reader) {
    for (int left = reader.ReadByte(); left > 0; --left) {
        Data kill;
        for (const auto field : KillBytes) kill.*field = reader.ReadByte();
        KillData::Current().OnClientKill(kill.killerId, kill.killerC, kill.deathId, kill.deathC, kill.deathKillC);
    }
}

// ---- Pick-ups

void RoomStatusGlobalSkill::RemoveSkill(std::uint8_t idx) {
    // An empty place erases nothing and moves no version, so the record isn't sent again for it.
    if (skills.erase(idx)) UpdateVersion();
}

void RoomStatusGlobalSkill::RemoveItem(std::uint8_t idx) {
    if (items.erase(idx)) UpdateVersion();
}

void RoomStatusGlobalSkill::Write(MemWrite& write) {
    write.WriteByte(refeshSkillIndex);
    write.WriteUShort(time);
    WritePlaces(write, skills);
    WritePlaces(write, items);
}

void RoomStatusGlobalSkill::Read(MemReader& reader) {
    // Kept aside, because the old count is still needed for the comparison below.
    const std::uint8_t refresh = reader.ReadByte();
    time = reader.ReadUShort();
    ReadPlaces(reader, skills);
    ReadPlaces(reader, items);

    // Stores the new count and compares the old one. A body sent because something was picked up
    // has the same count, so it shows no message.
    if (std::exchange(refeshSkillIndex, refresh) != refresh)
        Game::MessageBox::Simple(Game::Localization::Get("ui.UI_PVP2.skillshow"));
    // Without a current stage the fields are still stored. The skills are passed with time, as
    // their values are only entries of the list that it names.
    if (const auto stage = BattleTeamFightingStage::Current()) {
        stage->OnReceiveDropSkillData(time, skills);
        stage->OnReceiveDropItemData(items);
    }
}

// ---- Capture points

void RoomStatusOccupyInfo::Update(std::shared_ptr<OccupyData> data) {
    occupyData = std::move(data);
    UpdateVersion();
}

void RoomStatusOccupyInfo::Write(MemWrite& write) {
    const OccupyData& state = *occupyData;
    // The player count comes before the current point's index, and the players follow both. Read
    // relies on this order.
    WriteCount(write, state.players.size());
    write.WriteByte(static_cast<std::uint8_t>(state.curOccupyPointIndex));
    for (const auto& [index, player] : state.players) {
        write.WriteByte(index);
        write.WriteBool(player->Enter);
        write.WriteInt(player->PointScore);
    }

    WriteCount(write, state.points.size());
    // Points carry no index of their own, so both sides must number them alike.
    for (int index = 0; index < std::ssize(state.points); ++index) WritePoint(write, state.points.Get(index));
    for (const int taken : state.OccupyNum) write.WriteByte(static_cast<std::uint8_t>(taken));
}

void RoomStatusOccupyInfo::Read(MemReader& reader) {
    if (!occupyData) occupyData = OccupyData::Current().shared_from_this();
    OccupyData& state = *occupyData;

    const int playerCount = reader.ReadByte();
    const int current = reader.ReadByte();
    // Decided before the index is overwritten, and used twice: for each player in the loop, and
    // for the effects at the end.
    const bool isNewPoint = std::exchange(state.curOccupyPointIndex, current) != current;
    for (int i = 0; i < playerCount; ++i) {
        const std::uint8_t index = reader.ReadByte();
        const auto player = state.GetPlayerData(index);
        // Leaves the points and the taken counts as they were and skips OnChange, though the
        // current index has already moved.
        if (!player) return;

        if (isNewPoint) state.RefreshGuider(/*hide=*/false, index);
        player->Enter = reader.ReadBool();
        player->PointScore = Plausible(reader.ReadInt());
    }

    const int pointCount = reader.ReadByte();
    for (int index = 0; index < pointCount; ++index) ReadPoint(reader, state.points.Get(index));
    for (int& taken : state.OccupyNum) taken = reader.ReadByte();

    // Waits until the points and counts are stored, so that it runs on the new state.
    if (isNewPoint) state.RefreshEff();
    state.OnChange();
}
} // namespace Online
