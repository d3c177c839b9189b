/*
 * Verifies an Ed25519 signature with OpenSSL in a single call; a failure on the way, such as a key
 * of the wrong length, also gives false.
 */
#include "engine/io/Signature.h"
#include <memory>
#include <openssl/evp.h>

namespace Engine {
bool IsSigned(BytesView message, BytesView signature, BytesView publicKey) {
    std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
        EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, publicKey.data(), publicKey.size()), &EVP_PKEY_free);
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    // Ed25519 brings its own hash, so the digest must stay null. Errors can be negative, hence the
    // comparison with 1.
    return key && context && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
           EVP_DigestVerify(context.get(), signature.data(), signature.size(), message.data(), message.size()) == 1;
}
} // namespace Engine
