/*
 * Checks a unit's controller in small staged battles: skills, cooldowns, searches, damage credit,
 * range attacks and movement. The fixture adds its own skill, buff and bullet rows before a test's
 * body runs, so they are in place when StartBattle is called. Each test then spawns slimes at
 * chosen places, gives commands, steps the time and compares what happened. Two recorders collect
 * results: `casts` after WatchCasts, and `shots` after WatchVolleys. Both count only from the
 * moment watching starts, so several tests depend on where that call stands.
 */
#include "engine/physics/CharacterMover.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Skills.h"
#include "testing/fight/UnitsTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {
// The Lua cases of the last test repeat 900 and 902 as plain numbers, so a change here must be
// made there too.
constexpr int Guard = 900;
constexpr int Volley = 901;
constexpr int Charges = 902;
constexpr int Ray = 903;
// Differs from Ray only by RangeHitNearest, so a difference in reach comes from that one
// parameter.
constexpr int NearestRay = 904;
constexpr int Rain = 905; // its bullets begin at the target

class UnitControllerTest : public UnitsTest {
  protected:
    UnitControllerTest() {
        // A SkillCD of 40 is two seconds: the cooldown test finds 0.5 s left after 1.5 s.
        AddBuff(Guard, {}, R"({"SkillCD": [40], "Statetime": [2000]})");
        AddSkill(Volley, {{"SkillType", "3"}, {"ChildID", "1"}, {"Relation", "Enemy"}},
                 R"({"MultiAttack": [3, 4], "EndOnDeath": [1]})");
        AddBuff(Charges, {{"CD", "40"}, {"UseCount", "2"}});
        AddSkill(Ray, {{"SkillType", "4"}, {"ChildID", "3"}, {"Relation", "Enemy"}});
        AddSkill(NearestRay, {{"SkillType", "4"}, {"ChildID", "3"}, {"Relation", "Enemy"}},
                 R"({"RangeHitNearest": [1]})");
        // This 900 is a key of the bullet table and is reached through Rain's ChildID; it has
        // nothing to do with Guard's id.
        AddRow("Skill/Bullet.txt", {{"Id", "900"}, {"LifeTime", "1"}, {"BulletEffIndex", "1"}, {"UseBombingPos", "1"}});
        AddSkill(Rain, {{"SkillType", "3"}, {"ChildID", "900"}, {"Relation", "Enemy"}}, R"({"MultiAttack": [3, 4]})");
    }

    // Lists where each of the unit's volleys starts in `shots`.
    void WatchVolleys(const UnitRef& unit, int skill = Volley) {
        // The event also fires for bullets of other skills, and the lookup's result is used
        // unchecked, so a watched unit should fire only `skill`. Destroying the bullet at once
        // means that the next lookup cannot find it again.
        unit->OnSpawnBullet.Add([this, unit, skill](int) {
            const auto bullet = SchoolBulletBase::FindBullet(unit, skill);
            shots.push_back(bullet->Object()->Position());
            bullet->_Destroy();
        });
    }

    // Start places in firing order, from all watched units together.
    std::vector<Vec3> shots;
};

// Dirties a unit in several ways, resets it, and starts it again as a monster. The cooldown and
// the dispel would each block a later cast, so the two casts at the end prove that both are gone.
TEST_F(UnitControllerTest, APooledUnitStartsItsNextLifeClean) {
    StartBattle({.girls = 1});
    const auto slime = SpawnDummy(Slime, {0, 0, 12});
    const auto com = slime->DamageCom();
    const float radius = slime->CollideRadius;
    slime->SkillCountdown(Guard, 60);
    slime->DoDispelSkill(Charges);
    slime->SummonSkillId = Volley;
    slime->characterController()->SetRadius(2);

    slime->Reset();
    // `com` was taken before the reset, because the unit has no combat component to ask for
    // afterwards.
    EXPECT_THAT(DamageCompentList::Instance().ComList, testing::Not(testing::Contains(com)));
    EXPECT_TRUE(slime->IsDead());
    EXPECT_EQ(slime->CharacterCamp(), ECharacterCamp::ECP_Neutrally);
    slime->AddHp(5); // commands without a combat component do nothing
    slime->CastSkill(Guard, 1);

    slime->InitMonster(Slime, 1);
    // Watching starts after the second InitMonster, so the list holds the casts of the new life
    // alone.
    WatchCasts(slime);
    slime->CastSkill(Guard, 1);
    slime->CastSkill(Charges, 1);
    EXPECT_THAT(casts, ElementsAre(Guard, Charges));
    EXPECT_EQ(slime->SummonSkillId, 0);
    EXPECT_EQ(slime->CollideRadius, radius);
}

// Guard cools down for 2 s. The cast at 1.5 s is refused with 0.5 s left, and the one at 2.1 s
// goes through.
TEST_F(UnitControllerTest, RefusesSkillsThatCoolDownOrAreDispelled) {
    StartBattle({.girls = 1});
    const auto slime = SpawnDummy(Slime, {0, 0, 12});
    WatchCasts(slime);

    slime->CastSkill(Guard, 1);
    StepSeconds(1.5);
    slime->CastSkill(Guard, 1);
    EXPECT_EQ(casts.size(), 1u);
    EXPECT_NEAR(slime->GetSkillCD(Guard), 0.5f, 0.05f);

    StepSeconds(0.6);
    slime->CastSkill(Guard, 1);
    EXPECT_EQ(casts.size(), 2u);

    // A rate of 0 must leave the state in place, and a rate of 1000 must end it.
    slime->DispelOneSkill(/*rate=*/0, Guard);
    EXPECT_TRUE(slime->HasStateSkill(Guard));
    slime->DispelOneSkill(/*rate=*/1000, Guard);
    // The second cast started a new cooldown. With that removed, only the dispel can be what
    // refuses the next cast.
    slime->RemoveSkillCD(Guard);
    slime->CastSkill(Guard, 1);
    EXPECT_FALSE(slime->HasStateSkill(Guard));
    EXPECT_EQ(casts.size(), 2u);
}

// Each use takes 2 s to recharge. Uses are spent at 0 s and 1 s, so the first returns at 2 s and
// the second at 4 s; side by side, the second would be back at 3 s.
TEST_F(UnitControllerTest, UsesRechargeOneAfterTheOther) {
    StartBattle({.girls = 1});
    const auto girl = Girl();
    EXPECT_EQ(girl->GetSkillUseCount(Charges), 2);

    girl->RecordSkillUseCount(Charges, 2);
    StepSeconds(1);
    girl->RecordSkillUseCount(Charges, 2);
    EXPECT_FALSE(girl->CheckSkillUseCount(Charges));
    EXPECT_NEAR(girl->GetCurrCD(Charges), 1, 0.01f);

    // This is 3.9 s, with 0.1 s of the second recharge left. Adding a second moves its end from 4
    // s to 5 s, so the count is still 1 at 4.9 s and reaches 2 at 5.1 s.
    StepSeconds(2.9);
    EXPECT_EQ(girl->GetSkillUseCount(Charges), 1) << "the second recharge begins when the first has ended";
    girl->ChangeSkillUseCountCDTime(Charges, 1);
    StepSeconds(1);
    EXPECT_EQ(girl->GetSkillUseCount(Charges), 1);
    StepSeconds(0.2);
    EXPECT_EQ(girl->GetSkillUseCount(Charges), 2);
}

TEST_F(UnitControllerTest, AMultiCastFiresItsFurtherShotsFromWhereTheFirstLeft) {
    StartBattle({.girls = 1});
    WatchVolleys(Girl());

    Girl()->CastSkill(Volley, 1);
    // Stops the test here if nothing was fired, since front() of an empty vector is undefined.
    ASSERT_EQ(shots.size(), 1u);
    const Vec3 muzzle = shots.front();

    // The caster moves away between the shots; shots that followed her would start well away from
    // the noted muzzle.
    MoveGirl(0, {5, 0, 0});
    StepSeconds(2);
    EXPECT_THAT(shots, ElementsAre(IsNear(muzzle), IsNear(muzzle), IsNear(muzzle)));
}

TEST_F(UnitControllerTest, AllShotsOfAMultiCastStartAtTheTargetIfItsBulletsDo) {
    StartBattle({.girls = 1});
    WatchVolleys(Girl(), Rain);
    const Vec3 target{3, 0, 9};
    // The cast is given a place, and all three shots must start there rather than at a muzzle as
    // Volley's do.
    Girl()->CastSkill(Rain, 1, nullptr, target);
    StepSeconds(2);
    EXPECT_THAT(shots, ElementsAre(IsNear(target), IsNear(target), IsNear(target)));
}

TEST_F(UnitControllerTest, MultiCastsEndWithTheirCaster) {
    StartBattle({.girls = 1});
    const auto dying = SpawnDummy(Slime, {10, 0, 20});
    WatchVolleys(dying);
    dying->CastSkill(Volley, 1);
    // The first shot leaves during CastSkill itself, so one is already noted, and the two still
    // waiting must not follow.
    Kill(dying);
    StepSeconds(0.8);
    EXPECT_EQ(shots.size(), 1u);

    // This one is cleared by its own shot, while another plan waits.
    const auto cleared = SpawnDummy(Slime, {-10, 0, 20});
    cleared->CastSkill(Volley, 1);
    cleared->CastSkill(Volley, 1);
    // Drops the dying slime's shot. As watching starts after both casts, their immediate first
    // shots are not counted either, and the count begins with the delayed ones.
    shots.clear();
    WatchVolleys(cleared);
    // The clear runs inside the spawn event of the first delayed shot, so the other plan must not
    // fire once control returns.
    cleared->OnSpawnBullet.Add([&](int) { cleared->Clear(); });
    StepSeconds(0.8);
    EXPECT_EQ(shots.size(), 1u);
}

TEST_F(UnitControllerTest, SearchesGoByPlaceCampAndRelation) {
    StartBattle({.girls = 1});
    const UnitRef girl = Girl();
    const UnitRef ahead = SpawnDummy(Slime, {0, 0, 4});
    const UnitRef beside = SpawnDummy(Slime, {4, 0, 0});
    const UnitRef far = SpawnDummy(Slime, {0, 0, 15});
    using enum emCharacterRelation;

    // Both near slimes are 4 m from the origin and within 5; the third is at 15.
    EXPECT_THAT(girl->FindPawnBySphere({}, 5, Enemy), UnorderedElementsAre(ahead, beside));
    EXPECT_THAT(girl->FindPawnBySkillId(Volley, {}, 5), UnorderedElementsAre(ahead, beside));
    // The strip is 20 long and 2 wide, so the slime 4 m to the side falls outside.
    EXPECT_THAT(girl->FindPawnByRect({}, Vec3::Forward, 20, 2, Enemy), UnorderedElementsAre(ahead, far));
    EXPECT_THAT(far->FindPawnBySphere({}, 5, ECharacterCamp::ECP_Player), ElementsAre(girl));
    // With bClear off, the girl from the search before stays in front and the new find is
    // appended. She is 4 m from this centre, so a radius of 1 could not have found her.
    EXPECT_THAT(far->FindPawnBySphere({4, 0, 0}, 1, ECharacterCamp::ECP_Enemy, /*bClear=*/false),
                ElementsAre(girl, beside));

    // The centres are 4 m apart and the slime's radius takes off about 0.5, which puts the limit
    // between 3.4 and 3.6.
    EXPECT_TRUE(girl->CheckDistance(ahead, 3.6f)) << "the target's radius counts";
    EXPECT_FALSE(girl->CheckDistance(ahead, 3.4f));
    // The angle is the whole cone. Seen from `far`, `beside` lies atan(4/15), about 15 degrees,
    // off the line to the girl: inside half of 32, outside half of 28.
    EXPECT_TRUE(far->CheckAngle(beside, 32));
    EXPECT_FALSE(far->CheckAngle(beside, 28));
    EXPECT_TRUE(girl->IsCanAttack(ahead));
    EXPECT_FALSE(beside->IsCanAttack(ahead));

    Kill(ahead);
    EXPECT_FALSE(girl->IsCanAttack(ahead));
    // A dead unit's own search comes back empty unless deathCanFind is set.
    EXPECT_THAT(ahead->FindPawnBySphere({}, 5, Enemy), IsEmpty());
    EXPECT_THAT(ahead->FindPawnBySphere({}, 5, Enemy, /*deathCanFind=*/true), ElementsAre(girl));
}

TEST_F(UnitControllerTest, WhatASummonDoesIsCreditedToItsSummoner) {
    StartBattle({.girls = 1});
    const auto summoner = SpawnDummy(Slime, {0, 0, 20});
    UnitRef summon;
    // The new unit arrives through the callback, so the test steps until it has come. The place
    // asked for, x = 32, lies beyond the floor, and the unit must be put back below 30.
    summoner->Summon(Slime, 1, {32, 0, 20}, Rotation::Identity,
                     [&](const ObjectRef& born) { summon = born->Get<SchoolBaseController>(); });
    ASSERT_TRUE(StepUntil([&] { return bool(summon); }, 1));
    EXPECT_LT(PlaceOf(summon).x, 30) << "it stands on the floor";

    summon->SummonFrom = summoner;
    summon->SummonSkillId = Volley;
    OnTakeDamageInfo reported;
    Girl()->OnTakeDamageEvent.Add([&](const OnTakeDamageInfo& info) { reported = info; });
    // The summon deals the hit, but the report must name its summoner and the skill that called
    // it.
    Hit(Girl(), 10, summon);

    EXPECT_EQ(reported.Launcher, summoner);
    EXPECT_EQ(reported.SkillId, Volley);
}

TEST_F(UnitControllerTest, ARangeAttackEndsAtWallsShieldsOrTheNearestVictim) {
    StartBattle({.girls = 1, .scenery = WallAt(2, "BulletThrough") + "," + WallAt(10.1f)});
    const auto reach = [](int skillId) { return Girl()->RangeDamageRayTest({0, 0.6f, 1}, Vec3::Forward, 20, skillId); };
    const auto second = SpawnDummy(Slime, {0, 0, 7});
    SpawnDummy(Slime, {0, 0, 4});

    // The ray starts at z = 1, so a reach of 9 ends at z = 10, by the second wall. The
    // BulletThrough wall and both slimes let it pass.
    EXPECT_NEAR(reach(Ray), 9, 0.1f);
    // The nearer slime stands at 4 with a radius of about 0.5, so the ray meets it at 3.5, which
    // is 2.5 from its start.
    EXPECT_NEAR(reach(NearestRay), 2.5f, 0.1f);

    second->DamageCom()->InitWeaponShieldHealth(100, 90, 0, 0, emAttributeType::Machine, {});
    // The shield bearer at 7 is met at 6.5, a reach of 5.5, although the slime before it does not
    // stop this ray.
    EXPECT_NEAR(reach(Ray), 5.5f, 0.1f);
    second->Object()->SetForward(Vec3::Forward);
    EXPECT_NEAR(reach(Ray), 9, 0.1f) << "the shield faces away";
}

TEST_F(UnitControllerTest, ABlinkStopsBeforeWallsAndKeepsItsDistanceFromTheTarget) {
    StartBattle({.girls = 1, .scenery = WallAt(-3.1f)});
    const BlinkBaseInfo blink{.Distance = 5, .MinDis = 2, .HomingAngles = {180}};
    const auto girl = Girl();

    // Unhindered, she would land at z = -5; the wall at -3.1 stops her short of it.
    girl->Blink(blink, -Vec3::Forward);
    EXPECT_THAT(PlaceOf(girl), IsNear({0, 0, -2.15f}, 0.1f));

    MoveGirl(0, {});
    const auto slime = SpawnDummy(Slime, {0, 0, 6});
    // The full 5 m would end 1 m from the slime at z = 6. MinDis keeps 2 m between them, hence z =
    // 4.
    girl->Blink(blink, Vec3::Forward, slime);
    EXPECT_THAT(PlaceOf(girl), IsNear({0, 0, 4}, 0.15f));

    // She faces +x, so behind her is -x.
    girl->Object()->SetForward(Vec3::Right);
    slime->Blink2Target(blink, girl);
    StepFrames(2);
    EXPECT_THAT(PlaceOf(slime) - PlaceOf(girl), IsNear({-0.85f, 0, 0}, 0.2f)) << "behind her";
}

TEST_F(UnitControllerTest, PushesAndPullsMoveAUnitButNotOffTheFloor) {
    StartBattle({.girls = 1});
    const auto slime = SpawnDummy(Slime, {0, 0, 20});

    slime->BeRepeled(3, 0.25f, Rotation::Along(Vec3::Right));
    StepSeconds(0.5);
    EXPECT_THAT(PlaceOf(slime), IsNear({3, 0, 20}, 0.1f));

    // With the flag off, the same push must leave the unit where it is.
    slime->isBeRepeled = false;
    slime->BeRepeled(3, 0.25f, Rotation::Identity);
    StepSeconds(0.5);
    EXPECT_THAT(PlaceOf(slime), IsNear({3, 0, 20}, 0.1f));

    MoveGirl(0, {0, 0, -27});
    // A push of 10 m from z = -27 would end at -37; the floor's edge holds her near -29.
    Girl()->BeRepeled(10, 1, Rotation::Along(-Vec3::Forward));
    StepSeconds(1.2);
    EXPECT_THAT(PlaceOf(Girl()), IsNear({0, 0, -29}, 0.7f));

    const Vec3 before = PlaceOf(Girl());
    // The 9 upwards must have no effect, while the 1 moves her a metre along z.
    Girl()->DoMove(1, {0, 9, 0});
    EXPECT_THAT(PlaceOf(Girl()) - before, IsNear({0, 0, 1}, 0.05f));
}

TEST_F(UnitControllerTest, ScriptsReachAUnit) {
    StartBattle({.girls = 1});
    Scripts().SetGlobal("unit", SpawnDummy(Slime, {0, 0, 12}));

    // The cases share one unit and build on each other: the removal needs the cast before it. Keep
    // their order.
    const std::pair<const char*, const char*> cases[] = {
        {"unit:SetCurrHitPoint(5) unit:AddHp(2)", "unit.CurrHitPoint == 7"},
        {"unit:AddHPByPer(100)", "unit:GetHealthPercent() == 1 and unit.IsAlive"},
        {"unit:CastSkill(900, 1)", "unit:HasStateSkill(900) and unit:GetSkillCD(900) > 1"},
        {"unit:RemoveStateSkillEffect(900)", "not unit:HasStateSkill(900)"},
        {"unit:CastSkill(902, 1, nil, nil)", "unit:HasStateSkill(902)"},
        {"unit:AddSkillState(900, 1)", "unit:HasStateSkill(900)"},
        {"", "unit:GetDamageFieldInfo('TemplateID') == '101' and unit:GetDamageFieldInfo('nothing') == 'Err'"},
    };
    for (const auto& [statements, expected] : cases) {
        RunLua(statements);
        EXPECT_TRUE(Eval<bool>(expected)) << expected;
    }
}
} // namespace
