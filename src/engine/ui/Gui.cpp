/*
 * Runs the GUI code of drawers and state machines once for each input event of the frame and a
 * last time for painting. HandleInput and Type collect the events, Run replays them with `now` set
 * to the current one, and the widgets answer according to its kind. Nothing is painted during
 * these passes: Draw stores closures, which Paint runs later with the painter. All of it shares
 * one GuiState, which also remembers the focused text field and its cursor between frames.
 */
#include "engine/ui/Gui.h"
#include "engine/input/Input.h"
#include "engine/machine/StateMachine.h"
#include "engine/paint/Painter.h"
#include "engine/reflect/Register.h"
#include "engine/render/Font.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/text/Text.h"
#include "engine/ui/PointerInput.h"
#include "engine/ui/TextCursor.h"

namespace Engine {
REGISTER(GuiDrawer)

namespace {
struct GuiEvent {
    enum Kind { Press, Release, Typing, Painting } kind = Painting;

    // Both count from the top left. The second is where the press began, which a release needs
    // too.
    Vec2 point, pressPoint;
    std::string typed;
};

struct GuiState {
    std::vector<GuiEvent> events; // of this frame
    GuiEvent now;
    Vec2 pressPoint;
    Rect field;        // the text field that was pressed last
    TextCursor cursor; // in that field
    bool isFieldDrawn = false;
    std::vector<std::function<void(Painter&)>> drawn;
};

GuiState& Current() {
    static auto& state = *new GuiState;
    return state;
}

// The same place for the painter, which counts from the bottom.
Rect Upright(const Rect& place) {
    // On a screen 600 high, a place at 10 with a height of 20 starts at 570 from the bottom.
    return {place.xMin, static_cast<float>(Screen::Height()) - place.YMax(), place.width, place.height};
}

void Draw(std::function<void(Painter&)> paint) {
    // In input passes the closure is dropped, so widgets can call this without asking which pass
    // it is.
    if (Gui::IsPainting()) Current().drawn.push_back(std::move(paint));
}

void Run() {
    GuiState& state = Current();
    state.drawn.clear();
    state.isFieldDrawn = false;
    // It goes last, so the painted state already includes what the presses and characters of this
    // frame did.
    state.events.emplace_back(); // the painting
    // The list is taken out first: characters that GUI code passes to Type during the loop wait
    // for the next run.
    for (GuiEvent& event : std::exchange(state.events, {})) {
        state.now = std::move(event);
        // This comes before the drawers run, so a press outside all fields takes the focus away.
        if (state.now.kind == GuiEvent::Press) state.field = {}; // unless it is pressed again
        GuiDrawer::ForEachActive([](GuiDrawer& drawer) { Log::Guard("DrawGui", [&] { drawer.DrawGui(); }); });
        Log::Guard("GUI of state machines", &StateMachine::RunGui);
    }
}

const App::Stage guiStage(App::Phase::DrawGui, &Run);
} // namespace

bool Gui::IsWriting() { return Current().isFieldDrawn; }

bool Gui::IsPainting() { return Current().now.kind == GuiEvent::Painting; }

void Gui::Type(std::string_view characters) {
    Current().events.push_back({.kind = GuiEvent::Typing, .typed = std::string(characters)});
}

void Gui::HandleInput() {
    GuiState& state = Current();
    if (!Input::Typed().empty()) Type(Input::Typed());
    for (const PointerInput& input : PointersOfFrame()) {
        // Pointers count from the bottom: at 600 pixels of height, a y of 500 becomes 100.
        Vec2 point{input.position.x, static_cast<float>(Screen::Height()) - input.position.y};
        // It is kept across frames, because the release often comes in a later one than its press.
        if (input.phase == PointerInput::Began) state.pressPoint = point;
        if (input.phase == PointerInput::Began || input.phase == PointerInput::Ended)
            state.events.push_back(
                {input.phase == PointerInput::Began ? GuiEvent::Press : GuiEvent::Release, point, state.pressPoint});
    }
}

bool Gui::Button(const Rect& place, std::string_view text, int fontSize) {
    Draw([at = Upright(place)](Painter& painter) { painter.Rectangle(at, {0.25f, 0.25f, 0.25f, 0.85f}); });
    Label({place.xMin + 6, place.yMin, place.width - 6, place.height}, text, fontSize);
    const GuiEvent& event = Current().now;
    // Both ends must lie inside, so sliding onto the button or off it before letting go does
    // nothing. In the painting pass this is false.
    return event.kind == GuiEvent::Release && place.Contains(event.point) && place.Contains(event.pressPoint);
}

// Draws the cursor of the text field that has the focus, or marks its whole text. `line` is the text's place.
static void DrawCursor(const Rect& line, const std::string& text, int fontSize) {
    constexpr Color MarkColor{0.2f, 0.4f, 0.8f, 1};
    constexpr float BarWidth = 2;
    constexpr float Gap = 2; // above and below

    const TextCursor& cursor = Current().cursor;
    // The bar stands after the width of the text before the cursor.
    const auto before = static_cast<float>(Font::Default()->Width(text.substr(0, cursor.Place()), fontSize));
    Rect mark{line.xMin + before, line.yMin + Gap, BarWidth, line.height - 2 * Gap};
    if (cursor.IsAllSelected()) mark = {line.xMin, mark.yMin, before, mark.height};
    const Color color = cursor.IsAllSelected() ? MarkColor : Color::White;
    Draw([at = Upright(mark), color](Painter& painter) { painter.Rectangle(at, color); });
}

// A field is known by its place alone, so the caller must pass the same rectangle again for it to
// keep the focus. It must also pass the returned text back in, as no text is stored here.
std::string Gui::TextField(const Rect& place, const std::string& text, int fontSize) {
    constexpr float Margin = 4;
    GuiState& state = Current();
    const Rect line{place.xMin + Margin, place.yMin, place.width - Margin, place.height};
    Draw([at = Upright(place)](Painter& painter) { painter.Rectangle(at, {0, 0, 0, 0.7f}); });
    if (state.now.kind == GuiEvent::Press && place.Contains(state.now.point)) {
        const auto widthOf = [=](const std::string& part) { return Font::Default()->Width(part, fontSize); };
        state.field = place;
        // The point is measured from where the text starts, inside the margin.
        state.cursor.MoveTo(text, PlaceAt(state.now.point.x - line.xMin, text, widthOf));
    }

    std::string edited = text;
    if (state.field == place) {
        if (state.now.kind == GuiEvent::Typing) state.cursor.Type(edited, state.now.typed);
        if (IsPainting()) {
            // Set only while painting, so IsWriting tells whether the focused field was still
            // there in the last painting pass.
            state.isFieldDrawn = true;
            // Called before the label, so that the letters lie over the mark.
            DrawCursor(line, text, fontSize);
        }
    }
    Label(line, text, fontSize);
    return edited;
}

// Lines run downwards from the top; a single one stands in the middle.
void Gui::Label(const Rect& place, std::string_view text, int fontSize, Color color) {
    // The text is copied because the closure runs after the caller's string may be gone.
    Draw([=, at = Upright(place), text = std::string(text)](Painter& painter) {
        Font& font = *Font::Default();
        auto height = static_cast<float>(font.LineHeight(fontSize));
        auto lines = Text::Pieces(text, "\n");
        // With a place 20 high and a line height of 14, the line moves down by 3. If the line is
        // higher than the place, it starts at the top.
        float top = at.YMax() - (lines.size() == 1 ? std::max((at.height - height) / 2, 0.0f) : 0);
        for (std::string_view line : lines) {
            if (line.ends_with('\r')) line.remove_suffix(1);
            painter.Text(font, fontSize, line, {at.xMin, top - static_cast<float>(font.Ascent(fontSize))}, color);
            // The painter counts upwards, so the next line is at a smaller y.
            top -= height;
        }
    });
}

void Gui::Picture(const Rect& place, const Ref<Texture>& texture, Color tint) {
    Draw([=, at = Upright(place)](Painter& painter) { painter.Rectangle(at, tint, texture); });
}

void Gui::Line(Vec2 from, Vec2 to, Color color, float width) {
    auto height = static_cast<float>(Screen::Height());
    // `across` is half the width at a right angle to the line: from (0, 0) to (10, 0) with width 2
    // it is (0, 1), which gives a band from -1 to 1.
    Vec2 way = to - from, across = Vec2{-way.y, way.x}.Normalized() * (width / 2);
    auto corner = [&](Vec2 point) { return Painter::Corner{{point.x, height - point.y, 0}, {}}; };
    std::array corners{corner(from - across), corner(from + across), corner(to + across), corner(to - across)};
    Draw([=](Painter& painter) { painter.Quad(corners, {.color = color}); });
}

void Gui::Paint(Painter& painter) {
    // The list stays until the next run clears it. A closure that fails does not keep the others
    // from painting.
    for (auto& draw : Current().drawn) Log::Guard("painting GUI", [&] { draw(painter); });
}
} // namespace Engine
