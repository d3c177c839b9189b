/*
 * Passes the names of the base record and entity methods to NOT_BUILT, without changing a version,
 * an order or a record.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/status/Status.h"

auto Online::Status::Write(Online::MemWrite&) -> void { NOT_BUILT("Write"); }

auto Online::Status::Reader(Online::MemReader&) -> void { NOT_BUILT("Reader"); }

auto Online::Status::UpdateVersion() -> void { NOT_BUILT("UpdateVersion"); }

auto Online::Status::UpdateOrder(unsigned short) -> void { NOT_BUILT("UpdateOrder"); }

auto Online::StatusEntity::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::StatusEntity::Dispatch(unsigned char, unsigned int, Online::MemReader&) -> bool {
    NOT_BUILT("Dispatch");
    // Becomes false, so a caller sees no success if NOT_BUILT returns.
    return {};
}
