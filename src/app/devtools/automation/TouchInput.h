#pragma once
#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"
#include <memory>

namespace TesselSDK {
// Lets touches that nobody makes raise the events of real ones.
class TouchInput : public Engine::InputModule {
  public:
    // Returns the pointer after the touch, or null without an event system, or if a touch goes on that never began.
    static std::shared_ptr<Engine::PointerData> Simulate(const Engine::Touch& touch,
                                                         const std::shared_ptr<Engine::PointerData>& before);

    // Returns a pointer at a point of the screen, with what it would press there. No event is raised.
    static std::shared_ptr<Engine::PointerData> Aim(Engine::Vec2 point);

    DESCRIBE(TouchInput, (Engine::InputModule), Simulate, Aim)
};
} // namespace TesselSDK
