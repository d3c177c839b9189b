/*
 * Runs the weapon in small battles and checks what each firing event leaves behind: the skill
 * cast, the muzzle it left from, the ammunition spent and the model that recoiled. One fixture
 * uses the weapons that a battle hands out. The other arms one girl with two pistols through
 * Arm(), which each of its tests calls first because the item and the weapon are null until then.
 * The bullets of these pistols don't move, so a test can count them by skill and read where they
 * were fired.
 */
#include "engine/animation/Animator.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/combat/weapons/WeaponController.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/WeaponItem.h"
#include "testing/fight/BulletTest.h"

using Engine::Ref;
using Engine::Scene;
using Engine::Text::Format;
using Engine::Text::Of;
using testing::SizeIs;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
// The script test fires the most of the pistol tests and spends 4 of these 10, so none of them
// runs dry and every shot shows as a difference of one.
constexpr int Magazine = 10;

// The girl carries an invented pair of pistols, whose bullets hang in the air where they were fired.
struct Pistols : Testing::BulletTest {
    // The row has to exist before the item is created, as the item is looked up by the same four
    // numbers: 2, 1, 90, 1. The style matters only to the charge test, which asks for AimingStyle.
    void Arm(emWeaponControllerType style = emWeaponControllerType::BurstStyle) {
        AddRow("Item/Weapon.txt", {{"Genre", "2"},
                                   {"Detail", "1"},
                                   {"Particular", "90"},
                                   {"Level", "1"},
                                   {"Rarity", "2"},
                                   {"SKills", Format("{0},{1}", rightShot, leftShot)},
                                   {"MaxAmmo", Of(Magazine)},
                                   {"WeaponControllerType", Of(static_cast<int>(style))},
                                   {"TimeBetweenShots", "100"}});
        AddFile("Resources/Animators/Pistol.controller",
                R"({"clips": [{"name": "idle"}, {"name": "attack"}], "layers": [
            {"states": [{"name": "idle", "clip": "idle"}, {"name": "attack", "clip": "attack"}]}]})");
        const std::string model = R"("children": [{"name": "bulletSocket", "position": [0, 1, 0]}], "components": [
            {"type": "Animator", "controller": "Animators/Pistol"}, {"type": "Game.WeaponController"}]})";
        StartBattle({.girls = 1,
                     .scenery = R"({"name": "Right", "position": [2, 0, 0], )" + model +
                                R"(, {"name": "Left", "position": [-2, 0, 0], )" + model});

        item = Game::ItemMgr::CreateItemAs<Game::WeaponItem>(2, 1, 90, 1);
        item->ResetCurrAmmo();
        weapon = Girl()->CurrentWeapon();
        weapon->InitWeapon(item);
        weapon->SetWeaponR(Find("Right"));
        weapon->SetWeaponL(Find("Left"));
        // A model's WeaponController takes animation requests only from a girl above it, so
        // without this neither hand would recoil.
        for (const ObjectRef& hand : {weapon->WeaponR(), weapon->WeaponL()}) hand->SetParent(Girl()->Object());
        // The spawn points must be taken from the two new models, index 0 from the right and 1
        // from the left.
        weapon->ResetBulletSocket();

        Scripts().SetGlobal("weapon", weapon);
        Scripts().SetGlobal("girl", Girl());
        // Gives the models time to start and to find the girl, whom they look for every 0.05
        // seconds.
        StepSeconds(0.1);
    }

    static bool Recoils(const ObjectRef& model) { return model->Get<Engine::Animator>()->Current().Is("attack"); }

    // These run when the fixture is built, so the skill ids are ready when Arm() writes them into
    // the weapon's row. The third skill is not in that row and can be fired only by naming it or
    // through a buff.
    const int rightShot = AddShot({.move = "0"});
    const int leftShot = AddShot({.move = "0", .cells = {{"SpawnPointIndex", "1"}}});
    const int otherShot = AddShot({.move = "0"});
    std::shared_ptr<Game::WeaponItem> item;
    Ref<SchoolWeaponBase> weapon;
};

struct Weapons : Testing::BulletTest {};
} // namespace

TEST_F(Weapons, EachOfTheSamplesWeaponsHitsWhatItsGirlAttacks) {
    StartBattle();
    const auto monster = SpawnTarget({0, 0, 4});

    for (int frame = 0; frame < 100; ++frame) {
        // The attack is asked for again in each frame, for all three girls.
        for (const int girl : {0, 1, 2}) Girl(girl)->SetAttackStart({});
        StepFrames();
    }
    // Bounds are enough here, since the number of shots in 100 frames depends on the timing of
    // each weapon.
    for (const int girl : {0, 1, 2}) {
        EXPECT_GT(HitsOn(monster, Girl(girl)->CurrentWeapon()->MainSkill()), 0) << girl;
        EXPECT_LT(Girl(girl)->GetCurrentAmmo(), Girl(girl)->GetMaxAmmo()) << girl;
    }
}

TEST_F(Pistols, EachHandFiresItsSkillFromItsMuzzleAndRecoilsAlone) {
    Arm();

    weapon->AnimatorNotifyFiring(1);
    StepFrames();
    ASSERT_THAT(BulletsOf(leftShot), SizeIs(1));
    EXPECT_NEAR(BulletsOf(leftShot)[0]->Object()->Position().x, -2, 0.01f);
    EXPECT_TRUE(Recoils(weapon->WeaponL()));
    // This must be checked before the right hand fires, as it shows that the idle model ignored
    // the request.
    EXPECT_FALSE(Recoils(weapon->WeaponR()));

    weapon->AnimatorNotifyFiring(0);
    StepFrames();
    ASSERT_THAT(BulletsOf(rightShot), SizeIs(1));
    EXPECT_NEAR(BulletsOf(rightShot)[0]->Object()->Position().x, 2, 0.01f);
    EXPECT_TRUE(Recoils(weapon->WeaponR()));
    // Both hands draw on one magazine, so two shots leave 8 of 10.
    EXPECT_EQ(item->CurrentAmmo, Magazine - 2);
}

TEST_F(Pistols, ScriptsFireThemAndEveryShotThatLeavesCostsAmmunition) {
    Arm();

    // The order matters, because the cases share one weapon. UseAmmo() repeats the right hand of
    // the case before it, and the last two cases remove the left model and forbid shooting for
    // good. A skill of 0 means that no bullet may appear.
    const std::pair<std::string, int> cases[] = {
        {"weapon:AnimatorNotifyFiring(0)", rightShot},
        {"weapon:UseAmmo()", rightShot},
        {"weapon:AnimatorNotifyFiring(2)", 0},
        {"weapon:AnimatorNotifyFiringAtSkill(" + Of(otherShot) + ")", otherShot},
        {"weapon:AnimatorNotifyFiringAtSkill(0)", 0},
        {"weapon:DoUseAmmo(weapon.DeputySkill, nil)", leftShot},
        {"weapon.WeaponL = nil; weapon:AnimatorNotifyFiring(1)", 0},
        {"girl.ForbiddenShot = true; weapon:AnimatorNotifyFiring(0)", 0},
    };
    for (const auto& [statement, skill] : cases) {
        const int ammo = item->CurrentAmmo;
        // The count of all bullets also catches one that was fired with the wrong skill.
        const auto bullets = Game::SchoolBulletBase::BulletCount();
        const auto ofSkill = BulletsOf(skill).size();

        RunLua(statement);
        const int shots = skill == 0 ? 0 : 1;
        EXPECT_EQ(Eval<int>("weapon.CurrWeapon.CurrentAmmo"), ammo - shots) << statement;
        EXPECT_EQ(Game::SchoolBulletBase::BulletCount(), bullets + shots) << statement;
        EXPECT_THAT(BulletsOf(skill), SizeIs(ofSkill + shots)) << statement;
    }
}

TEST_F(Pistols, AFullChargeFiresTheSecondSkillAndABuffReplacesTheFirst) {
    Arm(emWeaponControllerType::AimingStyle);
    item->storageTime = 1;

    // With a full charge at 1 second, 0.9 seconds still gives the first skill and 1.1 seconds
    // gives the second.
    for (const auto& [seconds, skill] : {std::pair(0.9, rightShot), {1.1, leftShot}}) {
        // Has to be set for each shot, because a shot resets it to 0.
        weapon->StartFireTime = Engine::Time::Now();
        StepSeconds(seconds);
        weapon->AnimatorNotifyFiring(0);
        EXPECT_THAT(BulletsOf(skill), SizeIs(1)) << seconds;
    }

    Girl()->DamageCom()->weaponSkill[0] = otherShot;
    // Starting the charge at this moment keeps it at zero, so the first skill is due and the
    // buff's skill shows in its place.
    weapon->StartFireTime = Engine::Time::Now();
    weapon->AnimatorNotifyFiring(0);
    EXPECT_THAT(BulletsOf(otherShot), SizeIs(1));
}

TEST_F(Pistols, NewMuzzlesLeaveTheSpawnPointsOfEffectsAlone) {
    Arm();
    auto& points = Girl()->DicSpawnBulletPoint;
    // Spawn points from 1000 up don't belong to the weapon, so the reset has to keep this one.
    points[1000] = Scene::New("Drone");

    weapon->SetWeaponL(nullptr);
    weapon->ResetBulletSocket();
    EXPECT_TRUE(points.Get(0) && points.Get(1000));
    EXPECT_FALSE(points.Get(1));
}

TEST_F(Pistols, OnlyAnAwakeMonsterIsMarkedAndReportedToTheSquad) {
    Arm();
    const auto monster = SpawnTarget({0, 0, 5});
    // Set for both rounds, so that IsActiveAttack is the only difference between them.
    monster->character()->isBirthComplete = true;

    // The sleeping round comes first, while the squad has no target yet; after the other one the
    // null check would prove nothing.
    for (const bool isAwake : {false, true}) {
        monster->IsActiveAttack = isAwake;
        weapon->ShowTargetEffect(monster, nullptr, /*isShow=*/true);
        weapon->SetAttackStatus(true);
        EXPECT_EQ(Girl()->member->curTarget, isAwake ? monster->Object() : nullptr);
    }
}
