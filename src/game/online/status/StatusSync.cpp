#include "game/online/status/StatusSync.h"
#include "core/Logger.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/Command.h"
#include "game/online/link/Complaints.h"
#include "game/online/link/MemStream.h"
#include "game/online/room/ClientRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/GlobalStatus.h"
#include "game/online/status/LocalStatus.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/units/DamageStatus.h"
#include <bitset>

namespace Online {
using Game::Fight, Game::Logger;

namespace {
constexpr int RecordHeaderBytes = 7;
constexpr std::size_t MaxRecordsPerBody = 255;
constexpr std::size_t MaxVersionsPerBody = 254;

using RecordTypes = std::bitset<256>;

// Returns null if the fight has no such entity.
std::shared_ptr<StatusEntity> FindEntity(StatusType type, std::uint16_t ownerIndex) {
    const auto& room = Fight::Ins->room;
    if (!room) return nullptr;

    switch (type) {
    case StatusType::Damage: {
        const auto unit = Game::DamageCompentList::Instance().FindByIndex(ownerIndex);
        return unit ? unit->damageStatus : nullptr;
    }
    case StatusType::PlayerLocal: {
        const auto player = room->FindPlayerByIndex(ownerIndex);
        return player ? player->localStatus : nullptr;
    }
    case StatusType::PlayerServer: {
        const auto player = room->FindPlayerByIndex(ownerIndex);
        return player ? player->playerStatus : nullptr;
    }
    case StatusType::Room:
        return room->roomStatus;
    case StatusType::Global:
        return room->globalStatus;
    }
    return nullptr;
}

// ---- Sending

// What decides the bytes of an entity's body, within one step.
struct BodyRequest {
    StatusType type;
    std::uint32_t acknowledged;
    bool isForOwner;
};

// Only the oldest events go out until they are acknowledged: the acknowledgement of a later batch would cover a lost
// one.
void CollectEvents(const GlobalStatus& log, std::uint32_t acknowledged, std::vector<Status*>& pending) {
    const auto& events = log.statusNeedUpdateAll;
    auto event = std::ranges::upper_bound(events, acknowledged, {}, [](const auto& record) { return record->Version; });
    for (; event != events.end() && pending.size() < MaxRecordsPerBody; ++event) pending.push_back(event->get());
}

void CollectRecords(const StatusEntity& entity, BodyRequest request, std::vector<Status*>& pending) {
    for (const auto& record : entity.Records())
        if (record && record->Version > request.acknowledged && (request.isForOwner || !record->isOnlyOwner()))
            pending.push_back(record.get());
}

// The receiver acknowledges the newest version in a body. Where a record is cut off, none may therefore claim more.
std::uint32_t NewestCompleteVersion(std::span<Status* const> records, std::uint32_t acknowledged) {
    std::uint32_t newest = std::numeric_limits<std::uint32_t>::max();
    for (const Status* record : records)
        if (const std::uint32_t reached = record->VersionOfBody(acknowledged); reached < record->Version)
            newest = std::min(newest, reached);
    return newest;
}

void WriteRecord(MemWrite& write, Status& record, std::uint32_t version, std::uint32_t acknowledged) {
    const int start = write.GetSize();
    write.WriteUShort(0);
    write.WriteByte(record.Type);
    write.WriteUInt(version);
    record.WriteSince(acknowledged, write);
    write.InsertUShort(start, static_cast<std::uint16_t>(write.GetSize() - start));
}

// Appends a body, or nothing if the receiver lacks no record.
void WriteBody(MemWrite& write, StatusEntity& entity, BodyRequest request) {
    static std::vector<Status*> pending;
    pending.clear();
    if (request.type == StatusType::Global)
        CollectEvents(static_cast<GlobalStatus&>(entity), request.acknowledged, pending);
    else
        CollectRecords(entity, request, pending);
    if (pending.empty()) return;

    const int start = write.GetSize();
    write.WriteUShort(0);
    write.WriteByte(static_cast<std::uint8_t>(request.type));
    write.WriteUShort(entity.GetOwnerIndex());
    write.WriteByte(static_cast<std::uint8_t>(pending.size()));

    const std::uint32_t newest = NewestCompleteVersion(pending, request.acknowledged);
    for (Status* record : pending) WriteRecord(write, *record, std::min(record->Version, newest), request.acknowledged);
    write.InsertUShort(start, static_cast<std::uint16_t>(write.GetSize() - start));
}

// The bodies of the running step. Most receivers have acknowledged the same version of an entity, and share its bytes.
class StepBodies {
  public:
    // The bytes are valid until the next call.
    ByteSpan Get(StatusEntity& entity, BodyRequest request) {
        ForgetEarlierSteps();

        const StatusEntity::EncodedBody* body = Find(entity, request);
        if (!body) body = &Encode(entity, request);
        return bytes.GetBuffer().subspan(body->start, body->size);
    }

  private:
    void ForgetEarlierSteps() {
        const std::pair now(Engine::Time::Frame(), Engine::Time::StepNow());
        if (std::exchange(stepTime, now) == now) return;

        ++step;
        bytes.Reset();
    }

    // The entity's version counts too: a later squad's step can change a record between two receivers.
    const StatusEntity::EncodedBody* Find(const StatusEntity& entity, BodyRequest request) const {
        for (const auto& body : entity.encodedBodies)
            if (body.step == step && body.version == entity.Version && body.acknowledged == request.acknowledged &&
                body.isForOwner == request.isForOwner)
                return &body;
        return nullptr;
    }

    const StatusEntity::EncodedBody& Encode(StatusEntity& entity, BodyRequest request) {
        const int start = bytes.GetSize();
        WriteBody(bytes, entity, request);

        std::erase_if(entity.encodedBodies, [this](const auto& body) { return body.step != step; });
        entity.encodedBodies.push_back({.step = step,
                                        .version = entity.Version,
                                        .acknowledged = request.acknowledged,
                                        .isForOwner = request.isForOwner,
                                        .start = start,
                                        .size = bytes.GetSize() - start});
        return entity.encodedBodies.back();
    }

    MemWrite bytes;
    std::pair<int, float> stepTime; // the frame, and the clock of its physics step
    std::uint64_t step = 0;
};

StepBodies stepBodies;

bool IsInSyncRange(const RoomPlayer& receiver, const RoomPlayer& other) {
    if (!FightConfig::isEC()) return true;

    const bool* isInRange = receiver.PlayersInSyncRange.Find(other.index);
    return isInRange && *isInRange;
}

// ---- Receiving

// Input from a client that is still loading is left for its next repetition. It may also be the last word of the
// process that she has restarted, whose high versions would shut out those of the new one.
bool IsAcceptableInput(const RoomPlayer& sender, StatusType type, std::uint16_t ownerIndex) {
    return type == StatusType::PlayerLocal && ownerIndex == sender.index && sender.LoadingEnd;
}

void ReportUnknownEntity(StatusType type, std::uint16_t ownerIndex) {
    if (FightConfig::isEC() || !FightConfig::IsOpenGM || Game::GameMode::IsEnd() || !MayComplain()) return;
    Logger::Warn("can not find StatusEntity, idx={0} statusType={1}", ownerIndex, type);
}

// Applies the next record of a body and returns its version; nothing if it doesn't fit. A client's body has each
// type once: hundreds of aims in one would each cost the room server a search for targets.
std::optional<std::uint32_t> ApplyRecord(StatusEntity& entity, MemReader& reader, RecordTypes& seenTypes) {
    const int remaining = reader.GetRemainderLength();
    const int size = remaining >= RecordHeaderBytes ? reader.ReadUShort() : RecordHeaderBytes;
    if (size < RecordHeaderBytes || size > remaining) {
        if (FightConfig::IsOpenGM) Complain("sync status error. need:{0}, current:{1}", size, remaining);
        return std::nullopt;
    }

    const std::uint8_t type = reader.ReadByte();
    if (FightConfig::IsServer() && seenTypes[type]) return std::nullopt;
    seenTypes[type] = true;

    const std::uint32_t version = reader.ReadUInt();
    MemReader body(reader.ReadBytes(size - RecordHeaderBytes));
    if (entity.Dispatch(type, version, body) && body.GetRemainderLength() > 0 && FightConfig::IsOpenGM && MayComplain())
        Logger::Warn("纠正位置: {0} {1} {2} {3}", type, entity.GetOwnerIndex(), body.GetRemainderLength(), true);
    return version;
}

void Acknowledge(RoomPlayer& player, int statusId, std::uint32_t version) {
    if (FightConfig::IsServer())
        player.playerStatus->PlayerClientVersion().UpdateNew(version);
    else if (auto* room = dynamic_cast<ClientRoom*>(Fight::Ins->room.get()))
        room->statusVersion.GetOrAdd(statusId) = version;
}
} // namespace

void MessageSyncStatus::SyncRoomTo(RoomPlayer& player) {
    const auto sync = [&player](StatusType type, int ownerIndex, StatusEntity& entity) {
        Sync(player, type, player.statusVersion.Get(type, ownerIndex), entity);
    };

    const BaseRoom& room = *Fight::Ins->room;
    sync(StatusType::Global, 0, *room.globalStatus);
    sync(StatusType::Room, 0, *room.roomStatus);
    for (const auto& other : room.players)
        if (IsInSyncRange(player, *other)) sync(StatusType::PlayerServer, other->index, *other->playerStatus);
    for (const auto& unit : player.visibles)
        if (unit && unit->damageStatus) sync(StatusType::Damage, unit->Index, *unit->damageStatus);
}

void MessageSyncStatus::Sync(RoomPlayer& player, StatusType statusType, std::uint32_t version, StatusEntity& target) {
    if (version >= target.Version) return;

    const bool isForOwner = statusType != StatusType::PlayerServer || &target == player.playerStatus.get();
    const ByteSpan body =
        stepBodies.Get(target, {.type = statusType, .acknowledged = version, .isForOwner = isForOwner});
    if (body.empty()) return;

    if (statusType == StatusType::PlayerLocal) {
        MessageBase::ToServer(Command::NotifyStatus).WriteBytes(body);
        MessageBase::_SendToServer();
    } else {
        MessageBase::GetPlayerWriter(player, Command::NotifyStatus).WriteBytes(body);
        MessageBase::_SendToClient(player);
    }
}

bool MessageSyncStatus::Process(RoomPlayer& player, MemReader& reader) {
    reader.ReadUShort(); // the body's size, which the command's own has settled
    const auto type = static_cast<StatusType>(reader.ReadByte());
    const std::uint16_t ownerIndex = reader.ReadUShort();
    if (FightConfig::IsServer() && !IsAcceptableInput(player, type, ownerIndex)) return true;
    if (!FightConfig::IsServer() && type == StatusType::PlayerLocal) return true; // input only travels to the server

    const auto entity = FindEntity(type, ownerIndex);
    if (!entity) {
        ReportUnknownEntity(type, ownerIndex);
        return true;
    }

    std::uint32_t newest = 0;
    RecordTypes seenTypes;
    for (int count = reader.ReadByte(); count > 0; --count) {
        const auto version = ApplyRecord(*entity, reader, seenTypes);
        if (!version) return false;
        newest = std::max(newest, *version);
    }

    entity->Version = std::max(entity->Version, newest);
    Acknowledge(player, StatusEntity::GetStatusId(type, ownerIndex), entity->Version);
    return true;
}

void MessageVersion::SendToServer(const SimpleDictionary<int, std::uint32_t>& versions) {
    auto entry = versions.begin();
    for (std::size_t left = versions.Count(); left > 0;) {
        const std::size_t count = std::min(left, MaxVersionsPerBody);
        left -= count;

        MemWrite& write = MessageBase::ToServer(Command::SendVersion);
        write.WriteByte(static_cast<std::uint8_t>(count));
        for (std::size_t i = 0; i < count; ++i, ++entry) {
            const auto& [statusId, version] = *entry;
            write.WriteInt(statusId);
            write.WriteUInt(version);
        }
        MessageBase::_SendToServer();
    }
}

bool MessageVersion::Process(RoomPlayer& player, MemReader& reader) {
    constexpr int EntryBytes = 8;

    const int count = reader.ReadByte();
    // While she loads she is sent nothing, so this would come from the process that she has restarted.
    if (!player.LoadingEnd || count * EntryBytes > reader.GetRemainderLength()) return true;

    for (int i = 0; i < count; ++i) {
        const auto [type, ownerIndex] = StatusEntity::SplitStatusId(reader.ReadInt());
        const std::uint32_t version = reader.ReadUInt();

        const auto entity = FindEntity(type, ownerIndex);
        if (entity && entity->GetOwnerIndex() == ownerIndex && version <= entity->Version)
            player.statusVersion.Raise(type, ownerIndex, version);
    }
    return true;
}
} // namespace Online
