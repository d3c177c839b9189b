#pragma once
#include "engine/Error.h"
#include "engine/routine/Event.h"
#include "engine/routine/Routine.h"
#include "engine/scene/SceneObject.h"
#include "features/cafe/frame/NCafeTypes.h"
#include <vector>

namespace Game {
class NCafeAIController;
class NCafeCameraController;
class NCafeCharacterController;
class NCafeController;
class NCafeDataController;
class NCafeEditorController;
class NCafeGridController;
class NCafeHitGridController;
class NCafeHUDController;
class NCafeNetController;
class NCafePathController;
class NCafePetController;
class NCafePoolController;
class NCafeSceneController;
class NCafeSettingsController;
class NCafeUtilsController;

// One of the cafe's controllers. The room server has none; using one then throws.
template <class Controller>
class NCafePart {
  public:
    Controller* operator->() const {
        if (!controller) throw Engine::Error("The cafe has not been started.");
        return controller.get();
    }

    explicit operator bool() const { return controller != nullptr; }

    const std::shared_ptr<Controller>& Shared() const { return controller; }

    void Set(std::shared_ptr<Controller> value) { controller = std::move(value); }

  private:
    std::shared_ptr<Controller> controller;
};

// The cafe: it owns the controllers, and calls them when the scripts enter and leave its scene.
//
//     NCafeManager::Data->GetItem(guid)
class NCafeManager : public std::enable_shared_from_this<NCafeManager> {
  public:
    static constexpr int CafeMapId = 6;
    static constexpr std::uint32_t TaskTimeLimit = 24 * 60 * 60; // seconds until an entrusted task has run out

    static inline std::shared_ptr<NCafeManager> Ins; // null until OnInit has begun

    static inline NCafePart<NCafeNetController> Net;
    static inline NCafePart<NCafeUtilsController> Utils;
    static inline NCafePart<NCafeSettingsController> Settings;
    static inline NCafePart<NCafeGridController> Grid;
    static inline NCafePart<NCafeDataController> Data;
    static inline NCafePart<NCafePoolController> Pool;
    static inline NCafePart<NCafeHitGridController> HitGrid;
    static inline NCafePart<NCafeSceneController> Scene;
    static inline NCafePart<NCafePathController> Path;
    static inline NCafePart<NCafeCameraController> Camera;
    static inline NCafePart<NCafeEditorController> Editor;
    static inline NCafePart<NCafeAIController> Ai;
    static inline NCafePart<NCafeCharacterController> Character;
    static inline NCafePart<NCafeHUDController> Hud;
    static inline NCafePart<NCafePetController> Pet;

    static inline Engine::Event<void(NCafeState)> OnStateChanged; // raised by every assignment of the state

    // Creates and initialises the controllers. Called again, it only reads the settings anew.
    static Engine::Routine OnInit();

    static bool Inited() { return Ins != nullptr; }

    static bool& InScene; // the scene stands, with its characters

    // Returns true from OnEnter to OnLeave, so also while the characters are still being loaded.
    bool IsEntered() const { return isEntered; }

    // Enters the scene over the next frames, and then calls `pComplete`.
    void OnEnter(const Engine::Callback<void()>& pComplete);
    void OnLeave();
    void OnLateUpdate();
    void OnDestroy();

    // Stops the scene's actors and updates, while it still stands but the shown house has changed.
    void SetPaused(bool isPaused);

    NCafeState State() const { return state; }

    void SetState(NCafeState value);

    // Describes the controllers as read-only members of the manager and of every controller.
    template <class Reader>
    static void DescribeControllers(Reader& d);

    DESCRIBE_CLASS(NCafeManager, ()); // in the source

  private:
    template <auto& part>
    static auto Get() {
        return part.Shared();
    }

    template <class Controller>
    void Create(NCafePart<Controller>& part);
    void CreateControllers();
    // Calls a hook on every controller; one that fails doesn't keep the others from theirs.
    void CallAll(std::string_view hook, void (NCafeController::*method)(), bool isReverse = false);
    static Engine::Routine EnterSequence(std::shared_ptr<NCafeManager> manager, Engine::Callback<void()> pComplete);

    std::vector<std::shared_ptr<NCafeController>> controlers; // in the order of their creation
    Engine::Ref<Engine::SceneObject> objNCafeUpdater;
    Engine::RoutineHandle entering;
    NCafeState state = NCafeState::Normal;
    bool isEntered = false;
};

// Drives the cafe's late update while its scene is shown.
class NCafeUpdater : public Engine::Component {
  public:
    void LateFrame() override;
    void Quitting() override;

    DESCRIBE_CLASS(NCafeUpdater, (Engine::Component)) { d.Member("OnApplicaitonQuit", &NCafeUpdater::Quitting); }
};
} // namespace Game
