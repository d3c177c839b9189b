/*
 * Checks that bullets in flight cause no steady allocations. The test measures a second of an idle
 * battle as the baseline, then puts twenty bullets of one kind after another in the air and
 * compares a second of their flight with it.
 */
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "testing/Memory.h"
#include "testing/fight/BulletTest.h"
#include <cstdlib>

using enum emBulletMoveType;

namespace {
struct BulletAllocation : Testing::BulletTest {
    static std::size_t AllocationsInASecond() {
        const std::size_t before = Testing::Allocations();
        Testing::StepSeconds(1);
        return Testing::Allocations() - before;
    }
};
} // namespace

TEST_F(BulletAllocation, FlightAllocatesNothing) {
    // A life of 9 seconds keeps the bullets in the air well beyond the 1.2 seconds that a round
    // lasts.
    const int shots[] = {
        AddShot({Line, 9, "1"}),
        AddShot({Line, 9, "1", "0,30,1,0"}),
        AddShot({.life = 9, .move = "1", .magic = R"("RoundBullet": [50, 180])"}),
        AddShot({FixedSpeed, 9, "1"}),
        AddShot({FixedTime, 9, "1"}),
        AddShot({FixedLanding, 9, "6,0.5"}),
        AddShot({Stand, 9, "0,0,1"}),
    };
    StartBattle({.girls = 1});
    SpawnTarget({0, 0, 25});
    Testing::StepSeconds(1);
    const std::size_t idle = AllocationsInASecond();
    constexpr std::size_t housekeeping = 40; // of the asset cache, now and then; less than one for each frame

    for (const int shot : shots) {
        // From -20 to 18 in steps of 2 makes the 20 bullets that are counted below.
        for (float x = -20; x < 20; x += 2)
            FireFrom(Girl(), shot, {x, 3, 3}, Engine::Vec3::Forward, Engine::Vec3{x, 3, 15});
        // Keeps the cost of spawning out of the measured second.
        Testing::StepSeconds(0.2);
        EXPECT_LE(AllocationsInASecond(), idle + housekeeping) << shot - shots[0];
        ASSERT_THAT(BulletsOf(shot), testing::SizeIs(20));
        // Bullets left over would fly on into the next kind's measurement.
        for (const BulletRef& bullet : BulletsOf(shot)) bullet->_Destroy();
    }
}
