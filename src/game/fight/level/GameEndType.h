#pragma once
#include "engine/reflect/Describe.h"

namespace Game {
// Why a level has ended; GET_Fighting while it runs.
DEFINE_ENUM(emGameEndType, int, GET_Fighting, GET_Success, GET_NpcDied, GET_PlayerDied, GET_TimeOver, GET_Fail,
            GET_EXIT, GET_OFFLINE)
} // namespace Game
