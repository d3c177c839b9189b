#pragma once
#include "engine/scene/Component.h"

namespace Engine {
class UiText;
}

namespace Game {
// A floating button that shows how far the background download is, and opens the download screen when it is tapped. It
// is made from "UI/UI_DownloadBubble.prefab".
class UI_DownloadBubble : public Engine::Component {
  public:
    static void Open();
    static void Close();

    void Started() override;
    void PhysicsStep() override;

  private:
    void OnClick() const;

    static inline Engine::Ref<UI_DownloadBubble> ins;
    Engine::Ref<Engine::UiText> txtProgress;

    DESCRIBE(UI_DownloadBubble, (Engine::Component), Open, Close)
};
} // namespace Game
