/*
 * Packs assets into one run of bytes, reads such bytes back, and maps files into memory.
 * BundleWriter gathers table entries and contents in two parallel lists, and Finish works out
 * where each content lies. BundleFile checks the head and the whole table once, when it is made,
 * and keeps only a view of the bytes, so the mapping or buffer under it has to outlive it. Read
 * relies on these checks and unpacks one asset at a time.
 */
#include "engine/bundle/BundleFile.h"
#include "engine/Error.h"
#include "engine/io/ByteStream.h"
#include "engine/io/Compress.h"
#include "engine/text/Text.h"
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

namespace Engine {
static constexpr char mark[] = "SQBUNDLE";
static constexpr std::uint32_t version = 1;
static constexpr std::size_t headLength = 16;

FileView::FileView(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);

    struct stat facts {};

    void* data = MAP_FAILED;
    if (file >= 0 && fstat(file, &facts) == 0 && facts.st_size > 0)
        data = mmap(nullptr, std::size_t(facts.st_size), PROT_READ, MAP_PRIVATE, file, 0);
    // Taken before close, which may overwrite errno. An empty file is not mapped and leaves no
    // errno of its own, so it counts as EIO.
    const int reason = facts.st_size > 0 || file < 0 ? errno : EIO;
    if (file >= 0) close(file);
    if (data == MAP_FAILED) throw Error("can't read " + path + ": " + std::strerror(reason));
    bytes = {static_cast<const std::uint8_t*>(data), std::size_t(facts.st_size)};
}

FileView::~FileView() { munmap(const_cast<std::uint8_t*>(bytes.data()), bytes.size()); }

BundleFile::BundleFile(BytesView all) {
    ByteReader head(all);
    char start[sizeof mark - 1] = {};
    // Input shorter than a head leaves start zeroed and so fails the comparison with the mark,
    // before version and table length are read.
    if (all.size() >= headLength) head.ReadInto(start, sizeof start);
    if (std::memcmp(start, mark, sizeof start) != 0) throw Error("it is no bundle");
    if (head.Read<std::uint32_t>() != version) throw Error("it has an unknown version");
    const auto tableLength = head.Read<std::uint32_t>();
    if (tableLength > head.Left()) throw Error("it is cut off");

    ByteReader table(all.subspan(headLength, tableLength));
    name = table.ReadText();
    const auto length = table.Read<std::uint64_t>();
    if (length > all.size()) throw Error("it is cut off");
    if (length < headLength + tableLength) throw Error("its length is wrong");
    bytes = all.first(length);
    const auto count = table.Read<std::uint32_t>();
    // An entry takes at least 26 bytes: 1 for the flag, 24 for three numbers and some for its
    // path's length. With 60 bytes left, a count of 3 is refused before resize asks for memory.
    if (count > table.Left() / 26) throw Error("its table is wrong");
    entries.resize(count);
    for (Entry& entry : entries) {
        entry.path = table.ReadText();
        entry.compressed = table.Read<bool>();
        entry.start = table.Read<std::uint64_t>();
        entry.stored = table.Read<std::uint64_t>();
        entry.length = table.Read<std::uint64_t>();
        // The subtraction can't wrap, as start was compared first; start + stored could. In a
        // bundle of 100 bytes, start 90 with stored 20 fails, since 20 > 10.
        if (entry.start > length || entry.stored > length - entry.start || entry.length > MaxInflatedBytes ||
            (!entry.compressed && entry.length != entry.stored))
            throw Error("its table is wrong at " + entry.path);
    }
}

Bytes BundleFile::Read(const Entry& entry) const {
    const BytesView stored = bytes.subspan(entry.start, entry.stored);
    if (!entry.compressed) return {stored.begin(), stored.end()};
    Bytes unpacked = Inflate(stored, entry.length);
    if (unpacked.size() != entry.length) throw Error("the asset has a wrong length");
    return unpacked;
}

std::uint32_t BundleFile::Crc() const { return static_cast<std::uint32_t>(crc32_z(0, bytes.data(), bytes.size())); }

void BundleWriter::Add(std::string path, BytesView bytes) {
    if (!paths.insert(Text::Lower(path)).second) throw Error("the bundle " + name + " has two assets at " + path);
    Bytes content = Compress(bytes);
    // Divides first, so below 16 bytes the limit is 0 and the content stays as it is. Of 160
    // bytes, packing has to leave fewer than 150.
    const bool helps = content.size() < bytes.size() / 16 * 15;
    if (!helps) content.assign(bytes.begin(), bytes.end());
    entries.push_back({std::move(path), helps, 0, content.size(), bytes.size()});
    contents.push_back(std::move(content));
}

Bytes BundleWriter::Finish() const {
    // Places depend on the table's own length, so the table is built twice: from 0 to measure it,
    // then from the real start. With a table of 84 bytes the first asset starts at 100, and if it
    // stores 10, the next at 110.
    auto table = [&](std::uint64_t start) {
        std::uint64_t length = start;
        for (auto& entry : entries) length += entry.stored;
        ByteStream stream;
        stream.WriteText(name);
        stream.Write<std::uint64_t>(length);
        stream.Write<std::uint32_t>(entries.size());
        for (auto& entry : entries) {
            stream.WriteText(entry.path);
            stream.Write<bool>(entry.compressed);
            for (std::uint64_t number : {start, entry.stored, entry.length}) stream.Write<std::uint64_t>(number);
            start += entry.stored;
        }
        return stream;
    };
    const std::size_t tableLength = table(0).Length(); // the same whatever the numbers are
    ByteStream all;
    all.WriteBytes(Text::BytesOf(mark));
    all.Write<std::uint32_t>(version);
    all.Write<std::uint32_t>(tableLength);
    all.WriteBytes(table(headLength + tableLength).Bytes());
    for (auto& content : contents) all.WriteBytes(content);
    return all.Take();
}
} // namespace Engine
