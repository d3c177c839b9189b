/*
 * Shows pets and food bowls and keeps them in lists by id and by place. Scripts drive it: they are
 * told of entering and leaving, supply the bowl codes and call the registered methods. InitPet and
 * InitBoxPet both go through LoadPetNew, which builds the object, and then enter the pet in
 * PetList and with the character controller. Records in PetInfoDic are separate from the pets on
 * screen, so hiding a pet keeps its record.
 */
#include "features/cafe/pets/NCafePetController.h"
#include "core/Lua.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiRect.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/view/NCafeHUD.h"
#include "game/assets/Assets.h"
#include "game/config/records/Cafe.h"

using namespace Engine;

namespace Game {
using Manager = NCafeManager;

// FoodPath is registered apart from the rest because its script name, GetPetFoodPath, differs from
// its own.
template <class Reader>
void NCafePetController::DescribeMembers(Reader& d) {
    using Pets = NCafePetController;
    MEMBERS(NCafePetController, nowPetFoodPos, PetList, PetInfoDic, UserIntParam1, UserIntParam2, UserIntParam3,
            UserStrParam1, UserStrParam2, UserStrParam3, SceneChange, Clear, ShowAllPetFood, ShowPetFood, GetFoodByPos,
            GetPetFoodPos, InitPet, InitBoxPet, LoadPetNew, GetRandomPetBornPos, AdoptPet, GiveUpPet, GiveUpPetOwned,
            HidePet, DestroyPet, GetPetInfo, GetPetAreaId, GetPetNature, CreatePetInfo, GetAllPetInfo, ForeachPetInfo,
            UserFunc1, UserFunc2, UserFunc3)
    d.Member("GetPetFoodPath", &Pets::FoodPath);
}

REGISTER(NCafePetController, NCafeIC::NCafePetFood)
REGISTER_AS(NCafeFoodState, "Game.NCafePetController.FoodState")

namespace {
// Shared by LoadPetNew and ShowPetFood, so a pet keeps its distance when its bowl is placed again.
constexpr Vec3 BesideBowl{2, 0, 0};
}

void NCafePetController::OnInit() {
    Manager::Scene->RegisiterSceneChange({weak_from_this(), [this](NCafeAreaType type) { SceneChange(type); }});
}

void NCafePetController::OnEnter() {
    // Reset before the script runs, so that pets it shows without an area are dealt from the cafe
    // onwards.
    nowPetBornAreaId = 0;
    Lua::Call("NCafePetLogic.OnEnterCafe");
}

void NCafePetController::OnLeave() {
    // The script goes first, while the lists are still filled.
    Log::Guard("NCafePetLogic.OnLeaveCafe", [] { Lua::Call("NCafePetLogic.OnLeaveCafe"); });
    Clear();
}

void NCafePetController::SceneChange(NCafeAreaType type) {
    Lua::Call(type == NCafeAreaType::Outdoor ? "UI.Open" : "UI.Close", "UI_PetHUD");
}

// PetInfoDic stays, so InitPet can show the same pets again.
void NCafePetController::Clear() {
    foodList.clear();
    PetList.clear();
}

// Code 13, for example, is place 1 in state 3, Eated.
void NCafePetController::ShowAllPetFood() {
    // The tens are the place, the last digit is the state.
    for (const int code : Lua::Call<std::vector<int>>("NCafePet.GetPetFoodData"))
        ShowPetFood(code / 10, static_cast<NCafeFoodState>(code % 10));
}

void NCafePetController::ShowPetFood(int posId, NCafeFoodState foodState) {
    if (posId <= 0) return;
    const Vec3 position = GetPetFoodPos(posId);
    Food food = GetFoodByPos(posId);
    // A bowl is made on the first call for its place and reused afterwards; its state and position
    // are set every time.
    if (!food) {
        food = NCafeIC::NCafePetFood::Add(position, FoodPath());
        if (!food) return;
        food->posId = posId;
        foodList[posId] = food;
    }
    food->SetFoodState(foodState);
    food->Object()->SetPosition(position);
    // A bowl's pet is looked up under the negated place, -2 for bowl 2. InitBoxPet stores pets
    // under the id it is given, so its caller has to pass that number.
    if (const PetRef pet = PetList.Get(-posId)) pet->Object()->SetPosition(position + BesideBowl);
}

NCafePetController::Food NCafePetController::GetFoodByPos(int posId) const { return foodList.Get(posId); }

Vec3 NCafePetController::GetPetFoodPos(int posId) const {
    if (!nowPetFoodPos) return {};
    switch (posId) {
    case 1:
        return nowPetFoodPos->FoodPos1;
    case 2:
        return nowPetFoodPos->FoodPos2;
    case 3:
        return nowPetFoodPos->FoodPos3;
    default:
        return {};
    }
}

void NCafePetController::InitPet(std::uint32_t petId, int area) {
    const int id = static_cast<int>(petId);
    const Info info = GetPetInfo(petId);
    if (PetList.Get(id) || !info) return;

    // Deals pets in turn to the open rooms. With all three open, successive calls give Cafe, Rest,
    // Dorm and Cafe again; the cafe is always in the list, so the division has a nonzero divisor.
    if (area < 1) {
        std::vector rooms = {NCafeAreaType::Cafe};
        if (Manager::Data->IsRestOpen()) rooms.push_back(NCafeAreaType::Rest);
        if (Manager::Data->IsDormOpen()) rooms.push_back(NCafeAreaType::Dorm);
        area = static_cast<int>(rooms[static_cast<std::size_t>(nowPetBornAreaId++) % rooms.size()]);
    }
    const PetRef pet = LoadPetNew(info, area, /*boxPosId=*/-1);
    if (!pet) return;
    // LoadPetNew has already run the pet's own InitPet by now, so the state started there can't
    // count on PetId.
    pet->PetId = petId;
    PetList[id] = pet;
    Manager::Character->AddChar(pet->Guid, pet);
}

// Needs a posId of at least 1, since LoadPetNew takes anything lower for an owned pet. PetId isn't
// set until AdoptPet.
void NCafePetController::InitBoxPet(const Info& info, int petId, int posId) {
    if (PetList.Get(petId)) return;
    const PetRef pet = LoadPetNew(info, static_cast<int>(NCafeAreaType::Outdoor), posId);
    if (!pet) return;
    PetList[petId] = pet;
    Manager::Character->AddChar(pet->Guid, pet);
}

NCafePetController::PetRef NCafePetController::LoadPetNew(const Info& info, int areaInt, int boxPosId) {
    constexpr std::uint32_t Female = 2;
    const auto model = info ? Manager::Settings->GetPetModel(static_cast<int>(info->tmpId)) : nullptr;
    if (!model) return {};
    const auto prefab =
        Assets::Load<SceneObject>(info->gender == Female ? model->Fpath : model->Mpath, Cache::Unload::Temp10);
    if (!prefab) return {};

    const auto area = static_cast<NCafeAreaType>(areaInt);
    const bool isOwned = boxPosId < 1;
    const auto object = Engine::Scene::Copy(prefab, {.parent = Manager::Pool->Root()});
    // Switched off before the object is placed; nothing in this method switches it on again.
    if (const auto agent = object->Get<NavigationAgent>()) agent->SetEnabled(false);
    object->SetPosition(isOwned ? GetRandomPetBornPos(area, true) : GetPetFoodPos(boxPosId) + BesideBowl);

    const auto pet = object->GetOrAdd<NCafePet_New>();
    // State, bowl and area have to be in place before InitPet, which chooses between S_Adopt and
    // S_Birth by PetState.
    pet->PetState = isOwned ? NCafePetState::Owned : NCafePetState::Attract;
    pet->posBoxId = isOwned ? 0 : boxPosId;
    pet->SetRealArea(area);
    pet->InitPet(info);
    return pet;
}

Vec3 NCafePetController::GetRandomPetBornPos(NCafeAreaType type, bool IsOwned) const {
    if (type != NCafeAreaType::Outdoor) return Manager::Path->GetEmptyPos(type);
    if (!IsOwned) return {};

    const NavigationTriangles mesh = Navigation::Triangles();
    std::vector<std::size_t> open; // triangles outside the rooms
    for (std::size_t i = 0; i < mesh.areas.size(); ++i)
        if (mesh.areas[i] == 0) open.push_back(i);
    // OnEnter of the path controller makes no floor grid for Outdoor, so this comes out as the
    // default vector.
    if (open.empty()) return Manager::Path->GridPos2WorldPos(type, SVector2::zero);

    const std::size_t chosen = open[static_cast<std::size_t>(Random::Int(0, static_cast<int>(open.size())))];
    // Each triangle owns three successive indices: triangle 4 has 12, 13 and 14.
    const auto corner = [&](std::size_t i) {
        return mesh.corners[static_cast<std::size_t>(mesh.indices[chosen * 3 + i])];
    };
    // Goes along the first edge, then towards the third corner, which never leaves the triangle.
    // Factors of 0.5 and 0.5 weigh the corners 0.25, 0.25 and 0.5.
    return Lerp(Lerp(corner(0), corner(1), Random::Float(0, 1)), corner(2), Random::Float(0, 1));
}

// Moves the same object to a new key, say from -2 to 57, after which ShowPetFood no longer moves
// it with bowl 2. PetInfoDic isn't touched, so the record for newId has to be added separately.
void NCafePetController::AdoptPet(int boxId, int newId) {
    const PetRef pet = PetList.Get(boxId);
    if (!pet || PetList.Get(newId)) return;
    pet->PetId = static_cast<std::uint32_t>(newId);
    pet->PetState = NCafePetState::Owned;
    pet->SetRealArea(NCafeAreaType::Cafe);
    pet->Object()->SetPosition({});
    PetList.erase(boxId);
    PetList[newId] = pet;
}

void NCafePetController::DestroyPet(int petId) {
    // Fetched before the erase, because the AI controller still needs the pet.
    const PetRef pet = PetList.Get(petId);
    PetList.erase(petId);
    Manager::Ai->DestroyAiObject(pet); // with its object
}

int NCafePetController::GetPetAreaId(int petId) const {
    const PetRef pet = PetList.Get(petId);
    return pet ? static_cast<int>(pet->RealArea()) : -1;
}

// The answer comes from the script, not from the nature field of the record.
int NCafePetController::GetPetNature(int petId) const { return Lua::Call<int>("NCafePetLogic.GetPetNature", petId); }

void NCafePetController::GetAllPetInfo(std::vector<Info>& list) const {
    for (const auto& [id, info] : PetInfoDic) list.push_back(info);
}

void NCafePetController::ForeachPetInfo(const Callback<void(Info)>& func) const {
    // Walks over a copy, so func may add or erase records, for instance through GiveUpPetOwned.
    // Erased ones are still visited in this round.
    for (const auto& [id, info] : OrderedMap(PetInfoDic))
        if (func) func(info);
}

namespace NCafeIC {
Ref<NCafePetFood> NCafePetFood::Add(Vec3 pos, const std::string& path) {
    const auto prefab = Assets::Load<SceneObject>(path, Cache::Unload::Temp10);
    if (!prefab) return {};
    const auto object =
        Scene::Copy(prefab, {.parent = Manager::Pool->Root(), .position = pos, .rotation = Rotation::Identity});
    return object->GetOrAdd<NCafePetFood>();
}

void NCafePetFood::SetFoodState(NCafeFoodState value) {
    // New bowls start at None, so their first real state always gets past this check.
    if (value == foodState_) return;
    foodState_ = value;
    const auto states = Object()->Children();
    // The prefab's children must be in the order of NCafeFoodState: HasFood, 2, shows just the
    // third child. None matches no child and hides them all.
    for (std::size_t i = 0; i < states.size(); ++i)
        states[i]->SetActive(static_cast<int>(i) == static_cast<int>(value));
}

// Once HideHUDFollow has set the flag, new widgets are ignored until someone clears HideStateRect.
void NCafePetFood::AddHUDFollow(const Ref<UiRect>& rect) {
    if (!HideStateRect) StateRect = rect;
}

void NCafePetFood::RemoveHUDFollow() { StateRect = nullptr; }

void NCafePetFood::HideHUDFollow() {
    HideStateRect = true;
    if (StateRect) StateRect->Object()->SetActive(false);
}

void NCafePetFood::OnMouseUpAsButton() { Lua::Call("Trigger.OnClick", "NCafePetFood", Object()); }

void NCafePetFood::LateFrame() {
    // The widget is placed relative to its parent's rectangle, so without a widget or a parent
    // there is nothing to do.
    const auto parent = StateRect ? StateRect->Object()->Parent() : Ref<SceneObject>();
    if (parent) PlaceOverCafe(StateRect, parent->Get<UiRect>(), Object()->Position() + hudOffset);
}
} // namespace NCafeIC
} // namespace Game
