/*
 * Enciphers and deciphers message bodies with one chained cipher for each direction. Encryptor
 * holds the ciphers and decides what happens without a key; Crypto compresses before enciphering,
 * inflates after deciphering and keeps empty bodies away from the chain.
 */
#include "core/Crypto.h"
#include "engine/Error.h"
#include "engine/io/Compress.h"

using Engine::Bytes;
using Engine::BytesView;
using Engine::TripleDes;

namespace Game {
// What a message may grow to: the server's largest ones are far smaller.
static constexpr std::size_t MaxInflatedBytes = 64 << 20;

void Encryptor::Init(BytesView key) {
    // Set before anything can throw, and with the old ciphers dropped: after a refused key,
    // Transform throws instead of passing data through or going on with the previous key.
    asked = true;
    m_Decryptor.reset();
    m_Encryptor.reset();
    if (key.size() < 24) throw Engine::Error("a cipher key needs at least 24 bytes");
    // Bytes 24 to 31 if the key has them, otherwise bytes 0 to 7. Bytes after the 32nd are
    // ignored.
    const BytesView start = key.subspan(key.size() >= 32 ? 24 : 0, 8);
    m_Decryptor.emplace(TripleDes::Direction::Decipher, key.first(24), start);
    m_Encryptor.emplace(TripleDes::Direction::Encipher, key.first(24), start);
}

Bytes Encryptor::Transform(std::optional<TripleDes>& cipher, BytesView data) {
    if (cipher) return cipher->Transform(data);
    if (asked) throw Engine::Error("the cipher's key was refused");
    return Bytes(data.begin(), data.end());
}

Bytes Encryptor::Encode(BytesView szData) { return Transform(m_Encryptor, szData); }

Bytes Encryptor::Decode(BytesView szData) { return Transform(m_Decryptor, szData); }

Bytes Crypto::Encode(BytesView data, bool bCompress) {
    if (data.empty()) return {};
    // Compression has to come first, as enciphered bytes hardly shrink.
    return encryptor.Encode(bCompress ? Engine::Compress(data) : Bytes(data.begin(), data.end()));
}

Bytes Crypto::Decode(BytesView data, bool bCompress) {
    if (data.empty()) return {};
    const Bytes plain = encryptor.Decode(data);
    return bCompress ? Engine::InflateRaw(plain, MaxInflatedBytes) : plain;
}

Bytes Crypto::DecodeSettings(BytesView data, bool bCompress) {
    if (data.empty()) return {};
    const Bytes plain = encryptor.Decode(data);
    return bCompress ? Engine::Inflate(plain, MaxInflatedBytes) : plain;
}
} // namespace Game
