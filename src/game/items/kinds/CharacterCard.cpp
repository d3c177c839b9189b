/*
 * Works out a card's statistics and which skill fills each slot. A refresh starts from the
 * template's values at the current level, adds breakthrough, refit and sync bonuses, and then
 * applies the skills, whose values arrive through UseEquipMagic. Attack and Hp apply their rates
 * only when read, while Defense and Shield have none. The slot getters look at the finished refits
 * on each call, so they follow RefitNum at once, but the statistics stay as they were until the
 * next refresh.
 */
#include "game/items/kinds/CharacterCard.h"
#include "core/Logger.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/config/tables/TableNumbers.h"
#include "game/items/catalogue/ItemMgr.h"

namespace Game {
using namespace Engine;

namespace {
// The first number of a refit's skill row.
enum RefitCode { Tactical = 1, Passive1, Passive2, Captain, Resistance, Buffs, Subsidiary };

constexpr int SkillLevelPowerType = 4; // the column of the rarity table

int RefitOr(int refitSkill, int templateSkill) { return refitSkill >= 1 ? refitSkill : templateSkill; }
} // namespace

template <class Reader>
void CharacterCard::DescribeMembers(Reader& d) {
    MEMBERS(CharacterCard, PassiveSkillLevel, PassiveSkillLevel2, TacticalSkillLevel, TacticalSkill2Level,
            ResistanceSkillLevel, CaptainSkillLevel, GetRefitSkill, GetRefitSubsidiarySkill, GetRefitBuff,
            GetTotalSkillLevel)
    PROPERTIES(CharacterCard, TemplateInfo, WeaponType, RoleType, IconWeaponType, IconRoleType, Attack, Hp, Defense,
               Shield, AttackDamage, MoveSpeed, TacticalSkill, TacticalSkill2, PassiveSkill1, PassiveSkill2,
               ResistanceSkill, CaptainSkill, PassiveSkillType, SubsidiarySkill, SubsidiarySkillLevel, Skill_ZDL)
}

REGISTER(CharacterCard)
SCRIPT_LIMITS(CharacterCard).NilIfEmpty({"GetRefitSubsidiarySkill"});

void CharacterCard::Statistics::Add(std::span<const int> row) {
    // This also covers the empty row that AddRefitAttr passes when no sync bonus is reached.
    // Values after the fourth are ignored.
    if (row.size() < 4) return;
    hp += row[0];
    attack += row[1];
    defence += row[2];
    shield += row[3];
}

void CharacterCard::RefreshLevelInfo() {
    EquipItem::RefreshLevelInfo();
    // UseEquipMagic adds to both rates, so they must start over at 1; otherwise each refresh would
    // stack the same skills again. The base values are assigned afresh below for the same reason.
    attackRate = 1;
    hpRate = 1;
    base = {.hp = AtLevel(Info().AddHp),
            .attack = AtLevel(Info().AttackDamage),
            .defence = AtLevel(Info().Defense),
            .shield = AtLevel(Info().Shield)};
    moveSpeed = AtLevel(Info().MoveSpeed);
    AddBreakEffect(Rarity(), BreakthroughLevel());
    AddRefitAttr();

    AllSkills.emplace_back(PassiveSkill1(), PassiveSkillLevel);
    // Refit buffs have no level of their own and count as level 1.
    for (const int buff : GetRefitBuff()) AllSkills.emplace_back(buff, 1);
    ApplyAllSkills();

    if (PassiveSkillEnchants) return;
    // Created even if the passive skill is of another type, which leaves the card with an empty
    // set of enchants instead of none.
    PassiveSkillEnchants.emplace();
    if (PassiveSkillType() == EPassiveSkillType::Passive)
        ItemMgr::AddEnchantKey(*PassiveSkillEnchants, PassiveSkill1());
}

void CharacterCard::AddBreakEffect(int rarity, int breaklevel) {
    // These are flat amounts that join the base, so the attack and HP rates scale them too.
    const auto bonus = [&](int type) { return ItemMgr::GetCardBreakEffectByType(rarity, breaklevel, type); };
    base.hp += bonus(CardBreakEffect::Hp);
    base.attack += bonus(CardBreakEffect::Attack);
    base.defence += bonus(CardBreakEffect::Defence);
    base.shield += bonus(CardBreakEffect::Shield);
}

void CharacterCard::AddRefitAttr() {
    const auto refit = ItemMgr::GetCardRefitInfo(G(), D(), P(), L());
    if (!refit) return;

    // Each row holds the whole bonus of so many refits.
    const std::array bonuses{&refit->RefitAdd1, &refit->RefitAdd2, &refit->RefitAdd3, &refit->RefitAdd4,
                             &refit->RefitAdd5};
    // Three refits add the third row alone, not the first three together. No refits, or more than
    // there are rows, add nothing.
    if (RefitNum >= 1 && RefitNum <= std::ssize(bonuses)) base.Add(*bonuses[RefitNum - 1]);

    // The first number of a row is the sync rate it needs, the rest are the bonus. The last row in
    // reach replaces the earlier ones: with rows for 20 and 50, a rate of 60 gets only the second.
    // This relies on the rows being in rising order.
    std::span<const int> syncBonus;
    for (const std::vector<int>& row : refit->SyncAdd)
        if (!row.empty() && row[0] <= SyncRate) syncBonus = std::span(row).subspan(1);
    base.Add(syncBonus);
}

void CharacterCard::UseEquipMagic(int skillId, int skillLevel, const EnchantMap& enchants) {
    const auto magic = DamageConfig::Instance->GetSkillMagic(skillId, skillLevel, enchants);
    if (!magic) return;

    // Rates add up and don't multiply: two skills of 10% make 1.2, not 1.21.
    attackRate += TableNumbers::Int2Rate(magic->Value(magic_Weapon_AddAtkRate));
    // The flat value goes into the base and is scaled by the whole rate, in whatever order the
    // skills come. A base of 1000 plus 50 at a rate of 1.2 gives 1260.
    base.attack += magic->Value(magic_Weapon_AddAtkValue);
    hpRate += TableNumbers::Int2Rate(magic->Value(magic_Weapon_AddHpRate));
    base.hp += magic->Value(magic_Weapon_AddHpValue);
}

std::shared_ptr<CharacterCardItemBaseInfo> CharacterCard::TemplateInfo() const {
    return std::static_pointer_cast<CharacterCardItemBaseInfo>(itemTemplate);
}

int CharacterCard::Attack() const { return Cut(static_cast<float>(base.attack) * attackRate); }

int CharacterCard::Hp() const { return Cut(static_cast<float>(base.hp) * hpRate); }

int CharacterCard::TacticalSkill() const { return RefitOr(GetRefitSkill(Tactical), Info().TacticalSkill); }

int CharacterCard::PassiveSkill1() const { return RefitOr(GetRefitSkill(Passive1), Info().PassiveSkill1); }

int CharacterCard::PassiveSkill2() const { return RefitOr(GetRefitSkill(Passive2), Info().PassiveSkill2); }

int CharacterCard::ResistanceSkill() const { return RefitOr(GetRefitSkill(Resistance), Info().ResistanceSkill); }

std::vector<int> CharacterCard::CaptainSkill() const {
    const int refitSkill = GetRefitSkill(Captain);
    // A refit's captain skill replaces the template's whole list, so only the first entry of
    // CaptainSkillLevel then matters.
    return refitSkill >= 1 ? std::vector{refitSkill} : Info().CaptainSkill;
}

std::vector<int> CharacterCard::SubsidiaryPair() const {
    const std::vector<int> refitPair = GetRefitSubsidiarySkill();
    return refitPair.empty() ? Info().SubsidiarySkill : refitPair;
}

int CharacterCard::SubsidiarySkill() const {
    const std::vector<int> pair = SubsidiaryPair();
    // The pair is the source skill, then the skill given.
    return pair.size() > 1 ? pair[1] : 0;
}

int CharacterCard::SubsidiarySkillLevel() const {
    const std::vector<int> pair = SubsidiaryPair();
    if (pair.empty()) return 1;

    const int source = pair[0];
    // Compared with the template's ids and not with TacticalSkill() and its like. A source skill
    // thus still finds its slot's level when a refit has put another skill there.
    if (source == Info().TacticalSkill) return TacticalSkillLevel;
    if (source == Info().PassiveSkill1) return PassiveSkillLevel;
    if (source == Info().PassiveSkill2) return PassiveSkillLevel2;
    if (source == Info().ResistanceSkill) return ResistanceSkillLevel;
    return 1;
}

// Returns the skill rows of the refits that are done, except those that name no skill.
std::vector<std::vector<int>> CharacterCard::DoneRefitSteps() const {
    if (RefitNum < 1) return {};
    const auto refit = ItemMgr::GetCardRefitInfo(G(), D(), P(), L());
    if (!refit) return {};

    std::vector<std::vector<int>> steps = refit->RefitSkills();
    // Has to come before the erasing, because a row's place is the number of its refit. With two
    // refits done and an empty second row, erasing first would move the third row up and grant it
    // too early.
    if (RefitNum < std::ssize(steps)) steps.resize(RefitNum);
    std::erase_if(steps, [](const std::vector<int>& row) { return row.size() < 2; });
    return steps;
}

int CharacterCard::GetRefitSkill(int type) const {
    int skill = 0;
    // Later rows overwrite earlier ones, so the latest refit decides. Rows that don't have exactly
    // two numbers are passed over.
    for (const std::vector<int>& row : DoneRefitSteps())
        if (row.size() == 2 && row[0] == type) skill = row[1];
    return skill;
}

std::vector<int> CharacterCard::GetRefitSubsidiarySkill() const {
    for (const std::vector<int>& row : DoneRefitSteps()) {
        // Here the first matching row decides, unlike in GetRefitSkill.
        if (row[0] != Subsidiary) continue;
        if (row.size() > 2) return {row[1], row[2]};

        Logger::Error("改造副卡技能配置有误！请检查配置！GDPL:{0}-{1}-{2}-{3}", G(), D(), P(), L());
        // A row that is too short ends the search. The empty result makes SubsidiaryPair fall back
        // to the template's pair.
        break;
    }
    return {};
}

std::vector<int> CharacterCard::GetRefitBuff() const {
    std::vector<int> buffs;
    // Buffs of all finished refits add up, and one row may name several: 6, 101, 102 gives the
    // buffs 101 and 102.
    for (const std::vector<int>& row : DoneRefitSteps())
        if (row[0] == Buffs) buffs.insert(buffs.end(), row.begin() + 1, row.end());
    return buffs;
}

int CharacterCard::GetTotalSkillLevel() const {
    return PassiveSkillLevel + PassiveSkillLevel2 + TacticalSkillLevel + TacticalSkill2Level + ResistanceSkillLevel;
}

int CharacterCard::Skill_ZDL() const {
    // Each skill level is worth the same amount, set by the card's rarity: 20 levels at 10 each
    // make 200.
    return GetTotalSkillLevel() * ItemMgr::GetItemRarityExp(Rarity(), SkillLevelPowerType);
}

int CharacterCard::UI_ZDL() const { return BaseZDL() + Skill_ZDL(); }
} // namespace Game
