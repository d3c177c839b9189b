/*
 * Lets a test build widgets from JSON, touch them and read the outcome. SetUp must run first: it
 * creates the canvas that Add puts objects on, and the Lua functions and table behind Notes.
 * Press, MoveBy and Lift share the finger's position and feed one input event per frame; Tap and
 * Drag are chains of them.
 */
#include "testing/UiTest.h"
#include "engine/bundle/Bundle.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/UiText.h"

namespace Testing {
using namespace Engine;

void UiTest::SetUp() {
    StartServices();
    // An event system that is already there is kept, so that input isn't handled twice.
    if (!EventSystem::Current()) {
        const ObjectPtr events = Scene::New("EventSystem");
        events->Add<EventSystem>();
        events->Add<InputModule>();
    }
    canvas = Scene::New("Canvas");
    canvas->Add<Canvas>();

    // table.pack stores the count in n, so nil arguments are noted as "nil" instead of cutting the
    // list short. `notes` is a global that note looks up at each call, so it follows when Notes
    // puts an empty table in its place.
    RunLua(R"(
        notes = {}
        function find(path) return Engine.Scene.Find(path, 1) end
        function note(...)
            local words = table.pack(...)
            for i = 1, words.n do words[i] = tostring(words[i]) end
            notes[#notes + 1] = table.concat(words, ' ')
        end
        function noting(word) return function(...) note(word, ...) end end)");
}

UiTest::ObjectPtr UiTest::Add(std::string_view json) {
    const ObjectPtr prefab = TreeFile::ReadPrefab(json, "the test's object", Bundle::Find);
    const ObjectPtr object = Scene::Copy(prefab, {.parent = canvas});
    // The copy takes the prefab's name, by which tests and scripts look it up.
    object->SetName(prefab->Name());
    StepFrames();
    return object;
}

UiTest::ObjectPtr UiTest::Find(std::string_view path) {
    const ObjectPtr object = Scene::Find(path, Include::Inactive);
    if (!object) throw Error("There is no object \"" + std::string(path) + "\".");
    return object;
}

std::string UiTest::TextOf(std::string_view path) { return Find<UiText>(path)->Text(); }

Vec2 UiTest::PlaceOf(std::string_view path) { return Find<UiRect>(path)->AnchoredPosition(); }

std::string UiTest::Notes() {
    const std::string notes = Eval("table.concat(notes, ', ')");
    RunLua("notes = {}");
    return notes;
}

void UiTest::Press(Vec2 point) {
    // From the middle of the screen to its lower left: at 1280 by 720, (100, 50) becomes (740,
    // 410).
    finger = point + Screen::Size() / 2;
    InputFeed::Press(0, finger);
    StepFrames();
}

void UiTest::Press(std::string_view path) {
    const auto corners = Find<UiRect>(path)->WorldCorners();
    // Corners 0 and 2 are opposite, so their mean is the middle of the rectangle, wherever its
    // pivot is.
    const Vec3 middle = (corners[0] + corners[2]) / 2;
    const Ref<Camera> camera = Canvas::Of(Find(path))->EventCamera();
    // Without an event camera the corners are already in screen pixels. Half the screen is
    // subtracted because the other Press adds it again.
    Press((camera ? camera->WorldToScreen(middle) : middle).XY() - Screen::Size() / 2);
}

void UiTest::MoveBy(Vec2 way, int steps) {
    for (int step = 0; step < steps; ++step) {
        // Equal parts: (90, 0) in 3 steps moves 30 pixels per frame. With 0 steps nothing moves
        // and no frame runs.
        finger += way / static_cast<float>(steps);
        InputFeed::Move(0, finger);
        StepFrames();
    }
}

void UiTest::Lift() {
    InputFeed::Lift(0, finger);
    StepFrames();
}

void UiTest::Tap(std::string_view path) {
    Press(path);
    Lift();
}

void UiTest::Drag(std::string_view path, Vec2 way, int steps) {
    Press(path);
    MoveBy(way, steps);
    Lift();
}
} // namespace Testing
