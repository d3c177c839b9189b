// The level's state machines and triggers.
#include "engine/machine/StateMachine.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/script/Game_PlayMatinee.h"
#include "game/fight/triggers/GameTrigger.h"
#include "game/fight/triggers/Game_GearTriggerEvent.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/RoomAISync.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Online::FightConfig, Online::RoomAISync;

// Static, so one list serves every level, whereas tEvents belongs to an instance. Entries whose
// trigger is gone stay in the list and are passed over by ForEachLiving.
std::vector<Ref<GameTrigger>> GameMode::triggers;

// Visits the living entries by position: the callback may add more.
template <class T>
static void ForEachLiving(const std::vector<Ref<T>>& list, auto visit) {
    // The size is read on each pass and the Ref is copied before the call, so a push_back that
    // moves the vector's storage can't pull the entry away from the callback.
    for (std::size_t i = 0; i < list.size(); ++i)
        if (const Ref<T> entry = list[i]) visit(*entry);
}

void GameMode::NotifyGameLogic() {
    // The list is rebuilt from scratch, or a second call would leave each gear in it twice.
    tEvents.clear();
    if (FightConfig::IsOnline() && !gameFsm.empty() && gameFsm[0])
        roomAISync = Utils::CheckandBindComponent<RoomAISync>(gameFsm[0]->Object(), /*bEnable=*/true);

    ForEachLiving(gameFsm, [this](StateMachine& machine) {
        machine.Send("BeginPlay");
        TriggerEventStatistic(machine);
    });
}

void GameMode::TriggerEventStatistic(StateMachine& machine) {
    // Walks all states, not just the active one, so a gear counts before its state is entered.
    // IsEnabled() is read once here: a gear enabled later is collected only by another call.
    for (const auto& state : machine.States())
        for (const auto& action : state->Actions())
            if (const auto gear = action.As<Game_GearTriggerEvent>(); gear && gear->IsEnabled())
                tEvents.push_back(gear);
}

void GameMode::FSMSendEvent(std::string_view eventName) {
    // The two checks are independent: a machine can get the wait event followed by eventName,
    // while an online client gets at most the wait event.
    if (!RoomAISync::CanRunState())
        ForEachLiving(gameFsm, [](StateMachine& machine) { machine.Send(RoomAISync::OnWaitServer); });
    if (!FightConfig::IsOnlineClient()) ForEachLiving(gameFsm, [&](StateMachine& machine) { machine.Send(eventName); });
}

void GameMode::FsmSendEvent(std::string_view eventName) {
    if (instance) instance->FSMSendEvent(eventName);
}

void GameMode::FsmSetState(std::string_view stateName) {
    if (FightConfig::IsOnlineClient()) return;
    ForEachLiving(gameFsm, [&](StateMachine& machine) {
        // A machine without a state of that name keeps its current one.
        if (const auto state = machine.State(stateName)) machine.Switch(state);
    });
}

// A disabled machine can't end its cut-scene any more, which would keep the camera and the girls.
static void EndCutScene(StateMachine& machine) {
    const auto state = machine.ActiveState();
    if (!state) return;
    for (const auto& action : state->ActiveActions())
        if (const auto cutScene = action.As<Game_PlayMatinee>()) cutScene->FinishAction();
}

void GameMode::GameFsmEnd() {
    ForEachLiving(gameFsm, [](StateMachine& machine) {
        machine.SetEnabled(false);
        EndCutScene(machine);
    });
}

void GameMode::AddTrgger(const Ref<GameTrigger>& t) { triggers.push_back(t); }

void GameMode::RemoveGirlFromTrigger(int GirlIdx) {
    ForEachLiving(triggers, [&](GameTrigger& trigger) { trigger.RemoveGirl(GirlIdx); });
}

void GameMode::DoTriggerEvent(TeamMember& mover, TeamMember& target) {
    if (!instance || !Utils::BlinkDoTrigger) return;
    // These gears were gathered by TriggerEventStatistic and are checked before the shared
    // triggers.
    ForEachLiving(instance->tEvents, [&](Game_GearTriggerEvent& gear) { gear.Check(mover, target); });
    ForEachLiving(triggers, [&](GameTrigger& trigger) { trigger.Check(mover, target); });
}
} // namespace Game
