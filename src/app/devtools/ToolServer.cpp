/*
 * Lets tools connect over TCP on the caller's own thread: Poll must be called again and again, and
 * does its work without waiting. One Poll opens the port again if need be, accepts newcomers, and
 * takes each peer through reading, admission, the handler and sending. Peers keep their bytes in
 * received and unsent between polls, so half a message or a slow reader only waits. Sockets are
 * closed in one pass and leave the list of peers in a later one, which also sets hasLeft for the
 * next attempt to open the port.
 */
#include "app/devtools/ToolServer.h"
#include "engine/io/Log.h"
#include "engine/time/Time.h"
#include <array>
#include <cstdlib>

namespace Game {
using namespace Engine;

namespace {
constexpr float SecondsForToken = 5;
constexpr float SecondsBetweenTries = 0.1f; // to open a port again that somebody else may have taken
constexpr std::size_t ReadBytes = 4096;
constexpr int MaxReadsInPoll = 64;

std::string TokenFor(const std::string& address) {
    const char* token = std::getenv("SQUAD_DEV_TOKEN");
    if (token && *token) return token;
    if (!address.starts_with("127.")) throw Error("Listening on " + address + " needs a token in SQUAD_DEV_TOKEN.");
    return {};
}

bool IsHttp(std::string_view text) {
    static constexpr std::array<std::string_view, 9> methods{"GET ",   "POST ",    "PUT ",     "HEAD ", "DELETE ",
                                                             "PATCH ", "OPTIONS ", "CONNECT ", "TRACE "};
    return std::ranges::any_of(methods, [text](std::string_view method) { return text.starts_with(method); });
}

// Compares in a time that doesn't depend on where the two differ.
bool IsEqual(std::string_view a, std::string_view b) {
    // Different lengths alone make the two unequal: "ab" and "abc" agree in the loop, but start
    // with a difference of 1.
    unsigned difference = a.size() != b.size();
    for (std::size_t i = 0; i < std::min(a.size(), b.size()); ++i)
        difference |= static_cast<unsigned char>(a[i] ^ b[i]);
    return difference == 0;
}
} // namespace

void ToolServer::Peer::Send(std::string_view bytes) { unsent += bytes; }

ToolServer::ToolServer(int p, Handler h, Serves who)
    : token(TokenFor(address)), port(static_cast<std::uint16_t>(p)), handler(std::move(h)), serves(who) {
    // The cast keeps 16 bits, so 65536 became 0 and -1 became 65535; comparing with p catches
    // both.
    if (port != p) throw Error("There is no port " + std::to_string(p) + ".");
    Listen();
}

void ToolServer::Listen() {
    if (listener) return;
    Log::Info("start server");
    listener.emplace(Endpoint(address, port));
    // Port 0 lets the system choose, and keeping its choice makes a later Listen open the same
    // port.
    port = listener->Local().port;
}

void ToolServer::Poll() {
    try {
        if (hasLeft && Time::Real() >= nextTry) {
            // Set before Listen, which may throw: hasLeft then stays true, and the next try comes
            // 0.1 seconds later.
            nextTry = Time::Real() + SecondsBetweenTries;
            Listen();
            hasLeft = false;
        }
        Accept();
    } catch (const std::exception& error) {
        Log::Info(std::string("a tool's port: ") + error.what());
    }

    const auto polled = peers; // a handler may end the tool
    for (const PeerPtr& peer : polled)
        if (!Serve(peer)) peer->socket->Close();
    for (const PeerPtr& peer : polled) {
        if (peer->socket->Connected()) continue;
        Log::Info("TCP client " + peer->name + " has disconnected.");
        std::erase(peers, peer);
        hasLeft = true;
    }
}

void ToolServer::Accept() {
    while (const auto socket = listener ? listener->TryAccept() : nullptr) {
        if (peers.size() >= MaxPeers) {
            socket->Close();
            continue;
        }
        const std::string name = socket->Remote().Text();
        peers.push_back(std::make_shared<Peer>(Peer{.socket = socket, .name = name, .since = Time::Real()}));
        Log::Info("TCP client " + name + " has connected.");
        // Without a token the newcomer counts at once; with one, Admit closes the others only
        // after the token was right.
        if (token.empty()) CloseOthers(*peers.back());
        if (serves == Serves::FirstComer) listener.reset();
    }
}

void ToolServer::CloseOthers(const Peer& newcomer) {
    if (serves != Serves::Newcomer) return;
    for (const PeerPtr& peer : peers)
        if (peer.get() != &newcomer) peer->socket->Close();
}

bool ToolServer::Serve(const PeerPtr& peer) {
    try {
        // The result is kept for later, so that what a peer sent just before it closed still
        // reaches the handler.
        const bool isThere = Read(*peer);
        if (!peer->isAdmitted && !Admit(*peer)) return false;
        if (peer->isAdmitted && !peer->received.empty()) handler(peer);
        return Write(*peer) && isThere && !(peer->isClosing && peer->unsent.empty());
    } catch (const std::exception& error) {
        Log::Info(std::string("closing a tool's connection: ") + error.what());
        return false;
    }
}

bool ToolServer::Read(Peer& peer) {
    std::array<char, ReadBytes> bytes;
    for (int reads = 0; reads < MaxReadsInPoll; ++reads) {
        const auto size = peer.socket->TryReceive(bytes.data(), bytes.size());
        if (!size) return true;
        if (*size == 0) return false;
        if (peer.received.size() + *size > MaxReceivedBytes) throw Error("it sends too much");
        peer.received.append(bytes.data(), *size);
    }
    return true;
}

bool ToolServer::Admit(Peer& peer) {
    if (!token.empty()) {
        const auto end = peer.received.find('\n');
        if (end == std::string::npos) return Time::Real() - peer.since < SecondsForToken;
        if (!IsEqual(std::string_view(peer.received).substr(0, end), token)) return false;
        peer.received.erase(0, end + 1);
        CloseOthers(peer);
    }
    if (IsHttp(peer.received)) return false;
    // Without a token a peer is admitted with its first bytes, since IsHttp has nothing to judge
    // before.
    peer.isAdmitted = !peer.received.empty() || !token.empty();
    return true;
}

bool ToolServer::Write(Peer& peer) {
    if (peer.unsent.size() > MaxUnsentBytes) return false;
    if (!peer.unsent.empty()) peer.unsent.erase(0, peer.socket->TrySend(peer.unsent.data(), peer.unsent.size()));
    return true;
}
} // namespace Game
