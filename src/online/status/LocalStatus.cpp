/*
 * Turns one player's input into records that are either versioned for the other side or carried
 * out on the spot. An Update method stores the input and, depending on whether the fight is online
 * and in some cases whether the level still runs, marks a change or calls Exec, which applies the
 * stored value to the player. LocalStatus creates the records and holds its player weakly; the
 * records reach him through LocalRecord::Player.
 */
#include "online/status/LocalStatus.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "fight/level/Fight.h"
#include "fight/level/GameMode.h"
#include "fight/squad/TeamFighting.h"
#include "online/FightConfig.h"
#include "online/room/RoomPlayer.h"
#include "online/status/PlayerStatus.h"
#include "ui/fight/UI_FightProxy.h"
#include "utils/Utils.h"

namespace Online {
using namespace Engine;
using Game::IsNonZero;
using MoveSyncType = RoomPlayer::MoveSyncType;

REGISTER(LocalStatus)

namespace {
// Once the level has ended, the server no longer carries input out.
bool IsServerInCharge() { return FightConfig::IsOnline() && !Game::GameMode::IsEnd(); }
} // namespace

LocalStatus::LocalStatus(std::weak_ptr<RoomPlayer> owner)
    : StatusEntity(LocalStatusType::Max), player(std::move(owner)) {
    CreateRecords<LocalStatusMoveDir, LocalStatusAttackDir, LocalStatusAutoController, LocalStatusAutoSkill,
                  LocalStatusStillAutoAttackAim, LocalStatusBaseInfo, LocalStatusCastSkill, LocalStatusLookOther,
                  LocalStatusSkipCG, LocalStatusMovePos, LocalStatusSendEmotion>();
}

std::uint16_t LocalStatus::GetOwnerIndex() const {
    // Once the player has been destroyed the lock fails and the index is 0.
    const auto owner = player.lock();
    return owner ? owner->index : 0;
}

RoomPlayer& LocalRecord::Player() const {
    // The cast is unchecked, so a LocalRecord must belong to a LocalStatus. The shared pointer
    // ends with this call, so the returned reference is good only while something else keeps the
    // player alive.
    const auto player = static_cast<LocalStatus&>(Owner()).player.lock();
    if (!player) throw Error("the player of this input has left the room");
    return *player;
}

void LocalStatusMoveDir::Update(Vec3 value) {
    const MoveSyncType syncType = Player().moveSyncType;
    // In a running online fight with MoveDir the direction is only recorded and the squad is not
    // steered from here. In all other cases it takes effect at once.
    if (IsServerInCharge() && syncType == MoveSyncType::MoveDir) {
        Change(dir, value);
        return;
    }

    dir = value;
    Exec();
    if (syncType == MoveSyncType::MovePos) UpdateVersion(); // the server's steering by position reads it
}

void LocalStatusMoveDir::Exec() {
    RoomPlayer& player = Player();
    player.team->SetMoveDirection(dir);
    player.team->outControMove = IsNonZero(dir);
    player.serverMoveDir = dir;
}

void LocalStatusAttackDir::Update(Vec3 direction, bool attacking) {
    // An unchanged input is dropped only while the server is in charge; otherwise Exec runs on
    // every call. A change of isAttacking gets through even when the direction is the same.
    if (IsServerInCharge() && Near(dir, direction) && isAttacking == attacking) return;

    dir = direction;
    isAttacking = attacking;
    if (IsServerInCharge())
        UpdateVersion();
    else
        Exec();
}

void LocalStatusAttackDir::Exec() {
    const auto team = Player().team;
    if (isAttacking)
        team->SetAttackStart(dir);
    else
        team->SetAttackEnd({});
    team->outControFire = isAttacking;
}

void LocalStatusAttackDir::Reset() {
    dir = {};
    isAttacking = false;
}

void LocalStatusAutoController::Update(bool value) {
    isAuto = value;
    // Tests IsOnline alone, so unlike an attack the switch is still versioned after the level has
    // ended.
    if (FightConfig::IsOnline())
        UpdateVersion();
    else
        Exec();
}

// Does not call Exec, so the team's own mode is not switched here. A team fight refuses the call
// before isAuto is touched.
void LocalStatusAutoController::ForceUpdate(bool value) {
    if (FightConfig::isTeamFight()) {
        Game::Logger::Error("ignore LocalStatusAutoController ForceUpdate");
        return;
    }
    isAuto = value;
    UpdateVersion();
}

void LocalStatusAutoController::Exec() {
    Player().team->SetAutoController(isAuto);
    // The server publishes the mode through the player's PlayerStatus; elsewhere the fight UI is
    // told directly.
    if (FightConfig::IsServer())
        Player().playerStatus->PlayerAutoController().Update(isAuto);
    else
        Game::UI_FightProxy::UpdateAutoFight(isAuto);
}

void LocalStatusAutoSkill::Update(std::uint32_t value) {
    Change(skill, value);
    // Offline, Exec runs on every call, even when the value is the same as before.
    if (!FightConfig::IsOnline()) Exec();
}

void LocalStatusAutoSkill::Exec() { Player().SetAutoSkill(skill); }

void LocalStatusStillAutoAttackAim::Update(bool value) {
    Change(isAuto, value);
    if (!FightConfig::IsOnline()) Exec();
}

void LocalStatusStillAutoAttackAim::Exec() { Player().playerStatus->PlayerStillAutoAttackAim().Update(isAuto); }

void LocalStatusBaseInfo::Reset() {
    GraphicsSetting = -1;
    BattleGroupId = 0;
    SystemHardware.clear();
}

void LocalStatusSkipCG::Update(int state) {
    stateIdx = state;
    playerIdx = static_cast<std::uint8_t>(Game::Fight::Ins->LocalPlayerIndex);
    UpdateVersion();
}

void LocalStatusMovePos::Update(Vec3 value) {
    // Offline or after the end the position is not even stored.
    if (IsServerInCharge()) Change(pos, value);
}

void LocalStatusMovePos::Exec() {
    // Compared with a squared length, so the radius is about 0.316. A gap of 0.3 gives 0.09 and is
    // ignored; a gap of 0.4 gives 0.16 and is steered away.
    constexpr float SquaredDeadZone = 0.1f;
    constexpr float CatchUpSpeed = 1.1f;

    RoomPlayer& player = Player();
    Game::TeamFighting& team = *player.team;
    if (player.moveSyncType != MoveSyncType::MovePos || !team.center) return;

    Vec3 steering = pos - team.CenterPosition();
    // Beyond this distance the method leaves speed, direction and outControMove as they were.
    if (steering.SquaredLength() > Game::Utils::sqrLocalPlayerDebugMoveDistance) return;
    if (steering.SquaredLength() < SquaredDeadZone) steering = {};

    // Client input counts as fresh if it is not zero and at most one step old. Its unit vector is
    // then added to the correction and the squad moves at 1.1 instead of 1.
    const bool isFresh = IsNonZero(ClientDir) && Time::Real() - time <= Time::StepLength();
    team.SetServerSpeed(isFresh ? CatchUpSpeed : 1);
    if (isFresh) steering += ClientDir.Normalized();

    HasClientInPut = IsNonZero(player.localStatus->LocalMoveDir().dir);
    if (!HasClientInPut) steering = {};
    team.outControMove = IsNonZero(steering);
    // Without client input steering is zero by now. With auto control off that zero is passed on
    // and clears the direction; with it on the call is skipped, so the direction already set
    // stands.
    if (HasClientInPut || !player.localStatus->LocalAutoController().isAuto) team.SetMoveDirection(steering);
    player.serverMoveDir = steering;
}

void LocalStatusSendEmotion::Update(int value) {
    data = static_cast<std::int16_t>(value);
    UpdateVersion();
}
} // namespace Online
