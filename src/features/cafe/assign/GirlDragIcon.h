#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiEvents.h"
#include <vector>

namespace Engine {
class Image;
class ScrollView;
class UiRect;
} // namespace Engine

// An icon in a list of girls. Dragged onto another one, it lets the scripts swap the two positions.
class GirlDragIcon : public Engine::Component {
  public:
    using Icon = Engine::Ref<GirlDragIcon>;
    using Pointer = std::shared_ptr<Engine::PointerData>;

    Engine::Ref<Engine::Image> DragIcon; // floats under the finger; shared by the list
    bool CanDrag = true;
    float HalfUpDragAngle = 15;         // degrees around straight up and down that scroll the list
    Engine::Ref<Engine::UiRect> ListRt; // holds all icons
    Engine::Ref<Engine::Image> icon;    // gets the pointer, with `isPointerEventToIcon`
    Engine::Ref<Engine::ScrollView> scrollRect;
    bool isPointerEventToIcon = false; // the list may scroll, too
    bool isAllowShowEffect = false;    // scripts hear over which icon the drag is
    int pos = 0;
    int girlId = 0;             // for scripts
    std::vector<Icon> receives; // the icons of the list, when they were last needed

    void SetData(int paramPos) { pos = paramPos; }

    void Created() override;
    void Frame() override;
    void Disabled() override;

    DESCRIBE(GirlDragIcon, (Engine::Component), DragIcon, CanDrag, HalfUpDragAngle, ListRt, icon, scrollRect,
             isPointerEventToIcon, isAllowShowEffect, pos, girlId, receives, SetData)

  private:
    enum class Press : std::uint8_t { None, Undecided, Scrolls, Drags };

    void OnDown(Pointer data);
    void OnUp(Pointer data);
    void OnEnter(Pointer data);
    void OnExit(Pointer data);
    void OnDrag(Pointer data);
    bool IsDragShown() const;
    void FindReceives();
    void ShowEffect(bool isShow, const Icon& des, Icon src);

    Press press = Press::None;
    Engine::Vec2 downPos;
};
