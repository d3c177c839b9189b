/*
 * Loads a level's assets into AssetCache while the loading bar moves, then calls the caller back.
 * SetChapterId has to come before DO, since without a scheme Init calls back at once and loads
 * nothing. Otherwise Init fills the scheme and starts DoLoad, which goes through the list with
 * pauses or hands it to the stage manager. `mapLoadEndCall` is set meanwhile, and is cleared
 * before the callback runs, whether the preload ends by itself or by ForceLoadEnd. SkillEffPreload
 * adds a table of effects by map, which DoLoad caches last.
 */
#include "game/fight/preload/AssetPreload.h"
#include "core/Logger.h"
#include "engine/animation/AnimatorController.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/Hooks.h"
#include "game/assets/AssetCache.h"
#include "game/camera/FightingCamera.h"
#include "game/config/tables/CsvFile.h"
#include "game/fight/drops/DropOthers.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/online/room/StageMgr.h"
#include "game/ui/dialogs/Loading.h"
#include <algorithm>

namespace Game {
using namespace Engine;
using Online::FightConfig;
REGISTER(AssetPreload)

namespace {
// The part of the loading bar that belongs to the preload.
constexpr float StartProgress = 0.3f;
constexpr float EndProgress = 1.05f;
} // namespace

bool AssetPreload::ShowLog = false;
std::shared_ptr<AssetPreloadScheme> AssetPreload::scheme;
Ref<AssetPreload> AssetPreload::Ins;
AssetPreload::Then AssetPreload::mapLoadEndCall;

void AssetPreload::SetChapterId() { scheme = std::make_shared<AssetPreloadScheme>(); }

// A server lets a frame pass far sooner, so that a preload holds up its other work less.
float AssetPreload::Interval() { return FightConfig::IsServer() ? 0.05f : 1.0f; }

void AssetPreload::DO(const Then& pLoadEnd) {
    Scene::New("AssetPreload")->Add<AssetPreload>()->Init(StartProgress, EndProgress, pLoadEnd);
}

void AssetPreload::Init(float startProgress, float endProgress, const Then& pLoadEnd) {
    if (!scheme) {
        mapLoadEndCall = {};
        pLoadEnd();
        return;
    }

    mapLoadEndCall = pLoadEnd;
    scheme->InitResource();
    const auto& list = scheme->GetTotalResPath();
    DropOthers::ResetStaticDropMo(list.dropMonCount());
    // The routine outlives this call, so it takes its own copy of the list, and the lambda its own
    // copy of the callback. A new scheme may then replace this one meanwhile.
    Start(DoLoad(list, startProgress, endProgress, [pLoadEnd] {
        DropOthers::preLoadEffect();
        mapLoadEndCall = {};
        pLoadEnd();
    }));
}

void AssetPreload::ForceLoadEnd() {
    // Stopped first, or the routine would go on and call the same callback again.
    if (Ins) Ins->StopRoutines();
    std::exchange(mapLoadEndCall, {})(); // it may start another preload
}

bool AssetPreload::CacheOne(const std::string& key, const AssetPreloadScheme::ResourceData& data) {
    const std::string path = AssetPreloadScheme::FixPrefabPath(key);
    if (path.ends_with("png") || data.dontPreload) return false;

    // The count is held between 1 and MaxCount: an entry with 0 still gets one instance, one with
    // 12 gets 8.
    if (path.ends_with("prefab"))
        AssetCache::Cache(path, AssetType::Prefab, std::clamp(data.count, 1, MaxCount));
    else if (path.ends_with(".controller"))
        AssetCache::LoadObject<AnimatorController>(path, AssetCache::ObjectRef::Always);
    else
        Logger::Error("资源类型不合！：{0}", path);
    // Keeps the key as the list has it, not the full path. An entry of an unknown kind comes here
    // too, after its error.
    AddLoadedAssets(key);
    return true;
}

Routine AssetPreload::DoLoad(AssetPreloadScheme::Resource list, float startProgress, float endProgress, Then pEnd) {
    Log::SetCrashContext("preload");
    // In the remaining case without a stage manager nothing is loaded, and the bar goes straight
    // to its end.
    if (!FightConfig::isEC() || FightConfig::IsOnlineClient())
        co_await CacheAll(std::move(list), startProgress, endProgress);
    else if (Fight::Ins && Fight::Ins->stageMgr)
        Fight::Ins->stageMgr->PreloadList = std::move(list); // the royale's stages load it
    Loading::SetProgress(endProgress);
    // Gives the bar a frame to show its end before the callback takes over.
    co_await NextFrame();
    pEnd();

    // From here on the callback has run, so the level does not wait for these assets.
    if (Map::id() == SingleFighting::Level1_0) { // the first lesson shows these girls
        Hooks::calls->PreloadLive2D(/*girlId=*/7, /*suitId=*/7);
        co_await NextFrame();
        Hooks::calls->PreloadLive2D(/*girlId=*/9, /*suitId=*/7);
    }
    if (const auto* effects = SkillEffPreload::GetMapEffs(Map::id()))
        for (const auto& [path, instances] : *effects) AssetCache::Cache(path, AssetType::Prefab, instances);
}

// Lets a frame pass and moves the loading bar at each third of the list, and whenever Interval() is over.
Routine AssetPreload::CacheAll(AssetPreloadScheme::Resource list, float startProgress, float endProgress) {
    const int count = static_cast<int>(list.resource.size());
    const int third = count / 3; // 0 for one or two entries
    float lastPause = Time::Real();

    int loaded = 0;
    for (const auto& [key, data] : list.resource) {
        if (!CacheOne(key, data)) continue;

        // Ten entries make a third of 3, so it pauses at 0, 3, 6 and 9 loaded; at 6 a bar from 0.3
        // to 1.05 stands at 0.75. Short lists pause at their first entry, which also avoids a
        // division by zero. Skipped entries are not counted in `loaded`, so the bar may lag until
        // DoLoad sets its end.
        const bool isAtThird = third > 0 ? loaded % third == 0 : loaded == 0;
        if (isAtThird || Time::Real() - lastPause >= Interval()) {
            lastPause = Time::Real();
            const float share = static_cast<float>(loaded) / static_cast<float>(count);
            Loading::SetProgress(startProgress + share * (endProgress - startProgress));
            co_await NextFrame();
        }
        ++loaded;
    }
}

void AssetPreload::CleanMonRes(int monId) {
    if (Ins && scheme) scheme->CleanGc(monId);
}

void AssetPreload::AddLoadedAssets(const std::string& value) {
    if (Ins) Ins->loadedAssets.push_back(value);
}

void AssetPreload::BeginAsyncLoad() {
    if (!GameMode::instance) return;

    const auto& camera = GameMode::instance->fightCamera;
    GameMode::BeginDestructibleLogic(camera ? camera->playerTrans : nullptr);
}

// ---- The effects of a level's skills

OrderedMap<int, SkillEffPreload::Effects> SkillEffPreload::levelEffs;

// Reads "path,instances;path;…"; a path alone asks for one instance.
static SkillEffPreload::Effects ReadEffects(const std::string& cell, int mapId) {
    SkillEffPreload::Effects effects;
    for (const std::string& item : Text::Split(cell, ";")) {
        const auto comma = item.find(',');
        // "a,3;b" gives 3 for a and 1 for b. Without a comma the substr below takes the whole
        // item.
        const int count = comma == item.npos ? 1 : Parser::As<int>(std::string_view(item).substr(comma + 1));
        const std::string effect = item.substr(0, comma);
        // The first count stays when an effect is named twice.
        if (!effects.try_emplace(effect, count).second)
            Logger::Error("{0}: map {1} names {2} twice", SkillEffPreload::path, mapId, effect);
    }
    return effects;
}

void SkillEffPreload::Init() {
    // Lets the table be read again without each map counting as a duplicate. Within one reading,
    // the first row of a map wins.
    levelEffs.clear();
    const CsvFile table = CsvFile::Load(path, 2);
    for (int i = 0; i < table.Count(); ++i) {
        const int id = table.Get<int>(i, "MapId");
        if (levelEffs.contains(id))
            Logger::Error("文件{0}中有重复的Name:{1}", path, id);
        else
            levelEffs[id] = ReadEffects(table.Get<std::string>(i, "EffPath"), id);
    }
}

const SkillEffPreload::Effects* SkillEffPreload::GetMapEffs(int mapId) { return levelEffs.Find(mapId); }

bool SkillEffPreload::IsPreloadAsset(const std::string& path) {
    // Without a current map there is no id to ask for, and the answer is false.
    const Effects* effects = Map::current ? GetMapEffs(Map::id()) : nullptr;
    return effects && effects->contains(path);
}
} // namespace Game
