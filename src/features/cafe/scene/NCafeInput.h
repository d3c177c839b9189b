#pragma once
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"

namespace Game {
// What one finger does in the cafe's scene while the player decorates: a tap selects a piece, and a drag that begins on
// the selected one moves it from cell to cell. Pieces are objects called "object_" and their guid, grids "grid_" and
// the guid of what they lie on.
class NCafeInput : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static Engine::Ref<NCafeInput> Ins;

    // A piece is being dragged: the camera stands still. False without an instance.
    static bool IsDraging() { return Ins && Ins->IsDragingItem; }

    bool IsDragingItem = false;

    const ObjectPtr& ClickObj() const { return clickObj; } // what was touched last

    void SetClickObj(const ObjectPtr& value);

    void SetSelectItem(std::uint32_t guid) { selectGUID = guid; } // the touch goes on with this piece

    void UpdateBoundSize();
    Engine::Ref<Engine::BoxCollider> clickBoxColider; // of the touched object
    Engine::Vec3 ClickBox_bound_Size;                 // in the world

    // Returns the guid behind the prefix of an object's name; 0 if it has another one.
    static std::uint32_t GuidIn(const ObjectPtr& object, std::string_view prefix);

    void Created() override;
    void Frame() override;
    void Destroyed() override;

  private:
    void BeginTouch(bool isOverUi);
    void MoveTouch(bool isOverUi);
    void EndTouch(bool isOverUi);
    std::uint32_t GetMouseRayHitItem();
    bool OnTouchMove();
    static Engine::Hit Raycast(int layerMask);

    ObjectPtr clickObj;
    std::uint32_t selectGUID = 0; // the piece on which the touch began
    float touchMoveDelta = 0;     // how far the touch has moved, in tens of pixels
    float oldTouchMoveDelta = 0;  // … when a piece was moved last
    bool touchingInUI = false;

    DESCRIBE_CLASS(NCafeInput, (Engine::Component)) {
        MEMBERS(NCafeInput, Ins, IsDragingItem, UpdateBoundSize, clickBoxColider, ClickBox_bound_Size)
        d.Property("ClickObj", &NCafeInput::ClickObj, &NCafeInput::SetClickObj);
    }
};
} // namespace Game
