#pragma once
#include "engine/Object.h"
#include "engine/math/Vec.h"
#include "game/utils/RunState.h"
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class SchoolBaseController;

namespace Online {
struct CardPosInfo;
struct PvpLevelCondition;
struct PvpLevelInfo;

DEFINE_ENUM(emRoomType, int, Type3P3C, Type3P9C, Type9P9C, TypeSurvival, TypeSingle, TypeTeam, TypeTeamOccupy)

// Where a card's picture lies in the PvP screens.
struct OneCardInfo {
    Engine::Vec2 offset;
    float scale = 0;
    int z = 0;

    DESCRIBE(OneCardInfo, (), offset, scale, z)
};

// What kind of fight is running, and whether this process plays it offline, as a client, or as the room server.
class FightConfig {
  public:
    static constexpr int MaxECPlayerCount = 20;
    static constexpr int MaxMsgLength = 1440; // bytes
    static constexpr int OnlineChapterId = 500;

    // Takes the room type from the level of MapId. Runs at the start of every fight.
    static void Init();
    static void Destroy();
    // Forgets the tables and lists, so that they are read again.
    static void DestroyAllConfig();

    // See RunState, which code outside of fights asks.
    static bool IsServer() { return Game::RunState::IsServer(); }

    static bool IsServerStart() { return Game::RunState::IsServerStart(); }

    static bool IsServerBuild() { return false; } // for scripts: one program serves both

    static bool IsOnline() { return _isOnline; }

    static bool IsOnlineClient() { return _isOnline && !IsServer(); }

    // The PvP manager arranged the fight, not a developer's command line.
    static bool isFromEntry() { return _isFromEntry; }

    // Battle royale.
    static bool isEC() { return RoomType == emRoomType::TypeSurvival; }

    static bool isTeamFight() { return RoomType == emRoomType::TypeTeam || isOccupy(); }

    // A team fight for capture points.
    static bool isOccupy() { return RoomType == emRoomType::TypeTeamOccupy; }

    // The players fight each other.
    static bool GirlsFightGirls() { return isEC() || isTeamFight(); }

    static bool HasPvpServerIp() { return !PvpServerIP.empty(); }

    static bool UseTCP();
    // Return the room server's address and port: the configured ones, or else this machine's and the default port.
    static std::string GetServerIP();
    static int GetServerPort();

    // The room server alone casts a skill if the first returns true and the second false. `launcher` may be null.
    static bool IsSyncSkill(const Engine::Ref<SchoolBaseController>& launcher, int skillId);
    static bool IsDontSyncSkills(int skillId);

    // Return a row of the PvP levels, or null: by id and difficulty, and that of MapId.
    static std::shared_ptr<PvpLevelInfo> GetPvpLevelInfoById(int id, int diff);
    static std::shared_ptr<PvpLevelInfo> GetCurrentInfo();
    static std::vector<std::shared_ptr<PvpLevelCondition>> GetPvpLevelConditionsById(int id, int diff);
    static std::optional<OneCardInfo> GetCardPos(std::string_view path, bool IsSingle);
    // Returns the price of a player's revive number `times`, counted from 1.
    static int GetReviveCost(int times);
    // Returns this room type's entry of a list in the section "Online", which has one for each co-operative type.
    static float GetCoopSetting(std::string_view key, float otherwise);

    // The fight.
    static inline bool _isOnline = false;
    static inline bool _isFromEntry = false;
    static inline emRoomType RoomType = emRoomType::Type3P3C;
    static inline std::uint32_t MapId = 0; // level << 16 | difficulty
    static inline int DefaultLevel = 103;
    static inline int DefaultDiff = 1;
    static inline int LevelType = 8;
    static inline int LevelSuppressCount = 3;
    static inline std::uint32_t roomSeed = 100;
    static inline int playerSeed = 888;
    static inline bool OpenBotAI = true;
    static inline int AddExpByTime = 0; // in a team fight, each second
    static inline int AddExpByKill = 0;

    // The ids of the loadouts that are reserved for PvP.
    static inline int SolutionBegin = 4000;
    static inline int SolutionEnd = 5000;
    static inline int TeamFightSolutionId = 100; // from SolutionBegin

    // The room and its servers.
    static inline std::uint64_t RoomId = 0;
    static inline std::uint64_t MGRId = 0;
    static inline bool IsPublic = true;
    static inline std::uint32_t CODE = 0; // the local player's join code
    static inline std::string ServerIp;
    static inline int ServerPort = 0;
    static inline std::string PvpServerIP;
    static inline int PvpServerPort = 0;

    // Loading and reconnecting.
    static inline bool IsLoadingEnd = false;
    static inline bool IsServerLoadingEnd = false;
    static inline bool IsWaitReconnect = false;
    static inline float BeginReconnectTime = 0; // real time from which the room's link is watched; 0 is never

    // For developers.
    static inline bool IsOpenGM = false; // their commands are allowed
    static constexpr bool& IsShowLog = Game::RunState::isShowLog;
    static inline bool IsTestMode = false;      // PvP levels spawn no monsters
    static inline bool TestOffline = false;     // the client neither sends nor receives
    static inline float SendPacketLossRate = 0; // per cent
    static inline float RecvPacketLossRate = 0; // per cent
    static inline float SendDelayTime = 0;      // seconds

    DESCRIBE_CLASS(FightConfig, ());
};
} // namespace Online
