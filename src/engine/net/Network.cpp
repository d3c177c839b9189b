#include "engine/net/Network.h"
#include "engine/io/Worker.h"
#include "engine/net/Socket.h"
#include <algorithm>
#include <arpa/inet.h>
#include <cstdio>
#include <cstring>
#include <ifaddrs.h>
#include <linux/if_packet.h>
#include <netinet/ip_icmp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Engine::Network {
using Clock = std::chrono::steady_clock;

std::vector<Interface> Interfaces() {
    std::vector<Interface> result;
    ifaddrs* list = nullptr;
    if (getifaddrs(&list) < 0) throw SocketError("can't list the network interfaces", errno);
    for (auto* entry = list; entry; entry = entry->ifa_next) {
        if (!entry->ifa_addr || entry->ifa_addr->sa_family != AF_PACKET) continue;
        const auto& link = *reinterpret_cast<const sockaddr_ll*>(entry->ifa_addr);
        const auto* const end = link.sll_addr + std::min<std::size_t>(link.sll_halen, sizeof link.sll_addr);
        auto& added = result.emplace_back(entry->ifa_name, "");
        if (std::all_of(link.sll_addr, end, [](unsigned char byte) { return byte == 0; })) continue;
        for (auto* byte = link.sll_addr; byte != end; ++byte) {
            char text[4];
            std::snprintf(text, sizeof text, byte == link.sll_addr ? "%02X" : ":%02X", *byte);
            added.hardwareAddress += text;
        }
    }
    freeifaddrs(list);
    return result;
}

std::string OwnAddress() {
    UdpClient socket;
    socket.Connect(Endpoint("10.255.255.255", 1)); // sends nothing, but picks the way out
    return socket.Connected() ? socket.Local().Address() : "";
}

namespace {
struct Packet {
    icmphdr head;
    std::uint64_t mark; // tells our own echo from others
};

std::uint16_t Checksum(const Packet& packet) {
    std::uint16_t words[sizeof packet / 2];
    std::memcpy(words, &packet, sizeof packet);
    std::uint32_t sum = 0;
    for (const auto word : words) sum += word;
    sum = (sum >> 16) + (sum & 0xFFFF);
    return std::uint16_t(~(sum + (sum >> 16)));
}

struct EchoSocket {
    // The unprivileged kind first; the other one shows the IP header, too.
    int handle = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, IPPROTO_ICMP);
    const bool raw = handle < 0;

    EchoSocket() {
        if (raw) handle = socket(AF_INET, SOCK_RAW | SOCK_CLOEXEC | SOCK_NONBLOCK, IPPROTO_ICMP);
        if (handle < 0) throw SocketError("no right to ping", errno);
    }

    ~EchoSocket() { close(handle); }

    // Returns false when there is nothing or something else.
    bool ReceiveReplyTo(const Packet& packet) const {
        unsigned char buffer[1024];
        const auto size = recv(handle, buffer, sizeof buffer, 0);
        if (size < 0 && errno != EAGAIN) throw SocketError("no answer", errno);
        const auto start = raw && size > 0 ? std::size_t(buffer[0] & 15) * 4 : 0;
        Packet reply;
        if (size < 0 || std::size_t(size) < start + sizeof reply) return false;
        std::memcpy(&reply, buffer + start, sizeof reply);
        return reply.head.type == ICMP_ECHOREPLY && reply.mark == packet.mark;
    }
};
} // namespace

Echo Ping(const std::string& host, std::chrono::milliseconds timeout) {
    try {
        const auto peer = Endpoint::Resolve(host, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(peer.address);
        const EchoSocket socket;
        const auto start = Clock::now();
        Packet packet{};
        packet.head.type = ICMP_ECHO;
        packet.mark = std::uint64_t(start.time_since_epoch().count()) ^ std::uint64_t(gettid()) << 40;
        packet.head.checksum = Checksum(packet);
        if (connect(socket.handle, reinterpret_cast<sockaddr*>(&address), sizeof address) < 0 ||
            send(socket.handle, &packet, sizeof packet, 0) < 0)
            throw SocketError("can't send", errno);
        while (Clock::now() - start < timeout && !Worker::Stopping()) {
            pollfd sign{socket.handle, POLLIN, 0};
            poll(&sign, 1, int(std::min<std::int64_t>(timeout.count(), 20)));
            if (!socket.ReceiveReplyTo(packet)) continue;
            const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start);
            return {true, int(time.count()), ""};
        }
        return {false, 0, "no answer in time"};
    } catch (const Error& error) {
        return {false, 0, error.what()};
    }
}
} // namespace Engine::Network
