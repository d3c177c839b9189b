#pragma once
#include "engine/math/Rotation.h"
#include "engine/scene/Component.h"
#include <vector>

// Stays at the object of a path, and keeps searching until there is one.
class BindTransform : public Engine::Component {
  public:
    std::string TargetPath;

    void SetBindPath(std::string path) { TargetPath = std::move(path); }

    void Frame() override;

  private:
    Engine::Ref<Engine::SceneObject> obj;

    DESCRIBE(BindTransform, (Engine::Component), TargetPath, SetBindPath)
};

// Copies another object's position, rotation and local scale.
class SyncPosAndRot : public Engine::Component {
  public:
    DEFINE_NESTED_ENUM(emAxis, int, x, y, z, all)

    Engine::Ref<Engine::SceneObject> target;
    bool bSyncPos = false;
    bool bSyncRot = false;
    bool bSyncSca = false;
    emAxis axis = emAxis::x;
    float axisOffsetScale = 1; // multiplies the position along `axis`

    void Syn();

    void Enabled() override { Syn(); }

    void LateFrame() override { Syn(); }

    DESCRIBE(SyncPosAndRot, (Engine::Component), target, bSyncPos, bSyncRot, bSyncSca, axis, axisOffsetScale, Syn)
};

// Shows and hides other objects along with its own.
class SyncActive : public Engine::Component {
  public:
    std::vector<Engine::Ref<Engine::SceneObject>> syncObjects;

    void Enabled() override { SetAllActive(true); }

    void Disabled() override { SetAllActive(false); }

  private:
    void SetAllActive(bool active);

    DESCRIBE(SyncActive, (Engine::Component), syncObjects)
};

// Holds the world rotation that its object has at the first frame.
class FreezeRotate : public Engine::Component {
  public:
    bool isReset = false; // holds no rotation at all instead

    void Started() override;
    void LateFrame() override;

  private:
    Engine::Rotation orgRotate = Engine::Rotation::Identity;

    DESCRIBE(FreezeRotate, (Engine::Component), isReset)
};

// Keeps an object at the point of a line segment that is nearest to another one: the sound of a river, say.
class PointLine : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> transSource; // else the sound listener
    Engine::Ref<Engine::SceneObject> tranLine0;
    Engine::Ref<Engine::SceneObject> tranLine1;
    Engine::Ref<Engine::SceneObject> transTarget; // is placed; else the own object

    void SetSource(const Engine::Ref<Engine::SceneObject>& source) { transSource = source; }

    void Started() override;
    void Frame() override;

    DESCRIBE(PointLine, (Engine::Component), transSource, tranLine0, tranLine1, transTarget, SetSource)
};

namespace Game {
// One task dot of a stage of the pledge screen.
struct Dot {
    Engine::Ref<Engine::SceneObject> dotObj;
    std::vector<Engine::Ref<Engine::SceneObject>> states; // one for each state of the task
    Engine::Ref<Engine::SceneObject> select;
    Engine::Ref<Engine::SceneObject> dotTishi;        // the hint
    Engine::Ref<Engine::SceneObject> dotCompe;        // completed, on the current stage
    Engine::Ref<Engine::SceneObject> tipPos;          // where the task's panel opens
    Engine::Ref<Engine::SceneObject> dotNormalChange; // completed, on another stage

    DESCRIBE(Dot, (), dotObj, states, select, dotTishi, dotCompe, tipPos, dotNormalChange)
};
} // namespace Game
