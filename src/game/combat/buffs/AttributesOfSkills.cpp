// The lasting attributes that give a unit further skills, or change its skills and its weapon.
#include "game/combat/buffs/KNpcAttribModifyFunc.h"
#include "game/combat/casts/SkillEnergyInfo.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/WeaponItem.h"
#include <variant>

namespace Game {
namespace {
// AddRate takes thousandths, so an amount in milliseconds reaches the field as seconds: 20 ticks
// are 1000 ms and add 1.
constexpr int MillisecondsPerTick = 50;

// Several buffs may grant the same automatic skill; it stays until the last has ended.
void GrantAutoSkill(const MagicUse& use) {
    // All four attributes that lead here count under magic_AutoSkill, so a skill granted by two
    // different ones still has a single count. The count must change at the start as well as at
    // the end, or the first end would remove the skill.
    const bool isHeld = use.target.Parts().ledger.Hold(magic_AutoSkill, use.Plain(0), use.isEnd);
    if (!use.isEnd)
        use.target.AddAutoSkill(use.Plain(0), use.Plain(1));
    else if (!isHeld)
        use.target.RemoveAutoSkill(use.Plain(0));
}

// Cuts from several buffs add up under the id of the automatic skill, V0.
void SubAutoSkillCD(const MagicUse& use) { use.target.DicSubAutoSkillCD[use.Plain(0)] += use.Change(1); }

// The aura is filed under the id of the skill that brought it, which is all that its end needs to
// remove it.
void AddAura(const MagicUse& use) {
    Auras& auras = use.target.Parts().auras;
    if (use.isEnd)
        auras.Remove(use.skill.SkillId);
    else
        auras.Add(
            {use.skill.SkillId, SchoolTools::Int2Distance(use.Amount(0)), use.Plain(1), use.Plain(2), use.Plain(3)});
}

// Items hand their enchantments to the unit themselves.
void Enchant(const MagicUse& use) {
    if (use.isFromItem) return;

    // Both enchanting attributes share the count under magic_Enchant, so the enchantment V0 goes
    // only when the last holder of either kind has ended.
    const bool isHeld = use.target.Parts().ledger.Hold(magic_Enchant, use.Plain(0), use.isEnd);
    if (!use.isEnd)
        use.target.AddSkillEnchant(use.Plain(0), use.Plain(1));
    else if (!isHeld)
        use.target.RemoveSkillEnchant(use.Plain(0));
}

// V1 picks the field, counted from 0 in the order of GroupEnhance.
void EnhanceGroup(const MagicUse& use) {
    GroupEnhance& group = use.target.Parts().skills.Group(use.Plain(0));
    const std::variant<float*, int*> fields[] = {&group.AttackRate, &group.AddBulletLifeTime, &group.CdRate,
                                                 &group.DodgeRate,  &group.DefenceRate,       &group.IgnoreRate,
                                                 &group.AntiRate};
    // A negative V1 becomes a huge unsigned number, so the one comparison below turns it away too.
    const auto position = static_cast<std::size_t>(use.Plain(1));
    if (position >= std::size(fields)) return;

    // get_if returns a pointer to the stored pointer, hence the two stars. Floats go through the
    // ledger in thousandths; whole numbers have no rounding errors and are added directly.
    if (float* const* rate = std::get_if<float*>(&fields[position]))
        use.AddRate(**rate, use.Change(2));
    else
        *std::get<int*>(fields[position]) += use.Change(2);
}

// The first call learns of the end from a flag, the second from the sign of the amount.
void MinusTacticalSkillCD(const MagicUse& use) {
    use.target.Parts().skills.ChangeCooldownCut(use.Amount(0), use.isEnd);
    use.AddRate(use.target.tacticalSkillCDMagicTime, use.Change(1) * MillisecondsPerTick);
}

// V0 is 1 for the charge by time, 2 for that by hits, 3 for both.
void ChangeSkillEnergeRate(const MagicUse& use) {
    // The energy is the launcher's, not the target's. Without a launcher, or with one that has no
    // energy, nothing happens.
    SkillEnergyInfo* energy = use.launcher ? use.launcher->skillEnergyInfo.get() : nullptr;
    if (!energy) return;

    // The sums are kept in the launcher's ledger, next to the fields they belong to. Start and end
    // must use the same ledger, or the end would find no sum to take from.
    AttributeLedger& ledger = use.launcher->Parts().ledger;
    if (use.Plain(0) == 1 || use.Plain(0) == 3) ledger.AddRate(energy->EnergyRate[0], use.Change(1));
    if (use.Plain(0) == 2 || use.Plain(0) == 3) ledger.AddRate(energy->EnergyRate[1], use.Change(1));
}

// The maximum is shared by the whole team, so a change through one unit counts for all.
void AddSkillEnergyMax(const MagicUse& use) {
    AttributeLedger& ledger = use.target.Parts().ledger;
    if (use.isEnd) {
        // A share can't be computed again at the end: 100 thousandths of 1000 add 100, but of the
        // new 1100 they would be 110. With nothing remembered, Recall gives 0 and the maximum
        // stays.
        SingleFighting::TeamMaxEnergy -= ledger.Recall(magic_AddSkillEnergyMax, use.skill.SkillId);
        return;
    }

    // V0 = 0 means that V1 is in points; otherwise it is in thousandths of the present maximum,
    // rounded down for positive amounts.
    const int points = use.Plain(0) == 0 ? use.Amount(1) : SingleFighting::TeamMaxEnergy * use.Amount(1) / 1000;
    ledger.Remember(magic_AddSkillEnergyMax, use.skill.SkillId, points);
    SingleFighting::TeamMaxEnergy += points;
}

// Replacements are filed under the skill that brought them, so its end takes back only what goes
// by that id.
void ChangeWeaponSkill(const MagicUse& use) {
    SkillBook& skills = use.target.Parts().skills;
    if (use.isEnd)
        skills.RemoveReplacement(use.skill.SkillId);
    else
        skills.AddReplacement({use.skill.SkillId, use.Plain(0), use.Plain(1), use.Plain(2), use.Plain(3) == 1});
}

// `wanted` holds the four parts of a template id and a level.
void LendWeapon(SchoolPlayerController& girl, SkillBook& skills, const std::array<int, 5>& wanted) {
    const auto [genre, detail, particular, grade, level] = wanted;
    // If this succeeds, no weapon is created and ownWeapon stays as it was.
    if (girl.ChangeHasWeapon(genre, detail, particular, grade, level)) return;

    const auto weapon = ItemMgr::CreateItemAs<WeaponItem>(genre, detail, particular, grade);
    if (!weapon) return;

    weapon->SetLevel(std::max(level, 1));
    // Only the first loan notes her own weapon. A second buff on top would otherwise note the lent
    // weapon as hers. This must happen before ChangeWeapon replaces the weapon.
    if (!skills.ownWeapon) {
        skills.ownWeapon = girl.fightingData->Weapon;
        girl.lastWeaponGDPL = girl.GetCurrentWeaponGDPL();
    }
    girl.soonWeaponGDPL.assign(wanted.begin(), wanted.end());
    girl.fightingData->ChangeWeapon(weapon);
}

void ReturnWeapon(SchoolPlayerController& girl, SkillBook& skills) {
    girl.lastWeaponGDPL.clear();
    girl.soonWeaponGDPL.clear();
    // The exchange empties the slot, so a second return does nothing and the next loan notes her
    // weapon anew.
    if (const auto own = std::exchange(skills.ownWeapon, nullptr)) girl.fightingData->ChangeWeapon(own);
}

// She gets her own weapon back when the last of these buffs ends. Either change waits for the end of a tactical skill.
void ChangeWeapon(const MagicUse& use) {
    const Engine::Ref<SchoolPlayerController> girl = use.target.PlayerController;
    // Counted before any return, so that starts and ends stay paired.
    const bool isHeld = use.Hold();
    if (!girl || (use.isEnd && isHeld)) return;

    const std::array<int, 5> wanted{use.Plain(0), use.Plain(1), use.Plain(2), use.Plain(3), use.Plain(4)};
    // Everything is captured by value, since this may run after the buff's call has returned. By
    // then the girl or her parts may be gone, so they are looked up again.
    const auto change = [girl, wanted, isHeld] {
        if (!girl || !girl->fightingData || !girl->HasDamageCom()) return;

        SkillBook& skills = girl->DamageCom()->Parts().skills;
        if (isHeld)
            LendWeapon(*girl, skills, wanted);
        else
            ReturnWeapon(*girl, skills);
    };

    // A change also waits while others are queued, to keep their order. If a return overtook a
    // loan that still waits, she would keep the lent weapon.
    if (girl->IsSkill() || !girl->DealyPool.empty())
        girl->DealyPool.emplace_back(change);
    else
        change();
}

constexpr KNpcAttribModifyFunc::Handler SkillAttributes[] = {
    {magic_AutoSkill, GrantAutoSkill},
    {magic_AutoSkill2, GrantAutoSkill},
    {magic_AutoSkill3, GrantAutoSkill},
    {magic_AutoBuffByEvEn, GrantAutoSkill},
    {magic_SubAutoSkillCD, SubAutoSkillCD},
    {magic_AddAura, AddAura},
    {magic_Enchant, Enchant},
    {magic_SpecialEnchant, Enchant},
    {magic_GroupEnhance, EnhanceGroup},
    {magic_MinusTacticalSkillCD, MinusTacticalSkillCD},
    {magic_ChangeSkillEnergeRate, ChangeSkillEnergeRate},
    {magic_AddSkillEnergyMax, AddSkillEnergyMax},
    {magic_ChangeWeaponSkill, ChangeWeaponSkill},
    {magic_ChangeWeapon, ChangeWeapon},
};
} // namespace

std::span<const KNpcAttribModifyFunc::Handler> KNpcAttribModifyFunc::SkillHandlers() { return SkillAttributes; }
} // namespace Game
