#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace Engine {
// The samples of an Ogg Vorbis file, mixed down to one channel, so that they can come from a place.
struct Recording {
    int sampleRate = 0;
    std::vector<std::int16_t> samples;

    // Throws if the file is missing, broken or longer than ten minutes.
    static Recording Read(const std::string& path);
};
} // namespace Engine
