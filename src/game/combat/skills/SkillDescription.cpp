/*
 * Turns a skill's raw attribute values into texts for the player. Descriptions take a localised
 * record, evaluate its value expressions against the magic object for the skill, level and
 * enchantments, and put the results into the record's pattern; the variants differ in which
 * level's record they use and how they colour or repeat the values. GetSkillMagicInfo takes
 * another path: a collector walks the attributes, follows automatic skills and enchantments, and
 * builds a keyed list. Lookups go through DamageConfig::Instance, whose absence is treated like an
 * unknown skill.
 */
#include "game/combat/skills/SkillDescription.h"
#include "game/combat/skills/AutoSkill.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/MagicTables.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/skills/SkillValueText.h"
#include "game/config/records/Texts.h"
#include "game/config/settings/Localization.h"
#include "game/utils/Utils.h"
#include <set>

REGISTER(SKillMagicDescription, SkillDescription)

using namespace Game;
using Engine::Text::Format;
using SkillValueText::GetValue;

namespace {
constexpr const char* NoDescription = "lack of description here !!";
constexpr const char* NoMagic = "lack of skill magics here !!";
constexpr const char* BrokenPattern = "skill description is error !! ";

// Indexed by the numeric value of emSpecialState, so the order must follow that enum. The length
// also decides for GetSpstName which states have a name: with twelve entries, 0 to 11 do and 12
// gives "Null".
constexpr std::string_view EditorStateNames[] = {"冰冻", "麻痹", "眩晕", "定身", "混乱", "致盲",
                                                 "虚弱", "脆弱", "迟缓", "禁疗", "封印", "过载"};

// The cast to an unsigned type turns a negative state into a huge number, so one comparison
// rejects both ends.
bool HasName(emSpecialState state) { return static_cast<std::size_t>(state) < std::size(EditorStateNames); }

// Null if there is no DamageConfig or it has no magic for this level, as at level 0; callers turn
// that into their own error text or an empty result.
std::shared_ptr<FightSkillMagic> MagicOf(int skillId, int level, const EnchantSet& enchants) {
    return DamageConfig::Instance ? DamageConfig::Instance->GetSkillMagic(skillId, level, enchants) : nullptr;
}

std::string Coloured(std::string_view colour, std::string_view text) {
    return Format("<color={0}>{1}</color>", colour, text);
}

// Fills the record's pattern with what `textOf` makes of each of its expressions.
std::string Fill(const SkillDesInfo& record, auto textOf) {
    std::vector<std::string> texts;
    // Keeps the order of ValueArr, since the text at position n fills the placeholder {n}.
    for (const std::string& expression : record.ValueArr) texts.push_back(textOf(expression));

    const std::vector<Engine::Text::Argument> arguments(texts.begin(), texts.end());
    // A pattern that can't be formatted with these arguments gives the fixed error text instead of
    // a half-filled one.
    return Engine::Text::TryFormatList(record.Description, arguments).value_or(BrokenPattern);
}

// The order of the checks matters. Levels below 1 are answered before the magic lookup, which
// would find nothing for them and turn the unlock text into an error.
std::string Describe(const SkillDesInfo& record, int skillId, int level, const EnchantSet& enchants, bool force,
                     std::string_view colour) {
    // Every placeholder gets an empty text, so the wording stays and the numbers vanish.
    if (level < 1 && force) return Fill(record, [](std::string_view) { return std::string(); });
    if (level < 1) return record.UnLockInfo.empty() ? Localization::Get("LockSkillInfo") : record.UnLockInfo;

    const auto magic = MagicOf(skillId, level, enchants);
    if (!magic) return NoDescription;
    // Comes after the check for magic, so even a description without values needs a skill that
    // exists at this level. The text is returned unformatted, and braces in it stay as they are.
    if (record.ValueArr.empty()) return record.Description;

    return Fill(record, [&](std::string_view expression) {
        return Coloured(colour, GetValue(magic.get(), expression, level, enchants));
    });
}

// Returns the attribute's name with its sign or kind filled in; nothing if it isn't shown.
std::optional<std::string> GetMagicShowName(const MagicDescription& description, const KMagicAttrib& attribute) {
    // ShowName serves as a pattern here: the localised word for the key goes into its {0}.
    const auto with = [&](const std::string& key) { return Format(description.ShowName, Localization::Get(key)); };
    const auto signOf = [](int value) { return value < 0 ? "Minus" : "Add"; };

    switch (attribute.AttribType) {
    case magic_AddOneRestraint:
        return with(Format("DefenceType{0}", attribute.At(0)));
    case magic_AntiOneRestraint:
        return with(Format("DamageType{0}", attribute.At(0)));
    case magic_AddDamage_r:
        // The second value decides the sign if there is one, otherwise the first: [-150] gives
        // "Minus", but [-100, 7] gives "Add".
        return with(signOf(attribute.At(1, /*otherwise=*/attribute.At(0))));
    case magic_AddMoveSpeedRate:
    case magic_AddMaxAmmo:
        return with(signOf(attribute.At(0)));
    case magic_Statetime:
        // A state time of -1 is left out of the list altogether.
        return attribute.At(0) == -1 ? std::nullopt : std::optional(description.ShowName);
    default:
        return description.ShowName;
    }
}

// Collects the shown values of a skill, of its enchantment, and of the skills that its automatic skills cast.
class MagicInfoCollector {
  public:
    // Keeps a reference, not a copy, so the set must outlive the collector.
    explicit MagicInfoCollector(const EnchantSet& enchants) : enchants(enchants) {}

    void AddSkill(const FightSkillMagic& magic) {
        // Marks the skill before its attributes are walked, so a chain such as A casting B casting
        // A ends at the second A. The level plays no part: a skill met again at another level is
        // skipped too.
        if (!visited.insert(magic.SkillId).second) return;

        // The order of WholeMagic decides conflicts. The first source to supply a key keeps it,
        // whether that is the skill itself, an enchantment or a skill cast automatically.
        for (const auto& [magicId, attribute] : magic.WholeMagic) {
            if (magicId == magic_AutoSkill)
                AddAutoSkill(attribute);
            else if (magicId == magic_Enchant)
                AddEnchantment(attribute);
            else
                AddAttribute(attribute);
        }
    }

    SkillDescription::MagicInfo info;

  private:
    // Puts the value's position above the attribute id in one int key. Ids must stay below
    // 16,777,216 to keep the keys distinct, and positions up to 127 still fit a positive 32-bit
    // int.
    static constexpr int PositionKeyStep = 1 << 24;

    void AddAutoSkill(const KMagicAttrib& attribute) {
        // The attribute holds the automatic skill's id and then its level. The skill it casts is
        // read at the record's own AutoLevel, with the same enchantments.
        const auto autoSkill = DamageConfig::Instance->GetAutoSkill(attribute.At(0), attribute.At(1));
        if (const auto magic = autoSkill ? MagicOf(autoSkill->SkillId, autoSkill->AutoLevel, enchants) : nullptr)
            AddSkill(*magic);
    }

    void AddEnchantment(const KMagicAttrib& attribute) {
        const auto* entries = DamageConfig::Instance->GetSkillEnchantInfo(attribute.At(0));
        if (!entries) return;

        // Shows what the enchantment itself changes, at the level in the attribute's second value,
        // not the result of applying it to a skill. Black bullet changes are left out.
        for (const SkillEnchantBaseInfo& entry : *entries)
            for (const auto& [magicId, changes] : entry.DicMagics)
                if (magicId != magic_BlackBullet) AddAttribute({magicId, ChangedValues(changes, attribute.At(1))});
    }

    // Turns a sparse list of changes into a plain value array, so that AddAttribute can treat it
    // like a skill's own attribute. Positions without a change become 0: a single change of 10 at
    // index 1 gives {0, 10}. Of two changes to one index, the later wins.
    static std::vector<int> ChangedValues(const std::vector<OneEnchantBaseInfo>& changes, int enchantLevel) {
        constexpr int MaxValues = 128;

        std::vector<int> values;
        for (const OneEnchantBaseInfo& change : changes) {
            // Bounds the index before it sizes the vector; a negative one would otherwise turn
            // into an enormous size.
            if (change.ValIndex < 0 || change.ValIndex >= MaxValues) continue;

            // Only ever grows the array. After index 3, a change at index 1 must not cut it back
            // to two values.
            values.resize(std::max<std::size_t>(values.size(), change.ValIndex + 1));
            values[change.ValIndex] = SchoolTools::ArrValue2IntbyLevel(change.Values, enchantLevel);
        }
        return values;
    }

    void AddAttribute(const KMagicAttrib& attribute) {
        const int magicId = attribute.AttribType;
        const auto description = SkillValueText::DescriptionOf(MagicDefine::Instance().GetStringFromId(magicId));
        // This looks just for the key of position 0. An attribute whose first name is "NULL" never
        // stores that key, so a second source passes here and it is try_emplace below that keeps
        // the earlier entries.
        if (info.contains(magicId) || !description || description->TypeArr.empty()) return;

        const std::optional<std::string> name = GetMagicShowName(*description, attribute);
        if (!name) return;

        const auto add = [&](int key, std::string_view shownName, int index) {
            // A description may name more positions than the attribute has values; the surplus
            // names are dropped.
            if (index >= std::ssize(attribute.Values)) return;

            // The entry keeps the raw value with its sign, while its text is built without one;
            // the sign shows through the name.
            const int value = attribute.Values[index];
            const emMagicDesType type = SkillValueText::MagicValType(description->TypeArr, attribute.Values, index);
            info.try_emplace(key, SKillMagicDescription{std::string(shownName), value,
                                                        SkillDescription::MagicVal2String(type, value), type});
        };

        // With a ShowIndex one value stands for the whole attribute, and it is stored under the
        // plain id even if it isn't the first value. With a negative one, the name is a list split
        // at "|", one piece for each position, where "NULL" hides that position.
        if (description->ShowIndex >= 0) {
            add(magicId, *name, description->ShowIndex);
            return;
        }

        const auto names = Engine::Text::Pieces(*name, "|");
        for (int index = 0; index < std::ssize(names); ++index)
            if (names[index] != "NULL") add(magicId + index * PositionKeyStep, names[index], index);
    }

    const EnchantSet& enchants;
    std::set<int> visited; // automatic skills may lead back to a skill
};

// One line for each of Body, Machine and Ghost.
std::vector<std::string> RestraintLines(std::string_view lineKey, std::string_view highlightKey, auto rateWith) {
    constexpr int ShownTypes = 3;

    std::vector<std::string> lines;
    for (int other = 0; other < ShownTypes; ++other) {
        // The callbacks dereference DamageConfig::Instance, so they may run only after this check;
        // without a config the lines show 0.
        const float rate = DamageConfig::Instance ? rateWith(static_cast<emAttributeType>(other)) : 0;
        // Only rates above 1 get the highlight pattern. Exactly 1 counts as normal and shows as a
        // plain "1".
        const std::string shown = rate > 1 ? Format(Localization::Get(highlightKey), rate) : Format("{0:0.##}", rate);
        lines.push_back(Format(Localization::Get(Format("{0}{1}", lineKey, other)), shown));
    }
    return lines;
}
} // namespace

std::string SkillDescription::GetName(int SkillId) { return Localization::GetSkillDesInfo(SkillId, 1)->Name; }

std::string SkillDescription::GetDescription(int SkillId, int Level, const EnchantSet& Enchants, bool bForce,
                                             std::optional<std::string> valueColor) {
    const auto record = Localization::GetSkillDesInfo(SkillId, Level);
    return Describe(*record, SkillId, Level, Enchants, bForce, valueColor.value_or(skillValueColor));
}

std::string SkillDescription::GetDescriptionSum(int SkillId, int Level, const EnchantSet& Enchants, bool bForce,
                                                std::optional<std::string> valueColor) {
    const auto record = Localization::GetSkillDesInfo(SkillId, 1);
    return Describe(*record, SkillId, Level, Enchants, bForce, valueColor.value_or(skillValueColor));
}

std::string SkillDescription::GetDescriptionByLevel(int SkillId, int Level, const EnchantSet& Enchants, bool bForce) {
    const auto record = Localization::GetSkillDesInfo(SkillId, 1);
    // Unlike GetDescriptionSum, a learnt skill whose level 1 pattern has no values gives the error
    // text here, not the plain description.
    if (Level >= 1 && record->ValueArr.empty()) return NoDescription;
    return Describe(*record, SkillId, Level, Enchants, bForce, skillValueColor);
}

std::string SkillDescription::PreviewSkillDescription(int SkillId, int Level, int nEndLevel,
                                                      const EnchantSet& Enchants) {
    // Both objects are held until the pattern is filled, because GetValue works on raw pointers.
    // If either level has no magic, the whole preview is replaced by the error text.
    const auto now = MagicOf(SkillId, Level, Enchants);
    const auto later = MagicOf(SkillId, nEndLevel, Enchants);
    if (!now || !later) return NoMagic;

    return Fill(*Localization::GetSkillDesInfo(SkillId, Level), [&](std::string_view expression) {
        return Format("{0}({1}{2})", Coloured(skillValueColor, GetValue(now.get(), expression, Level, Enchants)),
                      Localization::Get("NextLevel"),
                      Coloured(skillValueColor, GetValue(later.get(), expression, nEndLevel, Enchants)));
    });
}

std::string SkillDescription::PreviewSkillDescriptionSum(int SkillId, int Level, int nEndLevel,
                                                         const EnchantSet& Enchants) {
    // Tests level 1 alone, to tell an unknown skill from a known one; the loop looks up each level
    // again.
    if (!MagicOf(SkillId, 1, Enchants)) return NoMagic;

    return Fill(*Localization::GetSkillDesInfo(SkillId, 1), [&](std::string_view expression) {
        std::vector<std::string> values;
        for (int shown = 1; shown <= nEndLevel; ++shown) {
            // The temporary shared pointer lives until the end of this statement, long enough for
            // GetValue to return its own string.
            const std::string value = GetValue(MagicOf(SkillId, shown, Enchants).get(), expression, shown, Enchants);
            // The current level stands out from the others: for Level 2 and nEndLevel 3 the result
            // is grey/blue/grey with the default colours.
            values.push_back(Coloured(shown == Level ? skillValueColor : noneValueColor, value));
        }
        return Engine::Text::Join(values, "/");
    });
}

int SkillDescription::GetDescValue(int SkillId, int Level) {
    const auto record = Localization::GetSkillDesInfo(SkillId, Level);
    if (record->ValueArr.empty() || !DamageConfig::Instance) return 0;

    // Works backwards from the displayed text, so the result is in shown units: a raw 5000
    // displayed as "500%" gives 500. Percent signs and commas must go first, as they would spoil
    // the parse.
    std::string text = GetValue(MagicOf(SkillId, Level, {}).get(), record->ValueArr[0], Level, {});
    std::erase_if(text, [](char c) { return c == '%' || c == ','; });

    const std::optional<float> number = Engine::Text::Try<float>(text);
    // An error text from GetValue isn't a number either, so it ends here: logged, and returned as
    // 0.
    if (!number) Logger::Error("GetDescValue: Parse error {0}", text);
    return Engine::Cut(number.value_or(0));
}

std::optional<SkillDescription::MagicInfo> SkillDescription::GetSkillMagicInfo(int SkillId, int Level,
                                                                               const EnchantSet& Enchants) {
    const auto magic = MagicOf(SkillId, Level, Enchants);
    if (!magic) return std::nullopt;

    MagicInfoCollector collector(Enchants);
    collector.AddSkill(*magic);
    // `info` is a member of a local, which a return statement doesn't move by itself; without
    // std::move the map would be copied.
    return std::move(collector.info);
}

std::string SkillDescription::MagicVal2String(emMagicDesType Type, int Val) {
    // Widened to double before abs, because the smallest int, -2,147,483,648, has no positive
    // counterpart in int. Double holds every int exactly.
    const int value = Engine::Cut(std::abs(static_cast<double>(Val)));
    // Adds the number formatting of Utils on top of the pattern. The Time, Time_s and Distance
    // cases bypass it.
    const auto grouped = [](std::string_view pattern, auto number) {
        return Utils::FormatString(Format(pattern, number));
    };

    // The `#` places drop trailing zeros: a raw 150 in thousandths shows as "15%", not "15.0%".
    switch (Type) {
    case emMagicDesType::Int:
        return grouped("{0}", value);
    case emMagicDesType::Rate:
        return grouped("{0:0.#}", SchoolTools::Int2Rate(value) * 100) + "%";
    case emMagicDesType::RateW:
        return grouped("{0:0.##}", SchoolTools::Int2Rate_W(value) * 100) + "%";
    case emMagicDesType::Time:
        return Format("{0:0.##}", SchoolTools::Int2Time(value));
    case emMagicDesType::Time_s:
        return Format("{0:0.##}s", SchoolTools::Int2Time(value));
    case emMagicDesType::TimeMs:
        return grouped("{0:0.###}", SchoolTools::Int2Rate(value));
    case emMagicDesType::Distance:
        return Format("{0:0.##}", SchoolTools::Int2Distance(value));
    case emMagicDesType::Float:
        return grouped("{0:0.##}", SchoolTools::Int2Float(value));
    default:
        return "Err DesType";
    }
}

// Shares its range check with the editor's list, so a state without an entry there has no
// localised name either.
std::string SkillDescription::GetSpstName(emSpecialState spst) {
    return HasName(spst) ? Localization::Get(Format("ui.Spst{0}", spst)) : "Null";
}

std::string SkillDescription::GetSpstNameForEditor(emSpecialState spst) {
    return std::string(HasName(spst) ? EditorStateNames[static_cast<int>(spst)] : "Null");
}

// emType is the attacker here, and the lines run over the defenders.
std::vector<std::string> SkillDescription::GetRestraintInfoATK(emAttributeType emType) {
    return RestraintLines("UI_EquipTypeInfo.DesATK", "UI_EquipTypeInfo.UI_Green", [&](emAttributeType defender) {
        return DamageConfig::Instance->GetDamageRate(emType, defender);
    });
}

// The arguments of GetDamageRate swap places: emType now defends, so a rate above 1 means damage
// taken and gets the red pattern.
std::vector<std::string> SkillDescription::GetRestraintInfoDefence(emAttributeType emType) {
    return RestraintLines("UI_EquipTypeInfo.DesDefence", "UI_EquipTypeInfo.UI_Red", [&](emAttributeType attacker) {
        return DamageConfig::Instance->GetDamageRate(attacker, emType);
    });
}
