/*
 * Defines the item, formation and best-team messages of the header, then registers those that
 * scripts handle themselves or pass to handlers.
 */
#include "protocol/gsproto/Items.h"
#include "engine/reflect/Register.h"
#include "protocol/ProtoLayout.h"

// The namespace comes first, then its messages. ItemList and LvFirstSnapReq are defined here but
// stand in neither REGISTER list.
DEFINE_MESSAGES(gsproto, MiniSkill, WeaponRune, BaseAttribute, ItemInfo, GDPLItem, ItemList, ItemNtf, ItemUpdateNtf,
                FightCard, FormationInfo, FormationInfoUpdateNtf, LvFirstSnapReq, SnapItemInfo, SnapFightCard,
                SnapSolution, LvFirstSnapRsp)

// What scripts read or build.
REGISTER(gsproto::SnapItemInfo, gsproto::SnapFightCard, gsproto::SnapSolution, gsproto::LvFirstSnapRsp)

// What the handlers take that scripts can call.
REGISTER(gsproto::MiniSkill, gsproto::WeaponRune, gsproto::BaseAttribute, gsproto::ItemInfo, gsproto::GDPLItem,
         gsproto::ItemNtf, gsproto::ItemUpdateNtf, gsproto::FightCard, gsproto::FormationInfo,
         gsproto::FormationInfoUpdateNtf)
