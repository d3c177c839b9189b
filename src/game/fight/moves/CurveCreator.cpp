/*
 * Edits a path of canvas points by clicks and converts it to world positions. InsertPoint shifts a
 * click to coordinates about the canvas middle and lets EditorMode choose the edit. Points3 and
 * TransStart share one conversion, made at the first request, while GetPoints converts afresh each
 * time.
 */
#include "game/fight/moves/CurveCreator.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"

namespace Game {
using namespace Engine;
REGISTER(CurveCreator, CurveCreator::CurveArg, CurveCreator::CurveIntArg, CurveCreator::CurveFloatArg)

constexpr float NoDistance = std::numeric_limits<float>::max();

const std::vector<Vec3>& CurveCreator::Points3() {
    UpdatePointsList();
    return *points3;
}

Ref<SceneObject> CurveCreator::TransStart() {
    UpdatePointsList();
    return transStart;
}

void CurveCreator::UpdatePointsList() {
    // An empty list is kept too, and then no start object is made.
    if (!points3) points3 = GetPoints();
    if (transStart || points3->empty()) return;

    transStart = Scene::New("start", Object());
    transStart->SetPosition(points3->front());
}

std::vector<Vec3> CurveCreator::GetPoints() const {
    std::vector<Vec3> world;
    for (const Vec2 p : points)
        world.push_back(Object()->Position() + Vec3{p.x * Scale.value, Height.value, p.y * Scale.value});
    return world;
}

void CurveCreator::InsertPoint(float x, float y) {
    // On a canvas of 500 by 500, a click at (350, 210) becomes (100, -40).
    const Vec2 p{x - static_cast<float>(SizeX.value / 2), y - static_cast<float>(SizeY.value / 2)};

    if (EditorMode == Append || (EditorMode == Insert && points.size() < 2))
        points.push_back(p);
    else if (EditorMode == Remove)
        RemoveNearestPoints(p);
    else if (EditorMode == Move)
        MoveNearestPoints(p);
    else
        InsertIntoNearestSegment(p);
}

// Applies the click to the real points and then swaps the old ones back, so the preview follows
// the same rules as the click.
std::vector<Vec2> CurveCreator::InsertTempPoint(float x, float y) {
    std::vector<Vec2> before = points;
    InsertPoint(x, y);
    return std::exchange(points, std::move(before));
}

void CurveCreator::InsertIntoNearestSegment(Vec2 p) {
    float nearest = NoDistance;
    std::ptrdiff_t place = 0;
    for (std::ptrdiff_t i = 1; i < std::ssize(points); ++i) {
        const float distance = GetLineDistance(p, points[i - 1], points[i]);
        if (distance < nearest) {
            nearest = distance;
            place = i;
        }
    }

    // Inserting before the segment's end puts the point between its two ends. If no segment has a
    // finite distance, `place` is still 0 and the click is dropped.
    if (place > 0) points.insert(points.begin() + place, p);
}

// Callers must rule out an empty list, as they use the result at once. The first of equally near
// points wins.
std::vector<Vec2>::iterator CurveCreator::NearestPoint(Vec2 p) {
    return std::ranges::min_element(points, {}, [p](Vec2 point) { return (point - p).SquaredLength(); });
}

void CurveCreator::RemoveNearestPoints(Vec2 p) {
    if (!points.empty()) points.erase(NearestPoint(p));
}

void CurveCreator::MoveNearestPoints(Vec2 p) {
    if (!points.empty()) *NearestPoint(p) = p;
}

float CurveCreator::GetLineDistance(Vec2 point, Vec2 lineStart, Vec2 lineEnd) {
    if (lineStart.x == lineEnd.x) return NoDistance;

    const float slope = (lineEnd.y - lineStart.y) / (lineEnd.x - lineStart.x);
    const float intercept = lineEnd.y - lineEnd.x * slope;
    // A horizontal line has no finite normal slope, so it skips the test of the ends.
    if (slope != 0) {
        const float normal = -1 / slope;
        const float footX = (point.y - point.x * normal - intercept) / (slope - normal);
        const Vec2 foot{footX, point.y - point.x * normal + normal * footX};
        const Vec2 middle = (lineStart + lineEnd) / 2;
        // The foot lies on the segment if it is no farther from the middle than an end is. For (0,
        // 0) to (4, 4), the point (3, 1) has its foot at (2, 2) and the distance 1.41, while (6,
        // 4) has it at (5, 5), beyond the end.
        if ((foot - middle).SquaredLength() > (lineStart - middle).SquaredLength()) return NoDistance;
    }

    return std::abs(point.x * slope - point.y + intercept) / Sqrt(slope * slope + 1);
}

// Height is the same for all points, so the canvas distances suffice. Fewer than two points give
// 0.
void CurveCreator::UpdateLength() {
    float canvasLength = 0;
    for (std::size_t i = 1; i < points.size(); ++i) canvasLength += Distance(points[i - 1], points[i]);
    Length = canvasLength * Scale.value;
}
} // namespace Game
