#pragma once
#include "engine/math/Rotation.h"
#include "game/online/units/UnitRecord.h"
#include <optional>

// A unit's casts and changes of state, which clients replay once, with the server's random cursor.
namespace Online {
// What each queued event of a unit has.
struct UnitEvent {
    std::uint32_t Version = 0;
    std::uint16_t Order = 0;
    float EndTime = 0; // battle time after which it is neither sent nor replayed
};

// A record that queues the events of the last seconds.
template <class Event>
class EventQueueStatus : public UnitRecord {
  public:
    void WriteSince(std::uint32_t acknowledged, MemWrite& write) override;
    // Replays the events that are new and have not expired.
    void Read(MemReader& reader) override;
    void Reset() override;

    std::vector<Event> events; // oldest first

  protected:
    // Stamps the event and appends it.
    void Queue(Event event);
    virtual void Replay(const Event& event) = 0;

  private:
    // Drops the events that have expired, and the oldest ones beyond what a body can hold.
    void Trim();

    bool hasOrder = false; // an event has been received in this life of the unit
};

struct CastSkillEvent : UnitEvent {
    int SkillId = 0;
    int Level = 0;              // travels as a byte
    std::uint16_t TargetId = 0; // 0 for none
    std::optional<Engine::Vec3> Position;
    int SeedOffset = 0;
    int BulletStormIdx = -1;
    Engine::Vec3 SpawnPosition;
    Engine::Rotation SpawnRotation;
    Engine::Rotation ParentBulletRot; // all zeros for none
};

struct AutoSkillEvent : UnitEvent {
    int Index = 0; // the trigger kind
    int AutoSkillId = 0;
    int CastCount = 0; // before the cast
    std::uint16_t TargetIdx = 0;
    int SeedOffset = 0;
    float NextCastTime = 0; // before the cast
};

struct AIStateEvent : UnitEvent {
    int stateIdx = 0;
    int randomOffset = 0;
    Engine::Vec3 position;
    Engine::Rotation rotation;
};

extern template class EventQueueStatus<CastSkillEvent>;
extern template class EventQueueStatus<AutoSkillEvent>;
extern template class EventQueueStatus<AIStateEvent>;

class DamageStatusCastSkill : public EventQueueStatus<CastSkillEvent> {
  public:
    static constexpr auto Slot = DamageStatusType::CastSkill;

    // A level that doesn't fit into a byte counts as 1.
    void Cast(CastSkillEvent cast);

  private:
    void Replay(const CastSkillEvent& cast) override;
};

class DamageStatusAutoSkill : public EventQueueStatus<AutoSkillEvent> {
  public:
    static constexpr auto Slot = DamageStatusType::AutoSkill;

    void Update(int idx, int autoSkillId, int castCount, float nextCastTime, std::uint16_t dmgIdx, int seedOffset);

  private:
    void Replay(const AutoSkillEvent& cast) override;
};

// The states that a monster's machine has entered.
class DamageStatusAI : public EventQueueStatus<AIStateEvent> {
  public:
    static constexpr auto Slot = DamageStatusType::AI;

    void Update(int stateIdx, int randomOffset, Engine::Vec3 position, Engine::Rotation rotation);

  private:
    void Replay(const AIStateEvent& state) override;
};
} // namespace Online
