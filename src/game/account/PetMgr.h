#pragma once
#include "core/SimpleDictionary.h"
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace gsproto {
struct PetInfo;
struct PetUpdateNtf;
struct PhoneMsgNtf;
} // namespace gsproto

namespace Game {
struct PetSkillInfo {
    PetSkillInfo() = default;

    PetSkillInfo(int id, int level, int type) : skillId(id), skillLv(level), skillType(type) {}

    int skillId = 0;
    int skillLv = 0;
    int skillType = 0;

    DESCRIBE_CLASS(PetSkillInfo, ()) {
        MEMBERS(PetSkillInfo, skillId, skillLv, skillType)
        d.Constructor(Engine::Takes<int, int, int>{});
    }
};

struct PetInfo {
    // Returns 0 for a skill that the pet has not learned.
    int GetSkillLevel(int id) const;
    // Returns false for a skill that the pet has not learned.
    bool SetSkillLevel(int id, int lvl);
    // Replaces a skill of the same id.
    void AddSkill(int id, int lv, int type);

    std::vector<int> SkillId() const { return skillInfos.Keys(); }

    void Clear() { *this = {}; }

    std::uint32_t PetUnique = 0;
    std::uint32_t TemplateId = 0; // its row of the pet table
    std::uint32_t Level = 0;
    std::uint32_t Exp = 0;
    int WeaponStatus = 0; // which weapon of that row, from 1
    std::uint32_t TalentPoint = 0;
    SimpleDictionary<int, PetSkillInfo> skillInfos;

    DESCRIBE_CLASS(PetInfo, ()) {
        MEMBERS(PetInfo, PetUnique, TemplateId, Level, Exp, WeaponStatus, TalentPoint, GetSkillLevel, SetSkillLevel,
                AddSkill, Clear)
        d.Property("SkillId", &PetInfo::SkillId);
    }
};

// A table row: the prefabs of a food bowl.
struct PetFoodItem {
    int Id = 0;
    std::string EmptyPrefab;
    std::string FullPrefab;

    DESCRIBE(PetFoodItem, (), Id, EmptyPrefab, FullPrefab)
};

// The player's pets.
class PetMgr {
  public:
    static PetMgr& Instance();

    // Replaces all pets. Of two with the same id the first counts.
    void PetMsgData(const gsproto::PhoneMsgNtf& message);
    // Adds pets, or changes them in place.
    static void PetDataUpdateNtf(std::uint16_t code, const gsproto::PetUpdateNtf& message);

    // Returns null when the player has no such pet.
    static std::shared_ptr<PetInfo> GetPet(std::uint32_t guid);
    // Returns the pet whose id is the value of a task, or null.
    static std::shared_ptr<PetInfo> GetCurPet(int gropId, int taskId);
    static bool HasPetByConfigId(std::uint32_t configid);

    DESCRIBE_CLASS(PetMgr, ()) {
        MEMBERS(PetMgr, PetMsgData, PetDataUpdateNtf, GetPet, GetCurPet, HasPetByConfigId)
        d.Property("Instance", &PetMgr::Instance);
    }

  private:
    void Store(const gsproto::PetInfo& record);

    Engine::OrderedMap<std::uint32_t, std::shared_ptr<PetInfo>> petInfoList;
};
} // namespace Game
