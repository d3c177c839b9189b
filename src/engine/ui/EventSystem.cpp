#include "engine/ui/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Gui.h"
#include "engine/ui/InputField.h"
#include "engine/ui/PointerInput.h"
#include <ranges>

namespace Engine {
REGISTER(EventSystem, InputModule)

using PointerRecord = std::shared_ptr<PointerData>;

Ref<EventSystem> EventSystem::Current() {
    Ref<EventSystem> first;
    ForEachActive([&](EventSystem& system) {
        if (!first) first = system;
    });
    return first;
}

static UiHit FirstHit(Vec2 point) {
    std::vector<UiHit> hits;
    EventSystem::Cast(point, hits);
    return hits.empty() ? UiHit() : hits.front();
}

void EventSystem::Cast(Vec2 point, std::vector<UiHit>& hits) {
    hits.clear();
    if (!Current()) return;
    std::vector<Ref<Camera>> cameras; // from the front
    Camera::All(cameras);
    std::erase_if(cameras, [](auto& camera) { return bool(camera->target); });
    cameras.emplace_back();
    std::ranges::reverse(cameras);
    std::vector<std::pair<Ref<Graphic>, Canvas::Shown>> candidates;
    for (auto& camera : cameras) {
        for (const Ref<Canvas>& canvas : std::views::reverse(Canvas::ShownBy(camera.Get()))) {
            const auto shown = canvas->Graphics(camera.Get());
            for (const Canvas::Shown& one : std::views::reverse(shown)) candidates.emplace_back(*one.graphic, one);
        }
    }
    for (auto& [graphic, shown] : candidates) {
        auto& scope = shown.scope;
        if (!graphic || !graphic->takesHits || (scope.clip && !scope.clip->Contains(point))) continue;
        if (!graphic->Rect().Contains(point, scope.camera)) continue;
        bool isHit = false; // the game's own tests may end objects
        Log::Guard("hit test", [&, &tested = graphic] { isHit = tested->IsHit(point, scope.camera); });
        if (isHit && graphic) hits.push_back({graphic->Object(), graphic, scope.camera});
    }
}

bool EventSystem::IsPointerOverUi() {
    auto system = Current();
    auto module = system ? system->Object()->Get<InputModule>() : nullptr;
    if (!module) return false;
    for (auto& data : module->Pointers())
        if (data->hit.object) return true;
    for (const PointerInput& input : PointersOfFrame())
        if (input.phase == PointerInput::Hovering && FirstHit(input.position).object) return true;
    return false;
}

void EventSystem::Select(const Ref<SceneObject>& object) {
    if (object == selected) return;
    Ref<SceneObject> before = std::exchange(selected, object);
    auto data = std::make_shared<UiEventData>();
    if (before) UiEvents::Send(before, UiEventKind::Deselect, data);
    if (object && selected == object) UiEvents::Send(object, UiEventKind::Select, data);
}

// Events from real input. Their objects may be gone, and errors are only logged.
static Ref<SceneObject> SendUp(const Ref<SceneObject>& object, UiEventKind kind, const PointerRecord& data) {
    Ref<SceneObject> handler = object ? UiEvents::HandlerOf(object, kind) : nullptr;
    if (handler) Log::Guard("UI event", [&] { UiEvents::Send(handler, kind, data); });
    return handler;
}

static void SendTo(const Ref<SceneObject>& object, UiEventKind kind, const PointerRecord& data) {
    if (object) Log::Guard("UI event", [&] { UiEvents::Send(object, kind, data); });
}

// Sends an event to the selected object, which may change with each.
static void TellSelected(UiEventKind kind, const std::shared_ptr<UiEventData>& data) {
    const auto system = EventSystem::Current();
    if (system && system->Selected()) Log::Guard("UI event", [&] { UiEvents::Send(system->Selected(), kind, data); });
}

static void SendKeysToSelected() {
    static constexpr std::pair<Key, Vec2> Arrows[] = {
        {Key::Left, {-1, 0}}, {Key::Right, {1, 0}}, {Key::Up, {0, 1}}, {Key::Down, {0, -1}}};

    if (Input::KeyDown('\r')) TellSelected(UiEventKind::Submit, std::make_shared<UiEventData>());
    if (Input::KeyDown(int(Key::Escape))) TellSelected(UiEventKind::Cancel, std::make_shared<UiEventData>());
    for (const auto& [key, way] : Arrows) {
        if (!Input::KeyDown(int(key))) continue;
        const auto data = std::make_shared<AxisEventData>();
        data->axis = way;
        TellSelected(UiEventKind::Move, data);
    }
}

void InputModule::Process() {
    // What she does during a long frame, as when a click has loaded a window, is heard only after it.
    constexpr float MaxFrameSeconds = 0.2f;
    sinceClick += std::min(Time::RealDelta(), MaxFrameSeconds);

    std::erase_if(pointers, [&](auto& data) { return std::ranges::find(ended, data->pointer) != ended.end(); });
    ended.clear();
    for (const PointerInput& input : PointersOfFrame()) Process(input);

    TellSelected(UiEventKind::UpdateSelected, std::make_shared<UiEventData>());
    SendKeysToSelected();
}

static PointerRecord NewPointer(const PointerInput& input) {
    auto data = std::make_shared<PointerData>();
    data->pointer = input.pointer;
    data->position = input.position;
    return data;
}

void InputModule::Process(const PointerInput& input) {
    if (input.wheel != 0) {
        const PointerRecord data = NewPointer(input);
        data->scroll = {0, input.wheel};
        data->hit = FirstHit(input.position);
        SendUp(data->hit.object, UiEventKind::Scroll, data);
    }
    if (input.phase == PointerInput::Hovering) return;

    const auto known = std::ranges::find(pointers, input.pointer, [](auto& data) { return data->pointer; });
    if (input.phase == PointerInput::Began) {
        if (known != pointers.end()) pointers.erase(known);
        const PointerRecord data = NewPointer(input);
        data->pressPosition = input.position;
        pointers.push_back(data);
        Press(data);
        return;
    }

    if (known == pointers.end()) return;
    const PointerRecord data = *known;
    MoveTo(data, input.position);
    if (input.phase == PointerInput::Ended || input.phase == PointerInput::Cancelled) {
        Release(data, input.phase == PointerInput::Cancelled);
        ended.push_back(data->pointer);
    }
}

void InputModule::Hover(const PointerRecord& data) {
    Ref<SceneObject> now = data->hit.object ? UiEvents::HandlerOf(data->hit.object, UiEventKind::Enter) : nullptr;
    if (!now && data->hit.object) now = UiEvents::HandlerOf(data->hit.object, UiEventKind::Exit);
    if (now == data->entered) return;
    SendTo(data->entered, UiEventKind::Exit, data);
    data->entered = now;
    SendTo(now, UiEventKind::Enter, data);
}

void InputModule::Press(const PointerRecord& data) {
    data->hit = data->pressHit = FirstHit(data->position);
    data->camera = data->hit.camera;
    Hover(data);
    const Ref<SceneObject> object = data->pressHit.object;
    auto system = EventSystem::Current();
    if (system && (!object || UiEvents::HandlerOf(object, UiEventKind::Select) != system->Selected()))
        Log::Guard("UI event", [&] { system->Select({}); });
    Ref<SceneObject> clicked = object ? UiEvents::HandlerOf(object, UiEventKind::Click) : nullptr;
    data->dragged = object ? UiEvents::HandlerOf(object, UiEventKind::Drag) : nullptr;
    data->pressed = object ? UiEvents::HandlerOf(object, UiEventKind::Down) : nullptr;
    if (!data->pressed) data->pressed = clicked;
    SendTo(data->pressed, UiEventKind::Down, data);
    SendTo(data->dragged, UiEventKind::PossibleDrag, data);
}

void InputModule::MoveTo(const PointerRecord& data, Vec2 position) {
    data->movement = position - data->position;
    data->position = position;
    data->reach = std::max(data->reach, Distance(position, data->pressPosition));
    data->hit = FirstHit(position); // what lies there may also have changed by itself
    Hover(data);
    if (data->movement == Vec2()) return;
    if (!std::exchange(data->isDragging, true)) SendTo(data->dragged, UiEventKind::BeginDrag, data);
    SendTo(data->dragged, UiEventKind::Drag, data);
}

static Ref<SceneObject> ClickTarget(const UiHit& hit) {
    return hit.object ? UiEvents::HandlerOf(hit.object, UiEventKind::Click) : nullptr;
}

// The second click of a double one is meant for the same window, and not for one that lies there only since the first.
// Nor is it for a button that has taken the place of the first.
void InputModule::Click(const Ref<SceneObject>& target, const PointerRecord& data) {
    constexpr float DoubleClickSeconds = 0.4f; // between the two at most
    constexpr float DoubleClickShare = 0.08f;  // of the screen's height
    const Ref<Canvas> window = Canvas::Of(target);
    const bool isSecond = sinceClick < DoubleClickSeconds &&
                          Distance(data->position, clickPosition) < DoubleClickShare * Screen::Size().y;
    const auto hasTakenItsPlace = [&] {
        return target->Name() != clickedName && target == ClickTarget(FirstHit(clickPosition));
    };
    if (isSecond && window != clickedWindow) return;
    if (isSecond && hasTakenItsPlace()) {
        sinceClick = 0; // she may click on
        return;
    }

    clickedWindow = window;
    clickedName = target->Name();
    clickPosition = data->position;
    sinceClick = 0;
    SendTo(target, UiEventKind::Click, data);
}

void InputModule::Release(const PointerRecord& data, bool isCancelled) {
    constexpr float MaxClickPixels = 10; // pixels, when a list above the button took the drag
    SendTo(data->pressed, UiEventKind::Up, data);
    Ref<SceneObject> target = ClickTarget(data->hit);
    bool isScrolling = data->isDragging && data->dragged && data->dragged != target && data->reach > MaxClickPixels;
    if (!isCancelled && data->pressed && target && target == ClickTarget(data->pressHit) && !isScrolling)
        Click(target, data);
    if (data->isDragging) {
        if (!isCancelled) SendUp(data->hit.object, UiEventKind::Drop, data);
        SendTo(data->dragged, UiEventKind::EndDrag, data);
    }
    SendTo(data->entered, UiEventKind::Exit, data);
}

namespace {
// Presses on objects with a collider.
struct WorldPress {
    int pointer;
    Ref<Collider> collider;
};

Ref<Collider> ColliderAt(Vec2 point) {
    std::vector<Ref<Camera>> cameras;
    Camera::All(cameras);
    for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
        if ((*camera)->target) continue;
        Ray ray = (*camera)->ScreenToRay(point);
        auto mask = Physics::Usual & static_cast<std::uint32_t>((*camera)->layers);
        if (Hit hit = Physics::Ray(ray.origin, ray.direction, (*camera)->far, mask)) return hit.collider;
    }
    return {};
}

void PressWorld() {
    static auto& presses = *new std::vector<WorldPress>;
    for (const PointerInput& input : PointersOfFrame()) {
        bool isOver = input.phase == PointerInput::Ended || input.phase == PointerInput::Cancelled;
        if (!isOver && input.phase != PointerInput::Began) continue;
        auto known = std::ranges::find(presses, input.pointer, &WorldPress::pointer);
        Ref<Collider> pressed = known == presses.end() ? nullptr : known->collider;
        if (known != presses.end()) presses.erase(known);
        Ref<Collider> now = ColliderAt(input.position);
        if (!isOver) {
            if (now) presses.push_back({input.pointer, now});
            continue;
        }
        if (!pressed) continue;
        Ref<SceneObject> object = pressed->Object();
        object->Send("OnMouseUp");
        if (object && now == pressed && input.phase == PointerInput::Ended) object->Send("OnMouseUpAsButton");
    }
}

void TypeIntoSelectedField() {
    const auto system = EventSystem::Current();
    const auto field = system && system->Selected() ? system->Selected()->Get<InputField>() : nullptr;
    Input::SetWriting((field && field->Works()) || Gui::IsWriting());
    if (field && !Input::Typed().empty()) field->Type(Input::Typed());
}

const App::Stage eventStage(App::Phase::UiEvents, [] {
    if (auto system = EventSystem::Current())
        if (auto module = system->Object()->Get<InputModule>(); module && module->IsActive()) module->Process();
    TypeIntoSelectedField();
    PressWorld();
    Gui::HandleInput();
});
} // namespace
} // namespace Engine
