#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include "game/ui/widgets/AuthoredEvent.h"
#include <map>
#include <optional>

namespace Engine {
class UiRect;
}

// A panel's authored animation: a list of steps, each of which tweens one property of one target. Steps play side by
// side, staggered by their delays, and are steered singly (by index), by group, or all together.
//
//     {"type": "UIMultipleAnimation", "moveDatas": [
//       {"moveType": "Scale", "from": [0, 0, 0], "to": [1, 1, 1], "trigger": "Enabled"},
//       {"moveType": "CanvasGroupAlpha", "trans": "Title", "to": [1, 0, 0], "delayTime": 0.2, "group": 1}]}
//
// An index outside the list and a group without steps are ignored.
class UIMultipleAnimation : public Engine::Component {
  public:
    using Action = Engine::Callback<void()>;
    using Objects = std::vector<Engine::Ref<Engine::SceneObject>>;

    // The "Scale" kinds of a graphic are factors of the colour that it has when the step is built.
    DEFINE_NESTED_ENUM(MoveType, int, Position, Scale, GraphicColor, GraphicColorScale, GraphicAlpha, GraphicAlphaScale,
                       MaterialColor, MaterialAlpha, Rotation, UIWidthHeight, CanvasGroupAlpha)
    // When a step plays by itself.
    DEFINE_NESTED_ENUM(Trigger, int, None, Created, Enabled)

    struct AnimEvent {
        Game::AuthoredEvent<> onComplete; // also after a rewind
        Game::AuthoredEvent<> onPlay;
        Game::AuthoredEvent<> onUpdate;
        Game::AuthoredEvent<> onRewind;

        DESCRIBE(AnimEvent, (), onComplete, onPlay, onUpdate, onRewind)
    };

    // One step. Its values have four numbers, of which each kind takes the first few: `from` with `fw`, `to` with `tw`.
    class MoveParam {
      public:
        Engine::Vec3 from;
        Engine::Vec3 to;
        float fw = 0;
        float tw = 0;
        float duration = 0.4f; // seconds
        float delayTime = 0;   // seconds
        Engine::Ease easeType = Engine::Ease::Linear;
        Engine::Curve easeCurve = Engine::Curve::Ease(); // for Ease::OwnCurve
        Engine::LoopKind loopType = Engine::LoopKind::Restart;
        int loops = 1;                     // a negative count is as good as endless
        Engine::Ref<Engine::UiRect> trans; // the target; else the component's `movePanel`
        MoveType moveType = MoveType::Position;
        Trigger trigger = Trigger::None;
        bool keepOriginBeforePlay = true; // else the target shows the start value from the beginning
        bool isStartWithFrom = true;      // else it starts from whatever the target shows
        Engine::Ref<Engine::SceneObject> objPlayShowAndEndHide;
        std::string description; // the author's note
        AnimEvent callEvent;
        Objects synObjs; // these copy the target's property
        int group = 0;
        int excuteOrder = 0; // steps are prepared and visited in rising order

        // Finds the target and builds the sequence anew. The step is number `index` of `root`.
        void Init(UIMultipleAnimation& root, int index);
        void Restart();
        // Jumps to the end without callbacks, and plays backwards from there.
        void Rewind();
        void ToBegin(bool toPlay);
        // These three act on a playing step only. One that plays backwards completes at its start.
        void Complete(bool withCallbacks);
        void Pause();
        void Kill(bool complete);
        // Goes on, or starts over if the step is complete.
        void Resume();
        void Destroy();
        // Returns false if the step has no sequence, for want of a target.
        bool SetCallbackComplete(const Action& callback, bool isRemoveAllEvents);

        void AddOrRemoveSynObjs(const Objects& objects, bool isAdd, bool isDoSynObj);
        void DoSynObjs();

        // Returns the whole animated property; nothing if the target lacks the component.
        std::optional<Engine::Vec4> GetCurrentValue() const;
        void SetCurrentValue(Engine::Vec4 value) const;
        // Returns the present value divided by the one that the target had when the step was built.
        float GetPercentageRelativeToOrigin() const;

        float ElapsedPercentage() const { return tween.Share(); }

        Engine::Vec4 fromV4() const { return {from.x, from.y, from.z, fw}; }

        Engine::Vec4 toV4() const { return {to.x, to.y, to.z, tw}; }

      private:
        void JoinSequence(UIMultipleAnimation& root, int index);
        // Returns the whole property that an authored value stands for: an alpha or a factor is its x.
        Engine::Vec4 WholeValue(Engine::Vec4 authored) const;
        void ShowStartValue();
        void ReportMissingComponent() const;
        void Synchronise(Engine::SceneObject& object, Engine::Vec4 value);
        void ShowCompanion(bool show) const;
        void OnPlay();
        void OnUpdate();
        void OnComplete();
        void OnRewind();

        Engine::Tween seq;
        Engine::Tween tween; // the only member of `seq`
        std::optional<Engine::Vec4> originValue;
        std::map<int, Engine::Vec4> originColors; // of the synchronised objects, by instance id
        bool isResetStartValue = false;           // a delayed step has shown its start value once

        DESCRIBE_CLASS(MoveParam, ()) {
            MEMBERS(MoveParam, from, to, fw, tw, duration, delayTime, easeType, easeCurve, loopType, loops, trans,
                    moveType, trigger, keepOriginBeforePlay, isStartWithFrom, objPlayShowAndEndHide, description,
                    callEvent, synObjs, group, excuteOrder)
            d.Property("ElapsedPercentage", &MoveParam::ElapsedPercentage);
        }
    };

    Engine::Ref<Engine::UiRect> movePanel; // the target of steps without one; else the own rectangle
    std::vector<MoveParam> moveDatas;

    // With `isCompleteIsPlayingFromOthers`, all other playing steps first jump to their end, without callbacks.
    void Restart(int index, bool isCompleteIsPlayingFromOthers = false);
    void Restart(int index, const Action& callback, bool isCompleteIsPlayingFromOthers, bool isRemoveAllEvents);
    void Rewind(int index, bool isCompleteIsPlayingFromOthers = false);
    void Rewind(int index, const Action& callback, bool isCompleteIsPlayingFromOthers, bool isRemoveAllEvents);
    void ToBegin(int index, bool toPlay);
    void Complete(int index, bool withCallbacks);
    void Kill(int index, bool isComplete);
    void Pause(int index);
    void Resume(int index);
    // Adds a listener for the step's completion. Returns false if there is no such step, or it has no target.
    bool SetCallbackComplete(int index, const Action& callback, bool isRemoveAllEvents);
    // Lets objects copy a step's property. They are added whatever `isAdd` says, and stay until they are destroyed.
    void AddOrRemoveDynamicElement(int index, const Objects& objects, bool isAdd);

    // Returns the indexes of a group's steps, in execution order.
    std::vector<int> GetIndexsFromGroup(int groupId) const;
    void RestartGroup(int groupId, bool isCompleteIsPlayingFromOthers = false);
    void RewindGroup(int groupId, bool isCompleteIsPlayingFromOthers = false);
    void ToBeginGroup(int groupId, bool toPlay);
    void CompleteGroup(int groupId, bool withCallbacks);
    void KillGroup(int groupId, bool isComplete);
    void PauseGroup(int groupId);
    void ResumeGroup(int groupId);

    void CompleteAll(bool withCallbacks);
    void KillAll(bool isComplete);

    // Tweens the position, scale or rotation of `movePanel` from where it is.
    void DoSimpleAnimation(float x, float y, float z, float duration, MoveType type, const Action& callback = {});

    // Convert between a step's four numbers and its kind's own value: a vector, a colour or a float.
    static Engine::Value GetFromTo(MoveType type, Engine::Vec4 numbers);
    static Engine::Vec4 SetFromTo(MoveType type, const Engine::Value& value);

    void Created() override;
    void Enabled() override;
    void Destroyed() override;

    DESCRIBE_CLASS(UIMultipleAnimation, (Engine::Component)); // in the source

  private:
    void Init();
    // Returns null for an index outside the list, and before the component is initialised.
    MoveParam* Step(int index);
    // Like Step, but first initialises a component whose object has never been active.
    MoveParam* BuiltStep(int index);
    void SortByExecutionOrder(std::vector<int>& indexes) const;
    void CompleteAllBut(std::span<const int> spared);
    void PlayTriggered(Trigger trigger);

    std::vector<Engine::Tween> seqs;   // of DoSimpleAnimation
    std::vector<int> excuteOrderIndex; // fixed when the component is initialised
    bool isInited = false;
};
