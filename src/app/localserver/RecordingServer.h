#pragma once
#include "app/localserver/HttpServer.h"

namespace Game {
// Takes the recordings that the game uploads, each into a folder of its own.
class RecordingServer {
  public:
    explicit RecordingServer(std::string folder);

    std::uint16_t Port() const { return server.Port(); }

  private:
    HttpServer::Reply Store(const HttpServer::Request& request) const;

    const std::string folder;
    HttpServer server;
};
} // namespace Game
