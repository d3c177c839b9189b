/*
 * Defines the chicken-mode part of SchoolPlayerController: weapon and bullet queries, click
 * handlers, Server methods and Client handlers that take a ChickenCommandData. No path joins these
 * groups here, because a click sends nothing on to a Server method and a Server method calls no
 * Client handler. Each body passes its name to NOT_BUILT, and those with a result then return
 * false, zero, null or an empty container.
 */
#include "combat/girls/SchoolPlayerController.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto SchoolPlayerController::InitChickenData() -> void { NOT_BUILT("InitChickenData"); }

auto SchoolPlayerController::ChickenOnDestroy() -> void { NOT_BUILT("ChickenOnDestroy"); }

auto SchoolPlayerController::CreateOneWeapon(int) -> std::shared_ptr<Game::WeaponItem> {
    NOT_BUILT("CreateOneWeapon");
    // A null shared_ptr for whatever id is passed, so the result must be tested before it is used
    // as a weapon.
    return {};
}

auto SchoolPlayerController::CheckIsSelf(int) const -> bool {
    NOT_BUILT("CheckIsSelf");
    // False even for the controller's own id, as the argument is not compared with anything.
    return {};
}

auto SchoolPlayerController::GetWeapons() const -> std::vector<std::shared_ptr<Game::WeaponItem>> {
    NOT_BUILT("GetWeapons");
    // The vector is returned by value and is empty, so a range loop over it runs zero times while
    // front() or an index would be undefined.
    return {};
}

auto SchoolPlayerController::GetMainWeapon() const -> std::shared_ptr<Game::WeaponItem> {
    NOT_BUILT("GetMainWeapon");
    // Null here agrees with the empty list from GetWeapons: neither offers a weapon to
    // dereference.
    return {};
}

auto SchoolPlayerController::GetMainWeaponItemID() const -> int {
    NOT_BUILT("GetMainWeaponItemID");
    return {};
}

auto SchoolPlayerController::GetWeaponIndexNow() const -> int {
    NOT_BUILT("GetWeaponIndexNow");
    // Do not use this 0 to index the result of GetWeapons without a size check; that vector is
    // empty, so position 0 does not exist.
    return {};
}

auto SchoolPlayerController::GetIsUseDefaultWeapon() const -> bool {
    NOT_BUILT("GetIsUseDefaultWeapon");
    return {};
}

auto SchoolPlayerController::GetChickenSkill() const -> std::array<std::shared_ptr<Game::GirlSkill>, 2> {
    NOT_BUILT("GetChickenSkill");
    // An std::array keeps its fixed size, so this holds two null pointers rather than no elements:
    // size() is 2 and both slots can be read, but each needs a null test.
    return {};
}

auto SchoolPlayerController::GetBulletNumber() const -> int {
    NOT_BUILT("GetBulletNumber");
    return {};
}

auto SchoolPlayerController::GetBulletMaxNumber() const -> int {
    NOT_BUILT("GetBulletMaxNumber");
    // Current and maximum bullets are both 0, so a fill ratio computed as one over the other
    // divides by zero; check the maximum first.
    return {};
}

auto SchoolPlayerController::IsPlayerEnterWeaponRange() const -> bool {
    NOT_BUILT("IsPlayerEnterWeaponRange");
    return {};
}

auto SchoolPlayerController::OnPickItem(int) -> bool {
    NOT_BUILT("OnPickItem");
    // False for each item id. The same answer comes from OnPickWeapon, OnPickSkill and
    // OnPickBullets, though this method calls none of them.
    return {};
}

// The three click methods are const, so they cannot assign the controller's non-mutable members
// directly.
auto SchoolPlayerController::ClickChangeWeapon() const -> void { NOT_BUILT("ClickChangeWeapon"); }

auto SchoolPlayerController::ClickCastSkill(int) const -> void { NOT_BUILT("ClickCastSkill"); }

auto SchoolPlayerController::ClickReplaceWeapon() const -> void { NOT_BUILT("ClickReplaceWeapon"); }

auto SchoolPlayerController::ServerEnterDropItem(const Online::DropItemData&) -> bool {
    NOT_BUILT("ServerEnterDropItem");
    // Entering reports a bool while ServerExitDropItem returns nothing, so a caller learns an
    // outcome only on the way in.
    return {};
}

auto SchoolPlayerController::ServerExitDropItem(const Online::DropItemData&) -> void {
    NOT_BUILT("ServerExitDropItem");
}

auto SchoolPlayerController::ServerReplaceWeapon(int) -> void { NOT_BUILT("ServerReplaceWeapon"); }

auto SchoolPlayerController::ECChangeWeapon() -> void { NOT_BUILT("ECChangeWeapon"); }

auto SchoolPlayerController::ServerWeaponShot(int) -> bool {
    NOT_BUILT("ServerWeaponShot");
    // False on each shot, and GetBulletNumber is the same before and after, because no count is
    // kept here.
    return {};
}

auto SchoolPlayerController::ServerUseUpSkill(int) -> void { NOT_BUILT("ServerUseUpSkill"); }

// Takes the other controller by const reference, so no new Ref is made just to pass the argument.
auto SchoolPlayerController::KilledPlayer(const Engine::Ref<SchoolPlayerController>&) -> void {
    NOT_BUILT("KilledPlayer");
}

// The argument type is the nested SurvivalType, whereas OnClientExitChickenLogic takes
// Game::emGameEndType; the two exits are not interchangeable.
auto SchoolPlayerController::OnServerExitChickenLogic(SchoolPlayerController::SurvivalType) -> void {
    NOT_BUILT("OnServerExitChickenLogic");
}

auto SchoolPlayerController::OnEnterBattleGround() -> void { NOT_BUILT("OnEnterBattleGround"); }

auto SchoolPlayerController::ListenToChickenCommands(bool) -> void { NOT_BUILT("ListenToChickenCommands"); }

auto SchoolPlayerController::IsAboutMe(const Online::ChickenCommandData&) const -> bool {
    NOT_BUILT("IsAboutMe");
    // Gives false without looking at the command, so a handler that filters on it would drop the
    // command, even one meant for this controller.
    return {};
}

auto SchoolPlayerController::OnPickWeapon(const Online::DropItemPoolConfig&) -> bool {
    NOT_BUILT("OnPickWeapon");
    return {};
}

auto SchoolPlayerController::OnPickSkill(const Online::DropItemPoolConfig&) -> bool {
    NOT_BUILT("OnPickSkill");
    return {};
}

auto SchoolPlayerController::OnPickBullets() -> bool {
    NOT_BUILT("OnPickBullets");
    return {};
}

// This and the other command handlers share one signature, void taking a const ChickenCommandData
// reference. Keep the signatures alike, since changing one alone would stop them being usable
// through the same function type.
auto SchoolPlayerController::ChangeNextWeapon(const Online::ChickenCommandData&) -> void {
    NOT_BUILT("ChangeNextWeapon");
}

auto SchoolPlayerController::OnChickenCastSkill(const Online::ChickenCommandData&) -> void {
    NOT_BUILT("OnChickenCastSkill");
}

auto SchoolPlayerController::OnReplaceWeapon(const Online::ChickenCommandData&) -> void {
    NOT_BUILT("OnReplaceWeapon");
}

auto SchoolPlayerController::ClientOnPickItem(const Online::ChickenCommandData&) -> void {
    NOT_BUILT("ClientOnPickItem");
}

auto SchoolPlayerController::ClientOnEnterWeapon(const Online::ChickenCommandData&) -> void {
    NOT_BUILT("ClientOnEnterWeapon");
}

auto SchoolPlayerController::ClientOnExitWeapon(const Online::ChickenCommandData&) -> void {
    NOT_BUILT("ClientOnExitWeapon");
}

auto SchoolPlayerController::ClientOnWeaponShot(const Online::ChickenCommandData&) -> void {
    NOT_BUILT("ClientOnWeaponShot");
}

auto SchoolPlayerController::ClientOnKilledOther(const Online::ChickenCommandData&) -> void {
    NOT_BUILT("ClientOnKilledOther");
}

auto SchoolPlayerController::ClientOnPlayerDie(const Online::ChickenCommandData&) -> void {
    NOT_BUILT("ClientOnPlayerDie");
}

auto SchoolPlayerController::RecordKillPeople() -> void { NOT_BUILT("RecordKillPeople"); }

// Receives untyped Engine::Value items, so the compiler checks neither their number nor their
// kinds.
auto SchoolPlayerController::OnPlayerDead(const std::vector<Engine::Value>&) -> void { NOT_BUILT("OnPlayerDead"); }

auto SchoolPlayerController::OnDeadShow() -> void { NOT_BUILT("OnDeadShow"); }

auto SchoolPlayerController::OnClientExitChickenLogic(Game::emGameEndType) -> void {
    NOT_BUILT("OnClientExitChickenLogic");
}
