/*
 * Turns a scene object into a dancer: Init finds the character card, builds the model, hangs an
 * item on it and sets up the face, and Begin puts the dancer under its parent and shows it.
 * Animations are chosen by action id, which PlayAction looks up through the loader to get the name
 * that the animator plays. Init or Begin has to supply that loader before OnUpdate can start the
 * song's action.
 */
#include "features/cafe/rhythm/GMusicPlayer.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/assets/Assets.h"
#include "game/combat/girls/PlayerExpression.h"
#include "game/config/records/Items.h"
#include "game/effects/GirlModel.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/utils/Utils.h"

namespace Game {
template <class Reader>
void GMusicPlayer::DescribeMembers(Reader& d) {
    d.Constant("ItemRoot", ItemRoot);
    MEMBERS(GMusicPlayer, animator, actionReady, actionGame, actionEnd, girlId, modelId, Init, Begin, OnUpdate,
            PlayAction, PlayAnimation, AttachItem, AttachItems, RemoveAttach, RemoveAttachs, HideAttach, HideAttachs,
            RemoveAllAttach)
}

REGISTER(GMusicPlayer)
SCRIPT_LIMITS(GMusicPlayer).NotNull("Init", {3}).NotNull("Begin", {1});

// The loader is used unchecked once a card is found, so it must not be null. Without a card or an
// action, the ids are already set but no model is built.
void GMusicPlayer::Init(int newGirlId, int newModelId, int actionId, const Loader& newLoader) {
    girlId = newGirlId;
    modelId = newModelId;
    loader = newLoader;
    // A return to actionGame left over from before must not fire in the new song.
    waitForPlayActionGame.reset();
    const auto card = ItemMgr::FindCharacterCardByGirlModel(girlId, modelId);
    if (!card) {
        Logger::Error("【MusicGame】can not find CharacterCard by: {0} - {1}", girlId, modelId);
        return;
    }
    const auto action = loader->FindActionById(actionId); // which logs a missing one
    if (!action) return;
    // The model comes first: the item's bone and the face's renderer are searched for below this
    // object.
    LoadModel(card, action);
    LoadItem(action);

    const auto face = Object()->GetOrAdd<PlayerExpression>();
    face->SetGirlIndex(girlId);
    face->SetSkinnedMeshRenderer(Object()->Below<Engine::SkinnedMeshRenderer>());
}

void GMusicPlayer::LoadModel(const std::shared_ptr<CharacterCardItemBaseInfo>& card, const GMusicLoader::Action&) {
    const auto look = GirlLook::OfCard(girlId, card.get());
    const auto model = look ? GirlModel::Build(Object(), *look) : std::nullopt;
    // Without a look or a model, animator keeps its value; PlayAnimation copes with null.
    if (!model) return;
    animator = model->animator;
    if (const auto dances = Assets::Load<Engine::AnimatorController>(ControllerPath, Assets::Way::Temp10))
        animator->SetController(dances);
    const auto events = animator->Object()->GetOrAdd<AnimatorEventHandler>();
    events->IsUpdateEventInStateEndFrame = true;
    events->LoadData(/*isReuseData=*/true);
}

GMusicPlayer::Node GMusicPlayer::LoadItem(const GMusicLoader::Action& action) {
    if (action->Obj.empty()) return {};
    const auto prefab =
        Assets::Load<Engine::SceneObject>(std::string(ItemRoot) + action->Obj + ".prefab", Assets::Way::Temp10);
    if (!prefab) return {};
    // If the action names no socket, or the bone isn't found, the item hangs on the dancer itself.
    const Node bone = action->Socket.empty() ? Node() : Utils::SearchHierarchyForBone(Object(), action->Socket);
    const Node item = Engine::Scene::Copy(prefab, {.parent = bone ? bone : Object()});
    item->SetLocalRotation(Engine::Rotation::Identity);
    // Set after the item has its parent, so Pos is an offset from the bone.
    item->SetLocalPosition(action->Pos);
    return item;
}

void GMusicPlayer::Begin(const Node& parent, const Loader& newLoader) {
    loader = newLoader;
    Utils::SetParent(parent, Object(), /*bReset=*/true, /*bNotScale=*/true);
    Object()->SetActive(true);
}

void GMusicPlayer::OnUpdate(float time) {
    if (!waitForPlayActionGame || time < *waitForPlayActionGame) return;
    // Cleared so that the action starts once: with a wait until 30, nothing happens at 29.9, and
    // the first update at 30 or later plays it.
    waitForPlayActionGame.reset();
    PlayAction(actionGame, loader);
}

void GMusicPlayer::PlayAction(int actionId, const Loader& newLoader) {
    // Without a loader or a matching row nothing is played, and the present animation goes on.
    const auto action = newLoader ? newLoader->FindActionById(actionId) : nullptr;
    if (action) PlayAnimation("", action->Animation);
}

// The first argument is ignored; the name alone selects the animation.
void GMusicPlayer::PlayAnimation(const std::string&, const std::string& name) {
    if (animator) animator->Play(name);
}
} // namespace Game
