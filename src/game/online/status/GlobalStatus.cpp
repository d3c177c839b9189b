/*
 * Keeps the room's log of one-time fight events and carries them out on the clients. The public
 * calls append a record through Raise, which gives it the next version. On the receiving side
 * Dispatch picks the record for the type, and its Read both decodes the fields and performs the
 * event at once. Each Write must match its Read field for field, in the same order, since the body
 * holds bare values.
 */
#include "game/online/status/GlobalStatus.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/FightInterface.h"
#include "game/online/coop/SyncMatinee.h"
#include "game/online/coop/SyncSpawnEnemy.h"
#include "game/online/link/MemStream.h"
#include "game/online/link/Plausible.h"
#include "game/ui/dialogs/Loading.h"

namespace Online {
REGISTER(GlobalStatus)

namespace {
constexpr float LoadingScreenLingerSeconds = 0.5f;

std::shared_ptr<Game::DamageCompent> FindUnit(std::uint16_t index) {
    return Game::DamageCompentList::Instance().FindByIndex(index);
}
} // namespace

// Dispatch decodes into these records, one for each type. The events in the log are separate
// objects that Raise creates.
GlobalStatus::GlobalStatus() : StatusEntity(GlobalStatusType::Max) {
    CreateRecords<GlobalStatusStartFight, GlobalStatusSpawnEnemy, GlobalStatusSummon, GlobalStatusEnemyDeath,
                  GlobalStatusMatineeSkip>();
}

bool GlobalStatus::Dispatch(std::uint8_t type, std::uint32_t version, MemReader& reader) {
    // The insert fails for a version seen before. If 7 comes twice, the second is refused, while 5
    // arriving after 7 still runs, which a plain comparison with the highest version would
    // prevent.
    if (!hasProcessedStatus.insert(version).second) return false;
    // The type is used as an index, so it is checked against the size first. The second test
    // covers slots for which the constructor makes no record.
    if (type >= Records().size() || !Records()[type]) return false;
    return Read(*Records()[type], reader);
}

template <class Record>
Record& GlobalStatus::Raise() {
    // The event is in the log before its fields are filled, so callers must fill them straight
    // away. The reference stays valid when the vector grows, because the vector holds pointers.
    auto& event = *statusNeedUpdateAll.emplace_back(NewRecord<Record>());
    // With Version at 4 the new event gets 5. Appending with rising numbers keeps the log in the
    // order that LastVersionThatFits relies on.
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
    // A missing point is sent as a default vector, so the body has the same layout either way.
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

// Otherwise a client that joins late would create a unit that is already gone. The other events
// keep their versions: 3, 4, 5 becomes 3, 5. A death left in the log does nothing on a client that
// lacks the unit, as its Read returns early.
void GlobalStatus::RemoveEnemy(int dmgIdx) {
    std::erase_if(statusNeedUpdateAll, [dmgIdx](const std::unique_ptr<Status>& event) {
        if (const auto* spawn = dynamic_cast<GlobalStatusSpawnEnemy*>(event.get())) return spawn->dmgIdx == dmgIdx;
        const auto* summon = dynamic_cast<GlobalStatusSummon*>(event.get());
        return summon && summon->summonIdx == dmgIdx;
    });
    encodedBodies.clear(); // the log has changed, but not its version
}

void GlobalStatusStartFight::Write(MemWrite& write) { write.WriteBool(start); }

void GlobalStatusStartFight::Read(MemReader& reader) {
    start = reader.ReadBool();

    Game::Logger::Warn("StartFight");
    Game::Fight::Ins->StartFight(/*time=*/-1);
    // The fight starts behind the loading screen, which goes away half a second later.
    Game::Timer::Add(LoadingScreenLingerSeconds, [] { Game::Loading::Hide(); });
}

void GlobalStatusSpawnEnemy::Write(MemWrite& write) {
    write.WriteInt(stateIdx);
    write.WriteInt(spawnIdx);
    write.WriteUShort(dmgIdx);
}

// The unit's index comes from the server, so that later summons and deaths, which name units by
// index, find the same unit on both sides.
void GlobalStatusSpawnEnemy::Read(MemReader& reader) {
    stateIdx = reader.ReadInt();
    spawnIdx = Plausible(reader.ReadInt());
    dmgIdx = reader.ReadUShort();

    SyncSpawnEnemy::Get()->OnSpawnEnemy(stateIdx, spawnIdx, dmgIdx);
    FightInterface::CheckUIStatus();
}

// The point goes last, after summonIdx, unlike in the parameters of SummonEnemy. Read follows this
// order.
void GlobalStatusSummon::Write(MemWrite& write) {
    write.WriteInt(skillid);
    write.WriteInt(Level);
    write.WriteUShort(launcherIdx);
    write.WriteUShort(targetIdx);
    write.WriteUShort(summonIdx);
    write.WriteVec3(point);
}

void GlobalStatusSummon::Read(MemReader& reader) {
    skillid = reader.ReadInt();
    Level = PlausibleLevel(reader.ReadInt());
    launcherIdx = reader.ReadUShort();
    targetIdx = reader.ReadUShort();
    summonIdx = reader.ReadUShort();
    point = Plausible(reader.ReadVec3());

    // Only the launcher is looked up here. If it is gone the summon is dropped, while the target
    // is passed on as a bare index.
    if (const auto launcher = FindUnit(launcherIdx)) launcher->CallSummon(skillid, Level, targetIdx, summonIdx, point);
}

void GlobalStatusEnemyDeath::Write(MemWrite& write) {
    write.WriteBool(isKillSelf);
    write.WriteUShort(deathId);
    write.WriteUShort(killerId);
    write.WriteInt(skillId);
}

void GlobalStatusEnemyDeath::Read(MemReader& reader) {
    isKillSelf = reader.ReadBool();
    deathId = reader.ReadUShort();
    killerId = reader.ReadUShort();
    skillId = reader.ReadInt();

    const auto dead = FindUnit(deathId);
    // The unit may never have been created on this client, for instance when its spawn was taken
    // out of the log.
    if (!dead) return;
    const Engine::Ref<SchoolBaseController> controller = dead->Controller;

    // A suicide has no killer or skill to report, so the notice is empty. A monster is also told
    // to destroy itself, and the ordinary death below is skipped.
    if (isKillSelf) {
        controller->NotifyDeath({});
        if (const auto monster = controller.As<SchoolAIController>())
            monster->character()->NotifySuicide(/*inSuicide=*/true, /*isDestoryImmediately=*/false,
                                                /*forceDestroy=*/true);
        return;
    }

    // The killer may be gone already. The death still takes place, with a null killer and no
    // launcher.
    const auto killer = FindUnit(killerId);
    dead->OnDeathMoment(killer.get(), skillId);
    controller->NotifyDeath({.SkillId = skillId, .Launcher = killer ? killer->Controller : nullptr});
}

void GlobalStatusMatineeSkip::Write(MemWrite& write) { write.WriteInt(stateIdx); }

void GlobalStatusMatineeSkip::Read(MemReader& reader) {
    stateIdx = reader.ReadInt();
    SyncMatinee::Get()->ClientSkip(stateIdx);
}
} // namespace Online
