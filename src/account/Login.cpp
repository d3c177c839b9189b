/*
 * Defines the handlers for logging in, reconnecting and what the server sends around a login. Each
 * body is a NOT_BUILT note that names one step. Parameters are unnamed because nothing reads them,
 * and no connection state is kept here, so the functions don't depend on each other's order.
 */
#include "account/Login.h"
#include "engine/NotBuilt.h"

namespace Game {
void Login::NRVQuitGame() { NOT_BUILT("asks the channel to quit the game"); }

void Login::OnServerLost() { NOT_BUILT("connects again, at most every 10 seconds"); }

void Login::OnGameServerReconnet(bool) { NOT_BUILT("connects and logs in again"); }

void Login::PlayerLogineRsp(std::uint16_t, const gsproto::LoginRsp&) {
    NOT_BUILT("enters the game, or tells why the login was refused");
}

void Login::PlayerLogined(std::uint16_t, const gsproto::PlayerNtf&) {
    NOT_BUILT("fills the player's record and ends the login");
}

void Login::PlayerPhoneMsg(std::uint16_t, const gsproto::PhoneMsgNtf&) {
    NOT_BUILT("hands phone messages, pets and draws on");
}

void Login::PlayerLogout(std::uint16_t, const gsproto::LoginRsp&) { NOT_BUILT("returns to the login and says why"); }

void Login::ItemNtfMsg(std::uint16_t, const gsproto::ItemNtf&) { NOT_BUILT("fills the inventory"); }

void Login::ServerUpdateTime(std::uint16_t, const gsproto::TimeRsp&) { NOT_BUILT("sets the server's clock"); }
} // namespace Game
