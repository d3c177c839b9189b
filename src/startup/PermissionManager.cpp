/*
 * Answers what the phone permits; isNotifyEnabled asks for a refusal and returns the opposite, so
 * false from the phone means enabled.
 */
#include "startup/PermissionManager.h"
#include "engine/NotBuilt.h"

namespace Game {
bool PermissionManager::CanOpenURL(const std::string&) { return NOT_BUILT("asks the phone for an app"); }

bool PermissionManager::isNotifyEnabled() {
    const bool isRefused = NOT_BUILT("asks the phone");
    return !isRefused;
}

void PermissionManager::OnApplicationFocus(bool, const std::vector<std::string>&) {
    NOT_BUILT("watches the permissions");
}
} // namespace Game
