#pragma once
#include "app/startup/versions/UpdaterCommon.h"
#include "engine/io/Bytes.h"

namespace Game {
struct BundleNode;
struct PackBundleNode;
struct PackInfo;
} // namespace Game

// The steps of a patch that the per-frame and the threaded updater have in common. Any thread may call.
namespace Game::Update::PatchSteps {
// Files

// A sound bundle's file is deleted once its banks have been taken out.
inline bool IsSoundBundle(std::string_view name) { return name.find("wwisedata") != name.npos; }

// Returns true if the bytes have this CRC-32, in decimal, or if the hash is empty or "0".
bool MatchesHash(Engine::BytesView bytes, std::string_view hash);
// Throws unless a download matches its hash and the signed list has it under this name.
void CheckDownload(std::string_view name, Engine::BytesView bytes, std::string_view hash);
// Returns true if the data folder holds the server's file already, from a patch that ended before it could note so.
bool IsStored(const std::string& name, std::int64_t size);
// Replaces a file below a folder. Returns false after a logged failure, also for a name that leads outside.
bool WriteBelow(const std::string& folder, const std::string& name, Engine::BytesView content, int size = 0,
                int beginIdx = 0);

// The packs of the first run

// Returns true if the package is a small one that hasn't got all its packs yet.
bool NeedsPacks();
// Returns the numbers of the packs that aren't unpacked, those with voices included. One without a record is logged.
std::vector<int> MissingPacks(const PackInfo& info);
// Notes the bytes of those packs in `voice` and `progress`, without the voices if the player does without them.
void CountPacks(const PackInfo& info, PackVoice& voice, Progress& progress);
// Returns the name of a pack in the signed list.
std::string SignedPackName(int number);

// Returns true for every eighth pack, after which the local manifest is saved.
inline bool IsSavedAfterPack(int number) { return number % 8 == 5; }

void RecordPackBundles(VersionControl& local, std::span<const PackBundleNode> nodes);

// Changed bundles

// Marks as `updated` in the remote manifest what is so in the local one.
void CarryOverMarks(const VersionControl& local, VersionControl& remote);
// Prepares both manifests for copying records from the remote to the local one, and returns what differs.
UpdaterCommon::Difference BeginUpdate(VersionControl& local, VersionControl& remote);
// Returns after how many of so many bundles the local manifest is saved.
int SaveInterval(std::size_t bundleCount);
// Notes in both manifests that the remote bundle lies in the data folder.
void RecordBundle(const std::string& name, VersionControl& local, VersionControl& remote);
// Saves the remote manifest as the installed one, without the optional bundles that aren't there. Returns false after a
// logged failure.
bool Install(const VersionControl& local, VersionControl& remote, const AvaliableUpdate& optional);
// Lets only the bundles of the newest signed list open from now on. Call it once no others can be in the data folder.
void ForgetEarlierBuilds();
// Notes whether the update's last check found all bundles intact, and if so forgets the earlier builds.
void EndUpdate(bool isCheckClean);

// The check of the stored bundles

inline constexpr int MaxChecks = 2;        // of one update; what the second one finds is fetched, but not checked again
inline constexpr int BundlesPerPause = 20; // of a check

enum class Health { NotChecked, Intact, Damaged };
enum class Report { Damage, All };

// Returns false for the pictures and models that Chinese packages keep in another form.
bool isNeedCheck(std::string_view path);
// Compares a bundle's file with its remote record. A damaged or missing one is marked in the local manifest, so that
// the next comparison fetches it.
Health CheckBundle(const std::string& name, const BundleNode& remote, VersionControl& local, Report report);
} // namespace Game::Update::PatchSteps
