#pragma once
#include "engine/render/Renderer.h"

namespace Engine {
// A ribbon along points of the world, turned to the camera.
class LineRenderer : public Renderer {
  public:
    static constexpr int MaxPoints = 0xffff;

    std::vector<Vec3> points;
    float startWidth = 1, endWidth = 1;
    Color startColor = Color::White, endColor = Color::White;

    int PointCount() const { return static_cast<int>(points.size()); }

    void SetPointCount(int count); // throws above MaxPoints

    Vec3 Point(int index) const; // throws outside the list
    void SetPoint(int index, Vec3 position);

    Box LocalBounds() const override;

    bool IsInWorldSpace() const override { return true; }

    int DefaultQueue() const override { return Material::Transparent; }

    void Paint(Painter& painter) const override;

  private:
    DESCRIBE_CLASS(LineRenderer, (Renderer)) {
        MEMBERS(LineRenderer, points, startWidth, endWidth, startColor, endColor, Point, SetPoint)
        d.Property("pointCount", &LineRenderer::PointCount, &LineRenderer::SetPointCount);
    }
};

// The way that its object has come in the last seconds. Nothing of it remains on a room server.
class TrailRenderer final : public LineRenderer {
  public:
    float time = 5;       // seconds that a point lasts
    float minStep = 0.1f; // metres between two points
    bool isEmitting = true;

    void Clear() { points.clear(), times.clear(); }

    void Enabled() override { Clear(); }

    void LateFrame() override;

  private:
    std::vector<float> times;
    DESCRIBE(TrailRenderer, (LineRenderer), time, minStep, isEmitting, Clear)
};
} // namespace Engine
