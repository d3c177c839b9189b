#pragma once
#include "engine/math/Rect.h"
#include "engine/math/Vec.h"
#include "engine/reflect/Value.h"
#include <memory>
#include <string>
#include <vector>

namespace Engine {
class Live2DParameter;
}

namespace Game {
class Live2DModel;
}

namespace Live2D {
DEFINE_ENUM(MoveDir, int, Up, UpOnly, Down, DownOnly, Left, LeftOnly, Right, RightOnly, Region, Center, DragHand)

// What a drag does to parameters of the model.
struct DragEvent {
    using Parameter = Engine::Ref<Engine::Live2DParameter>;

    MoveDir dir = MoveDir::Up;
    std::vector<std::string> arrId; // one or two parameters
    float factor = 1;
    // Seconds in which the parameter returns when it is let go. -1: it stays; other values below 0: it goes on to its
    // maximum instead.
    float backTime = 0.25f;
    float holdDelayTime = 0.5f;
    std::vector<float> Distance;     // limits: of the way, or of the place in x and y
    std::vector<Engine::Value> args; // DragHand: two numbers, then parameters with the values that pin them

    std::string id() const { return arrId.empty() ? "" : arrId.front(); }

    // `rect` is the region of the touched action, `delta` the way of the finger, the other two its extremes, all in the
    // model's own units.
    void BlendValue(const Parameter& parameter, const Engine::Rect& rect, Engine::Vec3 delta, Engine::Vec2 minDelta,
                    Engine::Vec2 maxDelta) const;
    // These take the place of the finger.
    void BlendRegionValue(const Parameter& parameterX, const Parameter& parameterY, const Engine::Rect& rect,
                          Engine::Vec3 delta) const;
    void BlendCenterValue(const Parameter& parameterX, const Parameter& parameterY, const Engine::Rect& rect,
                          Engine::Vec3 delta) const;
    void BlendDragHand(const Parameter& parameterX, const Parameter& parameterY, const Engine::Rect& rect,
                       Engine::Vec3 delta) const;

    void OnBeginDrag(const Engine::Ref<Game::Live2DModel>& model) const;
    void OnDragEnd(const Engine::Ref<Game::Live2DModel>& model) const;

    static float Range(float value, float min, float max) { return value < min ? min : value > max ? max : value; }

    DESCRIBE_CLASS(DragEvent, ()) {
        MEMBERS(DragEvent, dir, arrId, factor, backTime, holdDelayTime, Distance, args, BlendValue, BlendRegionValue,
                BlendCenterValue, BlendDragHand, OnBeginDrag, OnDragEnd, Range)
        d.Property("id", &DragEvent::id);
    }

  private:
    Engine::Vec2 PlaceIn(const Engine::Rect& rect, Engine::Vec3 point) const;
};

// Where an action is touched: a rectangle in the model's own units, or a drawable.
class Region {
  public:
    Region() = default;
    explicit Region(std::string_view conf); // "[-1,1,0,2]" (x from, to, y from, to) or "D_HEAD"

    bool Contain(Engine::Vec2 pos) const; // false for a drawable

    bool IsCustom() const { return isCustom; }

    const std::string& Id() const { return part; }

    const std::vector<float>& Points() const { return points; }

    Engine::Rect rect; // of a drawable, where it was when it was last touched

    DESCRIBE_CLASS(Region, ()) {
        MEMBERS(Region, rect, Contain)
        d.Property("IsCustom", &Region::IsCustom);
        d.Property("Id", &Region::Id);
        d.Property("Points", &Region::Points);
        d.Constructor(Engine::Takes<std::string_view>{});
    }

  private:
    bool isCustom = false;
    std::vector<float> points;
    std::string part;
};

// Live2D/action.txt: a place where a girl can be touched, and her reaction.
struct Action {
    // The column "[4,99]" holds what girls of these levels do.
    struct Level {
        int min = 1, max = 99;
        std::vector<std::string> motions;

        std::string GetMotion(int idx) const; // empty when there is none
        std::string GetDragMotion() const;    // the last of several

        DESCRIBE(Level, (), min, max, motions, GetMotion, GetDragMotion)
    };

    struct LevelKey {
        std::string key; // the column's name
        int min = 1, max = 99;
        DESCRIBE(LevelKey, (), key, min, max)
    };

    int id = 0; // the girl
    std::vector<int> suits;
    std::string action;
    std::shared_ptr<Region> region = std::make_shared<Region>();
    std::string eventType; // "pointer", "drag" or "both"
    std::vector<std::string> activate;
    std::vector<std::shared_ptr<Level>> levels;
    std::vector<std::shared_ptr<DragEvent>> dragEvent;
    bool sendPointerEvent = false; // tells the facade's listeners
    bool disablePhysics = false;   // of the dragged parameters
    bool onlyStand = false;        // while she stands
    int dislikeMood = 0;           // not in this mood
    int level = 0;                 // the girl's least level
    std::string preAction;         // only for the second finger, while the first one drags this action
    int lockLevel = 0;             // the least level that the server allows

    // Each reads a cell. Numbers that can't be read throw.
    void SetEventType(std::string_view type);
    void SetSuit(std::string_view text);      // "[0,3,,5]"
    void SetDragEvent(std::string_view text); // "[up,PARAM_ANGLE_X,1,0.5,(0;0.3)][region,PARAM_X;PARAM_Y,1,-1]"

    bool IsPointerEvent() const { return eventType == "pointer" || IsBoth(); }

    bool IsDragEvent() const { return eventType == "drag" || IsBoth(); }

    bool IsBoth() const { return eventType == "both"; }

    bool ContainSuit(int suitId) const;
    std::shared_ptr<Level> GetLevel(int girlLevel) const; // else the first; null when there is none

    DESCRIBE(Action, (), id, suits, action, region, eventType, activate, levels, dragEvent, sendPointerEvent,
             disablePhysics, onlyStand, dislikeMood, level, preAction, lockLevel, SetEventType, SetSuit, SetDragEvent,
             IsPointerEvent, IsDragEvent, IsBoth, ContainSuit, GetLevel)
};
} // namespace Live2D
