#pragma once
#include "app/localserver/HttpServer.h"

namespace Engine {
// A web server for tests, which answers what the test's function says, faults included, and remembers all requests.
class TestServer {
  public:
    using Request = Game::HttpServer::Request;
    using Reply = Game::HttpServer::Reply;
    using Answer = Game::HttpServer::Answer;
    enum class Kind { Plain, Secure }; // Secure: TLS with a certificate that nobody else knows

    explicit TestServer(Answer answer, Kind kind = Kind::Plain);

    std::string Address(std::string_view path = "/") const { return server.Address(path); }

    std::vector<Request> Requests() const; // all so far

    const std::string& Certificate() const { return certificate; } // in DER form

  private:
    void Note(const Request& request);

    std::string certificate;
    mutable std::mutex lock;
    std::vector<Request> requests;
    Game::HttpServer server; // last, since its threads use the others
};
} // namespace Engine
