// A girl's life, her frame, and the gates that all input passes.
#include "game/combat/girls/SchoolPlayerController.h"
#include "core/events/GameEvent.h"
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/CharacterMover.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/ChickenData.h"
#include "game/combat/girls/EvadeController.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/effects/shadows/FastShadowManager.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/MoveController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

using namespace Engine;
using namespace Game;
using Online::FightConfig;

// Lists members under the names by which they can be reached from outside C++, and by which Start
// and Stop find routines, so renaming one here also affects such callers.
template <class Reader>
void SchoolPlayerController::DescribeMembers(Reader& d) {
    using Girl = SchoolPlayerController;
    MEMBERS(Girl, cameraDarkenTime, AutoAttackAngle, AutoAttackRadiusDist, ForbiddenTacticalSkill, ForbiddenShot,
            ForbiddenReload, SkillSuperArmor, checkFallMode, FallBackPoint, character, callCanMoves, callCanRotate,
            callCanEvades)
    MEMBERS(Girl, SetMoveDirection, SetAttackStart, ChangeBullet, ResetState, GirlTransformers, AddSkillEnergy,
            ReduceSkillCD, AnimEventSetRTPC, GetRuneAttrDic, PlayHitEffect, OpenTransparency, ShowTombstone)
    d.Member("SetAttackEnd", &Girl::SetAttackEnd, Defaults(Vec3()));
    // The defaults are repeated because a pointer to a member function doesn't carry those of its
    // declaration; the two have to be kept alike.
    d.Member("CanControllerPlayer", &Girl::CanControllerPlayer, Defaults(false, false, false));
    d.Property("AutoAttackRadius", &Girl::AutoAttackRadius, &Girl::SetAutoAttackRadius);
    d.Property("IsSkill", &Girl::IsSkill);

    MEMBERS(Girl, chickenRecordData, ClickChangeWeapon, ClickCastSkill, ClickReplaceWeapon, IsPlayerEnterWeaponRange,
            GetWeaponIndexNow, GetIsUseDefaultWeapon, GetMainWeaponItemID, GetBulletNumber, GetBulletMaxNumber)

    // These are started, delayed and cancelled by name.
    MEMBERS(Girl, ConfigPrepareFire, RecoveryNormalState, GirlTransformersOver, NotifyGetOffAnimatorEnd)
}

REGISTER(SchoolPlayerController, SchoolPlayerController::ChickenRecordData)

namespace {
constexpr float IdleTargetPeriodSeconds = 0.2f;
constexpr float ShadowDelaySeconds = 1;

bool NobodyObjects(const SchoolPlayerController::Vetoes& vetoes) {
    // Without listeners nobody objects. A listener whose owner is gone counts as agreeing, and the
    // first that returns false ends the search, so later ones aren't asked.
    return std::ranges::all_of(vetoes.Listeners(), [](const auto& agrees) { return !agrees.Alive() || agrees(); });
}
} // namespace

void SchoolPlayerController::Created() {
    SchoolBaseController::Created();
    // The flag is static, so each girl created clears it for the whole squad.
    CheckedFall = false;
}

// The order matters: the components are looked up first because the calls below work through them,
// and `character` is used at once to build the mesh.
void SchoolPlayerController::InitMemberData(const Ref<TeamMember>& squadMember,
                                            const std::shared_ptr<PlayerFightingData>& data) {
    member = squadMember;
    fightingData = data;
    isDestroyDamageComInDisable = false;
    moveRotateToDirection = Object()->Rotation();

    character = Object()->Get<SchoolPlayerCharacter>();
    evadeController = Object()->GetOrAdd<EvadeController>();
    moveController = Object()->GetOrAdd<MoveController>();
    hpComponent = Object()->Below<HPComponent>();
    navObstacle = Object()->Get<NavigationObstacle>();
    characterController()->SetRecovers(false);

    character->InitMemberMesh();
    data->BindController(this);
    ChangeGirl(0);
    character->CallFirnd(0);
    // Follows the choice of girl because the radius may have to come from her weapon.
    UpdateAttackRadius(data);
    if (FightConfig::isEC()) InitChickenData();

    // Repeats every 0.2 s until Destroyed deletes it by this id.
    updateTargetTimer = Timer::Add(0, IdleTargetPeriodSeconds, {this, &SchoolPlayerController::TargetEffect});
    const auto addShadow = [this] {
        // She may have been switched off during the second of delay, and then gets no shadow here.
        if (Object()->IsActive()) FastShadowManager::AddShadowSimple(*this);
    };
    Timer::Add(ShadowDelaySeconds, {this, addShadow});
}

void SchoolPlayerController::DoInitGirlSkill(const std::shared_ptr<TeamFighting>& team,
                                             const std::shared_ptr<PlayerFightingData>& data) {
    if (const auto com = DamageCom()) com->InitGirlSkill(team.get(), data.get());
}

void SchoolPlayerController::Enabled() {
    GlobalEvent::AddLuaEvent(eEventName::OnNotifyGameEnd, {this, &SchoolPlayerController::NotifyGameEnd});
    // The girl at index 0 neither gains nor loses her shadow when she is switched on or off; the
    // delayed call in InitMemberData can give her one.
    if (Index() != 0) FastShadowManager::AddShadowSimple(*this);
    // Started anew each time she is switched on, as Disabled stops it by the same name.
    Start("ConfigPrepareFire");
}

void SchoolPlayerController::Disabled() {
    SchoolBaseController::Disabled();
    GlobalEvent::RemoveLuaEvent(eEventName::OnNotifyGameEnd, {this, &SchoolPlayerController::NotifyGameEnd});
    Stop("ConfigPrepareFire");
    if (Index() != 0) FastShadowManager::DeleteShadowSimple(*this);
}

void SchoolPlayerController::Destroyed() {
    // The id is set to 0 in the same step, so that it can't be used again after the timer is
    // deleted.
    Timer::Delete(std::exchange(updateTargetTimer, 0));
    if (member) Team()->OnGirlDestroyed(member);
    if (chickenItemData) ChickenOnDestroy();
    SchoolBaseController::Destroyed();
}

// The steps build on each other: the fall check may put her back before she moves, and the
// animation is updated after move and rotation so that it can show their result.
void SchoolPlayerController::Frame() {
    if (isEndGame || !member) return;

    SchoolBaseController::Frame();
    DoCheckFallOff();
    // Taken after the fall check but before UpdateMove, so it holds the place from which this
    // frame's move starts.
    member->lastPosition = Object()->Position();

    // The room no longer steers her.
    if (FightConfig::IsOnlineClient() && GameMode::IsEnd())
        if (const auto player = RoomPlayer()) SetMoveDirection(player->clientMoveDir);

    UpdateMove();
    UpdateRotation();
    UpdateAnimation();
    TryChangeBetweenFireTime();
    RunDeferredActions();
    // Comes after the animation update and the deferred actions, so it sees what they have changed
    // in this frame.
    if (isDieing) CheckDeathAnimation();
}

void SchoolPlayerController::PhysicsStep() {
    // The cool-downs advance in physics steps, apart from the drawn frames, and stand still once
    // the game has ended.
    if (!isEndGame && member) UpdateSkillCDs();
}

void SchoolPlayerController::RunDeferredActions() {
    if (IsSkill()) return;
    // The pool is emptied before the first action runs. An action that adds another one puts it
    // into the new pool for a later frame and doesn't disturb this loop. IsSkill is tested only
    // once, so the rest still run if one of them starts a skill.
    for (const auto& action : std::exchange(DealyPool, {})) action();
}

bool SchoolPlayerController::CanControllerPlayer(bool ignoreEvade, bool ignoreSkill, bool ignoreTacticalSkill) const {
    // No flag lifts these obstacles; the flags concern only skills and evades.
    if (isJump || isEndGame || bGetOnVehicle || bQTE || isHardControl() || IsDead() || !CurrentWeapon()) return false;
    if ((isSkill && !ignoreSkill) || (isTacticalSkill && !ignoreTacticalSkill)) return false;
    // `ignoreEvade` also leaves out dashes: with it a dashing girl passes, without it either an
    // evade or a dash is enough to refuse.
    return ignoreEvade || (!GetIsInEvadeState() && !IsDashing());
}

// Skills are left out of account because they lock her feet through isCanMove instead, so one that
// leaves it true lets her walk while it plays. An evade or a dash still stops her.
bool SchoolPlayerController::IsCanMove() const {
    return NobodyObjects(callCanMoves) && isCanMove && isGJCanMove &&
           CanControllerPlayer(/*ignoreEvade=*/false, /*ignoreSkill=*/true, /*ignoreTacticalSkill=*/true);
}

// Has a lock and vetoes of its own and ignores isGJCanMove, so a girl who may not walk can still
// be allowed to turn.
bool SchoolPlayerController::IsCanRotate() const {
    return NobodyObjects(callCanRotate) && isCanRotate &&
           CanControllerPlayer(/*ignoreEvade=*/false, /*ignoreSkill=*/true, /*ignoreTacticalSkill=*/true);
}

// Asks the listeners alone; control states, skills and death are not looked at here.
bool SchoolPlayerController::IsCanEvade() const { return NobodyObjects(callCanEvades); }

std::shared_ptr<TeamFighting> SchoolPlayerController::Team() const { return member ? member->teamFighting : nullptr; }

std::shared_ptr<Online::RoomPlayer> SchoolPlayerController::RoomPlayer() const {
    const auto team = Team();
    // The squad holds its room player weakly, so the result is null once that player is gone, as
    // it is without a squad.
    return team ? team->roomPlayer.lock() : nullptr;
}

bool SchoolPlayerController::InLocalTeam() const {
    const auto team = Team();
    return !team || team->IsLocalTeam();
}

Ref<Animator> SchoolPlayerController::animator() const { return character ? character->animator() : nullptr; }

Ref<Animator> SchoolPlayerController::hairAinmator() const { return character ? character->HairAnimator() : nullptr; }

std::map<std::string, float> SchoolPlayerController::GetRuneAttrDic() const {
    const auto& com = DamageCom();
    // Before she has a combat component the map is empty, not filled with zeros, so a reader has
    // to expect missing names.
    if (!com) return {};

    return {{"CritRate", static_cast<float>(com->runeCritRate)},
            {"CritDamageRate", com->runeCritDamageRate},
            {"HitRate", com->runeHitRate},
            {"RestrainRate", com->runeRestrainRate},
            {"ResistRate", com->runeResistRate},
            {"DodgeRate", static_cast<float>(com->runeDodgeRate)}};
}
