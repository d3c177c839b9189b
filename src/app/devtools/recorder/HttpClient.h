#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/io/Worker.h"
#include "engine/reflect/Describe.h"
#include <atomic>
#include <memory>
#include <string>
#include <vector>

namespace Morvane::test::autotest {
using QueryPairs = Engine::OrderedMap<std::string, std::string>;

// One upload of a recording: its thread sends the files one after the other. A file that fails is sent again after
// growing pauses, and ends the upload at the last attempt.
class HttpClientStat {
  public:
    HttpClientStat(std::string url, QueryPairs query, std::vector<std::string> files);

    int FinishCount() const { return m_upfileIndex; } // files that have arrived

    int FileCount() const { return static_cast<int>(m_files.size()); }

    bool Finish() const { return m_finish; } // all have arrived

    bool HasFailed() const { return hasFailed; }

  private:
    void UploadFiles_Ex();
    bool UploadFile(const std::string& path) const;

    const std::string m_uri;
    const QueryPairs m_queryString;
    const std::vector<std::string> m_files;
    std::atomic<int> m_upfileIndex = 0;
    std::atomic<bool> m_finish = false;
    std::atomic<bool> hasFailed = false;
    Engine::Worker m_Thread; // last, since it uses the others

    DESCRIBE(HttpClientStat, (), FinishCount, FileCount, Finish, HasFailed)
};

class HttpClient {
  public:
    // Recordings hold screenshots and the player's id, so they go to this machine or, by HTTPS, to a host that the
    // build names. Returns false for any other address, and in a package without developers' tools.
    static bool MayUploadTo(const std::string& url);

    // Starts an upload of files below the record root. Throws if it may not go there.
    static std::shared_ptr<HttpClientStat> Upload(const QueryPairs& query, const std::string& url,
                                                  const std::vector<std::string>& files);

    // Appends the values to an address, escaped.
    static std::string ChangeURL(const std::string& url, const QueryPairs& query);

    // Posts the values without waiting; a failure is ignored. Throws if they may not go there.
    static void UploadValues(const std::string& url, const QueryPairs& values);

    DESCRIBE(HttpClient, (), MayUploadTo, Upload, ChangeURL, UploadValues)
};
} // namespace Morvane::test::autotest
