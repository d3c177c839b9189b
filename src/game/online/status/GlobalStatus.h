#pragma once
#include "engine/math/Vec.h"
#include "game/online/status/Status.h"
#include <optional>
#include <unordered_set>

// The room's log of events that every client must see once, also one that joins late. Units are named by their index
// in the list of live units, level states by their id in RoomAISync.
namespace Online {
DEFINE_ENUM(GlobalStatusType, std::uint8_t, None, StartFight, SpawnEnemy, Summon, EnemyDeath, MatineeSkip, Max)

class GlobalStatusStartFight : public Status {
  public:
    static constexpr auto Slot = GlobalStatusType::StartFight;

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    bool start = false;
};

class GlobalStatusSpawnEnemy : public Status {
  public:
    static constexpr auto Slot = GlobalStatusType::SpawnEnemy;

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    int stateIdx = 0;
    int spawnIdx = 0;
    std::uint16_t dmgIdx = 0;
};

class GlobalStatusSummon : public Status {
  public:
    static constexpr auto Slot = GlobalStatusType::Summon;

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    int skillid = 0;
    int Level = 0;
    std::uint16_t launcherIdx = 0;
    std::uint16_t targetIdx = 0;
    std::uint16_t summonIdx = 0;
    Engine::Vec3 point;
};

class GlobalStatusEnemyDeath : public Status {
  public:
    static constexpr auto Slot = GlobalStatusType::EnemyDeath;

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    bool isKillSelf = false;
    std::uint16_t deathId = 0;
    std::uint16_t killerId = 0;
    int skillId = 0;
};

class GlobalStatusMatineeSkip : public Status {
  public:
    static constexpr auto Slot = GlobalStatusType::MatineeSkip;

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    int stateIdx = 0;
};

class GlobalStatus : public StatusEntity {
  public:
    GlobalStatus();

    // Applies each version once, in whatever order they come.
    bool Dispatch(std::uint8_t type, std::uint32_t version, MemReader& reader) override;

    // Each of these appends an event to the log.
    void StartFight();
    void SpawnEnemy(int stateIdx, int spawnIdx, std::uint16_t dmgIdx);
    void SummonEnemy(int skillid, int level, std::uint16_t launcherIdx, std::uint16_t targetIdx,
                     std::optional<Engine::Vec3> point, std::uint16_t summonIdx);
    void OnEnemyDeath(bool isKillSelf, std::uint16_t death, std::uint16_t killerId, int skillId);
    void MatineeSkip(int stateIdx);

    // Takes the spawn or summon of a unit that is gone out of the log.
    void RemoveEnemy(int dmgIdx);

    std::vector<std::unique_ptr<Status>> statusNeedUpdateAll; // the log, by version

    DESCRIBE(GlobalStatus, (StatusEntity))

  private:
    template <class Record>
    Record& Raise();

    std::unordered_set<std::uint32_t> hasProcessedStatus;
};
} // namespace Online
