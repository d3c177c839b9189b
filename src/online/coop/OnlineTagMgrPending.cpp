#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/coop/OnlineTagMgr.h"

auto Online::OnlineTagMgr::StatisticsTag() -> void { NOT_BUILT("StatisticsTag"); }
