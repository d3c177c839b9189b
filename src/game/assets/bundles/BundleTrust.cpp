/*
 * Verifies signed lists of file digests, stores them on the device and answers whether a file's
 * name and digest are on one. An Offer parses a downloaded list and compares it with the stored
 * and the shipped one; Accept then copies the stored list to the earlier ones and writes the new
 * one in its place. Questions about a file go to the newest list, and in IsTrusted also to the
 * earlier ones until Commit deletes them. The parsed lists, the key and the list files share one
 * mutex that isn't recursive, so the helpers that use them expect the caller to hold it.
 */
#include "game/assets/bundles/BundleTrust.h"
#include "engine/Error.h"
#include "engine/bundle/Bundle.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/io/Signature.h"
#include "engine/text/Text.h"
#include "game/package/Dir.h"
#include <algorithm>
#include <map>
#include <mutex>

namespace Game::BundleTrust {
using namespace Engine;

namespace {
constexpr std::size_t SignatureBytes = 64;
constexpr std::string_view SerialPrefix = "serial ";
constexpr std::string_view PackagePrefix = "package ";
constexpr std::string_view EarlierLists = "earlier.signed/"; // a folder beside the newest list

struct SignedList {
    std::int64_t serial = 0; // 0 for a missing or damaged list, which vouches for nothing
    std::string package;     // which the files are for; empty in lists that don't say
    std::map<std::string, std::string, std::less<>> digests; // in hex, by name

    // Compares texts, so a digest that the list writes in upper-case hex matches nothing.
    bool Vouches(std::string_view name, const Sha256Digest& digest) const {
        const auto found = digests.find(name);
        return found != digests.end() && found->second == Text::HexLower(digest);
    }
};

// A list as it was when its file had this time and length.
struct StoredList {
    std::int64_t writeTicks = 0;
    std::int64_t length = 0;
    SignedList list;
};

std::mutex lock; // guards the two below, and the lists' files
Bytes key;
std::map<std::string, StoredList> stored; // by path

// A key from SetKey wins over the shipped one, which is read from its file at each call and not
// kept in `key`.
Bytes KeyInUse() {
    const std::string shipped = Path::AppFolder() + "/bundles.key";
    return key.empty() && File::Exists(shipped) ? Text::FromHex(Text::Trim(File::ReadText(shipped))) : key;
}

SignedList Parse(BytesView file) {
    if (file.size() < SignatureBytes) return {};
    const BytesView signedPart = file.subspan(SignatureBytes);
    // The signature covers everything after the first 64 bytes, and it is checked before any of
    // that text is interpreted.
    if (!IsSigned(signedPart, file.first(SignatureBytes), KeyInUse())) return {};

    const std::vector<std::string> lines = Text::Split(Text::FromBytes(signedPart), "\n");
    if (lines.empty() || !lines[0].starts_with(SerialPrefix)) return {};

    SignedList list{Text::Try<std::int64_t>(lines[0].substr(SerialPrefix.size())).value_or(0)};
    for (const std::string& line : std::span(lines).subspan(1)) {
        // This must come before the split at the blank, which would otherwise record "package
        // 10123 new" as a file "10123 new" with the digest "package". The split is at the first
        // blank, so a file's name may contain more of them.
        if (line.starts_with(PackagePrefix))
            list.package = line.substr(PackagePrefix.size());
        else if (const auto blank = line.find(' '); blank != line.npos)
            list.digests[line.substr(blank + 1)] = line.substr(0, blank);
    }
    return list;
}

// A list that can't be read counts as a damaged one, so that the next version check replaces it.
const SignedList& ListAt(const std::string& path) {
    StoredList& known = stored[path];
    // A list whose file has been deleted must stop counting at once, even if it was parsed before.
    if (!File::Exists(path)) {
        known = {};
    } else if (known.writeTicks != File::LastWriteTicks(path) || known.length != File::Length(path)) {
        // The entry gets the new time and length with an empty list first. If reading or parsing
        // throws, it stays at serial 0 and isn't tried again until the file changes.
        known = {File::LastWriteTicks(path), File::Length(path)};
        Log::Guard(path, [&] { known.list = Parse(File::ReadBytes(path)); });
    }
    return known.list;
}

std::string NewestIn(const std::string& folder) { return folder + std::string(FileName); }

std::string EarlierIn(const std::string& folder) { return folder + std::string(EarlierLists); }

// The package's own list, wherever its style keeps it.
const SignedList& ShippedList() {
    const std::string oldStyle = Dir::GetStreamingAssetsPath();
    const std::string newStyle = oldStyle + std::string(Dir::newStyleBundles);
    const SignedList& list = ListAt(NewestIn(oldStyle));
    // If neither place has a readable list, this returns one with serial 0.
    return list.serial > 0 ? list : ListAt(NewestIn(newStyle));
}

// A serial says nothing about the lists of another package, such as the one that was installed before this.
bool IsOlder(const SignedList& list, const SignedList& known) {
    // Serials are compared unless both lists name a package and the names differ. Against a stored
    // serial 5 of the same package, 4 is older and 5 is not; for another package even 1 is not.
    const bool isOfAnother = !list.package.empty() && !known.package.empty() && list.package != known.package;
    return !isOfAnother && list.serial < known.serial;
}

Error Refusal(std::string_view name) {
    return Error("\"" + std::string(name) + "\" is not the file that the game's maker has signed for");
}

// Takes the lock through IsCurrent, so the caller must not hold it.
void CheckDigest(std::string_view name, const Sha256Digest& digest, const std::string& folder) {
    if (!IsCurrent(name, digest, folder)) throw Refusal(name);
}
} // namespace

Bytes Key() {
    const std::lock_guard guard(lock);
    return KeyInUse();
}

void SetKey(BytesView publicKey) {
    std::lock_guard guard(lock);
    key.assign(publicKey.begin(), publicKey.end());
    // The cached lists were verified with the previous key and have to be parsed again with the
    // new one.
    stored.clear();
}

struct Offer::Content {
    // The whole download with its signature, because Accept writes it unchanged and ListAt
    // verifies it again when it reads it back.
    Bytes file;
    std::string folder;
    SignedList list;
};

static SignedList ParseOffer(BytesView signedList, const std::string& folder) {
    const std::lock_guard guard(lock);
    SignedList list = Parse(signedList);
    if (list.serial <= 0) throw Error("the game's maker hasn't signed the server's list of files");
    if (IsOlder(list, ListAt(NewestIn(folder))) || IsOlder(list, ShippedList()))
        throw OutdatedList("the server's list of files is older than the one on this device");
    return list;
}

Offer::Offer(BytesView signedList, const std::string& folder)
    : content(new Content{{signedList.begin(), signedList.end()}, folder, ParseOffer(signedList, folder)}) {}

Offer::~Offer() = default;

// Needs no lock, as it reads nothing but the offer's own constant content.
void Offer::Check(std::string_view name, BytesView bytes) const {
    if (!content->list.Vouches(name, Sha256(bytes))) throw Refusal(name);
}

void Offer::Accept() const {
    const std::lock_guard guard(lock);
    const auto& [file, folder, offered] = *content;
    // An offer that names no package is refused too when the shipped list names one. If the
    // shipped list names none, this test lets every package through.
    if (const std::string& ours = ShippedList().package; !ours.empty() && offered.package != ours)
        throw Error("the server's list of files is for another package: \"" + offered.package + "\", not \"" + ours +
                    "\"");

    const std::string path = NewestIn(folder);
    const SignedList& last = ListAt(path);
    // Accepting the same list again must not file the current one among the earlier ones.
    if (offered.serial == last.serial && offered.digests == last.digests) return;

    // The old list is copied before it is overwritten, so that IsTrusted still finds the bundles
    // it vouches for. With serial 4 stored and 5 offered, the old one becomes "earlier.signed/4".
    if (last.serial > 0) {
        Folder::Create(EarlierIn(folder));
        File::Copy(path, EarlierIn(folder) + Text::Of(last.serial));
    }
    Folder::Create(folder);
    File::Write(path, file);
    stored.erase(path); // the file's time is too coarse to tell two quick writes apart
}

void Commit(const std::string& folder) {
    std::lock_guard guard(lock);
    Folder::Delete(EarlierIn(folder));
    // Drops the cached copies along with their files.
    std::erase_if(stored, [&](const auto& entry) { return entry.first.starts_with(EarlierIn(folder)); });
}

bool HasList(const std::string& folder) {
    const std::lock_guard guard(lock);
    return ListAt(NewestIn(folder)).serial > 0;
}

bool Lists(std::string_view name, const std::string& folder) {
    std::lock_guard guard(lock);
    return ListAt(NewestIn(folder)).digests.contains(name);
}

bool IsCurrent(std::string_view name, const Sha256Digest& digest, const std::string& folder) {
    std::lock_guard guard(lock);
    return ListAt(NewestIn(folder)).Vouches(name, digest);
}

void Check(std::string_view name, BytesView bytes, const std::string& folder) {
    CheckDigest(name, Sha256(bytes), folder);
}

void CheckFile(std::string_view name, const std::string& path, const std::string& folder) {
    CheckDigest(name, Sha256OfFile(path), folder);
}

// The list's file only has to exist. One that is damaged still makes a signature necessary, so
// deleting its content doesn't lift the demand.
bool NeedsTrust(const Bundle& bundle, const std::string& folder) {
    return File::Exists(NewestIn(folder)) || std::ranges::any_of(bundle.Paths(), [](const std::string& path) {
               return path.starts_with("assets/_game/luagen/") || path.find(".lua") != path.npos;
           });
}

bool IsTrusted(std::string_view name, const Sha256Digest& digest, const std::string& folder) {
    // This call locks and unlocks the mutex itself, so it has to come before the guard below.
    if (IsCurrent(name, digest, folder)) return true;

    std::lock_guard guard(lock);
    return std::ranges::any_of(Folder::Files(EarlierIn(folder)),
                               [&](const std::string& path) { return ListAt(path).Vouches(name, digest); });
}

bool IsDamaged(std::string_view name, const std::string& folder) {
    // Hashing happens before the lock is taken, so a large file doesn't hold up other threads.
    const Sha256Digest digest = Sha256OfFile(folder + std::string(name));
    if (IsTrusted(name, digest, folder)) return false;

    const std::lock_guard guard(lock);
    // A file that isn't on this folder's lists may still equal the shipped one, and then it isn't
    // damaged. It is only reported if at least one of the two newest lists is readable.
    const bool canTell = ListAt(NewestIn(folder)).serial > 0 || ShippedList().serial > 0;
    return canTell && !ShippedList().Vouches(name, digest);
}
} // namespace Game::BundleTrust
