#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "game/ui/widgets/followers/Followers.h"

namespace Engine {
class Animator;
class Button;
class Camera;
class Image;
class UiText;
} // namespace Engine

namespace VantroEditor::UI {
class PromiseTranslateControl;
}

// Tells about one task of a pledge: its text, its progress, its reward, and what may be done with it.
class PromiseTips : public Engine::Component {
  public:
    Engine::Ref<Engine::UiText> textTarget, textNum;
    Engine::Ref<Engine::Button> buttonGo, buttonOK, buttonClose;
    Engine::Ref<Engine::Image> icon;
    int starIndexNow = 0; // the task shown
    int stageIndexNow = 0;

    void ShowTargetInfo(int girlID, int stageIndex, int taskIndex);

    void Started() override;

  private:
    void ShowReward(int girlID);

    DESCRIBE_CLASS(PromiseTips, (Engine::Component)); // in the source
};

namespace Game {
class PromiseTargetControl;

// The tasks of a stage that the player can tap. The state of a task is 0 while it is open, 1 when its reward waits, and
// 2 when it is over; tasks are counted from 1.
class PromiseTasks : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static inline bool isAllowClick = false; // not while a sequence plays

    Engine::Ref<PromiseTargetControl> promiseControl;

    void CompleteOneTask(int taskIndex); // plays its animation

    void Frame() override;

  protected:
    enum State { Open, Waiting, Over };

    // One object for each state, and the rest that a task shows.
    struct Task {
        ObjectPtr target; // what is tapped
        std::vector<ObjectPtr> states;
        ObjectPtr hint, completed, completedEarlier, tip;
    };

    virtual std::vector<Task> Tasks() const = 0;
    virtual int ShownStage() const = 0;
    virtual void Click(int taskIndex) = 0;

    int IndexOf(const ObjectPtr& target) const; // -1 when it is no task
    void ShowState(int taskIndex, int state) const;

    bool isCompleting = false; // an animation plays, and states don't change
};

// A piece of the card, which stands for one task.
struct PromiseCardPart {
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    ObjectPtr starObj;              // what is tapped
    std::vector<ObjectPtr> States;  // one for each state of the task
    ObjectPtr starTips;             // where the panel opens
    ObjectPtr ParticleTishi;        // the hint
    ObjectPtr ParticleJiesuo;       // completed, on the current stage
    ObjectPtr ParticleNormalChange; // completed, on another stage
    Engine::Ref<Engine::Animator> animatorCardPart, animatorLine;
    ObjectPtr particalCardPart; // while the piece is open

    DESCRIBE(PromiseCardPart, (), starObj, States, starTips, ParticleTishi, ParticleJiesuo, ParticleNormalChange,
             animatorCardPart, animatorLine, particalCardPart)
};

// The tasks of the first and the fourth stage, as the pieces of a card.
class PromiseCard : public PromiseTasks {
  public:
    std::vector<PromiseCardPart> cardPart;
    ObjectPtr Select;
    int stageIndex = 0;

    void RefreashUI(int stage);
    void SetTaskStage(int taskIndex, int state);
    void SetFragmentState(int FragmentIndex, int state); // 1 for an open piece
    void ClickOneStar(int taskIndex);

    int GetStarIDByObj(const ObjectPtr& object) const { return IndexOf(object); }

    void HideSelect();

    void Disabled() override;

  private:
    std::vector<Task> Tasks() const override;

    int ShownStage() const override { return stageIndex; }

    void Click(int taskIndex) override { ClickOneStar(taskIndex); }

    DESCRIBE_CLASS(PromiseCard, (Engine::Component)) {
        MEMBERS(PromiseCard, cardPart, Select, isAllowClick, promiseControl, stageIndex, RefreashUI, SetTaskStage,
                SetFragmentState, CompleteOneTask, ClickOneStar, GetStarIDByObj, HideSelect)
        d.Member("playAnim", &PromiseCard::isCompleting);
    }
};

struct Stage {
    int stageIndex = 0; // from 1
    Engine::Ref<Engine::SceneObject> OneStageLine, OneStageDot;
    std::vector<Dot> dots; // one for each task

    DESCRIBE(Stage, (), stageIndex, OneStageLine, OneStageDot, dots)
};

// The tasks of the other stages, as the stars of a constellation.
class PromiseDot : public PromiseTasks {
  public:
    std::vector<std::shared_ptr<Stage>> stages;
    std::shared_ptr<Stage> stageNow;

    void RefreashUI(int stage);
    void SetStageNow(int stageIndex);
    void RefreashOneStageDot();

    void SetTaskStage(int position, int state) { ShowState(position + 1, state); }

    void ClickOneDot(int Index);

    int GetDotIDByObj(const ObjectPtr& object) const { return IndexOf(object); }

    void HideAllSelect();

    void Disabled() override;

  private:
    std::vector<Task> Tasks() const override;

    int ShownStage() const override { return stageNow ? stageNow->stageIndex : 0; }

    void Click(int taskIndex) override { ClickOneDot(taskIndex); }

    DESCRIBE_CLASS(PromiseDot, (Engine::Component)) {
        MEMBERS(PromiseDot, stages, stageNow, isAllowClick, promiseControl, RefreashUI, SetStageNow,
                RefreashOneStageDot, SetTaskStage, CompleteOneTask, ClickOneDot, GetDotIDByObj, HideAllSelect)
        d.Member("isPlayAnim", &PromiseDot::isCompleting);
    }
};

// The stages of one girl's pledge, on the script screen "UI_PromiseTarget". A stage's tasks are drawn in front of a
// camera of their own.
class PromiseTargetControl : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static inline int girlID = 0;
    static inline int stageIndexNow = -1; // the stage shown, from 1

    ObjectPtr ECamera; // the parent of "3DCardCamera"
    Engine::Ref<PromiseCard> promiseCard1, promiseCard2;
    Engine::Ref<PromiseDot> promiseDot;
    ObjectPtr WhiteMaskPrefab, TipsPrefab;
    ObjectPtr WhiteMask, Tips;    // their copies
    Engine::Curve curveCameraFov; // by the screen's width per height
    int starIndexNow = 0;         // the task tapped last
    Engine::Ref<VantroEditor::UI::PromiseTranslateControl> promiseTranslateControl;

    static int promiseStageIndex(); // the stage that the girl has reached

    void SetStageIndex(int girlid, int stageIndex);
    void RefreashUI();
    void CompleteOneTask(int girlid, int stageIndex, int taskIndex);
    void ClickStar(int starIndex, Engine::Vec3 tipSetPos);
    void SetTipActive(bool active);

    const ObjectPtr& GetWhiteMask() const { return WhiteMask; }

    void ScreenAdaptation();

    float GetAdaptationFov(float screenScale) const { return curveCameraFov.At(screenScale); }

    Engine::Ref<Engine::Camera> Camera() const; // null without one
    bool IsPlaying() const;                     // a sequence
    void HideMarkers();

    void Created() override;
    void Frame() override;
    void Destroyed() override;

  private:
    DESCRIBE_CLASS(PromiseTargetControl, (Engine::Component)); // in the source
};
} // namespace Game
