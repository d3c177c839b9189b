/*
 * Turns the bodies of battle-royale commands into bytes and back. Create picks the class for a
 * type, and its Read then fills the fields from the stream. The bytes carry no field names, so a
 * Read must take just what the matching Write puts, in the same order, and a change to one needs
 * the same change in the other. Bodies about one player begin with the base's playerIndex.
 * Positions, counts and results pass through Plausible as they are read, while ids and indices are
 * stored as they come.
 */
#include "game/online/royale/ChickenCommandData.h"
#include "game/online/link/MemStream.h"
#include "game/online/link/Plausible.h"

namespace Online {
std::unique_ptr<ChickenCommandData> ChickenCommandData::Create(ChickenCommandType type) {
    using enum ChickenCommandType;
    switch (type) {
    case PickItem:
        return std::make_unique<ChickenItemCommandData>();
    case EnterWeapon:
    case ExitWeapon:
    case ReplaceWeapon:
        // Three types share this layout, so the body alone doesn't tell them apart; the type sent
        // ahead of it does.
        return std::make_unique<ChickenReplaceWeaponCommandData>();
    case WeaponShot:
        return std::make_unique<ChickenWeaponShotCommandData>();
    case ChangeWeapon:
        // This class adds no fields, so the base's Write and Read serve it, with playerIndex
        // alone.
        return std::make_unique<ChickenChangeWeaponCommandData>();
    case CastChickenSkill:
        return std::make_unique<ChickenCastSkillCommandData>();
    case KilledCount:
        return std::make_unique<ChickenSelfKilledCountData>();
    case RoomBeKilled:
        return std::make_unique<ChickenRoomKilledCommandData>();
    case PlayerDie:
        return std::make_unique<ChickenRecordCommandData>();
    default:
        // None and unknown numbers end up here, so a caller must filter the type first or test for
        // null.
        return nullptr;
    }
}

void ChickenPlayerCommandData::Write(MemWrite& writer) const { writer.WriteInt(playerIndex); }

void ChickenPlayerCommandData::Read(MemReader& reader) { playerIndex = reader.ReadInt(); }

void ChickenItemCommandData::Write(MemWrite& writer) const {
    ChickenPlayerCommandData::Write(writer);
    writer.WriteInt(itemID);
}

void ChickenItemCommandData::Read(MemReader& reader) {
    ChickenPlayerCommandData::Read(reader);
    itemID = reader.ReadInt();
}

void ChickenReplaceWeaponCommandData::Write(MemWrite& writer) const {
    ChickenPlayerCommandData::Write(writer);
    writer.WriteVec3(weaponPos);
    // The list's order is the order on the wire, and the list of pointers in Read must match it.
    for (const int value : {weaponGUID, weaponItemID, weaponMainItemID}) writer.WriteInt(value);
}

void ChickenReplaceWeaponCommandData::Read(MemReader& reader) {
    ChickenPlayerCommandData::Read(reader);
    weaponPos = Plausible(reader.ReadVec3());
    for (int* field : {&weaponGUID, &weaponItemID, &weaponMainItemID}) *field = reader.ReadInt();
}

void ChickenWeaponShotCommandData::Write(MemWrite& writer) const {
    ChickenPlayerCommandData::Write(writer);
    writer.WriteInt(bulletNumber);
}

void ChickenWeaponShotCommandData::Read(MemReader& reader) {
    ChickenPlayerCommandData::Read(reader);
    bulletNumber = Plausible(reader.ReadInt());
}

void ChickenCastSkillCommandData::Write(MemWrite& writer) const {
    ChickenPlayerCommandData::Write(writer);
    writer.WriteInt(skillIndex);
}

void ChickenCastSkillCommandData::Read(MemReader& reader) {
    ChickenPlayerCommandData::Read(reader);
    skillIndex = reader.ReadInt();
}

void ChickenSelfKilledCountData::Write(MemWrite& writer) const {
    ChickenPlayerCommandData::Write(writer);
    writer.WriteInt(killedCount);
}

void ChickenSelfKilledCountData::Read(MemReader& reader) {
    ChickenPlayerCommandData::Read(reader);
    killedCount = Plausible(reader.ReadInt());
}

void ChickenRoomKilledCommandData::Write(MemWrite& writer) const {
    // No playerIndex goes first: this body is about the whole room and names both sides as
    // strings.
    writer.WriteInt(survivalPeopleNum);
    writer.WriteString(killer);
    writer.WriteString(bekilled);
}

void ChickenRoomKilledCommandData::Read(MemReader& reader) {
    survivalPeopleNum = Plausible(reader.ReadInt());
    killer = reader.ReadString();
    bekilled = reader.ReadString();
}

void ChickenRecordCommandData::Write(MemWrite& writer) const {
    ChickenPlayerCommandData::Write(writer);
    for (const int value : {dieType, rank, killedPeopleNum, damageNum, totalScore, title}) writer.WriteInt(value);
}

void ChickenRecordCommandData::Read(MemReader& reader) {
    ChickenPlayerCommandData::Read(reader);
    // Pointers let the loop fill the members themselves: six numbers after the playerIndex, from
    // dieType to title.
    for (int* field : {&dieType, &rank, &killedPeopleNum, &damageNum, &totalScore, &title})
        *field = Plausible(reader.ReadInt());
}
} // namespace Online
