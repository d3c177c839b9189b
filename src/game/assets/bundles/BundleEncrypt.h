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

    // Swaps the pairs; a second call swaps them back.
    static void Decrypt(Engine::Bytes& bytes);

    // The packer's: swaps the pairs in those bundles of a folder.
    static void Encrypt(const std::string& folder);
    // Deletes those bundles of a folder, and their ".manifest" files.
    static void Cleanup(const std::string& folder);
};
} // namespace Game
