#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <optional>
#include <vector>

class SchoolBaseController;

namespace Engine {
class LineRenderer;
class Material;
class ParticleSystem;
} // namespace Engine

namespace Game {
// Draws a beam between two points, with an optional effect at each end. It is only a picture: its users set the ends,
// show and hide it, and deal the damage.
class SchoolLightning : public Engine::Component {
  public:
    using Vec3 = Engine::Vec3;
    using ObjectRef = Engine::Ref<Engine::SceneObject>;
    using LineRef = Engine::Ref<Engine::LineRenderer>;

    // Authored
    LineRef line;
    LineRef light;                   // drawn over the main line; it can be narrowed
    std::vector<LineRef> nubOfLight; // further lines between the same points
    int FrameNum = 4;                // pictures stacked in the line's texture
    float Fps = 24;
    int SkillID = 0; // the skill that it shows on a body; 0 while it is free
    ObjectRef StartEffObj;
    ObjectRef EndEffObj;
    int UseBulletSocketIdx = 0; // the body's spawn point where it starts; negative keeps `tStart`
    bool bForceChange = false;  // the start effect is switched off at once instead of fading
    float GradualTime = 2;      // seconds for which a fading start effect stays
    bool bNotHide = false;      // it is not hidden when it starts

    // The ends. A fixed point wins over an anchor, except for a start of (0, 0, 0).
    std::optional<Vec3> pStart;
    std::optional<Vec3> pEnd;
    ObjectRef tStart;
    ObjectRef tEnd;

    bool bShow = false;
    Engine::Ref<SchoolBaseController> LightingBindTarget; // the unit that a body's beam ends on
    bool isLightingBindRange = false;                     // the end may be bound to the last unit hit

    static inline bool isCloseCheck = false; // switches Check off

    Vec3 StartPoint() const;
    Vec3 OriEndPoint() const;
    // Returns where the beam ends now: short of OriEndPoint while it flies out.
    Vec3 EndPoint() const;

    float FlyTime() const { return nFlyTime; }

    // Lets the end fly out from the start, over `seconds` from now.
    void SetFlyTime(float seconds);
    bool IsLineShown() const;

    // Prepares the lines and the texture.
    void OnStart();
    void Show();
    void Hide();
    // Switches the lines and both effects off at once, and leaves `bShow` as it is.
    void ForceHide();
    void LineHide();
    void ForceChange(bool show);
    void GradualChange(bool show);
    // Narrows the light line to the width `last` over `dur` seconds.
    void SetLightWidth(float dur, float last);
    void UpdatePosition();

    // Hides a beam of a girl's skill that has been on for 10 s, and returns her to her normal state.
    void Check(const Engine::Ref<SchoolBaseController>& con, int skillid);
    // Hides every beam.
    static void GameEndHide();

    void Created() override;
    void Started() override;
    void Frame() override;
    void Destroyed() override;

  private:
    struct Narrowing {
        float from;
        float to;
        float seconds;
        float endTime;
    };

    template <class Work>
    void ForEachLine(Work work) const;
    bool IsAnyPartVisible() const;
    void ShowEffects(bool show);
    void UpdateUV();
    void Fly2End();
    void NarrowDown();

    float nFlyTime = -1;
    float nStartTime = 0; // of the flight
    Vec3 pNow;            // the end, during the flight
    float startTime = 0;  // when it was last shown; 0 when there is nothing to check
    Engine::Ref<Engine::Material> lighningMaterial;
    float originalWidth = 0; // of the light line
    std::optional<Narrowing> narrowing;

    ObjectRef originalParent;       // of the start effect
    bool parentHiddenAtEnd = false; // by GameEndHide
    std::uint32_t TimerID = 0;      // switches a fading start effect off
    std::optional<std::vector<Engine::Ref<Engine::ParticleSystem>>> loopingParticles;

    DESCRIBE_CLASS(SchoolLightning, (Engine::Component)) {
        MEMBERS(SchoolLightning, line, light, nubOfLight, FrameNum, Fps, SkillID, StartEffObj, EndEffObj,
                UseBulletSocketIdx, bForceChange, GradualTime, bNotHide, pStart, pEnd, tStart, tEnd, bShow)
        MEMBERS(SchoolLightning, isCloseCheck, OnStart, Show, Hide, ForceHide, LineHide, ForceChange, GradualChange,
                SetLightWidth, GameEndHide)
        d.Member("NotHide", &SchoolLightning::bNotHide, Engine::NotSaved);
        d.Property("FlyTime", &SchoolLightning::FlyTime, &SchoolLightning::SetFlyTime);
        d.Property("StartPoint", &SchoolLightning::StartPoint);
        d.Property("OriEndPoint", &SchoolLightning::OriEndPoint);
        d.Property("EndPoint", &SchoolLightning::EndPoint);
    }
};
} // namespace Game
