#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/commands/DropCommands.h"

auto Online::MessageNotifyDropHE::SendToAllPlayer(Engine::Vec3, int) -> void { NOT_BUILT("SendToAllPlayer"); }

auto Online::MessageNotifyPickHE::SendToServer(int) -> void { NOT_BUILT("SendToServer"); }
