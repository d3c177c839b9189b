/*
 * Plays short simulated battles with scenery written as JSON and checks what it does to units
 * through hit counts, positions and levels. StartWith fills the number of a test skill and a
 * trigger box into the text, starts the battle and begins to count the hits on each girl. The
 * tests then move girls about, step the time and compare the results with the durations in the
 * JSON. Those durations and the steps depend on each other, so changing one means working out the
 * other again.
 */
#include "engine/physics/CharacterMover.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/machinery/Gears.h"
#include "game/combat/machinery/SceneTrigger.h"
#include "game/combat/machinery/TriggerVolumes.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "testing/Near.h"
#include "testing/fight/BulletTest.h"

using Engine::Vec3;
using Engine::Text::Of;
using Testing::IsNear;
using Testing::StepSeconds;
using Testing::StepUntil;

namespace {
struct Gears : Testing::BulletTest {
    // Starts a battle with this scenery, in which SKILL stands for `strike` and VOLUME for a trigger box of 2 m.
    void StartWith(const std::string& scenery, int girls = 1) {
        constexpr auto volume = R"({"type": "BoxCollider", "isTrigger": true, "size": [2, 2, 2]})";
        StartBattle(
            {.girls = girls,
             .scenery = Engine::Text::Replace(Engine::Text::Replace(scenery, "SKILL", Of(strike)), "VOLUME", volume)});
        for (int i = 0; i < girls; ++i) CountHitsOn(Girl(i));
    }

    // Made while the fixture is built, so the skill has its number before any scenery refers to
    // it.
    const int strike = AddStrike();
};
} // namespace

TEST_F(Gears, AMachineNeedsTheMonstersTables) {
    StartAllSystems();
    Testing::ExpectError("The monsters' tables aren't loaded.");
    // The machine is added after its tables are gone, so its set-up has to report the error; the
    // steps that follow show that it can go on running without them.
    RunLua("NpcDataMgr.Destroy()  Engine.Scene.New('Net'):Add('MechineElectricityNet')");
    StepSeconds(0.5f);
}

TEST_F(Gears, AGearCanBeShotToPiecesUnlessItIsInvulnerable) {
    const int shot = AddShot({.move = "20"});
    for (const std::string isInvulnerable : {"true", "false"}) {
        StartWith(R"({"name": "Gear", "position": [0, 0, 4], "tag": "Enemy", "layer": "Monster", "components": [
            {"type": "CharacterMover", "center": [0, 1, 0]}, {"type": "Game.SchoolGearCharacter"},
            {"type": "Game.SchoolGearBase", "bCanBeAttack": )" +
                  isInvulnerable + "}]}");
        const auto gear = Find("Gear")->Get<Game::SchoolGearBase>();
        // With a single hit point left, one shot decides between the two cases.
        gear->SetCurrHitPoint(1);

        Fire(shot);
        StepSeconds(0.5);
        // The reference may already be empty once the gear has been destroyed, so it is tested
        // before IsAlive is called.
        EXPECT_EQ(gear && gear->IsAlive(), isInvulnerable == "true");
    }
}

TEST_F(Gears, ASawRunsToAndFroAndHurtsOnlyGirls) {
    StartWith(R"({"position": [5, 0, 0], "components": [VOLUME, {"type": "Game.SchoolAttackGearBase", "skillID": SKILL},
        {"type": "Game.SchoolTriggerIntrigueChainsaw", "Chainsaw": "Blade", "StartPoint": "Start", "EndPoint": "End",
         "bFirstMoveStartPoint": false, "MoveTime": 1, "stopTime": 0.5}],
        "children": [{"name": "Blade"}, {"name": "Start"}, {"name": "End", "position": [0, 0, 4]}]})");
    const auto blade = Find("Blade");

    // One way takes 1 s over 4 m. The blade then rests for 0.5 s, so it is still at 4 after 0.4 s.
    // After another 0.6 s it has been on its way back for 0.5 s, which is half the way, at 2.
    ASSERT_TRUE(StepUntil([&] { return blade->LocalPosition().z > 3.99f; }, 1.1));
    StepSeconds(0.4);
    EXPECT_NEAR(blade->LocalPosition().z, 4, 0.01f);
    StepSeconds(0.6);
    EXPECT_NEAR(blade->LocalPosition().z, 2, 0.2f);

    // The box spans x from 4 to 6 and z from -1 to 1, so the monster and the girl both stand
    // inside it and only their kind can make the difference. About 9 hits in 1 s means one roughly
    // every 0.1 s.
    const auto monster = SpawnTarget({5.5f, 0, 0.5f});
    MoveGirl(0, {4.2f, 0, -0.5f});
    StepSeconds(1);
    EXPECT_NEAR(HitsOn(Girl(), strike), 9, 1);
    EXPECT_EQ(HitsOn(monster, strike), 0);
}

TEST_F(Gears, ANetHurtsOnlyInItsActivePhaseAndAgainAfterItWasOff) {
    AddFile("Resources/Prefabs/Sparks.prefab", "{}");
    StartWith(
        R"({"name": "Net", "components": [VOLUME, {"type": "MechineElectricityNet", "SkillId": SKILL, "enabled": false,
        "StartDelayTime": 0.5, "warningTime": 0.5, "activeTime": 0.5, "inactiveTime": 1, "activeEffectPath": "Sparks.prefab"}]})");
    const auto net = Find("Net")->Get<MechineElectricityNet>();

    net->SetEnabled(true);
    // The power comes 0.5 s after enabling, so switching off after 0.2 s must cancel it. The wait
    // of 1 s goes well past the moment at which it would have come.
    StepSeconds(0.2);
    net->SetEnabled(false);
    StepSeconds(1);
    EXPECT_FALSE(net->bStart) << "switched off before its power came";

    // The girl stays in the volume between the rounds, so the second round also shows that the net
    // lists her again without a new entry.
    for (const int round : {1, 2}) {
        const int before = HitsOn(Girl(), strike);
        net->SetEnabled(true);
        // Delay and warning last 0.5 s each, so the first hit is due after 1.0 s and there must be
        // none at 0.96 s.
        StepSeconds(0.96);
        EXPECT_EQ(HitsOn(Girl(), strike), before) << round;

        StepSeconds(0.3);
        // Only the active phase has an effect path, hence one child. It must still be one in the
        // second round, when the copy from the first is used again.
        ASSERT_EQ(net->Object()->Children().size(), 1);
        EXPECT_TRUE(net->Object()->Children()[0]->IsActive());

        // At 2.26 s the active phase, from 1.0 to 1.5 s, is over and the inactive one still runs.
        // Half a second of hits slightly more than 0.1 s apart gives about 4.
        StepSeconds(1);
        EXPECT_NEAR(HitsOn(Girl(), strike) - before, 4, 1) << round;
        EXPECT_FALSE(net->Object()->Children()[0]->IsActive());
        net->SetEnabled(false);
    }
}

TEST_F(Gears, ATravellingNetTurnsAtItsEnds) {
    // The net has no phase times, and it must travel all the same. A moveSpeed of 1 takes it over
    // the 8 m in 1 s, so half a second after the turn it is back at 4.
    StartWith(
        R"({"name": "A", "position": [5, 0, 0]}, {"name": "B", "position": [5, 0, 8]}, {"name": "Net", "components": [
        {"type": "MechineElectricityNet", "startPosition": "../A", "endPosition": "../B", "moveSpeed": 1}]})");
    const auto net = Find("Net");

    ASSERT_TRUE(StepUntil([&] { return net->Position().z >= 8; }, 1.1));
    EXPECT_THAT(net->Position(), IsNear({5, 0, 8}));
    StepSeconds(0.5);
    EXPECT_THAT(net->Position(), IsNear({5, 0, 4}, 0.01f));
}

TEST_F(Gears, AStationServesTheGirlsInsideThenRests) {
    StartWith(R"({"name": "Station", "position": [8, 0, 0], "children": [{"name": "Lamp"}], "components": [VOLUME,
        {"type": "Game.SchoolNpcTriggerBase", "skillid": SKILL, "RestTime": 1, "EffectPath": "Particle/Hit", "replace": "Lamp"}]})",
              /*girls=*/2);

    // The first girl triggers the cast, and a rest of 1 s begins. The second enters 0.1 s later,
    // within that rest, so she gets nothing until the next cast, which serves both.
    MoveGirl(0, {8, 0, 0});
    StepSeconds(0.1);
    MoveGirl(1, {8, 0, 0.7f});
    StepSeconds(0.1);
    EXPECT_EQ(HitsOn(Girl(0), strike), 1);
    EXPECT_EQ(HitsOn(Girl(1), strike), 0) << "she came too late";
    EXPECT_FALSE(Find("Lamp")->IsActive());

    StepSeconds(1);
    EXPECT_EQ(HitsOn(Girl(0), strike), 2);
    EXPECT_EQ(HitsOn(Girl(1), strike), 1);

    MoveGirl(0, {-8, 0, 0});
    MoveGirl(1, {-9, 0, 0});
    // The last cast was about 0.2 s before they left, so after 1.1 s the rest is over and nobody
    // is inside: the lamp has to be back.
    StepSeconds(1.1);
    EXPECT_EQ(HitsOn(Girl(0), strike), 2);
    EXPECT_TRUE(Find("Lamp")->IsActive());

    const auto station = Find("Station");
    station->SetActive(false);
    StepSeconds(0.1);
    station->SetActive(true);
    MoveGirl(0, {8, 0, 0});
    StepSeconds(0.1);
    EXPECT_EQ(HitsOn(Girl(0), strike), 3) << "it works again after it was off";
}

TEST_F(Gears, ScriptsReachVolumesMachinesAndSurfaces) {
    StartWith(
        R"({"name": "All", "position": [9, 0, 0], "components": [{"type": "Game.SchoolTriggerBase", "maxTriggerTimes": 1},
        {"type": "MachineBase", "SkillId": SKILL, "_level": 4}, {"type": "SceneTrigger", "eTrigger": "wood"}]})");
    const auto all = Find("All");
    Scripts().SetGlobal("volume", all->Get<Game::SchoolTriggerBase>());
    Scripts().SetGlobal("machine", all->Get<MachineBase>());
    Scripts().SetGlobal("girl", Girl());
    Scripts().SetGlobal("body", Girl()->characterController());
    Scripts().SetGlobal("surface", all.Id());

    // The rows share one object and run in order, so each change stays in force for the rows after
    // it. The surface has to be looked up before DisableTrigger(false), after which its type reads
    // None.
    const std::pair<std::string, std::string> cases[] = {
        {"", "volume:CanDealEnterEvent(body) and not volume:CanDealExitEvent(body)"},
        {"volume.bEnabled = false", "volume:CanDealExitEvent(body) and not volume:CanDealEnterEvent(body)"},
        {"volume.triggerCount = 1", "volume:IsTouched() and not volume:CanDealExitEvent(body)"},
        {"volume:EnableTrigger()", "volume.bEnabled"},
        {"volume.touchBy = Game.ETouchPawnType.ETPT_Enemy", "not volume:CanDealEnterEvent(body)"},
        {"machine:NotifyCastDamage(girl) machine:NotifyCastDamage(nil)", "machine.Level == 4"},
        {"", "SceneTrigger.GetTriggerInfo(surface).bulletaudio == 'Play_Hit'"},
        {"volume:DisableTrigger(false)", "SceneTrigger.GetTriggerType(surface) == SceneTrigger.emTrigger.None"},
    };
    for (const auto& [statement, condition] : cases) {
        RunLua(statement);
        StepSeconds(0.2);
        EXPECT_TRUE(Eval<bool>(condition)) << condition;
    }
    // The machine was asked to cast twice, once on the girl and once on nil, and the nil call must
    // pass without a hit.
    EXPECT_EQ(HitsOn(Girl(), strike), 1);
}

TEST_F(Gears, AMachineTakesTheLevelThatTheFightSetsBeforeItStarts) {
    StartBattle({.starts = false, .scenery = R"({"name": "Machine", "components": [{"type": "MachineBase"}]})"});
    // The battle hasn't started, but the machine sets itself up in its own Started, at the monster
    // level of that moment, which is 1.
    StepSeconds(0.1);
    const auto machine = Find("Machine")->Get<MachineBase>();
    EXPECT_EQ(machine->DamageCom()->strengthLevel, 1);

    Game::GameMode::SetMonLevel(3);
    // The start event makes the machine set itself up again within this call, so the new level
    // shows without another step.
    Game::GameMode::instance->GameStart(-1);
    EXPECT_EQ(machine->DamageCom()->strengthLevel, 3);
}

TEST_F(Gears, ASecondSurfaceMarkerDoesNotRemoveTheFirst) {
    const auto crate = Engine::Scene::New("Crate");
    // The crate is off while the marker gets its eTrigger, so the value is in place by the time
    // the marker is switched on.
    crate->SetActive(false);
    crate->Add<SceneTrigger>()->eTrigger = SceneTrigger::emTrigger::wood;
    crate->SetActive(true);

    Testing::ExpectError("SceneTrigger ID conflict: Crate");
    // Switching the refused second marker off must leave the first one's entry in place, although
    // both have the same object's ID.
    crate->Add<SceneTrigger>()->SetEnabled(false);
    EXPECT_EQ(SceneTrigger::GetTriggerType(crate.Id()), SceneTrigger::emTrigger::wood);
}
