/*
 * Defines members of the room's records, among them the Write and Reader pairs that take a
 * MemWrite or a MemReader by reference. Each body passes its own name to NOT_BUILT and touches
 * neither the stream nor the record's fields. The setters that change left time, machine states,
 * stage and game end are separate from these bodies and do not call them.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/status/RoomStatus.h"

auto Online::RoomStatusLeftTime::Write(Online::MemWrite&) -> void { NOT_BUILT("Write"); }

auto Online::RoomStatusLeftTime::Reader(Online::MemReader&) -> void { NOT_BUILT("Reader"); }

auto Online::RoomStatusAI::Write(Online::MemWrite&) -> void { NOT_BUILT("Write"); }

auto Online::RoomStatusAI::Reader(Online::MemReader&) -> void { NOT_BUILT("Reader"); }

// Takes no part in the queue's upkeep: RoomStatusAI::Update limits stateIds by length alone and
// does not call this.
auto Online::RoomStatusAI::CheckInValid() -> void { NOT_BUILT("CheckInValid"); }

auto Online::RoomStatusStage::Write(Online::MemWrite&) -> void { NOT_BUILT("Write"); }

auto Online::RoomStatusStage::Reader(Online::MemReader&) -> void { NOT_BUILT("Reader"); }

auto Online::RoomStatusGameEnd::Write(Online::MemWrite&) -> void { NOT_BUILT("Write"); }

auto Online::RoomStatusGameEnd::Reader(Online::MemReader&) -> void { NOT_BUILT("Reader"); }

auto Online::RoomStatusDestructible::GetId(Engine::Vec3) -> unsigned int {
    NOT_BUILT("GetId");
    // Gives 0 if NOT_BUILT returns, whatever the position, so this 0 identifies no particular
    // object.
    return {};
}

auto Online::RoomStatusDestructible::Register(Engine::Vec3, const Engine::Ref<SchoolDestructibleController>&) -> void {
    NOT_BUILT("Register");
}

auto Online::RoomStatusDestructible::Destory() -> void { NOT_BUILT("Destory"); }

auto Online::RoomStatusDestructible::Update(Engine::Vec3) -> void { NOT_BUILT("Update"); }

auto Online::RoomStatusDestructible::Write(Online::MemWrite&) -> void { NOT_BUILT("Write"); }

auto Online::RoomStatusDestructible::Reader(Online::MemReader&) -> void { NOT_BUILT("Reader"); }

// The shared_ptr comes by value, so the KillData stays alive during the call even if the caller's
// own pointer is reset meanwhile.
auto Online::RoomStatusKillInfo::Update(std::shared_ptr<Online::KillData>) -> void { NOT_BUILT("Update"); }

auto Online::RoomStatusKillInfo::Write(Online::MemWrite&) -> void { NOT_BUILT("Write"); }

auto Online::RoomStatusKillInfo::Reader(Online::MemReader&) -> void { NOT_BUILT("Reader"); }

auto Online::RoomStatusMsg::Send(unsigned char, unsigned char, unsigned char, unsigned char, unsigned char) -> void {
    NOT_BUILT("Send");
}

auto Online::RoomStatusMsg::Write(Online::MemWrite&) -> void { NOT_BUILT("Write"); }

auto Online::RoomStatusMsg::Reader(Online::MemReader&) -> void { NOT_BUILT("Reader"); }

auto Online::RoomStatusGlobalSkill::RemoveSkill(unsigned char) -> void { NOT_BUILT("RemoveSkill"); }

auto Online::RoomStatusGlobalSkill::RemoveItem(unsigned char) -> void { NOT_BUILT("RemoveItem"); }

auto Online::RoomStatusGlobalSkill::Write(Online::MemWrite&) -> void { NOT_BUILT("Write"); }

auto Online::RoomStatusGlobalSkill::Reader(Online::MemReader&) -> void { NOT_BUILT("Reader"); }

// As with KillData, the parameter holds a share of the OccupyData until the call ends.
auto Online::RoomStatusOccupyInfo::Update(std::shared_ptr<Online::OccupyData>) -> void { NOT_BUILT("Update"); }

auto Online::RoomStatusOccupyInfo::Write(Online::MemWrite&) -> void { NOT_BUILT("Write"); }

auto Online::RoomStatusOccupyInfo::Reader(Online::MemReader&) -> void { NOT_BUILT("Reader"); }

// Both strings are parameters of their own, so a caller may change or free its texts afterwards.
auto Online::RoomStatusChicken::Update2Client(int, int, std::string, std::string) -> void {
    NOT_BUILT("Update2Client");
}

auto Online::RoomStatusChicken::Write(Online::MemWrite&) -> void { NOT_BUILT("Write"); }

auto Online::RoomStatusChicken::Reader(Online::MemReader&) -> void { NOT_BUILT("Reader"); }
