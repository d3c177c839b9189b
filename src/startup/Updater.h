#pragma once
#include <string>

namespace Game {
// Brings the installed content up to date.
class Updater {
  public:
    // The download server's public key in Base64, DER inside. Scripts set it; while it is empty, any valid certificate
    // will do.
    static inline std::string publicKey;
};
} // namespace Game
