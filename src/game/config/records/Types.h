/*
 * Defines the enumerations that the records use as field types, and a list type for whole numbers.
 * Values count up from 0 or from the last number given: in emMonsterType, Elite6 is 6, Tank 10 and
 * Boss 100. Because cells hold the numbers, inserting or reordering names changes what existing
 * tables mean; new names belong at the end or need a number of their own. Names such as None and
 * Normal recur in several enumerations and are written with their type.
 */
#pragma once
#include "engine/reflect/Describe.h"
#include <vector>

// What the cells of records are made of, beside numbers and texts. An enumeration stands in a cell as its number.

// Whole numbers whose cell keeps minus signs. In the cell of a std::vector<int>, "-" separates like ",".
struct IntList : std::vector<int> {
    using std::vector<int>::vector;
};

// The order is also that of the sounds Audio0 to Audio4, since StateEffect::GetAudio uses the
// number as an index. EPMMT_INVALID is 5, one past the last of them.
DEFINE_ENUM(EPawnMeshMaterialType, int, EPMMT_LIFE, EPMMT_META, EPMMT_EARTH, EPMMT_ASSIMILATE, EPMMT_CLEAN,
            EPMMT_INVALID)
DEFINE_ENUM(ECharacterCamp, int, ECP_Player, ECP_Enemy, ECP_Neutrally, ECP_Pet, ECP_Destructible, None, ECP_Hostage,
            ECP_ChaosEvil)
DEFINE_ENUM(emMonsterType, int, Normal, EliteBlue, ElitePurle, EliteGold, Elite4, Elite5, Elite6, Tank = 10, Boss = 100)
DEFINE_ENUM(emAttributeType, int, Body, Machine, Ghost, WhitePlayer, BlackPlayer, WhiteNpc, BlackNpc, None, Amont)
DEFINE_ENUM(emWeaponType, int, Null, SQ, BQ, SDQ, JJQ, TSL, Amont, HJT = 1000)
DEFINE_ENUM(emItemType, int, NormalItem, Equip, Weapon, CharacterCard, Rune, Original)
DEFINE_ENUM(emRoleType, int, Attack = 1, Blast, Shield, Assist, Cure)
DEFINE_ENUM(emEquipType, int, Weapon, Badge, Body, Hair, Head, Treasure, Girl, Cloak, Max)
DEFINE_ENUM(emWeaponControllerType, int, BurstStyle, AimingStyle, MeleeStyle, PlaceStyle, DoubleSwardStyle,
            MultiOperation)

DEFINE_ENUM(emSkillValidType, int, emSkillValid_All, emSkillValid_PVE, emSkillValid_PVP, emSkillValid_Console,
            emSkillValid_Cooperation)
DEFINE_ENUM(emSkillType, int, emKSKILL_TYPE_NONE, emKSKILL_TYPE_PASSIVITYSTATE, emKSKILL_TYPE_DAMAGE,
            emKSKILL_TYPE_BULLET, emKSKILL_TYPE_RANGE, emKSkILL_TYPE_BOMBING, emKSkILL_TYPE_SUMMON, emKSkILL_TYPE_BLINK,
            emKSkILL_TYPE_MOVE, emKSkILL_TYPE_BULLET_STORM, emKSKILL_TYPE_NUM)
DEFINE_ENUM(emSkillShowType, int, emSKILL_SHOW_TYPE_NONE, emSKILL_SHOW_TYPE_BIG, emSKILL_SHOW_TYPE_ROLL)
DEFINE_ENUM(emSkillSourceType, int, emKSKILL_SOURCE_NONE, emKSKILL_SOURCE_WEAPONMAIN, emKSKILL_SOURCE_PASSIVE,
            emKSKILL_SOURCE_TACTICAL, emKSKILL_SOURCE_MONSTER, emKSKILL_SOURCE_WEAPONPASSIVE)
enum class emSkillGenre : int {}; // a plain number: its kinds have no names
// A field initialised with {} holds 0, so a skill whose row sets no animation has Null, not
// Normal.
DEFINE_ENUM(emDamageAnim, int, Null, Normal, Left, Right, Fly)
// What sets an automatic skill off. Tables use further numbers.
DEFINE_ENUM(emAutoSKillType, int, emKAUTOSKILL_TYPE_USEAMMO = 6, emKAUTOSKILL_TYPE_AMMOPAC_SELF = 10,
            emKAUTOSKILL_TYPE_HPPAC_SELF, emKAUTOSKILL_TYPE_Vehicle, emKAUTOSKILL_TYPE_SUMMON = 20,
            emKAUTOSKILL_TYPE_CHANGEWEAPON = 22, emKAUTOSKILL_TYPE_EVADE, emKAUTOSKILL_TYPE_STARTEVADE = 29,
            emKAUTOSKILL_TYPE_CHANGEbULLET = 39, emKAUTOSKILL_TYPE_CHANGEBULLET_LATER = 49,
            emKAUTOSKILL_TYPE_SHIELDLEVEL_SELF, emKAUTOSKILL_TYPE_SHIELDOVERFLOW_SELF,
            emKAUTOSKILL_TYPE_SHIELDBREAKORRESET_SELF, emKAUTOSKILL_TYPE_ATTACKCOUNT_SELF = 59,
            emKAUTOSKILL_TYPE_PickShield = 71, emKAUTOSKILL_TYPE_PICK_UP_COIN_SELF = 74,
            emKAUTOSKILL_TYPE_PICK_UP_ITEM_SELF, emKAUTOSKILL_TYPE_HIT = 101, emKAUTOSKILL_TYPE_REPLY,
            emKAUTOSKILL_TYPE_KILL, emKAUTOSKILL_TYPE_BUFF_REMOVED, emKAUTOSKILL_TYPE_DO_SOME_DAMAGE_SELF,
            emKAUTOSKILL_TYPE_COMBO, emKAUTOSKILL_TYPE_NO_COMBO, emKAUTOSKILL_TYPE_STANDING)
enum class emRangeDamageType : int {}; // a plain number: its kinds have no names
// SkillAimCfg depends on these kinds: Radius treats Line specially, and CanDrag excludes Buff,
// Directional and Place by name. A kind added here counts as draggable until CanDrag excludes it
// too.
DEFINE_ENUM(ESkillAimType, int, None, Throw, Line, Fan, Buff, Directional, Place)
DEFINE_ENUM(BsBindChildRotaType, int, None, MoveRota, SpawnRota)
DEFINE_ENUM(emBulletMoveType, int, Stand, Line, FixedLanding, Climb, Hook, Ray, EnergyShield, Taunt, Custom, FixedArrow,
            Jump, Dragon, FixedTime, TriggerStand, Raycast, FixedSpeed)

// How the description of a skill shows a magic value.
DEFINE_ENUM(emMagicDesType, int, Null, Int, Rate, Time, Distance, IntOrRate, RateW, TimeMs, Time_s, Float, FloatOrRate,
            TimeOrRate)

namespace Game {
// The enumerations in this namespace need the prefix Game:: outside it. In emChallengeLimit,
// TypeCount is 15, the number of kinds before it, and gives that number only while it stays last.
DEFINE_ENUM(CastType, int, None, Split, Random, CastAll)
DEFINE_ENUM(EPassiveSkillType, int, Passive, Summon)
DEFINE_ENUM(CharacterCardSuitType, int, None, ZhanShu, ChangGui, SheBao, QianWei)
// Floating texts over a unit; HUD::FloatType
DEFINE_ENUM(HUDFloatType, int, Heal, Damage, Restrain, BeRestrained, Strike, Hurt, Abnormal, Plus, SkillDamage,
            SkillStrike, SkillRestrain, SkillBeRestrain, Seckill, Break, ShieldHurt, ShieldRecover)
DEFINE_ENUM(emChallengeLimit, int, Buff, TeamBuff, MonsterBuff, ForbiddenWeapon, ForbiddenGirl, ForbiddenAttr,
            ForbiddenRole, LimitWeapon, LimitGirl, LimitAttr, LimitRole, AppointWeapon, AppointGirl, LimitGroup,
            ForceWeapon, TypeCount)
} // namespace Game

namespace AIData {
// Starts at 1 and runs to 7, so 0 has no name here: a variable initialised with {} holds none of
// these kinds.
DEFINE_ENUM(EliteSkillType, int, OnlyMe = 1, Initiative, InitiativeMultiSkill, OnDeath, OnHit, OnCrit, OnSkillHit)
} // namespace AIData

namespace Live2D {
// Left is 0, Right 1 and Centric 2, so a value initialised with {} means Left.
DEFINE_ENUM(CubismHarmonicMotionDirection, int, Left, Right, Centric)
} // namespace Live2D
