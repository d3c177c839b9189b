/*
 * Sets a monster up from its template row, resets it for reuse, and connects it to the game's
 * events and to its body. Init runs once per life, called by the spawner, by Started if the game
 * is already running, or by the game's start event. From then on Frame advances the timed work,
 * while pause and resume switch moving and casting through two fields. What the combat side
 * reports goes to the base class first where that has a part in it, and then to the body, which
 * shows it. Clear undoes all this, including the collisions switched off by IgnoreOtherUnits.
 */
#include "game/fight/monsters/SchoolAIController.h"
#include "engine/physics/CharacterMover.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/AIDrop.h"
#include "game/config/records/Units.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/NpcAISync.h"
#include "game/utils/RunState.h"

using namespace Engine;
REGISTER(SchoolAIController)

const Ref<SchoolAICharacter>& SchoolAIController::character() const {
    // Looked up on first use and then kept. While there is no body, each call looks again and
    // returns null.
    if (!_character) _character = Object()->Get<SchoolAICharacter>();
    return _character;
}

int SchoolAIController::monLevel() const { return _monLevel < 1 ? Game::GameMode::MonLevel() : _monLevel; }

// isCanMove is 0 or 1 and works as a factor: a speed of 4 at a rate of 1.5 gives 6, and 0 while
// paused.
float SchoolAIController::MoveVelocity() const { return MoveSpeed() * MoveSpeedRate * static_cast<float>(isCanMove); }

void SchoolAIController::Init(int Tid) {
    // Set first, so that Started and the start event leave a monster alone that the spawner has
    // set up.
    isInited = true;
    InitMonster(Tid, monLevel());

    // Before the body, which starts the state machine and casts the first elite skills.
    const Game::MonsterTemplateInfo* row = GetMonsterTemplate().get();
    // Without a template row the ranges become 0 and the monster can't be rolled, instead of
    // keeping values from an earlier life.
    CanRolled = row && row->CanRolled;
    SightRange = row ? row->sight : 0;
    ActiveAIAtkRange = row ? row->activeAIAtk : 0;
    AtkRange = row ? row->atkRange : 0;
    MoveSpeedRate = 1;

    character()->Init();
    if (const auto drop = Object()->Get<Game::AIDrop>()) drop->Restart();
    InitMonsterSkill();
    character()->InitInfiniteHpInfo(monLevel());
    AnimByOnlineClient = false;
}

void SchoolAIController::InitExtParams(const std::vector<AIData::FSpawnEnemyExtParam>& extParams) {
    // Cleared first, so a reused monster doesn't inherit the setting. If several parameters of
    // this type are given, the last one counts.
    character()->isInfiniteHpLayer = false;
    for (const auto& param : extParams) {
        if (param.paramType != AIData::emSpawnExtParamType::InfiniteHpLayer) continue;
        character()->isInfiniteHpLayer = true;
        character()->infiniteHpStrengthId = Text::To<int>(param.paramValue);
    }
}

// Leaves isInited set, so neither Started nor the start event sets the monster up again; its next
// life needs a direct call of Init.
void SchoolAIController::Clear() {
    SchoolBaseController::Clear();

    potionalTargets.clear();
    priorityAttackCamp.clear();
    // These two setters only take a target over. SetCurrentTarget and AimSkillAt would publish the
    // clearing on the room server.
    SetCurrentTargetServer(nullptr);
    SetCachedTarget(nullptr);
    lastFindTargetTime = 0;

    currentSkillID = 0;
    bFirstLookTarget = false;
    _relesedPosition = {};
    _isFaceTarget = false;
    IsCanChangeDirection = false;
    EachFrameCheckAtackName.clear();
    isCanCastSkill = true;

    CustomPath.clear();
    customPathIdx = 1;
    isCanMove = 1;
    isIgnoreCol = false;
    // Without this, a reused monster would go on passing through the units it ignored before.
    IgnoreOtherUnits(false);

    fsmState = eFsmState::FSM_State_1;
    LastHealthRatio = 0;
    InvincibleTime = 0;
}

// Works in pairs of colliders and records each pair it switches off, so that exactly those are
// restored. Units that appear after the call still collide until it is made again.
void SchoolAIController::IgnoreOtherUnits(bool ignores) {
    const Ref<Collider> own = characterController();
    if (!own) return;

    if (!ignores) {
        // A recorded collider may have gone with its unit in the meantime.
        for (const Ref<Collider>& other : ignoredColliders)
            if (other) Physics::Ignore(own, other, /*ignore=*/false);
        ignoredColliders.clear();
        return;
    }

    for (const auto& unit : Game::DamageCompentList::Instance().ComList) {
        const Ref<Collider> other = unit->Controller ? unit->Controller->Object()->Get<Collider>() : nullptr;
        // Skips units without a collider, the monster itself, and pairs already recorded, so
        // repeated calls only add newcomers.
        if (!other || other == own || std::ranges::count(ignoredColliders, other)) continue;
        Physics::Ignore(own, other);
        ignoredColliders.push_back(other);
    }
}

void SchoolAIController::Started() {
    SchoolBaseController::Started();
    // Before the game is ready, the monster waits for NotifyGameStart instead.
    if (!isInited && Game::RunState::isInited) Init(TemplateId);
}

void SchoolAIController::Enabled() { ListenToGame(true); }

// The base would drop the combat component here; a monster keeps it until Clear.
void SchoolAIController::Disabled() { ListenToGame(false); }

void SchoolAIController::End() { ListenToGame(false); }

void SchoolAIController::Destroyed() {
    SchoolBaseController::Destroyed();
    ListenToGame(false);
}

void SchoolAIController::ListenToGame(bool listens) {
    using Game::eEventName;
    using Handler = void (SchoolAIController::*)(const Game::EventArguments&);
    // One table serves both directions, so whatever is added is removed with the same event and
    // handler.
    static constexpr std::pair<eEventName, Handler> Handlers[] = {
        {eEventName::OnNotifyGameStart, &SchoolAIController::NotifyGameStart},
        {eEventName::OnNotifyGirlDeath, &SchoolAIController::NotifyGirlDeath},
        {eEventName::OnNotifyGamePause, &SchoolAIController::OnGamePause},
        {eEventName::OnNotifyGameGoOn, &SchoolAIController::OnGameGoOn},
    };

    for (const auto& [event, handler] : Handlers) {
        if (listens)
            Game::GlobalEvent::AddLuaEvent(event, {this, handler});
        else
            Game::GlobalEvent::RemoveLuaEvent(event, {this, handler});
    }
}

void SchoolAIController::Frame() {
    SchoolBaseController::Frame();
    UpdatePacedAttack();
    UpdateActiveAttack();
    UpdateInvincible();
}

void SchoolAIController::UpdateInvincible() {
    // Once the time has run out, this keeps the removal below from repeating. With 0.05 s left and
    // frames of 0.02 s, the skill goes on the third frame, at -0.01.
    if (InvincibleTime <= 0) return;

    InvincibleTime -= Time::Delta();
    if (InvincibleTime <= 0) RemoveStateSkillEffect(InvincibleSkillId);
}

void SchoolAIController::NotifyGameStart(const Game::EventArguments&) {
    if (!isInited) Init(TemplateId);
}

// Chooses a new target when the girl that the current skill is aimed at dies. The deaths of others
// change nothing, nor does an event for a monster that is dead, inactive or not set up.
void SchoolAIController::NotifyGirlDeath(const Game::EventArguments& parm) {
    if (!isInited || !Object()->IsActive() || IsDead() || parm.empty()) return;

    using Girl = Ref<SchoolPlayerController>;
    // The event's argument can hold any type, so it is tested before it is converted.
    const Girl girl = parm[0].CanBe(TypeOf<Girl>()) ? parm[0].As<Girl>() : nullptr;
    if (!girl || girl->Object() != _cachedTarget) return;

    // The dead girl is dropped first, so the aim doesn't stay on her if the selection finds
    // nobody.
    AimSkillAt(nullptr);
    lastFindTargetTime = 0;
    SelectHostileTarget();
}

void SchoolAIController::OnGamePause(const Game::EventArguments&) {
    // MoveVelocity becomes 0 through this, without touching the speed or its rate.
    isCanMove = 0;
    isCanCastSkill = false;
    Game::UI_Fight::ClearOnOffFireState();
}

// Sets both fields outright, whatever they held before the pause.
void SchoolAIController::OnGameGoOn(const Game::EventArguments&) {
    isCanMove = 1;
    isCanCastSkill = true;
}

// Returns what publishes the monster's states; null anywhere but on the room server.
static Ref<Online::NpcAISync> StatePublisher(const SchoolAIController& monster) {
    // The combat component is tested before it is used, and the publisher itself may also be null;
    // callers check the result.
    if (!Online::FightConfig::IsServer() || !monster.HasDamageCom()) return nullptr;
    return monster.DamageCom()->npcAISync;
}

void SchoolAIController::OnEnterAIState(const Ref<MachineState>& state) {
    if (const auto publisher = StatePublisher(*this)) publisher->OnEnterState(state);
}

void SchoolAIController::FixAIState(const Ref<MachineState>& state) {
    if (const auto publisher = StatePublisher(*this)) publisher->FixState(state);
}

void SchoolAIController::OnTakeDamage(OnTakeDamageInfo& info) {
    // The base gets the info first and may change it, so the test below reads the damage and
    // result as they stand afterwards.
    SchoolBaseController::OnTakeDamage(info);

    const bool isAttack = info.Damage > 0 && info.Launcher && info.Result != emAtcResult::Unvalid;
    // Only a real attack wakes the batch: it needs damage above 0, a launcher and a valid result.
    // Neutral monsters wake nobody.
    if (isAttack && character() && CharacterCamp() != ECharacterCamp::ECP_Neutrally) WakeBatch(info.Launcher->Object());
}

void SchoolAIController::OnWeaponShieldTakeDamage(const OnTakeDamageInfo& info, float HpRate) {
    SchoolBaseController::OnWeaponShieldTakeDamage(info, HpRate);
    character()->OnWeaponShieldTakeDamage(info, HpRate);
}

void SchoolAIController::OnAddHP(int nAdd, int overflow, int skillId) {
    SchoolBaseController::OnAddHP(nAdd, overflow, skillId);
    if (IsShowBlood) character()->RegisterBloodIcon(/*bRegister=*/true);
}

// Set anew by each hurt, so any result other than a shield hit ends the parry.
void SchoolAIController::OnHurt(emAtcResult res) { character()->IsParry = res == emAtcResult::Shield_Hit; }

// The base decides whether the body reacts. The answer is true either way, so a caller can't tell
// from it whether the state took hold; the next four work alike.
bool SchoolAIController::Frozen() {
    if (SchoolBaseController::Frozen()) character()->Frozen();
    return true;
}

bool SchoolAIController::Paralysis() {
    if (SchoolBaseController::Paralysis()) character()->Paralysis();
    return true;
}

bool SchoolAIController::Stun() {
    if (SchoolBaseController::Stun()) character()->Stun();
    return true;
}

bool SchoolAIController::Chaos() {
    if (SchoolBaseController::Chaos()) character()->Chaos();
    return true;
}

bool SchoolAIController::Stiff() {
    if (SchoolBaseController::Stiff()) character()->Stiff();
    return true;
}

// The removals go straight to the body, with no condition and no call of the base.
void SchoolAIController::RemoveFrozen() { character()->RemoveFrozen(); }

void SchoolAIController::RemoveParalysis() { character()->RemoveParalysis(); }

void SchoolAIController::RemoveStun() { character()->RemoveStun(); }

void SchoolAIController::RemoveChaos() { character()->RemoveChaos(); }

void SchoolAIController::RemoveStiff() { character()->RemoveStiff(); }

void SchoolAIController::OnBreakDown() {
    character()->OnBreakDown();
    Game::LevelAchieve::OnBreakDown(this);
}

void SchoolAIController::OnBreadDownOver() { character()->OnBreadDownOver(); }

void SchoolAIController::OnBreakRecover() { character()->OnBreakRecover(); }

void SchoolAIController::OnBreakReduce() { character()->OnBreakReduce(); }

// A body with a delay before its removal answers no; it is the same kind that SetMatDissloveOn
// lets dissolve.
bool SchoolAIController::CanDeathAttack() const { return character()->delayDestroy <= 0; }

bool SchoolAIController::IsInSpawnState() const { return character()->IsInSpawnState; }

std::vector<int> SchoolAIController::GetEliteSkills() const { return character()->GetEliteSkills(); }
