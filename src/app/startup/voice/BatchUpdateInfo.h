#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <memory>

namespace Engine {
class HttpRequest;
}

namespace Game {
// The voice packs on offer, "Setting/Audio/SoundBatchUpdate.json":
//     {"buildId": 1, "dicInfo": {"7": {"id": 7, "paths": ["Japanses/Voice"], "audition": "Play_Hello"}}}
struct BatchUpdateInfo {
    using RequestPtr = std::shared_ptr<Engine::HttpRequest>;

    // One pack: sound bundles that are downloaded, paused and removed together.
    struct Info {
        int id = 0;                     // the girl's
        std::vector<std::string> paths; // its entries in the record of sound banks
        std::string audition;           // the sound event of a sample
        std::string description;
        bool isNewAsset = false;
        bool isDownloading = false;
        std::int64_t totalBytes = 0;
        std::int64_t completedFilesBytes = 0;
        Engine::OrderedMap<std::string, RequestPtr> dicWaitPath; // the missing files, with the requests that run

        void CallStart(const std::string& url, RequestPtr request);
        void CallFailed(const std::string& url);
        void CallSuccess(const std::string& url, std::int64_t bytes);
        void SetWaitNull();
        // Returns the bytes of the finished files and of the running requests, at most the total.
        std::int64_t DownloadedBytes() const;

        bool IsCompleted() const { return dicWaitPath.empty(); }

        DESCRIBE_CLASS(Info, ()) {
            MEMBERS(Info, id, paths, audition, description, isNewAsset, isDownloading, totalBytes, completedFilesBytes)
            d.Property("DownloadedBytes", &Info::DownloadedBytes);
        }
    };

    int buildId = 1;
    Engine::OrderedMap<int, std::shared_ptr<Info>> dicInfo;

    DESCRIBE(BatchUpdateInfo, (), buildId, dicInfo)
};
} // namespace Game
