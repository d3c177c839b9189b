#pragma once
#include "engine/routine/Callback.h"
#include "features/cafe/data/NCafeHouseInfo.h"
#include "features/cafe/frame/NCafeController.h"
#include "game/config/records/Cafe.h"
#include <unordered_set>

namespace gsproto {
struct CafePb;
struct CafePet;
struct decorationTheme;
struct furniture;
struct GetHouseInfoRsp;
struct OtherHouseInfoRsp;
struct roomData;
struct UpdateHouseReq;
struct VisitedData;
} // namespace gsproto

namespace Game {
struct NCafePetInfo;

// The cafe's data: the player's own house, and the one that he visits. Nearly all methods work on the shown one.
class NCafeDataController : public NCafeController {
  public:
    template <class T>
    using Func = Engine::Callback<void(T)>;
    using Guid = std::uint32_t;
    using Item = std::shared_ptr<NCafeItem>;
    using ItemList = std::vector<Item>;
    using Theme = std::shared_ptr<NCafeTheme>;
    using Area = std::shared_ptr<NCafeArea>;
    using Guest = std::shared_ptr<NCafeGuestData>;
    using Seat = std::shared_ptr<NCafeGuestSeat>;
    using Coffee = std::shared_ptr<NCoffeeItem>;
    using Types = std::vector<int>;

    static constexpr Guid startGUID = 0xFFFFFFFF;

    NCafeDataController();
    void OnInit() override;
    void OnDestroy() override;
    void OnLeave() override;
    void OnLateUpdate() override;

    // Forgets all that belongs to the last account.
    void ForgetRole();

    // Which house is shown.
    static std::uint64_t RoleId(); // the player's own; 0 without a login
    std::uint64_t CafeRoleId();    // the owner of the shown house

    void SetCafeRoleId(std::uint64_t value) { cafeRoleId = value; }

    bool IsInSelfCafe() { return CafeRoleId() == RoleId(); }

    NCafeHouseInfo& HouseInfo();

    // The house of that owner, or null if it is neither the player's own nor the visited one.
    NCafeHouseInfo* HouseOf(std::uint64_t roleId);

    auto& Items() { return HouseInfo().dicItems; }

    auto& Themes() { return HouseInfo().dicThemes; }

    auto& Areas() { return HouseInfo().dicAreas; }

    auto& CoffeeItems() { return HouseInfo().coffeeItems; }

    auto& CustomerQueue() { return HouseInfo().guestQueue; }

    auto& Seats() { return HouseInfo().seats; }

    auto& GuestWeight() { return HouseInfo().guestWeight; }

    Guid AllocGUID(); // counts down; the server's guids count up
    void ClearPlayerHouseInfo();
    void ClearOtherHouseInfo();
    // The built-in pieces, whose guids are their template ids.
    void InitFixedData(bool isSelf);
    void InitDefaultData(bool isSelf);

    // Furniture, themes and rooms. A look-up without a result returns null.
    Item GetItem(Guid guid);
    void AddItem(const Item& item);
    void RemoveItem(Guid guid);
    Theme GetTheme(Guid guid);
    void RemoveTheme(Guid guid);
    int TotalThemeCount();
    std::vector<Theme> GetThemes(NCafeAreaType area);
    static Theme EmptyTheme(); // stands for no theme
    Area GetArea(NCafeAreaType type);
    int AreaItemCount(NCafeAreaType type);
    ItemList GetAreaItems(NCafeAreaType type);
    // Puts a piece onto another one; with parent 0, into the store.
    void Place2Area(const Item& item, Guid parent, NCafeAreaType area);
    // Gives the pieces of a room back the places that these copies have.
    void ResetAreaItems(NCafeAreaType type, const ItemList& items);

    // "Custom" are the pieces that the player has acquired.
    ItemList GetItems(const Types& types, NCafeAreaType area); // that may stand in the area
    ItemList GetItemsByType(const Types& types);
    ItemList GetItemsByType(int type);
    ItemList GetPlacedItems(const Types& types, NCafeAreaType area);
    ItemList GetPlacedItemsJustCustom(const Types& types, NCafeAreaType area);
    ItemList GetItemsJustCustom(const Types& types, NCafeAreaType area); // what the area's list of furniture offers
    ItemList GetItemsCustomOrDefault(const Types& types, NCafeAreaType area);
    void GetAllItems(ItemList& ret); // all placed custom ones
    void GetAllItemsWithRestCheck(ItemList& ret);
    ItemList GetItemByTemplate(std::uint32_t templateid, bool onlyOne);
    bool IsHaveNewItem(const Types& types, NCafeAreaType area);
    int GetCustomItemCount();
    // The x best custom pieces: by score, then by template id.
    ItemList GetTopxItemsByType(int type, int x);
    ItemList GetTopxItemsByTypes(const Types& types, int x);
    Item GetOutDoorItem(); // the scene outside

    int GetAreaScore(NCafeAreaType type);
    int GetScore();

    // Customers (NCafeDataControllerGuests.cpp). The server decides about them; scripts hand them over.
    void ClearGuestQueue();
    void AddGuest2Queue(std::uint32_t id, Guid guid, std::uint64_t start);
    int GuestQueueCount();
    void ForeachGuestQueue(const Func<Guest>& func);

    Seat GetGuestSeat(Guid guid);
    // Seats a customer, or empties the seat with customer 0. A new seat needs furniture that stands in the cafe.
    void UpdateSeatGuest(Guid guid, Guid customer, std::uint32_t type, std::uint32_t coffee, std::uint64_t start,
                         std::uint64_t coffeeTime);
    void DeleteSeat(Guid guid);
    void ForeachSeat(const Func<Seat>& func);
    int GetSeatCount();
    int GetEmptySeatCount();
    int CalcAreaSeatCount(); // the places that the cafe's furniture offers, reachable or not

    void ClearGuestWight();
    void AddGuestWight(int id, float weight);
    void ForeachGuestWeight(const Engine::Callback<void(int, float)>& func);
    float GetGuestWeight(int id); // -1 for none

    void ClearCoffeeItems();
    void AddCoffeeItems(std::uint32_t coffeetype, std::uint32_t count, int time);
    void GetAllCoffeeItems(std::vector<Coffee>& coffee);
    int GetCoffeeCount();
    Coffee GetCoffee(std::uint32_t id);
    void ForeachCoffeeItem(const Func<Coffee>& func);

    // Level, visits, pets and the girls' rooms (NCafeDataControllerSocial.cpp).
    int CafeLevel();
    void SetCafeLevel(int value); // of a visited cafe; a rise is told to the scripts
    bool IsRestOpen();
    bool IsDormOpen();
    bool IsShopOpen();
    bool IsGirlMissionOpen();
    bool IsRandomMissionOpen();

    void SetCafeComfort(int valuecomfort);

    int GetCafeComfort() const { return comfort; }

    std::uint32_t EntrustTime() { return HouseInfo().EntrustTime; }

    void SetEntrustTime(std::uint32_t value) { HouseInfo().EntrustTime = value; }

    std::uint32_t GetEntrustNum() const { return playerHouseInfo->EntrustNum; }

    auto& GetEntrustLogs() { return playerHouseInfo->EntrustLogList; }

    std::shared_ptr<NCafePlayerHouseInfo::NCafeEntrustTask> GetEntrustTask(std::uint64_t roleId);
    void AddEntrustTask(std::uint32_t missionId, std::uint32_t startTime); // in the shown cafe
    void CompleteEntrustTask(std::uint32_t missionId);

    using Visit = std::shared_ptr<NCafePlayerHouseInfo::NCafeVisitedInfo>;

    auto& GetVisitedInfos() { return playerHouseInfo->VisitedList; }

    std::vector<Visit> GetVisitedInfoList();
    Visit GetVisitedInfo(std::uint64_t roleId);
    void AddRandomList(const std::vector<std::uint64_t>& list);

    auto& GetRandomList() { return playerHouseInfo->RandomVisitList; }

    const std::string& GetCafeRoleName() const { return otherHouseInfo->CafeRoleName; }

    void OnUpdatePet(const std::shared_ptr<gsproto::CafePet>& pet);
    void OnUpdatePetInfo(const std::shared_ptr<NCafePetInfo>& info);

    void ClearAreaGirl(NCafeAreaType type);
    // Moves a girl to a room. The model counts only if she was in none.
    void UpdateAreaGirl(NCafeAreaType type, int id, std::uint32_t modelId);
    bool IsGirlInArea(NCafeAreaType type, int id);
    int AreaGirlCount(NCafeAreaType type);
    void ForeachAreaGirl(NCafeAreaType type, const Func<int>& func);
    NCafeAreaType GetGirlinWhichArea(int Girlid);

    // Loading and saving (NCafeDataControllerSync.cpp).
    void UpdatePlayerHouseInfo(const gsproto::GetHouseInfoRsp& rsp);
    void UpdateOtherHouseInfo(const gsproto::OtherHouseInfoRsp& rsp);
    void OnUpdateItem(const std::shared_ptr<gsproto::furniture>& data);
    void OnUpdateRoom(const std::shared_ptr<gsproto::roomData>& data);
    void OnUpdateTheme(const std::shared_ptr<gsproto::decorationTheme>& data);
    // The same for a house that need not be the shown one.
    void UpdateItems(NCafeHouseInfo& house, const std::vector<std::shared_ptr<gsproto::furniture>>& list);
    void UpdateTheme(NCafeHouseInfo& house, const std::shared_ptr<gsproto::decorationTheme>& data);

    void ReqSaveArea(NCafeAreaType type); // all changed pieces of the house, with the record of one room
    void ReqSaveItems(const std::vector<Guid>& guids);
    void ReqAddTheme(Guid guid, NCafeAreaType type, const std::string& name);
    void ReqDelTheme(Guid guid);
    // Takes over what the server has stored of a request.
    void ConfirmSave(const gsproto::UpdateHouseReq& saved);

    std::uint64_t ReqCustomerTime = 0; // server time from which the customers' queue counts
    int VisitType = 0;                 // for scripts
    int Hot = 0;                       // popularity
    std::uint64_t cafeRoleId = 0;      // 0: not yet known

    DESCRIBE_CLASS(NCafeDataController, (NCafeController)); // in the source

  private:
    using House = NCafeHouseInfo;

    Guid AllocGUID(const House& house);
    void AddBuiltIn(House& house, std::uint32_t id, bool isInRoom);
    template <class Test>
    ItemList Select(Test test);
    static ItemList Best(ItemList items, int x);
    bool IsFeatureOpen(int NCafeLevel::*column);
    using TemplateIds = std::unordered_set<std::uint32_t>;
    void UpdateItem(House& house, const gsproto::furniture& data, TemplateIds& held);
    void AddCompanions(House& house, const NCafeItem& item, TemplateIds& held);
    static void RecoverDefaultItem(House& house, const NCafeItem& item);
    std::vector<std::shared_ptr<gsproto::furniture>>
    WithoutEdited(std::vector<std::shared_ptr<gsproto::furniture>> list);
    void ApplyVisits(const gsproto::VisitedData& visits);
    void ApplyCafe(const gsproto::CafePb& cafe);
    static std::shared_ptr<gsproto::furniture> RecordOf(const NCafeItem& item);

    int cafeLevel = 0;
    std::shared_ptr<NCafePlayerHouseInfo> playerHouseInfo;
    std::shared_ptr<NCafeOtherHouseInfo> otherHouseInfo;
    std::uint64_t lastReqCustomerTime = 1; // when the next customers may be asked for
    Guid MyGUID = startGUID;
    Guid OtherGUID = startGUID;
    int comfort = 0;
};
} // namespace Game
