#include "app/localserver/PatchServer.h"
#include "engine/io/File.h"

namespace Game {
using namespace Engine;

// Returns "a b/c" for "/a%20b//c?time=5".
static std::string FileNameOf(std::string_view path) {
    std::string name;
    for (const char character : HttpServer::Unescape(path.substr(0, path.find('?')))) {
        const bool isSpareSlash = character == '/' && (name.empty() || name.back() == '/');
        if (!isSpareSlash) name += character;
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
