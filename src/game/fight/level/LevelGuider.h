#pragma once
#include "engine/scene/SceneObject.h"
#include <array>
#include <vector>

class SchoolBaseController;

namespace Game {
struct GuideMarkers;

// The compass under the squad: up to two markers that point at objectives, and a ring of markers that point at distant
// enemies and hostages. The events OnShowFbGuideIcon and OnHideFbGuideIcon set the objectives.
class LevelGuider : public Engine::Component {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;
    using Arguments = std::vector<Engine::Value>;

    static inline Engine::Ref<LevelGuider> Instance; // the newest one

    float rangeForEnemy = 6; // metres; nearer units get no marker
    int maxWarnEnemy = 6;
    float _radius = 1;                  // of the ring, in metres
    ObjectRef compass;                  // the centre of the ring
    ObjectRef target;                   // the model of an objective marker, never shown itself
    std::vector<ObjectRef> targetModel; // the two objective markers
    ObjectRef enemyFlag;                // copied for each marker of the ring

    // Returns false on the room server and in a battle royale.
    static bool IsGuideActive();

    // Takes one or two scene objects.
    void OnShowGuider(const Arguments& arguments);
    // Hides both objectives, or with two arguments the one whose number (1 or 2) is the first.
    void OnHideGuider(const Arguments& arguments);

    void Created() override;
    void Enabled() override;
    void LateFrame() override;
    void Disabled() override;

    DESCRIBE(LevelGuider, (Engine::Component), Instance, rangeForEnemy, maxWarnEnemy, _radius, compass, target,
             targetModel, enemyFlag, OnShowGuider, OnHideGuider)

  private:
    void SetObjective(std::size_t index, const ObjectRef& objective);
    void UpdateObjective(const Engine::SceneObject& objective, Engine::SceneObject& marker);
    void CollectUnits();
    void UpdateEnemy();

    std::array<ObjectRef, 2> _target;
    std::shared_ptr<GuideMarkers> markers;
    std::vector<Engine::Ref<SchoolBaseController>> units;       // in the order of their markers
    std::vector<Engine::Ref<SchoolBaseController>> unitsOfCamp; // kept to save allocations
};

// The markers of the ring, the shown ones first; the first argument of Events::OnUpdateFbGuideEnemy.
struct GuideMarkers {
    std::vector<Engine::Ref<Engine::SceneObject>> all;

    DESCRIBE(GuideMarkers, (), all)
};
} // namespace Game
