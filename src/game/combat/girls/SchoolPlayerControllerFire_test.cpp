#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/WeaponItem.h"
#include "testing/fight/GirlTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;
using testing::ElementsAre;

namespace {
constexpr int Haste = 900;
constexpr int Charge = 901;
constexpr float ShotSeconds = 0.35f; // of Mira's pistol

class GirlFireTest : public GirlTest {
  protected:
    // Holds the attack input, and returns the shots fired meanwhile.
    int Fire(Vec3 direction, float seconds) {
        const int ammo = girl->GetCurrentAmmo();
        for (int frame = 0; frame < Round(seconds / FrameSeconds); ++frame) {
            girl->SetAttackStart(direction);
            StepFrames();
        }
        return ammo - girl->GetCurrentAmmo();
    }

    // Starts the battle, and gives her a rifle of that style whose animator has these transitions.
    void StartWithRifle(emWeaponControllerType style, const std::string& transitions, Cells cells = {}) {
        cells.insert(cells.end(), {{"Genre", "2"},
                                   {"Detail", "2"},
                                   {"Particular", "90"},
                                   {"Level", "1"},
                                   {"Rarity", "2"},
                                   {"SKills", "1001,1003"},
                                   {"SocketModel1", "102"},
                                   {"MaxAmmo", "30"},
                                   {"WeaponControllerType", std::to_string(static_cast<int>(style))},
                                   {"TimeBetweenShots", "40"}});
        AddRow("Item/Weapon.txt", cells);
        AddFile("Resources/Prefabs/Character/Player/AnimatorController/Player_Body/Weapon_Rifle.controller", R"({
          "parameters": {"bPrepareFiring": false, "bFiring": false, "bAimFiring": false, "bEnd": true},
          "clips": [{"name": "idle", "length": 0.2}],
          "layers": [{"name": "Base Layer", "start": "stand",
            "states": [{"name": "stand", "clip": "idle"}, {"name": "prepare", "clip": "idle"},
                       {"name": "focus", "clip": "idle"}, {"name": "attack", "clip": "idle"}],
            "transitions": [{"from": "attack", "to": "stand", "after": 1}, )" + transitions + "]}]}");

        Start();
        girl->fightingData->ChangeWeapon(ItemMgr::CreateItemAs<WeaponItem>(2, 2, 90, 1));
        WatchCasts(girl);
    }

    // Searches anew, as she does for a tap or, with a direction, for a drag.
    UnitRef FindTarget(Vec3 direction = {}) {
        girl->SetTargets(nullptr, nullptr);
        return girl->AutoFindTarget(direction, girl->AutoAttackRadius(), /*angle=*/60, direction == Vec3());
    }
};

TEST_F(GirlFireTest, ATapKillsTheNearestMonster) {
    Start();
    const auto near = SpawnDummy(Slime, {4, 0, -2});
    const auto far = SpawnDummy(Slime, {-7, 0, 0});

    for (int round = 0; round < 100 && near->IsAlive(); ++round) Fire({}, 0.1f);

    EXPECT_TRUE(near->IsDead());
    EXPECT_EQ(far->CurrHitPoint(), far->MaxHitPoint());
}

TEST_F(GirlFireTest, FiresAlongTheDragAtTheWeaponsRateUntilReleased) {
    Start();
    EXPECT_GE(Fire(-Vec3::Right, 0.5f), 1);
    EXPECT_THAT(girl->Object()->Forward(), IsNear(-Vec3::Right));
    EXPECT_EQ(Fire(-Vec3::Right, 10 * ShotSeconds), 10);

    girl->SetAttackEnd();
    StepSeconds(2 * ShotSeconds);
    EXPECT_TRUE(Plays("stand"));
    EXPECT_EQ(girl->animator()->Speed(), 1);
}

TEST_F(GirlFireTest, AttackSpeedRetimesTheAttackButDoesNotThawHer) {
    AddBuff(Haste, {}, R"({"AtkAddSpeedRate": [1000], "Statetime": [2000]})");
    Start();
    Fire(Vec3::Forward, 0.5f);

    girl->AddSkillState(Haste, 1);
    Fire(Vec3::Forward, FrameSeconds);
    EXPECT_NEAR(Fire(Vec3::Forward, 5 * ShotSeconds), 10, 1);

    girl->Frozen();
    girl->RemoveStateSkillEffect(Haste);
    EXPECT_EQ(Fire(Vec3::Forward, 1), 0);
    EXPECT_EQ(girl->animator()->Speed(), 0);
}

TEST_F(GirlFireTest, AChargingWeaponFiresOnReleaseOrByItselfWhenFull) {
    AddSkill(Charge, {{"SkillType", "1"}, {"SourceType", "5"}, {"Relation", "Self"}},
             R"({"Weapon_SetStorageTime": [20]})");
    StartWithRifle(emWeaponControllerType::AimingStyle, R"(
      {"from": "stand", "to": "prepare", "when": ["bPrepareFiring"]},
      {"from": "prepare", "to": "focus", "after": 1},
      {"from": "focus", "to": "attack", "when": ["bAimFiring"]})",
                   {{"PassiveSkill1", std::to_string(Charge)}});

    for (const float seconds : {0.6f, 2.0f}) {
        Fire(Vec3::Forward, seconds);
        EXPECT_TRUE(Plays("focus"));
        girl->SetAttackEnd();
        StepSeconds(0.5);
    }
    EXPECT_THAT(casts, ElementsAre(1001, 1003)) << "only the second was charged";

    SingleFighting::isStorageFullAutoShoot = true;
    Fire(Vec3::Forward, 1.6f);
    EXPECT_THAT(casts, ElementsAre(1001, 1003, 1003));
}

TEST_F(GirlFireTest, APlacingWeaponIsUsedOnceForEachPress) {
    StartWithRifle(emWeaponControllerType::PlaceStyle, R"({"from": "stand", "to": "attack", "when": ["bFiring"]})");
    std::vector<std::string> weaponStates;
    girl->callWeaponAnimator.Add([&](const std::string& state) { weaponStates.push_back(state); });

    girl->SetAttackStart(Vec3::Forward);
    StepSeconds(1);

    EXPECT_THAT(casts, ElementsAre(1001));
    EXPECT_THAT(weaponStates, ElementsAre("attack"));
}

TEST_F(GirlFireTest, AMultiOperationWeaponGoesOnFromItsPreparation) {
    StartWithRifle(emWeaponControllerType::MultiOperation, R"(
      {"from": "stand", "to": "prepare", "when": ["bPrepareFiring"]},
      {"from": "prepare", "to": "attack", "when": ["bFiring", "bAimFiring"]})");

    girl->SetAttackStart(Vec3::Forward);
    ASSERT_TRUE(StepUntil([&] { return Plays("attack"); }, 0.5));
    EXPECT_FALSE(girl->animator()->Bool("bEnd"));

    girl->SetAttackEnd();
    StepSeconds(1);
    EXPECT_THAT(casts, ElementsAre(1001));
    EXPECT_TRUE(Plays("stand"));
}

TEST_F(GirlFireTest, AReloadPlaysToItsEndUnlessItIsForbidden) {
    Start();
    girl->ForbiddenReload = true;
    girl->ChangeBullet();
    EXPECT_FALSE(girl->isChangeBullet);

    girl->ForbiddenReload = false;
    girl->ChangeBullet();
    EXPECT_EQ(Fire(Vec3::Forward, 0.8f), 0);
    EXPECT_TRUE(Plays("ChangeBullet"));
    EXPECT_TRUE(girl->isChangeBullet);

    EXPECT_GE(Fire(Vec3::Forward, 0.8f), 1);
    EXPECT_FALSE(girl->isChangeBullet);
}

TEST_F(GirlFireTest, TargetsAreTheNearestInSightAndInTheCone) {
    Start({.girls = 1, .scenery = WallAt(-2)});
    SpawnDummy(Slime, {0, 0, -3});
    SpawnDummy(Slime, {0, 0, 12});
    EXPECT_EQ(FindTarget(), nullptr) << "one is behind the wall, the other out of reach";

    const UnitRef second = SpawnDummy(Slime, {-6, 0, 0});
    const UnitRef best = SpawnDummy(Slime, {5, 0, 0});
    EXPECT_EQ(FindTarget(), best);
    EXPECT_THAT(girl->findTargets, ElementsAre(best, second));
    EXPECT_EQ(FindTarget({-1, 0, 0.5f}), second);

    best->CanAutoAim = false;
    EXPECT_EQ(FindTarget(), second);

    const UnitRef boss = SpawnDummy(Boss, {0, 0, 7});
    GameMode::BossPriorityDistence = 20;
    EXPECT_EQ(FindTarget(), boss);
}

TEST_F(GirlFireTest, TwinGunsAimBetweenTwoTargetsThatStandClose) {
    Start();
    SpawnDummy(Boss, {-2, 0, 6});
    const auto other = SpawnDummy(Boss, {2, 0, 6});

    Fire({}, 0.3f);
    EXPECT_THAT(girl->Object()->Forward(), IsNear(Vec3::Forward, 0.02f));
    EXPECT_NEAR(girl->animator()->Float("angle"), 18.4f / 30, 0.02f);

    other->Object()->SetPosition({7, 0, 0});
    Fire({}, 0.3f);
    EXPECT_THAT(girl->Object()->Forward(), IsNear(Vec3{-2, 0, 6}.Normalized(), 0.02f));
    EXPECT_EQ(girl->animator()->Float("angle"), 0);
}
} // namespace
