#pragma once
#include "engine/Object.h"
#include "game/config/records/Types.h"
#include <memory>
#include <string_view>
#include <vector>

namespace AIData {
struct EliteSkillInfo;
}

namespace Engine {
class Routine;
}

class SchoolAIController;

// The extra skills of one elite monster, from "Skill/EliteSkillAllConfig.txt". By its type a skill is cast once at
// birth, in a repeating cycle, in reply to hits, or at death. Part of the monster's body, which hosts the cycle.
class EliteSkills {
  public:
    // Takes the ids of a comma-separated list that have a row, casts those meant for birth and starts the cycle.
    void Init(const Engine::Ref<SchoolAIController>& owner, std::string_view skillIds);
    void Clear();

    const std::vector<int>& Ids() const { return ids; }

    // Counts a hit and casts the skills that reply to it.
    void OnHit();
    // Casts the skills of this type whose conditions hold.
    void Reply(AIData::EliteSkillType type);
    // Casts the skills meant for death. Returns true if there was one.
    bool OnDeath();
    // Takes skills out of the icons and the cycle.
    void Dispel(const std::vector<int>& skillIds);

  private:
    using Row = std::shared_ptr<const AIData::EliteSkillInfo>;

    // A place in the cycle.
    struct Turn {
        Row row;     // null once it has been dispelled
        float delay; // seconds after the cycle's start before its first cast
    };

    void Add(int skillId);
    void ShowIcons() const;
    void CastAtTarget(int skillId);
    bool CastInRange(int skillId);
    bool CastAtRandomUnit(int skillId);

    Engine::Routine FireEliteSkill();
    Engine::Routine FireAdditionalEliteSkill(std::size_t turn);

    Engine::Ref<SchoolAIController> monster;
    std::vector<int> ids; // as the HUD shows them
    std::vector<Row> rows;
    std::vector<Turn> cycle;
    int hitTimes = 0;
};
