/*
 * Passes the game's state to Faultwatch, so that its crash reports can carry it. The texts go
 * through `Replace` under fixed keys, while the role's number becomes the user identifier.
 */
#include "game/utils/CrashUtils.h"
#include "engine/reflect/Register.h"
#include "game/account/channel/Faultwatch.h"

REGISTER(Game::CrashUtils)

namespace Game {
static void Replace(const std::string& key, const std::string& value) {
    // Removing first keeps an older value from staying beside the new one.
    Faultwatch::RemoveExtraData(key);
    Faultwatch::AddExtraData(key, value);
}

void CrashUtils::SetFaultwatchContext(const std::string& context) { Replace("context", context); }

void CrashUtils::SetFaultwatchScene(const std::string& scene) { Replace("scene", scene); }

void CrashUtils::SetDownloadState(const std::string& state) { Replace("download", state); }

void CrashUtils::SetRoleId(std::uint64_t id) { Faultwatch::SetUserIdentifier(std::to_string(id)); }
} // namespace Game
