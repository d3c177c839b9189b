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

    static constexpr int MaxCount = 8; // instances of one prefab

    static bool ShowLog;                               // for scripts
    static std::shared_ptr<AssetPreloadScheme> scheme; // of the level being entered
    static Engine::Ref<AssetPreload> Ins;
    static Then mapLoadEndCall; // null when no preload is running

    std::vector<std::string> loadedAssets;

    // Begins a scheme for the level being entered. Call it before DO.
    static void SetChapterId();
    // Preloads the level, then calls `pLoadEnd`.
    static void DO(const Then& pLoadEnd);

    static bool IsLoadEnd() { return !mapLoadEndCall; }

    // Ends a running preload at once, as if it were complete.
    static void ForceLoadEnd();
    // Returns the seconds for which the preload may work without letting a frame pass.
    static float Interval();
    // Loads one entry of a scheme. Returns false for those that are not preloaded.
    static bool CacheOne(const std::string& key, const AssetPreloadScheme::ResourceData& data);
    static void AddLoadedAssets(const std::string& value);
    // A monster of that kind has gone; what only it needed is freed with the last one.
    static void CleanMonRes(int monId);
    // Starts the level's destructible objects.
    static void BeginAsyncLoad();

    static void OnChangeGirl(int) {}

    static void OnNextStage(int) {}

    void Init(float startProgress, float endProgress, const Then& pLoadEnd);
    Engine::Routine DoLoad(AssetPreloadScheme::Resource list, float startProgress, float endProgress, Then pEnd);

    void Created() override { Ins = this; }

    void Destroyed() override {
        if (Ins == this) Ins = nullptr;
    }

  private:
    Engine::Routine CacheAll(AssetPreloadScheme::Resource list, float startProgress, float endProgress);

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

    static constexpr std::string_view path = "Assets/_Game/Setting/Skill/SkillEffPreload.txt";

    static Engine::OrderedMap<int, Effects> levelEffs;

    static void Init();
    // Returns null for a map without such effects.
    static const Effects* GetMapEffs(int mapId);
    static bool IsPreloadAsset(const std::string& path);
};
} // namespace Game
