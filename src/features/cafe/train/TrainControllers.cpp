/*
 * Runs the outdoor training props and the ball game. The simple controller plays or resets the
 * animator of a girl's prop, while the ball game keeps a list of up to three girl ids whose index
 * is the girl's place. When a girl joins or leaves, the list changes first, then the counters are
 * reset and the game is set up anew, which puts opponents and girls on their points. Rounds then
 * run on that list: a draw is stored by place and read back later, and two girls who play each
 * other share one draw.
 */
#include "features/cafe/train/TrainControllers.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "game/assets/Assets.h"
#include "game/assets/Pool.h"

REGISTER(Game::TrainBaseController, Game::TrainRelativeController, Game::TrainJiPPController)

namespace Game {
using Engine::Text::Format;

namespace {
constexpr const char* StartTrainEvent = "StartTrain5"; // takes a girl to her place
constexpr const char* TrainEvent = "Train5";           // she plays
constexpr const char* Opponent = "PoolgameMon";
constexpr std::uint32_t BallGame = 1000; // the view outside that has it
} // namespace

Engine::Ref<Engine::SceneObject> TrainBaseController::GetRelativeObj(int index) const {
    // A place digit of 0 arrives here as -1 and is refused like one past the end. An empty slot in
    // the list is treated the same way: logged, then null.
    const bool isThere = index >= 0 && index < static_cast<int>(RelativeObjs.size());
    if (isThere && RelativeObjs[index]) return RelativeObjs[index];
    Logger::Error("少女特训位置未配置联动的物件, Pos={0}", index);
    return nullptr;
}

void TrainRelativeController::StartTrain(const GirlPtr& girl, const std::string& animName) {
    if (!girl || !girl->TrainInfo) return;
    // The last digit is the place, counted from 1: Pos 23 is place 3 and so index 2.
    const ObjectPtr prop = GetRelativeObj(girl->TrainInfo->Pos % 10 - 1);
    if (const auto animator = prop ? prop->Get<Engine::Animator>() : nullptr) animator->Play(animName, 0, 0);
}

void TrainRelativeController::EndTrain(const GirlPtr& girl) {
    if (!girl || !girl->TrainInfo) return;
    const ObjectPtr prop = GetRelativeObj(girl->TrainInfo->Pos % 10 - 1);
    // Rebind puts the animated values back to their defaults, so the prop doesn't stay in the pose
    // it had when she left.
    if (const auto animator = prop ? prop->Get<Engine::Animator>() : nullptr) animator->Rebind();
}

void TrainJiPPController::Created() {
    // The children are numbered from 1 and the arrays from 0, so "girl_1" becomes girlPos[0]. This
    // has to run before anyone is placed.
    for (int i = 0; i < 3; ++i) girlPos[i] = Object()->Child(Format("girl_{0}", i + 1));
    for (int i = 0; i < 2; ++i) monPos[i] = Object()->Child(Format("Mon_{0}", i + 1));
}

void TrainJiPPController::Enabled() {
    ListChanged();
    StartTrain(0);
}

void TrainJiPPController::Disabled() {
    // The opponents go back to the pool, and with the list emptied the next Enabled starts with no
    // girls and both opponents.
    Free(jiwa1);
    Free(jiwa2);
    girlList.clear();
}

void TrainJiPPController::ListChanged() {
    // Both values refer to a pair of girls, and a pair doesn't outlast a change of the list.
    lastResetPairGirlId = -1;
    startNewRoundPairCount = 0;
}

void TrainJiPPController::Place(ObjectPtr& opponent, int number) {
    // An opponent that is already there is used again and only put back on its point, so repeated
    // calls don't take more from the pool. The number is 1 or 2.
    if (!opponent) opponent = LoadObj(Opponent);
    if (!opponent) return;
    SetPosRotate(opponent, monPos[number - 1]);
    JiWaPlayIdle(opponent);
}

void TrainJiPPController::Free(ObjectPtr& opponent) {
    if (opponent) FreeObj(Opponent, opponent);
    opponent = nullptr;
}

// The second opponent is needed for any number of girls, as the middle place plays it. The first
// one stands in until a third girl comes to play the girl at place 0. If the second can't be
// loaded, nothing else is touched.
void TrainJiPPController::StartTrain(int num) {
    Place(jiwa2, 2);
    if (!jiwa2) return;
    if (num == MaxGirls)
        Free(jiwa1);
    else
        Place(jiwa1, 1);
    for (std::size_t i = 0; i < girlList.size(); ++i)
        ResetGirlState(static_cast<int>(i), StartTrainEvent, /*recordId=*/false);
}

void TrainJiPPController::ResetGirlState(int index, const std::string& action, bool recordId) {
    if (index < 0 || index >= static_cast<int>(girlList.size())) return;
    const auto girl = NCafeManager::Character->GetGirl(NCafeManager::Data->RoleId(), girlList[index]);
    if (!girl) return;
    // Noted before the action starts, so that a call the action may set off already finds the id.
    if (recordId) lastResetPairGirlId = girl->Id;
    girl->SetSetPos(girlPos[index]);
    girl->DoAction(action);
}

bool TrainJiPPController::TrainsHere(const GirlPtr& girl) const {
    // Positions 10 to 19 belong to item 1, this game. The view outside must show it too, otherwise
    // the girl neither joins nor leaves the list.
    if (!girl || !girl->TrainInfo || girl->TrainInfo->Pos / 10 != 1) return false;
    const auto view = NCafeManager::Data->GetOutDoorItem();
    return view && view->Id() == BallGame;
}

void TrainJiPPController::AddGirls(const GirlPtr& girl) {
    if (!girl) return;
    // Looks her up before adding, so no id is listed twice. A girl who is already in and playing
    // asks for her partner's next match instead.
    if (PlaceOf(girl)) {
        if (girl->Action == TrainEvent) ResetPairGirlState(girl);
        return;
    }
    if (!TrainsHere(girl) || girlList.size() >= MaxGirls) return;
    girlList.push_back(girl->Id);
    ListChanged();
    StartTrain(static_cast<int>(girlList.size()));
}

void TrainJiPPController::EndTrain(const GirlPtr& girl) {
    if (!TrainsHere(girl)) return;
    // Those behind her move up: if the first of A, B, C leaves, B gets place 0 and C place 1. That
    // is why the remaining girls are all sent to their places again.
    std::erase(girlList, girl->Id);
    ListChanged();
    StartTrain(static_cast<int>(girlList.size()));
}

void TrainJiPPController::ResetPairGirlState(const GirlPtr& girl) {
    // Keeps two partners from restarting each other without end. When A at place 0 comes here, C
    // at place 2 is restarted and her id noted; when C then comes, the ids match and she returns.
    // The exchange clears the note, so it counts once.
    const int justReset = std::exchange(lastResetPairGirlId, -1);
    if (!girl || justReset == girl->Id || girlList.size() < MaxGirls) return;
    const int place = GetGirlPos(girl);
    // Place 0 leads to 2 and 2 to 0; the girl in the middle plays an opponent and has no partner
    // to restart.
    if (place != 1) ResetGirlState(2 - place, TrainEvent, /*recordId=*/true);
}

std::optional<int> TrainJiPPController::PlaceOf(const GirlPtr& girl) const {
    const auto found = girl ? std::ranges::find(girlList, girl->Id) : girlList.end();
    if (found == girlList.end()) return std::nullopt;
    return static_cast<int>(found - girlList.begin());
}

int TrainJiPPController::GetGirlPos(const GirlPtr& girl) const {
    const auto place = PlaceOf(girl);
    if (!place) Logger::Info("Girl is not in List");
    // The fallback 0 is a valid index, so GetGirlPosTran gives the first point for a girl who
    // isn't listed.
    return place.value_or(0);
}

Engine::Ref<Engine::SceneObject> TrainJiPPController::GetGirlPosTran(const GirlPtr& girl) const {
    return girlPos[GetGirlPos(girl)];
}

Engine::Ref<Engine::SceneObject> TrainJiPPController::GetPairJiWa(const GirlPtr& girl) const {
    const int place = GetGirlPos(girl);
    if (place == 1) return jiwa2;
    // With three girls, places 0 and 2 get null, as they play each other.
    return place == 0 && girlList.size() < MaxGirls ? jiwa1 : nullptr;
}

void TrainJiPPController::NewRound(const GirlPtr& girl) {
    const auto place = PlaceOf(girl);
    if (!place) {
        Logger::Error("Girl Try Get Winner ,But Not the Right Position");
        return;
    }
    const bool isPaired = *place != 1 && girlList.size() == MaxGirls;
    // The first of the pair raises the count to 1 and draws for both; the second raises it to 2,
    // resets it and keeps that draw. Drawing again would change a result her partner may have
    // read.
    if (isPaired && ++startNewRoundPairCount == 2) { // her partner has drawn already
        startNewRoundPairCount = 0;
        return;
    }
    // The upper bound is excluded, so the result is 0 or 1.
    const int result = Engine::Random::Int(0, 2);
    if (*place == 1) {
        jippResultList[1] = result;
    } else {
        jippResultList[0] = result;
        // Place 2 gets the opposite, so exactly one of the pair wins: a result of 1 makes it 1 for
        // place 0 and 0 for place 2.
        jippResultList[2] = 1 - result;
    }
}

int TrainJiPPController::GetRoundWin(const GirlPtr& girl) const {
    if (const auto place = PlaceOf(girl)) return jippResultList[*place];
    Logger::Info("Girl Try Get Winner ,But Not the Right Position");
    return 1;
}

Engine::Ref<Engine::SceneObject> TrainJiPPController::LoadObj(const std::string& resName) const {
    auto pool = Pool::Get(resName);
    // The pool is made on first use, from a copy of the loaded model, and later calls find it by
    // name. No path or no model gives null.
    if (!pool) {
        const std::string path = NCafeManager::Settings->ResPath(resName);
        const auto model = path.empty() ? nullptr : Assets::Load<Engine::SceneObject>(path, Assets::Way::WithScene);
        if (!model) return nullptr;
        pool = Pool::Create(resName, Engine::Scene::Copy(model));
    }
    const ObjectPtr object = pool->Spawn();
    if (object)
        for (const auto& renderer : object->AllBelow<Engine::SkinnedMeshRenderer>()) renderer->SetEnabled(true);
    return object;
}

void TrainJiPPController::FreeObj(const std::string& resName, const ObjectPtr& obj) const {
    if (const auto pool = Pool::Get(resName); pool && obj) pool->Free(obj);
}

void TrainJiPPController::SetPosRotate(const ObjectPtr& obj, const ObjectPtr& point) const {
    if (!obj || !point) return;
    obj->SetActive(true);
    obj->SetParent(point); // the game may still be put elsewhere
    // Local values count from the parent, so these come after SetParent and put the object exactly
    // on the point.
    obj->SetLocalPosition({});
    obj->SetLocalRotation(Engine::Rotation::Identity);
}

void TrainJiPPController::JiWaPlayIdle(const ObjectPtr& obj) const {
    if (const auto animator = obj ? obj->Get<Engine::Animator>() : nullptr) animator->Play("gamestand");
}
} // namespace Game
