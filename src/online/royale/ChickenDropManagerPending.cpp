/*
 * Holds placeholder bodies for handing out drop points and for managing the items dropped at them.
 * Each one passes its name to NOT_BUILT and changes no point, item or configuration. What follows
 * depends on the return type: pointers, lists and strings come back empty, numbers as zero, and
 * methods that return a reference throw std::logic_error.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/royale/ChickenDropManager.h"

// Returns the list by reference, so callers would see it without a copy; having no list to refer
// to, the body throws.
auto Online::ChickenDropPointManager::GetOneTypePointList(Game::BigWorldPoints::PointType)
    -> const std::vector<std::shared_ptr<Online::DropPointData>>& {
    NOT_BUILT("GetOneTypePointList");
    throw std::logic_error("Online::ChickenDropPointManager::GetOneTypePointList is not built");
}

// Returns a list by value, unlike GetOneTypePointList, and can therefore fall back on an empty
// one.
auto Online::ChickenDropPointManager::GetEmptyPointList(Game::BigWorldPoints::PointType)
    -> std::vector<std::shared_ptr<Online::DropPointData>> {
    NOT_BUILT("GetEmptyPointList");
    return {};
}

// An empty pointer means that the caller got no point, so there is nothing to pass to
// FreeOnePoint.
auto Online::ChickenDropPointManager::MallocOnePoint(Game::BigWorldPoints::PointType)
    -> std::shared_ptr<Online::DropPointData> {
    NOT_BUILT("MallocOnePoint");
    return {};
}

// Takes a reference, not the shared pointer from MallocOnePoint, so the caller has to dereference
// a pointer that isn't empty.
auto Online::ChickenDropPointManager::FreeOnePoint(Online::DropPointData&) -> void { NOT_BUILT("FreeOnePoint"); }

auto Online::ChickenDropPointManager::SetAllDropBack() -> void { NOT_BUILT("SetAllDropBack"); }

auto Online::ChickenDropPointManager::Clear() -> void { NOT_BUILT("Clear"); }

// Throws if NOT_BUILT returns, so code that reaches the manager through here gets no further.
auto Online::ChickenDropManager::ins() -> Online::ChickenDropManager& {
    NOT_BUILT("ins");
    throw std::logic_error("Online::ChickenDropManager::ins is not built");
}

auto Online::ChickenDropManager::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::ChickenDropManager::LoadConfigAll() -> void { NOT_BUILT("LoadConfigAll"); }

// The empty result is the same for each id, so it doesn't show whether the id is a valid one.
auto Online::ChickenDropManager::GetDropPoolConfigByID(int) const -> std::shared_ptr<Online::DropItemPoolConfig> {
    NOT_BUILT("GetDropPoolConfigByID");
    return {};
}

// Takes its key as a list of numbers whose length the type doesn't fix; the body doesn't look at
// it.
auto Online::ChickenDropManager::GetDropPoolConfigByGDPL(const std::vector<int>&) const
    -> std::shared_ptr<Online::DropItemPoolConfig> {
    NOT_BUILT("GetDropPoolConfigByGDPL");
    return {};
}

// Throws, where the two lookups above return an empty pointer, because its result is a reference
// to a list.
auto Online::ChickenDropManager::GetDropPoolConfigByType(Online::DropType) const
    -> const std::vector<std::shared_ptr<Online::DropItemPoolConfig>>& {
    NOT_BUILT("GetDropPoolConfigByType");
    throw std::logic_error("Online::ChickenDropManager::GetDropPoolConfigByType is not built");
}

auto Online::ChickenDropManager::GetDropRefreshConfig(Online::DropType) const
    -> std::shared_ptr<Online::DropItemRefreshConfig> {
    NOT_BUILT("GetDropRefreshConfig");
    return {};
}

// An empty path is the fallback, so check for it before loading an effect.
auto Online::ChickenDropManager::GetEffectPath(Online::DropType) const -> std::basic_string<char> {
    NOT_BUILT("GetEffectPath");
    return {};
}

// The list has no elements, so reading a component by index without a size check would go out of
// bounds.
auto Online::ChickenDropManager::GetDropItemDefaultScale(int) const -> std::vector<int> {
    NOT_BUILT("GetDropItemDefaultScale");
    return {};
}

auto Online::ChickenDropManager::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Online::ChickenDropManager::OnClose() -> void { NOT_BUILT("OnClose"); }

auto Online::ChickenDropManager::DropItem(Engine::Vec3, int) -> void { NOT_BUILT("DropItem"); }

auto Online::ChickenDropManager::PlayerDieDrop(const SchoolPlayerController&) -> void { NOT_BUILT("PlayerDieDrop"); }

// The two int parameters can be swapped without a compile error.
auto Online::ChickenDropManager::ThrowAndPickOneWeapon(Engine::Vec3, int, int) -> void {
    NOT_BUILT("ThrowAndPickOneWeapon");
}

auto Online::ChickenDropManager::DeleteDropItem(int) -> void { NOT_BUILT("DeleteDropItem"); }

auto Online::ChickenDropManager::ClearDropItems() -> void { NOT_BUILT("ClearDropItems"); }

// Gives 0 and draws nothing; no random state is advanced.
auto Online::ChickenDropManager::RandomOneItemFromPool(Online::DropType) const -> int {
    NOT_BUILT("RandomOneItemFromPool");
    return {};
}

auto Online::ChickenDropManager::ReduceItemClientCallBack(const Engine::Ref<Engine::SceneObject>&,
                                                          const std::vector<int>&) -> void {
    NOT_BUILT("ReduceItemClientCallBack");
}

// Returns the item by value, so the caller owns a value-initialised DropItemData that isn't tied
// to the object passed in.
auto Online::ChickenDropManager::MakeItem(int, const Engine::Ref<Engine::SceneObject>&) const -> Online::DropItemData {
    NOT_BUILT("MakeItem");
    return {};
}

auto Online::ChickenDropManager::RefreshFixed(Game::BigWorldPoints::PointType, Online::DropType) -> void {
    NOT_BUILT("RefreshFixed");
}

auto Online::ChickenDropManager::RefreshRandom(Game::BigWorldPoints::PointType, Online::DropType) -> void {
    NOT_BUILT("RefreshRandom");
}

// Takes the point as a shared pointer by const reference: the call itself adds no owner.
auto Online::ChickenDropManager::DropControl(const std::shared_ptr<Online::DropPointData>&, int) -> void {
    NOT_BUILT("DropControl");
}
