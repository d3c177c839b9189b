#include "app/localserver/PatchServer.h"
#include "engine/io/File.h"
#include <charconv>

namespace Game {
using namespace Engine;

// Returns "a b/c" for "/a%20b//c?time=5".
static std::string FileNameOf(std::string_view path) {
    path = path.substr(0, path.find('?'));
    std::string name;
    for (std::size_t i = 0; i < path.size(); ++i) {
        auto character = static_cast<unsigned char>(path[i]);
        if (character == '%' && i + 2 < path.size()) {
            std::from_chars(path.data() + i + 1, path.data() + i + 3, character, /*base=*/16);
            i += 2;
        }
        const bool isSpareSlash = character == '/' && (name.empty() || name.back() == '/');
        if (!isSpareSlash) name += static_cast<char>(character);
    }
    return name;
}

PatchServer::PatchServer(const std::string& folder)
    : server([folder](const HttpServer::Request& request) { return FileReply(folder, request); }) {}

HttpServer::Reply PatchServer::FileReply(const std::string& folder, const HttpServer::Request& request) {
    const std::string name = FileNameOf(request.path);
    const std::string file = folder + "/" + name;
    if (!Path::StaysBelow(name) || !File::Exists(file)) return {.body = "There is no such file.", .status = 404};

    const Bytes bytes = File::ReadBytes(file);
    return {.body = {bytes.begin(), bytes.end()}};
}
} // namespace Game
