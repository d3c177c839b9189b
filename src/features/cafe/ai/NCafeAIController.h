#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Callback.h"
#include "features/cafe/ai/NCafeAiObject.h"
#include "features/cafe/frame/NCafeController.h"
#include <deque>

namespace Game {
// An action that one actor starts towards others, and that some or all of them perform.
struct NCafeEvent {
    using Handler = Engine::Callback<void()>;
    using ActorHandler = Engine::Callback<void(Engine::Ref<NCafeAiObject>)>;

    // Who performs it, as bits.
    static constexpr int ByLauncher = 1;
    static constexpr int ByTargets = 2;

    // States of a participant.
    static constexpr int Waiting = 0;
    static constexpr int Performing = 1;
    static constexpr int Done = 2; // or not a performer

    std::vector<std::uint32_t> Objects; // guids: the launcher, then the targets
    int ToWho = 0;
    std::string Action; // an event of the performers' state machines
    Engine::OrderedMap<std::uint32_t, int> States;

    // Scripts set these on the record that they get.
    Handler onCancel;
    Handler onFinish;
    ActorHandler onBefore; // an actor is told to perform
    ActorHandler onAfter;

    bool IsTarget(std::uint32_t guid) const { return !Objects.empty() && Objects.front() != guid; }

    bool IsPerformer(std::uint32_t guid) const;

    DESCRIBE(NCafeEvent, (), Objects, ToWho, Action, States, onCancel, onFinish, onBefore, onAfter, IsTarget)
};

// The think loop. Each frame, the actor that has waited longest gets its turn: an event names its action, or else the
// scripts' think function for its kind. Its state machine performs the action, and ends it with the actor's AiThink,
// which lets it wait for its next turn.
class NCafeAIController : public NCafeController {
  public:
    using Actor = Engine::Ref<NCafeAiObject>;
    using Actors = std::vector<Actor>;
    using Event = std::shared_ptr<NCafeEvent>;

    void OnEnter() override;
    void OnLeave() override;
    void OnLateUpdate() override;
    void OnDiyEditFinish(); // the decoration has ended

    // Actors. `doAi` lets it think for the first time.
    void AddAiObject(const Actor& obj, bool doAi);
    void AddAiObjectNoCall(const Actor& obj);
    void DestroyAiObject(const Actor& obj);

    void DestroyAiObject(std::uint32_t guid) { DestroyAiObject(GetObject(guid)); }

    Actor GetObject(std::uint32_t guid) const; // or null

    static bool IsNull(const Actor& obj) { return !obj; }

    // Events.
    Event LaunchEvent(std::uint32_t launcher, std::uint32_t targeter, const std::string& action, int toWho);
    Event LaunchEvents(std::uint32_t launcher, const std::vector<std::uint32_t>& targeters, const std::string& action,
                       int toWho);
    void CancelEvent(const Event& ev);
    void CancelEvent(const Actor& obj, const std::string& action);
    void OnActionFinish(const Actor& obj);
    int InteractEventCount(std::uint32_t Guid) const; // that still wait for this actor

    // Queries. Girls in training are never free.
    Actors GetAICharacters(NCafeAreaType area, NCafeAIType type) const;
    Actor GetUnBusyCharacter(NCafeAreaType area, NCafeAIType type, std::uint32_t self) const; // one of the least busy
    Actors GetUnBusyCharacters(NCafeAreaType area, NCafeAIType type) const;
    std::vector<int> GetCafeGirl() const;
    std::uint64_t GetAllAvgEatTime() const; // seconds until the eating customers have finished, on average
    int GetGirlBusyValue(int GirlID) const;

    DESCRIBE_CLASS(NCafeAIController, (NCafeController)); // in the source

  private:
    void Think(const Actor& actor);
    std::string ActionOf(const Actor& actor, const Event& ev);
    void Queue(const Actor& actor);
    void ChangeBusy(std::uint32_t guid, int change);
    void Close(const Event& ev);
    bool IsFree(const NCafeAiObject& actor) const;
    template <class Test>
    Actors Select(Test test) const;

    std::deque<Actor> aiQueue; // each at most once
    Engine::OrderedMap<std::uint32_t, Actor> ais;
    std::vector<Event> events; // in the order of their launch
};
} // namespace Game
