/*
 * Turns an expression from a skill's description into the text that the player reads. GetValue
 * builds a Reader for one skill and level, and Read chooses a branch by the part before the first
 * dot. Branches that lead to another skill load it and hand the remaining expression to a new
 * Reader, so expressions can nest. A failed lookup throws, and the nearest OrError around it turns
 * the exception into the error text of its branch. Attribute and enchantment values are formatted
 * by the type that MagicValType derives from the attribute's description.
 */
#include "game/combat/skills/SkillValueText.h"
#include "game/combat/skills/AutoSkill.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/MagicTables.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/skills/SkillData.h"
#include "game/combat/skills/SkillDescription.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Texts.h"

namespace Game::SkillValueText {
namespace {
using namespace Engine::Text;
using enum emMagicDesType;

// Whatever is missing while an expression is read throws; the kind of expression then decides the error text.
void Require(bool condition) {
    if (!condition) throw Engine::Error("the expression names something that doesn't exist");
}

// Gives back a reference to the caller's object, not a copy, so whatever owns the object has to
// outlive the result.
template <class T>
const T& Required(const T* thing) {
    Require(thing != nullptr);
    return *thing;
}

// Positions in expressions count from 1 and are lowered by one before they get here, so a position
// of 0 arrives as -1 and is rejected.
int At(std::span<const int> values, int index) {
    Require(index >= 0 && index < std::ssize(values));
    return values[index];
}

// Catches Engine::Error alone; other exceptions pass through. In a nested expression the inner
// Read has its own OrError, so the innermost failing branch supplies the text.
std::string OrError(std::string_view errorText, auto read) {
    try {
        return read();
    } catch (const Engine::Error&) {
        return std::string(errorText);
    }
}

// Returns what stands before and after the first separator; without one, the whole and nothing.
std::pair<std::string_view, std::string_view> SplitOnce(std::string_view text, char separator) {
    // Both parts are views into the argument, so its characters have to outlive them.
    const std::size_t at = text.find(separator);
    if (at == text.npos) return {text, {}};
    return {text.substr(0, at), text.substr(at + 1)};
}

// Takes "body&add" apart.
std::pair<std::string_view, int> SplitAdd(std::string_view text) {
    // "2&50" gives "2" and 50; a plain "2" gives "2" and 0.
    const auto [body, add] = SplitOnce(text, '&');
    return {body, add.empty() ? 0 : To<int>(add)};
}

std::string Seconds(int ticks) { return Format("{0:0.##}", SchoolTools::Int2Time(ticks)); }

// Enchantments show their values without digit groups.
std::string EnchantText(emMagicDesType type, int value) {
    switch (type) {
    case Int:
        return Of(value);
    case Rate:
        return Format("{0:0.#%}", SchoolTools::Int2Rate(value));
    case RateW:
        return Format("{0:0.##%}", SchoolTools::Int2Rate_W(value));
    case TimeMs:
        return Format("{0:0.###}", SchoolTools::Int2Rate(value));
    case Float:
        return Format("{0:0.##}", SchoolTools::Int2Float(value));
    default:
        return SkillDescription::MagicVal2String(type, value);
    }
}

// Reads expressions on one skill.
class Reader {
  public:
    // Keeps the pointer and the reference without owning them, so a Reader must not outlive the
    // skill or the enchantments.
    Reader(const FightSkillMagic* magic, int level, const EnchantSet& enchants)
        : magic(magic), level(level), enchants(enchants) {}

    std::string Read(std::string_view expression) const {
        const auto parts = SplitOnce(expression, '.');
        const std::string_view head = parts.first;
        std::string_view rest = parts.second;
        // The suffix counts only directly after the first piece of the rest. "Weapon.1.MAX" leaves
        // "1" and sets isMax, while "1006.Weapon.1.MAX" keeps its suffix for the nested read.
        const bool isMax = SplitOnce(rest, '.').second == "MAX" && !rest.starts_with('.');
        if (isMax) rest = SplitOnce(rest, '.').first;

        const std::string kind = Upper(head);
        if (kind == "AUTOSKILL") return OrError("Err AutoSkill", [&] { return AutoSkillValue(rest); });
        // A rest that is just a positive number isn't a sub-skill expression: "SUBSKILLLIST.2"
        // goes on to AttributeValue and reads the second value of the list itself.
        if (kind == "SUBSKILLLIST" && Try<int>(rest).value_or(0) < 1)
            return OrError("Err SubSkill", [&] { return SubSkillValue(rest); });
        if (kind == "ENCHANT") return OrError("Err Enchant", [&] { return EnchantValue(magic_Enchant, rest); });
        if (kind == "SPECIALENCHANT")
            return OrError("Err SpecialEnchant", [&] { return EnchantValue(magic_SpecialEnchant, rest); });
        // Without a skill this falls through to AttributeValue, which ends in its error text.
        if (kind == "SKILL" && magic && Upper(rest) == "CD")
            return Format("{0:0.##}", SkillData::GetSkillCD(magic->SkillId, level));
        // A numeric head is a skill id. The other skill is read at the current level.
        if (const int skillId = Try<int>(head).value_or(0); skillId > 0)
            return OrError("Err No SkillMagic", [&] { return ReadOn(skillId, level, rest); });
        return OrError("Err Idx or other", [&] { return AttributeValue(head, rest, isMax); });
    }

  private:
    // Throws if there is no skill or if the skill lacks the attribute. The span points into the
    // skill's own data and is valid only as long as that lives.
    std::span<const int> ValuesOf(int magicId) const { return Required(Required(magic).Find(magicId)).Values; }

    std::shared_ptr<FightSkillMagic> Skill(int skillId, int skillLevel) const {
        auto skill = DamageConfig::Instance->GetSkillMagic(skillId, skillLevel, enchants);
        Require(skill != nullptr);
        return skill;
    }

    std::string ReadOn(int skillId, int skillLevel, std::string_view expression) const {
        // The temporary shared_ptr from Skill lives until the end of this full expression, so the
        // raw pointer inside the new Reader stays valid for the whole Read, which returns its text
        // by value.
        return Reader(Skill(skillId, skillLevel).get(), skillLevel, enchants).Read(expression);
    }

    // The position counts from 1 and the addition stays outside the multiplication: for
    // "Weapon.2&50.MAX" with a second value of 100 and 3 stacks, the result is 50 + 3 * 100 = 350.
    std::string AttributeValue(std::string_view name, std::string_view rest, bool isMax) const {
        const std::span<const int> values = ValuesOf(MagicDefine::Instance().GetIdFormString(name));
        const auto [position, add] = SplitAdd(rest);
        const int index = To<int>(position) - 1;

        const auto description = DescriptionOf(name);
        if (!description) return Format("not find SkillDesInfo from {0}", name);

        // With ".MAX", a skill that has no stack attribute throws here and ends in the error text
        // instead of counting as one stack.
        const double stacks = isMax ? At(ValuesOf(magic_Superposition), 0) : 1;
        const int value = Engine::Cut(add + stacks * At(values, index));
        // The type is decided from the raw values, before stacks and addition, because it may
        // depend on the value in front.
        return SkillDescription::MagicVal2String(MagicValType(description->TypeArr, values, index), value);
    }

    std::string AutoSkillValue(std::string_view rest) const {
        const std::span<const int> values = ValuesOf(magic_AutoSkill);
        // Holds the automatic skill for the rest of the method, since the reference below doesn't
        // keep it alive.
        const auto found = DamageConfig::Instance->GetAutoSkill(At(values, 0), At(values, 1));
        const AutoSkill& skill = Required(found.get());
        const auto [word, add] = SplitAdd(rest);
        const std::string token = Upper(word);

        if (token == "NAME") return SkillDescription::GetName(skill.SkillId);
        // Percent is in thousandths: 250 with "&50" gives 300 * 0.001, shown as 30%.
        if (token == "RATE") return Format("{0:0.##%}", (add + skill.Percent) * 0.001);
        if (token == "PERCASTTIME") return Seconds(add + skill.PerCastTime);
        // An addition after this word has no effect, nor has one after NAME.
        if (token == "MAXCASTCOUNT") return Of(skill.CastCount);

        // The part behind the underscore selects the display: EXTPARM1_T shows a time, EXTPARM1_R
        // a rate and EXTPARM1 the bare number. With another suffix the word is read as an
        // expression on the cast skill.
        const auto [parameter, unit] = SplitOnce(token, '_');
        if (parameter == "EXTPARM1" || parameter == "EXTPARM2") {
            const int value = add + (parameter == "EXTPARM1" ? skill.ExtParam1 : skill.ExtParam2);
            if (unit.empty()) return Of(value);
            if (unit == "T") return Seconds(value);
            if (unit == "R") return Format("{0:0.##%}", SchoolTools::Int2Rate(value));
        }
        // Passes the untouched rest, not the upper-case token, so the nested read sees the
        // original spelling and applies the addition itself.
        return ReadOn(skill.SkillId, skill.AutoLevel, rest);
    }

    std::string SubSkillValue(std::string_view rest) const {
        const auto [number, expression] = SplitOnce(rest, '.');
        // The values come in pairs with the skill id second: sub-skill 1 is at index 1 and
        // sub-skill 2 at index 2 * 2 - 1 = 3. Number 0 gives -1, which At rejects.
        return ReadOn(At(ValuesOf(magic_SubSkillList), 2 * To<std::int16_t>(number) - 1), level, expression);
    }

    // Takes "entry.attribute.position" with an optional addition: "1.Stun.2&5" is the first entry,
    // its change to Stun's second value, plus 5.
    std::string EnchantValue(MagicAttributeType kind, std::string_view rest) const {
        const auto [body, add] = SplitAdd(rest);
        const auto parts = Pieces(body, ".");
        Require(parts.size() >= 3);
        const int number = To<int>(parts[0]);
        const std::string_view magicName = parts[1];
        const int index = To<std::int16_t>(parts[2]) - 1;

        const int enchantId = At(ValuesOf(kind), 0);
        const auto* entries = DamageConfig::Instance->GetSkillEnchantInfo(enchantId);
        // The message can use magic without a check because ValuesOf has already thrown if it is
        // null.
        if (!entries)
            return Format("Not Find {0} {1} {2}", magic->SkillId, MagicDefine::Instance().GetStringFromId(kind),
                          enchantId);

        Require(number >= 1 && number <= std::ssize(*entries));
        const SkillEnchantBaseInfo& entry = (*entries)[number - 1];
        const int magicId = MagicDefine::Instance().GetIdFormString(magicName);
        const auto& changes = Required(entry.DicMagics.Find(magicId));
        // ValIndex counts from 0, like the lowered index.
        const auto change = std::ranges::find(changes, index, &OneEnchantBaseInfo::ValIndex);
        Require(change != changes.end());

        const auto description = DescriptionOf(magicName);
        // Only the special kind names the missing description; for the other one, Required throws
        // below and the branch's error text appears.
        if (!description && kind == magic_SpecialEnchant) return Format("Not Find MagicDescription {0}", magicName);

        // The type has to come from the skill that the entry relates to, since the value that
        // decides between number and rate is among that skill's values.
        const auto related = Skill(entry.RelatedSkillId, level);
        const auto type =
            MagicValType(Required(description.get()).TypeArr, Required(related->Find(magicId)).Values, index);
        // The sign of the change is dropped before the addition: -30 with "&5" reads as 35, so the
        // description's wording has to say whether it is a loss.
        return EnchantText(type, add + std::abs(SchoolTools::ArrValue2IntbyLevel(change->Values, level)));
    }

    const FightSkillMagic* magic;
    int level;
    const EnchantSet& enchants;
};
} // namespace

std::string GetValue(const FightSkillMagic* magic, std::string_view expression, int level, const EnchantSet& enchants) {
    return Reader(magic, level, enchants).Read(expression);
}

std::shared_ptr<MagicDescription> DescriptionOf(std::string_view magicName) {
    return GameConfig::get<MagicDescription>(magicName);
}

emMagicDesType MagicValType(std::span<const emMagicDesType> TypeArr, std::span<const int> Vals, int Index) {
    // Null stands for an attribute without types or for a negative index.
    if (TypeArr.empty() || Index < 0) return Null;

    // Values beyond the list of types share the first type: with two types, index 2 takes type 0.
    const emMagicDesType type = TypeArr[Index < std::ssize(TypeArr) ? Index : 0];
    // Without a value in front there is nothing to decide by, so even an either-or type is
    // returned as it is.
    if (Index < 1 || Index > std::ssize(Vals)) return type;

    // For IntOrRate with values {1, 500} and index 1, the flag is 1, so 500 is a rate.
    const int flag = Vals[Index - 1];
    if (type == IntOrRate) return flag == 0 ? Int : Rate;
    if (type == FloatOrRate) return flag == 0 ? Float : Rate;
    // Here 1 selects the first alternative, whereas the two types above use 0 for theirs.
    if (type == TimeOrRate) return flag == 1 ? Time : Rate;
    return type;
}
} // namespace Game::SkillValueText
