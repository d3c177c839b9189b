// Cached loads beside a dictionary lookup, and instances from a pool beside copies of their template.
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "testing/TestContent.h"
#include <benchmark/benchmark.h>

using namespace Game;
using namespace Engine;

namespace {
const std::string path = "Assets/_Game/AssetBundle/Prefabs/Monster/Boss.prefab";

void Begin() {
    // Each benchmark calls Begin, so that any of them can be run alone; only the first call sets
    // up the content.
    if (Assets::IsInit()) return;
    std::map<std::string, std::string> files;
    for (int i = 0; i < 1000; ++i)
        files["Assets/_Game/AssetBundle/Prefabs/Monster/m" + std::to_string(i) + ".prefab"] = "{}";
    std::string limbs;
    for (int i = 0; i < 20; ++i)
        limbs += R"({"components": [{"type": "KeyValueObject"}], "children": [{"name": "end"}]},)";
    // The last limb leaves a comma behind, which mustn't stand before the closing bracket of the
    // JSON list.
    limbs.pop_back();
    files[path] = R"({"children": [)" + limbs + "]}";
    TestContent::Begin({{"a.u", {files}}});
    AssetCache::Init();
    // All 1,001 prefabs are loaded before any timing, so CachedLoad asks for one that has been
    // loaded already, and the dictionary gets its entries from a full cache.
    for (auto& [file, text] : files) Assets::Load<SceneObject>(file, Cache::Unload::WithScene);
}

void DictionaryLookup(benchmark::State& state) {
    Begin();
    SimpleDictionary<std::string, Ref<Object>> dictionary;
    // The same names and objects as in the cache, so that both lookups search for one path among
    // equally many keys.
    for (auto& [name, entry] : Assets::ins->GetAssets()->contents) dictionary.Add(name, entry.data);
    for (auto _ : state) benchmark::DoNotOptimize(dictionary.Find(path));
}

BENCHMARK(DictionaryLookup);

void CachedLoad(benchmark::State& state) { // at most 3 times DictionaryLookup
    Begin();
    for (auto _ : state) benchmark::DoNotOptimize(Assets::Load<SceneObject>(path, Cache::Unload::WithScene));
}

BENCHMARK(CachedLoad);

void CopyOfTemplate(benchmark::State& state) {
    Begin();
    const auto source = Assets::Load<SceneObject>(path, Cache::Unload::WithScene);
    for (auto _ : state) {
        // Copying, destroying and freeing are all timed. Freeing in each round also keeps
        // destroyed copies from piling up while the loop runs.
        Scene::DestroyNow(Scene::Copy(source));
        Scene::FreeDestroyed();
    }
}

BENCHMARK(CopyOfTemplate);

void InstanceFromPool(benchmark::State& state) { // at least 10 times as fast as CopyOfTemplate
    Begin();
    // One instance is made, started and given back before the loop, so its first creation isn't
    // timed. One is enough, because each round returns its instance before the next asks.
    const auto first = AssetCache::Alloc(path, AssetType::Monster);
    App::Step(0.01); // its components start
    AssetCache::Free(first);
    for (auto _ : state) AssetCache::Free(AssetCache::Alloc(path, AssetType::Monster));
}

BENCHMARK(InstanceFromPool);
} // namespace
