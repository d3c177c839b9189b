#pragma once
#include "engine/scene/Component.h"
#include <cstdint>

namespace Engine {
class Image;
class UiText;
} // namespace Engine

namespace Game {
// A cell that shows an item's icon and a count. It needs the children "Icon" and "TxtNum"; "New" and "Mask" are
// optional.
class UI_Item : public Engine::Component {
  public:
    // Shows an item of this template. For genre 0 and unknown templates the cell stays as it is.
    void SetGDPL(std::uint32_t g, std::uint32_t d, std::uint32_t p, std::uint32_t l, std::uint32_t count);
    void ShowNew(bool show);
    // Shows or hides the count, and hides the mask.
    void ShowCount(bool show);
    // Writes "cur/total" and shows the mask while there are too few.
    void ShowCount(std::int64_t cur, std::int64_t total);

    void Created() override;

    DESCRIBE_CLASS(UI_Item, (Engine::Component)) {
        MEMBERS(UI_Item, SetGDPL, ShowNew)
        d.Member("ShowCount", Engine::Overload<void(bool)>(&UI_Item::ShowCount));
        d.Member("ShowCount", Engine::Overload<void(std::int64_t, std::int64_t)>(&UI_Item::ShowCount));
    }

  private:
    Engine::Ref<Engine::Image> _icon;
    Engine::Ref<Engine::UiText> _num;
    Engine::Ref<Engine::SceneObject> _new;
    Engine::Ref<Engine::SceneObject> _mask;
};
} // namespace Game
