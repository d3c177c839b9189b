#pragma once
#include "game/combat/units/SchoolBaseController.h"
#include "game/combat/units/SchoolCharacterBase.h"

// Scenery that takes part in a battle. Each piece is placed by a level's author and set up as a monster of a template,
// so that it has hit points and can cast skills.
namespace Game {
// A piece of machinery that becomes a unit when the level starts.
class SchoolGearBase : public SchoolBaseController {
  public:
    std::string gearType = "Gear";
    bool bCanBeAttack = false; // despite its name, true makes it invulnerable
    int defaultTemplateId = 9;

    // Gears always have this level; scripts may set another, to no effect.
    int Level() const { return 10; }

    void SetLevel(int) {}

    bool IsInSpawnState() const override { return bCanBeAttack; }

    void OnTakeDamage(OnTakeDamageInfo& info) override;

    void Created() override;
    void Started() override;
    void Destroyed() override;

  private:
    void OnLevelPrepareStart(const std::vector<Engine::Value>&) { InitMonster(defaultTemplateId, Level()); }

    DESCRIBE_CLASS(SchoolGearBase, (SchoolBaseController)) {
        MEMBERS(SchoolGearBase, gearType, bCanBeAttack, defaultTemplateId)
        d.Property("Level", &SchoolGearBase::Level, &SchoolGearBase::SetLevel);
    }
};

// A gear that hurts the units that its trigger hands to it.
class SchoolAttackGearBase : public SchoolGearBase {
  public:
    int skillID = -1; // below 1 for none

    void NotifyCastDamage(const UnitRef& unit);

    DESCRIBE(SchoolAttackGearBase, (SchoolGearBase), skillID, NotifyCastDamage)
};

// The body of a gear that can be destroyed.
class SchoolGearCharacter : public SchoolCharacterBase {
  public:
    int templateId = -1; // what the gear is until the level starts; negative for nothing

    void OnTakeDamage(const OnTakeDamageInfo& info) override;
    void PrepareDied(emAtcResult result, emAttributeType type, const OnTakeDamageInfo& info,
                     bool isDestroyImmediately) override;

    void Started() override;

    void Frame() override {}

  private:
    Engine::Ref<SchoolGearBase> pController;

    DESCRIBE(SchoolGearCharacter, (SchoolCharacterBase), templateId)
};

// Casts its skill on the girls in its trigger volume, such as a healing station. While it is in use, an effect stands
// in for one of its parts.
class SchoolNpcTriggerBase : public SchoolBaseController {
  public:
    int skillid = 0;
    float RestTime = 5; // least seconds between two casts
    int Level = 10;     // below 1, the level's monster level
    int defaultTemplateId = 9;
    std::string EffectPath;
    ObjectRef replace; // hidden while the effect shows

    SchoolNpcTriggerBase() { isDestroyDamageComInDisable = false; }

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;
    void Destroyed() override;

    void ContactBegan(Engine::Collider& other) override { doTrigger(other); }

    void ContactLasts(Engine::Collider& other) override { doTrigger(other); }

    void ContactEnded(Engine::Collider& other) override;

  private:
    void OnLevelPrepareStart(const std::vector<Engine::Value>&);
    void doTrigger(const Engine::Collider& other);
    bool IsResting() const;
    void ResetEffect();

    Units InTriggerGirls;                // in order of arrival
    std::optional<float> publicLasttime; // of the last cast
    ObjectRef effect;
    bool bReset = false; // it has its idle look
    bool isInit = false;

    DESCRIBE(SchoolNpcTriggerBase, (SchoolBaseController), skillid, RestTime, Level, defaultTemplateId, EffectPath,
             replace)
};
} // namespace Game

// A piece of machinery that is a unit from its own start.
class MachineBase : public SchoolBaseController {
  public:
    int _level = 0; // below 1, the level's monster level
    std::string gearType = "Gear";
    bool bCanBeAttack = false; // despite its name, true makes it invulnerable
    int defaultTemplateId = 9;
    int SkillId = 0; // below 1 for none

    // Levels switch machines off and on, and they must still be able to cast afterwards.
    MachineBase() { isDestroyDamageComInDisable = false; }

    int Level() const;

    void SetLevel(int level) { _level = level; }

    void NotifyCastDamage(const UnitRef& target);
    // Subscribes the machine's set-up to the start of the level, or takes it off again.
    void BindEvent(bool bind);

    bool IsInSpawnState() const override { return bCanBeAttack; }

    void Started() override;

    void Destroyed() override;

  private:
    void Init();

    // A fight may set its level only after its machines have started.
    void NotifyGameStart(const std::vector<Engine::Value>&) { Init(); }

    int unitLevel = 0; // that of the last set-up; 0 before the first

    DESCRIBE_CLASS(MachineBase, (SchoolBaseController)) {
        MEMBERS(MachineBase, _level, gearType, bCanBeAttack, defaultTemplateId, SkillId, NotifyCastDamage, BindEvent)
        d.Property("Level", &MachineBase::Level, &MachineBase::SetLevel);
    }
};

// A trap that runs through warning, active and inactive phases while it is enabled, and may travel to and fro. In the
// active phase it hurts the units in its trigger volume.
class MechineElectricityNet : public MachineBase {
  public:
    float StartDelayTime = 0; // seconds from enabling to power-on
    float warningTime = 0;    // seconds of each phase; without an active and an inactive one it never hurts
    float activeTime = 0;
    float inactiveTime = 0;
    std::string warningEffectPath;
    std::string activeEffectPath;
    std::string inactiveEffectPath;
    ObjectRef startPosition;
    ObjectRef endPosition;
    float moveSpeed = 0; // ways from start to end in a second; negative on the way back

    bool bStart = false;       // powered
    bool bActive = false;      // powered and not in the inactive phase
    bool bStartDamage = false; // in the active phase

    void StartPower();

    void Enabled() override;
    void Frame() override;
    void Disabled() override;
    void ContactBegan(Engine::Collider& other) override;
    void ContactLasts(Engine::Collider& other) override;
    void ContactEnded(Engine::Collider& other) override;

  private:
    enum Phase { Warning, Active, Inactive, Off };

    Engine::Routine RunPhases();
    void EnterPhase(Phase phase);
    void HurtUnitsInside();
    void Move();

    std::array<ObjectRef, Off> effects;                    // by phase
    std::vector<Engine::Ref<Engine::Collider>> enterEnemy; // the colliders of the units inside
    float elapsTime = 0;                                   // seconds since the last hits
    float travelled = 0;                                   // 0 at the start point, 1 at the end point

    DESCRIBE(MechineElectricityNet, (MachineBase), StartDelayTime, warningTime, activeTime, inactiveTime,
             warningEffectPath, activeEffectPath, inactiveEffectPath, startPosition, endPosition, moveSpeed, bStart,
             bActive, bStartDamage, StartPower)
};
