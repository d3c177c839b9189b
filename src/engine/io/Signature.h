#pragma once
#include "engine/io/Bytes.h"

namespace Engine {
// Whether the holder of an Ed25519 key has signed the message. The signature has 64 bytes, the public key 32.
bool IsSigned(BytesView message, BytesView signature, BytesView publicKey);
} // namespace Engine
