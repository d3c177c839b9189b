/*
 * Operates a screen without a player. Begin starts the routine Act, which asks the screen's
 * AutoTestUIInfo for a widget, counts the touch, sends the events that suit it and pauses, until
 * no widget is offered; then it reports through the callback of SetCall. Touch counts are kept by
 * screen name, so a reopened screen goes on where it left off until Init clears them. OnEnterScene
 * must come before Begin, since the deadline starts at 0 and has then already passed.
 */
#include "app/devtools/autotest/AutoTestUI.h"
#include "app/devtools/Gate.h"
#include "app/devtools/SceneWalk.h"
#include "app/devtools/autotest/AutoTest.h"
#include "core/Logger.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "game/ui/widgets/input/EventTriggerListener.h"
#include <algorithm>

REGISTER(Game::AutoTestUI, Game::AutoTestUIInfo)

namespace Game {
using namespace Engine;

namespace {
constexpr float TestSpeed = 15;
constexpr float PauseSeconds = 0.05f; // after each event
constexpr std::string_view BlackList[] = {"UI/UI_Player/Panel/BtnBack"};

Ref<AutoTestUI> uiTest;

// An object with several of these comes once for each.
std::vector<Ref<SceneObject>> WidgetsBelow(const Ref<SceneObject>& root) {
    std::vector<Ref<SceneObject>> widgets;
    for (const auto& button : root->AllBelow<Button>()) widgets.push_back(button->Object());
    // A picture is taken only if its own object also carries an EventTriggerListener.
    for (const auto& image : root->AllBelow<Image>())
        if (image->Object()->Get<EventTriggerListener>()) widgets.push_back(image->Object());
    for (const auto& toggle : root->AllBelow<Toggle>()) widgets.push_back(toggle->Object());
    return widgets;
}

std::vector<UiEventKind> EventsFor(const SceneObject& widget) {
    using enum UiEventKind;
    // An object with both a Button and an Image gets Click, Down, Up, Click, with a pause after
    // each.
    std::vector<UiEventKind> events;
    if (widget.Get<Button>()) events.push_back(Click);
    if (widget.Get<Image>()) events.insert(events.end(), {Down, Up, Click});
    if (widget.Get<Toggle>()) events.push_back(Click);
    return events;
}

// Waits for a moment of game time; or of real time, since the widget may have paused the game.
auto Pause() {
    // At fifteenfold speed the game clock normally ends the wait first; if the game is paused that
    // clock stands still, and the real one ends it.
    return Until([gameTime = Time::Now() + PauseSeconds, realTime = Time::Real() + PauseSeconds] {
        return Time::Now() >= gameTime || Time::Real() >= realTime;
    });
}
} // namespace

// ---- One screen

void AutoTestUIInfo::SetRoot(const ObjectPtr& root) {
    // Only the root changes. The counts are keyed by path, so they still fit the new objects of a
    // reopened screen.
    rootObj = root;
    uiName = root ? root->Name() : "";
}

AutoTestUIInfo::ObjectPtr AutoTestUIInfo::Get() const {
    if (!rootObj) return nullptr;

    int least = AutoTestUI::MaxCheckCount;
    std::vector<std::pair<ObjectPtr, int>> candidates;
    for (const ObjectPtr& widget : WidgetsBelow(rootObj)) {
        const std::string path = GetPath(widget);
        const int count = GetCheckCount(path);
        least = std::min(least, count);
        if (AutoTestUI::CheckPath(path)) candidates.emplace_back(widget, count);
    }
    // Holds for a screen without widgets too, since least then keeps its starting value.
    if (least == AutoTestUI::MaxCheckCount) return nullptr;

    // Has to follow the loop, as least is final only then: counts of 2, 2 and 3 leave the first
    // two.
    std::erase_if(candidates, [least](const auto& candidate) { return candidate.second > least; });
    if (candidates.empty()) return nullptr;
    const int last = static_cast<int>(candidates.size()) - 1; // drawn only when it is alone
    return candidates[static_cast<std::size_t>(Random::Int(0, last))].first;
}

void AutoTestUIInfo::Check(const ObjectPtr& element) { ++checkList[GetPath(element)]; }

int AutoTestUIInfo::GetCheckCount(const std::string& path) const {
    const auto entry = checkList.find(path);
    return entry == checkList.end() ? 0 : entry->second;
}

std::string AutoTestUIInfo::GetPath(const ObjectPtr& object) { return ScenePath(object); }

// ---- The test

Ref<AutoTestUI> AutoTestUI::Ins() {
    if (uiTest && !uiTest->IsPendingDestroy()) return uiTest;
    if (!DevTools::Allow("The UI test")) return nullptr;
    const ObjectPtr object = Scene::New("AutoTestUI");
    // Keeps the object alive when the test moves to another scene.
    Scene::Survive(object);
    return uiTest = object->Add<AutoTestUI>();
}

void AutoTestUI::Init(int newMapId) {
    mapId = newMapId;
    // A routine under way holds its own pointer to its info and goes on with the old counts.
    infos.clear();
}

void AutoTestUI::OnEnterScene(float maxTime, const Callback<void()>& onSwitch) {
    checkSceneTime = Time::Real() + maxTime;
    pSwitchScene = onSwitch;
}

void AutoTestUI::SetCall(const Callback<void(const std::string&)>& pClose) { pCloseUI = pClose; }

void AutoTestUI::Begin(const ObjectPtr& root) {
    Logger::Info("Begin: {0}", root->Name());
    // Ends the routine of the previous screen, so two never touch widgets at once; the stopped one
    // does not call pCloseUI.
    StopRoutines();
    const auto info = GetUIInfo(root->Name());
    info->SetRoot(root);
    Start(Act(info));
}

void AutoTestUI::Stop() { StopRoutines(); }

std::shared_ptr<AutoTestUIInfo> AutoTestUI::GetUIInfo(const std::string& name) {
    // Even a mere query through IsComplete adds an entry, which has no root yet and so counts as
    // incomplete.
    auto& info = infos[name];
    if (!info) info = std::make_shared<AutoTestUIInfo>();
    return info;
}

bool AutoTestUI::CheckPath(std::string_view path) { return std::ranges::find(BlackList, path) == std::end(BlackList); }

Routine AutoTestUI::Act(std::shared_ptr<AutoTestUIInfo> info) {
    // Checked only at the start: with 60 seconds, a screen begun at 59 is still worked through to
    // its end.
    if (Time::Real() > checkSceneTime) {
        if (pSwitchScene) pSwitchScene();
        co_return;
    }

    while (const ObjectPtr widget = info->Get()) {
        // Path and count are taken before the events, which may destroy the widget.
        lastPath = AutoTestUIInfo::GetPath(widget);
        AutoTest::SetCurrentUI(lastPath);
        info->Check(widget);
        for (const UiEventKind event : EventsFor(*widget)) {
            if (!widget) break; // its own click has closed the screen
            Log::Guard(lastPath, [&] { UiEvents::Send(widget, event, std::make_shared<PointerData>()); });
            co_await Pause();
        }
    }
    if (pCloseUI) pCloseUI(info->uiName);
}

void AutoTestUI::Created() {
    if (DevTools::Admit(*this)) Time::SetScale(TestSpeed);
}

void AutoTestUI::Frame() { AutoTest::Update(); }

void AutoTestUI::Destroyed() {
    constexpr int Stopped = 2;
    if (uiTest && uiTest != Ref(this)) return; // the next test has begun
    Time::SetScale(1);
    AutoTest::OnEnd(Stopped);
}
} // namespace Game
