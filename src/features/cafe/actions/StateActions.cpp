// An actor's state, his waits, his place and what he carries.
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "features/cafe/actions/NCafeFSMS_Base.h"
#include "features/cafe/ai/NCafeGuest.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/pets/NCafePetController.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;

// Ends the actor's action: the think loop gives him his next one.
class NCafeFSMS_FinishAction final : public NCafeFSMS_Instant {
  public:
    // When false, Run does nothing and asks for no next action, so one has to come from elsewhere.
    Bindable<bool> DoAI = true;

    DESCRIBE(NCafeFSMS_FinishAction, (NCafeFSMS_Instant), DoAI)

  private:
    void Run() override {
        if (DoAI.Get()) Character->AiThink();
    }
};

class NCafeFSMS_SetState final : public NCafeFSMS_Instant {
  public:
    Bindable<std::string> NewState;

    DESCRIBE(NCafeFSMS_SetState, (NCafeFSMS_Instant), NewState)

  private:
    void Run() override { Character->SetState(NewState.Get()); }
};

class NCafeFSMS_SetGirlFSMState final : public NCafeFSMS_Instant {
  public:
    // A plain string, not a Bindable: Run hands over the text as it stands, whereas
    // NCafeFSMS_SetState asks its binding for the value when it runs.
    std::string StateNew;

    DESCRIBE(NCafeFSMS_SetGirlFSMState, (NCafeFSMS_Instant), StateNew)

  private:
    void Run() override { Character->SetState(StateNew); }
};

// Goes back to the state before the last choice of roles.
class NCafeFSMS_RecoveryState final : public NCafeFSMS_Instant {
    // LastState is read at the moment the action runs. No copy is kept here, so he returns to
    // whatever the field holds by then.
    void Run() override { Character->SetState(Character->LastState); }

    DESCRIBE_CLASS(NCafeFSMS_RecoveryState, (NCafeFSMS_Instant)) {}
};

class NCafeFSMS_SendSelfEvent final : public NCafeFSMS_Instant {
  public:
    Bindable<std::string> EventName;

    DESCRIBE(NCafeFSMS_SendSelfEvent, (NCafeFSMS_Instant), EventName)

  private:
    void Run() override { Character->SendEvent(EventName.Get()); }
};

// Calls a global function of the scripts by its path. With `FinishAfterCall`, an event must end the state; else the
// function gets a callback that finishes it.
class NCafeFSMS_CallLua final : public NCafeFSMS_Base {
  public:
    Bindable<std::string> LuaFunc = std::string();
    Bindable<bool> FinishAfterCall = true;

    DESCRIBE(NCafeFSMS_CallLua, (NCafeFSMS_Base), LuaFunc, FinishAfterCall)

  private:
    void Enter() override {
        // A copy, so that the check after the call looks up the same path even if the script has
        // changed the bound value meanwhile.
        const std::string function = LuaFunc.Get();
        if (function.empty()) {
            Finish();
            return;
        }
        if (FinishAfterCall.Get())
            Game::Lua::Call(function);
        else
            Game::Lua::Call(function, Callback<void()>(this, [this] { Finish(); }));
        // A path that leads to no function can bring neither the event nor the callback, so
        // without this line the state would wait for something that can't come. With "Nobody.Has",
        // for instance, the call logs its error and the state finishes here, whichever way
        // FinishAfterCall is set.
        if (!Game::Lua::GetInPath<LuaFunction>(function)) Finish(); // there is none, as the call has logged
    }
};

class NCafeFSMS_Wait final : public NCafeFSMS_Timed {
  public:
    Bindable<float> Time = 1.0f;

    DESCRIBE(NCafeFSMS_Wait, (NCafeFSMS_Timed), Time)

  private:
    // What Begin returns is the length of the wait in seconds.
    float Begin() override { return Time.Get(); }
};

class NCafeFSMS_RandomWait final : public NCafeFSMS_Timed {
  public:
    Bindable<std::string> Time = std::string("1;2;3"); // seconds, of which one is drawn

    DESCRIBE(NCafeFSMS_RandomWait, (NCafeFSMS_Timed), Time)

  private:
    float Begin() override {
        // Empty entries are dropped: "1;;2" leaves two times to draw from, and an empty text
        // leaves none, which gives 0 below instead of an index into an empty list.
        const auto times = Text::Split(Time.Get(), ";", Text::Empty::Drop);
        if (times.empty()) return 0;
        // The index must stay below the size: for "1;2;3" it may be 0, 1 or 2, so the upper bound
        // passed to Int has to be an excluded one. The entries are read as whole seconds, and one
        // that is written twice has two places in the draw.
        return static_cast<float>(
            Text::To<int>(times[static_cast<std::size_t>(Random::Int(0, static_cast<int>(times.size())))]));
    }
};

// Waits as long as the scripts want.
class NCafeFSMS_Wait2Target final : public NCafeFSMS_Timed {
    // WaitTarget is taken when Begin runs. A script that changes it later doesn't alter the wait
    // already begun.
    float Begin() override { return static_cast<float>(Character->WaitTarget); }

    DESCRIBE_CLASS(NCafeFSMS_Wait2Target, (NCafeFSMS_Timed)) {}
};

// Girls and pets talk. Others wait for an event.
class NCafeFSMS_StartTalk final : public NCafeFSMS_Timed {
    float Begin() override {
        if (const auto girl = As<NCafeGirl>()) {
            // Read before the call on purpose: this talk lasts as long as was set when it began,
            // and a new value counts from the next one.
            const float seconds = girl->talkWaitTime; // the scripts may change it
            Game::Lua::Call("NCafeLogic.StartTalk", girl->Guid);
            return seconds;
        }
        // For a pet the script both starts the talk and returns its length, so there is no field
        // to read beforehand.
        if (As<NCafePet_New>()) return Game::Lua::Call<float>("NCafeLogic.NewPetTalk", Character->Guid);
        Logger::Error("NCafe: {0} cannot talk.", Character);
        return 0;
    }

    DESCRIBE_CLASS(NCafeFSMS_StartTalk, (NCafeFSMS_Timed)) {}
};

// Puts him where the scripts want him.
class NCafeFSMS_Setto final : public NCafeFSMS_Instant {
    void Run() override {
        // The agent is off while the object is moved, so that it doesn't steer against the jump.
        // Its former state is remembered because an agent that was off before must stay off
        // afterwards.
        const auto agent = Agent();
        const bool wasEnabled = agent && agent->IsEnabled();
        if (agent) agent->SetEnabled(false);
        Object()->SetPosition(Character->SetPos);
        // SetQua is optional. Without it he keeps the rotation he has.
        if (Character->SetQua) Object()->SetRotation(*Character->SetQua);
        if (agent) agent->SetEnabled(wasEnabled);
    }

    DESCRIBE_CLASS(NCafeFSMS_Setto, (NCafeFSMS_Instant)) {}
};

// Chooses a free place to walk to.
class NCafeFSMS_SetRandomPos final : public NCafeFSMS_Instant {
    // Only stores the place; the walk itself is left to another action. If neither a pet nor a
    // girl who may be sent is found, the place set earlier stays.
    void Run() override {
        if (const auto pet = As<NCafePet_New>())
            pet->SetMovePos(NCafeManager::Pet->GetRandomPetBornPos(pet->RealArea(), /*IsOwned=*/true));

        const auto girl = As<NCafeGirl>();
        // Inited() comes first, since Ins is used only once the manager is there. The result holds
        // back girls alone: a pet gets its new place even while the player edits.
        const bool isEditing = NCafeManager::Inited() && NCafeManager::Ins->State() == NCafeState::Editor;
        if (girl && !isEditing && !girl->IsStateControling) girl->SetMovePos(girl->RandomWalkPoint());
    }

    DESCRIBE_CLASS(NCafeFSMS_SetRandomPos, (NCafeFSMS_Instant)) {}
};

// Stands still until an event comes.
class NCafeFSMS_NavmeshStop final : public NCafeFSMS_Base {
    void Enter() override {
        const auto agent = Agent();
        // Without an enabled agent the whole action does nothing, so the animator's "Speed" isn't
        // reset either.
        if (!agent || !agent->IsEnabled()) return;
        // The stop isn't lifted by this class. Whatever lets him walk again has to do that, and to
        // set a new path, as the old one is cleared.
        agent->SetStopped(true);
        agent->ClearPath();
        Character->AnimatorDo([](Animator& animator) { animator.SetFloat("Speed", 0); });
    }

    DESCRIBE_CLASS(NCafeFSMS_NavmeshStop, (NCafeFSMS_Base)) {}
};

class NCafeFSMS_ModifyNavAgent final : public NCafeFSMS_Instant {
  public:
    Bindable<bool> IsEnable = true;

    DESCRIBE(NCafeFSMS_ModifyNavAgent, (NCafeFSMS_Instant), IsEnable)

  private:
    void Run() override {
        // An actor without an agent is passed over silently, so a graph can be shared with actors
        // that have none.
        if (const auto agent = Agent()) agent->SetEnabled(IsEnable.Get());
    }
};

class NCafeFSMS_SetPriority final : public NCafeFSMS_Instant {
  public:
    Bindable<int> Priority; // of whom others give way to

    DESCRIBE(NCafeFSMS_SetPriority, (NCafeFSMS_Instant), Priority)

  private:
    void Run() override {
        if (const auto agent = Agent()) agent->priority = Priority.Get();
    }
};

class NCafeFSMS_SetSpeed final : public NCafeFSMS_Instant {
  public:
    Bindable<float> Speed;

    DESCRIBE(NCafeFSMS_SetSpeed, (NCafeFSMS_Instant), Speed)

  private:
    // Changes the actor's own Speed and doesn't touch the agent's.
    void Run() override { Character->Speed = Speed.Get(); }
};

class NCafeFSMS_Attach final : public NCafeFSMS_Instant {
  public:
    Bindable<std::string> Socket; // a bone
    Bindable<std::string> ItemName;

    DESCRIBE(NCafeFSMS_Attach, (NCafeFSMS_Instant), Socket, ItemName)

  private:
    void Run() override { Character->AttachItem(Socket.Get(), ItemName.Get()); }
};

class NCafeFSMS_RemoveAttach final : public NCafeFSMS_Instant {
  public:
    // Takes precedence: when true, ItemName isn't looked at.
    Bindable<bool> All;
    Bindable<std::string> ItemName;

    DESCRIBE(NCafeFSMS_RemoveAttach, (NCafeFSMS_Instant), All, ItemName)

  private:
    void Run() override {
        if (All.Get())
            Character->RemoveAllAttach();
        else
            Character->RemoveAttach(ItemName.Get());
    }
};

// Lets him move along with a part of the furniture that he uses, and later no more.
class NCafeFSMS_AttachToInteractiveObj final : public NCafeFSMS_Instant {
  public:
    Bindable<std::string> socket = std::string();
    Bindable<bool> isAttach = false;

    DESCRIBE(NCafeFSMS_AttachToInteractiveObj, (NCafeFSMS_Instant), socket, isAttach)

  private:
    void Run() override {
        // Detaching and having nothing to attach to take the same way: with isAttach false, no
        // furniture in use, or furniture whose object isn't there, he is let go from whatever he
        // was attached to.
        const auto item = isAttach.Get() ? Character->InteractiveItem : nullptr;
        if (!item || !item->Pool || !item->Pool->Obj) {
            Character->LeaveFurniture();
            return;
        }
        const auto part = Utils::SearchHierarchyForBone(item->Pool->Obj, socket.Get());
        // If the part isn't found, he stays where he is, even on earlier furniture. If he already
        // hangs on it, there is nothing to do, and currParent keeps the parent to return to.
        if (!part || Object()->Parent() == part) return;
        // Leaving must come before currParent is recorded. If he goes from seat A straight to seat
        // B, this first puts him back under the room, so the room is recorded; otherwise it would
        // be seat A, and he would later return there.
        Character->LeaveFurniture();
        Character->currParent = Object()->Parent();
        Object()->SetParent(part);
    }
};

// A customer pays, unless the player steers a girl at the moment.
class NCafeFSMS_GuestCreateItem final : public NCafeFSMS_Instant {
  public:
    bool isEx = false;

    DESCRIBE(NCafeFSMS_GuestCreateItem, (NCafeFSMS_Instant), isEx)

  private:
    void Run() override {
        const auto guest = As<NCafeGuest>();
        // The conditions are tested from left to right, so the script is asked only for a guest
        // who has a place to drop coins. If one of them fails, no coins are made and nothing is
        // logged.
        if (guest && guest->GetSeatDropPoint() && !Game::Lua::Call<bool>("CafeLogic.GetIsControlling"))
            guest->GenerateCoins(isEx);
    }
};

// State graphs name an action by its class in "type", as "NCafeFSMS_CallLua" in Ai_test.cpp.
// Renaming a class therefore breaks the graphs that use it, and a new action belongs in this list.
REGISTER(NCafeFSMS_FinishAction, NCafeFSMS_SetState, NCafeFSMS_SetGirlFSMState, NCafeFSMS_RecoveryState,
         NCafeFSMS_SendSelfEvent, NCafeFSMS_CallLua, NCafeFSMS_Wait, NCafeFSMS_RandomWait, NCafeFSMS_Wait2Target,
         NCafeFSMS_StartTalk, NCafeFSMS_Setto, NCafeFSMS_SetRandomPos, NCafeFSMS_NavmeshStop, NCafeFSMS_ModifyNavAgent,
         NCafeFSMS_SetPriority, NCafeFSMS_SetSpeed, NCafeFSMS_Attach, NCafeFSMS_RemoveAttach,
         NCafeFSMS_AttachToInteractiveObj, NCafeFSMS_GuestCreateItem)
