/*
 * Holds the records for items, their upgrades and offline teams, with DESCRIBE lists that open
 * their members to reflection. ItemBaseInfo carries what items share; EquipItemBaseInfo extends it
 * for cards and weapons, while runes and weapon parts derive from ItemBaseInfo directly. The
 * remaining records stand alone. ConverUtils::SetFields can fill such a record from names and
 * texts, so a member's name and type both matter to how it is read.
 */
#pragma once
#include "config/records/Types.h"
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Game {
// Item/ItemList.txt
struct ItemBaseInfo {
    // The first four numbers are the same parts that GDPLItem holds, in the same order and with
    // the same unsigned type.
    std::uint32_t Genre = 0, Detail = 0, Particular = 0, Level = 0, RarityColor = 0;
    bool AutoUse = false;
    std::string ClassName, DescriptionIndex;
    int SellingPrice = 0;
    std::string IconId, awardIconId, ExtParam1, ExtParam2, ExtParam3;
    // Starts at -1, unlike the other numbers here, so a record that was never given a type can be
    // told from one with type 0.
    int ShowType = -1;
    std::string TagIcon;
    bool DisableDropWay = false;
    int LimitTime = 0;
    // The one flag here that starts true. A record built in code has to clear it by hand if that
    // isn't wanted.
    bool ExpiredDelete = true;
    DESCRIBE(ItemBaseInfo, (), Genre, Detail, Particular, Level, RarityColor, AutoUse, ClassName, DescriptionIndex,
             SellingPrice, IconId, awardIconId, ExtParam1, ExtParam2, ExtParam3, ShowType, TagIcon, DisableDropWay,
             LimitTime, ExpiredDelete)
};

// Adds what cards and weapons have in common. DESCRIBE names ItemBaseInfo as the base instead of
// repeating its members; SetFields casts the object to a field's owner before writing, which is
// what makes inherited fields reachable.
struct EquipItemBaseInfo : ItemBaseInfo {
    std::vector<int> BaseZDL;
    int ExpType = 0, Rarity = 0;
    std::vector<int> SocketModel1, SocketModel2;
    int CurrencyId = 0, CurrencyCount = 0;
    // An enum, so ConverUtils reads its text with Str2Enum. The member of the same name in
    // RuneTemplateInfo is an int and goes through Str2Int.
    emAttributeType AttributeType{};
    std::vector<int> AddHp, AddDef, Shield, AddCritRate, AddCritDamage, AttackDamage;
    // Starts at 1, while the other numbers of this struct start at 0.
    float BreakRate = 1;
    int SkillChargeRatio = 0;
    DESCRIBE(EquipItemBaseInfo, (ItemBaseInfo), BaseZDL, ExpType, Rarity, SocketModel1, SocketModel2, CurrencyId,
             CurrencyCount, AttributeType, AddHp, AddDef, Shield, AddCritRate, AddCritDamage, AttackDamage, BreakRate,
             SkillChargeRatio)
};

// Item/CharacterCard.txt
struct CharacterCardItemBaseInfo : EquipItemBaseInfo {
    int WeaponType = 0;
    std::string ImgCard, PicCard, L2dCardId, StoryId;
    int StoryIndex = 0, LoveLevel = 0;
    std::string StoryName, PreStoryId, SummaryId;
    std::vector<int> MoveSpeed, Defense;
    int UniqueSkill = 0, PassiveSkill1 = 0, PassiveSkill2 = 0;
    EPassiveSkillType PassiveSkillType{};
    int TacticalSkill = 0, TacticalSkill2 = 0;
    std::vector<int> CaptainSkill;
    int ResistanceSkill = 0;
    std::vector<int> SubsidiarySkill;
    int ModelId = 0, BodyModel = 0, HairModel = 0, HeadModel = 0, CloakModel = 0;
    std::string ClothIcon, ClothName;
    // Four sets of X, Y and scale run over these two lines: plain, Fix, Album and Shop. The scales
    // start at 0 like the positions, so a set that was never filled has no usable size.
    float ShowX = 0, ShowY = 0, ScaleNum = 0, FixShowX = 0, FixShowY = 0, FixScaleNum = 0, ShowXAlbum = 0;
    float ShowYAlbum = 0, ScaleNumAlbum = 0, ShowXShop = 0, ShowYShop = 0, ScaleNumShop = 0;
    int CollectFlag = 0;
    std::string CardDesc;
    int CardShowType = 0, CardRotationZ = 0, BreakType = 0;
    // The default is given by name rather than by empty braces, so it stays the same if the enum's
    // numbers change.
    CharacterCardSuitType SuitType = CharacterCardSuitType::ZhanShu;
    int Pro = 0;
    DESCRIBE(CharacterCardItemBaseInfo, (EquipItemBaseInfo), WeaponType, ImgCard, PicCard, L2dCardId, StoryId,
             StoryIndex, LoveLevel, StoryName, PreStoryId, SummaryId, MoveSpeed, Defense, UniqueSkill, PassiveSkill1,
             PassiveSkill2, PassiveSkillType, TacticalSkill, TacticalSkill2, CaptainSkill, ResistanceSkill,
             SubsidiarySkill, ModelId, BodyModel, HairModel, HeadModel, CloakModel, ClothIcon, ClothName, ShowX, ShowY,
             ScaleNum, FixShowX, FixShowY, FixScaleNum, ShowXAlbum, ShowYAlbum, ScaleNumAlbum, ShowXShop, ShowYShop,
             ScaleNumShop, CollectFlag, CardDesc, CardShowType, CardRotationZ, BreakType, SuitType, Pro)
};

// Item/Weapon.txt
struct WeaponItemBaseInfo : EquipItemBaseInfo {
    int BaseSkill = 0, PassiveSkill1 = 0, PassiveSkill2 = 0, OtherSkill = 0;
    // The exact spelling counts, capital K included, because SetFields looks a field up by the
    // name it is given.
    std::vector<int> SKills;
    int SpecialSkill = 0;
    std::vector<int> MeleeSkillLimit;
    int MoveSpeedPer = 0, FireSpeedPer = 0;
    std::vector<int> AutoAttackRadius;
    std::string PreviewPrefab, DoubleWeaponPose, PoseEff, FightingIconId;
    // From text each of these needs exactly three numbers, as in \"1,1,1\". Str2Vector3 turns any
    // other count, such as \"1,1\", into Vec3{}.
    Engine::Vec3 Scale, PosOffset, RotOffset;
    emWeaponControllerType WeaponControllerType{};
    std::vector<int> AttackPrepareTime, TimeBetweenShots, AttackFrozeTime, ChangeBulletTime, StopFireTime;
    std::vector<int> RecoverBulletRate, MaxAmmo;
    // Lists of strings are split at \"|\", so \"a|b\" gives two entries and a comma inside an
    // entry is kept.
    std::vector<std::string> StorageingEffPath, StoragedEffPath;
    std::vector<int> WeaponGirlAddSkills;
    std::vector<std::string> CacheWeaponEffects;
    int LimitLevel = 0;
    DESCRIBE(WeaponItemBaseInfo, (EquipItemBaseInfo), BaseSkill, PassiveSkill1, PassiveSkill2, OtherSkill, SKills,
             SpecialSkill, MeleeSkillLimit, MoveSpeedPer, FireSpeedPer, AutoAttackRadius, PreviewPrefab,
             DoubleWeaponPose, PoseEff, FightingIconId, Scale, PosOffset, RotOffset, WeaponControllerType,
             AttackPrepareTime, TimeBetweenShots, AttackFrozeTime, ChangeBulletTime, StopFireTime, RecoverBulletRate,
             MaxAmmo, StorageingEffPath, StoragedEffPath, WeaponGirlAddSkills, CacheWeaponEffects, LimitLevel)
};

// Item/Rune.txt
struct RuneTemplateInfo : ItemBaseInfo {
    // Runes don't derive from EquipItemBaseInfo, so Rarity, AddHp, Shield and the currency pair
    // are declared again here. Code written for EquipItemBaseInfo doesn't accept a rune.
    int suit = 0, Rarity = 0, AttributeType = 0;
    std::vector<int> AddHp, Defense, AttackDamage, Shield;
    int CurrencyId = 0, CurrencyCount = 0;
    std::string RecastGDPLN, RecastMoney;
    // ExpType starts at 4 here but at 0 in EquipItemBaseInfo, so the two defaults can't be swapped
    // for one another.
    int BreakConfigID = 0, ExpType = 4;
    DESCRIBE(RuneTemplateInfo, (ItemBaseInfo), suit, Rarity, AttributeType, AddHp, Defense, AttackDamage, Shield,
             CurrencyId, CurrencyCount, RecastGDPLN, RecastMoney, BreakConfigID, ExpType)
};

// The rates are ints, so code that wants one as a fraction must convert it before dividing, or the
// division drops the remainder.
struct RuneSkillInfo {
    int Id = 0, RuneLevel = 0, CritRate = 0, CritDamageRate = 0, HitRate = 0, RestrainRate = 0, RecoverRate = 0;
    int DodgeRate = 0;
    DESCRIBE(RuneSkillInfo, (), Id, RuneLevel, CritRate, CritDamageRate, HitRate, RestrainRate, RecoverRate, DodgeRate)
};

// Item/RuneSuit.txt by suit
struct RuneSuitInfo {
    int suit = 0, main_skill1 = 0, main_skill2 = 0, main_skill3 = 0;
    std::string IconId;
    int memberCount = 0;
    DESCRIBE(RuneSuitInfo, (), suit, main_skill1, main_skill2, main_skill3, IconId, memberCount)
};

// Item/WeaponParts.txt
struct OriginalTemplateInfo : ItemBaseInfo {
    int Rarity = 0;
    // Kept as raw text. Whoever uses these has to take them apart, as the record does no parsing.
    std::string BaseAttribute1, BaseAttribute2, BaseAttribute3;
    std::vector<int> AffixNum, AffixLevel, AffixType, SpAffixNum, SpAffixType;
    DESCRIBE(OriginalTemplateInfo, (ItemBaseInfo), Rarity, BaseAttribute1, BaseAttribute2, BaseAttribute3, AffixNum,
             AffixLevel, AffixType, SpAffixNum, SpAffixType)
};

// Item/PartsAffix.txt by Type
struct WeaponPartsAffix {
    int Type = 0;
    std::vector<int> Skills;
    std::string Name, IconId;
    std::vector<int> LevelPoint1, LevelPoint2, LevelPoint3, LevelPoint4;
    DESCRIBE(WeaponPartsAffix, (), Type, Skills, Name, IconId, LevelPoint1, LevelPoint2, LevelPoint3, LevelPoint4)
};

// Item/CardRefit.txt
struct CardRefit {
    // Only the four id parts are repeated here; the record doesn't derive from ItemBaseInfo and so
    // has no name, icon or price.
    std::uint32_t Genre = 0, Detail = 0, Particular = 0, Level = 0;
    std::string L2dCardId;
    // A list of lists: Str2IntArray2D cuts rows at \";\" and numbers at \",\", so \"1,2;3\"
    // becomes {1, 2} and {3}. The rows may differ in length.
    std::vector<std::vector<int>> SyncAdd;
    // Five pairs of RefitAdd and RefitSkill, numbered 1 to 5. The fourth pair is split between
    // this line and the next.
    std::vector<int> RefitAdd1, RefitSkill1, RefitAdd2, RefitSkill2, RefitAdd3, RefitSkill3, RefitAdd4;
    std::vector<int> RefitSkill4, RefitAdd5, RefitSkill5;
    DESCRIBE(CardRefit, (), Genre, Detail, Particular, Level, L2dCardId, SyncAdd, RefitAdd1, RefitSkill1, RefitAdd2,
             RefitSkill2, RefitAdd3, RefitSkill3, RefitAdd4, RefitSkill4, RefitAdd5, RefitSkill5)
};

// Item/ItemExp.txt by Lv
struct ItemExpInfo {
    // Five NeedExp columns and five SumExp columns, matched by number. Both are stored, so nothing
    // here keeps a sum in step with the needs.
    int Lv = 0, NeedExp1 = 0, NeedExp2 = 0, NeedExp3 = 0, NeedExp4 = 0, NeedExp5 = 0, SumExp1 = 0, SumExp2 = 0;
    int SumExp3 = 0, SumExp4 = 0, SumExp5 = 0;
    DESCRIBE(ItemExpInfo, (), Lv, NeedExp1, NeedExp2, NeedExp3, NeedExp4, NeedExp5, SumExp1, SumExp2, SumExp3, SumExp4,
             SumExp5)
};

// Item/ItemRarityExp.txt by Rarity
struct ItemRarityExpInfo {
    // Six columns here against five in ItemExpInfo, so code that picks a column by number needs
    // separate bounds for the two.
    int Rarity = 0, NeedExp1 = 0, NeedExp2 = 0, NeedExp3 = 0, NeedExp4 = 0, NeedExp5 = 0, NeedExp6 = 0;
    DESCRIBE(ItemRarityExpInfo, (), Rarity, NeedExp1, NeedExp2, NeedExp3, NeedExp4, NeedExp5, NeedExp6)
};

// Item/CardBreakEffect.txt and Item/RuneBreakEffect.txt by Rarity
struct CardBreakEffect {
    int Rarity = 0;
    std::vector<int> Effect1, Effect2, Effect3, Effect4, Effect5;
    DESCRIBE(CardBreakEffect, (), Rarity, Effect1, Effect2, Effect3, Effect4, Effect5)
};

// Describes one piece of offline equipment with its own copies of the id and the fighting values,
// apart from the Card it may point to. Changing one side doesn't update the other.
struct OfflineEquip {
    int Genre = 0, Detail = 0, Particular = 0, Level = 1, CCLevel = 0, Attack = 0, Defence = 0, Hp = 0;
    int MoveSpeed = 0;
    std::vector<int> Weapon;
    int WeaponLevel = 0, TacticalSkill = 0, SkillLevel = 0;
    emAttributeType AttributeType{};
    bool FirstLevelUse = false;
    int PassiveSkill1 = 0, PassiveSkill2 = 0;
    EPassiveSkillType PassiveSkillType{};
    // Differs from Level above only by case and is a separate member: this one is text and starts
    // as \"0\", that one is an int and starts at 1. A lookup that ignores case would mix them up.
    std::string Name, level = "0";
    bool FormalCard = false;
    // Null until code sets it, so test it before use. ConverUtils::As has no converter for this
    // type, and SetFields therefore can't fill it from text. The pointer shares ownership of the
    // card record.
    std::shared_ptr<CharacterCardItemBaseInfo> Card;
    DESCRIBE(OfflineEquip, (), Genre, Detail, Particular, Level, CCLevel, Attack, Defence, Hp, MoveSpeed, Weapon,
             WeaponLevel, TacticalSkill, SkillLevel, AttributeType, FirstLevelUse, PassiveSkill1, PassiveSkill2,
             PassiveSkillType, Name, level, FormalCard, Card)
};

// team.txt and offline.txt
struct OfflineTeam {
    // The id parts are signed here but unsigned in ItemBaseInfo and GDPLItem, so comparing them
    // directly mixes signed and unsigned numbers.
    int Genre = 0, Detail = 0, Particular = 0, Level = 1, CCLevel = 0, Attack = 0, Defence = 0, Hp = 0, Shield = 0;
    int MoveSpeed = 0;
    std::vector<int> Weapon;
    int WeaponLevel = 0, TacticalSkill = 0, SkillLevel = 0, Hide = 0;
    emAttributeType AttributeType{};
    int PassiveSkill1 = 0, PassiveSkill2 = 0;
    // Starts as \"1\", where the same member of OfflineEquip starts as \"0\".
    std::string Name, level = "1";
    bool FormalCard = false;
    // Null until set, and shared with other holders of the same card, as in OfflineEquip.
    std::shared_ptr<CharacterCardItemBaseInfo> Card;
    DESCRIBE(OfflineTeam, (), Genre, Detail, Particular, Level, CCLevel, Attack, Defence, Hp, Shield, MoveSpeed, Weapon,
             WeaponLevel, TacticalSkill, SkillLevel, Hide, AttributeType, PassiveSkill1, PassiveSkill2, Name, level,
             FormalCard, Card)
};

// Player/PlayerExp.txt by Level
struct PlayerCfg {
    int Level = 0, Exp = 0, Spirit = 0;
    DESCRIBE(PlayerCfg, (), Level, Exp, Spirit)
};

// The four parts of an item's template id.
struct GDPLItem {
    // The default constructor must be declared, because the one with four arguments keeps the
    // compiler from supplying it.
    std::uint32_t Genre = 0, Detail = 0, Particular = 0, Level = 0;
    GDPLItem() = default;

    // The four arguments have the same type, so swapping two of them still compiles. Keep the
    // order genre, detail, particular, level.
    GDPLItem(std::uint32_t g, std::uint32_t d, std::uint32_t p, std::uint32_t l)
        : Genre(g), Detail(d), Particular(p), Level(l) {}

    // Uses the long form of DESCRIBE because a constructor is described as well as the members.
    // Its list of types has to match the constructor above, four unsigned numbers.
    DESCRIBE_CLASS(GDPLItem, ()) {
        MEMBERS(GDPLItem, Genre, Detail, Particular, Level)
        d.Constructor(Engine::Takes<std::uint32_t, std::uint32_t, std::uint32_t, std::uint32_t>{});
    }
};

struct SkillDesc {
    std::string Key, Value; // name, description
    DESCRIBE(SkillDesc, (), Key, Value)
};

// The values are texts, so a number must be formatted before it is stored here.
struct UIDetalAttribute {
    std::string Name, Val1, Val2;
    DESCRIBE(UIDetalAttribute, (), Name, Val1, Val2)
};
} // namespace Game
