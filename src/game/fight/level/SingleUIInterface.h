#pragma once
#include "game/hud/screen/UIFightInterface.h"

class SchoolPlayerController;

namespace Game {
class PlayerFightingData;

// What the fight screen knows of the local squad. Record i describes member i; assist girls stand last and have none.
class SingleUIInterface : public UIFightInterface {
  public:
    // Creates the interface for the spawned squad and makes it UIFightInterface::Current.
    static std::shared_ptr<SingleUIInterface> Create();

    // Replaces the record at `index`, or appends one, for a girl who has joined during the level.
    void ReflashGirlInfo(int index, const std::shared_ptr<PlayerFightingData>& data);
    // Empties the slot of a girl who has left.
    void ClearGirlInfo(int index);
    // After a girl has left the squad, shows those behind her at the places that they have moved up to.
    static void CloseGaps();
    // Returns the leader, or null.
    Engine::Ref<SchoolPlayerController> GetController() const;
    // Returns the first girl whose first tactical skill this is, or null.
    Engine::Ref<SchoolPlayerController> GetSkillOwner(int skillid) const;

    using UIFightInterface::GetEnemyInRange;
    ObjectPtr GetNearestEnemyInRange(float dis) override;
    bool HasEnemyInRange(std::uint32_t npcId, float dis) override;
    bool HasEnemyInRange(float dis) override;
    ObjectPtr GetEnemyInRange(float dis) override;
    float GetWeaponAmmoRate() override;
    float GetWeaponMaxAmmo() override;
    float GetWeaponCurrAmmo() override;
    float GetSkillEnergyRate() override;
    void UseSkillEnergy(int spendEnergy) override;
    bool IsForbiddenSkill(int skillid) override;
    bool IsFighting() override;
    ObjectPtr GetGirlTransform(int girlIdx) override;
    bool IsGirlHide(int girlIdx) override;
    bool IsGirlAlive(int girlIdx) override;
    float GetHpRate(int girlIdx) override;
    float GetHpPer(int index) override;
    float GetMpPer(int index) override;

    DESCRIBE(SingleUIInterface, (UIFightInterface), ReflashGirlInfo, ClearGirlInfo, GetController, GetSkillOwner)
};
} // namespace Game
