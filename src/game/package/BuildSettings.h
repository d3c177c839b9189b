#pragma once
#include <string_view>

// Keys that the build is configured with, as in "cmake --preset fast -DSQUAD_PACKAGE_KEY=…". All are empty by default.
// They are never logged, but whoever has the program has them, so they protect nothing.
namespace Game::BuildSettings {
// The cipher keys of "package.txt" and of hot patches, with 24 characters or more. Without one, its files are plain.
extern const std::string_view PackageKey;
extern const std::string_view HotPatchKey;

// What the game is known by to the ad tracking, the crash reporter and the test SDK.
extern const std::string_view AdTrackingKey;
extern const std::string_view CrashKeyTaiwan;
extern const std::string_view CrashKeyJapan;
extern const std::string_view TestGameId;

// The test SDK's server, which gets recordings by HTTPS. Without one, they go to servers on the same machine only.
extern const std::string_view UploadHost;
} // namespace Game::BuildSettings
