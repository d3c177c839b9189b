#include "engine/io/Hash.h"
#include "engine/Error.h"
#include "engine/text/Text.h"
#include <openssl/evp.h>

namespace Engine {
std::array<std::uint8_t, 16> Md5(BytesView bytes) {
    std::array<std::uint8_t, 16> digest;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr))
        throw Error("this system has no MD5");
    return digest;
}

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
