#pragma once
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include "game/fight/preload/AssetPreloadScheme.h"
#include <memory>

namespace Game {
// Fills the instance cache with what a level needs, a piece per frame, while the loading bar moves.
class AssetPreload : public Engine::Component {
  public:
    using Then = Engine::Callback<void()>;

    static bool ShowLog;                               // for scripts
    static std::shared_ptr<AssetPreloadScheme> scheme; // of the level being entered
    static Engine::Ref<AssetPreload> Ins;
    static Then mapLoadEndCall;        // null when no preload is running
    static constexpr int MaxCount = 8; // instances of one prefab

    std::vector<std::string> loadedAssets;

    static void SetChapterId(); // first, for each level
    static void DO(const Then& pLoadEnd);

    static bool IsLoadEnd() { return !mapLoadEndCall; }

    static void ForceLoadEnd();
    static float Interval(); // seconds of work without a pause
    static void CleanMonRes(int monId);
    static void AddLoadedAssets(const std::string& value);
    // Loads one entry of a scheme. Returns false for those that are not preloaded.
    static bool CacheOne(const std::string& key, const AssetPreloadScheme::ResourceData& data);

    static void OnChangeGirl(int) {}

    static void OnNextStage(int) {}

    static void BeginAsyncLoad(); // starts the level's destructible objects

    void Init(float startProgress, float endProgress, const Then& pLoadEnd);
    Engine::Routine DoLoad(AssetPreloadScheme::Resource list, float startProgress, float endProgress, Then pEnd);

    void Created() override { Ins = this; }

    void Destroyed() override {
        if (Ins == Engine::Ref<AssetPreload>(this)) Ins = nullptr;
    }

    DESCRIBE_CLASS(AssetPreload, (Engine::Component)) {
        MEMBERS(AssetPreload, ShowLog, scheme, SetChapterId, DO, IsLoadEnd, ForceLoadEnd, CleanMonRes, AddLoadedAssets,
                OnChangeGirl, OnNextStage, BeginAsyncLoad, Init)
        d.Property("Interval", &AssetPreload::Interval);
    }
};

// Effects that the skills of a level need, by map, with their number of instances.
class SkillEffPreload {
  public:
    using Effects = Engine::OrderedMap<std::string, int>;
    static Engine::OrderedMap<int, Effects> levelEffs;
    static constexpr std::string_view path = "Assets/_Game/Setting/Skill/SkillEffPreload.txt";

    static void Init();
    static const Effects* GetMapEffs(int mapId); // or null
    static bool IsPreloadAsset(const std::string& path);
};
} // namespace Game
