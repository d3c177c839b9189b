// The cafe's level, comfort and visits, its pets, and which girl is in which room.
#include "core/Logger.h"
#include "core/events/GameEvent.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/pets/NCafePetController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/account/Player.h"
#include "game/config/records/Cafe.h"
#include "protocol/gsproto/House.h"
#include <algorithm>

namespace Game {
using CafeData = NCafeDataController;

// Answers what the shown cafe's level opens, and keeps comfort, visits, pets and the girls' rooms.
// The player's own level is read from a task and is at least 1, while a visited cafe has the one
// last given to SetCafeLevel(). Visits and entrusted tasks stay in the player's own house data
// even during a visit, pets live in the pet controller, and each room maps its girls to their
// models.
int CafeData::CafeLevel() {
    constexpr int Group = 1;
    constexpr int LevelTask = 32;
    return IsInSelfCafe() ? std::max(1, Player::GetTask(Group, LevelTask)) : cafeLevel;
}

void CafeData::SetCafeLevel(int value) {
    // The rise is judged before the new value is stored and told afterwards, so a script that then
    // reads a visited cafe's level gets the new one.
    const bool isRise = value > cafeLevel;
    cafeLevel = value;
    if (isRise) GlobalEvent::DispatchLuaEvent(eEventName::OnCafeLevelUp);
}

bool CafeData::IsFeatureOpen(int NCafeLevel::*column) {
    const int level = CafeLevel();
    // A visited cafe has level 0 until one is set; everything counts as closed then, without a
    // look-up.
    if (level < 1) return false;
    const auto row = NCafeManager::Settings->CafeLevelConfig(level); // which logs a missing one
    return row && (*row).*column > 0;
}

bool CafeData::IsRestOpen() { return IsFeatureOpen(&NCafeLevel::OpenRest); }

bool CafeData::IsDormOpen() { return IsFeatureOpen(&NCafeLevel::OpenDorm); }

bool CafeData::IsShopOpen() { return IsFeatureOpen(&NCafeLevel::OpenShop); }

bool CafeData::IsGirlMissionOpen() { return IsFeatureOpen(&NCafeLevel::OpenGirlMission); }

bool CafeData::IsRandomMissionOpen() { return IsFeatureOpen(&NCafeLevel::OpenRandomMission); }

void CafeData::SetCafeComfort(int valuecomfort) {
    constexpr int HouseLoaded = 1;
    comfort = valuecomfort;
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyHouseDataChange, {HouseLoaded});
}

std::shared_ptr<NCafePlayerHouseInfo::NCafeEntrustTask> CafeData::GetEntrustTask(std::uint64_t roleId) {
    return playerHouseInfo->EntrustTaskList.Get(roleId);
}

void CafeData::AddEntrustTask(std::uint32_t missionId, std::uint32_t startTime) {
    // The shown cafe's owner is the key, but the task is stored with the player, so it outlasts
    // the clearing of the visited house.
    playerHouseInfo->AddEntrustTask(CafeRoleId(), startTime, missionId);
}

void CafeData::CompleteEntrustTask(std::uint32_t missionId) {
    playerHouseInfo->CompleteEntrustTask(CafeRoleId(), missionId);
}

std::vector<CafeData::Visit> CafeData::GetVisitedInfoList() {
    std::vector<Visit> visits;
    for (const auto& [roleId, visit] : GetVisitedInfos()) visits.push_back(visit);
    return visits;
}

CafeData::Visit CafeData::GetVisitedInfo(std::uint64_t roleId) { return GetVisitedInfos().Get(roleId); }

void CafeData::AddRandomList(const std::vector<std::uint64_t>& list) { playerHouseInfo->AddRandomVisitList(list); }

void CafeData::OnUpdatePet(const std::shared_ptr<gsproto::CafePet>& pet) {
    if (!pet) return;
    if (const auto known = NCafeManager::Pet->GetPetInfo(pet->uid())) {
        known->CopyFromProto(*pet);
        return;
    }

    // The info is filled before it is registered, because OnUpdatePetInfo() takes its Id as the
    // key.
    auto info = std::make_shared<NCafePetInfo>();
    info->CopyFromProto(*pet);
    OnUpdatePetInfo(info);
}

void CafeData::OnUpdatePetInfo(const std::shared_ptr<NCafePetInfo>& info) {
    if (!info) return;
    if (info->Id == 0) Logger::Error("加了id为0的宠物!!!");
    NCafeManager::Pet->PetInfoDic[info->Id] = info;
}

void CafeData::ClearAreaGirl(NCafeAreaType type) {
    if (const Area area = GetArea(type)) area->Girls.clear();
}

void CafeData::UpdateAreaGirl(NCafeAreaType type, int id, std::uint32_t modelId) {
    for (const auto& [key, area] : Areas()) {
        const std::uint32_t* worn = area->Girls.Find(id);
        if (!worn) continue;
        // Copied before the erase, since worn points into the entry that goes away.
        modelId = *worn;
        area->Girls.erase(id);
        break;
    }
    // If girl 7 was in the rest room with model 30, a call for the cafe with model 0 stores 7 with
    // 30 there.
    if (const Area area = GetArea(type)) area->Girls.try_emplace(id, modelId);
}

bool CafeData::IsGirlInArea(NCafeAreaType type, int id) {
    const Area area = GetArea(type);
    return area && area->Girls.contains(id);
}

int CafeData::AreaGirlCount(NCafeAreaType type) {
    const Area area = GetArea(type);
    return area ? static_cast<int>(area->Girls.size()) : 0;
}

void CafeData::ForeachAreaGirl(NCafeAreaType type, const Func<int>& func) {
    const Area area = GetArea(type);
    if (!area || !func) return;
    for (const auto& [id, modelId] : Engine::OrderedMap(area->Girls)) func(id);
}

NCafeAreaType CafeData::GetGirlinWhichArea(int Girlid) {
    using enum NCafeAreaType;
    constexpr std::pair<NCafeAreaType, const char*> Rooms[] = {{Cafe, "Cafe"}, {Rest, "Rest"}, {Dorm, "Dorm"}};

    bool isComplete = true;
    for (const auto& [type, name] : Rooms) {
        // All three rooms are checked before giving up, so that each missing one is logged.
        if (GetArea(type)) continue;
        Logger::Warn("NCafeAreaType.{0} null", name);
        isComplete = false;
    }
    // This is the enumerator, not the class Player that CafeLevel() uses. It is returned while a
    // room is missing, even for a girl who is in one of the others.
    if (!isComplete) return Player;

    for (const auto& [type, name] : Rooms)
        if (IsGirlInArea(type, Girlid)) return type;
    return NCafeManager::Utils->IsGirlTraining(CafeRoleId(), Girlid) ? Outdoor : Player;
}
} // namespace Game
