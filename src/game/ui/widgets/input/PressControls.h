#pragma once
#include "engine/math/Color.h"
#include "game/ui/widgets/AuthoredEvent.h"
#include "game/ui/widgets/OwnedAsset.h"
#include "game/ui/widgets/input/Pointers.h"

namespace Engine {
class Button;
class Graphic;
class Material;
class MeshModifier;
class RecyclingList;
} // namespace Engine

// What a button can do beyond a single click. Times are seconds of real time.
namespace Game {
// Counts ever faster while it is held.
class LongPressButton : public Engine::Component {
  public:
    float StartTime = 1; // before it repeats
    // The count grows as FactorPreSecond * seconds² / gradually.
    float FactorPreSecond = 10;
    float gradually = 3;
    float TimePreEvent = 0.1f;                     // between two repeats
    bool isMulEvent = false;                       // the object's other listeners of press and release stay
    bool canExcute = true;                         // `once` is raised
    Engine::Ref<Engine::RecyclingList> scrollRect; // gets the drags

    AuthoredEvent<int> onCount;
    AuthoredEvent<int> onFinish;
    AuthoredEvent<> once; // with each repeat, while the finger stays where it went down

    int GetCount(float seconds) const;
    // Ends the press, with `onFinish`.
    void Done();

    void Created() override;
    void Frame() override;
    void Disabled() override;

  private:
    void OnPointerDown(PointerPtr data);
    float RepeatSeconds() const;

    HeldPointer pointer;
    ScrollRelay relay;
    float downTime = 0;
    float lastEventTime = 0;

    DESCRIBE(LongPressButton, (Engine::Component), StartTime, FactorPreSecond, gradually, TimePreEvent, isMulEvent,
             canExcute, scrollRect, onCount, onFinish, once, GetCount, Done)
};

// Counts evenly while it is held. Moving away early cancels both the counting and the click.
class LongPushCount : public Engine::Component {
  public:
    float TimePreEvent = 0.1f; // between two counts
    float FactorPreSecond = 10;
    float ClickRange = 50; // pixels
    float DelayTime = 1;   // before it counts

    AuthoredEvent<int> onCount;
    AuthoredEvent<int> onFinish; // counts from the press, not from the end of the delay
    AuthoredEvent<> onClick;     // also after a long press

    // Ends the press.
    void Done();

    void Created() override;
    void Frame() override;

    void Disabled() override { Done(); }

  private:
    enum class EventMod { NON, MOVE, LONG };

    void OnPointerDown(PointerPtr data);

    HeldPointer pointer;
    EventMod moveMod = EventMod::NON;
    float downTime = 0;
    float lastEventTime = 0;

    DESCRIBE(LongPushCount, (Engine::Component), TimePreEvent, FactorPreSecond, ClickRange, DelayTime, onCount,
             onFinish, onClick, Done)
};

// Calls back only when its object is clicked several times in quick succession.
class CrazyClick : public Engine::Component {
  public:
    int ClikNum = 100; // each click adds 20 points and each frame takes one; the callback needs more than these

    // Replaces the callback, unless the new one is empty.
    void AddListener(const Engine::Callback<void()>& callback);

    void Created() override;

    void Frame() override { FlgNum = std::max(FlgNum - 1, 0); }

  private:
    void OnClick(PointerPtr data);

    int FlgNum = 0;
    Engine::Callback<void()> clickEvent;

    DESCRIBE(CrazyClick, (Engine::Component), ClikNum, AddListener)
};

// Draws a button's image with an outline material while the button is held.
class PressAddOutline : public Engine::Component, public Engine::HandlesDown, public Engine::HandlesUp {
  public:
    Engine::Ref<Engine::Material> outlineMtl;
    Engine::Color outlineCol = Engine::Color::Black;
    float outlineSize = 1;

    void DrawOutline(bool isPress);

    void OnPointerDown(const PointerPtr&) override;

    void OnPointerUp(const PointerPtr&) override { DrawOutline(false); }

    void Disabled() override { DrawOutline(false); }

  private:
    OwnedAsset<Engine::Material> material;

    DESCRIBE(PressAddOutline, (Engine::Component), outlineMtl, outlineCol, outlineSize, DrawOutline)
};

// Enables a mesh effect, such as a shadow, while its object is held.
class PressActiveUIEffect : public Engine::Component, public Engine::HandlesDown, public Engine::HandlesUp {
  public:
    Engine::Ref<Engine::MeshModifier> effect; // else the object's first one

    void Created() override;
    void Disabled() override;
    void OnPointerDown(const PointerPtr&) override;
    void OnPointerUp(const PointerPtr&) override;

  private:
    bool isHeld = false;

    DESCRIBE(PressActiveUIEffect, (Engine::Component), effect)
};

// Lets the labels and icons of a button follow its state.
class ChangeColor : public Engine::Component, public Engine::HandlesDown, public Engine::HandlesUp {
  public:
    struct Modifier {
        Engine::Ref<Engine::Graphic> graphic;
        Engine::Color onDisable = Engine::Color::White;
        Engine::Color onPress = Engine::Color::White;
        Engine::Color normal = Engine::Color::White;
        bool dontChangeNormal = false; // else `normal` becomes the graphic's own colour

        DESCRIBE(Modifier, (), graphic, onDisable, onPress, normal, dontChangeNormal)
    };

    bool changeOnPress = false;
    std::vector<Modifier> affected;

    void SetColor(bool isPress);

    void Created() override;
    void Frame() override;

    void Disabled() override { OnPointerUp(nullptr); }

    void OnPointerDown(const PointerPtr&) override;
    void OnPointerUp(const PointerPtr&) override;

  private:
    Engine::Ref<Engine::Button> btn;
    bool worked = false; // whether the button did when the colours were last set

    DESCRIBE(ChangeColor, (Engine::Component), changeOnPress, affected, SetColor)
};
} // namespace Game
