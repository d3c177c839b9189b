#pragma once
#include "engine/io/Bytes.h"
#include <array>
#include <memory>

struct evp_cipher_ctx_st;

namespace Engine {
// Triple-DES with three keys, in CBC mode with PKCS#7 padding; one object for each direction. Every call handles a
// whole message with its padding, and the next one continues from the last cipher block. Both sides must therefore
// handle the same messages in the same order.
class TripleDes {
  public:
    enum class Direction { Decipher, Encipher };
    // 24 bytes of key, 8 bytes to start from. Keys that make it a simple DES are refused.
    TripleDes(Direction direction, BytesView key, BytesView start);
    Bytes Transform(BytesView message);

  private:
    struct Free {
        void operator()(evp_cipher_ctx_st* old) const;
    };

    std::unique_ptr<evp_cipher_ctx_st, Free> context;
    Direction direction;
    std::array<std::uint8_t, 24> key;
    std::array<std::uint8_t, 8> chain;
};
} // namespace Engine
