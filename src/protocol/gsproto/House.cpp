#include "protocol/gsproto/House.h"
#include "engine/reflect/Register.h"
#include "protocol/ProtoLayout.h"

DEFINE_MESSAGES(gsproto, objPose, furniture, decorationTheme, roomData, CafePet, HouseCache, GetHouseInfoReq,
                EntrustLog, VisitedInfo, EntrustTask, VisitedData, GetHouseInfoRsp, AddFornituresReq, AddFornituresRsp,
                AddDecorationThemeReq, AddDecorationThemeRsp, DelDecorationThemeReq, DelDecorationThemeRsp,
                UpdateHouseReq, UpdateHouseRsp, CafePb, CafePb::girlswrap, CafePb::CoffeePb, CafePb::GuestPb,
                ThemeMusic, OtherHouseInfoReq, OtherHouseInfoRsp, HouseRandomListReq, HouseRandomListRsp)

// What scripts read or build.
REGISTER(gsproto::objPose, gsproto::furniture, gsproto::decorationTheme, gsproto::roomData, gsproto::CafePet,
         gsproto::HouseCache, gsproto::AddFornituresReq, gsproto::AddDecorationThemeReq, gsproto::UpdateHouseReq)
