// Actions that choose the way: each tests something, and sends one of its events.
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "features/cafe/actions/NCafeFSMS_Base.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/ai/NCafeGuest.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/pets/NCafePet.h"
#include "features/cafe/pets/NCafePetInfo.h"
#include "features/cafe/train/TrainControllers.h"
#include "game/account/Player.h"
#include "game/config/Girl.h"
#include "game/net/ServerStatus.h"

using namespace Engine;
using namespace Game;

// Sends one of two events, and finishes: a state that has no transition for it must not last for ever.
class NCafeFSMS_Test : public NCafeFSMS_Instant {
  protected:
    // Returns a reference, so the event must outlive the call; the tests below return members of
    // their own. Run sends it unchecked, so each path has to give one.
    virtual const MachineEvent& Choose() = 0;

  private:
    void Run() final { Send(Choose()); }

    DESCRIBE_CLASS(NCafeFSMS_Test, (NCafeFSMS_Instant)) {}
};

// Sends the event that stands at the same place as a value in a list.
class NCafeFSMS_Match : public NCafeFSMS_Instant {
  public:
    std::vector<MachineEvent> events;

    DESCRIBE(NCafeFSMS_Match, (NCafeFSMS_Instant), events)

  protected:
    // Returns false if no entry equals the value.
    template <class T>
    bool SendMatch(const std::vector<Bindable<T>>& list, const T& value) {
        // Values and events pair up by index, and the shorter list sets the bound: with three
        // values and two events, the third value is never compared.
        for (std::size_t i = 0; i < std::min(list.size(), events.size()); ++i) {
            // The first equal entry wins, so a value listed twice uses the event at its first
            // place.
            if (list[i].Get() != value) continue;
            Send(events[i]);
            return true;
        }
        return false;
    }
};

// Draws one of the events by weight. It takes the list of events from its base, but has no use for
// SendMatch.
class NCafeFSMS_Random final : public NCafeFSMS_Match {
  public:
    std::vector<Bindable<int>> eventRates;

    DESCRIBE(NCafeFSMS_Random, (NCafeFSMS_Match), eventRates)

  private:
    void Run() override {
        const int drawn = DrawCafeWeight(eventRates);
        // The draw is -1 if no weight is above 0, and lies past the events if there are more
        // weights than events: index 2 with two events fails here. Nothing is sent then, but the
        // action still finishes.
        if (drawn >= 0 && drawn < static_cast<int>(events.size()))
            Send(events[static_cast<std::size_t>(drawn)]);
        else
            Logger::Error("NCafe: {0} has no event to draw.", Describe());
    }
};

class NCafeFSMS_MatchArea final : public NCafeFSMS_Match {
  public:
    std::vector<Bindable<int>> AreaId;
    MachineEvent NotMatch;

    DESCRIBE(NCafeFSMS_MatchArea, (NCafeFSMS_Match), AreaId, NotMatch)

  private:
    void Run() override {
        if (!SendMatch(AreaId, static_cast<int>(Character->Area()))) Send(NotMatch);
    }
};

// For girls. One who isn't listed gets the event "MatchGirl_None".
class NCafeFSMS_MatchGirl final : public NCafeFSMS_Match {
  public:
    std::vector<Bindable<int>> girlIds;

    DESCRIBE(NCafeFSMS_MatchGirl, (NCafeFSMS_Match), girlIds)

  private:
    void Run() override {
        // The kind is tested before the id. Another kind of actor gets no event, not even
        // "MatchGirl_None"; the error is logged and the action finishes.
        if (Character->Type() != NCafeAIType::CafeGirl)
            Logger::Error("NCafe: MatchGirl只能在妹子的逻辑中使用。");
        else if (!SendMatch(girlIds, Character->Id))
            Send("MatchGirl_None");
    }
};

// For customers.
class NCafeFSMS_MatchGuest final : public NCafeFSMS_Match {
  public:
    std::vector<Bindable<int>> GuestID;
    MachineEvent MatchNone;

    DESCRIBE(NCafeFSMS_MatchGuest, (NCafeFSMS_Match), GuestID, MatchNone)

  private:
    void Run() override {
        // MatchNone is for customers who aren't listed. An actor of another kind gets no event.
        if (Character->Type() != NCafeAIType::Guest)
            Logger::Error("NCafe: {0} is not a customer.", Character);
        else if (!SendMatch(GuestID, Character->Id))
            Send(MatchNone);
    }
};

// Turns the name in the actor's EventPointName into an event. A name that isn't listed has no
// event of its own: it is logged, and the action finishes with nothing sent.
class NCafeFSMS_MatchPoint2Event final : public NCafeFSMS_Match {
  public:
    std::vector<Bindable<std::string>> pointName;

    DESCRIBE(NCafeFSMS_MatchPoint2Event, (NCafeFSMS_Match), pointName)

  private:
    void Run() override {
        if (!SendMatch(pointName, Character->EventPointName)) Logger::Error("NCafe: Trellis没有找到点匹配的事件");
    }
};

// Whether the cafe has customers.
class NCafeFSMS_MatchCafeWorking final : public NCafeFSMS_Test {
  public:
    MachineEvent WorkingEvent;
    MachineEvent NotWorkingEvent;

    DESCRIBE(NCafeFSMS_MatchCafeWorking, (NCafeFSMS_Test), WorkingEvent, NotWorkingEvent)

  private:
    const MachineEvent& Choose() override {
        bool isWorking = false;
        NCafeManager::Character->ForeachGuest([&](const Ref<NCafeGuest>&) { isWorking = true; });
        return isWorking ? WorkingEvent : NotWorkingEvent;
    }
};

// How rested a girl is. Those of other players are always happy.
class NCafeFSMS_MatchGirlVigor final : public NCafeFSMS_Test {
  public:
    MachineEvent AngryEvent;
    MachineEvent SadEvent;
    MachineEvent HappyEvent;

    DESCRIBE(NCafeFSMS_MatchGirlVigor, (NCafeFSMS_Test), AngryEvent, SadEvent, HappyEvent)

  private:
    const MachineEvent& Choose() override {
        constexpr unsigned Rested = 10;
        // Player::me is tested because the next line goes through it. In another player's cafe, or
        // without a player, the girl stays null and counts as happy.
        const bool isOwn = NCafeManager::Data->IsInSelfCafe() && Player::me;
        const auto girl = isOwn ? Player::me->GetGirl(Character->Id) : nullptr;
        // Vigor 0 gives AngryEvent, 1 to 9 SadEvent, 10 or more HappyEvent. The null test has to
        // come first, before Vigor is read.
        if (!girl || girl->Vigor >= Rested) return HappyEvent;
        return girl->Vigor == 0 ? AngryEvent : SadEvent;
    }
};

// Whether others want something of her.
class NCafeFSMS_GirlIsBusy final : public NCafeFSMS_Test {
  public:
    MachineEvent BusyEvent;
    MachineEvent NotBusyEvent;

    DESCRIBE(NCafeFSMS_GirlIsBusy, (NCafeFSMS_Test), BusyEvent, NotBusyEvent)

  private:
    const MachineEvent& Choose() override {
        // Looks her up by Guid, not by Id. A single event is enough to make her busy.
        return NCafeManager::Ai->InteractEventCount(Character->Guid) != 0 ? BusyEvent : NotBusyEvent;
    }
};

class NCafeFSMS_IsGirlControlling final : public NCafeFSMS_Test {
  public:
    MachineEvent Controlling;
    MachineEvent NotControl;

    DESCRIBE(NCafeFSMS_IsGirlControlling, (NCafeFSMS_Test), Controlling, NotControl)

  private:
    const MachineEvent& Choose() override {
        const auto girl = As<NCafeGirl>();
        // An actor who is no girl counts as not controlled.
        return girl && girl->IsStateControling ? Controlling : NotControl;
    }
};

class NCafeFSMS_CheckPetFood final : public NCafeFSMS_Test {
  public:
    MachineEvent HasFood;
    MachineEvent HasNoFood;

    DESCRIBE(NCafeFSMS_CheckPetFood, (NCafeFSMS_Test), HasFood, HasNoFood)

  private:
    const MachineEvent& Choose() override {
        const auto pet = As<NCafePet_New>();
        // The scripts decide. Without a pet, && stops before the call, and the answer is
        // HasNoFood.
        return pet && Game::Lua::Call<bool>("NCafePetLogic.CheckHasCafePetFood", pet) ? HasFood : HasNoFood;
    }
};

class NCafeFSMS_CheckPetHot final : public NCafeFSMS_Test {
  public:
    MachineEvent HotIsFull;
    MachineEvent HotIsNotFull;

    DESCRIBE(NCafeFSMS_CheckPetHot, (NCafeFSMS_Test), HotIsFull, HotIsNotFull)

  private:
    const MachineEvent& Choose() override {
        constexpr std::uint32_t Full = 100;
        const auto pet = As<NCafePet_New>();
        // Full is exactly 100, so 99 gives HotIsNotFull. So does an actor who is no pet, or a pet
        // without Info; each test guards the one after it.
        return pet && pet->Info && pet->Info->hot == Full ? HotIsFull : HotIsNotFull;
    }
};

class NCafeFSMS_PetCheckTalk final : public NCafeFSMS_Test {
  public:
    MachineEvent HasTalk;
    MachineEvent HasNoTalk;

    DESCRIBE(NCafeFSMS_PetCheckTalk, (NCafeFSMS_Test), HasTalk, HasNoTalk)

  private:
    const MachineEvent& Choose() override {
        const auto pet = As<NCafePet_New>();
        return pet && Game::Lua::Call<bool>("NCafeLogic.CheckPetTalk", pet) ? HasTalk : HasNoTalk;
    }
};

// Whether a customer has finished his meal.
class NCafeFSMS_CheckTargetTime final : public NCafeFSMS_Test {
  public:
    MachineEvent Yes;
    MachineEvent No;

    DESCRIBE(NCafeFSMS_CheckTargetTime, (NCafeFSMS_Test), Yes, No)

  private:
    const MachineEvent& Choose() override {
        const auto guest = As<NCafeGuest>();
        // The end itself counts as past: an end of 500 at a timestamp of 500 gives Yes. An actor
        // who is no customer also gets Yes.
        return !guest || guest->EatEndTime() <= ServerStatus::Timestamp() ? Yes : No;
    }
};

// Whether a girl has something to say, and for how long.
class NCafeFSMS_TalkBranch final : public NCafeFSMS_Test {
  public:
    MachineEvent Talk;
    MachineEvent NotTalk;

    DESCRIBE(NCafeFSMS_TalkBranch, (NCafeFSMS_Test), Talk, NotTalk)

  private:
    const MachineEvent& Choose() override {
        // What the scripts return if she has nothing to say. A float holds -1 exactly, so == is
        // enough; any other value, 0 included, means talk.
        constexpr float Silent = -1;
        const auto girl = As<NCafeGirl>();
        const float seconds = girl ? Game::Lua::Call<float>("NCafeLogic.GetTalkTime", girl->Guid) : Silent;
        // Must stay before the next line: without a girl, `seconds` is Silent, and this return
        // keeps the null reference from being used.
        if (seconds == Silent) return NotTalk;
        // Stored before the event is sent, so that it is there when the next state begins.
        girl->talkWaitTime = seconds;
        return Talk;
    }
};

// Who has won the round of the ball game.
class NCafeFSMS_JIPPBranchRes final : public NCafeFSMS_Test {
  public:
    MachineEvent win;
    MachineEvent fail;

    DESCRIBE(NCafeFSMS_JIPPBranchRes, (NCafeFSMS_Test), win, fail)

  private:
    const MachineEvent& Choose() override {
        const auto girl = As<NCafeGirl>();
        const auto game = girl ? girl->TryGetJipp() : Ref<TrainJiPPController>();
        if (!game) Logger::Error("Train type is not correct");
        // Any result but 0 is a win. Without a game, as for an actor who is no girl, the answer is
        // `fail`, so the machine still gets an event.
        return game && game->GetRoundWin(girl) != 0 ? win : fail;
    }
};

// Sends the event that the machine's variable "SpecialSpeakValue" names.
class NCafeFSMS_BosssSpecialSpeak final : public NCafeFSMS_Instant {
  public:
    std::vector<MachineEvent> events; // for authors' notes

    DESCRIBE(NCafeFSMS_BosssSpecialSpeak, (NCafeFSMS_Instant), events)

  private:
    // The name is read when the state is entered, so the variable has to be set before that.
    // `events` plays no part.
    void Run() override { Character->SendEvent(Machine()->Get("SpecialSpeakValue").As<std::string>()); }
};

REGISTER(NCafeFSMS_Test, NCafeFSMS_Match, NCafeFSMS_Random, NCafeFSMS_MatchArea, NCafeFSMS_MatchGirl,
         NCafeFSMS_MatchGuest, NCafeFSMS_MatchPoint2Event, NCafeFSMS_MatchCafeWorking, NCafeFSMS_MatchGirlVigor,
         NCafeFSMS_GirlIsBusy, NCafeFSMS_IsGirlControlling, NCafeFSMS_CheckPetFood, NCafeFSMS_CheckPetHot,
         NCafeFSMS_PetCheckTalk, NCafeFSMS_CheckTargetTime, NCafeFSMS_TalkBranch, NCafeFSMS_JIPPBranchRes,
         NCafeFSMS_BosssSpecialSpeak)
