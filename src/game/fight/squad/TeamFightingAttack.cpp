/*
 * Carries out the squad's fire and skill orders by passing them to its girls. An attack order goes
 * to each girl who obeys the squad, bent towards one shared monster when the aim runs close to it.
 * Reloads form a loop: ChangeBullet clears PrepareReload and starts a timer, and FinishReload
 * reloads the girl and sets the flag again, at once or after a pause. For the move skill,
 * FireSkill raises a flag before the cast, and MoveSkill clears it once a dash begins. Both the
 * reload rhythm and the state queries rely on an up-to-date AliveGirlCount.
 */
#include "core/events/Timer.h"
#include "engine/random/Random.h"
#include "game/combat/casts/SkillEnergyInfo.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SkillData.h"
#include "game/config/records/Online.h"
#include "game/config/settings/Localization.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/MoveController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/AimArea.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/SkillCommands.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/RunState.h"
#include <numeric>

namespace Game {
using namespace Engine;
using Online::FightConfig;

namespace {
constexpr float ConvergeDegrees = 15;

// The seconds between two reloads, and those that a round of reloads takes at least; both are divided by the number of
// living girls.
constexpr float MinReloadDelay = 15;
constexpr float MaxReloadDelay = 24;
constexpr float MinReloadRoundSeconds = 60;
constexpr std::size_t ReloadsPerRound = 3;
constexpr int ChooseReload = -1;

// Also keeps the divisor in ChangeMoveSkillCDRate above zero.
constexpr float MinMoveSkillCooldown = 1;
constexpr float MaxMoveSkillCooldownCut = 0.99f;

bool TakesFireOrders(const TeamMember& member) { return !member.data->DisableTeamAttr() && !member.data->IsAssist; }

// A skill that has replaced a girl's own one waits for a moment before it is fired automatically.
bool IsReplacementWaiting(const TeamFighting::Member& girl) {
    // A null girl never holds a skill back, so FireSkill can pass on whatever GetMember returns.
    return girl && girl->autoController->IsReplaceSkill() && Time::Now() < girl->autoController->NextAutoCastTime();
}
} // namespace

bool TeamFighting::KeepsAutomaticAim() const {
    const auto player = roomPlayer.lock();
    return player && player->playerStatus->PlayerStillAutoAttackAim().open;
}

void TeamFighting::SetAttackStart(Vec3 tmpDirection) {
    isFiring = true;
    const std::optional<Vec3> focus = IsNonZero(tmpDirection) ? DragingConverge(tmpDirection) : std::nullopt;
    for (const Member& member : members) {
        // Each girl gets the direction from her own place, so that the lines of fire meet at the
        // monster. With the focus at (10, 0, 0), a girl at (2, 0, 1) aims along (8, 0, -1).
        if (member->IsOnField() && TakesFireOrders(*member))
            member->SetAttackStart(focus ? *focus - member->Position() : tmpDirection);
    }
}

void TeamFighting::SetAttackEnd(Vec3 tmpDirection) {
    isFiring = false;
    // Unlike the start, this also reaches girls who are off the field, so one who left it in
    // mid-attack still gets the order to stop.
    for (const Member& member : members)
        if (TakesFireOrders(*member)) member->SetAttackEnd(tmpDirection);
}

std::optional<Vec3> TeamFighting::DragingConverge(Vec3 tmpDirection) const {
    if (!leader || KeepsAutomaticAim()) return std::nullopt;

    const Vec3 middle = CenterPosition();
    const float reach = leader->playerController->AutoAttackRadius();
    std::optional<Vec3> focus;
    // Serves as both the limit and the best angle so far. Monsters at 12, 9 and 11 degrees yield
    // the one at 9; one at exactly 15 is ignored.
    float smallestAngle = ConvergeDegrees;
    for (const auto& unit : DamageCompentList::Instance().ComList) {
        if (!unit->IsMonster() || unit->IsDead()) continue;

        const Vec3 position = unit->CurrPostion();
        if (Distance(position, middle) > reach) continue;
        const float angle = Angle(tmpDirection, position - middle);
        if (angle >= smallestAngle) continue;
        smallestAngle = angle;
        focus = position;
    }
    return focus;
}

bool TeamFighting::ForbiddenShot() const {
    // Dead girls count here too, and an empty squad yields true.
    return std::ranges::all_of(members, [](const Member& member) { return member->playerController->ForbiddenShot; });
}

void TeamFighting::ChangeBullet(float NextReloadTime, int any) {
    // One -1 is enough to discard the other argument as well.
    const bool choose = NextReloadTime == ChooseReload || any == ChooseReload;
    // The check for living girls also protects the division below.
    if (RunState::isAutoGirlTest || FightConfig::isTeamFight() || AliveGirlCount <= 0) return;
    if (choose && FightConfig::IsOnlineClient()) return; // it replays the server's choice

    if (choose) {
        const auto girls = static_cast<float>(AliveGirlCount);
        // Fewer living girls mean longer waits: three give 5 to 8 seconds, one gives 15 to 24.
        NextReloadTime = Random::Float(MinReloadDelay / girls, MaxReloadDelay / girls);
        any = Random::Int(0, memberCount());
    }
    if (const auto player = roomPlayer.lock(); player && FightConfig::IsServer())
        Online::MessageNotifyReload::SendToClient(*player, NextReloadTime, any);

    const Member girl = GetMember(any);
    // The draw covers dead girls too. Leaving before PrepareReload is cleared matters then: no
    // timer would set it again, whereas now the next attack can draw anew.
    if (!girl || girl->IsDead()) return;
    PrepareReload = false;
    Timer::Add(NextReloadTime, {weak_from_this(), [=, this] { FinishReload(NextReloadTime, any); }});
}

void TeamFighting::FinishReload(float delay, int girl) {
    if (GameMode::IsEnd()) return;

    const Member member = GetMember(girl);
    // The girl may have died during the delay. Her reload is then skipped, but the delay still
    // counts towards the round, so the rhythm goes on.
    if (member && member->IsAlive() && !member->playerController->DamageCom()->CheckExistActiveBuff())
        member->playerController->ChangeBullet();

    float pause = 0;
    TimeLimitList.push_back(delay);
    if (TimeLimitList.size() >= ReloadsPerRound) {
        const float spent = std::accumulate(TimeLimitList.begin(), TimeLimitList.end(), 0.0f);
        // With three living girls a round lasts at least 20 seconds: delays of 5, 6 and 5 leave a
        // pause of 4, while 8, 7 and 8 leave none. The whole squad may have died since the timer
        // started, hence the lower bound of one girl.
        pause = MinReloadRoundSeconds / static_cast<float>(std::max(AliveGirlCount, 1)) - spent;
        TimeLimitList.clear();
    }

    if (pause > 0)
        Timer::Add(pause, {weak_from_this(), [this] { PrepareReload = true; }});
    else
        PrepareReload = true;
}

bool TeamFighting::FireSkill(const std::shared_ptr<GirlSkill>& skill, bool bDraging, bool isKeybord,
                             std::optional<Vec2> dir) {
    if (!skill || skill->IsCDTime() || !skill->aimCfg) return false;
    if (isKeybord && skill->girlidx >= 0 &&
        !AimArea::CanCast(bDraging, skill->girlidx, skill->aimCfg.get(), /*isKeyboard=*/true, /*isAutoCast=*/true)) {
        MessageBox::FightMsg(Localization::Get("ui.UI_Fight.DontCastSkillTip"));
        return false;
    }
    if (IsReplacementWaiting(GetMember(skill->girlidx))) return false;

    // Must come before the cast: if the dash began within that call, MoveSkill would clear the
    // flag first and it would then stay set.
    NotifyBeginUseSkill(skill->skillId);
    FightSkillAim::On_JoystickCastSkill_(skill->skillId, skill->skillLevel, dir.value_or(Vec2()), /*range=*/0,
                                         skill->aimCfg, /*moveDir=*/{}, skill->girlidx, roomPlayer.lock());
    return true;
}

void TeamFighting::NotifyBeginUseSkill(int skillid) {
    if (skillid == MoveSkillId && IsOpen) IsCastMovingSkill = true;
}

void TeamFighting::MoveSkill() {
    isMoving = false;
    IsCastMovingSkill = false;
    IsCastMovingSkillSuccess = false;
    moveCount = 0;
}

bool TeamFighting::IsSkillMoving() const {
    return std::ranges::any_of(members, [](const Member& member) {
        const auto& dash = member->playerController->moveController;
        return member->IsOnField() && dash && dash->IsMove();
    });
}

void TeamFighting::ChangeMoveSkillCDRate() {
    if (!TeamMoveSkill || !leader) return;

    float cooldown = SkillData::GetSkillCD(MoveSkillId, 1, nullptr, /*realCD=*/true);
    const auto& unit = leader->playerController->DamageCom();
    const auto magic = unit ? unit->GetSkillMagic(MoveSkillId, 1) : nullptr;
    // A positive cool-down on the leader's own skill takes precedence over the configured one.
    // Starting from this base, not from the current maxCD, keeps repeated calls from adding up.
    if (magic && magic->CDTime() > 0) cooldown = magic->CDTime();

    GirlSkill& skill = *TeamMoveSkill;
    const float old = std::max(MinMoveSkillCooldown, skill.maxCD);
    // A rate of 0.7 turns 10 seconds into 7, and 1.5 turns them into 15. A negative rate cuts 99
    // per cent, which the minimum then raises to 1 second.
    const float cut = MinusEvadeRecoverRate < 0 ? MaxMoveSkillCooldownCut : 1 - MinusEvadeRecoverRate;
    skill.maxCD = std::max(MinMoveSkillCooldown, cooldown - cooldown * cut);

    // The girls share one record of the charges, so the leader shortens it for all.
    const float saved = (old - skill.maxCD) * skill.curCD / old;
    // The running cool-down keeps its proportion: going from 10 to 7 seconds with 5 left saves
    // 1.5, so 3.5 of 7 remain.
    leader->playerController->ChangeSkillUseCountCDTime(MoveSkillId, -saved);
    if (skill.curCD > 0 && skill.currUseCount + 1 == skill.maxUseCount)
        skill.curCD = std::max(0.01f, skill.curCD - saved);
}

bool TeamFighting::GetSuppressStatus(int overVal) const {
    const auto level = FightConfig::GetCurrentInfo();
    // With a level at 5000 and `overVal` at 1000, a leader at 4000 or less is suppressed.
    return level && leader && level->BaseZDL - overVal >= leader->data->ZDL;
}

bool TeamFighting::TeamHaveState(emSpecialState state, const std::shared_ptr<TeamFighting>& team) {
    return TeamHaveState(std::span(&state, 1), team);
}

bool TeamFighting::TeamHaveState(std::span<const emSpecialState> slst, const std::shared_ptr<TeamFighting>& team) {
    const auto squad = team ? team : GetLocalTeam();
    if (!squad) return false;

    const auto isAffected = [&](const Member& member) {
        const auto has = [&](emSpecialState state) { return member->playerController->HasSpecialState(state); };
        return member->IsOnField() && std::ranges::any_of(slst, has);
    };
    // Girls who are dead or off the field count on neither side. With three living girls, two
    // affected ones give false; with none alive, the result is true.
    return std::ranges::count_if(squad->members, isAffected) == squad->AliveGirlCount;
}

float TeamFighting::GetEnergyRecoverySpeed() const {
    // The leader's rate alone stands for the squad, so there is no recovery while she is dead and
    // still holds the lead.
    if (!leader || leader->IsDead()) return 0;
    return leader->playerController->DamageCom()->skillEnergyInfo->EnergyRate[0] * SingleFighting::TimeChargeEnergy;
}
} // namespace Game
