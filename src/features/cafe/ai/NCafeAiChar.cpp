/*
 * Connects an actor's body to the think loop and keeps what its states need. DoAction passes the
 * chosen action to the state machine as an event, and AiThink reports its end to the AI
 * controller, which queues the actor for another turn. In between, the states read the target
 * points stored here, while the prop methods work on one shared set of attachments. SetUp has to
 * come before the actor is registered, since it allots the guid that serves as its key.
 */
#include "features/cafe/ai/NCafeAiChar.h"
#include "core/Logger.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
// Scripts see some methods under other names: SendFsmEvent and SendSelfEvent both lead to
// SendEvent, and AnimatorDo to the private AnimatorDoFromScript.
template <class Reader>
void NCafeAiChar::DescribeMembers(Reader& d) {
    using Char = NCafeAiChar;
    using Turn = const Rotation&;
    MEMBERS(NCafeAiChar, Speed, LastState, Action, curMsgData, WaitTarget, EventPointName, InteractionEventName,
            MovePos, MoveQua, BeelinePos, BeelineQua, SetPos, SetQua, EventPos)
    d.Property("State", &Char::State, &Char::SetState);
    d.Property("Anim", &Char::Anim, &Char::SetAnim);
    d.Property("EventHandler", &Char::EventHandler, &Char::SetEventHandler);
    // Without a setter, so scripts can read the state machine but not replace it.
    d.Property("baseFSM", &Char::Machine);
    d.Property("CleanWallIndex", &Char::GetCleanWallIndex, &Char::SetCleanWallIndex);

    MEMBERS(NCafeAiChar, SendEvent, InitFSM, Init, ToggleEventHandler, BackToIdle, DiyFinishUpdatePos, GetDropTransform,
            IsBreakable, NotifyMsg, SetBreakSetPos, SetEventPos, GetCleanWallIndex, SetCleanWallIndex, AttachItems,
            ChangeAttachSocket, ChangeAttachSocket1, DropItem2Table, PickCoffeeCup, PickCoffeeCup1, RemoveAttachs,
            HideAttach, HideAttachs, GetAttch, RemoveAllAttach, AttachItemPlayAnim)
    d.Member("SendFsmEvent", &Char::SendEvent);
    d.Member("SendSelfEvent", &Char::SendEvent);
    d.Member("AttachItem", &Char::AttachItem);
    d.Member("RemoveAttach", &Char::RemoveAttach);
    // The default lets scripts leave out the rotation.
    d.Member("SetMovePos", Overload<void(Vec3, Turn)>(&Char::SetMovePos), Defaults(Rotation()));
    d.Member("SetMovePos", Overload<void(const Node&)>(&Char::SetMovePos));
    d.Member("SetBeelinePos", Overload<void(Vec3, Turn)>(&Char::SetBeelinePos), Defaults(Rotation()));
    d.Member("SetBeelinePos", Overload<void(const Node&)>(&Char::SetBeelinePos));
    d.Member("SetSetPos", Overload<void(Vec3, Turn)>(&Char::SetSetPos), Defaults(Rotation()));
    d.Member("SetSetPos", Overload<void(const Node&)>(&Char::SetSetPos));
    d.Member("AnimatorDo", &Char::AnimatorDoFromScript);
}

REGISTER(NCafePlace, NCafeAiChar)

namespace {
// Calls a function with each of the parts behind the first one, which is handed over, too.
void ForEachName(const std::string& data, const auto& function) {
    const auto parts = Text::Split(data, ",");
    // Starts at 1 because part 0 is the shared socket: "hand,cup,plate" gives the calls (hand,
    // cup) and (hand, plate). With a single part nothing is called.
    for (std::size_t i = 1; i < parts.size(); ++i) function(parts[0], parts[i]);
}
} // namespace

// Needs the scene object to exist, as the state machine and the animator are both looked up on it.
void NCafeAiChar::SetUp() {
    InitFSM();
    Guid = NCafeManager::Data->AllocGUID();
    SetAnim(Object()->Below<Animator>());
}

void NCafeAiChar::DoAction(const std::string& action) {
    LeaveFurniture(); // the new action may have interrupted the one that would have done it
    // Stored before the event is sent, so that the states it starts can already read it.
    Action = action;
    SendEvent(action);
}

// Counts as the end of the current action, whether it ran to its end or was broken off. Before the
// manager is initialised nothing is reported, and the actor is not queued.
void NCafeAiChar::AiThink() {
    curMsgData = nullptr;
    if (NCafeManager::Inited()) NCafeManager::Ai->OnActionFinish(this);
}

void NCafeAiChar::SendEvent(const std::string& name) {
    // Without a state machine the event is dropped silently, so InitFSM has to come first.
    if (baseFSM) baseFSM->Send(name);
}

void NCafeAiChar::LeaveFurniture() {
    // The stored parent is emptied as it is taken, so a second call does nothing and cannot undo a
    // later change of parent.
    if (const Node parent = std::exchange(currParent, {})) Object()->SetParent(parent);
}

void NCafeAiChar::InitFSM() { baseFSM = Object()->Get<StateMachine>(); }

void NCafeAiChar::Init() { NCafeManager::Utils->AddNavMeshAgent(Object()); }

void NCafeAiChar::SetAnim(const AnimatorRef& value) {
    anim = value;
    if (anim) anim->SetWarnings(false);
}

// Adapts a script's function, which takes a reference object, to AnimatorDo. It is called once for
// each animator that exists, and not at all if the script passes none.
void NCafeAiChar::AnimatorDoFromScript(const Callback<void(AnimatorRef)>& change) const {
    if (change) AnimatorDo([&](Animator& animator) { change(&animator); });
}

Ref<AnimatorEventHandler> NCafeAiChar::EventHandler() {
    // Looked up at the first use and then kept. While none is found, or after it has been set to
    // null, the next call searches again.
    if (!eventHandler) eventHandler = Object()->Below<AnimatorEventHandler>();
    return eventHandler;
}

void NCafeAiChar::SetEventHandler(const Ref<AnimatorEventHandler>& value) { eventHandler = value; }

void NCafeAiChar::ToggleEventHandler(bool isEnable) {
    if (const auto handler = EventHandler()) handler->SetIsEnable(isEnable);
}

// The message itself is not read. A breakable actor ends its action as if it were finished, so an
// event that it was performing counts as done for it.
void NCafeAiChar::NotifyMsg(const std::shared_ptr<NCafeMsgData>&) {
    if (IsBreakable()) AiThink();
}

// Just notes the target; the actor moves when an action uses it. An empty rotation replaces an
// earlier one.
void NCafeAiChar::SetMovePos(Vec3 position, const Rotation& rotation) {
    MovePos = position;
    MoveQua = rotation;
}

void NCafeAiChar::SetBeelinePos(Vec3 position, const Rotation& rotation) {
    BeelinePos = position;
    BeelineQua = rotation;
}

void NCafeAiChar::SetSetPos(Vec3 position, const Rotation& rotation) {
    SetPos = position;
    SetQua = rotation;
}

void NCafeAiChar::SetMovePos(const Node& node) {
    // Position and rotation are copied now, so later movement of the node has no effect. A null
    // node leaves the previous target in place.
    if (node) SetMovePos(node->Position(), node->Rotation());
}

void NCafeAiChar::SetBeelinePos(const Node& node) {
    if (node) SetBeelinePos(node->Position(), node->Rotation());
}

void NCafeAiChar::SetSetPos(const Node& node) {
    if (node) SetSetPos(node->Position(), node->Rotation());
}

void NCafeAiChar::SetBreakSetPos(const Node& node) {
    if (!node) return;
    Object()->SetPosition(node->Position());
    Object()->SetRotation(node->Rotation());
}

// Replaces the earlier points. Null nodes are left out and later ones move up: {A, null, B} gives
// two points, with B at index 1.
void NCafeAiChar::SetEventPos(const std::vector<Node>& nodes) {
    EventPos.clear();
    for (const Node& node : nodes)
        if (node) EventPos.push_back({node->Position(), node->Rotation()});
}

// A newly attached prop brings its own meshes, which must be shown or hidden like the rest of the
// character.
void NCafeAiChar::UpdateVisibility() {
    Utils::ChangeAllMeshVisibility(Object(), NCafeManager::Character->IsShow(this));
}

void NCafeAiChar::AttachItem(const std::string& socket, const std::string& name) {
    if (attachs.Attach(Object(), socket, name)) UpdateVisibility();
}

void NCafeAiChar::AttachItems(const std::string& data) {
    if (attachs.AttachAll(Object(), data)) UpdateVisibility();
}

void NCafeAiChar::ChangeAttachSocket(const std::string& data) {
    ForEachName(data, [this](const auto& socket, const auto& name) { ChangeAttachSocket1(socket, name); });
}

void NCafeAiChar::DropItem2Table(const std::string& name) {
    const Node place = GetDropTransform();
    // The prop is released only if there is a place for it; otherwise the actor goes on carrying
    // it.
    const Node object = place ? attachs.Release(name) : Node();
    if (!object) return;
    object->SetParent(place, Keep::Local);
    // Puts the prop exactly onto the place, whatever offset it had in the hand.
    object->SetLocalPosition({});
    object->SetLocalRotation(Engine::Rotation::Identity);
}

void NCafeAiChar::PickCoffeeCup(const std::string& data) {
    ForEachName(data, [this](const auto& socket, const auto& name) { PickCoffeeCup1(socket, name); });
}

// Without a place nothing happens. An empty place yields a new prop in the socket; otherwise the
// first thing lying there is taken over under the given name, whatever it is, and moved to the
// socket.
void NCafeAiChar::PickCoffeeCup1(const std::string& socket, const std::string& name) {
    const Node place = GetDropTransform();
    if (!place) return;
    if (place->ChildCount() == 0) {
        AttachItem(socket, name);
        return;
    }
    attachs.Adopt(name, place->Child(0));
    ChangeAttachSocket1(socket, name);
}

NCafeAiChar::Node NCafeAiChar::GetAttch(const std::string& name) const {
    const Node object = attachs.Find(name);
    if (!object) Logger::Error("获得附加物出错{0}", name);
    return object;
}

// Think calls this before it starts an action, so props do not last from one turn to the next, and
// what stands at a guest's place goes as well.
void NCafeAiChar::RemoveAllAttach() {
    if (Type() == NCafeAIType::Guest) { // what he has eaten from is cleared away, too
        if (const Node place = GetDropTransform())
            for (const Node& thing : place->Children()) Scene::Destroy(thing);
    }
    attachs.Clear();
}

void NCafeAiChar::AttachItemPlayAnim(const std::string& data) {
    const auto parts = Text::Split(data, ",");
    // "cup,open" plays "open" on the prop "cup". Further parts are ignored, and a missing prop is
    // passed over without the error that GetAttch logs.
    const Node object = parts.size() >= 2 ? attachs.Find(parts[0]) : Node();
    if (!object) return;
    if (const auto animator = object->Below<Animator>()) animator->Play(parts[1]);
}
} // namespace Game
