#include "engine/io/Cipher.h"
#include "engine/Error.h"
#include <algorithm>
#include <climits>
#include <openssl/crypto.h>
#include <openssl/err.h>
#include <openssl/evp.h>

namespace Engine {
static constexpr std::size_t blockSize = 8;

// For the whole program: the library's clean-up at exit would come before the end of workers that still use it.
[[maybe_unused]] static const int isSetUp = OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);

// The lowest bit of each byte is for parity only.
static bool SameKey(const std::uint8_t* a, const std::uint8_t* b) {
    return std::equal(a, a + 8, b, [](int x, int y) { return x >> 1 == y >> 1; });
}

void TripleDes::Free::operator()(evp_cipher_ctx_st* old) const { EVP_CIPHER_CTX_free(old); }

TripleDes::TripleDes(Direction way, BytesView keyBytes, BytesView start)
    : context(EVP_CIPHER_CTX_new()), direction(way) {
    if (keyBytes.size() != key.size() || start.size() != chain.size())
        throw Error("Triple-DES takes a key of 24 bytes and a start of 8 bytes");
    std::copy(keyBytes.begin(), keyBytes.end(), key.begin());
    std::copy(start.begin(), start.end(), chain.begin());
    if (SameKey(&key[0], &key[8]) || SameKey(&key[8], &key[16])) throw Error("weak Triple-DES key");
}

Bytes TripleDes::Transform(BytesView message) {
    const bool encipher = direction == Direction::Encipher;
    if (message.size() > INT_MAX - blockSize) throw Error("the message is too long for the cipher");
    if (!encipher && (message.empty() || message.size() % blockSize))
        throw Error("an enciphered message is a number of whole blocks, not " + std::to_string(message.size()) +
                    " bytes");

    Bytes result(message.size() + blockSize);
    int size = 0, rest = 0;
    bool done = EVP_CipherInit_ex(context.get(), EVP_des_ede3_cbc(), nullptr, key.data(), chain.data(), encipher) &&
                EVP_CipherUpdate(context.get(), result.data(), &size, message.data(), int(message.size()));
    done = done && EVP_CipherFinal_ex(context.get(), result.data() + size, &rest);
    result.resize(std::size_t(size + rest));
    // The chain also runs on over a message with bad padding, so that the next one can be read.
    const BytesView cipherText = encipher ? BytesView(result) : message;
    if (done || !encipher) std::copy(cipherText.end() - blockSize, cipherText.end(), chain.begin());
    if (done) return result;
    ERR_clear_error();
    throw Error(encipher ? "the message can't be enciphered" : "the message was enciphered with another key");
}
} // namespace Engine
