#pragma once
#include "engine/scene/SceneObject.h"
#include "game/config/records/Types.h"
#include <memory>
#include <utility>
#include <vector>

struct SkillAimCfg;

namespace Engine {
class Sprite;
}

namespace Game {
class CharacterCard;
class TeamFighting;
class WeaponItem;

// A skill slot. The girl's fighting data holds the same object and runs its cool-down.
class GirlSkill {
  public:
    GirlSkill(int _skillId, int _level, int _girlidx, std::shared_ptr<GirlSkill> _orgSkill = {});

    // Puts another skill into the slot, ready and with all its charges.
    void SetSkill(int _skillId, int _level);

    // Returns true while the skill can't be used.
    bool IsCDTime() const;

    bool IsMaxUseCount() const { return currUseCount >= maxUseCount; }

    float EnergyRate() const;

    // Spends a charge. A skill with several keeps a cool-down that is already running.
    void EnterCD();

    // After a revival: the slot is ready if the whole team came back, else it is spent.
    void OnlineEnterCD(bool IsTeam);

    int girlidx = 0;
    int skillId = 0; // 0 is an empty slot
    int skillLevel = 1;
    float maxCD = 0; // seconds
    float curCD = 0; // seconds left
    int maxUseCount = 0;
    int currUseCount = 0;
    int maxEnergy = 0;     // what a cast costs; 0 for a skill that needs no energy
    bool wasShown = false; // a button has had it already, so the fight didn't just begin
    std::weak_ptr<TeamFighting> team;
    std::shared_ptr<SkillAimCfg> aimCfg;
    std::shared_ptr<GirlSkill> orgSkill; // the slot that this one stands in for

    DESCRIBE_CLASS(GirlSkill, ()) {
        MEMBERS(GirlSkill, SetSkill, IsMaxUseCount, EnterCD, OnlineEnterCD, girlidx, skillId, skillLevel, maxCD, curCD,
                maxUseCount, currUseCount, maxEnergy, team, aimCfg, orgSkill)
        d.Property("IsCDTime", &GirlSkill::IsCDTime);
        d.Property("EnergyRate", &GirlSkill::EnergyRate);
        d.Constructor(Engine::Takes<int, int, int, std::shared_ptr<GirlSkill>>{});
    }
};

// What the HUD knows of one girl of the squad.
class GirlInfo {
  public:
    std::shared_ptr<GirlSkill> GetTacticalSkill() const { return skills.empty() ? nullptr : skills[0]; }

    std::shared_ptr<GirlSkill> GetMoveSkill() const { return skills.size() < 2 ? nullptr : skills[1]; }

    int girlId = 0;
    int level = 0;
    emAttributeType attributeType{};
    bool isPet = false;
    bool isAssist = false;
    std::shared_ptr<CharacterCard> mainCard;
    std::shared_ptr<WeaponItem> weapon;
    std::vector<std::shared_ptr<GirlSkill>> skills;

    int startHp = 0; // hit points at the start of the fight
    float hp = 1;    // share of the maximum
    float mp = 1;    // share of the maximum
    bool dead = false;

    bool active = true;       // she may be switched to
    float cdTime = 0;         // seconds until then
    float maxCdTime = 0;      // seconds between two switches
    float nextSkillTime = -1; // game time from which her summoning skill is ready
    float maxSkillTime = 0;   // its cool-down; negative when she has none

    DESCRIBE(GirlInfo, (), GetTacticalSkill, GetMoveSkill, girlId, level, attributeType, isPet, isAssist, mainCard,
             weapon, skills, startHp, hp, mp, dead, active, cdTime, maxCdTime, nextSkillTime, maxSkillTime)
};

// What the fight's screens know of the local squad. Combat code writes it, screens and buttons read it. The questions
// whose answers depend on the kind of fight are virtual, with neutral answers here.
class UIFightInterface {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using GirlSkill = Game::GirlSkill;
    using GirlInfo = Game::GirlInfo;

    // Null outside a fight. The level makes it when the local squad is ready, and clears it at its end.
    static inline std::shared_ptr<UIFightInterface> Current;

    virtual ~UIFightInterface() = default;

    static void ShowWarning(float time);
    static void ShowWave(int wave, int MaxWave, float time);
    static void SetMaxPrepareTime(float maxTime, float preTime);

    // Loads a picture and keeps it for the rest of the level.
    static Engine::Ref<Engine::Sprite> LoadSprite(const std::string& path);

    // The girls

    void AddGirlInfo(std::shared_ptr<GirlInfo> info) { girls.push_back(std::move(info)); }

    // Returns null outside the list.
    std::shared_ptr<GirlInfo> GetGirlInfo(int idx) const;

    int GetGirlsCount() const { return static_cast<int>(girls.size()); }

    // Makes a girl the current one, starts her switch cool-down and tells the scripts.
    void SetCurFightGirlIdx(int idx);
    void OnSwitchGirl(int idx, bool isAuto);

    void SetMoveSkill(std::shared_ptr<GirlSkill> skill) { moveSkill = std::move(skill); }

    const std::shared_ptr<GirlSkill>& GetMoveSkill() const { return moveSkill; }

    void SetPlayer(const ObjectPtr& trans, std::uint32_t id);

    const ObjectPtr& GetPlayer() const { return me; }

    // The current girl's hit points. They are dirty from a change until GetCurHp has been called.
    void SetHpInfo(int cur, int max);
    int GetCurHp();

    int GetMaxHp() const { return maxHp; }

    bool IsHpDirty() const { return hpDirty; }

    // Marks the room player `look.first` as watched or not, on the PvP screen.
    void UpdateLookStatus(std::pair<std::uint8_t, std::uint8_t> look);

    // Bars; see HUD_Hp. Those of monsters are dropped while there is no current interface.

    void RegisterMonster(const ObjectPtr& trans, int id, int currLayer, int layerCount, const std::string& icon,
                         float offset, bool HasBreak);
    void UpdateMonsterHp(int id, float rate, int currLayer, int maxLayer, float mpRate);
    void RemoveMonster(int id);
    static void UpdateMonsterSkills(int id, const std::vector<int>& skills);
    void SetBossHpActive(bool active, int layer, const std::string& iconPath, int layerCount,
                         const std::string& iconHead, const std::string& bossName);
    void UpdateBossHp(float rate, int currLayer, int maxLayer, float mp, bool infiniteHp);

    // What the kind of fight answers

    virtual ObjectPtr GetNearestEnemyInRange(float dis) { return {}; }

    virtual bool HasEnemyInRange(std::uint32_t npcId, float dis) { return false; }

    virtual bool HasEnemyInRange(float dis) { return false; }

    virtual ObjectPtr GetEnemyInRange(float dis) { return {}; }

    virtual ObjectPtr GetEnemyInRange(std::uint32_t npcId, float dis) { return {}; }

    virtual float GetWeaponAmmoRate() { return 0; }

    virtual float GetWeaponMaxAmmo() { return 0; }

    virtual float GetWeaponCurrAmmo() { return 0; }

    virtual float GetSkillEnergyRate() { return 0; }

    virtual void UseSkillEnergy(int i) {}

    virtual bool IsForbiddenSkill(int skillid) { return false; }

    virtual bool IsFighting() { return false; }

    virtual void ApplySwitchGirl(int idx);

    virtual ObjectPtr GetGirlTransform(int girlIdx) { return {}; }

    virtual bool IsGirlHide(int girlIdx) { return false; }

    virtual bool IsGirlAlive(int girlIdx) { return true; }

    virtual float GetHpRate(int girlIdx) { return 1; }

    virtual float GetHpPer(int index);
    virtual float GetMpPer(int index);

    ObjectPtr me; // the controlled girl
    int curGirlIdx = -1;
    bool isSwitching = false;                     // ApplySwitchGirl refuses meanwhile
    std::vector<std::shared_ptr<GirlInfo>> girls; // in squad order; the place of one who has left is null

    DESCRIBE_CLASS(UIFightInterface, ()) {
        using Self = UIFightInterface;
        using Engine::Overload;
        MEMBERS(Self, Current, ShowWarning, ShowWave, SetMaxPrepareTime, LoadSprite, AddGirlInfo, GetGirlInfo,
                GetGirlsCount, SetCurFightGirlIdx, OnSwitchGirl, SetMoveSkill, GetMoveSkill, SetPlayer, GetPlayer,
                SetHpInfo, GetCurHp, GetMaxHp, IsHpDirty, me, curGirlIdx, isSwitching, girls)
        MEMBERS(Self, RegisterMonster, UpdateMonsterHp, RemoveMonster, UpdateMonsterSkills, SetBossHpActive,
                UpdateBossHp, GetNearestEnemyInRange, GetWeaponAmmoRate, GetWeaponMaxAmmo, GetWeaponCurrAmmo,
                GetSkillEnergyRate, UseSkillEnergy, IsForbiddenSkill, IsFighting, ApplySwitchGirl, GetGirlTransform,
                IsGirlHide, IsGirlAlive, GetHpRate, GetHpPer, GetMpPer)
        d.Member("HasEnemyInRange", Overload<bool(float)>(&Self::HasEnemyInRange));
        d.Member("HasEnemyInRange", Overload<bool(std::uint32_t, float)>(&Self::HasEnemyInRange));
        d.Member("GetEnemyInRange", Overload<ObjectPtr(float)>(&Self::GetEnemyInRange));
        d.Member("GetEnemyInRange", Overload<ObjectPtr(std::uint32_t, float)>(&Self::GetEnemyInRange));
    }

  private:
    std::shared_ptr<GirlSkill> moveSkill;
    int curHp = -1;
    int maxHp = -1;
    bool hpDirty = false;
};

using GirlInfoPtr = std::shared_ptr<GirlInfo>;
using GirlSkillPtr = std::shared_ptr<GirlSkill>;
} // namespace Game
