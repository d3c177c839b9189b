#pragma once
#include "core/SVector2.h"
#include "engine/math/Rect.h"
#include "engine/physics/Collider.h"
#include "engine/tween/Tween.h"
#include "features/cafe/grid/TaggedLog.h"

namespace Game {
// Helpers that the editors of the cafe and of the rooms share. Angles are in degrees. Rectangles are ranges of cells:
// their maxima are the last cells, not the ones behind.
class RoomDiyTools {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Whether Print and Warning write anything; the rooms' input component switches it.
    static inline bool isDebugging = false;

    template <class... T>
    static void Print(const T&... values) {
        if (isDebugging) Engine::Log::Info(TaggedLog::Line(Tag, values...));
    }

    template <class... T>
    static void Warning(const T&... values) {
        if (isDebugging) Engine::Log::Warning(TaggedLog::Line(Tag, values...));
    }

    template <class... T>
    static void Error(const T&... values) {
        Engine::Log::Error(TaggedLog::Line(Tag, values...));
    }

    // Of the direct children. Names that begin with "action_point" stay.
    static void SetChildTag(const ObjectPtr& object, const std::string& tag);
    static void SetChildName(const ObjectPtr& object, const std::string& name);
    // Of the object and all below it.
    static void SetChildLayer(const ObjectPtr& object, int layer);

    // Turns a point about a centre, counter-clockwise for positive angles.
    static Engine::Vec2 GetRotatedPoint(Engine::Vec2 point, Engine::Vec2 center, float angle);
    static SVector2 GetRotatedPoint(SVector2 point, Engine::Vec2 center, float angle);

    // Returns true if the ranges share a cell.
    static bool RectOverlaps(const Engine::Rect& a, const Engine::Rect& b);
    static bool RectOverlaps(const Engine::Rect& a, int xMin, int yMin, int xMax, int yMax);

    // Moves the object's own materials by so many places in the drawing order.
    static void AddRenderQueue(const ObjectPtr& object, int add);

    // Lets a selected object swell for a moment. It starts at scale 1, whatever an earlier punch has left.
    static Engine::Tween DOPunchScale(const ObjectPtr& object);

    // Returns the point at an angle of the ellipse around the origin with the half axes a and b.
    static Engine::Vec2 GetEllipsePos(float a, float b, float angle);

    // Returns the object's collider, or else the first one below it, or null.
    static Engine::Ref<Engine::Collider> GetCollider(const ObjectPtr& object);

    DESCRIBE_CLASS(RoomDiyTools, ()) {
        MEMBERS(RoomDiyTools, SetChildTag, SetChildName, SetChildLayer, AddRenderQueue, DOPunchScale, GetEllipsePos,
                GetCollider)
        using Engine::Overload, Engine::Rect, Engine::Vec2;
        d.Member("GetRotatedPoint", Overload<Vec2(Vec2, Vec2, float)>(&RoomDiyTools::GetRotatedPoint));
        d.Member("GetRotatedPoint", Overload<SVector2(SVector2, Vec2, float)>(&RoomDiyTools::GetRotatedPoint));
        d.Member("RectOverlaps", Overload<bool(const Rect&, const Rect&)>(&RoomDiyTools::RectOverlaps));
        d.Member("RectOverlaps", Overload<bool(const Rect&, int, int, int, int)>(&RoomDiyTools::RectOverlaps));
        const auto none = Engine::Defaults(nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
        d.Member("Print", &RoomDiyTools::PrintFromScript, none);
        d.Member("Warning", &RoomDiyTools::WarnFromScript, none);
        d.Member("Error", &RoomDiyTools::ErrorFromScript, none);
    }

  private:
    static constexpr std::string_view Tag = "[diy room]";
    using V = const Engine::Value&;
    static void PrintFromScript(V a, V b, V c, V d, V e, V f);
    static void WarnFromScript(V a, V b, V c, V d, V e, V f);
    static void ErrorFromScript(V a, V b, V c, V d, V e, V f);
};
} // namespace Game
