#include "core/events/FsmMgr.h"
#include "core/Logger.h"

namespace Game {
void FsmMgr::AddState(std::shared_ptr<GameState> state, const Engine::Value& hostIns, int id) {
    if (!state) return;
    state->hostIns = hostIns;
    state->id = id;
    states.Add(id, std::move(state));
}

bool FsmMgr::Goto(int id) {
    const auto* found = states.Find(id);
    if (!found) {
        Logger::Error("不存在状态: {0}", id);
        return false;
    }
    const auto next = *found;
    if (next == curState) return true;
    if (const auto left = curState) left->OnExit();
    curState = next;
    next->OnEnter(); // may already go on to another state
    return true;
}

// A state may switch or clear the machine while it runs.
void FsmMgr::OnUpdate() {
    if (const auto state = curState) state->OnUpdate();
}

void FsmMgr::OnFixedUpdate() {
    if (const auto state = curState) state->OnFixedUpdate();
}
} // namespace Game
