#pragma once
#include "core/SimpleDictionary.h"
#include "engine/math/Vec.h"
#include "engine/net/Endpoint.h"
#include "game/online/status/StatusVersions.h"
#include <array>
#include <limits>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Game {
class CircleMeshMgr;
class DamageCompent;
class PlayerFightingData;
class TeamFighting;
} // namespace Game

namespace pvpproto {
struct PlayerInfo;
}

namespace Online {
class Frame;
class GrowUpData;
class LocalStatus;
class PlayerStatus;
class ServerRoom;
enum class OnlineState : std::uint8_t;

DEFINE_ENUM(ScoreType, int, Level, Difficulty, Tag, count)

// One player of a fight, be it the local one, a remote one or a robot: her squad, her records and her score.
class RoomPlayer : public std::enable_shared_from_this<RoomPlayer> {
  public:
    // What her client sends of the squad's movement.
    DEFINE_NESTED_ENUM(MoveSyncType, int, MovePos, MoveDir, DontMove)

    static constexpr std::uint32_t FirstThreeGirls = 0b111; // as a value of AutoSkill

    // Makes a player with an empty squad.
    static std::shared_ptr<RoomPlayer> Create();
    // Makes localStatus, unless she has it. Clients have one for the local player only.
    void InitPlayerClientStatus();
    // Prepares a player of an online fight.
    void OnInit();

    void Update(float deltaTime);
    void FixedUpdate(float deltaTime);
    void LateUpdate();

    bool IsLocalPlayer() const;
    std::uint64_t RoleId() const;
    std::string GetName() const;

    // As her client has reported them.
    int GraphicsSetting() const;
    int BattleGroupId() const;
    std::string SystemHardware() const;

    // A bit for each girl, by fight-data index, whose skill is cast automatically.
    std::uint32_t AutoSkill() const { return autoSkill; }

    void SetAutoSkill(std::uint32_t mask);

    // The connection, as the room server sees it.
    void OnServerInit(const std::shared_ptr<ServerRoom>& serverRoom);
    void SetAddress(const Engine::Endpoint& endPoint);
    // Queues a command for her client. The frame leaves at the end of the step, or when it is full.
    void AppendCommand(std::span<const std::uint8_t> command);
    // Sends what is queued for her client. Each of her steps ends with it.
    void SendCurrentFrameToClient();
    OnlineState onlineState() const;
    void OnReceiveClientMsg();
    void OnLoadingEnd();
    // Forgets all that her client has sent and acknowledged.
    void Reconnect();
    // Returns the version of an entity that her client has acknowledged.
    std::uint32_t GetStatusVersion(StatusType type, int ownerIndex) const;

    // The server adds the parts of the score up; a client returns the total that it has received.
    int Score() const;
    void UpdateScore(int value, ScoreType type);
    static void UpdateAllScore(int value, ScoreType type);
    // Gives every player the score for the level's difficulty.
    static void SetBaseLevelScore();
    // Only the first four tags are shown and scored.
    void AddTags(int tagId, int score);
    // Team-fight experience. One call gains one level at most.
    void AddExp(int value);
    // Empties the statistics that all players of a room share.
    static void ResetRoomStatistics();

    std::uint8_t index = 0;                  // her place in the room, from 1; 0 until it is assigned
    int teamId = 0;                          // her side in a team fight: 1 or 2
    std::uint32_t code = 0;                  // what her client must send with each frame
    std::optional<Engine::Endpoint> address; // where the room server has last heard her client
    std::string Name;
    std::string Icon;
    std::shared_ptr<pvpproto::PlayerInfo> playerInfo; // null offline
    bool isRobot = false;
    bool Ready = false;
    bool LoadingEnd = false;

    std::shared_ptr<Game::TeamFighting> team;
    std::vector<std::shared_ptr<Game::PlayerFightingData>> fightData; // entries may be null
    std::shared_ptr<GrowUpData> growUpData;                           // in team fights only
    std::shared_ptr<Game::CircleMeshMgr> BattleGroundCirCle;          // the local player's shows the safe circle

    std::shared_ptr<PlayerStatus> playerStatus;
    std::shared_ptr<LocalStatus> localStatus;
    StatusVersions statusVersion;                               // what her client has acknowledged
    SimpleDictionary<int, bool> PlayersInSyncRange;             // by room index
    std::vector<std::shared_ptr<Game::DamageCompent>> visibles; // the units whose records she receives
    MoveSyncType moveSyncType = MoveSyncType::MoveDir;
    Engine::Vec3 clientMoveDir; // as her joystick has it
    Engine::Vec3 serverMoveDir; // as applied

    // In seconds.
    float lastBreathTime = 0;          // real time of her client's last frame
    float LastRecvMsgTime = 0;         // battle time of the last command
    float chatBusyUntil = 0;           // real time up to which her chat messages have used her allowance
    float accumulationOfflineTime = 0; // since she went offline
    float OfflineTime = 0;             // in the whole match

    int LastScore = 0;
    std::vector<int> Tags;
    std::array<int, 4> showTags{};
    int battleLevel = 1;
    int battleExp = 0;
    float DpsRate = 1; // factor on her squad's damage

    // Statistics for the results.
    int AutoDuration = 0; // seconds under automatic control with automatic skills
    int SemiDuration = 0; // … without them
    int RescueTimes = 0;
    int BeRescuedTimes = 0;
    int PayReviveTimes = 0;
    int MoneyReviveCount = 0;
    bool IsInMoneyRevive = false;
    int rank = 0;
    int skillUseCount = 0;
    int moveSkillUseCount = 0;
    int killBySQ = 0;
    int killByBQ = 0;
    int killByJJQ = 0;
    int killBySDQ = 0;
    int killByLDQ = 0;
    int healCount = 0;
    int flyTimes = 0;
    std::array<int, 12> specialStateTime{};
    std::array<int, 6> dotTime{};
    bool bBreakShield = false;
    bool isGiveUp = false;
    bool isSkipCG = false;
    float delayTime = 0;
    float OutCircleTime = 0;

    // Statistics of the whole room.
    static inline int bossHealTimes = 0;
    static inline int deathCount = 0;
    static inline SimpleDictionary<int, int> killMonsterNum; // by monster id

    DESCRIBE_CLASS(RoomPlayer, ());

  private:
    void UpdateLogData();
    void UpdateOnlineStatus(float deltaTime);
    void SetOnline(bool isOnline);
    void UpdateAutoFightStatus(float deltaTime);
    void UpdateMove();

    std::weak_ptr<ServerRoom> room;
    std::shared_ptr<Frame> frame; // on the room server only
    std::uint32_t autoSkill = 0;
    float returnDeadline = std::numeric_limits<float>::max(); // real time by which a client that returns has loaded
    std::array<int, static_cast<std::size_t>(ScoreType::count)> scores{};
};
} // namespace Online
