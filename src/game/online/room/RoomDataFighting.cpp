// From a player's loadout to the fight data of her girls. Clients and the room server must get the same numbers.
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Units.h"
#include "game/config/settings/Configure.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomData.h"
#include "game/utils/Utils.h"
#include "protocol/pvpproto/Loadout.h"

namespace Online {
using namespace Game;
using Member = RoomData::TeamMember;

namespace {
// The first number of the template that FitParts uses for weapon parts.
constexpr std::uint32_t PartGenre = 4;
constexpr int AnyLevelType = -2;
// A buff with level type 101 is thus for the room type whose value is 1.
constexpr int FirstRoomLevelType = 100; // a buff's level type is this plus the room type
constexpr int Percent = 100;

// ---- Items

// Returns null if the template makes no item of that class.
template <class Item>
std::shared_ptr<Item> Create(const RoomData::Gdpl& id) {
    return ItemMgr::CreateItemAs<Item>(id[0], id[1], id[2], id[3]);
}

// Returns null if the card's template makes no card; Equip then gives up the girl.
std::shared_ptr<CharacterCard> CreateMainCard(const Member& member) {
    const auto card = Create<CharacterCard>(member.mainCard);
    if (!card) return nullptr;

    RoomData::InitCardSkillInfo(*card, member.skillInfo);
    card->SetLevel(static_cast<int>(member.mainCardLevel));
    card->SetBreakthroughLevel(static_cast<int>(member.mainbreakLevel));
    card->SyncRate = static_cast<int>(member.mainCardSyncRate);
    card->RefitNum = static_cast<int>(member.mainCardRefitNum);
    // Comes last, because assigning SyncRate and RefitNum recomputes nothing by itself.
    card->RefreshLevelInfo();
    return card;
}

// There is one default weapon of each type, so each girl gets a copy with a magazine of its own.
std::shared_ptr<WeaponItem> CopyOfDefaultWeapon(int weaponType) {
    const auto shared = EquipManager::GetDefaultWeapon(weaponType);
    if (!shared) return nullptr;

    // A new item knows just its template, so the skills are carried over by hand. Parts and levels
    // are left to CreateWeapon.
    const auto copy = Create<WeaponItem>({shared->G(), shared->D(), shared->P(), shared->L()});
    copy->MainSkillLevel = shared->MainSkillLevel;
    copy->PassiveSkill = shared->PassiveSkill;
    copy->PassiveSkillLevel = shared->PassiveSkillLevel;
    return copy;
}

// Replaces the weapon's parts by those of the loadout. RefreshLevelInfo must run afterwards for
// them to count.
void FitParts(WeaponItem& weapon, const Member& member, int girlIndex) {
    weapon.parts.clear();
    for (const RoomData::WeaponPart& values : member.partLst) {
        // The template depends on the girl's place alone, for example {4, 2, 1, 4} for the second
        // girl. What tells her parts apart are the values copied below.
        const auto part = Create<OriginalItem>({PartGenre, static_cast<std::uint32_t>(girlIndex + 1), 1, 4});
        if (!part) continue;

        part->Attack = values.Attack;
        part->CritRate = values.CritRate;
        part->AttSpeed = values.AttSpeed;
        part->Break = values.Break;
        part->OrgAffixType = values.AffixType;
        part->OrgAffixLevel = values.AffixLevel;
        weapon.parts.push_back(part);
    }
}

// Takes the loadout's weapon, or the default one of the card's weapon type if genre is 0 or the
// template makes no weapon. Returns null if there is no default either, so users of girl->Weapon
// must check it.
std::shared_ptr<WeaponItem> CreateWeapon(const Member& member, const CharacterCard& card, int girlIndex) {
    auto weapon = member.weapon[0] != 0 ? Create<WeaponItem>(member.weapon) : nullptr;
    if (!weapon) weapon = CopyOfDefaultWeapon(card.WeaponType());
    if (!weapon) return nullptr;

    FitParts(*weapon, member, girlIndex);
    // A level of 0 in the message counts as 1.
    weapon->SetLevel(std::max(static_cast<int>(member.weaponLevel), 1));
    weapon->SetBreakthroughLevel(static_cast<int>(member.weaponbreakLevel));
    weapon->RefreshLevelInfo(); // for the parts, in case neither level has changed
    return weapon;
}

void AddDeputies(CardGroup& group, const Member& member) {
    // Advances only when a card was made, so deputies fill the group from slot 0 without gaps.
    int slot = 0;
    for (const RoomData::DeputyData& deputy : member.deputylst) {
        const auto card = deputy.card[0] != 0 ? Create<CharacterCard>(deputy.card) : nullptr;
        if (!card) continue;

        card->SetLevel(static_cast<int>(deputy.level));
        card->SetBreakthroughLevel(static_cast<int>(deputy.breakLevel));
        RoomData::InitCardSkillInfo(*card, deputy.skillInfo);
        group.SetDeputyCharacterCard(slot++, card);
    }
}

void AddRunes(CardGroup& group, const Member& member) {
    for (int slot = 0; slot < std::ssize(member.runelst); ++slot) {
        const RoomData::RuneData& data = member.runelst[slot];
        // A template with a 0 in any of its four numbers counts as an empty slot. The slot number
        // still moves on, so the other runes stay where the player put them.
        const auto rune = std::ranges::count(data.rune, 0u) == 0 ? Create<RuneItem>(data.rune) : nullptr;
        if (!rune) continue;

        rune->SetLevel(static_cast<int>(data.level));
        rune->breakLevel = static_cast<int>(data.breakLevel);
        rune->SubSkillID = data.skills;
        rune->SubSkillLevel = data.skilllevels;
        rune->SubSkillType = data.skillTypes;
        rune->RuneSkillGoIntoEffect();
        group.SetRuneItem(slot, rune);
    }
}

// ---- Numbers and skills

// A rate from 100 on counts in whole hundreds. A robot without hit points could not die.
int RobotHitPoints(int hitPoints) {
    // With 100 hit points, a rate of 250 gives 250 / 100 = 2 times as many, 200, and a rate of 50
    // gives 50. A rate of 0, which is also the default, gives 1.
    const int rate = Configure::Get("Online", "ECBotHpRate", 0);
    return rate >= Percent ? hitPoints * (rate / Percent) : std::max(hitPoints * rate / Percent, 1);
}

// In a battle royale all girls start with the same numbers, whatever their loadout; only robots
// have their hit points scaled. The tactical skill stays the one with id 0 from Equip.
void SetRoyaleValues(PlayerFightingData& girl, bool isRobot) {
    girl.baseDefenceVal = Configure::Get("Online", "ec_base_defence", 0);
    girl.baseHitPoint = Configure::Get("Online", "ec_base_hp", 0);
    girl.baseWeaponDamage = Configure::Get("Online", "ec_base_attack", 0);
    if (isRobot) girl.baseHitPoint = RobotHitPoints(girl.baseHitPoint);

    // Replaces the weapon from the loadout; if none can be made, that one stays.
    if (const auto weapon = SchoolPlayerController::CreateOneWeapon(Configure::Get("Online", "ec_weapon_default", 0)))
        girl.Weapon = weapon;
}

// Sets the three base numbers alone. The weapon from Equip stays, and so does tactical skill 0.
void SetTeamFightValues(PlayerFightingData& girl) {
    girl.baseDefenceVal = Configure::Get("Pvp2", "defence", 0);
    girl.baseHitPoint = Configure::Get("Pvp2", "hp", 0);
    girl.baseWeaponDamage = Configure::Get("Pvp2", "attack", 0);
}

// Reads the totals of the card group, so it must run after Equip has added deputies and runes.
void SetLoadoutValues(PlayerFightingData& girl) {
    const CardGroup& group = *girl.card;
    girl.baseDefenceVal = group.GetTotalDefence();
    girl.baseHitPoint = group.GetTotalHp();
    girl.baseWeaponDamage = group.GetTotalAttack();
    girl.baseShield = group.GetTotalShield();

    const CharacterCard& card = *girl.mainCard;
    girl.attributeType = card.AttributeType();
    // Replaces the skill with id 0 that Equip has put there. InitCardSkillInfo has set its level.
    girl.tacticalSkill1 = std::make_shared<GirlSkill>(card.TacticalSkill(), card.TacticalSkillLevel, girl.Index);
    if (girl.Weapon) girl.PassiveSkills = girl.Weapon->GetRunePassiveSkills();

    // This assignment discards what the list held, so AddFightBuffs must come later.
    girl.OtherSkills = {{card.PassiveSkill1(), card.PassiveSkillLevel},
                        {card.PassiveSkill2(), card.PassiveSkillLevel2}};
    for (const auto& [skill, level] : group.GetSubsidiarySkills()) girl.OtherSkills.push_back({skill, level});
}

// The level types must name the current mode or hold -2; an empty list of them fits no room. For
// attribute and role it is the other way round: an empty list fits every girl.
bool AppliesTo(const PetBuffCfg& buff, const CharacterCard& card) {
    const auto has = [](const auto& list, int value) { return std::ranges::count(list, value) > 0; };
    const int levelType = FirstRoomLevelType + static_cast<int>(FightConfig::RoomType);

    return (has(buff.LevelType, AnyLevelType) || has(buff.LevelType, levelType)) &&
           (buff.MemberAtt.empty() || has(buff.MemberAtt, static_cast<int>(card.AttributeType()))) &&
           (buff.MemberPro.empty() || has(buff.MemberPro, card.RoleType()));
}

// A buff becomes one more skill, Param1 at level 1. Ids without a record and buffs for other
// modes, attributes or roles are passed over.
void AddFightBuffs(PlayerFightingData& girl, const pvpproto::EquipSolution& solution) {
    for (const std::uint32_t id : solution.fightBuffList())
        if (const auto buff = GameConfig::GetPetBuffCfg(static_cast<int>(id)); buff && AppliesTo(*buff, *girl.mainCard))
            girl.OtherSkills.push_back({buff->Param1, 1});
}

// Returns a record with her items, and without numbers or a tactical skill; null if her card doesn't exist.
std::shared_ptr<PlayerFightingData> Equip(const Member& member, int index) {
    // The card comes first, because it decides the default weapon, and the group is built from
    // both.
    const auto card = CreateMainCard(member);
    if (!card) return nullptr;

    const auto girl = std::make_shared<PlayerFightingData>();
    girl->Index = index;
    girl->GirlID = static_cast<int>(card->D());
    girl->mainCard = card;
    girl->captainCard = card;
    girl->Weapon = CreateWeapon(member, *card, index);
    girl->pvpSuit = member.suit;
    // Id 0 keeps the pointer non-null until SetLoadoutValues puts the card's skill here. In a
    // battle royale or team fight it remains.
    girl->tacticalSkill1 = std::make_shared<GirlSkill>(/*_skillId=*/0, /*_level=*/1, index);
    girl->tacticalSkill2 = std::make_shared<GirlSkill>(TeamFighting::MoveSkillId, /*_level=*/1, index);

    girl->card = std::make_shared<CardGroup>(card, girl->Weapon);
    AddDeputies(*girl->card, member);
    AddRunes(*girl->card, member);
    // Read after deputies and runes are in the group, so that it is the speed of the complete
    // group.
    girl->baseMoveSpeed = girl->card->GetMoveSpeed();
    return girl;
}
} // namespace

void RoomData::InitCardSkillInfo(CharacterCard& card, const SkillWords& skillInfo) {
    // The second of each pair refers to the card's own field, so writing to it changes the card,
    // even through a const pair.
    const std::pair<int, int&> slots[] = {{card.TacticalSkill(), card.TacticalSkillLevel},
                                          {card.PassiveSkill1(), card.PassiveSkillLevel},
                                          {card.PassiveSkill2(), card.PassiveSkillLevel2},
                                          {card.ResistanceSkill(), card.ResistanceSkillLevel}};
    card.TacticalSkill2Level = 1;
    // Resets the levels first, as the words may name just some of the skills.
    for (const auto& [skill, level] : slots) level = 1;

    // Words are matched by skill id, not by place. 1005 * 1024 + 5 is skill 1005 at level 5, in
    // whichever of the four words it stands.
    for (const std::uint32_t word : skillInfo) {
        int id = 0;
        int level = 0;
        Utils::SkillInfo2Id(word, id, level);

        // An id that the card doesn't have is ignored. If two slots had the same id, the first
        // would get the level.
        const auto slot = std::ranges::find(slots, id, &std::pair<int, int&>::first);
        if (slot != std::end(slots)) slot->second = level;
    }
}

std::vector<std::shared_ptr<PlayerFightingData>> RoomData::CreateFightingData(const PlayerData& entry) {
    // Only Type3P9C lets all listed girls fight; in the other modes the first one fights alone.
    const std::size_t maxGirls = FightConfig::RoomType == emRoomType::Type3P9C ? entry.members.size() : 1;
    const auto& solution = entry.info->solution();

    std::vector<std::shared_ptr<PlayerFightingData>> girls;
    for (std::size_t i = 0; i < std::min(maxGirls, entry.members.size()); ++i) {
        // The index is the place in the loadout. If the second of three girls has no card, the
        // others keep indices 0 and 2, so it can differ from the place in the result.
        const auto girl = Equip(entry.members[i], static_cast<int>(i));
        if (!girl) continue;

        // Exactly one of the three sets the numbers; Equip leaves them out.
        if (FightConfig::isEC())
            SetRoyaleValues(*girl, entry.isRobot);
        else if (FightConfig::isTeamFight())
            SetTeamFightValues(*girl);
        else
            SetLoadoutValues(*girl);

        // The robots that RoomData adds have no solution, hence no buffs and no ZDL. This must
        // follow the branch above, which may replace OtherSkills.
        if (solution) {
            AddFightBuffs(*girl, *solution);
            girl->ZDL = static_cast<int>(solution->teampower());
        }
        girls.push_back(girl);
    }
    return girls;
}
} // namespace Online
