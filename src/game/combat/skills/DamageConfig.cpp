/*
 * Answers combat's questions about skills, hurt animations, deaths, summons and damage factors.
 * The answers come from GameConfig rows, from the indexes in `tables` and from the constants that
 * the class inherits. Skill lookups run through the small helpers at the top, which turn a missing
 * row into a zero value or null, so the getters need few checks of their own. Nearly everything
 * here only reads; the exceptions are the relation flags cached in a skill's row, the list of
 * piercing rebound skills, and the skill that GetDamageAnimTime may cause to be built.
 */
#include "game/combat/skills/DamageConfigTables.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Skills.h"
#include "game/config/records/Units.h"

namespace Game {
namespace {
using enum emSkillType;

// Returns a column of the skill's row, or its zero value without a row.
template <class T>
T Column(int skillId, T FightSkillBaseInfo::*column) {
    const auto skill = GameConfig::GetFightSkillBaseInfo(skillId);
    // The zero value of an enum column is its value 0, so a caller can't tell a missing skill from
    // a row that holds 0. IsValidSkill makes that difference.
    return skill ? (*skill).*column : T{};
}

// Returns the row that `find` gives for the ChildID of a skill of that type.
auto SubRow(int skillId, emSkillType type, auto find) -> decltype(find(0)) {
    const auto skill = GameConfig::GetFightSkillBaseInfo(skillId);
    // ChildID is an id in a different table for each skill type, so the type has to match before
    // the number means anything to `find`.
    return skill && skill->SkillType == type ? find(skill->ChildID) : nullptr;
}

// Returns the range row of the skill's ChildID, whatever the skill's type, without logging a miss.
std::shared_ptr<RangeDamageBaseInfo> AnyRangeRow(int skillId) {
    const auto skill = GameConfig::GetFightSkillBaseInfo(skillId);
    return skill ? GameConfig::GetRangeDamageBaseInfo(skill->ChildID, /*hint=*/false) : nullptr;
}

bool Contains(const std::vector<int>& list, int value) { return std::ranges::find(list, value) != list.end(); }

// Keeps the start and the end together for the two getters that each return one half. Other
// animations get 0 and 0, a part without length.
std::pair<float, float> DamageAnimPool(emDamageAnim anim) {
    switch (anim) {
    case emDamageAnim::Normal:
        return {0.264f, 0.5f};
    case emDamageAnim::Left:
    case emDamageAnim::Right:
        return {0.428f, 0.526f};
    case emDamageAnim::Fly:
        return {0.46f, 0.57f};
    default:
        return {0.0f, 0.0f};
    }
}
} // namespace

std::shared_ptr<FightSkillBaseInfo> DamageConfig::GetSkillBaseInfo(int nSkillId) const {
    return GameConfig::GetFightSkillBaseInfo(nSkillId);
}

bool DamageConfig::IsValidSkill(int nSkillId) const { return GetSkillBaseInfo(nSkillId) != nullptr; }

emSkillGenre DamageConfig::GetSkillGenre(int nSkillId) const {
    return Column(nSkillId, &FightSkillBaseInfo::SkillGenre);
}

emSkillType DamageConfig::GetSkillType(int nSkillId) const { return Column(nSkillId, &FightSkillBaseInfo::SkillType); }

emDamageAnim DamageConfig::GetSkillDamageAnim(int nSkillId) const {
    return Column(nSkillId, &FightSkillBaseInfo::DamageAnim);
}

int DamageConfig::GetSkillBulletID(int nSkillId) const { return Column(nSkillId, &FightSkillBaseInfo::ChildID); }

std::string DamageConfig::GetClassName(int nSkillId) const { return Column(nSkillId, &FightSkillBaseInfo::ClassName); }

std::string DamageConfig::GetSkillAnimStateName(int nSkillId) const {
    return Column(nSkillId, &FightSkillBaseInfo::AnimStateName);
}

std::string DamageConfig::GetSkillCastSound(int nSkillId) const {
    return Column(nSkillId, &FightSkillBaseInfo::CastSound);
}

// The span views the row's own list instead of copying it, so it holds only while the row lives
// and LoadSkillGroup appends nothing to that list.
std::span<const int> DamageConfig::GetSkillGroup(int SkillId) const {
    const auto skill = GetSkillBaseInfo(SkillId);
    return skill ? skill->EnhanceGroup : std::span<const int>();
}

const std::vector<bool>& DamageConfig::GetSkillRelation(int nSkillId) const {
    // The function returns a reference, so the empty answer must outlive the call.
    static const std::vector<bool> none;
    const auto skill = GetSkillBaseInfo(nSkillId);
    if (!skill) return none;

    // Parsed on the first request and kept in the shared row, although the method is const. A
    // relation that parses to an empty list is parsed again at each call, with the same result.
    if (skill->RelationList.empty()) skill->RelationList = SchoolTools::StrToRelation(skill->Relation);
    return skill->RelationList;
}

std::shared_ptr<CameraShakeInfo> DamageConfig::GetSkillCameraShakeID(int nSkillId) const {
    const int id = Column(nSkillId, &FightSkillBaseInfo::CameraShakeId);
    // Ids below 1 stand for no shake, so the table isn't asked for them.
    return id < 1 ? nullptr : GameConfig::get<CameraShakeInfo>("CameraShakeInfo", id);
}

std::shared_ptr<FakeMotionInfo> DamageConfig::GetFakeMotionInfo(int nSkillId) const {
    const int id = Column(nSkillId, &FightSkillBaseInfo::FakeMotionID);
    return id < 1 ? nullptr : GameConfig::get<FakeMotionInfo>("FakeMotionInfo", id);
}

std::shared_ptr<BulletBaseInfo> DamageConfig::GetBulletBaseInfo(int SkillId, int ChildId) const {
    if (ChildId != 0) return GameConfig::GetBulletBaseInfo(ChildId);
    return SubRow(SkillId, emKSKILL_TYPE_BULLET, GameConfig::GetBulletBaseInfo);
}

std::shared_ptr<RangeDamageBaseInfo> DamageConfig::GetRangeDamageBaseInfo(int SkillId) const {
    // SubRow passes `find` nothing but the id, so the lambda supplies the second argument. The
    // hint is on here because the type has matched already and a row is expected, unlike in
    // AnyRangeRow.
    return SubRow(SkillId, emKSKILL_TYPE_RANGE,
                  [](int id) { return GameConfig::GetRangeDamageBaseInfo(id, /*hint=*/true); });
}

std::shared_ptr<BombingBaseInfo> DamageConfig::GetBombingBaseInfo(int SkillId) const {
    return SubRow(SkillId, emKSkILL_TYPE_BOMBING, GameConfig::GetBombingBaseInfo);
}

std::shared_ptr<BlinkBaseInfo> DamageConfig::GetBlinkBaseInfo(int SkillId) const {
    return SubRow(SkillId, emKSkILL_TYPE_BLINK, GameConfig::GetBlinkBaseInfo);
}

std::shared_ptr<MoveBaseInfo> DamageConfig::GetMoveBaseInfo(int SkillId) const {
    return SubRow(SkillId, emKSkILL_TYPE_MOVE, GameConfig::GetMoveBaseInfo);
}

std::string DamageConfig::GetSkillPositionEff(int nSkillId) const {
    const auto range = GetRangeDamageBaseInfo(nSkillId);
    return range ? range->PositionEff : "";
}

float DamageConfig::GetSkillDuration(int nSkillId) const {
    constexpr float DefaultSeconds = 2;
    // Checked apart from the range row, because a valid skill without such a row gets the default
    // and only an unknown skill gets -1.
    if (!IsValidSkill(nSkillId)) {
        Logger::Error("错误：skillInfo 为 null！");
        return -1;
    }

    const auto range = AnyRangeRow(nSkillId);
    // A duration of 0 counts as not set: a row with 0 gives 2 s, a row with 1.5 gives 1.5 s.
    return range && range->Duration != 0 ? range->Duration : DefaultSeconds;
}

Engine::Vec3 DamageConfig::GetSkillPositionOffset(int nSkillId) const {
    const auto range = AnyRangeRow(nSkillId);
    // The first three numbers are the offset and a fourth, if present, is the scale that
    // GetSkillEffectScale reads. With fewer than three the whole offset is zero; a partial one
    // isn't used.
    if (!range || range->EffectOffset.size() < 3) return {};
    return {range->EffectOffset[0], range->EffectOffset[1], range->EffectOffset[2]};
}

float DamageConfig::GetSkillEffectScale(int nSkillId) const {
    const auto range = AnyRangeRow(nSkillId);
    return range && range->EffectOffset.size() > 3 ? range->EffectOffset[3] : 1;
}

std::shared_ptr<FightSkillGroupInfo> DamageConfig::GetSkillGroupInfo(int groupId) const {
    return GameConfig::GetFightSkillGroupInfo(groupId);
}

std::shared_ptr<BulletEffectInfo> DamageConfig::GetBulletEffectInfo(int EffId) const {
    return GameConfig::GetBulletEffectInfo(EffId);
}

std::shared_ptr<MaskAttribute> DamageConfig::GetMaskAttribute(int nLevel) const {
    return GameConfig::get<MaskAttribute>(nLevel);
}

std::shared_ptr<CameraShakeInfo> DamageConfig::GetNorMonDeaShakeInfo() const {
    return GameConfig::get<CameraShakeInfo>(NorMonDeaShakeId);
}

float DamageConfig::GetFloatingSize(int WeaponType) const {
    // Weapon type 0 skips the lookup and keeps the size at 1, as does a type without a row.
    const auto size = WeaponType == 0 ? nullptr : GameConfig::GetFloatingSizeInfo(WeaponType);
    return size ? size->SizeScale : 1;
}

int DamageConfig::GetDestructibleDamage(emWeaponType type) const {
    if (type == emWeaponType::Null) return 0;

    const auto row = GameConfig::GetDestructibleDamageo(static_cast<int>(type));
    return row ? row->Damage : 0;
}

float DamageConfig::GetDamageRate(emAttributeType damage, emAttributeType defence) const {
    // As unsigned numbers, negative values become huge, so the one comparison with AttributeCount
    // rejects both ends of the range before the array is indexed.
    const auto attacker = static_cast<unsigned>(damage);
    const auto defender = static_cast<unsigned>(defence);
    if (attacker >= Tables::AttributeCount || defender >= Tables::AttributeCount) return 0;
    return tables->DicDamageRate[attacker][defender];
}

bool DamageConfig::IsSuperIgnore(int magicId, int index) const {
    const std::vector<int>* positions = tables->DicSuperIgnore.Find(magicId);
    // The table counts positions from 1 and callers count from 0, so index 0 looks for a 1 in the
    // list.
    return positions && Contains(*positions, index + 1);
}

int DamageConfig::GetNpcDeathEffKey(int tempID, emAttributeType type) const {
    // The monster is the outer loop, so the order is: this template with this attribute, this
    // template with any attribute, any template with this attribute, any template with any
    // attribute. A general row of the template therefore beats a row for all templates that names
    // the exact attribute. Swapping the loops would reverse that.
    for (const int monster : {tempID, Tables::AnyMonster}) {
        for (const int attribute : {static_cast<int>(type), Tables::AnyAttribute}) {
            const auto found = tables->DicNpcDeathEFF.find({monster, attribute});
            if (found != tables->DicNpcDeathEFF.end()) return found->second;
        }
    }
    return -1;
}

std::string DamageConfig::GetNpcDeathEFF(int tempID, emAttributeType type) const {
    const auto row = GameConfig::GetNpcDeathEffList().Get(GetNpcDeathEffKey(tempID, type));
    // "NormalDeath" marks a row without an effect of its own and reads the same as no row.
    // GetNpcDeathAudio still returns the sound of such a row.
    return row && row->Effect != "NormalDeath" ? row->Effect : "";
}

std::string DamageConfig::GetNpcDeathAudio(int tempID, emAttributeType type) const {
    const auto row = GameConfig::GetNpcDeathEffList().Get(GetNpcDeathEffKey(tempID, type));
    return row ? row->Audio : "";
}

int DamageConfig::GetEliteSummonId(int tempID) const {
    // The inner Get supplies the fallback: an entry for the template itself wins, and otherwise
    // the entry for any monster stands in.
    return tables->DicEliteSummon.Get(tempID, tables->DicEliteSummon.Get(Tables::AnyMonster));
}

std::string DamageConfig::GetSummonEff(int tempID) const { return tables->DicSummonEff.Get(tempID); }

float DamageConfig::GetCameraShakeScale(Engine::Vec3 vStart, std::optional<Engine::Vec3> vEnd) const {
    if (!vEnd) return 1;

    const float squaredDistance = (vStart - *vEnd).SquaredLength();
    float scale = 1;
    // The list holds pairs of a distance and a scale, with the distances ascending, since the loop
    // stops at the first one not exceeded. With {10, 0.5, 20, 0.2}, a distance of 10 keeps 1, 15
    // gives 0.5 and 25 gives 0.2. Squares are compared to spare the root, and a last number
    // without a partner is ignored.
    for (std::size_t i = 0; i + 1 < CameraShakeScale.size(); i += 2) {
        if (squaredDistance <= CameraShakeScale[i] * CameraShakeScale[i]) break;
        scale = CameraShakeScale[i + 1];
    }
    return scale;
}

float DamageConfig::GetReboundDamageRate(int hpRate) const {
    float rate = 1;
    // Pairs of an HP threshold and a rate, with the thresholds descending; the last threshold not
    // below hpRate decides. With thresholds 50 and 20, an hpRate of 60 keeps 1, 30 takes the rate
    // of 50, and 15 goes on to the rate of 20.
    for (std::size_t i = 0; i + 1 < ReboundDamageRate.size() && ReboundDamageRate[i] >= hpRate; i += 2)
        rate = SchoolTools::Int2Rate(ReboundDamageRate[i + 1]);
    return rate;
}

float DamageConfig::GetWhiteShieldDamageRate(int shieldLevel, float weaponPower, emWeaponType emType) const {
    const auto rateAt = [](const std::vector<int>& curve, int level) {
        return SchoolTools::Int2Rate(SchoolTools::ArrValue2IntbyLevel(curve, level));
    };
    // The shield level and the weapon power each pick a rate from their own curve, and the product
    // is what the shield takes away: 0.5 and 0.4 leave 0.8. The power is looked up in hundredths,
    // so 1.25 reads the second curve at 125.
    const float rate =
        1 - rateAt(WhiteShieldArg1, shieldLevel) * rateAt(WhiteShieldArg2, Engine::Cut(weaponPower * 100));

    if (emType == emWeaponType::JJQ) return rate * JjqHitWhiteShieldRate;
    if (emType == emWeaponType::HJT) return rate * HjtHitWhiteShieldRate;
    return rate;
}

int DamageConfig::GetGirlSkillBaseDamage(int weaponLevel) const {
    return SchoolTools::ArrValue2IntbyLevel(GirlSkillBaseDamage, weaponLevel);
}

int DamageConfig::GetEliteSkillBaseDamage(int nLevel) const {
    const auto& npcData = NpcDataMgr::Instance;
    // Uses the attack curve of the strength type that NpcDataMgr holds at the moment, so the
    // result can change with that type. Without a manager or a base strength the damage is 0.
    const auto base = npcData ? npcData->GetBaseStrength(npcData->mMonsterStrengthType()) : nullptr;
    return base ? SchoolTools::ArrValue2IntbyLevel(base->Attack, nLevel) : 0;
}

float DamageConfig::GetDamageAnimTime(int nSkillId) {
    // Level 1 stands for the skill at any level. The method isn't const because GetSkillMagic may
    // build the skill and store it.
    const auto magic = GetSkillMagic(nSkillId, 1);
    return magic ? magic->GetDamageAnimTime() : 0;
}

float DamageConfig::GetDamageAnimPoolStart(emDamageAnim eType) const { return DamageAnimPool(eType).first; }

float DamageConfig::GetDamageAnimPoolEnd(emDamageAnim eType) const { return DamageAnimPool(eType).second; }

bool DamageConfig::IsIgnoreFloatingID(int tId) const { return Contains(IgnoreFloatingID, tId); }

bool DamageConfig::IsIgnoreLevelBuffs(int BuffID) const { return Contains(IgnoreLevelBuffs, BuffID); }

bool DamageConfig::IsUseCenterFloating(std::string_view name) const {
    // The list holds prefixes, not full names: an entry "Boss" covers "BossHit" too.
    return std::ranges::any_of(UseCenterFloating, [&](const std::string& prefix) { return name.starts_with(prefix); });
}

void DamageConfig::AddPieringReboundSkill(int SkillId) {
    // Noting a skill twice leaves one entry, so the list that is searched from front to back
    // doesn't grow with repeated use.
    if (!IsPieringReboundSkill(SkillId)) pieringReboundSkills.push_back(SkillId);
}

bool DamageConfig::IsPieringReboundSkill(int SkillId) const { return Contains(pieringReboundSkills, SkillId); }
} // namespace Game
