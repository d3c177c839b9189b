#pragma once
#include "engine/containers/OrderedMap.h"
#include "features/cafe/frame/NCafeController.h"
#include "features/cafe/pets/NCafePet.h"
#include "features/cafe/pets/NCafePetInfo.h"

namespace Engine {
class UiRect;
}

namespace Game {
struct PetFoodPos;

namespace NCafeIC {
class NCafePetFood;
}

// States of a food bowl. Each has a child of the bowl that shows it.
DEFINE_ENUM(NCafeFoodState, int, None = -1, Lock, NoFood, HasFood, Eated, Gift)

// The player's pets, and those that come to the bowls outside. Scripts decide which ones show.
class NCafePetController : public NCafeController {
  public:
    using Info = std::shared_ptr<NCafePetInfo>;
    using PetRef = Engine::Ref<NCafePet_New>;
    using Food = Engine::Ref<NCafeIC::NCafePetFood>;

    std::shared_ptr<PetFoodPos> nowPetFoodPos; // where the bowls stand in the present scene outside
    Engine::OrderedMap<int, PetRef> PetList;   // on screen, by id
    Engine::OrderedMap<std::uint32_t, Info> PetInfoDic;

    // Free for scripts.
    int UserIntParam1 = 0;
    int UserIntParam2 = 0;
    int UserIntParam3 = 0;
    std::string UserStrParam1;
    std::string UserStrParam2;
    std::string UserStrParam3;

    void OnInit() override;
    void OnEnter() override;
    void OnLeave() override;
    void SceneChange(NCafeAreaType type);
    void Clear();

    // Bowls. Places 1 to 3 are in use.
    void ShowAllPetFood();
    void ShowPetFood(int posId, NCafeFoodState foodState);
    Food GetFoodByPos(int posId) const;
    Engine::Vec3 GetPetFoodPos(int posId) const;

    static std::string FoodPath() { return "NCafePet/Food.prefab"; }

    // Shows a pet of the player's, in an area or, with 0, in one after the other.
    void InitPet(std::uint32_t petId, int area);
    void InitBoxPet(const Info& info, int petId, int posId); // at a bowl
    PetRef LoadPetNew(const Info& info, int areaInt, int boxPosId);
    Engine::Vec3 GetRandomPetBornPos(NCafeAreaType type, bool IsOwned) const;

    void AdoptPet(int boxId, int newId);

    void GiveUpPet(int boxId) { DestroyPet(boxId); }

    void GiveUpPetOwned(std::uint32_t petId) { PetInfoDic.erase(petId); }

    void HidePet(std::uint32_t petId, int) { DestroyPet(static_cast<int>(petId)); }

    void DestroyPet(int petId);

    Info GetPetInfo(std::uint32_t petId) const { return PetInfoDic.Get(petId); }

    int GetPetAreaId(int petId) const; // -1 for a pet that isn't shown
    int GetPetNature(int petId) const;

    static Info CreatePetInfo() { return std::make_shared<NCafePetInfo>(); }

    void GetAllPetInfo(std::vector<Info>& list) const; // adds them
    void ForeachPetInfo(const Engine::Callback<void(Info)>& func) const;

    // For patches.
    void UserFunc1(const Engine::Value&, const Engine::Value&) {}

    void UserFunc2(const Engine::Value&, const Engine::Value&) {}

    void UserFunc3(const Engine::Value&, const Engine::Value&) {}

    DESCRIBE_CLASS(NCafePetController, (NCafeController)); // in the source

  private:
    Engine::OrderedMap<int, Food> foodList; // by place
    int nowPetBornAreaId = 0;               // deals the pets to the rooms
};

namespace NCafeIC {
// A bowl for the pets outside.
class NCafePetFood : public Engine::Component {
  public:
    Engine::Vec3 hudOffset = Engine::Vec3::Up;
    int posId = 1;
    bool HideStateRect = false;
    Engine::Ref<Engine::UiRect> StateRect; // a widget that follows it

    // Returns null if there is no such prefab.
    static Engine::Ref<NCafePetFood> Add(Engine::Vec3 pos, const std::string& path);

    NCafeFoodState FoodState() const { return foodState_; }

    void SetFoodState(NCafeFoodState value);

    void AddHUDFollow(const Engine::Ref<Engine::UiRect>& rect);
    void RemoveHUDFollow();
    void HideHUDFollow();

    void OnMouseUpAsButton(); // a tap
    void LateFrame() override;

    DESCRIBE_CLASS(NCafePetFood, (Engine::Component)) {
        MEMBERS(NCafePetFood, hudOffset, posId, HideStateRect, StateRect, Add, AddHUDFollow, RemoveHUDFollow,
                HideHUDFollow, OnMouseUpAsButton)
        d.Property("foodState", &NCafePetFood::FoodState, &NCafePetFood::SetFoodState);
    }

  private:
    NCafeFoodState foodState_ = NCafeFoodState::None;
};
} // namespace NCafeIC
} // namespace Game
