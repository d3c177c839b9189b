/*
 * Answers the version query through NOT_BUILT, passing a short description of the work.
 */
#include "startup/UpdaterDB.h"
#include "engine/NotBuilt.h"

namespace Game {
std::string UpdaterDB::GetBuildVersion() { return NOT_BUILT("reads the installed version"); }
} // namespace Game
