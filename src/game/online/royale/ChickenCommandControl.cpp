/*
 * Carries battle-royale commands between clients and server and hands them to the handlers
 * registered for their type. A client's request is checked in MessageChickenClient::Process and
 * passed to her leader's controller. The server's ReceiveCommand runs its handlers, refreshes the
 * subject's loadout record and sends the command to the players who aren't robots. On a client,
 * MessageChickenServer::Process passes it to ReceiveCommand, which drops it if the record covers
 * it. Both directions share WriteControl and ReaderControl, each with its own filter of types.
 */
#include "game/online/royale/ChickenCommandControl.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/Command.h"
#include "game/online/link/Complaints.h"
#include "game/online/link/MemStream.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/PlayerStatusLoadout.h"

namespace Online {
using enum ChickenCommandType;

namespace {
bool IsSentByClients(ChickenCommandType type) {
    return type == ReplaceWeapon || type == ChangeWeapon || type == CastChickenSkill;
}

// Rests on the order of the enum: PickItem is 1 and PlayerDie is 10, so None and numbers outside
// that range fail.
bool IsSentByServer(ChickenCommandType type) { return type >= PickItem && type <= PlayerDie; }

// Returns null if the command isn't about one player.
std::shared_ptr<RoomPlayer> SubjectOf(const ChickenCommandData& command) {
    // RoomBeKilled's body isn't a ChickenPlayerCommandData, so the cast gives null for it.
    const auto* about = dynamic_cast<const ChickenPlayerCommandData*>(&command);
    const auto& room = Game::Fight::Ins->room;
    return about && room ? room->FindPlayerByIndex(about->playerIndex) : nullptr;
}

// Returns true for a change that the client takes from the player's record: the command may be late, or doubled.
bool IsInRecord(ChickenCommandType type, const ChickenCommandData& command) {
    // By the enum's order this spans 2 to 8; PickItem, RoomBeKilled and PlayerDie are always
    // dispatched.
    if (type < EnterWeapon || type > KilledCount) return false;

    // Until the player's record has arrived, the command itself has to do, so it is dispatched.
    const auto subject = SubjectOf(command);
    return subject && subject->playerStatus->PlayerLoadout().hasArrived;
}

void LogUnhandled(ChickenCommandType type) { Complain("该类型未处理{0}", type); }

using TypeFilter = bool (*)(ChickenCommandType);

void WriteControl(MemWrite& writer, ChickenCommandType type, const ChickenCommandData& data, TypeFilter isHandled) {
    // The type goes out in any case. If no body follows, the reader needs the same filter to stop
    // after the type.
    writer.WriteInt(static_cast<int>(type));
    if (isHandled(type))
        data.Write(writer);
    else
        LogUnhandled(type);
}

struct Received {
    ChickenCommandType type;
    std::unique_ptr<ChickenCommandData> data; // null if the type isn't handled
};

Received ReaderControl(MemReader& reader, TypeFilter isHandled) {
    // The number comes off the wire and may match no enumerator, so the filter has to reject it
    // before Create.
    const auto type = static_cast<ChickenCommandType>(reader.ReadInt());
    if (!isHandled(type)) {
        LogUnhandled(type);
        return {type, nullptr};
    }

    // Not null here, as each type that either filter passes has a class in Create. A type added to
    // a filter needs one there too.
    auto data = ChickenCommandData::Create(type);
    data->Read(reader);
    return {type, std::move(data)};
}
} // namespace

// ---- The dispatchers

void ChickenCommandControl::RegiesterChickenCommandHandle(ChickenCommandType commandType, const Handler& handler) {
    dicCommandHandles[commandType].Add(handler);
}

void ChickenCommandControl::RemoveChickenCommandHandle(ChickenCommandType commandType, const Handler& handler) {
    dicCommandHandles[commandType].Remove(handler);
}

void ChickenCommandControl::DispatchCommand(ChickenCommandType commandType,
                                            const ChickenCommandData& commandData) const {
    // Unlike [], find adds no entry and works on a const map; a type without handlers is ignored.
    if (const auto handlers = dicCommandHandles.find(commandType); handlers != dicCommandHandles.end())
        handlers->second(commandData);
}

ClientChickenCommandControl& ClientChickenCommandControl::GetInstance() {
    static auto& instance = *new ClientChickenCommandControl; // outlives the scene, whose objects unregister
    return instance;
}

void ClientChickenCommandControl::SendCommand2Server(ChickenCommandType commandType,
                                                     const ChickenCommandData& commandData) const {
    MessageChickenClient::SendToServer(commandType, commandData);
}

void ClientChickenCommandControl::ReceiveCommand(ChickenCommandType commandType,
                                                 const ChickenCommandData& commandData) const {
    if (!IsInRecord(commandType, commandData)) DispatchCommand(commandType, commandData);
}

ServerChickenCommandControl& ServerChickenCommandControl::GetInstance() {
    static auto& instance = *new ServerChickenCommandControl;
    return instance;
}

void ServerChickenCommandControl::SendCommand2AllClient(ChickenCommandType commandType,
                                                        const ChickenCommandData& commandData) const {
    // The command can get lost, so what it has changed also travels as a record.
    const auto subject = SubjectOf(commandData);
    // Without a leader the record stays as it is, but the command still goes out.
    if (subject && subject->team->leader)
        subject->playerStatus->PlayerLoadout().Update(*subject->team->leader->playerController);

    for (const auto& player : Game::Fight::Players())
        if (!player->isRobot) MessageChickenServer::SendToClient(*player, commandType, commandData);
}

void ServerChickenCommandControl::ReceiveCommand(ChickenCommandType commandType,
                                                 const ChickenCommandData& commandData) const {
    // The handlers must run first: SendCommand2AllClient copies the leader's state into the
    // record, which would otherwise miss this change.
    DispatchCommand(commandType, commandData);
    SendCommand2AllClient(commandType, commandData);
}

// ---- The room commands

void MessageChickenClient::SendToServer(ChickenCommandType type, const ChickenCommandData& data) {
    WriteControl(MessageBase::ToServer(Command::ChickenClientCommand), type, data, IsSentByClients);
    MessageBase::_SendToServer();
}

// Returns true whether the command was carried out or dropped, so the result doesn't tell the two
// apart.
bool MessageChickenClient::Process(RoomPlayer& player, MemReader& reader) {
    const auto leader = player.team->leader;
    if (!FightConfig::isEC() || !leader) return true;

    const auto [type, data] = ReaderControl(reader, IsSentByClients);
    // A client speaks only for herself: a command from player 3 with playerIndex 2 is dropped. As
    // doesn't throw here, since the bodies of all three client types derive from
    // ChickenPlayerCommandData.
    if (!data || data->As<ChickenPlayerCommandData>().playerIndex != player.index) return true;

    // Of a swap, only the choice of the drop is the client's. CastChickenSkill needs nothing here: the server empties
    // the slot and sends the command when it runs the cast, which may arrive later than this.
    if (type == ChangeWeapon)
        leader->playerController->ServerChangeWeapon();
    else if (type == ReplaceWeapon)
        leader->playerController->ServerReplaceWeapon(data->As<ChickenReplaceWeaponCommandData>().weaponGUID);
    return true;
}

void MessageChickenServer::SendToClient(RoomPlayer& target, ChickenCommandType type, const ChickenCommandData& data) {
    WriteControl(MessageBase::GetPlayerWriter(target, Command::ChickenServerCommand), type, data, IsSentByServer);
    MessageBase::_SendToClient(target);
}

bool MessageChickenServer::Process(RoomPlayer&, MemReader& reader) {
    const auto [type, data] = ReaderControl(reader, IsSentByServer);
    if (data) ClientChickenCommandControl::GetInstance().ReceiveCommand(type, *data);
    return true;
}
} // namespace Online
