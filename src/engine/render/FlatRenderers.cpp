/*
 * Turns sprites, lines, trails and texts into flat shapes for the Painter. Each kind has a
 * LocalBounds, which tells the room it takes, and a Paint, which draws it, and the two must agree
 * on size and place. Sprites and texts are laid out in their object's space, while lines keep
 * points of the world and turn each piece to the camera. A trail has no painting of its own:
 * LateFrame keeps the inherited list of points up to date and LineRenderer draws it.
 */
#include "engine/Error.h"
#include "engine/paint/Painter.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Font.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/App.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"

namespace Engine {
REGISTER(SpriteRenderer, LineRenderer, TrailRenderer, TextMesh)

Vec2 SpriteRenderer::Size() const { return size != Vec2() ? size : sprite ? sprite->Size() : Vec2(); }

Box SpriteRenderer::LocalBounds() const {
    if (!sprite) return {};
    // The pivot is a fraction of the size and lies on the object's origin. A sprite of 2 by 1 with
    // its pivot at (0, 0) has its middle at (1, 0.5).
    Vec2 full = Size(), middle = full * (Vec2{0.5f, 0.5f} - sprite->Pivot());
    return {{middle.x, middle.y, 0}, {full.x, full.y, 0}};
}

void SpriteRenderer::Paint(Painter& painter) const {
    if (!sprite) return;
    Rect uv = sprite->Uv();
    // Mirrored by starting at the far edge with a negative width: from 0.25 with width 0.5 it
    // becomes from 0.75 with width -0.5. The other axis is left alone, so both flips can be
    // combined.
    if (flipsX) uv = {uv.XMax(), uv.yMin, -uv.width, uv.height};
    if (flipsY) uv = {uv.xMin, uv.YMax(), uv.width, -uv.height};
    // Starts from the material's surface; what a sprite decides for itself is overwritten below.
    Painter::Surface surface = painter.SurfaceOf(*this, 0);
    painter.SetSpace(Object()->LocalToWorld());
    Vec2 full = Size(), start = full * sprite->Pivot() * -1;
    surface.texture = sprite->Texture();
    surface.offset = {};
    surface.scale = {1, 1}; // those are its material's picture's
    surface.color = surface.color * color;
    surface.isTransparent = surface.hasBackSide = true;
    surface.isLit = surface.isCutOut = false;
    painter.Rectangle({start.x, start.y, full.x, full.y}, surface, uv);
}

void LineRenderer::SetPointCount(int count) {
    if (count > MaxPoints) throw Error("A line can't have " + std::to_string(count) + " points.");
    points.resize(static_cast<std::size_t>(std::max(count, 0)));
}

Vec3 LineRenderer::Point(int index) const {
    if (index < 0 || index >= PointCount()) throw Error(Describe() + " has no point " + std::to_string(index) + ".");
    return points[std::size_t(index)];
}

void LineRenderer::SetPoint(int index, Vec3 position) {
    // Called for its check alone: it throws when the index is outside the list.
    Point(index);
    points[std::size_t(index)] = position;
}

Box LineRenderer::LocalBounds() const {
    if (points.empty()) return {};
    // Starts at the first point, as a default box would draw the origin into the bounds.
    Box bounds{points.front(), {}};
    for (Vec3 point : points) bounds = bounds.Including({point, {}});
    float width = std::max(startWidth, endWidth);
    // The ribbon may face any way, so each axis grows by the larger width, half of it on either
    // side as in Paint.
    bounds.size += Vec3::One * width;
    return bounds;
}

void LineRenderer::Paint(Painter& painter) const {
    // A single point has no direction, and the division by last below needs at least two.
    if (points.size() < 2) return;
    Painter::Surface surface = painter.SurfaceOf(*this, 0);
    surface.isTransparent = surface.hasBackSide = true;
    surface.isLit = false;
    const Camera& camera = *painter.InCamera();
    Vec3 eye = camera.Object()->Position(), ahead = camera.Object()->Forward();
    auto last = static_cast<float>(points.size() - 1);
    std::array<Painter::Corner, 2> before; // lower and upper
    for (std::size_t i = 0; i < points.size(); ++i) {
        // The direction at a point runs from its predecessor to its successor, which smooths the
        // bends. The two ends use their single neighbour.
        Vec3 along = points[std::min(i + 1, points.size() - 1)] - points[i == 0 ? 0 : i - 1];
        // A parallel camera sees everything along one direction, so its position doesn't matter.
        Vec3 toEye = camera.isParallel ? ahead * -1.0f : eye - points[i];
        float share = float(i) / last;
        // Half the width to each side. With 5 points and widths from 1 to 3, the second has share
        // 0.25, width 1.5 and reaches 0.75 each way.
        Vec3 across = Cross(along, toEye).Normalized() * (Lerp(startWidth, endWidth, share) / 2);
        Color color = Lerp(startColor, endColor, share);
        std::array<Painter::Corner, 2> here{Painter::Corner{points[i] - across, {share, 0}, color},
                                            Painter::Corner{points[i] + across, {share, 1}, color}};
        // Neighbouring pieces share their corners, so no gaps open at bends.
        if (i > 0) painter.Quad({before[0], before[1], here[1], here[0]}, surface);
        before = here;
    }
}

void TrailRenderer::LateFrame() {
    if (App::IsServer()) return;
    float now = Time::Now();
    // Times run from oldest to newest, so the expired ones are at the front. With time 5 at second
    // 12, a point of second 6 goes and one of second 7 stays.
    std::size_t old = 0;
    while (old < times.size() && times[old] + time < now) ++old;
    times.erase(times.begin(), times.begin() + std::ptrdiff_t(old));
    // The list of points can be changed from outside without its times, hence the limit.
    points.erase(points.begin(), points.begin() + std::ptrdiff_t(std::min(old, points.size())));
    Vec3 here = Object()->Position();
    // Checked after the removal, so a trail that no longer emits still fades away.
    if (!isEmitting || (!points.empty() && Distance(points.back(), here) < minStep)) return;
    points.push_back(here);
    times.push_back(now);
}

Box TextMesh::LocalBounds() const { // room for the widest letters
    // Takes every character to be as wide as the line is high: 5 characters at height 0.5 get 2.5
    // by 0.5.
    Vec2 full{height * static_cast<float>(Text::Length(text)), height};
    return {{full.x / 2, full.y / 2, 0}, {full.x, full.y, 0}};
}

void TextMesh::Paint(Painter& painter) const {
    constexpr int Pixels = 32;
    // From font pixels to units: with a line height of 40 pixels and height 0.5, a pixel is 0.0125
    // units.
    float scale = height / static_cast<float>(Font::Default()->LineHeight(Pixels));
    painter.SetSpace(Object()->LocalToWorld() * Matrix::Pose({}, Rotation::Identity, Vec3::One * scale));
    painter.Text(*Font::Default(), Pixels, text, {}, color);
}
} // namespace Engine
