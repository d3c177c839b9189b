/*
 * Carries one player's state from the room server to the clients, as small records under one
 * PlayerStatus. On the server an Update stores new values and raises the record's version, and
 * Write turns the fields into a body. On a client Read takes the fields back in the same order,
 * stores them and hands them to the squad, the HUD or the growth data where they have an effect
 * there. A record reaches its player through the weak pointer of its PlayerStatus.
 */
#include "game/online/status/PlayerStatus.h"
#include "engine/Error.h"
#include "engine/reflect/Register.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/fight/triggers/SchoolTriggerJump.h"
#include "game/hud/notices/UI_FightEmotion.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/online/bigmap/PlayerStatusRegion.h"
#include "game/online/link/MemStream.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/StageMgr.h"
#include "game/online/royale/PlayerStatusLoadout.h"
#include "game/online/team/GrowUpData.h"

namespace Online {
using namespace Engine;
using Game::GameMode;

REGISTER(PlayerStatus)

namespace {
// The limit itself still passes: an emotion 4 seconds old is shown, one of 5 seconds is dropped.
constexpr float MaxEmotionAgeSeconds = 4;

float UsedLevelSeconds() { return GameMode::instance ? GameMode::instance->GameUsedTime() : 0; }

// False while there is no stage manager or no current stage, but Fight::Ins itself must exist.
bool AreTeamsGettingReady() {
    const auto& stages = Game::Fight::Ins->stageMgr;
    return stages && stages->curStage && stages->curStage->Id == EStageType::BattleTeamReady;
}
} // namespace

// The pointer to the owner stays weak, as the player holds this object as her playerStatus and a
// strong one could keep both alive for good.
PlayerStatus::PlayerStatus(std::weak_ptr<RoomPlayer> owner)
    : StatusEntity(PlayerStatusType::Max), player(std::move(owner)) {
    CreateRecords<PlayerStatusShield, PlayerStatusOnline, PlayerStatusClientVersion, PlayerStatusAutoController,
                  PlayerStatusStillAutoAttackAim, PlayerStatusCastSkillResult, PlayerStatusLook, PlayerStatusRegion,
                  PlayerStatusECJump, PlayerStatusLoadout, PlayerStatusCD, PlayerStatusExp, PlayerStatusEmotion>();
}

std::uint16_t PlayerStatus::GetOwnerIndex() const {
    const auto owner = player.lock();
    return owner ? owner->index : 0;
}

PlayerStatusRegion& PlayerStatus::playerStatusRegion() const { return Get<PlayerStatusRegion>(); }

PlayerStatusLoadout& PlayerStatus::PlayerLoadout() const { return Get<PlayerStatusLoadout>(); }

RoomPlayer& PlayerRecord::Player() const {
    // The cast holds only for records owned by a PlayerStatus. The lock ends on return, so the
    // reference lasts just as long as something else owns the player: use it within the call and
    // don't store it.
    const auto player = static_cast<PlayerStatus&>(Owner()).player.lock();
    if (!player) throw Error("the player of this record has left the room");
    return *player;
}

void PlayerStatusShield::Update(float shield, int capacity) {
    // An unchanged shield keeps its version, so repeated calls with the same values give clients
    // nothing new to read.
    if (current == shield && max == capacity) return;
    current = shield;
    max = capacity;
    UpdateVersion();
}

void PlayerStatusShield::Write(MemWrite& write) {
    write.WriteFloat(current);
    write.WriteInt(max);
}

void PlayerStatusShield::Read(MemReader& reader) {
    current = Plausible(reader.ReadFloat());
    max = Plausible(reader.ReadInt());

    Game::TeamFighting& squad = *Player().team;
    squad.ServerShieldSync(current);
    squad.maxShield = max;
    // 2 of 8 gives 0.25. A capacity below 1 gives 0 and avoids dividing by zero.
    squad.ShieldRate = max >= 1 ? current / static_cast<float>(max) : 0;
}

void PlayerStatusShield::Reset() {
    current = 0;
    max = 0;
}

void PlayerStatusOnline::Write(MemWrite& write) { write.WriteByte(static_cast<std::uint8_t>(state)); }

void PlayerStatusOnline::Read(MemReader& reader) { state = static_cast<OnlineState>(reader.ReadByte()); }

void PlayerStatusClientVersion::Write(MemWrite& write) { write.WriteUInt(version); }

void PlayerStatusClientVersion::Read(MemReader& reader) { version = reader.ReadUInt(); }

void PlayerStatusAutoController::Write(MemWrite& write) { write.WriteBool(open); }

void PlayerStatusAutoController::Read(MemReader& reader) {
    open = reader.ReadBool();
    if (Player().IsLocalPlayer()) Game::UI_FightProxy::UpdateAutoFight(open);
}

void PlayerStatusStillAutoAttackAim::Write(MemWrite& write) { write.WriteBool(open); }

void PlayerStatusStillAutoAttackAim::Read(MemReader& reader) { open = reader.ReadBool(); }

void PlayerStatusLook::Write(MemWrite& write) { write.WriteByte(whoId); }

void PlayerStatusLook::Read(MemReader& reader) {
    whoId = reader.ReadByte();

    // In a team fight the number itself is not used here: the arrival of a body is the signal for
    // the leader to change her bullet. Otherwise the number goes to the screen together with this
    // player's index.
    if (FightConfig::isTeamFight()) {
        if (const auto& leader = Player().team->leader) leader->playerController->ChangeBullet();
    } else if (const auto& screen = Game::UIFightInterface::Current) {
        screen->UpdateLookStatus({Player().index, whoId});
    }
}

void PlayerStatusECJump::Update(bool isJump, Vec3 endPos, float jumpTime, float gravity, int jumpId) {
    IsJump = isJump;
    JumpEndPos = endPos;
    AllJumpTime = jumpTime;
    Gravity = gravity;
    JumpId = jumpId;
    // Raised without comparing, so a second jump from the same pad with the same values is still
    // sent.
    UpdateVersion();
}

void PlayerStatusECJump::Write(MemWrite& write) {
    write.WriteBool(IsJump);
    write.WriteVec3(JumpEndPos);
    write.WriteFloat(AllJumpTime);
    write.WriteFloat(Gravity);
    write.WriteInt(JumpId);
}

void PlayerStatusECJump::Read(MemReader& reader) {
    IsJump = reader.ReadBool();
    JumpEndPos = Plausible(reader.ReadVec3());
    AllJumpTime = Plausible(reader.ReadFloat());
    Gravity = Plausible(reader.ReadFloat());
    JumpId = reader.ReadInt();
    if (!IsJump) return;

    for (const auto& girl : Player().team->members) girl->playerController->BeginJump(JumpEndPos, AllJumpTime, Gravity);
    SchoolTriggerJump::ShowCDEff(JumpId, /*IsInCD=*/true);
}

// Time, gravity and id may stay, since Update and Read each set all five fields anew.
void PlayerStatusECJump::Reset() {
    IsJump = false;
    JumpEndPos = {};
}

void PlayerStatusExp::Update(std::uint8_t newLevel, std::uint16_t newExp) {
    level = newLevel;
    exp = newExp;
    UpdateVersion();
}

void PlayerStatusExp::SetWeaponIdx(std::uint8_t index) {
    weaponIdx = index;
    UpdateVersion();
}

void PlayerStatusExp::Write(MemWrite& write) {
    write.WriteByte(level);
    write.WriteUShort(exp);
    write.WriteByte(weaponIdx);
}

void PlayerStatusExp::Read(MemReader& reader) {
    level = reader.ReadByte();
    exp = reader.ReadUShort();
    weaponIdx = reader.ReadByte();

    RoomPlayer& player = Player();
    player.battleLevel = level;
    player.battleExp = exp;

    const auto growth = std::dynamic_pointer_cast<GrowUpClient>(player.growUpData);
    if (!growth) return;
    // Runs for each body, also when only the weapon or the experience has changed, so the level
    // may be the one already known.
    if (player.IsLocalPlayer()) growth->OnLevelUp(level);
    // 255 stands for no choice and must not reach the growth data as an index.
    if (weaponIdx != NoWeapon) growth->OnSelectWeaponByServer(weaponIdx);
}

void PlayerStatusExp::Reset() {
    level = 0;
    exp = 0;
}

void PlayerStatusEmotion::Update(std::int16_t emotion) {
    id = emotion;
    sendTime = UsedLevelSeconds();
    UpdateVersion();
}

void PlayerStatusEmotion::Write(MemWrite& write) {
    write.WriteShort(id);
    write.WriteFloat(sendTime);
}

void PlayerStatusEmotion::Read(MemReader& reader) {
    id = reader.ReadShort();
    sendTime = Plausible(reader.ReadFloat());

    // The difference is taken without its sign, so a stamp ahead of the client's clock is treated
    // like one behind it. While the teams get ready the age is ignored.
    if (!AreTeamsGettingReady() && std::abs(UsedLevelSeconds() - sendTime) > MaxEmotionAgeSeconds) return;
    if (const auto& leader = Player().team->leader) Game::UI_FightEmotion::Show(leader->Object(), id);
}

void PlayerStatusEmotion::Reset() {
    id = 0;
    sendTime = 0;
}
} // namespace Online
