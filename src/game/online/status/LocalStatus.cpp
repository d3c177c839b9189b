/*
 * Carries a player's input from the client to the room server and puts it into effect there. An
 * Update stores the value and either marks it with a new version for sending or, when no server
 * will carry it out, applies it on the spot through Exec. On the server, Read decodes the value,
 * limits it where needed and passes it to the team or to the player's status records. The records
 * are not independent: steering by position also reads the direction and the autopilot flag.
 */
#include "game/online/status/LocalStatus.h"
#include "core/LogAlways.h"
#include "engine/Error.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/units/UnitMath.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/SyncMatinee.h"
#include "game/online/link/MemStream.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "game/utils/Utils.h"

namespace Online {
using namespace Engine;
using Game::IsNonZero;
using MoveSyncType = RoomPlayer::MoveSyncType;

REGISTER(LocalStatus)

namespace {
constexpr int MaxGraphicsSetting = 15;
constexpr std::size_t MaxDeviceNameBytes = 64;
constexpr std::size_t MaxSkipVotes = 64;
constexpr int MaxEmotionId = 255;

// The controls give level unit vectors, and a longer one would make a girl faster. Returns zero for not-a-number.
Vec3 ReadDirection(MemReader& reader) {
    const Vec3 direction = OnGround(reader.ReadVec3());
    // This must come before the comparison below: not-a-number is never greater than 1 and would
    // pass as a valid direction.
    if (!std::isfinite(direction.Length())) return {};
    // A vector of length 5 such as (3, 0, 4) becomes (0.6, 0, 0.8), while (0.5, 0, 0) stays as it
    // is.
    return direction.Length() > 1 ? direction.Normalized() : direction;
}

// The name goes into the lines of the result log, so only plain characters stay.
std::string ReadDeviceName(MemReader& reader) {
    constexpr std::string_view Punctuation = " -.()+/";

    // The cut is by bytes and may split a longer character, but the loop below works on single
    // bytes and copes with the pieces.
    std::string name = reader.ReadString().substr(0, MaxDeviceNameBytes);
    for (char& c : name)
        if (!std::isalnum(static_cast<unsigned char>(c)) && Punctuation.find(c) == Punctuation.npos) c = '_';
    return name;
}

// Once the level has ended, the server no longer carries input out.
bool IsServerInCharge() { return FightConfig::IsOnline() && !Game::GameMode::IsEnd(); }
} // namespace

// The player is held weakly, so these records do not keep it alive. Once it is gone GetOwnerIndex
// gives 0 and LocalRecord::Player throws.
LocalStatus::LocalStatus(std::weak_ptr<RoomPlayer> owner)
    : StatusEntity(LocalStatusType::Max), player(std::move(owner)) {
    CreateRecords<LocalStatusMoveDir, LocalStatusAttackDir, LocalStatusAutoController, LocalStatusAutoSkill,
                  LocalStatusStillAutoAttackAim, LocalStatusBaseInfo, LocalStatusCastSkill, LocalStatusLookOther,
                  LocalStatusSkipCG, LocalStatusMovePos, LocalStatusSendEmotion>();
}

std::uint16_t LocalStatus::GetOwnerIndex() const {
    const auto owner = player.lock();
    return owner ? owner->index : 0;
}

// Throws instead of returning null, so the records can use the result without a check of their
// own.
RoomPlayer& LocalRecord::Player() const {
    const auto player = static_cast<LocalStatus&>(Owner()).player.lock();
    if (!player) throw Error("the player of this input has left the room");
    return *player;
}

// With steering by direction the value is only sent, and the server moves the girl. In the other
// cases she moves here at once, and with steering by position the direction is sent as well.
void LocalStatusMoveDir::Update(Vec3 value) {
    const MoveSyncType syncType = Player().moveSyncType;
    if (IsServerInCharge() && syncType == MoveSyncType::MoveDir) {
        Change(dir, value);
        return;
    }

    dir = value;
    Exec();
    if (syncType == MoveSyncType::MovePos) UpdateVersion(); // the server's steering by position reads it
}

void LocalStatusMoveDir::Write(MemWrite& write) { write.WriteVec3(dir); }

void LocalStatusMoveDir::Read(MemReader& reader) {
    dir = ReadDirection(reader);
    // With steering by position the direction is only stored. LocalStatusMovePos::Exec uses it to
    // tell whether the player is steering at all.
    if (Player().moveSyncType == MoveSyncType::MoveDir) Exec();
}

void LocalStatusMoveDir::Exec() {
    RoomPlayer& player = Player();
    player.team->SetMoveDirection(dir);
    player.team->outControMove = IsNonZero(dir);
    player.serverMoveDir = dir;
}

void LocalStatusAttackDir::Update(Vec3 direction, bool attacking) {
    // Input that has hardly changed is not sent again. Without a server in charge this check does
    // not apply, and Exec runs on each call.
    if (IsServerInCharge() && Near(dir, direction) && isAttacking == attacking) return;

    dir = direction;
    isAttacking = attacking;
    if (IsServerInCharge())
        UpdateVersion();
    else
        Exec();
}

void LocalStatusAttackDir::Write(MemWrite& write) {
    write.WriteVec3(dir);
    write.WriteBool(isAttacking);
}

void LocalStatusAttackDir::Read(MemReader& reader) {
    dir = ReadDirection(reader);
    isAttacking = reader.ReadBool();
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
    // Asks only whether the fight is online, unlike the movement and attack records, so a change
    // is still sent after the level has ended.
    if (FightConfig::IsOnline())
        UpdateVersion();
    else
        Exec();
}

// Only marks the value for sending and never runs Exec here, so the change takes effect when the
// server reads it.
void LocalStatusAutoController::ForceUpdate(bool value) {
    if (FightConfig::isTeamFight()) {
        Game::LogAlways("ignore LocalStatusAutoController ForceUpdate");
        return;
    }
    isAuto = value;
    UpdateVersion();
}

void LocalStatusAutoController::Write(MemWrite& write) { write.WriteBool(isAuto); }

void LocalStatusAutoController::Read(MemReader& reader) {
    isAuto = reader.ReadBool();
    Exec();
}

void LocalStatusAutoController::Exec() {
    Player().team->SetAutoController(isAuto);
    // The server passes the new state on through the player's status record; elsewhere the screen
    // is updated directly.
    if (FightConfig::IsServer())
        Player().playerStatus->PlayerAutoController().Update(isAuto);
    else
        Game::UI_FightProxy::UpdateAutoFight(isAuto);
}

void LocalStatusAutoSkill::Update(std::uint32_t value) {
    Change(skill, value);
    // Online, the server runs Exec from Read, so running it here as well would apply the setting
    // on the client ahead of the server.
    if (!FightConfig::IsOnline()) Exec();
}

void LocalStatusAutoSkill::Write(MemWrite& write) { write.WriteUInt(skill); }

void LocalStatusAutoSkill::Read(MemReader& reader) {
    skill = reader.ReadUInt();
    Exec();
}

void LocalStatusAutoSkill::Exec() { Player().SetAutoSkill(skill); }

void LocalStatusStillAutoAttackAim::Update(bool value) {
    Change(isAuto, value);
    if (!FightConfig::IsOnline()) Exec();
}

void LocalStatusStillAutoAttackAim::Write(MemWrite& write) { write.WriteBool(isAuto); }

void LocalStatusStillAutoAttackAim::Read(MemReader& reader) {
    isAuto = reader.ReadBool();
    Exec();
}

void LocalStatusStillAutoAttackAim::Exec() { Player().playerStatus->PlayerStillAutoAttackAim().Update(isAuto); }

void LocalStatusBaseInfo::Write(MemWrite& write) {
    write.WriteInt(GraphicsSetting);
    write.WriteInt(BattleGroupId);
    write.WriteString(SystemHardware);
}

void LocalStatusBaseInfo::Read(MemReader& reader) {
    // A setting of 40 becomes 15 and -7 becomes -1, the value that Reset uses. A negative group
    // below becomes 0.
    GraphicsSetting = std::clamp(reader.ReadInt(), -1, MaxGraphicsSetting);
    BattleGroupId = std::max(reader.ReadInt(), 0);
    SystemHardware = ReadDeviceName(reader);
}

void LocalStatusBaseInfo::Reset() {
    GraphicsSetting = -1;
    BattleGroupId = 0;
    SystemHardware.clear();
}

void LocalStatusLookOther::Write(MemWrite& write) { write.WriteByte(whoId); }

void LocalStatusLookOther::Read(MemReader& reader) {
    const std::uint8_t who = reader.ReadByte();
    // An index that matches nobody in the room is replaced by 0, so no unknown player is passed
    // on.
    whoId = Game::Fight::Ins->room->FindPlayerByIndex(who) ? who : 0;

    // In a team fight that record counts reloads, which a client must not be able to feign.
    if (!FightConfig::isTeamFight()) Player().playerStatus->PlayerLook().Update(whoId);
}

void LocalStatusSkipCG::Update(int state) {
    stateIdx = state;
    playerIdx = static_cast<std::uint8_t>(Game::Fight::Ins->LocalPlayerIndex);
    // Takes a new version even for the same cut-scene. The server sorts out repeats by means of
    // votedStates.
    UpdateVersion();
}

void LocalStatusSkipCG::Write(MemWrite& write) {
    write.WriteInt(stateIdx);
    write.WriteByte(playerIdx);
}

// The level only counts votes, so each player gets one for each cut-scene.
void LocalStatusSkipCG::Read(MemReader& reader) {
    stateIdx = reader.ReadInt();
    playerIdx = reader.ReadByte();

    const bool hasVoted = std::ranges::find(votedStates, stateIdx) != votedStates.end();
    // The vote counts for the owner of this record, whatever playerIdx the body names. The limit
    // keeps the list from growing without end: after 64 different states further votes are
    // ignored.
    if (Player().isSkipCG || hasVoted || votedStates.size() == MaxSkipVotes) return;
    votedStates.push_back(stateIdx);
    SyncMatinee::Get()->ServerSkip(stateIdx);
}

void LocalStatusMovePos::Update(Vec3 value) {
    if (IsServerInCharge()) Change(pos, value);
}

void LocalStatusMovePos::Write(MemWrite& write) { write.WriteVec3(pos); }

void LocalStatusMovePos::Read(MemReader& reader) {
    const Vec3 reported = reader.ReadVec3();
    // Returns before anything is stored, so the last good position stays and the next difference
    // is still a finite number.
    if (!std::isfinite(reported.SquaredLength())) return;

    // The exchange hands back the old position while storing the new one. After (3, 0, 0), a
    // report of (5, 0, 0) gives a ClientDir of (2, 0, 0).
    ClientDir = reported - std::exchange(pos, reported);
    time = Time::Real();
    Exec();
}

// Steers the server's team towards the position that the client reported, instead of placing it
// there. It needs a team with a center and a player who steers by position.
void LocalStatusMovePos::Exec() {
    constexpr float SquaredDeadZone = 0.1f;
    constexpr float CatchUpSpeed = 1.1f;

    RoomPlayer& player = Player();
    Game::TeamFighting& team = *player.team;
    if (player.moveSyncType != MoveSyncType::MovePos || !team.center) return;

    Vec3 steering = pos - team.CenterPosition();
    // A gap this large is not followed. Nothing has been set yet, so the team keeps its last
    // direction and speed.
    if (steering.SquaredLength() > Game::Utils::sqrLocalPlayerDebugMoveDistance) return;
    // Both sides are squares, so the zone ends at a distance of about 0.32: a gap of 0.3 gives
    // 0.09 and is ignored, one of 0.4 gives 0.16 and is steered out.
    if (steering.SquaredLength() < SquaredDeadZone) steering = {};

    // A report counts as fresh if it showed movement and is at most one step old. Later calls find
    // it stale and only close the remaining gap at normal speed.
    const bool isFresh = IsNonZero(ClientDir) && Time::Real() - time <= Time::StepLength();
    team.SetServerSpeed(isFresh ? CatchUpSpeed : 1);
    // Keeps a moving girl going when she is already in the right place: the gap is then zero, and
    // the client's last direction alone steers her. Without it she would stop and start at the
    // edge of the dead zone.
    if (isFresh) steering += ClientDir.Normalized();

    HasClientInPut = IsNonZero(player.localStatus->LocalMoveDir().dir);
    // Once the player lets go of the controls the team stops, even if a gap to the reported
    // position remains.
    if (!HasClientInPut) steering = {};
    team.outControMove = IsNonZero(steering);
    // With the autopilot on and no input, the direction is left alone, as a zero here would halt
    // the autopilot's own movement.
    if (HasClientInPut || !player.localStatus->LocalAutoController().isAuto) team.SetMoveDirection(steering);
    player.serverMoveDir = steering;
}

void LocalStatusSendEmotion::Update(int value) {
    data = static_cast<std::int16_t>(value);
    // Takes a new version each time, so the same emotion sent twice in a row arrives as two.
    UpdateVersion();
}

void LocalStatusSendEmotion::Write(MemWrite& write) { write.WriteShort(data); }

void LocalStatusSendEmotion::Read(MemReader& reader) {
    data = reader.ReadShort();
    // A number outside 0 to 255 is ignored rather than clamped, so it does not turn into some
    // other emotion.
    if (data >= 0 && data <= MaxEmotionId) Player().playerStatus->PlayerServerEmotion().Update(data);
}
} // namespace Online
