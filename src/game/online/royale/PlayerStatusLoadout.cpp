#include "game/online/royale/PlayerStatusLoadout.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/link/MemStream.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/ChickenDropManager.h"

namespace Online {
void PlayerStatusLoadout::Update(const Girl& girl) {
    const Carried& carried = *girl.chickenItemData;
    weapons = {};
    std::ranges::copy(carried.listWeaponsPick, weapons.begin());
    inHand = carried.weaponIndexNow;
    skills = carried.listSkillsPick;
    ammunition = carried.bulletNumber;
    kills = girl.chickenRecordData->killedPeopleNum;
    offer = *girl.chickenReplaceWeaponData;
    UpdateVersion();
}

void PlayerStatusLoadout::Write(MemWrite& write) {
    for (const int weapon : weapons) write.WriteInt(weapon);
    write.WriteByte(static_cast<std::uint8_t>(inHand));
    for (const int skill : skills) write.WriteInt(skill);
    write.WriteInt(ammunition);
    write.WriteInt(kills);
    write.WriteVec3(offer.weaponPos);
    for (const int value : {offer.weaponGUID, offer.weaponItemID, offer.weaponMainItemID}) write.WriteInt(value);
}

void PlayerStatusLoadout::Read(MemReader& reader) {
    for (int& weapon : weapons) weapon = reader.ReadInt();
    inHand = reader.ReadByte();
    for (int& skill : skills) skill = reader.ReadInt();
    ammunition = Plausible(reader.ReadInt());
    kills = Plausible(reader.ReadInt());
    offer.weaponPos = Plausible(reader.ReadVec3());
    for (int* field : {&offer.weaponGUID, &offer.weaponItemID, &offer.weaponMainItemID}) *field = reader.ReadInt();
    hasArrived = true;

    if (const auto leader = Player().team->leader) ApplyTo(*leader->playerController);
}

void PlayerStatusLoadout::ApplyTo(Girl& girl) const {
    if (!hasArrived || !girl.chickenItemData) return;

    Carried& carried = *girl.chickenItemData;
    const bool hasNewOffer = std::exchange(*girl.chickenReplaceWeaponData, offer) != offer;
    const bool hasNewAmmunition = std::exchange(carried.bulletNumber, ammunition) != ammunition;

    if (ApplyWeapons(girl)) girl.eventChangeWeapon();
    if (ApplySkills(carried)) girl.eventCastSkill();
    if (hasNewOffer) girl.eventEnterWeapon();
    if (hasNewAmmunition) girl.eventWeaponShot();
    if (girl.chickenRecordData->UpdateKills(kills)) girl.eventNewKilledCount(kills);
}

// Returns true if anything has changed. The weapons that she keeps stay the same objects.
bool PlayerStatusLoadout::ApplyWeapons(Girl& girl) const {
    Carried& carried = *girl.chickenItemData;
    std::vector<int> rows;
    std::vector<std::shared_ptr<Game::WeaponItem>> items;
    for (const int row : weapons) {
        const std::size_t place = rows.size();
        const bool hasIt = place < carried.listWeaponsPick.size() && carried.listWeaponsPick[place] == row;
        const auto weapon = hasIt ? carried.listWeaponItems[place] : Girl::CreateOneWeapon(row);
        if (!weapon) break;

        rows.push_back(row);
        items.push_back(weapon);
    }

    const bool isComplete = inHand < std::ssize(items);
    if (!isComplete || (items == carried.listWeaponItems && inHand == carried.weaponIndexNow)) return false;

    const auto before = carried.listWeaponItems[carried.weaponIndexNow];
    carried.listWeaponsPick = rows;
    carried.listWeaponItems = items;
    carried.weaponIndexNow = inHand;
    if (items[inHand] != before) girl.fightingData->ChangeWeapon(items[inHand]);
    return true;
}

// Returns true if anything has changed.
bool PlayerStatusLoadout::ApplySkills(Carried& carried) const {
    if (carried.listSkillsPick == skills) return false;

    for (std::size_t slot = 0; slot < skills.size(); ++slot) {
        if (carried.listSkillsPick[slot] == skills[slot]) continue;

        const bool isKnown = ChickenDropManager::ins().GetSkillConfig(skills[slot]) != nullptr;
        carried.listSkillsPick[slot] = skills[slot];
        carried.listGirlSkills[slot] =
            isKnown ? std::make_shared<Game::GirlSkill>(skills[slot], /*_level=*/1, /*_girlidx=*/0) : nullptr;
    }
    return true;
}
} // namespace Online
