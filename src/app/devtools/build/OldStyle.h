#pragma once
#include "game/package/PackageInfo.h"

namespace Game {
struct Release;
}

// Lays a release out for an old-style package, whose manifest is "version.data":
//     SHIPPED/                    the manifest, the bundles that the package brings, and a small package's list of them
//     SERVER/miniVersion.json     the build's number; also in the platform's folder
//     SERVER/Android/Bundles/     the manifest, all bundles, "versioncrc.json" and "intro.json"
//     SERVER/Android/pack/        for a small package, the other bundles in a few large files
namespace Game::OldStyle {
struct Options {
    EPackType packType = EPackType::AllIn;       // a small package brings only what the start needs
    std::size_t maxPackBytes = 16 * 1024 * 1024; // of a pack's bundles; one that is larger goes into no pack
};

// Both folders end with "/". Signing them is up to the caller. Throws an Engine::Error on failure.
void Write(const Release& release, const std::string& shippedFolder, const std::string& serverRoot,
           const Options& options = {});
} // namespace Game::OldStyle
