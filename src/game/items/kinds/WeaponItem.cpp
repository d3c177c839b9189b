/*
 * Works out a weapon's statistics from its template row, its level, its fitted parts and its
 * skills. RefreshLevelInfo ties this together: it resets the skill effects, gathers the skills
 * into AllSkills, has them applied, then adds the row's values for the level. The getters combine
 * those stored results with rates summed live over the parts, so a stored value such as the power
 * lags behind a change until the next refresh. Previews put a part into its slot for a moment,
 * read the same getters and then refresh again. The rune slots and the texts for the screens stay
 * outside that calculation.
 */
#include "game/items/kinds/WeaponItem.h"
#include "core/Capped.h"
#include "core/Logger.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SkillData.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/TableNumbers.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/kinds/RuneItem.h"
#include "game/online/FightConfig.h"

namespace Game {
using namespace Engine;

namespace {
// Part values are whole ten-thousandths, so 2500 stands for a rate of 0.25.
constexpr float PartValuesPerRate = 10000;
// Bounds the list of descriptions, whatever end level the caller asks for.
constexpr int MaxShownLevels = 1000;

// Returns a copy of the inventory's part with the values that the server has reported, or null.
std::shared_ptr<OriginalItem> CopyOfOwnedPart(std::uint32_t guid) {
    // Guid 0 marks an empty slot and skips the lookup.
    const auto owned = guid == 0 ? nullptr : EquipManager::GetOriginal(guid);
    if (!owned) return nullptr;

    // The weapon gets an item of its own, so writing the reported values below leaves the
    // inventory's object alone.
    auto copy = ItemMgr::CreateItemAs<OriginalItem>(owned->G(), owned->D(), owned->P(), owned->L());
    const auto values = EquipManager::GetPartData(guid);
    // Without reported values the copy keeps what its creation gave it, and the owned part's
    // affixes are not taken over either.
    if (!copy || !values) return copy;

    // The reported values are matched by position, so their order has to stay attack, crit rate,
    // attack speed, break.
    std::tie(copy->Attack, copy->CritRate, copy->AttSpeed, copy->Break) = std::tuple_cat(*values);
    copy->OrgAffixType = owned->OrgAffixType;
    copy->OrgAffixLevel = owned->OrgAffixLevel;
    copy->NewAffixType = owned->NewAffixType;
    copy->NewAffixLevel = owned->NewAffixLevel;
    copy->SpAffixType = owned->SpAffixType;
    copy->SpAffixLevel = owned->SpAffixLevel;
    return copy;
}

// A missing row is logged but still returned as null, so callers have to test the result before
// they use it.
std::shared_ptr<WeaponPartsAffix> AffixOrError(int type) {
    auto affix = ItemMgr::GetAffix(type);
    if (!affix) Logger::Error("词缀类型：{0} 配置不存在！", type);
    return affix;
}

// Stands behind the rune bonus properties, which keep their names for readers but yield 0.
int NoRuneBonus() { return 0; }
} // namespace

template <class Reader>
void WeaponItem::DescribeMembers(Reader& d) {
    using Row = WeaponItemBaseInfo;
    MEMBERS(WeaponItem, MainSkillLevel, PassiveSkill, PassiveSkillLevel, RecastSkill, RecastSkillLevel, parts,
            AffixSkill, SpAffixSkill, EquipRune, EquipRuneID, tmpEquipRune, baseAddAtk, addAtkRate, baseAddHp,
            addHpRate, baseAddDef, addDefRate, AttackPrepareTime, TimeBetweenShots, AttackFrozeTime, StopFireTime,
            AddMeleeSpeed, bulletLifeTime, bulletLimitNum, BaseMaxAmmo, MaxAmmo, CurrentAmmo, everAttack, isOverAmmo)
    MEMBERS(WeaponItem, GetWeaponPower, RefreshParts, InitAffixSkill, GetPartsAttack, GetPartsCritRate,
            GetPartsAttSpeed, GetPartsBreakRate, CheckOriginalIn, GetOriginalByType, GetAffixPoint, GetSpAffix,
            GetPreviewInfo, GetPreviewAffix, GetPreviewSpSkill, SetEquipRune, GetEquipRune, TestEquipRune,
            GetRunePassiveSkills, GetWeaponTypeName, GetWeaponPowerStr, GetSkillDescriptionBySkill,
            GetSkillDescriptionCreateWeapon, ResetCurrAmmo, SetAmmoRate, ChangeBulletTime, RecoverBulletTime)
    PROPERTIES(WeaponItem, TemplateInfo, WeaponType, WeaponControllerType, MainSkill, DeputySkill, SpecialSkill, Skills,
               WeaponGirlSkills, FightingIcon, AutoSetTarget, ItemBlueprint, SkillLevel, Power, AttackDamage, AddHp,
               AddDef, shield, CritRate, CritDamage, BreakRate, ATKSpeed, ScatterBulletNum, StorageTime, WeaponTypeName,
               AttributeTypeName, AttributeTypeIcon, IconWeaponType)
    d.Member("AddAmmo", Overload<void(int)>(&WeaponItem::AddAmmo));
    // Both overloads share one name, so the argument's type decides between a number of shots and
    // a share of the capacity.
    d.Member("AddAmmo", Overload<void(float)>(&WeaponItem::AddAmmo));
    d.Property("MoveSpeedPer", &WeaponItem::MoveSpeedPer, &WeaponItem::SetMoveSpeedPer);
    d.Property("FireSpeedPer", &WeaponItem::FireSpeedPer, &WeaponItem::SetFireSpeedPer);
    d.Property("PreviewPrefab", &WeaponItem::FromTemplate<&Row::PreviewPrefab>);
    d.Property("DoubleWeaponPose", &WeaponItem::FromTemplate<&Row::DoubleWeaponPose>);
    d.Property("PoseEff", &WeaponItem::FromTemplate<&Row::PoseEff>);
    d.Property("StorageingEffPath", &WeaponItem::FromTemplate<&Row::StorageingEffPath>);
    d.Property("StoragedEffPath", &WeaponItem::FromTemplate<&Row::StoragedEffPath>);
    d.Property("CacheWeaponEffects", &WeaponItem::FromTemplate<&Row::CacheWeaponEffects>);
    d.Constant("MAX_EQUIP_RUNE_COUNT", MAX_EQUIP_RUNE_COUNT);
    for (const char* name : {"AddHpByRune", "AddDefenseByRune", "AddDamageByRune", "TmpAddHpByRune",
                             "TmpAddDefenseByRune", "TmpAddDamageByRune"})
        d.Property(name, &NoRuneBonus);
}

REGISTER(WeaponItem)

void WeaponItem::Init(Part g, Part d, Part p, Part l) {
    BaseItem::Init(g, d, p, l);
    // Resizing keeps the entries that exist, so only slot 0, and slot 1 if the row has a second
    // skill, are overwritten here.
    PassiveSkill.resize(SkillSlots);
    PassiveSkill[0] = Info().PassiveSkill1;
    if (Info().PassiveSkill2 >= 1) PassiveSkill[1] = Info().PassiveSkill2;

    EquipItem::Init(G(), D(), P(), L());
    ResetCurrAmmo();
}

// The order matters. Effects are reset before the skills add to them, the skills are collected
// before they are applied, and the row's values are read last because they are multiplied by the
// scales that the skills have set. Skipping the reset would add the same bonuses again at each
// refresh.
void WeaponItem::RefreshLevelInfo() {
    EquipItem::RefreshLevelInfo();
    PassiveSkillLevel.resize(SkillSlots); // scripts may have replaced the list
    // A passive skill's level is one above the breakthrough level, so a weapon without a
    // breakthrough has its passives at level 1.
    PassiveSkillLevel[0] = BreakthroughLevel() + 1;
    if (Info().PassiveSkill2 > 0) PassiveSkillLevel[1] = BreakthroughLevel() + 1;

    ResetSkillEffects();
    CollectSkills();
    ApplyAllSkills();
    // Built at the first refresh and kept, since the two keys depend on the template's skills and
    // not on the level.
    if (!PassiveSkillEnchants) {
        PassiveSkillEnchants.emplace();
        ItemMgr::AddEnchantKey(*PassiveSkillEnchants, Info().PassiveSkill1);
        ItemMgr::AddEnchantKey(*PassiveSkillEnchants, Info().PassiveSkill2);
    }

    ReadPrefabValues();
    // Needs the parts that CollectSkills has refreshed, because their attack rate multiplies the
    // power.
    power = GetWeaponPower(0);
}

// Rates and scales start at 1 and flat values at 0, the neutral values for the sums in
// UseEquipMagic. The metres walked towards the next earned shot are dropped too.
void WeaponItem::ResetSkillEffects() {
    ammoRate = 1;
    // The largest float means that the weapon can't charge; it stays unless a skill sets a time.
    storageTime = std::numeric_limits<float>::max();
    storageScale = 1;
    prepareScale = 1;
    needMove = -1;
    moveAddAmmo = 0;
    moveDis = 0;
    baseAddAtk = baseAddHp = baseAddDef = 0;
    addAtkRate = addHpRate = addDefRate = 1;
    AddMeleeSpeed = 0;
    // Lifetime and limit start from the main skill's own values, and other skills add to them.
    bulletLifeTime = SkillData::GetBulletLifeTime(MainSkill());
    bulletLimitNum = SkillData::GetBulletLimitNum(MainSkill());
}

std::vector<SkillInfo> WeaponItem::PassiveSkills() const {
    std::vector<SkillInfo> skills;
    // Both lists are public and may differ in length, so the shorter one sets the end. A slot
    // counts only if its skill and its level are both positive.
    for (std::size_t slot = 0; slot < std::min(PassiveSkill.size(), PassiveSkillLevel.size()); ++slot)
        if (PassiveSkill[slot] > 0 && PassiveSkillLevel[slot] > 0)
            skills.emplace_back(PassiveSkill[slot], PassiveSkillLevel[slot]);
    return skills;
}

// Only appends, so AllSkills has to be empty of the last refresh's skills by now. The parts come
// before the affixes and those before the affix skills, as each step reads what the one before it
// has stored.
void WeaponItem::CollectSkills() {
    AllSkills.emplace_back(Info().BaseSkill, Level());
    std::ranges::copy(PassiveSkills(), std::back_inserter(AllSkills));
    RefreshParts();
    InitAffixSkill();
    AddAffixSkills();
    AllSkills.emplace_back(Info().OtherSkill, 1);
}

void WeaponItem::AddAffixSkills() {
    for (const auto& [type, points] : AffixSkill) {
        const auto affix = AffixOrError(type);
        // The points of all fitted parts together decide the level. An affix without a row, or
        // with too few points for level 1, gives no skill.
        const int affixLevel = affix ? affix->GetSkillLevel(points) : 0;
        if (affixLevel < 1) continue;
        for (const int skill : affix->Skills) AllSkills.emplace_back(skill, affixLevel);
    }

    for (const int type : SpAffixSkill) {
        const auto affix = AffixOrError(type);
        if (!affix) continue;
        // Special affixes have no points, so their skills are fixed at level 1.
        for (const int skill : affix->Skills) AllSkills.emplace_back(skill, 1);
    }
}

// Adds one skill's effects to the running totals. Rates add up and don't compound: two skills with
// an attack rate of 0.1 each take addAtkRate from 1 to 1.2, not to 1.21. The storage and prepare
// scales shrink instead. The charge time and the walking reward are assigned, so the last skill
// that has them wins.
void WeaponItem::UseEquipMagic(int skillId, int skillLevel, const EnchantMap& enchants) {
    const auto magic = DamageConfig::Instance->GetSkillMagic(skillId, skillLevel, enchants);
    if (!magic) return;
    const auto rateOf = [&](int attribute) { return TableNumbers::Int2Rate(magic->Value(attribute)); };

    ammoRate += rateOf(magic_Weapon_AddMaxAmmo);
    storageScale -= rateOf(magic_Weapon_MinusStorageRate);
    prepareScale -= rateOf(magic_Weapon_MinusPrepareTime);
    addAtkRate += rateOf(magic_Weapon_AddAtkRate);
    baseAddAtk += magic->Value(magic_Weapon_AddAtkValue);
    addHpRate += rateOf(magic_Weapon_AddHpRate);
    baseAddHp += magic->Value(magic_Weapon_AddHpValue);
    AddMeleeSpeed += rateOf(magic_Weapon_AddMeleeSpeed);
    bulletLifeTime += rateOf(magic_AddBulletLifeTime);

    if (const auto* charge = magic->Find(magic_Weapon_SetStorageTime))
        storageTime = TableNumbers::Int2Time(charge->At(0));
    if (const auto* byMove = magic->Find(magic_Weapon_AddAmmoByMove)) {
        needMove = TableNumbers::Int2Distance(byMove->At(0));
        moveAddAmmo = byMove->At(1);
    }
    // The first value names the skill whose limit grows, so a bonus for another skill is ignored.
    if (const auto* limit = magic->Find(magic_AddBulletLimitNum); limit && limit->At(0) == MainSkill())
        bulletLimitNum += limit->At(1);
}

// Flat values add to what the skills have put in.
void WeaponItem::ReadPrefabValues() {
    const WeaponItemBaseInfo& row = Info();
    // Uses prepareScale as the skills have left it, so this has to run after they are applied.
    AttackPrepareTime = TableNumbers::Int2Time(AtLevel(row.AttackPrepareTime)) * prepareScale;
    TimeBetweenShots = ShotInterval();
    AttackFrozeTime = TableNumbers::Int2Time(AtLevel(row.AttackFrozeTime));

    BaseMaxAmmo = AtLevel(row.MaxAmmo);
    MaxAmmo = Cut(ammoRate * static_cast<float>(BaseMaxAmmo));
    StopFireTime = TableNumbers::Int2TimeWeapon(AtLevel(row.StopFireTime));
    // The row holds thousandths of a second for each shot: 250 becomes 0.25.
    recoverySeconds = static_cast<float>(AtLevel(row.RecoverBulletRate)) / 1000;
    reloadSeconds = TableNumbers::Int2TimeWeapon(AtLevel(row.ChangeBulletTime));

    baseAddHp += AtLevel(row.AddHp);
    baseAddDef += AtLevel(row.AddDef);
    baseAddAtk += AtLevel(row.AttackDamage);
}

// The parts' attack speed divides the interval: a rate of 0.25 turns 0.5 seconds into 0.4.
// WithPart calls this again for a trial part.
float WeaponItem::ShotInterval() const {
    return TableNumbers::Int2TimeWeapon(AtLevel(Info().TimeBetweenShots)) / (1 + GetPartsAttSpeed());
}

EquipLevelInfo WeaponItem::GetLevelInfo() const {
    EquipLevelInfo info = EquipItem::GetLevelInfo();
    info.PassiveSkillLevel = PassiveSkillLevel;
    return info;
}

// Returns the row itself and not a copy. The cast is unchecked, so itemTemplate has to hold a
// weapon's row.
std::shared_ptr<WeaponItemBaseInfo> WeaponItem::TemplateInfo() const {
    return std::static_pointer_cast<WeaponItemBaseInfo>(itemTemplate);
}

void WeaponItem::SetMoveSpeedPer(int value) { TemplateInfo()->MoveSpeedPer = value; }

void WeaponItem::SetFireSpeedPer(int value) { TemplateInfo()->FireSpeedPer = value; }

std::string WeaponItem::ItemBlueprint() const {
    return WeaponType() == emWeaponType::SDQ ? "SchoolWeaponSdq" : "SchoolWeaponBase";
}

float WeaponItem::GetWeaponPower(int nAddLevel) const {
    // Added in 64 bits, so that a large nAddLevel can't overflow before the sum is capped.
    const int atLevel = Capped(std::int64_t{Level()} + nAddLevel);
    const std::vector<int>& melee = Info().MeleeSkillLimit; // pairs of a limit and a skill
    if (melee.empty()) return SkillData::GetSkillPower(MainSkill(), atLevel) * (1 + GetPartsAttack());

    float sum = 0;
    // The skills sit at the odd indices. With four entries, the powers of the skills at 1 and 3
    // are added and halved, which makes the result an average over the combo and not its total.
    for (std::size_t i = 1; i < melee.size(); i += 2) sum += SkillData::GetSkillPower(melee[i], atLevel);
    const std::size_t pairs = (melee.size() + 1) / 2;
    return sum / static_cast<float>(pairs) * (1 + GetPartsAttack());
}

int WeaponItem::AttackDamage() const { return Cut(addAtkRate * static_cast<float>(baseAddAtk)); }

int WeaponItem::AddHp() const { return Cut(addHpRate * static_cast<float>(baseAddHp)); }

int WeaponItem::AddDef() const { return Cut(addDefRate * static_cast<float>(baseAddDef)); }

int WeaponItem::shield() const { return AtLevel(Info().Shield); }

int WeaponItem::CritRate() const {
    return Cut((1 + GetPartsCritRate()) * static_cast<float>(AtLevel(Info().AddCritRate)));
}

float WeaponItem::CritDamage() const { return TableNumbers::Int2Rate(AtLevel(Info().AddCritDamage)); }

// The parts' attack rate lowers the result while their break rate raises it. A base of 2 with a
// break rate of 0.2 and an attack rate of 0.5 gives 2 * 1.2 / 1.5 = 1.6.
float WeaponItem::BreakRate() const { return Info().BreakRate * (1 + GetPartsBreakRate()) / (1 + GetPartsAttack()); }

// An interval of 0 gives a speed of 0 instead of a division by zero.
float WeaponItem::ATKSpeed() const { return TimeBetweenShots > 0 ? 1 / TimeBetweenShots : 0; }

int WeaponItem::ScatterBulletNum() const {
    // The first skill with a positive count decides, in the order of the template's list; 0 means
    // that none scatters.
    for (const int skill : Skills())
        if (const int bullets = SkillData::GetScatterBulletNum(skill, 1); bullets > 0) return bullets;
    return 0;
}

// The order fixes the slot numbers: index 0 is slot 1 in GetOriginalByType and in a part's detail
// number.
std::array<int, 4> WeaponItem::PartGuids() const { return {BarrelGuid, AmmoGuid, SightGuid, GripGuid}; }

void WeaponItem::RefreshParts() {
    // Online the list is filled elsewhere, and rebuilding it from the inventory would overwrite
    // it.
    if (Online::FightConfig::IsOnline()) return;

    parts.clear();
    // An empty slot still takes a null entry, which keeps the index equal to the slot.
    for (const int guid : PartGuids()) parts.push_back(CopyOfOwnedPart(guid));
}

// Rebuilds both affix lists from the parts, so it has to follow every change to them. Points of
// the same type add up across parts.
void WeaponItem::InitAffixSkill() {
    AffixSkill.clear();
    SpAffixSkill.clear();
    for (const auto& part : parts) {
        if (!part) continue;

        for (std::size_t i = 0; i < std::min(part->OrgAffixType.size(), part->OrgAffixLevel.size()); ++i) {
            const int packed = part->OrgAffixLevel[i];
            // One number packs two amounts of points, in its low 16 bits and in the 15 bits above
            // them; the sign bit is masked out. 0x00020003 gives 3 + 2 = 5 points.
            AffixSkill[part->OrgAffixType[i]] += (packed & 0xFFFF) + (packed >> 16 & 0x7FFF);
        }

        const int special = part->SpAffixType & 0xFFFF;
        // The threshold is tested on the whole number, but only its low 16 bits are kept as the
        // type. A special affix on two parts is listed once.
        if (part->SpAffixType >= 2 && std::ranges::count(SpAffixSkill, special) == 0) SpAffixSkill.push_back(special);
    }
}

// Sums one value over the fitted parts before dividing: 500 and 250 make a rate of 0.075.
float WeaponItem::PartsRate(int OriginalItem::*value) const {
    int sum = 0;
    for (const auto& part : parts)
        if (part) sum += (*part).*value;
    return static_cast<float>(sum) / PartValuesPerRate;
}

float WeaponItem::GetPartsAttack() const { return PartsRate(&OriginalItem::Attack); }

float WeaponItem::GetPartsCritRate() const { return std::max(PartsRate(&OriginalItem::CritRate), -1.0f); }

float WeaponItem::GetPartsAttSpeed() const { return PartsRate(&OriginalItem::AttSpeed); }

float WeaponItem::GetPartsBreakRate() const { return PartsRate(&OriginalItem::Break); }

bool WeaponItem::CheckOriginalIn(std::uint32_t guid) const {
    return std::ranges::count(PartGuids(), static_cast<int>(guid)) > 0;
}

std::shared_ptr<OriginalItem> WeaponItem::GetOriginalByType(int type) const {
    const auto guids = PartGuids();
    return type >= 1 && type <= std::ssize(guids) ? EquipManager::GetOriginal(guids[type - 1]) : nullptr;
}

std::vector<std::vector<int>> WeaponItem::GetAffixPoint() const {
    std::vector<std::vector<int>> pairs;
    for (const auto& [type, points] : AffixSkill) pairs.push_back({type, points});
    return pairs;
}

// Returns what `read` finds while the part is in its slot, which its detail number names.
auto WeaponItem::WithPart(const std::shared_ptr<OriginalItem>& part, auto read) {
    // Starts from the inventory's current parts, so the preview differs from the weapon in one
    // slot only. A null part, or one whose number fits no slot, previews the weapon as it is.
    RefreshParts();
    const auto fitted = parts;
    if (part && part->D() >= 1 && part->D() <= parts.size()) parts[part->D() - 1] = part;
    InitAffixSkill();
    // ATKSpeed reads this stored interval, so it has to be recomputed for the trial part. The
    // other previewed values take the parts' rates live.
    TimeBetweenShots = ShotInterval();
    // Kept by value, because the refresh below rebuilds the lists that it was read from.
    const auto result = read();

    parts = fitted;
    // Also recomputes the affixes and the shot interval that the trial has changed.
    RefreshLevelInfo();
    return result;
}

std::vector<float> WeaponItem::GetPreviewInfo(const std::shared_ptr<OriginalItem>& part) {
    return WithPart(part, [this] {
        return std::vector{GetWeaponPower(0), static_cast<float>(CritRate()), ATKSpeed(), BreakRate()};
    });
}

std::vector<std::vector<int>> WeaponItem::GetPreviewAffix(const std::shared_ptr<OriginalItem>& part) {
    return WithPart(part, [this] { return GetAffixPoint(); });
}

std::vector<int> WeaponItem::GetPreviewSpSkill(const std::shared_ptr<OriginalItem>& part) {
    return WithPart(part, [this] { return SpAffixSkill; });
}

// An index outside the slots is ignored. The guid is stored beside the rune, so GetEquipRune can
// repeat the lookup if it finds nothing now.
void WeaponItem::SetEquipRune(int nIdx, std::uint32_t guid) {
    if (nIdx < 0 || nIdx >= MAX_EQUIP_RUNE_COUNT) return;
    EquipRuneID[nIdx] = guid;
    EquipRune[nIdx] = EquipManager::Instance().GetRune(guid);
}

std::uint32_t WeaponItem::GetEquipRune(int nIdx) {
    if (nIdx < 0 || nIdx >= MAX_EQUIP_RUNE_COUNT) return 0;

    auto& rune = EquipRune[nIdx];
    // Looks the rune up again while the slot is null, which picks up a rune that reached the
    // inventory after its guid was set.
    if (!rune) rune = EquipManager::Instance().GetRune(EquipRuneID[nIdx]);
    return rune ? rune->Guid : 0;
}

void WeaponItem::TestEquipRune(const std::vector<Value>& runeIdArr) {
    // Surplus guids are ignored, and slots beyond a short list keep their trial runes. The slots
    // fill in order, so a throw leaves the earlier ones changed.
    for (std::size_t slot = 0; slot < std::min(runeIdArr.size(), tmpEquipRune.size()); ++slot)
        tmpEquipRune[slot] = EquipManager::Instance().GetRune(Text::To<std::uint32_t>(Text::Of(runeIdArr[slot])));
}

std::string WeaponItem::GetWeaponTypeName(emWeaponType type) {
    // Only the types from SQ to TSL, and HJT, have a text of their own; others give the literal
    // "NULL".
    const bool hasName = (type >= emWeaponType::SQ && type <= emWeaponType::TSL) || type == emWeaponType::HJT;
    return hasName ? Localization::Get(Text::Format("ui.WeaponType_{0}", type)) : "NULL";
}

std::string WeaponItem::WeaponTypeName() const {
    if (WeaponType() != emWeaponType::JJQ) return GetWeaponTypeName(WeaponType());

    const bool isHeavy = FireSpeedPer() < 1; // she can't walk while she fires
    return Localization::Get(isHeavy ? "ui.WeaponType_JJQ_H" : "ui.WeaponType_JJQ_L");
}

std::string WeaponItem::AttributeTypeName() const {
    return Localization::Get(Text::Format("ui.AttributeType{0}", static_cast<int>(AttributeType())));
}

std::string WeaponItem::AttributeTypeIcon() const {
    switch (AttributeType()) {
    case emAttributeType::Body:
        return "Skill/icon_wp1_sd.png";
    case emAttributeType::Machine:
        return "Skill/icon_wp3_fs.png";
    case emAttributeType::Ghost:
        return "Skill/icon_wp2_ys.png";
    default:
        return "Null";
    }
}

std::string WeaponItem::GetWeaponPowerStr(int nAddLevel) const {
    return Text::Format("{0:0.#%}", GetWeaponPower(nAddLevel));
}

std::vector<SkillDesc> WeaponItem::GetSkillDescription() {
    std::vector<SkillDesc> list;
    for (const SkillInfo& skill : PassiveSkills()) AddSkillDescription(list, skill.Id, skill.Level);
    return list;
}

// Lists one level after another, both ends included. From level 1 to 5000 it stops at 1000, and an
// end below the start gives an empty list.
std::vector<SkillDesc> WeaponItem::GetSkillDescriptionBySkill(int skillid, int skilllevel, int endlevel) const {
    std::vector<SkillDesc> list;
    // Counted in 64 bits, so that neither this sum nor the loop's increment overflows near the
    // largest int.
    const std::int64_t last = std::min<std::int64_t>(endlevel, std::int64_t{skilllevel} + MaxShownLevels - 1);
    for (std::int64_t atLevel = skilllevel; atLevel <= last; ++atLevel)
        AddSkillDescription(list, skillid, static_cast<int>(atLevel));
    return list;
}

std::vector<SkillDesc> WeaponItem::GetSkillDescriptionCreateWeapon(int skillid, int skilllevel) const {
    std::vector<SkillDesc> list;
    AddSkillDescriptionBySkill(list, skillid, skilllevel);
    return list;
}

EquipAttribute WeaponItem::GetEquipAttribute() {
    // Makes the stored totals and AllSkills current before they are copied.
    RefreshLevelInfo();

    EquipAttribute shown{.Hp = baseAddHp,
                         .HpRate = addHpRate,
                         .ATK = baseAddAtk,
                         .AtkRate = addAtkRate,
                         .AmmoMax = MaxAmmo,
                         .AmmoNum = 1,
                         .Power = power,
                         .Shield = static_cast<float>(shield()),
                         .ATKSpeed = ATKSpeed()};
    for (const SkillInfo& skill : AllSkills) {
        // The template's two passive skills are left out of the shown totals, though the refresh
        // has collected them.
        if (skill.Id != Info().PassiveSkill1 && skill.Id != Info().PassiveSkill2)
            ItemMgr::AddSkillEquipAttribute(&shown, skill.Id, skill.Level, Enchants);
    }
    // Added and not assigned, because the skills above may have put crit values in already.
    shown.CritRate += TableNumbers::Int2Rate(CritRate());
    shown.CritDamage += CritDamage();
    return shown;
}

bool WeaponItem::IsUISubAttribute(std::string_view attName) const {
    // These four are the main attributes; any other name counts as a sub-attribute.
    return attName != "ATK" && attName != "Power" && attName != "Hp" && attName != "ATKSpeed";
}
} // namespace Game
