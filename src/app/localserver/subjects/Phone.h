#pragma once
#include "app/localserver/LocalPlayer.h"
#include "protocol/gsproto/Social.h"

namespace Game {
// What the player's phone shows: the girls' letters, and the history of draws.
gsproto::PhoneMsgNtf& PhoneOf(LocalPlayer& player);

// A girl writes to the player, once on each topic. The client has the texts.
void SendLetter(LocalPlayer& player, std::uint32_t girl, std::uint32_t topic);
} // namespace Game
