/*
 * Starts the cafe, takes it in and out of its scene, and ends it. OnInit creates the controllers
 * once and keeps each both in its static part and in a list, through which the hooks are called.
 * OnEnter calls the hooks at once and then builds the scene over several frames; the updater made
 * at the end of that drives OnLateUpdate and, when the program quits, OnDestroy. `isEntered` holds
 * from the first step of entering, `InScene` only once the characters have loaded.
 */
#include "features/cafe/frame/NCafeManager.h"
#include "core/Logger.h"
#include "core/events/GameEvent.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/editor/NCafeEditorController.h"
#include "features/cafe/grid/NCafeGridController.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/net/NCafeNetController.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/pets/NCafePetController.h"
#include "features/cafe/scene/NCafeHitGridController.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeCameraController.h"
#include "features/cafe/view/NCafeHUDController.h"
#include "game/assets/Assets.h"
#include "game/online/FightConfig.h"
#include "game/ui/dialogs/Loading.h"
#include "game/utils/RunState.h"

using namespace Engine;

namespace Game {
template <class Reader>
void NCafeManager::DescribeControllers(Reader& d) {
    d.Property("Net", &Get<Net>);
    d.Property("Utils", &Get<Utils>);
    d.Property("Settings", &Get<Settings>);
    d.Property("HitGrid", &Get<HitGrid>);
    d.Property("Grid", &Get<Grid>);
    d.Property("Data", &Get<Data>);
    d.Property("Scene", &Get<Scene>);
    d.Property("Camera", &Get<Camera>);
    d.Property("Pool", &Get<Pool>);
    d.Property("Path", &Get<Path>);
    d.Property("Editor", &Get<Editor>);
    d.Property("Character", &Get<Character>);
    d.Property("Hud", &Get<Hud>);
    d.Property("Ai", &Get<Ai>);
    d.Property("Pet", &Get<Pet>);
}

template <class Reader>
void NCafeController::DescribeMembers(Reader& d) {
    MEMBERS(NCafeController, OnInit, OnDestroy, OnEnter, OnLeave, OnLateUpdate)
    d.Property(
        "Manager", +[] { return NCafeManager::Ins; });
    NCafeManager::DescribeControllers(d);
}

template <class Reader>
void NCafeManager::DescribeMembers(Reader& d) {
    d.Constant("CafeMapId", CafeMapId);
    d.Constant("TaskTimeLimit", TaskTimeLimit);
    MEMBERS(NCafeManager, OnStateChanged, OnInit, OnEnter, OnLeave, OnLateUpdate, OnDestroy)
    d.Member("Ins", &NCafeManager::Ins, ReadOnly);
    d.Property("Inited", &NCafeManager::Inited);
    d.Property(
        "InScene", +[] { return InScene; });
    // Scripts assign the state through SetState, so their changes raise OnStateChanged as well.
    d.Property("State", &NCafeManager::State, &NCafeManager::SetState);
    DescribeControllers(d);
}

REGISTER(NCafeMsgData, NCafeController, NCafeManager, NCafeUpdater)

namespace {
constexpr float HideLoadingDelay = 0.1f;
}

// Another name for the flag in RunState, so writing one changes the other.
bool& NCafeManager::InScene = RunState::isInCafe;

template <class Controller>
void NCafeManager::Create(NCafePart<Controller>& part) {
    part.Set(std::make_shared<Controller>());
    controlers.push_back(part.Shared());
}

void NCafeManager::CreateControllers() {
    Create(Net);
    Create(Utils);
    Create(Settings);
    Create(Grid);
    Create(Data);
    Create(Pool);
    Create(HitGrid);
    Create(Scene);
    Create(Path);
    Create(Camera);
    Create(Editor);
    Create(Ai);
    Create(Character);
    Create(Hud);
    Create(Pet);
    // Runs after all of them exist, so an OnInit can reach any other controller, though those
    // later in the list aren't initialised yet.
    for (const auto& controller : controlers) controller->OnInit();
}

Routine NCafeManager::OnInit() {
    if (Ins) {
        // The room server has a manager but no settings, and using the empty part would throw.
        if (Settings) Settings->OnInit();
        co_return;
    }

    // Set before the controllers are created, so that they can already use `Ins` in their OnInit.
    Ins = std::make_shared<NCafeManager>();
    try {
        if (!Online::FightConfig::IsServer()) Ins->CreateControllers();
    } catch (...) {
        Ins = nullptr; // so that the next start doesn't take it for a finished one
        throw;
    }
    co_await NextFrame();
}

void NCafeManager::CallAll(std::string_view hook, void (NCafeController::*method)(), bool isReverse) {
    // Works on a copy, which keeps the controllers alive and the loop valid even if a hook changes
    // the list.
    std::vector<std::shared_ptr<NCafeController>> list = controlers;
    if (isReverse) std::ranges::reverse(list);
    for (const auto& controller : list) Log::Guard(hook, [&] { (*controller.*method)(); });
}

void NCafeManager::OnEnter(const Callback<void()>& pComplete) {
    isEntered = true;
    CallAll("NCafeManager.OnEnter", &NCafeController::OnEnter);
    // An earlier entry that is still running would otherwise build the scene alongside the new
    // one.
    entering.Stop();
    entering = Assets::ins->Start(EnterSequence(shared_from_this(), pComplete));
}

// Takes its arguments by value, because it runs on for frames after OnEnter has returned; the
// pointer keeps the manager alive meanwhile.
Routine NCafeManager::EnterSequence(std::shared_ptr<NCafeManager> manager, Callback<void()> pComplete) {
    Loading::SetProgress(0.4f);
    Scene->ChangeArea(NCafeAreaType::Cafe, /*NotChangeCameraPos=*/false, /*forceUpdate=*/false);
    Scene->InitObjects({});
    Scene->RandomSun();
    co_await NextFrame();

    Loading::SetProgress(0.6f);
    co_await Character->InitCharacters();

    InScene = true;
    Camera->UpdateRoomWall(/*refresh=*/false);
    Scene->UpdateAreaShow();
    Loading::SetProgress(0.9f);
    co_await NextFrame();

    // Comes after the scene and characters are ready, so no late update meets a half-built cafe.
    manager->objNCafeUpdater = Engine::Scene::New("NCafeUpdater");
    manager->objNCafeUpdater->Add<NCafeUpdater>();
    manager->objNCafeUpdater->SetParent(Pool->Root());
    // Delayed, so that the event and `pComplete` below still run behind the loading screen.
    Timer::Add(HideLoadingDelay, &Loading::Hide);
    GlobalEvent::DispatchLuaEvent(eEventName::OnEnterCafe);
    Loading::SetProgress(1.0f);
    if (pComplete) pComplete();
}

void NCafeManager::OnLeave() {
    // Must come first, or an unfinished entry could set `InScene` again after the cafe has been
    // left.
    entering.Stop();
    Log::Guard("NCafeManager.OnLeave", [] { GlobalEvent::DispatchLuaEvent(eEventName::OnLeaveCafe); });
    InScene = false;
    // In reverse, so a controller leaves before those created ahead of it: Pet is first and Net
    // last. `isEntered` is still true during these calls.
    CallAll("NCafeManager.OnLeave", &NCafeController::OnLeave, /*isReverse=*/true);
    if (objNCafeUpdater) Engine::Scene::Destroy(objNCafeUpdater);
    isEntered = false;
}

void NCafeManager::OnLateUpdate() {
    // Calls three controllers by name instead of the whole list, so another one that overrides
    // OnLateUpdate has to be added here.
    Ai->OnLateUpdate();
    Data->OnLateUpdate();
    HitGrid->OnLateUpdate();
    Scene->UpdateSunLight();
}

void NCafeManager::OnDestroy() {
    const auto self = shared_from_this(); // `Ins` may be the last to hold it
    // `Ins` is still set here, so the hooks can use the manager; it is cleared at the end.
    CallAll("NCafeManager.OnDestroy", &NCafeController::OnDestroy);
    controlers.clear();
    InScene = false;
    isEntered = false;
    Ins = nullptr;
}

void NCafeManager::SetPaused(bool isPaused) {
    // `isEntered` is asked first, since `Pool` throws if the controllers were never created.
    if (isEntered && Pool->Root()) Pool->Root()->SetActive(!isPaused); // the updater is below it, too
}

void NCafeManager::SetState(NCafeState value) {
    // Stored before the event is raised, so that listeners who ask State() get the new value.
    state = value;
    OnStateChanged(value);
}

void NCafeUpdater::LateFrame() {
    // The updater can outlast the manager, as OnDestroy clears `Ins` without destroying the
    // updater's object.
    if (NCafeManager::Inited()) NCafeManager::Ins->OnLateUpdate();
}

void NCafeUpdater::Quitting() {
    if (NCafeManager::Inited()) NCafeManager::Ins->OnDestroy();
}
} // namespace Game
