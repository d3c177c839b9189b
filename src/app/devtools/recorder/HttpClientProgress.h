#pragma once
#include "engine/ui/Gui.h"
#include <string>

namespace Morvane::test::autotest {
// Shows in red how far an upload is, or a short message. It goes when there is nothing left to show.
class HttpClientProgress final : public Engine::GuiDrawer {
  public:
    static Engine::Ref<HttpClientProgress> Instance(); // makes it

    void Show(const std::string& content, int second);
    void Frame() override;
    void DrawGui() override;

  private:
    std::string m_ShowString;
    float m_ShowEndTime = 0; // real time

    DESCRIBE(HttpClientProgress, (Engine::GuiDrawer), Instance, Show)
};
} // namespace Morvane::test::autotest
