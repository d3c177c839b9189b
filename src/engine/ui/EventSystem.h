#pragma once
#include "engine/render/InstanceList.h"
#include "engine/ui/UiEvents.h"
#include <limits>
#include <vector>

namespace Engine {
class Canvas;
struct PointerInput;

// Brings presses to the UI. A scene may have none; add it together with an InputModule.
class EventSystem final : public Component, public InstanceList<EventSystem> {
  public:
    static Ref<EventSystem> Current(); // the first active one, or null
    // Everything under a point of the screen, front first. Empties the list first.
    static void Cast(Vec2 screenPoint, std::vector<UiHit>& hits);
    static bool IsPointerOverUi(); // of any finger, or of the mouse

    const Ref<SceneObject>& Selected() const { return selected; }

    void Select(const Ref<SceneObject>& object); // null clears the selection

  private:
    Ref<SceneObject> selected;

    DESCRIBE_CLASS(EventSystem, (Component)) {
        MEMBERS(EventSystem, Current, Cast, IsPointerOverUi)
        d.Property("selected", &EventSystem::Selected, &EventSystem::Select);
    }
};

// Turns touches and the mouse into events, ahead of a frame's hooks.
class InputModule : public Component {
  public:
    virtual void Process();

    const std::vector<std::shared_ptr<PointerData>>& Pointers() const { return pointers; }

    void Disabled() override { pointers.clear(); }

  protected:
    void Process(const PointerInput& input);

  private:
    void Press(const std::shared_ptr<PointerData>& data);
    void MoveTo(const std::shared_ptr<PointerData>& data, Vec2 position);
    void Release(const std::shared_ptr<PointerData>& data, bool isCancelled);
    void Hover(const std::shared_ptr<PointerData>& data);
    void Click(const Ref<SceneObject>& target, const std::shared_ptr<PointerData>& data);

    // The last click.
    Ref<Canvas> clickedWindow;
    std::string clickedName; // a list may make its buttons anew
    Vec2 clickPosition;
    float sinceClick = std::numeric_limits<float>::infinity(); // real seconds, in which a long frame counts less

    std::vector<std::shared_ptr<PointerData>> pointers; // ended ones stay for the rest of their frame
    std::vector<int> ended;                             // their numbers
    DESCRIBE(InputModule, (Component))
};
} // namespace Engine
