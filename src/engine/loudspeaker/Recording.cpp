/*
 * Decodes a whole Ogg Vorbis file into 16-bit samples of one channel. The file is first loaded
 * into memory, from which the decoder draws its bytes through a callback. Blocks are then averaged
 * over their channels and appended until the decoder reports the end.
 */
#include "engine/loudspeaker/Recording.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include <algorithm>
#include <memory>
#include <vorbis/vorbisfile.h>

namespace Engine {
namespace {
constexpr std::size_t MaxSeconds = 600;

struct Source {
    Bytes bytes;
    std::size_t next = 0;
};

// Answers like fread, in whole items, with 0 at the end. `next` never passes the size, so the
// subtraction can't wrap.
std::size_t ReadMore(void* into, std::size_t size, std::size_t count, void* from) {
    Source& source = *static_cast<Source*>(from);
    const std::size_t length = std::min(size * count, source.bytes.size() - source.next);
    std::copy_n(source.bytes.begin() + static_cast<std::ptrdiff_t>(source.next), length,
                static_cast<std::uint8_t*>(into));
    source.next += length;
    return size > 0 ? length / size : 0;
}
} // namespace

Recording Recording::Read(const std::string& path) {
    Source source{File::ReadBytes(path)};
    OggVorbis_File file;
    // Without a seek callback the decoder reads strictly forwards; without a close callback the
    // bytes stay with `source`, which outlives the closer below.
    if (ov_open_callbacks(&source, &file, nullptr, 0, {&ReadMore, nullptr, nullptr, nullptr}) != 0)
        throw Error(path + " is no Ogg Vorbis recording.");
    const std::unique_ptr<OggVorbis_File, int (*)(OggVorbis_File*)> closer(&file, &ov_clear);

    const vorbis_info& info = *ov_info(&file, -1);
    Recording recording{static_cast<int>(info.rate), {}};
    for (;;) {
        float** channels = nullptr;
        int section = 0;
        const long count = ov_read_float(&file, &channels, 4096, &section);
        if (count == 0) return recording;
        if (count < 0) throw Error(path + " is a broken recording.");
        if (recording.samples.size() / recording.sampleRate > MaxSeconds) throw Error(path + " is too long.");

        const int channelCount = ov_info(&file, -1)->channels;
        for (long i = 0; i < count; ++i) {
            float sum = 0;
            for (int channel = 0; channel < channelCount; ++channel) sum += channels[channel][i];
            // Decoded values can pass 1, which would overflow 16 bits. Channels of 0.5 and -0.1
            // give 0.2, stored as 6553.
            const float sample = std::clamp(sum / static_cast<float>(channelCount), -1.0f, 1.0f);
            recording.samples.push_back(static_cast<std::int16_t>(sample * 32767));
        }
    }
}
} // namespace Engine
