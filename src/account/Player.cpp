/*
 * Defines the player's task values, the girl lookups and the handlers for the server's messages
 * about the account. MainGirlId is the one function with a result of its own, read from the
 * device's settings. The others consist of a NOT_BUILT note, so they neither read their arguments
 * nor touch the fields of the player.
 */
#include "account/Player.h"
#include "engine/NotBuilt.h"
#include "engine/io/Settings.h"

namespace Game {
// The note stands where a value is returned, so what NOT_BUILT yields must convert to the return
// type: an unsigned number here, an int in GetTaskValue.
std::uint32_t Player::GetTask(std::uint32_t, std::uint32_t) const { return NOT_BUILT("reads a task value"); }

void Player::SetTask(std::uint32_t, std::uint32_t, std::uint32_t) { NOT_BUILT("stores and sends a task value"); }

void Player::OnReciveChatMessageRsp(std::uint16_t, const gsproto::ChattingRsp&) {
    NOT_BUILT("accepts the answer to a chat message");
}

void Player::OnReciveChatMessage(std::uint16_t, const gsproto::NoticeChattingMsg&) {
    NOT_BUILT("shows a chat message");
}

void Player::OnCallClient(std::uint16_t, const gsproto::NtfS2CCall&) { NOT_BUILT("runs a command of the scripts"); }

void Player::OnTaskValueSyncRsp(std::uint16_t, const gsproto::TaskValueSyncRsp&) {
    NOT_BUILT("takes task values over");
}

void Player::OnTaskValueChangedRsp(std::uint16_t, const gsproto::TaskValueChangeRsp&) {
    NOT_BUILT("changes task values");
}

void Player::OnPlayerDataChange(std::uint16_t, const gsproto::PlayerDataNtf&) {
    NOT_BUILT("changes the player's values");
}

void Player::OnGirlUpdate(std::uint16_t, const gsproto::GirlDataNtf&) { NOT_BUILT("adds or changes a girl"); }

void Player::OnMoneyChange(std::uint16_t, const gsproto::MoneyUpdateNtf&) { NOT_BUILT("changes an amount of money"); }

void Player::OnChapterChange(std::uint16_t, const gsproto::ChapterUpdateNtf&) {
    NOT_BUILT("changes the stars of levels");
}

void Player::OnZareListSyncRsp(std::uint16_t, const gsproto::ZareList&) {
    NOT_BUILT("takes entries of the archive over");
}

void Player::OnZareDataSyncRsp(std::uint16_t, const gsproto::ZareData&) { NOT_BUILT("adds an entry to the archive"); }

void Player::OnZareListCleanRsp(std::uint16_t, const gsproto::ZareListClean&) { NOT_BUILT("empties the archive"); }

// Static and independent of `me`, so it can be asked before the login, when there is no player
// yet.
int Player::MainGirlId() {
    constexpr int defaultGirl = 7;
    // The 7 goes along as the fallback for a device that has no "MainGirlId" stored. The key must
    // stay as it is, or choices already stored under it are no longer found.
    return Engine::Settings::GetInt("MainGirlId", defaultGirl);
}

int Player::GetGirlModelId(int) const { return NOT_BUILT("finds the model that a girl wears"); }

int Player::GetTaskValue(int, int) const { return NOT_BUILT("reads a task value as a signed number"); }

void Player::SetTaskValue(int, int, int) { NOT_BUILT("stores a signed number as a task value"); }
} // namespace Game
