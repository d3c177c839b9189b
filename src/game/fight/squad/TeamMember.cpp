#include "game/fight/squad/TeamMember.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/audio/SoundManager.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/settings/GSetting.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamFormation.h"
#include "game/online/FightConfig.h"
#include "game/online/bots/IFightBot.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/SchoolTriggerECGrass.h"
#include "game/online/units/DamageStatus.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;

namespace {
constexpr float WeakestPush = 0.12f; // that makes her walk
constexpr float TargetPullPerMetre = 0.6f;
constexpr float SameSpotOffset = 0.1f; // for each place in the squad

// Metres in a frame below which she counts as blocked, and as standing.
constexpr float BlockedStep = 0.01f;
constexpr float StandingStep = 0.001f;
constexpr float SettleSeconds = 0.2f;

// She is stuck if she is pushed this hard without having run for this long. She blinks to the others when that has
// lasted, and they are away.
constexpr float StuckPush = 0.5f;
constexpr float StuckRunSeconds = 0.5f;
constexpr float BlinkAfterSeconds = 1;
constexpr float BlinkBeyondMetres = 1.8f;

constexpr float MaxShutGateSeconds = 3;

Online::DamageStatus& RecordsOf(const SchoolPlayerController& girl) { return *girl.DamageCom()->damageStatus; }

bool IsHiddenFromLocalLeader(const Ref<SchoolPlayerController>& girl) {
    const auto local = TeamFighting::GetLocalTeam();
    return local && local->leader && !girl->InLocalTeam() && !local->leader->playerController->CanSee(girl);
}
} // namespace

template <class Reader>
void TeamMember::DescribeMembers(Reader& d) {
    d.Member("playerController", &TeamMember::playerController, ReadOnly); // Init has prepared it for the squad
    MEMBERS(TeamMember, teamFighting, data, autoController, underfooting, isAssisting, LeftAssistTimeRate, bAutoSkill,
            JumpHide, curTarget, isFire, isMove, ActualShield, BeRescuedTimes, IsInRevive)
    MEMBERS(TeamMember, IsLeader, IsPet, CanControllerPlayer, GetIdInTeam, GetSpeed, MoveTo, SetAutoController, Revive)
    d.Property("NeedRescueTime", &TeamMember::NeedRescueTime);
}

REGISTER(TeamMember)
SCRIPT_LIMITS(TeamMember).MadeByGame().NotNull({"teamFighting", "data"});

Ref<TeamMember> TeamMember::Init(const std::shared_ptr<TeamFighting>& fighting,
                                 const std::shared_ptr<PlayerFightingData>& fightData,
                                 const Ref<SceneObject>& footing) {
    teamFighting = fighting;
    data = fightData;
    data->SetSkillTeamInfo(fighting);
    ActualShield = data->baseShield;

    playerController = Object()->Get<SchoolPlayerController>();
    if (!playerController) throw Error("the prefab Player/Player has no SchoolPlayerController");
    autoController = Object()->GetOrAdd<AutoController>();
    playerController->InitMemberData(this, data);
    if (const auto& unit = playerController->DamageCom()) unit->roomPlayer = fighting->roomPlayer;
    if (FightConfig::IsServer()) ECBotControl = IFightBot::AddTo(*Object());
    // In a battle royale, a human's bot rests until she goes offline.
    if (ECBotControl && FightConfig::isEC()) ECBotControl->SetEnabled(fighting->roomPlayer.lock()->isRobot);
    if (ECBotControl) ECBotControl->SetMember(this);

    if (const auto nav = Object()->Child("nav")) playerController->navAgent = nav->Get<NavigationAgent>();
    if (playerController->navAgent) playerController->navAgent->SetEnabled(data->ForceAutoFight);

    lastPosition = Position();
    ParaVectorStrength = 1;
    isChangedVector = false;
    FirstMove = false;
    if (footing) underfooting = footing;
    return this;
}

void TeamMember::Destroyed() {
    if (teamFighting) teamFighting->OnGirlDestroyed(this);
}

bool TeamMember::IsAlive() const { return playerController && playerController->IsAlive(); }

bool TeamMember::IsDead() const { return !IsAlive(); }

bool TeamMember::IsOnField() const { return IsAlive() && !playerController->IsHide; }

bool TeamMember::FollowsSquad() const { return IsAlive() && !data->DisableTeamAttr(); }

bool TeamMember::IsInFormation() const { return IsOnField() && !data->DisableTeamAttr(); }

bool TeamMember::IsLeader() const { return teamFighting->leader == this; }

bool TeamMember::IsPet() const { return data->IsPet; }

bool TeamMember::CanControllerPlayer() const {
    return playerController->CanControllerPlayer(/*ignoreEvade=*/true) &&
           !playerController->HasSpecialState(emSpecialState::Lock);
}

int TeamMember::GetIdInTeam() const {
    for (int i = 0; i < teamFighting->memberCount(); ++i)
        if (teamFighting->members[i] == this) return i;
    return 0;
}

bool TeamMember::IsSurvivorIndexMax() const {
    int highest = teamFighting->leader ? teamFighting->leader->data->Index : 0;
    for (const auto& girl : teamFighting->members) {
        if (girl->IsOnField() && !girl->data->IsAssist && !girl->IsPet() && girl->CanControllerPlayer())
            highest = std::max(highest, girl->data->Index);
    }
    return highest == data->Index;
}

void TeamMember::SetAutoController(bool value) {
    if (data->DisableTeamAttr()) return;

    if (value) {
        keepFormation = false;
    } else {
        SetMoveDirection({});
        SetAttackEnd({});
    }
    if (playerController->navAgent) playerController->navAgent->SetEnabled(value);
}

void TeamMember::ReflashAutoSkill(std::uint32_t mask) { bAutoSkill = mask >> (data->Index & 31) & 1; }

void TeamMember::RefreshUnderfooting() {
    if (underfooting && !FightConfig::isEC()) underfooting->SetActive(IsAlive());
}

void TeamMember::SetTank(TeamFighting& team) {
    if (!team.ChangeFormation) return;

    Ref<TeamMember> tank;
    for (const auto& girl : team.members) {
        girl->IsTank = false;
        if (!girl->IsOnField()) continue;
        if (!tank || girl->playerController->CurrHitPoint() > tank->playerController->CurrHitPoint()) tank = girl;
    }
    if (tank) tank->IsTank = true;
}

Vec3 TeamMember::Position() const { return Object()->Position(); }

float TeamMember::GetDistance(std::optional<Vec3> dest, bool isIgnoreY) const {
    Vec3 offset = (dest ? *dest : teamFighting->CenterPosition()) - Position();
    if (isIgnoreY) offset.y = 0;
    return offset.Length();
}

Vec3 TeamMember::GetMoveDir(Vec3 dest) const {
    const Vec3 offset = dest - Position();
    return Vec3{offset.x, 0, offset.z}.Normalized();
}

float TeamMember::GetSpeed() const { return playerController->MoveSpeed(); }

void TeamMember::MoveTo(Vec3 target) { Object()->SetPosition(target); }

void TeamMember::SetMoveDirection(Vec3 tmpDirection) {
    keepFormation = false;
    moveDir = tmpDirection;
    if (isMove != IsNonZero(tmpDirection)) continueStopTime = 0;
    isMove = IsNonZero(tmpDirection);
}

void TeamMember::UpdateTeamMemberVector() {
    addMoveDir = {};
    vectorStrength = 0;
    minVectorStrength = minMemberDistance = std::numeric_limits<float>::max();
    maxVectorStrength = maxMemberDistance = std::numeric_limits<float>::lowest();

    const TeamFighting& team = *teamFighting;
    const bool findsTheWay = team.bAutoController && !team.outControMove && !GameMode::IsEnd() && IsLeader();
    if (team.Merge || data->DisableTeamAttr() || findsTheWay) return;

    for (int i = 0; i < team.memberCount(); ++i) {
        const TeamMember& other = *team.members[i];
        if (&other == this || !other.IsInFormation() || other.keepFormation || !other.CanControllerPlayer()) continue;
        if (!other.playerController->HasSpecialState(emSpecialState::Slow)) KeepDistanceFrom(other, i);
    }
}

// Pushes her away from a girl who is too near, and pulls her towards one who is too far.
void TeamMember::KeepDistanceFrom(const TeamMember& other, int otherIndex) {
    Vec3 away = Position() - other.Position();
    if (away.Length() < SmallestFloat) away = {0, 0, static_cast<float>(otherIndex) * SameSpotOffset};

    const float distance = away.Length();
    const float spacing = standardVectorStrength * ParaVectorStrength;
    const float error = std::abs(spacing - distance) / spacing;
    addMoveDir += away.Normalized() * (1 - distance / spacing);

    vectorStrength += error;
    minVectorStrength = std::min(minVectorStrength, error);
    maxVectorStrength = std::max(maxVectorStrength, error);
    minMemberDistance = std::min(minMemberDistance, distance);
    maxMemberDistance = std::max(maxMemberDistance, distance);
}

void TeamMember::CheckMoveToTarget(const Ref<SchoolBaseController>& target) {
    if (playerController->lastFindTargetTrans || !target || !isFire || playerController->isChangeBullet) return;

    const Vec3 toTarget = target->Object()->Position() - Position();
    const float outOfReach = toTarget.Length() - playerController->AutoAttackRadius();
    if (outOfReach > 0) addMoveDir += toTarget.Normalized() * outOfReach * TargetPullPerMetre;
}

void TeamMember::AutoMove(float deltaTime) {
    const bool isFree = CanControllerPlayer();
    outControllerTime = isFree ? 0 : outControllerTime + deltaTime;
    if (TryUnstick()) return;

    const float moved = Distance(std::exchange(lastPosition, Position()), Position());
    const bool isBlocked = moved < BlockedStep;
    const bool isMeantToMove = (isMove || (keepFormation && !isInRank)) && !playerController->IsSkill();
    continueStopTime = isBlocked && isFree && isMeantToMove ? continueStopTime + deltaTime : 0;
    runTime = isBlocked ? 0 : runTime + deltaTime;

    const bool isStanding = isFree && !isMove && !isFire && !keepFormation && moved < StandingStep;
    stopTime = isStanding ? stopTime + deltaTime : 0;
    if (stopTime >= SettleSeconds) {
        DoMove({}, /*force=*/true);
        return;
    }

    const bool sideSteps = teamFighting->ChangeFormation && isFire;
    DoMove(sideSteps ? TeamFormation::LeaderIsTank(*this, moveDir) : moveDir, /*force=*/false);
}

bool TeamMember::TryUnstick() {
    const bool isLeftBehind = maxMemberDistance > BlinkBeyondMetres || data->IsAssist;
    if (!IsLockState() || continueStopTime <= BlinkAfterSeconds || !isLeftBehind || playerController->IsSkill())
        return false;
    if (!MoveToCenterPositionImmediate(/*showEffect=*/true)) return false;

    DoMove({}, /*force=*/true);
    continueStopTime = 0;
    return true;
}

void TeamMember::DoMove(Vec3 tmpDirection, bool force) {
    if (teamFighting->IsCastMovingSkill) return;

    Vec3 push = force ? tmpDirection : tmpDirection + addMoveDir;
    push.y = 0;
    const float strength = push.Length();
    const Vec3 direction = strength <= WeakestPush ? Vec3() : push.Normalized();
    playerController->teamAdditionSpeed = strength < SmallestFloat ? 1 : std::min(pursueSpeedRate, strength);
    playerController->SetMoveDirection(direction);

    if (!FightConfig::IsServer()) return;
    const auto player = teamFighting->roomPlayer.lock();
    if (player && player->moveSyncType == Online::RoomPlayer::MoveSyncType::MoveDir)
        RecordsOf(*playerController).GetStatusMoveDir().Update(direction);
}

bool TeamMember::IsLockState() const {
    if ((moveDir + addMoveDir).Length() <= StuckPush) return false;
    return (runTime < StuckRunSeconds && outControllerTime == 0) || (keepFormation && !isInRank);
}

bool TeamMember::MoveToCenterPositionImmediate(bool showEffect) {
    const auto found = std::ranges::find_if(teamFighting->members, [this](const Ref<TeamMember>& girl) {
        return girl != this && girl->IsOnField() && !girl->IsLockState() && girl->data->IsTeamMember;
    });
    if (found == teamFighting->members.end()) return false;

    TeamMember& free = **found;
    const Vec3 spot = free.Position();
    if (showEffect) {
        playerController->ShowShortEff(Def::GetPath(Def::zszb_107_blink_1), Position(), /*scale=*/1);
        playerController->ShowShortEff(Def::GetPath(Def::zszb_107_blink_2), spot, /*scale=*/1);
        SoundManager::PostEvent("Play_Sound_Battle_Character_Girl00_Mov_Run", spot);
    }
    MoveTo(spot);
    GameMode::DoTriggerEvent(*this, free);
    return true;
}

void TeamMember::SetReturnToRank(bool value) {
    isInRank = value;
    playerController->returnToRank = value;
}

void TeamMember::SetMoveFirst(bool value) {
    if (value)
        for (const auto& girl : teamFighting->members) girl->movesFirst = false;
    movesFirst = value;
}

void TeamMember::SetAttackStart(Vec3 tmpDirection) {
    if (teamFighting->PrepareReload) teamFighting->ChangeBullet(-1, -1);
    playerController->SetAttackStart(playerController->isChangeBullet ? Vec3() : tmpDirection);
    teamFighting->isFiring = true;
    isFire = true;
}

void TeamMember::SetAttackEnd(Vec3 tmpDirection) {
    playerController->SetAttackEnd(tmpDirection);
    teamFighting->isFiring = false;
    isFire = false;
    if (FightConfig::IsServer()) RecordsOf(*playerController).GetAttackDir().Update(std::nullopt);
}

void TeamMember::UpdateAttack() {
    if (!FightConfig::IsOnlineClient()) return;
    if (GameMode::IsEnd()) {
        SetAttackEnd({});
        playerController->StopFiring();
        return;
    }

    const Online::DamageStatusAttackDir& attack = RecordsOf(*playerController).GetAttackDir();
    if (attack.isAttack)
        SetAttackStart(attack.dir.value_or(Vec3()));
    else
        SetAttackEnd({});

    // A girl in grass is seen while she attacks.
    const bool hasChanged = std::exchange(wasAttacking, attack.isAttack) != attack.isAttack;
    if (hasChanged && playerController->IsInGrass && (attack.isAttack || IsHiddenFromLocalLeader(playerController)))
        Online::SchoolTriggerECGrass::ChangePlayerRender(*playerController, attack.isAttack);
}

void TeamMember::SetMainSyncVersion(int value) { castVersion = std::max(value, 0); }

int TeamMember::move_syncVersion() const { return teamFighting->move_syncVersion; }

void TeamMember::SetMoveSyncVersion(int value) {
    teamFighting->move_syncVersion = std::max(teamFighting->move_syncVersion, value);
}

void TeamMember::RepairSkill() {
    if (lockSyncTime > MaxShutGateSeconds) {
        main_sync = true;
        lockSyncTime = 0;
    }
    if (!main_sync) lockSyncTime += Time::Delta();
}
} // namespace Game
