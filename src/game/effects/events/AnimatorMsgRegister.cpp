/*
 * Receives the messages of an animator's events and turns them into calls on game components.
 * DescribeMembers lists each message under its "Event_" name, which is how AnimatorMsgEvent finds
 * it. Most entries are instances of PassOn, which gets its component from Find and calls the
 * method there; Find keeps what it found in `targets` until Clear. The remaining messages have
 * methods here, which take their text apart themselves and report numbers that can't be read.
 */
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

// Describes messages that go on to the methods of their names.
#define PASS_ON(Target, ...) ENGINE_FOR_EACH(PASS_ONE_ON, Target, __VA_ARGS__)
// For example, NotifyDoJump of SchoolAICharacter becomes "Event_NotifyDoJump". The method is given
// twice: as the template argument that PassOn calls, and as a function argument from which
// PassesOn deduces the class and parameter types. It must return void and not be const to match.
// An inherited method yields the class that declares it, and that class is the one that needs a
// place in Targets.
#define PASS_ONE_ON(Target, method) d.Member("Event_" #method, PassesOn<&Target::method>(&Target::method));

template <class Reader>
void AnimatorMsgRegister::DescribeMembers(Reader& d) {
    PASS_ON(SchoolWeaponBase, AnimatorNotifyFiring, AnimatorNotifyFiringAtSkill)

    // Any unit
    PASS_ON(SchoolCharacterBase, NotifyHideLighting, NotifyShowLighting)
    PASS_ON(SchoolBaseController, CameraShake, NotifyPlayRelevantAnimator)

    // A girl
    PASS_ON(SchoolPlayerCharacter, NotifyPlayerAttackEnemyAtSkill, NotifyRemoveStateSkillEffect)
    PASS_ON(SchoolPlayerController, AnimPlayAudioChangeBullet, NotifyAnimtorCastTacticsSkill, NotifyAnimtorHitSelf,
            NotifyPlayWeaponFocusAnimator, AnimatorEventCastSpecialSkill, NotifyLockMove, NotifyFollowTarget,
            NotifyMoveSkillEnd, AnimEventSetRTPC)
    PASS_ON(EvadeController, StartMoveHandler, EndMoveHandler, EvadeStartHandler, CastEvadeSkill)

    // A monster
    PASS_ON(SchoolAICharacter, BeginBirthEff, NotifyDoJump, NotifyShowMesh, NotifyShowWeapon, NotifyHidenWeapon)
    PASS_ON(SchoolAIController, NotifyAttackEnemy, NotifyAttackEnemyAtSkill, NotifyEffectHideOrShow,
            NotifyEnemyHideOrShowWeapon, NotifyAttackEnemyEachFrameStart, NotifyGameModeFsmEvent)

    PASS_ON(VehicleMech, NotifyStartSprint, NotifyEndSprint, NotifyAnimatorCastSkill)
    PASS_ON(RoleCanYing, NotifyEnableCanYing, NotifyDisableCanYing)

    // A figure outside of fights
    PASS_ON(Game::AnimatedFigure, AttachItems, RemoveAttachs, HideAttachs, RemoveAllAttach, PickCoffeeCup,
            AttachItemPlayAnim, DropItem2Table, DartsInit, DartsThrow, DartsTake)

    MEMBERS(AnimatorMsgRegister, Clear, Event_NotifyHideLightingBySkillID, Event_NotifyChangeLightingWidthBySkillID,
            Event_NotifeActiveChildNode, Event_MonsterEmissiveBlink)

    // Event files name these, but nothing follows from them.
    for (const char* name : {"Event_StopCardAnimation", "Event_StartCharactorAnimation", "Event_StartSoapAnimation",
                             "Event_PlaySoapHitEffect", "Event_EnableNpc", "Event_OnFire", "Event_None"})
        d.Member(name, &AnimatorMsgRegister::Ignore);
}

#undef PASS_ONE_ON
#undef PASS_ON

AnimatorMsgRegister::AnimatorMsgRegister(AnimatorEventHandler& eHandler) : eventHandler(eHandler) {}

template <class T>
Ref<T> AnimatorMsgRegister::Find() {
    // Targets inherits one Nearest for each class, so the cast picks the slot by type. A class
    // that isn't listed there fails to compile.
    Ref<T>& known = static_cast<Nearest<T>&>(targets).component;
    // `known` refers to the slot itself, so the assignment is what remembers the component. A
    // failed search leaves it null, and the next message searches again.
    if (!known && eventHandler) known = eventHandler->Object()->Above<T>();
    return known;
}

template <auto method, class Target, class... A>
void AnimatorMsgRegister::PassOn(A... arguments) {
    // The arguments have the method's own parameter types, as A was deduced from it.
    if (const Ref<Target> target = Find<Target>()) ((*target).*method)(arguments...);
}

void AnimatorMsgRegister::ReportBadNumbers(std::string_view message, std::string_view argument) const {
    Game::Logger::Error("The animator event {0} of {1} needs numbers, not \"{2}\"", message, eventHandler, argument);
}

void AnimatorMsgRegister::Event_NotifyHideLightingBySkillID(const std::string& skillID) {
    // The text is read before the character is looked for, so a bad number is reported even where
    // there is no character.
    const auto id = Text::Try<int>(skillID);
    if (!id)
        ReportBadNumbers("NotifyHideLightingBySkillID", skillID);
    else if (const auto character = Find<SchoolCharacterBase>())
        character->NotifyHideLightingBySkillID(*id, /*force=*/true);
}

// Takes "skill;rate" or "skill;rate;last".
void AnimatorMsgRegister::Event_NotifyChangeLightingWidthBySkillID(const std::string& sParam) {
    const auto parts = Text::Pieces(sParam, ";");
    // Too few pieces end the message without a report, unlike pieces that aren't numbers.
    if (parts.size() < 2) return;

    const auto id = Text::Try<int>(parts[0]);
    const auto rate = Text::Try<float>(parts[1]);
    // `last` is an optional either way, so !last below means unreadable text, while a value of 0
    // passes. "1001;0.5" gives the skill 1001, the rate 0.5 and a `last` of 0.
    const auto last = parts.size() > 2 ? Text::Try<float>(parts[2]) : 0.0f;
    if (!id || !rate || !last)
        ReportBadNumbers("NotifyChangeLightingWidthBySkillID", sParam);
    else if (const auto character = Find<SchoolCharacterBase>())
        character->NotifyChangeLightingWidthBySkillID(*id, *rate, *last);
}

void AnimatorMsgRegister::Event_NotifeActiveChildNode(bool bShow) {
    // Acts on the handler's own object without a search through Find, and leaves the object itself
    // as it is.
    for (const auto& child : eventHandler->Object()->Children()) child->SetActive(bShow);
}

// Glides the glow of the materials, and holds off their own blinking meanwhile.
static void GlideEmission(const std::vector<Ref<Material>>& materials, float from, float to, float seconds) {
    // Has to be collected before setBlinking(0) clears the flag, so that only materials that were
    // blinking start again afterwards.
    std::vector<Ref<Material>> blinking;
    for (const auto& material : materials)
        if (material->GetInt("_EmissiveBlink") == 1) blinking.push_back(material);

    // Both lambdas hold copies of their lists, because the tween calls them after this function
    // has returned. A material may be gone by then, hence the checks.
    const auto setBlinking = [blinking](int value) {
        for (const auto& material : blinking)
            if (material) material->SetInt("_EmissiveBlink", value);
    };
    const auto setGlow = [materials](float scale) {
        for (const auto& material : materials)
            if (material) material->SetFloat("_EmissiveScale", scale);
    };

    setBlinking(0);
    // Blinking resumes only on completion, as it would otherwise compete with the glide for the
    // glow.
    Tween::Run(from, to, seconds, setGlow).OnComplete([setBlinking] { setBlinking(1); });
}

// Takes "from,to,seconds".
void AnimatorMsgRegister::Event_MonsterEmissiveBlink(const std::string& param) {
    const auto parts = Text::Pieces(param, ",");
    // A missing piece and an unreadable one both give nullopt, so one check covers them. "0,2,1.5"
    // glides from 0 to 2 in 1.5 seconds, and a fourth piece would be ignored.
    const auto numberAt = [&](std::size_t i) { return i < parts.size() ? Text::Try<float>(parts[i]) : std::nullopt; };
    const auto from = numberAt(0);
    const auto to = numberAt(1);
    const auto seconds = numberAt(2);
    if (!from || !to || !seconds) {
        ReportBadNumbers("MonsterEmissiveBlink", param);
        return;
    }

    // Gathered from all skinned meshes below the model, so that its parts glow together. Renderers
    // without a material are passed over.
    std::vector<Ref<Material>> materials;
    for (const auto& renderer : eventHandler->Object()->AllBelow<SkinnedMeshRenderer>())
        if (const auto material = renderer->OwnMaterial()) materials.push_back(material);
    if (!materials.empty()) GlideEmission(materials, *from, *to, *seconds);
}

REGISTER(AnimatorMsgRegister)
