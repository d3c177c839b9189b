#pragma once
#include "engine/scene/Component.h"
#include <memory>
#include <string>

namespace Engine {
class LineRenderer;
class Renderer;
struct Hit;
} // namespace Engine

namespace Game {
class WeaponItem;

// A weapon's laser sight: a pulsing line from this object, which carries a LineRenderer, to the first thing ahead, with
// a dot where it lands.
class LaserScope : public Engine::Component {
  public:
    float scrollSpeed = 0.5f; // of the line's texture
    float pulseSpeed = 1.5f;  // of its width
    float noiseSize = 1;      // tiling of its noise texture
    float maxWidth = 0.5f;
    float minWidth = 0.2f;                    // the lowest point of the pulse, as a share of maxWidth; it drifts
    Engine::Ref<Engine::SceneObject> pointer; // the dot
    std::string LaserLinePath = "Assets/FastShadow/Materials/hjt_hwx/LaserMaterial.mat";
    std::string PointPath = "Assets/FastShadow/Materials/hjt_hwx/LaserDot.mat";

    void Started() override;
    void Frame() override;

    // Switches the sight on or off. That of a weapon of type HJT also stops at enemies.
    void StartLaser(bool isStart, const std::shared_ptr<WeaponItem>& item);

    DESCRIBE(LaserScope, (Engine::Component), scrollSpeed, pulseSpeed, noiseSize, maxWidth, minWidth, pointer,
             LaserLinePath, PointPath, StartLaser)

  private:
    void Drift();
    void Animate();
    Engine::Hit FindSpot() const;
    void PlaceDot(const Engine::Hit& spot);
    void Hide();

    Engine::Ref<Engine::LineRenderer> lRenderer;
    Engine::Ref<Engine::Renderer> rendererPoint;
    std::shared_ptr<WeaponItem> weaponItem;
    bool bStart = false;
    float aniDir = 1; // factor on scrollSpeed; it drifts
    float nextDriftTime = 0;
};
} // namespace Game
