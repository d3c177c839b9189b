/*
 * Owns the shared package settings and ties the logger to them.
 */
#include "startup/PackageInfo.h"
#include "core/Logger.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "net/EnvirPackage.h"
#include "online/FightConfig.h"

REGISTER(Game::PackageInfo)

namespace Game {
// The constant exists only to run this assignment during static initialisation. The lambda looks
// at Instance on each call, so settings loaded later count, and none means no filter.
[[maybe_unused]] static const auto logFilter =
    Logger::keepsOnlyErrors = [] { return PackageInfo::Instance && PackageInfo::Instance->disablegm; };

std::shared_ptr<PackageInfo> PackageInfo::Instance;

std::string PackageInfo::sUrl() const {
    return Online::FightConfig::IsServerBuild() ? "" : EnvirPackage::Ins->GetServerList();
}

std::string PackageInfo::GetPlatform() const {
    if (platform == "selftest") return platform;
    return NOT_BUILT("the id of the channel");
}
} // namespace Game
