/*
 * Checks that a long run of single updates leaves the inventory in the same state as one load of
 * the final records. A seeded RandomServer keeps the records, changes them at random and sends
 * each change to EquipManager; because it edits the shared records in place, SendAll can later
 * load the very state the updates led to. Inventory turns what the manager holds into lines of
 * text, and the test compares the lines taken before and after that load.
 */
#include "engine/text/Text.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/formations/EquipSolution.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/inventory/ItemRecords.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "protocol/gsproto/Player.h"
#include "testing/AccountTest.h"
#include <random>

using namespace Game;
using Engine::Text::Format;
using Engine::Text::Join;
using gsproto::ItemInfo;

namespace {
using Record = std::shared_ptr<ItemInfo>;
using Lines = std::multiset<std::string>;

constexpr std::uint32_t PlainGenre = 5;
constexpr int FormationIds[] = {1, 8, 2001};

// A game server's side of one inventory. Each change is sent to the client as the server would send it.
class RandomServer {
  public:
    explicit RandomServer(unsigned seed) : random(seed) {}

    void Change() {
        const std::uint32_t genre = 1 + Below(PlainGenre);
        const Record item = Any(genre);
        // Two of the six numbers add an item and one removes, so the inventory tends to grow.
        // Removing, varying and fitting do nothing when they draw null, so a step may change
        // nothing.
        switch (Below(6)) {
        case 0:
        case 1:
            Add(genre);
            break;
        case 2:
            Remove(item);
            break;
        case 3:
            Vary(item);
            break;
        case 4:
            Fit(Any(ItemGenre::Weapon), Any(ItemGenre::Part));
            break;
        default:
            Arrange(FormationIds[Below(std::size(FormationIds))]);
        }
    }

    void Arrange(int id) {
        auto& formation = formations[id] = std::make_shared<gsproto::FormationInfo>();
        formation->set_id(id);
        for (int i = 0; i < EquipSolution::GROUP_SIZE; ++i) formation->add_fightcard(RandomGroup());

        gsproto::FormationInfoUpdateNtf notice;
        notice.set_info(formation);
        EquipManager::UpdateFormationNtf(0, notice);
    }

    // Sends everything as at a login: an item a page, in any order.
    void SendAll() {
        gsproto::PlayerNtf player;
        for (const auto& [id, formation] : formations) player.add_formationlist(formation);
        EquipManager::Instance().Init(player);

        std::ranges::shuffle(items, random);
        for (const Record& item : items) {
            gsproto::ItemNtf page;
            // The total of all pages, not the size of this one, since the manager builds its
            // formations only when that many items have come. With no items, as in the test's
            // first call, no page is sent.
            page.set_itemnum(static_cast<int>(items.size()));
            page.add_items(item);
            EquipManager::Instance().InitItem(page);
        }
    }

  private:
    // The result runs from 0 to end - 1, and end must not be 0.
    std::uint32_t Below(std::size_t end) { return static_cast<std::uint32_t>(random() % end); }

    // Returns null if there is none of the genre, and now and then besides.
    Record Any(std::uint32_t genre) {
        // Null is the first choice, so the list is never empty and Below never divides by 0. With
        // three cards, one draw in four gives null.
        std::vector<Record> choice{nullptr};
        std::ranges::copy_if(items, std::back_inserter(choice),
                             [&](const Record& item) { return item->genre() == genre; });
        return choice[Below(choice.size())];
    }

    std::uint32_t AnyGuid(std::uint32_t genre) {
        const Record item = Any(genre);
        // A guid of 0 stands for no item; Add counts up before it assigns, so real guids begin at
        // 1.
        return item ? item->guid() : 0;
    }

    static void Send(const Record& item) {
        gsproto::ItemUpdateNtf notice;
        notice.add_items(item);
        EquipManager::OnUpdateItem(0, notice);
    }

    std::shared_ptr<gsproto::FightCard> RandomGroup() {
        auto group = std::make_shared<gsproto::FightCard>();
        group->set_maincardguid(AnyGuid(ItemGenre::Card));
        // Reads the main card when it is called, so that guid must be set first. Without a main
        // card the weapon, deputies and runes are all 0.
        const auto slot = [&](std::uint32_t genre) { return group->maincardguid() ? AnyGuid(genre) : 0; };
        group->set_weaponguid(slot(ItemGenre::Weapon));
        for (int i = 0; i < CardGroup::DeputyCardNum; ++i) group->add_secondarycardguid(slot(ItemGenre::Card));
        for (int i = 0; i < CardGroup::RuneNum; ++i) group->add_runeitem(slot(ItemGenre::Rune));
        return group;
    }

    void Add(std::uint32_t genre) {
        const Record item = items.emplace_back(std::make_shared<ItemInfo>());
        item->set_guid(++lastGuid);
        item->set_genre(genre);
        item->set_detail(1);
        item->set_particular(1);
        item->set_level(1);
        // Fills in the remaining fields and sends the record, so Add needs no Send of its own.
        Vary(item);
    }

    void Remove(const Record& item) {
        if (!item) return;
        // The argument must not refer into the list itself, as this would destroy it; Change
        // passes its own pointer, which keeps the record alive for the notice.
        std::erase(items, item);
        item->set_count(0);
        Send(item);
        // New formations are drawn from the cards that are left, so none still names the removed
        // one. A removed weapon or rune may stay named in a formation, and updates and load must
        // treat such a guid alike.
        if (item->genre() == ItemGenre::Card)
            for (const int id : FormationIds) Arrange(id);
    }

    void AddSkill(ItemInfo& item, std::uint32_t id, int type) {
        const auto skill = item.skillinfo().emplace_back(std::make_shared<gsproto::MiniSkill>());
        skill->set_skillid(id);
        skill->set_skilllevel(1 + Below(4));
        skill->set_skilltype(type);
    }

    void VarySkills(ItemInfo& item) {
        item.clear_skillinfo();
        if (item.genre() == ItemGenre::Card) {
            AddSkill(item, 1005, ItemRecords::Tactical);
            AddSkill(item, 1010, ItemRecords::Passive);
        }
        // Zero to two more skills, which for a card or a plain item adds nothing.
        for (std::uint32_t more = Below(3); more > 0; --more) {
            if (item.genre() == ItemGenre::Weapon)
                AddSkill(item, 1014, Below(2) ? ItemRecords::Passive : ItemRecords::Recast);
            if (item.genre() == ItemGenre::Rune)
                AddSkill(item, 1 + Below(2), Below(2) ? RuneItem::RateSkillType : ItemRecords::RuneOther);
            if (item.genre() == ItemGenre::Part) AddSkill(item, 1, ItemRecords::Affix + static_cast<int>(Below(3)));
        }
    }

    void Vary(const Record& item) {
        if (!item) return;
        // Never 0, because a count of 0 takes the item away.
        item->set_count(1 + Below(9));
        item->set_enhancelevel(1 + Below(20));
        item->set_breaklevel(Below(3));
        item->set_refitnum(Below(2));
        item->set_syncrate(Below(3));
        item->set_flag(Below(4));
        VarySkills(*item);

        item->clear_attrlist();
        for (std::uint32_t more = Below(7); more > 0; --more) {
            const auto attribute = item->attrlist().emplace_back(std::make_shared<gsproto::BaseAttribute>());
            attribute->set_atype(Below(5));
            attribute->set_avalue(static_cast<int>(Below(900)));
        }
        Send(item);
    }

    // The two records come in either order.
    void Fit(const Record& weapon, const Record& part) {
        // A pair is fitted once and never parted, and Vary leaves both links alone. If one of the
        // two is removed later, the other goes on naming it.
        if (!weapon || !part || weapon->weaponinlay() || part->ownguid() != 0) return;
        weapon->set_weaponinlay(std::make_shared<gsproto::WeaponRune>());
        weapon->weaponinlay()->set_barrel(part->guid());
        part->set_ownguid(weapon->guid());

        // Both records are complete before either is sent, so the first already names an item
        // whose own new record is still to come.
        const bool isWeaponFirst = Below(2);
        Send(isWeaponFirst ? weapon : part);
        Send(isWeaponFirst ? part : weapon);
    }

    std::mt19937 random;
    std::vector<Record> items;
    std::map<int, std::shared_ptr<gsproto::FormationInfo>> formations;
    std::uint32_t lastGuid = 0;
};

std::string DetailsOf(const BaseItem& item) {
    // The snapshot text covers a card's levels, sync rate, refit number and skills at once.
    if (const auto* card = dynamic_cast<const CharacterCard*>(&item))
        return Format("{0} {1} {2}", EquipManager::GetByteArrayByGuid(card->Guid), card->Attack(), card->Hp());
    if (const auto* weapon = dynamic_cast<const WeaponItem*>(&item))
        return Format("{0} {1} {2} {3} {4}", weapon->Level(), Join(weapon->PassiveSkill, ","),
                      Join(weapon->RecastSkillLevel, ","), weapon->GetPartsAttack(), weapon->GetPartsBreakRate());
    if (const auto* rune = dynamic_cast<const RuneItem*>(&item))
        return Format("{0} {1} {2}", rune->AttackDamage(), Join(rune->SubSkillID, ","), rune->runeMagic.fCritRate);
    if (const auto* part = dynamic_cast<const OriginalItem*>(&item))
        return Format("{0} {1} {2} {3}", Join(*EquipManager::GetPartData(part->Guid), ","),
                      Join(part->OrgAffixLevel, ","), Join(part->NewAffixLevel, ","), part->SpAffixLevel);
    return "";
}

// Returns a line for each item, and one for each group as it would go into a fight.
Lines Inventory() {
    std::array<EquipManager::ItemList, 5> lists;
    EquipManager::GetAllCard(lists[0]);
    EquipManager::GetAllEquip(lists[1]);
    EquipManager::GetAllRunes(lists[2], /*bUnUsed=*/0);
    EquipManager::GetAllOriginal(lists[3]);
    EquipManager::GetAllItems(lists[4]);

    // A multiset ignores the order, which SendAll shuffles, yet still shows a line that comes
    // twice on one side and once on the other.
    Lines lines;
    for (const auto& list : lists)
        for (const auto& item : list)
            lines.insert(Format("item {0}: {1} {2} {3} {4} {5}", item->Guid, item->Count(), item->Flag, item->bSolution,
                                EquipManager::GetLevel(item->Guid), DetailsOf(*item)));

    for (const int id : FormationIds) {
        for (int i = 0; i < EquipSolution::GROUP_SIZE; ++i) {
            const auto group = EquipManager::GetCardGroup(id, i)->GetInitCard();
            lines.insert(Format("group {0}.{1}: {2} {3} {4} {5}", id, i, group->GetTotalAttack(), group->GetTotalHp(),
                                group->GetTotalCritRate(), group->Weapon ? group->Weapon->Power() : 0));
        }
    }
    return lines;
}

using InventoryUpdatesTest = Testing::AccountTest;

TEST_F(InventoryUpdatesTest, AnySequenceEndsLikeAFreshLoad) {
    for (unsigned seed = 1; seed <= 12; ++seed) {
        RandomServer server(seed);
        server.SendAll();
        for (int step = 0; step < 250; ++step) server.Change();
        server.Arrange(FormationIds[0]); // only a formation's notice refreshes which items count as used
        // Must be taken before SendAll replaces the manager's state.
        const Lines updated = Inventory();

        server.SendAll();
        // Two nearly empty inventories would also be equal, so this makes sure there was something
        // to compare.
        ASSERT_GT(updated.size(), 20u);
        ASSERT_THAT(updated, testing::ContainerEq(Inventory())) << "seed " << seed;
    }
}
} // namespace
