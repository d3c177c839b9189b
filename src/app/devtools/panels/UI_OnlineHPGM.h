#pragma once
#include "engine/math/Vec.h"
#include "engine/render/Camera.h"
#include "engine/scene/Component.h"
#include <memory>
#include <vector>

namespace Game {
class DamageCompent;
}

// Shows the hit points of every unit near the leader that the local player can see; in an online fight those that the
// room server has.
class UI_OnlineHPGM : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    ObjectPtr HPTxtTmp; // the label's template, on a canvas of 1080 by 720

    // The fight's camera.
    const Engine::Ref<Engine::Camera>& cam();
    // Shows exactly so many labels.
    void UpdateTxt(int Count);
    // Returns the place on the canvas of a point in pixels.
    static Engine::Vec2 GetLocalScreenPosition(Engine::Vec2 point);

    void Started() override;
    void Frame() override;

    DESCRIBE_CLASS(UI_OnlineHPGM, (Engine::Component)) {
        MEMBERS(UI_OnlineHPGM, HPTxtTmp, UpdateTxt, GetLocalScreenPosition)
        d.Property("cam", &UI_OnlineHPGM::cam);
    }

  private:
    Engine::Ref<Engine::Camera> _Cam;
    std::vector<ObjectPtr> pool;
    std::vector<std::shared_ptr<Game::DamageCompent>> ComsInView;
};
