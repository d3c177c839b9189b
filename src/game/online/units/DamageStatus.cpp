/*
 * Creates the records of one unit and leads each of them back to that unit through a weak pointer.
 * Init must run before a record needs its unit: until then, and once the unit is gone, Unit
 * throws, while Girl gives null and GetOwnerIndex gives 0.
 */
#include "game/online/units/DamageStatus.h"
#include "engine/Error.h"
#include "game/combat/damage/DamageCompent.h"

namespace Online {
DamageStatus::DamageStatus() : StatusEntity(DamageStatusType::Max) {
    CreateRecords<DamageStatusMoveDir, DamageStatusAttackDir, DamageStatusPosition, DamageStatusRotation,
                  DamageStatusHP, DamageStatusRandom, DamageStatusBreak, DamageStatusTarget, DamageStatusAI,
                  DamageStatusRevive, DamageStatusMosPosAndAnim, DamageStatusSpecialAni, DamageStatusSpecialState,
                  DamageStatusCastSkill, DamageStatusAutoSkill, Online::DamageStatusSkills>();
}

void DamageStatus::Init(const std::shared_ptr<Game::DamageCompent>& owner) {
    // Stored before Reset, so that a record can already reach its new unit while it resets.
    Compent = owner;
    Reset();
}

std::uint16_t DamageStatus::GetOwnerIndex() const {
    const auto unit = Compent.lock();
    return unit ? unit->Index : 0;
}

std::shared_ptr<Game::DamageCompent> UnitRecord::Unit() const {
    auto unit = static_cast<DamageStatus&>(Owner()).Compent.lock();
    if (!unit) throw Engine::Error("the unit of this record has been destroyed");
    return unit;
}

Engine::Ref<SchoolPlayerController> UnitRecord::Girl() const {
    const auto unit = static_cast<DamageStatus&>(Owner()).Compent.lock();
    return unit ? unit->PlayerController : nullptr;
}
} // namespace Online
