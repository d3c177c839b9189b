#pragma once
#include "engine/containers/OrderedMap.h"
#include <string>

namespace Game::Update {
// Remembers the checksums of files for as long as they aren't written to. "file_cache.txt" has three lines for each:
// its name, when it was last written, and its CRC.
class CRCCache {
  public:
    // Reads the cache of a folder, which ends with "/".
    void OnInit(const std::string& storage);
    void OnSave() const;

    // Returns the checksum noted for `name`, or nothing if the file at `path` has been written since.
    std::string GetLastCrc(std::string_view name, const std::string& path) const;
    // Notes the checksum, unless the file is missing.
    void SaveFileCrc(const std::string& name, const std::string& path, std::string crc);
    // Returns steps of 100 ns since 1601 in decimal, or nothing for a missing file.
    static std::string GetFileLastModifyTime(const std::string& file);

  private:
    struct Entry {
        std::string lastModifyTime;
        std::string lastCRC;
    };

    std::string filePath;
    Engine::OrderedMap<std::string, Entry> entries;
};
} // namespace Game::Update
