/*
 * Loads and starts things for timeline clips and remembers them, so that a single Reset can end
 * them. Effects, girls, cameras, textures to draw into and sound ids each have their own list.
 * Textures loaded from files and music are not listed: the asset cache looks after the former, and
 * TimelineMgr ends the latter through its owner.
 */
#include "features/story/timeline/TimelinePool.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/text/Text.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/model/Live2DModel.h"
#include "game/assets/AssetCache.h"
#include "game/assets/Assets.h"
#include "game/audio/Audio.h"
#include "game/effects/GameQualityManager.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::TimelinePool)

namespace Game {
// Fixed sizes, so that cameras can hand their textures on.
static Vec2 TextureSize() {
    const Vec2 small = Utils::CartoonStandardScreen();
    const bool isSmall = static_cast<float>(Screen::Width()) <= small.x || GameQualityManager::IsLowQuality();
    const Vec2 size = isSmall ? small : Utils::CartoonStandardScreenHight();
    // Outside width match mode only the height counts: a height of 1000 gives 2000 by 1000.
    return Utils::IsWidthMatchMode() ? size : Vec2{size.y * 2, size.y};
}

TimelinePool::ObjectPtr TimelinePool::LoadSpine(const std::string& name) {
    return LoadEffect(Text::Format("Assets/_Game/AssetBundle/2D Animation/{0}/{0}.prefab", name));
}

TimelinePool::ObjectPtr TimelinePool::LoadEffect(const std::string& path) {
    const ObjectPtr instance = AssetCache::Alloc(path, AssetType::Object);
    if (instance) instances.Add(instance);
    return instance;
}

TimelinePool::Girl TimelinePool::LoadLive2D(int girlId, int suitId) {
    const Girl girl = Live2DMgr::Preload(girlId, suitId, /*forceNew=*/false);
    if (girl) live2ds.Add(girl);
    return girl;
}

Ref<Texture> TimelinePool::LoadTexture(const std::string& path) {
    return Assets::Load<Texture>(path, Cache::Unload::Temp10);
}

Ref<RenderTexture> TimelinePool::LoadRenderTexture(const CameraPtr& camera) {
    // Noted even if the camera already has a target, so Reset clears that one too.
    cameras.Add(camera);
    if (camera->target) return camera->target;
    // Takes the first texture that is free and makes a new one only if there is none. When camera
    // A is freed before C asks, C draws into A's former texture.
    auto free = std::ranges::find(lstRT, false, &RTData::used);
    if (free == lstRT.end()) {
        const Vec2 size = TextureSize();
        const auto texture = RenderTexture::Temporary(Cut(size.x), Cut(size.y), 0, Live2DMgr::renderTextureFormat());
        texture->SetName(Text::Format("timeline rt {0}*{1}", texture->Width(), texture->Height()));
        free = lstRT.insert(lstRT.end(), {texture});
    }
    free->used = true;
    return camera->target = free->rt;
}

void TimelinePool::FreeRendererTexture(const CameraPtr& camera) {
    const auto own = std::ranges::find(lstRT, camera->target, &RTData::rt);
    // A target that didn't come from this pool is left alone.
    if (!camera->target || own == lstRT.end()) return;
    camera->target = nullptr;
    own->used = false;
}

void TimelinePool::PlaySound(int id) { audios.push_back(static_cast<std::uint32_t>(Audio::PlaySound(id))); }

void TimelinePool::PlayMusic(const std::string& audioId, const ObjectPtr& owner) {
    // "12" is played by number; "theme" and "0" are passed on as names.
    if (const int id = Text::Try<int>(audioId).value_or(0); id > 0)
        Audio::PlayMusic(id, owner);
    else
        Audio::PlayMusic(audioId, owner);
}

std::uint32_t TimelinePool::PlayVoice(const std::string& audioId) {
    return audios.emplace_back(Audio::PlayVoice(audioId));
}

// Each list is emptied before it is worked through, so a second Reset finds nothing to do.
void TimelinePool::Reset() {
    for (const Girl& girl : std::exchange(live2ds, {})) {
        girl->layer.reset();
        girl->SetActiveSelf(false);
        girl->SetIsDisableUpdatePosition(false);
        // Girls must leave the timeline's objects before TimelineMgr frees its prefab, or they
        // would go with it.
        if (girl->Model()) girl->Model()->Object()->SetParent(Live2DMgr::root, Keep::Local);
    }
    for (const ObjectPtr& instance : std::exchange(instances, {}))
        if (instance) AssetCache::Free(instance);
    // Cameras let go of their textures before these are given back below.
    for (const CameraPtr& camera : std::exchange(cameras, {}))
        if (camera) camera->target = nullptr;
    for (const RTData& data : std::exchange(lstRT, {})) RenderTexture::GiveBack(data.rt);
    for (const std::uint32_t id : std::exchange(audios, {}))
        if (id != 0) Audio::StopSound(id);
}
} // namespace Game
