/*
 * Turns skill casts, automatic skills and machine states into timed events in a queue per record.
 * The public methods build an event and pass it to Queue, which stamps it, appends it and lets
 * Trim drop old ones.
 */
#include "online/units/EventRecords.h"
#include "combat/damage/DamageCompent.h"
#include "fight/level/GameMode.h"

namespace Online {
using namespace Engine;
using Game::GameMode;

template <class Event>
void EventQueueStatus<Event>::Trim() {
    // Events share one lifetime, so the front expires first while game time runs forward. An event
    // whose EndTime equals the current time still stays.
    while (events.size() > MaxQueuedEvents || (!events.empty() && events.front().EndTime < GameMode::GameTime))
        events.pop_front();
}

template <class Event>
void EventQueueStatus<Event>::Queue(Event event) {
    // Both counters move before they are copied, so the event carries the new values.
    UpdateVersion();
    UpdateOrder(0);
    event.Version = Version;
    event.Order = Order;
    event.EndTime = GameMode::GameTime + EventLifeSeconds;
    events.push_back(std::move(event));
    Trim();
}

void DamageStatusCastSkill::Cast(int skillId, int level, const Game::DamageCompent* target,
                                 std::optional<Vec3> position, int seedOffset, int bulletStormIdx, Vec3 spawnPosition,
                                 Rotation spawnRotation, Rotation parentBulletRot) {
    // A level that does not fit a byte becomes 1: 300 and -1 both do, while 0 and 255 are kept. A
    // null target is written as index 0.
    Queue({.SkillId = skillId,
           .Level = static_cast<std::uint8_t>(std::in_range<std::uint8_t>(level) ? level : 1),
           .TargetId = target ? target->Index : std::uint16_t{0},
           .Position = position,
           .SeedOffset = seedOffset,
           .BulletStormIdx = bulletStormIdx,
           .SpawnPosition = spawnPosition,
           .SpawnRotation = spawnRotation,
           .ParentBulletRot = parentBulletRot});
}

void DamageStatusAutoSkill::Update(int idx, int autoSkillId, int castCount, float nextCastTime, std::uint16_t dmgIdx,
                                   int seedOffset) {
    // Designated initialisers must follow the order of the struct's fields, which differs from
    // that of the parameters.
    Queue({.Index = idx,
           .AutoSkillId = autoSkillId,
           .CastCount = castCount,
           .TargetIdx = dmgIdx,
           .SeedOffset = seedOffset,
           .NextCastTime = nextCastTime});
}

void DamageStatusAI::Update(int stateIdx, int randomOffset, Vec3 position, Rotation rotation) {
    Queue({.stateIdx = stateIdx, .randomOffset = randomOffset, .position = position, .rotation = rotation});
}
} // namespace Online
