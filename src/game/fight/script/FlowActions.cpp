// The level actions that move a level's graph on, and those that send events to other graphs.
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/assets/AssetsUnload.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/script/Game_Base.h"

using namespace Engine;
using namespace Game;

// Ends the level.
class Game_Ended final : public Game_InstantAction {
  public:
    emGameEndType reason = emGameEndType::GET_Success;

    Game_Ended() { isLedByServer = true; }

    DESCRIBE(Game_Ended, (Game_InstantAction), reason)

  private:
    void Run() override { gameMode->GameEnd(reason); }
};

// Sends `sureEvent` when no monster of a batch and camp lives. If the level's end follows, with no further check of
// this kind before it, the camera shows the last monster's death.
class Game_IsAllEnemyDead final : public Game_Base {
  public:
    MachineEvent sureEvent;
    ECharacterCamp camp = ECharacterCamp::ECP_Enemy;
    std::string batchID;
    bool everyFrame = true;

    void OnEnter() override {
        if (CheckOnlineLevel()) return;
        Game_Base::OnEnter();
        OnUpdate();
    }

    void OnUpdate() override {
        if (IsCleared()) {
            std::vector<Ref<MachineState>> visited;
            if ((sureEvent || !everyFrame) && LeadsToEnd(State(), visited)) GameMode::LastMonsCam();
            Send(sureEvent);
        }
        if (!everyFrame) FinishAction();
    }

    DESCRIBE(Game_IsAllEnemyDead, (Game_Base), sureEvent, camp, batchID, everyFrame)

  private:
    template <class Kind>
    static bool Holds(const MachineState& state) {
        return std::ranges::any_of(state.Actions(), [](const Ref<Action>& one) { return bool(one.As<Kind>()); });
    }

    static bool LeadsToEnd(const Ref<MachineState>& state, std::vector<Ref<MachineState>>& visited) {
        if (!state || std::ranges::count(visited, state) > 0) return false;
        visited.push_back(state);

        for (const auto& [event, next] : state->Transitions()) {
            if (!next) continue;
            if (Holds<Game_IsAllEnemyDead>(*next)) return false;
            if (Holds<Game_Ended>(*next) || LeadsToEnd(next, visited)) return true;
        }
        return false;
    }

    bool IsCleared() {
        aiContros.clear();
        DamageCompentList::Instance().GetControllerByBatchID(aiContros, batchID);
        return std::ranges::none_of(aiContros,
                                    [this](const auto& monster) { return monster->CharacterCamp() == camp; });
    }

    Monsters aiContros; // kept to save allocations
};

// Sends `trueEvent` if at least `Num` monsters of a batch live, else `falseEvent`.
class Game_CheckMonsterNumber final : public Game_Base {
  public:
    std::string batchID;
    int Num = 0;
    MachineEvent trueEvent;
    MachineEvent falseEvent;
    bool everyFrame = false; // waits a moment first, so that a graph may loop through this state

    void OnEnter() override {
        Game_Base::OnEnter();
        waited = 0;
        if (!everyFrame) Check();
    }

    void OnUpdate() override {
        waited += Time::Delta();
        if (waited >= WaitSeconds) Check();
    }

    DESCRIBE(Game_CheckMonsterNumber, (Game_Base), batchID, Num, trueEvent, falseEvent, everyFrame)

  private:
    static constexpr float WaitSeconds = 0.1f;

    void Check() {
        Send(DamageCompentList::Instance().GetControllerCountByBatchID(batchID) >= Num ? trueEvent : falseEvent);
        FinishAction();
    }

    float waited = 0;
};

// Marks a state of the graph, and does nothing.
class Game_OnBatchEnemyDead final : public Game_InstantAction {
    void Run() override {}

    DESCRIBE(Game_OnBatchEnemyDead, (Game_InstantAction))
};

// Destroys the heavy objects that the scene's MapAssetsManualUnload lists.
class Game_MapAssetsManualUnload final : public Game_InstantAction {
  public:
    MachineEvent sureEvent;

    DESCRIBE(Game_MapAssetsManualUnload, (Game_InstantAction), sureEvent)

  private:
    void Run() override {
        if (MapAssetsManualUnload::instance) MapAssetsManualUnload::instance->Unload();
        Send(sureEvent);
    }
};

// Sends an event to the main machine of each living monster of a batch.
class Game_SendEvent final : public Game_InstantAction {
  public:
    std::string batchID;
    std::string FsmEventName;

    DESCRIBE(Game_SendEvent, (Game_InstantAction), batchID, FsmEventName)

  private:
    void Run() override {
        for (const auto& monster : LivingMonsters(batchID))
            if (const auto machine = monster ? monster->character()->mainPms : nullptr) machine->Send(FsmEventName);
    }
};

// For monsters' graphs: sends an event, unless a monster of the batch, or the one it is meant for, is broken.
class SendEvent final : public Action {
  public:
    EventTarget eventTarget;
    MachineEvent sendEvent;
    Bindable<float> delay = 0.0f;
    bool everyFrame = false;
    std::string batchID;

    void OnEnter() override {
        delayedEvent = nullptr;
        if (!IsAllowed()) return;

        if (delay.Get() >= MinDelaySeconds) {
            delayedEvent = SendLater(sendEvent, delay.Get(), eventTarget);
            return;
        }
        Send(eventTarget, sendEvent);
        if (!everyFrame) Finish();
    }

    void OnUpdate() override {
        if (!IsAllowed()) return;

        if (everyFrame)
            Send(eventTarget, sendEvent);
        else if (!delayedEvent || !delayedEvent->pending)
            Finish();
    }

    DESCRIBE(SendEvent, (Action), eventTarget, sendEvent, delay, everyFrame, batchID)

  private:
    static constexpr float MinDelaySeconds = 0.001f;

    bool IsAllowed() {
        batch.clear();
        if (!batchID.empty()) DamageCompentList::Instance().GetControllerByBatchID(batch, batchID);
        if (std::ranges::any_of(batch, [](const auto& monster) { return monster->isBreak(); })) return false;

        const auto machine = TargetsMachine();
        const auto state = machine ? machine->ActiveState() : nullptr;
        return !state || state->Name() != "Break";
    }

    // Returns the main machine of the monster that the event is meant for, or null.
    Ref<StateMachine> TargetsMachine() const {
        const TargetKind kind = eventTarget.kind;
        if (kind != TargetKind::Self && kind != TargetKind::Object && kind != TargetKind::ObjectMachine) return nullptr;

        const auto object = kind == TargetKind::Self ? Object() : ObjectOr(eventTarget.object);
        const auto body = object ? object->Get<SchoolAICharacter>() : nullptr;
        return body ? body->mainPms : nullptr;
    }

    std::shared_ptr<const DelayedEvent> delayedEvent;
    std::vector<Ref<SchoolAIController>> batch; // kept to save allocations
};

REGISTER(Game_Ended, Game_IsAllEnemyDead, Game_CheckMonsterNumber, Game_OnBatchEnemyDead, Game_MapAssetsManualUnload,
         Game_SendEvent, SendEvent)
