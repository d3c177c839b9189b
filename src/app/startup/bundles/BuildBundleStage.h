#pragma once
#include "app/startup/bundles/BundleState.h"
#include "app/startup/bundles/BundleTables.h"
#include "engine/containers/OrderedMap.h"
#include "engine/containers/OrderedSet.h"

namespace Game::Update {
// What a new-style package downloads at first ("stage1") and what later ("stage2"). A stage is a list of names: scenes,
// ids of maps, girls, weapons and other content that the scene table has bundles for.
class BuildBundleStage {
  public:
    static constexpr std::string_view FileName = "stages.json", GirlVoice = "girlvoice";

    struct LoadData {
        Engine::OrderedMap<std::string, std::vector<std::string>> sceneLoadDatas; // by stage
        Engine::OrderedMap<std::string, std::int64_t> bundleSize;                 // bytes
        DESCRIBE(LoadData, (), sceneLoadDatas, bundleSize)
    };

    using Stages = Engine::OrderedMap<std::string, Engine::OrderedSet<std::string>>;

    // Folders with a "/" behind: where "StageOne.txt" lists what the first stage has in any case, where the stage file
    // goes, and where the assets lie.
    static std::string Configuration, Output, Content;

    LoadData scene;

    // Reads the server's stages from the writable folder.
    void Load();
    // Returns nothing for an unknown stage, and logs that if any stages are known.
    std::vector<std::string> GetSceneNamesByName(std::string_view name) const;
    // Returns the scenes of these stages, each once. `ret`, if any, gets them too.
    std::vector<std::string> GetSceneNamesByStages(const std::vector<std::string>& stages,
                                                   std::vector<std::string>* ret = nullptr) const;

    // For the packer, which decides the stages (BuildBundleStageSave.cpp).
    BundleStateAll state;
    SceneIdsReadable sceneIds;

    static void SaveMapStages(const BundleStateAll::States* bundleStates, const SceneIdsReadable* sceneIdsReadable);
    void InitBundleState(const BundleStateAll::States& bundleStates, const SceneIdsReadable* ids);
    void SaveStage();
    static void SaveChapterOne(Stages& stages);
    static void SaveGirlAndWeapon(Stages& stages);
    static void SaveL2d(Stages& stages);
    static void SaveMapInfo(Stages& stages);
    void SaveStageJson(const Stages& stages);
    void InitSize();
    static bool IsNum(std::string_view s);

    DESCRIBE_CLASS(BuildBundleStage, ()) {
        MEMBERS(BuildBundleStage, scene, Load, GetSceneNamesByName)
        d.Member("GetSceneNamesByStages", &BuildBundleStage::GetSceneNamesByStages, Engine::Defaults(nullptr));
    }

  private:
    void SaveFile() const;
};
} // namespace Game::Update
