#include "game/config/records/Units.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/ContentNames.h"

REGISTER(Game::MonsterTemplateInfo, Game::NpcDeathEff, Game::NpcDeathFly, Game::EliteSummon, Game::DestructibleDamage,
         VehicleTemplateInfo, VehicleStrength, MonsterFieldGuideInfo, SceneTriggerInfo, PetBuffCfg,
         AIData::EliteSkillTemplateInfo, AIData::EliteSkillInfo, Game::EliteSkillConfigInfo)

// What the tables name.
namespace {
using Game::ContentNames, Game::ContentNeeds, Game::Names;

constexpr Names Strength =
    Names::Row("Skill/MonsterStrength/FixedStrength.json|Skill/MonsterStrength/BaseStrength.json", "|tbBaseStrength");
const ContentNames monsters("Setting/Npc/MonsterTemplate.txt", {{"PrefabPath", Names::Prefab},
                                                                {"StrengthID", Strength},
                                                                {"skeletalPath", Names::Prefab},
                                                                {"staticPath", Names::Prefab},
                                                                {"PassiveSkill", Names::Skill},
                                                                {"DesSoundID", Names::SoundEvent},
                                                                {"Icon", Names::Sprite},
                                                                {"BloodForeIcon", Names::Sprite}});
const ContentNeeds bodies("Setting/Npc/MonsterTemplate.txt", "PrefabPath");
const ContentNames deathEffects("Setting/Skill/NpcDeathEff.txt", {{"NpcTemplateIds", Names::Monster},
                                                                  {"Effect", Names::Prefab},
                                                                  {"Audio", Names::SoundEvent}});
const ContentNames summons("Setting/Skill/EliteSummon.txt",
                           {{"NpcTemplateIds", Names::Monster}, {"SummonEff", Names::Prefab}});
const ContentNames eliteSkills("Setting/Skill/EliteSkillAllConfig.txt", {{"SkillId", Names::Skill}});
const ContentNames elites("Setting/Skill/EliteSkillConfig.txt",
                          {{"SkillId1", Names::Row("Skill/EliteSkillAllConfig.txt", "SkillId")}});
const ContentNames touched("Setting/Map/SceneTrigger.txt",
                           {{"bulletaudio", Names::SoundEvent}, {"bulleteffect", Names::Prefab}});
const ContentNames casts("AI_CastSkill",
                         {{"skillID", Names::Skill}, {"skillStageInfo.animStateName", Names::Animation}});
const ContentNames movingCasts("AICastSkill_Run",
                               {{"skillID", Names::Skill}, {"skillStageInfo.animStateName", Names::Animation}});
const ContentNames breaks("AI_Break", {{"breakStartAnimName", Names::Animation},
                                       {"breakEndAnimName", Names::Animation},
                                       {"breakEffPath", Names::Prefab}});
const ContentNames vehicles("Setting/Npc/VehicleTemplate.txt",
                            {{"PrefabPath", Names::Prefab},
                             {"StrengthID", Names::Row("Npc/VehicleStrength.txt", "ID")},
                             {"WeaponSkill", Names::Skill},
                             {"Skills", Names::Skill},
                             {"PassiveSkill", Names::Skill}});
constexpr Names VehicleRow = Names::Row("Npc/VehicleTemplate.txt", "ID");
const ContentNames mechs("VehicleMech", {{"TemplateId", VehicleRow}, {"vehiclePath", Names::Prefab}});
const ContentNames turrets("VehicleJQT", {{"TemplateId", VehicleRow}, {"vehiclePath", Names::Prefab}});
const ContentNames fieldGuide("Setting/Language/ignore/MonsterFieldGuide.txt",
                              {{"Name", Names::Text("_MonsterFieldGuide.{0}")},
                               {"Traits", Names::Text("_MonsterFieldGuide.{0}")},
                               {"Strategy", Names::Text("_MonsterFieldGuide.{0}")}});
} // namespace

namespace Game {
std::string MonsterTemplateInfo::Name() const {
    const std::string name = Localization::Get(Engine::Text::Format("monster.{0}", ID));
    return name == "None" ? "" : name;
}

std::string MonsterTemplateInfo::Intro() const {
    return Localization::Get(Engine::Text::Format("monster.{0}.desc", ID));
}

std::string MonsterTemplateInfo::szTypeIcon() const {
    using enum emMonsterType;
    if (Type == Boss) return "UI/Common/win1149.png";
    return (Type >= EliteBlue && Type <= Elite4) || Type == Tank ? "UI/Common/win1150.png" : "";
}
} // namespace Game

static std::string FieldGuideText(const std::string& key) {
    return Game::Localization::Get("_MonsterFieldGuide." + key);
}

std::string MonsterFieldGuideInfo::GetName() const { return FieldGuideText(Name); }

std::string MonsterFieldGuideInfo::GetTraits() const { return FieldGuideText(Traits); }

std::string MonsterFieldGuideInfo::GetStrategy() const { return FieldGuideText(Strategy); }
