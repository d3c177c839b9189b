/*
 * Gives the members of DropMgr bodies that pass their own name to NOT_BUILT. Nothing is dropped,
 * picked up or counted, so the totals stay 0 and the lists empty whatever was called before.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/drops/DropMgr.h"

// The co_return is what makes this a coroutine. Without it the function would have to return a
// Routine object itself.
auto Game::DropMgr::Initialize() -> Engine::Routine {
    NOT_BUILT("Initialize");
    co_return;
}

auto Game::DropMgr::Drop(Engine::Vec3, int, int, bool, float, bool, Engine::Vec3) -> void { NOT_BUILT("Drop"); }

auto Game::DropMgr::SpwanDropObject(Engine::Vec3, const std::shared_ptr<Game::DropItem>&,
                                    const std::shared_ptr<Game::DropEffect>&, int, bool, bool, float, float, bool,
                                    Engine::Vec3, int) -> void {
    NOT_BUILT("SpwanDropObject");
}

// The function passed in is not called for any coin.
auto Game::DropMgr::SplitCoins(int, const Game::DropEffect&, std::span<const Game::DropMgr::CoinSize>,
                               const std::function<void(int, const std::shared_ptr<Game::DropEffect>&, bool)>&)
    -> void {
    NOT_BUILT("SplitCoins");
}

// The callback isn't run, so work that a caller puts there doesn't happen.
auto Game::DropMgr::Pickup(const std::shared_ptr<Game::DropItem>&, const std::shared_ptr<Game::DropEffect>&, int,
                           const Engine::Ref<Game::TeamMember>&, int, const Engine::Callback<void()>&) -> void {
    NOT_BUILT("Pickup");
}

auto Game::DropMgr::PickupByMonster(const Game::DropItem&, Game::DamageCompent&) -> void {
    NOT_BUILT("PickupByMonster");
}

auto Game::DropMgr::GetAllPickedCoin() -> int {
    NOT_BUILT("GetAllPickedCoin");
    return {};
}

auto Game::DropMgr::GetAllPickedOtherCoin() -> int {
    NOT_BUILT("GetAllPickedOtherCoin");
    return {};
}

// An empty list, which a caller can loop over without a check.
auto Game::DropMgr::GetAllPickedOtherCoinItem() -> std::vector<std::shared_ptr<Game::DropItem>> {
    NOT_BUILT("GetAllPickedOtherCoinItem");
    return {};
}

// The result is an empty string.
auto Game::DropMgr::SerializePicked() -> std::basic_string<char> {
    NOT_BUILT("SerializePicked");
    return {};
}

auto Game::DropMgr::ClearMonsterDrop() -> void { NOT_BUILT("ClearMonsterDrop"); }

auto Game::DropMgr::SetMonsterDropLimit(int, int) -> void { NOT_BUILT("SetMonsterDropLimit"); }

auto Game::DropMgr::AddMonsterDrop(int, int, int, bool, int) -> void { NOT_BUILT("AddMonsterDrop"); }

auto Game::DropMgr::OnMonsterDeath(SchoolAICharacter&, Engine::Vec3) -> void { NOT_BUILT("OnMonsterDeath"); }

// False for every point.
auto Game::DropMgr::IsWalkArea(Engine::Vec3) -> bool {
    NOT_BUILT("IsWalkArea");
    return {};
}
