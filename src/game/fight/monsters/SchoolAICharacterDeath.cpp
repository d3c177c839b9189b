// How a monster dies and leaves the battle.
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/machine/StateMachine.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/routine/Routine.h"
#include "game/audio/Audio.h"
#include "game/camera/CameraEffects.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/combat/skills/SkillData.h"
#include "game/combat/skills/Tags.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Skills.h"
#include "game/config/records/Units.h"
#include "game/effects/EffectPool.h"
#include "game/fight/ai/Reactions.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/drops/DropOthers.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/FreeFall.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/online/FightConfig.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/GlobalStatus.h"
#include "game/utils/Utils.h"

using namespace Engine;
using Game::DamageConfig;
using Game::EffectPool;
namespace Tags = Game::Tags;

namespace {
constexpr float CorpseSecondsWithDeathSkill = 30; // the corpse outlives what it has cast
constexpr float LastMonsterDelaySeconds = 0.8f;   // gives the camera time to get there
constexpr float ExplosionChance = 0.3f;           // of an ordinary kill
constexpr int ExplosionShakeId = 7;
constexpr float ExplosionSeconds = 2; // for a corpse that is removed within a second
constexpr float SuicideEffectSeconds = 1;
constexpr float DeathAnimationDoneShare = 0.9f;

// The slow motion and the camera push that celebrate the kill of an elite.
struct EliteKillEffect {
    emMonsterType type;
    // A scale of 1 with no recovery time keeps normal speed, so the gold elite gets the camera
    // push alone.
    float timeScale;
    float recoverSeconds;
    float changeRatio;
    float pushSeconds;
    float pushStrength;
};

// Rows are matched by the template's type; a type without a row dies with neither slow motion nor
// push.
constexpr EliteKillEffect EliteKillEffects[] = {
    {emMonsterType::EliteGold, 1, 0, 0.5f, 0.4f, 2},
    {emMonsterType::Elite4, 0.1f, 0.4f, 0.5f, 0.4f, 2},
    {emMonsterType::Elite5, 0.1f, 0.4f, 0.5f, 0.4f, 2},
    {emMonsterType::Elite6, 0.1f, 0.6f, 0.2f, 0.4f, 3},
};

// An info without a launcher, such as the empty one from NotifySuicide, counts as not by a girl.
// Once this returns true, the launcher may be dereferenced.
bool IsByGirl(const OnTakeDamageInfo& info) { return static_cast<bool>(info.Launcher.As<SchoolPlayerController>()); }

// Only passive and tactical skills count. The skill is looked up only for a girl's hit, and an id
// without a skill row gives false.
bool IsByGirlSkill(const OnTakeDamageInfo& info) {
    const auto skill = IsByGirl(info) ? DamageConfig::Instance->GetSkillBaseInfo(info.SkillId) : nullptr;
    return skill && (skill->SourceType == emSkillSourceType::emKSKILL_SOURCE_PASSIVE ||
                     skill->SourceType == emSkillSourceType::emKSKILL_SOURCE_TACTICAL);
}

// Callers compare the draw with a share between 0 and 1 and go ahead when it lies below, so a
// larger share means a likelier outcome.
float Draw(const SchoolAIController& monster) { return Game::Utils::GetRandom(monster.Object()).Rand(); }
} // namespace

void SchoolAICharacter::OnDeath(const OnTakeDamageInfo& info) {
    RegisterBloodIcon(/*bRegister=*/false);
    // NotifySuicide sets the same flag before it takes the health away, so a death reported as a
    // result stops here and the dying doesn't run twice.
    if (std::exchange(isHadDead, true)) return;

    // The second test keeps a missing launcher from counting as suicide when the controller is
    // null as well.
    if (info.Launcher == Controller().Get() && info.Launcher) IsSuicide = true;
    // Has to come before PrepareDied, because a death skill may lengthen delayDestroy, which
    // Explode and Died read.
    CastDeathSkills(info);
    if (IsByGirlSkill(info)) Game::LevelAchieve::KillMonsterBySkill();
    if (Online::FightConfig::IsServer() && !IsSuicide)
        ++Online::RoomPlayer::killMonsterNum.GetOrAdd(Controller()->TemplateId);
    PrepareDied(info.Result, info.attributeType, info, /*isDestoryImmediately=*/false);
}

void SchoolAICharacter::CastDeathSkills(const OnTakeDamageInfo& info) {
    const bool isByPlayer = info.Launcher && info.Launcher->Object()->Tag() == Tags::TAG_PLAYER;
    // For a destructible with two models only, and only when a player broke it. The skill has no
    // target and is cast where the object stands.
    if (bSwitchModle && isByPlayer && Controller()->deathCastSkill > 0)
        Controller()->CastAt(Controller()->deathCastSkill, nullptr, Object()->Position());

    // Replaces whatever the prefab asked for, including a value of zero or less, with which Died
    // would leave the corpse in place.
    if (eliteSkills.OnDeath()) delayDestroy = CorpseSecondsWithDeathSkill;
}

void SchoolAICharacter::NotifySuicide(bool inSuicide, bool isDestoryImmediately, bool forceDestroy) {
    if (IsLeftToServer()) return;
    // A forced removal goes through even for a monster that is already dying, which is how a
    // lingering corpse can be cleared away.
    if (isHadDead && !forceDestroy) return;

    // Read up front because the report at the end needs it, and DestroySelf may have ended this
    // life by then.
    const std::uint16_t index = Controller()->Index();
    if (!forceDestroy) {
        // Raised before the health drops, so that OnDeath returns early if the loss of health
        // leads there.
        isHadDead = true;
        Controller()->IsCanHitPointToZero = true; // the immortal, too
        Controller()->AddHPByPer(-100);
        FeignDeath();
        IsSuicide = inSuicide;
    }

    // NPCs leave without loot, death animation or corpse, as in a forced removal; the difference
    // is that their health has been emptied and isHadDead is set.
    if (forceDestroy || Object()->Tag() == Tags::TAG_NPC) {
        DestroySelf();
    } else {
        if (isDestoryImmediately) Controller()->RemoveAllEffect();
        // Selfharm counts as violent in ShowDeath, so this monster is never thrown and, unless its
        // type is plain, takes its explosion without a draw. An immediate removal never gets as
        // far as ShowDeath.
        const emAtcResult result = isDestoryImmediately ? emAtcResult::Unvalid : emAtcResult::Selfharm;
        // The empty info has no launcher, direction or weapon, so the steps below must cope
        // without them.
        PrepareDied(result, emAttributeType::Amont, {}, isDestoryImmediately);
    }

    const auto& room = Game::Fight::Ins->room;
    // Index 0 is not reported. Killer and skill are 0 because nobody else caused this death.
    if (Online::FightConfig::IsServer() && index != 0 && room)
        room->globalStatus->OnEnemyDeath(/*isKillSelf=*/true, index, /*killerId=*/0, /*skillId=*/0);
}

// Both ways of dying meet here: OnDeath after a killing hit, and NotifySuicide without one. An
// immediate removal goes straight to Died; otherwise the machine enters its death state, loot
// drops, and ShowDeath picks the way the corpse goes, each of which leads to Died later.
void SchoolAICharacter::PrepareDied(emAtcResult Result, emAttributeType attributeType, const OnTakeDamageInfo& info,
                                    bool isDestoryImmediately) {
    // ShowPart remembers each part, so the next life of the pooled object gets it back.
    for (const std::string& name : DeathHideObjName)
        if (!name.empty()) ShowPart(Game::Utils::SearchHierarchyForBone(Object(), name), false);
    // Must precede ShowDeath, which may start CheckDeathState as a routine; stopping routines
    // after that would leave the corpse waiting for its end.
    StopRoutines();
    SchoolCharacterBase::PrepareDied(Result, attributeType, info, isDestoryImmediately);

    // Frost and paralysis hold the animator at speed 0, and the death animation would never
    // advance.
    SetAnimtorSpeed(1);
    if (navObstacle) navObstacle->SetEnabled(false);
    DisableCollision(true);
    if (isDestoryImmediately) {
        Died(/*isDestoryImmediately=*/true);
        return;
    }

    // The running actions are finished before the death event is sent, and the monster's other
    // machines are stopped so that they don't go on acting for a corpse.
    FinishFsmAction(/*bFinish=*/true, /*FromDiedToFinish=*/true);
    SwitchFsmState(Tags::FSM_AI_DEATH);
    if (navAgent && navAgent->IsEnabled()) navAgent->SetSpeed(0);
    Controller()->isIgnoreCol = false;
    DisableAllNav();
    Controller()->ClearTargetEffect();

    PlayEliteKillEffect();
    DropLoot(info);
    ShowDeath(Result, attributeType, info);
}

void SchoolAICharacter::PlayEliteKillEffect() const {
    for (const EliteKillEffect& effect : EliteKillEffects) {
        if (!templateInfo || templateInfo->Type != effect.type) continue;
        Game::Timer::SetTimeScale(effect.timeScale, effect.recoverSeconds, /*bLerp=*/true, effect.changeRatio,
                                  /*IsUseRealTime=*/true);
        Game::KillMonsterAnimation::Play(effect.pushSeconds, effect.pushStrength);
    }
}

void SchoolAICharacter::DropLoot(const OnTakeDamageInfo& info) {
    SchoolAIController& monster = *Controller();
    // This flag governs the two ordinary drops only. The thief's drop, the DropID drop and the
    // health pack each follow their own conditions below.
    if (monster.IsDropItem) {
        // Without a girl as killer the position passed is the zero vector.
        Game::DropMgr::OnMonsterDeath(*this, IsByGirl(info) ? info.Launcher->Object()->Position() : Vec3{});
        Game::DropOthers::OnMonsterDeath(*this);
    }

    Game::DropOthers::OnSpecialThiefMonsterDeath(monster);
    if (monster.DropID > 0 && monster.DropCount > 0)
        Game::DropMgr::Drop(Object()->Position(), monster.DropID, monster.DropCount);
    if (!monster.bDontDropHE)
        Game::DropOthers::OnMonsterDeathHE(*this, SchoolBaseController::GetDamageCom(info.Launcher));
}

// Chooses how the corpse goes: thrown through the air, in an explosion, falling, or with its death animation.
void SchoolAICharacter::ShowDeath(emAtcResult result, emAttributeType attributeType, const OnTakeDamageInfo& info) {
    const DamageConfig& config = *DamageConfig::Instance;
    // Types listed here are neither thrown nor given an explosion by type or chance, but if frozen
    // they still shatter with the frozen effect.
    const bool isPlain =
        templateInfo && std::ranges::count(config.IgnoreDeathAnimType, static_cast<int>(templateInfo->Type));
    // A violent death skips the throw and needs no draw for its explosion.
    const bool isViolent = result == emAtcResult::Crit || result == emAtcResult::Deadly ||
                           result == emAtcResult::Selfharm || isBoomMonster;
    // A throw replaces everything below, the elite effect, the frozen effect and the sound
    // included.
    if (!isPlain && !isViolent && DeathFly(info)) return;

    std::string effect;
    std::string sound;
    // The draw is made only for a death that isn't violent: 0.2 lies below 0.3 and explodes, 0.5
    // does not.
    if (!isPlain && (isViolent || Draw(*Controller()) < ExplosionChance)) {
        effect = SkillData::GetNpcDeathEFF(Controller()->TemplateId, attributeType);
        sound = SkillData::GetNpcDeathAudio(Controller()->TemplateId, attributeType);
    }
    // Overrides the choice above, so a frozen monster shatters whatever the draw said.
    if (IsFrozen) {
        effect = config.FrozenDeathEffect;
        sound = config.FrozenDeathSound;
    }

    const Vec3 position = Object()->Position();
    ShowEliteDeathEffect();
    // An effect name may be missing even for a violent death; the corpse then falls or plays its
    // animation like any other.
    if (!effect.empty())
        Explode(effect, info);
    else if (!CheckFall())
        PlayDeathAnimation();
    if (!sound.empty()) Game::Audio::PlayInWorld(sound, position);
}

void SchoolAICharacter::ShowEliteDeathEffect() {
    if (!templateInfo) return;

    const DamageConfig& config = *DamageConfig::Instance;
    const auto& types = config.EliteDeadEffectType;
    // Types and effects are parallel lists. With types 3 and 5, type 5 gives index 1 and the
    // second effect; type 7 gives 2, the size of the list, and is rejected below. The second bound
    // covers an effect list shorter than the type list.
    const auto index = std::ranges::find(types, static_cast<int>(templateInfo->Type)) - types.begin();
    if (index < std::ssize(types) && index < std::ssize(config.EliteDeadEffect))
        Controller()->ShowShortEff(config.EliteDeadEffect[index], std::nullopt, /*scale=*/1);
}

void SchoolAICharacter::Explode(const std::string& effect, const OnTakeDamageInfo& info) {
    const Vec3 position = Object()->Position();
    Controller()->CameraShakeByInfo(NpcDataMgr::Loaded().GetCameraShakeInfo(ExplosionShakeId), position);

    // Points from the launcher to the monster and is used only if the hit has no direction of its
    // own.
    const Vec3 fromLauncher = info.Launcher ? position - info.Launcher->Object()->Position() : Object()->Forward();
    // Negated, so the corpse faces where the hit came from: struck along +x, it looks along -x.
    // The explosion takes its rotation from the object, so this comes before the spawn.
    Object()->SetForward(-info.DamageDir.value_or(fromLauncher));

    const ObjectRef explosion = EffectPool::Spawn(effect, position, Object()->Rotation());
    // With a delay of 0.5 the effect still gets its 2 seconds; with 30 it stays as long as the
    // corpse.
    if (explosion && explosion->IsActive())
        EffectPool::Free(explosion, delayDestroy > 1 ? delayDestroy : ExplosionSeconds);

    PlayAnimation(std::string(Tags::STAND));
    DisableAnimatorEffects(true);
    // Only the model goes. The object itself remains until the delay in Died has passed.
    if (skeletalModel) skeletalModel->SetActive(false);
    EnableShadowSimple(false);
    Died(/*isDestoryImmediately=*/false);
}

bool SchoolAICharacter::DeathFly(const OnTakeDamageInfo& info) {
    // Self-inflicted hits and hits without a direction or weapon never throw.
    const bool isThrowingHit =
        info.Launcher && info.Launcher != Controller().Get() && info.DamageDir && info.weaponType != emWeaponType::Null;
    if (!isThrowingHit) return false;

    const auto row = Game::GameConfig::GetNpcDeathFlyInfo(static_cast<int>(info.weaponType));
    // The row holds a percentage: 25 becomes 0.25, and draws below that throw the monster.
    if (!row || Draw(*Controller()) >= static_cast<float>(row->Random) * 0.01f) return false;

    const Ref<MachineState> state = FindFsmStateByName(Tags::FSM_AI_DEATHFLY);
    // The flight must be the first action of the state. If it isn't, nothing has been changed yet
    // and ShowDeath goes on with another way to die.
    const auto flight = state && !state->Actions().empty() ? state->Actions()[0].As<AI_DeathFly>() : nullptr;
    if (!flight) return false;

    // Filled in before the switch, so that the action has its direction and distance when the
    // state begins.
    flight->flyDir = Headings::Flat(*info.DamageDir).Normalized();
    flight->flyDistance = row->Distance;
    SwitchFsmState(Tags::FSM_AI_DEATHFLY);
    return true;
}

// The common end of a fall and of the death animation: the dissolve starts first and then runs
// while Died waits out the delay.
void SchoolAICharacter::DeathFlyComplete(bool isDestoryImmediately) {
    SetMatDissloveOn();
    Died(isDestoryImmediately);
}

bool SchoolAICharacter::CheckFall() {
    if (!IsFlyArea()) return false;

    // This path never starts CheckDeathState, which sets the flag for corpses on the ground.
    SetBool("bDeath", true);
    Object()->GetOrAdd<Game::FreeFall>()->Init(this, {this, [this] { DeathFlyComplete(false); }});
    return true;
}

void SchoolAICharacter::PlayDeathAnimation() {
    if (Object()->IsActive()) Start(CheckDeathState(Controller()->isTheLastMos ? LastMonsterDelaySeconds : 0));
}

Routine SchoolAICharacter::CheckDeathState(float delay) {
    if (delay > 0) co_await Seconds(delay);
    SetBool("bDeath", true);

    // Asked again each frame, and before isOver, which uses the animator without a check of its
    // own.
    const auto canAnimate = [this] { return animator() && animator()->IsReady(); };
    const auto isOver = [this] {
        const StateInfo playing = animator()->Current();
        // A clip of 2 seconds counts as over after 1.8. Until the animator has reached the state,
        // the name test keeps the wait going.
        return playing.Is("death") && playing.share > DeathAnimationDoneShare;
    };
    // Without a "death" state the loop would wait for a clip that never plays, so it is skipped
    // and the corpse goes on at once.
    if (CheckAnimationState("death"))
        while (canAnimate() && !isOver()) co_await EndOfFrame();

    // If the animator is gone or not ready there is nothing left to show, and the object is
    // removed without the delay.
    DeathFlyComplete(/*isDestoryImmediately=*/!canAnimate());
}

void SchoolAICharacter::Died(bool isDestoryImmediately) {
    if (navObstacle) navObstacle->SetEnabled(false);
    // Holds for an immediate removal too.
    if (delayDestroy <= 0) return; // the corpse stays

    DisableCollision(true);
    if (!isDestoryImmediately) {
        // Until then the object stays in the scene as a corpse without collision.
        CallLater("DestroySelf", delayDestroy);
        return;
    }

    if (!monsterSuicidePrefabPath.empty())
        EffectPool::Free(EffectPool::Spawn(monsterSuicidePrefabPath, Object()->Position(), Object()->Rotation()),
                         SuicideEffectSeconds);
    DestroySelf();
}
