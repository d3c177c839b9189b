/*
 * Registers the version records for reflection and holds their two lookups: the app's download
 * address by channel, and a file entry by its path.
 */
#include "app/startup/versions/VersionRecords.h"
#include "app/startup/versions/VersionData.h"
#include "engine/reflect/Register.h"
#include <algorithm>

#ifndef DOWNLOAD_PAGE
#define DOWNLOAD_PAGE "https://example.com/download"
#endif

namespace Game {
REGISTER(VersionMinimal, VersionCRC, VersionUpdate, ServerVersionMinimal, ServerVersion)
REGISTER(Update::FileInfo, Update::VersionData)

std::string VersionUpdate::GetUrl(std::string_view platform) const {
    for (const std::string_view key : {platform, std::string_view("default")}) {
        // An entry that isn't a web address falls through to "default", and a bad default to
        // DOWNLOAD_PAGE.
        const std::string url = channel2apkurl.Get(key);
        if (url.starts_with("https://") || url.starts_with("http://")) return url;
    }
    return DOWNLOAD_PAGE;
}

const Update::FileInfo* Update::VersionData::FindByName(std::string_view name) const {
    const auto found = std::ranges::find(files, name, &FileInfo::path);
    // The pointer leads into `files`, so it dangles once that vector reallocates.
    return found == files.end() ? nullptr : &*found;
}
} // namespace Game
