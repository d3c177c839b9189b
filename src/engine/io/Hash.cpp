#include "engine/io/Hash.h"
#include "engine/Error.h"
#include "engine/text/Text.h"
#include <openssl/evp.h>

namespace Engine {
template <std::size_t n>
static std::array<std::uint8_t, n> Digest(BytesView bytes, const EVP_MD* kind) {
    std::array<std::uint8_t, n> digest;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, kind, nullptr))
        throw Error("this system lacks a hash");
    return digest;
}

std::array<std::uint8_t, 16> Md5(BytesView bytes) { return Digest<16>(bytes, EVP_md5()); }

std::array<std::uint8_t, 32> Sha256(BytesView bytes) { return Digest<32>(bytes, EVP_sha256()); }

std::int32_t TextHash(std::string_view text) {
    std::uint32_t sums[] = {5381, 5381};
    std::size_t turn = 0;
    for (const char16_t unit : Text::Units(text)) {
        std::uint32_t& sum = sums[turn++ % 2];
        sum = sum * 33 ^ unit;
    }
    return std::int32_t(sums[0] + sums[1] * 1566083941u);
}
} // namespace Engine
