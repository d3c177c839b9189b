#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Callback.h"
#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace datadef {
struct TeamFightHistory;
}

namespace gsproto {
struct TeamFightRepoUpdateNtf;
}

namespace pvpproto {
struct EquipSolution;
}

namespace Online {
class BaseRoom;
class GrowUpData;
class RoomPlayer;

// The kills and scores of a team fight; each room has one. The room server counts and decides, and clients receive
// the numbers in room records. Teams are numbered 1 and 2.
class KillData : public std::enable_shared_from_this<KillData> {
  public:
    using History = std::shared_ptr<datadef::TeamFightHistory>;

    // One player's numbers. Times are in seconds.
    struct Data {
        explicit Data(std::shared_ptr<RoomPlayer> owner);

        // Counts a kill for the kind of weapon in her leader's hands.
        void OnKill();
        // Notes the time of a hit, for her health bar.
        void OnTakeDamage();

        // What she brought along; null if she came without a loadout.
        std::shared_ptr<pvpproto::EquipSolution> GetSoulution() const;
        int GetGirlId() const;
        int GetHeadframe() const;
        // Returns her entry for the history of matches. Without `ok` it holds no results.
        History ToHistory(bool ok) const;

        std::shared_ptr<RoomPlayer> player;
        std::string startTime;

        // At a capture point.
        bool Enter = false;
        float CheckTime = -1; // her stay counts once the level's time left is down to this
        float StayTime = 0;   // towards the next full second
        int PointScore = 0;

        std::uint8_t killCount = 0;
        std::uint8_t deathCount = 0;
        std::uint8_t curKillMax = 0;  // kills since her last death
        std::uint8_t curDeathMax = 0; // deaths since her last kill
        int killMax = 0;              // the longest of those runs
        int deathMax = 0;
        int kdValue = 0;  // kills for each death, in ten-thousandths
        float kdTime = 0; // when it was reached
        int damage = 0;
        float curSurvivalTime = 0;
        int maxSurvivalTime = 0;
        float pre_take_damage_time = 0; // on clients only

        // Kills by kind of weapon.
        int kill_count_sq = 0;
        int kill_count_sdq = 0;
        int kill_count_jjq = 0;
        int kill_count_bq = 0;
        int kill_count_tsl = 0;

        bool success = false; // her team has won
        bool isMVP = false;
        int rank = 0; // from 1, among all players

        int killScore = 0;
        int damageScore = 0;
        int survivalScore = 0;
        int kdScore = 0;
        int killMaxScore = 0;
        int mvpScore = 0;
        int winScore = 0;
        int totalScore = 0; // of the seven above

        DESCRIBE_CLASS(Data, ());
    };

    using Records = Engine::OrderedMap<std::uint8_t, std::shared_ptr<Data>>; // by room index

    // Returns that of the running fight's room; throws without a room.
    static KillData& Current();

    // Makes a new record for each player of the room.
    void Init(const BaseRoom& room);
    // Opens the map's barrier. The room server then recomputes the scores twice a second until the level ends.
    void BeginTimer();

    // On the room server. A kill without a killer or a victim is not counted, nor one after the level's end.
    void OnServerKill(const std::shared_ptr<RoomPlayer>& killer, const std::shared_ptr<RoomPlayer>& victim);
    // Returns true once a team has reached MaxCount.
    bool IsGameOver() const;
    // Decides the winner by kills; of two equal teams the one that got there first wins.
    void UpdateSuccess();
    // Marks the winners and both best players, and computes the final scores. Nobody wins with `teamId` 0.
    void SetWinner(int teamId);
    // Marks the best player of the OTHER team, if anyone there has a kill.
    void UpdateMvp(int teamId);
    // Adds `interval` seconds to every life, recomputes the scores and publishes them.
    void UpdateScore(float interval);
    void UpdateScoreRank();

    int GetTeamKillCount(int teamId) const;
    int GetMyTeamKillCount() const;
    int GetEnemyTeamKillCount() const;

    int GetPlayerCount() const { return static_cast<int>(players.size()); }

    // These return null or nothing for an unknown room index.
    std::shared_ptr<Data> GetPlayerData(int index) const;
    std::optional<std::string> GetPlayerName(int index) const;

    // These change an existing record, for scripts.
    void OnTakeDamage(const RoomPlayer& player, int damage);
    void SetData(std::uint8_t index, std::uint8_t kills, std::uint8_t deaths);

    // On a client: the ways to and from the screen.
    void OnClientKill(std::uint8_t killer, std::uint8_t killerStreak, std::uint8_t victim, std::uint8_t victimDeaths,
                      std::uint8_t victimStreak);
    // Calls onUpdate a moment later.
    void OnChange();
    void OnLevelUp(std::shared_ptr<GrowUpData> data, int level);
    // Takes the local player's choice among the offers of a level.
    void OnSelect(int level, int choice);

    // The past team fights of the logged-in player, as the game server sends them.
    static void OnChickenHisUpdate(std::uint16_t code, const gsproto::TeamFightRepoUpdateNtf& message);
    // Returns a list that a script can have filled.
    static std::vector<History> NewHistoryList();
    static void GetAllHistoryInfo(std::vector<History>& list);
    static History GetLastHistoryInfo();
    static void Clear();

    Records players;
    int MaxCount = 10;                   // kills of one team that end a fight about kills
    std::array<float, 2> lastKillTime{}; // of each team

    // For the screen.
    Engine::Callback<void()> onUpdate;
    Engine::Callback<void(const std::string&)> onShowMsg;
    Engine::Callback<void(int level)> onLevelUp; // the local player has offers to choose from
    std::shared_ptr<GrowUpData> localGrowUpData;

    DESCRIBE_CLASS(KillData, ());

  private:
    void OnScoreTimer();

    static std::vector<History> history;

    std::uint32_t scoreTimer = 0;
};

// Returns the place of a team in the pairs that hold a value for each.
constexpr std::size_t TeamSlot(int teamId) { return teamId == 1 ? 0 : 1; }

// Seconds from a record's arrival to the screen's refresh.
inline constexpr float ScreenRefreshDelay = 0.1f;
} // namespace Online
