#include "game/online/commands/DropCommands.h"
#include "game/fight/drops/DropItem.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/commands/Command.h"
#include "game/online/link/MemStream.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/RoomPlayer.h"
#include <map>
#include <set>

namespace Online {
using Engine::Vec3;
using Game::DropEffect, Game::DropItem, Game::DropMgr;

namespace {
constexpr int HealthPackId = 3; // its drop item and its drop effect

// Each client throws the pack to a place of its own, and the girl walks on while her command is on its way.
constexpr float PickSlackMetres = 10;

struct HE {
    Vec3 pos;
    int type = 0;
    std::set<int> pickPlayer; // room indexes
};

std::map<int, HE> HEList; // by id

bool CanReach(const Game::TeamMember& girl, const HE& drop) {
    if (!DropMgr::IsWalkArea(drop.pos)) return true; // such a pack flies to her from anywhere

    const auto effect = DropEffect::Find(drop.type);
    return girl.GetDistance(drop.pos) <= (effect ? effect->pickupDistance : 0) + PickSlackMetres;
}
} // namespace

void MessageNotifyDropHE::SendToAllPlayer(Vec3 position, int type) {
    const int id = NowHEId++;
    HEList[id] = {.pos = position, .type = type};
    for (const auto& player : Game::Fight::Players()) SendToClient(*player, position, id);
}

void MessageNotifyDropHE::SendToClient(RoomPlayer& player, Vec3 position, int id) {
    MemWrite& body = MessageBase::GetPlayerWriter(player, Command::NotifyDropHE);
    body.WriteVec3(position);
    body.WriteInt(id);
    MessageBase::_SendToClient(player);
}

bool MessageNotifyDropHE::Process(RoomPlayer&, MemReader& reader) {
    const Vec3 position = Plausible(reader.ReadVec3());
    const int id = reader.ReadInt();
    DropMgr::SpwanDropObject(position, DropItem::Find(HealthPackId), DropEffect::Find(HealthPackId), /*count=*/1,
                             /*useOffset=*/true, /*bMiniGold=*/false, /*pickRange=*/0, /*offsetValue=*/0,
                             /*maybeChangePos=*/true, /*killerPos=*/{}, id);
    return true;
}

void MessageNotifyPickHE::SendToServer(int id) {
    MessageBase::ToServer(Command::NotifyPickHE).WriteInt(id);
    MessageBase::_SendToServer();
}

bool MessageNotifyPickHE::Process(RoomPlayer& player, MemReader& reader) {
    const auto found = HEList.find(reader.ReadInt());
    const auto leader = player.team->leader;
    if (found == HEList.end() || !leader) return false;

    auto& [id, drop] = *found;
    if (!CanReach(*leader, drop) || !drop.pickPlayer.insert(player.index).second) return false;

    DropMgr::Pickup(DropItem::Find(drop.type), DropEffect::Find(drop.type), /*count=*/1, leader, id);
    return true;
}
} // namespace Online
