/*
 * Sets up the two kinds of pet and copies pet records from protocol messages. Both InitPet methods
 * fill in the pet's data before handing it to scripts or the AI controller, which may read it at
 * once.
 */
#include "features/cafe/pets/NCafePet.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/pets/NCafePetInfo.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "protocol/gsproto/House.h"

using namespace Engine;

namespace Game {
REGISTER(NCafePet, NCafePet_New)
REGISTER_AS(NCafePetInfo, "Game.NCafePetController.NPetInfo")
REGISTER_AS(NCafePetState, "Game.NCafePetController.PetState")

void NCafePetInfo::CopyFromProto(const gsproto::CafePet& pet) {
    Id = pet.uid();
    tmpId = pet.templateid();
    loveExp = pet.exp();
    hot = pet.hot();
    // A message without a name leaves customName as it was; the other fields are overwritten.
    if (pet.has_name()) customName = pet.name();
    birthDay = pet.birthday();
    meetDay = pet.meetday();
    hobby = pet.hobby();
    iq = pet.iq();
    nature = pet.nature();
    gender = pet.gender();
    lv = pet.lv();
}

void NCafePet::InitPet(std::uint32_t itemGuid) {
    SetUp();
    ItemGuid = itemGuid;
    // If the item is gone, Id and area keep their values, yet the pet is still announced to the
    // scripts and registered.
    if (const auto item = NCafeManager::Data->GetItem(itemGuid)) {
        Id = item->Template ? item->Template->PetType : 0;
        SetRealArea(static_cast<NCafeAreaType>(item->Room));
    }
    Lua::Call("NCafeLogic.OnPetLoaded", Ref(this));
    NCafeManager::Ai->AddAiObject(this, /*doAi=*/false);
}

NCafePet::Node NCafePet::GetBirthTrans() const { return NCafeManager::Utils->GetItemPoint(ItemGuid, "pet_birth"); }

// Without a free cell this is the place of cell (0, 0).
Vec3 NCafePet::RandomWalkPoint() const {
    const auto& path = NCafeManager::Path;
    return path->GridPos2WorldPos(Area(), path->RandomWalkableGrid(Guid, Area()));
}

void NCafePet_New::InitPet(const std::shared_ptr<NCafePetInfo>& info) {
    SetUp();
    Info = info;
    // PetState picks the first state, so it must be set before this call, as LoadPetNew does.
    SetState(PetState == NCafePetState::Attract ? "S_Adopt" : "S_Birth");
    NCafeManager::Ai->AddAiObject(this, /*doAi=*/true);
    // A pet without a record still gets its state and AI, just no scale.
    if (!info) return;
    const auto scale = Lua::Call<float>("NCafePetLogic.GetPetScale", info->tmpId, info->lv);
    Object()->SetLocalScale(Vec3::One * scale);
}

void NCafePet_New::BackToIdle() {
    AnimatorDo([](Animator& animator) {
        animator.Play("Stand");
        animator.Play("stand");
    });
}
} // namespace Game
