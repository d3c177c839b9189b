/*
 * Carries fight chat from a player to the room server and from there to all players. The Send
 * handlers run on the server, which limits the rate and checks or cuts the content before it
 * relays it with the sender's index; the Notify handlers run on the clients and pass it to the
 * fight's UI. Texts and emojis share one limit per player.
 */
#include "game/online/commands/ChatCommands.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/hud/modes/UI_FightPvp.h"
#include "game/online/commands/Sending.h"
#include "game/online/room/RoomPlayer.h"

namespace Online {
using Game::UI_FightPvp;

namespace {
// Each text or emoji counts as half a second of talk, so a player may send five at once and then two a second.
constexpr float MaxBacklogSeconds = 2.25f;
constexpr float MessageSeconds = 0.5f;

// Counts a message of the player. Returns false if she has sent too many.
bool TryTakeTurn(RoomPlayer& player) {
    // Five messages at one moment find backlogs of 0, 0.5, 1, 1.5 and 2 seconds and pass; the
    // sixth finds 2.5 and fails. A refused message adds nothing, so trying again does not lengthen
    // the wait.
    const float now = Engine::Time::Real();
    const float backlog = std::max(player.chatBusyUntil - now, 0.0f);
    if (backlog > MaxBacklogSeconds) return false;

    player.chatBusyUntil = now + backlog + MessageSeconds;
    return true;
}
} // namespace

void MessageSendFightMsg::SendToServer(std::string_view text) { Sending::ToServer(Command::SendFightMsg, text); }

bool MessageSendFightMsg::Process(RoomPlayer& player, MemReader& reader) {
    // A text over the limit is dropped silently; true keeps the rest of the frame alive.
    if (!TryTakeTurn(player)) return true;

    const std::string text = Engine::Text::Cut(reader.ReadString(), 0, MaxCharacters);
    Sending::ToAll<MessageNotifyFightMsg>(text, player.index);
    return true;
}

void MessageSendFightEmoji::SendToServer(int emojiId) { Sending::ToServer(Command::SendFightEmoji, emojiId); }

bool MessageSendFightEmoji::Process(RoomPlayer& player, MemReader& reader) {
    const int emojiId = reader.ReadInt();
    // The turn is taken last, so an invalid id costs the player none.
    if (emojiId >= 0 && emojiId < EmojiCount && TryTakeTurn(player))
        Sending::ToAll<MessageNotifyFightEmoji>(emojiId, player.index);
    return true;
}

void MessageNotifyFightMsg::SendToClient(RoomPlayer& player, std::string_view text, std::uint8_t senderIndex) {
    Sending::ToClient(player, Command::NotifyFightMsg, text, senderIndex);
}

bool MessageNotifyFightMsg::Process(RoomPlayer&, MemReader& reader) {
    const std::string text = reader.ReadString();
    const int senderIndex = reader.ReadByte();
    // Without the UI the message is dropped, but its fields have been read by then.
    if (UI_FightPvp::Ins) UI_FightPvp::Ins->GetMsg(senderIndex, text);
    return true;
}

void MessageNotifyFightEmoji::SendToClient(RoomPlayer& player, int emojiId, std::uint8_t senderIndex) {
    Sending::ToClient(player, Command::NotifyFightEmoji, emojiId, senderIndex);
}

bool MessageNotifyFightEmoji::Process(RoomPlayer&, MemReader& reader) {
    const int emojiId = reader.ReadInt();
    const int senderIndex = reader.ReadByte();
    if (UI_FightPvp::Ins) UI_FightPvp::Ins->GetEmoji(senderIndex, emojiId);
    return true;
}
} // namespace Online
