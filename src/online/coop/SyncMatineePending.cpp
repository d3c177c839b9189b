#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/coop/SyncMatinee.h"

auto Online::SyncMatinee::OnSkip(int) -> void { NOT_BUILT("OnSkip"); }
