/*
 * Declares the cafe's requests to the server and the handlers of its messages. The requests return
 * nothing, and a handler gets a 16-bit code together with its message. All of them are static, so
 * no object has to exist for a call. The messages are only declared here, so a file that reads
 * their fields must include their definitions itself.
 */
#pragma once
#include <cstdint>

namespace gsproto {
struct GetHouseInfoRsp;
struct AddFornituresRsp;
struct AddDecorationThemeRsp;
struct DelDecorationThemeRsp;
struct UpdateHouseRsp;
struct OtherHouseInfoRsp;
struct HouseRandomListRsp;
} // namespace gsproto

namespace Game {
// What the cafe and the rooms say to the server.
class NCafeNetController {
  public:
    static void ReqHouseInfo(std::uint64_t roleId);
    static void ReqHouseRandomList();

    // Handlers of messages.
    static void RsqHouseInfos(std::uint16_t code, const gsproto::GetHouseInfoRsp& message);
    static void RspOnAddFornitures(std::uint16_t code, const gsproto::AddFornituresRsp& message);
    static void RspOnAddDecorationTheme(std::uint16_t code, const gsproto::AddDecorationThemeRsp& message);
    static void RspOnDelDecorationTheme(std::uint16_t code, const gsproto::DelDecorationThemeRsp& message);
    static void RspOnUpdateHouse(std::uint16_t code, const gsproto::UpdateHouseRsp& message);
    static void OnOtherHouseInfoRsp(std::uint16_t code, const gsproto::OtherHouseInfoRsp& message);
    static void OnHouseRandomListRsp(std::uint16_t code, const gsproto::HouseRandomListRsp& message);
};
} // namespace Game
