#pragma once
#include "engine/scene/SceneObject.h"
#include <memory>
#include <optional>

class SchoolBaseController;
struct SkillAimCfg;

namespace Game {
// Shows on the ground where a skill will go while its button is held: a ring for the range and, once there is a
// direction, a target ring, a sector or a lane. It also decides whether the skill may be cast. There is one aim at a
// time, from SetCurrentAimCfg with a row to SetCurrentAimCfg with null.
class AimArea {
  public:
    using Vec2 = Engine::Vec2;
    using Vec3 = Engine::Vec3;

    // Loads the indicators and starts clean.
    static void Init();
    static void Destroy();

    // Sets the girl who aims.
    static void SetPlayer(const Engine::Ref<Engine::SceneObject>& trans, std::uint32_t npcId);
    static void SetCurrentAimCfg(std::shared_ptr<SkillAimCfg> cfg);

    // `dir` lies on the ground, `angle` is in degrees about the vertical, and `rate` is the share of the range. An aim
    // that isn't valid is drawn in red.
    static void SetValidAndDir(bool valid, Vec3 dir, float rate);
    static void SetValidAndAngle(bool valid, float angle, float rate);
    static void SetValidAndRate(bool valid, float rate);
    static void SetCancel(bool inCancel);

    // While it is on, a skill that picks its own target aims at the nearest enemy.
    static void SetAutoAim(bool on);

    // The fight's screen calls it once a frame.
    static void LateUpdate();

    // Returns false for a skill that needs a target and has none. The short form asks about the current aim.
    static bool CanCast(bool bDraging, int girlIdx, bool isKeyboard);
    static bool CanCast(bool bDraging, int girlIdx, const SkillAimCfg* cfg, bool isKeyboard, bool isAutoCast);

    static float DrawRate();

    // Returns true while a direction is shown.
    static bool DirShow();

    // Returns a unit direction on the ground, or zero.
    static Vec3 AimDir();
    static Vec2 AimScreenDir();
    static Vec2 GetScreenDirection(Vec3 dir);

    DESCRIBE_CLASS(AimArea, ()) {
        using Engine::Overload;
        MEMBERS(AimArea, Init, Destroy, SetPlayer, SetCurrentAimCfg, SetValidAndDir, SetValidAndAngle, SetValidAndRate,
                SetCancel, SetAutoAim, LateUpdate, GetScreenDirection)
        d.Member("CanCast", Overload<bool(bool, int, bool)>(&AimArea::CanCast));
        d.Member("CanCast", Overload<bool(bool, int, const SkillAimCfg*, bool, bool)>(&AimArea::CanCast));
        d.Property("DrawRate", &AimArea::DrawRate);
        d.Property("DirShow", &AimArea::DirShow);
        d.Property("AimDir", &AimArea::AimDir);
        d.Property("AimScreenDir", &AimArea::AimScreenDir);
    }
};
} // namespace Game
