/*
 * Holds the not-built bodies of RegionManager, from setting up and adding regions to synchronizing
 * them with a player. Each passes its name to NOT_BUILT, and those with a result then return its
 * empty value: null, zero or false. No region is kept between calls, so a region given to Add is
 * not there for Find.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/bigmap/RegionManager.h"

auto Online::RegionManager::init() -> void { NOT_BUILT("init"); }

auto Online::RegionManager::Clear() -> void { NOT_BUILT("Clear"); }

auto Online::RegionManager::Update() -> void { NOT_BUILT("Update"); }

auto Online::RegionManager::AddObject(Engine::Vec3, int, const std::vector<int>&)
    -> std::shared_ptr<Online::RegionManager::Region> {
    NOT_BUILT("AddObject");
    // A null shared pointer, unlike the integer overloads below, which give 0.
    return {};
}

auto Online::RegionManager::AddObject_NonAlloc(Engine::Vec3, int, const std::vector<int>&) -> int {
    NOT_BUILT("AddObject_NonAlloc");
    return {};
}

// The overloads differ only in the vectors and rotation before the int, yet all hand NOT_BUILT the
// same name, so that text alone does not tell which one ran.
auto Online::RegionManager::AddObject_NonAlloc(Engine::Vec3, Engine::Vec3, int, const std::vector<int>&) -> int {
    NOT_BUILT("AddObject_NonAlloc");
    return {};
}

auto Online::RegionManager::AddObject_NonAlloc(Engine::Vec3, Engine::Rotation, int, const std::vector<int>&) -> int {
    NOT_BUILT("AddObject_NonAlloc");
    return {};
}

auto Online::RegionManager::AddObject_NonAlloc(Engine::Vec3, Engine::Vec3, Engine::Rotation, int,
                                               const std::vector<int>&) -> int {
    NOT_BUILT("AddObject_NonAlloc");
    return {};
}

auto Online::RegionManager::ChangeObject(int, const std::vector<int>&) -> void { NOT_BUILT("ChangeObject"); }

auto Online::RegionManager::RemoveObject(int) -> void { NOT_BUILT("RemoveObject"); }

auto Online::RegionManager::changeHandle_Register() -> void { NOT_BUILT("changeHandle_Register"); }

auto Online::RegionManager::LoadCells() -> bool {
    NOT_BUILT("LoadCells");
    return {};
}

auto Online::RegionManager::posGetMeshId(Engine::Vec3) const -> unsigned int {
    NOT_BUILT("posGetMeshId");
    return {};
}

auto Online::RegionManager::getId() const -> int {
    NOT_BUILT("getId");
    return {};
}

// The region comes by value, so the caller's own object stays as it was.
auto Online::RegionManager::Add(Online::RegionManager::Region) -> std::shared_ptr<Online::RegionManager::Region> {
    NOT_BUILT("Add");
    return {};
}

auto Online::RegionManager::AddForClients(Online::RegionManager::Region) -> int {
    NOT_BUILT("AddForClients");
    return {};
}

auto Online::RegionManager::Find(int) const -> std::shared_ptr<Online::RegionManager::Region> {
    NOT_BUILT("Find");
    // Null is the result for whatever id is asked, so callers must test it before use.
    return {};
}

auto Online::RegionManager::MarkChanged(unsigned int) -> void { NOT_BUILT("MarkChanged"); }

auto Online::RegionManager::Synchronize(Online::RoomPlayer&, unsigned int) -> void { NOT_BUILT("Synchronize"); }
