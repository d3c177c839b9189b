#pragma once
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include "game/config/records/Types.h"
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct SkillInfo;

namespace Game {
// Item/ItemList.txt
struct ItemBaseInfo {
    std::uint32_t Genre = 0, Detail = 0, Particular = 0, Level = 0, RarityColor = 0;
    bool AutoUse = false;
    std::string ClassName, DescriptionIndex;
    int SellingPrice = 0;
    std::string IconId, awardIconId, ExtParam1, ExtParam2, ExtParam3;
    int ShowType = -1;
    std::string TagIcon;
    bool DisableDropWay = false;
    int LimitTime = 0;
    bool ExpiredDelete = true;

    virtual ~ItemBaseInfo() = default;

    virtual emItemType GetItemType() const { return emItemType::NormalItem; }

    virtual emEquipType GetEquipType() const { return emEquipType::Max; }

    // Returns the colour grade, which is the rarity for templates that have one.
    virtual int ColorFlag() const { return static_cast<int>(RarityColor); }

    std::uint32_t G() const { return Genre; }

    std::uint32_t D() const { return Detail; }

    std::uint32_t P() const { return Particular; }

    std::uint32_t L() const { return Level; }

    std::uint64_t TemplateId() const;
    std::string StrID() const; // "2-101-3-1"
    std::string Name() const;
    std::string Intro() const;

    DESCRIBE_CLASS(ItemBaseInfo, ()) {
        MEMBERS(ItemBaseInfo, Genre, Detail, Particular, Level, RarityColor, AutoUse, ClassName, DescriptionIndex,
                SellingPrice, IconId, awardIconId, ExtParam1, ExtParam2, ExtParam3, ShowType, TagIcon, DisableDropWay,
                LimitTime, ExpiredDelete, GetItemType, GetEquipType, StrID)
        d.Property("G", &ItemBaseInfo::G);
        d.Property("D", &ItemBaseInfo::D);
        d.Property("P", &ItemBaseInfo::P);
        d.Property("L", &ItemBaseInfo::L);
        d.Property("TemplateId", &ItemBaseInfo::TemplateId);
        d.Property("Name", &ItemBaseInfo::Name);
        d.Property("Intro", &ItemBaseInfo::Intro);
        d.Property("ColorFlag", &ItemBaseInfo::ColorFlag);
    }
};

struct EquipItemBaseInfo : ItemBaseInfo {
    std::vector<int> BaseZDL;
    int ExpType = 0, Rarity = 0;
    std::vector<int> SocketModel1, SocketModel2;
    int CurrencyId = 0, CurrencyCount = 0;
    emAttributeType AttributeType{};
    std::vector<int> AddHp, AddDef, Shield, AddCritRate, AddCritDamage, AttackDamage;
    float BreakRate = 1;
    int SkillChargeRatio = 0;

    emItemType GetItemType() const override { return emItemType::Equip; }

    int ColorFlag() const override { return Rarity; }

    std::string IconAttributeType() const;
    std::string GetWeaponTypeIcon(int weaponType) const;

    DESCRIBE_CLASS(EquipItemBaseInfo, (ItemBaseInfo)) {
        MEMBERS(EquipItemBaseInfo, BaseZDL, ExpType, Rarity, SocketModel1, SocketModel2, CurrencyId, CurrencyCount,
                AttributeType, AddHp, AddDef, Shield, AddCritRate, AddCritDamage, AttackDamage, BreakRate,
                SkillChargeRatio, GetWeaponTypeIcon)
        d.Property("IconAttributeType", &EquipItemBaseInfo::IconAttributeType);
    }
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
    float ShowX = 0, ShowY = 0, ScaleNum = 0, FixShowX = 0, FixShowY = 0, FixScaleNum = 0, ShowXAlbum = 0;
    float ShowYAlbum = 0, ScaleNumAlbum = 0, ShowXShop = 0, ShowYShop = 0, ScaleNumShop = 0;
    int CollectFlag = 0;
    std::string CardDesc;
    int CardShowType = 0, CardRotationZ = 0, BreakType = 0;
    CharacterCardSuitType SuitType = CharacterCardSuitType::ZhanShu;
    int Pro = 0;

    emItemType GetItemType() const override { return emItemType::CharacterCard; }

    std::string Desc() const;
    std::string GetClothName() const;

    std::string IconWeaponType() const { return GetWeaponTypeIcon(WeaponType); }

    DESCRIBE_CLASS(CharacterCardItemBaseInfo, (EquipItemBaseInfo)) {
        MEMBERS(CharacterCardItemBaseInfo, WeaponType, ImgCard, PicCard, L2dCardId, StoryId, StoryIndex, LoveLevel,
                StoryName, PreStoryId, SummaryId, MoveSpeed, Defense, UniqueSkill, PassiveSkill1, PassiveSkill2,
                PassiveSkillType, TacticalSkill, TacticalSkill2, CaptainSkill, ResistanceSkill, SubsidiarySkill,
                ModelId, BodyModel, HairModel, HeadModel, CloakModel, ClothIcon, ClothName, ShowX, ShowY, ScaleNum,
                FixShowX, FixShowY, FixScaleNum, ShowXAlbum, ShowYAlbum, ScaleNumAlbum, ShowXShop, ShowYShop,
                ScaleNumShop, CollectFlag, CardDesc, CardShowType, CardRotationZ, BreakType, SuitType, Pro,
                GetClothName)
        d.Property("Desc", &CharacterCardItemBaseInfo::Desc);
        d.Property("IconWeaponType", &CharacterCardItemBaseInfo::IconWeaponType);
    }
};

// Item/Weapon.txt
struct WeaponItemBaseInfo : EquipItemBaseInfo {
    int BaseSkill = 0, PassiveSkill1 = 0, PassiveSkill2 = 0, OtherSkill = 0;
    std::vector<int> SKills;
    int SpecialSkill = 0;
    std::vector<int> MeleeSkillLimit;
    int MoveSpeedPer = 0, FireSpeedPer = 0;
    std::vector<int> AutoAttackRadius;
    std::string PreviewPrefab, DoubleWeaponPose, PoseEff, FightingIconId;
    Engine::Vec3 Scale, PosOffset, RotOffset;
    emWeaponControllerType WeaponControllerType{};
    std::vector<int> AttackPrepareTime, TimeBetweenShots, AttackFrozeTime, ChangeBulletTime, StopFireTime;
    std::vector<int> RecoverBulletRate, MaxAmmo;
    std::vector<std::string> StorageingEffPath, StoragedEffPath;
    std::vector<int> WeaponGirlAddSkills;
    std::vector<std::string> CacheWeaponEffects;
    int LimitLevel = 0;

    emItemType GetItemType() const override { return emItemType::Weapon; }

    emEquipType GetEquipType() const override { return emEquipType::Weapon; }

    int MainSkill() const { return SKills.empty() ? 0 : SKills[0]; }

    int DeputySkill() const { return SKills.size() < 2 ? 0 : SKills[1]; }

    std::string IconWeaponType() const { return GetWeaponTypeIcon(static_cast<int>(Detail)); }

    DESCRIBE_CLASS(WeaponItemBaseInfo, (EquipItemBaseInfo)) {
        MEMBERS(WeaponItemBaseInfo, BaseSkill, PassiveSkill1, PassiveSkill2, OtherSkill, SKills, SpecialSkill,
                MeleeSkillLimit, MoveSpeedPer, FireSpeedPer, AutoAttackRadius, PreviewPrefab, DoubleWeaponPose, PoseEff,
                FightingIconId, Scale, PosOffset, RotOffset, WeaponControllerType, AttackPrepareTime, TimeBetweenShots,
                AttackFrozeTime, ChangeBulletTime, StopFireTime, RecoverBulletRate, MaxAmmo, StorageingEffPath,
                StoragedEffPath, WeaponGirlAddSkills, CacheWeaponEffects, LimitLevel)
        d.Property("MainSkill", &WeaponItemBaseInfo::MainSkill);
        d.Property("DeputySkill", &WeaponItemBaseInfo::DeputySkill);
        d.Property("IconWeaponType", &WeaponItemBaseInfo::IconWeaponType);
    }
};

// Item/Rune.txt
struct RuneTemplateInfo : ItemBaseInfo {
    int suit = 0, Rarity = 0, AttributeType = 0;
    std::vector<int> AddHp, Defense, AttackDamage, Shield;
    int CurrencyId = 0, CurrencyCount = 0;
    std::string RecastGDPLN, RecastMoney;
    int BreakConfigID = 0, ExpType = 4;

    emItemType GetItemType() const override { return emItemType::Rune; }

    int ColorFlag() const override { return Rarity; }

    DESCRIBE(RuneTemplateInfo, (ItemBaseInfo), suit, Rarity, AttributeType, AddHp, Defense, AttackDamage, Shield,
             CurrencyId, CurrencyCount, RecastGDPLN, RecastMoney, BreakConfigID, ExpType)
};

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

    // Appends the suit's skills at level 1, if `count` fitted runes make the suit complete.
    void AddSkillInfo(std::vector<SkillInfo>& list, int count) const;

    DESCRIBE(RuneSuitInfo, (), suit, main_skill1, main_skill2, main_skill3, IconId, memberCount, AddSkillInfo)
};

// Item/WeaponParts.txt
struct OriginalTemplateInfo : ItemBaseInfo {
    int Rarity = 0;
    std::string BaseAttribute1, BaseAttribute2, BaseAttribute3;
    std::vector<int> AffixNum, AffixLevel, AffixType, SpAffixNum, SpAffixType;

    emItemType GetItemType() const override { return emItemType::Original; }

    int ColorFlag() const override { return Rarity; }

    // Return the numbers of "[10,20,30]"; a piece that is no number counts as 0.
    std::vector<int> baseAttribute1() const;
    std::vector<int> baseAttribute2() const;
    std::vector<int> baseAttribute3() const;

    DESCRIBE_CLASS(OriginalTemplateInfo, (ItemBaseInfo)) {
        MEMBERS(OriginalTemplateInfo, Rarity, BaseAttribute1, BaseAttribute2, BaseAttribute3, AffixNum, AffixLevel,
                AffixType, SpAffixNum, SpAffixType)
        d.Property("baseAttribute1", &OriginalTemplateInfo::baseAttribute1);
        d.Property("baseAttribute2", &OriginalTemplateInfo::baseAttribute2);
        d.Property("baseAttribute3", &OriginalTemplateInfo::baseAttribute3);
    }
};

// Item/PartsAffix.txt by Type
struct WeaponPartsAffix {
    int Type = 0;
    std::vector<int> Skills;
    std::string Name, IconId;
    std::vector<int> LevelPoint1, LevelPoint2, LevelPoint3, LevelPoint4;

    // Returns the level (1 to 4) whose range holds the points, or 0.
    int GetSkillLevel(int point) const;
    int GetMaxLevel() const;

    DESCRIBE(WeaponPartsAffix, (), Type, Skills, Name, IconId, LevelPoint1, LevelPoint2, LevelPoint3, LevelPoint4,
             GetSkillLevel, GetMaxLevel)
};

// Item/CardRefit.txt
struct CardRefit {
    std::uint32_t Genre = 0, Detail = 0, Particular = 0, Level = 0;
    std::string L2dCardId;
    std::vector<std::vector<int>> SyncAdd;
    std::vector<int> RefitAdd1, RefitSkill1, RefitAdd2, RefitSkill2, RefitAdd3, RefitSkill3, RefitAdd4;
    std::vector<int> RefitSkill4, RefitAdd5, RefitSkill5;

    std::uint32_t G() const { return Genre; }

    std::uint32_t D() const { return Detail; }

    std::uint32_t P() const { return Particular; }

    std::uint32_t L() const { return Level; }

    // Returns the skill rows of the five steps.
    std::vector<std::vector<int>> RefitSkills() const;

    DESCRIBE_CLASS(CardRefit, ()) {
        MEMBERS(CardRefit, Genre, Detail, Particular, Level, L2dCardId, SyncAdd, RefitAdd1, RefitSkill1, RefitAdd2,
                RefitSkill2, RefitAdd3, RefitSkill3, RefitAdd4, RefitSkill4, RefitAdd5, RefitSkill5)
        d.Property("G", &CardRefit::G);
        d.Property("D", &CardRefit::D);
        d.Property("P", &CardRefit::P);
        d.Property("L", &CardRefit::L);
        d.Property("RefitSkills", &CardRefit::RefitSkills);
    }
};

// Item/ItemExp.txt by Lv
struct ItemExpInfo {
    int Lv = 0, NeedExp1 = 0, NeedExp2 = 0, NeedExp3 = 0, NeedExp4 = 0, NeedExp5 = 0, SumExp1 = 0, SumExp2 = 0;
    int SumExp3 = 0, SumExp4 = 0, SumExp5 = 0;

    static constexpr int TypeCount = 5;

    // Return -1 for a type outside 1 to 5.
    int GetNeedExp(int type) const;
    int GetSumExp(int type) const;

    DESCRIBE(ItemExpInfo, (), Lv, NeedExp1, NeedExp2, NeedExp3, NeedExp4, NeedExp5, SumExp1, SumExp2, SumExp3, SumExp4,
             SumExp5, GetNeedExp, GetSumExp)
};

// Item/ItemRarityExp.txt by Rarity
struct ItemRarityExpInfo {
    int Rarity = 0, NeedExp1 = 0, NeedExp2 = 0, NeedExp3 = 0, NeedExp4 = 0, NeedExp5 = 0, NeedExp6 = 0;

    // Returns -1 for a type outside 1 to 6.
    int GetNeedExp(int type) const;

    DESCRIBE(ItemRarityExpInfo, (), Rarity, NeedExp1, NeedExp2, NeedExp3, NeedExp4, NeedExp5, NeedExp6, GetNeedExp)
};

// Item/CardBreakEffect.txt and Item/RuneBreakEffect.txt by Rarity
struct CardBreakEffect {
    int Rarity = 0;
    std::vector<int> Effect1, Effect2, Effect3, Effect4, Effect5;

    // The places in an effect list.
    enum Statistic { Hp, Attack, Defence, Shield };

    // Returns what `time` breakthroughs add to a statistic, or 0 if the row doesn't say.
    int GetEffect(int time, int type) const;

    DESCRIBE(CardBreakEffect, (), Rarity, Effect1, Effect2, Effect3, Effect4, Effect5, GetEffect)
};

struct OfflineEquip {
    int Genre = 0, Detail = 0, Particular = 0, Level = 1, CCLevel = 0, Attack = 0, Defence = 0, Hp = 0;
    int MoveSpeed = 0;
    std::vector<int> Weapon;
    int WeaponLevel = 0, TacticalSkill = 0, SkillLevel = 0;
    emAttributeType AttributeType{};
    bool FirstLevelUse = false;
    int PassiveSkill1 = 0, PassiveSkill2 = 0;
    EPassiveSkillType PassiveSkillType{};
    std::string Name, level = "0";
    bool FormalCard = false;
    std::shared_ptr<CharacterCardItemBaseInfo> Card;
    DESCRIBE(OfflineEquip, (), Genre, Detail, Particular, Level, CCLevel, Attack, Defence, Hp, MoveSpeed, Weapon,
             WeaponLevel, TacticalSkill, SkillLevel, AttributeType, FirstLevelUse, PassiveSkill1, PassiveSkill2,
             PassiveSkillType, Name, level, FormalCard, Card)
};

// team.txt and offline.txt
struct OfflineTeam {
    int Genre = 0, Detail = 0, Particular = 0, Level = 1, CCLevel = 0, Attack = 0, Defence = 0, Hp = 0, Shield = 0;
    int MoveSpeed = 0;
    std::vector<int> Weapon;
    int WeaponLevel = 0, TacticalSkill = 0, SkillLevel = 0, Hide = 0;
    emAttributeType AttributeType{};
    int PassiveSkill1 = 0, PassiveSkill2 = 0;
    std::string Name, level = "1";
    bool FormalCard = false;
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
    std::uint32_t Genre = 0, Detail = 0, Particular = 0, Level = 0;
    GDPLItem() = default;

    GDPLItem(std::uint32_t g, std::uint32_t d, std::uint32_t p, std::uint32_t l)
        : Genre(g), Detail(d), Particular(p), Level(l) {}

    DESCRIBE_CLASS(GDPLItem, ()) {
        MEMBERS(GDPLItem, Genre, Detail, Particular, Level)
        d.Constructor(Engine::Takes<std::uint32_t, std::uint32_t, std::uint32_t, std::uint32_t>{});
    }
};

// What the item screens show of an equippable item. The four rates scale the number before them.
struct EquipAttribute {
    int Hp = 0;
    float HpRate = 1;
    int ATK = 0;
    float AtkRate = 1;
    int Defence = 0;
    float DefenceRate = 1;
    int AmmoMax = 0;
    float AmmoRate = 1;
    int AmmoNum = 0;
    float Power = 0, Shield = 0, CritRate = 0, CritDamage = 0, AntiCritRate = 0, AntiCritDamage = 0, Treatment = 0;
    float DodgeRate = 0, ATKSpeed = 0, BulletLifeTime = 0;
    int BulletLimitNum = 0;
    DESCRIBE(EquipAttribute, (), Hp, HpRate, ATK, AtkRate, Defence, DefenceRate, AmmoMax, AmmoRate, AmmoNum, Power,
             Shield, CritRate, CritDamage, AntiCritRate, AntiCritDamage, Treatment, DodgeRate, ATKSpeed, BulletLifeTime,
             BulletLimitNum)
};

// A string for each attribute. Only scripts use it.
struct EquipAttributeName {
    std::string Hp, HpRate, ATK, AtkRate, Defence, DefenceRate, AmmoMax, AmmoNum, AmmoRate, Power, CritRate, CritDamage;
    std::string AntiCritRate, AntiCritDamage, Treatment, DodgeRate, ATKSpeed, BulletLifeTime, BulletLimitNum;
    DESCRIBE(EquipAttributeName, (), Hp, HpRate, ATK, AtkRate, Defence, DefenceRate, AmmoMax, AmmoNum, AmmoRate, Power,
             CritRate, CritDamage, AntiCritRate, AntiCritDamage, Treatment, DodgeRate, ATKSpeed, BulletLifeTime,
             BulletLimitNum)
};

struct SkillDesc {
    std::string Key, Value; // name, description
    DESCRIBE(SkillDesc, (), Key, Value)
};

struct UIDetalAttribute {
    std::string Name, Val1, Val2;
    DESCRIBE(UIDetalAttribute, (), Name, Val1, Val2)
};
} // namespace Game
