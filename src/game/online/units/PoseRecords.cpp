/*
 * Holds single values of a unit that go from the room server to clients: where it moves, aims and
 * stands, its random cursor and whom it targets. The Update methods take values in, Write puts
 * them into a body, and Read takes them out on a client. A body doesn't name its fields, so Write
 * and Read must keep the same order and types. The Read methods of the random cursor and the
 * targets also push what came into the unit, while the others just store it.
 */
#include "game/online/units/PoseRecords.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/FightConfig.h"
#include "game/online/link/MemStream.h"
#include "game/online/link/Plausible.h"

namespace Online {
using namespace Engine;

namespace {
Ref<SchoolBaseController> ControllerOf(std::uint16_t unitIndex) {
    const auto unit = Game::DamageCompentList::Instance().FindByIndex(unitIndex);
    return unit ? unit->Controller : nullptr;
}
} // namespace

void DamageStatusMoveDir::Update(Vec3 value) {
    // A client leaves the direction to Read, or its own value would replace the received one.
    if (!FightConfig::IsOnlineClient()) Change(dir, value);
}

void DamageStatusMoveDir::Write(MemWrite& write) { write.WriteVec3(dir); }

void DamageStatusMoveDir::Read(MemReader& reader) { dir = Plausible(reader.ReadVec3()); }

void DamageStatusAttackDir::Update(std::optional<Vec3> value) {
    // Two absent directions count as equal, and a change between absent and present is news. An
    // absent direction and (0, 0, 0) therefore differ, although Write sends the same vector for
    // both.
    const bool isSame = dir && value ? Near(*dir, *value) : !dir && !value;
    if (isSame || FightConfig::IsOnlineClient()) return;

    dir = value;
    UpdateVersion();
}

void DamageStatusAttackDir::Write(MemWrite& write) {
    write.WriteVec3(dir.value_or(Vec3()));
    // Tells a zero direction from none, since the vector is sent in both cases to keep the layout
    // fixed.
    write.WriteBool(dir.has_value());
}

void DamageStatusAttackDir::Read(MemReader& reader) {
    dir = Plausible(reader.ReadVec3());
    // After a Read dir has a value in either case, so on a client only this flag tells whether the
    // unit attacks.
    isAttack = reader.ReadBool();
}

void DamageStatusAttackDir::Reset() {
    dir.reset();
    isAttack = false;
}

void DamageStatusPosition::Update(Vec3 value) { Change(position, value); }

void DamageStatusPosition::Write(MemWrite& write) { write.WriteVec3(position); }

void DamageStatusPosition::Read(MemReader& reader) {
    position = Plausible(reader.ReadVec3());
    // Tells a received position at the origin from the state after Reset.
    hasSync = true;
}

void DamageStatusPosition::Reset() {
    position = {};
    hasSync = false;
}

void DamageStatusRotation::TryUpdate(Rotation value) { Change(rotation, value); }

void DamageStatusRotation::Write(MemWrite& write) { write.WriteQuaternion(rotation); }

void DamageStatusRotation::Read(MemReader& reader) { rotation = Plausible(reader.ReadQuaternion()); }

void DamageStatusRandom::Update(int value) {
    if (offset != value && Girl()) Change(offset, value);
}

void DamageStatusRandom::Write(MemWrite& write) { write.WriteInt(offset); }

void DamageStatusRandom::Read(MemReader& reader) {
    offset = reader.ReadInt();
    Unit()->random.offset = offset;
}

void DamageStatusTarget::Update(std::uint16_t first, std::uint16_t second) {
    if (target1 == first && target2 == second) return;
    target1 = first;
    target2 = second;
    UpdateVersion();
}

void DamageStatusTarget::Write(MemWrite& write) {
    write.WriteUShort(target1);
    write.WriteUShort(target2);
    write.WriteUShort(cacheTarget);
}

void DamageStatusTarget::Read(MemReader& reader) {
    target1 = reader.ReadUShort();
    target2 = reader.ReadUShort();
    cacheTarget = reader.ReadUShort();

    // A girl takes the first two targets, a monster the first one and the cached one. An index
    // that finds no unit becomes null.
    if (const auto girl = Girl()) {
        girl->SetTargets(ControllerOf(target1), ControllerOf(target2));
    } else if (const auto monster = Unit()->Controller.As<SchoolAIController>()) {
        const auto cached = ControllerOf(cacheTarget);
        monster->SetCurrentTargetServer(ControllerOf(target1));
        monster->SetCachedTarget(cached ? cached->Object() : nullptr);
    }
}

void DamageStatusTarget::Reset() {
    target1 = 0;
    target2 = 0;
    cacheTarget = 0;
}
} // namespace Online
