/*
 * Fills CombatConstants from the sections of an ini file. Read hands each part of the file to a
 * Section, whose Read fetches a text by key and passes it to the Parse overload that fits the type
 * of the field. A key that is missing or can't be parsed leaves the field alone, so reading into a
 * used object keeps its earlier values there. Values derived from others are worked out after
 * those have been read.
 */
#include "game/combat/skills/CombatConstants.h"
#include "core/text/IniFile.h"
#include "engine/io/Log.h"
#include "game/combat/skills/SchoolTools.h"

namespace Game {
namespace {
using Texts = CombatConstants::Texts;

void Parse(std::string_view text, std::string& field) { field = text; }

void Parse(std::string_view text, Texts& field) { field = SchoolTools::String2StringList(text); }

void Parse(std::string_view text, std::vector<int>& field) { field = SchoolTools::String2IntList(text); }

void Parse(std::string_view text, std::vector<float>& field) { field = SchoolTools::String2FloatList(text); }

// Takes the field types without an overload of their own, such as int, float and bool. For the
// types above, the plain functions win over the template.
template <class Number>
void Parse(std::string_view text, Number& field) {
    field = Engine::Text::To<Number>(text);
}

// A fraction in the file that is kept as a whole number: scaled, then rounded up.
struct RoundedUp {
    // A reference, so that parsing writes straight into the field of the constants although the
    // wrapper is a temporary.
    int& field;
    float scale;
};

void Parse(std::string_view text, RoundedUp& value) {
    // With a scale of 1000, 0.0255 becomes 25.5 and is stored as 26.
    value.field = SchoolTools::CeilToInt(Engine::Text::To<float>(text) * value.scale);
}

RoundedUp Thousandths(int& field) { return {field, 1000}; }

RoundedUp Whole(int& field) { return {field, 1}; }

// Keeps a reference to the file and a view of the name, so both must outlive it. The names used
// here are literals.
class Section {
  public:
    Section(const IniFile& file, std::string_view name) : file(file), name(name) {}

    // Leaves the field as it is when the key is missing.
    void Read(std::string_view key, auto&& field) const {
        const std::string text = file.GetString(name, key);
        // A key with an empty value looks the same as a missing one, so a list can't be emptied
        // from the file.
        if (text.empty()) return;

        // Confines a failure to its own key: it is logged with section and key, and reading goes
        // on with the next.
        Engine::Log::Guard(Engine::Text::Format("Skill/SkillConfig.txt: [{0}] {1}", name, key),
                           [&] { Parse(text, field); });
    }

    template <class T, std::size_t count>
    void ReadEach(const std::array<std::string_view, count>& keys, std::array<T, count>& fields) const {
        // Keys and fields are paired by position.
        for (std::size_t i = 0; i < count; ++i) Read(keys[i], fields[i]);
    }

  private:
    const IniFile& file;
    std::string_view name;
};

// Most keys of [Values] have the name of their field.
#define READ_VALUE(constants, field) values.Read(#field, constants.field);

void ReadValues(const Section& values, CombatConstants& c) {
    // Each name is both the field and the key in the file. Renaming a field here changes the key
    // that is looked up, and the old key would then be passed over silently.
    ENGINE_FOR_EACH(READ_VALUE, c, SwitchGirlCD, AroundDistance, AutoBuffByEvEnCD, WeakAtkRate, FragileGethitRate,
                    SlowMoveRate, NorMonDeaShakeId, IsShowLog, IgnoreFloatingID, UseCenterFloating, IgnoreDeathAnimType,
                    EliteDeadEffectType, EliteDeadEffect, EliteBirthEffectType, EliteBirthEffectAttribute,
                    EliteBirthEffect, EliteAllBirthEffectType, EliteAllBirthEffect, RoleLevelSKill,
                    DevilTurnDelayCheckTime, DevilTurnMainSkillId, GirlSkillBaseDamage, Girl5BuffId, IgnoreLevelBuffs,
                    SoundMissionSuccess, SoundMissionFail, EraseLineBulletEff, SpiritLinkEffPath, CameraShakeScale,
                    ReboundDamageRate, WhiteShieldArg1, WhiteShieldArg2, HjtHitWhiteShieldRate, JjqHitWhiteShieldRate,
                    ClearMulSKillOnChangeWp, IgnoreSpstFloatingCD, SpstFloatingCD, OtherFloatingCD, MissFloatingCD,
                    ClientEliteSummonMaxNum, SchoolBattleSweepSkill, SchoolBattleSweepWeapon,
                    SchoolBattleTombstoneDelay, SchoolBattleTombstone, NonFightGirlHpBagPercent, AntiSafeTime,
                    TargetAimEffect, TargetAimEffectHeight)

    values.Read("CritDamageRate", c.critDamageRate);
    values.Read("IgnoreMonster", c.IgnoreMonsterID);
    // The file's fraction becomes thousandths: 0.05 is stored as 50.
    values.Read("BaseDodgeRate", Thousandths(c.BaseDodgeRate));
    values.Read("MaxDodgeRate", Thousandths(c.MaxDodgeRate));
    values.Read("BlindMissRate", Thousandths(c.BlindMissRate));
    values.Read("RanddropHp", Whole(c.RanddropHp));
    values.Read("RanddropEn", Whole(c.RanddropEn));
    values.ReadEach({"EvadeCD1", "EvadeCD2", "EvadeCD3"}, c.EvadeCD);

    std::string sweepMove;
    values.Read("SchoolBattleSweepMove", sweepMove);
    // Only the exact text "1" gives true. Unlike the other fields, this one is overwritten even if
    // the key is missing, and is then false.
    c.SchoolBattleSweepMove = sweepMove == "1";
    // Has to follow the reading of AroundDistance. A distance of 6 gives 36.
    c.SqrAroundDistance = c.AroundDistance * c.AroundDistance;
}

void ReadEffects(const IniFile& file, CombatConstants& c) {
    // The order fixes the index in the arrays, which is emDOTstate - 1, so Bleeding belongs to
    // state 1. The strings are also the keys and must be spelled as in the file.
    constexpr std::array<std::string_view, 5> Dots{"Bleeding", "Burning", "Poisioning", "Pollute", "Emp"};
    // Indexed by emSpecialState itself. Moving a name would give its effect and position to
    // another state.
    constexpr std::array<std::string_view, 12> States{"Frozen", "Paralysis",   "Stun",           "Lock",
                                                      "Chaos",  "Blind",       "Weak",           "Fragile",
                                                      "Slow",   "ForbiddenHP", "ForbiddenSkill", "Overload"};

    Section(file, "DotEffect").ReadEach(Dots, c.DotEffect);
    Section(file, "DotEffectPosition").ReadEach(Dots, c.DotPosition);
    Section(file, "SpecialStateEffect").ReadEach(States, c.SpecialStateEffect);
    Section(file, "SpecialStatePosition").ReadEach(States, c.SpecialStatePosition);
    Section(file, "SpecialDeathEffect").Read("FrozenDeathEffect", c.FrozenDeathEffect);
    Section(file, "SpecialDeathEffect").Read("FrozenDeathSound", c.FrozenDeathSound);
    Section(file, "AddDamageByQuietTime").Read("EffPath", c.AddDamageByQuietTimeEffPath);
    Section(file, "AddDamageByQuietTime").Read("EffSocket", c.AddDamageByQuietTimeEffSocket);
    Section(file, "VampireEffect").Read("VampireRateEffPath", c.AddVampireRateByBufferEffPath);
    Section(file, "Focus").Read("EffPath", c.FocusEffPath);
    Section(file, "Focus").Read("EffSocket", c.FocusEffSocket);

    // Takes the values of the whole section, whatever their keys, and replaces the list instead of
    // keeping a default.
    c.DicIgnoreScalerEffect = file.GetValues("IgnoreScalerEffect");
    // Drops the entries without a value, so the list holds no empty names.
    std::erase(c.DicIgnoreScalerEffect, "");
}
} // namespace

void CombatConstants::Read(const IniFile& file) {
    ReadValues(Section(file, "Values"), *this);
    ReadEffects(file, *this);
    Section(file, "IgnoreSkillWeaponKill").Read("IgnoreWeaponSkillID", IgnoreWeaponSkillID);

    const Section suppress(file, "LevelSuppress");
    suppress.Read("MonsterDamageArg1", ls_MonsterDamageArg1);
    suppress.Read("MonsterDamageArg2", ls_MonsterDamageArg2);
    suppress.Read("PlayerBreakArg1", ls_PlayerBreakArg1);
    suppress.Read("PlayerBreakArg2", ls_PlayerBreakArg2);
}
} // namespace Game
