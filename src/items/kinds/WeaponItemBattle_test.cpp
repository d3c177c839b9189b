/*
 * Plays a battle with one girl to check how her weapon reloads and how its passive skills are
 * sealed. Both tests drive the weapon directly, step by step, so the order of calls is part of
 * what they check.
 */
#include "combat/damage/DamageCompent.h"
#include "combat/girls/SchoolPlayerController.h"
#include "items/kinds/WeaponItem.h"
#include "testing/BattleTest.h"

namespace {
using WeaponInBattle = Testing::BattleTest;

TEST_F(WeaponInBattle, AnEmptyMagazineRefillsOverTheReloadTime) {
    StartBattle({.girls = 1});
    Game::WeaponItem& pistol = *Girl()->CurrWeapon();
    // Out of 30 this would leave 28.8; the count must be whole and drop to 28.
    pistol.SubAmmo(1.2f, Girl());
    EXPECT_EQ(pistol.CurrentAmmo, 28);
    pistol.SubAmmo(99, Girl());
    EXPECT_TRUE(pistol.isOverAmmo);

    const float half = pistol.ChangeBulletTime(Girl()) / 2;
    Girl()->isChangeBullet = true;
    // Half the time must give half the magazine, 30 / 2 = 15, so refilling is gradual.
    pistol.FixedUpdateReduceHeat(half, Girl());
    EXPECT_EQ(pistol.CurrentAmmo, 15);
    pistol.FixedUpdateReduceHeat(half, Girl());
    EXPECT_EQ(pistol.CurrentAmmo, 30);
    EXPECT_FALSE(pistol.isOverAmmo);
}

TEST_F(WeaponInBattle, SealsAreCountedAndOutlastARefresh) {
    StartBattle({.girls = 1});
    Game::WeaponItem& pistol = *Girl()->CurrWeapon();
    // Read before RefreshLevelInfo, so both checks use the same id.
    const int passive = pistol.PassiveSkill[0];
    // This early Unseal must not be saved up: from -1, two Seals would reach 1, and one Unseal
    // would already free the skill.
    pistol.Unseal(Girl());
    pistol.Seal(Girl());
    pistol.Seal(Girl());
    pistol.RefreshLevelInfo();

    pistol.Unseal(Girl());
    EXPECT_FALSE(pistol.IsNotSealSkill(passive));
    pistol.Unseal(Girl());
    EXPECT_TRUE(pistol.IsNotSealSkill(passive));
}
} // namespace
