// A girl's models: how they are put together, switched and hidden.
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "core/events/GameEvent.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/combat/girls/PlayerExpression.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Features.h"
#include "game/effects/CharacterCustomization.h"
#include "game/effects/shadows/FastShadowManager.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;
using ObjectRef = SchoolCharacterBase::ObjectRef;
using Online::FightConfig;

// Builds the models of a squad's girls, hangs equipment on them, and switches or hides them. Asset
// paths go from the fighting data through InitModelPath into `look`; ChangePlayer then merges head
// and body, hangs hair, cloak and weapons on bones, and ends in FinishModel, which has to run once
// the parts are in place. These steps work on the slot that Shown() picks by currModelIndex, so
// the index is set before they run. `look` exists once, not once per slot, and holds the paths of
// the slot read last. CallFirnd makes a model visible, building it first if the slot has none.
template <class Reader>
void SchoolPlayerCharacter::DescribeMembers(Reader& d) {
    using Body = SchoolPlayerCharacter;
    MEMBERS(Body, evadeRestoreWeapon, HideModel, ChangePlayerExpression, SetMatFlashLightEnable,
            SetMatFlashLightDisable)
    d.Member("HidenWeapon", &Body::HidenWeapon, Defaults(false));
    // A member pointer carries no default arguments, so they are repeated here and have to change
    // together with the declaration. They stand for the last three parameters; `hide` must be
    // given.
    d.Member("HidenSelf", &Body::HidenSelf, Defaults(true, false, 0));
    d.Property("Model", &Body::Model);
}

REGISTER(SchoolPlayerCharacter)
SCRIPT_LIMITS(SchoolPlayerCharacter).Unused("SetMatFlashLightEnable", {2, 3});

namespace {
constexpr std::string_view HairSocket = "hair_socket";
constexpr std::string_view PendantSocket = "pendant_socket"; // within the hair
constexpr std::array<std::string_view, 2> WeaponSockets{"wuqi_socket01", "wuqi_socket02"};
constexpr float ShadowGirth = 0.4f;

// Returns the data of the girl in a slot: in a squad fight each body shows only its own girl.
std::shared_ptr<PlayerFightingData> FightDataOf(const SchoolPlayerCharacter& body, int slot) {
    // The slot is ignored here, so in a squad fight any index leads to the same girl.
    if (TeamFighting::IsOpen) return body.PlayerController()->fightingData;

    const auto team = Fight::GetLocalTeam();
    const auto member = team ? team->GetMember(slot) : nullptr;
    return member ? member->data : nullptr;
}

std::shared_ptr<ItemSocketInfo> SocketsOf(emEquipType type) {
    return FeatureManage::GetGirlSocketInfoById(static_cast<int>(type));
}

std::string FirstPath(const PlayerFightingData::Feature& feature, emEquipType type) {
    const auto* sockets = feature.Find(type);
    return sockets && !sockets->empty() ? sockets->begin()->second : std::string();
}

std::string PathAt(const PlayerFightingData::Feature& feature, emEquipType type, const std::string& socket) {
    const auto* sockets = feature.Find(type);
    return sockets ? sockets->Get(socket) : std::string();
}

ObjectRef LoadPart(const std::string& path, bool showError = true) {
    return AssetCache::LoadObject<SceneObject>(path, AssetCache::ObjectRef::Not, showError);
}

ObjectRef Attach(const ObjectRef& prefab, const ObjectRef& parent) {
    const ObjectRef part = Scene::Copy(prefab);
    Utils::SetParent(parent, part, /*bReset=*/true, /*bNotScale=*/false);
    return part;
}

Ref<Animator> QuietAnimatorOf(const ObjectRef& part) {
    const auto animator = part->Get<Animator>();
    if (animator) animator->SetWarnings(false);
    return animator;
}

// A zero vector in the weapon's row leaves that part of the pose alone.
void SetWeaponOffset(const WeaponItem& weapon, SceneObject& model) {
    const auto row = weapon.TemplateInfo();
    if (row->Scale != Vec3()) model.SetLocalScale(row->Scale);
    if (row->PosOffset != Vec3()) model.SetLocalPosition(row->PosOffset);
    if (row->RotOffset != Vec3()) model.SetLocalAngles(row->RotOffset);
}

template <class Kind>
void SwitchRenderers(const SceneObject& root, Include include, bool isOn) {
    for (const Ref<Kind>& renderer : root.AllBelow<Kind>(include)) renderer->SetEnabled(isOn);
}
} // namespace

// At least one slot exists even if the fight reports a count of 0, so Shown() works with the
// initial index 0. Shown() uses at(), which throws for an index beyond this size.
SchoolPlayerCharacter::SchoolPlayerCharacter()
    : modelInfos(static_cast<std::size_t>(std::max(1, SingleFighting::MaxFightingDataCount()))) {}

void SchoolPlayerCharacter::Created() {
    SchoolCharacterBase::Created();
    // On a server the reference stays null, so code that uses it has to check it first.
    if (!FightConfig::IsServer()) playerExpression = Object()->Get<PlayerExpression>();
}

void SchoolPlayerCharacter::Enabled() {
    GlobalEvent::add(eEventName::OnHighlightCameraEnable, {this, &SchoolPlayerCharacter::SetLayerToHighlight});
    GlobalEvent::add(eEventName::OnHighlightCameraDisable, {this, &SchoolPlayerCharacter::SetLayerBack});
}

void SchoolPlayerCharacter::Frame() {
    SchoolCharacterBase::Frame();
    // Hair and cloak are brought in line after the base class has had its frame, since they follow
    // the head animator.
    SyncAnim(HairAnimator());
    SyncAnim(CloakAnimator());
}

void SchoolPlayerCharacter::Disabled() {
    // The removals mirror the registrations in Enabled, so a disabled body no longer gets the
    // camera events.
    GlobalEvent::remove(eEventName::OnHighlightCameraEnable, {this, &SchoolPlayerCharacter::SetLayerToHighlight});
    GlobalEvent::remove(eEventName::OnHighlightCameraDisable, {this, &SchoolPlayerCharacter::SetLayerBack});
}

const Ref<SchoolPlayerController>& SchoolPlayerCharacter::PlayerController() const {
    // Looked up on first use, so it also works before Created has run. A lookup that finds nothing
    // is tried again at the next call.
    if (!playerController) playerController = Object()->Get<SchoolPlayerController>();
    return playerController;
}

void SchoolPlayerCharacter::InitModelPath(int dataIndex) {
    const auto data = FightDataOf(*this, dataIndex);
    if (!data) return;

    const PlayerFightingData::Feature& feature = data->FeatureInfo();
    // Assigning the whole record also empties the pendant and weapon paths. If a socket record is
    // missing below, nothing of the girl read before is left in them.
    look = {.head = FirstPath(feature, emEquipType::Head),
            .body = FirstPath(feature, emEquipType::Body),
            .hair = FirstPath(feature, emEquipType::Hair),
            .cloak = FirstPath(feature, emEquipType::Cloak)};
    // The pendant has no equipment type of its own: it is filed under the body's second socket.
    if (const auto sockets = SocketsOf(emEquipType::Body))
        look.pendant = PathAt(feature, emEquipType::Body, sockets->SocketName2);
    if (const auto sockets = SocketsOf(emEquipType::Weapon))
        look.weapons = {PathAt(feature, emEquipType::Weapon, sockets->SocketName1),
                        PathAt(feature, emEquipType::Weapon, sockets->SocketName2)};
}

void SchoolPlayerCharacter::InitMemberMesh() {
    // In a squad fight a body has one girl, so slot 0 is enough. The model stays hidden until
    // CallFirnd(0).
    currModelIndex = 0;
    ChangePlayer(/*resetWeapon=*/true);
    Model()->SetActive(false);
}

void SchoolPlayerCharacter::InitPlayerMesh() {
    const auto team = Fight::GetLocalTeam();
    // The smaller count wins, which keeps currModelIndex within modelInfos: five members and three
    // slots give three models. Without a team nothing is built.
    const int slots = team ? std::min(team->memberCount(), static_cast<int>(modelInfos.size())) : 0;
    for (int slot = 0; slot < slots; ++slot) {
        if (const auto member = team->GetMember(slot); !member || !member->data) continue;
        // The build steps read this index. After the loop it still names the last slot built, and
        // the models are hidden, so CallFirnd has to pick the girl to show.
        currModelIndex = slot;
        ChangePlayer(/*resetWeapon=*/true);
        Model()->SetActive(false);
    }
}

void SchoolPlayerCharacter::ChangePlayer(bool resetWeapon) {
    InitModelPath(currModelIndex);
    BuildModel(LoadPart(look.head), LoadPart(look.body));

    ChangeHair();
    ChangeCloak();
    if (resetWeapon) {
        // ChangeWeapon sets the animators and calls FinishModel itself, so the steps below would
        // only repeat its work.
        ChangeWeapon();
        return;
    }

    // Hair and cloak are fresh copies that still need their controllers. The head's animator sits
    // on the model and outlives the change, so it is left alone.
    ChangeHairAnimatorController();
    ChangeCloakAnimatorController();
    FinishModel();
}

void SchoolPlayerCharacter::GirlTransformer(const std::string& face, const std::string& body, const std::string& hair) {
    // Both prefabs are loaded before anything changes, so if one is missing the girl keeps her
    // present look. The paths are not stored in `look`, which is how ChangePlayer can bring her
    // own back.
    const ObjectRef facePrefab = LoadPart(face);
    const ObjectRef bodyPrefab = LoadPart(body);
    if (!facePrefab || !bodyPrefab) return;

    BuildModel(facePrefab, bodyPrefab);
    // The hair controller below comes from animPath, which a slot lacks until its weapon animators
    // have been chosen.
    if (!Shown().animPath) ChooseWeaponAnimators();
    ChangeHair(hair);
    ChangeHairAnimatorController();
    FinishModel();
}

// Merges head and body into the slot's model. A new model keeps its head, whose bones are the skeleton from then on.
void SchoolPlayerCharacter::BuildModel(const ObjectRef& headPrefab, const ObjectRef& bodyPrefab) {
    const ObjectRef head = headPrefab ? Scene::Copy(headPrefab) : nullptr;
    // This has to be read before CreateModel, after which Model() is set. Otherwise the head copy
    // of a new model would be destroyed at the end, and with it the skeleton that the model has
    // just adopted.
    const bool isNew = !Model();
    if (isNew) CreateModel(head);

    // If either prefab is missing there is no merge, and an existing model keeps its present mesh.
    if (head && bodyPrefab) {
        const ObjectRef body = Scene::Copy(bodyPrefab);
        CharacterCustomization::ComineMeshs(Model(), head, body);
        // Inactive objects are searched too, because models built ahead of time are hidden.
        Shown().faceRender = Model()->Below<SkinnedMeshRenderer>(Include::Inactive);
        Scene::DestroyNow(body);
    }
    if (head && !isNew) Scene::DestroyNow(head);
}

void SchoolPlayerCharacter::CreateModel(const ObjectRef& head) {
    ModelInfo& slot = Shown();
    // The whole record is replaced, so animators, controllers and weapon references of an earlier
    // model in this slot are dropped with it.
    slot = {.model = Scene::New(Text::Format("Model_{0}", currModelIndex), Object()), .skeleton = head};
    if (const auto data = FightDataOf(*this, currModelIndex)) slot.girlId = data->GirlID;
    if (!head) return;

    // The model takes the head's animator over.
    Utils::SetParent(slot.model, head, /*bReset=*/true, /*bNotScale=*/false);
    slot.headAnimator = slot.model->Add<Animator>();
    slot.headAnimator->SetWarnings(false);
    // The avatar is taken before the head's own animator is destroyed. That one must go so that
    // two animators do not drive the same bones.
    if (const auto own = head->Get<Animator>()) {
        slot.headAnimator->SetAvatar(own->Avatar());
        Scene::DestroyNow(own);
    }
}

// Gives new parts her layer and lighting, and lets the colour effects forget the old ones.
void SchoolPlayerCharacter::FinishModel() {
    // The list is collected anew because a change of look or equipment may have replaced
    // renderers. Parts attached after this call miss the layer and the light probes until it runs
    // again.
    Shown().renderers = Model()->AllBelow<SkinnedMeshRenderer>(Include::Inactive);
    for (const auto& renderer : Shown().renderers) renderer->usesLightProbes = true;
    Utils::setLayer(Model(), Game::Layers::Pawn, /*ignoreLayer=*/Game::Layers::Effect);
    BuildCharacterMaterials();
}

void SchoolPlayerCharacter::CallFirnd(int index) {
    // A delayed colour reset is carried out now, while the index still names the girl who leaves.
    // Left pending, it would run with the next girl's model shown.
    if (IsCallPending("ResetColor")) {
        CancelCalls("ResetColor");
        ResetColor();
    }

    currModelIndex = index;
    if (!Model()) ChangePlayer(/*resetWeapon=*/true);
    Model()->SetActive(true);
    BuildCharacterMaterials();
    // This call leaves isKeepHide at false and so clears the flag: the hiding carries over to one
    // switch, not to the one after it.
    if (isKeepHidenWeapon) HidenWeapon(true);

    ClearLighting();
    if (const auto& weapon = CurrentWeapon()) {
        weapon->SetEnabled(true);
        weapon->ResetBulletSocket();
    }
    // One expression component serves all slots, so it has to be pointed at the girl and the head
    // mesh now shown.
    if (playerExpression) {
        playerExpression->SetGirlIndex(PlayerController()->fightingData->GirlID);
        playerExpression->SetSkinnedMeshRenderer(Shown().faceRender);
    }
}

ObjectRef SchoolPlayerCharacter::ChangeHair(const std::string& path) {
    const ObjectRef socket = DeattachEquip(HairSocket);
    const ObjectRef prefab = LoadPart(path.empty() ? look.hair : path);
    const ObjectRef hair = prefab ? Attach(prefab, socket ? socket : Model()) : nullptr;

    // The animator of the old hair went with it, so the reference is replaced even when no new
    // hair could be loaded.
    Shown().hairAnimator = hair ? QuietAnimatorOf(hair) : nullptr;
    if (HairAnimator()) HairAnimator()->SetEnabled(!FightConfig::IsOnline());
    // The pendant's socket is a bone of the hair, so the pendant can be attached only after the
    // new hair is in place.
    ChangePendant();
    return hair;
}

void SchoolPlayerCharacter::ChangePendant() {
    if (look.pendant.empty()) return;

    const ObjectRef socket = DeattachEquip(PendantSocket);
    const ObjectRef prefab = LoadPart(look.pendant);
    if (prefab && socket)
        Attach(prefab, socket);
    else if (prefab)
        Logger::Error("pendant socket is null in hair game object");
}

void SchoolPlayerCharacter::ChangeCloak(const std::string& path) {
    const std::string& cloak = path.empty() ? look.cloak : path;
    if (FightConfig::IsServer() || cloak.empty()) return;

    const auto sockets = SocketsOf(emEquipType::Cloak);
    const ObjectRef socket = sockets ? DeattachEquip(sockets->SocketName1) : nullptr;
    const ObjectRef prefab = socket ? LoadPart(cloak, /*showError=*/false) : nullptr;
    if (prefab) Shown().cloakAnimator = QuietAnimatorOf(Attach(prefab, socket));
}

// Frees what hangs on a bone of the model, and returns the bone; null if there is none.
ObjectRef SchoolPlayerCharacter::DeattachEquip(std::string_view socketName) {
    // The search covers the whole model, including equipment already attached; that is how the
    // pendant's socket is found inside the hair.
    const ObjectRef socket = Utils::SearchHierarchyForBone(Model(), socketName);
    if (!socket) return nullptr;

    for (const ObjectRef& equipment : socket->Children()) {
        equipment->SetParent(nullptr);
        // The controller drops the part's effects while the part still exists, then the part is
        // freed.
        PlayerController()->RemoveEquipEff(equipment);
        AssetCache::Free(equipment);
    }
    return socket;
}

void SchoolPlayerCharacter::ChangeWeapon() {
    for (const auto& old : Model()->All<SchoolWeaponBase>()) {
        // The old component is switched off first, so it is out of action next to the new one
        // however long its removal takes.
        old->SetEnabled(false);
        Scene::Destroy(old);
    }

    const auto weapon = Model()->Add<SchoolWeaponBase>();
    weapon->Owner = PlayerController();
    // AttachWeaponModels reads the slot's weaponBase and its current item for the pose, so the
    // component is initialised and stored before that call.
    weapon->InitWeapon(PlayerController()->fightingData->Weapon);
    Shown().weaponBase = weapon;
    AttachWeaponModels();
    weapon->InitLighting();

    // The empty record passed to ChangeAnimators means the weapon's own controllers, so these have
    // to be chosen first.
    ChooseWeaponAnimators();
    ChangeAnimators({});
    FinishModel();
}

void SchoolPlayerCharacter::AttachWeaponModels() {
    ModelInfo& slot = Shown();
    auto& models = PlayerController()->Weapons;
    // Both hands are emptied even if one gets nothing new. A girl who goes from two weapons to one
    // thus loses the second model.
    const std::array sockets{DeattachEquip(WeaponSockets[0]), DeattachEquip(WeaponSockets[1])};
    slot.weaponGameObjects.clear();

    for (std::size_t hand = 0; hand < models.size(); ++hand) {
        const std::string& path = look.weapons[hand];
        // Each hand is assigned even without a path or a bone, so no reference to the freed weapon
        // stays in the controller.
        models[hand] = path.empty() || !sockets[hand] ? nullptr : AssetCache::Alloc(path, AssetType::Prefab);
        if (!path.empty() && !sockets[hand]) Logger::Error("{0} has no bone {1}", look.head, WeaponSockets[hand]);
        if (!models[hand]) continue;

        Utils::SetParent(sockets[hand], models[hand], /*bReset=*/true, /*bNotScale=*/true);
        // The offsets are local to the bone, so they are set once the weapon hangs on it.
        if (const auto& item = slot.weaponBase->CurrWeapon()) SetWeaponOffset(*item, *models[hand]);
        slot.weaponGameObjects.push_back(models[hand]);
    }
    if (models[0]) slot.weaponBase->SetWeaponR(models[0]);
    if (models[1]) slot.weaponBase->SetWeaponL(models[1]);
}

void SchoolPlayerCharacter::ChooseWeaponAnimators() {
    const auto data = FightDataOf(*this, currModelIndex);
    if (!data || !data->Weapon) return;

    Shown().animPath = std::make_shared<AnimPath>(
        FeatureManage::Instance().GetWeaponAnimator(data->Weapon->WeaponType(), data->GirlID, data->mainCardModelId));
}

void SchoolPlayerCharacter::HideModel(bool hide) {
    if (!Model()) return;

    if (Shown().faceRender) Shown().faceRender->SetEnabled(!hide);
    // Hair, cloak and weapons hang on the skeleton's bones, so they vanish with it. The merged
    // mesh is switched through its renderer above.
    if (Shown().skeleton) Shown().skeleton->SetActive(!hide);
    if (const auto shadow = Object()->Get<FastShadowComponent>()) shadow->girth = hide ? 0 : ShadowGirth;
}

void SchoolPlayerCharacter::HidenWeapon(bool hide, bool isKeepHide) {
    isKeepHidenWeapon = hide && isKeepHide;

    std::vector<ObjectRef>& weapons = Shown().weaponGameObjects;
    for (const ObjectRef& weapon : weapons)
        if (weapon) weapon->SetActive(!hide);

    // In a battle royale nobody gets up again, so others may have her weapons.
    if (!hide || !FightConfig::isEC() || PlayerController()->IsAlive()) return;
    // The exchange empties the slot's list while the weapons are freed, so a later call finds none
    // to free again. The controller's references are cleared next for the same reason.
    for (const ObjectRef& weapon : std::exchange(weapons, {})) AssetCache::Free(weapon);
    PlayerController()->Weapons = {};
}

void SchoolPlayerCharacter::HidenSelf(bool hide, bool influencesShadow, bool isAllRender, int weight) {
    SchoolPlayerController& girl = *PlayerController();
    // After a cut-scene hid her with weight 2, showing her with weight 0 is refused, since 0 < 2.
    // Showing her with 2 succeeds and sets the weight back to 0.
    if (!hide && girl.isHideRender && weight < hideSelfWeight) return;
    if (hide)
        hideSelfWeight = girl.isHideRender ? std::max(hideSelfWeight, weight) : weight;
    else
        hideSelfWeight = 0;
    girl.isHideRender = hide;

    if (Model() && isAllRender)
        SwitchRenderers<Renderer>(*Model(), Include::Inactive, !hide);
    else if (Model())
        SwitchRenderers<SkinnedMeshRenderer>(*Model(), Include::Active, !hide);
    if (influencesShadow) EnableShadowSimple(!hide);

    const bool hasLevelEnded = GameMode::instance && GameMode::instance->isGameEnded();
    // Effects stay as they are for a dead girl or an ended level; body and shadow have been
    // switched by then.
    if (SchoolPlayerController::IsIgnoreEffect || girl.IsDead() || hasLevelEnded) return;
    if (hide)
        girl.HideAllEffect();
    else
        girl.ShowAllEffect();
}
