#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include "engine/routine/Callback.h"
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace gsproto {
struct ChapterUpdateNtf;
struct ChattingRsp;
struct GirlDataNtf;
struct LevelList;
struct MoneyUpdateNtf;
struct NoticeChattingMsg;
struct NtfS2CCall;
struct PlayerDataNtf;
struct PlayerNtf;
struct TaskValueChangeRsp;
struct TaskValueSyncRsp;
struct ZareData;
struct ZareList;
struct ZareListClean;
} // namespace gsproto

namespace Game {
class EquipSolution;
class Girl;
struct TaskVar;

// The local player's account, as the game server reports it. Handlers ignore a message with an error code.
class Player {
  public:
    using GirlMap = Engine::OrderedMap<int, std::shared_ptr<Girl>>;
    using TaskHandler = Engine::Callback<void(bool isAccepted)>;

    static inline std::shared_ptr<Player> me; // null before the login and after the logout
    static inline bool EntryFlag = false;     // a login has been completed

    static void Initialize();
    // Fills `me`, which stays the same object over reconnections. If the role differs from the last one, all that is
    // left of that one is forgotten first.
    static void Login(const std::string& account, std::uint64_t pid, const gsproto::PlayerNtf& data);
    static void Logout();
    // Makes a player with one girl, for playing without a server.
    static void OnOfflineLogin();
    // Sets the default head frame.
    static void InitFrame();

    // Money. A kind that the player has never had gives 0.
    int GetMoney(int moneyId) const { return moneyLst.Get(moneyId); }

    int vigour() const;
    int dianli() const;
    int freeGold() const;
    int payGold() const;
    int gold() const;
    int freeDiamond() const;
    int payIosDiamond() const;
    int payAndroidDiamond() const;
    int payDiamond() const;
    int diamond() const;

    // From the table of the player's levels; -1 without a row.
    int needExp() const;
    int LevelMaxSpirit() const;
    int MaxLevel() const;

    // Replaces the stars of all levels; `levels` may be null.
    void InitPlayerLevelData(const std::shared_ptr<gsproto::LevelList>& levels);
    // Returns true if the player has won a star in that level.
    bool GetPlayerLevelData(int chapter, int index, int difficulty) const;

    std::shared_ptr<EquipSolution> CurrentEquipSolution() const;

    // Girls.
    const GirlMap& Girls() const;
    std::shared_ptr<Girl> GetGirl(int girlId) const;
    // Returns the model that a girl wears; 1 if the player has no such girl.
    int GetGirlModelId(int girlId) const;
    // Calls the handler for each of the player's girls who is playable and in the roster.
    static void ForeachGirl(const Engine::Callback<void(std::shared_ptr<Girl>)>& handler);

    static int CurrGirlIndex() { return 0; }

    // The girl of the main screen, as the device remembers her.
    static int MainGirlId();
    static void SetMainGirlId(int girlId);

    // Tasks are numbers that the game server keeps for the player; one that was never set is 0. Setting one counts at
    // once, whatever the server answers. Ids that don't fit 16 bits are logged and refused.
    static int GetTask(int groupId, int taskId);
    static void SetTask(int groupId, int taskId, int value, const TaskHandler& handler = {});
    static void SetTasks(const std::vector<TaskVar>& vars);
    static void ClearTask();

    int GetTaskValue(int groupId, int taskId) const { return GetTask(groupId, taskId); }

    void SetTaskValue(int groupId, int taskId, int value, const TaskHandler& handler = {}) {
        SetTask(groupId, taskId, value, handler);
    }

    // The collection: an entry that the player has unlocked is 1.
    int GetZareState(std::uint32_t zareId) const;
    std::vector<std::uint32_t> GetAllZareState() const;
    static void ClearZareState();

    // Handlers of messages.
    static void OnPlayerDataChange(std::uint16_t code, const gsproto::PlayerDataNtf& message);
    static void OnGirlUpdate(std::uint16_t code, const gsproto::GirlDataNtf& message);
    static void OnMoneyChange(std::uint16_t code, const gsproto::MoneyUpdateNtf& message);
    static void OnChapterChange(std::uint16_t code, const gsproto::ChapterUpdateNtf& message);
    static void OnTaskValueSyncRsp(std::uint16_t code, const gsproto::TaskValueSyncRsp& message);
    static void OnTaskValueChangedRsp(std::uint16_t code, const gsproto::TaskValueChangeRsp& message);
    static void OnZareListSyncRsp(std::uint16_t code, const gsproto::ZareList& message);
    static void OnZareDataSyncRsp(std::uint16_t code, const gsproto::ZareData& message);
    static void OnZareListCleanRsp(std::uint16_t code, const gsproto::ZareListClean& message);

    // Chat, renaming and calls between the scripts of client and server (PlayerChat.cpp). An empty text sends nothing.
    void SendChatMessage(const std::string& strMessage, std::uint32_t nType, std::uint64_t uId,
                         const std::string& uName) const;
    // The answer raises OnNotifyPlayerDataChange with its code.
    void SendRename(const std::string& strName) const;
    // Calls a function of the server's scripts with a JSON text. Does nothing without a player.
    static void CallServer(const std::string& func, const std::string& param);
    // Returns true if a line of chat holds a link to a card, a club or the like.
    static bool DoFilterMessage(const std::string& msg);

    static void OnReciveChatMessageRsp(std::uint16_t, const gsproto::ChattingRsp&) {}

    // Hands the line to the scripts, with forbidden words masked outside its link.
    static void OnReciveChatMessage(std::uint16_t code, const gsproto::NoticeChattingMsg& message);
    static void OnCallClient(std::uint16_t code, const gsproto::NtfS2CCall& message);

    // Scripts only read these.
    std::uint64_t id = 0;
    std::string account;
    std::string name;
    bool isOffline = false; // plays without a server
    int level = 0;
    int exp = 0;
    int fightpower = 0;
    int headframe = 0;
    std::uint64_t registerTime = 0; // server seconds
    std::uint64_t starttime = 0;    // of the server

    std::uint32_t chatchannel = 0;
    std::uint64_t clubid = 0; // 0 for none
    std::uint64_t teamid = 0; // 0 for none
    int currentEquipSolutionId = 1;
    Engine::OrderedMap<std::uint32_t, int> levelList; // stars by map
    Engine::OrderedMap<int, int> moneyLst;            // amounts by kind

    DESCRIBE_CLASS(Player, ());
};
} // namespace Game
