/*
 * Holds the not-built bodies for casting skills, reloading and correcting monsters. They hand
 * their names to NOT_BUILT, and the Process handlers then return false without reading their
 * message.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/commands/SkillCommands.h"

auto Online::MessageCastSkill::SendToServer(const Online::SkillCastRequest&, Online::RoomPlayer&) -> void {
    NOT_BUILT("SendToServer");
}

auto Online::MessageCastSkill::CastSkill(Online::RoomPlayer&, const Online::SkillCastRequest&) -> void {
    NOT_BUILT("CastSkill");
}

auto Online::MessageCastSkill::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

auto Online::MessageNotifyCastSkill::SendToVisiblePlayer(const Online::RoomPlayer&, const Online::SkillCastRequest&,
                                                         Engine::Vec3) -> void {
    NOT_BUILT("SendToVisiblePlayer");
}

// Two players are passed, and only the first is non-const. Given two non-const players, the
// compiler would not notice a swap.
auto Online::MessageNotifyCastSkill::SendToClient(Online::RoomPlayer&, const Online::RoomPlayer&,
                                                  const Online::SkillCastRequest&, Engine::Vec3) -> void {
    NOT_BUILT("SendToClient");
}

auto Online::MessageNotifyCastSkill::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

// The body that SkillCommands.cpp writes is a float followed by an int.
auto Online::MessageNotifyReload::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}

// Three ints stand side by side, so their order rests on the caller alone.
auto Online::MessageNotifyFixAI::SendToAllPlayer(int, int, int, Engine::Vec3, Engine::Rotation) -> void {
    NOT_BUILT("SendToAllPlayer");
}

auto Online::MessageNotifyFixAI::SendToClient(Online::RoomPlayer&, int, int, int, Engine::Vec3, Engine::Rotation)
    -> void {
    NOT_BUILT("SendToClient");
}

auto Online::MessageNotifyFixAI::Process(Online::RoomPlayer&, Online::MemReader&) -> bool {
    NOT_BUILT("Process");
    return {};
}
