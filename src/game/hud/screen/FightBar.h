#pragma once
#include "engine/scene/SceneObject.h"

namespace Engine {
class Image;
class UiRect;
} // namespace Engine

namespace Game {
class UISlider;

// A bar over the controlled girl that fills while her weapon charges. A line marks the time from which it may fire.
class FightBar : public Engine::Component {
  public:
    static inline Engine::Ref<FightBar> ins;

    // Starts a charge of `time` seconds with the line at `preTime`; a negative time hides the bar.
    static void SetPrepareTime(float time, float preTime);
    static Engine::Vec2 GetAnchor(const Engine::Ref<Engine::UiRect>& anchor, Engine::Vec3 world, Engine::Vec3 up);

    void SetLine(float preTime);

    void Created() override;
    void Started() override;
    void Frame() override;

    Engine::Vec3 offsetUp{0, 1.5f, 0};

    DESCRIBE(FightBar, (Engine::Component), ins, SetPrepareTime, GetAnchor, SetLine, offsetUp)

  private:
    void Charge();

    Engine::Ref<Engine::UiRect> rectParent;
    Engine::Ref<Engine::UiRect> rectStorate; // the bar
    Engine::Ref<Engine::Image> imgStorage;   // fills up to the line
    Engine::Ref<UISlider> uisliderStorage;   // fills to the end
    Engine::Ref<Engine::UiRect> rectLine;
    Engine::Ref<Engine::SceneObject> objLaunch;
    Engine::Ref<Engine::SceneObject> objFull;

    float maxPrepareTime = -1;
    float curPrepareTime = 0;
    float prepareTime = 0; // the line's share of the bar
};
} // namespace Game
