#pragma once
#include "engine/scene/Component.h"

namespace Engine {
class Live2DParameter;
}

namespace Game {
// Lets a girl breathe, by the parameter "PARAM_BREATH".
class Live2DBreath : public Engine::Component {
  public:
    void CustomLateUpdate();

    void Created() override;

  private:
    float breathValue = 0;
    int breathSign = 1;
    float breathMult = 0.75f; // breaths in a second, up or down
    Engine::Ref<Engine::Live2DParameter> paramBreath;

    DESCRIBE_CLASS(Live2DBreath, (Engine::Component)) {
        MEMBERS(Live2DBreath, breathValue, breathSign, breathMult, CustomLateUpdate)
    }
};
} // namespace Game
