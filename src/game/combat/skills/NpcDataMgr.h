#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Routine.h"
#include "game/config/records/Strength.h"
#include "game/config/records/Types.h"
#include <memory>
#include <optional>

struct CameraShakeInfo;
struct MonsterFieldGuideInfo;
struct VehicleStrength;
struct VehicleTemplateInfo;

namespace Game {
struct MonsterTemplateInfo;
}

// The kind of level, which picks the base strength of its monsters. 0 is none.
DEFINE_ENUM(MonsterStrengthType, int, emMS_Console_Normal = 1, emMS_Console_Elite, emMS_Event_Easy = 11,
            emMS_Event_Normal, emMS_Event_Hard, emMS_Event_Nightmare, emMS_Event_Hell, emMS_Event_Purgatory,
            emMS_BossMode = 21, emMS_Challenge = 31, emMS_MultiGirl = 41, emMS_Online_Normal = 101, emMS_Online_Hard,
            emMS_Online_Nightmare, emMS_Online_Community = 201, emMS_Online_Event = 301, emMS_Online_SpecialPlan = 501,
            emMS_Online_shijieboss = 601, emMS_School2_Normal = 701)

struct GirlSkillConfig {
    int InitiativeSkill = 0;
    int PassiveSkill1 = 0;
    int PassiveSkill2 = 0;
    int JumpSkill = 0;

    DESCRIBE(GirlSkillConfig, (), InitiativeSkill, PassiveSkill1, PassiveSkill2, JumpSkill)
};

// How strong a monster is at a level: a fixed row, or the base row of the kind of level scaled by the monster's own
// factors. Lookups return null on a miss.
class NpcDataMgr : public std::enable_shared_from_this<NpcDataMgr> {
  public:
    template <class Row>
    using Ptr = std::shared_ptr<Row>;

    // Null until CheckAndInit has begun, and after Destroy.
    static inline Ptr<NpcDataMgr> Instance;
    // Returns the same, or throws if it is null: scripts may have destroyed it.
    static NpcDataMgr& Loaded();

    // Loads the tables over two frames, unless there is an instance.
    static Engine::Routine CheckAndInit();
    // These two, and the setter below, log an error and do nothing while a level runs.
    static void Destroy();
    Engine::Routine Init();

    // Returns the fight's strength type if the level has set one, else the stored one.
    MonsterStrengthType mMonsterStrengthType() const;
    void SetMonsterStrengthType(MonsterStrengthType type);

    // A scaled row is built once in a level.
    Ptr<MonsterStrength> GetMonsterStrength(int StrengthId, int monTempId = 0) const;
    Ptr<MonsterStrength> GetBaseStrength(MonsterStrengthType strengthType) const;
    std::vector<int> GetBaseAtk(MonsterStrengthType type) const;
    // Returns the factors of an elite kind at that level, if it has any.
    std::optional<EliteStrength> GetEliteStrength(emMonsterType eType, int nLevel) const;

    // No table fills the girls' skill sets, so this always returns null.
    Ptr<GirlSkillConfig> GetGirlSKillConfig(int nGirlId, int nLevel) const { return nullptr; }

    Ptr<Game::MonsterTemplateInfo> GetMonsterTemplateInfo(int TemplateId) const;
    Ptr<MonsterFieldGuideInfo> GetMonsterFieldGuideInfo(int TemplateId) const;
    Ptr<VehicleTemplateInfo> GetVehicleTemplateInfo(int TemplateId) const;
    Ptr<VehicleStrength> GetVehicleStrength(int TemplateId) const;
    Ptr<CameraShakeInfo> GetCameraShakeInfo(int id) const;

    // Add to the tables from a JSON string, or from a file below Setting/ that is named without ending.
    void LoadBaseStrengthConfig(std::string_view pathOrContent, bool isContent);
    void LoadVariableStrengthConfig(std::string_view pathOrContent, bool isContent);
    void LoadEliteStrengthConfig(std::string_view pathOrContent, bool isContent);

  private:
    static void StartCheckAndInit();
    void StartInit();

    MonsterStrengthType m_MonsterStrengthType = MonsterStrengthType::emMS_School2_Normal;
    Engine::OrderedMap<int, std::vector<EliteStrength>> DicEliteStrengthConfig; // by emMonsterType
    Engine::OrderedMap<int, std::string> DicStrengthId2Str;                     // base row names by strength type
    Engine::OrderedMap<std::string, Ptr<MonsterStrength>> mapBaseMonsterStrength;
    Engine::OrderedMap<int, Ptr<MonsterStrength>> mapFixedMonsterStrength;
    Engine::OrderedMap<int, VariableStrength> mapVariableStrength;

    DESCRIBE_CLASS(NpcDataMgr, ()) {
        MEMBERS(NpcDataMgr, Destroy, GetGirlSKillConfig, GetEliteStrength, GetBaseAtk, GetMonsterTemplateInfo,
                GetMonsterFieldGuideInfo, GetVehicleTemplateInfo, GetVehicleStrength, GetCameraShakeInfo)
        d.Member("Instance", &NpcDataMgr::Instance, Engine::ReadOnly);
        d.Member("CheckAndInit", &NpcDataMgr::StartCheckAndInit);
        d.Member("Init", &NpcDataMgr::StartInit);
        d.Member("GetMonsterStrength", &NpcDataMgr::GetMonsterStrength, Engine::Defaults(0));
        d.Property("mMonsterStrengthType", &NpcDataMgr::mMonsterStrengthType, &NpcDataMgr::SetMonsterStrengthType);
    }
};
