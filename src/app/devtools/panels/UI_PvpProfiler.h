#pragma once
#include "core/SimpleDictionary.h"
#include "engine/scene/Component.h"
#include <memory>
#include <vector>

namespace Engine {
class UiText;
}

namespace Game {
// The sections of a fight's frame.
DEFINE_ENUM(ProfilerType, int, Begin, FrameTotal, SAutoController, STeam, SMove, SPhysics, STrigger, SGC, SGrid,
            SObstacleMove, SMoveByPoints, SAutoPath, SDropItem, SBullet, SAnimator, SAI, SDamage, SGirl, SBulletStorm,
            SNpc, TraverseDisplay, NotifyDisplay, NotifyVisiblePlayer, NotifyVisibleNpc, VisibleBullets, RayCastBullet,
            GetBoxEntityGridList, GetEntityGridList, OverlapSphere, OverlapSphereNearest, OverlapRect, OverlapSector,
            OverlapAnnular, GetLineThroughGrid, SPhysicsStage1, SPhysicsStage2, SPhysicsStage3, SPhysicsStage4, End)

// A list of these sections, with a time and a count for each. It shows what the engine's profiler measures in a frame;
// scripts can feed the others.
class UI_PvpProfiler : public Engine::Component {
  public:
    struct Info {
        Engine::Ref<Engine::SceneObject> root;
        Engine::Ref<Engine::UiText> txtName;
        Engine::Ref<Engine::UiText> txtCount;
        Engine::Ref<Engine::UiText> txtTime;
        float time = 0; // as last shown
        int count = 0;

        DESCRIBE(Info, (), root, txtName, txtCount, txtTime, time, count)
    };

    std::vector<std::shared_ptr<Info>> list; // in the order of the screen
    SimpleDictionary<ProfilerType, std::shared_ptr<Info>> dic;

    void UpdateInfo(ProfilerType type, float time, int count);
    // Forgets the times and counts; the texts stay until the next change.
    void OnReset();
    // Puts the costliest first.
    void OnSort();

    void Created() override;
    void Frame() override;
    void Disabled() override;

    DESCRIBE_CLASS(UI_PvpProfiler, (Engine::Component)) {
        d.Member("list", &UI_PvpProfiler::list, Engine::NotSaved);
        d.Member("dic", &UI_PvpProfiler::dic, Engine::NotSaved);
        MEMBERS(UI_PvpProfiler, UpdateInfo, OnReset, OnSort)
    }

  private:
    float nextUpdate = 0; // real time
};
} // namespace Game
