#pragma once
#include "engine/scene/SceneObject.h"

namespace Engine {
class UiText;
}

namespace Game {
// The clock of a fight. A blinking one takes over for the last half minute.
class FightTimeAni : public Engine::Component {
  public:
    // Shows the seconds that are left. A negative number hides the clock.
    void SetTime(int second);

    void Created() override { FindPartsOnce(); }

    DESCRIBE(FightTimeAni, (Engine::Component), SetTime)

  private:
    void FindPartsOnce();
    void StartWarning();

    Engine::Ref<Engine::SceneObject> objTime;
    Engine::Ref<Engine::UiText> txtTime;
    Engine::Ref<Engine::SceneObject> objTime10; // the blinking clock
    Engine::Ref<Engine::UiText> txtTime10;
    int shownSecond = -1;
    bool isShowRemaining = false;
};

// The bubble that describes a skill.
class FightSkillTip : public Engine::Component {
  public:
    void SetActive(bool active) { Object()->SetActive(active); }

    // Shows the bubble.
    void SetSkillInfo(int id, int level);

    DESCRIBE(FightSkillTip, (Engine::Component), SetActive, SetSkillInfo)
};
} // namespace Game
