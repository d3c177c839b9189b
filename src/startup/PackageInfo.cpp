#include "startup/PackageInfo.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::PackageInfo)

namespace Game {
std::shared_ptr<PackageInfo> PackageInfo::Instance;

std::string PackageInfo::sUrl() const { return NOT_BUILT("the server-list address of the current environment"); }
std::string PackageInfo::GetPlatform() const {
    if (platform == "selftest") return platform;
    return NOT_BUILT("the id of the channel");
}
} // namespace Game
