#include "testing/TestServer.h"
#include "engine/io/Log.h"
#include <algorithm>
#include <cstdlib>
#include <openssl/ssl.h>

namespace Engine {
// Bytes from and to one client, enciphered when there is a TLS context.
class TestServer::Connection {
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

    // Answers false at the client's end.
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

static std::shared_ptr<SSL_CTX> MakeTls(std::string& certificate) {
    const std::shared_ptr<EVP_PKEY> key(EVP_RSA_gen(2048), EVP_PKEY_free);
    const std::shared_ptr<X509> own(X509_new(), X509_free);
    X509_set_version(own.get(), 2);
    ASN1_INTEGER_set(X509_get_serialNumber(own.get()), 1);
    X509_gmtime_adj(X509_getm_notBefore(own.get()), -3600);
    X509_gmtime_adj(X509_getm_notAfter(own.get()), 24 * 3600);
    X509_set_pubkey(own.get(), key.get());
    auto* const name = X509_get_subject_name(own.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1,
                               0);
    X509_set_issuer_name(own.get(), name);
    X509_sign(own.get(), key.get(), EVP_sha256());

    certificate.resize(std::size_t(i2d_X509(own.get(), nullptr)));
    auto* out = reinterpret_cast<unsigned char*>(certificate.data());
    i2d_X509(own.get(), &out);
    std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    if (SSL_CTX_use_certificate(context.get(), own.get()) != 1 || SSL_CTX_use_PrivateKey(context.get(), key.get()) != 1)
        throw Error("can't make a certificate");
    return context;
}

TestServer::TestServer(Answer answering, Kind kind) : answer(std::move(answering)) {
    setenv("no_proxy", "127.0.0.1", 1);
    if (kind == Kind::Secure) tls = MakeTls(certificate);
    accepting = Worker("test server", [this] {
        try {
            for (;;) Welcome(listener.Accept());
        } catch (const SocketError&) { // the server ends
        }
    });
}

void TestServer::Welcome(std::shared_ptr<TcpClient> client) {
    connections.emplace_back("test connection", [this, client = std::move(client)] {
        try {
            Connection connection(client, tls.get());
            Serve(connection);
        } catch (const Error&) { // the client has gone, or the server ends
        }
        client->Close();
    });
}

TestServer::~TestServer() {
    listener.Close();
    accepting.Join();
    for (auto& connection : connections) connection.Stop();
}

std::string TestServer::Address(std::string_view path) const {
    return (tls ? "https://127.0.0.1:" : "http://127.0.0.1:") + std::to_string(port) + std::string(path);
}

std::vector<TestServer::Request> TestServer::Requests() const {
    std::lock_guard guard(lock);
    return requests;
}

static TestServer::Request ReadHead(std::string_view head) {
    TestServer::Request request;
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

void TestServer::Serve(Connection& connection) {
    std::string input;
    for (;;) {
        std::size_t end;
        while ((end = input.find("\r\n\r\n")) == input.npos)
            if (!connection.Read(input)) return;
        auto request = ReadHead(std::string_view(input).substr(0, end));
        input.erase(0, end + 4);
        const auto size = std::size_t(std::atoll(request.headers["content-length"].c_str()));
        while (input.size() < size)
            if (!connection.Read(input)) return;
        request.body = input.substr(0, size);
        input.erase(0, size);
        {
            std::lock_guard guard(lock);
            requests.push_back(request);
        }
        if (!Send(connection, answer(request))) return;
    }
}

// Answers whether the connection can go on.
bool TestServer::Send(Connection& connection, const Reply& reply) {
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
} // namespace Engine
