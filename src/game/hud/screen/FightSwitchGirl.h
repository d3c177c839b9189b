#pragma once
#include "engine/math/Color.h"
#include "game/hud/screen/UIFightInterface.h"

namespace Engine {
class Button;
class Image;
class UiText;
} // namespace Engine

namespace Game {
// A button that switches to one girl of the squad, and shows her state and how long until she may be switched to.
// Scripts own these buttons: they bind a girl and call OnUpdate in every frame.
class FightSwitchGirl : public Engine::Component {
  public:
    // Binds the girl of a place in the squad, or hides the button if there is none.
    void SetGirlIdx(int idx);

    int GetGirlIdx() const { return curGirlIdx; }

    bool HaveData() const { return info != nullptr; }

    // Shows the button and lets the girl be switched to, or neither.
    void SetActive(bool active);

    // Blocks the button for some seconds, apart from her cool-down.
    void SetWaitTime(float time);

    // Tint the button, and end that.
    void EnterCD();
    void EndCD();

    void OnUpdate();

    void Created() override;

    GirlInfoPtr info;
    Engine::Color colorDown{200 / 255.0f, 200 / 255.0f, 200 / 255.0f, 1};

    DESCRIBE(FightSwitchGirl, (Engine::Component), SetGirlIdx, GetGirlIdx, HaveData, SetActive, SetWaitTime, EnterCD,
             EndCD, OnUpdate, info, colorDown)

  private:
    using ImagePtr = Engine::Ref<Engine::Image>;

    static constexpr int NoGirl = -100;

    bool IsBlocked() const { return info->cdTime > 0 || waitTime > 0; }

    void ShowPictures();
    void MakeReadyEffect();
    void ShowDead(bool dead);
    void CountDown();
    void Tint(Engine::Color color);
    void OnClick();

    Engine::Ref<Engine::Button> btn;
    ImagePtr mask;
    ImagePtr imgHp;
    ImagePtr imgMp;
    Engine::Ref<Engine::UiText> txtCD;
    Engine::Ref<Engine::SceneObject> objFailed;
    Engine::Ref<Engine::SceneObject> switchSkillEff; // shows while her summoning skill is ready
    std::vector<ImagePtr> imgChildren;

    int curGirlIdx = NoGirl;
    float waitTime = 0;
    bool bDead = false;
    bool bCD = false; // it is tinted
};
} // namespace Game
