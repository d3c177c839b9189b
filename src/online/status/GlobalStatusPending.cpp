/*
 * Defines GlobalStatus with methods that pass their name to NOT_BUILT and neither queue nor read
 * an event. The constructor hands GlobalStatusType::Max to the base and creates no records.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/status/GlobalStatus.h"

Online::GlobalStatus::GlobalStatus() : StatusEntity(GlobalStatusType::Max) {}

auto Online::GlobalStatus::Dispatch(unsigned char, unsigned int, Online::MemReader&) -> bool {
    NOT_BUILT("Dispatch");
    // Empty braces make the bool false.
    return {};
}

auto Online::GlobalStatus::StartFight() -> void { NOT_BUILT("StartFight"); }

auto Online::GlobalStatus::SpawnEnemy(int, int, unsigned short) -> void { NOT_BUILT("SpawnEnemy"); }

auto Online::GlobalStatus::SummonEnemy(int, int, unsigned short, unsigned short, std::optional<Engine::Vec3>,
                                       unsigned short) -> void {
    NOT_BUILT("SummonEnemy");
}

auto Online::GlobalStatus::OnEnemyDeath(bool, unsigned short, unsigned short, int) -> void {
    NOT_BUILT("OnEnemyDeath");
}

auto Online::GlobalStatus::MatineeSkip(int) -> void { NOT_BUILT("MatineeSkip"); }

auto Online::GlobalStatus::RemoveEnemy(int) -> void { NOT_BUILT("RemoveEnemy"); }
