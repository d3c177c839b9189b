/*
 * Reads the length and the H.264 picture table of an MP4 film from pieces of the file, without
 * needing the pictures themselves. Take gathers bytes of the top-level box that starts at `box`,
 * and ReadBox decides, once `needed` bytes are held, to step over that box, to gather it whole or
 * to parse it. Only "moov" is gathered whole; ReadMovie then looks up its inner boxes with Find
 * and fills `track` through ReadTrack. `seconds` is set last, and that is what ends the loop in
 * Take.
 */
#include "engine/timeline/FilmHeader.h"
#include "engine/Error.h"
#include <algorithm>
#include <initializer_list>
#include <string_view>

namespace Engine {
namespace {
// A "moov" box is held in memory whole, so the size it claims is checked against 64 MiB before
// `needed` is raised to it.
constexpr std::uint64_t largestHeader = 64 << 20;

// Big-endian: the bytes 01 02 give 258. An empty view throws as well, so a missing box becomes an
// Error as soon as a number is read from it.
std::uint64_t Number(BytesView bytes, std::size_t at, std::size_t width) {
    if (at + width > bytes.size()) throw Error("the film's header is cut off");
    std::uint64_t value = 0;
    for (std::size_t i = 0; i < width; ++i) value = value << 8 | bytes[at + i];
    return value;
}

// `kind` points into the bytes that BoxAt was given, so it is valid only while these stay in
// place. `size` includes the head.
struct Box {
    std::string_view kind;
    std::uint64_t size = 0; // 0: to the end of the file
    std::size_t head = 8;
};

// Needs 16 bytes: the kind is taken unchecked, and a size of 1 says that the real one follows in
// bytes 8 to 15.
Box BoxAt(BytesView bytes) {
    Box box{{reinterpret_cast<const char*>(bytes.data()) + 4, 4}, Number(bytes, 0, 4)};
    if (box.size == 1) box = {box.kind, Number(bytes, 8, 8), 16};
    // A size below the head's would make `size - head` wrap around in the callers, and one above
    // 2^62 may not fit a signed place in the file.
    if ((box.size && box.size < box.head) || box.size > std::uint64_t(1) << 62) throw Error("this is no MP4 film");
    return box;
}

// The contents of all boxes of a kind within another one's.
std::vector<BytesView> FindAll(BytesView bytes, std::string_view kind) {
    std::vector<BytesView> found;
    // BoxAt needs 16 bytes, so a shorter rest is passed over. A box that claims more than there is
    // gets clipped to the end.
    while (bytes.size() >= 16) {
        const Box box = BoxAt(bytes);
        const std::size_t size = box.size && box.size < bytes.size() ? box.size : bytes.size();
        if (box.kind == kind) found.push_back(bytes.subspan(box.head, size - box.head));
        bytes = bytes.subspan(size);
    }
    return found;
}

// The content of the first one; empty when there is none.
BytesView Find(BytesView bytes, std::string_view kind) {
    const auto all = FindAll(bytes, kind);
    return all.empty() ? BytesView() : all[0];
}

// Goes one level down for each kind. A missing step gives an empty view, in which nothing more is
// found, so callers need to check only the result.
BytesView Find(BytesView bytes, std::initializer_list<std::string_view> path) {
    for (const std::string_view kind : path) bytes = Find(bytes, kind);
    return bytes;
}

// Keeps `count * width` from overflowing. It also bounds tables with rows of width 0, whose count
// the size of the box can't limit.
constexpr std::size_t maxPictures = 10'000'000;

// A table within a box: after its version, the number of rows, then the rows.
class Rows {
  public:
    // `head` is how many bytes precede the number of rows. A missing box counts as a table without
    // rows: `first` is then beyond its end, and the `max` lets that pass.
    Rows(BytesView box, std::size_t rowWidth, std::size_t head = 4) : bytes(box), first(head + 4), width(rowWidth) {
        if (!box.empty()) count = static_cast<std::size_t>(Number(box, head, 4));
        if (count > maxPictures || first + count * width > std::max(first, box.size()))
            throw Error("a table of the film is cut off");
    }

    std::size_t Count() const { return count; }

    // Columns are counted in cells: with rows of 12 bytes and `first` at 8, row 2, column 1 is
    // read at 8 + 24 + 4 = 36.
    std::uint64_t At(std::size_t row, std::size_t column = 0, std::size_t cell = 4) const {
        return Number(bytes, first + row * width + column * cell, cell);
    }

  private:
    BytesView bytes;
    std::size_t first, width, count = 0;
};

// Reads "avcC": the size of the lengths within pictures, and the decoder's settings.
void ReadSettings(BytesView box, FilmTrack& track) {
    track.lengthBytes = static_cast<int>(Number(box, 4, 1) & 3) + 1;
    std::size_t at = 5;
    // Two lists follow each other; the number of sets is in the low five bits of its byte for the
    // first and in the whole byte for the second, so 0xE1 means one set there.
    for (const std::uint64_t mask : {31, 255}) {
        const std::uint64_t sets = Number(box, at++, 1) & mask;
        for (std::uint64_t i = 0; i < sets; ++i) {
            const std::size_t size = Number(box, at, 2);
            if (at + 2 + size > box.size()) throw Error("the film's settings are cut off");
            track.settings.emplace_back(box.begin() + static_cast<std::ptrdiff_t>(at + 2),
                                        box.begin() + static_cast<std::ptrdiff_t>(at + 2 + size));
            at += 2 + size;
        }
    }
}

// Pictures lie in chunks; how many in each is told for runs of chunks.
void ReadPlaces(BytesView samples, FilmTrack& track) {
    const BytesView wide = Find(samples, "co64");
    const std::size_t width = wide.empty() ? 4 : 8;
    const Rows chunks(wide.empty() ? Find(samples, "stco") : wide, width);
    const Rows runs(Find(samples, "stsc"), 12);
    std::size_t next = 0;
    for (std::size_t run = 0; run < runs.Count(); ++run) {
        // Chunks are numbered from 1 in the table, and a run lasts until the next one's first
        // chunk. With runs from 1 and 4 and ten chunks, the first covers the indices 0 to 2, the
        // second 3 to 9. A first chunk of 0 wraps to a huge index, which leaves that run empty.
        const std::uint64_t end = run + 1 < runs.Count() ? runs.At(run + 1) - 1 : chunks.Count();
        for (std::uint64_t chunk = runs.At(run) - 1; chunk < std::min<std::uint64_t>(end, chunks.Count()); ++chunk) {
            auto at = static_cast<std::int64_t>(chunks.At(chunk, 0, width));
            // Pictures lie back to back in a chunk: if it begins at 1000 and the sizes are 300 and
            // 200, they are at 1000 and 1300. So the sizes have to be filled in before.
            for (std::uint64_t i = 0; i < runs.At(run, 1) && next < track.pictures.size(); ++i) {
                track.pictures[next].at = at;
                at += track.pictures[next++].size;
            }
        }
    }
    // Pictures that no chunk holds have no place in the file and are dropped.
    track.pictures.resize(next);
}

void ReadTimes(BytesView samples, double perSecond, FilmTrack& track) {
    const Rows lengths(Find(samples, "stts"), 8);
    const Rows shifts(Find(samples, "ctts"), 8); // of pictures that aren't shown in the order of decoding
    // Each row is a count and a value for that many pictures in a row. Rows beyond the last
    // picture are ignored.
    const auto forEach = [&](const Rows& rows, const auto& work) {
        std::size_t next = 0;
        for (std::size_t row = 0; row < rows.Count(); ++row)
            for (std::uint64_t i = 0; i < rows.At(row) && next < track.pictures.size(); ++i)
                work(track.pictures[next++], static_cast<std::int32_t>(rows.At(row, 1)));
    };
    // Summed in ticks and divided only for each picture, so rounding doesn't add up: at 600 ticks
    // a second and 20 for each picture, the third is at 40 / 600 s.
    double now = 0;
    forEach(lengths, [&](FilmTrack::Picture& picture, std::int32_t length) {
        picture.time = now / perSecond;
        now += length;
    });
    // Adds to the times set above, so it has to come second. Shifts are signed and may move a
    // picture to an earlier time.
    forEach(shifts, [&](FilmTrack::Picture& picture, std::int32_t shift) { picture.time += shift / perSecond; });
}

// Returns a track without pictures when it isn't "avc1", and ReadMovie then tries the next one.
FilmTrack ReadTrack(BytesView media) {
    FilmTrack track;
    const BytesView samples = Find(media, {"minf", "stbl"});
    const BytesView kinds = Find(samples, "stsd");
    constexpr std::size_t entryHead = 78; // size, resolution, the encoder's name
    const BytesView entry = kinds.size() > 8 ? Find(kinds.subspan(8), "avc1") : BytesView();
    if (entry.size() <= entryHead) return track;
    ReadSettings(Find(entry.subspan(entryHead), "avcC"), track);

    const BytesView sizes = Find(samples, "stsz");
    const std::uint64_t sameSize = Number(sizes, 4, 4);
    // A common size stands between the version and the count, hence the 8. When it isn't 0, no
    // rows follow and their width is 0.
    const Rows each(sizes, sameSize ? 0 : 4, 8);
    track.pictures.resize(each.Count());
    for (std::size_t i = 0; i < each.Count(); ++i)
        track.pictures[i].size = static_cast<std::uint32_t>(sameSize ? sameSize : each.At(i));
    ReadPlaces(samples, track);

    const BytesView clock = Find(media, "mdhd");
    // In version 1 the two dates before the rate take 8 bytes each instead of 4, which moves it
    // from 12 to 20.
    const auto perSecond = static_cast<double>(Number(clock, Number(clock, 0, 1) == 1 ? 20 : 12, 4));
    ReadTimes(samples, std::max(perSecond, 1.0), track);
    const BytesView keyBox = Find(samples, "stss");
    const Rows keys(keyBox, 4); // without this table, every picture is one
    for (FilmTrack::Picture& picture : track.pictures) picture.isKey = keyBox.empty();
    for (std::size_t i = 0; i < keys.Count(); ++i)
        if (const std::uint64_t number = keys.At(i); number >= 1 && number <= track.pictures.size())
            track.pictures[number - 1].isKey = true;
    return track;
}
} // namespace

// One piece may finish several boxes, hence the loop. `at` stays the place of the first byte in
// `bytes`, and the bytes just taken are skipped in the next round, because Wanted has moved past
// them.
void FilmHeader::Take(std::int64_t at, BytesView bytes) {
    while (!Done()) {
        const std::int64_t skip = Wanted() - at;
        if (skip < 0) throw Error("a part of the film is missing");
        if (skip >= static_cast<std::int64_t>(bytes.size())) return;
        bytes = bytes.subspan(static_cast<std::size_t>(skip));
        const std::size_t taken = std::min(needed - held.size(), bytes.size());
        held.insert(held.end(), bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(taken));
        at += skip;
        if (held.size() == needed) ReadBox();
    }
}

void FilmHeader::ReadBox() {
    const Box known = BoxAt(held);
    if (box == 0 && known.kind != "ftyp") throw Error("this is no MP4 film");
    if (known.kind == "moov") {
        if (!known.size || known.size > largestHeader) throw Error("the film's header has a wrong size");
        // A "moov" box comes here twice: of one with 130 bytes, 16 are held at first and `needed`
        // becomes 130; the second time it is parsed.
        if (known.size > held.size())
            needed = known.size;
        else
            ReadMovie(BytesView(held).subspan(known.head, known.size - known.head));
        return;
    }
    // Such a box reaches to the end of the file, so no header can follow it.
    if (!known.size) throw Error("the film has no header");
    box += static_cast<std::int64_t>(known.size);
    // A box of 8 bytes leaves the first 8 of its successor in `held`, and these have to stay.
    // `known.kind` points into `held` and is no longer valid after this.
    held.erase(held.begin(),
               held.begin() + static_cast<std::ptrdiff_t>(std::min<std::uint64_t>(known.size, held.size())));
}

void FilmHeader::ReadMovie(BytesView movie) {
    const BytesView header = Find(movie, "mvhd");
    if (header.empty()) throw Error("the film's header tells no length");
    const bool isLong = header[0] == 1;
    const std::uint64_t perSecond = Number(header, isLong ? 20 : 12, 4);
    std::uint64_t length = Number(header, isLong ? 24 : 16, isLong ? 8 : 4);
    // A film in fragments tells its length elsewhere.
    if (const BytesView whole = Find(Find(movie, "mvex"), "mehd"); !length && !whole.empty())
        length = Number(whole, 4, whole[0] == 1 ? 8 : 4);
    if (!perSecond) throw Error("the film's header tells no length");
    for (const BytesView one : FindAll(movie, "trak")) {
        const BytesView media = Find(one, "mdia");
        if (track.pictures.empty()) track = ReadTrack(media);
    }
    // Makes Done() true, even for a length of 0.
    seconds = static_cast<double>(length) / static_cast<double>(perSecond);
}
} // namespace Engine
