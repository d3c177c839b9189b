/*
 * Fetches the intro's movie, pictures and sound, tells whether enough of them has arrived to be
 * offered, and loads them for display. Start goes through lstFiles one file at a time and hands
 * those that resIntro finds missing or changed to Download, which checks and stores them. A
 * failure sets the static downdFailed, which skips the remaining files and brings up the dialog.
 * The readiness checks compare the threaded updater's file index with positions in lstFiles, so
 * its order matters. The marks for what was seen compare with PVVersion, which has its default
 * until GetBtnPosition has read the sound file.
 */
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/entry/ResIntroduce.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterThread.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/PatchRequest.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/voice/BundleWwise.h"
#include "core/LogAlways.h"
#include "engine/io/File.h"
#include "engine/io/Settings.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "features/story/video/PlayVideo.h"
#include "game/assets/Assets.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using namespace Engine;

ResIntroduce UpdaterIntroduce::resIntro;

namespace {
// Before the package info exists this is None, which gets the default picture count.
LangType Language() { return PackageInfo::Instance ? PackageInfo::Instance->langType : LangType::None; }

bool IsInDataFolder(const std::string& name) { return File::Exists(Dir::storage() + name); }

std::string PictureBundle(int number) { return Text::Format("{0}{1}.u", UpdaterIntroduce::NamePic, number); }

// Returns true if the threaded updater has begun, but hasn't got past so many intro files.
bool IsStillAmongFirst(int files) {
    // Without a valid threaded updater this is false, and the callers' checks of the data folder
    // decide alone.
    const auto updater = UpdaterThread::Get();
    return updater && updater->IsValid() && updater->introDownloadIdx < files;
}

std::string ReadSoundFile() {
    return IsInDataFolder(UpdaterIntroduce::MP4PVSound) ? File::ReadText(Dir::storage() + UpdaterIntroduce::MP4PVSound)
                                                        : "";
}

// Takes an asset from that bundle if it is open, since the manifest may not know it yet. Returns null while the bundle
// hasn't arrived.
template <class T>
Ref<T> LoadFrom(std::string_view bundleName, const std::string& path) {
    // An open bundle that lacks the asset isn't the end: the search goes on with the usual load
    // below.
    if (const Ref<Bundle> bundle = UpdaterIntroduce::LoadBundle(bundleName))
        if (const Ref<T> asset = bundle->Load<T>(Assets::BundlePath(path, TypeOf<T>()))) return asset;
    const std::string name(bundleName);
    // The bundle may lie in the data folder or in the app's package; one of them is enough to go
    // on.
    if (!IsInDataFolder(name) && !File::Exists(Dir::GetStreamingAssetsPath() + name)) return {};
    return Assets::Load<T>(path, Cache::Unload::Temp10, /*showError=*/false);
}
} // namespace

bool UpdaterIntroduce::IsOpen(const std::shared_ptr<PackageInfo>& info) {
    if (!info || !info->enableUpdate) return false;
    return info->langType == LangType::zh_CN || info->langType == LangType::en_US || info->langType == LangType::ko_KR;
}

bool UpdaterIntroduce::IsEnable() { return EntryMgr::IsUpdaterDebug || IsOpen(PackageInfo::Instance); }

std::vector<std::string> UpdaterIntroduce::lstFiles() {
    // The order counts. These seven files and the song are the eight that HasMovieDownloadEnd
    // waits for, so a new file needed by the movie belongs before the pictures, and MovieFiles
    // must grow with it.
    std::vector<std::string> files{NameBGPic,  NamePvBG, "intro_res.u",  "bg/bg_normal_png.u",
                                   MP4PVSound, MP4,      NamePlayerMovie};
    if (std::string song = GetPVAudioBundleName(Language()); !song.empty()) files.push_back(std::move(song));
    // Numbers start at 1, since picture 0 is the background at the head of the list. For ko_KR the
    // list has 7 files, the song and 10 pictures, 18 in all.
    for (int number = 1; number <= PicCount(); ++number) files.push_back(PictureBundle(number));
    return files;
}

// The count also sets the length of lstFiles, and so the index that HasPicDownload waits for.
int UpdaterIntroduce::PicCount() {
    switch (Language()) {
    case LangType::zh_CN:
        return 15;
    case LangType::en_US:
        return 8;
    default:
        return 10;
    }
}

std::string UpdaterIntroduce::GetPVAudioBundleName(LangType langType) {
    return langType == LangType::ko_KR ? NameKoreaSong : NameSongChina;
}

bool UpdaterIntroduce::IsExistIntroduceWwiseBank(std::string_view wwiseBundleName) {
    const std::string folder = BundleWwise::GetTwoLayerPlatformFolder();
    if (wwiseBundleName == NameKoreaSong) return IsInDataFolder(folder + "/Theme_Song_Korea.bnk");
    return wwiseBundleName == NameSongChina && IsInDataFolder(folder + "/Theme_Song_China.bnk");
}

// With the threaded updater, its index must have reached 8 and the files must be there. The song
// may be present as its bundle or as the sound bank made from it.
bool UpdaterIntroduce::HasMovieDownloadEnd() {
    constexpr int MovieFiles = 8; // the first of lstFiles
    if (IsStillAmongFirst(MovieFiles) || !IsInDataFolder(MP4)) return false;

    const std::string song = GetPVAudioBundleName(Language());
    const bool hasSound = song.empty() || IsInDataFolder(song) || IsExistIntroduceWwiseBank(song);
    return hasSound && IsInDataFolder(PictureBundle(1));
}

// While the threaded updater runs, its index has to pass the whole list. Otherwise the first two
// pictures stand for the rest.
bool UpdaterIntroduce::HasPicDownload() {
    if (IsStillAmongFirst(static_cast<int>(lstFiles().size()))) return false;
    return IsInDataFolder(PictureBundle(1)) && IsInDataFolder(PictureBundle(2));
}

int UpdaterIntroduce::GetPvSoundId() {
    constexpr int DefaultSoundId = 1079;
    const std::string text = ReadSoundFile();
    if (text.empty()) return DefaultSoundId;

    Logger::Info("GetPvSoundId: {0}", text);
    const std::vector<std::string> lines = Text::Split(text, "\n");
    return lines.size() < 2 ? DefaultSoundId : Text::Try<int>(lines[1]).value_or(DefaultSoundId);
}

std::optional<Vec2> UpdaterIntroduce::GetBtnPosition() {
    const std::string text = ReadSoundFile();
    if (text.empty()) return std::nullopt;

    const std::vector<std::string> lines = Text::Split(text, "\n");
    // This happens before the position is looked at, so a file with just a version still updates
    // PVVersion. A first line that is no number sets it to 0, and a missing file leaves it as it
    // was.
    PVVersion = Text::Try<int>(lines[0]).value_or(0);
    if (lines.size() < 4) return std::nullopt;

    const std::optional<float> x = Utils::String2Float(lines[2]);
    const std::optional<float> y = Utils::String2Float(lines[3]);
    return x && y ? std::optional(Vec2{*x, *y}) : std::nullopt;
}

// Only textures that were found are kept, so a picture that hasn't arrived yet is looked for again
// at the next call.
Ref<Texture> UpdaterIntroduce::LoadTextureByIndex(int index) {
    const std::string path = Text::Format("Assets/_Game/AssetBundle/Introduce/pic{0}.png", index);
    if (const Ref<Texture> known = dicTextures.Get(path)) return known;

    const Ref<Texture> texture = LoadFrom<Texture>(PictureBundle(index), path);
    if (texture)
        dicTextures[path] = texture;
    else
        LogAlways("LoadTextureByIndex error: {0}", index); // usual until the picture has arrived
    return texture;
}

Ref<Bundle> UpdaterIntroduce::LoadBundle(std::string_view name) {
    for (const Ref<Bundle>& bundle : Bundle::AllOpen())
        if (bundle->Name() == name) return bundle;
    return {};
}

// Each call puts a new copy of the prefab into the scene. The player is a child with the same name
// as the root, and null comes back if that child is missing.
Ref<PlayVideo> UpdaterIntroduce::LoadMovie() {
    constexpr std::string_view Name = "LaunchMovie";
    const Ref<SceneObject> prefab = LoadFrom<SceneObject>(NamePlayerMovie, "Player/LaunchMovie.prefab");
    if (!prefab) return {};

    const Ref<SceneObject> movie = Scene::Copy(prefab);
    movie->SetName(std::string(Name));
    const Ref<SceneObject> player = movie->Child(Name);
    return player ? player->Get<PlayVideo>() : nullptr;
}

void UpdaterIntroduce::DestroyAll() { dicTextures.clear(); }

Routine UpdaterIntroduce::DownloadIntroJson() {
    if (!IsEnable()) co_return;

    PatchRequest request(UpdateUrl(ResIntroduce::FileIntro), PatchRequest::Into::SharedBuffer);
    co_await request.Send();
    const auto takeList = [](BytesView bytes) {
        // An empty answer is made a failure here, so that it doesn't reach InitRemoteFile as a
        // list without files.
        if (bytes.empty()) throw Error("the list is empty");
        resIntro.InitRemoteFile(Text::FromBytes(bytes));
    };
    if (request.Use(takeList)) {
        Logger::Info("DDownloadIntroJson {0} ... [Success].", request.Url());
    } else {
        downdFailed = true;
        Logger::Error("failed to DownloadIntroJson {0}", request.Url());
    }
}

std::int64_t UpdaterIntroduce::GetNeedDownLoadSize() {
    if (!IsEnable()) return 0;

    resIntro.Load();
    const auto& local = EntryMgr::Ins->localVersion();
    std::int64_t bytes = 0;
    for (const std::string& name : lstFiles()) {
        if (!resIntro.IsNeedDownload(name)) continue;

        // The list's own size goes first, and the local manifest fills in where the list has none.
        // A file that neither knows adds nothing.
        if (const std::int64_t listed = resIntro.GetFileSize(name); listed > 0)
            bytes += listed;
        else if (local)
            bytes += local->GetBundleSize(name);
    }
    return bytes;
}

Routine UpdaterIntroduce::Start(Callback<void()> pEnd) {
    if (!IsEnable()) {
        pEnd();
        co_return;
    }

    resIntro.Load();
    Entry::ShowStoryMsg();
    RemoteBuild remote;
    co_await remote.Download();
    // Download takes hashes and sizes from the manager's manifest, so this must be set before the
    // loop.
    EntryMgr::Ins->remoteVersion = remote.version;
    // This also clears the failure of an earlier run; left set, it would make the loop skip all
    // files on a new start.
    downdFailed = !remote.version;

    for (const std::string& name : lstFiles())
        if (!downdFailed && resIntro.IsNeedDownload(name)) co_await Download(name);
    if (downdFailed) {
        // `pEnd` isn't called on this path. The dialog gets the function that begins the download
        // again.
        co_await UpdaterTip::WaitShow(remote.failure, &Updater::DownloadIntroduce);
        co_return;
    }

    // The list is saved only after a run without failures, so a broken run doesn't record files as
    // current that it never fetched.
    resIntro.SaveRemoteFile();
    Entry::ShowIntro();
    pEnd();
}

// The test is for equality, so a new PVVersion makes the intro unseen again. The movie and the
// pictures have separate keys but share that number.
static bool IsIntroRead(const char* key) { return Settings::GetInt(key) == UpdaterIntroduce::PVVersion; }

static void SetIntroRead(const char* key) {
    Settings::SetInt(key, UpdaterIntroduce::PVVersion);
    Settings::Save();
}

bool UpdaterIntroduce::IsReadIntroPv() { return IsIntroRead(PVKey); }

bool UpdaterIntroduce::IsReadIntroComics() { return IsIntroRead(PVComicsKey); }

void UpdaterIntroduce::SetReadIntroPv() { SetIntroRead(PVKey); }

void UpdaterIntroduce::SetReadIntroComics() { SetIntroRead(PVComicsKey); }

Routine UpdaterIntroduce::Download(std::string bundleName) {
    // The local pointer keeps this manifest alive across the wait, even if the manager gets
    // another one meanwhile.
    const std::shared_ptr<VersionControl> remote = EntryMgr::Ins->remoteVersion;
    // A missing manifest or an unlisted bundle is passed over without setting downdFailed, so
    // Start goes on with the next file.
    if (!remote || !BundleTrust::Lists(bundleName, Dir::storage())) co_return;

    const std::string hash = remote->GetBundleHash(bundleName);
    // Either source may lack the size: 0 in the manifest and 4096 in the list give 4096. The same
    // number is added to AlreadyDownload at the end, which keeps the sum in step with what was
    // announced.
    const std::int64_t size = std::max(remote->GetBundleSize(bundleName), resIntro.GetFileSize(bundleName));
    Updater::status = Updater::Status::DownloadPack;
    PatchRequest request(UpdateUrl(bundleName), PatchRequest::Into::SharedBuffer);
    request.ShowIn(Updater::downloadProgress(), size);
    co_await request.Send();

    const bool isStored = request.Use([&](BytesView bytes) { Updater::Store(bundleName, bytes, hash); });
    // This runs after success and failure alike, while the request still exists.
    Updater::downloadProgress().UpdateWww(nullptr, 0);
    if (!isStored) {
        Logger::Error("Download intro bundle {0} ... [Failed]. {1} {2} {3}", request.Url(), request.Error(),
                      Crc32(request.Bytes()), hash);
        downdFailed = true;
        co_return;
    }

    Logger::Info("Download intro bundle {0} ... [Success].", request.Url());
    Updater::downloadProgress().AlreadyDownload += size;
}
} // namespace Game::Update
