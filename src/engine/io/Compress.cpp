/*
 * Packs and unpacks whole blocks of memory with zlib. Both public ways to inflate share one loop
 * and differ only in the window bits. The loop lets the result grow step by step up to the
 * caller's limit, as the data doesn't tell its size beforehand.
 */
#include "engine/io/Compress.h"
#include "engine/Error.h"
#include <algorithm>
#include <climits>
#include <zlib.h>

namespace Engine {
Bytes Compress(BytesView bytes) {
    // The largest size the result can have, so room can't run out. The call then puts the real
    // size into the same variable.
    uLongf size = compressBound(bytes.size());
    Bytes result(size);
    if (compress(result.data(), &size, bytes.data(), bytes.size()) != Z_OK) throw Error("can't compress");
    result.resize(size);
    return result;
}

static Bytes Inflate(BytesView bytes, std::size_t most, int windowBits) {
    if (bytes.size() > UINT_MAX) throw Error("the compressed data is too long");
    z_stream stream{};
    // zlib takes a pointer to non-const data here but doesn't write to it.
    stream.next_in = const_cast<Bytef*>(bytes.data());
    stream.avail_in = uInt(bytes.size());
    if (inflateInit2(&stream, windowBits) != Z_OK) throw Error("can't inflate");

    // Frees zlib's state on every way out, also when growing the result throws.
    struct End {
        z_stream& stream;

        ~End() { inflateEnd(&stream); }
    } end{stream};

    // A first guess: 100 bytes start with room for 464, which then doubles as needed.
    Bytes result(std::min(most, bytes.size() * 4 + 64));
    for (std::size_t size = 0;;) {
        const std::size_t room = std::min<std::size_t>(result.size() - size, UINT_MAX);
        // Set anew in each round, because growing may have moved the result.
        stream.next_out = result.data() + size;
        stream.avail_out = uInt(room);
        const int status = inflate(&stream, Z_NO_FLUSH);
        size += room - stream.avail_out;
        if (status == Z_STREAM_END) {
            result.resize(size);
            return result;
        }
        // Z_BUF_ERROR only means that no progress was possible; the checks below find out why.
        if (status != Z_OK && status != Z_BUF_ERROR)
            throw Error(std::string("corrupt compressed data: ") + (stream.msg ? stream.msg : zError(status)));
        // With room left over, the input must have run out before the end mark.
        if (stream.avail_out > 0) throw Error("corrupt compressed data: it ends too early");
        if (size == most) throw Error("the compressed data holds more than " + std::to_string(most) + " bytes");
        if (size == result.size()) result.resize(std::min(most, size * 2));
    }
}

Bytes Inflate(BytesView bytes, std::size_t most) { return Inflate(bytes, most, MAX_WBITS); }

// Negative window bits tell zlib to expect neither header nor checksum.
Bytes InflateRaw(BytesView bytes, std::size_t most) { return Inflate(bytes, most, -MAX_WBITS); }
} // namespace Engine
