#pragma once
#include "engine/math/Curve.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class Renderer;
}

namespace Game {
// The ring under a girl. It spins faster and grows as her squad spreads out.
class HPComponent : public Engine::Component {
  public:
    // Picks the colour of a team, or of the room player `idx`; -1 is the usual one.
    void SetColor(int team, int idx);

    // Call it once a frame, with the distance of the farthest member from the squad's centre.
    void UpdateRot(float dis);

    // Fills and tints the ring by a share of hit points.
    void UpdateHp(float rate);
    void DoShake(float rate);

    void Started() override;

    Engine::Curve OnlineCircleCurve; // the brightness over one pulse, in online fights
    float CurveEnhance = 1;
    float CurveTime = 2; // seconds of a pulse

    DESCRIBE(HPComponent, (Engine::Component), SetColor, UpdateRot, UpdateHp, DoShake, OnlineCircleCurve, CurveEnhance,
             CurveTime)

  private:
    static constexpr Engine::Color defColor{138 / 255.0f, 239 / 255.0f, 251 / 255.0f, 1};

    Engine::Color Pulsed();

    Engine::Ref<Engine::Renderer> render;
    Engine::ShaderValues materialPropertyBlock;
    Engine::Vec3 orgScale;
    Engine::Color PreColor = defColor;
    bool IsOnline = false;
    float t = 0; // seconds into the pulse
};

// On the object at the centre of a squad.
class PlayerCenter : public Engine::Component {
  public:
    // Attaches the arrow that guides through the level, unless there is one.
    void InitLevelGuider();

    DESCRIBE(PlayerCenter, (Engine::Component), InitLevelGuider)
};
} // namespace Game
