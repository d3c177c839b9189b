/*
 * Supplies the DropOthers method bodies, which pass their own names to NOT_BUILT and use none of
 * their arguments. Methods with a result follow that call with an empty or zero value, apart from
 * the coroutine, which ends with co_return, and the one that returns a reference, which throws.
 * The getters read no stored data, so their results do not depend on an earlier setter call.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/drops/DropOthers.h"

auto Game::DropOthers::Initialize() -> Engine::Routine {
    NOT_BUILT("Initialize");
    // This statement is what makes the function a coroutine and lets it produce a Routine. Without
    // it the body would run off its end with no return value, which is undefined behaviour.
    co_return;
}

auto Game::DropOthers::GetMapMonstersCount(unsigned int) -> int {
    NOT_BUILT("GetMapMonstersCount");
    return {};
}

auto Game::DropOthers::ClearData() -> void { NOT_BUILT("ClearData"); }

auto Game::DropOthers::SetItemCount(int, int) -> void { NOT_BUILT("SetItemCount"); }

auto Game::DropOthers::SettbOthersCount(int) -> void { NOT_BUILT("SettbOthersCount"); }

auto Game::DropOthers::ResetStaticDropMo(int) -> void { NOT_BUILT("ResetStaticDropMo"); }

auto Game::DropOthers::SetMonsterAndItemCount(int) -> void { NOT_BUILT("SetMonsterAndItemCount"); }

auto Game::DropOthers::Getwhendrop() -> void { NOT_BUILT("Getwhendrop"); }

auto Game::DropOthers::AddItem(int, int, int, int, int, int) -> int {
    NOT_BUILT("AddItem");
    return {};
}

auto Game::DropOthers::ReSortOthers() -> void { NOT_BUILT("ReSortOthers"); }

auto Game::DropOthers::GetRarity(const Game::ItemBaseInfo&) -> unsigned int {
    NOT_BUILT("GetRarity");
    return {};
}

auto Game::DropOthers::preLoadEffect() -> void { NOT_BUILT("preLoadEffect"); }

auto Game::DropOthers::OnMonsterDeath(SchoolAICharacter&) -> void { NOT_BUILT("OnMonsterDeath"); }

auto Game::DropOthers::DropOne(SchoolAICharacter&) -> void { NOT_BUILT("DropOne"); }

auto Game::DropOthers::InitDrop() -> void { NOT_BUILT("InitDrop"); }

auto Game::DropOthers::initdrophprd() -> void { NOT_BUILT("initdrophprd"); }

auto Game::DropOthers::initdropenrd() -> void { NOT_BUILT("initdropenrd"); }

auto Game::DropOthers::RanHP(float) -> bool {
    NOT_BUILT("RanHP");
    return {};
}

auto Game::DropOthers::RanEn(float) -> bool {
    NOT_BUILT("RanEn");
    return {};
}

auto Game::DropOthers::Getrand(int) -> int {
    NOT_BUILT("Getrand");
    // The argument has no name and cannot affect the result: Getrand(1) and Getrand(100) both give
    // 0.
    return {};
}

auto Game::DropOthers::OnMonsterDeathHE(SchoolAICharacter&, const Game::DamageCompent*) -> void {
    NOT_BUILT("OnMonsterDeathHE");
}

auto Game::DropOthers::CheckHealth(SchoolAICharacter&) -> void { NOT_BUILT("CheckHealth"); }

auto Game::DropOthers::GetLeaderPosForDrop() -> Engine::Vec3 {
    NOT_BUILT("GetLeaderPosForDrop");
    return {};
}

auto Game::DropOthers::SetSpecialThiefDrop(int, const std::vector<int>&, const std::vector<int>&) -> void {
    NOT_BUILT("SetSpecialThiefDrop");
}

auto Game::DropOthers::GetSpecialThiefDrop()
    -> const std::vector<std::shared_ptr<Game::DropOthers::SpecialThiefDrop>>& {
    NOT_BUILT("GetSpecialThiefDrop");
    // The return type is a reference, so returning {} would bind it to a temporary that is gone
    // once the call ends. Throwing std::logic_error avoids handing out a reference at all, unlike
    // the getters below, which return by value and can use {}.
    throw std::logic_error("Game::DropOthers::GetSpecialThiefDrop is not built");
}

auto Game::DropOthers::OnSpecialThiefMonsterDeath(SchoolAIController&) -> void {
    NOT_BUILT("OnSpecialThiefMonsterDeath");
}

auto Game::DropOthers::PickSpecialThiefCoin(const Game::DropItem&) -> void { NOT_BUILT("PickSpecialThiefCoin"); }

auto Game::DropOthers::GetPicked() -> std::vector<std::vector<int>> {
    NOT_BUILT("GetPicked");
    // The outer vector has size 0, so a caller has to check the size before it indexes a row.
    return {};
}

auto Game::DropOthers::GetSpecialThiefPicked() -> std::vector<std::vector<int>> {
    NOT_BUILT("GetSpecialThiefPicked");
    return {};
}

auto Game::DropOthers::GetSpecialThiefDeath() -> std::vector<std::vector<int>> {
    NOT_BUILT("GetSpecialThiefDeath");
    return {};
}
