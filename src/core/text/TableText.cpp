/*
 * Passes requests for texts and file lists on to two function pointers that the whole program
 * shares. They start out with the functions that read below the app folder, and SetSource replaces
 * both together.
 */
#include "core/text/TableText.h"
#include "engine/io/File.h"
#include "engine/text/Text.h"
#include <algorithm>

namespace Game::TableText {
namespace {
std::string FromContent(std::string_view path) {
    constexpr std::string_view root = "Assets/_Game/Setting/";
    if (path.starts_with(root)) path.remove_prefix(root.size());
    const std::string file = Engine::Path::AppFolder() + "/Setting/" + std::string(path);
    return Engine::File::Exists(file) ? Engine::File::ReadText(file) : "";
}

std::vector<std::string> ListContent(std::string_view folder) {
    using namespace Engine;
    std::vector<std::string> names = Folder::Files(Path::AppFolder() + "/Setting/" + std::string(folder));
    // A name without a slash stays whole, because npos + 1 is 0.
    for (std::string& name : names) name.erase(0, name.rfind('/') + 1);
    return names;
}

Source source = FromContent;
Lister lister = ListContent;
} // namespace

std::string Load(std::string_view path) { return source(path); }

std::vector<std::string> List(std::string_view folder, std::string_view ending) {
    std::vector<std::string> paths;
    for (const std::string& name : lister(folder))
        if (name.ends_with(ending)) paths.push_back(std::string(folder) + name);
    std::ranges::sort(paths, {}, Engine::Text::Lower); // bundles know names in lower case only
    return paths;
}

void SetSource(Source newSource, Lister newLister) {
    // Null brings the default back, so setting a source without a lister lists the app folder
    // again.
    source = newSource ? newSource : FromContent;
    lister = newLister ? newLister : ListContent;
}
} // namespace Game::TableText
