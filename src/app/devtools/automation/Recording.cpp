// The procedures whose answers come over several frames: a picture of the screen, and what a tester does by hand.
#include "app/devtools/SceneWalk.h"
#include "app/devtools/automation/TesselRuner.h"
#include "engine/input/Input.h"
#include "engine/io/Log.h"
#include "engine/render/Texture.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/InputField.h"

namespace TesselSDK {
using namespace Engine;
using ObjectRef = Ref<SceneObject>;

namespace {
constexpr float SecondsToClose = 5; // of holding the pointer

std::string PointerPlace() { return ToText(Vec3{Input::Pointer().x, Input::Pointer().y, 0}); }

// The graphics under the pointer, whatever covers them.
std::string GraphicsAt(Vec2 pointer) {
    std::vector<Record> records;
    Game::WalkScenes([&](const Game::SceneNode& node) {
        const auto graphic = node.object->Get<Graphic>();
        if (!graphic) return;
        // Corner 0 is the lower left and corner 2 the upper right, so these two are enough for an
        // upright rectangle; a pointer exactly on an edge is outside.
        const auto corners = Game::ScreenCorners(graphic->Rect());
        const bool isInside = corners[0].x < pointer.x && pointer.x < corners[2].x && corners[0].y < pointer.y &&
                              pointer.y < corners[2].y;
        if (isInside) records.push_back({{"path", node.path}, {"id", IdOf(node.object)}});
    });
    return Write(records);
}

// Follows the selection of the UI, and tells of each change in a record.
class SelectionWatch {
  public:
    // Clears the selection first, so that only what the tester selects from now on is told.
    explicit SelectionWatch(std::function<void(const Record& record)> t) : tell(std::move(t)) { Select({}); }

    void Look() {
        // The control outlives the selection, which Change clears at once for all but input
        // fields: this is how the end of a drag can still be told some frames later.
        if (control && control->HandlesDrags() && Input::PointerUp()) {
            tell({{"name", PathOf(control->Object())},
                  {"type", control->DynamicType().FullName()},
                  {"end position", PointerPlace()},
                  {"time", Seconds()}});
            control = {};
        }

        const auto events = EventSystem::Current();
        const ObjectRef selected = events ? events->Selected() : nullptr;
        if (selected.Get() != watched.Get()) Change(selected);
    }

  private:
    static void Select(const ObjectRef& object) {
        if (const auto events = EventSystem::Current()) events->Select(object);
    }

    std::string Seconds() const { return Text::Of(now - last); }

    void Change(const ObjectRef& selected) {
        // Shifts the times, so that Seconds gives the time between the last two changes: after
        // changes at 10 and 12.5 it is 2.5.
        last = std::exchange(now, Time::Real());
        watched = selected;
        // Unlike watched, lastSelected is not cleared below, so a field is still known when the
        // selection moves on, and its final text is told before the new selection.
        if (lastSelected.Get() != watched.Get()) {
            if (const auto field = lastSelected ? lastSelected->Get<InputField>() : nullptr)
                tell({{"name", PathOf(lastSelected)},
                      {"type", field->DynamicType().FullName()},
                      {"value", field->Text()},
                      {"time", Seconds()}});
            lastSelected = watched;
        }

        control = watched ? watched->Get<Control>() : nullptr;
        if (watched) tell(Selection());
        if (control && control.As<InputField>()) return; // stays selected while the tester types
        // Without this a second tap on the same object would change nothing, and not be told.
        Select({});
        watched = {};
    }

    Record Selection() const {
        Record record{{"name", PathOf(watched)}};
        if (control) {
            record["type"] = control->DynamicType().FullName();
            if (control->HandlesDrags() && Input::PointerDown()) record["start position"] = PointerPlace();
        }
        record["time"] = Seconds();
        return record;
    }

    std::function<void(const Record& record)> tell;
    ObjectRef lastSelected, watched;
    Ref<Control> control;
    float last = Time::Real();
    float now = Time::Real();
};
} // namespace

std::string TesselRuner::getPNGScreenshotHandler(const Request&) {
    Start(GetPNGScreenshot(client));
    return "Ok";
}

// Holds the peer weakly, since it may leave before the frame ends; a picture is made only if it is
// still there.
Routine TesselRuner::GetPNGScreenshot(std::weak_ptr<Game::ToolServer::Peer> to) {
    co_await EndOfFrame();
    if (!to.expired()) Send(to, Text::Base64(RenderTexture::Screen().ToPng()));
}

std::string TesselRuner::debugModeHandler(const Request& request) {
    const bool isDeep = request.Text(1) == "1";
    debugModeDeepSearch |= isDeep;
    // Two recordings at once would clear the selection for each other, so the old one ends first.
    DebugModeEnumerator.Stop();
    DebugModeEnumerator = Start(DebugMode(client));
    return isDeep ? "deepSearchOpen Debug Mode" : "Open Debug Mode";
}

Routine TesselRuner::DebugMode(std::weak_ptr<Game::ToolServer::Peer> to) {
    // The watch gets a weak pointer, too, so a recording doesn't keep a peer alive, and the loop
    // ends once it is gone.
    SelectionWatch watch([to](const Record& record) { Send(to, Write(record)); });
    for (float held = 0; !to.expired(); co_await NextFrame()) {
        // Adds up the time of the frames while the pointer is held, and starts again from 0 when
        // it is let go: two holds of 3 seconds don't make 5.
        held = Input::PointerHeld() ? held + Time::RealDelta() : 0;
        if (held > 0 && debugModeDeepSearch) Send(to, GraphicsAt(Input::Pointer()));
        if (held >= SecondsToClose) {
            Send(to, "Close Debug Mode");
            co_return;
        }

        // A failure in one frame is told to the driver, and the recording goes on with the next;
        // uncaught, it would end the routine.
        try {
            watch.Look();
        } catch (const std::exception& error) {
            Send(to, DescribeFailure(error));
        }
    }
}
} // namespace TesselSDK
