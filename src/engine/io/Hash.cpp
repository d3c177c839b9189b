/*
 * Computes digests with OpenSSL, CRC-32 with zlib and a small hash of text. The variants for files
 * read blocks of 64 KiB and carry the state from one to the next, so memory use doesn't grow with
 * the file.
 */
#include "engine/io/Hash.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/text/Text.h"
#include <memory>
#include <openssl/evp.h>
#include <zlib.h>

namespace Engine {
// `n` must be the digest length of `kind`, because OpenSSL writes that many bytes whatever the
// array holds.
template <std::size_t n>
static std::array<std::uint8_t, n> Digest(BytesView bytes, const EVP_MD* kind) {
    std::array<std::uint8_t, n> digest;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, kind, nullptr))
        throw Error("this system lacks a hash");
    return digest;
}

std::array<std::uint8_t, 16> Md5(BytesView bytes) { return Digest<16>(bytes, EVP_md5()); }

Sha256Digest Sha256(BytesView bytes) { return Digest<32>(bytes, EVP_sha256()); }

std::uint32_t Crc32(BytesView bytes, std::uint32_t before) {
    // An empty view may have a null pointer, for which zlib returns its start value and would lose
    // `before`.
    return bytes.empty() ? before : static_cast<std::uint32_t>(crc32_z(before, bytes.data(), bytes.size()));
}

template <class Take>
static void ForEachBlock(const std::string& path, Take take) {
    File::Stream file(path, File::Mode::Read);
    std::array<std::uint8_t, 64 * 1024> block;
    while (const std::size_t size = file.Read(block)) take(BytesView(block).first(size));
}

Sha256Digest Sha256OfFile(const std::string& path) {
    // The smart pointer frees the context even when reading the file throws.
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    if (!context || !EVP_DigestInit(context.get(), EVP_sha256())) throw Error("this system lacks a hash");

    ForEachBlock(path, [&](BytesView block) { EVP_DigestUpdate(context.get(), block.data(), block.size()); });
    Sha256Digest digest;
    EVP_DigestFinal(context.get(), digest.data(), nullptr);
    return digest;
}

std::uint32_t Crc32OfFile(const std::string& path) {
    std::uint32_t crc = 0;
    // Each result is the start of the next block, so the sum equals that of the whole file at
    // once.
    ForEachBlock(path, [&](BytesView block) { crc = Crc32(block, crc); });
    return crc;
}

std::int32_t TextHash(std::string_view text) {
    std::uint32_t sums[] = {5381, 5381};
    std::size_t turn = 0;
    for (const char16_t unit : Text::Units(text)) {
        // Units go to the two sums in turn. For "a" the first becomes 5381 * 33 ^ 97 = 177604 and
        // the second stays 5381. Unsigned, so that overflow wraps around.
        std::uint32_t& sum = sums[turn++ % 2];
        sum = sum * 33 ^ unit;
    }
    return std::int32_t(sums[0] + sums[1] * 1566083941u);
}
} // namespace Engine
