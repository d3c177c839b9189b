#pragma once
#include "engine/containers/OrderedMap.h"
#include <string>

namespace Game {
// The tables of sound ids and voice keys, of which the game uses the event names alone.
class VoiceAsset {
  public:
    static constexpr std::string_view AudioPath = "Audio/audio.txt";
    static constexpr std::string_view VoicePath = "Audio/voice.txt";

    // Returns each row's "path" by its "Id"; nothing for an empty path or a missing table.
    static Engine::OrderedMap<std::string, std::string> LoadFile(std::string_view path);
};

class FileAudioInfoReader {
  public:
    static constexpr std::string_view FilePath = "Audio/ch2jp.txt";

    // Returns the Japanese voice names by the Chinese ones.
    static Engine::OrderedMap<std::string, std::string> LoadFile();
};
} // namespace Game
