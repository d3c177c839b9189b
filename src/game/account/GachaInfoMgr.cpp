/*
 * Keeps two short histories of draws, cards and weapons, each a map ordered by the time of the
 * draw. A full report replaces both, and a single update adds to one; both ways go through
 * AddGachaInfoData, which drops repeats and limits the size. The getters copy a history into a
 * caller's list in reverse order of the map.
 */
#include "game/account/GachaInfoMgr.h"
#include "engine/reflect/Register.h"
#include "protocol/gsproto/Girls.h"
#include "protocol/gsproto/Social.h"

REGISTER(Game::GachaInfoMgr, Game::GachaInfo)

namespace Game {
namespace {
constexpr std::uint32_t CardDraw = 1;
constexpr std::uint32_t WeaponDraw = 2;
constexpr std::size_t MaxDraws = 20; // of each kind

GachaInfoMgr::Draw ReadDraw(const gsproto::GachaInfo& data) {
    const auto draw = std::make_shared<GachaInfo>();
    draw->GachaTime = data.gachatime();
    draw->GachaId = data.gachaid();
    draw->MoneyType = data.moneytype();
    draw->MoneyValue = data.moneynum();
    draw->ItemCount = data.gachaitem_size();
    draw->Hedgepos = data.hedgepos();

    auto slot = draw->GachaItem.begin();
    // ItemCount keeps the number reported, but the array has a fixed size: of 12 items the first
    // 10 are read.
    const int read = std::min(draw->ItemCount, GachaInfoMgr::MAX_GACHA_ITEM);
    for (int i = 0; i < read; ++i) {
        const auto& item = data.gachaitem(static_cast<std::size_t>(i));
        // An item that is null or has genre 0 is skipped without a gap, since `slot` moves on only
        // when something is stored. The unused slots at the end stay null.
        if (item && item->genre() != 0)
            *slot++ = std::make_shared<GDPLItem>(item->genre(), item->detail(), item->particular(), item->level());
    }
    return draw;
}

void ListNewestFirst(const GachaInfoMgr::Draws& draws, std::vector<Engine::Value>& infos) {
    infos.clear();
    for (auto draw = draws.rbegin(); draw != draws.rend(); ++draw) infos.emplace_back(draw->second);
}
} // namespace

GachaInfoMgr& GachaInfoMgr::Instance() {
    static GachaInfoMgr instance;
    return instance;
}

void GachaInfoMgr::GachaInfoData(const gsproto::PhoneMsgNtf& data) {
    cardList.clear();
    for (const auto& draw : data.cardgacha())
        if (draw) AddGachaInfoData(*draw, CardDraw);
    weaponList.clear();
    for (const auto& draw : data.weapongacha())
        if (draw) AddGachaInfoData(*draw, WeaponDraw);
}

void GachaInfoMgr::AddGachaInfoData(const gsproto::GachaInfo& data, std::uint32_t uType) {
    if (uType != CardDraw && uType != WeaponDraw) return;

    Draws& draws = uType == CardDraw ? cardList : weaponList;
    if (draws.contains(data.gachatime())) return;
    draws[data.gachatime()] = ReadDraw(data);
    // The map's first entry has the lowest time. A draw older than a full history is therefore
    // added and removed again at once.
    if (draws.size() > MaxDraws) draws.erase(draws.begin());
}

void GachaInfoMgr::GachaDataUpdateNtf(std::uint16_t uCode, const gsproto::GachaUpdateNtf& data) {
    // A type other than 1 or 2 gets this far, but AddGachaInfoData ignores it.
    if (uCode == 0 && data.gachainfo()) Instance().AddGachaInfoData(*data.gachainfo(), data.gachatype());
}

void GachaInfoMgr::GetGachaCardList(std::vector<Engine::Value>& infos) { ListNewestFirst(Instance().cardList, infos); }

void GachaInfoMgr::GetGachaWeaponList(std::vector<Engine::Value>& infos) {
    ListNewestFirst(Instance().weaponList, infos);
}

void GachaInfoMgr::GetGachaItemList(int nType, std::vector<Engine::Value>& infos) {
    if (nType == static_cast<int>(CardDraw))
        GetGachaCardList(infos);
    else
        GetGachaWeaponList(infos);
}
} // namespace Game
