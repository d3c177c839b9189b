/*
 * Defines the messages for houses and the cafe, then registers those that scripts handle.
 * Registration covers all responses and the data types nested in them, but only the three requests
 * that carry lists to buy or save.
 */
#include "protocol/gsproto/House.h"
#include "engine/reflect/Register.h"
#include "protocol/ProtoLayout.h"

// Nested types need their own entries under qualified names, as CafePb's three do. The four
// requests that hold at most a role and a theme id appear here but not in the registration below.
DEFINE_MESSAGES(gsproto, objPose, furniture, decorationTheme, roomData, CafePet, HouseCache, GetHouseInfoReq,
                EntrustLog, VisitedInfo, EntrustTask, VisitedData, GetHouseInfoRsp, AddFornituresReq, AddFornituresRsp,
                AddDecorationThemeReq, AddDecorationThemeRsp, DelDecorationThemeReq, DelDecorationThemeRsp,
                UpdateHouseReq, UpdateHouseRsp, CafePb, CafePb::girlswrap, CafePb::CoffeePb, CafePb::GuestPb,
                ThemeMusic, OtherHouseInfoReq, OtherHouseInfoRsp, HouseRandomListReq, HouseRandomListRsp)

// What scripts read or build.
REGISTER(gsproto::CafePb, gsproto::CafePb::girlswrap, gsproto::CafePb::CoffeePb, gsproto::CafePb::GuestPb,
         gsproto::ThemeMusic, gsproto::VisitedData, gsproto::objPose, gsproto::furniture, gsproto::decorationTheme,
         gsproto::roomData, gsproto::CafePet, gsproto::GetHouseInfoRsp, gsproto::OtherHouseInfoRsp,
         gsproto::AddFornituresRsp, gsproto::AddDecorationThemeRsp, gsproto::DelDecorationThemeRsp,
         gsproto::UpdateHouseRsp, gsproto::HouseRandomListRsp, gsproto::VisitedInfo, gsproto::EntrustTask,
         gsproto::EntrustLog, gsproto::HouseCache, gsproto::AddFornituresReq, gsproto::AddDecorationThemeReq,
         gsproto::UpdateHouseReq)
