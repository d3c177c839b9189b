#pragma once
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/render/InstanceList.h"
#include "engine/render/Texture.h"

namespace Engine {
class Painter;

// Draws with Gui in a pass of its own after all cameras: once for each event (a press, a release, typed characters, and
// at the end the painting). Camera::Current() is then the last one that drew.
class GuiDrawer : public Component, public InstanceList<GuiDrawer> {
  public:
    virtual void DrawGui() = 0;

  private:
    DESCRIBE(GuiDrawer, (Component))
};

// Only valid within DrawGui. Places are in pixels from the top left.
class Gui {
  public:
    // Returns true in the pass in which it was pressed.
    static bool Button(const Rect& place, std::string_view text, int fontSize = 14);
    // Returns the edited text.
    static std::string TextField(const Rect& place, const std::string& text, int fontSize = 14);
    static void Label(const Rect& place, std::string_view text, int fontSize = 14, Color color = Color::White);
    static void Picture(const Rect& place, const Ref<Texture>& texture, Color tint = Color::White);
    static void Line(Vec2 from, Vec2 to, Color color, float width = 1);
    static bool IsPainting(); // else the pass is for input
    static bool IsWriting();  // a text field takes the keys

    // Characters from a keyboard, for the text field that was pressed last.
    static void Type(std::string_view characters);
    static void HandleInput(); // takes over the presses of this frame
    static void Paint(Painter& painter);
};
} // namespace Engine
