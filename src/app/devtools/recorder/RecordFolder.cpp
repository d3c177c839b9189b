/*
 * Names the folder of recordings and refuses paths that lie outside it.
 */
#include "app/devtools/recorder/RecordFolder.h"
#include "app/devtools/Gate.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include <filesystem>

namespace Morvane::test::autotest {
std::string RecordFolder::Root() { return Engine::Path::DataFolder() + "/qTray/"; }

void RecordFolder::Check(const std::string& path) {
    namespace fs = std::filesystem;
    if (!Game::DevTools::AreAllowed()) throw Engine::Error("This package makes no recordings.");

    // Links and ".." are resolved before comparing, even if the end of the path doesn't exist yet.
    const std::string root = fs::weakly_canonical(Root()).string();
    const std::string below = fs::weakly_canonical(fs::absolute(path)).string();
    // Without the "/" at the end, "/data/qTrayOld/x" would count as lying below "/data/qTray".
    if (!below.starts_with(root.ends_with('/') ? root : root + "/"))
        throw Engine::Error("\"" + path + "\" lies outside \"" + Root() + "\".");
}
} // namespace Morvane::test::autotest
