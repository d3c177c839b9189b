#pragma once
#include "app/startup/bundles/BuildBundlePack.h"
#include "app/startup/bundles/BundleState.h"
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include <optional>

namespace Game::Update {
class BuildBundleDownload;

// The stages of content that the player can download while playing, in the order that he has given them. The first one
// in the state Downlonding is being fetched; it is verified when the next map loads.
class BuildBundleDownloadMgr : public std::enable_shared_from_this<BuildBundleDownloadMgr> {
  public:
    DEFINE_NESTED_ENUM(EState, int, None, Downlonding, Wait, Verify, Complete)

    struct Stage {
        EState state = EState::None;
        std::string stageName;
        std::int64_t downloadSize = 0; // bytes still to fetch, as last computed

        DESCRIBE(Stage, (), state, stageName, downloadSize)
    };

    using StagePtr = std::shared_ptr<Stage>;
    using Stages = std::vector<StagePtr>;
    using Names = std::vector<std::string>;
    using SizeCall = Engine::Callback<void(std::string stageName, std::int64_t size)>;

    struct Data {
        Stages stages;

        DESCRIBE(Data, (), stages)
    };

    static constexpr std::string_view FileName = "download_mgr.json";

    std::shared_ptr<BuildBundleDownload> downloadHandler;
    Data data;
    std::weak_ptr<BuildBundleMgr> buildMgr;
    BuildBundlePack packHandler;
    std::string AudioStoragePath = GetAudioStoragePath();

    static std::shared_ptr<BuildBundleDownloadMgr> Create(std::weak_ptr<BuildBundleMgr> owner);

    static std::string FullPath();
    static std::string GetAudioRootName();
    // Returns the folder into which sound packs are unpacked, with a "/" behind.
    static std::string GetAudioStoragePath();

    // Reads the saved list, brings it in line with the server's stages, and saves it. In place of a damaged list, the
    // stages whose bundles are on the device count as asked for.
    void Load();
    void Save() const;

    StagePtr FindStageByName(std::string_view name) const;
    // Replaces the content of `list` by the stages in that state, and returns their number.
    int GetStages(Stages& list, EState state) const;
    // These three are about the stages that the player has asked for, whether they have arrived or not. Scripts may
    // pass lists of their own: `cache` gets the stages' scenes, `lstCache` the result.
    Names GetAllDownloadedStages() const;
    Names GetAllDownloadedBundles(Names* cache = nullptr) const;
    BundleStateAll::States GetAllNeedUpdateBundles(BundleStateAll::States* lstCache = nullptr) const;

    // These move the stage to the place of its new state, save the list and start the next download.
    void ChangeStageState(StagePtr stage, EState state);
    void ChangeStageState(const std::string& stageName, EState state);
    void ChangeStageState(const Names& stageNames, EState state);
    void InsertStage(Stages& list, StagePtr stage) const;
    // Starts the download of the first queued stage, in place of any other.
    void UpdateDownloadStatus();

    void StageMoveUp(const StagePtr& stage);
    // Does nothing unless the next stage is queued.
    void StageMoveDown(const StagePtr& stage);
    void Swap(Stages& list, int index1, int index2) const;

    // Returns the bytes that the stage still needs.
    std::int64_t GetStageSize(const StagePtr& stage) const;
    // Stores and reports the size of one stage a frame, in place of the last such task.
    void GetDownloadSizeSync(Stages list, SizeCall callback);
    Engine::Routine _GetDownloadSizeSync(Stages list, SizeCall callback);
    void StopCoroutine();
    // Returns the sum of the queued stages' stored sizes.
    std::int64_t getNeedDownloadBundleSize() const;
    std::string GetProgress() const; // "37.50" or "100"

    void OnFileDownloadComplete(const std::string& bundleName);
    // Returns null if the stored file is the record's, else what is wrong. With `unpack`, a sound pack is unpacked too.
    std::optional<std::string> CheckBundleValid(const BundleState& bundleState, bool unpack) const;
    // Enters the downloaded bundles in the local state. A stage that still lacks any is queued again. Scripts may pass
    // a function, which is never called.
    Engine::Routine OnVerify(Engine::Callback<void()> callback = {});

    DESCRIBE_CLASS(BuildBundleDownloadMgr, ()) {
        using Self = BuildBundleDownloadMgr;
        MEMBERS(Self, downloadHandler, data, buildMgr, packHandler, AudioStoragePath, GetAudioStoragePath,
                GetAudioRootName, Load, Save, GetStages, FindStageByName, GetAllDownloadedStages, InsertStage,
                StageMoveUp, StageMoveDown, Swap, GetStageSize, StopCoroutine, GetDownloadSizeSync,
                _GetDownloadSizeSync, GetProgress, CheckBundleValid, getNeedDownloadBundleSize)
        d.Member("GetAllDownloadedBundles", &Self::GetAllDownloadedBundles, Engine::Defaults(nullptr));
        d.Member("GetAllNeedUpdateBundles", &Self::GetAllNeedUpdateBundles, Engine::Defaults(nullptr));
        d.Member("OnVerify", &Self::OnVerify, Engine::Defaults(Engine::Callback<void()>()));
        d.Property("FullPath", &Self::FullPath);
        d.Member("ChangeStageState", Engine::Overload<void(StagePtr, EState)>(&Self::ChangeStageState));
        d.Member("ChangeStageState", Engine::Overload<void(const std::string&, EState)>(&Self::ChangeStageState));
        d.Member("ChangeStageState", Engine::Overload<void(const Names&, EState)>(&Self::ChangeStageState));
    }

  private:
    std::shared_ptr<BuildBundleMgr> Owner() const;
    // Returns true if the device has any bundle that only this stage needs.
    bool HasBundlesOf(const std::string& stageName) const;
    BundleStateAll::States MissingBundlesOf(const std::string& stageName) const;
    void VerifyBundle(const std::string& name);
    void VerifyStage(const StagePtr& stage);

    Engine::OrderedSet<std::string> needCheckedBundleName; // downloaded in this run, and not yet verified
    Engine::RoutineHandle sizeTask;
};
} // namespace Game::Update
