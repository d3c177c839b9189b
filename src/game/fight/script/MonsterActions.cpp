// The level actions that command the living monsters of a batch. An empty batch name means all monsters.
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "game/assets/AssetCache.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/weapons/WeaponController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SpawnParams.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/script/Game_Base.h"

using namespace Engine;
using namespace Game;

// Removes the monsters after a delay, without a death.
class Game_DestroyEnemy final : public Game_InstantAction {
  public:
    std::string batchID;
    float delayTime = 0;

    DESCRIBE(Game_DestroyEnemy, (Game_InstantAction), batchID, delayTime)

  private:
    void Run() override {
        for (const auto& monster : LivingMonsters(batchID)) {
            // A monster that dies meanwhile may have handed its object on to another one.
            Timer::Add(delayTime, {monster, [monster, index = monster->Index()] {
                                       if (monster->HasDamageCom() && monster->Index() == index)
                                           monster->character()->DestroySelf();
                                   }});
        }
    }
};

class Game_KillAllEnemy final : public Game_InstantAction {
  public:
    std::string batchID;
    Bindable<bool> IsDestoryImmediately;

    Game_KillAllEnemy() { isLedByServer = true; }

    DESCRIBE(Game_KillAllEnemy, (Game_InstantAction), batchID, IsDestoryImmediately)

  private:
    void Run() override {
        for (const auto& monster : LivingMonsters(batchID))
            monster->character()->NotifySuicide(/*inSuicide=*/true, IsDestoryImmediately.Get(), /*forceDestroy=*/false);
    }
};

// Halts or resumes every monster outside the batch.
class Game_PauseAllEnemy final : public Game_InstantAction {
  public:
    bool isPause = false;
    std::string batchId;

    DESCRIBE(Game_PauseAllEnemy, (Game_InstantAction), isPause, batchId)

  private:
    void Run() override { GameMode::PauseAllEnemy(isPause, batchId); }
};

// Wakes monsters that were spawned without `IsBornedStartAi`. An empty name wakes none.
class Game_StartMonsterAI final : public Game_InstantAction {
  public:
    Bindable<std::string> MonsterBatchId;

    DESCRIBE(Game_StartMonsterAI, (Game_InstantAction), MonsterBatchId)

  private:
    void Run() override {
        if (MonsterBatchId.Get().empty()) return;
        for (const auto& monster : LivingMonsters(MonsterBatchId.Get())) monster->character()->IsBornedStartAi = true;
    }
};

class Game_SetEnemyCollider final : public Game_InstantAction {
  public:
    AIData::emSpawnType spawnType{}; // not read
    std::string batchID;
    bool canColliderEnable = false;

    DESCRIBE(Game_SetEnemyCollider, (Game_InstantAction), spawnType, batchID, canColliderEnable)

  private:
    void Run() override {
        for (const auto& monster : LivingMonsters(batchID))
            if (const auto collider = monster->Object()->Get<Collider>()) collider->SetEnabled(canColliderEnable);
    }
};

// Puts the monsters of the batch `customTag` at an object. An empty name moves none.
class Game_SetEnemyPostion final : public Game_InstantAction {
  public:
    ObjectParameter EnemyPosition;
    std::string customTag;

    DESCRIBE(Game_SetEnemyPostion, (Game_InstantAction), EnemyPosition, customTag)

  private:
    void Run() override {
        if (!EnemyPosition.Get() || customTag.empty()) return;
        for (const auto& monster : LivingMonsters(customTag))
            monster->Object()->SetPosition(EnemyPosition.Get()->Position());
    }
};

// Scales the weapon of the first monster of a template.
class Game_ChangeMonsterWeaponScale final : public Game_InstantAction {
  public:
    int MonsterID = 0;
    std::vector<std::string> bones; // not read
    float x = 0;
    float y = 0;
    float z = 0;

    DESCRIBE(Game_ChangeMonsterWeaponScale, (Game_InstantAction), MonsterID, bones, x, y, z)

  private:
    void Run() override {
        const auto unit = DamageCompentList::Instance().FindByMonsterId(MonsterID);
        if (const auto weapon = unit ? unit->Controller->Object()->Below<WeaponController>() : nullptr)
            weapon->Object()->SetLocalScale({x, y, z});
    }
};

// Turns the monsters towards an object or a point.
class Game_EnemyLookAt final : public Game_Base {
  public:
    std::string batchID;
    ObjectParameter targetObject;
    Bindable<Vec3> targetPosition; // in the object's own space if there is one, else in the world
    Bindable<Vec3> upVector;
    Bindable<bool> keepVertical = true; // looks level
    bool everyFrame = true;

    // Authored for the editor's debug line, which the game does not draw.
    Bindable<bool> debug = false;
    Bindable<Color> debugLineColor;

    void OnEnter() override {
        Game_Base::OnEnter();
        enemys = LivingMonsters(batchID);
        OnLateUpdate();
        if (!everyFrame) FinishAction();
    }

    void OnLateUpdate() override {
        const auto target = targetObject.Get();
        if (!target && !targetPosition.IsSet()) return;

        Vec3 point = target ? target->ToWorld(targetPosition.Get()) : targetPosition.Get();
        std::erase_if(enemys, [](const auto& monster) { return !monster || monster->IsDead(); });
        for (const auto& monster : enemys) {
            if (keepVertical.Get()) point.y = monster->Object()->Position().y;
            monster->Object()->LookAt(point, upVector.Or(Vec3::Up));
        }
    }

    DESCRIBE(Game_EnemyLookAt, (Game_Base), batchID, targetObject, targetPosition, upVector, keepVertical, debug,
             debugLineColor, everyFrame)

  private:
    Monsters enemys;
};

// Halts the monsters' own behaviour while they play an animation state.
class Game_EnemyPlayAnimation final : public Game_Base {
  public:
    std::string batchID;
    std::string animationStateName;
    float normalizeTime = 0;
    int loopTime = 1;          // plays to wait for; 0 plays until the state is left
    float advancedPer = 0.06f; // the share of a play by which they are released early
    float animatorSpeed = 1;

    void OnEnter() override {
        Game_Base::OnEnter();
        performers.clear();
        if (animationStateName.empty()) {
            FinishAction();
            return;
        }

        for (const auto& monster : LivingMonsters(batchID)) {
            const auto body = monster->character();
            body->SwitchFsmState("Idle");
            body->SetBool("bMove", false);
            body->PlayAnimation(animationStateName, 0, normalizeTime);
            body->SetAnimtorSpeed(animatorSpeed);
            performers.push_back({.body = body});
        }
    }

    void OnUpdate() override {
        if (ReleaseShare() <= 0) return;

        for (Performer& performer : performers)
            if (IsDone(performer)) Release(performer);
        std::erase_if(performers, [](const Performer& performer) { return !performer.body; });
        if (performers.empty()) FinishAction();
    }

    void OnExit() override {
        for (Performer& performer : performers) Release(performer);
        performers.clear();
    }

    DESCRIBE(Game_EnemyPlayAnimation, (Game_Base), batchID, animationStateName, normalizeTime, loopTime, advancedPer,
             animatorSpeed)

  private:
    struct Performer {
        Ref<SchoolAICharacter> body; // null once released
        bool hasBegun = false;
    };

    float ReleaseShare() const { return static_cast<float>(loopTime) - advancedPer; }

    bool IsDone(Performer& performer) const {
        if (!performer.body || performer.body->Controller()->IsDead()) return true;
        const auto animator = performer.body->animator();
        if (!animator || !animator->HasState(0, StateKey(animationStateName).hash)) return true;

        const StateInfo playing = animator->Current();
        if (!playing.Is(animationStateName)) return performer.hasBegun;
        performer.hasBegun = true;
        return playing.share >= ReleaseShare();
    }

    static void Release(Performer& performer) {
        const auto body = std::exchange(performer.body, nullptr);
        if (body && body->Controller()->IsAlive()) body->SwitchFsmState("Think");
    }

    std::vector<Performer> performers;
};

REGISTER(Game_DestroyEnemy, Game_KillAllEnemy, Game_PauseAllEnemy, Game_StartMonsterAI, Game_SetEnemyCollider,
         Game_SetEnemyPostion, Game_ChangeMonsterWeaponScale, Game_EnemyLookAt, Game_EnemyPlayAnimation)
