#pragma once
#include "engine/io/Bytes.h"
#include <optional>
#include <string>

namespace Game {
// Finds the hot patches and hands them to the engine, which runs only those that the maker has signed.
class MendrixLoader {
  public:
    static constexpr bool IsEnable() { return true; }

    // Replaces the loaded patches. Returns false if a module has none, which is usual.
    static bool InitPatchFile();
    // Returns the deciphered image in a patch file, or nullopt if there is no such file. With the developer features
    // on, the writable folder and the built-in resources go before the bundles.
    static std::optional<Engine::Bytes> LoadPatchFile(const std::string& path);
};
} // namespace Game
