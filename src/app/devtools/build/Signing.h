#pragma once
#include "engine/io/Bytes.h"
#include <string>

namespace Game {
// The maker's key, an Ed25519 one. Its secret part stays on the machine that packs.
class SigningKey {
  public:
    // Throws unless the secret part has 32 bytes.
    explicit SigningKey(Engine::Bytes secretPart);
    // Reads the secret part, in hex. A missing file is made, with a new key that only its owner may read.
    static SigningKey FromFile(const std::string& path);

    Engine::Bytes Public() const;
    Engine::Bytes Sign(Engine::BytesView message) const; // 64 bytes

    // What a signed list says of itself.
    struct ListHead {
        std::int64_t serial = 0;
        std::string package = ""; // which package the files are for, such as "10123 new"
    };

    // Writes the signed list of all files below a folder into that folder (game/assets/bundles/BundleTrust.h). The
    // files of the folder `beside`, if any, are listed too, with its own name in front: "pack/pack_0.pack". Both end in
    // "/".
    void SignFolder(const std::string& folder, const ListHead& head, const std::string& beside = "") const;

  private:
    Engine::Bytes secret;
};
} // namespace Game
