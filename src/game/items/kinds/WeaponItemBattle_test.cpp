/*
 * Checks reloading, delayed recovery and counted seals on a weapon in a battle with one girl. Time
 * passes only as the seconds handed to FixedUpdateReduceHeat, and isChangeBullet is set beforehand
 * because the update does nothing without it.
 */
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/WeaponItem.h"
#include "testing/fight/BattleTest.h"

namespace {
using WeaponInBattle = Testing::BattleTest;

TEST_F(WeaponInBattle, AnEmptyMagazineRefillsOverTheReloadTime) {
    StartBattle({.girls = 1});
    Game::WeaponItem& pistol = *Girl()->CurrWeapon();
    // A fraction costs a whole shot: 1.2 takes 2 of the 30.
    pistol.SubAmmo(1.2f, Girl());
    EXPECT_EQ(pistol.CurrentAmmo, 28);
    // More than is left, so the count stops at 0 and the reload begins.
    pistol.SubAmmo(99, Girl());
    EXPECT_TRUE(pistol.isOverAmmo);

    const float half = pistol.ChangeBulletTime(Girl()) / 2;
    Girl()->isChangeBullet = true;
    pistol.FixedUpdateReduceHeat(half, Girl());
    EXPECT_EQ(pistol.CurrentAmmo, 15);
    pistol.FixedUpdateReduceHeat(half, Girl());
    EXPECT_EQ(pistol.CurrentAmmo, 30);
    EXPECT_FALSE(pistol.isOverAmmo);
}

TEST_F(WeaponInBattle, ShotsComeBackSomeTimeAfterTheLastOne) {
    AddRow("Item/Weapon.txt", {{"Genre", "2"},
                               {"Detail", "1"},
                               {"Particular", "90"},
                               {"Level", "1"},
                               {"MaxAmmo", "10"},
                               {"StopFireTime", "110"},
                               {"RecoverBulletRate", "300"}}); // 0.55 s and 0.3 s
    StartBattle({.girls = 1});
    // The four numbers are the Genre, Detail, Particular and Level of the row above.
    const auto weapon = Game::ItemMgr::CreateItemAs<Game::WeaponItem>(2, 1, 90, 1);
    weapon->BegFire(Girl());
    weapon->SubAmmo(8, Girl());
    weapon->EndFire(Girl());

    // The delay of 0.55 s ends in the third step, at 0.75, which also puts 0.25 s into the
    // recovery. The fourth brings that to 1.0 s, worth 3 shots, so 2 become 5. The last has time
    // for far more than the 5 missing and stops at 10.
    for (const auto& [seconds, shots] : {std::pair(0.25f, 2), {0.25f, 2}, {0.25f, 2}, {0.75f, 5}, {9.0f, 10}}) {
        Girl()->isChangeBullet = true;
        weapon->FixedUpdateReduceHeat(seconds, Girl());
        EXPECT_EQ(weapon->CurrentAmmo, shots);
    }
}

TEST_F(WeaponInBattle, SealsAreCountedAndOutlastARefresh) {
    StartBattle({.girls = 1});
    Game::WeaponItem& pistol = *Girl()->CurrWeapon();
    const int passive = pistol.PassiveSkill[0];
    // Without a seal this must change nothing; a count of -1 would swallow one of the two seals
    // below.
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
