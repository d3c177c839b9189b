/*
 * Tests the scripted actions of a level by running them in small state machines inside a battle. A
 * test starts a battle with some scenery, gives the actions as JSON, steps the game time, and then
 * looks at the state reached and at the marks left in the world. In machines made by RunActions,
 * "Run" means that the actions are still at work and "Done" that they have finished, while "Yes"
 * and "No" are reached by events of the same name. Objectives builds on LevelActions and records
 * the goal texts that are shown.
 */
#include "core/events/GameEvent.h"
#include "engine/animation/Animator.h"
#include "engine/machine/StateMachine.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneLight.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "game/account/Player.h"
#include "game/assets/AssetsUnload.h"
#include "game/assets/Loaders.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SkillRecords.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/drops/DropObject.h"
#include "game/fight/drops/DropOthers.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/MultiGirlMissionManager.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/script/EventMatch.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/modes/UI_MonsterDetailNew.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/RoomAISync.h"
#include "game/ui/widgets/bars/UI_CustomTextureButton.h"
#include "game/utils/Utils.h"
#include "testing/Near.h"
#include "testing/fight/BattleTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;
using testing::ElementsAre, testing::IsEmpty, testing::SizeIs, testing::UnorderedElementsAre;

namespace {
constexpr int Slime = 101;
constexpr int Spitter = 102;
constexpr int Crate = 120;
constexpr int Enraged = 1100; // a buff

// The actions find these objects by paths such as "/World/Points/C". The three points differ only
// in x, so a birth place can be told by its x alone.
constexpr const char* Scenery = R"(
  {"name": "Points", "children": [{"name": "A", "position": [-8, 0, 20]}, {"name": "B", "position": [0, 0, 20]},
                                  {"name": "C", "position": [8, 0, 20]}]},
  {"name": "Mark", "position": [10, 0, -10], "angles": [0, 90, 0]},
  {"name": "Lookout", "position": [0, 20, 0]},
  {"name": "Belt", "components": [{"type": "MeshRenderer", "sharedMaterial": "Materials/Belt"}]})";
// The position of the object "Mark" above; the two must change together.
constexpr Vec3 Mark{10, 0, -10};

struct LevelActions : BattleTest {
    void Start(int girls = 1, bool screen = false) {
        StartBattle({.girls = girls, .screen = screen, .scenery = Scenery});
    }

    // The tests use the empty default for the monsters of every batch: with one in "a" and one in
    // "b" they expect 2.
    static std::vector<Ref<SchoolAIController>> Monsters(std::string_view batch = "") {
        std::vector<Ref<SchoolAIController>> monsters;
        DamageCompentList::Instance().GetControllerByBatchID(monsters, batch);
        return monsters;
    }

    // Reads the place of birth and not the present position, so a monster that has walked since
    // does not matter. The order is that of the controller list, on which the test of the birth
    // order relies.
    static std::vector<float> BirthPlaces() {
        std::vector<float> xs;
        for (const auto& monster : Monsters()) xs.push_back(monster->character()->BirthPosition.x);
        return xs;
    }

    // Game time goes on while this waits, so calls add up. Several tests use that to fence in a
    // moment: not within 0.4 seconds, but within 0.3 more.
    static bool Reaches(const Ref<StateMachine>& machine, std::string_view state, double seconds = 5) {
        return StepUntil([&] { return machine->ActiveName() == state; }, seconds);
    }

    static void Kill(const Ref<SchoolAIController>& monster) {
        // Nine times the full hit points make one blow enough, even if a part of the damage is
        // taken off.
        monster->DamageCom()->DoTakeDamage(Girl()->DamageCom().get(), 1001, emAtcResult{}, monster->MaxHitPoint() * 9);
    }

    // Monsters that stay where they are born.
    static std::string Spawn(std::string_view fields, int monster = Slime) {
        // Doubled braces come out as single ones. `fields` stands last in the object after a
        // comma, so it must hold at least one member and must not end with a comma.
        return Text::Format(R"({{"type": "Game_SpawnEnemy", "bornPostions": "/World/Points", "enemyParams":
                                {{"enemyID": {0}, "IsBornedStartAi": false}}, {1}}})",
                            monster, fields);
    }
};

// ---- Spawning

TEST_F(LevelActions, AWaveUsesItsPointsInOrderOneAtATime) {
    Start();
    const auto machine =
        RunActions(Spawn(R"("BatchID": "wave", "EffectPath": "Particle/Birth", "lookAtPlayer": true)"));
    // No time has been stepped yet: the first monster comes at once, and only the gaps between
    // monsters are waited for.
    EXPECT_THAT(Monsters("wave"), SizeIs(1));
    EXPECT_EQ(Find("A")->ChildCount(), 1) << "the birth effect";
    // The default gap is 0.33 seconds, so 0.4 lies between the second birth and the third at 0.66.
    StepSeconds(0.4);
    EXPECT_THAT(Monsters("wave"), SizeIs(2));

    EXPECT_TRUE(Reaches(machine, "Done"));
    EXPECT_THAT(BirthPlaces(), ElementsAre(-8, 0, 8));
    // The second monster was born at B, straight ahead of the player, so looking at the player
    // means facing along -z.
    EXPECT_THAT(Monsters()[1]->Object()->Forward(), IsNear({0, 0, -1}, 0.1f));
    // The effect is freed 2 seconds after it is shown, and the wave itself has already taken a
    // part of that time.
    StepSeconds(2);
    EXPECT_EQ(Find("A")->ChildCount(), 0);
}

TEST_F(LevelActions, ACutsceneFindsAMonsterByItsTag) {
    Start();
    RunActions(Spawn(R"("enemyCount": 1, "registerCharTagToCG": true, "charTag": "star")"));
    ASSERT_THAT(Monsters(), SizeIs(1));
    // The map must lead to the very object of the monster and not merely hold an entry for the
    // tag.
    EXPECT_EQ(CG_ObjectMap::Get().objectMap.Get("star"), Monsters()[0]->Object());
}

TEST_F(LevelActions, WaveSizes) {
    // In order, the rows check: five at once although there are three points; the same with random
    // points and no gap; a delay that holds back even the first monster; a wave that halts after
    // one, since 3 must have come before it goes on; and a thief wave without any drop rule, which
    // brings nobody but still finishes.
    const struct {
        const char* fields;
        std::size_t monsters;
        const char* state;
    } cases[] = {
        {R"("enemyCount": 5, "internalTime": -1)", 5, "Done"},
        {R"("enemyCount": 5, "bRandSpawnActor": true, "internalTime": 0)", 5, "Done"},
        {R"("enemyCount": 2, "DelayShowMonTime": 5)", 0, "Run"},
        {R"("SameExistEnemyCount": 3)", 1, "Run"},
        {R"("bThiefMonster": true)", 0, "Done"},
    };

    for (const auto& [fields, monsters, state] : cases) {
        // A new battle for each row, so that monsters of the row before are not counted.
        Start();
        const auto machine = RunActions(Spawn(fields));
        // Long enough for births at 0, 0.33 and 0.66 seconds, so the fourth row would show three
        // monsters if its wave did not halt.
        StepSeconds(0.8);
        EXPECT_THAT(Monsters(), SizeIs(monsters)) << fields;
        EXPECT_EQ(machine->ActiveName(), state) << fields;
    }
}

TEST_F(LevelActions, RandomPointsAreEachUsedOnceAndReplacementsApply) {
    Start();
    GameMode::AddReplaceEnemyData(-1, Slime, Spitter);
    RunActions(Spawn(R"("bRandSpawnActor": true, "internalTime": -1)"));
    // Three monsters for three points: each point must be drawn once, in whatever order.
    EXPECT_THAT(BirthPlaces(), UnorderedElementsAre(-8, 0, 8));
    // The action asks for a Slime, so a Spitter here shows that the replacement took effect.
    EXPECT_EQ(Monsters()[0]->TemplateId, Spitter);
}

TEST_F(LevelActions, AnUnknownMonsterIsNamedAndTheWaveGoesOn) {
    Start();
    ExpectError("777");
    // Neither of the two monsters can be made, yet the wave must count them as dealt with, or the
    // level would wait in this state for good.
    EXPECT_TRUE(Reaches(RunActions(Spawn(R"("enemyCount": 2)", 777)), "Done"));
}

TEST_F(LevelActions, ThievesComeFromTheDropRules) {
    Start();
    // The action below still names a Slime; the thief's kind comes from this rule.
    DropOthers::SetSpecialThiefDrop(Spitter, {1}, {40});
    RunActions(Spawn(R"("bThiefMonster": true)"));
    ASSERT_THAT(Monsters(), SizeIs(1));
    EXPECT_EQ(Monsters()[0]->TemplateId, Spitter);

    StepSeconds(2);
    Kill(Monsters()[0]);
    // Both are waited for: the pickup has been noted and no piece is left lying, so the lists
    // compared below are complete.
    EXPECT_TRUE(StepUntil([] { return !DropOthers::GetSpecialThiefPicked().empty() && DropObject::InsDic.empty(); }));
    EXPECT_THAT(DropOthers::GetSpecialThiefPicked(), ElementsAre(ElementsAre(15, 1, 1, 1, 40, 100)));
    EXPECT_THAT(DropOthers::GetSpecialThiefDeath(), ElementsAre(ElementsAre(Spitter, 1)));
}

TEST_F(LevelActions, AMissionTakesItsWavesFromTheTableAndEndsOnce) {
    // Mission 7 has two waves: two Slimes of level 3, then one Spitter. One row writes the
    // monsters with brackets and a semicolon and the other without, so both forms have to be
    // understood.
    const std::string table = "Cooperate/MultiGirlMonster.txt";
    AddRow(table, {{"Id", "7"}, {"WaveId", "1"}, {"MonsterCombines", "[101,2];"}, {"MonterComLevel", "3"}});
    AddRow(table, {{"Id", "7"}, {"WaveId", "2"}, {"MonsterCombines", "102,1"}, {"Target", "1"}});
    Start();
    GameMode::CurrSpawnType = emEnemySpawnType::EST_SpawnAll;
    RunLua("Game.MultiGirlMissionManager.Instance:StartMission(7)");
    // Both states use the same action, which names a Slime; what really comes is decided by the
    // wave's row in the table.
    const std::string spawn = Spawn(R"("internalTime": -1)");
    // "Two" is entered by "StartWave1" and "Over" by "EndWave". "Twice" can be reached only if
    // "EndWave" is sent once more after the mission is over.
    const auto machine =
        RunMachine(R"({"states": [{"name": "One", "actions": [)" + spawn + R"(], "on": {"StartWave1": "Two"}},
        {"name": "Two", "actions": [)" +
                   spawn + R"(], "on": {"EndWave": "Over"}},
        {"name": "Over", "on": {"EndWave": "Twice"}}, {"name": "Twice"}]})");

    ASSERT_THAT(Monsters(), SizeIs(2));
    EXPECT_EQ(Monsters()[0]->monLevel(), 3);
    for (const char* next : {"Two", "Over"}) {
        // The monsters are listed after the wait, so that those of the wave just started are the
        // ones killed.
        StepSeconds(2);
        std::ranges::for_each(Monsters(), Kill);
        EXPECT_TRUE(Reaches(machine, next));
    }
    // Asks once more after the last wave has ended. If this sent "EndWave" again, the machine
    // would go on to "Twice".
    MultiGirlMissionManager::Instance()->CheckCurrWaveEnd(Slime, "");
    EXPECT_EQ(machine->ActiveName(), "Over");
}

TEST_F(LevelActions, AMissionForgetsTheNotesOfScriptsButARunKeepsItsOwn) {
    Start();
    Player::me = std::make_shared<Player>();
    const std::shared_ptr<MultiGirlMissionManager> notes = MultiGirlMissionManager::Instance();
    // The number serves both as the task's value and as the expected count. With 1 the saved
    // health of girl 3 outlives the start of the mission, with 0 it is dropped; the damage log is
    // emptied both times.
    for (const int isRunGoingOn : {1, 0}) {
        Player::SetTasks({{.group = 9, .id = 1, .value = isRunGoingOn}});
        RunLua(R"(local notes = Game.MultiGirlMissionManager.Instance
                  notes.saveGirlHealth = {[3] = 40}
                  notes.logDamageTotal = {[3] = 7}
                  notes:StartMission(7))");
        EXPECT_EQ(notes->saveGirlHealth.count(3), isRunGoingOn);
        EXPECT_THAT(notes->logDamageTotal, IsEmpty());
    }
}

TEST_F(LevelActions, PickupsGoRoundThePointsAndTheKinds) {
    Start();
    for (const char* random : {"false", "true"}) {
        // Pieces of the first pass would otherwise be counted again in the second.
        DropObject::FreeAll();
        RunActions(Text::Format(R"({{"type": "Game_SpawnPickup", "spawnParent": "/World/Points", "dropId": [3, 4],
                                     "dropCount": 6, "pointRandom": {0}}})",
                                random));
        std::vector<float> xs;
        std::vector<int> ids;
        for (const auto& [piece, item] : DropObject::InsDic) {
            xs.push_back(piece->Object()->Position().x);
            ids.push_back(item->id);
        }
        // Six drops over three points give each point two, with random points as well; only their
        // order may differ then.
        EXPECT_THAT(xs, UnorderedElementsAre(-8, 0, 8, -8, 0, 8));
        // The kinds take turns in the order of `dropId`, whatever the points do.
        EXPECT_THAT(ids, ElementsAre(3, 4, 3, 4, 3, 4));
    }
}

TEST_F(LevelActions, FiguresAndMonstersWearAGirlsModel) {
    Start();
    const std::string model = R"("girlId": 1, "headPath": "Character/Girl01/head/head.prefab",
        "bodyPath": "Character/Girl01/body/body.prefab", "hairPath": "Character/Girl01/hair/hair.prefab",
        "animPath": "Character/Player/AnimatorController/Player_Body/Weapon_Pistol.controller")";
    RunActions(
        R"({"type": "Game_SpawnFakePlayer", "point": "/World/Mark", "animName": "attack", "animatorSpeed": 0.5, )" +
        model + "}");
    EXPECT_THAT(Find("FakePlayer")->Position(), IsNear(Mark));
    EXPECT_EQ(Find("FakePlayer")->Get<Animator>()->Speed(), 0.5f);

    RunActions(R"({"type": "Game_SpawnFakePlayer", "destroyFakePlayer": true})");
    // The object is gone only after a frame has passed, so the search has to wait for one.
    StepFrames();
    EXPECT_FALSE(Scene::Find("FakePlayer"));

    RunActions(R"({"type": "Game_SpawnEnemy_PlayerModel", "bornPostions": "/World/Mark",
                   "enemyParams": {"enemyID": 101}, "PlayerModel": {)" +
               model + "}}");
    ASSERT_THAT(Monsters(), SizeIs(1));
    // The bone belongs to the girl's parts named in `model`, so finding it below the monster shows
    // that they were put on.
    EXPECT_TRUE(Utils::SearchHierarchyForBone(Monsters()[0]->Object(), "hair_socket"));
}

// ---- One table for the actions whose effect can be seen at a glance

TEST_F(LevelActions, EachActionDoesItsWork) {
    // Set anew for each row of the table. The conditions capture the two by reference, so they see
    // the monsters of their own row although the table is built before any exist.
    Ref<SchoolAIController> ours; // of the batch "a"
    Ref<SchoolAIController> other;
    // A function and not a stored camera, because every row starts another battle.
    const auto camera = [] { return GameMode::instance->fightCamera; };
    const auto stateOf = [](const auto& monster) { return monster->character()->mainPms->ActiveName(); };
    const auto isAt = [](const ObjectRef& object, Vec3 place, float metres = 0.01f) {
        return Distance(object->Position(), place) <= metres;
    };

    // A row holds the JSON that follows `"type": `, beginning with the name of the type, then the
    // seconds to step, the state expected at that time, and a condition on the world. Some actions
    // appear twice, once before and once after their delay, to show that they neither act too
    // early nor fail to act. Where the state says enough, the condition just returns true.
    const struct {
        std::string action;
        double seconds;
        const char* state;
        std::function<bool()> holds;
    } cases[] = {
        {R"("Game_Ended", "reason": "GET_Fail")", 0, "Run",
         [] { return GameMode::instance->currEndReson() == emGameEndType::GET_Fail; }},
        {R"("Game_OnBatchEnemyDead")", 0.1, "Done", [] { return true; }},
        {R"("Game_IsAllEnemyDead", "batchID": "a", "sureEvent": "Yes")", 0.1, "Run", [] { return true; }},
        {R"("Game_IsAllEnemyDead", "batchID": "none", "sureEvent": "Yes")", 0, "Yes", [] { return true; }},
        {R"("Game_IsAllEnemyDead", "camp": "ECP_Hostage", "sureEvent": "Yes")", 0, "Yes", [] { return true; }},
        {R"("Game_IsAllEnemyDead", "everyFrame": false, "sureEvent": "Yes")", 0.1, "Done", [] { return true; }},
        {R"("Game_CheckMonsterNumber", "Num": 2, "trueEvent": "Yes", "falseEvent": "No")", 0, "Yes",
         [] { return true; }},
        {R"("Game_CheckMonsterNumber", "batchID": "a", "Num": 2, "falseEvent": "No", "everyFrame": true)", 0.2, "No",
         [] { return true; }},
        {R"("Game_KillAllEnemy", "batchID": "a")", 0.1, "Done", [&] { return ours->IsDead() && other->IsAlive(); }},
        {R"("Game_DestroyEnemy", "batchID": "a", "delayTime": 0.3)", 0.2, "Done",
         [] { return Monsters().size() == 2; }},
        {R"("Game_DestroyEnemy", "batchID": "a", "delayTime": 0.3)", 0.4, "Done",
         [&] { return Monsters() == std::vector{other} && GameMode::nowCount == 0; }},
        {R"("Game_StartMonsterAI", "MonsterBatchId": "a")", 0.1, "Done",
         [&] { return ours->character()->IsBornedStartAi && !other->character()->IsBornedStartAi; }},
        {R"("Game_PauseAllEnemy", "isPause": true, "batchId": "a")", 0.1, "Done",
         [&] { return stateOf(other) == "Idle"; }},
        {R"("Game_SendEvent", "batchID": "a", "FsmEventName": "Death")", 0, "Run",
         [&] { return stateOf(ours) == "Death" && stateOf(other) != "Death"; }},
        {R"("SendEvent", "sendEvent": "Yes", "delay": 0.3)", 0.2, "Run", [] { return true; }},
        {R"("SendEvent", "sendEvent": "Yes", "delay": 0.3)", 0.4, "Yes", [] { return true; }},
        {R"("Game_SetEnemyCollider", "batchID": "a")", 0, "Run",
         [&] {
             // The monster of batch "b" must keep its collider, which shows that the action keeps
             // to its batch.
             return !ours->Object()->Get<Collider>()->IsEnabled() && other->Object()->Get<Collider>()->IsEnabled();
         }},
        {R"("Game_SetEnemyPostion", "customTag": "a", "EnemyPosition": "/World/Mark")", 0.1, "Done",
         [&] { return isAt(ours->Object(), Mark, 0.2f); }},
        {R"("Game_ChangeMonsterWeaponScale", "MonsterID": 101, "x": 2)", 0.1, "Done", [] { return true; }},
        {R"("Game_EnemyLookAt", "batchID": "a", "targetPosition": [20, 9, 15], "everyFrame": false)", 0.1, "Done",
         [&] { return Distance(ours->Object()->Forward(), Vec3::Right) < 0.01f; }},
        {R"("Game_EnemyMoveTo", "batchID": "a", "Destination": "/World/Points/C", "moveSpeed": 9, "delayTime": 0.1)",
         2.5, "Done",
         [&] {
             // From (5, 15) to (8, 20) are about 5.8 metres, some 0.65 seconds at speed 9, so 2.5
             // seconds leave ample time. The monster halts about 0.5 metres short, hence the limit
             // of 0.8, and the one of the other batch must not have moved.
             return isAt(ours->Object(), {8, 0, 20}, 0.8f) && isAt(other->Object(), {-5, 0, 15}, 0.2f);
         }},
        {R"("Game_EnemyPlayAnimation", "batchID": "a", "animationStateName": "attack")", 0.1, "Run",
         [&] { return ours->character()->animator()->Current().Is("attack"); }},
        {R"("Game_EnemyPlayAnimation", "batchID": "a", "animationStateName": "attack", "animatorSpeed": 4)", 1, "Done",
         [] { return true; }},
        {R"("Game_AddOrRemoveSkill", "SkillID": 1100, "BatchId": "a", "isAddSkill": true)", 0.1, "Done",
         [&] { return ours->HasStateSkill(Enraged) && !other->HasStateSkill(Enraged); }},
        {R"("Game_AddOrRemoveSkill", "SkillID": 1100, "addType": "player", "isAddSkill": true, "addOnePlayer": true)",
         0.1, "Done", [] { return Girl(0)->HasStateSkill(Enraged) && !Girl(1)->HasStateSkill(Enraged); }},
        {R"("Game_SetPlayerPostion", "PlayerPosition": "/World/Mark", "resetCamera": true)", 0, "Run",
         [&] { return isAt(Girl(1)->Object(), Mark, 3) && isAt(camera()->cameraParentTrans, Mark); }},
        {R"("Game_SetPlayerPostion", "setGirlPos": true, "PlayerPosition": "/World/Mark",
            "PlayerPosition1": "/World/Points/C")",
         0, "Run",
         [&] {
             // With `setGirlPos` each girl goes exactly to a point of her own. In the row before,
             // the second girl only has to be within 3 metres of the shared one.
             return isAt(Girl(0)->Object(), Mark) && isAt(Girl(1)->Object(), {8, 0, 20});
         }},
        {R"("Game_SetPlayerAutoAimRange", "autoAttackRadius": 4, "SafeDistence": 4)", 0.1, "Done",
         [] {
             // `SafeDis` holds the square, so 4 becomes 16. The radius set by the action has to be
             // the one that the girl then reports.
             return Girl()->AutoAttackRadius() == 4 && AutoController::SafeDis == 16 &&
                    !Girl()->fightingData->AutoAttackRadiusDist;
         }},
        {R"("Game_SwitchGirl", "isHide": true, "index": 0)", 0.1, "Done",
         [] { return Fight::GetLocalLeader() == Girl(1) && !Girl(0)->Object()->IsActive(); }},
        {R"("Game_SwitchGirl", "isHide": true, "index": 2)", 0.1, "Done", [] { return Girl(1)->Object()->IsActive(); }},
        {R"("Game_PauseGame", "Pauseinvincible": true, "DelayTimeResume": 0.2)", 0.1, "Run",
         [] { return TeamFighting::isPause && DamageCompent::PauseInvincible; }},
        {R"("Game_PauseGame", "Pauseinvincible": true, "DelayTimeResume": 0.2)", 0.3, "Done",
         [] { return !TeamFighting::isPause && !DamageCompent::PauseInvincible; }},
        {R"("Game_PauseGame")", 0.3, "Done", [] { return TeamFighting::isPause; }},
        {R"("Game_PlayerAnimationControl", "AnimationName": "hurt")", 0.06, "Run",
         [] { return !Girl(0)->IsCanMove() && Girl(1)->IsCanMove(); }},
        {R"("Game_PlayerAnimationControl", "AnimationName": "hurt")", 1.5, "Done", [] { return Girl()->IsCanMove(); }},
        {R"("Game_CameraMoveTo", "MoveToTarget": "/World/Lookout", "maxSpeed": 40)", 1, "Done",
         [&] {
             // `notUpdateCameraPos` must stay set after the move has finished; Game_CameraMoveBack
             // is what clears it.
             return isAt(camera()->cameraTrans, {0, 20, 0}) && camera()->notUpdateCameraPos;
         }},
        {R"("Game_CameraMoveTo", "MoveToTarget": "/World/Lookout", "MakeCameraChild": true)", 0, "Run",
         [&] {
             // No time is stepped in this row, so the camera has to be in place at once.
             return isAt(camera()->cameraTrans, {0, 20, 0});
         }},
        {R"("Game_CameraMoveTo", "MoveToTarget": "/World/Lookout", "maxSpeed": 0}, {"type": "Game_CameraMoveBack")", 0,
         "Run",
         [&] {
             // The text closes the first action and opens a second in the same state: the camera
             // is sent away and called back without a step of time between.
             return isAt(camera()->cameraTrans, camera()->cameraRealTrans->Position()) && !camera()->notUpdateCameraPos;
         }},
        {R"("Game_SetCameraFov", "Fov": 70, "moveTime": 0.2)", 0.3, "Run",
         [&] { return camera()->GetCamera()->fieldOfView == 70; }},
        {R"("Game_SetRealCameraPos", "targetPos": [0, 9, 0])", 0.1, "Done",
         [&] {
             return camera()->cameraRealTrans->LocalPosition() == Vec3{0, 9, 0};
         }},
        {R"("Game_Fog", "isOpenFog": true, "durTime": 1)", 0.1, "Run",
         [] {
             // Only 0.1 of the 1 second has gone by, so this looks at a value in the middle of the
             // change.
             return SceneLight::fog.isOn && SceneLight::fog.mode == FogMode::Linear &&
                    std::abs(SceneLight::fog.end - 20) < 0.01f;
         }},
        {R"("Game_Fog", "isOpenFog": true, "fogMode": "Exponential", "isOpenFogWhenEnd": false)", 0.2, "Done",
         [] { return !SceneLight::fog.isOn && SceneLight::fog.mode != FogMode::Exponential; }},
        {R"("Game_SetEffect", "EffectPath": "Particle/Birth", "EffectPosRoot": "/World/Points")", 0.1, "Done",
         [] { return Find("A")->ChildCount() == 1 && Find("C")->ChildCount() == 1; }},
        {R"("Game_SetEffect", "EffectPath": "Particle/Birth", "EffectPosRoot": "/World/Mark", "DestoryTime": 0.1)", 0.2,
         "Done", [] { return Find("Mark")->ChildCount() == 0; }},
        {R"("Game_SetShaderParameter", "sharderParameter": "Emissive", "meshRendererObjects": ["/World/Belt"],
            "parameterValue": 3, "changeTime": 0.2)",
         0.1, "Run",
         [] {
             // Halfway through the change: 1 + (3 - 1) * 0.1 / 0.2 = 2. The action is given the
             // name without the underscore that the shader value has.
             return std::abs(Find("Belt")->Get<MeshRenderer>()->OwnMaterials()[0]->GetFloat("_Emissive") - 2) < 0.01f;
         }},
        {R"("Game_PlaySound", "WwiseEventName": "Play_Hit", "delayTime": 0.2)", 0.3, "Done", [] { return true; }},
        {R"("Game_PlayMatinee", "isHideGirl": true)", 0.1, "Done", [] { return Girl()->Object()->IsActive(); }},
        {R"("Game_Story", "StoryId": "intro")", 0.1, "Done", [] { return true; }},
        {R"("Game_MapAssetsManualUnload", "sureEvent": "Yes")", 0, "Yes", [] { return true; }},
        {R"("Game_OpenMonsterDetail", "ID": 1, "isCheck": true, "yes": "Yes")", 0, "Yes", [] { return true; }},
    };

    // The belt in the scenery refers to this material, so the file has to exist before the first
    // battle starts. Its value of 1 is where the change of "Emissive" begins.
    AddFile("Resources/Materials/Belt.mat", R"({"shader": "Standard", "values": {"_Emissive": 1}})");
    for (const auto& [action, seconds, state, holds] : cases) {
        Start(/*girls=*/2);
        // Its behaviour is off at birth, so it stays in place, and Game_StartMonsterAI has
        // something to switch on. The second monster is the control: an action meant for batch "a"
        // must spare it.
        ours = SpawnMonster({.enemyID = Slime, .IsBornedStartAi = false}, {5, 0, 15}, "a");
        other = SpawnDummy(Slime, {-5, 0, 15}, "b");
        GameMode::SetStaticMosCount(2);

        const auto machine = RunActions(R"({"type": )" + action + "}");
        StepSeconds(seconds);
        // The row's text is printed on failure, as the line alone does not tell which row it was.
        EXPECT_EQ(machine->ActiveName(), state) << action;
        EXPECT_TRUE(holds()) << action;
    }
}

// A wall without an end, over which one steep link leads.
TEST_F(LevelActions, ABatchCrossesALinkOrLeavesItCleanly) {
    const std::string move = R"({"type": "Game_EnemyMoveTo", "batchID": "a", "Destination": "/World/Mark",
                                 "moveSpeed": 3, "bWalkWallRurn": true})";
    // The first pass lets the monster finish its walk. The second leaves the state in the middle
    // of the link, where OnExit has to give the monster back.
    for (const bool isCutShort : {false, true}) {
        // The walk leads from z 8 to z -6 and the wall at z 3 bars it. The link from z 4.5 to 1.5
        // passes through x 3, where the monster and its goal are too, so the way over is straight.
        StartBattle({.girls = 1, .scenery = R"(
          {"name": "Points", "children": [{"name": "A", "position": [3, 0, 8]}]},
          {"name": "Mark", "position": [3, 0, -6]},
          {"name": "Wall", "position": [0, 1, 3], "scale": [60, 2, 1], "components": [{"type": "BoxCollider"}]},
          {"name": "Bridge", "components": [{"type": "NavigationLink", "from": [3, 0, 4.5], "to": [3, 0, 1.5]}]})"});
        RunActions(Spawn(R"("BatchID": "a", "enemyCount": 1)"));
        StepSeconds(2);
        ASSERT_THAT(Monsters("a"), SizeIs(1));
        const auto monster = Monsters("a")[0];
        const auto body = monster->character();

        const auto machine = RunActions(move);
        ASSERT_TRUE(StepUntil([&] { return body->navAgent->IsOnLink(); }, 8)) << monster->Object()->Position().z;
        // The link is 3 metres long and takes about a second at speed 3, so 0.2 seconds later the
        // monster is still on it.
        StepSeconds(0.2);
        // Set when the crossing begins, and the sign that it is under way.
        EXPECT_TRUE(body->IsInSpawnState);
        if (isCutShort) {
            // The event takes the machine out of "Run", so the action is left with its walker
            // still on the link.
            machine->Send("No");
            StepFrames(2);
        } else {
            EXPECT_TRUE(Reaches(machine, "Done", 8));
            // The walk ends up to 0.55 metres from the goal; the limit leaves a little more for
            // the last step.
            EXPECT_THAT(monster->Object()->Position(), IsNear({3, 0, -6}, 0.7f));
        }
        // Either way the flags must be back and the model upright. Otherwise the monster would go
        // on fighting tilted and marked as spawning.
        EXPECT_FALSE(body->IsInSpawnState);
        EXPECT_TRUE(monster->isBeRepeled);
        EXPECT_LT(Angle(body->skeletalModel->LocalRotation(), Rotation::Identity), 1);
    }
}

TEST_F(LevelActions, TheOnlyLivingGirlIsNotTakenOut) {
    Start();
    // The same action does hide the girl at index 0 in the table above, where a second one is
    // there to take over.
    RunActions(R"({"type": "Game_SwitchGirl", "isHide": true, "index": 0})");
    EXPECT_TRUE(Girl()->Object()->IsActive());
}

TEST_F(LevelActions, TheSquadIsReplacedOnlyByASoundText) {
    Start(/*girls=*/3);
    // `{0}` is one member in the second half of the team text, so the same text can be given with
    // a broken entry and with an empty one.
    const auto change = [](std::string_view second) {
        RunActions(Text::Format(R"({{"type": "Game_ChangeTeam",
            "teamData": "1-3-1-1-1-0-2-1-1-1|2-3-1-1-1-0|NULL;1-2-1-1-1|NULL|{0}|2-1-1-1-1-0|NULL|NULL|NULL|||"}})",
                                second));
        StepSeconds(0.2);
        return GameMode::GetTeamCards();
    };
    ExpectError("logSolutionData invaild");
    // The "x" stands where a number belongs. The whole text is refused, and the squad of three
    // stays as it was.
    EXPECT_THAT(change("1-1-x-1-1-0"), SizeIs(3));
    // With the entry empty the text is accepted, and the squad of three gives way to a single
    // girl.
    EXPECT_THAT(change("NULL"), ElementsAre("[1-3-1-1]"));
    EXPECT_EQ(Girl()->fightingData->tacticalSkill1->skillLevel, 2);
}

TEST_F(LevelActions, AnAnimationIsWaitedForAtEachEntry) {
    Start();
    SpawnDummy(Slime, {0, 0, 20})->Object()->SetName("Actor");
    // The action looks for "/Actor", a path from the root, so the monster must not stay below its
    // parent.
    Find("Actor")->SetParent(nullptr);
    const auto machine = RunActions(
        R"({"type": "Game_PlayAnimator", "gameObject": "/Actor", "animStateName": "attack", "finishEvent": "Yes"})");
    // The second round makes sure that the action waits for the animation again and does not take
    // the end of the first one for its own.
    for (int entry = 0; entry < 2; ++entry) {
        StepSeconds(0.2);
        EXPECT_EQ(machine->ActiveName(), "Run");
        EXPECT_TRUE(Reaches(machine, "Yes"));
        StepSeconds(0.5);
        // Enters the first state again in the same machine, so the action object is used a second
        // time.
        machine->Restart();
    }
}

TEST_F(LevelActions, OnlyTheLastWaveGetsTheCameraShot) {
    Start();
    const auto first = SpawnDummy(Slime, {0, 0, 20}, "1");
    const auto last = SpawnDummy(Slime, {5, 0, 20}, "2");
    // After the second wave the way to "End" leads through "Loop", which also has a transition to
    // itself. Finding out which wave is the last must cope with both the detour and the circle.
    RunMachine(R"({"states": [
        {"name": "1", "actions": [{"type": "Game_IsAllEnemyDead", "batchID": "1", "sureEvent": "On"}], "on": {"On": "2"}},
        {"name": "2", "actions": [{"type": "Game_IsAllEnemyDead", "batchID": "2", "sureEvent": "On"}], "on": {"On": "Loop"}},
        {"name": "Loop", "on": {"Again": "Loop", "On": "End"}}, {"name": "End", "actions": [{"type": "Game_Ended"}]}]})");
    for (const auto& monster : {first, last}) {
        Kill(monster);
        StepFrames(2);
        // The right side is true only for the last monster, so this also demands that the first
        // death leaves the time at full speed.
        EXPECT_EQ(Time::Scale() < 1, monster == last) << "the shot is in slow motion";
    }
}

TEST_F(LevelActions, AnOnlineClientWaitsForTheServer) {
    Start();
    const auto slime = SpawnDummy(Slime, {0, 0, 20});
    Online::FightConfig::_isOnline = true;
    // The transition to "Wait" belongs to the machine and not to a state, so it can be taken from
    // "Run".
    const auto machine = RunMachine(R"({"on": {"WaitServer": "Wait"}, "states": [
        {"name": "Run", "actions": [{"type": "Game_KillAllEnemy"}]}, {"name": "Wait"}, {"name": "Never"}]})");
    EXPECT_EQ(machine->ActiveName(), "Wait");
    // On a client the level's own call must not change the state either.
    GameMode::instance->FsmSetState("Never");
    EXPECT_EQ(machine->ActiveName(), "Wait");
    // The action in "Run" was entered but must not have killed anything by itself.
    EXPECT_TRUE(slime->IsAlive());
    // The flag is static and would reach into the tests that follow. The checks above are EXPECT
    // and not ASSERT, so this line is run even when one of them fails.
    Online::FightConfig::_isOnline = false;
}

// ---- The screen

TEST_F(LevelActions, MessagesAndWarningsReachTheScreen) {
    Start(1, /*screen=*/true);
    SpawnDummy(Slime, {0, 0, 20}, "a");
    RunLua("UI.Open('UI_FightPop')");
    EventArguments targets;
    // Keeps the last arguments, so that the targets can be compared after the actions have run.
    GlobalEvent::add(eEventName::OnShowFbGuideIcon, [&](const EventArguments& arguments) { targets = arguments; });

    const auto machine = RunActions(R"({"type": "Game_WarningUi", "ShowTime": 0.5}, {"type": "Game_ShowWave"},
        {"type": "Game_ShowMessage", "msgId": "goOn", "time": 1},
        {"type": "Game_ShowMessage", "msgId": "level.won", "time": 1, "position": "NpcTitle"},
        {"type": "Game_ShowTipsStart", "EnemyId": "a", "NeedShowTarget": "/World/Lookout", "NeedShowTarget2": "/World/Mark"})");
    // The monster of batch "a" takes the first place although `NeedShowTarget` names the lookout;
    // the second target stays as given.
    EXPECT_TRUE(targets == (EventArguments{Monsters()[0]->Object(), Find("Mark")}));
    // The warning lasts 0.5 seconds, so the state must end between 0.4 and 0.6. The messages,
    // shown for 1 second, must not hold it up.
    EXPECT_FALSE(Reaches(machine, "Done", 0.4));
    EXPECT_TRUE(Reaches(machine, "Done", 0.2));
}

TEST_F(LevelActions, TheScreenFadesInFromAColour) {
    Start();
    // The red of the middle pixel less its green: 255 for the pure colour, and near 0 for grey.
    const auto redness = [] {
        const Color32 middle = Color32(RenderTexture::Screen().Pixel(400, 300));
        return middle.r - middle.g;
    };
    StepSeconds(2); // the map itself fades in
    // What the scene shows without a fade; the later checks are made against this and not against
    // 0.
    const int without = redness();
    const auto machine = RunActions(
        R"({"type": "CameraFadeIn", "color": [1, 0, 0, 1], "time": 1, "delayFadeTime": 0.5, "finishEvent": "Yes"})");
    // Still within the 0.5 seconds for which the colour is held.
    StepSeconds(0.4);
    EXPECT_EQ(redness(), 255) << "it holds the colour first";
    // Now 1.1 seconds in, 0.6 of them in the fade: some red must be left, but no longer all of it.
    StepSeconds(0.7);
    EXPECT_GT(redness(), without + 30);
    EXPECT_LT(redness(), 255);
    // Hold and fade together take 1.5 seconds, and this waits until 1.7.
    EXPECT_TRUE(Reaches(machine, "Yes", 0.6));
    StepFrames(2);
    EXPECT_NEAR(redness(), without, 5);

    // The fade would last 9 seconds, so only leaving the state can clear the screen within two
    // frames.
    RunActions(R"({"type": "CameraFadeIn", "color": [1, 0, 0, 1], "time": 9})")->Send("No");
    StepFrames(2);
    EXPECT_NEAR(redness(), without, 5) << "leaving the state early shows the game again";
}

TEST_F(LevelActions, TheInteractionButtonTakesItsTime) {
    Start(1, /*screen=*/true);
    const auto machine = RunActions(
        R"({"type": "Game_CustomGuiButton", "go": "/World/Mark", "sendEvent": "Yes", "AnimationTime": 0.5})");
    StepSeconds(1);
    UI_CustomTextureButton::OnClickBtn();
    // The girl is marked as busy from the click on, before the event is sent.
    EXPECT_TRUE(Girl()->bQTE);
    // The event is due 0.5 seconds after the click: not after 0.4, but before 0.7.
    EXPECT_FALSE(Reaches(machine, "Yes", 0.4));
    EXPECT_TRUE(Reaches(machine, "Yes", 0.3));
    // The button must take its window away once it has done its work.
    EXPECT_FALSE(Eval<bool>("UI.GetWindowGameObject('UI_CustomTextureButton') ~= nil"));
}

TEST_F(LevelActions, AChoiceSendsItsEvent) {
    Start(1, /*screen=*/true);
    const auto ask = [] {
        return RunActions(R"({"type": "Game_FightChoices", "title": "map.gym.name", "events": ["Yes", "No"],
                              "textKeys": ["map.gym.name", "map.rooftop.name"]})");
    };
    const auto machine = ask();
    const auto buttons = Find("UI_FightChoices")->AllBelow<Button>();
    ASSERT_THAT(buttons, SizeIs(2));
    // The second button belongs to the second event, so the order of the buttons has to follow
    // that of `events`.
    Utils::ExecuteClickEvents(buttons[1]->Object());
    EXPECT_EQ(machine->ActiveName(), "No");

    // The state is left by an event from outside while the question is still open, so the action
    // itself has to close the window.
    ask()->Send("Yes");
    Testing::StepFrames();
    EXPECT_FALSE(Eval<bool>("UI.IsOpen('UI_FightChoices')")) << "nobody waits for the answer";
}

TEST_F(LevelActions, AMonsterCardPausesTheLevelUnlessItIsMissing) {
    Start(1, /*screen=*/true);
    // The card is left in five ways here: closed by its button, closed by a script, abandoned with
    // its state, not found, and still open when the next level starts. None of them may leave the
    // level paused.
    const auto shown = RunActions(R"({"type": "Game_OpenMonsterDetail", "ID": 1, "yes": "Yes"})");
    EXPECT_TRUE(GameMode::Pause());
    StepSeconds(3);
    Find("UI_MonsterDetailNew")->Get<UI_MonsterDetailNew>()->OnClickClose();
    EXPECT_TRUE(Reaches(shown, "Yes"));

    const auto closed = RunActions(R"({"type": "Game_OpenMonsterDetail", "ID": 1, "yes": "Yes"})");
    // This goes past the card's own button, so the action has to notice by other means that the
    // card is gone.
    RunLua("UI.Close('UI_MonsterDetailNew')");
    EXPECT_TRUE(Reaches(closed, "Yes")) << "a script has closed the card";
    EXPECT_FALSE(GameMode::Pause());

    const auto left = RunActions(R"({"type": "Game_OpenMonsterDetail", "ID": 1, "yes": "Yes"})");
    // Leaving the state must close the card and lift the pause, but must not send "Yes".
    left->Send("No");
    StepSeconds(0.2);
    EXPECT_EQ(left->ActiveName(), "No");
    EXPECT_FALSE(GameMode::Pause() || Eval<bool>("UI.IsOpen('UI_MonsterDetailNew')"));

    AllowError("777");
    // There is no such card, so the event comes at once, with no step of time, and nobody has to
    // close anything.
    EXPECT_EQ(RunActions(R"({"type": "Game_OpenMonsterDetail", "ID": 777, "yes": "Yes"})")->ActiveName(), "Yes");
    EXPECT_FALSE(GameMode::Pause());

    // This card is left open on purpose, with the level paused, when the next battle starts.
    RunActions(R"({"type": "Game_OpenMonsterDetail", "ID": 1, "yes": "Yes"})");
    Start(1, /*screen=*/true);
    EXPECT_FALSE(GameMode::Pause()) << "the next level";
}

// ---- Objectives

struct Objectives : LevelActions {
    // The texts in the order in which they were shown, so a test can check the whole course and
    // not only the last one.
    std::vector<std::string> texts; // "" hides the text

    void SetUp() override {
        AddRow("Language/generate/en_US.txt", {{"key", "level.goal"}, {"value", "{0}/{1}"}});
        // Nothing is given for `{2}`, and `%d` is not a placeholder of this kind; both have to
        // come through unchanged.
        AddRow("Language/generate/en_US.txt", {{"key", "level.odd"}, {"value", "{0} of {2} %d"}});
        Start();
        GlobalEvent::add(eEventName::OnLevelShowMissEnemyCount, [this](const EventArguments& arguments) {
            texts.push_back(arguments.empty() ? "" : arguments[0].Text());
        });
    }

    Ref<StateMachine> Watch(std::string_view kind, std::string_view fields = "") {
        // Cleared before the action starts, since the first text comes on entry and belongs to the
        // new list.
        texts.clear();
        // `fields` stands in the middle of the object, so it must be empty or end with a comma.
        return RunActions(Text::Format(R"({{"type": "Game_ConditionEventHandle", "CountConditonType": "{0}", {1}
            "ConditionCount": 2, "MessageTag": "goal", "FinishConditionEvent": "Yes"}})",
                                       kind, fields));
    }
};

TEST_F(Objectives, CountWhatTheirEventsTell) {
    // Like the helpers below, this returns a function, so that a row of the table can hold it and
    // the loop can call it later.
    const auto raise = [](eEventName event, EventArguments arguments) {
        return [=] { GlobalEvent::dispatch(event, arguments); };
    };
    const auto kill = [](int monster, const char* batch) {
        return [=] { Kill(SpawnDummy(monster, {0, 0, 20}, batch)); };
    };
    // A little over a second, so that a clock of whole seconds moves on once for each call.
    const auto wait = [] { StepSeconds(1.03); };
    const auto hurt = [wait] {
        // Hit points and shield count together: 30 + 20 gives 50 for the first call and 100 after
        // the second.
        LevelLog::OnHurt(/*player=*/1, /*hitPoints=*/30, /*shield=*/20, /*girl=*/0);
        wait();
    };

    // The goal is 2 and the event happens twice. Some kinds count up from "0/2" and others down
    // from "2/2", and where the goal is met while a text is shown, an empty one follows to hide
    // it. Rows that stay in "Run" show a number without finishing, or, like the Slime of batch
    // "c", do not count at all. Kinds with an empty list finish without showing a text.
    const struct {
        const char* kind;
        const char* fields;
        std::function<void()> happen; // twice
        std::vector<std::string> texts;
        const char* state;
    } cases[] = {
        {"KillEnemyCount", R"("MonsterTag": "a;b",)", kill(Slime, "b"), {"0/2", "1/2", "2/2", ""}, "Yes"},
        {"KillEnemyCount", R"("MonsterTag": "a;b",)", kill(Slime, "c"), {"0/2"}, "Run"},
        {"NpcDeadCount", "", kill(Slime, ""), {"2/2", "1/2", "0/2", ""}, "Yes"},
        {"DestoryDestructibleCount", "", kill(Crate, "x"), {}, "Yes"},
        {"PassEnemyCount", "", raise(eEventName::OnLevelMissEnemy, {}), {"2/2", "1/2", "0/2", ""}, "Yes"},
        {"PassNpcCount", R"("NeedShowMessage": false,)", raise(eEventName::OnLevelMissEnemy, {}), {""}, "Yes"},
        {"CopyLeftTime", "", wait, {}, "Yes"},
        {"GardTime", "", wait, {"2/2", "1/2", "", ""}, "Yes"},
        {"PowerActiveCount", R"("PowerCount": 1,)", wait, {"1/2"}, "Done"},
        {"GoldNumber", "", raise(eEventName::OnLevelGoldCount, {1500}), {"0/2", "1,500/2", "1,500/2"}, "Run"},
        {"BuffLevel", R"("PlayerBuffId": 5,)", raise(eEventName::OnBuffLevel, {5, true}), {"0/2", "1/2", "2/2"}, "Run"},
        {"DropItemNumber",
         R"("DropItemId": 3,)",
         raise(eEventName::OnLevelDropItemNumber, {DropItem::Find(3), false}),
         {"0/2"},
         "Run"},
        {"PlayerSurvivalState", "", wait, {"0/2", "100/2"}, "Run"},
        {"PlayerSurvivalPoint", "", wait, {"0/2"}, "Run"},
        {"PlayerHurt", "", hurt, {"0/2", "50/2", "100/2"}, "Run"},
        {"GlobalVariable", R"("globaleInt": 4,)", wait, {"4/2", "4/2"}, "Run"},
    };

    for (const auto& one : cases) {
        const auto machine = Watch(one.kind, one.fields);
        one.happen();
        one.happen();
        EXPECT_EQ(texts, one.texts) << one.kind;
        EXPECT_EQ(machine->ActiveName(), one.state) << one.kind;
        // Leaves the state, so that a row still in "Run" does not go on listening during the next
        // one.
        machine->Send("No");
    }
    // The rows for passed enemies and for passed NPCs raise the same event, four times in all, but
    // only the two of the enemy row are counted here.
    EXPECT_EQ(GameMode::instance->PassEnemyCount, 2);
}

// Each state waits for one dead slime.
TEST_F(Objectives, OneKillMeetsOneObjective) {
    // The three states have the same objective, put in for KILL, so a single death could meet
    // several of them if it were passed on.
    const auto machine = RunMachine(Text::Replace(R"({
      "states": [{"name": "First", "actions": [KILL], "on": {"Met": "Second"}},
                 {"name": "Second", "actions": [KILL], "on": {"Met": "Third"}},
                 {"name": "Third", "actions": [KILL], "on": {"Met": "Second"}}]})",
                                                  "KILL",
                                                  R"({"type": "Game_ConditionEventHandle", "ConditionCount": 1,
                                                      "MessageTag": "goal", "FinishConditionEvent": "Met"})"));
    // Each kill must move the machine by exactly one state: the objective just entered must not
    // count the death that led to it. From the third kill on, states are entered again and have to
    // start from zero.
    for (const char* state : {"Second", "Third", "Second", "Third"}) {
        Kill(SpawnDummy(Slime, {0, 0, 20}));
        EXPECT_EQ(machine->ActiveName(), state);
    }
}

TEST_F(Objectives, LeaveUnknownPlaceholdersAsTheyAre) {
    RunActions(R"({"type": "Game_ConditionEventHandle", "MessageTag": "odd"})");
    // `{0}` becomes the count of 0, while the rest of the text stays as it was written.
    EXPECT_THAT(texts, ElementsAre("0 of {2} %d"));
}

TEST_F(Objectives, StopListeningWhenTheirStateIsLeft) {
    const auto machine = Watch("DestoryDestructibleCount");
    machine->Send("No");
    // Two crates are just what the goal asks for, so an objective that still listened would finish
    // here.
    for (int i = 0; i < 2; ++i) Kill(SpawnDummy(Crate, {0, 0, 20}));
    EXPECT_EQ(machine->ActiveName(), "No");
}

TEST(EventMatch, NeedsAllItsCharacters) {
    // The "y" among the ids is not a number; it is reported and left out, and the rest is still
    // used.
    ExpectError("events Waveis wrong :10,7,y,7,8");
    EventMatch match("Wave", "10,7,y,7,8");
    EXPECT_EQ(match.rate, 10u);
    // The first number is the rate and the others are ids. The 7 stands there twice, and one call
    // fills both entries, as the index of the second shows further down.
    match.SetGirlID(7, 3);
    // The 8 is still open, and a match needs every entry filled.
    EXPECT_FALSE(match.isMatch());
    match.SetGirlID(8, 0);
    EXPECT_TRUE(match.isMatch());
    EXPECT_EQ(match.matches[1].girlIndex, 3);

    match.ClearMatch();
    // Clearing takes back the girls but not the ids, so the match is open again.
    EXPECT_FALSE(match.isMatch());
    // No id can be read from this text, so there is nothing to wait for and it matches from the
    // start.
    EXPECT_TRUE(EventMatch("Wave", "x").isMatch());
}
} // namespace
