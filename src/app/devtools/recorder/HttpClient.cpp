/*
 * Sends the files of a recording from a background thread, and posts closing values in another
 * background job. Upload checks the target and the files, then makes an HttpClientStat, whose
 * thread starts in the constructor. That thread reports through atomics, which others can poll
 * while it runs.
 */
#include "app/devtools/recorder/HttpClient.h"
#include "app/devtools/Gate.h"
#include "app/devtools/recorder/RecordFolder.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/net/Http.h"
#include "engine/reflect/Register.h"
#include "game/package/BuildSettings.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"

using Morvane::test::autotest::HttpClient, Morvane::test::autotest::HttpClientStat;
REGISTER(HttpClientStat, HttpClient)

namespace Morvane::test::autotest {
using namespace Engine;
using namespace std::chrono_literals;

namespace {
constexpr auto Timeout = 60s;
constexpr auto FirstPause = 5ms;  // after each file; it doubles with each failure
constexpr auto LongestPause = 5s; // between two attempts
constexpr int MaxAttempts = 12;   // for each file: 10 s in all, if nobody answers

void CheckTarget(const std::string& url) {
    if (!HttpClient::MayUploadTo(url)) throw Error("Recordings may not be uploaded to \"" + url + "\".");
}

bool IsSuccess(const Http::Reply& reply) { return reply.status >= 200 && reply.status < 300; }
} // namespace

HttpClientStat::HttpClientStat(std::string url, QueryPairs query, std::vector<std::string> files)
    : m_uri(std::move(url)), m_queryString(std::move(query)), m_files(std::move(files)),
      m_Thread("recording's upload", [this] { UploadFiles_Ex(); }) {}

// Sends the files in order and moves on only after a success. The first failure of a file is
// followed by a pause of 10 ms, the second by 20 ms, and so on up to the longest.
void HttpClientStat::UploadFiles_Ex() {
    int attempts = 0;
    auto pause = std::chrono::milliseconds(FirstPause);
    while (m_upfileIndex < FileCount()) {
        if (UploadFile(m_files[static_cast<std::size_t>(m_upfileIndex)])) {
            ++m_upfileIndex;
            // Each file starts with its full number of attempts and the short pause.
            attempts = 0;
            pause = FirstPause;
        } else if (++attempts == MaxAttempts) {
            // The index stays at the file that failed, so FinishCount still tells how many
            // arrived.
            hasFailed = true;
            return;
        } else {
            pause = std::min<std::chrono::milliseconds>(pause * 2, LongestPause);
        }
        // If the sleep returns false the thread ends with neither flag set, so a job can be over
        // without Finish or HasFailed.
        if (!Worker::Sleep(pause)) return;
    }
    // Without files this is reached at once.
    m_finish = true;
    Log::Info("传输完成");
}

bool HttpClientStat::UploadFile(const std::string& path) const {
    QueryPairs query{{"file_name", Path::NameOf(path)}};
    // The caller's values may replace "file_name", but not "send_index", which is set afterwards
    // and counts from 1.
    for (const auto& [key, value] : m_queryString) query[key] = value;
    query["send_index"] = std::to_string(m_upfileIndex + 1);
    try {
        return IsSuccess(Http::PostFile(HttpClient::ChangeURL(m_uri, query), path, Timeout));
    } catch (const Error&) {
        // An error counts as a failed attempt like a bad status, so the loop tries again.
        return false;
    }
}

bool HttpClient::MayUploadTo(const std::string& url) {
    if (!Game::DevTools::AreAllowed()) return false;
    if (Game::Dir::IsLoopbackUrl(url)) return true;

    const std::string host = "https://" + std::string(Game::BuildSettings::UploadHost);
    return !Game::BuildSettings::UploadHost.empty() && (url.starts_with(host + "/") || url.starts_with(host + ":"));
}

std::shared_ptr<HttpClientStat> HttpClient::Upload(const QueryPairs& query, const std::string& url,
                                                   const std::vector<std::string>& files) {
    // Both checks run before the thread exists, so a refusal reaches the caller as an exception
    // and nothing is sent.
    CheckTarget(url);
    for (const std::string& file : files) RecordFolder::Check(file);
    return std::make_shared<HttpClientStat>(url, query, files);
}

std::string HttpClient::ChangeURL(const std::string& url, const QueryPairs& query) {
    std::string address = url;
    // The address must not have a query yet: "up" with a=1 and b=2 becomes "up?a=1&b=2".
    char separator = '?';
    for (const auto& [key, value] : query) {
        address += std::exchange(separator, '&');
        address += Game::Utils::EscapeForm(key) + "=" + Game::Utils::EscapeForm(value);
    }
    return address;
}

void HttpClient::UploadValues(const std::string& url, const QueryPairs& values) {
    CheckTarget(url);
    // The job owns its finished address, since the caller's url and values may be gone when it
    // runs.
    Worker::Run([address = ChangeURL(url, values)] {
        try {
            Http::Post(address, "", "application/x-www-form-urlencoded", Timeout);
        } catch (const Error&) {
            // The files have arrived; that the server isn't told so is its own matter.
        }
    });
}
} // namespace Morvane::test::autotest
