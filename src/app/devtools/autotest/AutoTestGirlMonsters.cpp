// The monsters of the girl test.
#include "app/devtools/autotest/AutoTestGirl.h"
#include "core/Logger.h"
#include "engine/machine/StateMachine.h"
#include "engine/time/Time.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SpawnParams.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"

namespace Game {
using namespace Engine;
using enum DataWrite::testType;

namespace {
constexpr int ImmortalState = 72001;
constexpr float BreakRecovery = 0.1f; // the share of the gauge that comes back in each step
constexpr float SpawnDistance = 5;    // metres
constexpr float LineSpacing = 2.5f;   // metres
constexpr float MaxHeight = 1;        // metres above the ground

void MakeImmortal(DamageCompent& monster) { monster.AddSkillState(ImmortalState, /*Level=*/1, &monster); }
} // namespace

void AutoTestGirl::RemoveMonsters() {
    // The list is emptied before the loop, so whatever a dying monster sets off can change
    // `monsters` without disturbing this iteration.
    for (const Monster& monster : std::exchange(monsters, {})) {
        if (const auto controller = monster->Controller.As<SchoolAIController>(); controller && controller->character())
            controller->character()->NotifySuicide(/*inSuicide=*/true, /*isDestoryImmediately=*/true,
                                                   /*forceDestroy=*/false);
        // Runs even when no character is left to remove, so that each monster's record gets its
        // end.
        GameMode::instance->damageStatistic->FindMonsterSetDie(*monster);
    }
}

// One step for the monsters. The dead leave the list first, with their time of death recorded, so
// that KeepSpawnEnemy counts only the living when it fills the gaps.
void AutoTestGirl::UpdateMonster() {
    std::erase_if(monsters, [](const Monster& monster) {
        if (monster->IsAlive()) return false;
        GameMode::instance->damageStatistic->FindMonsterSetDie(*monster);
        return true;
    });
    // At a tenth per step, ten steps bring back a whole gauge.
    for (const Monster& monster : monsters)
        if (monster->breakState && monster->breakState->maxBreak > 0)
            monster->breakState->BreakRecoverByRate(BreakRecovery);
    KeepSpawnEnemy();
}

void AutoTestGirl::KeepSpawnEnemy() {
    const bool comesInWaves = CurrentMode() == invented_attack;
    // A new wave waits until the last monster of the old one is dead. In the other modes a dead
    // monster is replaced in the same step.
    if (comesInWaves && !monsters.empty()) return;

    FixPoints();
    // The statistics list every monster born in this run, so its size tells the wave: 0 born is
    // wave 0, ahead of the squad; 4 is wave 1, behind it; 8 is wave 2, ahead again. The divisor
    // must match the MonCount that EnterMode sets. It is worked out before the loop, so a whole
    // wave shares one place.
    const std::size_t wave = GameMode::instance->damageStatistic->monsters.size() / 4;
    const auto place = comesInWaves && wave % 2 == 1 ? bornPlace2 : bornPlace;
    // The cap is applied again here because a script can write MonCount directly, past the check
    // in TestBegin.
    while (std::ssize(monsters) < std::min(MonCount, MaxMonsters)) {
        const std::size_t before = monsters.size();
        SpawnEnemy(MonId, place);
        // Only OnBorn makes the list grow. If a spawn added nothing, trying again in this loop
        // could go on forever, so it gives up until the next step.
        if (monsters.size() > before) continue;
        Logger::Error("没有找到怪物模板:{0}", MonId);
        return;
    }
}

// The places follow from where the squad stood at first.
void AutoTestGirl::FixPoints() {
    const auto team = Fight::GetLocalTeam();
    const auto first = team ? team->GetMember(0) : nullptr;
    // Measured once per test: the squad moves about later, and the places must stay the same for
    // every girl.
    if (bornPlace || !first) return;

    const Vec3 position = first->Object()->Position();
    // A leader at the origin who looks along z gets the places z = 5 and z = -5.
    const Vec3 ahead = first->Object()->Forward().Normalized() * SpawnDistance;
    bornPlace = position + ahead;
    bornPlace2 = position - ahead;
    startPoint = team->CenterPosition();
    const Vec3 beside{LineSpacing, 0, 0};
    // The line runs along the world's x axis. For the leader above, the places are x = 0, 2.5 and
    // -2.5, all at z = 5.
    monLinePos = {*bornPlace, *bornPlace + beside, *bornPlace - beside};
}

void AutoTestGirl::SpawnEnemy(int monId, std::optional<Vec3> pos) {
    const auto team = Fight::GetLocalTeam();
    const auto first = team ? team->GetMember(0) : nullptr;
    if (!first || !pos) return;

    AIData::FSpawnEnemyParam wish;
    wish.enemyID = monId;
    wish.Level = MonLevel;
    wish.charType = AIData::EAICharType::EACT_Elite;
    GameMode::instance->SpawnEnemy(wish, *pos, first->Object()->Rotation(), "autoTest", &AutoTestGirl::OnBorn);
}

// Finishes a spawned monster: decides whether it acts and can die, enters it in the list and the
// statistics, and puts it in its place. KeepSpawnEnemy relies on this having run by the time
// SpawnEnemy returns.
void AutoTestGirl::OnBorn(const ObjectPtr& object) {
    const auto controller = object ? object->Get<SchoolAIController>() : nullptr;
    if (!controller) return;

    const Mode mode = CurrentMode();
    // In both attack modes the monsters' state machines are switched off, so they are mere
    // targets.
    const bool acts = mode != simple_attack && mode != invented_attack;
    for (const auto& machine : controller->character()->Machines())
        if (machine) machine->SetEnabled(acts);

    const Monster& monster = controller->DamageCom();
    if (immortal || mode == simple_attack || mode == simple_survival) MakeImmortal(*monster);
    monsters.push_back(monster);
    // The birth time is noted here; FindMonsterSetDie later adds the death to the same record.
    GameMode::instance->damageStatistic->monsters.push_back({.dmgCom = monster, .bornTime = Time::Now()});

    Vec3 position = object->Position();
    for (std::size_t place = 0; MonsterLine && place < monLineDmg.size(); ++place) {
        const auto holder = monLineDmg[place].lock();
        // A place is free when its holder is dead or gone, so a replacement takes over the spot of
        // the monster that fell. The holders are weak pointers and keep no dead monster in memory.
        if (holder && holder->IsAlive()) continue;
        monLineDmg[place] = monster;
        position = monLinePos[place];
        break;
    }
    // A monster born at height 1.4 is put down to 0, while one at 0.8 stays where it is.
    if (position.y > MaxHeight) position.y = 0;
    object->SetPosition(position);
}

// OnBorn reads `immortal` only at birth, so a change during a run reaches the monsters already
// there only through this call.
void AutoTestGirl::ImmortalMonster() {
    for (const Monster& monster : monsters) {
        if (!monster->IsAlive()) continue;
        if (immortal)
            MakeImmortal(*monster);
        else
            monster->RemoveStateSkillEffect(ImmortalState, /*isFloating=*/false);
    }
}
} // namespace Game
