/*
 * Gives the actors their turns to act and keeps the events that several of them share.
 * OnLateUpdate closes finished events, then lets one queued actor think: it takes up the oldest
 * event that waits for it, or else the script for its kind chooses its action. The end of an
 * action comes back through OnActionFinish, which marks the actor's part in an event as done and
 * queues it again. Events name their participants by guid, so an actor needs its guid before it is
 * added. Scripts and handlers run in the middle of these steps and may change the lists, hence the
 * copies and repeated checks.
 */
#include "features/cafe/ai/NCafeAIController.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "features/cafe/ai/NCafeAiChar.h"
#include "features/cafe/ai/NCafeGuest.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeHUDController.h"
#include "game/net/ServerStatus.h"
#include <algorithm>

using namespace Engine;

namespace Game {
// Methods with two signatures are registered once for each, with Overload picking the one that is
// meant.
template <class Reader>
void NCafeAIController::DescribeMembers(Reader& d) {
    using Ai = NCafeAIController;
    MEMBERS(NCafeAIController, OnDiyEditFinish, AddAiObject, AddAiObjectNoCall, GetObject, IsNull, LaunchEvent,
            LaunchEvents, OnActionFinish, InteractEventCount, GetAICharacters, GetUnBusyCharacter, GetUnBusyCharacters,
            GetCafeGirl, GetAllAvgEatTime, GetGirlBusyValue)
    d.Member("DestroyAiObject", Overload<void(const Actor&)>(&Ai::DestroyAiObject));
    d.Member("DestroyAiObject", Overload<void(std::uint32_t)>(&Ai::DestroyAiObject));
    d.Member("CancelEvent", Overload<void(const Event&)>(&Ai::CancelEvent));
    d.Member("CancelEvent", Overload<void(const Actor&, const std::string&)>(&Ai::CancelEvent));
}

REGISTER(NCafeEvent, NCafeAIController)

namespace {
// Returns the script that chooses the next action of an actor of this kind; empty for those that never think.
std::string_view ThinkFunction(NCafeAIType type) {
    switch (type) {
    case NCafeAIType::CafeGirl:
        return "NCafeLogic.OnGirlThink";
    case NCafeAIType::Boss:
        return "NCafeLogic.OnBossThink";
    case NCafeAIType::Guest:
        return "NCafeLogic.OnGuestThink";
    case NCafeAIType::Pet:
        return "NCafeLogic.OnPetThink";
    case NCafeAIType::PetNew:
        return "NCafeLogic.OnNewPetThink";
    default:
        return {};
    }
}

// A single participant that still waits or performs holds the event open. One launched without any
// performer is complete from the start.
bool IsComplete(const NCafeEvent& ev) {
    return std::ranges::all_of(ev.States, [](const auto& entry) { return entry.second == NCafeEvent::Done; });
}
} // namespace

// The launcher is the first guid, a target any later one, so the same guid can be both. With
// Objects {10, 20, 30} and ToWho 2, 20 and 30 perform and 10 does not; with ToWho 3 all of them
// do.
bool NCafeEvent::IsPerformer(std::uint32_t guid) const {
    const bool isLauncher = !Objects.empty() && Objects.front() == guid;
    const bool isTarget = !Objects.empty() && std::find(Objects.begin() + 1, Objects.end(), guid) != Objects.end();
    return (isLauncher && (ToWho & ByLauncher)) || (isTarget && (ToWho & ByTargets));
}

void NCafeAIController::OnEnter() { OnLeave(); }

// Events are dropped here without onCancel or onFinish, and the busy values of their participants
// stay as they are.
void NCafeAIController::OnLeave() {
    aiQueue.clear();
    ais.clear();
    events.clear();
}

void NCafeAIController::OnLateUpdate() {
    const auto& utils = NCafeManager::Utils;
    // In these modes no event is closed here and nobody thinks; queue and events are kept for
    // later frames.
    if (utils->IsEditorMode() || utils->IsYulanMode()) return;

    // Those whose performers are all gone.
    for (const Event& ev : std::vector(events))
        if (IsComplete(*ev)) Close(ev);

    if (aiQueue.empty()) return;
    // The actor leaves the queue before it thinks, so that Queue can take it in again during its
    // own turn.
    const Actor actor = std::move(aiQueue.front());
    aiQueue.pop_front();
    // DestroyAiObject does not touch the queue, so the actor may have been removed while it
    // waited. This frame's turn then passes unused.
    if (actor && GetObject(actor->Guid)) Think(actor);
}

void NCafeAIController::Think(const Actor& actor) {
    const std::uint32_t guid = actor->Guid;
    if (ThinkFunction(actor->Type()).empty()) return;

    // Events are searched in the order of their launch, so the oldest one comes first. One that
    // the actor is already performing does not count.
    const auto waiting = std::ranges::find_if(events, [&](const Event& ev) {
        const int* state = ev->States.Find(guid);
        return state && *state == NCafeEvent::Waiting;
    });
    const Event ev = waiting == events.end() ? nullptr : *waiting;

    // A script may have destroyed the actor.
    const std::string action = ActionOf(actor, ev);
    // An empty action ends the turn with nothing started, and the actor is not queued again from
    // here.
    if (action.empty() || !GetObject(guid)) return;

    // Props of the previous action go before the new one starts, since its states may attach their
    // own.
    if (const auto character = actor.As<NCafeAiChar>()) character->RemoveAllAttach();
    if (!ev) {
        actor->DoAction(action);
        return;
    }
    // If the event came without an action, the script's choice is stored, and later performers of
    // the same event get it from ActionOf instead of asking their own script.
    ev->Action = action;
    // The handlers may destroy the actor too, so it is tested again before each further step.
    if (ev->onBefore) ev->onBefore(actor);
    if (actor) actor->DoAction(action);
    if (actor && ev->onAfter) ev->onAfter(actor);
}

// More than a lookup: a performer is marked as performing, and its busy value rises by 1 until
// Close or CancelEvent takes that back. The script is asked when there is no event or when the
// event names no action.
std::string NCafeAIController::ActionOf(const Actor& actor, const Event& ev) {
    if (ev && ev->IsPerformer(actor->Guid)) {
        ev->States[actor->Guid] = NCafeEvent::Performing;
        actor->SetBusyValue(actor->BusyValue() + 1);
        actor->EventTime = ServerStatus::Timestamp();
        if (!ev->Action.empty()) return ev->Action;
    } else if (ev) {
        ev->States[actor->Guid] = NCafeEvent::Done;
    }
    return Lua::Call<std::string>(ThinkFunction(actor->Type()), actor);
}

// An actor that is already queued keeps its place, so several requests before its turn still give
// it one turn.
void NCafeAIController::Queue(const Actor& actor) {
    if (actor && std::ranges::find(aiQueue, actor) == aiQueue.end()) aiQueue.push_back(actor);
}

void NCafeAIController::OnDiyEditFinish() {
    // Select hands over a copy, so a script may add or remove actors meanwhile. One that an
    // earlier call has destroyed is skipped by the test inside.
    for (const Actor& actor : Select([](const NCafeAiObject&) { return true; }))
        Log::Guard("NCafeLogic.OnDiyEditFinish", [&] {
            if (actor) Lua::Call("NCafeLogic.OnDiyEditFinish", actor);
        });
}

void NCafeAIController::AddAiObject(const Actor& obj, bool doAi) {
    if (!obj) {
        Logger::Error("错误：AddAiObject对象为空");
        return;
    }
    AddAiObjectNoCall(obj);
    // For an NCafeAiChar this leads through OnActionFinish into the queue; the actor does not
    // think right here but in a later OnLateUpdate.
    if (doAi) obj->AiThink();
    Lua::Call("RandomEvent.DoRandomEvent");
}

void NCafeAIController::AddAiObjectNoCall(const Actor& obj) {
    // A second actor with the same guid replaces the first.
    if (obj) ais.insert_or_assign(obj->Guid, obj);
}

void NCafeAIController::DestroyAiObject(const Actor& obj) {
    // An actor that is not registered, or whose guid now belongs to another one, is left alone.
    // This also makes a second call for the same actor harmless.
    if (!obj || GetObject(obj->Guid) != obj) return;
    const std::uint32_t guid = obj->Guid;

    // Events are cancelled while the actor is still in the map, because ChangeBusy finds
    // participants there. The copy is needed since CancelEvent erases from the list.
    for (const Event& ev : std::vector(events))
        if (ev->States.contains(guid)) CancelEvent(ev);
    NCafeManager::Hud->OnCharacterRemoved(guid);
    NCafeAiObject::RemoveAttach(guid);
    // Once it is erased, a nested call for this actor out of OnObjectDestroy returns at the first
    // check.
    ais.erase(guid);
    if (obj) obj->OnObjectDestroy();
    NCafeManager::Character->DestoryChar(obj.As<NCafeAiChar>());
    Lua::Call("RandomEvent.DoRandomEvent");
}

NCafeAIController::Actor NCafeAIController::GetObject(std::uint32_t guid) const { return ais.Get(guid); }

NCafeAIController::Event NCafeAIController::LaunchEvent(std::uint32_t launcher, std::uint32_t targeter,
                                                        const std::string& action, int toWho) {
    return LaunchEvents(launcher, {targeter}, action, toWho);
}

// Example: launcher 10, target 20, performed by the target. 10 is done at once with its busy value
// raised to 1; 20 waits, and rises to 1 when its turn comes. When 20 finishes, Close lowers both
// to 0.
NCafeAIController::Event NCafeAIController::LaunchEvents(std::uint32_t launcher,
                                                         const std::vector<std::uint32_t>& targeters,
                                                         const std::string& action, int toWho) {
    auto ev = std::make_shared<NCafeEvent>();
    ev->Objects = {launcher};
    ev->Objects.insert(ev->Objects.end(), targeters.begin(), targeters.end());
    ev->Action = action;
    ev->ToWho = toWho;
    // States is keyed by guid, so an actor named twice takes part once.
    for (const std::uint32_t guid : ev->Objects) ev->States[guid] = NCafeEvent::Waiting;
    events.push_back(ev);

    // Who doesn't perform is busy from now on, and done. So is who isn't there.
    for (auto& [guid, state] : ev->States) {
        const Actor actor = GetObject(guid);
        if (actor && ev->IsPerformer(guid)) {
            // A script-chosen action does not raise the busy value by itself. An actor in the
            // middle of one is therefore queued at once, and the event's action may interrupt it.
            if (actor->BusyValue() == 0) Queue(actor); // a busy one comes to it after its present action
            continue;
        }
        state = NCafeEvent::Done;
        if (!actor) continue;
        actor->SetBusyValue(actor->BusyValue() + 1);
        actor->EventTime = ServerStatus::StartTime();
    }
    // Even an event with nobody to perform it stays open here. It is closed in a later
    // OnLateUpdate, which leaves the caller time to set handlers on the record.
    return ev;
}

// A guid without an actor is ignored, so events may outlast their participants.
void NCafeAIController::ChangeBusy(std::uint32_t guid, int change) {
    if (const Actor actor = GetObject(guid)) actor->SetBusyValue(actor->BusyValue() + change);
}

// Does nothing for an event that has already been closed or cancelled, so busy values are not
// lowered twice. By now the participants have been counted, non-performers at the launch and
// performers in ActionOf. onFinish comes last and sees the lowered values.
void NCafeAIController::Close(const Event& ev) {
    if (std::erase(events, ev) == 0) return;
    for (const auto& [guid, state] : ev->States) ChangeBusy(guid, -1);
    if (ev->onFinish) ev->onFinish();
}

void NCafeAIController::CancelEvent(const Event& ev) {
    if (std::ranges::find(events, ev) == events.end()) return;
    if (ev->onCancel) ev->onCancel();
    if (std::erase(events, ev) == 0) return; // the handler has cancelled it, too
    // Waiting performers were not counted yet, so lowering them would take away a busy value that
    // belongs to another event. Those who perform go on with their action; just the count is taken
    // back.
    for (const auto& [guid, state] : ev->States)
        if (state != NCafeEvent::Waiting) ChangeBusy(guid, -1);
}

void NCafeAIController::CancelEvent(const Actor& obj, const std::string& action) {
    if (!obj) return;
    const auto isConcerned = [&](const Event& ev) {
        // Only the launcher and the first target are compared. With Objects {10, 20, 30}, a call
        // for 30 cancels nothing.
        const auto firstTwo = std::min<std::size_t>(ev->Objects.size(), 2);
        return ev->Action == action &&
               std::ranges::count(ev->Objects.begin(), ev->Objects.begin() + firstTwo, obj->Guid);
    };
    // The matches are collected first because cancelling changes the list. One that a handler has
    // removed meanwhile is skipped by CancelEvent.
    std::vector<Event> concerned;
    std::ranges::copy_if(events, std::back_inserter(concerned), isConcerned);
    for (const Event& ev : concerned) CancelEvent(ev);
}

// Also the way into the queue for an actor without an event, such as one just added. The event is
// settled first, so its handlers run before the actor waits for its next turn.
void NCafeAIController::OnActionFinish(const Actor& obj) {
    if (!obj) return;
    Log::Guard("NCafeAIController.OnActionFinish", [&] {
        for (const Event& ev : events) {
            int* state = ev->States.Find(obj->Guid);
            if (!state || *state != NCafeEvent::Performing) continue;
            *state = NCafeEvent::Done;
            // Close erases the entry that ev refers to, so an own pointer keeps the event alive.
            // The loop must end afterwards, as its iterators are no longer valid.
            const Event own = ev;
            if (IsComplete(*own)) Close(own);
            break;
        }
    });
    Queue(obj);
}

int NCafeAIController::InteractEventCount(std::uint32_t Guid) const {
    return static_cast<int>(std::ranges::count_if(events, [&](const Event& ev) {
        const int* state = ev->States.Find(Guid);
        return state && *state == NCafeEvent::Waiting;
    }));
}

// Returns a copy in the map's order, without null entries, so callers may change the map while
// they go through the result.
template <class Test>
NCafeAIController::Actors NCafeAIController::Select(Test test) const {
    Actors selected;
    for (const auto& [guid, actor] : ais)
        if (actor && test(*actor)) selected.push_back(actor);
    return selected;
}

bool NCafeAIController::IsFree(const NCafeAiObject& actor) const {
    const auto* girl = dynamic_cast<const NCafeGirl*>(&actor);
    return !girl || !NCafeManager::Utils->IsGirlTraining(girl->OwnerId(), girl->Id);
}

NCafeAIController::Actors NCafeAIController::GetAICharacters(NCafeAreaType area, NCafeAIType type) const {
    return Select([&](const NCafeAiObject& actor) { return actor.Type() == type && actor.RealArea() == area; });
}

NCafeAIController::Actors NCafeAIController::GetUnBusyCharacters(NCafeAreaType area, NCafeAIType type) const {
    return Select([&](const NCafeAiObject& actor) {
        return actor.Type() == type && actor.RealArea() == area && actor.BusyValue() == 0 && IsFree(actor);
    });
}

NCafeAIController::Actor NCafeAIController::GetUnBusyCharacter(NCafeAreaType area, NCafeAIType type,
                                                               std::uint32_t self) const {
    // Takes busy actors too if nobody is idle: among busy values 2, 1 and 1, one of the two with 1
    // is drawn. GetUnBusyCharacters, by contrast, insists on 0.
    Actors candidates = GetAICharacters(area, type);
    std::erase_if(candidates, [&](const Actor& actor) { return actor->Guid == self || !IsFree(*actor); });
    if (candidates.empty()) return {};

    const auto busyValue = [](const Actor& actor) { return actor->BusyValue(); };
    const int least = busyValue(*std::ranges::min_element(candidates, {}, busyValue));
    std::erase_if(candidates, [&](const Actor& actor) { return busyValue(actor) != least; });
    return candidates[Random::Int(0, static_cast<int>(candidates.size()))];
}

// Gives the girls' Ids, not their guids, and goes by Area where the other queries use RealArea.
std::vector<int> NCafeAIController::GetCafeGirl() const {
    std::vector<int> ids;
    for (const auto& [guid, actor] : ais)
        if (actor && actor->Type() == NCafeAIType::CafeGirl && actor->Area() == NCafeAreaType::Cafe)
            ids.push_back(actor->Id);
    return ids;
}

std::uint64_t NCafeAIController::GetAllAvgEatTime() const {
    const std::uint64_t now = ServerStatus::Timestamp();
    std::uint64_t sum = 0;
    std::uint64_t eating = 0;
    for (const auto& [guid, actor] : ais) {
        const auto guest = actor.As<NCafeGuest>();
        // Guests who have finished must be skipped before the subtraction, which would wrap around
        // in unsigned numbers. At time 100, ends of 130, 150 and 90 give (30 + 50) / 2 = 40.
        if (!guest || guest->EatEndTime() <= now) continue;
        sum += guest->EatEndTime() - now;
        ++eating;
    }
    return eating == 0 ? 0 : sum / eating;
}

// Asks the character controller instead of the actor map; -1 means that there is no such girl.
int NCafeAIController::GetGirlBusyValue(int GirlID) const {
    if (const auto girl = NCafeManager::Character->GetGirl(NCafeManager::Data->CafeRoleId(), GirlID))
        return girl->BusyValue();
    Logger::Error("无 此妹子");
    return -1;
}
} // namespace Game
