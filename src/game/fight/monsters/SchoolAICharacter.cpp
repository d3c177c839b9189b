/*
 * Gives a monster its body and takes it through repeated lives. Created finds the components and
 * records the authored values; Init then loads the models and sends the birth event to the main
 * state machine; Clear undoes that life so that Init can run again on the same object. The models,
 * the renderer list and the record of changed parts are shared by the loading, part and clean-up
 * code, so their order matters: parts are restored while the models still hang on the body, and
 * only then are the models freed. The rest forwards requests to the running state's actions and
 * switches navigation and collision.
 */
#include "game/fight/monsters/SchoolAICharacter.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/machine/StateMachine.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/CharacterMover.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/combat/skills/Tags.h"
#include "game/config/records/Units.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/effects/shadows/FastShadowManager.h"
#include "game/fight/ai/AI_Birth.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/preload/AssetPreload.h"
#include "game/online/FightConfig.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;
using Game::AssetCache;
using Game::AssetType;
using Game::Utils;
using Online::FightConfig;
namespace Tags = Game::Tags;

REGISTER(SchoolAICharacter)

const Ref<SchoolAIController>& SchoolAICharacter::Controller() const {
    // A lookup that finds nothing isn't remembered: the field stays null and the next call
    // searches again. Callers that may run without a controller, such as End and Clear, test the
    // result.
    if (!_aiController) _aiController = Object()->Get<SchoolAIController>();
    return _aiController;
}

void SchoolAICharacter::Created() {
    SchoolCharacterBase::Created();

    // An online client doesn't look the agent up, so the code below tests navAgent before each
    // use, and RaycastWithAround then has nothing to ask.
    if (!FightConfig::IsOnlineClient()) navAgent = Object()->Get<NavigationAgent>();
    if (navAgent) navAgent->crossesLinks = false;
    navObstacle = Object()->Get<NavigationObstacle>();
    DisableAllNav();

    // Has to be filled before RememberPrefab, which records an enabled flag for each machine in
    // this list.
    machines = Object()->All<StateMachine>();
    RememberPrefab();
}

void SchoolAICharacter::Started() {
    SchoolCharacterBase::Started();
    BornTime = Time::Now();
}

void SchoolAICharacter::Frame() {
    SchoolCharacterBase::Frame();
    // NaN stays NaN whatever is added to it, so a body with such a height can't move back to a
    // valid place and is ended instead. The test waits for isInited, which is set once the models
    // are loaded.
    if (isInited && std::isnan(Object()->Position().y))
        NotifySuicide(/*inSuicide=*/true, /*isDestoryImmediately=*/false, /*forceDestroy=*/false);

    DieDissolve();
    AliveDissolve();
    DoDamageAnimScale();
    UpdateRotate();
}

void SchoolAICharacter::Disabled() { End(); }

void SchoolAICharacter::End() {
    RegisterBloodIcon(/*bRegister=*/false);
    if (Controller()) FastShadowManager::DeleteShadowSimple(*Controller());
}

// ---- Beginning a life

void SchoolAICharacter::Init() {
    SchoolCharacterBase::Init();
    DisableCollision(IsInitDisableCollision);
    desiredRotation = Object()->Rotation(); // a turret starts out facing ahead
    AsyncLoadMesh();
    InitEliteSkill();
}

// Each step uses what the one before it left behind. If the template is unknown, the method stops
// before isInited is set and before the birth event, so the monster stays without models and its
// AI doesn't start from here.
void SchoolAICharacter::AsyncLoadMesh() {
    const int templateId = Controller()->TemplateId;
    // ResetLife keeps templateInfo, so a body reborn with the same template ID skips the lookup,
    // while a different ID fetches a new record.
    if (!templateInfo || templateInfo->ID != templateId)
        templateInfo = NpcDataMgr::Loaded().GetMonsterTemplateInfo(templateId);
    if (!templateInfo) {
        Game::Logger::Error("can not find monster template id: {0}", templateId);
        return;
    }

    // Replaces the authored scale rather than multiplying it: 1.5 gives (1.5, 1.5, 1.5) whatever
    // the scale was. Zero or less leaves the authored scale, which RestorePrefab brings back after
    // each life.
    if (templateInfo->ModelScale > 0) Object()->SetLocalScale(Vec3::One * templateInfo->ModelScale);
    if (Controller()->PlayerModel) {
        LoadGirlModel();
    } else {
        // The static model goes first because its success sets bSwitchModle, which
        // LoadSkeletalModel reads to decide whether its own model starts hidden.
        LoadStaticModel();
        LoadSkeletalModel();
    }
    // Must follow the loading, since bSwitchModle picks both the usual layer and the tag.
    ApplyLayerAndTag();

    InitShield();
    BuildCharacterMaterials();
    // The birth event goes out only after this point, when models, shield and materials are in
    // place.
    isInited = true;
    StartAILogic();
    SetMatDissloveOff();
}

// Takes the model first and the body second, the reverse of the order SetParent gets them in.
static void Attach(const Ref<SceneObject>& model, const Ref<SceneObject>& body) {
    Utils::SetParent(body, model, /*bReset=*/true, /*bNotScale=*/false);
}

void SchoolAICharacter::LoadGirlModel() {
    if (skeletalModel) Game::Logger::Error("AsyncLoadMesh error. the skeletalModel is not null.");

    const auto& girl = *Controller()->PlayerModel;
    skeletalModel = Utils::GetPlayerModel(girl.girlId, girl.headPath, girl.bodyPath, girl.hairPath, girl.weaponPath1,
                                          girl.weaponPath2, girl.animPath, girl.hairAnimPath);
    if (!skeletalModel) return;

    Attach(skeletalModel, Object());
    skeletalModel->GetOrAdd<AnimatorEventHandler>()->LoadData(/*isReuseData=*/true);
    CollectRenderers(Object(), Include::Active);
}

void SchoolAICharacter::LoadStaticModel() {
    if (templateInfo->staticPath.empty()) return;
    staticModel =
        AssetCache::Alloc(templateInfo->staticPath, AssetType::AIStaticMesh, Object()->Position(), Rotation::Identity);
    if (!staticModel) return;

    if (FightConfig::isEC() && FightConfig::IsServer())
        if (const auto box = staticModel->Get<BoxCollider>()) box->SetEnabled(true);
    Attach(staticModel, Object());
    for (const auto& renderer : staticModel->AllBelow<MeshRenderer>()) renderer->receivesShadows = false;
    // Set only once the model has really been loaded, so a failed load leaves an ordinary monster
    // with a visible skeletal model and the Monster layer.
    bSwitchModle = true;
}

void SchoolAICharacter::LoadSkeletalModel() {
    if (templateInfo->skeletalPath.empty()) return;
    skeletalModel = AssetCache::Alloc(templateInfo->skeletalPath, AssetType::AISkeletalMesh, Object()->Position(),
                                      Object()->Rotation());
    if (!skeletalModel) return;

    Attach(skeletalModel, Object());
    CollectRenderers(Object(), Include::Inactive);
    skeletalModel->SetActive(!bSwitchModle);
}

void SchoolAICharacter::FreeChildren(std::string_view namePart) {
    EndFlash();
    for (const ObjectRef& child : Object()->Children()) {
        // Matches part of the name, so "Body" also frees "Body_02", and an empty namePart matches
        // every child.
        if (child->Name().find(namePart) == std::string::npos) continue;

        // The next monster may get it.
        if (child == skeletalModel) skeletalModel = nullptr;
        if (child == staticModel) staticModel = nullptr;
        std::erase(replacedModels, child);
        // Comes before Free, or a weapon hidden or a bone shrunk in this life would go to the
        // cache in that state.
        RestoreParts(child);
        AssetCache::Free(child);
    }
}

void SchoolAICharacter::ReplaceSkeletalModel(const ObjectRef& model) {
    constexpr Box SmallBounds = Box::Between(Vec3::One * -0.1f, Vec3::One * 0.1f);

    // The cached animator belongs to the model being replaced, so it is dropped along with it.
    _animator = nullptr;
    // The old model isn't freed here. It waits in replacedModels until FreeModels or a matching
    // FreeChildren frees it, so each swap holds on to one more model.
    if (skeletalModel) replacedModels.push_back(skeletalModel);
    skeletalModel = model;
    Attach(model, Object());
    CollectRenderers(model, Include::Active);
    for (const auto& renderer : renderers) {
        renderer->SetLocalBounds(SmallBounds);
        renderer->usesLightProbes = true;
    }
    BuildCharacterMaterials();

    if (templateInfo && templateInfo->ModelScale > 0) Object()->SetLocalScale(Vec3::One * templateInfo->ModelScale);
    if (model->Tag() != "FakerMonster") Utils::setLayer(model, Game::Layers::Monster, Game::Layers::Effect);
}

// Also registers the bullet spawn points of the skeletal model.
void SchoolAICharacter::CollectRenderers(const ObjectRef& root, Include include) {
    // The list is replaced, not extended, so after a swap it holds the renderers of the new model
    // alone.
    renderers = root->AllBelow<SkinnedMeshRenderer>(include);
    for (const auto& renderer : renderers) renderer->receivesShadows = false;

    // Keys are positions in bulletSpawnPos, and the bones are sought in skeletalModel whatever
    // root is. A missing bone leaves a gap: if the second of three isn't found, the keys are 0 and
    // 2, so readers must allow for an absent key.
    auto& spawnPoints = Controller()->DicSpawnBulletPoint;
    spawnPoints.clear();
    for (int index = 0; index < std::ssize(bulletSpawnPos); ++index)
        if (const ObjectRef bone = Utils::SearchHierarchyForBone(skeletalModel, bulletSpawnPos[index]))
            spawnPoints[index] = bone;
}

void SchoolAICharacter::ApplyLayerAndTag() {
    static const std::vector<int> KeptLayers{Game::Layers::Effect, Game::Layers::Highlight};

    // A Layer set by name wins over this choice, but the tag doesn't look at it: a static model
    // with its own Layer is still tagged as destructible.
    const int usualLayer = bSwitchModle ? Game::Layers::Destructible : Game::Layers::Monster;
    Utils::setLayer(Object(), Layer.empty() ? usualLayer : Engine::Layers::Number(Layer), KeptLayers);
    Object()->SetTag(std::string(bSwitchModle ? Tags::TAG_Destructible : Tags::TAG_AI));
}

void SchoolAICharacter::StartAILogic() {
    if (!isCanStartAI) return;
    // Restarts the clock, so the age is counted from the start of the AI and not from the earlier
    // Started call.
    BornTime = Time::Now();
    SwitchFsmState(Tags::FSM_AI_BIRTH);
}

bool SchoolAICharacter::CheckAnimationState(std::string_view state) const {
    const Ref<Animator>& player = animator();
    // True also means "can't tell": without an animator, or before it is ready, the state is
    // assumed to exist. Only a ready animator that lacks the state on layer 0 gives false and an
    // error.
    if (!player || !player->IsReady() || player->HasState(0, Animation::Hash(state))) return true;

    Game::Logger::Error("The animator of monster {0} has no state \"{1}\".", Controller()->TemplateId, state);
    return false;
}

// ---- Ending a life

void SchoolAICharacter::DestroySelf() {
    SetTmpLayer(false); // while the renderers are still this monster's
    SchoolCharacterBase::DestroySelf();
}

void SchoolAICharacter::Clear() {
    RestartMachines();
    EndEffects();
    EndFlash();
    SetMatDissloveOff();
    SetTmpLayer(false);

    StopEverything();
    if (Controller()) Controller()->StopRoutines();
    // Comes after the machines have left their states and the routines have stopped, so navigation
    // that one of them switched on while ending is off again.
    DisableAllNav();

    RestorePrefab();
    FreeModels();
    ResetLife();
    SchoolCharacterBase::Clear();
}

// Leaves the active states now, so that their exit hooks don't run in the next life.
void SchoolAICharacter::RestartMachines() {
    for (const auto& machine : machines) {
        if (!machine) continue;
        // Exit hooks run inside Restart and still see this life's variables. Resetting the
        // variables or calling OnNewLife earlier would pull that state away from under them.
        machine->Restart();
        machine->ResetVariables();
        for (const auto& state : machine->States())
            for (const auto& action : state->Actions())
                if (const auto monsterAction = action.As<AI_Base>()) monsterAction->OnNewLife();
    }
}

void SchoolAICharacter::EndEffects() {
    RemoveFrozen();
    RemoveParalysis();
    RemoveStun();
    RemoveChaos();
    RemoveStiff();
    IsBreak = false;
}

void SchoolAICharacter::RememberPrefab() {
    // Must run before a life changes anything. Taken after AsyncLoadMesh, the record would hold
    // the template's ModelScale as the authored scale.
    authored = {.delayDestroy = delayDestroy, .stillStatic = stillStatic, .scale = Object()->LocalScale()};
    if (const auto mover = Object()->Get<CharacterMover>()) {
        authored.moverCenter = mover->Center();
        authored.moverRadius = mover->Radius();
        authored.moverHeight = mover->Height();
    }
    for (const auto& machine : machines) authored.machinesEnabled.push_back(machine->IsEnabled());
}

void SchoolAICharacter::RestorePrefab() {
    delayDestroy = authored.delayDestroy;
    stillStatic = authored.stillStatic;
    Object()->SetLocalScale(authored.scale);
    if (const auto mover = Object()->Get<CharacterMover>()) {
        mover->SetCenter(authored.moverCenter);
        mover->SetRadius(authored.moverRadius);
        mover->SetHeight(authored.moverHeight);
    }
    // Flags and machines are paired by position, so the list must keep its order and length after
    // Created. A machine that has gone is skipped, not removed, which keeps the later pairs
    // aligned.
    for (std::size_t i = 0; i < machines.size(); ++i)
        if (machines[i]) machines[i]->SetEnabled(authored.machinesEnabled[i]);

    // Restores only parts that are still below the body, so it has to run before FreeModels
    // detaches the models.
    RestoreParts(Object());
    changedParts.clear(); // the rest have left the body
    // Needs the renderer list, which FreeModels empties next. Otherwise a model hidden in this
    // life would be freed with its renderers off.
    NotifyShowMesh(true);
}

void SchoolAICharacter::FreeModels() {
    // The animator goes to the cache with its model, so a bDeath left true or a changed speed
    // would show up in the next monster that gets it.
    if (const Ref<Animator> player = skeletalModel ? skeletalModel->Below<Animator>(Include::Inactive) : _animator) {
        player->SetBool("bDeath", false);
        player->SetBool("bMove", false);
        player->SetSpeed(1);
    }
    _animator = nullptr;
    shield = nullptr;
    renderers.clear();
    matInfos.clear();

    // Read before the fields are emptied below, so that CleanMonRes is called only for a life that
    // ended with a model.
    const bool hadModel = staticModel || skeletalModel;
    if (skeletalModel) skeletalModel->SetParent(nullptr); // a girl model is only destroyed at the end of the frame
    // The field is emptied before the model is handed over, so it doesn't refer to a freed model
    // during the call.
    AssetCache::Free(std::exchange(staticModel, nullptr));
    AssetCache::Free(std::exchange(skeletalModel, nullptr));
    for (const ObjectRef& model : std::exchange(replacedModels, {})) AssetCache::Free(model);
    if (hadModel && templateInfo) Game::AssetPreload::CleanMonRes(templateInfo->ID);
}

// The object is reused, so a field that a life changes must be reset here or in another step of
// Clear, or its value carries over into the next life.
void SchoolAICharacter::ResetLife() {
    isInited = false;
    isBirthComplete = false;
    IsInSpawnState = false;
    BornTime = Time::Now();
    birthEffectDelay = 0;
    patrolHomeLoc = {};
    StateIndex = 0;
    bSwitchModle = false;
    bIsInFeign = false;

    IsInHurt = false;
    IsParry = false;
    HurtAnimName.clear();
    HurtLastStateName.clear();
    hurtStretch = {};
    eliteSkills.Clear();

    isHadDead = false;
    IsSuicide = false;
    hasDropHE = false;
    monsterSuicidePrefabPath.clear();
    birthDissolve = {};

    bRotating = false;
    rotateSpeedScale = 1;
}

// ---- Parts

void SchoolAICharacter::RememberPart(const ObjectRef& part) {
    // The first record wins, as later calls would see values already changed. A bone authored at
    // 0.8, hidden at 0 and shown again at 1 has 0.8 on record, and RestoreParts gives it that.
    if (!std::ranges::count(changedParts, part, &ChangedPart::part))
        changedParts.push_back({part, part->IsSwitchedOn(), part->LocalScale()});
}

// Undoes what this life has done to the parts in `root`, and lets go of a turret among them.
void SchoolAICharacter::RestoreParts(const ObjectRef& root) {
    const auto isInRoot = [&](const ObjectRef& part) { return part && root->IsOrIsAbove(part); };

    for (const auto& [part, wasShown, scale] : changedParts) {
        if (!isInRoot(part)) continue;
        part->SetActive(wasShown);
        part->SetLocalScale(scale);
    }
    // Drops the entries just restored and those whose part no longer exists. Parts elsewhere keep
    // theirs for a later call.
    std::erase_if(changedParts, [&](const ChangedPart& changed) { return !changed.part || isInRoot(changed.part); });

    // A turret's boom gets its recorded angles back and is let go, or the field would go on
    // pointing into a model that is about to be freed.
    if (!isInRoot(_rotateBoomTransfrom)) return;
    _rotateBoomTransfrom->SetLocalAngles(rotateBoomEulerAngles);
    _rotateBoomTransfrom = nullptr;
}

void SchoolAICharacter::ShowPart(const ObjectRef& part, bool isShown) {
    if (!part) return;
    RememberPart(part);
    part->SetActive(isShown);
}

void SchoolAICharacter::ScaleBone(std::string_view name, Vec3 scale) {
    // The search covers the whole body, not just the current skeletal model. An empty or unknown
    // name does nothing.
    const ObjectRef bone = name.empty() ? nullptr : Utils::SearchHierarchyForBone(Object(), name);
    if (!bone) return;
    RememberPart(bone);
    bone->SetLocalScale(scale);
}

void SchoolAICharacter::NotifyShowWeapon(std::string_view weaponSocketName) { ScaleBone(weaponSocketName, Vec3::One); }

// Shrinks the bone to nothing instead of switching it off, so the bone object stays active.
void SchoolAICharacter::NotifyHidenWeapon(std::string_view weaponSocketName) { ScaleBone(weaponSocketName, {}); }

void SchoolAICharacter::NotifyShowMesh(bool bShow) {
    // The list holds skinned renderers only, so a static model isn't hidden by this.
    for (const auto& renderer : renderers)
        if (renderer) renderer->SetEnabled(bShow);
}

// ---- The state machine

Ref<MachineState> SchoolAICharacter::FindFsmStateByName(std::string_view state) const {
    return mainPms ? mainPms->State(state) : nullptr;
}

void SchoolAICharacter::SwitchFsmState(std::string_view events) {
    if (mainPms) mainPms->Send(events);
}

Ref<Action> SchoolAICharacter::ActiveAction() const {
    const Ref<MachineState> state = mainPms ? mainPms->ActiveState() : nullptr;
    return state ? state->ActiveAction() : nullptr;
}

bool SchoolAICharacter::IsInState(std::string_view name) const {
    const Ref<MachineState> state = mainPms ? mainPms->ActiveState() : nullptr;
    return state && state->Name() == name;
}

// Goes by the type of the running action, not by the state's name, so a birth state that is
// running another kind of action doesn't count.
bool SchoolAICharacter::InBirth() const { return static_cast<bool>(ActiveAction().As<AI_Birth>()); }

void SchoolAICharacter::FinishFsmAction(bool bFinish, bool FromDiedToFinish) {
    // The main machine is spared, as it still has to run the death state. Machines known from
    // Created get their recorded flag back in RestorePrefab.
    if (FromDiedToFinish)
        for (const auto& machine : Object()->AllAbove<StateMachine>())
            if (machine != mainPms) machine->SetEnabled(false);

    const Ref<MachineState> state = mainPms ? mainPms->ActiveState() : nullptr;
    // Actions of the death state are left to run, so a late request to finish can't cut the death
    // short.
    if (!state || state->Name() == Tags::FSM_AI_DEATH) return;

    // An action that has finished has sent its event, and one whose state was left meanwhile has nothing to send.
    for (const auto& action : state->Actions()) {
        if (!action->IsEnabled() || !action->IsActive()) continue;
        if (const auto monsterAction = action.As<AI_Base>())
            monsterAction->Interrupt(bFinish);
        else
            action->Finish();
    }
}

void SchoolAICharacter::NotifyDoJump() {
    if (!mainPms) return;
    for (const auto& state : mainPms->States()) {
        for (const auto& action : state->Actions()) {
            // Searches every state, not just the active one, and tells only the first AI_Birth it
            // finds.
            if (const auto birth = action.As<AI_Birth>()) {
                birth->NotifyDoJump();
                return;
            }
        }
    }
}

// ---- Navigation and collision

void SchoolAICharacter::DisableAllNav() {
    if (navAgent) navAgent->SetEnabled(false);
    if (navObstacle) navObstacle->SetEnabled(false);
}

void SchoolAICharacter::DisableNavObstacle(bool) {
    // With isIgnoreCol set the agent keeps its present state, while the obstacle is switched off
    // either way.
    if (navAgent && !Controller()->isIgnoreCol) navAgent->SetEnabled(true);
    if (navObstacle) navObstacle->SetEnabled(false);
}

void SchoolAICharacter::DisableCollision(bool bDisable) {
    // The template has the last word: for a monster marked NotNeedCollision, even a call with
    // false leaves the colliders off.
    bDisableAllCollision = bDisable || IsEmptNpc();
    for (const auto& collider : Object()->All<Collider>()) collider->SetEnabled(!bDisableAllCollision);
}

bool SchoolAICharacter::IsEmptNpc() const {
    const auto& row = Controller()->GetMonsterTemplate();
    // A missing template row counts as needing collision.
    return row && row->NotNeedCollision;
}

bool SchoolAICharacter::RaycastWithAround(Vec3 dest) const {
    if (!navAgent) return false;
    // Tests four points at CollideRadius around dest, not dest itself, and stops at the first
    // blocked one. With a radius of 0.5 they lie half a unit out, a quarter turn apart. False
    // without an agent means that nothing was tested, not that the way is clear.
    for (const float degrees : {0.0f, 90.0f, 180.0f, 270.0f})
        if (navAgent->Straight(dest + Headings::Turned(Vec3::Forward, degrees) * Controller()->CollideRadius).blocked)
            return true;
    return false;
}
