/*
 * Runs monster actions, given as JSON, in a small battle against one girl, and checks where the
 * monster ends up, what it has cast and in what state its body is left. A case for Try holds a
 * name, the action, the expected outcome, an optional preparation, an optional check and a time in
 * seconds. The outcome "Run" means that the action is still going at that time, so the check can
 * interfere halfway and then ask Outcome() for the end. The expected positions follow from the
 * monster starting at z = 6 and the girl standing at the origin. The CurveCreator tests at the end
 * need no battle.
 */
#include "engine/animation/Animator.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/CharacterMover.h"
#include "engine/scene/Scene.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/fight/moves/CurveCreator.h"
#include "game/utils/Layers.h"
#include "testing/fight/MonsterTest.h"

using namespace Engine;
using Game::CurveCreator;
using testing::ElementsAre;
using testing::IsEmpty;
using Testing::IsNear;
using Testing::StepSeconds;
using Testing::StepUntil;

namespace {
// Skills of the sample.
constexpr int Spit = 2011; // a slow bullet; reach 9 m, cool-down 3 s
constexpr int Ram = 2012;  // a direct hit; reach 6 m

class MoveTest : public Testing::MonsterTest {
  protected:
    // The wall fills x from 11.5 to 12.5 and z from 2 to 10, so it only matters to cases that move
    // the girl to x = 15. The altar has no collider; it is just a named point to aim at.
    void Start() {
        StartBattle(
            {.girls = 1,
             .scenery =
                 R"({"name": "Wall", "position": [12, 1, 6], "scale": [1, 2, 8], "components": [{"type": "BoxCollider"}]},
                                   {"name": "Altar", "position": [-6, 0, 6]})"});
    }

    float DistanceToGirl() const { return Distance(Position(), Girl()->Object()->Position()); }

    void DropTarget() const { monster->SetCurrentTarget(nullptr); }

    // The girl's damage component is passed along with the lock, so a girl must be in the battle.
    void Lock(float seconds) const {
        monster->DamageCom()->DoAddSpecialState(emSpecialState::Lock, seconds, Girl()->DamageCom().get(), 0, false);
    }
};

// A wall without an end parts the monster from the girl; one link leads over it.
TEST_F(MoveTest, LinksAreCrossedToTheEndOrLeftCleanly) {
    // The wall fills z from 2.5 to 3.5 and is 60 m wide, which leaves the link from z = 4.5 to z =
    // 1.5 as the practical way to the girl.
    StartBattle({.girls = 1, .scenery = R"(
      {"name": "Wall", "position": [0, 1, 3], "scale": [60, 2, 1], "components": [{"type": "BoxCollider"}]},
      {"name": "Bridge", "components": [{"type": "NavigationLink", "from": [3, 0, 4.5], "to": [3, 0, 1.5]}]})"});
    // The agent is tested first, so this can be polled while the body has none.
    const auto isCrossing = [&] { return body->navAgent && body->navAgent->IsOnLink(); };
    Try({{"a chase over a link",
          R"({"type": "AI_Move"})",
          "Done",
          {},
          [&] {
              // Below 1.5 the monster has left the far end of the link and gone on walking, not
              // just landed.
              EXPECT_LT(Position().z, 1.5f);
              EXPECT_FALSE(body->IsInSpawnState);
              EXPECT_TRUE(monster->isBeRepeled);
              EXPECT_LT(Angle(body->skeletalModel->LocalRotation(), Rotation::Identity), 1);
          },
          8}});

    // The same chase again, this time cut off in the middle of the link. Leaving the action there
    // must clear the crossing state, and a new run must still reach the girl.
    Spawn();
    monster->SetCurrentTarget(Girl());
    Run(R"({"type": "AI_Move"})");
    // Asserted, because the checks below mean nothing if the monster never gets onto the link.
    ASSERT_TRUE(StepUntil(isCrossing, 5));
    StepSeconds(0.2);
    EXPECT_TRUE(body->IsInSpawnState) << "nothing hits it up there";
    body->SwitchFsmState("Idle");
    Testing::StepFrames(2);
    EXPECT_FALSE(body->IsInSpawnState);
    EXPECT_EQ(Again(8), "Done") << "it gets down again";
}

TEST_F(MoveTest, WalksEndWhereTheyShould) {
    Start();
    const auto staysHome = [&] { EXPECT_THAT(Position(), IsNear(Home, 0.2f)); };
    const std::string chase = R"({"type": "AI_Move"})";

    Try({
        {"a chase",
         chase,
         "Done",
         {},
         [&] {
             EXPECT_LE(monster->GetDistance(Girl()->Object()), monster->AtkRange);
             EXPECT_FALSE(body->animator()->Bool("bMove"));
         }},
        {"a chase round a wall", chase, "Done",
         [] {
             // Puts the wall between the two. Its far face is at x = 12.5, so the check on x
             // proves that the monster has come round it.
             MoveGirl(0, {15, 0, 6});
         },
         [&] { EXPECT_GT(Position().x, 12.5f); }, 10},
        {"a chase without a target", chase, "Done", [&] { DropTarget(); }, staysHome, 0.2f},
        {"a chase under a lock", chase, "Done", [&] { Lock(1); }, staysHome, 0.2f},
        {"to where the target stood",
         R"({"type": "AI_MoveTowards"})",
         "Run",
         {},
         [&] {
             // The girl leaves after 0.1 s of walking. The monster must still end at the origin,
             // where she stood when the action began, and not follow her to x = -9.
             MoveGirl(0, {-9, 0, 0});
             EXPECT_EQ(Outcome(), "Done");
             EXPECT_THAT(Position(), IsNear({0, 0, 0}, 0.7f));
         },
         0.1f},
        {"a patrol",
         R"({"type": "AI_Patrol", "patrolMinRange": 2, "patrolMaxRange": 2})",
         "Done",
         {},
         [&] { EXPECT_NEAR(Distance(Position(), Home), 2, 0.3f); }},
        {"a patrol round the target",
         R"({"type": "AI_Patrol", "patrolMinRange": 3, "patrolMaxRange": 3, "bUseTargetPosition": true})", "Done",
         [] {
             // Equal minimum and maximum ranges leave no play in the radius, so the distance can
             // be checked although the direction is open.
             MoveGirl(0, {0, 0, 1});
         },
         [&] { EXPECT_NEAR(DistanceToGirl(), 3, 0.3f); }},
        {"an escape",
         R"({"type": "AI_Escape", "patrolMinRange": 9.5, "patrolMaxRange": 9.5})",
         "Done",
         {},
         [&] {
             // 9.5 m less a radius of 0.5 m gives 9 m.
             EXPECT_NEAR(DistanceToGirl(), 9, 0.3f) << "the range less its own radius";
             // It has fled on its own side and not past the girl.
             EXPECT_GT(Position().z, 0);
         }},
        {"an escape from nobody", R"({"type": "AI_Escape"})", "Done", [&] { DropTarget(); }, staysHome},
        {"a spin that a lock pauses",
         R"({"type": "AI_Spin", "nMinTime": 3, "nMaxTime": 3, "nMinRadius": 5, "nMaxRadius": 5, "nAngleSpeed": 20, "bClockwise": true})",
         "Run",
         {},
         [&] {
             // At 20 degrees a second, one second on a circle of 5 m gives x = 5 * sin 20, about
             // 1.7.
             EXPECT_GT(Position().x, 1) << "clockwise from the north";
             Lock(0.5f);
             // Looks while the lock of 0.5 s still holds, when the animation must stand still.
             StepSeconds(0.3);
             EXPECT_EQ(body->animator()->Speed(), 0);
             EXPECT_EQ(Outcome(), "Done");
             EXPECT_NEAR(DistanceToGirl(), 5, 0.5f);
             // The full 3 s make 60 degrees, and 5 * sin 60 is about 4.3. If the locked half
             // second counted as spinning time, 50 degrees would give only 3.8 and fail here.
             EXPECT_GT(Position().x, 4);
         },
         1},
        {"hops through a quarter circle and one more",
         R"({"type": "AI_HitAndRun", "minDisFromTheTarget": 6, "distanceRandom": 0, "randomRotate": [-45], "SpeedRate": 2,
             "skillID": 2011, "skillCD": 10, "skillStageInfo": [{}]})",
         "Done",
         {},
         [&] {
             EXPECT_LT(Position().x, -2);
             EXPECT_NEAR(DistanceToGirl(), 6, 0.6f);
             // The action runs with a SpeedRate of 2, which must not outlast it.
             EXPECT_EQ(monster->MoveSpeedRate, 1);
         }},
        {"a curve, shooting on the way",
         R"({"type": "AI_MoveByCurve", "skillID": 2011, "skillCD": 20, "animStandSpeed": 3, "skillStageInfo": [{}]})",
         "Done",
         [&] {
             monster->CustomPath = {Home, {-4, 0, 6}, {-4, 0, 2}};
         },
         [&] {
             EXPECT_THAT(Position(), IsNear({-4, 0, 2}, 0.3f));
             // Asks only that the skill was cast on the way, not how often.
             EXPECT_THAT(casts, testing::Contains(Spit));
         }},
        {"a curve without points", R"({"type": "AI_MoveByCurve"})", "Done", {}, staysHome, 0.1f},
    });
}

// The ledge is 3 m high and ends at z = 4; the link leads from its top down to the ground on the
// girl's side.
TEST_F(MoveTest, AChaseCrossesALinkAndRefusesEffectsMeanwhile) {
    StartBattle({.girls = 1, .scenery = R"(
        {"name": "Ledge", "position": [0, 1.5, 8], "scale": [8, 3, 8], "components": [{"type": "BoxCollider"}]},
        {"name": "Rope", "components": [{"type": "NavigationLink", "from": [0, 3, 5], "to": [0, 0, 2.5]}]})"});
    MoveGirl(0, {0, 0, -4});
    Spawn();
    // Spawning doesn't put the monster on the ledge, so it is moved there before the chase starts.
    body->Object()->SetPosition({0, 3, 8});
    monster->SetCurrentTarget(Girl());
    Run(R"({"type": "AI_Move"})");

    ASSERT_TRUE(StepUntil([&] { return body->IsInSpawnState; }, 3));
    // A stun during the crossing must be refused, not merely delayed: the chase has to finish
    // afterwards as if nothing had happened.
    monster->Stun();
    EXPECT_FALSE(body->IsStun);

    EXPECT_EQ(Outcome(), "Done");
    EXPECT_LT(Position().z, -2);
    EXPECT_FALSE(body->IsInSpawnState);
    EXPECT_EQ(body->skeletalModel->LocalRotation(), Rotation::Identity);
}

TEST_F(MoveTest, CastsPlayTheirStages) {
    Start();
    // Left open on purpose: each case appends its own fields and the closing brace. The two events
    // tell a successful cast from a refused one.
    const std::string cast = R"({"type": "AI_CastSkill", "sureEvent": "Yes", "falseEvent": "No", )";
    const std::string spit = cast + R"("skillID": 2011, )";
    const auto castsNothing = [&] { EXPECT_THAT(casts, IsEmpty()); };

    Try({
        {"one stage, then the cool-down",
         spit + R"("skillStageInfo": [{}]})",
         "Yes",
         {},
         [&] {
             EXPECT_THAT(casts, ElementsAre(Spit));
             // The second run falls into the cool-down of 3 s and is refused; once that has
             // passed, the same action succeeds again.
             EXPECT_EQ(Again(), "No");
             StepSeconds(3);
             EXPECT_EQ(Again(), "Yes");
         }},
        {"the same animation twice",
         spit + R"("skillStageInfo": [{}, {}]})",
         "Yes",
         {},
         [&] { EXPECT_THAT(casts, ElementsAre(Spit, Spit)); }},
        {"without stages at once",
         cast + R"("skillID": 2011})",
         "Yes",
         {},
         [&] { EXPECT_THAT(casts, ElementsAre(Spit)); },
         0.1f},
        {"out of reach", cast + R"("skillID": 2010})", "No", {}, castsNothing},
        {"straight ahead needs no reach", cast + R"("skillID": 2010, "atkObjType": "EASA_FRONT"})", "Yes"},
        {"not during a pause", cast + R"("skillID": 2011})", "No", [&] { monster->OnGamePause({}); }, castsNothing},
        {"at a named point",
         spit + R"("skillStageInfo": [{"destination": "ERS_PassPos", "targetPointName": "Altar"}]})",
         "Yes",
         {},
         [&] {
             EXPECT_THAT(monster->relesedPosition(), IsNear({-6, 0, 6}, 0.01f));
         }},
        {"as a buff",
         cast + R"("skillID": 1100, "atkObjType": "EASA_Self",
                                "skillStageInfo": [{"destination": "ERS_BUFF", "animStateName": "stand", "loops": 0}]})",
         "Yes",
         {},
         [&] { EXPECT_TRUE(monster->HasStateSkill(1100)); }},
        {"walking up meanwhile",
         spit +
             R"("skillStageInfo": [{"animStateName": "charge", "bCanMove": true, "moveStopDistance": 4, "bStopForMoveNear": true}]})",
         "Yes",
         {},
         [&] {
             // A further second shows that the monster keeps the stop distance of 4 m, coming from
             // 6 m, and doesn't creep closer.
             StepSeconds(1);
             EXPECT_NEAR(DistanceToGirl(), 4, 0.3f);
         }},
        {"three times at the girls",
         cast +
             R"("skillID": 2012, "atkObjType": "EASA_PlayerAll", "skillTimes": 3, "minIntervalTime": 1, "maxIntervalTime": 1})",
         "Yes",
         {},
         [&] {
             // The action reports success after the first cast; the other two of the three follow
             // when it has already been left.
             EXPECT_THAT(casts, ElementsAre(Ram));
             monster->RemoveSkillCD(Ram);
             StepSeconds(1.1);
             EXPECT_THAT(casts, ElementsAre(Ram, Ram, Ram));
         }},
    });

    // Announced before the case that provokes it. The action then stays in "Run" instead of
    // leaving through either event.
    Testing::ExpectError("has no state \"dance\"");
    Try({{"a missing animation", spit + R"("skillStageInfo": [{"animStateName": "dance"}]})", "Run", {}, {}, 0.1f}});
}

TEST_F(MoveTest, ChargesSweepsAndJumpsGiveTheBodyBack) {
    // Skill 900 and its bullet serve only the last case, which needs a bullet that stays where the
    // test puts it.
    AddRow("Skill/Bullet.txt",
           {{"Id", "900"}, {"LifeTime", "20"}, {"MoveType", "1"}, {"MoveParams", "0"}, {"BulletEffIndex", "3"}});
    AddRow("Skill/FightSkill.txt",
           {{"SkillId", "900"}, {"ClassName", "Spit"}, {"SkillType", "3"}, {"ChildID", "900"}, {"Relation", "Enemy"}});
    Start();

    // Also left open for further fields. The timed cases cover 3 m in 0.25 s, which is 12 m a
    // second, so they end at z = 3 forwards and z = 9 backwards.
    const std::string charge =
        R"({"type": "AICastSkill_Run", "skillID": 2012, "sureEvent": "Yes", "atkObjType": "EASA_FRONT",
        "skillStageInfo": [{"animStateName": "charge", "bCanMove": true, "moveSpeedPre": 4}])";
    // Sets no falseEvent, since a jump starts no cool-down and would leave through that event if
    // it had one.
    const std::string jump = R"({"type": "AI_JumpSkill", "sureEvent": "Yes", "jumpHeight": 2, "jumpSpeed": 3,
        "skillStageInfo": [{"animStateName": "charge", "bCanMove": true}])";
    // Checks the two things that a MoverLoan changes, the layer and the collider. Every way out of
    // a charge or jump has to restore both.
    const auto isItself = [&] {
        EXPECT_EQ(body->Object()->Layer(), Game::Layers::Monster);
        EXPECT_TRUE(monster->characterController()->IsEnabled());
    };
    // The first check proves that the body really is on loan; without it, the test would also pass
    // if the move had never begun. The hit then forces the monster out of the action.
    const auto interrupt = [&] {
        EXPECT_EQ(body->Object()->Layer(), Game::Layers::PlayerCollider);
        Hit(1, emDamageAnim::Left);
        EXPECT_EQ(StateName(), "Hurt");
        isItself();
    };

    Try({
        {"a charge stops at its first hit",
         charge + "}",
         "Yes",
         {},
         [&] {
             EXPECT_THAT(casts, ElementsAre(Ram));
             // The hit rectangle reaches 1.5 m ahead, so the charge ends before the monster gets
             // to the girl.
             EXPECT_GT(Position().z, 0.5f);
             isItself();
         }},
        {"or passes through",
         charge + R"(, "bCanThought": true, "bIgnoreCol": true})",
         "Yes",
         {},
         [&] { EXPECT_LT(Position().z, -3); }},
        {"or runs for a time",
         charge + R"(, "needMoveTime": 0.25})",
         "Yes",
         {},
         [&] { EXPECT_NEAR(Position().z, 3, 0.3f); }},
        {"or backwards",
         charge + R"(, "needMoveTime": 0.25, "bMoveBack": true})",
         "Yes",
         {},
         [&] { EXPECT_NEAR(Position().z, 9, 0.3f); }},
        {"or up to a wall", charge + "}", "Yes",
         [] {
             MoveGirl(0, {15, 0, 6});
         },
         [&] {
             // The wall's near face is at x = 11.5 and the wall test looks 0.5 m ahead, so it can
             // first strike at x = 11. The girl at x = 15 is beyond the hit rectangle, hence no
             // cast.
             EXPECT_NEAR(Position().x, 11, 0.3f);
             EXPECT_THAT(casts, IsEmpty());
         }},
        {"a charge that is cut off", charge + "}", "Run", {}, interrupt, 0.1f},
        {"a sweep from the right",
         R"({"type": "AI_CastSkill_Rotate", "skillID": 2011, "sureEvent": "Yes", "startAngle": 30, "rotateAngle": 90, "speed": 90,
             "skillStageInfo": [{"bFirstLookTarget": false}]})",
         "Yes",
         {},
         [&] {
             // With bFirstLookTarget off, the sweep counts from the monster's own yaw of 180: it
             // starts at 180 + 30 = 210 and, as the start angle is positive, turns back by 90 to
             // 120.
             EXPECT_NEAR(Yaw(), 120, 1);
             EXPECT_THAT(casts, ElementsAre(Spit));
         }},
        {"no angle, no sweep",
         R"({"type": "AI_CastSkill_Rotate", "skillID": 2011, "falseEvent": "No", "skillStageInfo": [{}]})", "No"},
        {"a jump",
         jump + "}",
         "Run",
         {},
         [&] {
             // Height 2 and the default time of 1 s give a gravity of 2 * 8 = 16 and a take-off
             // speed of sqrt(2 * 2 * 16) = 8. After 0.5 s that is 8 * 0.5 - 16 * 0.25 / 2 = 2 m,
             // the top of the jump.
             EXPECT_NEAR(Position().y, 2, 0.2f);
             EXPECT_EQ(Outcome(), "Yes");
             // One second at 3 m a second along the ground leads from z = 6 to z = 3.
             EXPECT_THAT(Position(), IsNear({0, 0, 3}, 0.3f));
             isItself();
         },
         0.5f},
        {"a jump that is cut off", jump + "}", "Run", {}, interrupt, 0.1f},
        {"a jump that is left before its take-off",
         jump + R"(, "delayJumpTime": 0.5})",
         "Run",
         {},
         [&] {
             // The body is lent only at the take-off, so nothing may have changed yet.
             body->SwitchFsmState("Idle");
             isItself();
             // Two waits of 0.4 s would exceed the delay of 0.5 s if they added up, and the
             // monster would be in the air by now.
             EXPECT_EQ(Again(0.4f), "Run");
             EXPECT_THAT(Position(), IsNear(Home, 0.01f)) << "the wait starts over";
         },
         0.4f},
        {"fetching its bullet",
         R"({"type": "AI_MoveToSkillPoint", "skillID": 2011, "pointSkillID": 900, "pickupSkillState": 1, "sureEvent": "Yes",
             "skillStageInfo": [{"animStateName": "stand", "loops": 9, "bCanMove": true, "bStopForMoveNear": true}]})",
         "Yes",
         [&] {
             monster->CastAt(900, Girl());
             // Gives the skill time to put its bullet out, because the next line uses the result
             // of FindBullet without a test.
             StepSeconds(0.1);
             Game::SchoolBulletBase::FindBullet(monster, 900)->Object()->SetPosition({-5, 0.5f, 6});
         },
         [&] {
             // The stop distance of 1.5 m is measured in space and the bullet lies 0.5 m up, so
             // about 1.41 m remain along the ground: -5 + 1.41 is about -3.6.
             EXPECT_NEAR(Position().x, -3.6f, 0.3f);
             // The bullet is removed by a request when stage 0 ends, as pickupSkillState is 1; the
             // steps let that request take effect.
             StepSeconds(0.2);
             EXPECT_FALSE(Game::SchoolBulletBase::FindBullet(monster, 900));
         }},
    });
}

TEST(CurveCreator, ClicksEditTheCanvas) {
    struct Click {
        const char* name;
        int mode;
        Vec2 at; // from the canvas's middle
        std::vector<Vec2> result;
    };

    const std::vector<Vec2> drawn{{0, 0}, {100, 100}, {200, 0}};
    // The click at (160, 60) is about 14 units off the second segment, so it goes between that
    // segment's ends. Seen from (100, 240), the nearest spot on either line lies outside its
    // segment, so nothing is inserted. The clicks for removing and moving are also about 14 units
    // from their point.
    const Click clicks[] = {
        {"append", CurveCreator::Append, {5, 5}, {{0, 0}, {100, 100}, {200, 0}, {5, 5}}},
        {"insert", CurveCreator::Insert, {160, 60}, {{0, 0}, {100, 100}, {160, 60}, {200, 0}}},
        {"insert beyond all ends", CurveCreator::Insert, {100, 240}, drawn},
        {"remove", CurveCreator::Remove, {90, 90}, {{0, 0}, {200, 0}}},
        {"move", CurveCreator::Move, {190, 10}, {{0, 0}, {100, 100}, {190, 10}}},
    };

    const auto curve = Scene::New("Curve")->Add<CurveCreator>();
    curve->points = drawn;
    // Each click starts from the same drawing, because InsertTempPoint returns the edited list and
    // leaves the points alone.
    for (const Click& click : clicks) {
        curve->EditorMode = click.mode;
        // The canvas's middle is at (250, 250), while the points are counted from that middle.
        EXPECT_EQ(curve->InsertTempPoint(250 + click.at.x, 250 + click.at.y), click.result) << click.name;
    }
    EXPECT_EQ(curve->points, drawn) << "previews keep nothing";
}

TEST(CurveCreator, WorldPointsAreFixedAtTheFirstRequest) {
    const auto curve = Scene::New("Curve")->Add<CurveCreator>();
    curve->Object()->SetPosition({1, 0, 1});
    curve->points = {{100, -40}, {100, 60}};
    // This is the first request, so the position and the points have to be set before it.
    curve->UpdateLength();

    EXPECT_FLOAT_EQ(curve->Length, 5);
    // One canvas unit is 0.05 m: (100, -40) becomes (5, -2), and the object's position of (1, 1)
    // moves it to (6, -1). The 100 units between the points give the length of 5.
    EXPECT_THAT(curve->TransStart()->Position(), IsNear({6, 0, -1}, 0.001f));
    curve->points.clear();
    // Still two world points, although the drawing is now empty.
    EXPECT_THAT(curve->Points3(), testing::SizeIs(2));
}
} // namespace
