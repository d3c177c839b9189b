/*
 * Defines the requests for houses and the handlers of the server's messages about them, each a
 * single NOT_BUILT with a text on its task. No body reads a code or a message, so those parameters
 * have no names, and the forward declarations in the header are enough to compile this.
 */
#include "features/cafe/NCafeNetController.h"
#include "engine/NotBuilt.h"

namespace Game {
void NCafeNetController::ReqHouseInfo(std::uint64_t) { NOT_BUILT("asks for a player's house"); }

void NCafeNetController::ReqHouseRandomList() { NOT_BUILT("asks for houses to visit"); }

void NCafeNetController::RsqHouseInfos(std::uint16_t, const gsproto::GetHouseInfoRsp&) {
    NOT_BUILT("takes the player's house over");
}

void NCafeNetController::RspOnAddFornitures(std::uint16_t, const gsproto::AddFornituresRsp&) {
    NOT_BUILT("adds bought furniture");
}

void NCafeNetController::RspOnAddDecorationTheme(std::uint16_t, const gsproto::AddDecorationThemeRsp&) {
    NOT_BUILT("adds a theme");
}

void NCafeNetController::RspOnDelDecorationTheme(std::uint16_t, const gsproto::DelDecorationThemeRsp&) {
    NOT_BUILT("removes a theme");
}

void NCafeNetController::RspOnUpdateHouse(std::uint16_t, const gsproto::UpdateHouseRsp&) {
    NOT_BUILT("ends the saving of the house");
}

void NCafeNetController::OnOtherHouseInfoRsp(std::uint16_t, const gsproto::OtherHouseInfoRsp&) {
    NOT_BUILT("opens another player's house");
}

void NCafeNetController::OnHouseRandomListRsp(std::uint16_t, const gsproto::HouseRandomListRsp&) {
    NOT_BUILT("takes the houses to visit over");
}
} // namespace Game
