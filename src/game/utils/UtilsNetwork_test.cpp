/*
 * Runs the request routines against a local server and checks which callbacks fire, what is sent
 * and what is logged. The server's handlers build replies from the request itself, so the answer
 * shows what arrived. RunToEnd drives each routine by stepping the app, since nothing else
 * advances it here. The remaining cases cover downloads into a shared buffer, certificate checks
 * and the forms of IP addresses.
 */
#include "app/startup/patcher/Updater.h"
#include "core/Logger.h"
#include "engine/io/LogListener.h"
#include "engine/net/Http.h"
#include "engine/routine/Routine.h"
#include "engine/scene/App.h"
#include "game/net/FileDownloadHandler.h"
#include "game/package/PackageInfo.h"
#include "game/utils/Utils.h"
#include "testing/Log.h"
#include "testing/TestServer.h"
#include <gmock/gmock.h>
#include <thread>

using namespace Engine;
using Game::Utils;
using testing::Each;
using testing::ElementsAre;

// Sleeps in real time so the network can get on, then steps the app to resume the routine. After
// 20,000 rounds, at least 20 seconds, it gives up, and the state check fails the test instead of
// letting it hang.
static void RunToEnd(Routine routine) {
    const RoutineHandle run = Engine::Start(std::move(routine));
    for (int i = 0; i < 20'000 && !run.Done(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        App::Step(0.001);
    }
    EXPECT_EQ(run.State(), RoutineState::Finished);
}

TEST(UtilsNetwork, TellsHowARequestEnded) {
    Testing::ExpectError("WaitVantroWebData failed");
    // Echoes method and body, so "POST{}" proves that both arrived. Only the address with the
    // token gets a 404.
    TestServer server([](const TestServer::Request& request) {
        return TestServer::Reply{request.method + request.body, request.path == "/gone?token=7" ? 404 : 200};
    });
    std::vector<std::string> told, log;
    // Collects each logged text, so that the check below also catches a surplus line.
    Log::Listener listener([&](std::string_view text, std::string_view, Log::Kind) { log.emplace_back(text); });
    const Utils::TextDone text = [&](std::string answer) { told.push_back(answer); };
    const Utils::Done fail = [&] { told.push_back("failed"); };
    RunToEnd(Utils::WaitVantroWebData(server.Address("/a"), text, fail, true, ""));
    RunToEnd(Utils::WaitVantroWebData(server.Address("/a"), text, fail, false, "{}"));
    RunToEnd(Utils::WaitVantroWebData(server.Address("/gone?token=7"), text, fail, true, ""));
    // A null request is never sent and goes straight to the failure callback.
    RunToEnd(Utils::WaitVantroWebSendRequest(nullptr, fail, {}));
    EXPECT_THAT(told, ElementsAre("GET", "POST{}", "failed", "failed"));
    // The "?token=7" of the request must not show up in the log.
    EXPECT_THAT(log, ElementsAre("WaitVantroWebData failed. url: " + server.Address("/gone") + ". "));
    // Index 1 is the POST, the only one of these requests with a JSON body.
    EXPECT_EQ(server.Requests()[1].headers.at("content-type"), "application/json");
    // No map or sound listener exists here to act as host, so it returns false and told gets no
    // further entry.
    EXPECT_FALSE(Utils::ReqestVantroWebData(server.Address("/a"), text, fail, true)) << "nothing can run it";
    EXPECT_TRUE(Utils::CanOpenURL(server.Address("/a")));
    EXPECT_FALSE(Utils::CanOpenURL(server.Address("/gone?token=7")));
    EXPECT_FALSE(Utils::CanOpenURL("no address"));
}

TEST(UtilsNetwork, SendsForms) {
    TestServer server([](const TestServer::Request&) { return TestServer::Reply{}; });
    RunToEnd(Utils::SendHttpData(server.Address("/in"), {{"a b", "ü&=/"}, {"id", "(*)-._~!"}}));
    // "ü" takes two bytes and so two escapes. Of the marks in the second value only "!" is
    // escaped.
    EXPECT_EQ(server.Requests().at(0).body, "a%20b=%c3%bc%26%3d%2f&id=(*)-._~%21");
}

TEST(UtilsNetwork, DownloadsIntoASharedBuffer) {
    Testing::ExpectError("下载内容超出缓冲区大小");
    // Exactly as long as the first reply, "/1234". The second, "/12345", is one byte too long and
    // has to fail.
    const auto buffer = std::make_shared<Bytes>(5);
    const auto sink = std::make_shared<Game::FileDownloadHandler>(buffer);
    TestServer server([](const TestServer::Request& request) { return TestServer::Reply{request.path}; });
    std::vector<bool> failed;
    for (auto path : {"/1234", "/12345", "/ab"}) {
        const auto request = Utils::HandlerVantroWebRequest(server.Address(path), sink);
        // Added before the run, because the callback marks the last entry.
        failed.push_back(false);
        RunToEnd(Utils::WaitVantroWebSendRequest(request, [&] { failed.back() = true; }, {}));
    }
    EXPECT_THAT(failed, ElementsAre(false, true, false));
    // The third reply overwrites just the first three bytes, so "34" remains from before. The same
    // handler works again after a failed download.
    EXPECT_EQ(Text::FromBytes(sink->GetData()), "/ab34");
    EXPECT_EQ(sink->GetProgress(), 1);
}

TEST(UtilsNetwork, APinnedKeyDoesNotReplaceTheUsualValidation) {
    TestServer server([](const TestServer::Request&) { return TestServer::Reply{}; }, TestServer::Kind::Secure);
    Game::PackageInfo::Instance = std::make_shared<Game::PackageInfo>(); // the Japanese one
    bool isReached = false;
    // Neither with a key nor without one may the success callback run.
    for (bool isPinned : {true, false}) {
        Game::Updater::publicKey = isPinned ? "x" : "";
        RunToEnd(Utils::WaitVantroWebSendRequest(Utils::HandlerVantroWebRequest(server.Address(), nullptr), {},
                                                 [&] { isReached = true; }));
    }
    const auto request = std::make_shared<HttpRequest>(server.Address());
    // Accepts whatever certificate it is shown, yet the request must still fail: an added check
    // can refuse a server but not vouch for it.
    request->AddCertificateCheck([](std::string_view) { return true; });
    RunToEnd(Utils::WaitVantroWebSendRequest(request, {}, [&] { isReached = true; }));
    EXPECT_FALSE(isReached) << "nobody vouches for this server";
}

TEST(UtilsNetwork, KnowsAddresses) {
    for (auto ip : {"192.168.0.1", "0.0.0.0", "255.255.255.255"}) EXPECT_TRUE(Utils::IsValidIpAddess(ip)) << ip;
    // Covers a number above 255, a leading zero, too few and too many parts, and stray characters
    // at either end, including a final line break.
    for (auto ip : {"256.1.1.1", "01.2.3.4", "1.2.3", " 1.2.3.4", "1.2.3.4.", "1.2.3.4.5", "1.2.3.4\n", ""})
        EXPECT_FALSE(Utils::IsValidIpAddess(ip)) << ip;
    // Names under ".invalid" are reserved and never resolve, so the failure doesn't depend on the
    // network.
    EXPECT_EQ(Utils::GetPingTime("no.such.host.invalid"), -1);
}
