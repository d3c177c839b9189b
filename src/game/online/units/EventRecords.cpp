/*
 * Carries one-time events, namely casts, automatic casts and AI state changes, from the server to
 * its clients. On the server, Queue stamps an event with version, order and end time, and
 * WriteSince sends those that a peer has not acknowledged. The same event can thus arrive
 * repeatedly; on a client, Read lets through only fresh ones with a later order and hands them to
 * the record's Replay. Each WriteEvent and its ReadEvent must keep the same fields in the same
 * order, since nothing in the data names them.
 */
#include "game/online/units/EventRecords.h"
#include "game/combat/casts/AutoCast.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/patterns/BulletStormMgr.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/fight/level/GameMode.h"
#include "game/online/coop/NpcAISync.h"
#include "game/online/link/Plausible.h"
#include "game/online/status/Entries.h"

namespace Online {
using namespace Engine;
using Game::GameMode;

namespace {
void WriteEvent(MemWrite& write, const CastSkillEvent& cast) {
    write.WriteInt(cast.SkillId);
    write.WriteUShort(cast.Order);
    // The cast loses nothing, because Cast has already replaced levels that do not fit into a
    // byte.
    write.WriteByte(static_cast<std::uint8_t>(cast.Level));
    write.WriteUShort(cast.TargetId);
    write.WriteBool(cast.Position.has_value());
    if (cast.Position) write.WriteVec3(*cast.Position);
    write.WriteInt(cast.SeedOffset);
    write.WriteInt(cast.BulletStormIdx);
    write.WriteQuaternion(cast.SpawnRotation);
    write.WriteQuaternion(cast.ParentBulletRot);
    write.WriteVec3(cast.SpawnPosition);
    write.WriteFloat(cast.EndTime);
}

void ReadEvent(MemReader& reader, CastSkillEvent& cast) {
    cast.SkillId = reader.ReadInt();
    cast.Order = reader.ReadUShort();
    cast.Level = reader.ReadByte();
    cast.TargetId = reader.ReadUShort();
    // The flag decides whether twelve more bytes follow; without it the cast has no position.
    if (reader.ReadBool()) cast.Position = Plausible(reader.ReadVec3());
    cast.SeedOffset = reader.ReadInt();
    cast.BulletStormIdx = Plausible(reader.ReadInt());
    cast.SpawnRotation = Plausible(reader.ReadQuaternion());
    cast.ParentBulletRot = Plausible(reader.ReadQuaternion());
    cast.SpawnPosition = Plausible(reader.ReadVec3());
    cast.EndTime = Plausible(reader.ReadFloat());
}

void WriteEvent(MemWrite& write, const AutoSkillEvent& cast) {
    write.WriteUShort(cast.Order);
    write.WriteInt(cast.Index);
    write.WriteInt(cast.AutoSkillId);
    write.WriteInt(cast.CastCount);
    write.WriteUShort(cast.TargetIdx);
    write.WriteInt(cast.SeedOffset);
    write.WriteFloat(cast.NextCastTime);
    write.WriteFloat(cast.EndTime);
}

void ReadEvent(MemReader& reader, AutoSkillEvent& cast) {
    cast.Order = reader.ReadUShort();
    cast.Index = reader.ReadInt();
    cast.AutoSkillId = reader.ReadInt();
    cast.CastCount = reader.ReadInt();
    cast.TargetIdx = reader.ReadUShort();
    cast.SeedOffset = reader.ReadInt();
    cast.NextCastTime = Plausible(reader.ReadFloat());
    cast.EndTime = Plausible(reader.ReadFloat());
}

void WriteEvent(MemWrite& write, const AIStateEvent& state) {
    write.WriteUShort(state.Order);
    write.WriteInt(state.stateIdx);
    write.WriteInt(state.randomOffset);
    write.WriteVec3(state.position);
    write.WriteQuaternion(state.rotation);
    write.WriteFloat(state.EndTime);
}

void ReadEvent(MemReader& reader, AIStateEvent& state) {
    state.Order = reader.ReadUShort();
    state.stateIdx = reader.ReadInt();
    state.randomOffset = reader.ReadInt();
    state.position = Plausible(reader.ReadVec3());
    state.rotation = Plausible(reader.ReadQuaternion());
    state.EndTime = Plausible(reader.ReadFloat());
}

std::shared_ptr<Game::DamageCompent> FindUnit(std::uint16_t index) {
    return Game::DamageCompentList::Instance().FindByIndex(index);
}
} // namespace

template <class Event>
void EventQueueStatus<Event>::WriteSince(std::uint32_t acknowledged, MemWrite& write) {
    // Expired events must go here too, since a unit that queues nothing new would otherwise go on
    // sending them.
    Trim();
    WritePendingEntries(write, acknowledged, events, [&write](const Event& event) { WriteEvent(write, event); });
}

template <class Event>
void EventQueueStatus<Event>::Read(MemReader& reader) {
    for (int count = reader.ReadByte(); count > 0; --count) {
        Event event;
        // Read in full even if the event is then skipped, or the next one would start at the wrong
        // byte.
        ReadEvent(reader, event);
        // After a Reset the first fresh event is taken whatever its order, as a client may join
        // long after order 1. Later orders are compared with wrap-around: 0 follows 65534. A
        // skipped event leaves Order as it is.
        if (event.EndTime < GameMode::GameTime || (hasOrder && !IsLaterOrder(event.Order, Order))) continue;

        // The order is noted before the replay, so an event whose replay throws is not tried again
        // when it is resent.
        hasOrder = true;
        UpdateOrder(event.Order);
        Replay(event);
    }
}

template <class Event>
void EventQueueStatus<Event>::Reset() {
    events.clear();
    // Order keeps its old value, but Read ignores it until the next event has been taken.
    hasOrder = false;
}

template <class Event>
void EventQueueStatus<Event>::Trim() {
    DropExpiredEntries(events, GameMode::GameTime);
}

template <class Event>
void EventQueueStatus<Event>::Queue(Event event) {
    UpdateVersion();
    // With 0 the record takes its own next order, while Read passes the order it received.
    UpdateOrder(0);
    event.Version = Version;
    event.Order = Order;
    event.EndTime = GameMode::GameTime + EventLifeSeconds;
    events.push_back(std::move(event));
    Trim();
}

// The templates are defined in this source file, so each event type must be instantiated here for
// others to link. A new type also needs its own WriteEvent and ReadEvent.
template class EventQueueStatus<CastSkillEvent>;
template class EventQueueStatus<AutoSkillEvent>;
template class EventQueueStatus<AIStateEvent>;

void DamageStatusCastSkill::Cast(CastSkillEvent cast) {
    // Negative levels and those above 255 become 1: a level of 300 is sent as 1, not as its low
    // byte 44.
    if (!std::in_range<std::uint8_t>(cast.Level)) cast.Level = 1;
    Queue(std::move(cast));
}

void DamageStatusCastSkill::Replay(const CastSkillEvent& cast) {
    const auto unit = Unit();
    // Done before the check of hit points, so that the random numbers follow the server even when
    // the cast is skipped. A unit with exactly 0 hit points still casts.
    unit->random.Init(cast.SeedOffset);
    if (unit->currHitPoint() < 0) return;

    Game::ShotOrigin origin{.pose = Game::ShotPose{cast.SpawnPosition, cast.SpawnRotation}, .isReplay = true};
    // A parent rotation equal to the default one counts as none.
    if (cast.ParentBulletRot != Rotation()) origin.parentRotation = cast.ParentBulletRot;
    Log::Guard("replayed cast", [&] {
        origin.pattern = BulletStormMgr::GetStromByIdx(cast.BulletStormIdx, *unit, cast.SkillId);
        // The server has already made this cast, so a cool-down on the client must not stop it.
        // The temporary pointer from FindUnit keeps the target alive until the call returns.
        unit->CastSkill(cast.SkillId, cast.Level, FindUnit(cast.TargetId).get(), cast.Position, /*IgnoreCD=*/true,
                        origin);
    });
}

void DamageStatusAutoSkill::Update(int idx, int autoSkillId, int castCount, float nextCastTime, std::uint16_t dmgIdx,
                                   int seedOffset) {
    // Version, Order and EndTime are left out because Queue fills them in.
    Queue({.Index = idx,
           .AutoSkillId = autoSkillId,
           .CastCount = castCount,
           .TargetIdx = dmgIdx,
           .SeedOffset = seedOffset,
           .NextCastTime = nextCastTime});
}

// Takes over the server's count, cool-down and random cursor from just before its cast.
void DamageStatusAutoSkill::Replay(const AutoSkillEvent& cast) {
    const auto unit = Unit();
    const auto* autoCast = unit->GetAutoCastList().Find(cast.Index);
    const auto item = autoCast ? (*autoCast)->Find(cast.AutoSkillId) : nullptr;
    // An unknown index or skill is passed over, and the random cursor stays untouched.
    if (!item) return;

    // A negative count from the server never lowers the local one: with -1 received, a local 3
    // stays 3. A count of 0 or more replaces it.
    item->CastCount = cast.CastCount < 0 ? std::max(item->CastCount, cast.CastCount) : cast.CastCount;
    item->NextCastTime = cast.NextCastTime;
    unit->random.offset = cast.SeedOffset;
    (*autoCast)->Cast(*item, FindUnit(cast.TargetIdx).get());
}

void DamageStatusAI::Update(int stateIdx, int randomOffset, Vec3 position, Rotation rotation) {
    Queue({.stateIdx = stateIdx, .randomOffset = randomOffset, .position = position, .rotation = rotation});
}

void DamageStatusAI::Replay(const AIStateEvent& state) {
    const auto unit = Unit();
    // Unlike a replayed cast, this needs more than 0 hit points, so a dead unit is not moved to
    // another state.
    if (unit->npcAISync && unit->currHitPoint() > 0)
        unit->npcAISync->GotoNextState(state.stateIdx, state.randomOffset, state.position, state.rotation);
}
} // namespace Online
