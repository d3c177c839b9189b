#include "protocol/gsproto/Girls.h"
#include "net/ProtoLayout.h"

DEFINE_MESSAGES(gsproto, GirlInfo, GirlList, GirlDataNtf, PetInfo, PetUpdateNtf, GachaInfo, GachaUpdateNtf, PldgeData,
                PldgeData::PldgeTaskData, NoticeLive2dEnableLevel, NoticeLive2dHX, NoticeGirlEnableLevel, NoticeGirlHX)
