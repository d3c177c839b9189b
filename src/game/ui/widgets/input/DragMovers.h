#pragma once
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include "game/ui/widgets/input/Pointers.h"

namespace Engine {
class GridLayout;
class RecyclingList;
class UiRect;
} // namespace Engine

namespace Game {
// Lets the player drag a floating button, and remembers enough of the last press to tell a drag from a tap.
class UIDrag : public Engine::Component {
  public:
    bool CanDrag = true;
    bool WorldCarma = false;               // maps the screen onto a canvas 1280 wide, instead of asking the camera
    Engine::Ref<Engine::UiRect> rect;      // is moved
    Engine::Ref<Engine::UiRect> rectParen; // … within this one

    // Returns the seconds that the last press took.
    float GetPointerTimerInterval() const { return pointerTimerInterval; }

    // Returns how far the last press moved the button.
    float GetDragDistance() const { return lastDragDistance; }

    void Created() override;

    void Disabled() override { _isDown = false; }

  private:
    void OnPointerDown(PointerPtr data);
    void OnDrag(PointerPtr data);
    void OnPointerUp(PointerPtr data);

    float pointerDownTime = 0; // game time
    float pointerTimerInterval = 0;
    float lastDragDistance = 0;
    Engine::Vec3 pointerDownPosition;
    bool _isDown = false;

    DESCRIBE(UIDrag, (Engine::Component), CanDrag, WorldCarma, rect, rectParen, GetPointerTimerInterval,
             GetDragDistance)
};

// Turns vertical finger movement into steps for the script screen "UI_WeaponSystemNEW".
class LongDrag : public Engine::Component {
  public:
    void Created() override;
    void Frame() override;

    void Disabled() override { pointer.Release(); }

  private:
    void OnPointerDown(PointerPtr data);
    void OnPointerUp(PointerPtr data);

    HeldPointer pointer;
    int movevalue = 0;  // large steps reported
    int movevalue2 = 0; // small steps reported

    DESCRIBE(LongDrag, (Engine::Component))
};

// Hands a cell's drags on to its lists, so that a cell which takes presses doesn't keep them from scrolling.
class ScrollItemDrag : public Engine::Component {
  public:
    Engine::Ref<Engine::RecyclingList> rect;
    Engine::Ref<Engine::ScrollView> rect2;

    void Started() override;

    void Disabled() override { relay.End(); }

  private:
    ScrollRelay relay;

    DESCRIBE(ScrollItemDrag, (Engine::Component), rect, rect2)
};
} // namespace Game

// Makes a horizontal list of pages snap to a whole page when the player lets go.
class RaidDragControl : public Engine::Component {
  public:
    Engine::Ref<Engine::ScrollView> list;
    Engine::Ref<Engine::GridLayout> grid;                  // the list's content; a cell is a page
    float time = 0;                                        // seconds of a snap
    float changeScale = 0;                                 // the share of a page that a forward drag must pass
    Engine::Callback<void(float)> actionScrollValueChange; // gets the list's position, from 0 to 1

    // Returns the page that the list is at, with its fraction.
    float GetCellIndex() const;
    void Move2TargetIndex(int index);
    // For the page buttons.
    void ChangeOneIndex(int offset);
    // Reports the list's position.
    void GetScrollValue() const;
    void DataInit();

    void Started() override { DataInit(); }

    void Frame() override;
    void LateFrame() override;

    void Disabled() override { tween.Kill(/*complete=*/true); }

  private:
    enum class State { Draging, Moving2Target, Stop };

    void OnDragOver();

    State state = State::Stop;
    float cellWight = 0;         // with the spacing
    float oldCellIndex = 0;      // at the press
    Engine::Vec2 targetPosition; // where the content is held while it stands
    Engine::Tween tween;
    bool click = false; // a page button has started the movement

    DESCRIBE(RaidDragControl, (Engine::Component), list, grid, time, changeScale, actionScrollValueChange, GetCellIndex,
             Move2TargetIndex, ChangeOneIndex, GetScrollValue, DataInit)
};

// A panel that follows the pointer while it is dragged, a canvas unit for each pixel.
class Panel : public Engine::Component, public Engine::HandlesBeginDrag, public Engine::HandlesDrag {
  public:
    void OnBeginDrag(const Game::PointerPtr& data) override;
    void OnDrag(const Game::PointerPtr& data) override;

  private:
    Game::HeldPointer pointer;
    Engine::Vec2 pos; // where the panel was when the drag began

    DESCRIBE(Panel, (Engine::Component))
};
