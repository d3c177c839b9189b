#pragma once
#include "core/SimpleDictionary.h"
#include "engine/scene/SceneObject.h"
#include <array>
#include <optional>

class UIMultipleAnimation;

namespace Engine {
class FlatCollider;
class UiRect;
struct Touch;
} // namespace Engine

namespace Game {
// The player's own layout of the fight's controls, which is kept among her task values on the server. On a fight screen
// this applies it. On the copy that the script screen "UI_UserDefined" shows outside a fight, it also reports drags and
// pinches to that screen, and saves the layout when it closes.
class UI_FightElemFactor : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Vec2 = Engine::Vec2;
    using Vec3 = Engine::Vec3;

    static constexpr int maxElement = 8;

    // The task before the first holds whether the layout is mirrored; then each control has three: x, y and scale.
    static inline int groupID = 32;
    static inline int StartTaskID = 1003;

    static bool IsSavedMirrored();

    // A control's data is its offset in x and y, and its scale in z.
    Vec3 GetData(int index) const { return controls.at(index).data; }

    // Keeps the scale within the limits of the screen's slider; does nothing on a screen without one.
    void UpdateData(int index, Vec3 data);
    void Refresh();
    void UpdatePosoffsetAndScale(int index);
    void UpdatePosoffset(int index, Vec2 offset);
    void UpdatePosoffset(int index, float x, float y);
    void UpdateScale(int index, float scale);

    bool IsReverse() const { return isReverse; }

    // The controls themselves change sides at the next Refresh.
    void SetIsReverse(bool value);

    // Despite the name, these return true if the control would be clear of all others after the change.
    bool CheckIsCollideWithOthers(const ObjectPtr& control, Vec2 delta);
    bool CheckIsCollideWithOthers(const ObjectPtr& control, float scaleNew);

    // Lets this control's body move, and fixes all others.
    void ChangeSelectCollider(const ObjectPtr& control);

    void Started() override;
    void Frame() override;
    void Destroyed() override;

    float touchScale = 0.1f; // steps of scale for a pixel of a pinch
    int stepWidth = 1;       // for the script screen
    float mouseScale = 0.1f; // likewise

    DESCRIBE_CLASS(UI_FightElemFactor, (Engine::Component)) {
        using Self = UI_FightElemFactor;
        using Engine::Overload;
        MEMBERS(Self, groupID, StartTaskID, GetData, UpdateData, Refresh, UpdatePosoffsetAndScale, UpdateScale,
                ChangeSelectCollider, touchScale, stepWidth, mouseScale)
        d.Constant("maxElement", maxElement);
        d.Property("IsReverse", &Self::IsReverse, &Self::SetIsReverse);
        d.Member("UpdatePosoffset", Overload<void(int, Vec2)>(&Self::UpdatePosoffset));
        d.Member("UpdatePosoffset", Overload<void(int, float, float)>(&Self::UpdatePosoffset));
        d.Member("CheckIsCollideWithOthers", Overload<bool(const ObjectPtr&, Vec2)>(&Self::CheckIsCollideWithOthers));
        d.Member("CheckIsCollideWithOthers", Overload<bool(const ObjectPtr&, float)>(&Self::CheckIsCollideWithOthers));
    }

  private:
    struct Control {
        Engine::Ref<Engine::UiRect> rect;
        Vec2 authoredPosition;
        Vec3 data{0, 0, 1};
    };

    // From the first finger's press until all fingers are lifted.
    struct Gesture {
        std::optional<int> lastFinger;
        std::optional<float> lastLen;   // between two fingers
        std::optional<Vec2> startMouse; // once the press is handled
        std::optional<Vec2> lastMouse;  // if it chose a control
        bool isDrag = false;
    };

    void ReadControls();
    void BringOntoScreen(int index); // a place that was saved in a wider window may lie outside this one
    void FindColliders();
    void MirrorParts(const ObjectPtr& control);
    bool IsClear(const ObjectPtr& control) const;

    void EndGesture();
    void FollowFinger(const Engine::Touch& touch);
    void ChooseControl(Vec2 point);
    void DragControl(Vec2 point);
    void Pinch(const Engine::Touch& first, const Engine::Touch& second);

    std::array<Control, maxElement> controls;
    Engine::Ref<Engine::UiRect> btns; // the group of the buttons
    bool isReverse = false;

    bool isSettingUI = false;
    SimpleDictionary<ObjectPtr, Engine::Ref<Engine::FlatCollider>> colliders;
    Gesture gesture;
};

// Plays animation 0 while another flat collider overlaps its own, and animation 1 otherwise.
class UI_FightCollider : public Engine::Component {
  public:
    void Started() override;
    void ContactBegan(Engine::Collider& other) override;
    void ContactEnded(Engine::Collider& other) override;

    Engine::Ref<UIMultipleAnimation> anim;

    DESCRIBE(UI_FightCollider, (Engine::Component), anim)
};
} // namespace Game
