/*
 * Carries a monster's state changes from the room server to the clients. Created builds a table
 * from state index to state, with null for states that have no synchronised action. OnEnterState
 * and FixState publish the index with the random offset and the placement; GotoNextState and
 * GotoState look the index up again, finish the running monster actions and switch the machine. An
 * id that the table does not know ends each of these calls early.
 */
#include "game/online/coop/NpcAISync.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/ScopedValue.h"
#include "game/fight/ai/AI_Base.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/commands/SkillCommands.h"
#include "game/online/units/DamageStatus.h"
#include <algorithm>

namespace Online {
using namespace Engine;
REGISTER(NpcAISync)

namespace {
// A disabled action does not count, nor does one that is no AI_Base.
bool IsSyncAction(const Ref<Action>& action) {
    const auto monsterAction = action.As<AI_Base>();
    return monsterAction && monsterAction->IsEnabled() && monsterAction->IsSync();
}
} // namespace

void NpcAISync::Created() {
    const auto body = Object()->Get<SchoolAICharacter>();
    if (!body) return;

    controller = Object()->Get<SchoolAIController>();
    mainPms = body->mainPms ? body->mainPms : Object()->Get<StateMachine>();
    // Leaves the table empty, so each id is turned down before the missing controller or machine
    // is touched.
    if (!controller || !mainPms) return;

    // Null entries keep the places in step with the machine, so a state's index is also its place
    // in the table.
    for (const StateRef& state : mainPms->States())
        idxToStates.push_back(std::ranges::any_of(state->Actions(), IsSyncAction) ? state : nullptr);
}

NpcAISync::StateRef NpcAISync::FindState(int idx) const {
    return idx >= 0 && idx < std::ssize(idxToStates) ? idxToStates[idx] : nullptr;
}

// Comparing the states as well rejects one from another machine that happens to have the same
// index.
bool NpcAISync::HasId(const StateRef& state) const { return state && FindState(state->Index()) == state; }

void NpcAISync::OnEnterState(const StateRef& state) {
    if (!HasId(state)) return;

    const auto unit = controller->DamageCom();
    unit->damageStatus->GetStatusAI().Update(state->Index(), unit->random.offset, Object()->Position(),
                                             Object()->Rotation());
}

void NpcAISync::FixState(const StateRef& state) {
    if (!HasId(state)) return;

    MessageNotifyFixAI::SendToAllPlayer(controller->Index(), state->Index(), controller->DamageCom()->random.offset,
                                        Object()->Position(), Object()->Rotation());
}

void NpcAISync::GotoNextState(int idx, int randomOffset, Vec3, Rotation rotation) {
    const StateRef state = FindState(idx);
    if (!state) return;

    // The offset must be in place before the switch, so that the new state's actions start from
    // the server's value.
    TakeOver(randomOffset, rotation);
    FinishActiveActions();
    SwitchTo(state);
}

void NpcAISync::GotoState(int idx, int randomOffset, Vec3, Rotation rotation) {
    const StateRef state = FindState(idx);
    // A machine without an active state is not corrected either.
    if (!state || !mainPms->ActiveState() || mainPms->ActiveState() == state) return;

    FinishActiveActions();
    TakeOver(randomOffset, rotation);
    SwitchTo(state);
}

void NpcAISync::TakeOver(int randomOffset, Rotation rotation) {
    Object()->SetRotation(rotation);
    controller->DamageCom()->random.offset = randomOffset;
}

void NpcAISync::FinishActiveActions() {
    const StateRef active = mainPms->ActiveState();
    if (!active) return;

    for (const auto& action : active->ActiveActions())
        if (const auto monsterAction = action.As<AI_Base>()) monsterAction->FinishAction();
}

void NpcAISync::SwitchTo(const StateRef& state) {
    // The old value returns at the end of the scope, after Switch has run.
    const Game::ScopedValue ordered(ForceServerCall, true);
    mainPms->Switch(state);
}
} // namespace Online
