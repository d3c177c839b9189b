#include "engine/timeline/FilmHeader.h"
#include "engine/Error.h"
#include <algorithm>
#include <string_view>

namespace Engine {
namespace {
constexpr std::uint64_t largestHeader = 64 << 20;

std::uint64_t Number(BytesView bytes, std::size_t at, std::size_t width) {
    if (at + width > bytes.size()) throw Error("the film's header is cut off");
    std::uint64_t value = 0;
    for (std::size_t i = 0; i < width; ++i) value = value << 8 | bytes[at + i];
    return value;
}

struct Box {
    std::string_view kind;
    std::uint64_t size = 0; // 0: to the end of the file
    std::size_t head = 8;
};

Box BoxAt(BytesView bytes) {
    Box box{{reinterpret_cast<const char*>(bytes.data()) + 4, 4}, Number(bytes, 0, 4)};
    if (box.size == 1) box = {box.kind, Number(bytes, 8, 8), 16};
    if ((box.size && box.size < box.head) || box.size > std::uint64_t(1) << 62) throw Error("this is no MP4 film");
    return box;
}

// The content of the first box of a kind within another one's; empty when there is none.
BytesView Find(BytesView bytes, std::string_view kind) {
    while (bytes.size() >= 16) {
        const Box box = BoxAt(bytes);
        const std::size_t size = box.size && box.size < bytes.size() ? box.size : bytes.size();
        if (box.kind == kind) return bytes.subspan(box.head, size - box.head);
        bytes = bytes.subspan(size);
    }
    return {};
}
} // namespace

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
        if (known.size > held.size())
            needed = known.size;
        else
            ReadMovie(BytesView(held).subspan(known.head, known.size - known.head));
        return;
    }
    if (!known.size) throw Error("the film has no header");
    box += static_cast<std::int64_t>(known.size);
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
    seconds = static_cast<double>(length) / static_cast<double>(perSecond);
}
} // namespace Engine
