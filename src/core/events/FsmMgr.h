#pragma once
#include "core/SimpleDictionary.h"
#include "engine/reflect/Value.h"
#include <memory>

namespace Game {
class FsmMgr;

// One state of a small machine. Subclasses override what they need.
class GameState {
  public:
    virtual ~GameState() = default;

    virtual void OnEnter() {}

    virtual void OnUpdate() {}

    virtual void OnFixedUpdate() {}

    virtual void OnExit() {}

    Engine::Value hostIns; // whom the state works for
    int id = 0;
};

// Switches between a few coded states. The owner forwards its own hooks, on whatever thread it runs.
class FsmMgr {
  public:
    void AddState(std::shared_ptr<GameState> state, const Engine::Value& hostIns,
                  int id); // replaces the one of the same id
    bool Goto(int id);     // false when there is no such state
    void OnUpdate();
    void OnFixedUpdate();

    void Clear() { curState = nullptr; } // without leaving the current state

    const std::shared_ptr<GameState>& Current() const { return curState; }

  private:
    SimpleDictionary<int, std::shared_ptr<GameState>> states;
    std::shared_ptr<GameState> curState;
};
} // namespace Game
