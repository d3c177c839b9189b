// The header and the pictures of a film.
#include "engine/Error.h"
#include "engine/render/Texture.h"
#include "engine/timeline/FilmHeader.h"
#include "engine/timeline/FilmPictures.h"

using namespace Engine;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const auto film = std::make_shared<const Bytes>(data, data + size);
    FilmHeader header;
    try {
        header.Take(0, *film);
    } catch (const Error&) {
        return 0;
    }
    if (!header.Done() || header.Track().pictures.empty()) return 0;
    static const Ref<RenderTexture> screen = new RenderTexture(16, 9);
    FilmPictures pictures(header.Track(), film);
    for (const double time : {0.0, 1.0, 0.5}) pictures.Show(time, *screen);
    return 0;
}
