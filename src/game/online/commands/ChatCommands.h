#pragma once
#include "game/online/commands/Command.h"
#include <string_view>

// The texts and emojis that players send during a fight. The room server relays them to everyone, the sender included.
namespace Online {
struct MessageSendFightMsg {
    static constexpr int MaxCharacters = 100; // the server cuts longer texts

    static void SendToServer(std::string_view text);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

struct MessageSendFightEmoji {
    static constexpr int EmojiCount = 15; // the server drops other ids than those below it

    static void SendToServer(int emojiId);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

struct MessageNotifyFightMsg {
    static void SendToClient(RoomPlayer& player, std::string_view text, std::uint8_t senderIndex);
    static bool Process(RoomPlayer& player, MemReader& reader);
};

struct MessageNotifyFightEmoji {
    static void SendToClient(RoomPlayer& player, int emojiId, std::uint8_t senderIndex);
    static bool Process(RoomPlayer& player, MemReader& reader);
};
} // namespace Online
