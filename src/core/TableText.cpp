/*
 * Loads table texts through one replaceable function pointer, which starts out as the reader of
 * files in the app folder.
 */
#include "core/TableText.h"
#include "engine/io/File.h"

namespace Game::TableText {
namespace {
std::string FromContent(std::string_view path) {
    constexpr std::string_view root = "Assets/_Game/Setting/";
    if (path.starts_with(root)) path.remove_prefix(root.size());
    const std::string file = Engine::Path::AppFolder() + "/Setting/" + std::string(path);
    return Engine::File::Exists(file) ? Engine::File::ReadText(file) : "";
}

Source source = FromContent;
} // namespace

std::string Load(std::string_view path) { return source(path); }

// Null brings back the file reader, so Load can call the pointer unchecked.
void SetSource(Source s) { source = s ? s : FromContent; }
} // namespace Game::TableText
