#include "startup/PackageInfo.h"
#include "engine/reflect/Register.h"

REGISTER(Game::PackageInfo)

namespace Game {
std::shared_ptr<PackageInfo> PackageInfo::Instance;
} // namespace Game
