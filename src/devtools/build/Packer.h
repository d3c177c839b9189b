#pragma once
#include <string>

// Packs the content into bundles, with all that a phone's package has beside them:
//     PACKAGE/app/             what is built into the app, the public key among it
//     PACKAGE/app!assets/Build bundles, their states, tables of what needs what, and the signature
namespace Game::Packer {
struct Job {
    std::string content = "content", package = "build/package";
    std::string key;   // the file of the signing key
    bool anew = false; // also when nothing has changed
};

// Tells its progress on the console. Returns whether there was anything to do; a failure is an Engine::Error and leaves
// the last package as it was.
bool Run(const Job& job);
} // namespace Game::Packer
