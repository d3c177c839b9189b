/*
 * Handles a girl's wait after the squad's shield has broken, and her return to the fight after a
 * fall. A hit on one girl during the wait restarts it for the squad's living girls. A revival is a
 * chain: OnlineRevive restores her and sets IsInRevive, delayed steps follow one another through a
 * single timer, and CheckReviveOver has to be called repeatedly until it sees her up and gives her
 * weapon and controller back. Where she stands up depends on the mode, and an online client
 * prefers the position synced by the server.
 */
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/CharacterMover.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/settings/GSetting.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/bots/IFightBot.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/team/GrowUpData.h"
#include "game/online/team/OccupyData.h"
#include "game/online/units/DamageStatus.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;

namespace {
constexpr int ReviveHpPercent = 50;
constexpr float DefaultRescueSeconds = 5;

constexpr int ReviveSkill = 400001;
constexpr int AfterReviveSkill = 400002;
constexpr int DownedSkill = 5431;

// Has to outlast ReappearSeconds: she is hidden for 1 second while the circle shows for 1.5, so
// the two overlap by half a second.
constexpr float ReviveCircleSeconds = 1.5f;
constexpr float ReappearSeconds = 1;
// Counted from the revival on both paths. Reappear comes after ReappearSeconds and so waits only 5
// - 1 = 4 seconds more, which means this value must stay the larger one.
constexpr float AfterReviveSeconds = 5;
constexpr float MaxGetUpRealSeconds = 4;

// Around the birth place, by place in the squad.
constexpr Vec3 ReviveOffsets[] = {{0, 0, 1.3f}, {-1.1f, 0, -0.65f}, {1.1f, 0, -0.65f}};

// Returns a place beside a leader, at another side of her for each player, so that nobody stands inside another girl.
Vec3 PlaceBeside(const TeamMember& leader, int playerIndex) {
    constexpr float Metres = 1.2f;
    constexpr float DegreesForPlayer = 75;

    // The angle is taken from the world's forward axis, not from the way the leader faces. Player
    // 1 gets 75 degrees and player 5 gets 375, which is 15. Sides repeat only from index 24 on,
    // because 24 * 75 makes five full turns.
    const Vec3 way = Rotation::FromAngles(0, DegreesForPlayer * static_cast<float>(playerIndex), 0) * Vec3::Forward;
    return Navigation::Straight(leader.Position(), leader.Position() + way * Metres).end;
}

// Returns a place beside the living leader of the same side who is farthest from this squad's.
std::optional<Vec3> PlaceBesideFarthestAlly(const TeamFighting& team) {
    const auto me = team.roomPlayer.lock();
    if (!me || !team.leader) return std::nullopt;

    Ref<TeamMember> farthest;
    float largest = 0;
    for (const auto& player : Fight::Players()) {
        const auto& ally = player->team->leader;
        if (player == me || player->teamId != me->teamId || !ally || ally->IsDead()) continue;

        const float squared = (ally->Position() - team.leader->Position()).SquaredLength();
        // Squared lengths sort like lengths, so no root is needed. As the search starts from 0, an
        // ally on the very same spot is passed over, and of two equally far the first is kept.
        if (squared <= largest) continue;
        largest = squared;
        farthest = ally;
    }
    if (!farthest) return std::nullopt;
    return PlaceBeside(*farthest, me->index);
}
} // namespace

void TeamMember::ShieldBreak() {
    StartRepairWait();
    const auto unit = playerController->DamageCom();
    unit->DoAutoCast(emAutoSKillType::emKAUTOSKILL_TYPE_SHIELDBREAKORRESET_SELF, unit.get(), /*nSourceSkillId=*/-1,
                     unit.get());
    if (const auto player = teamFighting->roomPlayer.lock(); player && FightConfig::IsServer())
        player->bBreakShield = true;
}

void TeamMember::StartRepairWait() {
    IsSafe = false;
    ShieldRepair = {.hitPoints = playerController->CurrHitPoint(), .secondsLeft = teamFighting->resetShieldTime};
}

void TeamMember::UpdateSafeState(float deltaTime) {
    if (!teamFighting->ShieldBreak) return;
    if (!ShieldRepair) StartRepairWait(); // she has joined since the shield broke

    // The measure is her hit points when the wait began. If it began at 800, a fall to 750
    // restarts the wait of each living girl from her own current hit points and takes IsSafe back.
    if (playerController->CurrHitPoint() < ShieldRepair->hitPoints) {
        for (const auto& girl : teamFighting->members)
            if (girl->IsAlive()) girl->StartRepairWait();
    } else if (ShieldRepair->secondsLeft > 0) {
        ShieldRepair->secondsLeft -= deltaTime;
    }
    if (ShieldRepair->secondsLeft <= 0) IsSafe = true;
}

void TeamMember::Revive() { playerController->AddHPByPer(ReviveHpPercent); }

void TeamMember::OnlineRevive(bool IsTeam) {
    // A step left over from an earlier revival would otherwise fire into this one, for instance
    // casting the closing skill too early.
    CancelReviveSteps();
    if (FightConfig::isTeamFight()) AnnounceTeamFightRevive();
    GirlRescueTime = 0;
    DeathPos.reset();

    SchoolPlayerController& girl = *playerController;
    girl.Revive(IsTeam);
    girl.AfterRevive();
    girl.InRevive();
    girl.CastSkill(ReviveSkill, 1);
    // She gets up without her weapon where she lies, but keeps it at a revive point.
    // CheckReviveOver shows it again in both cases.
    girl.character->HidenWeapon(/*hide=*/!IsTeam);
    if (FightConfig::IsServer())
        girl.DamageCom()->damageStatus->GetStatusRevive().OnRevive();
    else
        girl.DamageCom()->RemoveStateSkillEffect(DownedSkill, /*isFloating=*/true);

    if (IsTeam) {
        ReviveAtRevivePoint();
    } else {
        girl.character->PlayAnimation("online_die_c");
        ReviveStepLater(AfterReviveSeconds, &TeamMember::CastAfterReviveSkill);
    }

    IsInRevive = true;
    beginReviveTime = Time::Real();
    SetMoveDirection({});
    SetAttackEnd({});
    if (ECBotControl) ECBotControl->OnRevive();
    if (girl.navAgent) girl.navAgent->SetEnabled(teamFighting->bAutoController);
}

void TeamMember::AnnounceTeamFightRevive() {
    playerController->character->HidenSelf(/*hide=*/false, /*influencesShadow=*/false);
    const auto player = teamFighting->roomPlayer.lock();
    const auto growth = player ? player->growUpData : nullptr;
    // Without an online client's role, the reload is finished here, and only if the magazine is
    // empty. A client just follows up and closes the notice for its own squad.
    if (!FightConfig::IsOnlineClient()) {
        if (growth && growth->curAmmo <= 0) growth->OnReviveEnd(); // her fall has cut the reload off
        return;
    }

    if (growth) growth->OnReviveEndClient();
    if (teamFighting->IsLocalTeam()) Lua::Call("UI.Call", "UI_KillInfo", "EndRevive");
}

// The room server chooses the place, and sends it with the revival. A client shows only a circle there at first.
void TeamMember::ReviveAtRevivePoint() {
    DamageCompent& unit = *playerController->DamageCom();
    Vec3 point = GetRevivePosById();
    if (FightConfig::IsOnlineClient()) {
        Online::DamageStatusPosition& record = unit.damageStatus->GetStatusPosition();
        // If no position has been synced, the client keeps the place it worked out itself. Writing
        // the result back makes the record agree with where she is put.
        if (record.hasSync) point = record.position;
        record.position = point;
        Object()->SetActive(false);
    }
    MoveTo(point);

    if (FightConfig::IsOnlineClient()) {
        playerController->PlayOnlineEffect(Def::GetPath(Def::online_revive_circle), ReviveCircleSeconds,
                                           /*isFree=*/true);
    } else {
        unit.SyncPosition();
    }
    ReviveStepLater(ReappearSeconds, &TeamMember::Reappear);
}

void TeamMember::Reappear() {
    Object()->SetActive(true);
    playerController->character->PlayAnimation("online_revive");
    ReviveStepLater(AfterReviveSeconds - ReappearSeconds, &TeamMember::CastAfterReviveSkill);
}

void TeamMember::CastAfterReviveSkill() { playerController->CastSkill(AfterReviveSkill, 1); }

// There is room for one timer id, so only one step may be pending. A second call before the first
// step has fired would lose its id, and CancelReviveSteps could no longer drop it. Reappear can
// call this because its own timer has just fired.
void TeamMember::ReviveStepLater(float seconds, void (TeamMember::*step)()) {
    reviveTimer = Timer::Add(seconds, {this, step});
}

void TeamMember::CancelReviveSteps() {
    if (reviveTimer != 0) Timer::Delete(std::exchange(reviveTimer, 0));
}

Vec3 TeamMember::GetRevivePosById() const {
    // The cases go from special to general: a point for each player in occupy mode, then a place
    // beside an ally in a team fight, then the birth place, which also serves a team fight without
    // a living ally.
    if (const auto player = teamFighting->roomPlayer.lock(); player && FightConfig::isOccupy()) {
        const Online::OccupyData& points = Online::OccupyData::Current();
        points.RefreshGuider(/*hide=*/false, player->index);
        return points.GetBronPos(player->index);
    }

    if (const auto ally = FightConfig::isTeamFight() ? PlaceBesideFarthestAlly(*teamFighting) : std::nullopt)
        return *ally;

    const int place = GetIdInTeam();
    // The offsets lie about 1.3 metres from the birth place and 2.2 from each other. Place 1 gives
    // bornPos + (-1.1, 0, -0.65); from place 3 on she gets the birth place itself.
    return teamFighting->bornPos + (place < std::ssize(ReviveOffsets) ? ReviveOffsets[place] : Vec3());
}

void TeamMember::CheckReviveOver() {
    if (!IsInRevive) return;

    SchoolPlayerController& girl = *playerController;
    const StateInfo state = girl.animator() ? girl.animator()->Current() : StateInfo();
    const bool isUp = (state.Is("online_revive") || state.Is("online_die_c")) && state.share > 1;
    // A share above 1 means that the animation has played through. The limit of 4 real seconds
    // ends the revival even if the animation was replaced or never began, since she would
    // otherwise stay in it.
    if (!isUp && Time::Real() - beginReviveTime < MaxGetUpRealSeconds) return;

    girl.character->HidenWeapon(/*hide=*/false);
    girl.ReviveEnd();
    IsInRevive = false;
    girl.characterController()->SetEnabled(true);
    girl.character->ChangeHeadAnimatorController({}, /*runTime=*/0);
}

void TeamMember::ReviveClear() {
    // The rescuer's link has to go first, while RescuedByWho still names her.
    if (RescuedByWho) RescuedByWho->RescueOne = nullptr;
    GirlRescueTime = 0;
    NextSendRescueTime = 0;
    DeathPos.reset();
    RescueOne = nullptr;
    RescuedByWho = nullptr;
    teamFighting->NextSendRemainTime = TeamFighting::MaxTeamRemainTime();
}

float TeamMember::NeedRescueTime() { return FightConfig::GetCoopSetting("NeedRescueTime", DefaultRescueSeconds); }
} // namespace Game
