// A girl's entry into a battle royale, her kills, and her result.
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/physics/CharacterMover.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/ChickenData.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/config/settings/GSetting.h"
#include "game/effects/EffectPool.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/hud/modes/UI_BattleFight.h"
#include "game/online/FightConfig.h"
#include "game/online/PvpServer.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/ChickenCommandControl.h"
#include "game/online/royale/ChickenDropManager.h"
#include "game/online/royale/ChickenScoreManager.h"

using namespace Engine;
using namespace Game;
using namespace Online;
using Girl = SchoolPlayerController;
using enum emGameEndType;

namespace {
constexpr int KillRewardSkillId = 25074;
constexpr const char* VanishEffect = "Particle/other/scene/e_online_revive.prefab";
constexpr float VanishEffectSeconds = 3;
constexpr float EntrySeconds = 2.5f;
constexpr float ResultRepeatSeconds = 1;
constexpr float LeaveDelaySeconds = 2;

// By weapon type, from 1.
constexpr int RoomPlayer::*KillCounters[] = {&RoomPlayer::killBySQ, &RoomPlayer::killByBQ, &RoomPlayer::killBySDQ,
                                             &RoomPlayer::killByJJQ, &RoomPlayer::killByLDQ};

// The result is copied by value, so the repeats in PublishResult keep sending the numbers as they
// stood at the end, whatever the record holds later.
ChickenRecordCommandData ResultCommand(int playerIndex, const Girl::ChickenRecordData& record) {
    ChickenRecordCommandData result;
    result.playerIndex = playerIndex;
    result.dieType = static_cast<int>(record.endType);
    result.rank = record.rank;
    result.killedPeopleNum = record.killedPeopleNum;
    result.damageNum = record.damageNum;
    result.totalScore = record.totalScore;
    result.title = record.title;
    return result;
}

// Only this command ends her client's level, so it is repeated in case it gets lost.
void PublishResult(Girl& girl) {
    const auto result = ResultCommand(girl.RoomPlayer()->index, *girl.chickenRecordData);
    ServerChickenCommandControl::GetInstance().SendCommand2AllClient(ChickenCommandType::PlayerDie, result);
    // The broadcast above has already told the other clients about a robot's end. Only the
    // repeats, which go to this one player, are left out for it.
    if (girl.RoomPlayer()->isRobot) return;

    const auto repeat = [&girl, result] {
        // The room player is looked up again for each repeat, since it may be gone by then. That
        // round is skipped.
        if (const auto player = girl.RoomPlayer())
            MessageChickenServer::SendToClient(*player, ChickenCommandType::PlayerDie, result);
    };
    // The first repeat comes after one second, and then one every second. Extra copies do no harm
    // on the client, because ClientOnPlayerDie ignores the command once the record has left
    // GET_Fighting.
    Timer::Add(ResultRepeatSeconds, ResultRepeatSeconds, {girl, repeat});
}

void ShowFightScreen(bool show) {
    if (UI_BattleFight::Ins) UI_BattleFight::Ins->SetActive(show);
}
} // namespace

// Purely a matter of display, so the room server skips it. The weapon and the fight screen stay
// hidden for 2.5 seconds while the animation plays, and `arrive` brings them back.
void Girl::OnEnterBattleGround() {
    if (FightConfig::IsServer() || IsDead()) return;

    character->ChangeHeadAnimatorController(Def::GetPath(Def::Body_Die));
    character->PlayAnimation("online_revive");
    character->HidenWeapon(true);
    ShowFightScreen(false);

    const auto arrive = [this] {
        // The screen returns before the death check, so a girl who dies during her entry does not
        // leave it hidden. Her weapon and head animator are left alone, as OnDeadShow has taken
        // over by then.
        ShowFightScreen(true);
        if (IsDead()) return;

        character->ChangeHeadAnimatorController();
        character->HidenWeapon(false);
    };
    Timer::Add(EntrySeconds, {this, arrive});
}

// ---- Kills

void Girl::RecordAddTotalDamage(int damage) {
    // Damage done by a girl without a record is dropped. The kill methods below have no such check
    // and need the record to exist.
    if (chickenRecordData) chickenRecordData->damageNum += damage;
}

// The kill is counted before the event is raised, so listeners that read the record find this kill
// included.
void Girl::KilledPlayer(const GirlRef& victim) {
    Logger::Warn("{0}杀死了{1}", Object()->Name(), victim->Object()->Name());
    DamageCom()->CastSkill(KillRewardSkillId, /*Level=*/1);
    Logger::Warn("{0}杀人释放技能：{1}", Object()->Name(), KillRewardSkillId);

    RecordKillPeople();
    eventPlayerKilledOtherPeople(this, victim);
}

void Girl::RecordKillPeople() {
    const int weaponType = static_cast<int>(DamageCom()->currWeaponType);
    // Weapon types count from 1 and the array from 0: type 1 adds to killBySQ, type 5 to
    // killByLDQ. Type 0 or 6 matches no counter, and the kill then goes only into the record's
    // total below.
    if (weaponType >= 1 && weaponType <= std::ssize(KillCounters)) ++(*RoomPlayer().*KillCounters[weaponType - 1]);
    ++chickenRecordData->killedPeopleNum;
}

// The poison takes the killer's place in the same event. No girl's kill counters change.
void Girl::OnDieadByPoison(const Ref<SchoolPoisonController>& poison) { eventPlayerKilledOtherPeople(poison, this); }

void Girl::ClientOnKilledOther(const ChickenCommand& command) {
    if (!IsAboutMe(command)) return;

    // The command brings a count, not a single kill, so it is passed on as it is. Adding one here
    // would drift from the server whenever a command is lost or comes twice.
    const int kills = command.As<ChickenSelfKilledCountData>().killedCount;
    chickenRecordData->UpdateKills(kills);
    eventNewKilledCount(kills);
}

// ---- The result

void Girl::OnPlayerDead(const Arguments& objs) {
    // The notice may carry no arguments or name another unit, so both are checked before this
    // girl's result is settled.
    if (FightConfig::IsServer() && !objs.empty() && objs[0].As<UnitRef>() == this)
        OnServerExitChickenLogic(SurvivalType::Died);
}

// Settles the result once: the first call moves endType away from GET_Fighting, and later calls
// return at once. The rank must come first, because the score and the title are worked out from
// it.
void Girl::OnServerExitChickenLogic(SurvivalType survivalType) {
    ChickenRecordData& record = *chickenRecordData;
    if (record.endType != GET_Fighting) return;

    // Her squad still counts her as alive.
    const bool hasDied = survivalType == SurvivalType::Died;
    // If the room counts 8 alive, herself included, she ranks 8th. A survivor ranks 1st without
    // asking the room.
    record.rank = hasDied ? Fight::Ins->room->GetAlivePlayersCount() : 1;
    record.totalScore = ChickenScoreManager::GetChickenScore(record.rank, record.killedPeopleNum, record.damageNum);
    record.title = ChickenScoreManager::GetTitleIndex(record.rank);
    record.endType = hasDied ? GET_PlayerDied : GET_Success;

    // NotifyPvpResult is handed only the room player, so the rank has to be copied there
    // beforehand.
    RoomPlayer()->rank = record.rank;
    PvpServer::NotifyPvpResult(*RoomPlayer());

    if (hasDied) {
        OnDeadShow();
        ChickenDropManager::ins().PlayerDieDrop(*this);
    } else {
        NotifyGameEnd({GET_Success});
    }
    // Comes last because it copies the record, whose rank, score, title and end type must all be
    // final.
    PublishResult(*this);
}

// Used by both sides: the server calls it for any girl who died, a client only for the local
// player. Without a mover it stops after hiding the weapon, and no effect is spawned.
void Girl::OnDeadShow() {
    character->HidenWeapon(true);
    if (!characterController()) return;

    characterController()->SetEnabled(false);
    // Free is called right after the spawn but with a delay, so the effect plays for 3 seconds
    // before it goes back.
    if (const auto effect = EffectPool::Spawn(VanishEffect, Object()->Position(), Object()->Rotation()))
        EffectPool::Free(effect, VanishEffectSeconds);
}

void Girl::ClientOnPlayerDie(const ChickenCommand& command) {
    if (!IsAboutMe(command) || chickenRecordData->endType != GET_Fighting) return;

    const auto& result = command.As<ChickenRecordCommandData>();
    const auto endType = static_cast<emGameEndType>(result.dieType);
    // The end type is stored along with the numbers, and it is what makes the check above turn the
    // server's repeats away.
    chickenRecordData->SetData(result.rank, result.killedPeopleNum, result.damageNum, result.totalScore, result.title,
                               endType);
    // The records of other girls are filled in here as well, but only the local player's own end
    // closes the level on this client.
    if (RoomPlayer()->IsLocalPlayer()) OnClientExitChickenLogic(endType);
}

// The winner's level ends as a death, too; scripts tell them apart by the record.
void Girl::OnClientExitChickenLogic(emGameEndType endType) {
    if (endType == GET_Success) NotifyGameEnd({GET_Success});
    if (endType == GET_PlayerDied) OnDeadShow();

    // The level ends 2 seconds later, while the vanish effect of OnDeadShow, which lasts 3, is
    // still playing. With no level running, nothing is scheduled.
    if (const auto level = GameMode::instance)
        Timer::Add(LeaveDelaySeconds, {level, [level] { level->GameEnd(GET_PlayerDied, /*isOrder=*/true); }});
}
