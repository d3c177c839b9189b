#pragma once
#include "engine/Object.h"

class SchoolPlayerController;

// In a team fight each player has one girl, the leader of her squad.
namespace Online {
class RoomPlayer;

// Returns null while her squad has no leader.
Engine::Ref<SchoolPlayerController> LeaderOf(const RoomPlayer& player);

// On the room server: makes every client cast a skill for the girl, in the next frame and only if she still exists.
void ReplayCastOnClients(const Engine::Ref<SchoolPlayerController>& girl, int skillId, int level);
} // namespace Online
