/*
 * Keeps battle royale records in one static list that scripts can read: a server notice replaces
 * it, and a local result is added at its end.
 */
#include "game/online/royale/ChickenInfoMgr.h"
#include "engine/reflect/Register.h"
#include "protocol/gsproto/FightHistory.h"

namespace Game {
REGISTER(ChickenInfoMgr)

void ChickenInfoMgr::OnChickenHisUpdate(std::uint16_t code, const gsproto::ChickenHisUpdateNtf& message) {
    chickenHisInfo.clear();
    if (code == 0) chickenHisInfo = message.chickenHistory();
}

void ChickenInfoMgr::AddHistoryInfo(int rank, int killNum, int damageNum, int totalScore) {
    const auto record = std::make_shared<datadef::ChickenHistory>();
    record->set_rank(rank);
    record->set_kill(killNum);
    record->set_damage(damageNum);
    record->set_score(totalScore);
    chickenHisInfo.push_back(record);
}

// The list is a copy but its records are shared, so a change to a record shows in both.
void ChickenInfoMgr::GetAllHistoryInfo(std::vector<Record>& list) { list = chickenHisInfo; }

ChickenInfoMgr::Record ChickenInfoMgr::GetLastHistoryInfo() {
    return chickenHisInfo.empty() ? nullptr : chickenHisInfo.back();
}
} // namespace Game
