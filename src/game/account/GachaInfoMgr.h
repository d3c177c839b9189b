#pragma once
#include "engine/reflect/Describe.h"
#include "game/config/records/Items.h"
#include <array>
#include <map>
#include <memory>
#include <vector>

namespace gsproto {
struct GachaInfo;
struct GachaUpdateNtf;
struct PhoneMsgNtf;
} // namespace gsproto

namespace Game {
struct GachaInfo;

// The player's latest draws, as the game server reports them.
class GachaInfoMgr {
  public:
    static constexpr int MAX_GACHA_ITEM = 10; // of a draw, the items that are kept

    using Draw = std::shared_ptr<GachaInfo>;
    using Draws = std::map<std::uint64_t, Draw>; // by their time

    static GachaInfoMgr& Instance();

    // Replaces the history.
    void GachaInfoData(const gsproto::PhoneMsgNtf& data);
    // Adds a draw of cards (1) or weapons (2), unless there is one of that time. The oldest makes room.
    void AddGachaInfoData(const gsproto::GachaInfo& data, std::uint32_t uType);

    // Handler of a message. One with an error code is ignored.
    static void GachaDataUpdateNtf(std::uint16_t uCode, const gsproto::GachaUpdateNtf& data);

    // These replace the list's content by the draws, the newest first.
    static void GetGachaCardList(std::vector<Engine::Value>& infos);
    static void GetGachaWeaponList(std::vector<Engine::Value>& infos);
    static void GetGachaItemList(int nType, std::vector<Engine::Value>& infos); // 1 cards, else weapons

    Draws cardList;
    Draws weaponList;

    DESCRIBE_CLASS(GachaInfoMgr, ()) {
        MEMBERS(GachaInfoMgr, MAX_GACHA_ITEM, cardList, weaponList, GachaInfoData, AddGachaInfoData, GachaDataUpdateNtf,
                GetGachaCardList, GetGachaWeaponList, GetGachaItemList)
        d.Property("Instance", &GachaInfoMgr::Instance);
    }
};

// One draw.
struct GachaInfo {
    std::uint64_t GachaTime = 0;
    std::uint32_t GachaId = 0;
    std::uint32_t MoneyType = 0;
    std::uint32_t MoneyValue = 0;
    int ItemCount = 0; // of the draw, not of `GachaItem`
    std::array<std::shared_ptr<GDPLItem>, GachaInfoMgr::MAX_GACHA_ITEM> GachaItem;
    std::uint32_t Hedgepos = 0;

    DESCRIBE(GachaInfo, (), GachaTime, GachaId, MoneyType, MoneyValue, ItemCount, GachaItem, Hedgepos)
};
} // namespace Game
