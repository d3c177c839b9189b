#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <vector>

namespace datadef {
struct ChickenHistory;
}

namespace gsproto {
struct ChickenHisUpdateNtf;
}

namespace Game {
// The player's earlier battle royales, for the screens of scripts.
class ChickenInfoMgr {
  public:
    using Record = std::shared_ptr<datadef::ChickenHistory>;

    static inline std::vector<Record> chickenHisInfo;

    // Replaces the history by the game server's. An error code empties it.
    static void OnChickenHisUpdate(std::uint16_t code, const gsproto::ChickenHisUpdateNtf& message);

    static void AddHistoryInfo(int rank, int killNum, int damageNum, int totalScore);

    // Returns a list that a script can have filled.
    static std::vector<Record> NewHistoryList() { return {}; }

    // Replaces the list's content by the history.
    static void GetAllHistoryInfo(std::vector<Record>& list);
    // Returns null if the history is empty.
    static Record GetLastHistoryInfo();

    DESCRIBE(ChickenInfoMgr, (), chickenHisInfo, AddHistoryInfo, NewHistoryList, GetAllHistoryInfo, GetLastHistoryInfo)
};
} // namespace Game
