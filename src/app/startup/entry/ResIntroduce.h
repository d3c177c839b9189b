#pragma once
#include "app/startup/versions/VersionData.h"
#include <string>
#include <vector>

namespace Game::Update {
// Decides which intro pictures and films must be fetched, from the list of the writable folder and the server's.
class ResIntroduce {
  public:
    static constexpr std::string_view FileIntro = "intro.json";

    struct FilesData {
        std::vector<FileInfo> files;

        // Returns the first entry of a path, or null.
        const FileInfo* FindByPath(std::string_view path) const;

        DESCRIBE(FilesData, (), files)
    };

    FilesData localFiles;
    FilesData remoteFiles;

    // Reads the local list. A missing, damaged or empty one is rebuilt from the files that are there.
    void Load();
    // Takes the server's list. Throws, and changes nothing, if it is no JSON or a path leaves the writable folder.
    void InitRemoteFile(std::string_view value);
    // Makes the server's list the local one, once its files have been fetched.
    void SaveRemoteFile();

    bool IsNeedDownload(const std::string& fileName) const;
    // Returns the size on the server, or 0.
    std::int64_t GetFileSize(std::string_view fileName) const;

    // Writes the list of the intro files in a folder, which ends with "/", into that folder.
    static void Save(const std::string& root);
};
} // namespace Game::Update
