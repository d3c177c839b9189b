/*
 * Holds placeholder bodies for the data that goes with battle-royale commands. Create is the way
 * from a command type to a data object, and each kind of data has a Write and a Read of its own.
 * All of them pass their name to NOT_BUILT, so nothing reaches the stream and nothing is taken
 * from it.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/royale/ChickenCommandData.h"

// The caller becomes the sole owner of the result, which is empty here for each type; test it
// before calling Read on it.
auto Online::ChickenCommandData::Create(Online::ChickenCommandType) -> std::unique_ptr<Online::ChickenCommandData> {
    NOT_BUILT("Create");
    return {};
}

auto Online::ChickenPlayerCommandData::Write(Online::MemWrite&) const -> void { NOT_BUILT("Write"); }

// Fills the object in place instead of returning a new one, hence not const. This body leaves the
// fields as they were.
auto Online::ChickenPlayerCommandData::Read(Online::MemReader&) -> void { NOT_BUILT("Read"); }

auto Online::ChickenItemCommandData::Write(Online::MemWrite&) const -> void { NOT_BUILT("Write"); }

auto Online::ChickenItemCommandData::Read(Online::MemReader&) -> void { NOT_BUILT("Read"); }

auto Online::ChickenReplaceWeaponCommandData::Write(Online::MemWrite&) const -> void { NOT_BUILT("Write"); }

auto Online::ChickenReplaceWeaponCommandData::Read(Online::MemReader&) -> void { NOT_BUILT("Read"); }

auto Online::ChickenWeaponShotCommandData::Write(Online::MemWrite&) const -> void { NOT_BUILT("Write"); }

auto Online::ChickenWeaponShotCommandData::Read(Online::MemReader&) -> void { NOT_BUILT("Read"); }

auto Online::ChickenCastSkillCommandData::Write(Online::MemWrite&) const -> void { NOT_BUILT("Write"); }

auto Online::ChickenCastSkillCommandData::Read(Online::MemReader&) -> void { NOT_BUILT("Read"); }

// Named without the word Command that its neighbours carry, but it has the same pair of methods.
auto Online::ChickenSelfKilledCountData::Write(Online::MemWrite&) const -> void { NOT_BUILT("Write"); }

auto Online::ChickenSelfKilledCountData::Read(Online::MemReader&) -> void { NOT_BUILT("Read"); }

auto Online::ChickenRoomKilledCommandData::Write(Online::MemWrite&) const -> void { NOT_BUILT("Write"); }

auto Online::ChickenRoomKilledCommandData::Read(Online::MemReader&) -> void { NOT_BUILT("Read"); }

auto Online::ChickenRecordCommandData::Write(Online::MemWrite&) const -> void { NOT_BUILT("Write"); }

auto Online::ChickenRecordCommandData::Read(Online::MemReader&) -> void { NOT_BUILT("Read"); }
