#pragma once
#include "engine/routine/Event.h"
#include "engine/ui/UiEvents.h"
#include "features/cafe/assign/AssignCell.h"
#include <vector>

namespace Engine {
class Button;
class ScrollView;
class UiRect;
} // namespace Engine

// The screen on which the player sends girls to the cafe's rooms. It works on its own cells, and then tells its script
// by "UpdateGirls", which saves.

// Selects a free place when the screen opens.
class Girlassign : public Engine::Component {
  public:
    AssignCell::Node Room_grid;
    AssignCell::Node Cafe_grid;

    void Started() override;

    DESCRIBE(Girlassign, (Engine::Component), Room_grid, Cafe_grid)
};

// Puts a backdrop behind each row of three places.
class MubanFollow : public Engine::Component {
  public:
    AssignCell::Node obj_muban_Template;
    AssignCell::Node obj_muban_parent;
    AssignCell::Node obj_cafe_parent;      // of the places
    Engine::Vec2 pos_offset{2.45f, -1.2f}; // from a row's first place

    void Frame() override;

    DESCRIBE(MubanFollow, (Engine::Component), obj_muban_Template, obj_muban_parent, obj_cafe_parent, pos_offset)

  private:
    std::vector<AssignCell::Node> objs_muban;
};

// Assigns by taps: on a place, then on a girl. On each cell.
class GirlassignClickcontrol : public Engine::Component {
  public:
    using Node = AssignCell::Node;
    using Pointer = std::shared_ptr<Engine::PointerData>;

    Engine::Ref<Engine::Sprite> img_tip_ss;    // badge of the rest room and the dormitory
    Engine::Ref<Engine::Sprite> img_tip_cafer; // … of the cafe
    Engine::Ref<Engine::Button> but_revokeAll; // empties the area, if there is one
    Node obj_girls_parent;                     // the list
    Node obj_Cafes;                            // the places of each room
    Node obj_Rests;
    Node obj_Dorms;
    Node obj_All;                           // the list, too
    Engine::Ref<Engine::ScrollView> Looper; // that of the list, which gets the drags

    void Started() override;
    void OnClick();
    void RevokeAllGirl();
    void UpdateButtom(); // brings the badges up to date, and tells the script

    DESCRIBE(GirlassignClickcontrol, (Engine::Component), img_tip_ss, img_tip_cafer, but_revokeAll, obj_girls_parent,
             obj_Cafes, obj_Rests, obj_Dorms, obj_All, Looper, OnClick, RevokeAllGirl, UpdateButtom)

  private:
    AssignCell Cell() const { return AssignCell(Object()); }

    void OnClickGirl() const;
    bool OnClickPlace() const; // returns false if nothing has changed
    bool CanDel() const;       // the cafe keeps its last girl
    bool RevokeGirl() const;
    void ClearBadge(const std::string& girl) const;
    void HideSelections() const;
};

// Assigns by dragging a girl onto a place. On each cell.
class GirlassignDragitem : public Engine::Component {
  public:
    using Node = AssignCell::Node;
    using Pointer = std::shared_ptr<Engine::PointerData>;

    Node img_dragicon; // floats under the finger
    Engine::Ref<Engine::ScrollView> Looper;
    Node obj_dorm; // the rooms where she can be dropped
    Node obj_caferoom;
    Node obj_rest;
    Engine::Ref<Engine::Sprite> img_tip_ss;
    Engine::Ref<Engine::Sprite> img_tip_cafer;
    Engine::Event<void(Node)> onDragItem; // for scripts

    static inline std::string DragState; // where the drag began: "BottomDrag" in the list, "Top2Drag" on a place

    void Created() override;
    void Disabled() override;
    void UISetSrcDragGirlStatus(const std::string& girlname, const std::string& status);
    Node ButtomGetGirlByName(const std::string& girlname) const; // or null

    DESCRIBE_CLASS(GirlassignDragitem, (Engine::Component)) {
        MEMBERS(GirlassignDragitem, img_dragicon, Looper, obj_dorm, obj_caferoom, obj_rest, img_tip_ss, img_tip_cafer,
                DragState, UISetSrcDragGirlStatus, ButtomGetGirlByName)
        d.Member("onDragItem", &GirlassignDragitem::onDragItem, Engine::NotSaved);
    }

  private:
    void OnDown(Pointer data);
    void OnUp(Pointer data);
    void OnBeginDrag(Pointer data);
    void OnDrag(Pointer data);
    void OnEndDrag(Pointer data);
    bool CanLift() const;
    void Drop(Engine::Vec2 position);

    Engine::Vec2 downPos;
    bool can_drag_updown = false; // the girl has been lifted; else the list scrolls
};
