#pragma once
#include "app/localserver/HttpServer.h"

namespace Game {
// Serves the folder "server" of a package to the game on the same machine.
class PatchServer {
  public:
    explicit PatchServer(const std::string& folder);

    std::string Address() const { return server.Address(); } // "http://127.0.0.1:40000/"

    // Returns the file below `folder` that a request names, or the status 404. For servers that answer more than files.
    static HttpServer::Reply FileReply(const std::string& folder, const HttpServer::Request& request);

  private:
    HttpServer server;
};
} // namespace Game
