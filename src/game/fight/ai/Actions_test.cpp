/*
 * Runs single actions or short lists of them on a living sample monster, and checks the event they
 * leave their state with and what they change in the world. A case given to Try holds a name, the
 * actions as JSON and the expected outcome, then optionally a setup, a later check and the time to
 * run. "Run" means that the state is still open, "Done" that the actions finished without choosing
 * an event. Later checks may go on with the same monster through Outcome, Again or Run. The order
 * of cases matters where one looks for leftovers of those before it.
 */
#include "engine/animation/Animator.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/CharacterMover.h"
#include "engine/scene/Scene.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/bullets/SchoolLightning.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/drops/DropObject.h"
#include "game/fight/level/GameMode.h"
#include "game/online/FightConfig.h"
#include "testing/fight/MonsterTest.h"

using namespace Engine;
using Testing::IsNear;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
constexpr int Enraged = 1100; // a buff of the sample
constexpr int Guarded = 1102;
constexpr int Spit = 2011; // a slow bullet with a reach of 9 m

class ActionTest : public Testing::MonsterTest {
  protected:
    void Start() {
        // The posts share a tag while the altar has one to itself, so a search by tag can meet one
        // match or several. The altar lies 6 m from Home along +x, which later cases use for turns
        // to 90 degrees, lines and circles.
        StartBattle({.girls = 1,
                     .scenery = R"({"name": "Altar", "tag": "Goal", "position": [6, 0, 6]},
                                   {"name": "Left", "tag": "Post", "position": [-9, 0, 0]},
                                   {"name": "Right", "tag": "Post", "position": [9, 0, 0]})",
                     .machine = R"({"states": [{"name": "Idle"}]})"});
    }
};

TEST_F(ActionTest, ConditionsAnswerOnce) {
    Start();
    const auto enrage = [&] { monster->AddSkillState(Enraged, 1); };
    const auto dropTarget = [&] { monster->SetCurrentTarget(nullptr); };
    const auto kill = [&] { monster->AddHPByPer(-100); };
    const std::string around = R"({"type": "AI_CheckArroundChar", "trueEvent": "Yes", "falseEvent": "No", )";
    const std::string buff = R"({"type": "AI_Condition_CheckBuff", "buffid": 1100, "pass": "Yes", "nopass": "No", )";
    const std::string health = R"({"type": "AI_Condition_CheckHealth", "success": "Yes", "failure": "No", )";
    const std::string range = R"({"type": "AI_IsInRange", "sureEvent": "Yes", "noneEvent": "No")";
    const std::string valid = R"({"type": "AI_IsTargetValid", "YesEvent": "Yes", "NoEvent": "No"})";
    const std::string dead = R"({"type": "AI_IsDead", "success": "Yes", "failure": "No"})";

    // In the cases about stacks, the number of stacks is the index into layerEvents. One stack
    // picks entry 1, which is "Yes" in a list of two; in a list of one there is no such entry, so
    // no event is sent and the state ends as "Done".
    Try({
        {"a girl is around", around + R"("camp": "ECP_Player", "checkRange": 7})", "Yes"},
        {"it is not around itself", around + R"("camp": "ECP_Enemy"})", "No"},
        {"it waits for a girl",
         around + R"("camp": "ECP_Player", "bEveryFrame": true, "bCheckEnemyIn": true})",
         "Run",
         {},
         [&] {
             // The girl starts outside the default range, so the action must stay open for 0.2 s.
             // At 1.5 m from Home she must end it.
             MoveGirl(0, Home + Vec3{1.5f, 0, 0});
             EXPECT_EQ(Outcome(), "Yes");
         },
         0.2f},
        {"a buff exists", buff + R"("checkWay": "Exist"})", "Yes", enrage},
        {"a buff of the last life doesn't", buff + R"("checkWay": "NoExist"})", "Yes"},
        {"one stack is not more than one", buff + R"("checkWay": "LayerGT"})", "No", enrage},
        {"stacks choose the event", buff + R"("checkWay": "Layer", "layerEvents": ["No", "Yes"]})", "Yes", enrage},
        {"too many stacks choose none", buff + R"("checkWay": "Layer", "layerEvents": ["No"]})", "Done", enrage},
        {"health in a range", health + R"("checkWay": "Range", "ranges": [{"bellow": 0.2, "up": 0.5}]})", "Yes",
         [&] { Hit(500); }},
        {"health has fallen since it was saved",
         R"({"type": "AI_SaveHealth"})",
         "Done",
         {},
         [&] {
             // The health was saved before this hit, and the loss of 250 must be enough for a
             // reducePer of 0.2. Run starts new actions on the same monster, so the saved value
             // has to outlast the state that saved it.
             Hit(250);
             Run(health + R"("reducePer": 0.2})");
             EXPECT_EQ(Outcome(), "Yes");
         }},
        {"an interval starts over",
         R"({"type": "AI_CheckTime", "everyXSeconds": 1, "success": "Yes", "failure": "No"})", "Yes",
         [] { StepSeconds(1); },
         [&] {
             EXPECT_EQ(Again(), "No");
             StepSeconds(1.1);
             EXPECT_EQ(Again(), "Yes");
         }},
        {"a share of a time",
         R"({"type": "AI_RevertBornTime"}, {"type": "AI_CheckTime", "checkWay": "PreSeconds", "maxTime": 1,
             "everyPreSeconds": 0.5, "success": "Yes", "failure": "No"})",
         "No"},
        {"two entries, and two more in the next life",
         R"({"type": "AI_CheckExecutionTimes", "times": 2, "yes": "Yes", "no": "No"})",
         "Yes",
         {},
         [&] {
             // The case's own run was the first of the two entries, so this is the second and the
             // next one, the third, is refused. Destroying the body and spawning it again must set
             // the count back to zero.
             EXPECT_EQ(Again(), "Yes");
             EXPECT_EQ(Again(), "No");
             body->DestroySelf();
             Spawn();
             EXPECT_EQ(Again(), "Yes");
         }},
        {"another machine's state",
         R"({"type": "AI_CheckInState", "StateName": ["Watching"], "yse": "Yes", "no": "No"})", "Yes"},
        {"it is no pet",
         R"({"type": "AI_CheckPetSkillUnlock", "skillId": 2010, "trueEvent": "Yes", "falseEvent": "No"})", "No"},
        {"it is passive", R"({"type": "AI_CheckStart", "isTrue": "Yes", "isFalse": "No"})", "No",
         [&] { monster->IsActiveAttack = false; }},
        {"the saved state chooses",
         R"({"type": "AI_SaveState", "saveState": "FSM_State_2"}, {"type": "AI_CheckState", "sendEvent": ["No", "Yes"]})",
         "Yes"},
        {"the next life has saved none", R"({"type": "AI_CheckState", "sendEvent": ["No", "Yes"]})", "No"},
        {"an enemy has a buff", R"({"type": "AI_HasStateSkill", "skillId": 1102, "yesEvent": "Yes", "noEvent": "No"})",
         "Yes", [] { Girl()->AddSkillState(Guarded, 1); }},
        {"it is not broken", R"({"type": "AI_IsBreak", "everyFrame": true, "failure": "No"})", "No"},
        {"it waits for a break",
         R"({"type": "AI_IsBreak", "everyFrame": true, "success": "Yes"})",
         "Run",
         {},
         {},
         0.2f},
        {"it is born", R"({"type": "AI_IsCanExecuteLogic", "sureEvent": "Yes", "falseEvent": "No"})", "Yes"},
        {"alive", dead, "No"},
        {"dead", dead, "Yes", kill},
        {"no suicide", R"({"type": "AI_IsSuicide", "sureEvent": "Yes", "falseEvent": "No"})", "No"},
        {"out of attack range", range + "}", "No"},
        {"within a skill's reach", range + R"(, "skillIndex": 2011})", "Yes"},
        {"beyond sight is not worth walking", range + "}", "Yes",
         [] {
             // This is 26 m from Home. The same action says "No" while the girl is at her usual
             // place, but beyond sight the answer must turn to "Yes".
             MoveGirl(0, {0, 0, -20});
         }},
        {"a valid target", valid, "Yes"},
        {"no target", valid, "No", dropTarget},
        {"the dead say no", valid, "No", kill},
        {"the set flag chooses",
         R"({"type": "AI_SendEventByAnimBool", "AnimBoolName": ["bDeath", "bMove"], "events": ["No", "Yes"]})", "Yes",
         [&] { body->SetBool("bMove", true); }},
        {"its kind is there", R"({"type": "AI_SelectMonsterForID", "TemplateID": 900, "yesEvent": "Yes"})", "Yes"},
        {"another kind is not", R"({"type": "AI_SelectMonsterForID", "TemplateID": 103, "noEvent": "No"})", "No"},
        {"counting by batch",
         R"({"type": "AI_CountByRange", "Range": 5, "eCharacterCamp": "ECP_Enemy", "BatchID": ["pair"], "Count": {"variable": "count"}})",
         "Done",
         [] {
             for (const Vec3 place : {Vec3{2, 0, 6}, Vec3{-2, 0, 6}, Vec3{20, 0, 6}}) SpawnDummy(101, place, "pair");
         },
         [&] {
             EXPECT_EQ(body->mainPms->Get("count").As<int>(), 2);
             body->DestroySelf();
             EXPECT_EQ(body->mainPms->Get("count").As<int>(), 0) << "the next life starts from the graph's value";
         }},
    });
}

TEST_F(ActionTest, SettersChangeOneThingForOneLife) {
    Start();
    const auto mover = [&] { return monster->characterController(); };

    Try({
        {"a timed buff",
         R"({"type": "AI_AddOrRemoveInvincible", "InvincibleSkill": 1100, "isAdd": true, "time": 1})",
         "Done",
         {},
         [&] {
             // Runs the action a second time, which must not take the buff off: it is still there
             // now, and gone 1 s after the renewal.
             Again();
             EXPECT_TRUE(monster->HasStateSkill(Enraged)) << "adding it again renews it";
             StepSeconds(1);
             EXPECT_FALSE(monster->HasStateSkill(Enraged));
         }},
        {"a buff",
         R"({"type": "AI_AddOrRemoveSkill", "SkillID": 1102, "isAddSkill": true})",
         "Done",
         {},
         [&] { EXPECT_TRUE(monster->HasStateSkill(Guarded)); }},
        {"the attribute",
         R"({"type": "AI_SetAttributeType", "attributeType": "Ghost"})",
         "Done",
         {},
         [&] { EXPECT_EQ(monster->DamageCom()->myAttributeType, emAttributeType::Ghost); }},
        {"the birth place", R"({"type": "AI_SetBirthPosition"})", "Done",
         [&] {
             body->Object()->SetPosition({3, 0, 3});
         },
         [&] {
             EXPECT_THAT(body->BirthPosition, IsNear({3, 0, 3}, 0.01f));
         }},
        {"the speed",
         R"({"type": "AI_SetMoveSpeed", "moveSpeedRate": 0.5})",
         "Done",
         {},
         [&] { EXPECT_FLOAT_EQ(monster->MoveVelocity(), 1.5f); }},
        {"stance and stillness",
         R"({"type": "AI_SetStateIndex", "stateIndex": 1}, {"type": "AI_KeepStatic"})",
         "Run",
         {},
         [&] {
             EXPECT_EQ(body->StateIndex, 1);
             // From (0, 0, 6) this point lies at 90 degrees, and an instant look would turn there
             // at once. The heading must stay at 180, which shows that AI_KeepStatic holds while
             // its state is open.
             body->LookAtPosition({9, 0, 6}, /*bMoment=*/true);
             EXPECT_EQ(Yaw(), 180);
         },
         0.1f},
        {"the other machine",
         R"({"type": "AI_SetGraphworkEnabled", "GraphworkIndex": 1})",
         "Done",
         {},
         [&] { EXPECT_FALSE(body->Machines()[1]->IsEnabled()); }},
        {"the obstacle", R"({"type": "AI_Hinder"})", "Done", {}, [&] { EXPECT_TRUE(body->navObstacle->IsEnabled()); }},
        {"passing through the girl",
         R"({"type": "AI_IgnoreCollision", "isIgnore": true})",
         "Done",
         {},
         [&] {
             // Starting at z = 6, a free move of 8 m ends at -2, past the girl. The last case of
             // this table repeats the move without the action and expects her to stop it.
             mover()->Move({0, 0, -8});
             EXPECT_NEAR(Position().z, -2, 0.01f);
         }},
        {"the collider",
         R"({"type": "AI_SetCollider", "canColliderEnable": false})",
         "Done",
         {},
         [&] { EXPECT_FALSE(mover()->IsEnabled()); }},
        {"the marker",
         R"({"type": "AI_HideShowAim", "isHide": true})",
         "Done",
         {},
         [&] { EXPECT_TRUE(monster->isHideAim); }},
        {"parts, after a delay",
         R"({"type": "AI_SetGameObjectActive", "names": ["Lamp", "Lid", "Missing"], "bActive": false, "delayTime": 0.5})",
         "Run",
         {},
         [&] {
             // At 0.4 s of a delay of 0.5 s the lamp is still shown. Lamp hangs on the object and
             // Lid inside the model, so the names must be searched for in both places.
             EXPECT_TRUE(body->Object()->Child("Lamp")->IsActive());
             EXPECT_EQ(Outcome(), "Done");
             EXPECT_FALSE(body->skeletalModel->Child("Body/Lid")->IsActive());
         },
         0.4f},
        {"another model",
         R"({"type": "AI_ChangeSkeletalMesh", "newMeshPath": "Monster/Models/Vendor", "oldMeshName": "Spitter",
             "isResetColSize": true, "Center": [0, 1.5, 0], "Radius": 1, "Height": 3})",
         "Done",
         {},
         [&] {
             EXPECT_EQ(body->animator()->Controller()->Name(), "Boss");
             EXPECT_EQ(monster->GetSpawnBulletTransform(0), body->skeletalModel->Child("Muzzle"));
             EXPECT_EQ(monster->CollideRadius, 1);
         }},
        {"a drop",
         R"({"type": "AI_DropItem", "itemId": 3, "count": 1})",
         "Done",
         {},
         [] { EXPECT_EQ(Game::DropObject::InsDic.size(), 1u); }},
        {"a bullet", R"({"type": "AI_EndBullet", "endSkills": "7,2011"})", "Done",
         [&] {
             // The bullet must be seen in flight first; otherwise the later check would also pass
             // if no shot had been fired. Skill 2011 is the second entry of endSkills, so reading
             // only the first would not do.
             monster->CastAt(Spit, Girl());
             StepFrames(2);
             ASSERT_TRUE(Game::SchoolBulletBase::FindBullet(monster, Spit));
         },
         [&] {
             StepSeconds(0.2);
             EXPECT_FALSE(Game::SchoolBulletBase::FindBullet(monster, Spit));
         }},
        {"nothing of all this is left",
         "",
         "Done",
         {},
         [&] {
             // This case runs no action at all. It comes last so that anything the cases above
             // changed and a new life failed to restore shows up here: the speed is 3 again after
             // the rate of 0.5 made it 1.5, and the radius 0.5 after the other model's 1.
             EXPECT_EQ(monster->MoveVelocity(), 3);
             EXPECT_EQ(monster->CollideRadius, 0.5f);
             EXPECT_EQ(body->StateIndex, 0);
             EXPECT_FALSE(body->stillStatic || monster->isIgnoreCol || monster->isHideAim ||
                          body->navObstacle->IsEnabled());
             EXPECT_TRUE(body->Machines()[1]->IsEnabled());
             EXPECT_TRUE(body->Object()->Child("Lamp")->IsActive());
             EXPECT_TRUE(body->skeletalModel->Child("Body/Lid")->IsActive());
             mover()->Move({0, 0, -8});
             EXPECT_GT(Position().z, 0) << "the girl is in its way again";
         }},
    });
}

TEST_F(ActionTest, TargetsAreChosen) {
    Start();
    const auto friendOfBatch = SpawnDummy(101, {5, 0, 0}, "friends");
    const auto dropTarget = [&] { monster->SetCurrentTarget(nullptr); };
    const auto targets = [&](std::string name) {
        return [=, this] { EXPECT_EQ(monster->currentTarget(), Find(name)); };
    };
    const std::string tagged = R"({"type": "AI_FindTargetWithTag", "sureEvent": "Yes", "falseEvent": "No", )";

    Try({
        {"a girl, for five searches", R"({"type": "AI_FindTarget", "champ": "ECP_Player"})", "Run", dropTarget,
         [&] {
             EXPECT_EQ(monster->currentTargetBC(), Girl());
             EXPECT_EQ(Outcome(0.2f), "Done");
         },
         0.44f},
        {"by default another monster",
         R"({"type": "AI_FindTarget", "searchInternal": 0, "isForceChangeTarget": true})",
         "Done",
         {},
         [&] { EXPECT_EQ(monster->currentTargetBC(), friendOfBatch); },
         0.1f},
        {"the only one of a tag", tagged + R"("tag": "Goal"})", "Yes", {}, targets("Altar")},
        {"one of several by name", tagged + R"("tag": "Post", "targetName": "Right"})", "Yes", {}, targets("Right")},
        {"none of several without a name", tagged + R"("tag": "Post"})", "No"},
        {"by batch",
         R"({"type": "AI_FindTargetByBatchId", "BatchId": "friends"})",
         "Done",
         {},
         [&] { EXPECT_EQ(monster->currentTargetBC(), friendOfBatch); }},
        {"facing as the batch does",
         R"({"type": "AI_LookTargetByBatchID", "BatchID": "friends"})",
         "Done",
         {},
         [&] {
             // The heading is that of the batch, not the way towards it: from Home the dummy at
             // (5, 0, 0) lies at about 140 degrees, yet 270 is expected. The extra 0.3 s lets the
             // turn finish.
             StepSeconds(0.3);
             EXPECT_NEAR(Yaw(), 270, 0.1f);
         }},
        {"none", R"({"type": "AI_ClearTarget"})", "Done", {}, [&] { EXPECT_FALSE(monster->currentTarget()); }},
        {"no drops, no seek", R"({"type": "AI_FindMonsterItem", "searchItemID": 3, "speedRate": 2})", "Done",
         dropTarget, [&] { EXPECT_EQ(monster->MoveSpeedRate, 1); }},
        {"the nearest drop", R"({"type": "AI_FindMonsterItem", "searchItemID": 3, "speedRate": 2})", "Run",
         [&] {
             dropTarget();
             // The farther drop is made first, so an action that simply took the first one would
             // fail the check for x = 9.
             for (const float x : {12.0f, 9.0f}) Game::DropMgr::Drop({x, 0, 9}, 3, 1, /*useOffset=*/false);
         },
         [&] {
             ASSERT_TRUE(monster->currentTarget());
             EXPECT_NEAR(monster->currentTarget()->Position().x, 9, 1);
             EXPECT_EQ(monster->MoveSpeedRate, 2);

             // With the drops gone there is nothing left to fetch. The action must end by itself
             // and give back what it had changed: the doubled speed and the permission to pick
             // things up.
             Game::DropObject::FreeAll();
             EXPECT_EQ(Outcome(), "Done");
             EXPECT_EQ(monster->MoveSpeedRate, 1);
             EXPECT_FALSE(monster->DamageCom()->canPick);
         },
         0.5f},
    });
}

TEST_F(ActionTest, ScriptedMotionsEndWhereTheyShould) {
    Start();
    const auto point = Scene::New("Point", Game::GameMode::instance->gameFsm[0]->Object());
    point->SetPosition({-4, 0, 2});
    point->SetAngles({0, 45, 0});

    const auto faces = [&](float yaw, float margin = 1) { return [=, this] { EXPECT_NEAR(Yaw(), yaw, margin); }; };
    const auto standsAt = [&](Vec3 place) { return [=, this] { EXPECT_THAT(Position(), IsNear(place, 0.2f)); }; };
    const std::string lookAtTarget = R"({"type": "AI_RotateLookatTarget", "yesEvent": "Yes", "noEvent": "No", )";
    const auto girlAside = [] { MoveGirl(0, {6, 0, 6}); };
    // Announced beforehand, because the last case names a point that doesn't exist. The action
    // must still finish then, with the monster left at Home.
    Testing::ExpectError("the level has no point \"Nowhere\"");

    // The monster starts at a heading of 180. A turn of -90 at 180 degrees a second takes 0.5 s,
    // so that case runs for 0.6 s and expects 90. The timed line stops its radius of 2 short of
    // the altar at x = 6, hence x = 4.
    Try({
        {"a quarter turn left",
         R"({"type": "AI_CustomRotate", "rotateAngle": -90, "speed": 180})",
         "Done",
         {},
         faces(90),
         0.6f},
        {"at once", R"({"type": "AI_CustomRotate", "rotateAngle": 90, "moment": true})", "Done", {}, faces(270), 0.1f},
        {"to a point at once", R"({"type": "AI_LookAtPiont", "piontName": "Altar"})", "Done", {}, faces(90), 0.1f},
        {"to a point smoothly",
         R"({"type": "AI_LookAtPiont", "piontName": "Altar", "rotateSpeed": 8})",
         "Done",
         {},
         faces(90)},
        {"to the target", lookAtTarget + R"("rotateSpeed": 5})", "Yes", girlAside, faces(90, 10)},
        {"too slowly", lookAtTarget + R"("rotateLimitTime": 0.2})", "No", girlAside},
        {"a timed line",
         R"({"type": "AI_MoveByCustom", "point": {"path": "Altar"}, "radius": 2, "UseTime": true, "MoveTime": 0.5})",
         "Done",
         {},
         standsAt({4, 0, 6}),
         0.6f},
        {"a line that takes no time",
         R"({"type": "AI_MoveByCustom", "point": {"monsterId": 900}, "UseTime": true})",
         "Done",
         {},
         standsAt(Home),
         0.1f},
        {"a circle round a monster that is removed alive",
         R"({"type": "AI_MoveByCustom", "moveType": "Circle", "axisRotate": "y", "point": {"monsterId": 101}, "radius": 3})",
         "Run",
         [] {
             SpawnDummy(101, {0, 0, 9});
         },
         [&] {
             // DestroySelf takes the centre of the circle away without killing it, so watching for
             // a death isn't enough: the action must notice that the monster is gone.
             Game::DamageCompentList::Instance().FindByMonsterId(101)->Controller->baseCharacter()->DestroySelf();
             EXPECT_EQ(Outcome(0.2f), "Done");
             EXPECT_THAT(Position(), IsNear(Home, 0.2f));
         },
         0.1f},
        {"half a circle, then the rest",
         R"({"type": "AI_MoveByCustom", "moveType": "Circle", "axisRotate": "y", "point": {"path": "Altar"}, "radius": 6, "speed": 180})",
         "Run",
         {},
         [&] {
             // At 180 degrees a second, one second is half a turn: from (0, 0, 6) around the altar
             // at (6, 0, 6) to the far side at x = 12. The other half takes one more second,
             // within the 1.1 s allowed.
             EXPECT_THAT(Position(), IsNear({12, 0, 6}, 0.5f));
             EXPECT_EQ(Outcome(1.1f), "Done");
         },
         1},
        {"a blink between two animations",
         R"({"type": "AI_Blink", "aimName": "Point", "beforeStateName": "crouch", "afterStateName": "hurt", "aimEffPath": "Particle/Birth"})",
         "Run",
         {},
         [&] {
             // After 0.5 s the first animation still holds the monster in place. The move to the
             // point comes later and takes over the point's heading of 45 degrees as well.
             EXPECT_THAT(Position(), IsNear(Home, 0.01f));
             EXPECT_EQ(Outcome(), "Done");
             EXPECT_THAT(Position(), IsNear({-4, 0, 2}, 0.01f));
             EXPECT_NEAR(Yaw(), 45, 0.1f);
         },
         0.5f},
        {"a blink to nowhere", R"({"type": "AI_Blink", "aimName": "Nowhere"})", "Done", {}, standsAt(Home)},
    });
}

TEST_F(ActionTest, HoldersKeepTheirStateOpen) {
    Start();
    Try({
        {"thinking", R"({"type": "AI_Think"})", "Run", {}, {}, 0.3f},
        {"markers", R"({"type": "AI_Sync"}, {"type": "AI_OnlineSync"}, {"type": "AI_WaitBreak"})", "Done"},
        {"a chase ends when the skill reaches",
         R"({"type": "AI_Move"}, {"type": "AI_ExecutableSkill", "ckeckSkillId": 2011, "yesEvent": "Yes"})", "Yes",
         [] {
             MoveGirl(0, {0, 0, -6});
         },
         [&] {
             // At its speed of 3 m/s, a monster that kept walking would come 1.5 m nearer in this
             // half second. A distance still close to 8.8 m shows that leaving the state stopped
             // it.
             StepSeconds(0.5);
             EXPECT_NEAR(monster->GetDistance(Girl()->Object()), 8.8f, 0.3f);
         }},
        {"an animation",
         R"({"type": "AI_PlayAnimation", "animState": "crouch", "lastLoopTime": 1})",
         "Run",
         {},
         [&] { EXPECT_EQ(Outcome(0.2f), "Done"); },
         0.6f},
        {"a held pose",
         R"({"type": "AI_PlayAnimation", "animState": "crouch", "lastLoopTime": 1, "bStayInFrame": true,
             "bPlayToSomeFrame": true, "StayInFrameNormalizedTime": 0.5})",
         "Run",
         {},
         [&] {
             // Without the hold the same animation is over within 0.8 s, as the case above shows;
             // here it is still at its middle after 1 s. Leaving the state must set the speed back
             // to 1, or later animations would inherit the changed one.
             EXPECT_NEAR(body->animator()->Current().share, 0.5f, 0.05f);
             body->SwitchFsmState("Idle");
             EXPECT_EQ(body->animator()->Speed(), 1);
         },
         1},
        {"a beam",
         R"({"type": "AI_InFraredRay", "startPointName": "Muzzle"})",
         "Run",
         {},
         [&] {
             // The search includes inactive objects, so the beam is found whether or not it is
             // switched on. The reference is kept to check that leaving the state clears its end
             // point.
             const auto beam = body->Object()->Below<Game::SchoolLightning>(Include::Inactive);
             ASSERT_TRUE(beam->pEnd);
             EXPECT_THAT(*beam->pEnd, IsNear({0, 0.7f, 0}, 0.1f));
             body->SwitchFsmState("Idle");
             EXPECT_FALSE(beam->pEnd);
         },
         0.1f},
    });

    Spawn();
    Run(R"({"type": "AI_Suicide"})");
    EXPECT_FALSE(monster->HasDamageCom()) << "it is back in the pool";
    Spawn();
    EXPECT_TRUE(monster->IsAlive());
}

TEST_F(ActionTest, ClientsLeaveDecisionsToTheServer) {
    Start();
    const auto asClient = [] { Online::FightConfig::_isOnline = true; };
    const auto offlineAgain = [&] {
        // The flag is static, so it is cleared before anything is checked; left set, it would make
        // the following cases and tests run as clients.
        Online::FightConfig::_isOnline = false;
        EXPECT_THAT(casts, testing::IsEmpty());
        EXPECT_THAT(Position(), IsNear(Home, 0.01f));
    };

    std::vector<Case> cases;
    // The actions get no fields of their own, since only the first thing they do on entry matters
    // here. With a run time of 0 they must leave through "WaitServer" at once, having neither cast
    // a skill nor moved the monster.
    for (const std::string type :
         {"AI_Sync", "AI_OnlineSync", "AI_Move", "AI_Patrol", "AI_Escape", "AI_Spin", "AI_MoveTowards", "AI_CastSkill",
          "AICastSkill_Run", "AI_CastSkill_Rotate", "AI_JumpSkill", "AI_MoveToSkillPoint", "AI_HitAndRun", "AI_Hurt"})
        cases.push_back({type, R"({"type": ")" + type + R"("})", "WaitServer", asClient, offlineAgain, 0});
    Try(cases);
}

TEST_F(ActionTest, ActionsOnAnObjectThatIsNoMonsterJustFinish) {
    Start();
    // This object has no controller and character to find, so OnEnter takes the path of
    // EnterWithoutMonster. All six actions must finish there for the machine to reach "Done"; a
    // single one that stayed open would hold it back.
    const auto machine = RunActions(R"({"type": "AI_Birth"}, {"type": "AI_Move"}, {"type": "AI_CastSkill"},
                                       {"type": "AI_SetCollider"}, {"type": "AI_Hurt"}, {"type": "AI_Suicide"})");
    StepFrames(2);
    EXPECT_EQ(machine->ActiveName(), "Done");
}
} // namespace
