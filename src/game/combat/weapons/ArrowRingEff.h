#pragma once
#include "engine/scene/Component.h"
#include <optional>
#include <vector>

class SchoolBaseController;

// Shows charges as a ring of arrows round the unit that its effect follows. They appear one by one; each cast of one
// skill takes an arrow away, and the others turn to close the gap.
class ArrowRingEff : public Engine::Component {
  public:
    int nArrowSkillId = 0;
    int nNum = 0;
    bool bClockwise = false;
    float nSpeed = 0;                        // degrees a second of the closing turn
    float showDelay = 0;                     // seconds from one arrow's appearance to the next
    Engine::Ref<Engine::SceneObject> effObj; // the prefab of one arrow

    void OnCastSkill(int nSkillId);
    void UseOneArrow();

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

  private:
    void FindLauncher();
    void PlaceArrows();
    float AngleBetweenArrows() const;

    std::vector<Engine::Ref<Engine::SceneObject>> effTransforms;
    Engine::Ref<SchoolBaseController> pLauncher;
    std::optional<float> showStartTime;
    std::size_t nShown = 0;   // arrows whose time to appear has come
    std::size_t nUse = 0;     // arrows used
    float nRotationAngle = 0; // degrees still to turn
    float nMinusAngle = 0;    // degrees turned so far

    DESCRIBE(ArrowRingEff, (Engine::Component), nArrowSkillId, nNum, bClockwise, nSpeed, showDelay, effObj, OnCastSkill,
             UseOneArrow)
};
