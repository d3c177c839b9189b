#pragma once
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"

namespace Game {
// What one finger does in a girl's room. It turns the camera; while the room is edited, a tap selects a piece, and a
// drag that begins on the selected one moves it from cell to cell. It sits on the room's camera, and drives the girls.
class RoomDiyInput : public Engine::Component {
  public:
    using Id = std::uint32_t;

    static Engine::Ref<RoomDiyInput> Instance;

    bool Debug = false;    // writes the decoration's log
    bool ShowPath = false; // draws where the girls can walk
    float speedX = 1.5f;
    float speedY = 0.05f;
    bool CanMoveCamera = true;
    bool onPointerUI = false; // the touch belongs to the user interface

    Id GetSelectedObjId() const; // the piece under the pointer, 0 for none

    void SetIsTouching(bool isTouching) { bIsTouching = isTouching; }

    void SetPointerDownObjId(Id objId); // the touch goes on with this piece

    // Returns the id behind the prefix of an object's name; 0 if it has another one.
    static Id IdIn(const Engine::Ref<Engine::SceneObject>& object, std::string_view prefix);

    void Created() override;
    void Frame() override;
    void Destroyed() override;

  private:
    void OnStatusChanged(const std::vector<Engine::Value>& arguments);
    void BeginTouch();
    void MoveTouch();
    void EndTouch(bool isOverUi);
    bool OnTouchMove();
    void UpdateCameraRotateInfo();
    static Engine::Hit Raycast();

    float sensitivity = 0.25f;
    float touchMoveDelta = 0; // how far the touch has moved
    Id pointerDownObjId = 0;  // the piece on which it began
    bool bIsTouching = false; // the selected piece may follow
    bool bIsDraging = false;  // this touch drags it

    DESCRIBE(RoomDiyInput, (Engine::Component), Instance, Debug, ShowPath, speedX, speedY, CanMoveCamera,
             GetSelectedObjId)
};
} // namespace Game
