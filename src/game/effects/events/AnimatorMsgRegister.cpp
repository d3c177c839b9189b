#include "game/effects/events/AnimatorMsgRegister.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/tween/Tween.h"
#include "game/combat/girls/EvadeController.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/machinery/Vehicles.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/effects/events/AnimatedFigure.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/effects/props/RoleCanYing.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"

using namespace Engine;
REGISTER(AnimatorMsgRegister)

AnimatorMsgRegister::AnimatorMsgRegister(AnimatorEventHandler& eHandler) : eventHandler(eHandler) {}

template <class T>
bool AnimatorMsgRegister::Find(Ref<T>& target) const {
    if (!target && eventHandler) target = eventHandler->Object()->Above<T>();
    return static_cast<bool>(target);
}

void AnimatorMsgRegister::ReportBadNumbers(std::string_view message, std::string_view argument) const {
    Game::Logger::Error("The animator event {0} of {1} needs numbers, not \"{2}\"", message, eventHandler, argument);
}

// The weapon

void AnimatorMsgRegister::Event_AnimatorNotifyFiring(int type) {
    if (Find(targets.weaponBase)) targets.weaponBase->AnimatorNotifyFiring(type);
}

void AnimatorMsgRegister::Event_AnimatorNotifyFiringAtSkill(int skillId) {
    if (Find(targets.weaponBase)) targets.weaponBase->AnimatorNotifyFiringAtSkill(skillId);
}

// Any unit

void AnimatorMsgRegister::Event_NotifyHideLighting() {
    if (Find(targets.baseCharacter)) targets.baseCharacter->NotifyHideLighting();
}

void AnimatorMsgRegister::Event_NotifyShowLighting(const std::string& skillID) {
    if (Find(targets.baseCharacter)) targets.baseCharacter->NotifyShowLighting(skillID);
}

void AnimatorMsgRegister::Event_NotifyHideLightingBySkillID(const std::string& skillID) {
    const auto id = Text::Try<int>(skillID);
    if (!id)
        ReportBadNumbers("NotifyHideLightingBySkillID", skillID);
    else if (Find(targets.baseCharacter))
        targets.baseCharacter->NotifyHideLightingBySkillID(*id, /*force=*/true);
}

// Takes "skill;rate" or "skill;rate;last".
void AnimatorMsgRegister::Event_NotifyChangeLightingWidthBySkillID(const std::string& sParam) {
    const auto parts = Text::Pieces(sParam, ";");
    if (parts.size() < 2) return;

    const auto id = Text::Try<int>(parts[0]);
    const auto rate = Text::Try<float>(parts[1]);
    const auto last = parts.size() > 2 ? Text::Try<float>(parts[2]) : 0.0f;
    if (!id || !rate || !last)
        ReportBadNumbers("NotifyChangeLightingWidthBySkillID", sParam);
    else if (Find(targets.baseCharacter))
        targets.baseCharacter->NotifyChangeLightingWidthBySkillID(*id, *rate, *last);
}

void AnimatorMsgRegister::Event_CameraShake(int shakeId) {
    if (Find(targets.baseController)) targets.baseController->CameraShake(shakeId);
}

void AnimatorMsgRegister::Event_NotifyPlayRelevantAnimator(const std::string& args) {
    if (Find(targets.baseController)) targets.baseController->NotifyPlayRelevantAnimator(args);
}

// A girl

void AnimatorMsgRegister::Event_NotifyPlayerAttackEnemyAtSkill(int skillID, int parentSkillID) {
    if (Find(targets.playerCharacter)) targets.playerCharacter->NotifyPlayerAttackEnemyAtSkill(skillID, parentSkillID);
}

void AnimatorMsgRegister::Event_NotifyRemoveStateSkillEffect(const std::string& args) {
    if (Find(targets.playerCharacter)) targets.playerCharacter->NotifyRemoveStateSkillEffect(args);
}

void AnimatorMsgRegister::Event_AnimPlayAudioChangeBullet() {
    if (Find(targets.playerController)) targets.playerController->AnimPlayAudioChangeBullet();
}

void AnimatorMsgRegister::Event_NotifyAnimtorCastTacticsSkill(const std::string& position) {
    if (Find(targets.playerController)) targets.playerController->NotifyAnimtorCastTacticsSkill(position);
}

void AnimatorMsgRegister::Event_NotifyAnimtorHitSelf(bool bHit) {
    if (Find(targets.playerController)) targets.playerController->NotifyAnimtorHitSelf(bHit);
}

void AnimatorMsgRegister::Event_NotifyPlayWeaponFocusAnimator() {
    if (Find(targets.playerController)) targets.playerController->NotifyPlayWeaponFocusAnimator();
}

void AnimatorMsgRegister::Event_AnimatorEventCastSpecialSkill() {
    if (Find(targets.playerController)) targets.playerController->AnimatorEventCastSpecialSkill();
}

void AnimatorMsgRegister::Event_NotifyLockMove(const std::string& sParam) {
    if (Find(targets.playerController)) targets.playerController->NotifyLockMove(sParam);
}

void AnimatorMsgRegister::Event_NotifyFollowTarget(const std::string& sParam) {
    if (Find(targets.playerController)) targets.playerController->NotifyFollowTarget(sParam);
}

void AnimatorMsgRegister::Event_NotifyMoveSkillEnd() {
    if (Find(targets.playerController)) targets.playerController->NotifyMoveSkillEnd();
}

void AnimatorMsgRegister::Event_AnimEventSetRTPC(const std::string& text) {
    if (Find(targets.playerController)) targets.playerController->AnimEventSetRTPC(text);
}

// Her dodge

void AnimatorMsgRegister::Event_StartMoveHandler(const std::string& speedStr) {
    if (Find(targets.evadeController)) targets.evadeController->StartMoveHandler(speedStr);
}

void AnimatorMsgRegister::Event_EndMoveHandler() {
    if (Find(targets.evadeController)) targets.evadeController->EndMoveHandler();
}

void AnimatorMsgRegister::Event_EvadeStartHandler() {
    if (Find(targets.evadeController)) targets.evadeController->EvadeStartHandler();
}

void AnimatorMsgRegister::Event_CastEvadeSkill(const std::string& skillIdStr) {
    if (Find(targets.evadeController)) targets.evadeController->CastEvadeSkill(skillIdStr);
}

// A monster

void AnimatorMsgRegister::Event_BeginBirthEff(int id) {
    if (Find(targets.aiCharacter)) targets.aiCharacter->BeginBirthEff(id);
}

void AnimatorMsgRegister::Event_NotifyDoJump() {
    if (Find(targets.aiCharacter)) targets.aiCharacter->NotifyDoJump();
}

void AnimatorMsgRegister::Event_NotifyShowMesh(bool bShow) {
    if (Find(targets.aiCharacter)) targets.aiCharacter->NotifyShowMesh(bShow);
}

void AnimatorMsgRegister::Event_NotifyShowWeapon(const std::string& weaponSocketName) {
    if (Find(targets.aiCharacter)) targets.aiCharacter->NotifyShowWeapon(weaponSocketName);
}

void AnimatorMsgRegister::Event_NotifyHidenWeapon(const std::string& weaponSocketName) {
    if (Find(targets.aiCharacter)) targets.aiCharacter->NotifyHidenWeapon(weaponSocketName);
}

void AnimatorMsgRegister::Event_NotifyAttackEnemy(const std::string& szParam) {
    if (Find(targets.aiController)) targets.aiController->NotifyAttackEnemy(szParam);
}

void AnimatorMsgRegister::Event_NotifyAttackEnemyAtSkill(const std::string& szParams) {
    if (Find(targets.aiController)) targets.aiController->NotifyAttackEnemyAtSkill(szParams);
}

void AnimatorMsgRegister::Event_NotifyEffectHideOrShow(const std::string& szParams) {
    if (Find(targets.aiController)) targets.aiController->NotifyEffectHideOrShow(szParams);
}

void AnimatorMsgRegister::Event_NotifyEnemyHideOrShowWeapon(const std::string& szParams) {
    if (Find(targets.aiController)) targets.aiController->NotifyEnemyHideOrShowWeapon(szParams);
}

void AnimatorMsgRegister::Event_NotifyAttackEnemyEachFrameStart(const std::string& attackName) {
    if (Find(targets.aiController)) targets.aiController->NotifyAttackEnemyEachFrameStart(attackName);
}

void AnimatorMsgRegister::Event_NotifyGameModeFsmEvent(const std::string& EventName) {
    if (Find(targets.aiController)) targets.aiController->NotifyGameModeFsmEvent(EventName);
}

// A mech

void AnimatorMsgRegister::Event_NotifyStartSprint() {
    if (Find(targets.vehMech)) targets.vehMech->NotifyStartSprint();
}

void AnimatorMsgRegister::Event_NotifyEndSprint() {
    if (Find(targets.vehMech)) targets.vehMech->NotifyEndSprint();
}

void AnimatorMsgRegister::Event_NotifyAnimatorCastSkill(const std::string& skillId) {
    if (Find(targets.vehMech)) targets.vehMech->NotifyAnimatorCastSkill(skillId);
}

// A trail of afterimages

void AnimatorMsgRegister::Event_NotifyEnableCanYing() {
    if (Find(targets.roleCaiYing)) targets.roleCaiYing->NotifyEnableCanYing();
}

void AnimatorMsgRegister::Event_NotifyDisableCanYing() {
    if (Find(targets.roleCaiYing)) targets.roleCaiYing->NotifyDisableCanYing();
}

// A figure outside of fights

void AnimatorMsgRegister::Event_AttachItems(const std::string& data) {
    if (Find(targets.figure)) targets.figure->AttachItems(data);
}

void AnimatorMsgRegister::Event_RemoveAttachs(const std::string& data) {
    if (Find(targets.figure)) targets.figure->RemoveAttachs(data);
}

void AnimatorMsgRegister::Event_HideAttachs(const std::string& data) {
    if (Find(targets.figure)) targets.figure->HideAttachs(data);
}

void AnimatorMsgRegister::Event_RemoveAllAttach() {
    if (Find(targets.figure)) targets.figure->RemoveAllAttach();
}

void AnimatorMsgRegister::Event_PickCoffeeCup(const std::string& data) {
    if (Find(targets.figure)) targets.figure->PickCoffeeCup(data);
}

void AnimatorMsgRegister::Event_AttachItemPlayAnim(const std::string& data) {
    if (Find(targets.figure)) targets.figure->AttachItemPlayAnim(data);
}

void AnimatorMsgRegister::Event_DropItem2Table(const std::string& sname) {
    if (Find(targets.figure)) targets.figure->DropItem2Table(sname);
}

void AnimatorMsgRegister::Event_DartsInit(const std::string& data) {
    if (Find(targets.figure)) targets.figure->DartsInit(data);
}

void AnimatorMsgRegister::Event_DartsThrow() {
    if (Find(targets.figure)) targets.figure->DartsThrow();
}

void AnimatorMsgRegister::Event_DartsTake() {
    if (Find(targets.figure)) targets.figure->DartsTake();
}

// The model itself

void AnimatorMsgRegister::Event_NotifeActiveChildNode(bool bShow) {
    for (const auto& child : eventHandler->Object()->Children()) child->SetActive(bShow);
}

// Glides the glow of the materials, and holds off their own blinking meanwhile.
static void GlideEmission(const std::vector<Ref<Material>>& materials, float from, float to, float seconds) {
    std::vector<Ref<Material>> blinking;
    for (const auto& material : materials)
        if (material->GetInt("_EmissiveBlink") == 1) blinking.push_back(material);

    const auto setBlinking = [blinking](int value) {
        for (const auto& material : blinking)
            if (material) material->SetInt("_EmissiveBlink", value);
    };
    const auto setGlow = [materials](float scale) {
        for (const auto& material : materials)
            if (material) material->SetFloat("_EmissiveScale", scale);
    };

    setBlinking(0);
    Tween::Run(from, to, seconds, setGlow).OnComplete([setBlinking] { setBlinking(1); });
}

// Takes "from,to,seconds".
void AnimatorMsgRegister::Event_MonsterEmissiveBlink(const std::string& param) {
    const auto parts = Text::Pieces(param, ",");
    const auto numberAt = [&](std::size_t i) { return i < parts.size() ? Text::Try<float>(parts[i]) : std::nullopt; };
    const auto from = numberAt(0);
    const auto to = numberAt(1);
    const auto seconds = numberAt(2);
    if (!from || !to || !seconds) {
        ReportBadNumbers("MonsterEmissiveBlink", param);
        return;
    }

    std::vector<Ref<Material>> materials;
    for (const auto& renderer : eventHandler->Object()->AllBelow<SkinnedMeshRenderer>())
        if (const auto material = renderer->OwnMaterial()) materials.push_back(material);
    if (!materials.empty()) GlideEmission(materials, *from, *to, *seconds);
}
