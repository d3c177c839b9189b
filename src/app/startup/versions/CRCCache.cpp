/*
 * Keeps a map from names to checksums and write times, which OnInit loads and OnSave writes back.
 * OnInit has to come first, because it sets the path that OnSave uses. A changed write time makes
 * an entry useless without removing it.
 */
#include "app/startup/versions/CRCCache.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "game/utils/Utils.h"

namespace Game::Update {
using namespace Engine;

void CRCCache::OnInit(const std::string& storage) {
    try {
        constexpr std::size_t LinesPerFile = 3;
        // Cleared before anything can fail, so a missing or unreadable file leaves an empty cache.
        entries.clear();
        filePath = storage + "file_cache.txt";
        if (!File::Exists(filePath)) return;

        const std::vector<std::string> lines = File::ReadLines(filePath);
        // Drops an incomplete group at the end: of seven lines, six make two entries and the last
        // is ignored.
        for (std::size_t at = 0; at + LinesPerFile <= lines.size(); at += LinesPerFile)
            if (!lines[at].empty()) entries[lines[at]] = {lines[at + 1], lines[at + 2]};
    } catch (const std::exception& error) {
        Log::Exception(error);
    }
}

void CRCCache::OnSave() const {
    std::vector<std::string> lines;
    for (auto& [name, entry] : entries) lines.insert(lines.end(), {name, entry.lastModifyTime, entry.lastCRC});
    Utils::SaveFile(filePath, lines);
}

std::string CRCCache::GetLastCrc(std::string_view name, const std::string& path) const {
    const Entry* entry = entries.Find(name);
    return entry && entry->lastModifyTime == GetFileLastModifyTime(path) ? entry->lastCRC : "";
}

void CRCCache::SaveFileCrc(const std::string& name, const std::string& path, std::string crc) {
    if (File::Exists(path)) entries[name] = {GetFileLastModifyTime(path), std::move(crc)};
}

std::string CRCCache::GetFileLastModifyTime(const std::string& file) {
    return File::Exists(file) ? std::to_string(File::LastWriteTicks(file)) : "";
}
} // namespace Game::Update
