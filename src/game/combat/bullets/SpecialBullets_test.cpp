// The kinds that do more than fly and hit.
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "game/combat/bullets/AddBulletSocket.h"
#include "game/combat/bullets/PlacedBullets.h"
#include "game/combat/bullets/SchoolLightning.h"
#include "game/combat/bullets/SchoolRayBullet.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "testing/Near.h"
#include "testing/fight/BulletTest.h"

using Engine::Vec3;
using Engine::Text::Format;
using Engine::Text::Of;
using testing::IsEmpty;
using Testing::IsNear;
using testing::SizeIs;
using Testing::StepFrames;
using Testing::StepSeconds;
using Testing::StepUntil;
using enum emBulletMoveType;

namespace {
// Pieces of prefab JSON without their outer braces, for the prefab field of AddShot.
constexpr auto ChainedHook =
    R"("components": [{"type": "SphereCollider", "isTrigger": true}, {"type": "Game.SchoolChain"}])";
constexpr auto Dome = R"("components": [{"type": "SphereCollider", "isTrigger": true, "radius": 3}])";
constexpr auto Beam = R"(
    "components": [{"type": "SphereCollider", "isTrigger": true}, {"type": "Game.SchoolLightning", "line": "Line"},
                   {"type": "Game.SchoolRayEndEffect", "EffectPath": "Scorch"}],
    "children": [{"name": "Line", "components": [{"type": "LineRenderer"}]}])";

struct SpecialBullets : Testing::BulletTest {};
} // namespace

TEST_F(SpecialBullets, AHookDragsItsCatchHomeAndOnlyThenCastsItsDestroySkill) {
    const int blast = AddBlast();
    const int hook = AddShot(
        {.kind = Hook, .life = 0.5f, .move = "16,10", .cells = {{"DestroySkill", Of(blast)}}, .prefab = ChainedHook});
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({0, 0, 6});

    const BulletRef bullet = Fire(hook);
    // 1.5 s is three times the hook's life of 0.5 s, which leaves time for the way out, the drag
    // home and the destroy skill.
    StepSeconds(1.5);
    EXPECT_EQ(HitsOn(monster, hook), 1);
    EXPECT_EQ(HitsOn(monster, blast), 1);
    EXPECT_LT(Distance(monster->Object()->Position(), Girl()->Object()->Position()), 2);

    // This one flies backwards, away from the monster, and catches nothing. The blast's count must
    // stay at 1, since the destroy skill needs a catch.
    FireFrom(Girl(), hook, {0, 0.6f, -1}, -Vec3::Forward);
    StepSeconds(1.5);
    EXPECT_EQ(HitsOn(monster, blast), 1) << "empty-handed";
    EXPECT_EQ(Game::SchoolBulletBase::BulletCount(), 0);
}

TEST_F(SpecialBullets, AHookWithLongStepsStillComesHome) {
    const int hook = AddShot({.kind = Hook, .life = 0.5f, .move = "20,50", .prefab = ChainedHook});
    StartBattle({.girls = 1});

    const BulletRef bullet = Fire(hook);
    // Six frames of 0.05 s end well within the life of 0.5 s, so the hook hasn't run out by
    // itself, and it is _Destroy that turns it back.
    StepSeconds(0.3, /*frameSeconds=*/0.05);
    bullet->_Destroy();
    EXPECT_EQ(Game::SchoolBulletBase::BulletCount(), 1) << "far out, it only turns back";
    // Five more long frames must bring it home. A step that carried it past its launcher without
    // ending it would leave the count at 1.
    StepSeconds(0.25, /*frameSeconds=*/0.05);
    EXPECT_EQ(Game::SchoolBulletBase::BulletCount(), 0);
}

TEST_F(SpecialBullets, ARayLandsSweepsToTheEnemyAndRetracts) {
    AddFile("Resources/Prefabs/Scorch.prefab", R"({"tag": "Scorch"})");
    // A life of 9 s outlasts both uses of the ray, about 2.1 s each, so every carried bullet is
    // still there to be counted.
    const int carried = AddShot({.life = 9, .move = "0", .cells = {{"NotSetLandingPos", "2"}}, .prefab = ""});
    const int ray =
        AddShot({.kind = Ray, .move = "0.5,8,0.25,0.3", .cells = {{"CarrySkill", Of(carried)}}, .prefab = Beam});
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({6, 0, 6});

    ObjectRef scorch;
    for (int use = 1; use <= 2; ++use) {
        SCOPED_TRACE(use);
        // The aim point hangs 3 m up, yet the sweep is checked at y = 0.05: the end of the ray has
        // to come down to the ground.
        const BulletRef bullet = Fire(ray, Vec3{0, 3, 6});
        const auto beam = bullet->Object()->Get<Game::SchoolLightning>();
        // At 0.4 s the line shows but its end hasn't landed, so there may be no scorch. In the
        // second use this also proves that the first one's scorch was put away.
        StepSeconds(0.4);
        EXPECT_TRUE(beam->IsLineShown());
        EXPECT_FALSE(Engine::Scene::FindTagged("Scorch"));

        // This makes 1.02 s. Half a second of sweeping has taken the end from x = 0 to x = 4, on
        // its way to the monster at x = 6.
        StepSeconds(0.62);
        EXPECT_THAT(bullet->Object()->Position(), IsNear({4, 0.05f, 6}, 0.2f)) << "half a second into the sweep";
        // In the second use this still refers to the first use's object, so the position check
        // below passes only if the pool hands out that same object again.
        scorch = scorch ? scorch : Engine::Scene::FindTagged("Scorch");
        EXPECT_THAT(scorch->Position(), IsNear(bullet->Object()->Position(), 0.01f));

        // At 1.98 s the start has nearly caught up with the end, which is how the ray retracts.
        StepSeconds(0.96);
        EXPECT_THAT(beam->StartPoint(), IsNear(bullet->Object()->Position(), 1));
        StepSeconds(0.1);
        // Both counts run on over the two uses: one hit and five carried bullets after the first,
        // two and ten after the second.
        EXPECT_EQ(HitsOn(monster, ray), use);
        EXPECT_THAT(BulletsOf(carried), SizeIs(5 * use)) << "in 1.2 s of sweeping";
        EXPECT_FALSE(scorch->IsActive()) << "back in its pool";
    }
}

TEST_F(SpecialBullets, ARaySlidesAlongAWall) {
    AddFile("Resources/Prefabs/Scorch.prefab", "{}");
    const int ray = AddShot({.kind = Ray, .move = "0,8,1,0,1", .prefab = Beam});
    // The box is 1 m deep around z = 6.5, so its near face lies at z = 6, and the ray's end has to
    // stay in front of that.
    StartBattle(
        {.girls = 1,
         .scenery = R"({"position": [0, 1, 6.5], "components": [{"type": "BoxCollider", "size": [40, 2, 1]}]})"});
    // She faces the wall squarely, so the ray may slide either way. That is why the check below
    // takes the absolute value of x.
    Girl()->SetRotation(Engine::Rotation::Identity);

    const BulletRef bullet = Fire(ray);
    StepSeconds(1.5);
    EXPECT_LT(bullet->Object()->Position().z, 6);
    EXPECT_GT(std::abs(bullet->Object()->Position().x), 5);
}

TEST_F(SpecialBullets, AMonstersHitScanIsRefusedAndEnds) {
    const int scan = AddShot({Raycast});
    StartBattle({.girls = 1});

    // The message says that for now only players can fire ray bullets. It has to be announced
    // before the shot that causes it.
    Testing::ExpectError("暂时只有玩家才能释放射线子弹。");
    FireFrom(SpawnTarget({0, 0, 5}), scan, {0, 0.6f, 4}, -Vec3::Forward);
    StepFrames(2);
    EXPECT_THAT(BulletsOf(scan), IsEmpty());
}

TEST_F(SpecialBullets, AnEnergyShieldAbsorbsForThoseInside) {
    const int dome =
        AddShot({.kind = EnergyShield, .life = 9, .magic = R"("SetEnergyShieldHP": [500])", .prefab = Dome});
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({0, 0, 2});
    const auto girl = Girl()->DamageCom();

    const auto shield = Fire(dome).As<Game::SchoolEnergyShieldBullet>();
    StepSeconds(0.1);
    // The attribute counts in thousandths of the launcher's hit points: 500 gives half of them.
    EXPECT_EQ(shield->EnergyShieldHP, girl->MaxHitPoint() / 2);
    // The monster is 2 m away and the dome's radius is 3 m, so it is left out for being an enemy,
    // not for its distance.
    EXPECT_THAT(monster->DamageCom()->LisEnergyShieldIndex, IsEmpty());

    // A round figure makes the sums easy to follow: 100 less 30 leaves 70, and the 90 further down
    // exceeds that by 20.
    shield->EnergyShieldHP = 100;
    girl->DoTakeDamage(monster->DamageCom().get(), dome, emAtcResult::Hit, 30);
    EXPECT_EQ(shield->EnergyShieldHP, 70);

    // At x = 9 she is far outside the radius of 3 m, and the shield must leave her list.
    MoveGirl(0, {9, 0, 0});
    StepSeconds(0.1);
    EXPECT_THAT(girl->LisEnergyShieldIndex, IsEmpty());
    // TakeDamage returns what the shield couldn't absorb, and a shield that is used up ends at
    // once.
    EXPECT_EQ(shield->TakeDamage(90), 20);
    EXPECT_TRUE(shield->IsDstroy());
}

TEST_F(SpecialBullets, ATauntDrawsMonstersToItsDecoy) {
    // The decoy is built from this row: the bullet's move value names its ID, 900.
    AddRow("Npc/MonsterTemplate.txt", {{"ID", "900"},
                                       {"StrengthID", "101"},
                                       {"CampType", "3"},
                                       {"ModelScale", "1"},
                                       {"PrefabPath", "Monster/Slime"},
                                       {"skeletalPath", "Monster/Models/Slime"}});
    const int taunt =
        AddShot({.kind = Taunt, .life = 1, .move = "900", .magic = R"("Weapon": [5000])", .prefab = Dome});
    const int tougher = AddSkill(emSkillType::emKSKILL_TYPE_PASSIVITYSTATE, R"("addTauntHpRate": [1000])", 0, "");
    const int indifferent = AddSkill(emSkillType::emKSKILL_TYPE_PASSIVITYSTATE, R"("bIgnoreTaunt": [1])", 0, "");
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({2, 0, 8});
    // A reference, so the size read after the decoy's end is that of the live list.
    const auto& units = Game::DamageCompentList::Instance().ComList;
    const std::size_t unitsBefore = units.size();

    const auto bullet = Fire(taunt, Vec3{0, 0, 8}).As<Game::SchoolTauntBullet>();
    StepSeconds(0.2);
    const ObjectRef decoy = bullet->npcObj;
    ASSERT_TRUE(decoy);
    EXPECT_EQ(decoy->Get<SchoolBaseController>()->CurrHitPoint(), bullet->summonNpcHp);
    EXPECT_EQ(monster->currentTarget(), decoy);
    const int hitPoints = bullet->summonNpcHp;

    // With the 0.2 s before, this passes the bullet's life of 1 s. The decoy must go with it and
    // leave no entry among the units.
    StepSeconds(1);
    EXPECT_FALSE(decoy);
    EXPECT_EQ(units.size(), unitsBefore);

    // Attributes make the decoy tougher, and a monster indifferent to it.
    Girl()->DamageCom()->AddSkillState(tougher, 1, Girl()->DamageCom().get());
    monster->DamageCom()->AddSkillState(indifferent, 1, monster->DamageCom().get());
    // She has to be the target beforehand, or the last check couldn't tell a monster that ignores
    // the decoy from one without a target.
    monster->SetCurrentTarget(Girl());
    const auto second = Fire(taunt, Vec3{0, 0, 8}).As<Game::SchoolTauntBullet>();
    StepSeconds(0.2);
    // 1000 thousandths on top of the normal hit points make twice as many.
    EXPECT_EQ(second->summonNpcHp, 2 * hitPoints);
    EXPECT_EQ(monster->currentTarget(), Girl()->Object());
}

TEST_F(SpecialBullets, AnAreaCarriesSkillsAndDetonates) {
    const int strike = AddStrike();
    const int blast = AddBlast();
    const int spark = AddShot({.move = "10"});
    const int oil =
        AddShot({.kind = Stand, .life = 9, .magic = Format(R"("DetonateBullet": [{0}, {1}, 0, 0, 2])", blast, spark)});
    const int cloud = AddShot({.kind = Stand, .life = 0.21f, .cells = {{"CarrySkill", Of(strike)}}, .prefab = Dome});
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({2, 0, 5});

    Fire(cloud, Vec3{0, 0, 5});
    StepSeconds(0.5);
    EXPECT_EQ(HitsOn(monster, strike), 5) << "in every second of 10 frames";

    Fire(oil, Vec3{0, 0, 5});
    // The sparks leave at 0, 0.75, 1.5 and 2.25 s and fly equally long. The first detonates the
    // oil, the next two arrive within its 2 s of rest, and the fourth comes after it.
    for (const int blasts : {1, 1, 1, 2}) {
        Fire(spark);
        StepSeconds(0.75);
        EXPECT_EQ(HitsOn(monster, blast), blasts) << "it rests for 2 s";
    }
}

TEST_F(SpecialBullets, ATriggerAreaHitsOnceInASlowFrame) {
    const int field = AddShot({.kind = TriggerStand, .life = 9, .prefab = Dome});
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({0, 0, 5});

    Fire(field, Vec3{0, 0, 5});
    // In a frame this long the same contact can be reported more than once. Six frames, of which
    // every second one hurts, must still give 3 hits.
    StepFrames(6, /*frameSeconds=*/0.2);
    EXPECT_EQ(HitsOn(monster, field), 3);
}

TEST_F(SpecialBullets, ATriggerAreaStopsTheBulletsThatItsSkillNames) {
    const int line = AddShot({.life = 1, .move = "10"});
    const int hop = AddShot({Jump, 1, "10,0,0"});
    const int scan = AddShot({Raycast});

    // The first number is a Defend value. A monster puts up the wall and the girl shoots, so Girls
    // (1) and Enemies (4) stop her shot, while Monsters (2), Friends (5) and Nothing (0) don't. A
    // jumping bullet passes even All (3). The second number lets one move type through: with 14
    // the hit scan passes, but the straight shot is still stopped.
    struct {
        const char* defence;
        int shot;
        bool isStopped;
        int wall = 0;
    } cases[] = {{"[1]", line, true},  {"[2]", line, false},     {"[4]", line, true},
                 {"[5]", line, false}, {"[3]", hop, false},      {"[4]", scan, true},
                 {"[0]", scan, false}, {"[4, 14]", scan, false}, {"[4, 14]", line, true}};

    for (auto& one : cases) {
        one.wall =
            AddShot({.kind = TriggerStand,
                     .life = 1.5f,
                     .magic = std::string(R"("DefendBullet": )") + one.defence,
                     .prefab = R"("components": [{"type": "BoxCollider", "isTrigger": true, "size": [4, 4, 1]}])"});
    }
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({0, 0, 6});

    for (const auto& one : cases) {
        // Several cases share a shot, so only the change in its hits counts.
        const int before = HitsOn(monster, one.shot);
        // The wall stands at z = 3, between the girl and the monster at z = 6. Its life of 1.5 s
        // ends before the 2 s of the case do, so it can't stop the next case's shot.
        FireFrom(monster, one.wall, {0, 0, 3}, Vec3::Forward);
        Fire(one.shot);
        StepSeconds(2);
        EXPECT_EQ(HitsOn(monster, one.shot) == before, one.isStopped) << one.defence << " against " << one.shot;
    }
}

TEST_F(SpecialBullets, AnEffectLendsItsUnitASpawnPointThatFacesTheEnemy) {
    AddFile("Resources/Prefabs/Drone.prefab", R"({"children": [{"name": "Gun", "position": [0, 0.6, 0], "components": [
        {"type": "AddBulletSocket", "Socket": ".", "Face2TargetRadius": 10,
         "FireEffPath": "Flash", "EffUseCtrRotation": true, "EffBindSocet": true}]}]})");
    AddFile("Resources/Prefabs/Flash.prefab", R"({"children": [{"name": "Flame"}]})");
    const int shot =
        AddShot({.move = "10", .cells = {{"SpawnPointIndex", "1000"}, {"UseSocketRot", "1"}, {"IgnoreY", "1"}}});
    StartBattle({.girls = 1});
    // It stands to the side and behind, about 5.4 m away and so within the radius of 10 m. A shot
    // hits it only if the gun has turned.
    const auto monster = SpawnTarget({-5, 0, -2});

    Girl()->AddShowEffect("Drone");
    // The time lets the effect load its socket and turn it before the cast.
    StepSeconds(0.3);
    Girl()->CastSkill(shot, 1);
    StepSeconds(1);
    EXPECT_EQ(HitsOn(monster, shot), 1);
    EXPECT_THAT(Find("Flame")->Forward(), IsNear(Girl()->Object()->Forward())) << "it doesn't turn with the socket";

    // The spawn point is only lent: it has to leave the girl's table along with the effect.
    Girl()->RemoveShowEffect("Drone");
    StepSeconds(0.1);
    EXPECT_FALSE(Girl()->DicSpawnBulletPoint.contains(1000));
}
