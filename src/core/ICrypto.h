#pragma once
#include "engine/io/Bytes.h"

namespace UNet {
// What the game-server connection passes every message body through.
class ICrypto {
  public:
    virtual ~ICrypto() = default;
    virtual Engine::Bytes Encode(Engine::BytesView message, bool bCompress) = 0;
    virtual Engine::Bytes Decode(Engine::BytesView data, bool bCompress) = 0;
};
} // namespace UNet
