#pragma once
#include <array>

namespace Game {
class DamageCompent;

// One girl's view of her squad's energy meter, which pays for tactical skills. Time and her weapon's hits charge it.
class SkillEnergyInfo {
  public:
    // A girl whose `skillId` has no row charges nothing by hits, and her meter reads as empty.
    SkillEnergyInfo(DamageCompent& dc, int skillId);

    int CurrEnergy() const;

    bool IsMax() const { return CurrEnergy() >= maxEnergy; }

    // Returns the fill ratio as of this girl's last change or charge.
    float EnergePre();

    // Doesn't check that there is enough.
    void UseCharge(int spendEnergy);
    // Adds points and a share of the maximum.
    void AddEnergy(int nEnergy, float energyRate);
    void HitCharge(int skillId, int count);
    void TimeCharge(float deltaTime);

    int skillID = 0;
    int maxEnergy = 0;
    std::array<int, 2> weaponSkill{};      // the skills whose hits charge
    float hitEnergyPre = 0;                // charge of one hit
    std::array<float, 2> EnergyRate{1, 1}; // factors on the charge by time and by hits

  private:
    void Add(int points);

    DamageCompent& damageCompent; // owns this record
    float time = 0;               // seconds gathered towards the next charge
    bool bChangeEnergy = false;   // energyRate is stale
    float energyRate = 0;
};
} // namespace Game
