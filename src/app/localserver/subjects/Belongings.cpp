// What a player owns, and her formations.
#include "app/localserver/CardSkills.h"
#include "app/localserver/LocalSubject.h"
#include "app/localserver/StartingTeam.h"
#include "engine/Error.h"
#include "game/assets/Assets.h"
#include "game/config/records/Items.h"
#include "game/config/tables/CsvFile.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/formations/EquipSolution.h"
#include "game/items/inventory/ItemRecords.h"
#include "protocol/gsproto/Ids.h"
#include <array>
#include <set>

namespace Game {
using namespace gsproto;

namespace {
constexpr std::size_t ItemsPerPage = 200;
constexpr std::uint32_t FirstFormation = 1;

// By guid; 0 is an empty slot.
struct Group {
    std::uint32_t card = 0;
    std::uint32_t weapon = 0;
    std::array<std::uint32_t, CardGroup::DeputyCardNum> deputies{};
    std::array<std::uint32_t, CardGroup::RuneNum> runes{};
};

// Names every slot, since the client keeps those that a record leaves out.
void AddGroup(FormationInfo& formation, const Group& group) {
    FightCard& record = AddTo(formation.fightcard());
    record.set_maincardguid(group.card);
    record.set_usedcardguid(group.card);
    record.set_weaponguid(group.weapon);
    for (const std::uint32_t card : group.deputies) record.add_secondarycardguid(card);
    for (const std::uint32_t rune : group.runes) record.add_runeitem(rune);
}

// Gives the weapon that the four numbers of a row name: genre, detail, particular and level. A row
// with fewer yields 0, the empty slot, so that girl starts unarmed.
std::uint32_t GiveWeapon(LocalPlayer& player, const std::vector<int>& parts) {
    if (parts.size() < 4) return 0;
    const auto part = [&](int index) { return static_cast<std::uint32_t>(parts[index]); };
    const auto weapon = player.Give({part(0), part(1), part(2), part(3)});
    weapon->set_enhancelevel(StartingLevel);
    return weapon->guid();
}

void GiveStartingSquad(LocalPlayer& player) {
    FormationInfo& formation = AddTo(player.record.formationlist());
    formation.set_id(FirstFormation);

    for (const auto& row : StartingTeam()) {
        player.AddGirl(static_cast<std::uint32_t>(row->Detail));
        const auto card =
            player.Give({static_cast<std::uint32_t>(row->Genre), static_cast<std::uint32_t>(row->Detail),
                         static_cast<std::uint32_t>(row->Particular), static_cast<std::uint32_t>(row->Level)});
        card->set_enhancelevel(StartingLevel);
        // The card is given before its weapon. Where guids count from 1, the first girl has 1 and
        // 2, the second 3 and 4.
        AddGroup(formation, {.card = card->guid(), .weapon = GiveWeapon(player, row->Weapon)});
    }
}

void GiveStartingItems(LocalPlayer& player) {
    // The squad comes first, so its guids don't depend on the table of items.
    GiveStartingSquad(player);
    // Without assets the table isn't read, and the player starts with the squad alone.
    if (!Assets::IsInit()) return;
    const CsvFile table = CsvFile::Load("start_items.txt", 2);
    for (int row = 0; row < table.Count(); ++row) {
        const auto cell = [&](std::string_view name) { return table.Get(row, name, 1u); };
        player.Give({cell("Genre"), cell("Detail"), cell("Particular"), cell("Level")}, cell("Count"));
    }
}

// Older accounts own coins, which the content no longer has.
void ChangeCoinsToGold(LocalPlayer& player) {
    constexpr LocalPlayer::Template Coins{.genre = 9, .detail = 1};
    // The predicate also pays: each stack is worth its count in gold, so 30 coins become 30 gold
    // as the stack is removed.
    std::erase_if(player.Items(), [&](const LocalPlayer::Item& item) {
        if (!Coins.IsOf(*item)) return false;
        player.Earn(static_cast<int>(item->count()));
        return true;
    });
}

void SendAllItems(LocalPlayer& player) {
    // Coins are exchanged before the list is sent, so that the client doesn't get items that are
    // gone.
    ChangeCoinsToGold(player);
    const auto& items = player.Items();
    TeachCards(items); // in older accounts only the first cards had skills
    // With 450 items this sends pages of 200, 200 and 50, each of which states the total of 450. A
    // player without items gets no page.
    for (std::size_t first = 0; first < items.size(); first += ItemsPerPage) {
        ItemNtf page;
        page.set_itemnum(static_cast<int>(items.size()));
        for (std::size_t i = first; i < std::min(first + ItemsPerPage, items.size()); ++i) page.add_items(items[i]);
        player.Send(CMD_ITEM_NTF, page);
    }
}

// Reads the groups of a formation, and refuses what the player doesn't have, or uses twice.
class GroupReader {
  public:
    // Use one reader for a whole formation: the guids it has seen are what makes it refuse an item
    // that two groups share.
    explicit GroupReader(LocalPlayer& player) : player(player) {}

    Group Read(const Engine::Json::Node& json) {
        Group group;
        group.card = ReadItem(json["card"], ItemGenre::Card);
        group.weapon = ReadItem(json["weapon"], ItemGenre::Weapon);
        ReadItems(group.deputies, json["deputies"], ItemGenre::Card);
        ReadItems(group.runes, json["runes"], ItemGenre::Rune);
        return group;
    }

  private:
    std::uint32_t ReadItem(const Engine::Json::Node& json, std::uint32_t genre) {
        const auto guid = json.Or(0u);
        // Empty slots return before the checks, so 0 may occur more than once.
        if (guid == 0) return 0;
        const auto item = player.FindItem(guid);
        // The genre is compared too, or the guid of a card would pass as a weapon.
        if (!item || item->genre() != genre) throw Engine::Error("She has no such item.");
        if (!used.insert(guid).second) throw Engine::Error("An item is used twice.");
        return guid;
    }

    template <std::size_t count>
    void ReadItems(std::array<std::uint32_t, count>& slots, const Engine::Json::Node& json, std::uint32_t genre) {
        // Checked before the first write, since the slots have a fixed size. A shorter list leaves
        // the rest at 0.
        if (json.Size() > count) throw Engine::Error("A girl takes too much along.");
        for (std::size_t slot = 0; slot < json.Size(); ++slot) slots[slot] = ReadItem(json[slot], genre);
    }

    LocalPlayer& player;
    std::set<std::uint32_t> used;
};

// {"id": 1, "groups": [{"card": GUID, "weapon": GUID, "deputies": [GUID, …], "runes": [GUID, …]}, …]}: the first group
// leads.
void UpdateFormation(LocalPlayer& player, const Engine::Json::Node& json) {
    if (json["groups"].Size() > EquipSolution::GROUP_SIZE) throw Engine::Error("The formation has too many groups.");

    // The new formation is built apart from the player's record. If a group is refused, the
    // exception leaves the old formation untouched.
    const auto formation = std::make_shared<FormationInfo>();
    formation->set_id(json["id"].As<std::uint32_t>());
    GroupReader groups(player);
    // Runs over all groups, not only those sent, so that missing ones are written as empty and
    // clear what the client had there.
    for (std::size_t i = 0; i < EquipSolution::GROUP_SIZE; ++i) AddGroup(*formation, groups.Read(json["groups"][i]));
    if (formation->fightcard(0)->maincardguid() == 0) throw Engine::Error("Nobody leads the formation.");

    auto& formations = player.record.formationlist();
    // Any formation with this id makes way first, so that the id occurs once in the list.
    std::erase_if(formations, [&](const auto& old) { return old->id() == formation->id(); });
    formations.push_back(formation);

    FormationInfoUpdateNtf notice;
    notice.set_info(formation);
    player.Send(CMD_FORMATIONINFO_UPDATE_NTF, notice);
}

// Initialising this constant is what registers the subject; its value isn't read.
const bool areBelongingsAdded = LocalSubject::Add(
    {.calls = {{"UpdateFormation", &UpdateFormation}}, .begin = &GiveStartingItems, .greet = &SendAllItems});
} // namespace
} // namespace Game
