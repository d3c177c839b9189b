/*
 * Defines the lookup and session messages of Searches.h; like the other nrvsdk sources, it
 * registers none for scripts.
 */
#include "protocol/nrvsdk/Searches.h"
#include "protocol/ProtoLayout.h"

DEFINE_MESSAGES(nrvsdk, SearchAccountReq, SearchAccountData, SearchAccountRsp, SearchAccountByRoleReq,
                SearchAccountRoleData, SearchAccountByRoleRsp, SearchLogReq, SearchLogRsp, SearchOperationReq,
                SearchOperationRsp, SearchRoleInfoReq, SearchRoleInfoData, SearchRoleInfoRsp, VerifySessionReq,
                VerifySessionData, VerifySessionResp)
