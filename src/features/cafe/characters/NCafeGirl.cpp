/*
 * Runs a girl's body in the cafe: which model she shows, where she may stand and how her animators
 * are driven. InitGirl fixes her identity and builds the model, and RefreshGirl uses that Id when
 * it readies her for an area and hands her to the scripts and the AI. RefreshModel serves both the
 * first build and later changes of training, and gives back darts and furniture before a new body
 * is built. In each frame she is pinned to BindTrans if it is set, her collider follows her skin,
 * and the end of a requested animation is watched for.
 */
#include "features/cafe/characters/NCafeGirl.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/io/Settings.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/ai/NCafeGuest.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/train/TrainControllers.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/ui/widgets/followers/Followers.h"

using namespace Engine;

namespace Game {
using Manager = NCafeManager;

template <class Reader>
void NCafeGirl::DescribeMembers(Reader& d) {
    using Name = const std::string&;
    using Girl = NCafeGirl;
    MEMBERS(NCafeGirl, TrainInfo, gs, ItemEventGuid, BindTrans, IsStateControling, talkWaitTime, ControlInAreaType)
    d.Property("OwnerId", &Girl::OwnerId);
    d.Property("ModelId", &Girl::ModelId);
    MEMBERS(NCafeGirl, InitGirl, RefreshGirl, RefreshModel, SetNavmeshWalkArea, RandomWalkPoint, RandomCleanWallPoint,
            IsGirlPos, RandomSeatTrans, UpdateTrainInfo, GetTrainItem, GetTrainController, TryGetJipp,
            GetTrainStartPoint, DartsInit, DartsThrow, DartsTake, StopInteractiveItem, SetAnimVigor, PlayAnimator,
            GetGirlMove)
    d.Member("ChangeAnimatorCondition", Overload<void(Name, bool)>(&Girl::ChangeAnimatorCondition));
    d.Member("ChangeAnimatorCondition", Overload<void(Name, int)>(&Girl::ChangeAnimatorCondition));
    d.Member("ChangeAnimatorCondition", Overload<void(Name, float)>(&Girl::ChangeAnimatorCondition));
    d.Member("ChangeAnimatorCondition", Overload<void(Name)>(&Girl::ChangeAnimatorCondition));
}

REGISTER(NCafeGirl)

namespace {
constexpr int Draws = 10; // of a free place, before she gives up
} // namespace

void NCafeGirl::InitGirl(int id, std::uint64_t newOwnerId, int newModelId) {
    Guid = Manager::Data->AllocGUID();
    Id = id;
    ownerId = newOwnerId;
    modelId = newModelId;
    // No training model has the number -1, so a number left from an earlier call can't make
    // RefreshModel skip the build. Id, ownerId and modelId have to be set by now as well, because
    // RefreshModel reads all three.
    lastTrainModel = -1;
    RefreshModel();
}

void NCafeGirl::RefreshGirl(NCafeAreaType type) {
    constexpr int HasEntered = 2;
    constexpr float VigorDelay = 1; // seconds
    InitFSM();
    SetRealArea(type);
    SetAnim(Object()->Get<Animator>());
    SetNavmeshWalkArea();
    // In the player's own cafe her entry is noted under a key of her own: girl 12 writes 2 to
    // "IsFirstEnterRest12". In another cafe nothing is stored, and her vigor is set to 1 a second
    // later instead.
    if (Manager::Data->IsInSelfCafe())
        Settings::SetInt("IsFirstEnterRest" + std::to_string(Id), HasEntered);
    else
        Timer::Add(VigorDelay, {this, [this] { SetAnimVigor(1); }});

    Lua::Call("NCafeLogic.OnGirlLoaded", Ref(this));
    Manager::Ai->AddAiObject(this, /*doAi=*/false);
}

// Without training the model is rebuilt on every call. With training it is rebuilt only when the
// model's number changes, so an update of the times alone leaves her body, darts and furniture as
// they are.
void NCafeGirl::RefreshModel() {
    using enum NCafePlayerModel::ModelMode;
    const auto& data = Manager::Data;
    const bool isTraining = Manager::Utils->IsGirlTraining(data->CafeRoleId(), Id);
    if (!isTraining) {
        // Model 0 means the current outfit. In another player's cafe, a girl who isn't the
        // player's own and has model 0 is built as Default, which Init looks up as suit -1;
        // otherwise None passes modelId through.
        const bool isOther = !data->IsInSelfCafe() && modelId == 0 && ownerId != data->RoleId();
        // A dart in her hand hangs below a bone of the old body, so it has to go back to the pool
        // before Init replaces that body.
        OnObjectDestroy();
        model.Init(Object(), Id, modelId, isOther ? Default : None);
        return;
    }

    // TrainingModel reads TrainInfo without checking it, so this test has to come first. Missing
    // information and a failed lookup both end as -1, and she keeps the model she has.
    const int training = TrainInfo ? TrainingModel() : -1;
    if (training < 0 || training == lastTrainModel) return;
    lastTrainModel = training;
    OnObjectDestroy();
    if (const auto animator = model.Init(Object(), Id, training, Train)) animator->Rebind();
}

void NCafeGirl::SetNavmeshWalkArea() {
    const auto agent = Object()->Get<NavigationAgent>();
    if (!agent) return;
    const bool isDormOpen = Manager::Data->IsDormOpen();
    for (const char* area : {"Walkable", "Cafe", "Rest"}) Manager::Utils->AllowAreaMask(agent, area, true);
    // Just one of the two dorm areas is open to her. The choice is made at the time of the call,
    // so a change of IsDormOpen reaches her agent only when this runs again.
    Manager::Utils->AllowAreaMask(agent, "NewDorm", isDormOpen);
    Manager::Utils->AllowAreaMask(agent, "OldDorm", !isDormOpen);
}

bool NCafeGirl::IsGirlPos(Vec3 pos) const {
    constexpr float Room = 0.5f; // metres
    bool isTaken = false;
    Manager::Character->ForeachGirl([&](const Ref<NCafeGirl>& girl) {
        // Both ends of a girl's walk count, so two girls don't choose the same goal while it still
        // looks empty. No exception is made for the girl who asks. A distance of exactly 0.5 is
        // still free.
        if (Distance(girl->MovePos, pos) < Room || Distance(girl->Object()->Position(), pos) < Room) isTaken = true;
    });
    return isTaken;
}

Vec3 NCafeGirl::RandomWalkPoint() const {
    const auto& path = Manager::Path;
    // The number of draws is bounded, so a crowded area can't hold up the frame; after ten
    // refusals she gets her own position.
    for (int draw = 0; draw < Draws; ++draw) {
        const Vec3 point = path->GridPos2WorldPos(Area(), path->RandomWalkableGrid(Guid, Area()));
        if (!IsGirlPos(point)) return point;
    }
    return Object()->Position();
}

Vec3 NCafeGirl::RandomCleanWallPoint() {
    constexpr float Room = 0.4f; // metres
    const auto& path = Manager::Path;
    Vec3 point;
    for (int draw = 0; draw < Draws; ++draw) {
        point = path->GridPos2WorldPos(Area(), path->RandomWallableGrid(Area(), CleanWallIndex));
        // A point must pass both tests: no "EditObstacle" collider within 0.4 metres, and no girl
        // by the wider measure of IsGirlPos.
        if (!Manager::Utils->GetAroundHaveCollider(point, "EditObstacle", Room) && !IsGirlPos(point)) break;
    }
    return point;
}

// Nothing is drawn at random here. Each "girl_" point of the seat is rated by its path cost from
// the coffee machine, not from where she stands now.
void NCafeGirl::RandomSeatTrans(const SeatPtr& seat, Vec3& pos, Rotation& qua) const {
    pos = {};
    qua = {};
    if (!seat) return;
    const auto& utils = Manager::Utils;
    const Vec3 machine = utils->MakeCoffeePos();

    Node nearest;
    int least = 0;
    for (const std::string& name : utils->GetSeatPoints(seat, "girl_")) {
        const Node point = utils->GetItemPoint(utils->GetSeatItem(seat), name);
        const int cost = point ? Manager::Path->NavCalcPathCost(machine, point->Position()) : 0;
        // A cost of 0 or less means that there is no point or no path. Costs of 0, 7, 5 and 5 skip
        // the first, take the 7, replace it by the 5, and end with the last 5, since equal costs
        // replace too.
        if (cost <= 0 || (nearest && cost > least)) continue;
        nearest = point;
        least = cost;
    }
    if (!nearest) {
        Logger::Error("NCafe：girl cannot find path to seat");
        return;
    }
    pos = Manager::Path->WorldPos2NearestWorldPos(Area(), nearest->Position());
    qua = nearest->Rotation();
}

void NCafeGirl::SetSetPos(const Node& node) {
    NCafeAiChar::SetSetPos(node);
    // Only a node with a BindTransform holds her in place from frame to frame. Any other node
    // clears the binding, or Frame would go on pulling her back to the former one.
    BindTrans = node && node->Get<BindTransform>() ? node : Node();
}

NCafeGirl::Node NCafeGirl::GetDropTransform() { return gs ? gs->GetSeatDropPoint() : Node(); }

void NCafeGirl::StopInteractiveItem() {
    const auto item = ItemEventGuid == 0 ? nullptr : Manager::Data->GetItem(ItemEventGuid);
    // This check has to precede the use of item->Pool->Obj below; it also receives the null of a
    // girl who uses nothing.
    if (!Manager::Utils->IsInSceneAndActive(item)) return;
    for (const auto& animator : item->Pool->Obj->AllBelow<Animator>()) animator->Rebind();
}

NCafeGirl::AnimatorList NCafeGirl::Animators() const {
    return {Anim(), model.GetHeadAnimator(), model.GetCloakAnimator()};
}

void NCafeGirl::BackToIdle() {
    AnimatorDo([](Animator& animator) {
        // Both spellings are asked for, so that a controller that knows its idle state by either
        // one is covered.
        animator.Play("Stand");
        animator.Play("stand");
    });
}

void NCafeGirl::SetAnimVigor(float v) {
    AnimatorDo([v](Animator& animator) {
        animator.SetWarnings(false);
        animator.SetFloat("Vigor", v);
    });
}

// This only starts the state and notes what to wait for; WatchAnimation makes the call back.
// Clearing the flag keeps a state seen for an earlier request from counting for this one.
void NCafeGirl::PlayAnimator(const std::string& name, const Done& finished) {
    targetAnimName = name;
    isTargetAnimPlaying = false;
    onFinished = finished;
    if (Anim()) Anim()->Play(name);
}

// These four reach the body's animator only, and do nothing while there is none.
void NCafeGirl::ChangeAnimatorCondition(const std::string& Condition, bool value) {
    if (Anim()) Anim()->SetBool(Condition, value);
}

void NCafeGirl::ChangeAnimatorCondition(const std::string& Condition, float value) {
    if (Anim()) Anim()->SetFloat(Condition, value);
}

void NCafeGirl::ChangeAnimatorCondition(const std::string& Condition, int value) {
    if (Anim()) Anim()->SetInt(Condition, value);
}

void NCafeGirl::ChangeAnimatorCondition(const std::string& Condition) {
    if (Anim()) Anim()->SetTrigger(Condition);
}

float NCafeGirl::GetGirlMove() const { return Anim() ? Anim()->Float("Speed") : 0; }

// RefreshModel calls this before a rebuild too, so it may only give back what she has borrowed and
// must leave her usable.
void NCafeGirl::OnObjectDestroy() {
    DartsTake();
    StopInteractiveItem();
}

void NCafeGirl::Frame() {
    if (BindTrans) Object()->SetPosition(BindTrans->Position());
    FitCollider();
    WatchAnimation();
}

void NCafeGirl::FitCollider() const {
    const auto skin = Object()->Get<SkinnedMeshRenderer>();
    const auto collider = Object()->Get<CapsuleCollider>();
    if (!skin || !collider) return;
    const Box bounds = skin->Bounds();
    const Vec3 half = bounds.size / 2;
    Vec3 center = Object()->ToLocal(bounds.center);
    // The middle follows the skin sideways, while the collider keeps its own height.
    center.y = collider->Center().y;
    collider->SetCenter(center);
    collider->SetRadius(half.x * half.x + half.z * half.z);
}

void NCafeGirl::WatchAnimation() {
    if (!onFinished || !Anim()) return;
    if (Anim()->Current().Is(targetAnimName)) {
        // Leaving counts only after the state has been seen once, because the animator may still
        // be in the former state just after Play.
        isTargetAnimPlaying = true;
    } else if (isTargetAnimPlaying) {
        isTargetAnimPlaying = false;
        // The field is emptied before the call, so a callback that starts another PlayAnimator
        // doesn't lose the new callback it sets.
        std::exchange(onFinished, {})();
    }
}
} // namespace Game
