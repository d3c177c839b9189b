/*
 * Hands a comic its objects from three sources: the pools and panels of the comic screen, the
 * asset cache for prefabs, and the Live2D manager for girls. What comes from a pool may still
 * carry the state of its last use, so pictures and holders are put back to neutral before they are
 * returned. Delete finds the way back from an object's components, not from a record of who loaded
 * it. Instances of prefabs are also noted in `cached`, from which Clear works.
 */
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/story/CartoonMgr.h"
#include "features/story/effects/CartoonParticle.h"
#include "features/story/stage/CartoonObjects.h"
#include "features/story/stage/StageObject.h"
#include "game/account/Player.h"
#include "game/assets/AssetCache.h"
#include "game/assets/Pool.h"
#include "game/audio/Audio.h"
#include "game/scripting/LuaUtils.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::Cartoon::CartoonModel)

namespace Game::Cartoon {
namespace {
// Particles and models that this comic has taken from the cache.
std::vector<ObjectPtr> cached;

// A dot anywhere in the path counts as an ending: with ".png", "a/b" becomes "a/b.png", while
// "a/b.jpg" stays as it is. An empty path stays empty, so that LoadTexture can still tell that no
// picture is wanted.
void AddEnding(std::string& path, std::string_view ending) {
    if (!path.empty() && path.find('.') == std::string::npos) path += ending;
}

// Wipes what the last user of a pooled object did to it. The rotation is set on the object itself
// because StageObject has no setter for it.
void PlaceAnew(const ObjectPtr& object) {
    object->SetLocalRotation(Rotation::Identity);
    const StageObject view(object);
    view.SetColor(Color::White);
    view.SetPlace({});
    view.SetScale(1);
}

// Takes a pointer to the member, so the screen is looked up at the moment of the call.
ObjectPtr Panel(ObjectPtr CartoonMgr::*panel) { return CartoonMgr::Ins ? (*CartoonMgr::Ins).*panel : nullptr; }

ObjectPtr TextOf(ObjectPtr CartoonMgr::*panel) {
    const ObjectPtr found = Panel(panel);
    return found ? found->Child("TxtMessage") : nullptr;
}

// An earlier fade may have left the panel transparent. SetFade passes over null, so a missing
// screen needs no check here.
ObjectPtr Opaque(ObjectPtr CartoonMgr::*panel) {
    const ObjectPtr found = Panel(panel);
    CartoonObjects::SetFade(found, 1);
    return found;
}

// A pooled holder with an instance of the prefab in it.
ObjectPtr LoadInto(Ref<Pool> CartoonMgr::*pool, std::string path, AssetType type) {
    if (!CartoonMgr::Ins) return {};
    AddEnding(path, ".prefab");
    // The instance is taken before the holder is spawned. If the prefab can't be loaded, there is
    // then no holder to give back.
    const ObjectPtr instance = AssetCache::Alloc(path, type);
    if (!instance) return {};

    const ObjectPtr holder = ((*CartoonMgr::Ins).*pool)->Spawn();
    if (const auto rect = holder->Get<UiRect>()) rect->SetAnchoredPosition({});
    holder->SetLocalScale(Vec3::One);
    // The instance is made neutral inside its holder, so that commands can place and scale the
    // holder alone.
    instance->SetParent(holder, Keep::Local);
    instance->SetLocalScale(Vec3::One);
    instance->SetLocalPosition({});
    Utils::setLayer(instance, Layers::UI);
    cached.push_back(instance);
    return holder;
}

// Makes a girl obey the comic alone, and returns her object.
ObjectPtr Borrow(const Live2DMgr::Girl& girl, int girlId, int suitId) {
    if (!girl || !girl->Model()) {
        Logger::Error("错误：can not load live2d: {0} {1}", girlId, suitId);
        return {};
    }
    // Switches off touching and the idle motion, so that she doesn't act on her own between the
    // comic's commands. ResetGirl in ComicGirls.cpp makes her touchable again.
    girl->SetActiveSelf(true);
    girl->SetCanTouchHead(false);
    girl->SetCustomPos(true);
    girl->SetIsTouchable(false);
    girl->SetDisableLoop(false);
    girl->SetIdelType(/*active=*/false, "");
    girl->Reset();
    return girl->Model()->Object();
}

// Has to follow the same rule as SuitOf in ComicGirls.cpp, or the comic would show another suit
// than the one preloaded. With suit 0 and a player who chose 3 the result is 3; without a player
// it is 1.
int ChosenSuit(int girlId, int suitId) {
    if (suitId >= 1) return suitId;
    return Player::me ? Player::me->GetGirlModelId(girlId) : 1;
}
} // namespace

ObjectPtr CartoonObjects::LoadImage(std::string path) {
    if (!CartoonMgr::Ins) return {};
    AddEnding(path, ".png");
    const ObjectPtr object = CartoonMgr::Ins->imagePool->Spawn();
    if (const auto sprite = LuaUtils::LoadSprite(path)) object->Get<Image>()->SetSprite(sprite);
    PlaceAnew(object);
    return object;
}

ObjectPtr CartoonObjects::LoadTexture(std::string path) {
    if (!CartoonMgr::Ins) return {};
    AddEnding(path, ".png");
    const ObjectPtr object = CartoonMgr::Ins->rawImagePool->Spawn();
    // Assigned for an empty path too, so that a pooled object doesn't go on showing its last
    // picture.
    object->Get<RawImage>()->SetTexture(path.empty() ? nullptr : LuaUtils::LoadTexture2D(path));
    PlaceAnew(object);
    return object;
}

ObjectPtr CartoonObjects::LoadText() { return CartoonMgr::Ins ? CartoonMgr::Ins->textPool->Spawn() : nullptr; }

ObjectPtr CartoonObjects::LoadGameObject() {
    if (!CartoonMgr::Ins) return {};
    const ObjectPtr object = CartoonMgr::Ins->emptyPool->Spawn();
    PlaceAnew(object);
    return object;
}

ObjectPtr CartoonObjects::LoadTitle() { return Panel(&CartoonMgr::pnlTitle); }

ObjectPtr CartoonObjects::LoadMessage() { return Panel(&CartoonMgr::pnlMessage); }

ObjectPtr CartoonObjects::LoadMessageText() { return TextOf(&CartoonMgr::pnlMessage); }

ObjectPtr CartoonObjects::LoadBlackboard() { return Opaque(&CartoonMgr::pnlBlackboard); }

ObjectPtr CartoonObjects::LoadWhiteboard() { return Opaque(&CartoonMgr::pnlWhiteboard); }

ObjectPtr CartoonObjects::LoadBlackboardText() {
    // Called only for its effect: the text is a child of the blackboard, which has to be opaque
    // again.
    LoadBlackboard();
    return TextOf(&CartoonMgr::pnlBlackboard);
}

ObjectPtr CartoonObjects::LoadMenu() { return Panel(&CartoonMgr::pnlMenu); }

ObjectPtr CartoonObjects::LoadParticle(std::string path) {
    return LoadInto(&CartoonMgr::particlePool, std::move(path), AssetType::Effect);
}

ObjectPtr CartoonObjects::LoadModel(std::string path) {
    return LoadInto(&CartoonMgr::modelPool, std::move(path), AssetType::Object);
}

ObjectPtr CartoonObjects::LoadLive2D(int girlId, int suitId) {
    if (!CartoonMgr::Ins) return {};
    suitId = ChosenSuit(girlId, suitId);
    auto girl = Live2DMgr::Preload(girlId, suitId, /*forceNew=*/false);
    // A girl without a model is a failed load that the manager still holds. She is destroyed first
    // so that the second Preload starts afresh. There is one retry; if it fails too, Borrow logs
    // it and returns null.
    if (girl && !girl->Model()) {
        Live2DMgr::DestroyLive2d(girlId, suitId);
        girl = Live2DMgr::Preload(girlId, suitId, /*forceNew=*/false);
        Logger::Error("由于未知原因：重新加载live2d {0} - {1}", girlId, suitId);
    }
    return Borrow(girl, girlId, suitId);
}

ObjectPtr CartoonObjects::LoadSameNewLive2D(int girlId, int suitId) {
    if (!CartoonMgr::Ins) return {};
    suitId = ChosenSuit(girlId, suitId);
    return Borrow(Live2DMgr::LoadMultGirlForceNew(girlId, suitId), girlId, suitId);
}

// Hands the copy over as the manager has it: without the settings of Borrow, and with a suit below
// 1 passed on unchanged.
ObjectPtr CartoonObjects::LoadMultGirl(int girlId, int suitId) {
    const auto girl = Live2DMgr::LoadMultGirl(girlId, suitId);
    return girl && girl->Model() ? girl->Model()->Object() : nullptr;
}

void CartoonObjects::Delete(const ObjectPtr& object) {
    if (!object) return;
    const StageObject view(object);
    // Girls belong to the Live2D manager, so they are hidden and not pooled. This needs no comic
    // screen and therefore comes before that check.
    if (view.girl) {
        view.girl->SetActiveSelf(false);
        return;
    }
    if (!CartoonMgr::Ins) return;

    const CartoonMgr& mgr = *CartoonMgr::Ins;
    // The pool for whatever has none of the components below. The first match decides, so text
    // goes before images.
    Ref<Pool> pool = mgr.emptyPool;
    if (object->Get<UiText>())
        pool = mgr.textPool;
    else if (object->Get<Image>())
        pool = mgr.imagePool;
    else if (object->Get<RawImage>())
        pool = mgr.rawImagePool;
    else if (object->Get<CartoonParticle>())
        pool = mgr.particlePool;
    else if (object->Get<CartoonModel>())
        pool = mgr.modelPool;
    // These holders carry a prefab's instance as their child. It goes back to the cache, and the
    // holder to its pool.
    if (pool == mgr.particlePool || pool == mgr.modelPool)
        for (const ObjectPtr& child : object->Children()) AssetCache::Free(child);
    pool->Free(object);
}

// A fight below the comic may use the same prefabs, so only what is idle goes.
void CartoonObjects::Clear() {
    // Each path is kept once, and destroying waits until all instances are freed: three instances
    // of two prefabs make three calls of Free, then two of DestroyFromCache.
    std::vector<std::string> paths;
    for (const ObjectPtr& instance : std::exchange(cached, {})) {
        if (!instance) continue;
        const std::string path = AssetCache::GetPath(instance);
        if (std::ranges::find(paths, path) == paths.end()) paths.push_back(path);
        AssetCache::Free(instance);
    }
    for (const std::string& path : paths) AssetCache::DestroyFromCache(path);
}

void CartoonObjects::LoadMusic(const std::string& music) {
    // The comic screen has to exist here, because its object owns the music. "12" plays the id 12,
    // while "0" or "-3" are taken as names of events.
    const ObjectPtr owner = CartoonMgr::Ins->Object();
    if (const int id = Text::Try<int>(music).value_or(0); id > 0)
        Audio::PlayMusic(id, owner);
    else
        Audio::PlayMusic(music, owner);
}

std::uint32_t CartoonObjects::LoadSound(int soundId) {
    // Skipping silences sounds only while a comic plays. The 0 stands for no sound.
    if (CartoonMgr::IsPlaying() && CartoonMgr::IsSkipMode) return 0;
    return static_cast<std::uint32_t>(Audio::PlaySound(soundId));
}
} // namespace Game::Cartoon
