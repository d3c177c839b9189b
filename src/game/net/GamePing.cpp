/*
 * Measures servers by timing a POST request to each. The waiting functions ask one address after
 * the other on the calling thread. The others run a probe for each address on a worker and post
 * the time back to the app, where GetPingAysnc collects the times until none is outstanding.
 */
#include "game/net/GamePing.h"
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
        // However quick, an answer with another status gives no time.
        if (reply.status != 200) return OtherStatus;
        return static_cast<int>(
            std::chrono::duration_cast<std::chrono::milliseconds>(steady_clock::now() - begin).count());
    } catch (const std::exception&) {
        return NoAnswer;
    }
}

static GamePing::Urls Range(GamePing::Urls urls, int first, int last) {
    const int end = static_cast<int>(urls.size());
    first = std::max(first, 0);
    // For an empty list last becomes -1, which lies before first, so the result is empty too.
    if (last < 0 || last >= end) last = end - 1;
    return last < first ? GamePing::Urls() : urls.subspan(first, last - first + 1);
}

// Lifts -11 to -1, so callers that wait see one kind of failure.
float GamePing::PostUrl(const std::string& url) { return static_cast<float>(std::max(Probe(url), NoAnswer)); }

std::vector<float> GamePing::GetPing(Urls urls, int minRange, int maxRange) {
    std::vector<float> times;
    for (const std::string& url : Range(urls, minRange, maxRange)) times.push_back(PostUrl(url + "/checkupdate"));
    return times;
}

GamePing::Times GamePing::GetServerListPingTime(Urls serverlist, int minRange, int maxRange) {
    const std::vector<float> times = GetPing(serverlist, minRange, maxRange);
    return Times(times.begin(), times.end());
}

void GamePing::PostUrlAsync(const std::string& url, std::function<void(float)> callPing) {
    // The address is copied, since the caller's string may be gone when the worker runs.
    Engine::Worker::Run([url, callPing = std::move(callPing)] {
        // The probe runs here on the worker, while the capture is being made; just the callback
        // goes to the main thread.
        Engine::App::Post([callPing, time = Probe(url)] { callPing(static_cast<float>(time)); });
    });
}

void GamePing::GetPingAysnc(Urls urls, std::function<void(std::vector<float>)> call, int minRange, int maxRange) {
    struct Measurement {
        std::vector<float> times;
        std::size_t left;
        std::function<void(std::vector<float>)> call;
    };

    const Urls asked = Range(urls, minRange, maxRange);
    if (asked.empty()) {
        // With nothing to ask, no probe would count down to the call, so it is posted directly.
        Engine::App::Post([call] { call({}); });
        return;
    }

    // The callbacks share this object and keep it alive until the last has run.
    const auto all = std::make_shared<Measurement>(std::vector<float>(asked.size()), asked.size(), std::move(call));
    for (std::size_t i = 0; i < asked.size(); ++i) {
        PostUrlAsync(asked[i] + "/checkupdate", [all, i](float time) {
            // Stored by position, so the times follow the order of the addresses, not that of the
            // answers.
            all->times[i] = time;
            // The plain counter needs no lock, because these callbacks run on the main thread one
            // by one.
            if (--all->left == 0) all->call(std::move(all->times));
        });
    }
}

void GamePing::GetServerListPingTimeAsync(Urls serverlist, std::function<void(Times)> callCompleted, int minRange,
                                          int maxRange) {
    const auto report = [callCompleted](const std::vector<float>& times) {
        callCompleted(Times(times.begin(), times.end()));
    };
    GetPingAysnc(serverlist, report, minRange, maxRange);
}
} // namespace Game
