/*
 * Checks the rescue rules by driving FightRevive directly in fixed steps. Fall, Stand and Pass let
 * girls of the first squad drop, place the second player's girls as helpers and let time go by;
 * the tests then read the published records, the counters and the dead list. Helpers are placed by
 * writing lastPosition, the value that the range check reads.
 */
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/coop/FightRevive.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/units/DamageStatus.h"
#include "testing/fight/PartyTest.h"

using namespace Engine;
using namespace Online;
using Game::TeamFighting, Game::TeamMember;

namespace {
// A sixteenth is a power of two, so 16 steps make exactly one second and sums can be compared with
// EXPECT_EQ.
constexpr float StepSeconds = 0.0625f; // adds up exactly
constexpr Vec3 FarAway{20, 0, 20};

// The first player's girls fall 10 m apart, and the second player's two stand where the test puts them.
class Rescue : public Testing::PartyTest {
  protected:
    Rescue() {
        StartParty();
        AddPlayer("Ann", FarAway, /*girls=*/2);
        PlayServer();
        for (int place = 0; place < 3; ++place) {
            MoveGirl(place, PlaceOf(place));
            Member(1, place)->lastPosition = PlaceOf(place);
        }
    }

    // Places 0, 1 and 2 lie at x = -10, 0 and 10.
    static Vec3 PlaceOf(int place) { return {10.0f * static_cast<float>(place - 1), 0, 0}; }

    static void Fall(int place) {
        OnTakeDamageInfo hit{.Damage = 1, .bKill = true};
        Girl(place)->SetCurrHitPoint(0);
        Girl(place)->OnTakeDamage(hit);
    }

    // The girl at `besidePlace` must have fallen already, since her DeathPos is read.
    static void Stand(int helper, int besidePlace, float metres = 1) {
        Member(2, helper)->lastPosition = *Member(1, besidePlace)->DeathPos + Vec3{0, 0, metres};
    }

    // Rounds up to whole steps.
    static void Pass(float seconds) {
        for (float passed = 0; passed < seconds; passed += StepSeconds)
            FightRevive::Ins->Update(StepSeconds, Game::Fight::Players());
    }

    static DamageStatusRevive& Record(int place) { return Girl(place)->DamageCom()->damageStatus->GetStatusRevive(); }

    static TeamFighting& Squad() { return *Player(1).team; }
};

TEST_F(Rescue, TakesAGirlWhoStaysInRange) {
    Fall(0);
    Stand(0, /*besidePlace=*/0, TeamFighting::MemberRescueRange);
    Pass(1);
    EXPECT_FALSE(Member(1, 0)->RescuedByWho) << "the range itself is too far";

    Stand(0, /*besidePlace=*/0);
    // The first of these 33 steps only links the helper, and the other 32 gather 2 seconds.
    Pass(StepSeconds + 2);
    EXPECT_EQ(Record(0).state, ReviveState::SingleRevive);
    EXPECT_EQ(Record(0).RescueTime, 1 + StepSeconds) << "published once a second";

    // Within one step the old link is broken and the new one made, so nothing is added and nothing
    // lost.
    Member(2, 0)->lastPosition = FarAway;
    Stand(1, /*besidePlace=*/0);
    Pass(StepSeconds);
    EXPECT_EQ(Member(1, 0)->GirlRescueTime, 2) << "another girl takes over what is gathered";

    // Stops one step short of the revival.
    Pass(TeamMember::NeedRescueTime() - 2 - StepSeconds);
    EXPECT_TRUE(Girl(0)->IsDead());
    Pass(StepSeconds);
    EXPECT_TRUE(Girl(0)->IsAlive());
    EXPECT_EQ(Record(0).state, ReviveState::Alive);
    EXPECT_EQ(Player(2).RescueTimes, 1);
    EXPECT_EQ(Player(1).BeRescuedTimes, 1);
    EXPECT_FALSE(Member(2, 1)->RescueOne);
    EXPECT_THAT(FightRevive::Ins->GetDeadList(), testing::IsEmpty());
}

TEST_F(Rescue, OneGirlHelpsOneAndLosesTheTimeWhenSheLeaves) {
    // Both girls fall on one spot, so the helper is in reach of both and only her RescueOne link
    // keeps the second waiting.
    MoveGirl(1, PlaceOf(0));
    Fall(0);
    Fall(1);
    Stand(0, /*besidePlace=*/0);
    Pass(1);
    EXPECT_GT(Member(1, 0)->GirlRescueTime, 0);
    EXPECT_FALSE(Member(1, 1)->RescuedByWho);

    Member(2, 0)->lastPosition = FarAway;
    Pass(StepSeconds);
    EXPECT_EQ(Member(1, 0)->GirlRescueTime, 0);
    EXPECT_EQ(Record(0).state, ReviveState::Dead);
}

TEST_F(Rescue, AFallenSquadIsSavedByOneRescueAndLostWithout) {
    for (const int place : {0, 1, 2}) Fall(place);
    // Each of the three takes a third of a step, so the squad loses 4 seconds, not 12.
    Pass(4);
    EXPECT_NEAR(Squad().TeamRemainTime, TeamFighting::MaxTeamRemainTime() - 4, 0.01f);
    EXPECT_EQ(Record(2).state, ReviveState::TeamDead);

    Stand(0, /*besidePlace=*/1);
    Pass(3);
    EXPECT_EQ(Record(1).state, ReviveState::MulRevive);
    // The wait begins slightly late. All three girls count in the first step, and girl 0 counts
    // once more before girl 1's rescue sets IsBeRescued: 4/3 of 0.0625 s, about 0.083 s.
    EXPECT_NEAR(Squad().TeamRemainTime, TeamFighting::MaxTeamRemainTime() - 4, 0.1f) << "the countdown waits";
    Pass(3);
    EXPECT_FALSE(Squad().IsTeamDead);
    EXPECT_EQ(Squad().AliveGirlCount, 1);
    EXPECT_EQ(Record(0).state, ReviveState::Dead);

    Member(2, 0)->lastPosition = FarAway;
    Fall(1);
    // Would already be too long if the countdown went on from where the first fall left it, so
    // this also shows that a new fall starts it afresh.
    Pass(TeamFighting::MaxTeamRemainTime() - 0.5f);
    EXPECT_FALSE(Squad().NeedMoneyForLive);
    Pass(1);
    EXPECT_TRUE(Squad().NeedMoneyForLive);
    EXPECT_THAT(FightRevive::Ins->GetDeadList(), testing::IsEmpty());
    for (const int place : {0, 1, 2}) {
        EXPECT_EQ(Record(place).state, ReviveState::TeamAlreadyDead);
        EXPECT_FALSE(Girl(place)->Object()->IsActive());
    }
}
} // namespace
