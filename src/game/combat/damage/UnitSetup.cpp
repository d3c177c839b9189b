// How a DamageCompent becomes a girl, a monster or a vehicle.
#include "game/combat/casts/SkillEnergyInfo.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/skills/SkillData.h"
#include "game/config/records/Units.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/LevelChallenge.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/NpcAISync.h"
#include "game/online/units/DamageOnline.h"
#include "game/online/units/DamageStatus.h"
#include "game/utils/Utils.h"

namespace Game {
namespace {
using Online::FightConfig;

int AtLevel(const std::vector<int>& curve, int level) { return SchoolTools::ArrValue2IntbyLevel(curve, level); }

// A factor of 1 skips the trip through float, which holds whole numbers exactly only up to
// 16,777,216; 16,777,217 would otherwise lose its last unit. With a factor of 1.5, 150 becomes
// 225.
int Scaled(int value, float factor) {
    return factor == 1 ? value : SchoolTools::FloorToInt(static_cast<float>(value) * factor);
}

// UnitStats keeps the crit and dodge rates as whole thousandths, so these two fractions are
// multiplied by 1000: 0.25 becomes 250. The other rates are floats there and go over unchanged.
void ReadCardGroup(UnitStats& girl, const CardGroup& group) {
    girl.runeCritRate = SchoolTools::FloorToInt(group.GetTotalCritRate() * 1000);
    girl.runeDodgeRate = SchoolTools::FloorToInt(group.GetTotalDodgeRate() * 1000);
    girl.runeCritDamageRate = group.GetTotalCritDamageRate();
    girl.runeHitRate = group.GetTotalHitRate();
    girl.runeRestrainRate = group.GetTotalRestrainRate();
    girl.cardBreakRate = group.GetGirlBreakRate();
}

// Of the captain skills that the squad's girls bring, only the strongest of each sort counts.
std::vector<SkillInfo> CaptainSkillsOf(const TeamFighting& squad) {
    std::vector<SkillInfo> skills;
    for (const auto& member : squad.members) {
        const CharacterCard* captain = member && member->data ? member->data->captainCard.get() : nullptr;
        if (!captain) continue;

        const std::vector<int> ids = captain->CaptainSkill();
        // Ids and levels pair up by slot. The shorter list sets the end, so an id without a level
        // is left out, and an id of 0 or less counts as an empty slot.
        for (std::size_t slot = 0; slot < std::min(ids.size(), captain->CaptainSkillLevel.size()); ++slot)
            if (ids[slot] > 0) SkillData::CompareExSkill(skills, ids[slot], captain->CaptainSkillLevel[slot]);
    }
    return skills;
}

// Puts a girl's own skill on her, or on the squad if its relation says so.
void AddPassiveSkill(DamageCompent& girl, SkillInfo skill) {
    if (skill.Id < 1) return;

    ScratchComs receivers;
    // The receivers are gathered before the first state is added. Each gets the skill with this
    // girl as its source, also when the receiver is a squad mate.
    DamageCompentList::SkillAddTeamTarget(skill.Id, *receivers, girl, /*isRemove=*/false);
    for (const auto& receiver : *receivers) receiver->AddSkillState(skill.Id, skill.Level, &girl, /*isInit=*/true);
}

// Needs strengthLevel from InitBase, and must run before hitPoint is set from MaxHitPoint(). The
// elite factors touch only hit points and attack; defence, crit and speed come from their curves
// alone.
void ReadStrength(DamageCompent& monster, const MonsterStrength& strength, const MonsterTemplateInfo& row) {
    const int level = monster.strengthLevel;
    const EliteStrength elite = NpcDataMgr::Loaded().GetEliteStrength(row.Type, level).value_or(EliteStrength());

    monster.BaseHitPoint = Scaled(AtLevel(strength.BaseHitPoint, level), elite.HP);
    monster.nAllWeaponDamage = Scaled(AtLevel(strength.Attack, level), elite.ATK);
    monster.DefenceValue = AtLevel(strength.Defence, level);
    monster.critRate = AtLevel(strength.CritRate, level);
    monster.SeepRate = 1 + SchoolTools::Int2Rate(AtLevel(strength.AddMoveSpeedRate, level));
    monster.Parts().containingEnergy = strength.ContainingEnergy;
    monster.Parts().eliteHpRate = elite.HP;

    // The break curve belongs to the template, its factor to the strength row: 300 at this level
    // with a factor of 1.5 gives 450. A result of 0 or less makes no BreakState, so breakState can
    // be null.
    const int maxBreak = Scaled(AtLevel(row.Break, level), strength.Break);
    if (maxBreak > 0) monster.breakState = std::make_unique<BreakState>(monster, maxBreak, row);
}
} // namespace

// The set-up that girls, monsters and vehicles share. A std::shared_ptr must own the unit already,
// because shared_from_this() throws without one. The callers set the camp first, so that whatever
// receives the unit here finds it in place.
void DamageCompent::InitBase(SchoolBaseController* controller, int templateId, int Level) {
    Controller = controller;
    PlayerController = dynamic_cast<SchoolPlayerController*>(controller);
    TemplateID = templateId;
    strengthLevel = Level;
    parts->resistance = {};

    // Online, the generator starts from the given playerSeed, so the same seed brings the same
    // draws again. Offline it draws its own next seed.
    if (FightConfig::IsOnline())
        random.Init(FightConfig::playerSeed);
    else
        random.Init(random.Range(1, std::numeric_limits<int>::max()));

    if (!damageStatus) damageStatus = std::make_shared<Online::DamageStatus>();
    damageStatus->Init(shared_from_this());
    if (FightConfig::IsOnlineClient()) damageOnline = std::make_shared<Online::DamageOnline>(*this);

    // Until the first record arrives, an online client must not take the unit to stand at the origin.
    SyncPosition();
    // No step has been taken yet, so the starting place stands in for the last one.
    parts->lastPosition = CurrPostion();
}

void DamageCompent::InitGirl(SchoolBaseController* controller, int templateId, int Level,
                             PlayerFightingData* fightData) {
    CharacterCamp = ECharacterCamp::ECP_Player;
    InitBase(controller, templateId, Level);
    if (Level < 1) Logger::Error("Level {0} is invalid", Level);
    // InitBase has run by now, so a girl refused here still has her controller and status, but no
    // hit points, weapon or skill energy from this call.
    if (Level < 1 || !fightData) return;

    parts->fightData = fightData->weak_from_this();
    myAttributeType = fightData->attributeType;
    BaseHitPoint = fightData->baseHitPoint;
    DefenceValue = fightData->baseDefenceVal;
    nAllWeaponDamage = fightData->baseWeaponDamage;
    baseSpeed = SchoolTools::Int2Distance(fightData->baseMoveSpeed);
    dodgeRate = DamageConfig::Instance->BaseDodgeRate;
    if (fightData->card) ReadCardGroup(*this, *fightData->card);
    // MaxHitPoint() builds on BaseHitPoint, so this must come after it: a base of 1000 with a rate
    // of 1 and nothing added gives 1000, while an earlier call on a new unit would find a base of
    // 0.
    hitPoint = MaxHitPoint();

    tacticalSkill1Id = fightData->tacticalSkill1 ? fightData->tacticalSkill1->skillId : 0;
    skillEnergyInfo = std::make_unique<SkillEnergyInfo>(*this, tacticalSkill1Id);
    weapon = fightData->Weapon;
    parts->skills.ReadWeapon();
}

// Puts on her own skills first, then the squad's captain skills, then the challenge mode's
// effects. Without fight data she gets none of the three; without a squad only the captain skills
// are left out.
void DamageCompent::InitGirlSkill(TeamFighting* squad, PlayerFightingData* fightData) {
    if (!fightData) return;

    const auto keptAlive = shared_from_this();
    // The braces copy both lists, so the loop is unaffected if a skill changes the fight data.
    for (const auto& skills : {fightData->PassiveSkills, fightData->OtherSkills})
        for (const SkillInfo& skill : skills) AddPassiveSkill(*this, skill);

    if (squad)
        for (const SkillInfo& skill : CaptainSkillsOf(*squad))
            AddSkillState(skill.Id, skill.Level, this, /*isInit=*/true);

    LevelChallenge::ChallengeModeBuffTakeEffect(*this);
}

void DamageCompent::InitMonster(SchoolBaseController* controller, int templateId, int Level) {
    const auto row = NpcDataMgr::Loaded().GetMonsterTemplateInfo(templateId);
    isMonster = true;
    CharacterCamp = row ? row->CampType : ECharacterCamp::ECP_Enemy;
    InitBase(controller, templateId, Level);
    if (!row || Level < 1) {
        Logger::Error("Monster Template ID {0} Level {1} is invalid", templateId, Level);
        return;
    }

    if (FightConfig::IsOnline())
        npcAISync = Utils::CheckandBindComponent<Online::NpcAISync>(controller->Object(), /*bEnable=*/true);
    MonsterType = row->Type;
    myAttributeType = static_cast<emAttributeType>(row->AttributeType);
    MeshMaterialType = row->MeshMaterialType;
    baseSpeed = SchoolTools::Int2Distance(row->MoveSpeed);
    critDamageRate = DamageConfig::Instance->CritDamageRate();

    if (const auto strength = NpcDataMgr::Loaded().GetMonsterStrength(row->StrengthID, templateId))
        ReadStrength(*this, *strength, *row);
    hitPoint = MaxHitPoint();
}

void DamageCompent::InitMonsterSkill() {
    const auto row = Controller ? Controller->GetMonsterTemplate() : nullptr;
    if (!row) return;

    const auto keptAlive = shared_from_this();
    // Taken before any skill is added, since a skill may raise the maximum. At 1000 of 1000, a
    // skill that lifts HitPointRate to 1.2 makes the maximum 1200, and the monster is filled up to
    // that at the end; one that began at 600 isn't.
    const bool wasWhole = hitPoint == MaxHitPoint();
    for (const int skillId : row->PassiveSkill) {
        int petLevel = 0;
        // A pet's skill runs at the level that GetPetSkillLevel writes to petLevel, any other at
        // the monster's own.
        const bool isPetSkill = SingleFighting::GetPetSkillLevel(TemplateID, skillId, petLevel);
        AddSkillState(skillId, isPetSkill ? petLevel : strengthLevel, this, /*isInit=*/true);
    }

    for (const auto& special : GameMode::specialSkill) {
        // A MonId of 0 means every unit of the enemy camp; any other must equal the template id,
        // and then the camp doesn't matter.
        const bool isMeant =
            special.MonId == 0 ? CharacterCamp == ECharacterCamp::ECP_Enemy : special.MonId == TemplateID;
        if (special.Type == GameMode::SpecialSkillInfo::ForMonsters && isMeant)
            AddSkillState(special.skillId, special.level, this, /*isInit=*/true);
    }

    if (wasWhole) hitPoint = MaxHitPoint();
}

void DamageCompent::InitVehicle(SchoolBaseController* controller, int templateId, int Level) {
    IsVehicle = true;
    CharacterCamp = ECharacterCamp::ECP_Neutrally;
    InitBase(controller, templateId, Level);
    // A vehicle without a template is allowed: it keeps the base set-up and the numbers it has,
    // and no error is logged.
    if (templateId == 0) return;

    const auto row = NpcDataMgr::Loaded().GetVehicleTemplateInfo(templateId);
    if (!row || Level < 1) {
        Logger::Error("Vehicle Template ID {0} Level {1} is invalid", templateId, Level);
        return;
    }

    MeshMaterialType = row->MeshMaterialType;
    myAttributeType = static_cast<emAttributeType>(row->AttributeType);
    currWeaponType = row->WeaponType;

    const auto strength = NpcDataMgr::Loaded().GetVehicleStrength(row->StrengthID);
    if (!strength) {
        Logger::Error("Vehicle Strength ID {0} is invalid", row->StrengthID);
        return;
    }

    BaseHitPoint = AtLevel(strength->BaseHitPoint, Level);
    DefenceValue = AtLevel(strength->Defence, Level);
    nAllWeaponDamage = AtLevel(strength->Attack, Level);
    hitPoint = MaxHitPoint();
}

// Replaces the shield on the unit's weapon; a health below 1 just removes the old one. For a
// monster, call it after InitMonster, which sets the elite factor that is 1 until then: 200 with a
// factor of 1.5 gives 300.
void DamageCompent::InitWeaponShieldHealth(int health, int angle, int index, int defence, emAttributeType attribute,
                                           EPawnMeshMaterialType material) {
    weaponShieldInfo.reset();
    if (health < 1) return;

    const int scaled = Scaled(health, parts->eliteHpRate);
    weaponShieldInfo = WeaponShieldInfo{scaled, scaled, index, angle, defence, attribute, material};
}
} // namespace Game
