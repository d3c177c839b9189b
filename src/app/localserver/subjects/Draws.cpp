// Draws of cards and weapons, and their history.
#include "app/localserver/LocalSubject.h"
#include "app/localserver/subjects/Phone.h"
#include "engine/Error.h"
#include "engine/random/Random.h"
#include "engine/time/Date.h"
#include "game/config/records/Gacha.h"
#include "game/config/tables/CsvFile.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/inventory/ItemRecords.h"
#include "protocol/gsproto/Ids.h"

namespace Game {
using namespace gsproto;

namespace {
// The kind travels unchanged through a draw: it chooses the pool, the item genre and the history,
// and goes out as the notice's type and the draw's id.
constexpr std::uint32_t CardDraws = 1;
constexpr std::uint32_t WeaponDraws = 2;
constexpr std::size_t MaxHistory = 20; // of each kind
constexpr int MaxDrawnAtOnce = 10;
constexpr int Price = 20; // in gold, for each; the client's Draws.lua shows it

// Returns a reference, so that what Draw appends or erases changes the phone's own list. Anything
// but CardDraws counts as weapons, which is why Draw checks the kind first.
auto& HistoryOf(LocalPlayer& player, std::uint32_t kind) {
    PhoneMsgNtf& phone = PhoneOf(player);
    return kind == CardDraws ? phone.cardgacha() : phone.weapongacha();
}

// Picks a row by its weight.
const GachaDataDefCard& PickCard(const std::vector<std::shared_ptr<GachaDataDefCard>>& pool) {
    int total = 0;
    for (const auto& card : pool) total += card->Rate;
    // The draw is lowered by each rate until it falls below 0. With rates 70, 25 and 5, a draw of
    // 80 becomes 10, then -15, so the second row is taken; 69 takes the first, 70 the second. A
    // row with rate 0 is never taken.
    int draw = Engine::Random::Int(0, total);
    for (const auto& card : pool)
        if ((draw -= card->Rate) < 0) return *card;
    throw Engine::Error("The pool is empty.");
}

// Returns the item of a row, such as "1-2-1-1-1" or "1,2,1,1,1", which must be of the pool's genre.
LocalPlayer::Template TemplateOf(const GachaDataDefCard& card, std::uint32_t genre) {
    auto parts = Engine::Text::Split(Engine::Text::Replace(card.GDPLN, ",", "-"), "-");
    // Guarantees that parts 0 to 3 can be read; a short row is filled up with empty ones. A fifth
    // part is ignored, so "1-2-1-1-1" gives 1, 2, 1, 1.
    parts.resize(std::max<std::size_t>(parts.size(), 4));
    const auto part = [&](std::size_t i) { return Engine::Text::Try<std::uint32_t>(parts[i]).value_or(0); };
    const LocalPlayer::Template item{part(0), part(1), part(2), part(3)};
    if (item.genre != genre || !ItemMgr::IsItemExist(item.genre, item.detail, item.particular, item.level))
        throw Engine::Error(Engine::Text::Format("The pool's row {0} names no {1}: \"{2}\".", card.ID,
                                                 genre == ItemGenre::Card ? "card" : "weapon", card.GDPLN));
    return item;
}

// {"type": 1, "count": 10}: cards (1) or weapons (2). The client's scripts are told of the items by "Drawn".
void Draw(LocalPlayer& player, const Engine::Json::Node& json) {
    const auto kind = json["type"].As<std::uint32_t>();
    const int count = json["count"].As<int>();
    if (kind != CardDraws && kind != WeaponDraws) throw Engine::Error("There is no such kind of draw.");
    // The lower bound matters for the price too: a negative count would turn the payment below
    // into a gain.
    if (count < 1 || count > MaxDrawnAtOnce) throw Engine::Error("So many can't be drawn at once.");

    // The pool must outlive the loop below, since PickCard returns a reference to one of its rows.
    const auto pool =
        CsvFile::Load<GachaDataDefCard>(kind == CardDraws ? "Gacha/CardPool.txt" : "Gacha/WeaponPool.txt", 2);
    if (pool.empty()) throw Engine::Error("The pool is empty.");

    // All of them before she pays, since a row may be broken.
    std::vector<std::pair<LocalPlayer::Template, int>> picked; // with the rarity
    for (int i = 0; i < count; ++i) {
        const GachaDataDefCard& card = PickCard(pool);
        picked.emplace_back(TemplateOf(card, kind == CardDraws ? ItemGenre::Card : ItemGenre::Weapon), card.Rarity);
    }
    // A negative amount takes gold: ten draws are -200. Nothing has been given or recorded yet, so
    // a refusal leaves her as she was.
    if (!player.Earn(-Price * count)) throw Engine::Error("She hasn't enough gold.");

    auto& history = HistoryOf(player, kind);
    const auto now = static_cast<std::uint64_t>(Engine::Date::UnixNow());
    GachaUpdateNtf notice;
    notice.set_gachatype(kind);
    notice.set_gachainfo(std::make_shared<GachaInfo>());
    GachaInfo& draw = *notice.gachainfo();
    // Keeps the times unique and rising, even if the clock stands still or goes back: three draws
    // within second 1000 get 1000, 1001 and 1002. It relies on the newest entry being the last.
    draw.set_gachatime(history.empty() ? now : std::max(now, history.back()->gachatime() + 1)); // the client's key
    draw.set_gachaid(kind);
    draw.set_moneytype(LocalPlayer::GoldKind);
    draw.set_moneynum(static_cast<std::uint32_t>(Price * count));

    std::vector<LocalPlayer::Item> items;
    auto told = Engine::Json::Node::List();
    for (const auto& [kindOfItem, rarity] : picked) {
        const LocalPlayer::Item item = items.emplace_back(player.Give(kindOfItem));
        gsproto::GDPLItem& drawn = AddTo(draw.gachaitem());
        drawn.set_genre(item->genre());
        drawn.set_detail(item->detail());
        drawn.set_particular(item->particular());
        drawn.set_level(item->level());
        told.Add(Engine::Json::Node::Object({{"guid", item->guid()}, {"rarity", rarity}}));
    }

    history.push_back(notice.gachainfo());
    // Removing one is enough, as each call adds one entry, however many items it drew.
    if (history.size() > MaxHistory) history.erase(history.begin());
    // The items go out before "Drawn", which refers to them by guid.
    player.SendItems(items);
    player.Send(CMD_GACHAINFO_UPDATE_NTF, notice);
    player.CallClient("Drawn", Engine::Json::Write(told));
}

const bool areDrawsAdded = LocalSubject::Add({.calls = {{"Draw", &Draw}}});
} // namespace
} // namespace Game
