/*
 * Tests requests against local servers with scripted replies, and against files. The test's own
 * thread plays the main thread: an HttpRequest advances only when App::RunPosted is called, which
 * Wait does in a loop. Tests that leave out this call can look at a request between two frames.
 * The blocking functions in Http need no such loop and are called directly, once from a worker
 * that is then stopped.
 */
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/io/Post.h"
#include "engine/net/Http.h"
#include "testing/TestServer.h"
#include <gtest/gtest.h>
#include <thread>

using namespace Engine;
using namespace std::chrono_literals;
using Reply = TestServer::Reply;

namespace {
// The answer holds its own copy of the reply, so it can be called long after the argument is gone.
TestServer::Answer Always(Reply reply) {
    return [reply](const TestServer::Request&) { return reply; };
}

// Gives up after 20 s, so a request that hangs fails the test and doesn't block it. The assertion
// leaves only this function, and the test itself goes on.
void Wait(const HttpRequest& request) {
    const auto limit = std::chrono::steady_clock::now() + 20s;
    while (!request.Done() && std::chrono::steady_clock::now() < limit) {
        std::this_thread::sleep_for(1ms);
        App::RunPosted();
    }
    ASSERT_TRUE(request.Done());
}

// i * 7 alone would repeat every 256 bytes, and a block lost or doubled could go unnoticed. The
// second term shifts it: byte 0 is 0, while byte 256 is 1.
std::string Pattern(std::size_t size) {
    std::string text(size, 0);
    for (std::size_t i = 0; i < size; ++i) text[i] = char(i * 7 + i / 251);
    return text;
}

std::string String(BytesView bytes) { return {bytes.begin(), bytes.end()}; }

struct Recorder : DownloadSink {
    using DownloadSink::DownloadSink;
    std::int64_t length = -1;
    std::string received;
    // The total above which ReceiveData refuses. The piece that crosses it has already been
    // appended by then.
    std::size_t most = SIZE_MAX;
    int ends = 0;

    void ReceiveContentLength(std::int64_t value) override { length = value; }

    bool ReceiveData(BytesView data) override {
        EXPECT_TRUE(App::IsMainThread());
        EXPECT_LE(data.size(), largestPiece);
        received.append(data.begin(), data.end());
        return received.size() <= most;
    }

    void CompleteContent() override { ++ends; }
};
} // namespace

TEST(HttpRequest, SendsAndReceives) {
    TestServer server([](const TestServer::Request& request) {
        // The reply starts with a byte-order mark, which Text leaves out but Received counts: 15
        // characters and 3 bytes make the 18 below.
        return Reply{"\xEF\xBB\xBF" + request.method + " " + request.path + " " + request.body};
    });
    HttpRequest get(server.Address("/list?id=1")), post(server.Address("/in"), HttpRequest::Method::Post);
    post.SetBody("{\"a\":1}", "application/json");
    post.SetHeader("X-Key", "7");
    // A line break in the value would add a header line of its own, so it has to throw.
    EXPECT_THROW(post.SetHeader("X-Key", "7\r\nX-Other: 8"), Error);
    get.Send();
    post.Send();
    EXPECT_THROW(get.Send(), Error);
    Wait(get);
    Wait(post);
    EXPECT_EQ(get.Text(), "GET /list?id=1 ");
    EXPECT_EQ(get.Received(), 18);
    EXPECT_EQ(get.Progress(), 1);
    EXPECT_EQ(get.Status(), 200);
    EXPECT_EQ(get.ErrorText(), "");
    EXPECT_EQ(post.Text(), "POST /in {\"a\":1}");
    // The two requests may arrive in either order, so the POST is picked by its method.
    for (auto& request : server.Requests()) {
        if (request.method != "POST") continue;
        EXPECT_EQ(request.headers.at("content-type"), "application/json");
        EXPECT_EQ(request.headers.at("x-key"), "7");
    }
}

TEST(HttpRequest, NeverEndsInTheFrameThatSendsIt) {
    HttpRequest missing("file:///no/such/file");
    missing.Send();
    // Long enough for the transfer to fail on its own thread. The request must still not be done,
    // since no posted work has run.
    std::this_thread::sleep_for(50ms);
    EXPECT_FALSE(missing.Done());
    Wait(missing);
    EXPECT_NE(missing.ErrorText(), "");
}

TEST(HttpRequest, WhateverFailsHasAnErrorText) {
    const std::string body = Pattern(100'000);

    // Covers an error status, replies shorter than announced, one that stalls, and a redirect from
    // the server to a local file, which must not be followed. Except for the first, the status
    // stays below 400, so these count as network errors although an answer came.
    const struct {
        const char* what;
        Reply reply;
        int status;
    } cases[] = {
        {"status", {.body = "gone", .status = 404}, 404},
        {"cut in the middle", {.body = body, .cutAfter = 50'000}, 200},
        {"cut before the body", {.body = body, .cutAfter = 0}, 200},
        {"length too large", {.body = body, .length = 100'001}, 200},
        {"time-out", {.body = body, .piece = 10, .pause = 1h}, 200},
        {"redirected to a file", {.status = 302, .headers = {"Location: file:///etc/hostname"}}, 302},
    };

    for (auto& [what, reply, status] : cases) {
        SCOPED_TRACE(what);
        TestServer server(Always(reply));
        HttpRequest request(server.Address());
        // One second ends the stalled case, whose pause is an hour.
        request.SetTimeout(1);
        request.Send();
        Wait(request);
        EXPECT_NE(request.ErrorText(), "");
        EXPECT_EQ(request.Status(), status);
        EXPECT_EQ(request.HttpError(), status == 404);
        EXPECT_EQ(request.NetworkError(), status != 404);
    }
    // Port 0 lets the system choose a free port. The listener is gone at the end of this
    // statement, so its address is one where nothing answers.
    const auto closed = Listener(Endpoint("127.0.0.1", 0)).Local().Text();
    for (auto& address :
         {"http://" + closed, std::string("no address"), std::string(), std::string("ftp://127.0.0.1/")}) {
        HttpRequest request(address);
        request.Send();
        Wait(request);
        EXPECT_NE(request.ErrorText(), "") << address;
        EXPECT_TRUE(request.NetworkError());
    }
}

TEST(HttpRequest, FollowsRedirectsAndKeepsCookies) {
    TestServer server([](const TestServer::Request& request) {
        // The cookie comes with the redirect itself and must already be sent with the request that
        // follows it. The other path answers with the cookie it was sent.
        if (request.path == "/old") return Reply{.status = 302, .headers = {"Location: /new", "Set-Cookie: a=1"}};
        const auto cookie = request.headers.find("cookie");
        return Reply{cookie == request.headers.end() ? "none" : cookie->second};
    });
    // Makes a new request each time, so a cookie that shows up was kept outside of the request.
    const auto ask = [&](const char* path) {
        HttpRequest request(server.Address(path));
        request.Send();
        Wait(request);
        return request.Text();
    };
    EXPECT_EQ(ask("/old"), "a=1");
    // Forgetting another host's cookies must leave this one.
    HttpRequest::ForgetCookies("http://other.example/");
    EXPECT_EQ(ask("/new"), "a=1");
    HttpRequest::ForgetCookies(server.Address());
    EXPECT_EQ(ask("/new"), "none");
    EXPECT_EQ(ask("/old"), "a=1");
    HttpRequest::ForgetCookies();
    EXPECT_EQ(ask("/new"), "none");
}

TEST(HttpRequest, FillsTheCallersBuffer) {
    const std::string body = Pattern(300'000);
    TestServer server(Always({.body = body}));
    // A buffer of the exact size works, one that is a byte short is an error.
    for (const std::size_t size : {body.size(), body.size() - 1}) {
        Bytes buffer(size);
        HttpRequest request(server.Address());
        request.SetBuffer(buffer);
        request.Send();
        Wait(request);
        EXPECT_EQ(request.ErrorText().empty(), size == body.size());
        if (size == body.size()) EXPECT_EQ(String(request.Body()), body);
    }
}

TEST(HttpRequest, FeedsASinkThatOutlivesIt) {
    const std::string body = Pattern(30'000'000); // more than waits for the main thread
    TestServer server([&](const TestServer::Request& request) {
        // "/large" names no length, so the sink's stays at -1, whereas "/empty" announces 0.
        return request.path == "/empty" ? Reply{} : Reply{.body = body, .length = Reply::noLength};
    });
    const auto sink = std::make_shared<Recorder>(1000);
    for (const auto path : {"/large", "/empty"}) {
        HttpRequest request(server.Address(path));
        request.SetSink(sink);
        request.Send();
        Wait(request);
        EXPECT_EQ(request.ErrorText(), "");
        EXPECT_EQ(sink->length, path == std::string("/empty") ? 0 : -1);
    }
    // One sink served both requests: the bytes are those of the first, and each of the two
    // reported its completion.
    EXPECT_TRUE(sink->received == body);
    EXPECT_EQ(sink->ends, 2);

    // Pieces are at most 1,000 bytes. Five full ones reach the limit exactly and pass, the sixth
    // goes beyond it and is refused. Received counts that one too, hence 6,000, and there is no
    // third completion.
    sink->most = sink->received.size() + 5000;
    HttpRequest refused(server.Address());
    refused.SetSink(sink);
    refused.Send();
    Wait(refused);
    EXPECT_NE(refused.ErrorText(), "");
    EXPECT_EQ(sink->ends, 2);
    EXPECT_EQ(refused.Received(), 6000);
}

TEST(HttpRequest, CanBeAbortedAndReleasedAtAnyTime) {
    // Five of the ten bytes arrive and then nothing for an hour, so both sent requests are caught
    // in the middle.
    TestServer server(Always({.body = "0123456789", .piece = 5, .pause = 1h}));
    HttpRequest aborted(server.Address()), released(server.Address()), unsent(server.Address());
    aborted.Send();
    released.Send();
    while (aborted.Received() < 5) App::RunPosted();
    EXPECT_EQ(aborted.Progress(), 0.5f);
    aborted.Abort();
    // Abort only posts the end, so the request isn't done until the posted work runs.
    EXPECT_FALSE(aborted.Done());
    App::RunPosted();
    EXPECT_TRUE(aborted.Done());
    EXPECT_NE(aborted.ErrorText(), "");
    released.Release();
    // A second release does nothing, while the other calls throw from then on.
    released.Release();
    unsent.Release();
    EXPECT_THROW(released.Done(), Error);
    EXPECT_THROW(unsent.Send(), Error);
    // Work that the released request had posted may still be waiting, and has to run without harm.
    App::RunPosted();
}

TEST(HttpRequest, ReadsFilesLikeDownloads) {
    const std::string folder = testing::TempDir() + "http_request!";
    Folder::Create(folder + "assets");
    // Holds characters that have a meaning in addresses or need escaping. The first two addresses
    // use them as they are, the third writes them as %25, %20, %23 and %3F. All three must find
    // the same file.
    const std::string name = "50% #1 \xE5\x9B\xBE?.txt";
    File::Write(folder + "assets/" + name, std::string_view("content"));
    for (auto& address : {"file://" + folder + "assets/" + name, "jar:file://" + folder + "/assets/" + name,
                          "file://" + folder + "assets/50%25%20%231%20%E5%9B%BE%3F.txt"}) {
        HttpRequest request(address);
        request.Send();
        Wait(request);
        EXPECT_EQ(request.ErrorText(), "") << address;
        EXPECT_EQ(request.Text(), "content") << address;
    }
    Folder::Delete(folder + "assets");
}

TEST(HttpRequest, ChecksCertificates) {
    TestServer server(Always({.body = "secret"}), TestServer::Kind::Secure);

    enum Check { Standard, Accept, Refuse };

    // The second standard one must not profit from the connection that was accepted.
    for (const Check check : {Standard, Accept, Refuse, Standard}) {
        HttpRequest request(server.Address());
        std::string seen;
        // Without a check of its own the request falls back on the standard validation, which has
        // to reject the test server's certificate.
        if (check != Standard)
            request.SetCertificateCheck([&](std::string_view certificate) {
                seen = certificate;
                return check == Accept;
            });
        request.Send();
        Wait(request);
        EXPECT_EQ(request.Text(), check == Accept ? "secret" : "");
        EXPECT_EQ(request.ErrorText().empty(), check == Accept);
        if (check != Standard) EXPECT_EQ(seen, server.Certificate());
    }
    // For an RSA key these are 256 bytes of modulus with a leading zero, 5 for the exponent with
    // its header, and two headers of 4 bytes each.
    EXPECT_EQ(CertificateKey(server.Certificate()).size(), 270u); // of 2048 bits
    EXPECT_EQ(CertificateKey("no certificate"), "");
}

TEST(Http, AnswersAnyStatusAndRaisesTheRest) {
    TestServer server([](const TestServer::Request& request) {
        // Announces two bytes but has only one, so a call to it can't complete and ends by
        // time-out or by stopping the worker.
        if (request.path == "/slow") return Reply{.body = "x", .length = 2, .piece = 1, .pause = 1h};
        if (request.path == "/moved") return Reply{.status = 302, .headers = {"Location: /"}};
        return Reply{.body = request.body, .status = 500};
    });
    EXPECT_EQ(Http::Get(server.Address()).status, 500);
    EXPECT_EQ(Http::Post(server.Address(), "a=1", "text/plain").body, "a=1");
    // Here the time-out ends it.
    EXPECT_THROW(Http::Get(server.Address("/slow"), 50ms), Error);
    const auto closed = Listener(Endpoint("127.0.0.1", 0)).Local().Text();
    EXPECT_THROW(Http::Get("http://" + closed), Error);

    const std::string path = testing::TempDir() + "http_upload", body = Pattern(3'000'000);
    File::Write(path, std::string_view(body));
    EXPECT_TRUE(Http::PostFile(server.Address("/file"), path).body == body);
    // The whole size was announced, although the body came from a file.
    EXPECT_EQ(server.Requests().back().headers.at("content-length"), "3000000");
    EXPECT_FALSE(server.Requests().back().headers.contains("content-type"));
    EXPECT_EQ(Http::PostFile(server.Address("/moved"), path).status, 302) << "the next address would get no file";
    File::Delete(path);
    // With the file deleted there is nothing to send, which is an error too.
    EXPECT_THROW(Http::PostFile(server.Address(), path), Error);

    // Written by the worker and read only after Join, so it needs no lock.
    std::string error;
    Worker worker("get", [&] {
        try {
            Http::Get(server.Address("/slow"));
        } catch (const Error& stopped) {
            error = stopped.what();
        }
    });
    // Gives the worker time to start waiting for the reply. The default time-out is 100 s, so what
    // ends the call this early is the request to stop.
    std::this_thread::sleep_for(30ms);
    worker.Stop();
    worker.Join();
    EXPECT_NE(error, "");
}
