// What a player owns, and her formations.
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

namespace Game {
using namespace gsproto;

namespace {
constexpr std::size_t ItemsPerPage = 200;
constexpr std::uint32_t FirstFormation = 1;

void Teach(ItemInfo& item, int skillId) {
    MiniSkill& skill = AddTo(item.skillinfo());
    skill.set_skillid(static_cast<std::uint32_t>(skillId));
    skill.set_skilllevel(1);
}

// Names every slot, since the client keeps those that a record leaves out.
void AddGroup(FormationInfo& formation, std::uint32_t card, std::uint32_t weapon) {
    FightCard& group = AddTo(formation.fightcard());
    group.set_maincardguid(card);
    group.set_usedcardguid(card);
    group.set_weaponguid(weapon);
    for (int slot = 0; slot < CardGroup::DeputyCardNum; ++slot) group.add_secondarycardguid(0);
    for (int slot = 0; slot < CardGroup::RuneNum; ++slot) group.add_runeitem(0);
}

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
        Teach(*card, row->TacticalSkill);
        Teach(*card, row->PassiveSkill1);
        AddGroup(formation, card->guid(), GiveWeapon(player, row->Weapon));
    }
}

void GiveStartingItems(LocalPlayer& player) {
    GiveStartingSquad(player);
    if (!Assets::IsInit()) return;
    const CsvFile table = CsvFile::Load("start_items.txt", 2);
    for (int row = 0; row < table.Count(); ++row) {
        const auto cell = [&](std::string_view name) { return table.Get(row, name, 1u); };
        player.Give({cell("Genre"), cell("Detail"), cell("Particular"), cell("Level")}, cell("Count"));
    }
}

void SendAllItems(LocalPlayer& player) {
    const auto& items = player.Items();
    for (std::size_t first = 0; first < items.size(); first += ItemsPerPage) {
        ItemNtf page;
        page.set_itemnum(static_cast<int>(items.size()));
        for (std::size_t i = first; i < std::min(first + ItemsPerPage, items.size()); ++i) page.add_items(items[i]);
        player.Send(CMD_ITEM_NTF, page);
    }
}

std::uint32_t OwnedItem(LocalPlayer& player, const Engine::Json::Node& guid, std::uint32_t genre) {
    const auto wanted = guid.Or(0u);
    const auto item = wanted == 0 ? nullptr : player.FindItem(wanted);
    if (wanted != 0 && (!item || item->genre() != genre)) throw Engine::Error("She has no such item.");
    return wanted;
}

// {"id": 1, "groups": [{"card": GUID, "weapon": GUID}, …]}
void UpdateFormation(LocalPlayer& player, const Engine::Json::Node& json) {
    if (json["groups"].Size() > EquipSolution::GROUP_SIZE) throw Engine::Error("The formation has too many groups.");

    const auto formation = std::make_shared<FormationInfo>();
    formation->set_id(json["id"].As<std::uint32_t>());
    for (std::size_t i = 0; i < EquipSolution::GROUP_SIZE; ++i) {
        const auto& group = json["groups"][i];
        AddGroup(*formation, OwnedItem(player, group["card"], ItemGenre::Card),
                 OwnedItem(player, group["weapon"], ItemGenre::Weapon));
    }

    auto& formations = player.record.formationlist();
    std::erase_if(formations, [&](const auto& old) { return old->id() == formation->id(); });
    formations.push_back(formation);

    FormationInfoUpdateNtf notice;
    notice.set_info(formation);
    player.Send(CMD_FORMATIONINFO_UPDATE_NTF, notice);
}

const bool areBelongingsAdded = LocalSubject::Add(
    {.calls = {{"UpdateFormation", &UpdateFormation}}, .begin = &GiveStartingItems, .greet = &SendAllItems});
} // namespace
} // namespace Game
