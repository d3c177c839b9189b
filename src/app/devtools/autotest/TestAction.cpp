/*
 * Runs a timed trial of monsters and girls inside a level. BeginTest checks the conditions, stops
 * the level's state machines and makes the component, and Init fills the pool of monsters and the
 * table of cards. From then on Frame drives two independent clocks: DoMonster takes queued states
 * or spawns the next monster, whose states CastFsmSkill queues, and DoGril lets CreateGirl switch
 * between bringing a girl and casting her skill. monId outlives the single monster, so a skill
 * shared by several is queued once.
 */
#include "app/devtools/autotest/TestAction.h"
#include "app/devtools/Gate.h"
#include "app/devtools/autotest/TestSquad.h"
#include "core/Logger.h"
#include "engine/bundle/TextAsset.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Items.h"
#include "game/config/records/Levels.h"
#include "game/config/tables/CsvFile.h"
#include "game/config/tables/TableReaders.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/moves/AI_CastSkill.h"
#include "game/fight/preload/AssetPreloadScheme.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/Utils.h"
#include <set>

REGISTER(Game::TestAction, Game::TestAction::Fsm_State)

namespace Game {
using namespace Engine;

namespace {
constexpr int CardNamesRow = 2;

// The monsters that the preload lists of all maps name.
std::set<int> KnownMonsters() {
    // A set, because many maps may name the same monster. It also sorts the ids, and as the pool
    // is emptied from its end, the highest id comes first.
    std::set<int> monsters;
    for (const auto& [id, map] : FileMapBaseInfoReader::LoadFile()) {
        const std::string list = Text::Format("{0}/LevelResource/Level{1}.json", AssetPreloadScheme::Root, id);
        if (!Assets::Load<TextAsset>(list, Assets::Way::Temp10, /*showError=*/false)) continue; // most maps have none
        const auto resource = AssetPreloadScheme::LoadResource(list);
        if (!resource) continue;
        for (const auto& [monster, info] : resource->monInfo) monsters.insert(monster);
    }
    return monsters;
}
} // namespace

void TestAction::BeginTest() {
    if (!DevTools::Allow("The action test")) return;
    // Checked before anything is touched, so a refused start leaves the level as it was.
    if (!GameMode::instance || !Map::isFight() || Online::FightConfig::IsOnline()) {
        MessageBox::Simple("请在单机关卡中运行测试！！");
        return;
    }

    for (const auto& machine : GameMode::instance->gameFsm)
        if (machine) machine->SetEnabled(false);
    gameObj = Scene::New("TestAction");
    gameObj->Add<TestAction>()->Init();
    UI_Fight::SwitchDebugSkill();
}

void TestAction::Init() {
    const std::set<int> monsters = KnownMonsters();
    // Without monsters the card table stays empty too. Frame still runs but finds nothing to do:
    // DoMonster has no action to take and CreateGirl stops at the table's size.
    if (monsters.empty()) return;
    monsterPool.assign(monsters.begin(), monsters.end());
    // Makes the first monster step due at once; the girls' clock starts at 0 and is due as well.
    monFlgTime = Time::StepNow();
    ccTable = CsvFile::Load<CharacterCardItemBaseInfo>("Item/CharacterCard.txt", CardNamesRow);
}

void TestAction::Created() { DevTools::Admit(*this); }

void TestAction::Frame() {
    if (GameMode::IsEnd()) return;
    DoMonster();
    DoGril();
}

// ---- Monsters

void TestAction::DoMonster() {
    if (monFlgTime > Time::StepNow()) return;

    // The next monster comes only when the states of the last one are used up. CreateMonster
    // refills actionPool as a side effect.
    if (actionPool.empty() && !monsterPool.empty()) {
        const int id = monsterPool.back();
        monsterPool.pop_back();
        if (curMonster) Scene::Destroy(curMonster);
        CreateMonster(id);
    }
    // A monster without new skills leaves the clock alone, so the next one is tried in the next
    // frame and not after two seconds.
    if (actionPool.empty()) return;

    curAction = actionPool.back();
    // Taken out before the switch, so a state that fails is not tried again.
    actionPool.pop_back();
    if (curAction.fsm && curAction.state) Log::Guard("TestAction", [this] { curAction.fsm->Switch(curAction.state); });
    monFlgTime = Time::StepNow() + StepSeconds;
}

void TestAction::CreateMonster(int id) {
    const auto team = Fight::GetLocalTeam();
    // The leader is needed as the place to spawn at. The id has already left the pool, so a
    // monster that can't be made is passed over.
    if (!GameMode::instance || !team || !team->leader) return;
    const ObjectPtr monster = GameMode::instance->SpawnEnemyLua(id, /*NpcLevel=*/1, team->leader->Object(),
                                                                /*charType=*/0, 0, 0, 0, 0);
    if (!monster) return;
    curMonster = monster;
    CastFsmSkill(monster);
}

void TestAction::CastFsmSkill(const ObjectPtr& monster) {
    // The insertion both asks and marks: its second value is true the first time a skill is seen.
    // It has to stay last in the condition, or a disabled action would mark its skill as done.
    const auto castsNewSkill = [this](const Ref<Action>& action) {
        const auto cast = action.As<AI_CastSkill>();
        return cast && action->IsEnabled() && monId.insert(cast->skillID).second;
    };
    const bool isWhole = Log::Guard("TestAction", [&] {
        for (const auto& machine : monster->AllBelow<StateMachine>(Include::Inactive))
            for (const auto& state : machine->States())
                if (std::ranges::any_of(state->Actions(), castsNewSkill)) actionPool.push_back({machine, state});
    });
    if (!isWhole) Logger::Error("State machine error!");
}

// ---- Girls

void TestAction::DoGril() {
    if (girlFlgTime > Time::StepNow()) return;
    CreateGirl();
    // Moves on even if CreateGirl did nothing, unlike the monsters' clock.
    girlFlgTime = Time::StepNow() + StepSeconds;
}

void TestAction::CreateGirl() {
    const auto team = Fight::GetLocalTeam();
    if (!team) return;

    if (girl_skill) {
        // Returns before the flag flips, so after the last card the girls' part stays at rest.
        if (ccIndex >= ccTable.size()) return;
        // Takes the girl on trial from the table and fills the other two places with its first
        // card; just index 0 is used below.
        const auto group = AutoTestGirl::CreateCardGroup({ccTable[ccIndex++], ccTable[0], ccTable[0]});
        int power = 0;
        if (const auto girl = CreateGirlData(team, group, power, /*index=*/0))
            Utils::ChangeGirl(girl, /*changeIndex=*/0, /*Recover=*/true, /*skillEnterCD=*/false);
    } else if (const auto first = team->GetMember(0)) {
        // ccIndex already points to the next card, hence the 1 less. It can't go below 0, since
        // girl_skill starts as true and flips only after a card was taken.
        first->playerController->CastSkill(ccTable[ccIndex - 1]->TacticalSkill, /*level=*/1);
    }
    girl_skill = !girl_skill;
}

// The squad counts her shield when she joins it.
std::shared_ptr<PlayerFightingData>
TestAction::CreateGirlData(const std::shared_ptr<TeamFighting>&,
                           const std::shared_ptr<AutoTestGirl::TestCardGroup>& group, int& power, int index) {
    power = 0;
    const auto row = group ? group->GetCardByindex(index) : nullptr;
    if (!row) return nullptr;

    const auto weapon = EquipManager::GetDefaultWeapon(row->WeaponType);
    // A missing weapon is let through here because NewGirl answers it with null.
    if (weapon) weapon->SetLevel(1);
    return TestSquad::NewGirl(TestSquad::NewCard(row->G(), row->D(), row->P(), row->L(), /*level=*/1), weapon, index,
                              power);
}
} // namespace Game
