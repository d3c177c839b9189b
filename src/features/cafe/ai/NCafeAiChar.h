#pragma once
#include "engine/animation/Animator.h"
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Callback.h"
#include "features/cafe/ai/NCafeAiObject.h"
#include "features/cafe/ai/NCafeAttachments.h"
#include <array>

class AnimatorEventHandler;

namespace Engine {
class StateMachine;
}

namespace Game {
// A point of a piece of furniture.
struct NCafePlace {
    Engine::Vec3 position;
    std::optional<Engine::Rotation> rotation;

    DESCRIBE(NCafePlace, (), position, rotation)
};

// An actor with a body. Its actions are events of the state machine on its object; the states' actions (folder
// actions/) read what is set here. It can carry props, each under its name in NCafe/NCafeRes.txt.
class NCafeAiChar : public NCafeAiObject {
  public:
    using Node = Engine::Ref<Engine::SceneObject>;
    using Rotation = std::optional<Engine::Rotation>;
    using AnimatorRef = Engine::Ref<Engine::Animator>;
    // The body's animator, then those of hair and cloak; null where there is none.
    using AnimatorList = std::array<AnimatorRef, 3>;

    float Speed = 1;
    std::string LastState; // which an interrupted state goes back to
    std::string Action;    // the last one

    // Only scripts use these.
    std::shared_ptr<NCafeMsgData> curMsgData; // the message that it deals with
    std::uint64_t WaitTarget = 0;
    std::string EventPointName;
    std::string InteractionEventName;

    // Where the walking actions take it, by the navigation mesh or in a straight line, and where it is put at once.
    // Without a rotation it keeps its own.
    Engine::Vec3 MovePos;
    Rotation MoveQua;
    Engine::Vec3 BeelinePos;
    Rotation BeelineQua;
    Engine::Vec3 SetPos;
    Rotation SetQua;
    std::vector<NCafePlace> EventPos; // the points of the furniture that it uses

    const std::string& State() const { return state; }

    void SetState(const std::string& value) { state = value; }

    void DoAction(const std::string& action) override;
    void AiThink() override;
    void SendEvent(const std::string& name); // to its state machine

    // Moves no longer along with a part of a piece, where NCafeFSMS_AttachToInteractiveObj has put it.
    void LeaveFurniture();

    void InitFSM(); // binds the state machine on its object
    void Init();    // gives it a navigation agent

    const Engine::Ref<Engine::StateMachine>& Machine() const { return baseFSM; }

    const AnimatorRef& Anim() const { return anim; }

    void SetAnim(const AnimatorRef& value); // and silences its warnings

    virtual AnimatorList Animators() const { return {anim}; }

    // Does something with each of its animators.
    void AnimatorDo(const auto& change) const {
        for (const AnimatorRef& animator : Animators())
            if (animator) change(*animator);
    }

    Engine::Ref<AnimatorEventHandler> EventHandler();

    void SetEventHandler(const Engine::Ref<AnimatorEventHandler>& value);

    void ToggleEventHandler(bool isEnable);

    virtual void BackToIdle() {}

    virtual void DiyFinishUpdatePos() {} // its furniture may have moved

    virtual Node GetDropTransform() { return {}; } // where it puts things down

    virtual bool IsBreakable() const { return false; }

    void NotifyMsg(const std::shared_ptr<NCafeMsgData>& msgData);

    void SetMovePos(Engine::Vec3 position, const Rotation& rotation = {});
    void SetBeelinePos(Engine::Vec3 position, const Rotation& rotation = {});
    void SetSetPos(Engine::Vec3 position, const Rotation& rotation = {});
    void SetMovePos(const Node& node);
    void SetBeelinePos(const Node& node);
    virtual void SetSetPos(const Node& node);
    void SetBreakSetPos(const Node& node); // moves it there now
    void SetEventPos(const std::vector<Node>& nodes);

    int GetCleanWallIndex() const { return CleanWallIndex; }

    void SetCleanWallIndex(int WallIndex) { CleanWallIndex = WallIndex; }

    // Props. Where `data` holds several parts, commas stand between them; most begin with a bone's name.
    void AttachItem(const std::string& socket, const std::string& name);
    void AttachItems(const std::string& data) override;
    void ChangeAttachSocket(const std::string& data);

    void ChangeAttachSocket1(const std::string& socket, const std::string& name) {
        attachs.Move(Object(), socket, name);
    }

    void DropItem2Table(const std::string& name) override;
    void PickCoffeeCup(const std::string& data) override;
    void PickCoffeeCup1(const std::string& socket, const std::string& name);

    void RemoveAttach(const std::string& name) { attachs.Remove(name); }

    void RemoveAttachs(const std::string& data) override { attachs.RemoveAll(data); } // names only

    void HideAttach(const std::string& name) { attachs.Hide(name); }

    void HideAttachs(const std::string& data) override { attachs.HideAll(data); } // names only

    Node GetAttch(const std::string& name) const; // null, with an error, if it has none
    void RemoveAllAttach() override;
    void AttachItemPlayAnim(const std::string& data) override; // a name, then a state of its animator

    DESCRIBE_CLASS(NCafeAiChar, (NCafeAiObject)); // in the source

  protected:
    // Takes a fresh guid, binds the state machine and finds the animator.
    void SetUp();

    int CleanWallIndex = 0;

  private:
    void AnimatorDoFromScript(const Engine::Callback<void(AnimatorRef)>& change) const;
    void UpdateVisibility();

    std::string state;
    Engine::Ref<Engine::StateMachine> baseFSM;
    AnimatorRef anim;
    Engine::Ref<AnimatorEventHandler> eventHandler;
    NCafeAttachments attachs;
};
} // namespace Game
