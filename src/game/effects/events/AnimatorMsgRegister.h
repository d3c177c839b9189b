#pragma once
#include "engine/scene/Component.h"
#include <string>

class AnimatorEventHandler;
class EvadeController;
class RoleCanYing;
class SchoolAICharacter;
class SchoolAIController;
class SchoolBaseController;
class SchoolCharacterBase;
class SchoolPlayerCharacter;
class SchoolPlayerController;
class SchoolWeaponBase;
class VehicleMech;

namespace Game {
class AnimatedFigure;
}

// Receives the message events of one AnimatorEventHandler. Each goes on to the method of its name on the nearest
// component of the right class, at the model or above it; without such a component it does nothing.
class AnimatorMsgRegister {
  public:
    explicit AnimatorMsgRegister(AnimatorEventHandler& eHandler);

    // Forgets the components that it has found.
    void Clear() { targets = {}; }

    // The weapon
    void Event_AnimatorNotifyFiring(int type);
    void Event_AnimatorNotifyFiringAtSkill(int skillId);

    // Any unit
    void Event_NotifyHideLighting();
    void Event_NotifyShowLighting(const std::string& skillID);
    void Event_NotifyHideLightingBySkillID(const std::string& skillID);
    void Event_NotifyChangeLightingWidthBySkillID(const std::string& sParam);
    void Event_CameraShake(int shakeId);
    void Event_NotifyPlayRelevantAnimator(const std::string& args);

    // A girl
    void Event_NotifyPlayerAttackEnemyAtSkill(int skillID, int parentSkillID);
    void Event_NotifyRemoveStateSkillEffect(const std::string& args);
    void Event_AnimPlayAudioChangeBullet();
    void Event_NotifyAnimtorCastTacticsSkill(const std::string& position);
    void Event_NotifyAnimtorHitSelf(bool bHit);
    void Event_NotifyPlayWeaponFocusAnimator();
    void Event_AnimatorEventCastSpecialSkill();
    void Event_NotifyLockMove(const std::string& sParam);
    void Event_NotifyFollowTarget(const std::string& sParam);
    void Event_NotifyMoveSkillEnd();
    void Event_AnimEventSetRTPC(const std::string& text);

    // Her dodge
    void Event_StartMoveHandler(const std::string& speedStr);
    void Event_EndMoveHandler();
    void Event_EvadeStartHandler();
    void Event_CastEvadeSkill(const std::string& skillIdStr);

    // A monster
    void Event_BeginBirthEff(int id);
    void Event_NotifyDoJump();
    void Event_NotifyShowMesh(bool bShow);
    void Event_NotifyShowWeapon(const std::string& weaponSocketName);
    void Event_NotifyHidenWeapon(const std::string& weaponSocketName);
    void Event_NotifyAttackEnemy(const std::string& szParam);
    void Event_NotifyAttackEnemyAtSkill(const std::string& szParams);
    void Event_NotifyEffectHideOrShow(const std::string& szParams);
    void Event_NotifyEnemyHideOrShowWeapon(const std::string& szParams);
    void Event_NotifyAttackEnemyEachFrameStart(const std::string& attackName);
    void Event_NotifyGameModeFsmEvent(const std::string& EventName);

    // A mech
    void Event_NotifyStartSprint();
    void Event_NotifyEndSprint();
    void Event_NotifyAnimatorCastSkill(const std::string& skillId);

    // A trail of afterimages
    void Event_NotifyEnableCanYing();
    void Event_NotifyDisableCanYing();

    // A figure outside of fights
    void Event_AttachItems(const std::string& data);
    void Event_RemoveAttachs(const std::string& data);
    void Event_HideAttachs(const std::string& data);
    void Event_RemoveAllAttach();
    void Event_PickCoffeeCup(const std::string& data);
    void Event_AttachItemPlayAnim(const std::string& data);
    void Event_DropItem2Table(const std::string& sname);
    void Event_DartsInit(const std::string& data);
    void Event_DartsThrow();
    void Event_DartsTake();

    // The model itself
    void Event_NotifeActiveChildNode(bool bShow);
    void Event_MonsterEmissiveBlink(const std::string& param);

    DESCRIBE_CLASS(AnimatorMsgRegister, ()) {
        using Self = AnimatorMsgRegister;
        MEMBERS(Self, Clear, Event_AnimatorNotifyFiring, Event_AnimatorNotifyFiringAtSkill, Event_NotifyHideLighting,
                Event_NotifyShowLighting, Event_NotifyHideLightingBySkillID, Event_NotifyChangeLightingWidthBySkillID,
                Event_CameraShake, Event_NotifyPlayRelevantAnimator, Event_NotifyPlayerAttackEnemyAtSkill,
                Event_NotifyRemoveStateSkillEffect, Event_AnimPlayAudioChangeBullet,
                Event_NotifyAnimtorCastTacticsSkill, Event_NotifyAnimtorHitSelf, Event_NotifyPlayWeaponFocusAnimator,
                Event_AnimatorEventCastSpecialSkill, Event_NotifyLockMove, Event_NotifyFollowTarget,
                Event_NotifyMoveSkillEnd, Event_AnimEventSetRTPC, Event_StartMoveHandler, Event_EndMoveHandler,
                Event_EvadeStartHandler, Event_CastEvadeSkill, Event_BeginBirthEff, Event_NotifyDoJump)
        MEMBERS(Self, Event_NotifyShowMesh, Event_NotifyShowWeapon, Event_NotifyHidenWeapon, Event_NotifyAttackEnemy,
                Event_NotifyAttackEnemyAtSkill, Event_NotifyEffectHideOrShow, Event_NotifyEnemyHideOrShowWeapon,
                Event_NotifyAttackEnemyEachFrameStart, Event_NotifyGameModeFsmEvent, Event_NotifyStartSprint,
                Event_NotifyEndSprint, Event_NotifyAnimatorCastSkill, Event_NotifyEnableCanYing,
                Event_NotifyDisableCanYing, Event_AttachItems, Event_RemoveAttachs, Event_HideAttachs,
                Event_RemoveAllAttach, Event_PickCoffeeCup, Event_AttachItemPlayAnim, Event_DropItem2Table,
                Event_DartsInit, Event_DartsThrow, Event_DartsTake, Event_NotifeActiveChildNode,
                Event_MonsterEmissiveBlink)

        // Event files name these, but nothing follows from them.
        for (const char* name : {"Event_StopCardAnimation", "Event_StartCharactorAnimation", "Event_StartSoapAnimation",
                                 "Event_PlaySoapHitEffect", "Event_EnableNpc", "Event_OnFire", "Event_None"})
            d.Member(name, &Self::Ignore);
    }

  private:
    struct Targets {
        Engine::Ref<SchoolWeaponBase> weaponBase;
        Engine::Ref<SchoolCharacterBase> baseCharacter;
        Engine::Ref<SchoolBaseController> baseController;
        Engine::Ref<SchoolPlayerCharacter> playerCharacter;
        Engine::Ref<SchoolPlayerController> playerController;
        Engine::Ref<EvadeController> evadeController;
        Engine::Ref<SchoolAICharacter> aiCharacter;
        Engine::Ref<SchoolAIController> aiController;
        Engine::Ref<VehicleMech> vehMech;
        Engine::Ref<RoleCanYing> roleCaiYing;
        Engine::Ref<Game::AnimatedFigure> figure;
    };

    // Searches for a target unless it is known and alive. Returns whether there is one.
    template <class T>
    bool Find(Engine::Ref<T>& target) const;
    void ReportBadNumbers(std::string_view message, std::string_view argument) const;

    void Ignore() {}

    Engine::Ref<AnimatorEventHandler> eventHandler;
    Targets targets;
};
