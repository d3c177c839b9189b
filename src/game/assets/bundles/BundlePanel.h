#pragma once
#include "engine/scene/SceneObject.h"
#include <string>
#include <vector>

namespace Engine {
class Button;
class UiText;
} // namespace Engine

namespace Game {
// Lists the open bundles for the developers, the largest first.
class BundlePanel : public Engine::Component {
  public:
    struct Info {
        int Index = 0;
        std::string Name;
        std::string Size;       // in words
        std::int64_t nSize = 0; // bytes
        std::string Way;
    };

    Engine::Ref<Engine::SceneObject> Template; // a row, with the texts "Index", "Name", "Size" and "Way" below it
    Engine::Ref<Engine::Button> ButtonRefresh;
    Engine::Ref<Engine::Button> ButtonClose;
    Engine::Ref<Engine::UiText> TextSize;
    Engine::Ref<Engine::UiText> TextCount;
    std::vector<Info> list;
    std::vector<Engine::Ref<Engine::SceneObject>> objs; // rows, kept for the next time

    void Created() override;

    void Enabled() override { Refresh(); }

    void Refresh();

    void OnButtonClickRefresh() { Refresh(); }

    void OnButtonClickClose() { Object()->SetActive(false); }

    DESCRIBE(BundlePanel, (Engine::Component), Template, ButtonRefresh, ButtonClose, TextSize, TextCount, Refresh,
             OnButtonClickRefresh, OnButtonClickClose)

  private:
    // Fills `list`, and returns the size of all bundles.
    std::int64_t ReadBundles();
    void ShowRow(std::size_t index);
};
} // namespace Game
