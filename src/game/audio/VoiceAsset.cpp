/*
 * Both loaders turn two columns of a table into a map; a row without a key cell is skipped, and a
 * missing value becomes an empty string.
 */
#include "game/audio/VoiceAsset.h"
#include "game/config/tables/CsvFile.h"

namespace Game {
static Engine::OrderedMap<std::string, std::string>
ReadPairs(std::string_view path, int headerLines, std::string_view keyColumn, std::string_view valueColumn) {
    const CsvFile table = CsvFile::Load(path, headerLines);
    Engine::OrderedMap<std::string, std::string> pairs;
    for (int row = 0; row < table.Count(); ++row)
        if (const auto key = table.Cell(row, keyColumn))
            pairs[std::string(*key)] = table.Cell(row, valueColumn).value_or("");
    return pairs;
}

Engine::OrderedMap<std::string, std::string> VoiceAsset::LoadFile(std::string_view path) {
    if (path.empty()) return {};
    // The search heeds case: "Audio/audio.txt" matches in its file name and has two header lines,
    // "Audio/voice.txt" has one.
    const int headerLines = path.find("audio") == path.npos ? 1 : 2;
    return ReadPairs(path, headerLines, "Id", "path");
}

Engine::OrderedMap<std::string, std::string> FileAudioInfoReader::LoadFile() {
    return ReadPairs(FilePath, /*headerLines=*/1, "chinese", "japanese");
}
} // namespace Game
