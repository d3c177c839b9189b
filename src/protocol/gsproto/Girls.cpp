/*
 * Defines the messages for girls, pets, gacha draws and pledges. The pledge types and the four
 * Notice messages are defined but not registered for scripts.
 */
#include "protocol/gsproto/Girls.h"
#include "engine/reflect/Register.h"
#include "protocol/ProtoLayout.h"

DEFINE_MESSAGES(gsproto, GirlInfo, GirlList, GirlDataNtf, PetInfo, PetUpdateNtf, GachaInfo, GachaUpdateNtf, PldgeData,
                PldgeData::PldgeTaskData, NoticeLive2dEnableLevel, NoticeLive2dHX, NoticeGirlEnableLevel, NoticeGirlHX)

// What the handlers take that scripts can call.
REGISTER(gsproto::GirlInfo, gsproto::GirlList, gsproto::GirlDataNtf, gsproto::PetInfo, gsproto::PetUpdateNtf,
         gsproto::GachaInfo, gsproto::GachaUpdateNtf)
