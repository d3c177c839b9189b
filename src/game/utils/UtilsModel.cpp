/*
 * Puts a player model together from separately stored parts. The head and body are copied and
 * merged under a new root, then hair, weapons and cloak are hung on sockets of the head, and
 * finally the layer and animation controllers are set. A part that can't be loaded doesn't stop
 * the rest, so the caller gets a root even when pieces are absent.
 */
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/config/FeatureManage.h"
#include "game/effects/CharacterCustomization.h"
#include "game/effects/GirlModel.h"
#include "game/utils/Extension.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using Engine::Animator, Engine::AnimatorController, Engine::Scene;
using ObjectPtr = Utils::ObjectPtr;

template <class T>
static Engine::Ref<T> Load(const std::string& path) {
    // An empty path gives null without asking the cache.
    return path.empty() ? nullptr : AssetCache::LoadObject<T>(path, AssetCache::ObjectRef::Not, false);
}

// Hands out a copy, so changes to the model don't reach the loaded source object.
static ObjectPtr Make(const std::string& path) {
    const auto source = Load<Engine::SceneObject>(path);
    return source ? Scene::Copy(source) : nullptr;
}

// Hangs a part on a socket of the head. What can't be had is left out.
static ObjectPtr Attach(const std::string& path, const ObjectPtr& head, const std::string& socketName) {
    // Without a head there is no socket, so the part isn't even loaded.
    const ObjectPtr part = head ? GirlModel::Attach(head, Load<Engine::SceneObject>(path), socketName) : nullptr;
    if (!part) Logger::Error("The player model lacks \"{0}\" at {1}.", path, socketName);
    return part;
}

// Uses only the first cloak entry. Having no cloak is normal and stays silent, whereas a cloak
// that can't be attached is logged by Attach.
static void AttachCloak(int girlId, const ObjectPtr& head) {
    // Kept in a named variable because sockets points into it.
    const FeatureManage::Feature feature = FeatureManage::GetDefaultFeature(girlId, 0);
    const auto* sockets = feature.Find(emEquipType::Cloak);
    if (!sockets || sockets->empty()) return;
    const auto& [socketName, path] = *sockets->begin();
    if (!path.empty()) Attach(path, head, socketName);
}

// Does nothing for a null object or one without an Animator, so hair that failed to load may be
// passed.
static void SetController(const ObjectPtr& object, const std::string& path) {
    const auto animator = object ? object->Get<Animator>() : nullptr;
    if (animator) animator->SetController(Load<AnimatorController>(path));
}

ObjectPtr Utils::GetPlayerModel(int girlId, const std::string& headPath, const std::string& bodyPath,
                                const std::string& hairPath, const std::string& weaponPath1,
                                const std::string& weaponPath2, const std::string& animPath,
                                const std::string& hairAnimPath) {
    const ObjectPtr root = Scene::New("PlayerModel"), head = Make(headPath), body = Make(bodyPath);
    GirlModel::PutHead(root, head);
    CharacterCustomization::ComineMeshs(root, head, body);
    // Only after the merge, which still reads the body.
    Destroy(body);

    // Hair is attached unconditionally, so its absence is logged; weapons are optional. The result
    // is kept because hair gets a controller of its own.
    const ObjectPtr hair = Attach(hairPath, head, "hair_socket");
    if (!weaponPath1.empty()) Attach(weaponPath1, head, "wuqi_socket01");
    if (!weaponPath2.empty()) Attach(weaponPath2, head, "wuqi_socket02");
    AttachCloak(girlId, head);
    // Follows the attachments, so the parts already hang on the model when the layer is set.
    setLayer(root, Layers::Pawn, Layers::Effect);
    if (animPath.empty()) return root;

    AnimPath paths{animPath, hairAnimPath, {}};
    // Without a hair path both controllers come from FeatureManage, and animPath serves only as
    // the key for the lookup.
    if (hairAnimPath.empty()) paths = FeatureManage::Instance().GetNormalAnimator(animPath, girlId);
    SetController(root, paths.bodyAnimator);
    SetController(hair, paths.hairAnimator);
    return root;
}
} // namespace Game
