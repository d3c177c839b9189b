/*
 * Keeps the player's pets under their ids, as the server reports them. A full list and a later
 * update both go through Store, which turns each record into a PetInfo. The static lookups work on
 * the one shared instance and hand out shared pointers, so a pet that is held stays valid after
 * the list has dropped it.
 */
#include "game/account/PetMgr.h"
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "game/account/Player.h"
#include "protocol/ProtoLists.h"
#include "protocol/gsproto/Social.h"

namespace Game {
using Proto::NonNull;

REGISTER(PetSkillInfo, PetInfo, PetFoodItem, PetMgr)

int PetInfo::GetSkillLevel(int id) const {
    const PetSkillInfo* skill = skillInfos.Find(id);
    return skill ? skill->skillLv : 0;
}

bool PetInfo::SetSkillLevel(int id, int lvl) {
    PetSkillInfo* skill = skillInfos.Find(id);
    if (skill) skill->skillLv = lvl;
    return skill != nullptr;
}

void PetInfo::AddSkill(int id, int lv, int type) { skillInfos.Add(id, {id, lv, type}); }

PetMgr& PetMgr::Instance() {
    static PetMgr instance;
    return instance;
}

void PetMgr::Store(const gsproto::PetInfo& record) {
    auto& pet = petInfoList[record.petunique()];
    // A known pet is overwritten in its own object, so holders of the pointer see the new values.
    // The assignment also empties its skills, so those missing from the record are gone.
    if (!pet) pet = std::make_shared<PetInfo>();

    *pet = {.PetUnique = record.petunique(),
            .TemplateId = record.templateid(),
            .Level = record.level(),
            .Exp = record.exp(),
            .WeaponStatus = record.weaponstatus(),
            .TalentPoint = record.talentpoint()};
    // Entries with the skill id 0 are left out, and of two with the same id the last counts.
    for (const auto& skill : NonNull(record.skilllist()))
        if (skill->skillid() != 0) pet->AddSkill(skill->skillid(), skill->skilllevel(), skill->skilltype());
}

void PetMgr::PetMsgData(const gsproto::PhoneMsgNtf& message) {
    // Drops the old objects, so a pointer from before this message no longer follows the pet, even
    // if its id returns.
    petInfoList.clear();
    for (const auto& record : NonNull(message.petlist()))
        if (!petInfoList.contains(record->petunique())) Store(*record);
}

void PetMgr::PetDataUpdateNtf(std::uint16_t, const gsproto::PetUpdateNtf& message) {
    for (const auto& record : NonNull(message.pets())) Instance().Store(*record);
    // Sent once, after all the pets are stored, so listeners see the whole update. An empty
    // message sends nothing.
    if (message.pets_size() > 0) GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyPetDataChange);
}

std::shared_ptr<PetInfo> PetMgr::GetPet(std::uint32_t guid) { return Instance().petInfoList.Get(guid); }

std::shared_ptr<PetInfo> PetMgr::GetCurPet(int gropId, int taskId) {
    const int guid = Player::GetTask(gropId, taskId);
    // The value 0 means that the task names no pet.
    return guid == 0 ? nullptr : GetPet(static_cast<std::uint32_t>(guid));
}

bool PetMgr::HasPetByConfigId(std::uint32_t configid) {
    for (const auto& [guid, pet] : Instance().petInfoList)
        if (pet->TemplateId == configid) return true;
    return false;
}
} // namespace Game
