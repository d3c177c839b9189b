#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include <memory>

namespace Game {
// An entry of the list of stored furniture. A tap selects it. A drag also pulls its picture out of the list, until it
// reaches a grid in the room.
class RoomDiyObjDrag : public Engine::Component {
  public:
    using Pointer = std::shared_ptr<Engine::PointerData>;

    Engine::Ref<Engine::ScrollView> scroll;

    void SetObjId(std::uint32_t id, bool isDraggable);

    void Started() override;

    DESCRIBE_CLASS(RoomDiyObjDrag, (Engine::Component)) {
        MEMBERS(RoomDiyObjDrag, scroll, SetObjId)
        d.Member(
            "Init", +[](RoomDiyObjDrag&) {}); // the scripts call it
    }

  private:
    void OnPointerDown(const Pointer& data);
    void OnPointerUp(const Pointer& data);
    void onBeginDrag(const Pointer& data);
    void onDrag(const Pointer& data);
    void onEndDrag(const Pointer& data);
    void MoveImage(const Pointer& data);
    void SetIconAlpha(float alpha);

    Engine::Ref<Engine::Image> Icon;
    std::uint32_t ObjId = 0;
    bool isMoving = false; // the picture is outside
    bool canDrag = true;
    float fTime = 0; // real time of the last press
};
} // namespace Game
