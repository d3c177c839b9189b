/*
 * Feeds hand-written record bodies to a client's squad of three girls and checks what the girls,
 * the squad and the scripts make of them. The fixture starts a battle, replaces the PvpClient
 * table in Lua with one that logs calls, and turns the process into a client. Fall and Tell play
 * the server's part, and the tests step time forward themselves to reach the delayed steps.
 * Several tests leave out or repeat copies, because a client must end up right in either case.
 */
#include "game/hud/overlay/HUD_Hp.h"
#include "game/online/units/DamageStatus.h"
#include "testing/RecordTest.h"

using namespace Engine;
using namespace Online;
using enum ReviveState;

namespace {
class ReviveRecordTest : public Testing::RecordTest {
  protected:
    // The values are those of the flag at the end of the body: 0 for living and 1 for fallen.
    enum Life { Living, Fallen };

    ReviveRecordTest() {
        StartBattle({.screen = true});
        // The table makes a function for whatever name is looked up, so a newly called script
        // function needs no stub here.
        RunLua(R"(calls = {}
            PvpClient = setmetatable({}, {__index = function(_, name)
                return function() calls[#calls + 1] = name end end}))");
        BeClient();
    }

    // The rescue has lasted 1 second, and the squad has 3 left.
    static void Tell(int girl, ReviveState state, Life life) {
        // Follows the order of Write: the state as four bytes with the lowest first, the two
        // times, then the flag. The state has one digit here, so it must stay below 10.
        Receive(Girl(girl)->DamageCom()->damageStatus->GetStatusRevive(),
                Text::Format("0{0}000000 {1} {2} 0{3}", int(state), One, Three, int(life)));
    }

    static void TellSquad(ReviveState state, Life life) {
        for (int girl = 0; girl < 3; ++girl) Tell(girl, state, life);
    }

    static void Fall(int girl, ReviveState state = Alive) {
        // The hit points reach zero first, and the revive record then tells of the fall.
        Receive(Girl(girl)->DamageCom()->damageStatus->GetStatusHp(), "00000000");
        Tell(girl, state, Fallen);
    }

    void ExpectCalls(const std::string& names) {
        // Compares the whole log, so an extra or repeated call fails as well.
        RunLua("local made = table.concat(calls, ' '); assert(made == '" + names + "', made)");
    }
};

TEST_F(ReviveRecordTest, AFallenGirlIsRescued) {
    Fall(1);
    EXPECT_TRUE(Girl(1)->isDealDead);
    EXPECT_EQ(Player().team->AliveGirlCount, 2);

    Tell(1, SingleRevive, Fallen);
    ASSERT_TRUE(Girl(1)->DeadSave && Girl(1)->IsInRescue);
    EXPECT_EQ(Girl(1)->DeadSave->nowTime, 1);

    Tell(1, Dead, Fallen);
    EXPECT_FALSE(Girl(1)->DeadSave || Girl(1)->IsInRescue);
    EXPECT_TRUE(Girl(1)->DeadEffect1);

    Receive(Girl(1)->DamageCom()->damageStatus->GetStatusHp(), "07000000");
    Tell(1, Alive, Living);
    // An equal copy must not stand her up again, or the log below would hold TeamStandUp twice.
    Tell(1, Alive, Living);
    EXPECT_FALSE(Girl(1)->isDealDead || Girl(1)->DeadEffect1);
    EXPECT_EQ(Girl(1)->CurrHitPoint(), 7) << "the server won't say that again";
    ExpectCalls("TeamStandUp");
}

TEST_F(ReviveRecordTest, SheStandsUpAlthoughHerWholeRescueWasLost) {
    Fall(1);
    // The state was Alive before too, so only the cleared flag can tell that she has risen.
    Tell(1, Alive, Living);
    EXPECT_TRUE(Girl(1)->member->IsAlive());
    EXPECT_EQ(Player().team->AliveGirlCount, 3);
}

TEST_F(ReviveRecordTest, InATeamFightSheIsBackWhenTheServerSaysSo) {
    RunLua("UI = {Call = function() end}");
    FightConfig::RoomType = emRoomType::TypeTeam;
    Fall(1);
    Tell(1, Alive, Living);
    Testing::StepSeconds(5);
    EXPECT_TRUE(Girl(1)->member->IsOnField() && Girl(1)->CanControllerPlayer()) << "both came at once";

    Fall(1);
    // No copy arrives in this time, so nothing on the client may revive her by itself.
    Testing::StepSeconds(20);
    EXPECT_TRUE(Girl(1)->isDealDead);
}

TEST_F(ReviveRecordTest, ARescueFreezesTheSquadsCountdown) {
    for (int girl = 0; girl < 3; ++girl) Fall(girl, TeamDead);
    EXPECT_EQ(Girl(2)->DeadSave->nowTime, 3);

    // The record of girl 0 has to reach the marker of girl 2 through the squad.
    Tell(0, MulRevive, Fallen);
    EXPECT_TRUE(Girl(2)->DeadSave->DontChangeTime);
    Tell(0, TeamDead, Fallen);
    EXPECT_FALSE(Girl(2)->DeadSave->DontChangeTime);

    TellSquad(TeamAlreadyDead, Fallen);
    // Just past the 1.5 seconds after which the girls are switched off.
    Testing::StepSeconds(1.6);
    EXPECT_FALSE(Girl(2)->DeadSave || Girl(2)->Object()->IsActive());
    EXPECT_TRUE(Player().team->NeedMoneyForLive);
}

TEST_F(ReviveRecordTest, APaidRevivalCountsOnceAndNoDelayedStepUndoesIt) {
    for (int girl = 0; girl < 3; ++girl) Fall(girl, TeamAlreadyDead);
    // Both delayed steps, due at 0.5 and 1.5 seconds, are still waiting when the revival comes.
    Testing::StepSeconds(0.2);
    TellSquad(TeamAlive, Living);
    EXPECT_EQ(Player().MoneyReviveCount, 1);

    Testing::StepSeconds(0.5);
    // She falls 0.5 seconds into the revival, while she is still switched off. The next wait ends
    // 0.2 + 0.5 + 1.5 = 2.2 seconds after the squad's end, when the old steps would have run.
    Fall(2, TeamAlive);
    Testing::StepSeconds(1.5);
    EXPECT_TRUE(Girl(0)->Object()->IsActive() && Girl(0)->member->IsAlive());
    EXPECT_TRUE(Girl(2)->Object()->IsActive() && Girl(2)->isDealDead) << "she fell before she had reappeared";
}

TEST_F(ReviveRecordTest, ThePreviewShowsARescueAndThenTheSquads) {
    Tell(0, DebugEffect, Living);
    // The rescue effect comes and goes once in the single pass and once in the squad's pass, which
    // also removes the marker.
    for (const bool isShown : {true, false, true, false})
        EXPECT_TRUE(Testing::StepUntil([&] { return bool(Girl()->IsInRescue) == isShown; }, /*maxSeconds=*/25));
    EXPECT_FALSE(Girl()->DeadSave);
}
} // namespace
