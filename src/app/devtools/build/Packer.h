#pragma once
#include "game/package/PackageInfo.h"
#include <string>

// Packs the content into bundles, and writes both a phone's package and what a patch server serves:
//     PACKAGE/app/           what is built into the app, the public key among it
//     PACKAGE/app!assets/    the package's settings, the bundles that it ships, and what describes them
//     PACKAGE/server/        the same bundles for download, below the package's version code
// Each of the two sets of bundles has a signed list (game/assets/bundles/BundleTrust.h).
namespace Game::Packer {
enum class Style {
    Old,   // one manifest, "version.data"; all is patched at start-up, and voices may be optional
    New,   // bundle states; stages are downloaded during play
    Small, // as Old, but it ships only what the start needs; the first run fetches the rest in packs
};

struct Job {
    std::string content = "content";
    std::string package = "build/package";
    std::string key;   // the file of the signing key
    bool anew = false; // also when nothing has changed
    Style style = Style::New;
    // Renews only the server's files, so that the game gets the changes as a patch. The app is still made anew, and the
    // console says why, when there is none, or the program, the key, the style or a built-in file has changed. Fails if
    // there is a package, but no key.
    bool asPatch = false;
    bool isRelease = false; // for players: without the developers' tools, whatever a script or an option asks
    // Tries the content before the last package is replaced, and logs the mistakes that it finds. The second argument
    // is a folder for what that writes. See ContentCheck::Run.
    void (*check)(const std::string& content, const std::string& data) = nullptr;
};

// Tells its progress on the console. Returns whether there was anything to do. A failure, such as a mistake in the
// content, is an Engine::Error and leaves the last package as it was.
bool Run(const Job& job);

// Returns the folder below PACKAGE/server/ that the game's patch address names: "10123/".
std::string VersionFolder(int versionCode = PackageInfo().versionCode);
// Returns the version code, platform and style, by which a signed list names the package that it is for.
std::string NameOf(Style style, int versionCode = PackageInfo().versionCode);
} // namespace Game::Packer
