#pragma once
#include "features/cafe/frame/NCafeController.h"
#include <cstdint>
#include <string>
#include <vector>

namespace gsproto {
struct AddDecorationThemeRsp;
struct AddFornituresRsp;
struct decorationTheme;
struct DelDecorationThemeRsp;
struct furniture;
struct GetHouseInfoRsp;
struct HouseRandomListRsp;
struct OtherHouseInfoRsp;
struct roomData;
struct UpdateHouseReq;
struct UpdateHouseRsp;
} // namespace gsproto

namespace Game {
// What the cafe asks the game server, and what it does with the answers. Each change of a house is told to the scripts
// by the event OnNotifyHouseDataChange, with its kind.
class NCafeNetController : public NCafeController {
  public:
    // Kinds of changes.
    static constexpr int HouseLoaded = 1;
    static constexpr int FurnitureAdded = 2;
    static constexpr int ThemeAdded = 3;
    static constexpr int ThemeDeleted = 5;
    static constexpr int HouseSaved = 6;
    static constexpr int ThemesSaved = 7;

    using Furnitures = std::vector<std::shared_ptr<gsproto::furniture>>;

    static std::uint64_t LastReqRandomListTime() { return lastReqRandomListTime; } // server time

    // After each login: sends the saves again that nobody has answered, and asks for the own house unless it is shown.
    static void OnLogin(std::uint64_t roleId);

    static void ReqHouseInfo(std::uint64_t roleId);
    static void ReqOtherHouseInfo(std::uint64_t roleId);
    static void ReqAddFornitures(std::uint64_t roleId, const std::vector<std::uint32_t>& templateIds);
    // The server knows a bought theme's poses and furniture; without a name nothing is sent.
    static void ReqBuyTheme(std::uint64_t roleId, std::uint32_t templateId, const std::string& name,
                            const std::vector<std::string>& poses, const std::vector<std::uint32_t>& fornituresIds);
    static void ReqDelTheme(std::uint64_t roleId, std::uint32_t themeId);
    static void ReqUpdateHouse(std::uint64_t roleId); // sends the last save's content again
    static void ReqUpdateHouse(const std::shared_ptr<gsproto::roomData>& room, const Furnitures& furnitures);
    static void ReqUpdateItems(const Furnitures& furnitures);
    static void ReqAddTheme(const std::shared_ptr<gsproto::decorationTheme>& newTheme);
    static void ReqChangeTheme(const std::shared_ptr<gsproto::decorationTheme>& theme);
    static void ReqHouseRandomList();

    // Handlers of messages.
    static void RsqHouseInfos(std::uint16_t code, const gsproto::GetHouseInfoRsp& message);
    static void OnOtherHouseInfoRsp(std::uint16_t code, const gsproto::OtherHouseInfoRsp& message);
    static void RspOnAddFornitures(std::uint16_t code, const gsproto::AddFornituresRsp& message);
    static void RspOnAddDecorationTheme(std::uint16_t code, const gsproto::AddDecorationThemeRsp& message);
    static void RspOnDelDecorationTheme(std::uint16_t code, const gsproto::DelDecorationThemeRsp& message);
    static void RspOnUpdateHouse(std::uint16_t code, const gsproto::UpdateHouseRsp& message);
    static void OnHouseRandomListRsp(std::uint16_t code, const gsproto::HouseRandomListRsp& message);

    DESCRIBE_CLASS(NCafeNetController, (NCafeController)); // in the source

  private:
    using Save = std::shared_ptr<const gsproto::UpdateHouseReq>;
    static void Send(const Save& save);

    static inline std::uint64_t lastReqRandomListTime = 0;
    static inline Save lastSave;
    static inline std::uint64_t lastRole = 0;      // who logged in last
    static inline std::optional<int> visitAskedOn; // the map from which the player wanted to visit somebody
};
} // namespace Game
