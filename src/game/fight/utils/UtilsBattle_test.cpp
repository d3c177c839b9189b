/*
 * Drives the battle shortcuts through a simulated fight, partly by direct calls and partly through
 * Lua, and then reads the state of the squad, the girls and a monster. The squad tests step time
 * after a change so that delayed work is done before they look. The last test starts the services
 * without a fight and expects neutral answers.
 */
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/room/RoomPlayer.h"
#include "game/utils/Utils.h"
#include "testing/fight/BattleTest.h"

using namespace Game;
using testing::ElementsAre;

namespace {
class UtilsBattle : public Testing::BattleTest {
  protected:
    // Lists the ids in slot order. It needs a running fight, since the local squad is used
    // unchecked.
    static std::vector<int> GirlIds() {
        std::vector<int> ids;
        for (const auto& member : Fight::GetLocalTeam()->members) ids.push_back(member->data->GirlID);
        return ids;
    }

    // Compares results as text, so one table can hold booleans, numbers and nil. The calls run in
    // the order given, and a later one sees what an earlier one has set.
    void ExpectAnswers(std::initializer_list<std::pair<std::string, std::string>> cases) {
        for (const auto& [call, expected] : cases)
            EXPECT_EQ(Eval("tostring(Game.Utils." + call + ")"), expected) << call;
    }
};

TEST_F(UtilsBattle, GirlsLeaveJoinAndReplaceEachOther) {
    StartBattle({.screen = true});
    const auto team = Fight::GetLocalTeam();
    // This is a copy of the list. The live one shrinks as girls leave, while data[0] and data[2]
    // here still give the girls of the start.
    const auto data = Fight::GetLocalPlayer()->fightData;

    // The last slot is emptied first. Emptying slot 0 moves the others down, after which slot 2
    // would hold nobody.
    Utils::ChangeGirl(nullptr, 2, false, false);
    Utils::ChangeGirl(nullptr, 0, false, false);
    Testing::StepSeconds(0.2f);
    EXPECT_THAT(GirlIds(), ElementsAre(2));
    EXPECT_EQ(team->currShield(), 200);

    Utils::ChangeGirl(data[0], 1, /*Recover=*/false, false);
    // The step of 0.2 s outlasts the 0.1 s that Join waits before it selects the new girl, so the
    // leader can be checked.
    Testing::StepSeconds(0.2f);
    EXPECT_THAT(GirlIds(), ElementsAre(2, 1));
    EXPECT_EQ(team->leader, team->members[1]);
    // Without recovery only the maximum grows, so this looks at maxShield and not at the current
    // shield.
    EXPECT_EQ(team->maxShield, 400);

    Utils::ChangeGirl(data[2], 0, /*Recover=*/true, false);
    Testing::StepSeconds(0.2f);
    EXPECT_THAT(GirlIds(), ElementsAre(3, 1));
    // The girls' shares are 200, 200 and 300. Girl 3 replaces girl 2, so the maximum is 400 - 200
    // + 300 = 500, and recovery fills the shield up to it.
    EXPECT_EQ(team->currShield(), 500);
    EXPECT_EQ(team->AliveGirlCount, 2);

    Testing::ExpectError("has no slot -1");
    Utils::ChangeGirl(nullptr, -1, false, false);
    // Slot 3 lies past the last slot and is refused without a log entry, so just the one error for
    // -1 is expected.
    Utils::ChangeGirl(data[1], 3, false, false);
    EXPECT_THAT(GirlIds(), ElementsAre(3, 1));
}

TEST_F(UtilsBattle, AChangeWithRecoveryRaisesTheFallenAndKeepsTheDashShared) {
    StartBattle({.screen = true});
    const auto team = Fight::GetLocalTeam();
    Girl(1)->DamageCom()->DoTakeDamage(nullptr, 0, emAtcResult::Hit, 100000);
    Testing::StepSeconds(3);

    // The girl in slot 0 is replaced by herself. The squad stays the same, and what changes comes
    // from the recovery.
    Utils::ChangeGirl(team->members[0]->data, 0, /*Recover=*/true, false);
    Testing::StepSeconds(0.2f);
    EXPECT_TRUE(Girl(1)->Object()->IsActive());
    EXPECT_EQ(team->AliveGirlCount, 3);
    // This is the shield of all three, 200 + 200 + 300, so the share of the fallen girl is back
    // too.
    EXPECT_EQ(team->currShield(), 700);

    // Recovery clears the cooldowns of each girl, and with them the common dash charges. A dash by
    // girl 0 must still cost girl 2 a charge.
    const int charges = Girl(2)->GetSkillUseCount(TeamFighting::MoveSkillId);
    Girl(0)->RecordSkillUseCount(TeamFighting::MoveSkillId, 10);
    EXPECT_EQ(Girl(2)->GetSkillUseCount(TeamFighting::MoveSkillId), charges - 1);
}

TEST_F(UtilsBattle, ScriptsSwitchTheFight) {
    StartBattle({.girls = 1});
    const auto slime = SpawnDummy(101, {0, 0, 5});
    const auto team = Fight::GetLocalTeam();

    RunLua("local U = Game.Utils; U.HiddenTeamPlayer(true); U.Invincible(); U.NpcInvincible()");
    EXPECT_FALSE(Girl()->Object()->IsActive());
    EXPECT_EQ(team->StableShieldPre, 1);
    EXPECT_EQ(slime->DamageCom()->nInvincible, 1);

    // The two invincibility calls take no argument, and the second round switches them back. That
    // also leaves isOpen, which outlives this fight, as it was.
    RunLua("local U = Game.Utils; U.HiddenTeamPlayer(false); U.Invincible(); U.NpcInvincible()");
    EXPECT_TRUE(Girl()->Object()->IsActive());
    EXPECT_EQ(team->StableShieldPre, 0.002f);
    EXPECT_EQ(slime->DamageCom()->nInvincible, 0);

    ExpectAnswers({{"B_AutoController()", "false"},
                   {"B_AutoController(true)", "true"},
                   {"B_AutoController()", "true"},
                   {"B_AutoSkill(5)", "5"},
                   {"B_AutoSkill()", "5"},
                   {"GetReviveMoney()", "10"},
                   {"GetLevelPlayer().name", "member_1_0"}});

    RunLua("Game.Utils.GM_KillAllEnemy()");
    // A killed monster may be gone altogether by the time it is checked, so an empty reference
    // counts as dead.
    EXPECT_TRUE(Testing::StepUntil([&] { return !slime || slime->IsDead(); }, 1));
}

TEST_F(UtilsBattle, AnswersWithoutAFight) {
    StartServices();
    RunLua("local U = Game.Utils; U.PushGirl(1); U.KillGirlSummon(0); U.HiddenTeamPlayer(true); U.OnReconnetOnline()");
    ExpectAnswers({{"B_AutoSkill()", "-1"},
                   {"B_AutoController(true)", "false"},
                   {"CanRevive()", "false"},
                   {"GetReviveMoney()", "0"},
                   {"GetLevelPlayer()", "nil"},
                   {"GetPvpRoomPlayersInfo()", "nil"},
                   {"GetFightGirlNameByIdx(9)", ""},
                   {"GetOfflineMonsLevelInConfig()", "0"}});
}
} // namespace
