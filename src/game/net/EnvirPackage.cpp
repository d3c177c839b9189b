/*
 * Holds the addresses of the current server environment and decides which mirror of the server
 * list to use. The mirrors lie in one flat list that zoneServerNums cuts into zones, so a lookup
 * first settles the zone, then an index within its stretch. The zone comes from the saved setting,
 * else from temporaryZoneServerId, which a background measurement through GamePing fills in later.
 * Measured times pass through Reduce, which turns times of mirrors into times of zones.
 * LoadFromFile replaces the shared Ins, so background work checks whether its package is still the
 * current one.
 */
#include "game/net/EnvirPackage.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "game/net/GamePing.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include <algorithm>
#include <numeric>

REGISTER(Game::EnvirPackage, Game::EnvirParam)

namespace Game {
using Times = EnvirPackage::Times;

std::shared_ptr<EnvirPackage> EnvirPackage::Ins = std::make_shared<EnvirPackage>();
int EnvirPackage::temporaryZoneServerId = -1;

static std::string FilePath() { return Dir::GetStreamingAssetsPath() + "envir.json"; }

void EnvirPackage::LoadFromFile() {
    const std::string text = Engine::File::ReadText(FilePath());
    Logger::Warn("Load From file str: {0}", text);
    // A text that can't be read as JSON gives an empty package, so Ins stays non-null. The new
    // object also starts at mirror index 0.
    Ins = std::make_shared<EnvirPackage>(Engine::Json::Read<EnvirPackage>(text).value_or(EnvirPackage()));
}

void EnvirPackage::Save() { Engine::File::Write(FilePath(), Engine::Json::Write(*Ins, {.indented = true})); }

const EnvirParam* EnvirPackage::Current() const { return mapEnvir.Find(cur); }

std::string EnvirPackage::Url(std::string EnvirParam::*address) const {
    const EnvirParam* envir = mapEnvir.Find(cur);
    return envir ? envir->*address : "";
}

// Where a zone's mirrors lie in the list. The counts come from a file, and may not fit.
struct Stretch {
    std::size_t begin, count;
};

// The zone must exist, since its count is read without a check. With 5 mirrors and counts of 3, -2
// and 9, zone 0 gets mirrors 0 to 2, zone 1 gets none, and zone 2 begins at 3 with the 2 that are
// left.
static Stretch MirrorsOf(const EnvirParam& envir, int zone) {
    std::size_t begin = 0;
    const auto count = [&](int i) {
        // Negative counts become 0 before the conversion to an unsigned type, which would make
        // them huge. As begin grows by no more than what is left, the subtraction can't wrap
        // around.
        return std::min<std::size_t>(std::max(envir.zoneServerNums[i], 0), envir.serverlist.size() - begin);
    };
    for (int i = 0; i < zone; ++i) begin += count(i);
    return {begin, count(zone)};
}

// Callers also use the negative answer on purpose: an index such as -1 stands for all zones.
static bool HasZone(const EnvirParam& envir, int zone) {
    return zone >= 0 && zone < static_cast<int>(envir.zoneServerNums.size());
}

// The smallest time that isn't a failure, the first of equal ones; else the last.
static Times::const_iterator Best(Times::const_iterator begin, Times::const_iterator end) {
    // Here end means that no good time was found yet. Of -1, 30, 20, 20 the third is taken; of
    // -11, -1 the last. The result is end for an empty range, so that one mustn't be dereferenced.
    auto best = end;
    for (auto time = begin; time != end; ++time)
        if (*time >= 0 && (best == end || *time < *best)) best = time;
    return best != end || begin == end ? best : end - 1;
}

// One time for each zone, of the times of all mirrors; or one for all, when they are those of one zone.
static Times Reduce(const EnvirParam& envir, int zoneIndex, const Times& times) {
    if (envir.zoneServerNums.empty() || times.empty()) return times;
    if (HasZone(envir, zoneIndex)) return {*Best(times.begin(), times.end())};
    Times zones;
    for (int i = 0; HasZone(envir, i); ++i) {
        const auto [begin, count] = MirrorsOf(envir, i);
        const auto first = times.begin() + static_cast<std::ptrdiff_t>(std::min(begin, times.size()));
        const auto last = first + std::min<std::ptrdiff_t>(static_cast<std::ptrdiff_t>(count), times.end() - first);
        // A zone without mirrors still gets an entry, so that positions in the result remain zone
        // indices. Counts of 2 and 1 with times -11, -1, 12 give -1 and 12.
        zones.push_back(first == last ? -1 : *Best(first, last));
    }
    return zones;
}

// The mirrors to ask for a zone, or all.
static GamePing::Urls ToAsk(const EnvirParam& envir, int zoneIndex) {
    if (!HasZone(envir, zoneIndex)) return envir.serverlist;
    const auto [begin, count] = MirrorsOf(envir, zoneIndex);
    return GamePing::Urls(envir.serverlist).subspan(begin, count);
}

Times EnvirPackage::GetServerListPingTime() const {
    const EnvirParam* envir = Current();
    return envir ? GamePing::GetServerListPingTime(envir->serverlist) : Times();
}

Times EnvirPackage::GetZoneListPingTime(int zoneIndex) const {
    const EnvirParam* envir = Current();
    return envir ? Reduce(*envir, zoneIndex, GamePing::GetServerListPingTime(ToAsk(*envir, zoneIndex))) : Times();
}

void EnvirPackage::GetZoneListPingTimeAsync(int zoneIndex,
                                            const Engine::Callback<void(const Times&)>& callCompleted) const {
    const EnvirParam* envir = Current();
    // Without a current environment the callback isn't called at all.
    if (!envir) return;
    // The lambda keeps a copy of the environment, so the times are divided by the same counts with
    // which they were asked for, even if the package has been replaced since.
    GamePing::GetServerListPingTimeAsync(ToAsk(*envir, zoneIndex),
                                         [asked = *envir, zoneIndex, callCompleted](const Times& times) {
                                             callCompleted(Reduce(asked, zoneIndex, times));
                                         });
}

int EnvirPackage::GetSelectedZoneServerId() { return Engine::Settings::GetInt("ZoneServer", -1); }

void EnvirPackage::SetSelectedZoneServerId(int serverIndex) {
    Engine::Settings::SetInt("ZoneServer", serverIndex);
    Engine::Settings::Save();
    // Both places are written, since Zone falls back to the temporary one: -1 thus clears the
    // choice completely.
    temporaryZoneServerId = serverIndex;
}

int EnvirPackage::GetZoneCount() const {
    const EnvirParam* envir = Current();
    return envir ? static_cast<int>(envir->zoneServerNums.size()) : 0;
}

// The player's choice, else the fastest zone. Measuring takes seconds, and until it has finished the first zone serves.
static int Zone(const EnvirParam& envir) {
    // The saved choice goes first. An index that doesn't fit this environment is passed over, not
    // clipped.
    for (int chosen : {EnvirPackage::GetSelectedZoneServerId(), EnvirPackage::temporaryZoneServerId})
        if (HasZone(envir, chosen)) return chosen;
    // The package whose measurement is running. It prevents a second one on each call, and being
    // weak it doesn't keep a replaced package alive.
    static std::weak_ptr<EnvirPackage> measured;
    if (measured.lock() == EnvirPackage::Ins) return 0;
    measured = EnvirPackage::Ins;
    EnvirPackage::Ins->GetZoneListPingTimeAsync(-1, [own = measured, asked = envir.serverlist](const Times& zones) {
        if (own.lock() != EnvirPackage::Ins) return;
        // Released before the list is compared, so that a list changed in the meantime can be
        // measured at the next call.
        measured.reset();
        const EnvirParam* now = EnvirPackage::Ins->mapEnvir.Find(EnvirPackage::Ins->cur);
        if (!now || now->serverlist != asked) return; // the times of other mirrors say nothing
        // A choice made while the measurement ran stays, if it names one of the measured zones.
        const int chosen = EnvirPackage::temporaryZoneServerId;
        if (chosen < 0 || chosen >= static_cast<int>(zones.size()))
            EnvirPackage::temporaryZoneServerId = static_cast<int>(Best(zones.begin(), zones.end()) - zones.begin());
    });
    return 0;
}

std::string EnvirPackage::GetServerList() {
    const EnvirParam* envir = Current();
    if (!envir) return "";
    const auto [begin, count] =
        envir->zoneServerNums.empty() ? Stretch{0, envir->serverlist.size()} : MirrorsOf(*envir, Zone(*envir));
    // Wraps the index after the last mirror, and also when a change of zone leaves it past the end
    // of a shorter one.
    if (idxServerList >= count) idxServerList = 0;
    if (count == 0) return "";
    std::string url = envir->serverlist[begin + idxServerList];
    // Without package information the package counts as one without developer features.
    const bool isDeveloper = PackageInfo::Instance && !PackageInfo::Instance->disablegm;
    return isDeveloper ? url : Engine::Text::Replace(url, "http://", "https://");
}

std::string EnvirPackage::PeekServerList() {
    // May run past the zone's last mirror; GetServerList brings it back to 0.
    ++idxServerList;
    Engine::Log::Info("PeekServerList !!!" + std::to_string(idxServerList));
    return GetServerList();
}

void EnvirPackage::SetServerList(std::vector<std::string> url) {
    EnvirParam* envir = mapEnvir.Find(cur);
    if (!envir) return;
    envir->serverlist = std::move(url);
    // An index chosen for the former mirrors may not suit the new ones.
    SetSelectedZoneServerId(-1);
}
} // namespace Game
