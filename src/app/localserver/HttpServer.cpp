#include "app/localserver/HttpServer.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <openssl/ssl.h>

namespace Game {
using namespace Engine;

constexpr std::size_t MaxHeadBytes = 64 * 1024;
constexpr std::size_t MaxBodyBytes = 256 * 1024 * 1024;

std::string HttpServer::Unescape(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        auto character = static_cast<unsigned char>(text[i]);
        if (character == '%' && i + 2 < text.size()) {
            std::from_chars(text.data() + i + 1, text.data() + i + 3, character, /*base=*/16);
            i += 2;
        }
        plain += static_cast<char>(character);
    }
    return plain;
}

std::string HttpServer::Request::Argument(std::string_view name) const {
    const std::string_view query = std::string_view(path).substr(std::min(path.find('?'), path.size() - 1) + 1);
    for (const std::string_view pair : Text::Pieces(query, "&"))
        if (const auto sign = pair.find('='); pair.substr(0, sign) == name && sign != pair.npos)
            return Unescape(pair.substr(sign + 1));
    return {};
}

// Bytes from and to one client, enciphered when there is a TLS context.
class HttpServer::Connection {
  public:
    Connection(std::shared_ptr<TcpClient> client, ssl_ctx_st* context) : socket(std::move(client)) {
        if (!context) return;
        tls.reset(SSL_new(context));
        BIO* const link = BIO_new(Link());
        BIO_set_data(link, socket.get());
        BIO_set_init(link, 1);
        SSL_set_bio(tls.get(), link, link);
        if (SSL_accept(tls.get()) != 1) throw Error("the client refused the TLS connection");
    }

    // Returns false at the client's end.
    bool Read(std::string& text) {
        char buffer[16384];
        const auto size =
            tls ? SSL_read(tls.get(), buffer, sizeof buffer) : int(socket->Receive(buffer, sizeof buffer));
        if (size > 0) text.append(buffer, std::size_t(size));
        return size > 0;
    }

    void Write(std::string_view text) {
        if (!tls) return socket->Send(text.data(), text.size());
        if (!text.empty() && SSL_write(tls.get(), text.data(), int(text.size())) <= 0)
            throw Error("the client is gone");
    }

  private:
    template <class Call>
    static int Try(BIO* link, Call call) {
        try {
            return call(*static_cast<TcpClient*>(BIO_get_data(link)));
        } catch (const Error&) {
            return -1;
        }
    }

    static BIO_METHOD* Link() {
        static BIO_METHOD* const method = [] {
            auto* made = BIO_meth_new(BIO_get_new_index() | BIO_TYPE_SOURCE_SINK, "socket");
            BIO_meth_set_write(made, [](BIO* link, const char* data, int size) {
                return Try(link, [&](TcpClient& socket) { return socket.Send(data, std::size_t(size)), size; });
            });
            BIO_meth_set_read(made, [](BIO* link, char* data, int size) {
                return Try(link, [&](TcpClient& socket) { return int(socket.Receive(data, std::size_t(size))); });
            });
            BIO_meth_set_ctrl(made, [](BIO*, int command, long, void*) { return long(command == BIO_CTRL_FLUSH); });
            return made;
        }();
        return method;
    }

    struct Free {
        void operator()(SSL* old) const { SSL_free(old); }
    };

    const std::shared_ptr<TcpClient> socket;
    std::unique_ptr<SSL, Free> tls;
};

HttpServer::HttpServer(Answer answering, std::shared_ptr<ssl_ctx_st> secure)
    : answer(std::move(answering)), tls(std::move(secure)) {
    accepting = Worker("web server", [this] {
        try {
            for (;;) Welcome(listener.Accept());
        } catch (const SocketError&) { // the server ends
        }
    });
}

void HttpServer::Welcome(std::shared_ptr<TcpClient> client) {
    std::erase_if(connections, [](const Worker& connection) { return !connection.Running(); });
    connections.emplace_back("web connection", [this, client = std::move(client)] {
        try {
            client->Set(SocketOption::NoDelay, 1); // or each body waits for the acknowledgement of its head
            Connection connection(client, tls.get());
            Serve(connection);
        } catch (const Error&) { // the client has gone, or the server ends
        }
        client->Close();
    });
}

HttpServer::~HttpServer() {
    listener.Close();
    accepting.Join();
    for (auto& connection : connections) connection.Stop();
}

std::string HttpServer::Address(std::string_view path) const {
    return (tls ? "https://127.0.0.1:" : "http://127.0.0.1:") + std::to_string(port) + std::string(path);
}

static HttpServer::Request ReadHead(std::string_view head) {
    HttpServer::Request request;
    const auto take = [&head](std::string_view end) {
        const auto size = std::min(head.find(end), head.size());
        const std::string taken(head.substr(0, size));
        head.remove_prefix(std::min(size + end.size(), head.size()));
        return taken;
    };
    request.method = take(" ");
    request.path = take(" ");
    take("\r\n");
    while (!head.empty()) {
        auto name = take(": ");
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return char(std::tolower(c)); });
        request.headers[name] = take("\r\n");
    }
    return request;
}

void HttpServer::Serve(Connection& connection) {
    std::string input;
    for (;;) {
        std::size_t end;
        while ((end = input.find("\r\n\r\n")) == input.npos)
            if (input.size() > MaxHeadBytes || !connection.Read(input)) return;
        auto request = ReadHead(std::string_view(input).substr(0, end));
        input.erase(0, end + 4);

        const auto size = std::size_t(std::atoll(request.headers["content-length"].c_str()));
        while (input.size() < size)
            if (size > MaxBodyBytes || !connection.Read(input)) return;
        request.body = input.substr(0, size);
        input.erase(0, size);

        if (!Send(connection, answer(request))) return;
    }
}

// Returns whether the connection can go on.
bool HttpServer::Send(Connection& connection, const Reply& reply) {
    std::string head = "HTTP/1.1 " + std::to_string(reply.status) + " \r\n";
    const auto length = reply.length == Reply::rightLength ? std::int64_t(reply.body.size()) : reply.length;
    if (length >= 0) head += "Content-Length: " + std::to_string(length) + "\r\n";
    for (auto& header : reply.headers) head += header + "\r\n";
    connection.Write(head + "\r\n");
    auto rest = std::string_view(reply.body).substr(0, reply.cutAfter);
    while (!rest.empty()) {
        connection.Write(rest.substr(0, reply.piece));
        rest.remove_prefix(std::min(reply.piece, rest.size()));
        if (reply.pause.count() && !Worker::Sleep(reply.pause)) return false;
    }
    return reply.cutAfter == SIZE_MAX && reply.length == Reply::rightLength;
}
} // namespace Game
