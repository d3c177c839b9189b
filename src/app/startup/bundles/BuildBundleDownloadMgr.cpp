/*
 * Keeps a saved, ordered list of stages and drives each from waiting through queued and verifying
 * to complete. A state change puts the stage in its new place, saves the list, and lets
 * UpdateDownloadStatus hand the first queued stage's missing bundles to the download handler. When
 * these have arrived, the stage waits in Verify until OnVerify checks the files reported meanwhile
 * and enters the good ones in the owner's records. The stage then becomes Complete, or goes back
 * into the queue. Load needs the owner's stage table and bundle records to be there first.
 */
#include "app/startup/bundles/BuildBundleDownloadMgr.h"
#include "app/startup/bundles/BuildBundleDownload.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/bundles/BuildBundleStage.h"
#include "app/startup/bundles/StoredJson.h"
#include "app/startup/voice/BundleWwise.h"
#include "core/LogAlways.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/assets/Assets.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"
#include <algorithm>

namespace Game::Update {
using namespace Engine;
using Self = BuildBundleDownloadMgr;
using enum Self::EState;
REGISTER(BuildBundleDownloadMgr, BuildBundleDownloadMgr::Stage, BuildBundleDownloadMgr::Data)
SCRIPT_LIMITS(BuildBundleDownloadMgr).MadeByGame();

// Null entries match no state, so searches with this predicate step over them.
static auto IsIn(Self::EState state) {
    return [state](const Self::StagePtr& stage) { return stage && stage->state == state; };
}

// The owner holds this object by a shared pointer, and this object holds the handler. The links
// back are therefore weak, or none of them would ever be freed.
std::shared_ptr<Self> BuildBundleDownloadMgr::Create(std::weak_ptr<BuildBundleMgr> owner) {
    const auto mgr = std::make_shared<Self>();
    mgr->buildMgr = std::move(owner);
    mgr->downloadHandler = std::make_shared<BuildBundleDownload>();
    mgr->downloadHandler->onFileDownloadComplete = {mgr->weak_from_this(), &Self::OnFileDownloadComplete};
    return mgr;
}

// Throws instead of returning null, so callers use the result unchecked. Holding the returned
// pointer keeps the owner alive for the length of the call.
std::shared_ptr<BuildBundleMgr> BuildBundleDownloadMgr::Owner() const {
    const auto owner = buildMgr.lock();
    if (!owner) throw Error("The manager of these stages' bundles has been destroyed.");
    return owner;
}

std::string BuildBundleDownloadMgr::FullPath() { return Dir::storage().append(FileName); }

std::string BuildBundleDownloadMgr::GetAudioRootName() { return BundleWwise::GetPlatformName(); }

std::string BuildBundleDownloadMgr::GetAudioStoragePath() {
    return Dir::storage() + BundleWwise::GetTwoLayerPlatformFolder();
}

// The list

void BuildBundleDownloadMgr::Load() {
    const auto stored = ReadStoredJson<Data>(FullPath());
    // A list that is merely missing is a first start, not damage; all offered stages then begin as
    // Wait.
    const bool isDamaged = !stored && File::Exists(FullPath());
    data = stored.value_or(Data());

    const auto& offered = Owner()->bundleStage->scene.sceneLoadDatas;
    // Drops null entries and stages no longer offered, so the loop below has only to add what is
    // new.
    std::erase_if(data.stages, [&](const StagePtr& stage) { return !stage || !offered.contains(stage->stageName); });
    for (const auto& [name, scenes] : offered) {
        if (FindStageByName(name)) continue;
        const EState state = isDamaged && HasBundlesOf(name) ? Complete : Wait;
        data.stages.push_back(std::make_shared<Stage>(Stage{state, name}));
    }
    Save();
}

// Bundles shared with another stage prove nothing about this one and are taken out first. If A
// needs x and y, and B needs y and z, only x speaks for A. A stage whose bundles are all shared
// gives false. The owner's local records must be loaded, since they are used without a null check.
bool BuildBundleDownloadMgr::HasBundlesOf(const std::string& stageName) const {
    const auto owner = Owner();
    const auto bundlesOf = [&](const std::string& name) {
        OrderedSet<std::string> bundles;
        owner->GetAllBundles(owner->bundleStage->GetSceneNamesByName(name), bundles);
        return bundles;
    };

    OrderedSet<std::string> own = bundlesOf(stageName);
    for (const auto& [other, scenes] : owner->bundleStage->scene.sceneLoadDatas)
        if (other != stageName)
            for (const std::string& shared : bundlesOf(other)) own.erase(shared);
    return std::ranges::any_of(own, [&](const std::string& bundle) {
        const auto state = owner->bundleStateAll->GetBundleStateByName(bundle);
        const bool isShipped = state && state->storePos == BundleStorePos::StreamingAssets;
        return isShipped || File::Exists(BuildBundleDef::PathOf(bundle));
    });
}

void BuildBundleDownloadMgr::Save() const {
    LogAlways("save: {0}", FullPath());
    Log::Guard(FullPath(), [&] { Utils::SaveObject(FullPath(), data); });
}

Self::StagePtr BuildBundleDownloadMgr::FindStageByName(std::string_view name) const {
    const auto found =
        std::ranges::find_if(data.stages, [&](auto& stage) { return stage && stage->stageName == name; });
    return found == data.stages.end() ? nullptr : *found;
}

// `list` must not be data.stages itself, because it is emptied before the stages are read.
int BuildBundleDownloadMgr::GetStages(Stages& list, EState state) const {
    list.clear();
    std::ranges::copy_if(data.stages, std::back_inserter(list), IsIn(state));
    return static_cast<int>(list.size());
}

Self::Names BuildBundleDownloadMgr::GetAllDownloadedStages() const {
    Names names;
    for (const StagePtr& stage : data.stages)
        if (stage && stage->state != None && stage->state != Wait) names.push_back(stage->stageName);
    return names;
}

// Goes from stages to scenes to bundles. A bundle used by several scenes can appear more than
// once; GetNeedDownloadBundles removes the repeats.
Self::Names BuildBundleDownloadMgr::GetAllDownloadedBundles(Names* cache) const {
    const auto owner = Owner();
    return owner->GetAllNeedBundles(owner->bundleStage->GetSceneNamesByStages(GetAllDownloadedStages(), cache));
}

BundleStateAll::States BuildBundleDownloadMgr::GetAllNeedUpdateBundles(BundleStateAll::States* lstCache) const {
    return Owner()->GetNeedDownloadBundles(GetAllDownloadedBundles(), lstCache);
}

void BuildBundleDownloadMgr::ChangeStageState(StagePtr stage, EState state) {
    if (!stage) return;

    // The state must be set before InsertStage, which chooses the place by it.
    stage->state = state;
    InsertStage(data.stages, std::move(stage));
    Save();
    UpdateDownloadStatus();
}

void BuildBundleDownloadMgr::ChangeStageState(const std::string& stageName, EState state) {
    ChangeStageState(FindStageByName(stageName), state);
}

// Saves once and starts at most one download for the whole batch. Unknown names are skipped.
// Stages set to Downlonding keep the order of the names, while stages set to Complete end up
// reversed, since each goes in front of the one before.
void BuildBundleDownloadMgr::ChangeStageState(const Names& stageNames, EState state) {
    if (stageNames.empty()) return;

    for (const std::string& name : stageNames) {
        const StagePtr stage = FindStageByName(name);
        if (!stage) continue;
        stage->state = state;
        InsertStage(data.stages, stage);
    }
    Save();
    UpdateDownloadStatus();
}

// `stage` is its own copy of the pointer, because the erase below may remove the very element that
// the caller took it from.
void BuildBundleDownloadMgr::InsertStage(Stages& list, StagePtr stage) const {
    if (!stage) return;

    // Erasing first keeps a stage from appearing twice and from being found as its own neighbour.
    // With the state None it is not put back, so it leaves the list.
    std::erase(list, stage);
    switch (stage->state) {
    case Downlonding:
    case Wait: // behind the last queued stage, else at the front
        // base() of a reverse iterator is the place just behind the element found, and the front
        // if none was found. With A and B queued and C waiting, a newly queued D gives A, B, D, C.
        list.insert(std::find_if(list.rbegin(), list.rend(), IsIn(Downlonding)).base(), stage);
        break;
    case Verify: // likewise, but the last stage of the list doesn't count
        // The test for an empty list keeps the iterator from stepping past rend().
        list.insert(std::find_if(list.rbegin() + (list.empty() ? 0 : 1), list.rend(), IsIn(Verify)).base(), stage);
        break;
    case Complete:
        // In front of the first complete stage, or at the end if there is none.
        list.insert(std::ranges::find_if(list, IsIn(Complete)), stage);
        break;
    default:
        break;
    }
}

// Changes the order in memory only. The file follows with the next Save, and the running download
// with the next UpdateDownloadStatus.
void BuildBundleDownloadMgr::StageMoveUp(const StagePtr& stage) {
    const auto at = std::ranges::find(data.stages, stage);
    if (at != data.stages.end() && at != data.stages.begin()) std::iter_swap(at, at - 1);
}

void BuildBundleDownloadMgr::StageMoveDown(const StagePtr& stage) {
    const auto at = std::ranges::find(data.stages, stage);
    // The distance is 0 for a stage that isn't in the list and 1 for the last one, so at[1] exists
    // whenever it is read.
    if (data.stages.end() - at > 1 && IsIn(Downlonding)(at[1])) std::iter_swap(at, at + 1);
}

void BuildBundleDownloadMgr::Swap(Stages& list, int index1, int index2) const {
    // Both indices are checked before anything moves. In a list of 3, the index 3 throws.
    for (const int index : {index1, index2})
        if (index < 0 || index >= std::ssize(list)) throw Error(Text::Format("There is no stage {0}.", index));
    std::swap(list[index1], list[index2]);
}

// Downloading

BundleStateAll::States BuildBundleDownloadMgr::MissingBundlesOf(const std::string& stageName) const {
    const auto owner = Owner();
    return owner->GetNeedDownloadBundles(owner->GetAllNeedBundles(owner->bundleStage->GetSceneNamesByName(stageName)));
}

void BuildBundleDownloadMgr::UpdateDownloadStatus() {
    const auto first = std::ranges::find_if(data.stages, IsIn(Downlonding));
    if (first == data.stages.end()) return;
    const std::string name = (*first)->stageName;
    // Changes further down the queue end here and leave the running download alone.
    if (downloadHandler->IsRunningStage(name)) return;

    // The name is captured, not the stage, which may have left the list by then. On false the
    // stage stays queued, so a later call can start it again. On true the change to Verify takes
    // it out of the queue and calls this method again for the next one.
    const auto onEnd = [this, name](bool isComplete) {
        if (isComplete) ChangeStageState(name, Verify);
    };
    // This drops everything the handler has, including files queued with Push.
    if (downloadHandler->IsBusy()) downloadHandler->Destroy();
    downloadHandler->RunStage(name, MissingBundlesOf(name), {weak_from_this(), onEnd});
}

std::int64_t BuildBundleDownloadMgr::GetStageSize(const StagePtr& stage) const {
    if (!stage) return 0;

    std::int64_t size = 0;
    for (const auto& state : MissingBundlesOf(stage->stageName)) size += state->size;
    LogAlways("GetStageSize : {0}", size);
    return size;
}

void BuildBundleDownloadMgr::GetDownloadSizeSync(Stages list, SizeCall callback) {
    // Stopping the last task first keeps two of them from reporting sizes side by side.
    StopCoroutine();
    sizeTask = Assets::ins->Start(_GetDownloadSizeSync(std::move(list), std::move(callback)));
}

// The parameters are taken by value because the routine outlives the call that started it.
Routine BuildBundleDownloadMgr::_GetDownloadSizeSync(Stages list, SizeCall callback) {
    // Keeps this object alive while the routine waits between frames.
    const auto keepAlive = shared_from_this();
    co_await NextFrame();
    for (const StagePtr& stage : list) {
        if (!stage) continue;
        stage->downloadSize = GetStageSize(stage);
        callback(stage->stageName, stage->downloadSize);
        co_await NextFrame();
    }
}

void BuildBundleDownloadMgr::StopCoroutine() { sizeTask.Stop(); }

// Adds up stored sizes, which are only as fresh as the last GetDownloadSizeSync. A bundle shared
// by two queued stages counts in both.
std::int64_t BuildBundleDownloadMgr::getNeedDownloadBundleSize() const {
    std::int64_t size = 0;
    for (const StagePtr& stage : data.stages)
        if (IsIn(Downlonding)(stage)) size += stage->downloadSize;
    return size;
}

std::string BuildBundleDownloadMgr::GetProgress() const {
    const double percent = downloadHandler->downloadProgres();
    // Only exactly 100 loses its decimals; 99.5 becomes "99.50".
    return percent == 100 ? "100" : Text::Format("{0:F2}", percent);
}

// Verifying

void BuildBundleDownloadMgr::OnFileDownloadComplete(const std::string& bundleName) {
    Logger::Info("OnFileDownloadComplete {0}, please save bundle state.", bundleName);
    const auto& remote = Owner()->bundleStateAllRemote;
    // A name missing from the server's record is left out, as VerifyBundle would have no CRC to
    // hold it against.
    if (remote && remote->ExistsBundle(bundleName)) needCheckedBundleName.Add(bundleName);
}

// The checks run from cheap to costly, and the CRC comes before unpacking, so that a damaged pack
// never reaches the sound folder.
std::optional<std::string> BuildBundleDownloadMgr::CheckBundleValid(const BundleState& bundleState, bool unpack) const {
    const std::string& name = bundleState.bundleID;
    const std::string path = BuildBundleDef::PathOf(name);
    if (!File::Exists(path)) return Text::Format("verify bundle error, file not exist: {0}", name);
    if (Crc32OfFile(path) != bundleState.crc)
        return Text::Format("verify bundle crc error: file-{0} want-{1} real-{2}", name, bundleState.crc,
                            Utils::GetByteDesc2(File::Length(path)));

    if (unpack && bundleState.fileType == FileType::Package && !BuildBundlePack::UnpackFile(path, AudioStoragePath))
        return Text::Format("verify bundle error, can't unpack: {0}", name);
    return std::nullopt;
}

void BuildBundleDownloadMgr::VerifyBundle(const std::string& name) {
    const auto owner = Owner();
    const auto state = owner->bundleStateAllRemote ? owner->bundleStateAllRemote->GetBundleStateByName(name) : nullptr;
    if (!state) {
        Logger::Error("verify bundle error, bundleState not exist: {0}", name);
        return;
    }
    if (const auto error = CheckBundleValid(*state, /*unpack=*/true)) {
        Logger::Error("{0}", *error);
        return;
    }

    // Reached only after a passed check. A bundle that fails keeps its old record and stays in the
    // set, to be tried at the next verification.
    owner->MarkDownloaded(*state);
    needCheckedBundleName.erase(name);
}

void BuildBundleDownloadMgr::VerifyStage(const StagePtr& stage) {
    const auto owner = Owner();
    // A separate set, so that VerifyBundle can erase from needCheckedBundleName while this one is
    // walked.
    OrderedSet<std::string> names;
    owner->GetAllBundles(owner->bundleStage->GetSceneNamesByName(stage->stageName), names);
    for (const std::string& name : names)
        if (needCheckedBundleName.contains(name)) Log::Guard(name, [&] { VerifyBundle(name); });

    // Must follow the loop, since it reads the records that VerifyBundle has just updated.
    // Complete is set in place and left for OnVerify to save; the other branch moves the stage,
    // saves and may start a download at once.
    if (owner->IsStageDownloadComplete(stage->stageName))
        stage->state = Complete;
    else
        ChangeStageState(stage, Downlonding);
    Logger::Info("verify stage-{0} state-{1}", stage->stageName, stage->state);
}

Routine BuildBundleDownloadMgr::OnVerify(Callback<void()>) {
    const auto keepAlive = shared_from_this();
    const auto owner = Owner();
    Stages downloaded; // a copy, since scripts may reorder the list between two frames
    if (GetStages(downloaded, Verify) == 0) co_return;

    for (const StagePtr& stage : downloaded) {
        // Scripts may have changed the state since the copy was made, as a frame passes between
        // stages.
        if (stage->state != Verify) continue;
        VerifyStage(stage);
        co_await NextFrame();
    }
    owner->SaveBundleState();
    Save();
}
} // namespace Game::Update
