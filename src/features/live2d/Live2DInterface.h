#pragma once
#include "engine/math/Vec.h"
#include <string>

namespace Game {
// What screens and comics hold of one shown girl model.
class Live2DInterface {
  public:
    int girl() const;
    int suit() const;

    // The model's offset in a frame of 1280 by 720.
    Engine::Vec3 offsetCamera() const;
    void SetOffsetCamera(Engine::Vec3 value);
    void SetOpacity(float value);

    void PlayAction(const std::string& actionName, bool force);
    // Replaces the queued motions by the stand motion.
    void ClearNext();
    // Restarts the idle loop; an empty type is the default one.
    void SetIdelType(bool active, const std::string& type);

    DESCRIBE(Live2DInterface, (), PlayAction, SetIdelType)
};
} // namespace Game
