/*
 * Fills a house's records from the server's messages and empties them again. Visits and tasks are
 * keyed by role id, so a second one for the same role takes the place of the first, while logs
 * form a plain list in the order received. The batch methods skip null messages and hand visits
 * and tasks on to the methods for a single one. Clear and ClearSocial empty separate sets of
 * members, and neither calls the other.
 */
#include "features/cafe/data/NCafeHouseInfo.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/items/NCafeTheme.h"
#include "game/config/records/Cafe.h"
#include "protocol/gsproto/House.h"

using namespace Engine;

namespace Game {
REGISTER(NCafeArea, NCoffeeItem, NCafeGuestData, NCafeGuestSeat, NCafeTrainInfo, NCafeHouseInfo, NCafePlayerHouseInfo,
         NCafePlayerHouseInfo::NCafeVisitedInfo, NCafePlayerHouseInfo::NCafeEntrustTask,
         NCafePlayerHouseInfo::NCafeEntrustLog, NCafeOtherHouseInfo)

std::uint32_t NCafeGuestData::Id() const { return Template ? Template->Id : 0; }

void NCafeHouseInfo::Clear() {
    dicItems.clear();
    dicThemes.clear();
    dicAreas.clear();
    coffeeItems.clear();
    guestQueue.clear();
    seats.clear();
    guestWeight.clear();
}

void NCafePlayerHouseInfo::AddVisitedInfos(const std::vector<std::shared_ptr<gsproto::VisitedInfo>>& infos) {
    VisitedList.clear();
    for (const auto& info : infos) {
        if (info)
            UpdateVisitedInfo(info->roleid(), info->girlid(), info->modelid(), info->name(), info->time(),
                              info->comfortscore());
    }
}

void NCafePlayerHouseInfo::AddEntrustTasks(const std::vector<std::shared_ptr<gsproto::EntrustTask>>& tasks) {
    for (const auto& task : tasks)
        if (task) AddEntrustTask(task->roleid(), task->starttime(), task->missionid());
}

void NCafePlayerHouseInfo::AddEntrustLogs(const std::vector<std::shared_ptr<gsproto::EntrustLog>>& logs) {
    EntrustLogList.clear();
    for (const auto& log : logs) {
        if (!log) continue;
        auto entry = std::make_shared<NCafeEntrustLog>();
        entry->roleName = log->rolename();
        entry->endTime = log->endtime();
        EntrustLogList.push_back(entry);
    }
}

void NCafePlayerHouseInfo::AddRandomVisitList(const std::vector<std::uint64_t>& roleIds) { RandomVisitList = roleIds; }

void NCafePlayerHouseInfo::UpdateVisitedInfo(std::uint64_t roleId, std::uint32_t girlId, std::uint32_t modelId,
                                             const std::string& name, std::uint64_t time, std::uint32_t comfortScore) {
    // A new role gets a new record; a known one is overwritten in place, so whoever holds its
    // pointer sees the new visit. The braces follow the order of the struct's fields, where `time`
    // stands before the girl, not that of the parameters.
    auto& info = VisitedList[roleId];
    if (!info) info = std::make_shared<NCafeVisitedInfo>();
    *info = {roleId, name, time, girlId, modelId, comfortScore};
}

void NCafePlayerHouseInfo::AddEntrustTask(std::uint64_t roleId, std::uint32_t startTime, std::uint32_t missionId) {
    // Puts in a new object, so a holder of the role's earlier task keeps the old values.
    EntrustTaskList[roleId] = std::make_shared<NCafeEntrustTask>(NCafeEntrustTask{roleId, startTime, missionId});
}

void NCafePlayerHouseInfo::CompleteEntrustTask(std::uint64_t roleId, std::uint32_t missionId) {
    const auto task = EntrustTaskList.Get(roleId);
    // The mission must match: if the role's task is mission 8 by now, completing 7 changes
    // nothing.
    if (!task || task->missionId != missionId) return;

    Logger::Debug("[NCafeHouseInfo.CompleteEntrustTask] task.missionId={0}, missionId={1}", task->missionId, missionId);
    // The entry stays under its role, so completing the same mission again stops at the check
    // above.
    task->missionId = 0;
}

void NCafePlayerHouseInfo::ClearSocial() {
    VisitedList.clear();
    EntrustTaskList.clear();
    EntrustLogList.clear();
    RandomVisitList.clear();
    EntrustNum = 0;
}
} // namespace Game
