/*
 * Shows one girl's pledge stage by stage, with tasks that can be tapped and a panel that tells
 * about the tapped one. SetStageIndex picks the stage and RefreashUI shows it as a card or a
 * constellation, which asks the script for the state of each task. Taps run the other way:
 * PromiseTasks::Frame casts a ray, finds the task and calls Click, which leads to ClickStar and
 * the panel. PromiseTargetControl::Created has to run before that, because it hands the card and
 * constellation objects the promiseControl they need for taps. girlID and stageIndexNow are static
 * and shared with the step lists.
 */
#include "features/live2d/pledge/PromiseTargets.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "features/live2d/pledge/PromiseCamera.h"
#include "features/live2d/pledge/PromiseStages.h"
#include "game/audio/Audio.h"
#include "game/config/settings/Localization.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/kinds/BaseItem.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"
#include <algorithm>

template <class Reader>
void PromiseTips::DescribeMembers(Reader& d) {
    MEMBERS(PromiseTips, textTarget, textNum, buttonGo, buttonOK, buttonClose, icon, starIndexNow, stageIndexNow,
            ShowTargetInfo)
}

REGISTER(PromiseTips)

namespace Game {
using namespace Engine;

template <class Reader>
void PromiseTargetControl::DescribeMembers(Reader& d) {
    using Self = PromiseTargetControl;
    MEMBERS(Self, girlID, stageIndexNow, ECamera, promiseCard1, promiseCard2, promiseDot, WhiteMaskPrefab, TipsPrefab,
            WhiteMask, Tips, curveCameraFov, starIndexNow, promiseTranslateControl, SetStageIndex, RefreashUI,
            CompleteOneTask, ClickStar, SetTipActive, GetWhiteMask, ScreenAdaptation, GetAdaptationFov)
    d.Property("promiseStageIndex", &Self::promiseStageIndex);
}

REGISTER(PromiseCardPart, PromiseCard, Stage, PromiseDot, PromiseTargetControl)

template <class Result = void>
static Result AskWindow(const auto&... arguments) {
    return Lua::Call<Result>("UI.Call", "UI_PromiseTarget", arguments...);
}

// Stages 1 and 4 are drawn as cards and the rest as constellations. CompleteOneTask makes the same
// split by hand, so the two have to change together.
static bool IsCard(int stage) { return stage == 1 || stage == 4; }

// The tasks

int PromiseTasks::IndexOf(const ObjectPtr& target) const {
    // The list is a fresh copy, so it is kept in a local for the iterator to stay valid.
    const std::vector<Task> tasks = Tasks();
    const auto found = std::ranges::find(tasks, target, &Task::target);
    // A null target is refused even if found, since a task without an object would match it. The
    // result counts from 1: a match at offset 2 gives 3.
    return found == tasks.end() || !target ? -1 : static_cast<int>(found - tasks.begin()) + 1;
}

void PromiseTasks::Frame() {
    // The flag is static, so one value holds for the cards and the constellation alike. It starts
    // as false and is set to true when a step list ends or its component is disabled.
    if (!Input::PointerUp() || !isAllowClick) return;
    const auto camera = promiseControl ? promiseControl->Camera() : nullptr;
    if (!camera) return;
    const Ray ray = camera->ScreenToRay(Input::Pointer());
    const Hit hit = Physics::Ray(ray.origin, ray.direction);
    // Hitting something that is no task of this object gives -1, just like hitting nothing, so the
    // tap is ignored.
    const int task = hit ? IndexOf(hit.collider->Object()) : -1;
    if (task != -1) Click(task);
}

void PromiseTasks::ShowState(int taskIndex, int state) const {
    const std::vector<Task> tasks = Tasks();
    // While a completion animation plays, a refresh must not switch the objects under it, so the
    // call is dropped; the end of the animation sets the final look itself.
    if (isCompleting || taskIndex < 1 || taskIndex > std::ssize(tasks)) return;
    const Task& task = tasks[std::size_t(taskIndex - 1)];
    // With three objects and state 1, the second is shown and the other two are hidden. A state
    // without an object hides them all.
    for (int i = 0; i < std::ssize(task.states); ++i) Panels::Show(task.states[std::size_t(i)], i == state);
    // A finished task looks different on a stage the girl has already left. If she has reached
    // stage 3 and stage 2 is shown, state 2 brings up completedEarlier and not completed.
    const bool isCurrent = PromiseTargetControl::promiseStageIndex() == ShownStage();
    Panels::Show(task.hint, state == Waiting);
    Panels::Show(task.completed, state == Over && isCurrent);
    Panels::Show(task.completedEarlier, state == Over && !isCurrent);
}

static void PlayAnimation(const PromiseTasks::ObjectPtr& object) {
    if (const auto animator = object ? object->Get<Animator>() : nullptr) animator->SetTrigger("play");
}

void PromiseTasks::CompleteOneTask(int taskIndex) {
    constexpr float animationSeconds = 1;
    const std::vector<Task> tasks = Tasks();
    if (taskIndex < 1 || taskIndex > std::ssize(tasks)) return;
    Task task = tasks[std::size_t(taskIndex - 1)];
    // Makes sure that Waiting and Over can be indexed: a task with one state object gets two null
    // entries. Only the local copy grows.
    task.states.resize(std::max<std::size_t>(task.states.size(), Over + 1));
    // From here until the timer fires, ShowState does nothing. Disabled also clears the flag, so a
    // screen closed halfway doesn't stay locked.
    isCompleting = true;
    PlayAnimation(task.states[Waiting]);
    Panels::Show(task.hint, false);
    Panels::Show(task.completed, true);

    // Holds the two objects by value, because the local task is gone when the timer calls this and
    // the shown stage may have changed by then.
    const auto end = [this, before = task.states[Waiting], after = task.states[Over]] {
        Panels::Show(before, false);
        Panels::Show(after, true);
        PlayAnimation(after);
        isCompleting = false;
    };
    Timer::Add(animationSeconds, {this, end});
}

// The card

std::vector<PromiseTasks::Task> PromiseCard::Tasks() const {
    // Built anew on each call, so changes to cardPart take effect at once. The values below follow
    // the order of the fields in Task: target, states, hint, completed, completedEarlier, tip.
    std::vector<Task> tasks;
    for (const PromiseCardPart& part : cardPart)
        tasks.push_back({part.starObj, part.States, part.ParticleTishi, part.ParticleJiesuo, part.ParticleNormalChange,
                         part.starTips});
    return tasks;
}

void PromiseCard::RefreashUI(int stage) {
    // Set before the loop, because ShowState reads it through ShownStage and SetFragmentState
    // compares it with the girl's stage.
    stageIndex = stage;
    for (int task = 1; task <= std::ssize(cardPart); ++task) {
        SetTaskStage(task, AskWindow<int>("OneTaskState", stage, task));
        SetFragmentState(task, AskWindow<int>("OneFragmentState", stage, task));
    }
}

void PromiseCard::SetTaskStage(int taskIndex, int state) { ShowState(taskIndex, state); }

// An open piece never closes again.
static bool OpenOnce(const Ref<Animator>& animator, bool opens) {
    // Returns true only on the call that opens the piece. A later refresh finds "open" already set
    // and gets false, so whatever depends on the opening happens once.
    const bool changes = animator && !animator->Bool("open");
    if (changes) animator->SetBool("open", opens);
    return changes && opens;
}

void PromiseCard::SetFragmentState(int FragmentIndex, int state) {
    constexpr float lineSeconds = 1;
    if (FragmentIndex < 1 || FragmentIndex > std::ssize(cardPart)) return;
    const PromiseCardPart& part = cardPart[std::size_t(FragmentIndex - 1)];
    const bool isOpen = state == 1;
    // The piece itself is shown only while the card's stage is the one the girl has reached.
    Panels::Show(part.animatorCardPart, PromiseTargetControl::promiseStageIndex() == stageIndex);
    OpenOnce(part.animatorCardPart, isOpen);
    // The line is hidden one second after it opens. Refreshing an open piece starts no further
    // timer.
    if (OpenOnce(part.animatorLine, isOpen))
        Timer::Add(lineSeconds, {this, [line = part.animatorLine] { Panels::Show(line, false); }});
    Panels::Show(part.particalCardPart, isOpen);
}

void PromiseCard::ClickOneStar(int taskIndex) {
    if (taskIndex < 1 || taskIndex > std::ssize(cardPart)) return;
    const PromiseCardPart& part = cardPart[std::size_t(taskIndex - 1)];
    Panels::Show(Select, true);
    // The marker goes to the place of the completion effect, while the panel below opens at
    // starTips.
    if (Select && part.ParticleJiesuo) Select->SetPosition(part.ParticleJiesuo->Position());
    if (promiseControl && part.starTips) promiseControl->ClickStar(taskIndex, part.starTips->Position());
}

void PromiseCard::HideSelect() { Panels::Show(Select, false); }

void PromiseCard::Disabled() {
    // Without this, a card closed during the animation would ignore ShowState when shown again.
    isCompleting = false;
    for (const PromiseCardPart& part : cardPart) {
        Panels::Show(part.ParticleTishi, false);
        Panels::Show(part.ParticleJiesuo, false);
    }
}

// The constellation

std::vector<PromiseTasks::Task> PromiseDot::Tasks() const {
    std::vector<Task> tasks;
    // Before a stage is chosen there are no tasks, so taps find nothing and CompleteOneTask
    // returns early.
    if (!stageNow) return tasks;
    for (const Dot& dot : stageNow->dots)
        tasks.push_back({dot.dotObj, dot.states, dot.dotTishi, dot.dotCompe, dot.dotNormalChange, dot.tipPos});
    return tasks;
}

void PromiseDot::RefreashUI(int stage) {
    SetStageNow(stage);
    RefreashOneStageDot();
}

void PromiseDot::SetStageNow(int stageIndex) {
    for (const auto& stage : stages) {
        // Stages are matched by their own number and not by their place in the list, so their
        // order doesn't matter.
        const bool isShown = stage->stageIndex == stageIndex;
        Panels::Show(stage->OneStageDot, isShown);
        Panels::Show(stage->OneStageLine, isShown);
        if (isShown) stageNow = stage;
    }
}

void PromiseDot::RefreashOneStageDot() {
    if (!stageNow) return;
    // The selection markers are no part of a task's state, so ShowState wouldn't remove them.
    HideAllSelect();
    for (int task = 1; task <= std::ssize(stageNow->dots); ++task)
        ShowState(task, AskWindow<int>("OneTaskState", stageNow->stageIndex, task));
}

void PromiseDot::ClickOneDot(int Index) {
    if (!stageNow || Index < 1 || Index > std::ssize(stageNow->dots)) return;
    const Dot dot = stageNow->dots[std::size_t(Index - 1)];
    HideAllSelect();
    if (!promiseControl) return;
    // The old marker goes in any case, but a new one appears only when no step list plays, as
    // ClickStar opens no panel then either.
    if (!promiseControl->IsPlaying()) Panels::Show(dot.select, true);
    if (dot.tipPos) promiseControl->ClickStar(Index, dot.tipPos->Position());
}

void PromiseDot::HideAllSelect() {
    if (!stageNow) return;
    for (const Dot& dot : stageNow->dots) Panels::Show(dot.select, false);
}

void PromiseDot::Disabled() {
    isCompleting = false;
    if (!stageNow) return;
    for (const Dot& dot : stageNow->dots) Panels::Show(dot.dotNormalChange, false);
}

// The screen

int PromiseTargetControl::promiseStageIndex() { return Lua::Call<int>("GirlPromise.GetGirlPromiseStage", girlID); }

Ref<Camera> PromiseTargetControl::Camera() const {
    // Looked up by name on each call and null if the parent, the child or its camera is missing,
    // so callers have to check.
    const auto object = ECamera ? ECamera->Child("3DCardCamera") : nullptr;
    return object ? object->Get<Engine::Camera>() : nullptr;
}

bool PromiseTargetControl::IsPlaying() const { return promiseTranslateControl && promiseTranslateControl->IsPlaying(); }

void PromiseTargetControl::Created() {
    // Copies a prefab, lets its canvas draw through the stage's camera, and keeps it hidden until
    // needed. A missing prefab gives null, which later uses check for.
    const auto copy = [this](const ObjectPtr& prefab) {
        const ObjectPtr object = prefab ? Scene::Copy(prefab) : nullptr;
        if (const auto canvas = object ? object->Get<Canvas>() : nullptr) canvas->SetCamera(Camera());
        Panels::Show(object, false);
        return object;
    };
    WhiteMask = copy(WhiteMaskPrefab);
    if (WhiteMask) WhiteMask->SetPosition({0, 0, -6});
    Tips = copy(TipsPrefab);
    promiseTranslateControl = Object()->Get<VantroEditor::UI::PromiseTranslateControl>();
    for (const Ref<PromiseTasks>& tasks :
         {Ref<PromiseTasks>(promiseCard1), Ref<PromiseTasks>(promiseCard2), Ref<PromiseTasks>(promiseDot)})
        if (tasks) tasks->promiseControl = Ref(this);
    Panels::Show(promiseCard1, false);
    Panels::Show(promiseCard2, false);
    // The field is static and outlives the screen. Without this reset, opening the same stage
    // again would look like no change to SetStageIndex, and its normal list wouldn't play.
    stageIndexNow = -1;
    ScreenAdaptation();
}

// Repeated every frame, so a change of the screen's size or of the stage shows in the field of
// view without any event.
void PromiseTargetControl::Frame() { ScreenAdaptation(); }

void PromiseTargetControl::Destroyed() {
    for (const ObjectPtr& object : {Tips, WhiteMask})
        if (object) Scene::Destroy(object);
}

void PromiseTargetControl::ScreenAdaptation() {
    constexpr float cardFov = 60;
    const Vec2 screen = Utils::GetScreenSize();
    // A card has a fixed field of view; for a constellation the curve is read at width per height,
    // about 1.78 for a screen of 1920 by 1080.
    if (const auto camera = Camera())
        camera->fieldOfView = IsCard(stageIndexNow) ? cardFov : GetAdaptationFov(Panels::Share(screen.x, screen.y));
}

void PromiseTargetControl::SetStageIndex(int girlid, int stageIndex) {
    // Set first, because the script calls in RefreashUI and the step lists read it.
    girlID = girlid;
    // The list plays only when the stage changes; the same stage is merely refreshed. Going from
    // -1 to 3 plays the list at index 2. If RefreashUI then starts the special list, that one
    // replaces it.
    if (std::exchange(stageIndexNow, stageIndex) != stageIndex && promiseTranslateControl)
        promiseTranslateControl->PlayNormalStage(stageIndex - 1);
    RefreashUI();
    ScreenAdaptation();
}

void PromiseTargetControl::RefreashUI() {
    constexpr int lastUnfinishedStage = 5;
    SetTipActive(false);
    const int stage = stageIndexNow;
    Panels::Show(promiseCard1, stage == 1);
    Panels::Show(promiseCard2, stage == 4);
    Panels::Show(promiseDot, !IsCard(stage));
    // For stages without a card this picks promiseCard2, but the check of IsCard below keeps it
    // from being used.
    const auto& card = stage == 1 ? promiseCard1 : promiseCard2;
    if (!IsCard(stage) && promiseDot) promiseDot->RefreashUI(stage);
    if (IsCard(stage) && card) card->RefreashUI(stage);

    const int current = promiseStageIndex();
    const bool isComplete = Lua::Call<bool>("GirlPromise.IsStageAllTaskUnlock", girlID, stage);
    const bool hasReward = Lua::Call<bool>("GirlPromise.IsStageRewardHasGet", girlID, stage);
    // The special list plays only for the stage the girl is on, once its tasks are done and while
    // the script reports its reward as not yet taken. When it ends, the window is asked to go on
    // to the next stage.
    if (promiseTranslateControl && current == stage && isComplete && !hasReward)
        promiseTranslateControl->PlaySpecialStage(stage - 1, {this, [] { AskWindow("Go2NextStage"); }});
    // Depends on the girl's progress and not on the stage shown: with 6 reached, the music for
    // completion also plays while she looks back at stage 2.
    const bool isOver = current > lastUnfinishedStage;
    PromiseMusic::ins()->SetBackGroundMusic(girlID, isOver ? PromiseBGMusicState::StageCompele
                                                           : PromiseBGMusicState::StageInCompele);
}

void PromiseTargetControl::CompleteOneTask(int, int stageIndex, int taskIndex) {
    // Generic, because cards and the constellation are different types.
    const auto complete = [taskIndex](const auto& tasks) {
        if (tasks) tasks->CompleteOneTask(taskIndex);
    };
    if (stageIndex == 1)
        complete(promiseCard1);
    else if (stageIndex == 4)
        complete(promiseCard2);
    else
        complete(promiseDot);
}

// PromiseTranslateControl calls this before special lists and retold stories, so no marker of an
// earlier tap stays on the screen.
void PromiseTargetControl::HideMarkers() {
    if (promiseDot) promiseDot->HideAllSelect();
    if (promiseCard1) promiseCard1->HideSelect();
    if (promiseCard2) promiseCard2->HideSelect();
}

void PromiseTargetControl::ClickStar(int starIndex, Vec3 tipSetPos) {
    constexpr int openSound = 116;
    if (IsPlaying()) return;
    starIndexNow = starIndex;
    Audio::PlaySound(openSound);
    if (!Tips) return;
    Tips->SetActive(true);
    // Only x and y come from the tapped task; the depth is fixed, so the panel lies at the same
    // depth for every task.
    Tips->SetPosition({tipSetPos.x, tipSetPos.y, -1});
    if (const auto tips = Tips->Get<PromiseTips>()) tips->ShowTargetInfo(girlID, stageIndexNow, starIndexNow);
}

void PromiseTargetControl::SetTipActive(bool active) { Panels::Show(Tips, active); }
} // namespace Game

// The panel

void PromiseTips::Started() {
    // Wired once. The reactions read starIndexNow at the moment of the click, so the same panel
    // serves one task after another.
    const auto wire = [this](const Engine::Ref<Engine::Button>& button, auto&& react) {
        if (button) button->OnClick().Add({this, react});
    };
    wire(buttonGo, [this] { Game::AskWindow("ClickTipGo", starIndexNow); });
    wire(buttonOK, [this] { Game::AskWindow("ClickTipOK", starIndexNow); });
    wire(buttonClose, [this] { Object()->SetActive(false); });
}

void PromiseTips::ShowReward(int girlID) {
    // Hidden first, so that the picture of the previous task doesn't remain when one of the checks
    // below returns.
    Game::Panels::Show(icon, false);
    using Template = std::vector<std::uint32_t>;
    const auto id = Game::Lua::Call<Template>("GirlPromise.GetTaskGDPL", girlID, stageIndexNow, starIndexNow);
    // The item is looked up by exactly four numbers; an answer of another length means no icon.
    if (id.size() != 4 || !icon) return;
    const auto item = Game::EquipManager::GetItemByGDPL(id[0], id[1], id[2], id[3]);
    if (!item) return;
    Game::Panels::Show(icon, true);
    icon->SetSprite(Game::UIFightInterface::LoadSprite(item->TemplateInfo()->IconId));
}

void PromiseTips::ShowTargetInfo(int girlID, int stageIndex, int taskIndex) {
    // Both fields have to be set before ShowReward, which reads them for its script call, and the
    // buttons use starIndexNow later.
    starIndexNow = taskIndex;
    stageIndexNow = stageIndex;
    ShowReward(girlID);
    const int state = Game::AskWindow<int>("OneTaskState", stageIndex, taskIndex);
    // For the states 0, 1 and 2 exactly one button is visible: go, OK and close in this order.
    Game::Panels::Show(buttonGo, state < 1);
    Game::Panels::Show(buttonOK, state == 1);
    Game::Panels::Show(buttonClose, state == 2);
    const auto ask = [&](const char* what) {
        return Game::Lua::Call<std::string>(what, girlID, stageIndex, taskIndex);
    };
    if (textTarget) textTarget->SetText(ask("GirlPromise.GetTaskContent"));
    // A finished task shows a fixed text in place of its progress, and the script isn't asked for
    // the step.
    if (textNum)
        textNum->SetText(state == 2 ? Game::Localization::Get("ui.UI_GuideMission.EndMission")
                                    : ask("GirlPromise.GetTaskStep"));
}
