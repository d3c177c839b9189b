/*
 * Answers which bundle an asset lies in and which other bundles that one needs, and lets updates
 * edit those tables. An asset's path becomes a CRC-32, `a2b` turns that into an index, `bundles`
 * turns the index into a name, and `abinfo` holds the record for the name. Dependencies are
 * indexes into `bundles` as well, so its order must not change unless `a2b` and the records change
 * with it. Methods lock the manifest and call each other while they hold it, which needs a mutex
 * that its owner can re-enter.
 */
#include "app/startup/versions/VersionControl.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "game/package/PackageInfo.h"
#include "game/utils/Utils.h"
#include <algorithm>

namespace Game {
using namespace Engine;
REGISTER(BundleNode, PackFileInfo, PackInfo, VersionControlOld)

void BundleNode::SetDeps(const std::vector<std::string>& names, const IVersionControl& manifest) {
    deps.clear();
    for (auto& name : names) {
        // An unknown name is logged but keeps its place as -1, which GetBundleNameByIdx later
        // turns into an empty name. The bundles therefore have to be listed before dependencies
        // are set.
        deps.push_back(manifest.GetBundleIdxByName(name));
        if (deps.back() < 0) Logger::Error("can not find bundle idx: {0}", name);
    }
}

// UpdaterDB uses this name as the key of the pack's flag too, so another format would make
// unpacked packs look new.
std::string PackInfo::NameOf(int number) { return Text::Format("pack_{0}.pack", number); }

std::string PackInfo::KeyOf(int number) { return "/pack/" + NameOf(number); }

// Assets and their bundles

std::string VersionControl::GetBundleNameByFileName(std::string_view fileName) const {
    // Unlike the lookup by path below, this one leaves `debug_a2b` alone, and so can be const.
    return fileName.empty() ? "" : GetFileBundleName(Utils::CalcStringCRC32(fileName));
}

std::uint32_t VersionControl::GetFileId(std::string_view file, bool record) {
    const std::uint32_t id = Utils::CalcStringCRC32(file);
    const std::lock_guard guard(mutex);
    if (record) debug_a2b.Add(file, id);
    return id;
}

std::string VersionControl::GetFileBundleName(std::string_view file) {
    return GetFileBundleName(GetFileId(file, /*record=*/true));
}

// An unknown id gives an empty name, which the AddBundle methods take to mean that the asset is
// still free.
std::string VersionControl::GetFileBundleName(std::uint32_t fileId) const {
    const std::lock_guard guard(mutex);
    const int* index = a2b.Find(fileId);
    return index ? GetBundleNameByIdx(*index) : "";
}

// Counts assets, not bundles: a bundle with three assets adds three, and one without assets adds
// none.
int VersionControl::GetBundleCount() const {
    const std::lock_guard guard(mutex);
    return a2b.Count();
}

SimpleDictionary<std::string, VersionControl::FileIds> VersionControl::B2A() const {
    const std::lock_guard guard(mutex);
    SimpleDictionary<std::string, FileIds> ids;
    // Turns the table round, so that ids are grouped by bundle name. A bundle that no asset points
    // to gets no entry.
    for (auto& [id, index] : a2b) ids.GetOrAdd(GetBundleNameByIdx(index)).push_back(id);
    return ids;
}

bool VersionControl::IsIgnore(std::string_view path) {
    constexpr std::string_view folders[] = {"Assets/T4MOBJ/", "Assets/_Game/ArtWork/", "Assets/_Game/AssetTemp/"};
    // The folders end in a slash, so "Assets/T4MOBJ/a" matches but "Assets/T4MOBJ2/a" doesn't.
    return std::ranges::any_of(folders, [&](std::string_view folder) { return path.starts_with(folder); });
}

// Bundles

std::string VersionControl::GetBundleNameByIdx(int idx) const {
    const std::lock_guard guard(mutex);
    return idx >= 0 && idx < std::ssize(bundles) ? bundles[idx] : "";
}

int VersionControl::GetBundleIdxByName(std::string_view bundleName) const {
    const std::lock_guard guard(mutex);
    // Searches the list from the start, so the time grows with the number of bundles, and a name
    // that stands there twice gives its first index.
    const auto found = std::ranges::find(bundles, bundleName);
    return found == bundles.end() ? -1 : static_cast<int>(found - bundles.begin());
}

bool VersionControl::ExistsBundle(std::string_view bundleName) const {
    const std::lock_guard guard(mutex);
    // Asks for a record, not for an index: a name that was only added with AddBundle doesn't exist
    // in this sense until Replace gives it a record.
    return abinfo.ContainsKey(bundleName);
}

std::int64_t VersionControl::GetBundleSize(std::string_view name) const {
    const std::lock_guard guard(mutex);
    const BundleNode* node = GetBundleNode(name);
    return node ? node->size : 0;
}

std::string VersionControl::GetBundleHash(std::string_view name) const {
    const std::lock_guard guard(mutex);
    return GetBundleHash(GetBundleNode(name));
}

std::string VersionControl::GetBundleHash(const BundleNode* node) {
    // A missing record reads like one marked absent, so callers can compare hashes without a check
    // for null.
    return node ? node->hash : std::string(BundleNode::Absent);
}

int VersionControl::GetUpdateFlag(std::string_view name) const {
    const std::lock_guard guard(mutex);
    const BundleNode* node = GetBundleNode(name);
    return node ? node->flag : 0;
}

std::string VersionControl::GetVersionString() const {
    const std::lock_guard guard(mutex);
    return Text::Format("{0}.{1}", PackageInfo::Instance ? PackageInfo::Instance->version : "", buildVersion);
}

// Dependencies

std::vector<int> VersionControl::GetBundleDepend(std::string_view name) const {
    const std::lock_guard guard(mutex);
    const BundleNode* node = GetBundleNode(name);
    return node ? node->deps : std::vector<int>();
}

std::vector<std::string> VersionControl::GetBundleDependList(std::string_view bundleName, std::string_view) const {
    const std::lock_guard guard(mutex);
    // The cache is filled by a const method, so even readers need the lock. An unknown bundle is
    // cached with an empty list; Remove drops a single entry and ToSimple the whole cache.
    if (const auto* known = dicDependCache.Find(bundleName)) return *known;

    std::vector<std::string> names;
    for (const int index : GetBundleDepend(bundleName)) names.push_back(GetBundleNameByIdx(index));
    dicDependCache.Add(bundleName, names);
    return names;
}

IVersionControl::Names VersionControl::GetBundleDependAll(std::string_view name, std::string_view filePath) const {
    return GetBundleDependAll(name, filePath, {});
}

// Names that are already in `rets` count as visited, and what they need isn't looked up again. If
// A needs B and C, and B needs A and D, the names are added in the order A, B, D, C; the second A
// is not new, which ends the circle.
IVersionControl::Names VersionControl::GetBundleDependAll(std::string_view name, std::string_view, Names rets) const {
    const std::lock_guard guard(mutex);
    if (!ExistsBundle(name)) return rets;

    // A stack of our own, since a file decides how long a chain of dependencies is.
    std::vector<int> waiting;
    const auto addNeedsOf = [&](std::string_view bundle) {
        const std::vector<int> deps = GetBundleDepend(bundle);
        // The needs are pushed in reverse, so that the first one listed is taken from the stack
        // first.
        waiting.insert(waiting.end(), deps.rbegin(), deps.rend());
    };
    rets.Add(std::string(name));
    addNeedsOf(name);
    while (!waiting.empty()) {
        const std::string need = GetBundleNameByIdx(waiting.back());
        waiting.pop_back();
        if (rets.Add(need)) addNeedsOf(need);
    }
    return rets;
}

void VersionControl::ToSimple() {
    const std::lock_guard guard(mutex);
    // Has to follow a direct change of dependencies or indexes, or GetBundleDependList goes on
    // returning the old names.
    dicDependCache.Dispose();
}

// Editing

int VersionControl::FindOrAppend(std::string_view bundle) {
    // Takes no lock itself, so the caller must hold it. New names go to the end, which leaves the
    // existing indexes valid.
    if (const int index = GetBundleIdxByName(bundle); index >= 0) return index;
    bundles.emplace_back(bundle);
    return static_cast<int>(bundles.size()) - 1;
}

void VersionControl::AddBundle(std::string_view bundle) {
    const std::lock_guard guard(mutex);
    if (GetBundleIdxByName(bundle) < 0) debug_bundles.Add(bundle, FindOrAppend(bundle));
}

void VersionControl::AddBundle(std::string_view file, std::string_view bundle) {
    const std::lock_guard guard(mutex);
    // An asset stays with the bundle it was first given, and in that case the new bundle isn't
    // listed either.
    if (!GetFileBundleName(file).empty()) return;

    AddBundle(bundle);
    // An ignored asset gets no entry in `a2b`, although its bundle has been given an index.
    if (!IsIgnore(file)) AddBundle(GetFileId(file, /*record=*/true), bundle);
}

void VersionControl::AddBundle(std::uint32_t fileId, std::string_view bundle) {
    const std::lock_guard guard(mutex);
    if (GetFileBundleName(fileId).empty()) a2b.Add(fileId, FindOrAppend(bundle));
}

void VersionControl::Remove(std::string_view bundleName, const FileIds& removea2bKeys) {
    const std::lock_guard guard(mutex);
    // The name stays in `bundles`. Taking "b" out of {a, b, c} would move "c" from index 2 to 1,
    // while `a2b` and the dependencies would still say 2.
    abinfo.Remove(bundleName);
    dicDependCache.Remove(bundleName);
    for (const std::uint32_t id : removea2bKeys) a2b.Remove(id);
}

void VersionControl::Replace(std::string_view bundleName, const FileIds& removea2bKeys, const FileIds& adda2bKeys,
                             BundleNode node) {
    const std::lock_guard guard(mutex);
    // The old ids have to go first, since AddBundle skips an id that has a bundle. With old ids
    // {1, 2} and new ids {2, 3}, 1 ends up without a bundle and 2 and 3 belong to this one, unless
    // 3 already lies in another bundle, where it stays.
    Remove(bundleName, removea2bKeys);
    for (const std::uint32_t id : adda2bKeys) AddBundle(id, bundleName);
    abinfo.Add(bundleName, std::move(node));
}

void VersionControl::TakeIndexesOf(const VersionControl& other) {
    // Takes both locks together, so that two threads that do this in opposite directions can't
    // block each other.
    const std::scoped_lock guard(mutex, other.mutex);
    std::unordered_map<std::string_view, int> newIndexes;
    // The keys point into the other manifest's strings, which its lock keeps in place. For a name
    // listed twice the first index counts, as in GetBundleIdxByName.
    for (int index = 0; const std::string& name : other.bundles) newIndexes.try_emplace(name, index++);

    // A bundle that is still the old one goes on needing what it needed, under the new indexes.
    for (auto& [name, node] : abinfo) {
        // Old indexes are read through the old `bundles`, so this has to be done before that list
        // is replaced. With {a, b, c} before and {c, a} after, the needs {0, 2} become {1, 0}; a
        // need for "b" is dropped, since it has no new index.
        std::vector<int> deps;
        for (const int old : node.deps)
            if (const auto found = newIndexes.find(GetBundleNameByIdx(old)); found != newIndexes.end())
                deps.push_back(found->second);
        node.deps = std::move(deps);
    }

    // Both tables are replaced under one lock, since the indexes in `a2b` mean nothing without the
    // list they were made for.
    a2b = other.a2b;
    bundles = other.bundles;
    ToSimple();
}
} // namespace Game
