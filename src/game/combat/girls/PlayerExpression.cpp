/*
 * Changes a girl's face outside fights by putting pictures on the face and mouth materials of her
 * renderer. Requests come from callers, a timer or the clip that her animator plays, and all go
 * through ConditionChangeExpression(), which decides whether the new expression may replace the
 * current one. An accepted one empties the two sequences; Frame() then refills them from its row
 * and steps through the timed pictures, over and over. The rows are FeatureManage's, so adding or
 * deleting one here affects its other users as well.
 */
#include "game/combat/girls/PlayerExpression.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/account/Player.h"
#include "game/assets/AssetCache.h"
#include "game/assets/Assets.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Features.h"
#include "game/maps/Map.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::PlayerExpression)

namespace Game {
namespace {
constexpr int NoExpression = 0;
constexpr int RestingExpression = 1;
constexpr int HappyExpression = 65;
constexpr float ParticleSeconds = 10;

std::vector<PlayerExpression::Row>& Rows() { return FeatureManage::Instance().GeExpressionInfos(); }

// Returns the renderer's own copy of its first material whose name contains `namePart`.
Ref<Material> FindMaterial(Renderer& renderer, std::string_view namePart) {
    for (const Ref<Material>& material : renderer.OwnMaterials())
        if (material && material->Name().find(namePart) != std::string::npos) return material;
    return nullptr;
}
} // namespace

bool PlayerExpression::Sequence::HasRunOut() const {
    return std::ranges::all_of(secondsLeft, [](float seconds) { return seconds <= 0; });
}

// Returns the step that begins in this call, or -1. With times of 2, 1 and 3 seconds, step 0 comes
// at once, step 1 after 2 seconds and step 2 after 3; after 6 the sequence empties itself, and the
// caller refills it.
int PlayerExpression::Sequence::Advance() {
    for (float& seconds : std::span(secondsLeft).first(static_cast<std::size_t>(started))) {
        seconds -= Time::Delta();
        if (seconds > 0) return -1;
    }
    if (started < Max_Expression_Count) return started++;

    *this = {};
    return -1;
}

void PlayerExpression::Created() {
    _animator = Object()->Below<Animator>();
    playerCharacter = Object()->Get<SchoolPlayerCharacter>();
}

void PlayerExpression::Enabled() {
    ConditionChangeExpression(lastExpressionType != NoExpression ? lastExpressionType : RestingExpression);
}

void PlayerExpression::Disabled() {
    // The current expression is cleared because ConditionChangeExpression() ignores a request for
    // the one that is already on; Enabled() can then ask for the saved one again.
    lastExpressionType = std::exchange(currentExpressionType, NoExpression);
    StopTimer();
}

void PlayerExpression::Frame() {
    if (Map::isFight()) return;

    AnimationTriigerExpression();
    FaceExpressionChange();
    MouthExpressionChange();
}

int PlayerExpression::GirlIndex() const { return girlIndex > 0 ? girlIndex : Player::CurrGirlIndex(); }

Ref<Animator> PlayerExpression::animator() const { return playerCharacter ? playerCharacter->animator() : _animator; }

void PlayerExpression::StopTimer() { Timer::Delete(std::exchange(timer, 0)); }

// A time of 0 takes the row's own, and if the result is 0 or less no timer runs, so the expression
// stays until another replaces it. NoExpression only stops the timer and leaves the face as it is.
// In the cafe's happy mode every request, NoExpression included, becomes HappyExpression.
void PlayerExpression::ConditionChangeExpression(int expressionType, float seconds) {
    if (RunState::isInCafe && Lua::Call<int>("GirlCommon.CsGetHappyMode", GirlIndex()) == 1)
        expressionType = HappyExpression;
    if (expressionType == NoExpression) {
        StopTimer();
        return;
    }
    if (!_renderer || expressionType == currentExpressionType || !ContianType(expressionType)) return;

    // An expression that allows no cover only gives way to a normal state.
    const Row current = ContianType(currentExpressionType) ? GetExpression(currentExpressionType) : nullptr;
    const Row next = GetExpression(expressionType);
    if (current && !current->IsCover && !next->IsNormalState) return;

    currentExpressionType = expressionType;
    // The old expression's timer must go, or it would end the new one early.
    StopTimer();
    ChangeExpression();

    if (seconds == 0) seconds = next->ContinueTime();
    if (seconds > 0) timer = Timer::Add(seconds, {this, [this] { ConditionChangeExpression(RestingExpression); }});
}

// Starts the current expression afresh. It is cleared before the call, which would otherwise
// dismiss the request as no change.
void PlayerExpression::ResetExpression() {
    if (currentExpressionType != NoExpression)
        ConditionChangeExpression(std::exchange(currentExpressionType, NoExpression));
}

void PlayerExpression::ChangeExpression() {
    // An empty sequence counts as run out, so the next face and mouth steps load the row of the
    // new expression.
    face = {};
    mouth = {};
}

Routine PlayerExpression::ResumeExpression() {
    if (const Row row = GetExpression(currentExpressionType)) co_await Seconds(row->ContinueTime());
    ConditionChangeExpression(RestingExpression);
}

// Lets a clip that has just begun choose the expression, and ends the one that the last clip chose.
void PlayerExpression::AnimationTriigerExpression() {
    if (!animator()) _animator = Object()->Get<Animator>();
    const auto model = animator();
    if (!model || !model->Controller()) return;

    // The controller is part of the key, so a state with the same path in another controller
    // counts as new. While the pair stays the same, no clip is looked up.
    const std::pair state(model->Controller().Id(), model->Current().pathHash);
    if (state == std::exchange(lastSeenState, state)) return;

    for (const std::string& clip : model->CurrentClips())
        if (clip != std::exchange(currentPlayClipName, clip)) FollowClip(clip);
}

void PlayerExpression::FollowClip(const std::string& clip) {
    bool isNamed = false;
    for (const Row& row : std::vector(Rows())) { // the cafe's scripts may change the rows meanwhile
        if (!row->IsContainAnimation(clip) || !row->IsContainGirlId(GirlIndex())) continue;
        isNamed = true;
        // Noted even if the request below is refused. If several rows name the clip, each is asked
        // for in turn.
        lastAnimatorExpression = row->Type;
        ConditionChangeExpression(row->Type);
    }

    // An expression that was asked for in another way survives a clip without a row; only the one
    // that the last clip chose ends. If a clip brought type 5 and 5 is still on, the next clip
    // without a row brings back the resting one.
    if (isNamed || currentExpressionType != lastAnimatorExpression) return;
    lastAnimatorExpression = NoExpression;
    ConditionChangeExpression(RestingExpression);
}

void PlayerExpression::FaceExpressionChange() {
    if (const Row row = face.HasRunOut() ? GetExpression(currentExpressionType) : nullptr)
        face = {{row->FaceId1, row->FaceId2, row->FaceId3}, {row->FaceTime1(), row->FaceTime2(), row->FaceTime3()}};

    const int step = face.Advance();
    // A step of -1 becomes picture 0, so a frame in which no step begins changes nothing. A step
    // whose id is 0 shows neither picture nor particle.
    const int picture = step >= 0 ? face.ids[static_cast<std::size_t>(step)] : 0;
    if (picture <= 0) return;
    FaceExpression(picture, currentExpressionType);
    PlayParticle(step);
}

void PlayerExpression::MouthExpressionChange() {
    if (const Row row = mouth.HasRunOut() ? GetExpression(currentExpressionType) : nullptr)
        mouth = {{row->MouthId1, row->MouthId2, row->MouthId3},
                 {row->MouthTime1(), row->MouthTime2(), row->MouthTime3()}};

    const int step = mouth.Advance();
    const int picture = step >= 0 ? mouth.ids[static_cast<std::size_t>(step)] : 0;
    if (picture > 0) MouthExpression(picture, currentExpressionType);
}

void PlayerExpression::FaceExpression(int faceId, int expressionType) {
    if (faceId >= 1)
        ShowPicture("face", faceId, expressionType);
    else
        Logger::Error("Player Expression {0}  FaceID is empty", expressionType);
}

void PlayerExpression::MouthExpression(int mouthId, int expressionType) {
    if (mouthId >= 1)
        ShowPicture("mouth", mouthId, expressionType);
    else
        Logger::Error("Player Expression {0}  MouthID is empty", expressionType);
}

void PlayerExpression::ShowPicture(std::string_view materialName, int pictureId, int expressionType) {
    const Ref<Material> material = _renderer ? FindMaterial(*_renderer, materialName) : nullptr;
    const Row row = material ? GetExpression(expressionType) : nullptr;
    if (!row) return;

    const std::string path = row->GetExpressionPath(pictureId, GirlIndex());
    // A picture that fails to load leaves the last one in place.
    if (const auto picture = AssetCache::LoadObject<Texture>(path, AssetCache::ObjectRef::Always))
        material->SetTexture("_Diffuse", picture);
}

void PlayerExpression::PlayParticle(int step) {
    const Row row = GetExpression(currentExpressionType);
    if (!row) return;
    const std::string& path =
        *std::array{&row->particle1, &row->particle2, &row->particle3}[static_cast<std::size_t>(step)];
    const auto prefab = path.empty() ? nullptr : Assets::Load<SceneObject>(path, Assets::Way::Temp10);
    if (!prefab) return;

    if (!headBone) headBone = Utils::SearchHierarchyForBone(Object(), "FX_body_root");
    const auto particle = Scene::Copy(prefab);
    Utils::SetParent(headBone, particle, /*bReset=*/true, /*bNotScale=*/false);
    // The particle lives for its full time even if the expression ends before.
    Scene::Destroy(particle, ParticleSeconds);
}

bool PlayerExpression::ContianType(int expressionType) const {
    return std::ranges::any_of(Rows(), [&](const Row& row) { return row->Type == expressionType; });
}

// Prefers a row for this girl, then any row of the type. Without either it returns the row that it
// found last, of whatever type, or null if there was none, so a caller that needs an exact match
// asks ContianType() first.
PlayerExpression::Row PlayerExpression::GetExpression(int expressionType) {
    const auto isOfType = [&](const Row& row) { return row && row->Type == expressionType; };
    const auto isHers = [&](const Row& row) { return isOfType(row) && row->IsContainGirlId(GirlIndex()); };
    if (isHers(localFindedItem)) return localFindedItem;

    auto found = std::ranges::find_if(Rows(), isHers);
    if (found == Rows().end()) found = std::ranges::find_if(Rows(), isOfType);
    if (found != Rows().end()) localFindedItem = *found;
    return localFindedItem;
}

// The result is a free id as long as the last row has the highest one.
int PlayerExpression::GetNewExpressionID() const { return Rows().empty() ? 0 : Rows().back()->Id + 1; }

void PlayerExpression::AddOneExpression(const Row& row) {
    if (row) Rows().push_back(row);
}

bool PlayerExpression::DeleteOneExpression(const Row& row) {
    if (!row || std::ranges::none_of(Rows(), [&](const Row& known) { return known->Id == row->Id; })) return false;
    std::erase(Rows(), row);
    return true;
}
} // namespace Game
