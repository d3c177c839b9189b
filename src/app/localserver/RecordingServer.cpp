/*
 * Stores each uploaded file in the folder of its recording, with both names taken from the
 * request's arguments.
 */
#include "app/localserver/RecordingServer.h"
#include "engine/io/File.h"

namespace Game {
using namespace Engine;

RecordingServer::RecordingServer(std::string f)
    : folder(std::move(f)), server([this](const HttpServer::Request& request) { return Store(request); }) {}

HttpServer::Reply RecordingServer::Store(const HttpServer::Request& request) const {
    const std::string recording = request.Argument("data_id");
    const std::string name = request.Argument("file_name");
    // Both names become part of a path, so they are checked before a folder is created or a file
    // written.
    if (!Path::StaysBelow(recording) || !Path::StaysBelow(name)) return {.status = 400};
    if (name.empty()) return {}; // the end of an upload

    Folder::Create(folder + "/" + recording);
    File::Write(folder + "/" + recording + "/" + name, std::string_view(request.body));
    return {};
}
} // namespace Game
