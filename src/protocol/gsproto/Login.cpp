#include "protocol/gsproto/Login.h"
#include "engine/reflect/Register.h"
#include "protocol/ProtoLayout.h"

DEFINE_MESSAGES(gsproto, VerifyReq, VerifyRsp, LoginReq, LoginRsp, KeepAlive, TimeReq, TimeRsp, RenameReq, RenameRsp)

// What scripts read or build.
REGISTER(gsproto::VerifyRsp, gsproto::LoginRsp)

// What the handlers take that scripts can call.
REGISTER(gsproto::TimeRsp)
