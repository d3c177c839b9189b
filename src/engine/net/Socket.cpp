#include "engine/net/Socket.h"
#include "engine/io/Log.h"
#include "engine/io/Worker.h"
#include "engine/reflect/Register.h"
#include <arpa/inet.h>
#include <atomic>
#include <cstring>
#include <deque>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>
#include <unordered_map>
#include <vector>

namespace Engine {
REGISTER(Endpoint)

static SocketError::Kind KindOf(int code) {
    switch (code) {
    case EAGAIN:
        return SocketError::Kind::WouldBlock;
    case EINPROGRESS:
    case EALREADY:
        return SocketError::Kind::Pending;
    case ENOBUFS:
    case ENOMEM:
        return SocketError::Kind::NoBuffers;
    case ECANCELED:
        return SocketError::Kind::Stopped;
    default:
        return SocketError::Kind::Other;
    }
}

SocketError::SocketError(std::string_view what, int code)
    : Error(std::string(what) + ": " + std::system_category().message(code)), code(code), kind(KindOf(code)) {}

static sockaddr_in ToSystem(const Endpoint& endpoint) {
    sockaddr_in result{};
    result.sin_family = AF_INET;
    result.sin_port = htons(endpoint.port);
    result.sin_addr.s_addr = htonl(endpoint.address);
    return result;
}

static Endpoint FromSystem(const sockaddr_in& address) {
    Endpoint result(ntohs(address.sin_port));
    result.address = ntohl(address.sin_addr.s_addr);
    return result;
}

Endpoint::Endpoint(std::string_view text, std::uint16_t port) : port(port) {
    in_addr parsed;
    if (inet_pton(AF_INET, std::string(text).c_str(), &parsed) != 1)
        throw Error("not a numeric IPv4 address: \"" + std::string(text) + "\"");
    address = ntohl(parsed.s_addr);
}

Endpoint Endpoint::Resolve(const std::string& host, std::uint16_t port) {
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    if (const int error = getaddrinfo(host.c_str(), nullptr, &wanted, &found))
        throw Error("can't resolve host \"" + host + "\": " + gai_strerror(error));
    auto result = FromSystem(*reinterpret_cast<sockaddr_in*>(found->ai_addr));
    freeaddrinfo(found);
    result.port = port;
    return result;
}

std::string Endpoint::Address() const {
    char text[INET_ADDRSTRLEN];
    const auto system = ToSystem(*this);
    return inet_ntop(AF_INET, &system.sin_addr, text, sizeof text);
}

std::string Endpoint::Text() const { return Address() + ":" + std::to_string(port); }

namespace {
constexpr std::chrono::seconds MaxSettleTime{1};

// Something that a socket does as soon as the system lets it.
struct Job {
    // Returns 0 when it is finished, EAGAIN when it has to wait, else the error.
    std::function<int(std::size_t& count)> attempt;
    Client::Received done;
    const char* what;
    std::size_t count = 0;
    int error = EAGAIN;
};

// One thread watches the sockets that have unfinished jobs, and runs all completions.
class Watcher {
  public:
    static Watcher& Get() {
        static auto& watcher = *new Watcher; // never destroyed: sockets may outlive other static objects
        return watcher;
    }

    void Watch(Socket::Core& core, bool first, std::uint32_t events);
    void Forget(Socket::Core& core, int socket);
    void Complete(std::shared_ptr<Job> job);
    void Settle();

  private:
    void Run();

    const int events = epoll_create1(EPOLL_CLOEXEC), wake = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    std::mutex lock;
    std::unordered_map<void*, std::weak_ptr<Socket::Core>> watched;
    std::vector<std::shared_ptr<Job>> completed;
    std::atomic<bool> isSettling = false; // somebody waits until there is nothing to do
    std::condition_variable settled;
    Worker thread{"sockets", [this] { Run(); }};
};

// Readable once the calling worker is asked to stop.
int StopSignal() {
    struct Event {
        const int handle = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);

        ~Event() { close(handle); }
    };

    struct Signal {
        Event event; // closed only after the callback is gone
        std::stop_callback<std::function<void()>> onStop{Worker::Token(), [this] { eventfd_write(event.handle, 1); }};
    };

    static thread_local Signal signal;
    return signal.event.handle;
}
} // namespace

class Socket::Core : public std::enable_shared_from_this<Core> {
  public:
    Core(int handle, bool stream) : handle(handle), stream(stream) {
        if (handle < 0) throw SocketError("can't make a socket", errno);
    }

    ~Core() { Close(); }

    static std::shared_ptr<Core> Make(int type) {
        return std::make_shared<Core>(socket(AF_INET, type | SOCK_CLOEXEC | SOCK_NONBLOCK, 0), type == SOCK_STREAM);
    }

    void Close() {
        std::unique_lock guard(lock);
        if (closed) return;
        closed = true;
        connected = false;
        // This wakes the threads that wait, also where there is no peer and it reports an error.
        shutdown(handle, SHUT_RDWR);
        for (auto* jobs : {&incoming, &outgoing}) {
            for (auto& job : *jobs) Finish(job, ECANCELED);
            jobs->clear();
        }
        unused.wait(guard, [this] { return users == 0; });
        if (known) Watcher::Get().Forget(*this, handle);
        ::close(handle);
    }

    // Calls the system with the handle, which can't be closed and given to another socket meanwhile.
    template <class Call>
    auto Use(Call&& call) {
        struct User {
            Core& core;

            explicit User(Core& core) : core(core) {
                std::lock_guard guard(core.lock);
                if (core.closed) throw SocketError("the socket is closed", ECANCELED);
                ++core.users;
            }

            ~User() {
                std::lock_guard guard(core.lock);
                if (--core.users == 0) core.unused.notify_all();
            }
        } user(*this);

        return call(handle);
    }

    // Repeats the attempt until it doesn't have to wait any more.
    template <class Attempt>
    int Wait(short events, int timeout, Attempt&& attempt) {
        return Use([&](int) {
            for (;;) {
                int error = Worker::Stopping() ? ECANCELED : attempt();
                if (closed) error = ECANCELED;
                if (error != EAGAIN) return error;
                pollfd signs[] = {{handle, events, 0}, {StopSignal(), POLLIN, 0}};
                if (poll(signs, 2, timeout) == 0) return ETIMEDOUT;
            }
        });
    }

    std::shared_ptr<Job> Begin(std::deque<std::shared_ptr<Job>>& jobs, Job start) {
        auto job = std::make_shared<Job>(std::move(start));
        std::lock_guard guard(lock);
        if (closed) {
            Finish(job, ECANCELED);
        } else {
            jobs.push_back(job);
            if (jobs.size() == 1) Advance();
        }
        return job;
    }

    // The system says that something can be done.
    void Ready() {
        std::lock_guard guard(lock);
        armed = 0;
        if (!closed) Advance();
    }

    int Connect(const Endpoint& peer) {
        if (!connecting) {
            const auto address = ToSystem(peer);
            if (connect(handle, reinterpret_cast<const sockaddr*>(&address), sizeof address) < 0) {
                if (errno != EINPROGRESS) return Lost(failure = errno);
                connecting = true;
                return EAGAIN;
            }
        } else {
            pollfd sign{handle, POLLOUT, 0};
            if (poll(&sign, 1, 0) == 0) return EAGAIN;
            connecting = false;
            int error = 0;
            socklen_t size = sizeof error;
            getsockopt(handle, SOL_SOCKET, SO_ERROR, &error, &size);
            sockaddr_in address;
            size = sizeof address;
            // A receive may have taken the error already.
            if (!error && getpeername(handle, reinterpret_cast<sockaddr*>(&address), &size) < 0)
                error = failure ? failure.load() : ECONNREFUSED;
            if (error) return Lost(failure = error);
        }
        failure = 0;
        established = connected = true;
        return 0;
    }

    int Send(const void* data, std::size_t size, const sockaddr_in* peer, std::size_t& sent) {
        if (stream && !established) return ENOTCONN;
        do {
            const auto step = sendto(handle, static_cast<const char*>(data) + sent, size - sent, MSG_NOSIGNAL,
                                     reinterpret_cast<const sockaddr*>(peer), peer ? sizeof *peer : 0);
            if (step >= 0) {
                sent += std::size_t(step);
            } else if (!stream && errno == ECONNREFUSED) {
                failure = errno; // an earlier datagram was refused, which the receive tells; this one hasn't left yet
            } else if (errno != EINTR) {
                return Lost(errno);
            }
        } while (sent < size);
        return 0;
    }

    int Receive(void* buffer, std::size_t size, sockaddr_in* sender, std::size_t& received) {
        if (const int error = stream ? failure.load() : failure.exchange(0)) return Lost(error);
        socklen_t length = sizeof *sender;
        const auto step =
            recvfrom(handle, buffer, size, 0, reinterpret_cast<sockaddr*>(sender), sender ? &length : nullptr);
        if (step < 0) {
            const int error = errno == EINTR ? EAGAIN : errno;
            if (stream && !established && error != EAGAIN) failure = error;
            return Lost(error);
        }
        if (step == 0 && stream) connected = false;
        received = std::size_t(step);
        return 0;
    }

    void Cancel(const std::shared_ptr<Job>& job) {
        std::lock_guard guard(lock);
        std::erase(outgoing, job);
    }

    // Under the lock: does what can be done now and lets the watcher look out for the rest.
    void Advance() {
        for (auto* jobs : {&incoming, &outgoing}) {
            while (!jobs->empty()) {
                auto& job = jobs->front();
                const int error = job->attempt(job->count);
                if (error == EAGAIN) break;
                Finish(job, error);
                jobs->pop_front();
            }
        }
        const std::uint32_t wanted = (incoming.empty() ? 0u : EPOLLIN) | (outgoing.empty() ? 0u : EPOLLOUT);
        if (!(wanted & ~armed)) return;
        Watcher::Get().Watch(*this, !known, wanted);
        known = true;
        armed = wanted;
    }

    const int handle;
    const bool stream;
    std::mutex lock; // guards the jobs
    std::deque<std::shared_ptr<Job>> incoming, outgoing;
    std::atomic<bool> closed = false, connected = false, established = false;
    std::atomic<int> sendTimeout = 0;

  private:
    int Lost(int error) {
        if (error != EAGAIN && KindOf(error) != SocketError::Kind::NoBuffers) connected = false;
        return error;
    }

    static void Finish(const std::shared_ptr<Job>& job, int error) {
        job->error = error;
        if (job->done) Watcher::Get().Complete(job);
    }

    std::condition_variable unused;
    int users = 0; // threads inside a call of the system
    bool connecting = false, known = false;
    std::uint32_t armed = 0;      // what the watcher looks out for
    std::atomic<int> failure = 0; // of the connect or an earlier datagram, for the receive to report
};

using Core = Socket::Core;

void Watcher::Watch(Socket::Core& core, bool first, std::uint32_t wanted) {
    if (first) {
        std::lock_guard guard(lock);
        watched[&core] = core.weak_from_this();
    }
    epoll_event event{wanted | EPOLLONESHOT, {.ptr = &core}};
    if (epoll_ctl(events, first ? EPOLL_CTL_ADD : EPOLL_CTL_MOD, core.handle, &event) < 0)
        Log::Error(SocketError("can't watch a socket", errno).what());
}

void Watcher::Forget(Socket::Core& core, int socket) {
    epoll_ctl(events, EPOLL_CTL_DEL, socket, nullptr);
    std::lock_guard guard(lock);
    watched.erase(&core);
}

void Watcher::Complete(std::shared_ptr<Job> job) {
    std::lock_guard guard(lock);
    completed.push_back(std::move(job));
    if (completed.size() == 1) eventfd_write(wake, 1);
}

void Watcher::Settle() {
    std::unique_lock guard(lock);
    isSettling = true;
    eventfd_write(wake, 1);
    settled.wait_for(guard, MaxSettleTime, [this] { return !isSettling; });
    isSettling = false;
}

void Watcher::Run() {
    std::stop_callback onStop(Worker::Token(), [this] { eventfd_write(wake, 1); });
    epoll_event own{EPOLLIN, {.ptr = nullptr}};
    epoll_ctl(events, EPOLL_CTL_ADD, wake, &own);
    while (!Worker::Stopping()) {
        epoll_event ready[64];
        const int count = epoll_wait(events, ready, 64, /*timeout=*/isSettling ? 0 : -1);
        for (int i = 0; i < count; ++i) {
            void* const key = ready[i].data.ptr; // a copy, since the system packs its records
            std::shared_ptr<Socket::Core> core;
            {
                std::lock_guard guard(lock);
                if (auto found = watched.find(key); found != watched.end()) core = found->second.lock();
            }
            if (core) core->Ready();
        }
        std::vector<std::shared_ptr<Job>> due;
        {
            std::lock_guard guard(lock);
            eventfd_t ignored;
            eventfd_read(wake, &ignored);
            due.swap(completed);
            if (isSettling && count == 0 && due.empty()) {
                isSettling = false;
                settled.notify_all();
            }
        }
        for (auto& job : due) {
            Log::Guard(job->what, [&] {
                if (!job->error) return job->done(job->count, nullptr);
                const SocketError error(job->what, job->error);
                job->done(job->count, &error);
            });
            job = nullptr; // what it captured goes before the next one runs
        }
    }
}

Socket::Socket(std::shared_ptr<Core> core) : core(std::move(core)) {}

Socket::~Socket() { core->Close(); }

void Socket::Close() { core->Close(); }

void Socket::Settle() { Watcher::Get().Settle(); }

static constexpr struct {
    int level, name;
} systemOptions[] = {
    {SOL_SOCKET, SO_SNDBUF}, {SOL_SOCKET, SO_RCVBUF}, {IPPROTO_TCP, TCP_NODELAY}, {SOL_SOCKET, SO_REUSEADDR}};

void Socket::Set(SocketOption option, int value) {
    if (option == SocketOption::SendTimeout) {
        core->sendTimeout = value;
        return;
    }
    const auto [level, name] = systemOptions[int(option)];
    if (core->Use([&](int handle) { return setsockopt(handle, level, name, &value, sizeof value); }) < 0)
        throw SocketError("can't set a socket's option", errno);
}

int Socket::Get(SocketOption option) const {
    if (option == SocketOption::SendTimeout) return core->sendTimeout;
    const auto [level, name] = systemOptions[int(option)];
    int value = 0;
    socklen_t size = sizeof value;
    if (core->Use([&](int handle) { return getsockopt(handle, level, name, &value, &size); }) < 0)
        throw SocketError("can't read a socket's option", errno);
    return value;
}

static Endpoint AskEndpoint(Core& core, int (*ask)(int, sockaddr*, socklen_t*)) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    if (core.Use([&](int handle) { return ask(handle, reinterpret_cast<sockaddr*>(&address), &size); }) < 0)
        throw SocketError("the socket has no such end", errno);
    return FromSystem(address);
}

Endpoint Socket::Local() const { return AskEndpoint(*core, getsockname); }

Endpoint Client::Remote() const { return AskEndpoint(*core, getpeername); }

void Client::Connect(const std::string& host, std::uint16_t port, Done done) {
    Connect(Endpoint::Resolve(host, port), std::move(done));
}

static Client::Received WithoutSize(Client::Done done) {
    return [done = std::move(done)](std::size_t, const SocketError* error) {
        if (done) done(error);
    };
}

void Client::Connect(const Endpoint& peer, Done done) {
    core->Begin(core->outgoing, {[self = core.get(), peer](std::size_t&) { return self->Connect(peer); },
                                 WithoutSize(std::move(done)), "can't connect"});
}

bool Client::Connected() const { return core->connected; }

void Client::Send(const void* data, std::size_t size, Done done) {
    core->Begin(core->outgoing,
                {[self = core.get(), data, size](std::size_t& sent) { return self->Send(data, size, nullptr, sent); },
                 WithoutSize(std::move(done)), "can't send"});
}

void Client::Send(const void* data, std::size_t size) {
    const auto self = core;
    const auto job =
        self->Begin(self->outgoing,
                    {[&](std::size_t& sent) { return self->Send(data, size, nullptr, sent); }, nullptr, "can't send"});
    int error = 0;
    try {
        error = self->Wait(POLLOUT, self->sendTimeout ? self->sendTimeout.load() : -1, [&] {
            std::lock_guard guard(self->lock);
            if (job->error == EAGAIN) self->Advance();
            return job->error;
        });
    } catch (const SocketError& closed) {
        error = closed.code;
    }
    self->Cancel(job);
    if (error) throw SocketError("can't send", error);
}

static std::size_t ReceiveNow(const std::shared_ptr<Core> core, void* buffer, std::size_t size, sockaddr_in* sender) {
    std::size_t received = 0;
    if (const int error = core->Wait(POLLIN, -1, [&] { return core->Receive(buffer, size, sender, received); }))
        throw SocketError("can't receive", error);
    return received;
}

std::size_t Client::Receive(void* buffer, std::size_t size) { return ReceiveNow(core, buffer, size, nullptr); }

void Client::Receive(void* buffer, std::size_t size, Received done) {
    core->Begin(core->incoming, {[self = core.get(), buffer, size](std::size_t& received) {
                                     return self->Receive(buffer, size, nullptr, received);
                                 },
                                 std::move(done), "can't receive"});
}

static std::optional<std::size_t> ReceiveIfThere(Core& core, void* buffer, std::size_t size, sockaddr_in* sender) {
    std::size_t received = 0;
    const int error = core.Use([&](int) { return core.Receive(buffer, size, sender, received); });
    if (error == EAGAIN) return std::nullopt;
    if (error) throw SocketError("can't receive", error);
    return received;
}

std::optional<std::size_t> Client::TryReceive(void* buffer, std::size_t size) {
    return ReceiveIfThere(*core, buffer, size, nullptr);
}

static std::size_t SendWhatFits(Core& core, const void* data, std::size_t size, const sockaddr_in* peer) {
    std::size_t sent = 0;
    const int error = core.Use([&](int) { return core.Send(data, size, peer, sent); });
    if (error && error != EAGAIN && error != ENOBUFS) throw SocketError("can't send", error);
    return sent;
}

std::size_t Client::TrySend(const void* data, std::size_t size) { return SendWhatFits(*core, data, size, nullptr); }

std::size_t Client::Available() const {
    int size = 0;
    core->Use([&](int handle) { return ioctl(handle, FIONREAD, &size); });
    return std::size_t(size);
}

TcpClient::TcpClient() : Client(Core::Make(SOCK_STREAM)) {}

TcpClient::TcpClient(std::shared_ptr<Core> accepted) : Client(std::move(accepted)) {
    core->established = core->connected = true;
}

UdpClient::UdpClient() : Client(Core::Make(SOCK_DGRAM)) {}

UdpClient::UdpClient(const Endpoint& local) : UdpClient() { Bind(local); }

static void BindTo(Core& core, const Endpoint& local) {
    const auto address = ToSystem(local);
    if (core.Use([&](int handle) { return bind(handle, reinterpret_cast<const sockaddr*>(&address), sizeof address); }))
        throw SocketError("can't use " + local.Text(), errno);
}

void UdpClient::Bind(const Endpoint& local) { BindTo(*core, local); }

void UdpClient::Send(const Endpoint& peer, const void* data, std::size_t size, Done done) {
    core->Begin(core->outgoing, {[self = core.get(), address = ToSystem(peer), data, size](std::size_t& sent) {
                                     return self->Send(data, size, &address, sent);
                                 },
                                 WithoutSize(std::move(done)), "can't send"});
}

std::size_t UdpClient::Receive(void* buffer, std::size_t size, Endpoint& sender) {
    sockaddr_in address{};
    const auto received = ReceiveNow(core, buffer, size, &address);
    sender = FromSystem(address);
    return received;
}

std::size_t UdpClient::TrySend(const Endpoint& peer, const void* data, std::size_t size) {
    const auto address = ToSystem(peer);
    return SendWhatFits(*core, data, size, &address);
}

std::optional<std::size_t> UdpClient::TryReceive(void* buffer, std::size_t size, Endpoint& sender) {
    sockaddr_in address{};
    const auto received = ReceiveIfThere(*core, buffer, size, &address);
    sender = FromSystem(address);
    return received;
}

Listener::Listener(const Endpoint& local, int backlog) : Socket(Core::Make(SOCK_STREAM)) {
    Set(SocketOption::ReuseAddress, 1);
    BindTo(*core, local);
    if (core->Use([&](int handle) { return listen(handle, backlog > 0 ? backlog : SOMAXCONN); }))
        throw SocketError("can't listen on " + local.Text(), errno);
}

static int AcceptOne(Core& core, std::shared_ptr<TcpClient>& client) {
    const int handle = accept4(core.handle, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
    if (handle >= 0) client = std::make_shared<TcpClient>(std::make_shared<Core>(handle, true));
    // A peer that gave up while it waited in line is no reason to stop.
    return handle >= 0 ? 0 : errno == EINTR || errno == ECONNABORTED ? EAGAIN : errno;
}

std::shared_ptr<TcpClient> Listener::Accept() {
    std::shared_ptr<TcpClient> client;
    const auto self = core;
    if (const int error = self->Wait(POLLIN, -1, [&] { return AcceptOne(*self, client); }))
        throw SocketError("can't accept", error);
    return client;
}

std::shared_ptr<TcpClient> Listener::TryAccept() {
    std::shared_ptr<TcpClient> client;
    const int error = core->Use([&](int) { return AcceptOne(*core, client); });
    if (error && error != EAGAIN) throw SocketError("can't accept", error);
    return client;
}

void Listener::Accept(std::function<void(std::shared_ptr<TcpClient>, const SocketError*)> done) {
    auto client = std::make_shared<std::shared_ptr<TcpClient>>();
    core->Begin(core->incoming,
                {[self = core.get(), client](std::size_t&) { return AcceptOne(*self, *client); },
                 [client, done = std::move(done)](std::size_t, const SocketError* error) { done(*client, error); },
                 "can't accept"});
}
} // namespace Engine
