#pragma once
#include "engine/reflect/Value.h"
#include "game/items/kinds/EquipItem.h"
#include <array>

namespace Game {
class RuneItem;

// A weapon: its statistics by level and fitted parts (WeaponItem.cpp), and its magazine and seal while a girl carries
// it into battle (WeaponItemBattle.cpp).
class WeaponItem : public EquipItem {
  public:
    using Unit = Engine::Ref<SchoolBaseController>;

    static constexpr int SkillSlots = 5;
    static constexpr int MAX_EQUIP_RUNE_COUNT = 6;

    using EquipItem::EquipItem;

    void Init(Part g, Part d, Part p, Part l) override;
    // Recomputes everything but the magazine's content and the seal.
    void RefreshLevelInfo() override;
    void UseEquipMagic(int skillId, int skillLevel, const EnchantMap& enchants) override;
    EquipLevelInfo GetLevelInfo() const override;

    // From the template.
    std::shared_ptr<WeaponItemBaseInfo> TemplateInfo() const;

    emWeaponType WeaponType() const { return static_cast<emWeaponType>(D()); }

    emWeaponControllerType WeaponControllerType() const { return Info().WeaponControllerType; }

    int MainSkill() const { return Info().MainSkill(); }

    int DeputySkill() const { return Info().DeputySkill(); }

    int SpecialSkill() const { return Info().SpecialSkill; }

    const std::vector<int>& Skills() const { return Info().SKills; }

    const std::vector<int>& WeaponGirlSkills() const { return Info().WeaponGirlAddSkills; }

    const std::string& FightingIcon() const { return Info().FightingIconId; }

    bool AutoSetTarget() const { return Info().ExtParam1 == "AutoSetTarget"; }

    // The carrier's move speed in per cent, while she walks and while she fires. The setters change the template, and
    // with it every weapon of its kind.
    int MoveSpeedPer() const { return Info().MoveSpeedPer; }

    int FireSpeedPer() const { return Info().FireSpeedPer; }

    void SetMoveSpeedPer(int value);
    void SetFireSpeedPer(int value);
    // Returns the class name of the weapon's body in a battle.
    std::string ItemBlueprint() const;

    // Statistics, as of the last refresh.
    int SkillLevel() const { return Level(); }

    float Power() const { return power; }

    float GetWeaponPower(int nAddLevel) const;
    int AttackDamage() const;
    int AddHp() const;
    int AddDef() const;
    int shield() const;
    int CritRate() const; // per mille
    float CritDamage() const;
    float BreakRate() const;
    float ATKSpeed() const; // shots a second
    int ScatterBulletNum() const;

    float StorageTime() const { return storageTime * storageScale; }

    // Parts. The four sums are rates.
    void RefreshParts();
    void InitAffixSkill();
    float GetPartsAttack() const;
    float GetPartsCritRate() const;
    float GetPartsAttSpeed() const;
    float GetPartsBreakRate() const;
    bool CheckOriginalIn(std::uint32_t guid) const;
    // Returns the inventory's part in a slot: 1 barrel, 2 ammunition, 3 sight, 4 grip.
    std::shared_ptr<OriginalItem> GetOriginalByType(int type) const;
    // Returns pairs of affix type and points.
    std::vector<std::vector<int>> GetAffixPoint() const;

    const std::vector<int>& GetSpAffix() const { return SpAffixSkill; }

    // What the weapon would have with this part fitted: power, crit rate, attack speed and break rate; the affix
    // points; the special affixes.
    std::vector<float> GetPreviewInfo(const std::shared_ptr<OriginalItem>& part);
    std::vector<std::vector<int>> GetPreviewAffix(const std::shared_ptr<OriginalItem>& part);
    std::vector<int> GetPreviewSpSkill(const std::shared_ptr<OriginalItem>& part);

    // Runes, by guid. They add nothing to the weapon itself.
    void SetEquipRune(int nIdx, std::uint32_t guid);
    std::uint32_t GetEquipRune(int nIdx);
    // Fills the trial slots. Throws at a value that is no guid.
    void TestEquipRune(const std::vector<Engine::Value>& runeIdArr);

    std::vector<SkillInfo> GetRunePassiveSkills() const { return {}; }

    // What the screens show.
    static std::string GetWeaponTypeName(emWeaponType type);
    std::string WeaponTypeName() const;
    std::string AttributeTypeName() const;
    std::string AttributeTypeIcon() const;

    std::string IconWeaponType() const { return Info().IconWeaponType(); }

    std::string GetWeaponPowerStr(int nAddLevel) const;
    std::vector<SkillDesc> GetSkillDescription() override;
    std::vector<SkillDesc> GetSkillDescriptionBySkill(int skillid, int skilllevel, int endlevel) const;
    std::vector<SkillDesc> GetSkillDescriptionCreateWeapon(int skillid, int skilllevel) const;
    EquipAttribute GetEquipAttribute() override;
    bool IsUISubAttribute(std::string_view attName) const override;

    // Putting on and taking off. With `bTemp` the unit's move speed and magazine are left alone.
    void OnPutOn(const Unit& owner, bool bReflash) override;
    void OnTakeOff(const Unit& owner) override;
    void AddWeaponAttribute(const Unit& owner);
    void OnPutOnWeapon(const Unit& owner, bool bTemp, bool bReflash);
    void OnTakeOffWeapon(const Unit& owner, bool bTemp);
    void Seal(const Unit& owner) override;
    void Unseal(const Unit& owner) override;
    bool IsNotSealSkill(int skillId) const override;

    // Forgets the seals that an earlier fight has left.
    void ClearSeal() { nSealed = 0; }

    // The magazine.
    void ResetCurrAmmo();
    // Scales the capacity; `nRate` is per mille.
    void SetAmmoRate(int nRate);
    // Adds a share of the capacity, carrying fractions of a shot over to the next call.
    void AddAmmo(float rate);
    void AddAmmo(int nAdd);
    // Earns shots by walking, if one of its skills gives them.
    void Walk(float metres);
    // Takes the cost of a shot. An empty magazine starts the reload.
    void SubAmmo(float n, const Unit& owner);
    void SetOverAmmo(const Unit& owner);
    void ChangeBullet(const Unit& owner);
    // Returns whether the unit may shoot. The shots left don't matter.
    bool CheckHaveAmmo(const Unit& owner) const;
    float ChangeBulletTime(const Unit& owner) const;  // seconds for a reload
    float RecoverBulletTime(const Unit& owner) const; // seconds for one shot to come back

    // Firing.
    void BegFire(const Unit& owner);
    void EndFire(const Unit& owner);
    void FireSetSpeed(const Unit& owner, bool bFire) const;
    // Advances the reload or the recovery of shots, while the unit is in its reload.
    void FixedUpdateReduceHeat(float deltaTime, const Unit& owner);
    void LeavePlaying();

    // Set by the inventory, which refreshes the weapon afterwards.
    int MainSkillLevel = 0;
    std::vector<int> PassiveSkill = std::vector<int>(SkillSlots);
    std::vector<int> PassiveSkillLevel = std::vector<int>(SkillSlots);
    std::vector<int> RecastSkill = std::vector<int>(SkillSlots);
    std::vector<int> RecastSkillLevel = std::vector<int>(SkillSlots);

    // Barrel, ammunition, sight and grip; null where none is fitted. Online fights fill the list themselves.
    std::vector<std::shared_ptr<OriginalItem>> parts;
    Engine::OrderedMap<int, int> AffixSkill; // affix type to points
    std::vector<int> SpAffixSkill;

    std::array<std::shared_ptr<RuneItem>, MAX_EQUIP_RUNE_COUNT> EquipRune;
    std::array<std::uint32_t, MAX_EQUIP_RUNE_COUNT> EquipRuneID{};
    std::array<std::shared_ptr<RuneItem>, MAX_EQUIP_RUNE_COUNT> tmpEquipRune;

    // Computed by a refresh. Times are in seconds.
    int baseAddAtk = 0;
    float addAtkRate = 1;
    int baseAddHp = 0;
    float addHpRate = 1;
    int baseAddDef = 0;
    float addDefRate = 1;
    float AttackPrepareTime = 0;
    float TimeBetweenShots = 0;
    float AttackFrozeTime = 0;
    float StopFireTime = 0; // from the last shot to the start of the recovery
    float storageTime = 0;  // to charge a shot; the largest float if the weapon can't
    float storageScale = 1;
    float prepareScale = 1;
    float needMove = -1; // metres of walking that earn `moveAddAmmo` shots; -1 for none
    int moveAddAmmo = 0;
    float moveDis = 0; // metres walked towards that
    float AddMeleeSpeed = 0;
    float bulletLifeTime = 0;
    int bulletLimitNum = 0;
    int BaseMaxAmmo = 0;
    float ammoRate = 1;
    int MaxAmmo = 0;

    // The state in a battle.
    int CurrentAmmo = 0;
    bool everAttack = false;
    float recoverBulletTimeRate = 1; // on both the reload and the recovery
    bool isOverAmmo = false;         // reloading
    bool bCanReduceAmmo = true;      // shots are coming back
    bool bDelayReduceAmmo = false;   // waiting for StopFireTime
    bool _isOverAmmo = false;        // isOverAmmo at the start of the last heat step
    bool _bCanReduceAmmo = false;    // bCanReduceAmmo at the start of the last heat step
    // Seconds since the reload began, and since the last shot.
    float overElapsTime = 0;
    float delayReduceAmmoElapseTime = 0;

    DESCRIBE_CLASS(WeaponItem, (EquipItem));

  private:
    const WeaponItemBaseInfo& Info() const { return static_cast<const WeaponItemBaseInfo&>(*itemTemplate); }

    void ResetSkillEffects();
    void CollectSkills();
    void AddAffixSkills();
    void ReadPrefabValues();
    float ShotInterval() const;
    float PartsRate(int OriginalItem::*value) const;
    std::array<int, 4> PartGuids() const;
    std::vector<SkillInfo> PassiveSkills() const;
    auto WithPart(const std::shared_ptr<OriginalItem>& part, auto read);

    float TimeFactor(const Unit& owner) const;
    void StepReload(float deltaTime, const Unit& owner);
    void StepRecoveryDelay(float deltaTime);
    void StepRecovery(float deltaTime, const Unit& owner);
    void SwitchPassives(const Unit& owner, bool on);

    float power = 0;
    float reloadSeconds = 0;
    float recoverySeconds = 0; // for one shot
    float carriedAmmo = 0;     // a fraction of a shot
    float reloadShotsPerSecond = 0;
    float recoveryElapsed = 0;
    bool isReloadDue = false; // the unit plays its reload at the end of the heat step
};
} // namespace Game
