/*
 * Registers GirlSkillConfig and NpcDataMgr and defines the NpcDataMgr members for start-up, lookup
 * and loading. Their bodies pass their own name to NOT_BUILT and touch no member data, so a load
 * or a setter has no influence on what a later lookup returns. Lookups answer with null, nullopt,
 * an empty vector or a value-initialised enum, depending on the return type.
 */
#include "combat/skills/NpcDataMgr.h"
#include "combat/skills/SkillRecords.h"
#include "config/records/Units.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

// REGISTER is used at namespace scope without a semicolon, so the macro has to expand to something
// complete by itself.
REGISTER(GirlSkillConfig)
REGISTER(NpcDataMgr)

auto NpcDataMgr::CheckAndInit() -> Engine::Routine {
    NOT_BUILT("CheckAndInit");
    // This co_return is what makes the function a coroutine. Without it the body would be an
    // ordinary function that must return an Engine::Routine object. Whether the line above runs at
    // the call or at the first resume is decided by Routine's promise type.
    co_return;
}

auto NpcDataMgr::Destroy() -> void { NOT_BUILT("Destroy"); }

auto NpcDataMgr::Init() -> Engine::Routine {
    // Runs inside a coroutine body because of the co_return below, so its timing follows the rules
    // of Engine::Routine.
    NOT_BUILT("Init");
    co_return;
}

auto NpcDataMgr::mMonsterStrengthType() const -> MonsterStrengthType {
    NOT_BUILT("mMonsterStrengthType");
    return {};
}

auto NpcDataMgr::SetMonsterStrengthType(MonsterStrengthType) -> void { NOT_BUILT("SetMonsterStrengthType"); }

// The braces give a null shared_ptr, and the lookups below that return a shared_ptr do the same.
// Compare with null before using the arrow.
auto NpcDataMgr::GetMonsterStrength(int, int) const -> std::shared_ptr<MonsterStrength> {
    NOT_BUILT("GetMonsterStrength");
    return {};
}

auto NpcDataMgr::GetBaseStrength(MonsterStrengthType) const -> std::shared_ptr<MonsterStrength> {
    NOT_BUILT("GetBaseStrength");
    return {};
}

// An empty vector comes back, so element 0 does not exist; check the size before indexing by
// level.
auto NpcDataMgr::GetBaseAtk(MonsterStrengthType) const -> std::vector<int> {
    NOT_BUILT("GetBaseAtk");
    return {};
}

// A missing entry is expressed as nullopt here, whereas the neighbouring lookups express it as a
// null pointer, so the two need different checks in generic code.
auto NpcDataMgr::GetEliteStrength(emMonsterType, int) const -> std::optional<EliteStrength> {
    NOT_BUILT("GetEliteStrength");
    return {};
}

auto NpcDataMgr::GetMonsterTemplateInfo(int) const -> std::shared_ptr<Game::MonsterTemplateInfo> {
    NOT_BUILT("GetMonsterTemplateInfo");
    return {};
}

auto NpcDataMgr::GetMonsterFieldGuideInfo(int) const -> std::shared_ptr<MonsterFieldGuideInfo> {
    NOT_BUILT("GetMonsterFieldGuideInfo");
    return {};
}

auto NpcDataMgr::GetVehicleTemplateInfo(int) const -> std::shared_ptr<VehicleTemplateInfo> {
    NOT_BUILT("GetVehicleTemplateInfo");
    return {};
}

auto NpcDataMgr::GetVehicleStrength(int) const -> std::shared_ptr<VehicleStrength> {
    NOT_BUILT("GetVehicleStrength");
    return {};
}

auto NpcDataMgr::GetCameraShakeInfo(int) const -> std::shared_ptr<CameraShakeInfo> {
    NOT_BUILT("GetCameraShakeInfo");
    return {};
}

// The text comes as a string_view, which need not end in a null character and is borrowed from the
// caller for the length of the call.
auto NpcDataMgr::LoadBaseStrengthConfig(std::basic_string_view<char>, bool) -> void {
    NOT_BUILT("LoadBaseStrengthConfig");
}

auto NpcDataMgr::LoadVariableStrengthConfig(std::basic_string_view<char>, bool) -> void {
    NOT_BUILT("LoadVariableStrengthConfig");
}

auto NpcDataMgr::LoadEliteStrengthConfig(std::basic_string_view<char>, bool) -> void {
    NOT_BUILT("LoadEliteStrengthConfig");
}

// Returns void, so the caller gets no Routine to wait on, unlike CheckAndInit.
auto NpcDataMgr::StartCheckAndInit() -> void { NOT_BUILT("StartCheckAndInit"); }

auto NpcDataMgr::StartInit() -> void { NOT_BUILT("StartInit"); }
