/*
 * Plays short battles in a small scene and checks where the girls go, what they fight and when
 * skills are worth casting. Most tests call Start, which builds a wall and three named places and
 * switches automatic control on, then give orders as level actions and step time until the result
 * shows. The skill tests call StartBattle themselves and question the controller directly, without
 * switching automatic control on.
 */
#include "engine/machine/StateMachine.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Skills.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/FightConfig.h"
#include "game/ui/widgets/bars/UI_CustomTextureButton.h"
#include "testing/Near.h"
#include "testing/fight/BattleTest.h"

using namespace Engine;
using Game::AutoController;
using Testing::IsNear;
using Testing::StepFrames;
using Testing::StepSeconds;
using Testing::StepUntil;

namespace {
// Templates and skills of the sample.
constexpr int Slime = 101;
// The wave test mixes this template with slimes.
constexpr int Spitter = 102;
constexpr int Sweep = 1002; // a fan of 4 m
constexpr int Beam = 1007;
constexpr int Cheer = 1008; // heals

class AutoControlTest : public Testing::BattleTest {
  protected:
    // The wall covers x from -4 to 4 and z from 4.5 to 5.5, so it stands between the origin and
    // BehindWall. South and East are clear of it.
    void Start(int girls) {
        StartBattle({.girls = girls, .screen = true, .scenery = R"(
            {"name": "Wall", "position": [0, 1, 5], "scale": [8, 2, 1], "components": [{"type": "BoxCollider"}]},
            {"name": "BehindWall", "position": [0, 0, 10]},
            {"name": "East", "position": [12, 0, 10]},
            {"name": "South", "position": [0, 0, -10]})"});
        Game::Fight::GetLocalTeam()->SetAutoController(true);
    }

    static AutoController& Auto() { return *Girl()->member->autoController; }

    static Vec3 Position(int girl = 0) { return Girl(girl)->Object()->Position(); }

    // The limit of 0.6 m is wider than the 0.35 m at which AutoMove counts a point as reached, so
    // she can stop short of the exact place.
    static bool Reaches(std::string_view place, double seconds = 10) {
        return StepUntil([&] { return Distance(Position(), Find(place)->Position()) < 0.6f; }, seconds);
    }
};

TEST_F(AutoControlTest, TheSquadSeeksOutAndBeatsAWave) {
    Start(3);
    const std::vector wave{SpawnMonster(Slime, {-15, 0, -5}), SpawnMonster(Spitter, {10, 0, -10}),
                           SpawnDummy(Slime, {12, 0, -14})};

    EXPECT_TRUE(
        StepUntil([&] { return std::ranges::all_of(wave, [](const auto& monster) { return monster->IsDead(); }); }));
    EXPECT_TRUE(Girl()->IsAlive());
}

TEST_F(AutoControlTest, TheSquadWalksToAnEnemyThatHides) {
    Start(2);
    // At z = 9 the slime stands behind the wall as seen from the origin, so the girls have to walk
    // round to beat it.
    const auto hidden = SpawnDummy(Slime, {0, 0, 9});
    EXPECT_TRUE(StepUntil([&] { return hidden->IsDead(); }, 20));
}

TEST_F(AutoControlTest, RoutesAreWalkedOneAfterTheOtherRoundWalls) {
    Start(2);
    RunActions(R"({"type": "Player_MoveNextPoint", "nextPoint": ["/World/BehindWall"]})");
    EXPECT_TRUE(Reaches("BehindWall"));

    // From BehindWall the line to East runs along z = 10, clear of the wall, so South is dropped
    // from the route. Walking there first would take far more than the 12 m that 4 s are allowed
    // for.
    RunActions(R"({"type": "Player_MoveNextPoint", "nextPoint": ["/World/South", "/World/East"]})");
    EXPECT_TRUE(Reaches("East", 4)) << "she sees the last point, and skips the other";
    StepSeconds(3);
    EXPECT_THAT(Position(), IsNear({12, 0, 10}, 1.5f));
    EXPECT_THAT(Position(1), IsNear(Position(), 3)) << "the others follow her";
}

TEST_F(AutoControlTest, SheStepsRoundWhatTheMeshDoesNotKnow) {
    Start(1);
    // The box spans x from -1.5 to 1.5 across the straight line to South. She has to find it with
    // her own probes and go round it.
    const auto box = Scene::New("Box");
    box->SetPosition({0, 1, -5});
    box->Add<BoxCollider>()->SetSize({3, 2, 1});

    RunActions(R"({"type": "Player_MoveNextPoint", "nextPoint": ["/World/South"]})");
    EXPECT_TRUE(Reaches("South"));
}

TEST_F(AutoControlTest, LevelScriptsGiveOrders) {
    Start(1);
    // The guide has no running AI and stays put, which gives the follow distance a fixed point to
    // be measured from.
    SpawnMonster({.enemyID = Slime, .CharacterCamp = ECharacterCamp::ECP_Hostage, .IsBornedStartAi = false},
                 {-10, 0, 0}, "guide");

    RunActions(
        R"({"type": "Player_FollowMove", "isFollow": true, "batchID": "guide", "minDistance": 2, "maxDistance": 4})");
    StepSeconds(4);
    // She walks on past the 4 m mark and stops 2 m from the guide at x = -10, hence x = -8.
    EXPECT_THAT(Position(), IsNear({-8, 0, 0}, 0.6f));

    // The first action ends the following, which would otherwise take precedence over the way back
    // into the circle.
    RunActions(
        R"({"type": "Player_FollowMove"}, {"type": "Player_SetInCircle", "circleCenter": "/World/South", "range": 3})");
    StepSeconds(4);
    EXPECT_THAT(Position(), IsNear({0, 0, -10}, 3.1f));

    const Vec3 parked = Position();
    // The circle must go first: East is about 23 m from South, so a range of 3 m would keep
    // calling her back. Player_ResetNav without isActive switches navigation off.
    RunActions(R"({"type": "Player_SetInCircle", "isExitCancleSetInCircle": true}, {"type": "Player_ResetNav"},
                  {"type": "Player_MoveNextPoint", "nextPoint": ["/World/East"]})");
    StepSeconds(1);
    EXPECT_THAT(Position(), IsNear(parked, 0.3f)) << "without navigation she stands";
    // The route given while navigation was off has been kept, and is walked now without a new
    // order.
    RunActions(R"({"type": "Player_ResetNav", "isActive": true})");
    EXPECT_TRUE(Reaches("East"));

    // The expected errors are announced before the actions run. The machine must still reach its
    // last state, so that an unsupported action can't hold up a level.
    Testing::ExpectError("Player_GetOnVehicle 未实现");
    Testing::ExpectError("Player_GetOffVehicle 未实现！");
    const auto machine = RunActions(R"({"type": "Player_GetOnVehicle"}, {"type": "Player_GetOffVehicle"})");
    StepFrames(2);
    EXPECT_EQ(machine->ActiveName(), "Done");
}

TEST_F(AutoControlTest, TheQuickTimeButtonIsPressedUntilItTakes) {
    Start(1);
    RunLua("UI.Open('UI_CustomTextureButton')");
    int presses = 0;
    // The handler accepts only the third press. A count that stays at 3 shows that pressing went
    // on until then and stopped.
    Scene::First<Game::UI_CustomTextureButton>()->onClickEvent.Add([&] { return ++presses == 3; });

    RunActions(R"({"type": "Player_QTE", "delay": 1})");
    StepSeconds(1);
    EXPECT_EQ(presses, 0);
    StepSeconds(1);
    EXPECT_EQ(presses, 3);
}

TEST_F(AutoControlTest, SkillsAreWorthCastingNearEnemiesOrWhenHurt) {
    StartBattle({.girls = 1});
    SpawnMonster(120, {1, 0, 1}); // a crate is no reason
    StepFrames(2);
    // The crate is destructible and doesn't count as an enemy. Cheer is refused too, because
    // nobody is hurt yet.
    EXPECT_FALSE(Auto().CheckSkillType(Sweep) || Auto().CheckSkillType(Cheer));

    Girl()->AddHPByPer(-10);
    EXPECT_TRUE(Auto().CheckSkillType(Cheer));

    // At 7 m the slime is out of reach for the 4 m fan, but near enough for the beam.
    SpawnDummy(Slime, {0, 0, -7});
    EXPECT_TRUE(Auto().CheckSkillType(Beam));
    EXPECT_FALSE(Auto().CheckSkillType(Sweep));
    // The skill for moving is refused by its id, even with an enemy near.
    EXPECT_FALSE(Auto().CheckSkillType(SchoolBaseController::MoveSkillId));
}

TEST_F(AutoControlTest, AReplacementSkillLastsItsTime) {
    StartBattle({.girls = 1, .screen = true});
    const auto own = Auto().girlSkill();
    own->aimCfg->ReplaceSkill = Beam;
    own->aimCfg->ReplaceTime = {40}; // ticks

    Auto().SkillReplace();
    EXPECT_EQ(Auto().girlSkill()->skillId, Beam);
    // 40 ticks of 0.05 s make 2 s, and the automatic cast is allowed 0.1 s before that.
    EXPECT_NEAR(Auto().NextAutoCastTime() - Time::Now(), 1.9f, 0.001f);

    StepSeconds(2.1);
    EXPECT_EQ(Auto().girlSkill(), own);

    std::vector<int> casts;
    Girl()->OnCastSkill.Add([&](int skillId) { casts.push_back(skillId); });
    // The last cast costs energy, so the squad is given enough for it.
    Game::Fight::GetLocalTeam()->CurEnergy = 100;
    own->aimCfg->OverCast = true;
    // 220 ticks make 11 s, so the 12.5 s stepped below include the end of the replacement and the
    // cast that swaps it back.
    own->aimCfg->ReplaceTime = {220}; // outlasts the beam's cool-down of 10 s
    Auto().SkillReplace();
    StepSeconds(12.5, 0.05);
    EXPECT_THAT(casts, testing::Contains(Beam)) << "it is cast when its time is up";
    EXPECT_EQ(Auto().girlSkill(), own);
}

TEST_F(AutoControlTest, CoverCountsOnlyInACapturePointRoom) {
    Start(1);
    const Vec3 behindWall{0, 0, 8};
    const Vec3 inTheOpen{0, 0, -8};
    // The distance is squared to 64. An offset of exactly 8 m still passes, while 8.08 m gives
    // about 65.3 and fails.
    Auto().SetSqrDis(8);
    EXPECT_TRUE(Auto().CanHitTarget(behindWall));
    EXPECT_FALSE(Auto().CanHitTarget(inTheOpen * 1.01f));

    // The wall between z = 4.5 and 5.5 now blocks the shot at z = 8. The same distance to the
    // other side stays free.
    Online::FightConfig::RoomType = Online::emRoomType::TypeTeamOccupy;
    EXPECT_FALSE(Auto().CanHitTarget(behindWall));
    EXPECT_TRUE(Auto().CanHitTarget(inTheOpen));
}

TEST_F(AutoControlTest, AnAssistGirlKeepsUpWithTheNearestMember) {
    Start(2);
    Girl(1)->fightingData->IsAssist = true;
    Girl(1)->fightingData->IsAssistBegin = true;
    // This would make her walk like a leader, if being an assist girl did not come first in
    // UpdateMove.
    Girl(1)->fightingData->ForceAutoFight = true;

    RunActions(R"({"type": "Player_MoveNextPoint", "nextPoint": ["/World/South"]})");
    EXPECT_TRUE(Reaches("South"));
    StepSeconds(2);
    // She may fall back up to 2.5 m before she sets off again, so the limit lies just above that.
    EXPECT_THAT(Position(1), IsNear(Position(), 2.6f));
}
} // namespace
