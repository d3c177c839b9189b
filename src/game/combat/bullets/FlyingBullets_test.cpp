/*
 * Fires bullets in a simulated battle and checks where they fly, whom they hit and what changes
 * them on the way. The first two tests run tables of cases: they add every shot, start one battle
 * for all of them, then fire the cases in turn and wait until no bullet is left before the next.
 * The remaining tests each set up a battle for a single rule, such as the bound on piercing damage
 * or the change of sides after a rebound. Times are simulated seconds, so speed times time gives
 * most of the expected positions.
 */
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "game/combat/bullets/FlyingBullets.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "testing/Near.h"
#include "testing/fight/BulletTest.h"

using Engine::Vec3;
using Game::SchoolBulletBase;
using testing::ElementsAreArray;
using Testing::IsNear;
using Testing::StepSeconds;
using Testing::StepUntil;
using enum emBulletMoveType;

namespace {
// A wall whose near face is the plane z = 10.
constexpr auto Wall =
    R"({"name": "Wall", "position": [0, 1, 10.5], "components": [{"type": "BoxCollider", "size": [40, 2, 1]}]})";

struct Bullets : Testing::BulletTest {
    // Adds a track of 100 points that runs 10 m straight ahead.
    void AddStraightTrack(const std::string& name) {
        // Three heading lines come before the data: the column types, a line with only a tab, and
        // the column names.
        std::string table = "FLOAT\tFLOAT\n\t\nnX\tnY\n";
        // The divisor is a double because whole-number division would put the first nine points at
        // 0. Point 1 lies at 0.1 m and point 100 at 10 m.
        for (int i = 1; i <= 100; ++i) table += Engine::Text::Format("0\t{0}\n", i / 10.0);
        AddFile("Setting/Skill/BulletTrack/" + name + ".txt", table);
    }

    [[nodiscard]] static bool StepUntilAllEnded() {
        // Counts the bullets of all kinds together, so one that is still flying after 10 seconds
        // makes this false and fails the calling test.
        return StepUntil([] { return SchoolBulletBase::BulletCount() == 0; }, /*maxSeconds=*/10);
    }
};
} // namespace

// Fires each case twice on the same pooled object. Anything the first flight leaves behind, such
// as a landing position or a circle's centre, would show as a wrong position in the second.
TEST_F(Bullets, EveryKindFliesItsPathAndItsPooledObjectDoesSoAgain) {
    AddStraightTrack("straight");
    // A table with headings but no points must leave the bullet at its muzzle.
    AddFile("Setting/Skill/BulletTrack/empty.txt", "FLOAT\tFLOAT\n\t\nnX\tnY\n");
    const std::string arrow = R"("children": [{"name": "ArrowEff"}])";
    const std::string pellet = R"("components": [{"type": "SphereCollider", "isTrigger": true, "radius": 0.2}])";
    const Cells straight = {{"CustomTrack", "straight"}};

    // Unnamed values of a shot are its kind, life time, MoveParams, homing and magic. Positions
    // start from (0, 0.6, 0). The sloped shot has 4 m to rise in 2 s, so it is at 2.6 m after one.
    // The lob climbs from 8 m/s to a halt in 0.5 s, which adds 2 m. The jumping pellet of radius
    // 0.2 lands after about 0.9 s and tops its second hop 0.4 s later. The half-size track covers
    // 5 m in its first loop and 2.5 m in half of the second.
    struct {
        const char* what;
        Shot shot;
        std::optional<Vec3> target;
        float seconds;
        Vec3 position;
        float tolerance = 0.05f;
        double frameSeconds = Testing::FrameSeconds;
        int skill = 0;
    } cases[] = {
        {"line", {.move = "10"}, Vec3{9, 0, 0}, 0.5f, {0, 0.6f, 5}},
        {"line from the target position",
         {.move = "10", .cells = {{"NotSetLandingPos", "2"}}},
         Vec3{9, 1, 0},
         0.5f,
         {9, 1, 5}},
        {"line turned by its row", {.move = "10", .cells = {{"AngleOffset", "90"}}}, {}, 0.5f, {5, 0.6f, 0}},
        {"line from 5 to 20 m/s", {.move = "0,5,1,20"}, {}, 1, {0, 0.6f, 12.5f}, 0.2f},
        {"line that halts after 10 ticks",
         {.move = "10", .magic = R"("BulletCustomSpeedRate": [10, 0])"},
         {},
         1,
         {0, 0.6f, 5},
         0.25f},
        {"line with 2 m/s drawn",
         {.move = "10", .magic = R"("SetBulletRandomVel": [200, 200])"},
         {},
         0.5f,
         {0, 0.6f, 6}},
        {"half a circle of 2 m", {.move = "0", .magic = R"("RoundBullet": [200, 180])"}, {}, 1, {0, 0.6f, 4}},
        {"fixed speed stays level", {FixedSpeed, 2, "8"}, Vec3{12, 5, 0}, 0.5f, {4, 0.6f, 0}},
        {"fixed time", {FixedTime, 2, "0"}, Vec3{0, 4.6f, 20}, 1, {0, 0.6f, 10}},
        {"fixed time, sloped", {FixedTime, 2, "1"}, Vec3{0, 4.6f, 20}, 1, {0, 2.6f, 10}},
        {"fixed time without a target", {FixedTime, 2, "0"}, {}, 1, Muzzle},
        {"top of a lob", {Climb, 2, "10,8,0.25"}, {}, 0.5f, {0, 2.6f, 5}, 0.15f},
        {"lob without a climb", {.kind = Climb, .move = "10,8,0", .prefab = pellet}, {}, 1, {0, 0.46f, 10}},
        {"lob onto a point", {FixedLanding, 1, "6,0.5"}, Vec3{6, 0, 8}, 0.98f, {6, 0, 8}, 0.3f},
        {"jump, near the top of its second hop",
         {.kind = Jump, .move = "5,4,10", .prefab = pellet},
         {},
         1.3f,
         {0, 0.9f, 6.5f},
         0.25f},
        {"track", {.kind = Custom, .life = 1, .cells = straight}, {}, 0.5f, {0, 0.6f, 5}, 0.15f},
        {"track at 250 frames a second",
         {.kind = Custom, .life = 1, .cells = straight},
         {},
         0.5f,
         {0, 0.6f, 5},
         0.15f,
         0.004},
        {"half-size track, second loop",
         {.kind = Custom, .move = "1,0.5,2", .cells = straight},
         {},
         1.5f,
         {0, 0.6f, 7.5f},
         0.2f},
        {"empty track", {.kind = Custom, .cells = {{"CustomTrack", "empty"}}}, {}, 1, Muzzle},
        {"arrow lands as it ends",
         {.kind = FixedArrow, .life = 3, .move = "1,0.5,0.5", .homing = "2,4,5,-90", .prefab = arrow},
         Vec3{0, 0, 6},
         2.98f,
         {0, 0, 6},
         0.5f},
        {"area lies on the road", {Stand}, Vec3{3, 2, 3}, 1, {3, 0.05f, 3}},
        {"area creeps after a delay", {Stand, 2, "0,0.5,4"}, {}, 1, {0, 0.6f, 2}, 0.1f},
        {"area with a speed curve",
         {.kind = Stand, .move = "0,0,1", .magic = R"("CustomMoveSpeed": [10, 600, 10, 0])"},
         {},
         1.5f,
         {0, 0.6f, 3.5f},
         0.2f},
        {"hook on its way back", {Hook, 0.5f, "20,10"}, {}, 1, {0, 0.6f, 5}, 0.65f},
    };

    // The loop takes references because the skill number has to be stored in the table for the
    // firing loop below. All shots are added before the battle starts.
    for (auto& one : cases) one.skill = AddShot(one.shot);
    StartBattle({.girls = 1});

    for (const auto& one : cases) {
        BulletRef first;
        for (const char* use : {"first use", "second use"}) {
            SCOPED_TRACE(std::string(one.what) + ", " + use);
            const BulletRef bullet = Fire(one.skill, one.target);
            ASSERT_TRUE(bullet);
            // The first use has nothing to compare with, so it is compared with itself; the second
            // must match the first.
            EXPECT_EQ(bullet, first ? first : bullet) << "the pool hands the object out again";
            first = bullet;

            StepSeconds(one.seconds, one.frameSeconds);
            EXPECT_THAT(bullet->Object()->Position(), IsNear(one.position, one.tolerance));
            // Many flights are checked before their life time is over. They are ended here and
            // waited for, so that the object is back in the pool when the next shot asks for one.
            bullet->EndBullet();
            ASSERT_TRUE(StepUntilAllEnded());
        }
    }
}

// Each case lists its monsters and, in the same order, how often each is hit. A zero matters as
// much as a hit: it shows that the bullet ended early, passed by or chose another target.
TEST_F(Bullets, HitWhomTheirKindAndMagicReach) {
    AddStraightTrack("straight");
    const std::vector<Vec3> row = {{0, 0, 3}, {0, 0, 6}, {0, 0, 9}};
    // Reaches 3 m to each side but only half a metre forwards, so at z = 5 it touches the monster
    // at x = 2.5 and misses the one at z = 6.4.
    const std::string wide = R"("components": [{"type": "BoxCollider", "isTrigger": true, "size": [6, 1, 1]}])";
    // Spaces out repeated damage so far that a unit is hurt at most once in these cases, which
    // keeps the expected counts at 0 or 1.
    const std::string once = R"("DamageTimeLimit": [100])";

    // Three pierces allow four hits, so two hits on each monster use them up on the second. The
    // free lob is about 2.4 m up over z = 4 and down to 0.8 m at z = 8, where it hits. The shot at
    // 30 degrees meets the wall near x = 5.8 and is back at z = 3 near x = 9.8, close to its
    // monster. The nearest target is judged by distance and not by order: (5, 0, 2) is 5.4 m away,
    // (-9, 0, 3) is 9.5 m.
    struct {
        const char* what;
        Shot shot;
        std::vector<Vec3> monsters;
        std::vector<int> hits;
        std::optional<Vec3> target;
        int skill = 0;
    } cases[] = {
        {"the first in line", {.move = "10"}, row, {1, 0, 0}},
        {"one pierce", {.move = "10", .magic = R"("PieringBullet": [1])"}, row, {1, 1, 0}},
        {"endless pierces", {.move = "10", .magic = R"("PieringBullet": [-1])"}, row, {1, 1, 1}},
        {"a failed piercing roll", {.move = "10", .magic = R"("PieringBullet": [5, 0])"}, row, {1, 0, 0}},
        {"two hits on each",
         {.move = "5", .magic = R"("PieringBullet": [3], "SetBulletMaxHitCount": [2])"},
         row,
         {2, 2, 0}},
        {"hidden while it passes the first", {.move = "10", .magic = R"("BulletEffectDelay": [9])"}, row, {0, 1, 0}},
        {"homes on the nearest", {.move = "10", .homing = "0,20,4,0"}, {{-9, 0, 3}, {5, 0, 2}}, {0, 1}},
        {"homes from one to the next",
         {.move = "10", .homing = "0,20,-1,0", .magic = R"("PieringBullet": [-1])"},
         {{-4, 0, 5}, {3, 0, 2}},
         {1, 1}},
        {"starts facing the nearest",
         {.move = "10", .magic = R"("LookAtNearestTarget": [0])"},
         {{0, 0, 8}, {-4, 0, -3}},
         {0, 1}},
        {"stopped by the wall", {.move = "10"}, {{0, 0, 13}}, {0}},
        {"through the wall", {.move = "10", .magic = R"("BulletThroughWall": [1])"}, {{0, 0, 13}}, {1}},
        {"off the wall",
         {.life = 3, .move = "10", .magic = R"("BulletReflect": [1])", .cells = {{"AngleOffset", "30"}}},
         {{9.3f, 0, 3}},
         {1}},
        {"fixed speed ends at its point", {FixedSpeed, 2, "10"}, {{0, 0, 6}}, {0}, Vec3{0, 0, 3}},
        {"a lob ignores contacts", {FixedLanding, 1, "4,0.5"}, {{0, 0, 6}}, {0}, Vec3{0, 0, 6}},
        {"unless its row says so", {FixedLanding, 1, "4,0.5,1"}, {{0, 0, 6}}, {1}, Vec3{0, 0, 6}},
        {"fixed time", {FixedTime, 1, "0"}, row, {1, 0, 0}, Vec3{0, 0, 9}},
        {"a free lob passes over the first", {Climb, 1, "9,9,0.4"}, {{0, 0, 4}, {0, 0, 8}}, {0, 1}},
        {"a bouncing one", {Jump, 2, "5,3,10"}, {{0, 0, 8}}, {1}},
        {"one on a track", {.kind = Custom, .cells = {{"CustomTrack", "straight"}}}, row, {1, 0, 0}},
        {"hit scan", {Raycast}, row, {1, 0, 0}},
        {"area: every second of 10 frames", {Stand, 0.21f}, {{0, 0, 5}, {0, 0, 8}}, {5, 0}, Vec3{0, 0, 5}},
        {"area with a time limit",
         {.kind = Stand, .magic = R"("DamageTimeLimit": [15])"},
         {{0, 0, 5}},
         {3},
         Vec3{0, 0, 5}},
        {"a mine hurts one", {Stand, 2, "1"}, {{-0.7f, 0, 5}, {0.7f, 0, 5}}, {1, 0}, Vec3{0, 0, 5}},
        {"area that homes on a fixed point", {Stand, 2, "0,0,5", "0,20,-1,0,0,1", once}, {{6, 0, -2}}, {1}},
        {"dragon hurts behind it",
         {Dragon, 2, "", "2,1,4,5", once},
         {{0, 0, 4}, {0, 0, 9.2f}, {3, 0, 4}},
         {1, 0, 0},
         Vec3{0, 0, 8}},
        {"trigger hurts what it touches",
         {.kind = TriggerStand, .magic = once, .prefab = wide},
         {{2.5f, 0, 5}, {0, 0, 6.4f}},
         {1, 0},
         Vec3{0, 0, 5}},
    };

    for (auto& one : cases) one.skill = AddShot(one.shot);
    // The wall stands in every case. Only the monsters at z = 13 are behind it; the others are
    // placed in front and are not shielded by it.
    StartBattle({.girls = 1, .scenery = Wall});

    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        std::vector<UnitRef> monsters;
        for (const Vec3 position : one.monsters) monsters.push_back(SpawnTarget(position));

        ASSERT_TRUE(Fire(one.skill, one.target));
        ASSERT_TRUE(StepUntilAllEnded());
        std::vector<int> hits;
        // Hits are counted for this case's skill alone.
        for (const UnitRef& monster : monsters) hits.push_back(HitsOn(monster, one.skill));
        EXPECT_THAT(hits, ElementsAreArray(one.hits));

        // Monsters left standing would catch the bullets of the next case.
        for (const UnitRef& monster : monsters) Engine::Scene::Destroy(monster->Object());
        Testing::StepFrames();
    }
}

// Works in thousandths: each hit adds 0.2 to the damage rate, up to 1.5, and 300 to the critical
// rate, up to 500. The third hit would reach 1.6 and 900 without the bounds.
TEST_F(Bullets, PiercingRaisesTheDamageUpToItsBound) {
    const int skill = AddShot(
        {.move = "10", .magic = R"("PieringBullet": [-1, 1000, 200, 1500], "PieringBulletAddCrit": [300, 500])"});
    StartBattle({.girls = 1});
    const std::pair<UnitRef, float> cases[] = {
        {SpawnTarget({0, 0, 3}), 1.2f}, {SpawnTarget({0, 0, 6}), 1.4f}, {SpawnTarget({0, 0, 9}), 1.5f}};

    const BulletRef bullet = Fire(skill);
    for (const auto& one : cases) {
        // Stops at each hit in turn. The monsters are 3 m apart and the bullet needs 0.3 s between
        // them, so the rate is read before the next hit raises it.
        ASSERT_TRUE(StepUntil([&] { return HitsOn(one.first, skill) > 0; }));
        EXPECT_FLOAT_EQ(bullet->damageRate, one.second);
    }
    EXPECT_EQ(bullet->critRate, 500);
}

// No monster is spawned, so the bullet finds no target and takes random turns instead.
TEST_F(Bullets, ARandomHomerWandersAlikeForOneSeed) {
    const int skill = AddShot({.move = "5", .homing = "0,5,1,1"});
    const auto fly = [&] {
        StartBattle({.girls = 1});
        // Has to come before the shot, whose turns are drawn from this generator. Each run starts
        // a new battle and seeds it again.
        Girl()->DamageCom()->random.Init(7);
        const BulletRef bullet = Fire(skill);
        StepSeconds(0.5);
        return bullet->Object()->Position();
    };

    const Vec3 first = fly();
    // A straight flight would keep x at 0. Without this check, two flights that do not wander at
    // all would pass the comparison below.
    EXPECT_GT(std::abs(first.x), 0.3f);
    EXPECT_THAT(fly(), IsNear(first));
}

TEST_F(Bullets, AReboundedBulletChangesSides) {
    const int skill = AddShot({.life = 0.5f, .move = "10"});
    StartBattle({.girls = 1});
    // Registers the girl for counting, as she is the one to be hit once the bullet has turned
    // back.
    CountHitsOn(Girl());
    const auto mirror = SpawnTarget({0, 0, 2.5f});
    mirror->DamageCom()->bReboundBullet = true;

    const BulletRef bullet = Fire(skill);
    // The bullet is flagged and listed by hand so that the rebound has an entry to remove.
    bullet->bIsStx = true;
    Girl()->DamageCom()->lstStxBullets.push_back(bullet);
    ASSERT_TRUE(StepUntil([&] { return bullet->Launcher == mirror; }, 1));
    // The row gives 0.5 s, so the rebound must have lengthened the life to 2.5 s.
    EXPECT_FLOAT_EQ(bullet->delTime - bullet->startTime, 2.5f);
    EXPECT_THAT(Girl()->DamageCom()->lstStxBullets, testing::IsEmpty()) << "it no longer counts as one of hers";

    ASSERT_TRUE(StepUntilAllEnded());
    // The new launcher is spared and the old one is hit, which shows that the sides really
    // changed.
    EXPECT_EQ(HitsOn(mirror, skill), 0);
    EXPECT_EQ(HitsOn(Girl(), skill), 1);
}

TEST_F(Bullets, AnErasedBulletFliesOffHarmlessly) {
    const int skill = AddShot({.move = "4"});
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({0, 0, 1.5f});

    const BulletRef bullet = Fire(skill);
    // The bullet is erased from a point 1 m behind the muzzle. Its speed rises from 4 to 6 m/s,
    // which makes 6 m in the second that follows. Only the distance is compared, not the
    // direction.
    bullet->BeErase(Muzzle - Vec3::Forward);
    StepSeconds(1);
    EXPECT_NEAR(Distance(bullet->Object()->Position(), Muzzle), 6, 0.01f) << "at one and a half times its speed";
    EXPECT_EQ(HitsOn(monster, skill), 0);
}

// The bullet's own sphere of 2 m overlaps the floor from the start and the wall from z = 8. The
// child's sphere of 0.3 m touches the wall at z = 9.7, so at 10 m/s the bullet must still fly
// after 0.9 s and be gone after 1.1 s.
TEST_F(Bullets, AnObstructionColliderMeetsWallsInPlaceOfTheBulletsOwn) {
    const int skill = AddShot({.move = "10", .prefab = R"(
        "components": [{"type": "SphereCollider", "isTrigger": true, "radius": 2}],
        "children": [{"name": "ObsCollider", "components": [
            {"type": "SphereCollider", "isTrigger": true, "radius": 0.3}, {"type": "Game.SchoolMoveBulletObsCollider"}]}])"});
    StartBattle({.girls = 1, .scenery = Wall});

    const BulletRef bullet = Fire(skill);
    StepSeconds(0.9);
    EXPECT_FALSE(bullet->IsDstroy()) << "although its own collider is in the floor and the wall";
    StepSeconds(0.2);
    EXPECT_TRUE(bullet->IsDstroy());
}

// The wall fills z = 0.5 to 0.7 and the bullet starts beyond it at z = 1. Its own flight would not
// meet the wall and would reach the monster at z = 4, so zero hits show that the space between
// girl and muzzle is tested too.
TEST_F(Bullets, AShotHitsTheWallThroughWhichItsMuzzleReaches) {
    const int skill = AddShot(
        {.move = "10", .prefab = R"("components": [{"type": "SphereCollider", "isTrigger": true, "radius": 0.1}])"});
    StartBattle({.girls = 1, .scenery = R"({"name": "Wall", "position": [0, 1, 0.6], "components": [
        {"type": "BoxCollider", "size": [4, 2, 0.2]}]})"});
    const auto monster = SpawnTarget({0, 0, 4});

    FireFrom(Girl(), skill, /*position=*/{0, 0.6f, 1}, Vec3::Forward);
    ASSERT_TRUE(StepUntilAllEnded());
    EXPECT_EQ(HitsOn(monster, skill), 0);
}
