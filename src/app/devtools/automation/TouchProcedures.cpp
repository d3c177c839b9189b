// The procedures that tap and drag.
#include "app/devtools/SceneWalk.h"
#include "app/devtools/automation/TesselRuner.h"
#include "app/devtools/automation/TouchInput.h"
#include "engine/io/Log.h"
#include "engine/ui/UiRect.h"

namespace TesselSDK {
using namespace Engine;
using ObjectRef = Ref<SceneObject>;
using PointerPtr = std::shared_ptr<PointerData>;

namespace {
// A tap's events, with the methods of old components that hear of them.
struct TapStep {
    UiEventKind kind;
    std::string_view method;
};

constexpr TapStep PressSteps[] = {{UiEventKind::Enter, "OnMouseEnter"},
                                  {UiEventKind::Down, "OnMouseDown"},
                                  {UiEventKind::PossibleDrag, "OnMouseOver"},
                                  {UiEventKind::Up, "OnMouseUp"}};
// Kept apart from the press steps because Tap guards the click and checks the object before it
// goes on to the leave step.
constexpr TapStep ClickStep{UiEventKind::Click, "OnMouseUpAsButton"};
constexpr TapStep LeaveStep{UiEventKind::Exit, "OnMouseExit"};

// A destruction that is still pending on a single component already counts as gone.
bool IsGone(const ObjectRef& object) {
    return !object ||
           std::ranges::any_of(object->Components(), [](const auto& one) { return one->IsPendingDestroy(); });
}

// Returns false if the click has failed or has destroyed the object.
bool Tap(const ObjectRef& object) {
    const auto pointer = std::make_shared<PointerData>();
    const auto send = [&](const TapStep& step) {
        UiEvents::SendUp(object, step.kind, pointer);
        // Tested again because a handler of the event just sent may have destroyed the object.
        if (object) object->Send(step.method);
    };
    for (const TapStep& step : PressSteps) send(step);
    // The chain stops at the first failure: the leave step is sent only if the click went through
    // and the object is still there. The press steps above are not guarded, so what they throw
    // leaves Tap and ends the procedure.
    return Log::Guard("a simulated click", [&] { send(ClickStep); }) && !IsGone(object) &&
           Log::Guard("a simulated click", [&] { send(LeaveStep); });
}

// Taps the object and notes down in its record what went wrong.
std::string TapAndWrite(const ObjectRef& object, Record record) {
    static constexpr std::string_view failed = "target is deleted when clicking or target has no click event";
    if (!Tap(object)) {
        // The note follows an existing name, as in "/Canvas/Start(target is deleted ...)". A
        // handle without a name gets the note as its name.
        if (std::string* name = record.Find("name"))
            name->append("(").append(failed).append(")");
        else
            record["name"] = failed;
    }
    return Write(record);
}

Record RecordOf(const ObjectRef& object) { return {{"name", PathOf(object)}, {"id", IdOf(object)}}; }
} // namespace

std::string TesselRuner::tapObjectHandler(const Request& request) {
    const Record handle = ReadRecord(request.Text(1));
    // The driver's own handle is the reply, including any further entries it holds.
    return TapAndWrite(FindActive(handle), handle);
}

std::string TesselRuner::findObjectAndTapHandler(const Request& request) {
    const std::string path = request.Path(1);
    const auto object = FindActive(path);
    // Path and id are put in the record before the tap, which may destroy the object.
    return TapAndWrite(object, {{"name", path}, {"id", IdOf(object)}});
}

std::string TesselRuner::tapScreenHandler(const Request& request) {
    const PointerPtr pointer = TouchInput::Aim(request.Point(1));
    // This is the object that handles a press at the point, which need not be the one that was
    // hit.
    target = pointer->pressed;
    if (!target) throw NotFound();

    // Written down before the events are sent, as they may destroy the object.
    const Record record = RecordOf(target);
    // A copy, so that the remaining steps reach the same object even if an event changes the
    // public target.
    const ObjectRef tapped = target;
    const auto send = [&](const TapStep& step) {
        UiEvents::Send(tapped, step.kind, pointer);
        tapped->Send(step.method);
    };
    for (const TapStep& step : PressSteps) send(step);
    send(ClickStep);
    send(LeaveStep);
    return Write(record);
}

std::string TesselRuner::findObjectByPointHandler(const Request& request) {
    // Aims as tapScreenHandler does, but raises no event.
    target = TouchInput::Aim(request.Point(1))->pressed;
    if (!target) throw NotFound();
    return Write(RecordOf(target));
}

std::string TesselRuner::dragObjectHandler(const Request& request) {
    const std::string path = request.Path(1);
    const auto object = FindActive(path);
    const auto rect = object->Get<UiRect>();
    if (!rect) throw NotFound();

    // Four pieces are the name, the path and the end point; the drag then starts at the centre of
    // the object. Otherwise a start point precedes the end point:
    // "dragObject;/Canvas/Start;10;20;300;400" goes from (10, 20) to (300, 400), a movement of
    // (290, 380).
    const bool isFromCenter = request.Size() == 4;
    const Vec3 center = Game::ScreenCenter(*rect);
    const Vec2 start = isFromCenter ? Vec2{center.x, center.y} : request.Point(2);
    const PointerPtr pointer = TouchInput::Aim(request.Point(isFromCenter ? 2 : 4));
    pointer->movement = pointer->position - start;

    const Record record{{"name", path}, {"id", IdOf(object)}};
    // The whole way is sent as a single Drag event, with no begin or end around it.
    UiEvents::Send(object, UiEventKind::Drag, pointer);
    return Write(record);
}
} // namespace TesselSDK
