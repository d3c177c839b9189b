#pragma once
#include "game/combat/skills/SkillRecords.h"
#include <map>
#include <memory>

// Questions about one skill, for units, screens and scripts. An unknown skill gives 0 or an empty string.
struct SkillData {
    using EnchantSet = std::map<int, int>; // levels by enchantment id

    // ---- Texts; see SkillDescription

    static std::string GetSkillName(int nSkillId);
    static std::string GetSkillDescription(int nSkillId, int nSkillLevel, const EnchantSet& Enchants = {},
                                           bool bForce = false, std::optional<std::string> valueColor = {});
    static std::string GetSkillDescriptionBySkill(int nSkillId, int nSkillLevel, const EnchantSet& Enchants = {},
                                                  bool bForce = false);
    static std::string PreviewSkillDescription(int nSkillId, int nSkillLevel, int nEndLevel,
                                               const EnchantSet& Enchants = {});

    // Always returns an empty string.
    static std::string CastMyWpSpSkErrMsg() { return {}; }

    // ---- The row

    static std::string GetSkillClassName(int nSkillId);
    static std::string GetSkillAnimStateName(int nSkillId);
    static std::string GetSkillIcon(int nSkillId);
    static std::string GetSkillBuffIcon(int nSkillId);
    static emSkillValidType GetSkillValidType(int nSkillId);
    static int GetSkillSP(int nSkillId);
    // Returns at least 1.
    static int GetSkillUseCount(int nSkillId);

    // ---- At a level

    // Returns seconds, after the unit's cuts if there is one. `realCD` leaves out the cuts of her tactical skill.
    static float GetSkillCD(int nSkillId, int nSkillLevel, SchoolBaseController* pController = nullptr,
                            bool realCD = false);
    // Both return metres.
    static float GetSkillDistance(int nSkillId, int nSkillLevel);
    static float GetSkillHitDistance(int nSkillId, int nSkillLevel);
    static int GetSkillAngle(int nSkillId, int nSkillLevel);
    // With `bFirst`, a skill without power has the mean power of its bullet's destroy skills.
    static float GetSkillPower(int nSkillId, int nSkillLevel, bool bFirst = true);
    static int GetScatterBulletNum(int nSkillId, int nSkillLevel);
    static float GetBulletLifeTime(int SkillId);
    static int GetBulletLimitNum(int SkillId);
    static int GetHpWithSkills(int baseHp, const std::vector<SkillInfo>& skills);

    // Returns 0 if the skills have different attributes, 2 if the second is stronger, else 1.
    static int CompareMagic(int skill1, int level1, int skill2, int level2);
    // Merges a skill into the list, so that of comparable skills the strongest stays.
    static void CompareExSkill(std::vector<SkillInfo>& exSkills, int skillid, int level);

    // Adds the paths of the skill's effects and sounds, each once, and the monster that it summons. Lists may be null.
    static void GetSkillPrefabList(int nSkillId, std::vector<std::string>* lst, std::vector<int>* monIds);

    // ---- Other combat tables

    static std::shared_ptr<Game::MaskAttribute> GetMaskAttribute(int nLevel);
    static std::string GetNpcDeathEFF(int tempID, emAttributeType type);
    static std::string GetNpcDeathAudio(int tempID, emAttributeType type);
    static std::vector<float> GetEvadeCD();

    DESCRIBE_CLASS(SkillData, ()) {
        MEMBERS(SkillData, GetSkillName, CastMyWpSpSkErrMsg, GetSkillClassName, GetSkillAnimStateName, GetSkillIcon,
                GetSkillBuffIcon, GetSkillValidType, GetSkillSP, GetSkillUseCount, GetSkillDistance,
                GetSkillHitDistance, GetSkillAngle, GetScatterBulletNum, GetBulletLifeTime, GetBulletLimitNum,
                GetHpWithSkills, CompareMagic, CompareExSkill, GetSkillPrefabList, GetMaskAttribute, GetNpcDeathEFF,
                GetNpcDeathAudio, GetEvadeCD)
        using Engine::Defaults;
        d.Member("GetSkillDescription", &SkillData::GetSkillDescription, Defaults(nullptr, false, nullptr));
        d.Member("GetSkillDescriptionBySkill", &SkillData::GetSkillDescriptionBySkill, Defaults(nullptr, false));
        d.Member("PreviewSkillDescription", &SkillData::PreviewSkillDescription, Defaults(nullptr));
        d.Member("GetSkillCD", &SkillData::GetSkillCD, Defaults(nullptr, false));
        d.Member("GetSkillPower", &SkillData::GetSkillPower, Defaults(true));
    }
};
