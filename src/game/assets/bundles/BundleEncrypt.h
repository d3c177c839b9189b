#pragma once
#include "engine/containers/OrderedSet.h"
#include "engine/io/Bytes.h"
#include <cstdint>
#include <string>

namespace Game {
// The form in which old packages store a few bundles: with some pairs of bytes swapped. It protects nothing.
class BundleEncrypt {
  public:
    static bool IsOpen;
    static const Engine::OrderedSet<std::string> names;
    static std::uint32_t seed; // the build's; packer and client must agree

    static void Decrypt(Engine::Bytes& bytes); // and back
    // For the packer: in a folder, swap the bytes of those bundles, or delete them and their ".manifest" files.
    static void Encrypt(const std::string& folder);
    static void Cleanup(const std::string& folder);
};
} // namespace Game
