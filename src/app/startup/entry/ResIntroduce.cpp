/*
 * Decides which intro files must be fetched by comparing two lists of paths, sizes and CRCs. Load
 * fills the local list and InitRemoteFile the remote one, and both must have run before
 * IsNeedDownload gives a useful answer. SaveRemoteFile then makes the remote list the local one,
 * in memory and on disk.
 */
#include "app/startup/entry/ResIntroduce.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "engine/reflect/Register.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"

REGISTER(Game::Update::ResIntroduce::FilesData)

namespace Game::Update {
using namespace Engine;
using FilesData = ResIntroduce::FilesData;

namespace {
std::string ListIn(const std::string& folder) { return folder + std::string(ResIntroduce::FileIntro); }

FilesData ListFiles(const std::string& folder) {
    FilesData list;
    // Files that don't exist are left out, so IsNeedDownload finds no local entry for them and
    // returns true.
    for (const std::string& name : UpdaterIntroduce::lstFiles())
        if (const std::string file = folder + name; File::Exists(file))
            list.files.push_back({name, File::Length(file), Crc32OfFile(file)});
    return list;
}

void WriteList(const FilesData& list, const std::string& folder) {
    Folder::Create(folder);
    File::Write(ListIn(folder), Json::Write(list, {.indented = true, .leaveOut = Json::LeaveOut::Defaults}));
}
} // namespace

const FileInfo* FilesData::FindByPath(std::string_view path) const {
    const auto found = std::ranges::find(files, path, &FileInfo::path);
    return found == files.end() ? nullptr : &*found;
}

void ResIntroduce::Load() {
    // A first run has no list yet, which is no failure.
    const std::string file = ListIn(Dir::Storage());
    const auto stored = File::Exists(file) ? Utils::LoadJsonDirect<FilesData>(file) : nullptr;
    // Without a usable list the files themselves are measured, which means reading each one for
    // its CRC.
    localFiles = stored && !stored->files.empty() ? *stored : ListFiles(Dir::Storage());
}

void ResIntroduce::InitRemoteFile(std::string_view value) {
    FilesData list = Json::Read<FilesData>(value).value_or(FilesData());
    // The paths get appended to the storage folder, so one like "../x" is refused. The old remote
    // list is replaced only after all paths have passed.
    for (const FileInfo& file : list.files)
        if (!Path::StaysBelow(file.path)) throw Error("the intro list names a file outside its folder: " + file.path);
    remoteFiles = std::move(list);
}

void ResIntroduce::SaveRemoteFile() {
    // Belongs after the downloads: from here on a file with old content would pass as current,
    // since IsNeedDownload compares the lists and doesn't read the file.
    localFiles = remoteFiles;
    WriteList(localFiles, Dir::Storage());
}

bool ResIntroduce::IsNeedDownload(const std::string& fileName) const {
    const FileInfo* local = localFiles.FindByPath(fileName);
    const FileInfo* remote = remoteFiles.FindByPath(fileName);
    // A file that is unknown to the remote list also counts as needed, while GetFileSize gives 0
    // for it.
    return !local || !remote || local->crc != remote->crc || !File::Exists(Dir::Storage() + fileName);
}

std::int64_t ResIntroduce::GetFileSize(std::string_view fileName) const {
    const FileInfo* remote = remoteFiles.FindByPath(fileName);
    return remote ? remote->size : 0;
}

void ResIntroduce::Save(const std::string& root) { WriteList(ListFiles(root), root); }
} // namespace Game::Update
