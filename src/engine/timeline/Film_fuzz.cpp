// The header and the pictures of a film.
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/render/Texture.h"
#include "engine/timeline/FilmHeader.h"
#include "engine/timeline/FilmPictures.h"

using namespace Engine;

static void Play(const std::shared_ptr<const Bytes>& film) {
    static const Ref<RenderTexture> screen = new RenderTexture(16, 9);
    FilmHeader header;
    try {
        header.Take(0, *film);
    } catch (const Error&) {
        return;
    }
    if (!header.Done() || header.Track().pictures.empty()) return;
    FilmPictures pictures(header.Track(), film);
    for (const double time : {0.0, 1.0, 0.5}) pictures.Show(time, *screen);
}

// Chance would hardly find a whole film, so the input also changes the sample's: three bytes are a place, counted from
// the end, where the header stands, and what goes there.
static std::shared_ptr<const Bytes> Damaged(BytesView input) {
    static const Bytes whole = File::ReadBytes("content/Raw/story/lanterns.mp4");
    Bytes film = whole;
    for (std::size_t i = 0; i + 2 < input.size(); i += 3)
        film[film.size() - 1 - (input[i] << 8 | input[i + 1])] = input[i + 2];
    return std::make_shared<const Bytes>(std::move(film));
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    Play(std::make_shared<const Bytes>(data, data + size));
    Play(Damaged({data, size}));
    return 0;
}
