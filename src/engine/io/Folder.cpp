/*
 * Makes, lists, measures and deletes folders through std::filesystem, keeps the program's fixed
 * folders, and splits and checks paths as plain text. Listing and measuring share one walk over
 * the entries and differ in what they do with each. The fixed folders live in one object behind a
 * mutex: a folder not set by then gets its default when first asked for, and keeps it until
 * SetFolders replaces it. The text functions look only at characters and never ask the disk.
 */
#include "engine/Error.h"
#include "engine/io/File.h"
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <unistd.h>

namespace fs = std::filesystem;

namespace Engine::Folder {
void Create(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    if (error) throw Error("can't make folder \"" + path + "\": " + error.message());
}

bool Exists(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

// Calls visit(entry) for what lies in a folder, also behind links. What vanishes or can't be read meanwhile is passed
// over.
template <class Visitor>
static void Walk(const std::string& folder, Depth depth, Visitor visit) {
    using enum fs::directory_options;
    std::error_code error;
    fs::recursive_directory_iterator at(folder, skip_permission_denied | follow_directory_symlink, error), end;
    while (!error && at != end) {
        // The iterator forgets this with each step, so it has to be said again for every entry
        // before the increment.
        if (depth == Depth::Direct) at.disable_recursion_pending();
        visit(*at);
        at.increment(error);
    }
    // A missing folder ends the walk without visits, which makes an empty list and a size of 0.
    if (error && error != std::errc::no_such_file_or_directory)
        throw Error("can't list folder \"" + folder + "\": " + error.message());
}

template <class Wanted>
static std::vector<std::string> List(const std::string& folder, Depth depth, Names names, Wanted wanted) {
    std::vector<std::string> found;
    Walk(folder, depth, [&](const fs::directory_entry& entry) {
        // Bare names lose their subfolder, so with Depth::All two files of the same name give two
        // equal entries.
        if (wanted(entry)) found.push_back(names == Names::Full ? entry.path() : entry.path().filename());
    });
    std::sort(found.begin(), found.end());
    return found;
}

std::vector<std::string> Files(const std::string& folder, std::string_view ending, Depth depth, Names names) {
    return List(folder, depth, names, [&](const fs::directory_entry& entry) {
        std::error_code error;
        // The ending is compared with the whole path, and an empty one fits everything. An entry
        // whose kind can't be found out, such as a broken link, counts as a file.
        return entry.path().native().ends_with(ending) && !entry.is_directory(error);
    });
}

std::vector<std::string> Subfolders(const std::string& folder, Depth depth, Names names) {
    return List(folder, depth, names, [](const fs::directory_entry& entry) {
        std::error_code error;
        return entry.is_directory(error);
    });
}

void Delete(const std::string& path) noexcept {
    std::error_code error;
    // Looks at the link itself, not its target: a link to a folder is removed, and the content it
    // leads to stays.
    if (fs::is_directory(fs::symlink_status(path, error))) {
        fs::directory_iterator at(path, error), end;
        for (; !error && at != end; at.increment(error)) Delete(at->path());
    }
    fs::remove(path, error); // what can't be deleted doesn't save the rest
}

std::int64_t Size(const std::string& path) {
    std::int64_t size = 0;
    Walk(path, Depth::All, [&](const fs::directory_entry& entry) {
        std::error_code error;
        if (!entry.is_regular_file(error)) return;
        const auto length = entry.file_size(error);
        // On an error `length` is the largest unsigned value, which must not enter the sum.
        if (!error) size += std::int64_t(length);
    });
    return size;
}
} // namespace Engine::Folder

namespace Engine::Path {
namespace {
// `lock` guards the folders in `set`, where an empty string means not chosen yet.
struct Places {
    std::mutex lock;
    Folders set;
    std::string temporary;
    pid_t owner = 0; // of the temporary folder; a forked process leaves it alone
};

// Never destroyed: threads may ask to the very end.
Places& Shared() {
    static Places& places = *new Places;
    return places;
}

void MakeTemporaryFolder(Places& places) {
    places.temporary = fs::temp_directory_path() / "data-XXXXXX";
    // mkdtemp writes the final name over the X's in this very string. If it fails, no folder is
    // set, so the next call of DataFolder tries again.
    if (!mkdtemp(places.temporary.data())) throw Error("can't make a temporary folder");
    places.owner = getpid();
    // atexit takes a plain function without captures, hence the way through Shared(). A fork
    // inherits the handler too, so the process number decides who deletes.
    std::atexit([] {
        if (Shared().owner == getpid()) Folder::Delete(Shared().temporary);
    });
}

std::string Absolute(const std::string& path) {
    // Resolves "." and ".." by text alone. Below "/w", "x/../data/" becomes "/w/data/", and the
    // loop then takes off the slash but leaves a lone "/" whole.
    std::string full = fs::absolute(path).lexically_normal();
    while (full.size() > 1 && full.back() == '/') full.pop_back();
    return full;
}

std::string Place(std::string Folders::*which, const char* usual) {
    std::lock_guard guard(Shared().lock);
    std::string& place = Shared().set.*which;
    // Stored as absolute, so a later change of the working directory doesn't move it.
    if (place.empty()) place = Absolute(usual);
    return place;
}

// Where the file's name begins, and where its ending does.
std::size_t NameStart(std::string_view path) { return path.rfind('/') + 1; }

std::size_t EndingStart(std::string_view path) {
    // A dot before the name belongs to a folder: in "a/b.c/d" it is at 3 and the name starts at 6,
    // so the result is 7, the end. In ".x" the whole name is the ending.
    const std::size_t dot = path.rfind('.');
    return dot == path.npos || dot < NameStart(path) ? path.size() : dot;
}
} // namespace

std::string DataFolder() {
    Places& places = Shared();
    // Held while the folder is made, so threads asking at once get the same one.
    std::lock_guard guard(places.lock);
    if (places.set.data.empty()) {
        MakeTemporaryFolder(places);
        places.set.data = places.temporary;
    }
    return places.set.data;
}

std::string AppFolder() { return Place(&Folders::app, "content"); }

std::string PackageFolder() { return Place(&Folders::package, "content/package"); }

void SetFolders(const Folders& folders) {
    // Comes first, so that a failure here leaves the folders set so far unchanged.
    if (!folders.data.empty()) Folder::Create(folders.data);
    std::lock_guard guard(Shared().lock);
    for (auto which : {&Folders::data, &Folders::app, &Folders::package})
        if (!(folders.*which).empty()) Shared().set.*which = Absolute(folders.*which);
}

std::string FolderOf(std::string_view path) {
    const std::size_t start = NameStart(path);
    // Drops the slash before the name except for the root: "a/b/c.txt" starts its name at 4 and
    // gives "a/b", "/d" starts it at 1 and gives "/".
    return std::string(path.substr(0, start > 1 ? start - 1 : start));
}

std::string NameOf(std::string_view path) { return std::string(path.substr(NameStart(path))); }

std::string StemOf(std::string_view path) {
    return std::string(path.substr(NameStart(path), EndingStart(path) - NameStart(path)));
}

std::string EndingOf(std::string_view path) { return std::string(path.substr(EndingStart(path))); }

std::string WithEnding(std::string_view path, std::string_view ending) {
    std::string changed(path.substr(0, EndingStart(path)));
    // "u" and ".u" thus have the same effect.
    if (!ending.empty() && ending[0] != '.') changed += '.';
    return changed.append(ending);
}

std::string WithSlashes(std::string_view path) {
    std::string changed(path);
    std::replace(changed.begin(), changed.end(), '\\', '/');
    return changed;
}

bool StaysBelow(std::string_view name) {
    const bool hasDrive = name.size() > 1 && name[1] == ':';
    if (name.empty() || name[0] == '/' || hasDrive) return false;
    if (name.find('\\') != name.npos || name.find('\0') != name.npos) return false;

    // Visits the parts between slashes. In "a/.." they are 0 to 1 and 2 to 4, and the second is
    // refused. After the last part `start` is size + 1, which ends the loop.
    for (std::size_t start = 0; start <= name.size();) {
        const std::size_t end = std::min(name.find('/', start), name.size());
        if (name.substr(start, end - start) == "..") return false;
        start = end + 1;
    }
    return true;
}

std::string Below(std::string_view folder, std::string_view name) {
    if (!StaysBelow(name)) throw Error("the name \"" + std::string(name) + "\" leads outside its folder");
    return std::string(folder).append(name);
}
} // namespace Engine::Path
