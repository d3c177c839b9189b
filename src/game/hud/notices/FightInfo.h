#pragma once
#include "core/events/GameEvent.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"

class SchoolBaseController;

namespace Engine {
class UiText;
}

namespace Game {
// Tells what a level asks for. While it is enabled, levels and scripts fill it through global events.
class FightInfo : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Shows the task line with the first argument, or hides it without one.
    void ShowTaskInfo(const EventArguments& args);

    // From now on the task line shows the damage dealt to a monster. The arguments are the monster and a text with {0}.
    void ShowHpMonsterInfo(const EventArguments& args);
    void ShowActivityInfo(const EventArguments& args);

    // The argument is up to six goals, joined by "|".
    void ShowSmallTowerInfo(const EventArguments& args);

    // Marks a goal as reached. The argument counts from 1.
    void HighLightInfo(const EventArguments& args);
    void ShowStarInfo(bool show);

    void Created() override;
    void Enabled() override;
    void PhysicsStep() override;
    void Disabled() override;

    // Set on the prefab.
    ObjectPtr objStar;
    std::vector<Engine::Ref<Engine::UiText>> starDescs;
    std::vector<ObjectPtr> starFull;

    DESCRIBE(FightInfo, (Engine::Component), ShowStarInfo, objStar, starDescs, starFull)

  private:
    // Returns the item of a goal, which counts from 1, or null.
    ObjectPtr Goal(int number) const;

    ObjectPtr objTask;
    Engine::Ref<Engine::UiText> txtTask;
    ObjectPtr objActivity;
    Engine::Ref<Engine::UiText> txtActivity;
    ObjectPtr objSmallTower;

    Engine::Ref<SchoolBaseController> monster;
    std::string format;
    int lateDmg = -1; // the highest damage that has been shown
};

// Pulses over the screen while the squad is in danger.
class HpWarnHandler : public Engine::Component {
  public:
    void StartWarn();

    // Does nothing while the hit points are low.
    void StopWarn();

    // Warns of a low share of hit points, and stops when it has risen, unless the screen has asked for the warning.
    void ReceiveHpInfo(float rate);
    void Show();

    void Hide() { Object()->SetActive(false); }

    void Destroyed() override { pulse.Kill(); }

    bool showWarning = false; // the screen has asked for it

    DESCRIBE(HpWarnHandler, (Engine::Component), StartWarn, StopWarn, ReceiveHpInfo, Show, Hide, showWarning)

  private:
    Engine::Tween pulse;
    bool isShowEft = false;
    float hpPer = 1;
};
} // namespace Game
