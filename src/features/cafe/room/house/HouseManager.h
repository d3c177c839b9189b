#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace gsproto {
struct AddDecorationThemeReq;
struct AddDecorationThemeRsp;
struct AddFornituresReq;
struct AddFornituresRsp;
struct decorationTheme;
struct DelDecorationThemeRsp;
struct furniture;
struct GetHouseInfoRsp;
struct HouseCache;
struct roomData;
struct UpdateHouseReq;
struct UpdateHouseRsp;
} // namespace gsproto

namespace Game {
// The houses that the girls' rooms know, by role, and the requests about them. The scripts listen for the answers and
// hand over what is about rooms; the cafe, which shares the house, hears them by itself.
class HouseManager {
  public:
    // What changed, with the event OnNotifyHouseDataChange.
    static constexpr int HouseReceived = 1, FurnitureAdded = 2, ThemeAdded = 3, ThemeDeleted = 5, HouseSaved = 6;

    using Ids = std::vector<std::uint32_t>;
    using Furnitures = std::vector<std::shared_ptr<gsproto::furniture>>;
    using RoomPtr = std::shared_ptr<gsproto::roomData>;
    using Rooms = std::vector<RoomPtr>;
    using ThemePtr = std::shared_ptr<gsproto::decorationTheme>;
    using Themes = std::vector<ThemePtr>;

    static HouseManager& Instance();
    static void Forget(); // all houses, when the player logs out

    // The cached records themselves. A role whose house isn't known has none.
    static std::shared_ptr<gsproto::HouseCache> GetHouseInfo(std::uint64_t roleid);
    static Furnitures GetAllFurnitureInfo(std::uint64_t roleid);
    static Rooms GetAllroomInfo(std::uint64_t roleid);
    static Themes GetAllThemeInfo(std::uint64_t roleid);

    // The last request of each kind, which scripts may fill by themselves.
    static std::shared_ptr<gsproto::AddFornituresReq> GetProto_AddFornituresReq();
    static std::shared_ptr<gsproto::AddDecorationThemeReq> GetProto_AddThemeReq();
    static std::shared_ptr<gsproto::UpdateHouseReq> GetProto_UpdateHouseReq();

    static void ClickGetHouseInfoReq(std::uint64_t roleId);
    static void ClickAddFornituresReq(std::uint64_t roleId, const Ids& templateIds);
    // A pose is six numbers with "|" between them. Without a name nothing is sent.
    static void ClickBuyThemeReq(std::uint64_t roleId, std::uint32_t templateThemeId, const std::string& name,
                                 const std::vector<std::string>& poses, const Ids& furnitureIds);
    static void AddThemeReq(const ThemePtr& theme);

    static void ChangeThemeReq(const ThemePtr& theme) { AddThemeReq(theme); }

    static void ClickUpdateHouseReq(std::uint64_t roleId); // with what the last request holds
    static void ClickUpdateHouseReq(const RoomPtr& room, const Furnitures& furnitures);
    static void ClickDelThemeReq(std::uint64_t roleId, std::uint32_t themeId);

    // The answers, with their codes. A refusal is shown to the player, and changes nothing.
    static void OnGetHouseInfoRsp(std::uint16_t code, const gsproto::GetHouseInfoRsp& message);
    static void OnAddFornituresRsp(std::uint16_t code, const gsproto::AddFornituresRsp& message);
    static void OnAddDecorationThemeRsp(std::uint16_t code, const gsproto::AddDecorationThemeRsp& message);
    static void OnDelDecorationThemeRsp(std::uint16_t code, const gsproto::DelDecorationThemeRsp& message);
    static void OnUpdateHouseRsp(std::uint16_t code, const gsproto::UpdateHouseRsp& message);

    DESCRIBE_CLASS(HouseManager, ()); // in the source
};
} // namespace Game
