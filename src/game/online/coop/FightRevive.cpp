/*
 * Works off the list of fallen girls once per Update: a living helper within reach adds to a
 * girl's rescue time until she is revived, while a squad that is wholly down otherwise runs out of
 * time. Update rebuilds aliveMembers, which FindRescuer searches, then steps through deadList, and
 * afterwards takes out whoever CompleteRescue or CountDown put into RemoveList. Helper and fallen
 * girl point at each other through RescueOne and RescuedByWho, so FindRescuer and BreakOffRescue
 * change both links. Publish writes the result into the girl's damage status.
 */
#include "game/online/coop/FightRevive.h"
#include "core/events/Timer.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/units/DamageStatus.h"
#include <algorithm>

namespace Online {
using Game::TeamFighting, Game::TeamMember;

namespace {
void Publish(const TeamMember& girl, ReviveState state, float rescueTime = 0, float remainTime = 0) {
    girl.playerController->DamageCom()->damageStatus->GetStatusRevive().Update(state, rescueTime, remainTime);
}

// The fallen girl must have a DeathPos, which Step checks first. A distance equal to the range is
// already too far.
bool IsInReach(const TeamMember& rescuer, const TeamMember& fallen, float range) {
    return (rescuer.lastPosition - *fallen.DeathPos).Length() < range;
}

bool HasLivingRescuer(const FightRevive::Member& girl) { return girl->RescuedByWho && girl->RescuedByWho->IsAlive(); }

// The time gathered so far is kept for another girl, who may take over in the same step.
void BreakOffRescue(TeamMember& girl) {
    // The caller must have checked that RescuedByWho is set.
    const TeamFighting& team = *girl.teamFighting;
    if (team.IsTeamDead)
        Publish(girl, ReviveState::TeamDead, /*rescueTime=*/0, team.TeamRemainTime);
    else
        Publish(girl, ReviveState::Dead);

    // With the time kept above zero, the next helper's first step publishes at once.
    girl.NextSendRescueTime = 0;
    girl.RescuedByWho->RescueOne = nullptr;
    girl.RescuedByWho = nullptr;
}
} // namespace

std::shared_ptr<FightRevive> FightRevive::Ins = std::make_shared<FightRevive>();

FightRevive::FightRevive()
    : MemberRescueRange(TeamFighting::MemberRescueRange), TeamRescueRange(TeamFighting::TeamRescueRange) {}

// Overwrites the object in place, so copies of the Ins pointer stay good.
void FightRevive::Reset() { *Ins = FightRevive(); }

void FightRevive::Add(const Member& girl) {
    if (std::ranges::find(deadList, girl) == deadList.end()) deadList.push_back(girl);
}

void FightRevive::Remove(const Member& girl) { std::erase(deadList, girl); }

bool FightRevive::HoldCountdown(const std::shared_ptr<TeamFighting>& team) {
    constexpr float HoldSeconds = 2;
    if (std::ranges::find(heldTeams, team) != heldTeams.end()) return false;

    heldTeams.push_back(team);
    team->NeedMoneyForLive = true;
    // The flag makes Step pass over the fallen squad until the timer clears it. The callback owns
    // a reference, so the squad outlives the wait.
    Game::Timer::Add(HoldSeconds, [team] {
        team->NeedMoneyForLive = false;
        std::erase(Ins->heldTeams, team);
    });
    return true;
}

const std::vector<FightRevive::Member>& FightRevive::GetAliveMemberPos(Players players) {
    aliveMembers.clear();
    for (const auto& player : players)
        for (const Member& girl : player->team->members)
            if (girl->IsAlive()) aliveMembers.push_back(girl);
    return aliveMembers;
}

void FightRevive::Update(float deltaTime, Players players) {
    if (deadList.empty()) return;

    RemoveList.clear();
    GetAliveMemberPos(players);
    // A revival casts skills, which may let another girl fall.
    for (std::size_t i = 0; i < deadList.size(); ++i) Step(Member(deadList[i]), deltaTime);

    // Erasing inside the loop would shift the indexes and skip a girl, so removal waits until
    // here.
    for (const Member& girl : RemoveList) Remove(girl);
}

void FightRevive::Step(const Member& girl, float deltaTime) {
    if (!girl || !girl->DeathPos || !girl->teamFighting) return;
    TeamFighting& team = *girl->teamFighting;
    // Covers a squad on hold as well as one that is already lost: neither is rescued nor counted
    // down.
    if (team.IsTeamDead && team.NeedMoneyForLive) return;

    const float range = team.IsTeamDead ? TeamRescueRange : MemberRescueRange;
    if (HasLivingRescuer(girl) && IsInReach(*girl->RescuedByWho, *girl, range)) {
        GoOnRescuing(girl, deltaTime);
        return;
    }

    // The link is still set, but the helper has died or walked off. It must go before the search,
    // which passes over helpers who are tied to another girl.
    if (girl->RescuedByWho) BreakOffRescue(*girl);
    FindRescuer(girl, range);
    if (team.IsTeamDead && !team.IsBeRescued) CountDown(team, deltaTime);
}

void FightRevive::GoOnRescuing(const Member& girl, float deltaTime) {
    TeamFighting& team = *girl->teamFighting;
    girl->GirlRescueTime += deltaTime;
    if (team.IsTeamDead) team.IsBeRescued = true;

    // The mark starts at 0 and rises by 1, so with steps of 0.0625 s the records go out at 0.0625,
    // 1.0625 and 2.0625 s.
    if (girl->GirlRescueTime > girl->NextSendRescueTime) {
        Publish(*girl, team.IsTeamDead ? ReviveState::MulRevive : ReviveState::SingleRevive, girl->GirlRescueTime);
        girl->NextSendRescueTime += 1;
    }
    if (girl->GirlRescueTime >= TeamMember::NeedRescueTime()) CompleteRescue(girl);
}

void FightRevive::CompleteRescue(const Member& girl) {
    TeamFighting& team = *girl->teamFighting;
    girl->OnlineRevive(/*IsTeam=*/false);
    RemoveList.push_back(girl);

    // One revival ends the danger for the whole squad, so the others go back to waiting singly.
    // This reads IsTeamDead, which is therefore reset only at the end.
    for (const Member& other : team.members)
        if (team.IsTeamDead && other != girl) Publish(*other, ReviveState::Dead);
    Publish(*girl, ReviveState::Alive);

    if (const auto rescuer = girl->RescuedByWho->teamFighting->roomPlayer.lock()) ++rescuer->RescueTimes;
    if (const auto rescued = team.roomPlayer.lock()) ++rescued->BeRescuedTimes;
    ++girl->BeRescuedTimes;

    girl->ReviveClear();
    team.IsTeamDead = false;
    team.IsBeRescued = false;
}

// Takes the first match in list order, not the nearest, and only links the two; time is gathered
// from the next step on. Without a match the gathered time is lost.
void FightRevive::FindRescuer(const Member& girl, float range) {
    const auto rescuer = std::ranges::find_if(aliveMembers, [&](const Member& other) {
        return IsInReach(*other, *girl, range) && (!other->RescueOne || other->RescueOne == girl);
    });
    if (rescuer != aliveMembers.end()) {
        girl->RescuedByWho = *rescuer;
        (*rescuer)->RescueOne = girl;
        return;
    }

    girl->GirlRescueTime = 0;
    TeamFighting& team = *girl->teamFighting;
    // Another girl of the squad may still have a helper, and then the countdown must stay stopped.
    if (std::ranges::none_of(team.members, HasLivingRescuer)) team.IsBeRescued = false;
}

// Runs for each girl of the squad, so each takes her share of the step.
void FightRevive::CountDown(TeamFighting& team, float deltaTime) {
    // With three girls down and a step of 0.03 s, each call takes off 0.01 s.
    team.TeamRemainTime -= deltaTime / static_cast<float>(std::max(team.memberCount(), 1));
    if (team.TeamRemainTime < team.NextSendRemainTime) {
        for (const Member& girl : team.members)
            Publish(*girl, ReviveState::TeamDead, /*rescueTime=*/0, team.TeamRemainTime);
        team.NextSendRemainTime -= 1;
    }
    if (team.TeamRemainTime > 0) return;

    // IsTeamDead stays set, so with this flag Step skips the squad's other girls for the rest of
    // the pass.
    team.NeedMoneyForLive = true;
    for (const Member& girl : team.members) {
        girl->ReviveClear();
        RemoveList.push_back(girl);
        Publish(*girl, ReviveState::TeamAlreadyDead);
        girl->Object()->SetActive(false);
    }
}
} // namespace Online
