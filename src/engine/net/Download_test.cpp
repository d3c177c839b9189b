/*
 * Runs downloads against local servers whose replies each test scripts with a function, then
 * checks the files on disk and the error text. The fixture gives each test a folder of its own,
 * created before it and deleted after it. Tests follow a download by polling, while its callbacks
 * run on another thread, so what both sides touch is atomic.
 */
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/net/Download.h"
#include "testing/TestServer.h"
#include <atomic>
#include <filesystem>
#include <gtest/gtest.h>
#include <thread>

using namespace Engine;
using namespace std::chrono_literals;
using Reply = TestServer::Reply;

namespace {
struct DownloadTest : testing::Test {
    const std::string folder = testing::TempDir() + "downloads_" + std::to_string(getpid());

    DownloadTest() { Folder::Create(folder); }

    ~DownloadTest() override { Folder::Delete(folder); }

    // Polls without a limit, so a download that never ends hangs the test. The error text is read
    // only after the download is over, as it is empty while one runs.
    static std::string Wait(const Download& download) {
        while (download.Busy()) std::this_thread::sleep_for(1ms);
        return download.ErrorText();
    }
};
} // namespace

TEST_F(DownloadTest, RunsTwoHundredAtATime) {
    std::atomic<int> open = 0;
    Signal allOpen;
    TestServer server([&](const TestServer::Request& request) {
        // Each answer is held back until the 200th request has arrived, so the test passes only
        // with 200 connections open at once. After 20 s the answers go out anyway, and the check
        // of `allOpen` fails.
        if (++open == 200) allOpen.Set();
        allOpen.Wait(20s);
        // The path's last digit fills the body: "/137" gives 20,000 sevens, which the check below
        // works out as 137 % 10.
        return Reply{.body = std::string(20'000, request.path.back())};
    });
    std::vector<std::unique_ptr<Download>> downloads;
    std::atomic<std::int64_t> ends = 0, received = 0;
    for (int i = 0; i < 200; ++i) {
        auto& download = *downloads.emplace_back(std::make_unique<Download>());
        // Progress comes as a running total, and `last` turns it into steps: 8,000 and then 20,000
        // add 8,000 and 12,000 to the sum.
        download.onProgress = [&, last = std::int64_t(0)](std::int64_t now) mutable {
            received += now - std::exchange(last, now);
        };
        download.onEnd = [&](const std::string& error) { ends += error.empty(); };
        download.Start(server.Address("/" + std::to_string(i)), folder + "/" + std::to_string(i));
    }
    for (int i = 0; i < 200; ++i) {
        EXPECT_EQ(Wait(*downloads[i]), "");
        EXPECT_EQ(File::ReadText(folder + "/" + std::to_string(i)), std::string(20'000, char('0' + i % 10)));
    }
    EXPECT_TRUE(allOpen.IsSet());
    EXPECT_EQ(ends, 200);
    EXPECT_EQ(received, 200 * 20'000);
}

TEST_F(DownloadTest, LeavesTheOldFileWhenItFails) {
    const std::string path = folder + "/file";
    File::Write(path, std::string_view("old"));
    // One reply is whole but has an error status, the other breaks off after 5 of its 10 bytes.
    const Reply replies[] = {{.body = "missing", .status = 404}, {.body = "0123456789", .cutAfter = 5}};
    Download download;
    for (auto& reply : replies) {
        TestServer server([&](auto&) { return reply; });
        download.Start(server.Address(), path);
        EXPECT_NE(Wait(download), "");
    }
    TestServer server([&](auto&) { return Reply{.body = "new"}; });
    download.Start(server.Address(), folder + "/missing/file");
    EXPECT_NE(Wait(download), "");
    // Writing to /dev/full fails as on a full disk, and the link leads there from the name that
    // the unfinished file uses.
    std::filesystem::create_symlink("/dev/full", path + ".download");
    download.Start(server.Address(), path);
    EXPECT_NE(Wait(download), "") << "a full disk";
    EXPECT_EQ(File::ReadText(path), "old");
    // The link must be gone too, or the next start would write into it again.
    EXPECT_EQ(Folder::Files(folder), std::vector{path});
    download.Start(server.Address(), path);
    EXPECT_EQ(Wait(download), "");
    EXPECT_EQ(File::ReadText(path), "new");
}

TEST_F(DownloadTest, TimesOutOnlyWhileNoBytesCome) {
    // Ten pieces with pauses of 100 ms take longer than the 500 ms time-out altogether, but no
    // single gap does.
    TestServer slow([](auto&) { return Reply{.body = "0123456789", .piece = 1, .pause = 100ms}; });
    TestServer stalled([](auto&) { return Reply{.body = "0123456789", .piece = 5, .pause = 1h}; });
    Download first, second;
    first.timeout = second.timeout = 500ms;
    first.Start(slow.Address(), folder + "/slow");
    second.Start(stalled.Address(), folder + "/stalled");
    EXPECT_EQ(Wait(first), "");
    EXPECT_NE(Wait(second), "");
}

TEST_F(DownloadTest, CanBeCancelledAndReleased) {
    TestServer server([](auto&) { return Reply{.body = "0123456789", .piece = 5, .pause = 1h}; });
    Download download;
    download.Start(server.Address(), folder + "/cancelled");
    // The server stalls after five bytes, so the first download is still busy here.
    EXPECT_THROW(download.Start(server.Address(), folder + "/other"), Error);
    download.Cancel();
    EXPECT_NE(Wait(download), "");

    std::atomic<bool> progress = false, released = false;
    download.onProgress = [&](std::int64_t) { progress = true; };
    download.onEnd = [&](const std::string&) { EXPECT_FALSE(released); };
    download.Start(server.Address(), folder + "/released");
    while (!progress) std::this_thread::sleep_for(1ms);
    download.Release();
    // Set only after Release has returned, so an `onEnd` that came later would fail its
    // expectation.
    released = true;
    EXPECT_FALSE(download.Busy());
    while (!Folder::Files(folder).empty()) std::this_thread::sleep_for(1ms); // what was unfinished goes away
}
