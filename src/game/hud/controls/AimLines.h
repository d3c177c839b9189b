#pragma once
#include "engine/math/Curve.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class LineRenderer;
}

namespace Game {
// Two lines from a weapon that close in on its forward direction while it aims, stay a moment and vanish.
class AimLines : public Engine::Component {
  public:
    // `time` is the seconds until the shot; the lines meet `offsetTime` before it.
    void BeginPlay(const Engine::Ref<Engine::SceneObject>& weapon, float time);
    void EndPlay();

    void Created() override;
    void Frame() override;
    void LateFrame() override;

    Engine::Ref<Engine::LineRenderer> rightLineMain;
    Engine::Ref<Engine::LineRenderer> leftLineMain;
    Engine::Gradient gradient;                  // the colour, over the whole play
    Engine::Curve widthCurve{{{0, 1}, {1, 1}}}; // the width, likewise
    float offsetTime = 0.15f;                   // seconds
    float stayTime = 0.15f;                     // seconds
    float maxDistance = 20;                     // metres

    DESCRIBE(AimLines, (Engine::Component), BeginPlay, EndPlay, rightLineMain, leftLineMain, gradient, widthCurve,
             offsetTime, stayTime, maxDistance)

  private:
    void SetPlaying(bool playing);
    void Draw(const Engine::Ref<Engine::LineRenderer>& line, float degrees, float playShare);

    Engine::Ref<Engine::SceneObject> transWeapon;
    bool isPlaying = false;
    float maxPlayTime = 1; // seconds that the closing takes
    float curPlayTime = 0;
    Engine::ShaderValues overrides;
};
} // namespace Game
