#pragma once
#include "features/cafe/ai/NCafeAiChar.h"

namespace Game {
struct NCafePetInfo;

// The animal of a piece of furniture, such as a kennel.
class NCafePet : public NCafeAiChar {
  public:
    std::uint32_t ItemGuid = 0; // of that piece

    NCafeAIType Type() const override { return NCafeAIType::Pet; }

    void InitPet(std::uint32_t itemGuid);
    Node GetBirthTrans() const;
    Engine::Vec3 RandomWalkPoint() const;

    DESCRIBE(NCafePet, (NCafeAiChar), ItemGuid, InitPet, GetBirthTrans, RandomWalkPoint)
};

// Owned pets live in the house; the others have been attracted by a bowl outside.
DEFINE_ENUM(NCafePetState, int, None, Owned, Attract)

// One of the player's pets, or one that he may adopt.
class NCafePet_New : public NCafeAiChar {
  public:
    std::uint32_t PetId = 0;
    NCafePetState PetState = NCafePetState::None;
    std::shared_ptr<NCafePetInfo> Info;
    int posBoxId = 0;     // the bowl that attracted it
    std::string HUDState; // what it showed last

    NCafeAIType Type() const override { return NCafeAIType::PetNew; }

    void InitPet(const std::shared_ptr<NCafePetInfo>& info);

    void SetPetAIState(const std::string& state) { SetState(state); }

    void PetThink() { AiThink(); }

    void BackToIdle() override;

    DESCRIBE(NCafePet_New, (NCafeAiChar), PetId, PetState, Info, posBoxId, HUDState, InitPet, SetPetAIState, PetThink)
};
} // namespace Game
