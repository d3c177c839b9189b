#pragma once
#include "engine/containers/OrderedMap.h"
#include <cstdint>
#include <memory>

namespace gsproto {
struct PetUpdateNtf;
} // namespace gsproto

namespace Game {
struct PetInfo {
    int TemplateId = 0;
    int Level = 0;
    int WeaponStatus = 0;                // from 1
    Engine::OrderedMap<int, int> skills; // levels by pet skill

    // Returns 0 for a skill that the pet has not learned.
    int GetSkillLevel(int skill) const { return skills.Get(skill); }
};

// The player's pets.
class PetMgr {
  public:
    // Returns null when the player has no such pet.
    static std::shared_ptr<PetInfo> GetPet(std::uint32_t guid);

    // Handlers of messages.
    static void PetDataUpdateNtf(std::uint16_t code, const gsproto::PetUpdateNtf& message);
};
} // namespace Game
