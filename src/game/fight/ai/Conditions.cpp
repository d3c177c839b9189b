// The tests on which a monster's state machine branches. They run wherever the machine runs, online clients included.
#include "engine/animation/Animator.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/skills/SkillData.h"
#include "game/combat/skills/Tags.h"
#include "game/fight/ai/AI_Base.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"

using namespace Engine;

DEFINE_ENUM(EBuffCheckWay, int, Exist, NoExist, LayerGT, LayerLT, Equal, Layer)
DEFINE_ENUM(ETimeCheckWay, int, Seconds, PreSeconds)
DEFINE_ENUM(EHealthCheckWay, int, ReduceRatio, Range)

// A test that sends one of two events, once for each entry. It says no for a dead monster, and when it is cut short.
class AI_Condition : public AI_Base {
  public:
    void FinishAction() override { Answer(false); }

  protected:
    virtual bool Test() = 0;
    virtual const MachineEvent& EventFor(bool answer) const = 0;

    void Enter() override {
        if (CheckLogic()) Answer(Test());
    }

    void EnterWithoutMonster() override { Answer(false); }

    void Answer(bool answer) {
        if (!IsActive()) return;
        Finish();
        Send(EventFor(answer));
    }

    DESCRIBE(AI_Condition, (AI_Base))
};

// A test that also holds for the dead.
class AI_LastingCondition : public AI_Condition {
  public:
    bool IsCanExecuteLogic() override { return character() && controller(); }

    DESCRIBE(AI_LastingCondition, (AI_Condition))
};

// Is another unit of a camp near? With `bEveryFrame` it waits until one comes (`bCheckEnemyIn`) or the last has gone.
struct AI_CheckArroundChar final : AI_Condition {
    ECharacterCamp camp = ECharacterCamp::ECP_Enemy;
    float checkRange = 2;
    bool bEveryFrame = false;
    bool bCheckEnemyIn = false;
    MachineEvent trueEvent, falseEvent;

    void Enter() override {
        if (CheckLogic() && !bEveryFrame) Answer(Test());
    }

    void OnUpdate() override {
        if (Test() == bCheckEnemyIn) Answer(bCheckEnemyIn);
    }

    void Interrupt(bool) override {} // it goes on watching

    bool Test() override {
        return std::ranges::any_of(controller()->FindPawnBySphere(Position(), checkRange, camp),
                                   [this](const auto& unit) { return unit != controller().Get(); });
    }

    const MachineEvent& EventFor(bool answer) const override { return answer ? trueEvent : falseEvent; }

    DESCRIBE(AI_CheckArroundChar, (AI_Condition), camp, checkRange, bEveryFrame, bCheckEnemyIn, trueEvent, falseEvent)
};

// Tests a buff on the monster. The way `Layer` sends the entry of `layerEvents` for the number of stacks instead.
struct AI_Condition_CheckBuff final : AI_Condition {
    int buffid = 0;
    int buffLayer = 1;
    EBuffCheckWay checkWay = EBuffCheckWay::Exist;
    MachineEvent pass, nopass;
    std::vector<MachineEvent> layerEvents;

    int Layers() const {
        return controller() && controller()->HasDamageCom() ? controller()->DamageCom()->GetStateSkillLayer(buffid) : 0;
    }

    bool Test() override {
        switch (checkWay) {
        case EBuffCheckWay::Exist:
            return controller()->HasStateSkill(buffid);
        case EBuffCheckWay::NoExist:
            return !controller()->HasStateSkill(buffid);
        case EBuffCheckWay::LayerGT:
            return Layers() > buffLayer;
        case EBuffCheckWay::LayerLT:
            return Layers() < buffLayer;
        case EBuffCheckWay::Equal:
            return Layers() == buffLayer;
        default:
            return Layers() < std::ssize(layerEvents);
        }
    }

    const MachineEvent& EventFor(bool answer) const override {
        static const MachineEvent None;
        if (checkWay == EBuffCheckWay::Layer) return answer ? layerEvents[Layers()] : None;
        return answer ? pass : nopass;
    }

    DESCRIBE(AI_Condition_CheckBuff, (AI_Condition), buffid, buffLayer, checkWay, pass, nopass, layerEvents)
};

// Has health fallen by `reducePer` since AI_SaveHealth, or does it lie in one of `ranges`? Never during a break.
struct AI_Condition_CheckHealth final : AI_Condition {
    EHealthCheckWay checkWay = EHealthCheckWay::ReduceRatio;
    float reducePer = 0.2f;
    std::vector<FHealthRange> ranges;
    MachineEvent success, failure;

    bool Test() override {
        if (controller()->isBreak()) return false;

        const float health = controller()->GetHealthPercent();
        if (checkWay == EHealthCheckWay::ReduceRatio) return controller()->LastHealthRatio - health >= reducePer;
        return std::ranges::any_of(ranges,
                                   [=](const auto& range) { return range.bellow <= health && health <= range.up; });
    }

    const MachineEvent& EventFor(bool answer) const override { return answer ? success : failure; }

    DESCRIBE(AI_Condition_CheckHealth, (AI_Condition), checkWay, reducePer, ranges, success, failure)
};

// Has enough time passed since the birth or, with `bSaveNowTime`, since it last said yes?
struct AI_CheckTime final : AI_Condition {
    ETimeCheckWay checkWay = ETimeCheckWay::Seconds;
    float everyXSeconds = 0;
    float maxTime = 0;         // seconds
    float everyPreSeconds = 0; // a share of maxTime
    bool bSaveNowTime = true;
    MachineEvent success, failure;
    std::optional<float> since;

    bool Test() override {
        if (!since) since = character()->BornTime;

        const float passed = Time::Now() - *since;
        const bool isDue = checkWay == ETimeCheckWay::Seconds ? passed > everyXSeconds
                                                              : maxTime > 0 && passed / maxTime > everyPreSeconds;
        if (isDue && bSaveNowTime) since = Time::Now();
        return isDue;
    }

    void OnNewLife() override { since.reset(); }

    const MachineEvent& EventFor(bool answer) const override { return answer ? success : failure; }

    DESCRIBE(AI_CheckTime, (AI_Condition), checkWay, everyXSeconds, maxTime, everyPreSeconds, bSaveNowTime, success,
             failure)
};

// Says yes for its first `times` entries, and always if that is 0.
struct AI_CheckExecutionTimes final : AI_LastingCondition {
    int times = 0;
    MachineEvent yes, no;
    int entries = 0;

    bool Test() override { return times == 0 || ++entries <= times; }

    void OnNewLife() override { entries = 0; }

    const MachineEvent& EventFor(bool answer) const override { return answer ? yes : no; }

    DESCRIBE(AI_CheckExecutionTimes, (AI_LastingCondition), times, yes, no)
};

// Is one of the monster's machines in one of these states?
struct AI_CheckInState final : AI_Condition {
    std::vector<std::string> StateName;
    MachineEvent yse, no;

    bool Test() override {
        return std::ranges::any_of(character()->Machines(), [this](const Ref<StateMachine>& machine) {
            const Ref<MachineState> active = machine ? machine->ActiveState() : nullptr;
            return active && std::ranges::count(StateName, active->Name());
        });
    }

    const MachineEvent& EventFor(bool answer) const override { return answer ? yse : no; }

    DESCRIBE(AI_CheckInState, (AI_Condition), StateName, yse, no)
};

// Is this monster the player's pet, and has it learnt the skill?
struct AI_CheckPetSkillUnlock final : AI_LastingCondition {
    Bindable<int> skillId;
    MachineEvent trueEvent, falseEvent;

    bool Test() override {
        int level = 0;
        return skillId.Get() > 0 &&
               Game::SingleFighting::GetPetSkillLevel(controller()->TemplateId, skillId.Get(), level) && level > 0;
    }

    const MachineEvent& EventFor(bool answer) const override { return answer ? trueEvent : falseEvent; }

    DESCRIBE(AI_CheckPetSkillUnlock, (AI_LastingCondition), skillId, trueEvent, falseEvent)
};

// Does an enemy nearby carry this buff?
struct AI_HasStateSkill final : AI_Condition {
    static constexpr float SearchMetres = 8;

    int skillId = 0;
    MachineEvent yesEvent, noEvent;

    bool Test() override {
        const auto& enemies =
            controller()->FindPawnBySphere(Position(), SearchMetres, emCharacterRelation::Enemy, /*deathCanFind=*/true);
        return std::ranges::any_of(enemies, [this](const auto& enemy) { return enemy->HasStateSkill(skillId); });
    }

    const MachineEvent& EventFor(bool answer) const override { return answer ? yesEvent : noEvent; }

    DESCRIBE(AI_HasStateSkill, (AI_Condition), skillId, yesEvent, noEvent)
};

// Is the monster's guard broken? With `everyFrame` it waits for an answer that has an event.
struct AI_IsBreak final : AI_Condition {
    bool everyFrame = false;
    MachineEvent success, failure;

    AI_IsBreak() { wantsSteps = true; }

    void Enter() override {
        if (CheckLogic() && !everyFrame) Answer(Test());
    }

    void OnFixedUpdate() override {
        if (EventFor(Test())) Answer(Test());
    }

    bool Test() override { return controller()->isBreak(); }

    const MachineEvent& EventFor(bool answer) const override { return answer ? success : failure; }

    DESCRIBE(AI_IsBreak, (AI_Condition), everyFrame, success, failure)
};

// Says yes in any state but "Birth".
struct AI_IsCanExecuteLogic final : AI_Condition {
    MachineEvent sureEvent, falseEvent;

    bool Test() override { return State()->Name() != Game::Tags::FSM_AI_BIRTH; }

    const MachineEvent& EventFor(bool answer) const override { return answer ? sureEvent : falseEvent; }

    DESCRIBE(AI_IsCanExecuteLogic, (AI_Condition), sureEvent, falseEvent)
};

struct AI_IsDead final : AI_LastingCondition {
    MachineEvent success, failure;

    bool Test() override { return controller()->IsDead(); }

    const MachineEvent& EventFor(bool answer) const override { return answer ? success : failure; }

    DESCRIBE(AI_IsDead, (AI_LastingCondition), success, failure)
};

// Sends `noneEvent` if the monster must walk to get within a skill's reach, or within its attack range of a target that
// it can see. Otherwise, also without a target, it sends `sureEvent`.
struct AI_IsInRange final : AI_LastingCondition {
    int skillIndex = -1;
    MachineEvent sureEvent, noneEvent;

    bool Test() override {
        const float distance = GetDistance(Target());
        if (skillIndex >= 0) return distance <= SkillData::GetSkillDistance(skillIndex, 1);
        return distance <= controller()->AtkRange || distance >= controller()->SightRange;
    }

    const MachineEvent& EventFor(bool answer) const override { return answer ? sureEvent : noneEvent; }

    DESCRIBE(AI_IsInRange, (AI_LastingCondition), skillIndex, sureEvent, noneEvent)
};

struct AI_IsSuicide final : AI_LastingCondition {
    MachineEvent sureEvent, falseEvent;

    bool Test() override { return character()->IsSuicide; }

    const MachineEvent& EventFor(bool answer) const override { return answer ? sureEvent : falseEvent; }

    DESCRIBE(AI_IsSuicide, (AI_LastingCondition), sureEvent, falseEvent)
};

// Has the monster a target that it can attack? Never while it is hurt.
struct AI_IsTargetValid final : AI_Condition {
    MachineEvent YesEvent, NoEvent;

    bool Test() override { return !character()->IsInHurt && controller()->IsTargetValid(); }

    const MachineEvent& EventFor(bool answer) const override { return answer ? YesEvent : NoEvent; }

    DESCRIBE(AI_IsTargetValid, (AI_Condition), YesEvent, NoEvent)
};

// Has the monster been woken? With `everyFrame` it says so in every frame; `IsDelay` leaves out the entry.
struct AI_CheckStart final : AI_Base {
    MachineEvent isTrue, isFalse;
    bool everyFrame = false;
    bool IsDelay = false;
    float DelayTimeLength = 0; // graphs hold it; it has no effect

    void Enter() override {
        if (!IsDelay) OnUpdate();
        if (!everyFrame) FinishAction();
    }

    void OnUpdate() override { Send(controller()->IsActiveAttack ? isTrue : isFalse); }

    DESCRIBE(AI_CheckStart, (AI_Base), isTrue, isFalse, everyFrame, IsDelay, DelayTimeLength)
};

// Sends the entry of `sendEvent` for the number that AI_SaveState has stored.
struct AI_CheckState final : AI_Base {
    EventTarget eventTarget;
    std::vector<MachineEvent> sendEvent;

    void Enter() override {
        const auto index = static_cast<std::size_t>(controller()->fsmState);
        if (index < sendEvent.size()) Send(eventTarget, sendEvent[index]);
        FinishAction();
    }

    DESCRIBE(AI_CheckState, (AI_Base), eventTarget, sendEvent)
};

// Sends, in the next frame, the event of the first of these animator flags that is set. Finishes if none is.
struct AI_SendEventByAnimBool final : AI_Base {
    std::vector<MachineEvent> events;
    std::vector<std::string> AnimBoolName;

    void Enter() override {
        for (std::size_t i = 0; animator() && i < std::min(events.size(), AnimBoolName.size()); ++i) {
            if (!animator()->Bool(AnimBoolName[i])) continue;
            SendLater(events[i], 0);
            return;
        }
        FinishAction();
    }

    DESCRIBE(AI_SendEventByAnimBool, (AI_Base), events, AnimBoolName)
};

// Is a unit of this template in the level? On yes it relies on its event to leave the state.
struct AI_SelectMonsterForID final : AI_Base {
    int TemplateID = 0;
    MachineEvent yesEvent, noEvent;

    void Enter() override {
        CheckLogic();
        const bool isThere = std::ranges::any_of(Game::DamageCompentList::Instance().ComList, [this](const auto& unit) {
            return unit->Controller && unit->Controller->TemplateId == TemplateID;
        });

        Send(isThere ? yesEvent : noEvent);
        if (!isThere) FinishAction();
    }

    DESCRIBE(AI_SelectMonsterForID, (AI_Base), TemplateID, yesEvent, noEvent)
};

// Counts the units of a camp within `Range` metres into a variable. Empty lists let every template and batch pass.
struct AI_CountByRange final : AI_Base {
    int Range = 0;
    ECharacterCamp eCharacterCamp{};
    std::vector<int> MonsterID;
    std::vector<std::string> BatchID;
    Bindable<int> Count;

    bool Counts(const Game::DamageCompent& unit) const {
        if (unit.CharacterCamp != eCharacterCamp) return false;
        if (!MonsterID.empty() && !std::ranges::count(MonsterID, unit.MonsterTemplateId())) return false;
        if (BatchID.empty()) return true;

        const auto monster = unit.Controller.As<SchoolAIController>();
        return monster && std::ranges::count(BatchID, monster->BatchId);
    }

    void Enter() override {
        Game::ScratchComs near;
        Game::DamageCompentList::Instance().OverlapSphere(*near, Position(), static_cast<float>(Range),
                                                          /*FindAll=*/true);
        Count.Set(static_cast<int>(std::ranges::count_if(*near, [this](const auto& unit) { return Counts(*unit); })));
        FinishAction();
    }

    DESCRIBE(AI_CountByRange, (AI_Base), Range, eCharacterCamp, MonsterID, BatchID, Count)
};

REGISTER(AI_Condition, AI_LastingCondition, AI_CheckArroundChar, AI_Condition_CheckBuff, AI_Condition_CheckHealth,
         AI_CheckTime, AI_CheckExecutionTimes, AI_CheckInState, AI_CheckPetSkillUnlock, AI_HasStateSkill, AI_IsBreak,
         AI_IsCanExecuteLogic, AI_IsDead, AI_IsInRange, AI_IsSuicide, AI_IsTargetValid, AI_CheckStart, AI_CheckState,
         AI_SendEventByAnimBool, AI_SelectMonsterForID, AI_CountByRange)
