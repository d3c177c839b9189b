// How monsters enter the level, and what acts on all of them.
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/io/File.h"
#include "engine/machine/StateMachine.h"
#include "engine/navigation/NavigationAgent.h"
#include "game/assets/AssetCache.h"
#include "game/audio/Audio.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/config/records/Units.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/LevelChallenge.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/level/SpawnParams.h"
#include "game/fight/monsters/Destructibles.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/sound/LevelSound.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/GmCommands.h"

namespace Game {
using namespace Engine;
using AIData::FSpawnEnemyParam, AIData::FSpawnEnemyPlayerModelParam;
using Online::FightConfig;

// Brings monsters into the level and carries out the orders that reach all of them. The other ways
// to spawn lead to the SpawnEnemy that takes a position; it allocates the prefab, and SetUpMonster
// then configures, initialises and announces the monster. Orders to all monsters find their
// targets in DamageCompentList and walk a copy of it. Replacement rules are static and are looked
// up by map and monster, while computed strengths belong to the running level. Destructibles that
// register early wait in destructibleList until BeginDestructibleLogic starts them, nearest first.
std::vector<Ref<SchoolDestructibleController>> GameMode::destructibleList;
// The keys come from GetKey, so a map and an old monster have at most one rule. The underscore
// keeps map 1 with monster 23 ("1_23") apart from map 12 with monster 3 ("12_3").
SimpleDictionary<std::string, GameMode::ReplaceEnemyData> GameMode::dicReplaceEnemyData;

namespace {
constexpr int EliteBirthSound = 9001;
constexpr float RingWidth = 10; // metres
constexpr float RingSeconds = 0.1f;

// Hands the spawn's wishes to the monster, which reads them in its Init.
void Configure(SchoolAIController& monster, const FSpawnEnemyParam& wish) {
    // A copy, because the wish is const and IsPetNpc is called for what it writes into its
    // arguments.
    int level = wish.Level;
    int petStrength = 0;
    SingleFighting::IsPetNpc(wish.enemyID, level, petStrength);
    monster.SetMonLevel(level);

    monster.TemplateId = wish.enemyID;
    monster.charType = wish.charType;
    monster.CanAutoAim = wish.isAutoAim;
    monster.IsActiveAttack = wish.IsActiveAttack;
    monster.priorityAttackCamp.push_back(wish.PriorityAttackCamp);
    monster.priorityAttackBatchId = wish.priorityAttackBatchId;
    monster.bLockPriorityAttackCamp = wish.bLockPriorityAttackCamp;
    monster.IsDropItem = wish.bDropItem;
    monster.DropID = wish.dropId;
    monster.DropCount = wish.dropCount;
    monster.bDontDropHE = wish.DontDropHE;
    monster.CustomPath = wish.moveCurve;

    SchoolAICharacter& body = *monster.character();
    body.BitrhWay = wish.birthWay;
    body.BirthMovements = wish.birthVelocity;
    // Read from the object, which must therefore stand in its place before Configure runs.
    body.BirthPosition = monster.Object()->Position();
    body.birthEffectDelay = wish.birthEffectDelay;
    body.randomSkillId = wish.randomSkillIds;
    body.IsBornedStartAi = wish.IsBornedStartAi;
    body.IsInitDisableCollision = wish.IsInitDisableCollision;
    monster.InitExtParams(wish.extParams);
}

void SetTag(SceneObject& object, AIData::emSpawnType type) {
    // The tags are in the order of emSpawnType's values, from 0 to 2. Any other value leaves the
    // tag as it is; a negative one becomes huge in the cast and fails the same test.
    constexpr const char* Tags[] = {"Enemy", "NPC", "Destructible"};
    if (const auto index = static_cast<std::size_t>(type); index < std::size(Tags)) object.SetTag(Tags[index]);
}

bool CanAnimate(const SchoolAIController& monster) {
    const auto animator = monster.character() ? monster.character()->animator() : nullptr;
    return animator && animator->Controller();
}

// Tells the achievements, the voices and the challenge rules of a new monster.
void Announce(SchoolAIController& monster) {
    // Needs the finished monster: type, camp and hit points are read here, so Init and
    // SetCharacterCamp must have run.
    DamageCompent& combat = *monster.DamageCom();
    if (combat.MonsterType == emMonsterType::Boss) LevelAchieve::AddBossTotalHP(combat.MaxHitPoint());
    if (combat.CharacterCamp == ECharacterCamp::ECP_Hostage) LevelAchieve::AddHostageTotalHP(combat.MaxHitPoint());
    // Counts every monster, so the hit points of a boss or a hostage go into two totals.
    LevelAchieve::AddMonsterTotalHP(combat.MaxHitPoint());

    // The range includes Elite4 and stops short of Tank.
    if (combat.MonsterType >= emMonsterType::Elite4 && combat.MonsterType < emMonsterType::Tank)
        Audio::PlaySound(EliteBirthSound, monster.Object());
    LevelSound::Ins().AddEnemy(combat);
    LevelChallenge::ChallengeModeBuffTakeEffect(combat);
    LevelChallenge::ChallengeHideEffective(combat);
}

// Returns a copy, the last unit first, since deaths change the list.
std::vector<Ref<SchoolAIController>> LiveMonsters() {
    // Holds only units that have a SchoolAIController and a character. Callers that kill test each
    // entry again, since one death may take other monsters with it.
    std::vector<Ref<SchoolAIController>> monsters;
    const DamageComs& units = DamageCompentList::Instance().ComList;
    for (auto unit = units.rbegin(); unit != units.rend(); ++unit)
        if (const auto monster = (*unit)->Controller.As<SchoolAIController>(); monster && monster->character())
            monsters.push_back(monster);
    return monsters;
}

bool IsEnemy(const SchoolBaseController& unit) {
    using enum ECharacterCamp;
    // Names the camps that are spared, so a camp added to the enum later counts as an enemy until
    // it is listed here.
    const ECharacterCamp camp = unit.CharacterCamp();
    return camp != ECP_Player && camp != ECP_Neutrally && camp != ECP_Destructible && camp != ECP_Hostage;
}

// Starts the destructibles, which are sorted by distance, one ring at a time.
Routine StartInRings(std::vector<Ref<SchoolDestructibleController>> waiting) {
    // The list is taken by value because the coroutine still needs it after its caller has
    // returned. Even the nearest destructibles start a frame later.
    co_await NextFrame();
    float radius = RingWidth;
    // The radius only grows, which works because the list is sorted. A destructible 35 metres away
    // has the squared distance 1225: it passes 100, 400 and 900 with a wait at each and starts at
    // radius 40, about 0.3 seconds after the first ring.
    for (const auto& destructible : waiting) {
        // Tested again after each wait, since the destructible may be gone by then. Both sides are
        // squared, which spares a square root.
        for (; destructible && destructible->distance >= radius * radius; radius += RingWidth)
            co_await Seconds(RingSeconds);
        if (destructible) Log::Guard("a destructible's start", [&] { destructible->CustomStart(); });
    }
}
} // namespace

// ---- Spawning

Ref<SceneObject> GameMode::SpawnEnemy(const FSpawnEnemyParam& inParams, Vec3 position, Rotation rotation,
                                      const std::string& batchId, const BornCallback& onBornEnemyHandle,
                                      const std::shared_ptr<FSpawnEnemyPlayerModelParam>& PlayerModel,
                                      std::uint16_t dmgIndex) {
    if (isGameEnded()) return nullptr;
    const auto row = NpcDataMgr::Loaded().GetMonsterTemplateInfo(inParams.enemyID);
    if (!row) return nullptr;

    const auto object = AssetCache::Alloc(row->PrefabPath, AssetType::Monster, position, rotation);
    if (!object) {
        // HasFailedSpawnCheck reads this count at the level's end. The callback still runs, so
        // that a caller who waits for the monster learns that none will come.
        ++SpawnMonsFailCount;
        Logger::Error("Monster {0} cannot be spawned: there is no prefab \"{1}\".", inParams.enemyID, row->PrefabPath);
        onBornEnemyHandle(nullptr);
        return nullptr;
    }

    // Switched off before the object is placed, so that the agent does not interfere with the
    // position. It is not switched on again here.
    if (const auto agent = object->Get<NavigationAgent>()) agent->SetEnabled(false);
    object->SetPosition(position);
    object->SetRotation(rotation);

    // An object without this controller is handed out as it is and changes neither of the spawn
    // counts.
    if (const auto monster = object->Get<SchoolAIController>()) {
        // Comes before all assignments, so that it cannot undo them.
        monster->Reset();
        // Index, batch and model are set before SetUpMonster, so that they are in place when Init
        // runs.
        monster->serverDamageIndex = dmgIndex;
        monster->BatchId = batchId;
        // Copies the model, so the monster does not share the caller's object.
        monster->PlayerModel = PlayerModel ? std::optional(*PlayerModel) : std::nullopt;
        SetUpMonster(*monster, inParams);
        // Comes after Init, when the monster has its index. A prefab file named "Wolf" and the
        // index 12 give "Wolf_index_12".
        object->SetName(Text::Format("{0}_index_{1}", Path::StemOf(row->PrefabPath), monster->Index()));
    }
    onBornEnemyHandle(object);
    return object;
}

void GameMode::SetUpMonster(SchoolAIController& monster, const FSpawnEnemyParam& inParams) {
    ++SpawnMonsSuccessCount;
    if (auto* destructible = dynamic_cast<SchoolDestructibleController*>(&monster))
        destructible->needUpdateDeadPos = true;
    Configure(monster, inParams);
    monster.Init(inParams.enemyID);

    // Must follow Init, so that the wish has the last word on the camp; None keeps the one the
    // monster has.
    if (inParams.CharacterCamp != ECharacterCamp::None) monster.SetCharacterCamp(inParams.CharacterCamp);
    monster.DamageCom()->random.offset = DrawRandomOffset();
    SetTag(*monster.Object(), inParams.spawnType);
    // A negative value means that there is no wish, while 0 is a value of its own.
    if (inParams.UiderType >= 0) monster.UiderType = inParams.UiderType;
    // Set once camp, tag and random offset are in place, and before others are told of the
    // monster.
    monster.InitComplete = true;

    // Such a monster stays in the level and is only counted.
    if (!CanAnimate(monster)) ++AnimFailCount;
    Announce(monster);
}

Ref<SceneObject> GameMode::SpawnEnemy(const FSpawnEnemyParam& inParams, const ObjectRef& bornPlace,
                                      const std::string& batchId, const BornCallback& onBornEnemyHandle,
                                      std::uint16_t dmgIndex) {
    // The place must not be null here. SpawnEnemyLua sees to that by choosing a substitute before
    // it calls.
    return SpawnEnemy(inParams, bornPlace->Position(), bornPlace->Rotation(), batchId, onBornEnemyHandle, nullptr,
                      dmgIndex);
}

Ref<SceneObject> GameMode::SpawnEnemy(const FSpawnEnemyParam& inParams,
                                      const std::shared_ptr<FSpawnEnemyPlayerModelParam>& PlayerModel,
                                      const ObjectRef& bornPlace, const std::string& batchId,
                                      const BornCallback& onBornEnemyHandle) {
    // Leaves dmgIndex at 0, so no unit index of the server's range is asked for.
    return SpawnEnemy(inParams, bornPlace->Position(), bornPlace->Rotation(), batchId, onBornEnemyHandle, PlayerModel);
}

Ref<SceneObject> GameMode::SpawnEnemyLua(int NpcTid, int NpcLevel, const ObjectRef& bornPlace, int charType, int skill1,
                                         int skill2, int skill3, int skill4) {
    FSpawnEnemyParam wish;
    wish.enemyID = NpcTid;
    wish.Level = NpcLevel;
    wish.charType = static_cast<AIData::EAICharType>(charType);
    // Unused skills stay in the text as zeros: 5, 0, 0 and 0 become "5,0,0,0".
    wish.randomSkillIds = Text::Format("{0},{1},{2},{3}", skill1, skill2, skill3, skill4);

    // Only the wish is sent, so `bornPlace` has no effect on an online client.
    if (FightConfig::IsOnlineClient()) {
        Online::MessageCallMonster::SendToServer(wish);
        return nullptr;
    }
    // Without a place the fight camera must exist already, since its playerTrans stands in. The
    // fixed batch name lets PauseAllEnemy leave these monsters out.
    return SpawnEnemy(wish, bornPlace ? bornPlace : fightCamera->playerTrans, "debugEditor");
}

// ---- Replacements

std::string GameMode::GetKey(int mapID, int enemyID) { return Text::Format("{0}_{1}", mapID, enemyID); }

void GameMode::AddReplaceEnemyData(int mapID, int oldEnemyID, int newEnemyID) {
    // Overwrites an earlier rule for the same map and monster, so the last one added holds.
    dicReplaceEnemyData.GetOrAdd(GetKey(mapID, oldEnemyID)) = {mapID, oldEnemyID, newEnemyID};
}

void GameMode::AddSomeReplaceEnemyData(const std::vector<ReplaceEnemyData>& datas) {
    for (const ReplaceEnemyData& rule : datas) AddReplaceEnemyData(rule.mapID, rule.oldEnemyID, rule.newEnemyID);
}

// Once a map's own rule is gone, a rule for any map applies there again. That one is removed by
// passing AnyMap.
void GameMode::RemoveReplaceEnemyData(int mapID, int enemyID) { dicReplaceEnemyData.Remove(GetKey(mapID, enemyID)); }

void GameMode::RemoveSomeReplaceEnemyData(const std::vector<ReplaceEnemyData>& datas) {
    // The new id plays no part: the rule for this map and old monster goes, even if it has since
    // been given another replacement.
    for (const ReplaceEnemyData& rule : datas) RemoveReplaceEnemyData(rule.mapID, rule.oldEnemyID);
}

std::optional<GameMode::ReplaceEnemyData> GameMode::GetReplaceEnemyData(int mapID, int enemyID) {
    // The map's own rule comes first. With {3, 10, 20} and {-1, 10, 30}, monster 10 becomes 20 on
    // map 3 and 30 on the others. SpawnEnemy does not look here, so the caller has to apply the
    // rule before spawning.
    for (const int map : {mapID, ReplaceEnemyData::AnyMap})
        if (const ReplaceEnemyData* rule = dicReplaceEnemyData.Find(GetKey(map, enemyID))) return *rule;
    return std::nullopt;
}

std::shared_ptr<MonsterStrength> GameMode::GetMonsterStrength(int StrengthID) {
    return instance ? instance->mapCacheMonsterStrength.Get(StrengthID) : nullptr;
}

void GameMode::AddMonsterStrength(int StrengthID, std::shared_ptr<MonsterStrength> ms) {
    // Replaces an existing entry; without a level the strength is dropped.
    if (instance) instance->mapCacheMonsterStrength[StrengthID] = std::move(ms);
}

// ---- All monsters

void GameMode::PauseAllEnemy(bool bPause, const std::string& batchId) {
    // An empty batch id spares no one. Unlike in KillAllEnemy the camp is not asked for, so
    // hostages stop too.
    for (const auto& monster : LiveMonsters())
        if (monster && (batchId.empty() || monster->BatchId != batchId))
            monster->character()->SwitchFsmState(bPause ? "Idle" : "Think");
}

void GameMode::KillAllEnemy() {
    for (const auto& monster : LiveMonsters())
        if (monster && IsEnemy(*monster))
            monster->character()->NotifySuicide(/*inSuicide=*/true, /*isDestoryImmediately=*/true,
                                                /*forceDestroy=*/false);
}

void GameMode::DestoryAllEnemy() {
    // Copied directly and not through LiveMonsters, because enemies with another kind of
    // controller must go as well. The copy is needed because the list may change while units are
    // destroyed.
    const DamageComs units = DamageCompentList::Instance().ComList;
    for (auto unit = units.rbegin(); unit != units.rend(); ++unit) {
        const auto controller = (*unit)->Controller;
        if (!controller || !controller->baseCharacter() || !IsEnemy(*controller)) continue;
        controller->baseCharacter()->DestroySelf();
    }
}

void GameMode::PrintAllEnemyFSMStatus() {
    for (const auto& monster : LiveMonsters())
        if (const auto machine = monster->character()->mainPms)
            Logger::Warn("PrintAllEnemyFSMStatus {0} - {1}", monster->Object()->Name(), machine->ActiveName());
}

void GameMode::SetLastMonsPos(Vec3 pos, Rotation roa) {
    // Returns before the count too, so this function does not raise nowCount on a server.
    if (FightConfig::IsServer()) return;
    lastMonsPos = pos;
    lastMonsRoa = roa;
    // Each call counts as one kill, so it must be made once per death.
    ++nowCount;
}

void GameMode::SetStaticMosCount(int count) {
    MonsCount = count;
    // A new total starts the kills from zero, whereas AddStaticMosCount raises the total and keeps
    // them.
    nowCount = 0;
}

// ---- Destructibles

void GameMode::RegisterDestructibleController(const Ref<SchoolDestructibleController>& controller) {
    // Without a level the controller waits as well; the list is static and can be filled before
    // the level exists.
    if (instance && instance->hasInitDestructible)
        controller->CustomStart();
    else
        destructibleList.push_back(controller);
}

void GameMode::BeginDestructibleLogic(const ObjectRef& transPlayer) {
    if (!instance) return;
    // Set before the list is taken, so that a destructible registering from now on starts at once
    // and is not left waiting.
    instance->hasInitDestructible = true;

    // Empties the shared list, so a second call does not start the same destructibles again.
    auto waiting = std::exchange(destructibleList, {});
    // Must come before the distances, because that loop uses each entry without a test.
    std::erase_if(waiting, [](const auto& destructible) { return !destructible; });
    const Vec3 centre = (transPlayer ? transPlayer : instance->Object())->Position();
    // Squared metres, as StartInRings expects: an offset of 3 and 4 metres gives 25, not 5.
    for (const auto& destructible : waiting)
        destructible->distance = (destructible->Object()->Position() - centre).SquaredLength();
    // Stable, so destructibles at the same distance start in the order in which they registered.
    std::ranges::stable_sort(waiting, {}, [](const auto& destructible) { return destructible->distance; });
    instance->Start(StartInRings(std::move(waiting)));
}
} // namespace Game
