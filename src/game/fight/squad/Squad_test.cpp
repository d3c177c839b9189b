/*
 * Plays short battles with a squad and checks how it moves, aims, reloads, dashes, shares its
 * shield and passes on the lead. A test starts a battle, gives input or damage through the
 * fixture's helpers, steps the game's time forward and reads the result from the local team or the
 * girls. The time limits are part of what is checked, so a change of speed, pause or cooldown can
 * fail a test whose logic still holds. The damage rates are tested on a bare record without a
 * battle, and the last test reads the squad through Lua.
 */
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Skills.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/MoveController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightInput.h"
#include "testing/fight/BattleTest.h"

using namespace Engine;
using namespace Game;
using Online::FightInput;
using Testing::StepFrames, Testing::StepSeconds, Testing::StepUntil;

namespace {
constexpr int Slime = 101;
constexpr int Vendor = 110;

class SquadTest : public Testing::BattleTest {
  protected:
    // Needs a running battle, since the local team is dereferenced without a test.
    static TeamFighting& Team() { return *TeamFighting::GetLocalTeam(); }

    static Vec3 PlaceOf(int girl) { return Girl(girl)->Object()->Position(); }

    // Holds the stick, which reports in every frame, and lets it go.
    static void Walk(Vec3 direction, float seconds) {
        for (const float end = Time::Now() + seconds; Time::Now() < end; StepFrames())
            FightInput::SetMoveDirection(direction);
        // A zero direction lets go of the stick. Without it the last direction would stay set for
        // the rest of the test.
        FightInput::SetMoveDirection({});
    }

    static void Hit(int girl, int damage) {
        const auto unit = Girl(girl)->DamageCom();
        // The girl's own unit is passed along with the damage, so a test needs no monster to hurt
        // her.
        unit->DoTakeDamage(unit.get(), 0, emAtcResult::Hit, damage);
    }

    // Goes through the team instead of dealing damage, so no hit touches the shield.
    static void Defeat(int girl) { Team().SetMemberEnabled(Team().members[girl], false, /*die=*/true); }
};

TEST_F(SquadTest, TheStrongestGirlStandsInFrontInTheTankFormation) {
    StartBattle({.screen = true});
    SingleFighting::SetTankMode(true);
    const auto vendor = SpawnMonster(Vendor, {0, 0, 7});
    Hit(0, 300);
    Hit(1, 200);
    const auto toVendor = [&](int girl) { return Distance(PlaceOf(girl), vendor->Object()->Position()); };

    Team().SetAutoController(true);
    EXPECT_TRUE(StepUntil([] { return Team().ChangeFormation; }, 8));
    EXPECT_TRUE(Team().members[2]->IsTank) << "she has the most hit points";
    EXPECT_TRUE(StepUntil([&] { return toVendor(2) < toVendor(0) && toVendor(2) < toVendor(1); }, 10));

    // With the monsters gone and automatic control off, the formation has four seconds to close.
    // After that the girl in front may not drift by more than 0.1 in a second.
    Team().SetAutoController(false);
    GameMode::KillAllEnemy();
    StepSeconds(4);
    EXPECT_FALSE(Team().ChangeFormation);
    const Vec3 before = PlaceOf(2);
    StepSeconds(1);
    EXPECT_LT(Distance(PlaceOf(2), before), 0.1f);
}

TEST_F(SquadTest, AsksForAnotherGirlWhileOneLives) {
    StartBattle({.screen = true});
    Testing::ExpectError("OnSwitchGirl"); // the girls fight together, so nobody switches
    // Far more than the squad's 700 points of shield and 3100 hit points can bear together with
    // the next two hits, so one hit each is enough.
    Hit(0, 9999);
    EXPECT_TRUE(SingleFighting::Ins->AutoChangePlayer());
    EXPECT_TRUE(UIFightInterface::Current->GetGirlInfo(0)->dead);
    for (const int girl : {1, 2}) Hit(girl, 9999);
    EXPECT_FALSE(SingleFighting::Ins->AutoChangePlayer());
}

TEST_F(SquadTest, WalksInFormation) {
    StartBattle();
    Walk({0, 0, 1}, 2);
    StepSeconds(1);

    const Vec3 center = Team().CenterPosition();
    // Two seconds at a walking speed of 5 make 10.
    EXPECT_NEAR(center.z, 10, 1.5f);
    for (int girl = 0; girl < 3; ++girl) {
        EXPECT_LT(Distance(PlaceOf(girl), center), 2) << girl;
        // The remainder closes the ring, so the pairs 0 and 1, 1 and 2, 2 and 0 are compared.
        EXPECT_GT(Distance(PlaceOf(girl), PlaceOf((girl + 1) % 3)), 0.7f) << girl;
    }

    StepSeconds(1);
    EXPECT_LT(Distance(Team().CenterPosition(), center), 0.1f);
}

TEST_F(SquadTest, AStragglerCatchesUp) {
    StartBattle();
    // She starts nine units to the side while the others walk about twenty ahead.
    MoveGirl(2, {-9, 0.1f, 0});
    Walk({0, 0, 1}, 4);
    EXPECT_LT(Distance(PlaceOf(2), PlaceOf(0)), 3);
}

TEST_F(SquadTest, AllShootAtTheNearestMonster) {
    StartBattle();
    const auto slime = SpawnDummy(Slime, {0, 0, 5});
    FightInput::SetAttackStart({});
    // The dead slime's object may be gone already, so the reference is tested before it is used.
    EXPECT_TRUE(StepUntil([&] { return !slime || slime->IsDead(); }, 5));
    // A forward z above 0.8 means that she faces within about 37 degrees of the slime's direction.
    for (int girl = 0; girl < 3; ++girl) EXPECT_GT(Girl(girl)->Object()->Forward().z, 0.8f) << girl;
}

TEST_F(SquadTest, AnAimSnapsToTheMonsterClosestToIt) {
    StartBattle({.girls = 1});
    SpawnDummy(Slime, {1, 0, 5});
    SpawnDummy(Slime, {0, 0, 20}); // out of reach
    // This one is farther than the first slime, at 7 against 5, but it lies only about 4 degrees
    // off the aim, against 11. The aim has to prefer it.
    const auto closest = SpawnDummy(Slime, {-0.5f, 0, 7});

    EXPECT_EQ(Team().DragingConverge({0, 0, 1}), closest->Object()->Position());
    // An aim to the side is about 79 degrees away from the nearest candidate, so there is nothing
    // to snap to.
    EXPECT_FALSE(Team().DragingConverge({1, 0, 0}));
}

TEST_F(SquadTest, OneGirlReloadsFiveToEightSecondsAfterFiringBegins) {
    StartBattle();
    // Each flag adds 0 or 1, so the sum is the number of girls who reload at the moment.
    const auto reloading = [] { return Girl(0)->isChangeBullet + Girl(1)->isChangeBullet + Girl(2)->isChangeBullet; };
    FightInput::SetAttackStart({0, 0, 1});

    EXPECT_FALSE(StepUntil([&] { return reloading() > 0; }, 4.9f));
    // The two limits add up to 8.4 seconds, which leaves a little room past the eighth.
    EXPECT_TRUE(StepUntil([&] { return reloading() == 1; }, 3.5f));
    EXPECT_TRUE(StepUntil([&] { return reloading() == 0; }, 2));
}

TEST_F(SquadTest, TheShieldPausesAfterAHitAndThenRegenerates) {
    StartBattle();
    EXPECT_EQ(Team().currShield(), 200 + 200 + 300);
    Hit(0, 300);
    StepSeconds(3);
    Hit(1, 100);
    StepSeconds(4.8f);
    // 700 less 300 and 100. This is 7.8 seconds after the first hit but 4.8 after the second, so
    // the second hit must have started the pause afresh.
    EXPECT_EQ(Team().currShield(), 300);
    EXPECT_EQ(Girl(0)->CurrHitPoint(), Girl(0)->MaxHitPoint());

    StepSeconds(1.2f);
    // Six seconds after the second hit, the 12 points gained are between eight and nine ticks.
    EXPECT_NEAR(Team().currShield(), 312, 3); // 1.4 in each tick
}

TEST_F(SquadTest, ABrokenShieldComesBackAfterEightQuietSeconds) {
    StartBattle({.girls = 2}); // the third girl's passive skill would mend it
    // Two girls bring 400 points of shield, so 410 breaks it.
    Hit(0, 410);
    StepSeconds(4);
    // A hit on a broken shield also restarts the wait: 7.5 seconds later, 11.5 after the break, it
    // is still down.
    Hit(1, 10);
    StepSeconds(7.5f);
    EXPECT_TRUE(Team().ShieldBreak);
    EXPECT_EQ(Team().currShield(), 0);

    EXPECT_TRUE(StepUntil([] { return Team().currShield() > 0; }, 1));
    // It comes back with 20 of 400 points, a twentieth.
    EXPECT_NEAR(Team().currShield(), 20, 1);
}

TEST_F(SquadTest, AFallenGirlTakesHerShareOfTheShield) {
    StartBattle();
    Team().SetCurrShield(350);
    Defeat(2);
    EXPECT_EQ(Team().maxShield, 400);
    // The shield keeps its proportion when the third girl's 300 points go: 350 of 700 becomes 200
    // of 400.
    EXPECT_EQ(Team().currShield(), 200);
    EXPECT_EQ(Team().AliveGirlCount, 2);
}

TEST_F(SquadTest, TheLeadPassesOn) {
    StartBattle();
    // When the last girl falls the lead returns to member 0, though she is dead, so the squad
    // still has a leader.
    for (const auto& [falls, leads] : {std::pair(0, 1), {1, 2}, {2, 0}}) {
        Hit(falls, 100000);
        StepFrames();
        EXPECT_EQ(Team().leader, Team().members[leads]) << falls;
    }
    EXPECT_EQ(Team().AliveGirlCount, 0);
}

TEST_F(SquadTest, AGirlWhoIsSwitchedInJoinsTheLeader) {
    StartBattle();
    Team().SetMemberEnabled(Team().members[2], false, /*die=*/false);
    EXPECT_EQ(Team().AliveGirlCount, 2);
    Walk({1, 0, 0}, 2);

    Team().SetMemberEnabled(Team().members[2], true, /*die=*/false);
    EXPECT_EQ(Team().AliveGirlCount, 3);
    // The walk took the others about ten units away, so she has to be placed beside the leader
    // when she comes back.
    EXPECT_LT(Distance(PlaceOf(2), PlaceOf(0)), 0.5f);
}

TEST_F(SquadTest, AGirlWhoIsSwitchedOutNeitherHoldsTheSquadBackNorLeadsIt) {
    StartBattle();
    StepSeconds(1);
    Team().SetMemberEnabled(Team().members[1], false, /*die=*/false);
    const Vec3 left = PlaceOf(1);

    StepSeconds(1);
    // The center is the middle of the two who are left. The girl who is out doesn't count.
    EXPECT_LT(Distance(Team().CenterPosition(), (PlaceOf(0) + PlaceOf(2)) / 2), 0.2f);
    Walk({1, 0, 0}, 3);
    EXPECT_EQ(PlaceOf(1), left) << "she doesn't blink after the others";

    Hit(0, 100000);
    // Member 1 would be next in line, but she is off the field and is passed over.
    EXPECT_EQ(Team().leader, Team().members[2]);
}

TEST_F(SquadTest, AllDashTogetherForOneCharge) {
    StartBattle({.screen = true});
    StepSeconds(1);
    const Vec3 start = Team().CenterPosition();
    const auto dash = Team().TeamMoveSkill;

    // An assertion, since the checks below mean nothing if the dash never starts.
    ASSERT_TRUE(Team().FireSkill(dash, /*bDraging=*/false, /*isKeybord=*/false, Vec2{0, 1}));
    EXPECT_TRUE(StepUntil([] { return Team().IsSkillMoving(); }, 0.5f));
    EXPECT_TRUE(StepUntil([] { return !Team().IsSkillMoving(); }, 1));
    EXPECT_NEAR(Distance(Team().CenterPosition(), start), 3.6f, 0.7f);
    // Three girls dash, yet one charge is used.
    EXPECT_EQ(dash->currUseCount, 1);
}

TEST_F(SquadTest, ADashEasesToTheGirlsOwnSpeed) {
    StartBattle({.girls = 1});
    MoveController& dash = *Girl()->moveController;
    // Type 0 starts faster than the nominal 12 and ends at her walking speed of 5. Type 1 holds 12
    // throughout.
    for (const auto& [type, opening, closing] : {std::tuple(0, 157 / 9.0f, 5.0f), {1, 12.0f, 12.0f}}) {
        dash.StartMove(std::make_shared<MoveBaseInfo>(MoveBaseInfo{.Speed = 12, .Time = 1, .SpeedType = type}), {});
        EXPECT_FLOAT_EQ(dash.GetSpeend(0), opening) << type;
        EXPECT_FLOAT_EQ(dash.GetSpeend(1), closing) << type;
        dash.EndMove();
    }
}

TEST_F(SquadTest, EachGirlCastsHerOwnSkillAndThenWaits) {
    StartBattle({.screen = true});
    SpawnDummy(Vendor, {0, 0, 5});
    for (const auto& member : Team().members) {
        const auto skill = member->data->tacticalSkill1;
        const auto fire = [&] { return Team().FireSkill(skill, /*bDraging=*/false, /*isKeybord=*/false); };
        // The lambda is both action and condition: it tries to cast at each check until the cast
        // succeeds. The same call must fail one second later.
        EXPECT_TRUE(StepUntil(fire, 20)) << skill->skillId;
        StepSeconds(1);
        EXPECT_FALSE(fire()) << skill->skillId;
    }
}

TEST_F(SquadTest, AGirlFiresHerNewWeapon) {
    StartBattle({.girls = 1});
    const auto slime = SpawnDummy(Slime, {0, 0, 4});
    const auto shotgun = ItemMgr::CreateItemAs<WeaponItem>(2, 3, 1, 1);
    shotgun->SetLevel(1);
    Girl()->fightingData->ChangeWeapon(shotgun);
    EXPECT_EQ(Girl()->CurrWeapon(), shotgun);
    EXPECT_EQ(Girl()->DamageCom()->weaponMainSkill, shotgun->MainSkill());

    FightInput::SetAttackStart({});
    EXPECT_TRUE(StepUntil([&] { return slime->CurrHitPoint() < slime->MaxHitPoint(); }, 2));
}

TEST(PlayerFightingData, AGirlBelowTheLevelsPowerDealsLessAndTakesMore) {
    PlayerFightingData data;
    // The rows are a weaker girl, one so weak that the lower limit of 0.05 applies, a stronger
    // one, and two with a power below 1, where nothing is suppressed.
    for (const auto& [power, levelPower, factor] : {std::tuple(5000, 10000, 0.2549f),
                                                    {1000, 45000, 0.05f},
                                                    {20000, 10000, 1.0f},
                                                    {0, 10000, 1.0f},
                                                    {5000, -1, 1.0f}}) {
        data.ZDL = power;
        GameMode::BaseZDL = levelPower;
        data.UpdateDamageRate();
        EXPECT_NEAR(data.playerDamageAddRate, factor, 1e-4f) << power << " against " << levelPower;
        EXPECT_NEAR(data.monsterDamageAddRate * factor, 1, 1e-3f) << power << " against " << levelPower;
    }
}

TEST_F(SquadTest, AnswersScripts) {
    StartBattle();
    RunLua("team = Game.TeamFighting.GetLocalTeam(); team.currShield = 100; team:AddShield(10)");
    // The stranger is a controller of the right type, so the failed assignment in the last row
    // shows that scripts can't replace playerController.
    RunLua("stranger = Engine.Scene.New('stranger'):Add('SchoolPlayerController')");
    // Values are compared as text, so that nil and booleans fit in the same table. AddShield(10)
    // adds 10 percent of the 700 maximum, which takes 100 to 170.
    for (const auto& [expression, expected] : std::initializer_list<std::pair<std::string, std::string>>{
             {"team.memberCount", "3"},
             {"team.maxTeamHp", "3100"},
             {"math.floor(team.currShield + 0.5)", "170"},
             {"team.leader == team:GetMember(0)", "true"},
             {"team:GetMember(3)", "nil"},
             {"team.trigger", "nil"},
             {"team:GetMember(2):GetIdInTeam()", "2"},
             {"team:GetMember(1).data.GirlID", "2"},
             {"team:GetMember(1).data.Weapon.MainSkill", "1003"},
             {"team.leader.playerController.character ~= nil", "true"},
             {"pcall(function() team.leader.playerController = stranger end)", "false"},
         })
        EXPECT_EQ(Eval("tostring(" + expression + ")"), expected) << expression;
}
} // namespace
