#pragma once
#include "game/online/units/UnitRecord.h"
#include <array>

enum class emSpecialState : int;

// A unit's hit points, gauge, states, death and revival.
namespace Online {
DEFINE_ENUM(ReviveState, int, Dead, Alive, SingleRevive, MulRevive, TeamDead, TeamAlreadyDead, TeamAlive, DebugEffect)

class DamageStatusHP : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::Hp;

    void Update(int value) { Change(current, value); }

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { current = 0; }

    int current = 0;
};

class DamageStatusBreak : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::Break;

    void Update(float value, bool isDown);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    float breakVal = 0;
    bool isBreakDown = false;
};

// The skills that a girl has picked up in a team fight.
class DamageStatusSkills : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::Skills;

    // Also puts the skill on her button; 0 empties the button.
    void Add(int skillId);

    void Clear() { skills.clear(); }

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { Clear(); }

    std::vector<int> skills;

  private:
    void SetSkill(int skillId);
};

class DamageStatusSpecialAni : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::SpecialAni;

    enum class State : std::uint8_t { None, PlayerHurtFly, PlayerHurt, Max };

    void UpdatePlayerState(State state) { Change(curState, state); }

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { curState = State::None; }

    State curState = State::None;
};

// When each special state began and ended. Changes of its remaining time are not recorded.
class DamageStatusSpecialState : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::SpecialState;

    struct StateInfo {
        std::uint32_t Version = 0; // 0 until the state has changed, or on a client has been received
        std::uint16_t order = 0;
        bool open = false;
        float endTime = 0; // battle time
        int skillId = 0;
        std::uint16_t launcher = 0;
    };

    void Update(emSpecialState type, float secondsLeft, int skillId, std::uint16_t launcher);

    void WriteSince(std::uint32_t acknowledged, MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { states = {}; }

    std::array<StateInfo, 13> states; // by emSpecialState

  private:
    void Apply(emSpecialState type, const StateInfo& state);
};

// A girl's fall and rescue. A client shows them with effects, a marker over her, and the scripts' screens.
class DamageStatusRevive : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::Revive;

    void Update(ReviveState newState, float rescueTime, float remainTime);
    void OnDeath();
    void OnRevive();

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    // Return the effects of a rescue, of lying, and both for every girl of the fight, to their pool.
    static void ClearReviveEffect(SchoolPlayerController& controller);
    static void ClearDeadEffect(SchoolPlayerController& controller);
    static void ClearPlayerAllEffect();

    // For developers: show a girl's fall and rescue, then her squad's, and so on without end.
    static void DebugEffect(SchoolPlayerController& controller);
    static void DebugTeamEffect(SchoolPlayerController& controller);

    ReviveState state = ReviveState::Alive;
    bool isDeath = false;
    float RescueTime = 0; // seconds of the rescue so far
    float RemainTime = 0; // seconds that the fallen squad has left

  private:
    void Show(SchoolPlayerController& girl, ReviveState previous, bool hasRisen);
    void ShowTimeUp(SchoolPlayerController& girl);
    void CancelDelayedSteps();

    std::array<std::uint32_t, 2> delayedSteps{}; // timer ids
};
} // namespace Online
