/*
 * Builds the cafe's characters from prefabs, files them for lookup, decides whether they are drawn
 * and takes them down again. The loaders for girls, customers, the boss and pets all lead to a
 * scene object with a navigation agent and a component, which is filed by guid in `chars` and also
 * under its own kind. Lookups by guid and visibility read `chars`, while loops and reloads read
 * the kind's own map, so the two must change together, as they do in DestoryChar. A girl who
 * changes room or clothes isn't altered in place: she is destroyed through the AI controller and
 * loaded again.
 */
#include "features/cafe/characters/NCafeCharacterController.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/train/TrainControllers.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeHUDController.h"
#include "game/account/Player.h"
#include "game/assets/Assets.h"
#include "game/assets/Pool.h"
#include "game/config/Girl.h"
#include "game/ui/dialogs/Loading.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
using Manager = NCafeManager;

template <class Reader>
void NCafeCharacterController::DescribeMembers(Reader& d) {
    using Characters = NCafeCharacterController;
    MEMBERS(NCafeCharacterController, InitCharacters, InitGirls, InitVisitGirls, InitGuests, InitCustomerQueue,
            ShowAreaCharacters, ToggleEffect, GetChar, AddChar, DestoryChar, ForeachGirl, GetGirl, GetGirlGuid,
            CreateGirl, OnUpdateGirls, OnGirlChangeCloth, StartTrain, OnTrainEnd, GetVisitGirls, GetVisitGirlName,
            ForceSetGirlToArea, ForeachGuest, GetGuest, CreateGuest, LoadGuest, LoadBoss, IsCafeBossOpen,
            UpdateBossTrans, UpdateBossShopHUD, LoadPet, FindItemPet, LoadBirthdayPresent, ShowTaskGuider, HideTaskItem,
            LoadTaskTarget)
    d.Member("IsShow", Overload<bool(const Char&) const>(&Characters::IsShow));
    // IsShow is overloaded, so a bare member pointer would be ambiguous; each version is picked by
    // its signature and registered under the same name.
    d.Member("IsShow", Overload<bool(std::uint32_t) const>(&Characters::IsShow));
}

REGISTER(NCafeCharacterController)

namespace {
// InitGirls fills these areas in this order, and LoadGirl gives a girl a grid cell to start on
// only in one of them. Outdoor is not listed, so a girl loaded there starts at OutOfSight.
constexpr NCafeAreaType Rooms[] = {NCafeAreaType::Cafe, NCafeAreaType::Rest, NCafeAreaType::Dorm};
constexpr float BirthScatter = 0.6f;   // metres; agents on one spot would keep each other there
constexpr Vec3 OutOfSight{0, -100, 0}; // until a girl's state machine has placed her

// Avoidance priorities.
constexpr int GirlPriority = 21;
constexpr int GuestPriority = 2;
constexpr int PetPriority = 50;

// Opens both named areas to the agent. Without a priority the agent keeps the one it came with, as
// the boss does. Girls don't pass through here: CreateGirl sets only their priority.
void AddCafeAgent(const Ref<SceneObject>& object, std::optional<int> priority) {
    const auto agent = Manager::Utils->AddNavMeshAgent(object);
    Manager::Utils->AllowAreaMask(agent, "Cafe", true);
    Manager::Utils->AllowAreaMask(agent, "Walkable", true);
    if (priority) agent->priority = *priority;
}

// Both callers switch the object off first, so the search has to include inactive renderers.
void ShowSkins(const Ref<SceneObject>& object) {
    for (const auto& skin : object->AllBelow<SkinnedMeshRenderer>(Include::Inactive)) skin->SetEnabled(true);
}

// An empty path, as from a missing setting, gives null without asking the asset loader. Callers
// treat null as a character that can't be made.
Ref<SceneObject> LoadPrefab(const std::string& path, Cache::Unload way) {
    return path.empty() ? Ref<SceneObject>() : Assets::Load<SceneObject>(path, way);
}
} // namespace

// Starts from empty maps, since a girl or boss still filed would make LoadGirl or LoadBoss return
// the old one instead of making a new one.
void NCafeCharacterController::OnEnter() { OnLeave(); }

// Only lets go of the references. No scene object is destroyed or handed back to its pool here.
void NCafeCharacterController::OnLeave() {
    boss = nullptr;
    guests.clear();
    girls.clear();
    pets.clear();
    chars.clear();
}

// Spreads the loading over frames. The lambdas capture nothing and reach the controller through
// Manager::Character, so `this` isn't used after a suspension. Customers in the queue are not part
// of this; InitCustomerQueue loads them.
Routine NCafeCharacterController::InitCharacters() {
    // The progress is set after the stage has run, so 0.65 means that the boss has been dealt
    // with, not that his turn has come.
    const auto step = [](std::string_view name, float progress, auto&& load) {
        Log::Guard(name, load);
        Loading::SetProgress(progress);
    };
    step("NCafeCharacterController.LoadBoss", 0.65f, [] { Manager::Character->LoadBoss(); });
    co_await NextFrame();
    step("NCafeCharacterController.InitGirls", 0.75f, [] {
        Manager::Character->InitGirls();
        Manager::Character->InitVisitGirls();
    });
    co_await NextFrame();
    step("NCafeCharacterController.InitGuests", 0.8f, [] { Manager::Character->InitGuests(); });
    co_await NextFrame();
    // Comes last, so that the script runs after the boss, the girls and the seated customers have
    // had their turn.
    Log::Guard("NCafePetLogic.OnCafeItemLoaded", [] { Lua::Call("NCafePetLogic.OnCafeItemLoaded"); });
    co_await NextFrame();
}

// The rooms have no roofs: who looks at one sees the people in the others, too.
bool NCafeCharacterController::IsShow(const Char& c) const {
    if (!c) return false;
    // While the cafe is being decorated or previewed in either of these modes, only characters of
    // type SpecialObj stay visible. Otherwise everyone who exists is shown, whatever their area.
    const bool isDecorated = Manager::Utils->IsEditorMode() || Manager::Utils->IsYulanMode();
    return !isDecorated || c->Type() == NCafeAIType::SpecialObj;
}

// An unknown guid gives a null character and so counts as not shown.
bool NCafeCharacterController::IsShow(std::uint32_t guid) const { return IsShow(GetChar(guid)); }

// The loaders end with this, so that somebody who arrives while one of the decorating modes is on
// is hidden at once.
void NCafeCharacterController::UpdateVisibility(const Char& c) const {
    if (c) Utils::ChangeAllMeshVisibility(c->Object(), IsShow(c)); // a script may have destroyed it meanwhile
}

// The arguments don't affect the result. IsShow goes by the mode, so everyone in `chars` is
// refreshed and the HUD is told of each guid.
void NCafeCharacterController::ShowAreaCharacters(NCafeAreaType, bool) {
    for (const auto& [guid, c] : chars) {
        UpdateVisibility(c);
        Manager::Hud->OnCharacterVisibleChanged(guid);
    }
}

// Reaches the girls of the shown cafe's owner and the customers. Girls of other players, the boss
// and the pets are left as they are.
void NCafeCharacterController::ToggleEffect(bool isEnable) {
    ForeachGirl([&](const Girl& girl) { girl->ToggleEventHandler(isEnable); });
    ForeachGuest([&](const Guest& guest) { guest->ToggleEventHandler(isEnable); });
}

NCafeCharacterController::Char NCafeCharacterController::GetChar(std::uint32_t guid) const { return chars.Get(guid); }

bool NCafeCharacterController::AddChar(std::uint32_t guid, const Char& newC) {
    if (!newC || GetChar(guid)) return false;
    // A guid whose reference has become null counts as free above, so its entry may still exist
    // and has to be overwritten, not just inserted.
    chars.insert_or_assign(guid, newC);
    return true;
}

// Takes the character out of the maps first and only then gives up its object. The guid is tried
// in `guests` and `pets` whatever the kind, which saves a case for each.
void NCafeCharacterController::DestoryChar(const Char& c) {
    if (!c) return;
    const std::uint32_t guid = c->Guid;
    if (const auto girl = c.As<NCafeGirl>()) {
        auto* own = girls.Find(girl->OwnerId());
        // Another girl may already be filed under the same owner and id. Only an entry that still
        // holds this very girl is removed.
        if (own && own->Get(girl->Id) == girl) own->erase(girl->Id);
    }
    if (boss == c) boss = nullptr;
    guests.erase(guid);
    pets.erase(guid);
    chars.erase(guid);

    // Customers go back to the pool that LoadGuest named after their id, such as "12" for id 12,
    // to be used again. Everybody else, and a customer whose pool is gone, is destroyed.
    const auto pool = c.As<NCafeGuest>() ? Pool::Get(std::to_string(c->Id)) : Ref<Pool>();
    if (pool)
        pool->Free(c->Object());
    else
        Engine::Scene::Destroy(c->Object());
}

// Walks a copy of the map, so the callback may load or destroy girls. Girls who belong to anyone
// but the shown cafe's owner are not visited.
void NCafeCharacterController::ForeachGirl(const Callback<void(Girl)>& callback) const {
    if (!callback) return;
    for (const auto& [id, girl] : OrderedMap(girls.Get(Manager::Data->CafeRoleId())))
        if (girl) callback(girl);
}

// Looks the owner up with Find, as indexing would leave an empty entry for each unknown player.
// That also lets GetVisitGirls call this while it walks `girls`.
NCafeCharacterController::Girl NCafeCharacterController::GetGirl(std::uint64_t roleId, int id) const {
    const auto* own = girls.Find(roleId);
    if (!own) return {};
    if (id >= 0) return own->Get(id);
    return own->empty() ? Girl() : own->begin()->second;
}

std::uint32_t NCafeCharacterController::GetGirlGuid(std::uint64_t roleId, int id) const {
    const Girl girl = GetGirl(roleId, id);
    return girl ? girl->Guid : 0;
}

// Makes the object and its component but files nothing; LoadGirl does that. The prefab is chosen
// by the girl's id, so id 7 asks the settings for "CafeGirl7", and the model id is only passed on
// to InitGirl.
NCafeCharacterController::Node NCafeCharacterController::CreateGirl(std::uint64_t roleId, int id, int modelId,
                                                                    Vec3 bornPos) {
    const auto prefab =
        LoadPrefab(Manager::Settings->ResPath(Text::Format("CafeGirl{0}", id)), Cache::Unload::WithScene);
    if (!prefab) return {};
    const Node object = Engine::Scene::Copy(
        prefab, {.parent = Manager::Pool->Root(),
                 .position = bornPos,
                 .rotation = Rotation::FromAngles(0, static_cast<float>(Random::Int(-180, 180)), 0)});
    object->SetName(Text::Format("Girl_{0}_{1}_{2}", roleId, id, modelId));
    Manager::Utils->AddNavMeshAgent(object)->priority = GirlPriority;
    object->GetOrAdd<NCafeGirl>()->InitGirl(id, roleId, modelId);
    return object;
}

// Returns a girl who is already filed as she is, even if `area` or `modelId` differ. To move or
// re-dress her, destroy her first, as OnUpdateGirls and OnGirlChangeCloth do.
NCafeCharacterController::Girl NCafeCharacterController::LoadGirl(std::uint64_t roleId, int id, NCafeAreaType area,
                                                                  int modelId) {
    const bool isOwn = Player::me && roleId == Player::me->id;
    // The player's own girls must be in the player's collection. Those of other players can't be
    // checked here and are taken as given.
    if (isOwn && !Player::me->GetGirl(id)) return {};
    if (const Girl girl = GetGirl(roleId, id)) return girl;

    const bool isIndoors = std::ranges::find(Rooms, area) != std::end(Rooms);
    const auto& path = Manager::Path;
    const Vec3 bornPos = isIndoors ? path->GridPos2WorldPos(area, path->RandomWalkableGrid(id, area)) : OutOfSight;
    const Node object = CreateGirl(roleId, id, modelId, bornPos);
    if (!object) return {};

    const Girl girl = object->Get<NCafeGirl>();
    // Filed before RefreshGirl, so that whatever looks her up by id or guid during the refresh
    // finds her.
    girls[roleId][id] = girl;
    chars[girl->Guid] = girl;
    // She is switched off while she is refreshed and her skins are turned on, and appears only
    // when both are done.
    object->SetActive(false);
    girl->RefreshGirl(area);
    ShowSkins(object);
    object->SetActive(true);
    UpdateVisibility(girl);
    return girl;
}

// Can be called again at any time: LoadGirl leaves those present alone, so only missing girls are
// made.
void NCafeCharacterController::InitGirls() {
    const auto& data = Manager::Data;
    const std::uint64_t role = data->CafeRoleId();
    for (const NCafeAreaType room : Rooms) {
        const auto area = data->GetArea(room);
        if (!area) continue;
        for (const auto& [id, model] : OrderedMap(area->Girls)) {
            // If girl 5 is listed in the Cafe but is training, she is skipped here and the loop
            // below makes her Outdoor. Loaded here, she would be filed already and that loop would
            // get the indoor girl back.
            if (room == NCafeAreaType::Cafe && Manager::Utils->IsGirlTraining(role, id)) continue;
            // In the player's own cafe the model is passed as 0; in another's it comes from the
            // area's data.
            LoadGirl(role, id, room, data->IsInSelfCafe() ? 0 : static_cast<int>(model));
        }
    }
    Player::ForeachGirl([&](const std::shared_ptr<Game::Girl>& girl) {
        if (Manager::Utils->IsGirlTraining(role, girl->Id)) LoadGirl(role, girl->Id, NCafeAreaType::Outdoor, 0);
    });
}

void NCafeCharacterController::InitVisitGirls() {
    if (Manager::Data->IsInSelfCafe() || !Player::me) return;
    // A value below 1 is no girl's id, so the second task value is tried. If that names no girl
    // the player owns, LoadGirl makes nobody.
    int companion = Player::GetTask(49, 1);
    if (companion < 1) companion = Player::GetTask(2, 2);
    LoadGirl(Player::me->id, companion, NCafeAreaType::Cafe, Player::me->GetGirlModelId(companion));
}

// Away from home the only visitor is the player's own companion. At home it is one girl for each
// other player: with girls filed under the player and two others, the result holds two.
std::vector<NCafeCharacterController::Girl> NCafeCharacterController::GetVisitGirls() const {
    std::vector<Girl> visitors;
    const std::uint64_t own = Manager::Data->RoleId();
    if (!Manager::Data->IsInSelfCafe()) {
        if (const Girl girl = GetGirl(own, -1)) visitors.push_back(girl);
        return visitors;
    }
    for (const auto& [role, theirs] : girls)
        if (const Girl girl = GetGirl(role, -1); girl && role != own) visitors.push_back(girl);
    return visitors;
}

// This is the name of the girl's owner, not her own. It is empty if the visit isn't known.
std::string NCafeCharacterController::GetVisitGirlName(std::uint64_t roleId) const {
    if (Player::me && roleId == Player::me->id) return Player::me->name;
    const auto visit = Manager::Data->GetVisitedInfo(roleId);
    return visit ? visit->name : "";
}

void NCafeCharacterController::OnUpdateGirls() {
    const auto& data = Manager::Data;
    const std::uint64_t role = data->CafeRoleId();

    // A girl who has moved is made anew in her new room.
    for (const auto& [id, girl] : OrderedMap(girls.Get(role))) {
        if (!girl) continue;
        NCafeAreaType place = data->GetGirlinWhichArea(id);
        // Must match the rule in InitGirls. Otherwise a girl training Outdoor while listed in the
        // Cafe would be destroyed and remade at each update.
        if (place == NCafeAreaType::Cafe && Manager::Utils->IsGirlTraining(role, id)) place = NCafeAreaType::Outdoor;
        // A girl whose area is Player goes in any case. One who stands in Rest but now belongs to
        // Dorm is destroyed here, and InitGirls then makes her in Dorm.
        if (place == NCafeAreaType::Player || place != girl->RealArea()) Manager::Ai->DestroyAiObject(girl);
    }
    InitGirls();
}

void NCafeCharacterController::OnGirlChangeCloth(int id) {
    const std::uint64_t role = Manager::Data->CafeRoleId();
    const Girl girl = Manager::InScene ? GetGirl(role, id) : Girl();
    if (!girl) return;
    // Read before she is destroyed, as the new girl has to be made in the same area.
    const NCafeAreaType area = girl->RealArea();
    Manager::Ai->DestroyAiObject(girl);
    LoadGirl(role, id, area, 0);
}

void NCafeCharacterController::StartTrain(int id, int pos, std::uint64_t endtime, std::uint64_t total) {
    // A girl who is already in the scene is returned where she is; Outdoor applies only to one who
    // has yet to be made.
    const Girl girl = LoadGirl(Manager::Data->CafeRoleId(), id, NCafeAreaType::Outdoor, 0);
    if (!girl) return;
    girl->TrainInfo = std::make_shared<NCafeTrainInfo>(NCafeTrainInfo{id, pos, endtime, total});
    girl->SetBusyValue(1);
    girl->LeaveFurniture();
    // The script is called last and so gets a girl who has her training data, is marked busy and
    // has left her furniture.
    Lua::Call("NCafeLogic.OnGirlTrain", girl);
}

void NCafeCharacterController::OnTrainEnd(int id) {
    if (const Girl girl = GetGirl(Manager::Data->CafeRoleId(), id)) {
        // Ends the training while TrainInfo is still set; it is cleared only afterwards.
        if (const auto training = girl->GetTrainController()) training->EndTrain(girl);
        girl->TrainInfo = nullptr;
        girl->SetBusyValue(0);
        // A girl who belongs in Rest is kept and only loses her training icon. Any other is
        // destroyed, and OnUpdateGirls makes her again where the data puts her.
        if (Manager::Data->IsGirlInArea(NCafeAreaType::Rest, id)) {
            Manager::Hud->Deattach(girl->Guid, "GirlTrain");
            Lua::Call("NCafeLogic.OnGirlTrainEnd", girl);
        } else {
            Manager::Ai->DestroyAiObject(girl);
        }
    }
    OnUpdateGirls();
}

void NCafeCharacterController::ForceSetGirlToArea(const Girl& girl, NCafeAreaType area) {
    constexpr float Ahead = 0.1f;
    const auto agent = girl ? girl->Object()->Get<NavigationAgent>() : Ref<NavigationAgent>();
    if (!agent) return;
    // Looks at the area just ahead of her and leaves her alone if it is the wanted one. `area`
    // serves only for this test; the new spot comes from her own RandomWalkPoint.
    if (Manager::Utils->GetAreaByNavmeshAgentMask(static_cast<int>(agent->AreaAhead(Ahead))) == area) return;
    // An enabled agent steers the object's position itself and would work against the jump, so it
    // is off until she has been moved.
    agent->SetEnabled(false);
    girl->BackToIdle();
    girl->Object()->SetPosition(girl->RandomWalkPoint());
    agent->SetEnabled(true);
}

void NCafeCharacterController::InitGuests() {
    Manager::Data->ForeachSeat([this](const std::shared_ptr<NCafeGuestSeat>& seat) {
        if (seat->guest) LoadGuest(seat->guest, seat);
    });
}

void NCafeCharacterController::InitCustomerQueue() {
    // Walks a copy, so the queue may change during loading. Customers already present are skipped,
    // because LoadGuest reports a guid in use as an error.
    for (const auto& guest : std::vector(Manager::Data->CustomerQueue()))
        if (!GetGuest(guest->Guid)) LoadGuest(guest, nullptr);
}

void NCafeCharacterController::ForeachGuest(const Callback<void(Guest)>& callback) const {
    if (!callback) return;
    for (const auto& [guid, guest] : OrderedMap(guests))
        if (guest) callback(guest);
}

NCafeCharacterController::Guest NCafeCharacterController::GetGuest(std::uint32_t guid) const {
    return guests.Get(guid);
}

// Makes the model from which a pool is created, not a customer: it has no guid yet and is filed
// nowhere.
NCafeCharacterController::Node NCafeCharacterController::CreateGuest(const std::shared_ptr<NCafeGuestData>& data) {
    const auto prefab =
        data && data->Template ? LoadPrefab(data->Template->Res, Cache::Unload::WithScene) : Ref<SceneObject>();
    if (!prefab) return {};
    const Node object = Engine::Scene::Copy(prefab, {.parent = Manager::Pool->Root()});
    object->GetOrAdd<NCafeGuest>()->Init();
    AddCafeAgent(object, GuestPriority);
    return object;
}

NCafeCharacterController::Guest NCafeCharacterController::LoadGuest(const std::shared_ptr<NCafeGuestData>& data,
                                                                    const std::shared_ptr<NCafeGuestSeat>& seat) {
    if (!data || !data->Template) return {};
    // The guid must be free among all actors, since `chars` holds every kind under one key and the
    // newcomer would push the other out.
    if (Manager::Ai->GetObject(data->Guid)) {
        Logger::Error("NCafe: customer {0} has the guid of another actor.", data->Guid);
        return {};
    }
    // There is one pool for each customer id, made when the first such customer arrives. Later
    // ones are spawned from it without loading the prefab.
    const std::string poolName = std::to_string(data->Id());
    auto pool = Pool::Get(poolName);
    if (!pool) {
        const Node model = CreateGuest(data);
        if (!model) return {};
        pool = Pool::Create(poolName, model);
    }

    const Node object = pool->Spawn(Text::Format("Guest_{0}_{1}", data->Id(), data->Guid));
    const Guest guest = object ? object->Get<NCafeGuest>() : Guest();
    if (!guest) return {};
    object->SetActive(false);
    ShowSkins(object);
    if (const Node birth = Manager::Settings->ScenePoint("GuestBrith", /*flag=*/0)) {
        // Shifts the customer on the floor only. A random (0.5, -0.5) becomes 0.3 m along x and
        // -0.3 m along z, and the height stays that of the birth point.
        const Vec2 aside = Random::InDisc() * BirthScatter;
        object->SetPosition(birth->Position() + Vec3(aside.x, 0, aside.y));
        object->SetRotation(birth->Rotation());
    }
    object->SetActive(true);
    // Filed under the data's guid, because a spawned customer is handed its own only by
    // RefreshGuest below.
    guests[data->Guid] = guest;
    chars[data->Guid] = guest;
    guest->RefreshGuest(static_cast<int>(data->Id()), data->Guid, seat);
    UpdateVisibility(guest);
    return guest;
}

bool NCafeCharacterController::IsCafeBossOpen() const {
    const auto& level = Manager::Settings->UnlockBossChapter();
    // All three parts of the level are needed. With fewer in the settings, or no player, the boss
    // stays locked.
    return level.size() >= 3 && Player::me && Player::me->GetPlayerLevelData(level[0], level[1], level[2]);
}

Ref<NCafeBoss> NCafeCharacterController::LoadBoss() {
    constexpr SVector2 Cell{42, 14};
    constexpr float Yaw = -90;
    if (!IsCafeBossOpen()) return {};
    if (boss) return boss;
    const auto prefab = LoadPrefab(Manager::Settings->ResPath("CafeBoss"), Cache::Unload::WithScene);
    if (!prefab) return {};

    const Node object =
        Engine::Scene::Copy(prefab, {.parent = Manager::Pool->Root(),
                                     .position = Manager::Path->GridPos2WorldPos(NCafeAreaType::Cafe, Cell),
                                     .rotation = Rotation::FromAngles(0, Yaw, 0)});
    object->SetName("Boss");
    // Set before the calls below, since UpdateBossTrans does nothing while there is no boss.
    boss = object->GetOrAdd<NCafeBoss>();
    AddCafeAgent(object, {});
    boss->Init();
    chars[boss->Guid] = boss;
    Manager::Utils->UpdateBossPosition();
    UpdateVisibility(boss);
    return boss;
}

void NCafeCharacterController::UpdateBossTrans(const Node& trans) {
    if (boss) boss->SetBreakSetPos(trans);
}

void NCafeCharacterController::UpdateBossShopHUD() {
    // Nothing is remembered if the boss is missing or the shop is closed, so this has to be called
    // again once both are there.
    if (boss && Manager::Data->IsShopOpen()) Manager::Hud->AttachIcon(boss->Guid, "CoffeeShop");
}

Ref<NCafePet> NCafeCharacterController::LoadPet(std::uint32_t itemGuid) {
    const auto item = Manager::Data->GetItem(itemGuid);
    // The way leads from the item to its template and on to the pet's row. A break anywhere gives
    // a null row and one error.
    const auto row = item && item->Template ? Manager::Settings->PetTemplate(item->Template->PetType) : nullptr;
    if (!row) {
        Logger::Error("错误：template为空！");
        return {};
    }
    const auto prefab = LoadPrefab(row->Res, Cache::Unload::Temp10);
    const Node place = Manager::Utils->GetItemPoint(itemGuid, "pet_birth");
    // Unlike a missing row, a missing prefab or "pet_birth" point is not logged here.
    if (!prefab || !place) return {};

    const Node object = Engine::Scene::Copy(
        prefab, {.parent = Manager::Pool->Root(), .position = place->Position(), .rotation = place->Rotation()});
    object->SetName(Text::Format("Pet_{0}_{1}", row->Id, itemGuid));
    const auto pet = object->GetOrAdd<NCafePet>();
    AddCafeAgent(object, PetPriority);
    pet->InitPet(itemGuid);
    // The guid is read only after InitPet. Each call makes another pet; FindItemPet tells whether
    // the item has one.
    pets[pet->Guid] = pet;
    chars[pet->Guid] = pet;
    UpdateVisibility(pet);
    return pet;
}

std::uint32_t NCafeCharacterController::FindItemPet(std::uint32_t guid) const {
    // `pets` is keyed by the pet's guid, not the item's, so the item has to be searched for.
    for (const auto& [petGuid, pet] : pets)
        if (pet && pet->ItemGuid == guid) return petGuid;
    return 0;
}
} // namespace Game
