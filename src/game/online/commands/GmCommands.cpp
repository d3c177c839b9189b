/*
 * Sends and handles the developers' commands that change a running fight, such as spawning,
 * killing, pausing and setting limits. A handler returns true even when the switch is off or there
 * is nothing to act on, so such a command is ignored rather than reported as a failure. Two
 * commands have a second leg: the server spawns a monster and tells the clients its unit index,
 * and it toggles the short cool-downs and tells them the resulting state.
 */
#include "game/online/commands/GmCommands.h"
#include "core/LogAlways.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SkillCDDebuger.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SpawnParams.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/Sending.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/team/KillData.h"

namespace Online {
using namespace Engine;
using AIData::FSpawnEnemyParam;
using Game::Fight, Game::GameMode, Game::SkillCDDebuger;

REGISTER(MessageSetGameTime, MessageSetTeamBattleKillCount)

namespace {
constexpr float PassGameDelaySeconds = 0.5f;
constexpr int TestModeSeconds = 3600;
constexpr std::uint16_t NextServerIndex = 1; // as GameMode::SpawnEnemy's `dmgIndex`

// The order of the reads is the wire format, shared by the request and the server's answer; change
// it together with both senders. The answer has the unit index after these fields, so the caller
// must read that afterwards.
FSpawnEnemyParam ReadMonster(MemReader& reader) {
    FSpawnEnemyParam monster;
    monster.enemyID = reader.ReadInt();
    monster.Level = PlausibleLevel(reader.ReadInt());
    monster.charType = static_cast<AIData::EAICharType>(reader.ReadInt());
    monster.randomSkillIds = reader.ReadString();
    return monster;
}

// Returns null if the level can't spawn it.
Ref<SchoolAIController> SpawnAtSquad(const RoomPlayer& player, const FSpawnEnemyParam& monster, std::uint16_t index) {
    if (!GameMode::instance || !player.team->center) return nullptr;

    // The index is either NextServerIndex or, on a client, the one that the server has announced,
    // so that both sides know the monster by the same number.
    const auto object =
        GameMode::instance->SpawnEnemy(monster, player.team->center->Object(), "debugEditor", {}, index);
    return object ? object->Get<SchoolAIController>() : nullptr;
}

// The damage is taken from the hit points before they are set to zero. A victim with 250 points is
// reported as hit for 250; with the two steps swapped the hit would carry 0.
void KillOutright(SchoolPlayerController& victim, const Ref<SchoolBaseController>& killer) {
    OnTakeDamageInfo hit{
        .Launcher = killer, .Damage = victim.CurrHitPoint(), .Result = emAtcResult::Deadly, .bKill = true};
    victim.SetCurrHitPoint(0);
    victim.OnTakeDamage(hit);
}
} // namespace

void MessageKillAllEnemy::SendToServer() { Sending::ToServer(Command::GM_KillAllEnemy); }

bool MessageKillAllEnemy::Process(RoomPlayer&, MemReader&) {
    if (!FightConfig::IsOpenGM) return true;

    // The monsters are gathered into a list of their own first, so killing one can't disturb the
    // walk over the rest.
    std::vector<Ref<SchoolAIController>> monsters;
    Game::DamageCompentList::Instance().GetControllerByBatchID(monsters, "");
    for (const auto& monster : monsters)
        monster->character()->NotifySuicide(/*inSuicide=*/true, /*isDestoryImmediately=*/true, /*forceDestroy=*/false);
    return true;
}

void MessageCallMonster::SendToServer(const FSpawnEnemyParam& monster) {
    Sending::ToServer(Command::GM_CallMonster, monster.enemyID, monster.Level, static_cast<int>(monster.charType),
                      monster.randomSkillIds);
}

bool MessageCallMonster::Process(RoomPlayer& player, MemReader& reader) {
    if (!FightConfig::IsOpenGM) return true;

    const FSpawnEnemyParam monster = ReadMonster(reader);
    const auto spawned = SpawnAtSquad(player, monster, NextServerIndex);
    // Only a server goes on to announce the monster, and only if it really spawned; otherwise
    // clients would show a unit that the server doesn't have.
    if (!spawned || !FightConfig::IsServer()) return true;

    Fight::Ins->room->OnSpawnNpc(spawned->Index());
    MessageCallMonsterRsp::SendToAllPlayer(monster, spawned->Index());
    return true;
}

void MessageCallMonsterRsp::SendToAllPlayer(const FSpawnEnemyParam& monster, int unitIndex) {
    Sending::ToAll<MessageCallMonsterRsp>(monster, unitIndex);
}

void MessageCallMonsterRsp::SendToClient(RoomPlayer& player, const FSpawnEnemyParam& monster, int unitIndex) {
    Sending::ToClient(player, Command::GM_CallMonsterRsp, monster.enemyID, monster.Level,
                      static_cast<int>(monster.charType), monster.randomSkillIds, unitIndex);
}

bool MessageCallMonsterRsp::Process(RoomPlayer& player, MemReader& reader) {
    const FSpawnEnemyParam monster = ReadMonster(reader);
    const auto unitIndex = static_cast<std::uint16_t>(reader.ReadInt());

    // The announcement may arrive more than once. A second spawn would put two monsters under one
    // index, so a known index is skipped.
    const bool isRepeated = Game::DamageCompentList::Instance().FindByIndex(unitIndex) != nullptr;
    if (FightConfig::IsOpenGM && !isRepeated) SpawnAtSquad(player, monster, unitIndex);
    return true;
}

void MessagePassGame::SendToServer(bool isSuccess) { Sending::ToServer(Command::GM_PassGame, isSuccess); }

bool MessagePassGame::Process(RoomPlayer&, MemReader& reader) {
    const bool isSuccess = reader.ReadBool();
    // Logged before the switch is checked, so a command that gets ignored leaves a trace too.
    Game::LogAlways("Process MessagePassGame. success:{0} gm:{1}", isSuccess, FightConfig::IsOpenGM);
    const auto level = GameMode::instance;
    if (!FightConfig::IsOpenGM || !level) return true;

    GameMode::KillAllEnemy();
    const auto reason = isSuccess ? Game::emGameEndType::GET_Success : Game::emGameEndType::GET_Fail;
    // The outcome is settled now and carried along in the lambda; the level itself ends half a
    // second after the kill.
    Game::Timer::Add(PassGameDelaySeconds, {level, [level, reason] { level->GameEnd(reason); }});
    return true;
}

void MessagePauseGame::SendToServer() { Sending::ToServer(Command::GM_PauseGame); }

bool MessagePauseGame::Process(RoomPlayer&, MemReader&) {
    Toggle();
    return true;
}

void MessagePauseGame::Toggle() {
    constexpr float PausedScale = 0.01f;
    constexpr float SlowestRunningScale = 0.1f;
    // Whether the game is paused is not stored but read from the time scale. At 1 it drops to
    // 0.01, and 0.01 is below 0.1, so the next call restores 1. A game running at 0.5 is paused
    // too, but comes back at 1.
    if (FightConfig::IsOpenGM) Time::SetScale(Time::Scale() < SlowestRunningScale ? 1 : PausedScale);
}

void MessageForbidEnemy::SendToServer() { Sending::ToServer(Command::GM_ForbidEnemy); }

bool MessageForbidEnemy::Process(RoomPlayer&, MemReader&) {
    if (!FightConfig::IsOpenGM) return true;

    // The time can be set only while there is a level, but the test mode is switched on either
    // way.
    if (GameMode::instance) GameMode::instance->NotifyGameLeftTime(TestModeSeconds);
    FightConfig::IsTestMode = true;
    return true;
}

void MessageKillBot::SendToServer(std::uint8_t senderIndex, int count) {
    Sending::ToServer(Command::GM_KillBot, senderIndex, count);
}

bool MessageKillBot::Process(RoomPlayer& player, MemReader& reader) {
    const std::uint8_t senderIndex = reader.ReadByte();
    int remaining = reader.ReadInt();
    // The index in the body must be that of the player who sent it, and her leader must exist
    // because she is named as the killer.
    if (!FightConfig::IsOpenGM || senderIndex != player.index || !player.team->leader) return true;

    for (const auto& other : Fight::Players()) {
        const auto leader = other->team->leader;
        // Players who are skipped don't use up the count. With a count of 3 and two living robots
        // both fall and the loop runs out; a count of 0 or less kills nobody.
        if (remaining <= 0 || !other->isRobot || !leader || !leader->IsAlive()) continue;
        KillOutright(*leader->playerController, player.team->leader->playerController);
        --remaining;
    }
    return true;
}

void MessageSetGameTime::SendToServer(int seconds) { Sending::ToServer(Command::GM_SetGameTime, seconds); }

bool MessageSetGameTime::Process(RoomPlayer&, MemReader& reader) {
    const int seconds = Plausible(reader.ReadInt());
    if (FightConfig::IsOpenGM && GameMode::instance) GameMode::instance->SetGameTime(seconds);
    return true;
}

void MessageSetTeamBattleKillCount::SendToServer(int count) {
    Sending::ToServer(Command::GM_SetTeamBattleKillCount, count);
}

bool MessageSetTeamBattleKillCount::Process(RoomPlayer&, MemReader& reader) {
    const int count = reader.ReadInt();
    if (FightConfig::IsOpenGM) Fight::Ins->room->killData->MaxCount = count;
    return true;
}

// The body's one value is always true, and means nothing.
void MessageShortCD::SendToServer() { Sending::ToServer(Command::ShortCD, true); }

bool MessageShortCD::Process(RoomPlayer&, MemReader&) {
    if (!FightConfig::IsOpenGM) return true;

    if (SkillCDDebuger::Ins) SkillCDDebuger::Ins->TouchSkillCD();
    // Clients get the state that resulted, not another toggle, so one that had drifted apart falls
    // back into line.
    MessageNotifyShortCD::SendToAllPlayer(SkillCDDebuger::IsShortCD());
    return true;
}

void MessageNotifyShortCD::SendToAllPlayer(bool isShort) { Sending::ToAll<MessageNotifyShortCD>(isShort); }

void MessageNotifyShortCD::SendToClient(RoomPlayer& player, bool isShort) {
    Sending::ToClient(player, Command::NotifyDebugIsShortCD, isShort);
}

bool MessageNotifyShortCD::Process(RoomPlayer&, MemReader& reader) {
    const bool isShort = reader.ReadBool();
    if (FightConfig::IsOpenGM && SkillCDDebuger::Ins) SkillCDDebuger::Ins->TouchSkillCD(isShort);
    return true;
}
} // namespace Online
