// How DamageConfig turns the tables' curves into skills at a level, and enchants them.
#include "game/combat/skills/AutoSkill.h"
#include "game/combat/skills/DamageConfigTables.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Skills.h"

namespace Game {
namespace {
using Magics = FightSkillMagic::Magics;

// An attribute that grants a further skill may give -1 as its level, which stands for the level of its own skill.
void FillInOwnLevel(KMagicAttrib& attribute, int level) {
    std::size_t position = 0;
    // The level of the granted skill is the second value for the automatic skills and buffs, and
    // the fourth for an aura. At level 4, an aura's fourth value of -1 becomes 4; any other number
    // there stays. Attributes of other types are left alone.
    switch (attribute.AttribType) {
    case magic_AutoSkill:
    case magic_AutoSkill2:
    case magic_AutoSkill3:
    case magic_AutoBuffByEvEn:
        position = 1;
        break;
    case magic_AddAura:
        position = 3;
        break;
    default:
        return;
    }
    if (attribute.At(position) == -1) attribute.Values[position] = level;
}

// Returns the skill's attributes at a level; nothing, with an error, if its class has none.
std::optional<Magics> GetSkillMagicDic(const DomagicTb::Skills& skills, const FightSkillBaseInfo& skill, int level) {
    // Curves are found by class name, not by skill id, so skills with the same class share them.
    const std::vector<KMagicConfigInfo>* curves = skills.Find(skill.ClassName);
    if (!curves) {
        Logger::Error("[SkillMagic {0} is NULL !!!!! {1}]", skill.ClassName, skill.SkillId);
        return std::nullopt;
    }

    Magics magics;
    // Each curve gives one value, in order, so a position in Values is also the position of its
    // curve. A curve through 10 at level 1 and 30 at level 3 gives 20 at level 2.
    for (const KMagicConfigInfo& info : *curves) {
        KMagicAttrib attribute{info.MagicType, {}};
        for (const std::vector<int>& curve : info.Values)
            attribute.Values.push_back(SchoolTools::ArrValue2IntbyLevel(curve, level));
        // Has to wait until all values are in, because it looks at the second or fourth of them.
        FillInOwnLevel(attribute, level);
        // If the class lists a magic type twice, the first one stays.
        magics.try_emplace(info.MagicType, std::move(attribute));
    }
    return magics;
}

int Enchanted(int value, emSkillEnchantType operation, int operand) {
    switch (operation) {
    case emSkillEnchantType::Add:
        // Added as doubles, since two large ints can exceed the int range: 2000000000 twice is
        // 4000000000.
        return Engine::Cut(static_cast<double>(value) + operand);
    case emSkillEnchantType::Mul:
        // Widened to 64 bits before the multiplication for the same reason. The operand counts in
        // steps of magicRateScal.
        return Engine::Cut(static_cast<float>(std::int64_t{value} * operand) * SchoolTools::magicRateScal);
    case emSkillEnchantType::Set:
        return operand;
    default:
        return value;
    }
}

void ApplyEnchantment(const SkillEnchantBaseInfo& entry, int enchantLevel, Magics& magics) {
    for (const auto& [magicId, changes] : entry.DicMagics) {
        KMagicAttrib* attribute = magics.Find(magicId);
        // An enchantment alters attributes that the skill already has and doesn't add new ones.
        if (!attribute) continue;

        for (const OneEnchantBaseInfo& change : changes) {
            // An index outside the attribute's values would write past the list, so such a change
            // is passed over.
            if (change.ValIndex < 0 || change.ValIndex >= std::ssize(attribute->Values)) continue;

            // A reference, so each change works on the result of the one before. From 100, adding
            // 20 and then setting 50 ends at 50; the other way round it ends at 70.
            int& value = attribute->Values[change.ValIndex];
            value = Enchanted(value, change.Type, SchoolTools::ArrValue2IntbyLevel(change.Values, enchantLevel));
        }
    }
}

// Views the list in the tables without copying it. An unknown enchantment gives an empty span, so
// the loops over it need no null check.
std::span<const SkillEnchantBaseInfo> EntriesOf(const DamageConfig& config, int enchantId) {
    const std::vector<SkillEnchantBaseInfo>* entries = config.GetSkillEnchantInfo(enchantId);
    return entries ? *entries : std::span<const SkillEnchantBaseInfo>();
}

// CheckEnchant and GetKeyString both rest on this test, so a skill that counts as enchanted has at
// least one enchantment in its key.
bool Changes(const DamageConfig& config, int enchantId, int skillId) {
    return std::ranges::count(EntriesOf(config, enchantId), skillId, &SkillEnchantBaseInfo::RelatedSkillId) > 0;
}
} // namespace

std::shared_ptr<FightSkillMagic> DamageConfig::GetSkillMagic(int nSkillId, int nSkillLevel) {
    if (nSkillLevel < 1) return nullptr;

    const std::int64_t key = Tables::KeyOf(nSkillId, nSkillLevel);
    if (const auto known = tables->DicFightMagicInfo.find(key); known != tables->DicFightMagicInfo.end())
        return known->second;

    const auto skill = GetSkillBaseInfo(nSkillId);
    // Nothing is stored for an unknown skill, so each further request looks for the row again.
    if (!skill) return nullptr;

    // A skill whose class has no curves still gets an object, with no attributes. It is stored
    // like any other, so the error isn't repeated for the same skill and level.
    Magics magics = GetSkillMagicDic(tables->DicSkillMagicInfo, *skill, nSkillLevel).value_or(Magics());
    return tables->DicFightMagicInfo[key] = std::make_shared<FightSkillMagic>(nSkillId, nSkillLevel, std::move(magics));
}

std::shared_ptr<FightSkillMagic> DamageConfig::GetSkillMagic(int nSkillId, int nSkillLevel,
                                                             const EnchantSet& EnchantInfo) {
    if (nSkillId < 1 || nSkillLevel < 1) return nullptr;
    // Enchantments that leave this skill alone lead to the plain object, which is shared with
    // callers that pass none.
    if (!CheckEnchant(nSkillId, EnchantInfo)) return GetSkillMagic(nSkillId, nSkillLevel);

    const std::string key = GetKeyString(nSkillId, nSkillLevel, EnchantInfo);
    if (const auto known = tables->DicEnchantMagicInfo.find(key); known != tables->DicEnchantMagicInfo.end())
        return known->second;

    const auto skill = GetSkillBaseInfo(nSkillId);
    std::optional<Magics> magics =
        skill ? GetSkillMagicDic(tables->DicSkillMagicInfo, *skill, nSkillLevel) : std::nullopt;
    // Unlike the plain version, this gives null if the class has no curves, and stores nothing.
    if (!magics) return nullptr;

    // The attributes were computed anew above, so the stored plain skill keeps its values.
    // EnchantSet is a map, so enchantments apply by ascending id; the result depends only on the
    // set, although the order of changes matters.
    for (const auto& [enchantId, enchantLevel] : EnchantInfo)
        for (const SkillEnchantBaseInfo& entry : EntriesOf(*this, enchantId))
            if (entry.RelatedSkillId == nSkillId) ApplyEnchantment(entry, enchantLevel, *magics);

    const auto enchanted = std::make_shared<FightSkillMagic>(nSkillId, nSkillLevel, *std::move(magics));
    return tables->DicEnchantMagicInfo[key] = enchanted;
}

bool DamageConfig::CheckEnchant(int nSkillId, const EnchantSet& EnchantInfo) const {
    return std::ranges::any_of(EnchantInfo, [&](const auto& one) { return Changes(*this, one.first, nSkillId); });
}

// Leaves out enchantments that don't change the skill, so sets that differ only in those share one
// object. Skill 101 at level 3 with enchantment 7 at level 2 and an unrelated 9 gives "101:3:7:2".
// The map's order gives equal sets equal keys.
std::string DamageConfig::GetKeyString(int nSkillId, int nSkillLevel, const EnchantSet& EnchantInfo) const {
    std::string key = Engine::Text::Format("{0}:{1}", nSkillId, nSkillLevel);
    for (const auto& [enchantId, level] : EnchantInfo)
        if (Changes(*this, enchantId, nSkillId)) key += Engine::Text::Format(":{0}:{1}", enchantId, level);
    return key;
}

const std::vector<SkillEnchantBaseInfo>* DamageConfig::GetSkillEnchantInfo(int EnchantID) const {
    // Takes two steps: the id leads to a row, and the row's class name leads to the entries. Null
    // means that one of the two is missing.
    const auto row = GameConfig::GetSkillEnchantConfigInfo(EnchantID);
    return row ? tables->DicSkillEnchantBaseInfo.Find(row->ClassName) : nullptr;
}

std::string DamageConfig::GetEnchantUiInfo(int nEnchant) const {
    const auto row = GameConfig::GetSkillEnchantConfigInfo(nEnchant);
    // The two error texts differ on purpose of use: "Err Err" means no row for the id, while a
    // class name before "Err" means a row whose class has no entries.
    if (!row) return "Err Err";

    const std::vector<SkillEnchantBaseInfo>* entries = GetSkillEnchantInfo(nEnchant);
    if (!entries || entries->empty()) return row->ClassName + "  Err";

    std::string text = row->ClassName;
    // The text is the class name followed by the skills it changes, such as "Fire 101 102". A
    // skill with several entries appears once for each.
    for (const SkillEnchantBaseInfo& entry : *entries) text += Engine::Text::Format(" {0}", entry.RelatedSkillId);
    return text;
}

std::shared_ptr<AutoSkill> DamageConfig::GetAutoSkill(int nAutoSkillId, int nLevel) {
    const std::int64_t key = Tables::KeyOf(nAutoSkillId, nLevel);
    // The lookup may come before the level check, because nothing is ever stored for a level below
    // 1.
    if (const auto known = tables->DicAutoSkill.find(key); known != tables->DicAutoSkill.end()) return known->second;

    const auto row = GameConfig::GetAutoSkillBaseInfo(nAutoSkillId);
    if (!row || nLevel < 1) return nullptr;
    return tables->DicAutoSkill[key] = std::make_shared<AutoSkill>(nLevel, row);
}

bool DamageConfig::IsValidAutoSkill(int nAutoSkillId) const {
    return GameConfig::GetAutoSkillBaseInfo(nAutoSkillId) != nullptr;
}

void DamageConfig::DebugShowJson() const {
    using Engine::Text::Format;
    // Prints the curves as they were loaded, one line for each class, not the values that a skill
    // has at some level.
    for (const auto& [className, magics] : tables->DicSkillMagicInfo) {
        std::string line = className;
        for (const KMagicConfigInfo& magic : magics) {
            line += Format(" magic:{0} val:", magic.MagicType);
            for (std::size_t position = 0; position < magic.Values.size(); ++position) {
                line += Format("[ {0}: ", position);
                for (const int number : magic.Values[position]) line += Format(" {0} ", number);
                line += "]";
            }
        }
        Logger::Debug("{0}", line);
    }
}
} // namespace Game
