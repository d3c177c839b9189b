/*
 * Defines the header's constants from macros that the build supplies. The header must be included,
 * since its extern declarations keep constexpr from making the names local to this file.
 */
#include "game/package/BuildSettings.h"

namespace Game::BuildSettings {
constexpr std::string_view PackageKey = SQUAD_PACKAGE_KEY;
constexpr std::string_view HotPatchKey = SQUAD_HOT_PATCH_KEY;
constexpr std::string_view AdTrackingKey = SQUAD_AD_TRACKING_KEY;
constexpr std::string_view CrashKeyTaiwan = SQUAD_CRASH_KEY_TAIWAN;
constexpr std::string_view CrashKeyJapan = SQUAD_CRASH_KEY_JAPAN;
constexpr std::string_view TestGameId = SQUAD_TEST_GAME_ID;
constexpr std::string_view UploadHost = SQUAD_UPLOAD_HOST;
} // namespace Game::BuildSettings
