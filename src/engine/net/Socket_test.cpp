/*
 * Exercises TCP, UDP and listening sockets over the loopback interface, in one process and against
 * the real system. Waiting calls run on the test's thread or a helper thread, while completions
 * arrive on the thread of the sockets and are turned into numbers by Outcome, which the test then
 * waits for. Pair supplies a connected client and server. EndsWith checks both that a call really
 * waits and that something done elsewhere ends it quickly. Objects that a completion writes to
 * must outlive it, so the tests wait for outcomes before these go out of scope.
 */
#include "engine/io/Worker.h"
#include "engine/net/Socket.h"
#include <chrono>
#include <future>
#include <gtest/gtest.h>
#include <vector>

using namespace Engine;
using namespace std::chrono_literals;
using Failure = SocketError::Kind;

namespace {
// Port 0 lets the system pick, so tests don't compete for a fixed number; Local() then tells the
// real port.
const Endpoint anyPort("127.0.0.1", 0);

// A completion's result, waited for.
struct Outcome {
    // Can be fulfilled once only: a second completion would make set_value throw.
    std::promise<int> promise;
    std::future<int> result = promise.get_future();

    // The returned function points at this object, which therefore has to stay where it is until
    // the completion has run.
    Client::Done Done() {
        return [this](const SocketError* error) { promise.set_value(error ? error->code : 0); };
    }

    // Gives 0 for success, the system's code for an error and -1 if nothing came within ten
    // seconds, so that a lost completion fails the test instead of hanging it. Call it once, since
    // get() empties the future.
    int Wait() { return result.wait_for(10s) == std::future_status::ready ? result.get() : -1; }
};

struct Pair {
    Listener listener{anyPort};
    TcpClient client;
    std::shared_ptr<TcpClient> server;

    // The connect is only started here, so the same thread can go on to accept it. Its completion
    // is checked last, when both ends exist.
    Pair() {
        Outcome connected;
        client.Connect("localhost", listener.Local().port, connected.Done());
        server = listener.Accept();
        EXPECT_EQ(connected.Wait(), 0);
    }
};

// The error that the call ends with, which must come soon after `cause`.
template <class Call, class Cause>
Failure EndsWith(Call call, Cause cause) {
    auto running = std::async(std::launch::async, [&] {
        try {
            call();
        } catch (const SocketError& error) {
            return error.kind;
        }
        // Marks a call that returned without an error, which no test here expects.
        return Failure::WouldBlock;
    });
    // Still running after 30 ms means that the call waits; only then is the cause set off and
    // timed.
    EXPECT_EQ(running.wait_for(30ms), std::future_status::timeout) << "it didn't wait";
    const auto start = std::chrono::steady_clock::now();
    cause();
    running.wait();
    EXPECT_LT(std::chrono::steady_clock::now() - start, 1s);
    return running.get();
}
} // namespace

TEST(Endpoint, TakesNumericTextOnly) {
    const Endpoint endpoint("192.168.0.1", 80);
    // The first number lands in the highest byte: 192, 168, 0, 1 are C0, A8, 00, 01.
    EXPECT_EQ(endpoint.address, 0xC0A80001u);
    EXPECT_EQ(endpoint.Text(), "192.168.0.1:80");
    EXPECT_NE(endpoint, Endpoint("192.168.0.1", 81));
    for (auto text : {"", "localhost", "1.2.3", "256.1.1.1", " 1.2.3.4", "1.2.3.4 "})
        EXPECT_THROW(Endpoint(text, 1), Error);
}

TEST(TcpClient, AnAnswerIsThereOnceTheSocketsHaveSettled) {
    Pair pair;
    char question = 0;
    char answer = 0;
    for (char count = 1; count <= 100; ++count) {
        // The receive is set up before the question leaves, and its completion sends the byte back
        // from the thread of the sockets. Settle has to cover both directions, because the
        // TryReceive after it gets a single attempt.
        pair.server->Receive(&question, 1,
                             [&](std::size_t, const SocketError*) { pair.server->TrySend(&question, 1); });
        pair.client.TrySend(&count, 1);
        Socket::Settle();
        ASSERT_EQ(pair.client.TryReceive(&answer, 1), 1u);
        ASSERT_EQ(answer, count);
    }
}

TEST(TcpClient, SendsWholeBuffersInOrderAndReportsEachOnce) {
    Pair pair;
    constexpr int count = 200, size = 50'000; // far more than the system buffers
    std::vector<std::vector<char>> buffers;
    std::atomic<int> completions = 0, failures = 0;
    // Neighbouring buffers hold different bytes, so each border can be found in the stream. They
    // stay untouched until the sends have completed.
    for (int i = 0; i < count; ++i) buffers.emplace_back(size, char(i));
    for (auto& buffer : buffers)
        pair.client.Send(buffer.data(), buffer.size(),
                         [&](const SocketError* error) { ++completions, failures += !!error; });
    // A waiting send needs a thread of its own, as this one must read to make room. It starts
    // after the others are queued, so "end" has to arrive last.
    std::thread last([&] { pair.client.Send("end", 3); });

    std::string received, chunk(65536, 0);
    // 200 buffers of 50,000 bytes and "end" make 10,000,003 bytes; a single receive may return any
    // part of what is left.
    while (received.size() < count * size + 3)
        received.append(chunk, 0, pair.server->Receive(chunk.data(), chunk.size()));
    last.join();
    // From the start of buffer i, the first different byte must be the start of the next: for i =
    // 1 the search begins at 50,000 and must stop at 100,000. Lost, extra or swapped bytes move
    // that place.
    for (int i = 0; i < count; ++i)
        ASSERT_EQ(received.find_first_not_of(char(i), std::size_t(i) * size), std::size_t(i + 1) * size) << i;
    EXPECT_EQ(received.substr(count * size), "end");

    // An empty send keeps its turn, so its completion comes after the earlier ones and the
    // counters are final when it is seen.
    Outcome after;
    pair.client.Send("", 0, after.Done());
    EXPECT_EQ(after.Wait(), 0);
    EXPECT_EQ(completions, count);
    EXPECT_EQ(failures, 0);
}

TEST(TcpClient, PollsWithoutWaiting) {
    Pair pair;
    char buffer[4];
    EXPECT_EQ(pair.client.Available(), 0u);
    EXPECT_EQ(pair.client.TryReceive(buffer, 4), std::nullopt);
    pair.server->Send("hello", 5);
    while (pair.client.Available() < 5) std::this_thread::yield();
    // Five bytes through a buffer of four: the first call takes 4, the second the remaining 1.
    EXPECT_EQ(pair.client.TryReceive(buffer, 4), 4u);
    EXPECT_EQ(pair.client.TryReceive(buffer, 4), 1u);

    EXPECT_TRUE(pair.client.Connected());
    pair.server->Close();
    // Waits for the close to arrive. From then on polling gives 0 rather than null, and Connected
    // has noticed.
    EXPECT_EQ(pair.client.Receive(buffer, 4), 0u);
    EXPECT_EQ(pair.client.TryReceive(buffer, 4), 0u);
    EXPECT_FALSE(pair.client.Connected());
}

TEST(TcpClient, ClosingEndsEveryWaitAndGivesBuffersBack) {
    // Declared before the pairs, so it outlives the sockets that send from it. Nobody reads the
    // other end, so 50 MB can't finish by themselves.
    const std::string large(50'000'000, 'x');
    char buffer[4];
    {
        Pair pair;
        EXPECT_EQ(EndsWith([&] { pair.client.Receive(buffer, 4); }, [&] { pair.client.Close(); }), Failure::Stopped);
        EXPECT_THROW(pair.client.Available(), SocketError);
        EXPECT_EQ(EndsWith([&] { pair.listener.Accept(); }, [&] { pair.listener.Close(); }), Failure::Stopped);
    }
    {
        Pair pair;
        EXPECT_EQ(EndsWith([&] { pair.client.Send(large.data(), large.size()); }, [&] { pair.client.Close(); }),
                  Failure::Stopped);
    }
    Pair pair;
    Outcome sent[3], received, accepted;
    // The first send is under way and the other two queue behind it; closing must complete all
    // three.
    for (auto& outcome : sent) pair.client.Send(large.data(), large.size(), outcome.Done());
    pair.client.Receive(buffer, 4, [&](std::size_t, const SocketError* error) { received.Done()(error); });
    pair.listener.Accept([&](std::shared_ptr<TcpClient> client, const SocketError* error) {
        EXPECT_FALSE(client);
        accepted.Done()(error);
    });
    pair.client.Close();
    pair.listener.Close();
    for (auto& outcome : sent) EXPECT_EQ(outcome.Wait(), ECANCELED);
    EXPECT_EQ(received.Wait(), ECANCELED);
    EXPECT_EQ(accepted.Wait(), ECANCELED);
    // Sending on a closed socket reports through the completion too, instead of throwing.
    Outcome late;
    pair.client.Send("x", 1, late.Done());
    EXPECT_EQ(late.Wait(), ECANCELED);
}

TEST(TcpClient, StoppingAWorkerEndsItsWait) {
    Pair pair;
    // Starts as a kind that the test doesn't expect, so a receive that ends without an error is
    // noticed. Join comes before the check, so the variable needs no lock.
    Failure kind = Failure::Other;
    Worker worker("receive", [&] {
        char buffer[4];
        try {
            pair.client.Receive(buffer, 4);
        } catch (const SocketError& error) {
            kind = error.kind;
        }
    });
    std::this_thread::sleep_for(30ms);
    worker.Stop();
    worker.Join();
    EXPECT_EQ(kind, Failure::Stopped);
    // Stopping the worker ends only its wait; the connection remains.
    EXPECT_TRUE(pair.client.Connected());
}

TEST(TcpClient, ReportsFailedConnects) {
    TcpClient client;
    // Names under .invalid are reserved never to resolve.
    EXPECT_THROW(client.Connect("no-such-host.invalid", 80), Error);

    Outcome early;
    client.Send("x", 1, early.Done());
    EXPECT_EQ(early.Wait(), ENOTCONN);

    // The temporary listener is gone at the end of this line, which leaves a port where nobody
    // listens.
    const auto free = Listener(anyPort).Local();
    Outcome refused;
    client.Connect(free, refused.Done());
    EXPECT_EQ(refused.Wait(), ECONNREFUSED);
    EXPECT_FALSE(client.Connected());
    char buffer[4];
    try {
        // The refusal is told again here, after the connect's completion has already reported it.
        client.Receive(buffer, 4);
        ADD_FAILURE();
    } catch (const SocketError& error) {
        EXPECT_EQ(error.code, ECONNREFUSED);
        EXPECT_STREQ(error.what(), "can't receive: Connection refused");
    }
}

TEST(TcpClient, LimitsAWaitingSend) {
    Pair pair;
    // The server reads nothing, so the buffers fill up, progress stops and the limit of 50 ms runs
    // out.
    pair.client.Set(SocketOption::SendTimeout, 50);
    const std::string large(50'000'000, 'x');
    try {
        pair.client.Send(large.data(), large.size());
        ADD_FAILURE();
    } catch (const SocketError& error) {
        EXPECT_EQ(error.code, ETIMEDOUT);
    }
}

TEST(Listener, FreesItsPortAtOnce) {
    auto pair = std::make_unique<Pair>();
    const auto local = pair->listener.Local();
    // While the first listener lives, its port can't be taken a second time.
    EXPECT_THROW(Listener second(local), SocketError);
    pair->server->Close(); // the side that closes first keeps the port busy for a while
    pair->listener.Close();
    Listener again(local, 1);

    Outcome connected, accepted;
    TcpClient client;
    std::shared_ptr<TcpClient> server;
    again.Accept([&](std::shared_ptr<TcpClient> accepting, const SocketError* error) {
        // Stored before the outcome is fulfilled, so the test may read it once accepted.Wait() has
        // returned.
        server = std::move(accepting);
        accepted.Done()(error);
    });
    client.Connect(local, connected.Done());
    EXPECT_EQ(connected.Wait(), 0);
    EXPECT_EQ(accepted.Wait(), 0);
    EXPECT_EQ(server->Remote(), client.Local());
}

TEST(UdpClient, AnswersAnySender) {
    UdpClient server(anyPort), client;
    client.Set(SocketOption::ReceiveBuffer, 65536);
    // Set to 65,536, reported as 131,072.
    EXPECT_EQ(client.Get(SocketOption::ReceiveBuffer), 2 * 65536);
    Outcome connected, sent[3];
    client.Connect(server.Local(), connected.Done());
    EXPECT_TRUE(client.Connected());
    client.Send("ping", 4, sent[0].Done());
    client.Send("", 0, sent[1].Done());

    char buffer[16];
    Endpoint sender;
    EXPECT_EQ(server.Receive(buffer, 16, sender), 4u);
    EXPECT_EQ(sender, Endpoint("127.0.0.1", client.Local().port));
    // The empty datagram arrives as one of its own, with size 0 and a sender.
    EXPECT_EQ(server.Receive(buffer, 16, sender), 0u);
    server.Send(sender, "pong!", 5, sent[2].Done());
    EXPECT_EQ(client.Receive(buffer, 16), 5u);
    for (auto& outcome : sent) EXPECT_EQ(outcome.Wait(), 0);
    EXPECT_EQ(connected.Wait(), 0);

    // Without a peer, too, closing wakes the thread that waits and frees the port.
    const auto local = server.Local();
    EXPECT_EQ(EndsWith([&] { server.Receive(buffer, 16, sender); }, [&] { server.Close(); }), Failure::Stopped);
    // The constructor would throw if the port were still taken.
    UdpClient again(local);
}

TEST(UdpClient, ReceiveTellsThatThePortIsClosed) {
    // The temporary socket frees its port at the end of this line.
    const auto closed = UdpClient(anyPort).Local();
    UdpClient client;
    client.Connect(closed);
    Outcome first, second;
    client.Send("x", 1, first.Done());
    EXPECT_EQ(first.Wait(), 0);
    client.Send("x", 1, second.Done()); // takes the first one's refusal from the system, and still leaves
    EXPECT_EQ(second.Wait(), 0);
    char buffer[4];
    try {
        // The refusal that the second send met must have been kept for this receive.
        client.Receive(buffer, 4);
        ADD_FAILURE();
    } catch (const SocketError& error) {
        EXPECT_EQ(error.code, ECONNREFUSED);
    }
}
