#pragma once
#include "core/ICrypto.h"
#include "engine/io/Cipher.h"
#include "engine/text/Text.h"
#include <optional>
#include <string_view>

namespace Game {
// Triple-DES for messages, the package settings and patch files. Each message continues where the one before ended, so
// both sides must handle the same messages in the same order.
class Encryptor {
  public:
    // 24 bytes of key and 8 to start from; a key of less than 32 bytes lends its first 8. Keys that are too short or
    // weak throw an error.
    void Init(Engine::BytesView key);

    void Init(std::string_view sKey) { Init(Engine::Text::BytesOf(sKey)); }

    bool Keyed() const { return m_Encryptor.has_value(); }

    // Both give back what they get as long as no key was asked for, and throw an error after a refused one.
    Engine::Bytes Encode(Engine::BytesView szData);
    Engine::Bytes Decode(Engine::BytesView szData);

  private:
    Engine::Bytes Transform(std::optional<Engine::TripleDes>& cipher, Engine::BytesView data);

    bool asked = false; // for a key
    std::optional<Engine::TripleDes> m_Decryptor, m_Encryptor;
};

// The cipher of the game-server connection. Empty bodies pass unchanged.
class Crypto : public UNet::ICrypto {
  public:
    void Init(std::string_view key) { encryptor.Init(key); }

    Engine::Bytes Encode(Engine::BytesView data, bool bCompress) override; // compresses to the zlib format
    Engine::Bytes Decode(Engine::BytesView data, bool bCompress) override; // inflates without a header
    Engine::Bytes DecodeSettings(Engine::BytesView data, bool bCompress);  // inflates the zlib format

  private:
    Encryptor encryptor;
};
} // namespace Game
