/*
 * Gathers the records of one unit behind typed getters, which find a record by its class. The
 * getters are const but return references that can be changed, so server code updates a record and
 * client code reads it through the same call.
 */
#pragma once
#include "game/online/units/CombatRecords.h"
#include "game/online/units/EventRecords.h"
#include "game/online/units/PoseRecords.h"

namespace Online {
// The records of one unit.
class DamageStatus : public StatusEntity {
  public:
    DamageStatus();

    // Resets the records for a new life of the unit.
    void Init(const std::shared_ptr<Game::DamageCompent>& owner);
    // Also 0 before Init and after the unit is gone.
    std::uint16_t GetOwnerIndex() const override;

    DamageStatusMoveDir& GetStatusMoveDir() const { return Get<DamageStatusMoveDir>(); }

    DamageStatusAttackDir& GetAttackDir() const { return Get<DamageStatusAttackDir>(); }

    DamageStatusPosition& GetStatusPosition() const { return Get<DamageStatusPosition>(); }

    DamageStatusRotation& GetStatusRotation() const { return Get<DamageStatusRotation>(); }

    DamageStatusHP& GetStatusHp() const { return Get<DamageStatusHP>(); }

    DamageStatusRandom& GetStatusRandom() const { return Get<DamageStatusRandom>(); }

    DamageStatusBreak& GetStatusBreak() const { return Get<DamageStatusBreak>(); }

    DamageStatusTarget& GetStatusTarget() const { return Get<DamageStatusTarget>(); }

    DamageStatusAI& GetStatusAI() const { return Get<DamageStatusAI>(); }

    DamageStatusRevive& GetStatusRevive() const { return Get<DamageStatusRevive>(); }

    DamageStatusMosPosAndAnim& DamageMosPosAndAnim() const { return Get<DamageStatusMosPosAndAnim>(); }

    DamageStatusSpecialAni& DamageSpecialAni() const { return Get<DamageStatusSpecialAni>(); }

    DamageStatusSpecialState& DamageSpecialState() const { return Get<DamageStatusSpecialState>(); }

    DamageStatusCastSkill& DamageCastSkill() const { return Get<DamageStatusCastSkill>(); }

    DamageStatusAutoSkill& DamageAutoSkill() const { return Get<DamageStatusAutoSkill>(); }

    // The class name is qualified because this method has the same name and hides it inside the
    // class.
    Online::DamageStatusSkills& DamageStatusSkills() const { return Get<Online::DamageStatusSkills>(); }

    // Weak because the unit's component itself holds this object by a shared pointer; a strong
    // pointer back would keep both alive for ever.
    std::weak_ptr<Game::DamageCompent> Compent;
};
} // namespace Online
