#include "testing/PlainSocket.h"
#include <arpa/inet.h>
#include <cerrno>
#include <cstring>
#include <stdexcept>
#include <sys/socket.h>
#include <unistd.h>

namespace Testing {
PlainSocket::PlainSocket(int port, const std::string& address)
    : socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in server{};
    server.sin_family = AF_INET;
    server.sin_port = htons(static_cast<std::uint16_t>(port));
    inet_pton(AF_INET, address.c_str(), &server.sin_addr);
    if (connect(socket, reinterpret_cast<const sockaddr*>(&server), sizeof server) == 0) return;

    const std::string reason = std::strerror(errno);
    close(socket);
    throw std::runtime_error("can't connect to port " + std::to_string(port) + ": " + reason);
}

PlainSocket::~PlainSocket() { close(socket); }

void PlainSocket::Send(std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t size = send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (size <= 0) return; // the server has closed; Receive notices it, too
        bytes.remove_prefix(static_cast<std::size_t>(size));
    }
}

std::string PlainSocket::Receive() {
    std::string received;
    char bytes[65536];
    while (!isClosed) {
        const ssize_t size = recv(socket, bytes, sizeof bytes, MSG_DONTWAIT);
        if (size > 0)
            received.append(bytes, static_cast<std::size_t>(size));
        else if (size < 0 && (errno == EAGAIN || errno == EWOULDBLOCK))
            break;
        else
            isClosed = true;
    }
    return received;
}
} // namespace Testing
