/*
 * Holds the not-built bodies of PlayerStatusRegion, each of which only passes its name to
 * NOT_BUILT and leaves its arguments alone.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/bigmap/PlayerStatusRegion.h"

auto Online::PlayerStatusRegion::Update(const std::vector<std::shared_ptr<Online::RegionManager::Region>>&) -> void {
    NOT_BUILT("Update");
}

auto Online::PlayerStatusRegion::Write(Online::MemWrite&) -> void { NOT_BUILT("Write"); }

// Takes nothing from the reader, which matches Write, since that adds nothing to its stream.
auto Online::PlayerStatusRegion::Reader(Online::MemReader&) -> void { NOT_BUILT("Reader"); }

auto Online::PlayerStatusRegion::Init() -> void { NOT_BUILT("Init"); }

auto Online::PlayerStatusRegion::Destroy() -> void { NOT_BUILT("Destroy"); }

auto Online::PlayerStatusRegion::Apply(const std::vector<Online::RegionManager::Region>&) -> void {
    NOT_BUILT("Apply");
}

auto Online::PlayerStatusRegion::Show(const Online::RegionManager::Region&) -> void { NOT_BUILT("Show"); }
