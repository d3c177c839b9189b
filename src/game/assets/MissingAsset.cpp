/*
 * Builds the note that tells where a missing asset is named and which script line asked for it.
 * Source shortens the path to its last folder and file name, and PlaceOf reads the content files
 * until one has that name standing by itself. Results are kept for the whole run by the shortened
 * name, while the script line is asked for anew in each call.
 */
#include "game/assets/MissingAsset.h"
#include "engine/containers/OrderedMap.h"
#include "engine/io/File.h"
#include "engine/script/ScriptWatch.h"
#include "engine/text/Text.h"
#include "game/config/tables/TableChecks.h"
#include <algorithm>
#include <cctype>

namespace Game::MissingAsset {
using namespace Engine;

namespace {
// Returns the part of a path that content has in any case: "Particle/Hit" of "Assets/…/Prefabs/Particle/Hit.prefab".
std::string AuthorsName(std::string_view path) {
    // "Assets/Prefabs/Big/Ball.prefab" loses its ending and is cut after the second slash from the
    // end, which gives "Big/Ball". A path with fewer than two slashes is returned whole, without
    // its ending.
    const std::string stem = Path::WithEnding(path, "");
    const std::size_t file = stem.rfind('/');
    // A slash at 0 has nothing before it. Without that test `file - 1` would wrap around to npos
    // and search the whole stem.
    const std::size_t folder = file == stem.npos || file == 0 ? stem.npos : stem.rfind('/', file - 1);
    return folder == stem.npos ? stem : stem.substr(folder + 1);
}

// Returns the first place where the name stands by itself, or npos.
std::size_t FindName(std::string_view text, std::string_view name) {
    // A place beyond the end counts as a boundary, so a name that ends the text is found. The cast
    // is needed because isalnum is undefined for negative chars, such as bytes of UTF-8 text.
    const auto isPartOfName = [&](std::size_t at) {
        return at < text.size() && (std::isalnum(static_cast<unsigned char>(text[at])) || text[at] == '_');
    };
    // "Big/Ball" isn't found in "Big/BallOfFire", since an O follows it. Slashes, dots, quotes and
    // tabs do count as boundaries.
    for (std::size_t at = text.find(name); at != text.npos; at = text.find(name, at + 1))
        if (!isPartOfName(at + name.size()) && (at == 0 || !isPartOfName(at - 1))) return at;
    return text.npos;
}

// Returns "Setting/Skill/Bullet.txt:4" for the first file that has the name, or nothing.
std::string PlaceOf(const std::string& name) {
    constexpr std::string_view Endings[] = {".txt",     ".json",       ".prefab",   ".scene",
                                            ".machine", ".controller", ".timeline", ".lua"};
    // The slash at the end is part of the length cut off below, so the result begins with
    // "Setting/" and not with a slash.
    const std::string content = Path::AppFolder() + "/";
    // The order of the folders decides which place is named when several have it.
    for (const std::string& folder : {"Setting", "Resources", "Scenes", "Lua"})
        for (const std::string& file : Folder::Files(content + folder, "", Folder::Depth::All)) {
            if (std::ranges::find(Endings, Path::EndingOf(file)) == std::end(Endings)) continue;
            const std::string text = File::ReadText(file);
            const std::size_t at = FindName(text, name);
            if (at == text.npos) continue;
            const auto line = 1 + std::count(text.begin(), text.begin() + std::ptrdiff_t(at), '\n');
            return Text::Format("{0}:{1}", file.substr(content.size()), line);
        }
    return "";
}
} // namespace

std::string Source(std::string_view path) {
    static OrderedMap<std::string, std::string> places; // found so far
    std::string text;
    if (TableChecks::areOn) {
        const auto [known, isNew] = places.try_emplace(AuthorsName(path));
        // An empty result is kept as well, so a name that no file has costs only one search. Paths
        // that share their last folder and file name share the result.
        if (isNew) known->second = PlaceOf(known->first);
        if (!known->second.empty()) text = "named in " + known->second;
    }
    if (const std::string line = ScriptWatch::CallingLine(); !line.empty())
        text += (text.empty() ? "asked for by " : ", asked for by ") + line;
    return text.empty() ? "" : " (" + text + ")";
}
} // namespace Game::MissingAsset
