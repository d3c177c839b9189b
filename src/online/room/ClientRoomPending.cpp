/*
 * Holds placeholder bodies for ClientRoom that pass their name to NOT_BUILT, beside a constructor
 * that does real work.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/room/ClientRoom.h"

// Sets only isLocal, which is const and so fixed for the room's life; isOpen keeps its default of
// false.
Online::ClientRoom::ClientRoom(bool l) : isLocal(l) {}

auto Online::ClientRoom::Begin() -> void { NOT_BUILT("Begin"); }

auto Online::ClientRoom::End() -> void { NOT_BUILT("End"); }

auto Online::ClientRoom::FixedUpdate(float) -> void { NOT_BUILT("FixedUpdate"); }

auto Online::ClientRoom::SendMsg(std::span<const unsigned char>) -> void { NOT_BUILT("SendMsg"); }

auto Online::ClientRoom::Reconnect() -> void { NOT_BUILT("Reconnect"); }

auto Online::ClientRoom::InitSocket() -> void { NOT_BUILT("InitSocket"); }
