// The level actions that bring monsters, loot and figures into the level.
#include "core/Random.h"
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/assets/Loaders.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Units.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/drops/DropOthers.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/MultiGirlMissionManager.h"
#include "game/fight/level/SpawnParams.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/moves/CurveCreator.h"
#include "game/fight/script/Game_SpawnWave.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;
using ObjectRef = Ref<SceneObject>;

// The wave of an offline level. If `bornPostions` has a CurveCreator, the monsters start at its curve and follow it.
class Game_SpawnEnemy : public Game_SpawnWave {
  public:
    Bindable<float> DelayShowMonTime = 0.0f; // seconds from choosing a point to its monster
    bool dontReadTable = false;              // ignores the waves of a multi-girl mission
    bool bThiefMonster = false;              // spawns the thieves of DropOthers

    // The size of the birth effect.
    bool bBornEffAdaption = false;   // scaled like the monster
    // Goes before `bBornEffAdaption` when both are on.
    bool bCustomizeEffScale = false; // scaled by `bornEffScale`
    float bornEffScale = 1;

    void OnEnter() override;

    DESCRIBE(Game_SpawnEnemy, (Game_SpawnWave), DelayShowMonTime, dontReadTable, bThiefMonster, bBornEffAdaption,
             bCustomizeEffScale, bornEffScale)

  protected:
    // Creates one monster. Returns null if that fails.
    virtual ObjectRef Spawn(const ObjectRef& bornPlace);

  private:
    // A floor in seconds for `internalTime`, applied in OnEnter.
    static constexpr float MinInternalTime = 0.05f;

    void CheckReplaceSpawnEnemy();
    bool TakeThieves();
    bool TakeMissionBatch();
    ObjectRef NextBirthPlace();
    void CreateEnemy();
    void SpawnAndGoOn(const ObjectRef& bornPlace);
    void Welcome(const ObjectRef& monster);

    // Filled by TakeThieves alone, so it stays empty for ordinary waves. The records are shared,
    // not copied: what Welcome writes into one is seen by every holder of it.
    std::vector<std::shared_ptr<DropOthers::SpecialThiefDrop>> thiefInfos;
    // ModelScale of the last monster that Spawn measured, and 1 before that. Kept up only while
    // `bBornEffAdaption` is on.
    float monScale = 1;
};

// Settles the wave's parameters and starts a chain of timers: CreateEnemy chooses a place and sets
// a timer, SpawnAndGoOn puts the monster there, counts it and may set the timer for the next
// CreateEnemy. Monsters therefore come one by one, and the action ends when the count is reached,
// when no place is found or when the game is over.
void Game_SpawnEnemy::OnEnter() {
    Game_Base::OnEnter();
    CheckReplaceSpawnEnemy();
    if (Online::FightConfig::IsOnline()) {
        Logger::Error("联机刷怪请使用：Game_SpawnEnemyPvp");
        FinishAction();
        return;
    }

    const bool isMission = GameMode::CurrSpawnType == emEnemySpawnType::EST_SpawnAll && !dontReadTable;
    // Thieves go before a mission's batch, so a thief wave never asks the mission. A wave that is
    // neither keeps the monsters and the number set on the action.
    const bool hasMonsters = bThiefMonster ? TakeThieves() : !isMission || TakeMissionBatch();
    // Also the index into `thiefInfos`, so it must be back at 0 before the first Spawn of each
    // entry.
    spawnedCount = 0;
    enemyLocation = PointsOf(bornPostions);
    if (!hasMonsters || enemyLocation.empty()) {
        FinishAction();
        return;
    }

    // 0 and 0.02 both become 0.05; a negative value is left as it is.
    if (internalTime >= 0 && internalTime < MinInternalTime) internalTime = MinInternalTime;
    CreateEnemy();
}

// Writes the new id into `enemyParams` itself, not into a copy for this entry. Without a rule for
// this map and monster nothing changes.
void Game_SpawnEnemy::CheckReplaceSpawnEnemy() {
    const auto rule = GameMode::GetReplaceEnemyData(Map::id(), enemyParams.enemyID);
    if (!rule) return;
    Logger::Warn("本关卡刷新怪物ID 替换：{0}->{1}", enemyParams.enemyID, rule->newEnemyID);
    enemyParams.enemyID = rule->newEnemyID;
}

// Takes one monster for each record, and returns false when there are none, which makes OnEnter
// finish at once. The usual loot is cleared because a thief's loot stands in its own record.
bool Game_SpawnEnemy::TakeThieves() {
    enemyParams.dropId = 0;
    enemyParams.dropCount = 0;
    thiefInfos = DropOthers::GetSpecialThiefDrop();
    enemyCount = static_cast<int>(thiefInfos.size());
    return enemyCount > 0;
}

// Overwrites the action's own level, skills and target camp with the mission's. Returns false,
// before touching those, if the mission has no batch for it.
bool Game_SpawnEnemy::TakeMissionBatch() {
    const auto mission = MultiGirlMissionManager::Instance();
    int eliteId = -1;
    if (!mission->GetBatchMonsterInfo(enemyParams.enemyID, enemyCount, eliteId)) return false;

    // An `eliteId` below 0 gives the text "-1". With 3, say, the skills of elite 3 are used, and
    // the monster becomes an elite only if that text is not empty.
    enemyParams.randomSkillIds = eliteId < 0 ? "-1" : mission->GetMonsterElitSkill(eliteId).value_or("");
    if (eliteId >= 0 && !enemyParams.randomSkillIds.empty()) enemyParams.charType = AIData::EAICharType::EACT_Elite;
    enemyParams.Level = mission->currMonsterLevel;
    enemyParams.PriorityAttackCamp = mission->GetMonsterTarget();
    return true;
}

// With a curve each monster of the wave starts at the same place, and the curve's points travel to
// it in `enemyParams`. So this has to run before Spawn.
ObjectRef Game_SpawnEnemy::NextBirthPlace() {
    if (const auto curve = bornPostions.Get() ? bornPostions.Get()->Get<CurveCreator>() : nullptr) {
        enemyParams.moveCurve = curve->Points3();
        return curve->TransStart();
    }
    return NextBirthPoint();
}

void Game_SpawnEnemy::CreateEnemy() {
    const ObjectRef place = NextBirthPlace();
    // Ends the whole wave, not just this monster: those still to come are dropped.
    if (!place || gameMode->isGameEnded()) {
        FinishAction();
        return;
    }

    // The place is captured by value, since the lambda runs after this method has returned.
    Timer::Add(DelayShowMonTime.Get(), {this, [this, place] { SpawnAndGoOn(place); }});
    ScheduleBirthEffect(place, bCustomizeEffScale ? bornEffScale : bBornEffAdaption ? monScale : 1);
}

ObjectRef Game_SpawnEnemy::Spawn(const ObjectRef& bornPlace) {
    // `spawnedCount` is raised only after Welcome, so it is still the index of this monster here:
    // the third one reads record 2.
    if (bThiefMonster && spawnedCount < std::ssize(thiefInfos)) enemyParams.enemyID = thiefInfos[spawnedCount]->monId;
    enemyParams.birthEffectDelay = DelayShowEffTime.Get();

    const ObjectRef monster = gameMode->SpawnEnemy(enemyParams, bornPlace, BatchID.Get(), {}, NextServerIndex);
    if (monster && bBornEffAdaption) {
        const auto body = monster->Get<SchoolAICharacter>();
        // A monster without a body or template counts as scale 1.
        monScale = body && body->templateInfo ? body->templateInfo->ModelScale : 1;
    }
    return monster;
}

// A monster that cannot be spawned counts all the same, so that the level never waits for it.
void Game_SpawnEnemy::SpawnAndGoOn(const ObjectRef& bornPlace) {
    Log::Guard(Describe(), [&] {
        if (const ObjectRef monster = Spawn(bornPlace)) Welcome(monster);
    });

    // Stands after the guarded call, because Spawn and Welcome both look up the thief by this
    // number and must get the same record.
    ++spawnedCount;
    if (spawnedCount >= GetSpawnEnemyCount())
        FinishAction();
    else if (spawnedCount >= SameExistEnemyCount.Get())
        Timer::Add(internalTime, {this, &Game_SpawnEnemy::CreateEnemy});
}

void Game_SpawnEnemy::Welcome(const ObjectRef& monster) {
    if (const auto unit = monster->Get<SchoolBaseController>(); unit && spawnedCount < std::ssize(thiefInfos)) {
        DropOthers::SpecialThiefDrop& thief = *thiefInfos[spawnedCount];
        // Ties the record to the spawned unit by its index. A record without loot is left untied.
        if (!thief.dropIds.empty() && !thief.counts.empty()) thief.monIndex = unit->Index();
    }
    if (registerCharTagToCG) CG_ObjectMap::Get().setObject(charTag.Get(), monster);

    const auto leader = lookAtPlayer ? playerController() : nullptr;
    // Hands over where the leader stands at this moment, or nothing if `lookAtPlayer` is off or
    // there is no leader.
    SetUpMonster(monster, leader ? std::optional(leader->Object()->Position()) : std::nullopt);
}

// The same for monsters that wear a girl's model.
class Game_SpawnEnemy_PlayerModel final : public Game_SpawnEnemy {
  public:
    AIData::FSpawnEnemyPlayerModelParam PlayerModel;

    DESCRIBE(Game_SpawnEnemy_PlayerModel, (Game_SpawnEnemy), PlayerModel)

  private:
    // Takes the place of the base's Spawn in full, so the monster's id comes straight from
    // `enemyParams` and `monScale` is not measured. Each monster gets its own copy of the model
    // settings.
    ObjectRef Spawn(const ObjectRef& bornPlace) override {
        const auto model = std::make_shared<AIData::FSpawnEnemyPlayerModelParam>(PlayerModel);
        return gameMode->SpawnEnemy(enemyParams, model, bornPlace, BatchID.Get());
    }
};

// Puts up a girl's model that is no unit, or removes the object of that name.
class Game_SpawnFakePlayer final : public Game_InstantAction {
  public:
    // Given to the new model, and searched for on removal, so both actions must use the same name.
    std::string name = "FakePlayer";
    bool destroyFakePlayer = false;
    ObjectParameter point;
    int girlId = 0;
    std::string headPath;
    std::string bodyPath;
    std::string hairPath;
    std::string weaponPath1;
    std::string weaponPath2;
    std::string animPath;
    float animatorSpeed = 1;
    std::string animName;
    float normallizeTime = 0;

    DESCRIBE(Game_SpawnFakePlayer, (Game_InstantAction), name, destroyFakePlayer, point, girlId, headPath, bodyPath,
             hairPath, weaponPath1, weaponPath2, animPath, animatorSpeed, animName, normallizeTime)

  private:
    void Run() override {
        if (destroyFakePlayer) {
            Utils::Destroy(Scene::Find(name));
            return;
        }

        const auto model =
            Utils::GetPlayerModel(girlId, headPath, bodyPath, hairPath, weaponPath1, weaponPath2, animPath, "");
        if (!model) return;
        model->SetName(name);
        // Without a point the model stays where it was created.
        if (const ObjectRef place = point.Get()) {
            model->SetPosition(place->Position());
            model->SetRotation(place->Rotation());
        }

        const auto animator = model->Get<Animator>();
        if (!animator) return;
        if (!animName.empty()) animator->Play(animName, 0, normallizeTime);
        // A speed of 0 holds the model still in its pose.
        animator->SetSpeed(animatorSpeed);
    }
};

// Drops loot at the children of an object.
class Game_SpawnPickup final : public Game_InstantAction {
  public:
    ObjectParameter spawnParent;
    std::vector<int> dropId;
    int dropCount = 0;
    bool useOffset = false;
    bool maybeChangePos = true;
    bool pointRandom = false; // draws the points, each once before any is used again
    bool dropRandom = false;

    DESCRIBE(Game_SpawnPickup, (Game_InstantAction), spawnParent, dropId, dropCount, useOffset, maybeChangePos,
             pointRandom, dropRandom)

  private:
    void Run() override {
        const ObjectRef parent = spawnParent.Get();
        const int points = parent ? parent->ChildCount() : 0;
        const int kinds = static_cast<int>(dropId.size());
        // Guards the remainders and draws below, which need at least one point and one kind.
        if (points == 0 || kinds == 0) return;

        std::vector<bool> isUsed;
        for (int i = 0; i < dropCount; ++i) {
            // Starts a new round after each full pass. With 3 points and 7 drops the marks are
            // cleared at drops 0, 3 and 6, so RandomPoint always finds a free point.
            if (i % points == 0) isUsed.assign(points, false);
            const int point = pointRandom ? RandomPoint(isUsed) : i % points;
            // In order, the kinds repeat: 2 kinds and 5 drops give 0, 1, 0, 1, 0. Random draws may
            // repeat a kind at once.
            const int id = dropId[dropRandom ? GetRandom().Range(0, kinds) : i % kinds];
            DropMgr::Drop(parent->Child(point)->Position(), id, 1, useOffset, /*pickRange=*/0, maybeChangePos);
        }
    }

    // The shared table is short and may never yield a certain point, so the draws are limited.
    int RandomPoint(std::vector<bool>& isUsed) {
        constexpr int MaxDraws = 512;
        const int points = static_cast<int>(isUsed.size());
        int point = GetRandom().Range(0, points);
        // Needs at least one free point, or it would not end. After 512 draws it steps to the next
        // point, wrapping round: with 4 points, 3 and 0 used and the last draw 3, it goes to 0 and
        // then takes 1.
        for (int draws = 1; isUsed[point]; ++draws)
            point = draws < MaxDraws ? GetRandom().Range(0, points) : (point + 1) % points;
        isUsed[point] = true;
        return point;
    }
};

REGISTER(Game_SpawnEnemy, Game_SpawnEnemy_PlayerModel, Game_SpawnFakePlayer, Game_SpawnPickup)
