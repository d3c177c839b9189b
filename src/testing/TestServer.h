#pragma once
#include "engine/io/Worker.h"
#include "engine/net/Socket.h"
#include <map>
#include <vector>

struct ssl_ctx_st;

namespace Engine {
// A small HTTP server for tests, on a free port of this machine. It answers what the test's function says, faults
// included, each connection on a thread of its own.
class TestServer {
  public:
    struct Request {
        std::string method, path, body;             // the path with its query
        std::map<std::string, std::string> headers; // names in lower case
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
    enum class Kind { Plain, Secure }; // Secure: TLS with a certificate that nobody else knows

    explicit TestServer(Answer answer, Kind kind = Kind::Plain);
    ~TestServer();

    std::string Address(std::string_view path = "/") const; // "http://127.0.0.1:40000/"
    std::vector<Request> Requests() const;                  // all so far

    const std::string& Certificate() const { return certificate; } // in DER form

  private:
    class Connection;
    void Welcome(std::shared_ptr<TcpClient> client);
    void Serve(Connection& connection);
    bool Send(Connection& connection, const Reply& reply);

    const Answer answer;
    std::string certificate;
    std::shared_ptr<ssl_ctx_st> tls;
    Listener listener{Endpoint("127.0.0.1", 0)};
    const std::uint16_t port = listener.Local().port;
    mutable std::mutex lock;
    std::vector<Request> requests;
    std::vector<Worker> connections;
    Worker accepting;
};
} // namespace Engine
