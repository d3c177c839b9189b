/*
 * Measures how long servers take to answer a small POST request, in milliseconds. Range cuts the
 * wanted part out of the list and Probe measures one address, for the blocking and the
 * asynchronous call alike. The latter gives each address to a worker and calls back once, after
 * the last result.
 */
#include "net/GamePing.h"
#include "engine/io/Post.h"
#include "engine/io/Worker.h"
#include "engine/net/Http.h"
#include <algorithm>
#include <chrono>
#include <memory>

using std::chrono::steady_clock;

namespace Game {
static constexpr int NoAnswer = -1, OtherStatus = -11;

static int Probe(const std::string& url) {
    static const std::string question = R"({"version":"10003", "platform":"Android", "envir":"dev_en" })";
    try {
        const auto begin = steady_clock::now();
        const auto reply =
            Engine::Http::Post(url, question, "application/json;charset=UTF-8", std::chrono::milliseconds(5000));
        if (reply.status != 200) return OtherStatus;
        return static_cast<int>(
            std::chrono::duration_cast<std::chrono::milliseconds>(steady_clock::now() - begin).count());
    } catch (const std::exception&) {
        return NoAnswer;
    }
}

// Both ends are included, and a last that is negative or too large means the end of the list. Of 5
// addresses, 1 to 3 gives three, 3 to -1 gives two, and 7 to 9 gives none.
static GamePing::Urls Range(GamePing::Urls urls, int first, int last) {
    const int end = static_cast<int>(urls.size());
    first = std::max(first, 0);
    if (last < 0 || last >= end) last = end - 1;
    return last < first ? GamePing::Urls() : urls.subspan(first, last - first + 1);
}

// Lifts -11 to -1, so the blocking calls don't tell a wrong status from no answer, as the
// asynchronous one does.
float GamePing::PostUrl(const std::string& url) { return static_cast<float>(std::max(Probe(url), NoAnswer)); }

GamePing::Times GamePing::GetServerListPingTime(Urls serverlist, int minRange, int maxRange) {
    Times times;
    for (const std::string& url : Range(serverlist, minRange, maxRange))
        times.push_back(static_cast<std::int64_t>(PostUrl(url + "/checkupdate")));
    return times;
}

void GamePing::GetServerListPingTimeAsync(Urls serverlist, std::function<void(Times)> callCompleted, int minRange,
                                          int maxRange) {
    struct Measurement {
        Times times;
        std::size_t left;
        std::function<void(Times)> callCompleted;
    };

    const Urls urls = Range(serverlist, minRange, maxRange);
    if (urls.empty()) return Engine::App::Post([callCompleted] { callCompleted({}); });
    const auto all = std::make_shared<Measurement>(Times(urls.size(), NoAnswer), urls.size(), std::move(callCompleted));
    for (std::size_t i = 0; i < urls.size(); ++i) {
        // Takes its own copy of the address, since urls only views the caller's strings.
        Engine::Worker::Run([all, i, url = urls[i] + "/checkupdate"] {
            const int time = Probe(url);
            // times and left change only in posted functions, not in the workers.
            Engine::App::Post([all, i, time] {
                all->times[i] = time;
                if (--all->left == 0) all->callCompleted(std::move(all->times));
            });
        });
    }
}
} // namespace Game
