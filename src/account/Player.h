#pragma once
#include "engine/containers/OrderedMap.h"
#include <cstdint>
#include <memory>
#include <string>

namespace gsproto {
struct ChattingRsp;
struct NoticeChattingMsg;
struct NtfS2CCall;
struct TaskValueSyncRsp;
struct TaskValueChangeRsp;
struct PlayerDataNtf;
struct GirlDataNtf;
struct MoneyUpdateNtf;
struct ChapterUpdateNtf;
struct ZareList;
struct ZareData;
struct ZareListClean;
} // namespace gsproto

namespace Game {
class EquipSolution;

// The local player's account.
class Player {
  public:
    static inline std::shared_ptr<Player> me; // none before the login

    std::uint64_t id = 0;
    std::string account;
    Engine::OrderedMap<std::uint32_t, int> levelList; // stars by map
    std::shared_ptr<EquipSolution> CurrentEquipSolution;
    int exp = 0;
    bool isOffline = false; // plays without a server
    int currentEquipSolutionId = 0;
    int freeDiamond = 0;
    int payDiamond = 0;

    static int CurrGirlIndex() { return 0; }

    // The values of tasks, as signed numbers.
    int GetTaskValue(int group, int task) const;
    void SetTaskValue(int group, int task, int value);

    // Returns the girl of the main screen, as the device remembers her.
    static int MainGirlId();
    // Returns the model that a girl wears; 1 if the player has no such girl.
    int GetGirlModelId(int girlId) const;

    // A value that the game server keeps for the player; 0 if it has none.
    std::uint32_t GetTask(std::uint32_t group, std::uint32_t id) const;
    void SetTask(std::uint32_t group, std::uint32_t id, std::uint32_t value);

    // Handlers of messages.
    static void OnReciveChatMessageRsp(std::uint16_t code, const gsproto::ChattingRsp& message);
    static void OnReciveChatMessage(std::uint16_t code, const gsproto::NoticeChattingMsg& message);
    static void OnCallClient(std::uint16_t code, const gsproto::NtfS2CCall& message);
    static void OnTaskValueSyncRsp(std::uint16_t code, const gsproto::TaskValueSyncRsp& message);
    static void OnTaskValueChangedRsp(std::uint16_t code, const gsproto::TaskValueChangeRsp& message);
    static void OnPlayerDataChange(std::uint16_t code, const gsproto::PlayerDataNtf& message);
    static void OnGirlUpdate(std::uint16_t code, const gsproto::GirlDataNtf& message);
    static void OnMoneyChange(std::uint16_t code, const gsproto::MoneyUpdateNtf& message);
    static void OnChapterChange(std::uint16_t code, const gsproto::ChapterUpdateNtf& message);
    static void OnZareListSyncRsp(std::uint16_t code, const gsproto::ZareList& message);
    static void OnZareDataSyncRsp(std::uint16_t code, const gsproto::ZareData& message);
    static void OnZareListCleanRsp(std::uint16_t code, const gsproto::ZareListClean& message);
};
} // namespace Game
