/*
 * Sets up the loadout messages, from a single card up to a room's player list. The same ten types
 * stand in both lists, since scripts handle each of them.
 */
#include "protocol/pvpproto/Loadout.h"
#include "engine/reflect/Register.h"
#include "protocol/ProtoLayout.h"

DEFINE_MESSAGES(pvpproto, CardInfo, WeaponPartInfo, WeaponInfo, RuneInfo, SuitInfo, CardGroup, EquipSolution,
                PlayerInfo, PlayerBaseInfo, PlayerList)

// What scripts read or build.
REGISTER(pvpproto::CardInfo, pvpproto::WeaponPartInfo, pvpproto::WeaponInfo, pvpproto::RuneInfo, pvpproto::SuitInfo,
         pvpproto::CardGroup, pvpproto::EquipSolution, pvpproto::PlayerInfo, pvpproto::PlayerBaseInfo,
         pvpproto::PlayerList)
