#pragma once
#include "app/localserver/LocalPlayer.h"

namespace Game {
struct MailGift {
    LocalPlayer::Template kind;
    std::uint32_t count = 1;
};

// Puts a mail into the player's box, and tells her if she is online. Its sender, title and text are the texts
// "KEY.sender", "KEY.title" and "KEY.text", which the client looks up in its own language.
void SendMail(LocalPlayer& player, const std::string& key, const std::vector<MailGift>& gifts);
} // namespace Game
