/*
 * Plays short battles and checks what bullets do in them: whom they hit, when they end, how they
 * look and what the registry finds. A typical test describes its skills with AddShot, starts the
 * battle, fires, lets time pass in steps and compares the outcome. Skills are added before
 * StartBattle throughout. The numbers in the magic strings are mostly thousandths, centimetres or
 * ticks, with 20 ticks to a second, and the expected values follow from them.
 */
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/bullets/SchoolStandBullet.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/effects/EffectPool.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/FightConfig.h"
#include "testing/Near.h"
#include "testing/fight/BulletTest.h"

using Engine::Vec3;
using Engine::Text::Of;
using Game::SchoolBulletBase;
using testing::ElementsAre;
using testing::IsEmpty;
using Testing::IsNear;
using testing::SizeIs;
using Testing::StepFrames;
using Testing::StepSeconds;
using Testing::StepUntil;
using enum emBulletMoveType;

namespace {
struct BulletBase : Testing::BulletTest {};

// A unit that notes how its weapons are swapped.
struct Gunner : SchoolBaseController {
    void TakeOffWeapon(std::uint32_t guid) override { swaps.push_back("off " + Of(guid)); }

    void PutOnWeapon(std::uint32_t guid) override {
        swaps.push_back("on " + Of(guid));
        DamageCom()->currWeaponGuid = guid;
    }

    std::vector<std::string> swaps;
};
} // namespace

TEST_F(BulletBase, DestroySkillsAreCastOnlyWhenAllowed) {
    const int blast = AddBlast();
    const std::pair<std::string, std::string> explodes{"DestroySkill", Of(blast)};

    struct {
        const char* what;
        Shot shot;
        int shots;
        int blasts;
        // Filled in below, before the battle starts.
        int skill = 0;
    } cases[] = {
        {"at the end of its life", {.life = 0.5f, .move = "10", .cells = {explodes}}, 1, 1},
        {"not without the hit that it needs",
         {.life = 0.5f, .move = "10", .cells = {explodes, {"NeedHitSomethings", "1"}}},
         1,
         0},
        {"not when the skill forbids it",
         {.life = 0.5f, .move = "10", .magic = R"("CheckBulletDestroySkill": [0])", .cells = {explodes}},
         1,
         0},
        {"not by those that the limit removes",
         {.life = 0.5f, .move = "10", .cells = {explodes, {"AmountLimit", "2"}}},
         3,
         2},
    };

    for (auto& one : cases) one.skill = AddShot(one.shot);
    StartBattle({.girls = 1});
    // At 10 m/s for half a second, a shot ends 5 m ahead. The monster stands 2 m beside that
    // point, out of the shot's way but within reach of the blast.
    const auto monster = SpawnTarget({2, 0, 5});

    for (const auto& one : cases) {
        // The monster is the same for all cases and its hits add up, so the difference is
        // compared.
        const int before = HitsOn(monster, blast);
        // No time passes between the shots, so three are alive together in the last case, and the
        // limit of two removes one of them.
        for (int i = 0; i < one.shots; ++i) Fire(one.skill);
        StepSeconds(1);
        EXPECT_EQ(HitsOn(monster, blast) - before, one.blasts) << one.what;
    }
}

TEST_F(BulletBase, SkillsOfSeveralKindsShareAPrefab) {
    AddFile("Resources/Prefabs/Bullet/Plain.prefab", "{}");
    StartBattle({.girls = 1});
    // Going back to Line after Stand shows that the component is exchanged in both directions.
    for (const emBulletMoveType kind : {Line, Stand, Line}) {
        const auto object = Game::EffectPool::SpawnBullet(kind, "Bullet/Plain", {}, Engine::Rotation::Identity);
        const auto bullet = SchoolBulletBase::GetOrAdd(*object, kind);
        EXPECT_EQ(bool(bullet.As<Game::SchoolStandBullet>()), kind == Stand);
        // Given back so that the next round can receive the same object with the previous kind of
        // bullet on it.
        Game::EffectPool::FreeBullet(object, kind);
    }
}

TEST_F(BulletBase, LeavesTheRegistryHoweverItEnds) {
    const int skill = AddShot({.life = 1, .move = "1"});
    const int bound = AddShot({.life = 9, .move = "1", .cells = {{"DestroyByDie", "1"}}});
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({9, 0, 0});

    const int orphan = FireFrom(monster, skill, {9, 1, 2}, Vec3::Forward)->BulletIndex();
    // Differs from the first shot by DestroyByDie, so it must end with its launcher while the
    // other flies on.
    const int tied = FireFrom(monster, bound, {9, 1, 4}, Vec3::Forward)->BulletIndex();
    EXPECT_EQ(orphan, 2) << "the first key of a run";
    monster->SetCurrHitPoint(0);
    StepFrames(2);
    EXPECT_FALSE(SchoolBulletBase::FindInBulletList(tied));
    EXPECT_TRUE(SchoolBulletBase::FindInBulletList(orphan));

    // Now the launcher's object goes too, and the first bullet must still leave the list when its
    // second of life is over.
    Engine::Scene::Destroy(monster->Object());
    StepSeconds(1.1);
    Fire(skill);
    EXPECT_FALSE(SchoolBulletBase::FindInBulletList(orphan)) << "the old key must not find the object's next shot";
    EXPECT_EQ(SchoolBulletBase::BulletCount(), 1);

    StartBattle({.girls = 1});
    EXPECT_EQ(SchoolBulletBase::BulletCount(), 0);
}

TEST_F(BulletBase, AFrozenBulletWaitsAndLivesLonger) {
    // The magic adds half of the normal life, which makes 1.5 seconds.
    const int skill = AddShot({.life = 1, .move = "10", .magic = R"("AddBulletLifeTime": [500])"});
    StartBattle({.girls = 1});

    const BulletRef bullet = Fire(skill);
    StepSeconds(0.2);
    bullet->Frozen(2);
    // At 2.1 s the freeze still has 0.1 s to run, so the bullet stands where it was after 0.2 s of
    // flight, 2 m ahead.
    StepSeconds(1.9);
    EXPECT_THAT(bullet->Object()->Position(), IsNear({0, 0.6f, 2}));
    // With 2 s frozen and 1.5 s of life, the end is due at 3.5 s; the checks fall at about 3.4 s
    // and 3.6 s.
    StepSeconds(1.3);
    EXPECT_FALSE(bullet->IsDstroy());
    StepSeconds(0.2);
    EXPECT_TRUE(bullet->IsDstroy());
}

TEST_F(BulletBase, AreaQueriesAndScripts) {
    const int skill = AddShot({.move = "0"});
    StartBattle({.girls = 1});
    // The first lies beyond the range of 5 but within its margin, the second beside the opening
    // and high up, the third behind the origin, and the fourth out of the sector's reach but just
    // on the far edge of the rectangle.
    for (const Vec3 place : {Vec3{0, 1, 5.4f}, {3.4f, 9, 3}, {0, 1, -2}, {0, 1, 6}})
        FireFrom(Girl(), skill, place, Vec3::Forward);

    RunLua("Bullets = Game.SchoolBulletBase; origin = Engine.Vec3(0, 0, 0); forward = Engine.Vec3(0, 0, 1)");
    // The order matters: the removal takes away all four bullets, and the last search relies on
    // that.
    const std::pair<std::string, const char*> cases[] = {
        {"#Bullets.OverlapSector(origin, forward, 5, 90)", "2"}, // with its margins of half a metre
        {"#Bullets.OverlapSector(origin, forward, 5, 360)", "3"},
        {"#Bullets.OverlapRect(origin, forward, 6, 2)", "2"},
        {"Bullets.FindInBulletList(2).SkillID == " + Of(skill), "true"},
        {"Bullets.FindInBulletList(1) == nil and Bullets.FindBullet(nil, 1) == nil", "true"},
        {"Bullets.RequestRemoveBullet(Bullets.FindInBulletList(2).Launcher, " + Of(skill) + ")", "true"},
        {"#Bullets.OverlapRect(origin, forward, 6, 2)", "0"},
    };
    for (const auto& [expression, result] : cases)
        EXPECT_EQ(Eval("tostring(" + expression + ")"), result) << expression;
}

TEST_F(BulletBase, IgnoresCollidersByTag) {
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({0, 0, 5});
    const auto collider = Engine::Scene::New("Thing")->Add<Engine::BoxCollider>();

    using enum Online::emRoomType;

    const struct {
        const char* tag;
        UnitRef launcher;
        Online::emRoomType room;
        // The expected answer of CheckColliderTag, where true means that the bullet passes. The
        // same girl and tag give different answers depending on the room type.
        bool ignored;
    } cases[] = {{"BulletThrough", nullptr, Type3P3C, true}, {"DropItem", monster, Type3P3C, true},
                 {"Enemy", Girl(), Type3P3C, false},         {"Player", Girl(), Type3P3C, true},
                 {"Player", monster, Type3P3C, false},       {"Player", Girl(), TypeSurvival, false},
                 {"Player", Girl(), TypeTeam, false}};

    for (const auto& one : cases) {
        collider->Object()->SetTag(one.tag);
        Online::FightConfig::RoomType = one.room;
        EXPECT_EQ(SchoolBulletBase::CheckColliderTag(one.launcher, *collider), one.ignored) << one.tag;
    }
}

TEST_F(BulletBase, HitsWithTheWeaponThatFiredIt) {
    const int skill = AddShot({.move = "10"});
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({0, 0, 5});
    const auto gunner = Engine::Scene::New("Gunner")->Add<Gunner>();
    gunner->InitVehicle(/*templateId=*/1, /*level=*/1);
    gunner->SetCharacterCamp(ECharacterCamp::ECP_Player);

    gunner->DamageCom()->currWeaponGuid = 1;
    FireFrom(gunner, skill, {0, 0.6f, 2}, Vec3::Forward);
    // Changed while the bullet is in flight, so the weapon that fired it and the weapon in hand
    // differ at the moment of the hit.
    gunner->DamageCom()->currWeaponGuid = 2;
    StepSeconds(1);
    EXPECT_EQ(HitsOn(monster, skill), 1);
    // The first pair lends weapon 1 to the hit, the second returns weapon 2 after it.
    EXPECT_THAT(gunner->swaps, ElementsAre("off 2", "on 1", "off 1", "on 2"));
}

TEST_F(BulletBase, TheSamplesShotShowsItsHitOnUnitsAndOnMarkedWalls) {
    constexpr int pistolShot = 1001;
    StartBattle({.girls = 1, .scenery = R"({"name": "Wall", "position": [5, 1, 0], "components": [
        {"type": "BoxCollider", "size": [1, 2, 4]}, {"type": "SceneTrigger", "eTrigger": "wood"}]})"});
    const auto monster = SpawnTarget({0, 0, 5});
    std::vector<Vec3> hits;
    Game::EffectPool::EventEffectPoolSpawn.Add([&](const std::string& path, const ObjectRef& effect) {
        if (path == "Particle/Hit.prefab") hits.push_back(effect->Position());
    });

    Fire(pistolShot);
    StepSeconds(0.5);
    FireFrom(Girl(), pistolShot, Muzzle, Vec3::Right);
    StepSeconds(0.5);
    // The point that HitPointOn computes for a unit less than 4 m tall: half its height, on the
    // side that faces the shooter.
    const Vec3 chest{0, monster->CollideHeigh / 2, 5 - monster->CollideRadius};
    // The wall is 1 m thick around x 5, so its near face is at 4.5.
    EXPECT_THAT(hits, ElementsAre(IsNear(chest, 0.1f), IsNear({4.5f, 0.6f, 0}, 0.6f)));
    // The handler refers to the local list of hits, so it must not outlive this test.
    Game::EffectPool::EventEffectPoolSpawn.Clear();
}

TEST_F(BulletBase, SizeAndDamageChangeOverTimeAndStartAnew) {
    // The scale of 2 makes the size run from 1 to 3 in 40 ticks, or 2 seconds. The damage rate
    // grows from 1 by 0.5 a second, up to 1.75.
    const int skill = AddShot({.life = 3,
                               .move = "0",
                               .magic = R"("SetBulletSizeByTime": [500, 1500, 40], "GrowBullet": [500, 1750])",
                               .cells = {{"Scale", "2"}},
                               .prefab = ""});
    StartBattle({.girls = 1});

    // The second use must begin with the same size and damage as the first, with nothing carried
    // over from the finished shot.
    for (int use = 1; use <= 2; ++use) {
        const BulletRef bullet = Fire(skill);
        EXPECT_FLOAT_EQ(bullet->Object()->Scale().x, 1) << use;
        StepSeconds(1);
        EXPECT_NEAR(bullet->Object()->Scale().x, 2, 0.01f) << use;
        EXPECT_NEAR(bullet->damageRate, 1.5f, 0.01f) << use;
        // After 2.5 s unlimited growth would give 2.25, so this also checks the limit.
        StepSeconds(1.5);
        EXPECT_FLOAT_EQ(bullet->Object()->Scale().x, 3) << use;
        EXPECT_FLOAT_EQ(bullet->damageRate, 1.75f) << use;
        bullet->_Destroy();
    }
}

TEST_F(BulletBase, OneThatEndsWhileHiddenIsWholeInItsNextShot) {
    const int skill = AddShot(
        {.move = "10",
         .magic = R"("BulletEffectDelay": [4])",
         .prefab = R"("components": [{"type": "SphereCollider", "isTrigger": true}], "children": [{"name": "Look"}])"});
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({0, 0, 6});

    // Ends at once, within the delay of 4 ticks or 0.2 s, while its part is still switched off.
    Fire(skill)->_Destroy();
    const BulletRef bullet = Fire(skill);
    EXPECT_FALSE(bullet->Object()->Child("Look")->IsActive());
    StepSeconds(0.3);
    // HidePartsForDelay notes only parts that are switched on, so this fails if the first shot
    // left the part off.
    EXPECT_TRUE(bullet->Object()->Child("Look")->IsActive());
    StepSeconds(0.5);
    // A hit shows that the collider came back as well, not just the look.
    EXPECT_EQ(HitsOn(monster, skill), 1);
}

TEST_F(BulletBase, SubBulletsLeaveOnTheirOwnBeats) {
    // Both kinds stand still and live for 9 seconds, so those cast early can still be counted at
    // the end.
    const int spark = AddShot({.life = 9, .move = "0"});
    const int limited = AddShot({.life = 9, .move = "0"});
    const int skill =
        AddShot({.life = 3.5f,
                 .move = "1",
                 .magic = Engine::Text::Format(
                     R"("SubBulletInfo": [20, {0}, 90], "LimitSubBulletInfo": [10, {1}, 0, 2])", spark, limited)});
    StartBattle({.girls = 1});

    Fire(skill);
    StepSeconds(5);
    // The limited one is cast at 0.5 s and 1 s and then has no casts left. The other follows every
    // 20 ticks, so at 1, 2 and 3 s, before the parent ends at 3.5 s.
    EXPECT_THAT(BulletsOf(limited), SizeIs(2));
    ASSERT_THAT(BulletsOf(spark), SizeIs(3));
    // Cast at 2 s from a parent that moves at 1 m/s; the height is the parent's 0.6 m plus the
    // lift of 0.5 m.
    EXPECT_THAT(BulletsOf(spark)[1]->Object()->Position(), IsNear({0, 1.1f, 2}, 0.05f));
    EXPECT_THAT(BulletsOf(spark)[1]->Object()->Forward(), IsNear(Vec3::Right));
}

TEST_F(BulletBase, KnockBackDependsOnTheDistance) {
    const int skill =
        AddShot({.move = "10", .magic = R"("BulletRepel": [1000, 50, 4], "RepelDistance": [0, 100, 1000, 300])"});
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({0, 0, 5});

    Fire(skill);
    StepSeconds(1.5);
    EXPECT_NEAR(monster->Object()->Position().z, 5 + 2, 0.25f) << "halfway between 1 m and 3 m";
}

TEST_F(BulletBase, ABlackHolePullsEnemiesUntilItIsBlownUp) {
    const int blast = AddBlast();
    // A range of 6 m, a pull of 2 m/s and the slowing switched on.
    const int hole = AddShot({.kind = Stand, .life = 9, .magic = R"("BlackBullet": [600, 200, 1])"});
    const int fuse = AddShot({.move = "10", .magic = R"("ExplodeBlackBullet": [)" + Of(blast) + "]"});
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({5, 0, 5});
    const float speed = monster->MoveSpeed();

    Fire(hole, Vec3{0, 0, 5});
    StepSeconds(1);
    // Pulled for one second at 2 m/s, from 5 m beside the hole to 3 m.
    EXPECT_NEAR(monster->Object()->Position().x, 3, 0.1f);
    EXPECT_FLOAT_EQ(monster->MoveSpeed(), speed * 0.2f);
    // The girl is 5 m from the hole and so within its range, but the pull takes enemies only.
    EXPECT_THAT(Girl()->Object()->Position(), IsNear({}, 0.2f));

    Fire(fuse);
    StepSeconds(1);
    EXPECT_THAT(BulletsOf(hole), IsEmpty());
    EXPECT_EQ(HitsOn(monster, blast), 1);
    // The slowing must wear off by itself once the hole is gone.
    EXPECT_EQ(monster->MoveSpeed(), speed);
}
