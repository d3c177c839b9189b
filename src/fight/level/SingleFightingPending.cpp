/*
 * Supplies the SingleFighting method bodies, which pass their own name to NOT_BUILT. Those with a
 * result return null, zero or false afterwards, and no body reads or writes a member. So the Init
 * methods do not fill anything that the count and state queries look at, and values given to
 * SetAutoSkill or SetTankMode do not come back from AutoSkill or TankMode.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/level/SingleFighting.h"

auto Game::SingleFighting::InitFightingData(unsigned int, bool) -> void { NOT_BUILT("InitFightingData"); }

auto Game::SingleFighting::InitFightingDataFixedFormation(int) -> void { NOT_BUILT("InitFightingDataFixedFormation"); }

auto Game::SingleFighting::InitPlayerFightData(const std::shared_ptr<Game::CardGroup>&, int,
                                               std::shared_ptr<Game::CharacterCard>)
    -> std::shared_ptr<Game::PlayerFightingData> {
    NOT_BUILT("InitPlayerFightData");
    return {};
}

// The parameters and result match those of InitPlayerFightData, so the compiler does not notice if
// one is called in place of the other. Neither calls the other, and both return null.
auto Game::SingleFighting::BasicFightData(const std::shared_ptr<Game::CardGroup>&, int,
                                          std::shared_ptr<Game::CharacterCard>)
    -> std::shared_ptr<Game::PlayerFightingData> {
    NOT_BUILT("BasicFightData");
    return {};
}

auto Game::SingleFighting::AddAssistData(const std::shared_ptr<Game::CardGroup>&, bool) -> void {
    NOT_BUILT("AddAssistData");
}

auto Game::SingleFighting::TestFightingData(bool) -> void { NOT_BUILT("TestFightingData"); }

auto Game::SingleFighting::TestTeamMemberData(const std::string&) -> void { NOT_BUILT("TestTeamMemberData"); }

auto Game::SingleFighting::TestPetData(unsigned int, bool) -> void { NOT_BUILT("TestPetData"); }

auto Game::SingleFighting::OnDestroy() -> void { NOT_BUILT("OnDestroy"); }

auto Game::SingleFighting::FightingDataCount() -> int {
    NOT_BUILT("FightingDataCount");
    return {};
}

auto Game::SingleFighting::MaxFightingDataCount() -> int {
    NOT_BUILT("MaxFightingDataCount");
    // This equals FightingDataCount, as both are 0, so a test such as count < max comes out false.
    return {};
}

auto Game::SingleFighting::SetMonsterStrengthType(int) -> void { NOT_BUILT("SetMonsterStrengthType"); }

// The two int references are left as the caller set them, since the body has no names to write
// through. Initialise them before the call and read them just when the result is true.
auto Game::SingleFighting::IsPetNpc(int, int&, int&) -> bool {
    NOT_BUILT("IsPetNpc");
    return {};
}

// The last parameter is a reference and stays untouched here as well: a variable holding 1 still
// holds 1 after the call, and the result is false.
auto Game::SingleFighting::GetPetSkillLevel(int, int, int&) -> bool {
    NOT_BUILT("GetPetSkillLevel");
    return {};
}

// An unsigned long has 64 bits on 64-bit Linux but 32 on Windows, so an id kept in this type has a
// smaller range there.
auto Game::SingleFighting::MixRoleID_EX() -> unsigned long {
    NOT_BUILT("MixRoleID_EX");
    return {};
}

auto Game::SingleFighting::AutoSkill() -> unsigned int {
    NOT_BUILT("AutoSkill");
    return {};
}

auto Game::SingleFighting::SetAutoSkill(unsigned int) -> void { NOT_BUILT("SetAutoSkill"); }

auto Game::SingleFighting::TankMode() -> bool {
    NOT_BUILT("TankMode");
    return {};
}

auto Game::SingleFighting::SetTankMode(bool) -> void { NOT_BUILT("SetTankMode"); }

auto Game::SingleFighting::SetIsSkillPointDown(bool) -> void { NOT_BUILT("SetIsSkillPointDown"); }

auto Game::SingleFighting::GetSkillEnergyRate() -> float {
    NOT_BUILT("GetSkillEnergyRate");
    // The rate is 0.0f and does not move with AddSkillEnergy or UseSkillEnergy, which keep no
    // total.
    return {};
}

auto Game::SingleFighting::UseSkillEnergy(int) -> void { NOT_BUILT("UseSkillEnergy"); }

auto Game::SingleFighting::AddSkillEnergy(int, float) -> void { NOT_BUILT("AddSkillEnergy"); }

auto Game::SingleFighting::AddHPByPer(int) -> void { NOT_BUILT("AddHPByPer"); }

auto Game::SingleFighting::GetKillCount() -> int {
    NOT_BUILT("GetKillCount");
    return {};
}

auto Game::SingleFighting::RealFightingCount() const -> int {
    NOT_BUILT("RealFightingCount");
    return {};
}

auto Game::SingleFighting::AutoChangePlayer() -> bool {
    NOT_BUILT("AutoChangePlayer");
    return {};
}

auto Game::SingleFighting::HavePlayerDead() const -> bool {
    NOT_BUILT("HavePlayerDead");
    return {};
}

auto Game::SingleFighting::PlayerDeadCount() const -> int {
    NOT_BUILT("PlayerDeadCount");
    return {};
}

auto Game::SingleFighting::AddPassiveSkills(int, int) -> void { NOT_BUILT("AddPassiveSkills"); }

// This takes three ints where AddPassiveSkills takes two, and neither forwards to the other.
auto Game::SingleFighting::AddPassiveSkillsToGirl(int, int, int) -> void { NOT_BUILT("AddPassiveSkillsToGirl"); }

auto Game::SingleFighting::SetHitPoint(const std::vector<int>&, bool) -> void { NOT_BUILT("SetHitPoint"); }

auto Game::SingleFighting::SetHitShield(int, bool) -> void { NOT_BUILT("SetHitShield"); }

auto Game::SingleFighting::ResetWeaponAttack() -> void { NOT_BUILT("ResetWeaponAttack"); }

auto Game::SingleFighting::BindController(const Engine::Ref<SchoolPlayerController>&) -> void {
    NOT_BUILT("BindController");
}

// The function object is not called here, so no EquipSolution is requested. It comes by const
// reference, which may be bound to a temporary, so keeping it beyond the call would need a copy of
// the std::function.
auto Game::SingleFighting::BuildSquad(const std::function<std::shared_ptr<Game::EquipSolution>()>&, unsigned int, bool)
    -> void {
    NOT_BUILT("BuildSquad");
}

auto Game::SingleFighting::BuildFromFormation(Game::EquipSolution&) -> void { NOT_BUILT("BuildFromFormation"); }
