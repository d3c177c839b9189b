#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include "features/live2d/pledge/PromiseTargets.h"

namespace Engine {
class ParticleSystem;
}

class UIMultipleAnimation;

// What the pledge shows when its stage changes: lists of steps, which play one after the other.
namespace VantroEditor::UI {
DEFINE_ENUM(TranslateType, int, Animator, UIAnimation, Effect, SetActive, Plot, UI, WhiteMaskIn, WhiteMaskOut, Sleep,
            PlaySound)

struct PromiseUnit {
    TranslateType translateType = TranslateType::Animator;
    Engine::Ref<Engine::Animator> animator;
    Engine::Ref<UIMultipleAnimation> uIMultipleAnimation;
    Engine::Ref<Engine::ParticleSystem> effect;
    Engine::Ref<Engine::SceneObject> activeObj;
    std::string plot; // a story; "?" is the girl's number
    std::string ui;   // a script screen
    float playTime = 0;
    std::string parameter; // "1" to show the object; the number of a sound

    DESCRIBE(PromiseUnit, (), translateType, animator, uIMultipleAnimation, effect, activeObj, plot, ui, playTime,
             parameter)
};

struct PromiseStage {
    std::vector<PromiseUnit> normalUnits;  // when the player comes to the stage
    std::vector<PromiseUnit> specialUnits; // when it is complete

    DESCRIBE(PromiseStage, (), normalUnits, specialUnits)
};

struct PromisePlot {
    std::vector<PromiseUnit> plotUnits;

    DESCRIBE(PromisePlot, (), plotUnits)
};

// Plays those lists beside the PromiseTargetControl. Nothing can be tapped meanwhile.
class PromiseTranslateControl : public Engine::Component {
  public:
    using Action = Engine::Callback<void()>;

    std::vector<PromiseStage> Stages;
    std::vector<PromisePlot> plots; // told again
    int stageIndexNow = 0;          // from 0
    bool isPlaying = false;
    Engine::Ref<Game::PromiseTargetControl> promiseTargetControl;

    void PlayNormalStage(int stageIndex);
    void PlaySpecialStage(int stageIndex, const Action& callback);

    void ClickPlaySpecialStage() { PlaySpecialStage(stageIndexNow, {}); }

    void StartPlayOneStagePlot(int stageIndex, const Action& callback);
    void FinishThisStage();

    bool IsPlaying() const { return isPlaying; }

    void Created() override;
    void Disabled() override;

  private:
    void Play(int stageIndex, const std::vector<PromiseUnit>& units);
    void End();
    Engine::Routine Run(std::vector<PromiseUnit> units, int number);
    Engine::Routine RunUnit(PromiseUnit unit, int number);
    Engine::Routine Fade(float from, float to, float seconds);

    int listNumber = 0; // an older list stops when there is a new one
    Action specialCallBack, plotCallBack;

    DESCRIBE_CLASS(PromiseTranslateControl, (Engine::Component)); // in the source
};
} // namespace VantroEditor::UI
