#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include "engine/routine/Callback.h"
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Game {
// The addresses of one server environment. All may be missing.
struct EnvirParam {
    std::string updateUrl;               // patches
    std::vector<std::string> serverlist; // mirrors of the server list, zone after zone
    std::string notice, help, word;      // pages
    std::string errUrlServerlist, errUrlGate, errUrlServer;
    std::string chargeCallback;      // of payments
    std::vector<int> zoneServerNums; // how many mirrors each zone has; empty without zones

    DESCRIBE(EnvirParam, (), updateUrl, serverlist, notice, help, word, errUrlServerlist, errUrlGate, errUrlServer,
             chargeCallback, zoneServerNums)
};

// The file "envir.json": all environments, and the one in use. Without that one, addresses are empty and there are no
// zones.
class EnvirPackage {
  public:
    using Times = std::vector<std::int64_t>; // milliseconds; negative ones are failures

    static std::shared_ptr<EnvirPackage> Ins; // never null
    static int temporaryZoneServerId;         // the zone of this run; -1 before there is one

    Engine::OrderedMap<std::string, EnvirParam> mapEnvir;
    std::string cur;

    std::string GetUpdateUrl() const { return Url(&EnvirParam::updateUrl); }

    std::string GetNoticeUrl() const { return Url(&EnvirParam::notice); }

    std::string GetHelpUrl() const { return Url(&EnvirParam::help); }

    std::string GetWordUrl() const { return Url(&EnvirParam::word); }

    std::string GetUrlErrorServerlist() const { return Url(&EnvirParam::errUrlServerlist); }

    std::string GetUrlErrorGate() const { return Url(&EnvirParam::errUrlGate); }

    std::string GetUrlErrorServer() const { return Url(&EnvirParam::errUrlServer); }

    std::string GetChargeCallbackUrl() const { return Url(&EnvirParam::chargeCallback); }

    // The mirror in use. Packages without developer features reach it by https only.
    std::string GetServerList();
    std::string PeekServerList(); // goes on to the next mirror, after a failure
    void SetServerList(std::vector<std::string> url);

    // The player's choice, which outlives the run; -1 for none.
    static int GetSelectedZoneServerId();
    static void SetSelectedZoneServerId(int serverIndex);

    bool CanSelectZone() const { return GetZoneCount() > 1; }

    int GetZoneCount() const;

    // The best time of one zone, or of every zone when there is no such one; without zones, that of every mirror. The
    // first two wait, up to 5 seconds for each mirror.
    Times GetServerListPingTime() const;
    Times GetZoneListPingTime(int zoneIndex) const;
    void GetZoneListPingTimeAsync(int zoneIndex, const Engine::Callback<void(const Times&)>& callCompleted) const;

    static void LoadFromFile();
    static void Save();

    DESCRIBE_CLASS(EnvirPackage, ()) {
        MEMBERS(EnvirPackage, mapEnvir, cur)
        // The screen on which the player chooses a zone.
        d.Property(
            "Ins", +[] { return Ins; });
        MEMBERS(EnvirPackage, CanSelectZone, GetZoneCount, GetZoneListPingTimeAsync, GetSelectedZoneServerId,
                SetSelectedZoneServerId)
    }

  private:
    const EnvirParam* Current() const; // null when unknown, and on the server build
    std::string Url(std::string EnvirParam::*address) const;

    std::size_t idxServerList = 0; // the mirror in use, within its zone
};
} // namespace Game
