#pragma once
#include <cstdint>

namespace gsproto {
struct LoginRsp;
struct PlayerNtf;
struct PhoneMsgNtf;
struct ItemNtf;
struct TimeRsp;
} // namespace gsproto

namespace Game {
// The way from the account to the game server, and back to it after a lost connection.
class Login {
  public:
    static void OnServerLost();
    // Leaves the game through the channel's SDK.
    static void NRVQuitGame();
    // Connects and logs in again; only while the reconnect box is shown, unless told otherwise.
    static void OnGameServerReconnet(bool ignoreMessageBox);

    // Handlers of messages.
    static void PlayerLogineRsp(std::uint16_t code, const gsproto::LoginRsp& message);
    static void PlayerLogined(std::uint16_t code, const gsproto::PlayerNtf& message);
    static void PlayerPhoneMsg(std::uint16_t code, const gsproto::PhoneMsgNtf& message);
    static void PlayerLogout(std::uint16_t code, const gsproto::LoginRsp& message);
    static void ItemNtfMsg(std::uint16_t code, const gsproto::ItemNtf& message);
    static void ServerUpdateTime(std::uint16_t code, const gsproto::TimeRsp& message);
};
} // namespace Game
