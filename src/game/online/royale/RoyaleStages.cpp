/*
 * Runs a battle royale as a chain of stages: a square where squads wait, the birth points, the
 * shrinking circle and the end. On the room server, the square loads assets in one routine while
 * another counts the seconds, and it goes on once both are through. The birth stage moves the
 * squads and passes on within its OnEnter. The circle stage builds its schedule on its first
 * update, then moves the circle, hurts squads outside it and checks for the end, in that order.
 * The square gives each girl a waiting skill, which the birth stage takes off again.
 */
#include "game/online/royale/RoyaleStages.h"
#include "core/LogAlways.h"
#include "engine/random/Random.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/audio/Audio.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/ChickenData.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/CsvFile.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/preload/AssetPreload.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/modes/UI_BattleFight.h"
#include "game/online/FightConfig.h"
#include "game/online/bots/IFightBot.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/BattleRoyale.h"
#include "game/online/royale/ChickenCommandControl.h"
#include "game/online/royale/ChickenDropManager.h"

namespace Online {
using namespace Engine;
using namespace Game;

namespace {
constexpr int SquareMusicId = 1005;
constexpr int WaitingSkillId = 90018; // protects a squad on the square
constexpr int DefaultWaitSeconds = 10;
// An assumed rate that only sizes the batches of BeginPreLoad; the real frame rate may differ.
constexpr float PreloadFramesPerSecond = 16;
constexpr float MaxBatchSeconds = 0.05f;
constexpr float FallCheckSeconds = 2;
constexpr float FallenMetres = 1;

constexpr int PoisonSkillId = 25100;
constexpr float PoisonPeriodSeconds = 1;

void ShowMiniMap() {
    if (UI_BattleFight::Ins) UI_BattleFight::Ins->SetMiniMapActive(true);
}

// The first GDPL number is the skill ID, the same one that SchoolPlayerController::OnPickSkill
// stores in a slot. Rows without weight or without numbers are left out.
std::vector<int> SkillsOfTheLoot() {
    std::vector<int> skills;
    for (const auto& row : ChickenDropManager::ins().GetDropPoolConfigByType(Online::DropType::Skill))
        if (row->Weight > 0 && !row->GDPL.empty()) skills.push_back(row->GDPL[0]);
    return skills;
}

void StartBots(const RoomPlayer& robot, const std::vector<int>& skills) {
    for (const auto& member : robot.team->members) {
        if (!member->ECBotControl) continue;

        member->ECBotControl->SetMember(member, skills, robot.index);
        member->ECBotControl->PathFindMove = true;
    }
}

// Draws one of the map's circle centres that lie nearer than `reach` to a point; the point itself if there is none.
Vec3 DrawCenterNear(Vec3 point, float reach) {
    auto centers = BigWorldPoints::GetAllCircleCenter();
    // The bound is strict, so a reach of 0 or less leaves no centre and the caller gets its own
    // point back. An infinite reach keeps them all.
    std::erase_if(centers, [&](const auto& center) { return Distance(center->Position(), point) >= reach; });
    if (centers.empty()) return point;

    // The size itself is no valid index, so this relies on Int leaving out its upper bound.
    return centers[Engine::Random::Int(0, static_cast<int>(centers.size()))]->Position();
}
} // namespace

// ---- The square

SquareStage::~SquareStage() {
    // The routines run on GameMode but use this stage's members, so they must not outlive it.
    for (RoutineHandle& routine : routines) routine.Stop();
}

void SquareStage::OnEnter() {
    if (!FightConfig::IsOnlineClient()) return;

    Audio::PlayMusic(SquareMusicId);
    ECMusicId = Audio::PlayMusic("Play_Bgm_Fight_012_Interactive");
    Audio::SetState(BattleRoyale::MusicGroup, "Circle_In");
    // The switch is set on a playing id, so the music has to be started first.
    Audio::SetSwitch(BattleRoyale::MusicGroup, "Stage_01", Audio::GetPlayingIdFromCurrentMusic());
}

void SquareStage::OnBeginPlay() {
    if (!FightConfig::IsServer()) return;

    const int waitSeconds = Configure::Get("Online", "SquareStageTime", DefaultWaitSeconds);
    // Reset before the routines start, because CheckTime reads it to learn whether BeginPreLoad is
    // through.
    IsServerPreLoadOver = false;
    routines.push_back(GameMode::instance->Start(BeginPreLoad(waitSeconds)));
    routines.push_back(GameMode::instance->Start(CheckTime(waitSeconds)));
}

// Spreads the loads over the waiting time, so that the room keeps answering.
Routine SquareStage::BeginPreLoad(int waitSeconds) {
    // A copy, so the loop does not depend on the manager's list while the routine is suspended
    // between frames.
    const auto list = Mgr().PreloadList.resource;
    const float frames = static_cast<float>(std::max(waitSeconds, 1)) * PreloadFramesPerSecond;
    // With 800 entries and 10 seconds, 800 / (10 * 16) gives 5. Fewer entries than frames give 0,
    // which still loads one entry per frame.
    const int batchSize = Floor(static_cast<float>(list.size()) / frames);

    float batchStart = Time::Real();
    int loaded = 0;
    for (const auto& [key, data] : list) {
        if (!AssetPreload::CacheOne(key, data)) continue;
        // The entry that fails this test has been loaded too, so a batch size of 5 means up to 6
        // loads before the routine yields. A batch that has taken MaxBatchSeconds ends early.
        // Entries for which CacheOne returns false are not counted.
        if (loaded++ < batchSize && Time::Real() - batchStart < MaxBatchSeconds) continue;

        co_await NextFrame();
        batchStart = Time::Real();
        loaded = 0;
    }
    IsServerPreLoadOver = true;
}

Routine SquareStage::CheckTime(int waitSeconds) {
    // Waits the full time even if the loading ends sooner, and longer if it doesn't. With 10
    // seconds to wait and loads that take 12.5, the stage changes at about the 13th second.
    for (int waited = 0; waited < waitSeconds || !IsServerPreLoadOver; ++waited) co_await Seconds(1);
    Mgr().Goto(EStageType::Resourse);
}

void SquareStage::JoinPlayer(RoomPlayer& player) {
    if (!FightConfig::IsServer()) return;

    // Without a waiting point the squad stays where it is and gets no entry, so the fall check
    // passes over it. It still gets the waiting skill.
    if (const auto point = BigWorldPoints::GetOneRandomWaitPoint(/*isFromFirst=*/false)) {
        player.team->TelePortation(point->Position());
        dicPlayerBeginPosition[player.index] = point->Position();
    }
    for (const auto& member : player.team->members) member->playerController->AddSkillState(WaitingSkillId, 1);
}

void SquareStage::OnUpdate() {
    if (!FightConfig::IsServer() || GameMode::GameTime - lastCheckTime < FallCheckSeconds) return;

    lastCheckTime = GameMode::GameTime;
    CheckPlayerPositionSafe();
}

void SquareStage::CheckPlayerPositionSafe() const {
    for (const auto& player : Fight::Players()) {
        const auto place = dicPlayerBeginPosition.find(player->index);
        const auto girl = player->team->GetMember(0);
        if (place == dicPlayerBeginPosition.end() || !girl) continue;
        // Only height counts, so players may walk about freely. From a waiting point at height 12,
        // a girl at 11.2 is left alone, while one at 10.9 has fallen 1.1 metres and her squad is
        // put back.
        if (place->second.y - girl->Position().y < FallenMetres) continue;

        Logger::Error("吃鸡广场某玩家坐标异常!! {0}", player->Name);
        ResetPlayerPosition(*player);
    }
}

void SquareStage::ResetPlayerPosition(RoomPlayer& player) const {
    if (const auto place = dicPlayerBeginPosition.find(player.index); place != dicPlayerBeginPosition.end())
        player.team->TelePortation(place->second + Vec3::Up);
    else
        Logger::Error("掉落坐标恢复异常:不包含此玩家{0}", player.Name);
}

// From here on the fall check finds no entry and ResetPlayerPosition can only log.
void SquareStage::OnQuit() { dicPlayerBeginPosition.clear(); }

// ---- The birth

void BirthStage::OnEnter() {
    if (!FightConfig::IsServer()) {
        ShowMiniMap();
        return;
    }

    // JoinPlayer does the move for squads already in the fight as well as for one that joins
    // during this stage.
    for (const auto& player : Fight::Players()) JoinPlayer(*player);
    Mgr().Goto(EStageType::BattleGroundChange);
}

void BirthStage::JoinPlayer(RoomPlayer& player) {
    if (!FightConfig::IsServer()) return;

    if (const auto place = BigWorldPoints::GetPoint(BigWorldPoints::PointType::birthPoint))
        player.team->TelePortation(*place);

    // Runs after the teleport so that the new position is the one synchronised. The waiting skill
    // goes even if no birth point was found.
    for (const auto& member : player.team->members) {
        member->playerController->DamageCom()->SyncPosition();
        member->playerController->RemoveStateSkillEffect(WaitingSkillId);
    }
}

// ---- The shrinking circle

void BattleGroundChangeStage::OnEnter() {
    ShowMiniMap();

    const std::vector<int> skills = SkillsOfTheLoot();
    for (const auto& player : Fight::Players()) {
        if (player->isRobot) StartBots(*player, skills);
        if (!player->team->leader) continue;

        SchoolPlayerController& leader = *player->team->leader->playerController;
        // The weak pointer keeps the leader's event from holding the stage alive. It requires that
        // the stage is owned by a shared_ptr.
        leader.eventPlayerKilledOtherPeople.Add(weak_from_this(), &BattleGroundChangeStage::ChickenKillManager);
        leader.OnEnterBattleGround();
    }
}

// Each circle lies inside the one before it.
void BattleGroundChangeStage::InitGroundInfo() {
    for (const auto& row : CsvFile::Load<GroundInfo>("EatingChicken/CircleShrink.txt", 2)) {
        // A centre nearer than the difference of the radii keeps the new circle inside the old
        // one. From 500 to 300 the centre may shift by less than 200, so the new edge stays less
        // than 500 from the old centre. If no centre is that near, both circles share one.
        row->GroundCenter = InfoList.empty()
                                ? DrawCenterNear({}, std::numeric_limits<float>::infinity())
                                : DrawCenterNear(InfoList.back().GroundCenter, InfoList.back().Range - row->Range);
        InfoList.push_back(*row);
    }

    // The poison is no unit of the fight: nobody can find or hit it.
    const auto poison = Scene::New("RadiationZone", Scene::New("GroundCircle"))->Add<SchoolPoisonController>();
    circleDamage = std::make_shared<DamageCompent>();
    circleDamage->InitVehicle(poison.Get(), /*templateId=*/0, /*Level=*/1);
}

void BattleGroundChangeStage::OnUpdate() {
    if (!FightConfig::IsServer()) return;

    // circleDamage doubles as the mark that the schedule has been built, so the table is loaded
    // only once.
    if (!circleDamage) InitGroundInfo();
    // A phase needs two rows, one to start from and one to reach. Until the first row's time there
    // is neither poison nor a check for the end.
    if (InfoList.size() < 2 || time < InfoList[0].BeginChangeTime) return;

    // Must come before the damage, which reads the circle and nowInfo as set here.
    UpdateCircle();
    for (const auto& player : Fight::Players()) HurtIfOutside(*player);
    CheckGameOver();
}

// Outside all phases of the schedule, the circle stays as it was.
void BattleGroundChangeStage::UpdateCircle() {
    const auto endOf = [](const GroundInfo& row) { return row.BeginChangeTime + row.ChangeTime; };

    for (std::size_t i = 1; i < InfoList.size(); ++i) {
        const GroundInfo& prev = InfoList[i - 1];
        const GroundInfo& next = InfoList[i];
        // Suppose prev begins at 60 and takes 30, and next begins at 120 and takes 60. Then time
        // 100 is waiting and 120 to 180 is shrinking.
        const bool isShrinking = next.BeginChangeTime <= time && time <= endOf(next);
        const bool isWaiting = endOf(prev) < time && time < next.BeginChangeTime;
        if (!isShrinking && !isWaiting) continue;

        float progress = 0;
        // Progress stays 0 while waiting, which yields the circle of prev. At 150 it is 30 / 60 =
        // 0.5, so a range going from 500 to 300 stands at 400. A change that takes no time jumps
        // straight to 1 and avoids dividing by zero.
        if (isShrinking) progress = next.ChangeTime > 0 ? (time - next.BeginChangeTime) / next.ChangeTime : 1;

        groundTimeIndex = static_cast<int>(i);
        // The damage of the next row applies from the moment its shrinking begins, not once it is
        // done.
        nowInfo = isShrinking ? next : prev;
        GroundCenter = prev.GroundCenter + (next.GroundCenter - prev.GroundCenter) * progress;
        GroundRange = prev.Range + (next.Range - prev.Range) * progress;
        TargetCenter = next.GroundCenter;
        TargetRange = next.Range;
        // Runs towards 0 in both phases, from above while shrinking and from below while waiting:
        // 180 - 150 = 30 at time 150, but 100 - 120 = -20 at time 100.
        ChangeRemainTime = isShrinking ? endOf(next) - time : time - next.BeginChangeTime;
        return;
    }
}

void BattleGroundChangeStage::HurtIfOutside(RoomPlayer& player) const {
    // The squad's centre decides for all its members. A squad without a centre counts as inside,
    // and coming back inside discards the time gathered so far.
    if (!player.team->center || Distance(player.team->CenterPosition(), GroundCenter) <= GroundRange) {
        player.OutCircleTime = 0;
        return;
    }

    player.OutCircleTime += Time::StepLength();
    // With steps of 0.25 seconds, the fourth brings exactly 1 and does nothing; the fifth brings
    // 1.25 and hurts. The excess is dropped, not carried over.
    if (player.OutCircleTime <= PoisonPeriodSeconds) return;

    player.OutCircleTime = 0;
    for (const auto& member : player.team->GetAliveMemberList())
        member->playerController->DamageCom()->DoTakeDamage(circleDamage.get(), PoisonSkillId, emAtcResult::Hit,
                                                            nowInfo.DPS, /*attributeType=*/{}, /*serverCall=*/false,
                                                            emDamageAnim::Null);
}

void BattleGroundChangeStage::CheckGameOver() {
    const BaseRoom& room = *Fight::Ins->room;
    if (room.GetAlivePlayersCount() > 1) return;

    // Nobody may be left if the last players die together; the loop is then empty and the match
    // ends without a survivor.
    for (const auto& survivor : room.GetAlivePlayers()) {
        SchoolPlayerController& leader = *survivor->team->leader->playerController;
        leader.OnServerExitChickenLogic(SchoolPlayerController::SurvivalType::LastSurvivor);
        Logger::Info("全局Loop,游戏结束，最后生存者{0}", leader.Object()->Name());
    }
    Mgr().Goto(EStageType::GameOver);
}

void BattleGroundChangeStage::ChickenKillManager(const Ref<SchoolBaseController>& killer,
                                                 const Ref<SchoolPlayerController>& victim) {
    ChickenSelfKilledCountData count; // about nobody, unless a player has killed
    ChickenRoomKilledCommandData notice;
    notice.survivalPeopleNum = Fight::Ins->room->GetAlivePlayersCount();
    notice.bekilled = victim->RoomPlayer()->Name;

    // A killer that is no player leaves the cast empty. The count then keeps its defaults, and the
    // notice names the poison ring instead.
    if (const auto girl = killer.As<SchoolPlayerController>()) {
        count.playerIndex = girl->RoomPlayer()->index;
        count.killedCount = girl->chickenRecordData->killedPeopleNum;
        notice.killer = girl->RoomPlayer()->Name;
    } else {
        notice.killer = Localization::Get("ui.PoisonRing");
    }

    const auto& server = ServerChickenCommandControl::GetInstance();
    server.SendCommand2AllClient(ChickenCommandType::KilledCount, count);
    server.SendCommand2AllClient(ChickenCommandType::RoomBeKilled, notice);
}

// ---- The end

void ChickenGameOverStage::OnEnter() {
    // The survivor has been told already, by CheckGameOver, before the stage changed.
    ChickenDropManager::ins().OnClose();
    LogAlways("服务器GameEnd");
    if (GameMode::instance) GameMode::instance->GameEnd(emGameEndType::GET_Success);
}
} // namespace Online
