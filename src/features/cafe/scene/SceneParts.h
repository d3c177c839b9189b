#pragma once
#include "core/events/GameEvent.h"
#include "engine/scene/SceneObject.h"
#include "features/cafe/ai/NCafeAiChar.h"

// Components of the cafe's scene and of its furniture, each with one small job.
namespace Engine {
class Animator;
}

namespace Game {
// Lights the house for the rooms within it, or for the view from outside. Whatever is missing is left out.
class CafeHouseSunShafesManager : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> sunShafesEffect; // stands in for the image effect
    Engine::Ref<Engine::SceneObject> dirLight;

    void SetIndoorEnv();
    void SetOutdoorEnv();
    void CafeRoomChange(const EventArguments& arguments); // whether a room is shown

    void Created() override;
    void Destroyed() override;

  private:
    void OnEnterCafe(const EventArguments&) { SetIndoorEnv(); }

    void SetEnv(bool isIndoors, Engine::Vec3 lightPosition);

    DESCRIBE(CafeHouseSunShafesManager, (Engine::Component), sunShafesEffect, dirLight, SetIndoorEnv, SetOutdoorEnv,
             CafeRoomChange)
};

// A guide line of the editor: it spans the floor of a room along one axis, and follows a piece along the other.
class FixedScale : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    void Init(bool isXDirction, const ObjectPtr& follow, Engine::Vec3 relativePosition, NCafeAreaType areatype);

    float Thickness() const { return _thickness; }

    void SetThickness(float value) { _thickness = Engine::Clamp(value, 0.1f, 0.3f); }

    void LateFrame() override;

  private:
    bool isXDirction = false; // it follows the piece's x, and runs along z
    ObjectPtr follow;
    Engine::Vec3 relativePosition;
    Engine::Vec3 cachePosition; // in the world
    Engine::Vec2 floorSizeNow;
    float _thickness = 0.15f;

    DESCRIBE_CLASS(FixedScale, (Engine::Component)) {
        MEMBERS(FixedScale, Init)
        d.Property("Thickness", &FixedScale::Thickness, &FixedScale::SetThickness);
    }
};

// Lets its object fade along with one or more walls.
class NCafeWallItem : public Engine::Component {
  public:
    std::uint32_t WallType = 0; // guids of walls
    std::vector<std::uint32_t> WallTypelst;

    void Created() override;
    void Destroyed() override;

  private:
    DESCRIBE(NCafeWallItem, (Engine::Component), WallType, WallTypelst)
};

// An object that takes part in events without thinking, such as a present.
class NCafeSpecialObj : public NCafeAiChar {
  public:
    NCafeAIType Type() const override { return NCafeAIType::SpecialObj; }

    void CustomInit(NCafeAreaType area);

    DESCRIBE(NCafeSpecialObj, (NCafeAiChar), CustomInit)
};

// Plays an animation of its object when it is told.
class NCafePlayItem : public Engine::Component {
  public:
    float Duration = 1; // these three are settings for others
    float AngleY = 10;
    float Distance = 10;
    std::string AnimName;

    void PlayAnimator();

    void Created() override;

  private:
    Engine::Ref<Engine::Animator> mAnimator;

    DESCRIBE(NCafePlayItem, (Engine::Component), Duration, AngleY, Distance, AnimName, PlayAnimator)
};
} // namespace Game
