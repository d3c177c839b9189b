/*
 * Carries the choices by which a player grows during a fight. A client asks for the offers of a
 * level, gets them, and sends back its pick; the server applies the pick and answers with the
 * skill gained. The growth data has a server and a client form, and the handlers cast to the one
 * they need, so a message that reaches the wrong side has no effect. Picking a skill from a place
 * goes its own way, to the team fighting stage.
 */
#include "game/online/commands/GrowthCommands.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/online/commands/Command.h"
#include "game/online/link/MemStream.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/team/GrowUpData.h"
#include "game/online/team/Leaders.h"
#include "game/online/team/TeamStages.h"

namespace Online {
using Game::Fight;

void MessageGrowupReq::SendToServer(std::uint8_t level) {
    MessageBase::ToServer(Command::ApplyGrowupDataReq).WriteByte(level);
    MessageBase::_SendToServer();
}

bool MessageGrowupReq::Process(RoomPlayer& player, MemReader& reader) {
    MessageGrowupRsp::SendToClient(player, reader.ReadByte());
    return true;
}

void MessageGrowupRsp::SendToClient(RoomPlayer& player, std::uint8_t level) {
    const auto offers = player.growUpData ? player.growUpData->GetData(level) : nullptr;
    // Without growth data, or without offers for this level, the client gets no answer at all.
    if (!offers) return;

    MemWrite& write = MessageBase::GetPlayerWriter(player, Command::ApplyGrowupDataRsp);
    write.WriteByte(level);
    write.WriteInt(offers->value);
    // The count goes in one byte ahead of the offers, and the reader relies on it to know how many
    // ints follow.
    write.WriteByte(static_cast<std::uint8_t>(offers->Shown().size()));
    for (const int offer : offers->Shown()) write.WriteInt(offer);
    MessageBase::_SendToClient(player);
}

bool MessageGrowupRsp::Process(RoomPlayer& player, MemReader& reader) {
    const std::uint8_t level = reader.ReadByte();
    const int value = reader.ReadInt();
    // The count comes from the message, so it is capped before it sizes the list. Offers beyond
    // the limit stay unread.
    std::vector<int> offers(std::min<int>(reader.ReadByte(), GrowUpData::Limit));
    for (int& offer : offers) offer = reader.ReadInt();

    const auto growth = std::dynamic_pointer_cast<GrowUpClient>(player.growUpData);
    if (growth && level >= GrowUpData::WeaponLevel) growth->OnReceiveData(level, value, std::move(offers));
    return true;
}

void MessageGrowupSelectReq::SendToServer(std::uint8_t level, int option) {
    MemWrite& write = MessageBase::ToServer(Command::ApplyGrowupSelectReq);
    write.WriteByte(level);
    write.WriteInt(option);
    MessageBase::_SendToServer();
}

bool MessageGrowupSelectReq::Process(RoomPlayer& player, MemReader& reader) {
    const std::uint8_t level = reader.ReadByte();
    const int option = reader.ReadInt();
    const auto growth = std::dynamic_pointer_cast<GrowUpServer>(player.growUpData);
    if (!growth) return true;

    // These stay 0 unless OnServerSelect grants a skill, so a skill id of 0 afterwards means that
    // the choice was refused. A weapon never fills them, which is why its success is kept in
    // isTaken.
    int skillId = 0;
    int skillLevel = 0;
    bool isTaken = false;
    if (level == GrowUpData::WeaponLevel) {
        isTaken = growth->OnSelectWeapon(option);
    } else {
        growth->OnServerSelect(level, option, skillId, skillLevel);
        isTaken = skillId != 0;
    }

    // A refused or repeated choice is the sender's own affair.
    if (isTaken)
        MessageGrowupSelectRsp::SendToAllClient(player.index, level, skillId, skillLevel);
    else
        MessageGrowupSelectRsp::SendToClient(player, player.index, level, skillId, skillLevel);
    return true;
}

void MessageGrowupSelectRsp::SendToAllClient(std::uint8_t playerIndex, std::uint8_t level, int skillId,
                                             int skillLevel) {
    for (const auto& player : Fight::Players())
        if (!player->isRobot) SendToClient(*player, playerIndex, level, skillId, skillLevel);
}

void MessageGrowupSelectRsp::SendToClient(RoomPlayer& player, std::uint8_t playerIndex, std::uint8_t level, int skillId,
                                          int skillLevel) {
    MemWrite& write = MessageBase::GetPlayerWriter(player, Command::ApplyGrowupSelectRsp);
    write.WriteByte(playerIndex);
    write.WriteByte(level);
    write.WriteInt(skillId);
    write.WriteInt(skillLevel);
    MessageBase::_SendToClient(player);
}

bool MessageGrowupSelectRsp::Process(RoomPlayer& player, MemReader& reader) {
    const std::uint8_t chooserIndex = reader.ReadByte();
    const std::uint8_t level = reader.ReadByte();
    const int skillId = reader.ReadInt();
    const int skillLevel = PlausibleLevel(reader.ReadInt());
    const auto growth = std::dynamic_pointer_cast<GrowUpClient>(player.growUpData);
    if (!growth) return true;

    // Someone else's choice only has to show on her leader. A weapon arrives with skill id 0 and
    // therefore adds nothing here.
    if (chooserIndex != player.index) {
        const auto chooser = Fight::Ins->room->FindPlayerByIndex(chooserIndex);
        const auto leader = chooser ? LeaderOf(*chooser) : nullptr;
        if (leader && skillId > 0) leader->AddSkillState(skillId, skillLevel);
    } else if (level != GrowUpData::WeaponLevel && skillId == 0) {
        growth->OnSelectRefused(level);
    } else {
        growth->OnWaitSyncEnd(level);
    }
    return true;
}

void MessagePickSkill::SendToServer(std::uint8_t place) {
    MessageBase::ToServer(Command::ApplyPickSkill).WriteByte(place);
    MessageBase::_SendToServer();
}

bool MessagePickSkill::Process(RoomPlayer& player, MemReader& reader) {
    const std::uint8_t place = reader.ReadByte();
    // Outside a team fight there is no such stage, and the request is dropped without counting as
    // an error.
    if (const auto stage = BattleTeamFightingStage::Current()) stage->OnPickSkillRequest(player, place);
    return true;
}
} // namespace Online
