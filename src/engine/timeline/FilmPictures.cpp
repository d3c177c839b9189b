/*
 * Shows the picture of a given moment by decoding as little of the film as it can. Show calls
 * DecodeTo, which goes on from the last decoded picture or has Begin restart the decoder at a key
 * picture, and then Convert paints the planes into the texture. Read fetches one picture from
 * memory or from the file and rewrites it for the decoder. `next`, `shown` and `shownTime` carry
 * the state from one call to the next. The track needs at least one picture, and without
 * `content`, ReadFrom has to come before Show.
 */
#include "engine/timeline/FilmPictures.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/render/Texture.h"
#include <algorithm>
#include <wels/codec_api.h>

namespace Engine {
namespace {
// Bounds the memory that Read reserves for a size that the header merely claims.
constexpr std::uint32_t maxPictureBytes = 32 << 20;

// Units are told apart by start codes here, and by their length in the file.
void AddUnit(Bytes& units, BytesView unit) {
    units.insert(units.end(), {0, 0, 0, 1});
    units.insert(units.end(), unit.begin(), unit.end());
}
} // namespace

FilmPictures::FilmPictures(FilmTrack filmTrack, std::shared_ptr<const Bytes> content)
    : track(std::move(filmTrack)), film(std::move(content)) {}

FilmPictures::~FilmPictures() {
    // The decoder is created on the first call of Begin, so there may be none.
    if (!decoder) return;
    decoder->Uninitialize();
    WelsDestroyDecoder(decoder);
}

void FilmPictures::ReadFrom(const std::string& path) { file.emplace(path, File::Mode::Read); }

// Once a picture has failed, `isBroken` stays set and later calls return at once. The result is
// also false while the decoder has given out no picture yet.
bool FilmPictures::Show(double time, RenderTexture& into) {
    if (isBroken) return false;
    isBroken = !Log::Guard("a film's picture", [&] {
        DecodeTo(time);
        if (shown) Convert(*shown, into);
    });
    return !isBroken && shown;
}

// Starts at a picture that needs no earlier one.
void FilmPictures::Begin(std::size_t picture) {
    if (decoder)
        decoder->Uninitialize();
    else if (WelsCreateDecoder(&decoder) != 0)
        throw Error("there is no H.264 decoder");
    SDecodingParam settings{};
    settings.sVideoProperty.eVideoBsType = VIDEO_BITSTREAM_AVC;
    settings.eEcActiveIdc = ERROR_CON_SLICE_COPY;
    int quiet = WELS_LOG_QUIET;
    decoder->SetOption(DECODER_OPTION_TRACE_LEVEL, &quiet);
    if (decoder->Initialize(&settings) != 0) throw Error("the H.264 decoder doesn't start");
    // The old planes belonged to the decoder before its restart. The time of -1 lets DecodeTo's
    // loop run even for a picture at 0.
    shown.reset();
    shownTime = -1;
    next = picture;
    Bytes units;
    for (const Bytes& set : track.settings) AddUnit(units, set);
    Decode(units, picture);
}

void FilmPictures::DecodeTo(double time) {
    // The picture that shows at this moment, and the last one before it that can be decoded alone.
    double wanted = track.pictures[0].time;
    // Pictures are in decoding order, so their times may jump and the whole list is searched. With
    // times 0, 0.12, 0.04 and 0.08, the moment 0.1 wants 0.08. A moment before all pictures gets
    // the first entry's time.
    std::size_t key = 0;
    for (std::size_t i = 0; i < track.pictures.size(); ++i) {
        if (track.pictures[i].time > time) continue;
        wanted = std::max(wanted, track.pictures[i].time);
        if (track.pictures[i].isKey) key = i;
    }
    // Restarts to go back, or to leap ahead: with `next` at 10 and a key picture at 48, the 38
    // between needn't be decoded. If `shownTime` already equals `wanted`, nothing is decoded at
    // all.
    if (!decoder || shownTime > wanted || key > next) Begin(key);
    while (shownTime < wanted && next < track.pictures.size()) {
        const std::size_t picture = next++;
        Decode(Read(track.pictures[picture]), picture);
    }
    while (shownTime < wanted) { // what it has held back to put it in order
        const double before = shownTime;
        Decode({}, track.pictures.size() - 1);
        // A flush that brings no later picture means that the decoder is empty; without this the
        // loop wouldn't end.
        if (shownTime <= before) return;
    }
}

void FilmPictures::Decode(const Bytes& units, std::size_t picture) {
    SBufferInfo info{};
    // The decoder may give out another picture than the one just put in, so the index travels
    // along as a time stamp: 3 goes in as 4 and is turned back into 3 below.
    info.uiInBsTimeStamp = picture + 1;
    unsigned char* parts[3] = {};
    const auto state = units.empty()
                           ? decoder->FlushFrame(parts, &info)
                           : decoder->DecodeFrame2(units.data(), static_cast<int>(units.size()), parts, &info);
    if (state != dsErrorFree && !(state & dsDataErrorConcealed)) throw Error("the film is damaged");
    // No picture came out, so `shown` and `shownTime` stay, and DecodeTo feeds the next one.
    if (info.iBufferStatus != 1) return;
    const auto& size = info.UsrData.sSystemBuffer;
    shown = Planes{
        {info.pDst[0], info.pDst[1], info.pDst[2]}, {size.iStride[0], size.iStride[1]}, size.iWidth, size.iHeight};
    const std::size_t of = std::clamp<std::size_t>(info.uiOutYuvTimeStamp, 1, track.pictures.size()) - 1;
    shownTime = track.pictures[of].time;
}

Bytes FilmPictures::Read(const FilmTrack::Picture& picture) {
    if (picture.size > maxPictureBytes || picture.at < 0) throw Error("a picture of the film has a wrong size");
    Bytes packed(picture.size);
    if (film) {
        if (picture.at + picture.size > static_cast<std::int64_t>(film->size())) throw Error("the film is cut off");
        std::copy_n(film->begin() + picture.at, picture.size, packed.begin());
    } else {
        file->Seek(picture.at);
        if (file->Read(packed) != packed.size()) throw Error("the film is cut off");
    }

    Bytes units;
    const auto head = static_cast<std::size_t>(track.lengthBytes);
    // With lengths of 4 bytes, 00 00 00 05 and five bytes become 00 00 00 01 and the same five. A
    // rest too short for a length is ignored.
    for (std::size_t at = 0; at + head <= packed.size();) {
        std::size_t size = 0;
        for (std::size_t i = 0; i < head; ++i) size = size << 8 | packed[at + i];
        at += head;
        // Compared with what is left, as `at + size` could overflow with a huge size.
        if (size > packed.size() - at) throw Error("a picture of the film is cut off");
        AddUnit(units, BytesView(packed).subspan(at, size));
        at += size;
    }
    return units;
}

// BT.709 in 8-bit fixed point, from the range that films use. The nearest pixel is taken.
void FilmPictures::Convert(const Planes& planes, RenderTexture& into) {
    const auto canvas = into.ToPaint();
    // The film's column for each column of the canvas, worked out once for all rows.
    std::vector<int> columns(static_cast<std::size_t>(canvas.width));
    for (int x = 0; x < canvas.width; ++x) columns[static_cast<std::size_t>(x)] = x * planes.width / canvas.width;
    const auto byte = [](int value) { return static_cast<std::uint8_t>(std::clamp(value >> 8, 0, 255)); };
    for (int y = 0; y < canvas.height; ++y) {
        // The canvas begins at the bottom: with 36 rows for a film of 720, y = 0 takes row 35 *
        // 720 / 36 = 700.
        const int row = (canvas.height - 1 - y) * planes.height / canvas.height; // films begin at the top
        const unsigned char* light = planes.parts[0] + row * planes.strides[0];
        // The colour planes have half the width and height and share one stride.
        const unsigned char* blue = planes.parts[1] + row / 2 * planes.strides[1];
        const unsigned char* red = planes.parts[2] + row / 2 * planes.strides[1];
        Color32* pixel = &canvas.pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(canvas.width)];
        for (const int x : columns) {
            // Stretches 16…235 to 0…255, with 128 for rounding: 235 gives 298 * 219 + 128 = 65390,
            // and the shift by 8 makes that 255.
            const int base = 298 * (light[x] - 16) + 128;
            const int u = blue[x / 2] - 128, v = red[x / 2] - 128;
            *pixel++ = {byte(base + 459 * v), byte(base - 55 * u - 136 * v), byte(base + 541 * u), 255};
        }
    }
}
} // namespace Engine
