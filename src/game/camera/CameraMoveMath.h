#pragma once
#include "engine/scene/SceneObject.h"

namespace Game {
// Swings a camera along a curve to a free spot beside a girl, where it looks at her. The path lies in the space of the
// camera's parent, whose origin is the girl. There is one such move at a time; scripts start it, and a component of
// this class in the scene advances it in the physics steps.
class CameraMoveMath : public Engine::Component {
  public:
    using Vec2 = Engine::Vec2;
    using Vec3 = Engine::Vec3;

    // Plans a move of `time_` seconds, which runs if `IsBegin_` is set. A running move keeps its elapsed time.
    // `GirlPos_` is her place in the world; `GirlLocalPos_` has no effect.
    static void setInfo(Vec3 GirlPos_, Vec3 GirlLocalPos_, bool IsBegin_, float time_,
                        const Engine::Ref<Engine::Camera>& cam);

    // Returns the first of eight spots around the girl with a free view of her, or one high above.
    static Vec3 GetCameraEndPos(Vec3 GirlPos, Vec3 GirlLocalPos, float distance);
    static bool IsShelteredInDir(Vec3 start, Vec3 dir, float distance);
    static Vec3 ComputeEndPos(Vec3 start, Vec3 dir, float distance);

    // Returns the layers that block the view.
    static int mask();

    // Computes the control point of the curve from its two ends.
    static void setMidPos();
    static Vec2 GetBezierPosByT(float t);

    // Ends the move where it is.
    void clear();

    void Created() override;
    void PhysicsStep() override;

    void Destroyed() override { clear(); }

    static inline float CameraDis = 5; // metres from the girl to the end
    static inline bool IsBegin = false;
    static inline Vec3 BeginPos3;
    static inline Vec3 EndPos3;
    static inline Vec2 MidPos;        // x and z
    static inline float time = 0;     // seconds in all
    static inline float hasBegin = 0; // seconds so far

    DESCRIBE_CLASS(CameraMoveMath, (Engine::Component)) {
        MEMBERS(CameraMoveMath, setInfo, GetCameraEndPos, IsShelteredInDir, ComputeEndPos, setMidPos, GetBezierPosByT,
                clear, CameraDis, IsBegin, BeginPos3, EndPos3, MidPos, time, hasBegin)
        d.Property("mask", &CameraMoveMath::mask);
    }

  private:
    static inline Engine::Ref<Engine::SceneObject> target; // the camera's
    static inline Engine::Rotation BeginRoa;
    static inline Engine::Rotation MidRoa; // at the end
};
} // namespace Game
