#pragma once
#include "engine/io/Worker.h"
#include "engine/net/Socket.h"
#include <map>
#include <vector>

struct ssl_ctx_st;

namespace Game {
// A small web server on a free loopback port. It answers what a function says, faults included, each connection on a
// thread of its own.
class HttpServer {
  public:
    struct Request {
        std::string method, path, body;             // the path with its query
        std::map<std::string, std::string> headers; // names in lower case

        std::string Argument(std::string_view name) const; // of the query, or empty
    };

    struct Reply {
        static constexpr std::int64_t rightLength = -1, noLength = -2;

        std::string body;
        int status = 200;
        std::vector<std::string> headers;  // "Name: value"
        std::int64_t length = rightLength; // what it claims; after a wrong one or none the connection ends
        std::size_t cutAfter = SIZE_MAX;   // ends the connection after so many bytes of the body
        // Sends the body in pieces with a pause between them. A long pause ends with the server.
        std::size_t piece = SIZE_MAX;
        std::chrono::milliseconds pause{0};
    };

    using Answer = std::function<Reply(const Request&)>;

    // With a TLS context it speaks HTTPS.
    explicit HttpServer(Answer answer, std::shared_ptr<ssl_ctx_st> tls = nullptr);
    ~HttpServer();

    std::string Address(std::string_view path = "/") const; // "http://127.0.0.1:40000/"

    std::uint16_t Port() const { return port; }

    // Returns "a b" for "a%20b".
    static std::string Unescape(std::string_view text);

  private:
    class Connection;
    void Welcome(std::shared_ptr<Engine::TcpClient> client);
    void Serve(Connection& connection);
    bool Send(Connection& connection, const Reply& reply);

    const Answer answer;
    const std::shared_ptr<ssl_ctx_st> tls;
    Engine::Listener listener{Engine::Endpoint("127.0.0.1", 0)};
    const std::uint16_t port = listener.Local().port;
    std::vector<Engine::Worker> connections;
    Engine::Worker accepting;
};
} // namespace Game
