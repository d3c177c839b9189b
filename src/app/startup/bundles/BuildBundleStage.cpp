/*
 * Answers which scenes belong to a download stage, out of the table that Load puts into `scene`;
 * before that, the lookups find nothing.
 */
#include "app/startup/bundles/BuildBundleStage.h"
#include "app/startup/bundles/StoredJson.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"

namespace Game::Update {
REGISTER(BuildBundleStage, BuildBundleStage::LoadData)

void BuildBundleStage::Load() {
    // Without a readable file the stages become empty, rather than staying those of an earlier
    // load.
    scene = ReadStoredJson<LoadData>(BuildBundleDef::PathOf(FileName)).value_or(LoadData());
}

std::vector<std::string> BuildBundleStage::GetSceneNamesByName(std::string_view name) const {
    if (const auto* scenes = scene.sceneLoadDatas.Find(name)) return *scenes;
    if (!scene.sceneLoadDatas.empty()) Logger::Error("can't find stage: {0}", name);
    return {};
}

std::vector<std::string> BuildBundleStage::GetSceneNamesByStages(const std::vector<std::string>& stages,
                                                                 std::vector<std::string>* ret) const {
    Engine::OrderedSet<std::string> all;
    for (const std::string& stage : stages)
        for (const std::string& name : GetSceneNamesByName(stage)) all.Add(name);
    // This replaces what the caller's list held before.
    if (ret) ret->assign(all.begin(), all.end());
    return {all.begin(), all.end()};
}
} // namespace Game::Update
