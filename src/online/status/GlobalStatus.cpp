/*
 * Queues battle events for sending and applies the ones received. The methods that report an event
 * go through Raise, which appends a new record to statusNeedUpdateAll under the next Version, and
 * then fill in its fields. Dispatch works the other way: it passes a received body to the record
 * kept for that type, once per version at most.
 */
#include "online/status/GlobalStatus.h"
#include "engine/reflect/Register.h"

namespace Online {
REGISTER(GlobalStatus)

GlobalStatus::GlobalStatus() : StatusEntity(GlobalStatusType::Max) {
    CreateRecords<GlobalStatusStartFight, GlobalStatusSpawnEnemy, GlobalStatusSummon, GlobalStatusEnemyDeath,
                  GlobalStatusMatineeSkip>();
}

bool GlobalStatus::Dispatch(std::uint8_t type, std::uint32_t version, MemReader& reader) {
    // insert tells whether the version was new, so a repeated event returns false with the reader
    // untouched. The version is marked before the type is checked, so an event of an unknown type
    // counts as processed too.
    if (!hasProcessedStatus.insert(version).second) return false;
    if (type >= Records().size() || !Records()[type]) return false;

    Records()[type]->Reader(reader);
    return true;
}

template <class Record>
Record& GlobalStatus::Raise() {
    // The reference leads to the event on the heap, not to its slot in the list, so later growth
    // of the list does not disturb it. Erasing the event does.
    auto& event = *statusNeedUpdateAll.emplace_back(NewRecord<Record>());
    event.Version = ++Version;
    return static_cast<Record&>(event);
}

void GlobalStatus::StartFight() { Raise<GlobalStatusStartFight>().start = true; }

void GlobalStatus::SpawnEnemy(int stateIdx, int spawnIdx, std::uint16_t dmgIdx) {
    auto& event = Raise<GlobalStatusSpawnEnemy>();
    event.stateIdx = stateIdx;
    event.spawnIdx = spawnIdx;
    event.dmgIdx = dmgIdx;
}

void GlobalStatus::SummonEnemy(int skillid, int level, std::uint16_t launcherIdx, std::uint16_t targetIdx,
                               std::optional<Engine::Vec3> point, std::uint16_t summonIdx) {
    auto& event = Raise<GlobalStatusSummon>();
    event.skillid = skillid;
    event.Level = level;
    event.launcherIdx = launcherIdx;
    event.targetIdx = targetIdx;
    event.summonIdx = summonIdx;
    // An absent point is stored as a default Vec3.
    event.point = point.value_or(Engine::Vec3());
}

void GlobalStatus::OnEnemyDeath(bool isKillSelf, std::uint16_t death, std::uint16_t killerId, int skillId) {
    auto& event = Raise<GlobalStatusEnemyDeath>();
    event.isKillSelf = isKillSelf;
    event.deathId = death;
    event.killerId = killerId;
    event.skillId = skillId;
}

void GlobalStatus::MatineeSkip(int stateIdx) { Raise<GlobalStatusMatineeSkip>().stateIdx = stateIdx; }

void GlobalStatus::RemoveEnemy(int dmgIdx) {
    // An enemy may have entered by a spawn or by a summon, so both kinds are matched, each by its
    // own index field. Its death event and the other kinds stay queued.
    std::erase_if(statusNeedUpdateAll, [dmgIdx](const std::unique_ptr<Status>& event) {
        if (const auto* spawn = dynamic_cast<GlobalStatusSpawnEnemy*>(event.get())) return spawn->dmgIdx == dmgIdx;
        const auto* summon = dynamic_cast<GlobalStatusSummon*>(event.get());
        return summon && summon->summonIdx == dmgIdx;
    });
}
} // namespace Online
