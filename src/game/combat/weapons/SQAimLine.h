#pragma once
#include "engine/math/Curve.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <optional>
#include <vector>

namespace Engine {
class LineRenderer;
}

namespace Game {
// A line from a weapon model along its forward direction, shown for a moment after each raycast shot. The curves and
// the gradient run from 0 to 1 over that moment.
class SQAimLine : public Engine::Component {
  public:
    Engine::Ref<Engine::LineRenderer> line;
    float maxShowTime = 1; // seconds
    Engine::Gradient gradient;
    Engine::Curve widthCurve{{{0, 1}, {1, 1}}};
    Engine::Curve startCurve; // how far a tracer's start has moved towards its end
    Engine::Curve endCurve;   // how far the end of a tracer that hit nothing has moved back

    // Names the object from which distances to targets are measured.
    void Init(const Engine::Ref<Engine::SceneObject>& _weapon) { transWeapon = _weapon; }

    // Starts the line anew: as long as the way to `_target`, or `_maxDis` metres without one.
    virtual void BeginPlay(std::optional<Engine::Vec3> _target, float _maxDis);
    virtual void EndPlay();

    virtual void Clear() { EndPlay(); }

    void Created() override;
    void Frame() override;

  protected:
    // Returns how much of the show is over when `secondsLeft` remain.
    float ShareShown(float secondsLeft) const;
    void DrawLine(Engine::LineRenderer& renderer, Engine::Vec3 from, Engine::Vec3 to, float shareShown) const;

  private:
    bool isPlaying = false;
    float curShowTime = 0; // seconds left
    float maxDistance = 0;
    float positionY = 0; // the height at which it is drawn
    Engine::Ref<Engine::SceneObject> transWeapon;

    DESCRIBE(SQAimLine, (Engine::Component), line, maxShowTime, gradient, widthCurve, startCurve, endCurve, Init,
             BeginPlay, EndPlay, Clear)
};

// Draws a tracer for each shot, several at once, from the muzzle to where the shot ended. `line` is their prefab.
class SQAimLineMulti : public SQAimLine {
  public:
    void BeginPlay(std::optional<Engine::Vec3> _target, float _maxDis) override;

    // Tracers run out by themselves.
    void EndPlay() override {}

    void Clear() override;

    void Frame() override;

    void Disabled() override { Clear(); }

    void Destroyed() override;

  private:
    struct Info {
        Engine::Ref<Engine::LineRenderer> line;
        bool isPlaying = false;
        float curShowTime = 0; // seconds left
        Engine::Vec3 startPos;
        Engine::Vec3 endPos;
        bool hit = false;

        void SetPlaying(bool playing);
    };

    Info& IdleTracer();
    void Draw(const Info& tracer, float shareShown) const;

    std::vector<Info> lines;

    DESCRIBE(SQAimLineMulti, (SQAimLine))
};
} // namespace Game
