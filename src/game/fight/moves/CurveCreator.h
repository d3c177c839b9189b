#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <optional>
#include <vector>

namespace Game {
// The path that monsters follow from a spawn point. It is drawn on a canvas whose middle is the component's object and
// whose second axis is the world's z axis.
//
//     {"type": "CurveCreator", "points": [[0, 0], [100, -40]]}   // from the object to 5 m right and 2 m back of it
class CurveCreator : public Engine::Component {
  public:
    struct CurveArg {
        DESCRIBE(CurveArg, ())
    };

    // A setting with the limits that an editor offers for it.
    struct CurveIntArg : CurveArg {
        int max = 0;
        int min = 0;
        int value = 0;

        CurveIntArg() = default;

        CurveIntArg(int max, int min, int value) : max(max), min(min), value(value) {}

        DESCRIBE_CLASS(CurveIntArg, (CurveArg)) {
            MEMBERS(CurveIntArg, max, min, value)
            d.Constructor(Engine::Takes<int, int, int>{});
        }
    };

    struct CurveFloatArg : CurveArg {
        float max = 0;
        float min = 0;
        float value = 0;

        CurveFloatArg() = default;

        CurveFloatArg(float max, float min, float value) : max(max), min(min), value(value) {}

        DESCRIBE_CLASS(CurveFloatArg, (CurveArg)) {
            MEMBERS(CurveFloatArg, max, min, value)
            d.Constructor(Engine::Takes<float, float, float>{});
        }
    };

    // Values of EditorMode: what a click does. Any other number inserts into the nearest segment.
    enum ClickMode { Append = 1, Insert, Remove, Move };

    CurveFloatArg Scale{0.1f, 0.01f, 0.05f}; // metres per canvas unit
    CurveIntArg SizeX{1000, 200, 500};
    CurveIntArg SizeY{1000, 200, 500};
    CurveFloatArg Height{10, 0, 0}; // metres above the object
    bool ShowPrivew = false;
    float Length = 0; // metres, as of the last UpdateLength
    int EditorMode = Append;
    std::vector<Engine::Vec2> points;

    // Returns the world points as they were at the first request.
    const std::vector<Engine::Vec3>& Points3();
    // Returns a child object at the first world point, or null for a curve without points.
    Engine::Ref<Engine::SceneObject> TransStart();
    // Returns the world points as they are now.
    std::vector<Engine::Vec3> GetPoints() const;

    // Applies a click, counted from the canvas corner.
    void InsertPoint(float x, float y);
    // Returns the points as they would be after that click.
    std::vector<Engine::Vec2> InsertTempPoint(float x, float y);
    void RemoveNearestPoints(Engine::Vec2 p);
    void MoveNearestPoints(Engine::Vec2 p);
    // Returns the distance to a segment's line, or the largest float if the point lies beyond the segment's ends.
    // Vertical segments have no finite distance, and horizontal ones have no ends.
    static float GetLineDistance(Engine::Vec2 point, Engine::Vec2 lineStart, Engine::Vec2 lineEnd);
    void UpdateLength();

  private:
    void UpdatePointsList();
    void InsertIntoNearestSegment(Engine::Vec2 p);
    std::vector<Engine::Vec2>::iterator NearestPoint(Engine::Vec2 p);

    std::optional<std::vector<Engine::Vec3>> points3;
    Engine::Ref<Engine::SceneObject> transStart;

    DESCRIBE_CLASS(CurveCreator, (Engine::Component)) {
        MEMBERS(CurveCreator, Scale, SizeX, SizeY, Height, ShowPrivew, Length, EditorMode, points, GetPoints,
                InsertPoint, InsertTempPoint, RemoveNearestPoints, MoveNearestPoints, GetLineDistance, UpdateLength)
        d.Property("Points3", &CurveCreator::Points3);
        d.Property("TransStart", &CurveCreator::TransStart);
    }
};
} // namespace Game
