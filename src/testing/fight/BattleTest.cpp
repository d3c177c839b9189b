/*
 * Builds a small level from a scene text, starts it and gives tests a grip on its units and state
 * machines. StartBattle writes the content, loads the map, waits for its enter event and then sets
 * up camera, squad, screens and machine in a fixed order before the game starts. The other methods
 * rely on the objects this creates, such as GameMode::instance and the local team, so they come
 * after it. A missing object or a failed spawn throws at once instead of giving the test a null
 * reference.
 */
#include "testing/fight/BattleTest.h"
#include "core/Random.h"
#include "engine/bundle/Bundle.h"
#include "engine/machine/StateMachine.h"
#include "engine/random/Random.h"
#include "engine/scene/Scene.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Levels.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/preload/AssetPreload.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/maps/Map.h"
#include "game/online/room/RoomPlayer.h"
#include "game/ui/dialogs/Loading.h"

namespace Testing {
using namespace Engine;
using namespace Game;

namespace {
constexpr int MapId = 9000;

// WriteLevel replaces SCENERY with further children of World, next to the floor, so that they
// belong to its navigation surface. The floor is 1 m thick and centred at -0.5, which puts its top
// at height 0.
constexpr std::string_view SceneText = R"([
  {"name": "Camera", "tag": "MainCamera", "components": [{"type": "Camera"}]},
  {"name": "World", "components": [{"type": "NavigationSurface"}], "children": [
    {"name": "Floor", "layer": "road", "position": [0, -0.5, 0], "scale": [60, 1, 60],
     "components": [{"type": "BoxCollider"}]} SCENERY]},
  {"name": "Level", "components": [{"type": "Game.Map"}, {"type": "Game.FightingCamera"}, {"type": "Game.GameMode"}]}
])";

// Only registers the machine with the level and sends it nothing. RunMachine sends "BeginPlay"
// itself; a machine from the options waits for the start of the game.
Ref<StateMachine> AddMachine(std::string_view json) {
    const auto machine = Scene::New("Machine")->Add<StateMachine>();
    machine->SetGraph(MachineGraph::Read(json, "the test's machine", Bundle::Find));
    GameMode::instance->gameFsm.push_back(machine);
    return machine;
}

void BuildSquad(int girls) {
    // Open only if the test wants more girls than there is fighting data: with 3 entries, 4 girls
    // open it and 3 don't. Both values are assigned each time, so none is left over from an
    // earlier battle.
    GameMode::IsTestFightCountOpen = girls > SingleFighting::FightingDataCount();
    GameMode::TestFightingDataCount = girls;
    SingleFighting::Ins->InitFightingData(/*petGuid=*/0, /*isAutoPet=*/false);

    auto& squad = Fight::GetLocalPlayer()->fightData;
    // Drops surplus team members: with girls = 1, those at index 1 and above go. Entries that
    // aren't team members stay.
    std::erase_if(squad, [&](const auto& girl) { return girl->IsTeamMember && girl->Index >= girls; });
}
} // namespace

void BattleTest::StartBattle(const Options& options) {
    WriteLevel(options);

    // The handler is global and can outlive this call if the load fails, so it shares the flag
    // instead of referring to a local variable.
    const auto isEntered = std::make_shared<bool>(false);
    Map::onEnter = [isEntered](const std::shared_ptr<MapInfo>&) { *isEntered = true; };
    if (!Map::Load(MapId) || !StepUntil([&] { return *isEntered; }, 1)) throw Error("The test's battle did not load.");
    // The wait is over, so the scripts' own handler takes its place again. It did not run for this
    // load.
    Map::onEnter = Game::Lua::GetInPath<Map::Handler>("Map.OnEnter");

    const auto level = GameMode::instance;
    // Seeded after the load, so that numbers drawn while loading don't change the battle.
    Random::Seed(options.seed);
    level->fightCamera->InitCamera();
    DropMgr::ClearMonsterDrop();
    if (options.girls > 0)
        BuildSquad(options.girls);
    else
        Fight::Ins->InitLocal();
    Online::RandomGlobal::Ins.Init(options.seed);

    if (options.screen) Game::Lua::Call("UI.Open", "UI_HUD");
    if (options.girls > 0) {
        level->SpawnPlayer();
    } else {
        // SpawnPlayer isn't called without a squad, so the birth place and the level log are set
        // up here.
        level->bronPlace = level->Object();
        LevelLog::Init();
    }
    if (options.screen) Game::Lua::Call("UI.Open", "UI_Fight");

    // Must precede GameStart, or the machine would miss the start.
    if (!options.machine.empty()) AddMachine(options.machine);
    AssetPreload::BeginAsyncLoad();
    Loading::Hide();
    if (options.starts) level->GameStart(options.seconds);
    StepFrames();
}

void BattleTest::WriteLevel(const Options& options) {
    // The comma comes with the scenery, as an empty one would otherwise leave a trailing comma in
    // the JSON.
    const std::string scenery = options.scenery.empty() ? "" : ", " + options.scenery;
    AddFile("Scenes/TestBattle.scene", Text::Replace(SceneText, "SCENERY", scenery));
    // Each battle gets a new scene file, but only the first call, which sees 0, goes on to add the
    // map's row, start the systems and replace the handlers.
    if (battles++ > 0) return;

    AddRow("Map/map.txt", {{"id", std::to_string(MapId)}, {"scene", "TestBattle"}, {"type", "Chapter"}});
    StartAllSystems();
    // Tests look at the level itself, not at what the sample's scripts make of its end.
    Map::onPass = {};
    Map::onFailed = {};
    RunLua("LevelManager.WriteLog = function() end");
}

Ref<SchoolPlayerController> BattleTest::Girl(int index) {
    return Fight::GetLocalTeam()->members.at(index)->playerController;
}

void BattleTest::MoveGirl(int index, Vec3 position) {
    Girl(index)->Object()->SetPosition(position);
    // The member keeps a position of its own, which has to agree with the object's.
    Girl(index)->member->lastPosition = position;
}

Ref<SchoolAIController> BattleTest::SpawnMonster(int templateId, Vec3 position, const std::string& batchId) {
    return SpawnMonster({.enemyID = templateId}, position, batchId);
}

Ref<SchoolAIController> BattleTest::SpawnMonster(const AIData::FSpawnEnemyParam& monster, Vec3 position,
                                                 const std::string& batchId) {
    // Height is left out, so the monster stands upright: from (3, 2, 4) it looks along (-3, 0,
    // -4). Right above or at the origin no direction remains, and it keeps the identity rotation.
    const Vec3 toOrigin{-position.x, 0, -position.z};
    const Rotation facing = toOrigin == Vec3() ? Rotation::Identity : Rotation::Along(toOrigin);
    const auto object = GameMode::instance->SpawnEnemy(monster, position, facing, batchId);
    if (!object) throw Error(Text::Format("Monster {0} could not be spawned.", monster.enemyID));
    return object->Get<SchoolAIController>();
}

Ref<SchoolAIController> BattleTest::SpawnDummy(int templateId, Vec3 position, const std::string& batchId) {
    const auto dummy =
        SpawnMonster({.enemyID = templateId, .DontDropHE = true, .IsBornedStartAi = false, .IsActiveAttack = false},
                     position, batchId);
    StepFrames();
    // A failed wait marks the test as failed but still returns the dummy, so the test runs on.
    EXPECT_TRUE(StepUntil([&] { return !dummy->IsInSpawnState(); }, 5)) << "the dummy is never born";
    return dummy;
}

Ref<StateMachine> BattleTest::RunMachine(std::string_view json) {
    const auto machine = AddMachine(json);
    // The level has usually started by now, so the new machine gets its start event directly.
    machine->Send("BeginPlay");
    return machine;
}

Ref<StateMachine> BattleTest::RunActions(std::string_view actions) {
    // ACTIONS becomes the content of an array, hence the commas between actions. "finished"
    // belongs to the state Run, while Yes and No stand at the top level, outside the states.
    constexpr std::string_view Graph = R"({
      "states": [{"name": "Run", "actions": [ACTIONS], "on": {"finished": "Done"}},
                 {"name": "Done"}, {"name": "Yes"}, {"name": "No"}],
      "on": {"Yes": "Yes", "No": "No"}})";
    return RunMachine(Text::Replace(Graph, "ACTIONS", actions));
}

Ref<SceneObject> BattleTest::Find(std::string_view nameOrPath) {
    const auto object = Scene::Find(nameOrPath, Include::Inactive);
    if (!object) throw Error(Text::Format("The scene has no object \"{0}\".", nameOrPath));
    return object;
}
} // namespace Testing
