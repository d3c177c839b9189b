/*
 * Throws an error for paths that lead out of the data folder.
 */
#include "core/InDataFolder.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include <filesystem>

void Game::CheckInDataFolder(const std::string& path) {
    namespace fs = std::filesystem;
    // Links and ".." are resolved before comparing. The closing slash keeps a neighbour like
    // "data2" from matching "data".
    const std::string file = fs::weakly_canonical(fs::absolute(path)).string() + "/";
    if (!file.starts_with(fs::weakly_canonical(Engine::Path::DataFolder()).string() + "/"))
        throw Engine::Error("\"" + path + "\" is outside the data folder");
}
