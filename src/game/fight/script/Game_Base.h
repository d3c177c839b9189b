#pragma once
#include "engine/machine/Action.h"
#include <memory>
#include <vector>

class SchoolAIController;
class SchoolPlayerController;

namespace Game {
class GameMode;
class TeamFighting;
} // namespace Game

namespace Online {
struct Random;
}

// The base of the actions of a level's state machines. One that the room server must lead begins like this:
//
//     void Game_Explode::OnEnter() {
//         if (CheckOnlineLevel()) return;
//         Game_Base::OnEnter();
//         …
//         FinishAction();
//     }
class Game_Base : public Engine::Action {
  public:
    // Notes the running level in `gameMode`.
    void OnEnter() override;
    // Finishes the action. An online client also calls it on all actions of a state that the server has left, so an
    // override must bear being called twice, or after an entry that CheckOnlineLevel held back.
    virtual void FinishAction();
    // Returns the room's cursor into the shared random table.
    virtual Online::Random& GetRandom();

    // Returns true if this peer must wait for the room server: "WaitServer" is then sent and the action finished.
    bool CheckOnlineLevel();

    // The local squad and its leader; null when there is none.
    static std::shared_ptr<Game::TeamFighting> playerTeam();
    static Engine::Ref<SchoolPlayerController> playerController();

    DESCRIBE(Game_Base, (Engine::Action), FinishAction)

  protected:
    using Monsters = std::vector<Engine::Ref<SchoolAIController>>;
    using ObjectParameter = Engine::Bindable<Engine::Ref<Engine::SceneObject>>;

    // Returns the living monsters of a batch, or all of them for an empty name.
    static Monsters LivingMonsters(std::string_view batchID);
    // Returns the object's children, or the object itself when it has none.
    static std::vector<Engine::Ref<Engine::SceneObject>> PointsOf(const ObjectParameter& parent);

    Engine::Ref<Game::GameMode> gameMode;
};

// An action that does all its work when its state is entered. It finishes even if that work fails.
class Game_InstantAction : public Game_Base {
  public:
    void OnEnter() final;

    DESCRIBE(Game_InstantAction, (Game_Base))

  protected:
    virtual void Run() = 0;

    bool isLedByServer = false; // an online client waits for the room server; set it in the constructor
};
