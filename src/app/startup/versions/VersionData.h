#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <string>
#include <vector>

namespace Game::Update {
// A file of a version list.
struct FileInfo {
    std::string path; // below the list's folder
    std::int64_t size = 0;
    std::uint32_t crc = 0;

    DESCRIBE(FileInfo, (), path, size, crc)
};

// "version.json" of new-style packages.
struct VersionData {
    int BaseVersion = 0;
    int CurVersion = 0;
    int VersionCode = 0;
    std::vector<FileInfo> files;

    // Returns the first entry with that path, or null.
    const FileInfo* FindByName(std::string_view name) const;

    DESCRIBE(VersionData, (), BaseVersion, CurVersion, VersionCode, files)
};
} // namespace Game::Update
