#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/scene/Scene.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleUIInterface.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamFormation.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;

namespace {
constexpr float DefaultTeamRemainSeconds = 15;

int TacticalSkillOf(const TeamMember& member) {
    const auto& unit = member.playerController->DamageCom();
    return unit ? unit->tacticalSkill1Id : 0;
}
} // namespace

void TeamFighting::OnGirlDeath(const Member& member) {
    --AliveGirlCount;
    member->CancelReviveSteps();
    if (IsLocalTeam() && !member->data->IsAssist) UI_FightProxy::BanSkillByID(TacticalSkillOf(*member));

    if (member == leader) {
        if (PassLeadOn()) return;
        leader = GetMember(0);
    }
    ShowLeaderMoveSkill();
}

void TeamFighting::OnGirlRevive(const Member& member) {
    ++AliveGirlCount;
    if (IsLocalTeam()) UI_FightProxy::OpenSKillByID(TacticalSkillOf(*member));

    const auto first =
        std::ranges::find_if(members, [](const Member& girl) { return !girl->IsPet() && girl->IsOnField(); });
    if (first == members.end())
        leader = GetMember(0);
    else
        SetLeader(*first);
}

void TeamFighting::OnGirlDestroyed(const Member& member) {
    if (std::ranges::count(members, member) == 0) return;

    const Ref<SchoolPlayerController> girl = member->playerController;
    if (girl && !girl->isDealDead) DeathShield(girl);
    std::erase(members, member);
    CountAliveGirls();
    if (!PassLeadOn() && leader == member) leader = GetMember(0);
    if (!IsLocalTeam() || FightConfig::IsOnline() || !GameMode::instance) return;

    // Not at once, since the whole scene may be on its way out.
    constexpr float NextFrame = 0.001f;
    const auto lose = [] { GameMode::instance->GameEnd(emGameEndType::GET_PlayerDied); };
    if (AliveGirlCount > 0)
        Timer::Add(NextFrame, {GameMode::instance, SingleUIInterface::CloseGaps});
    else
        Timer::Add(NextFrame, {GameMode::instance, lose});
}

bool TeamFighting::ChangeLeader(const Callback<bool(const Member&)>& check) {
    const auto next = std::ranges::find_if(members, [&](const Member& girl) {
        return (!check || check(girl)) && !girl->IsPet() && girl->IsAlive() && !girl->data->IsAssist;
    });
    if (next == members.end()) return false;

    SetLeader(*next);
    ShowLeaderMoveSkill();
    return true;
}

// A girl who is switched out leads only if nobody on the field can; the level may still switch her in.
bool TeamFighting::PassLeadOn() {
    return ChangeLeader([](const Member& girl) { return girl->IsOnField(); }) || ChangeLeader();
}

void TeamFighting::SetLeader(const Member& member) {
    member->autoController->SetAutoMoveDirty();
    leader = member;
}

void TeamFighting::ShowLeaderMoveSkill() {
    if (leader) UI_Fight::SetSkillMoveInfo(this, leader->data->tacticalSkill2);
}

float TeamFighting::MaxTeamRemainTime() {
    return Online::FightConfig::GetCoopSetting("MaxTeamRemainTime", DefaultTeamRemainSeconds);
}

void TeamFighting::SetMemberEnabled(const Member& member, bool enabled, bool die) {
    if (!member || member->playerController->CurrHitPoint() < 1) return;
    if (!enabled && member == leader) {
        Logger::Error("can not set leader enabled.");
        return;
    }
    if (member->Object()->IsSwitchedOn() == enabled) return;

    SchoolPlayerController& girl = *member->playerController;
    member->Object()->SetActive(enabled);
    girl.IsHide = !enabled;
    if (enabled) {
        if (leader) member->MoveTo(leader->Position());
        ++AliveGirlCount;
    } else if (die) {
        girl.SetCurrHitPoint(0);
        girl.DealDie();
    } else {
        --AliveGirlCount;
    }
    UI_FightProxy::HideGirl(member->GetIdInTeam(), enabled);
}

TeamFighting::Member TeamFighting::AddMember(const std::shared_ptr<PlayerFightingData>& data) {
    const ObjectRef girl = NewGirlObject(center->Object()->Parent(), roomPlayer.lock()->index, memberCount());
    return members.emplace_back(girl->Add<TeamMember>()->Init(shared_from_this(), data, nullptr));
}

void TeamFighting::ChangeModel(Member cGirl, bool clear, bool isAssist) {
    if (!cGirl) cGirl = leader;
    if (!cGirl || std::ranges::count(members, cGirl) == 0) return;

    if (clear)
        RemoveMember(cGirl);
    else
        ReplaceBody(cGirl, isAssist);
}

void TeamFighting::DestroyBody(TeamMember& member) {
    const auto unit = member.playerController->DamageCom();
    Scene::Destroy(member.Object());
    if (unit) DamageCompentList::Instance().Remove(unit);
}

void TeamFighting::RemoveMember(const Member& member) {
    DestroyBody(*member);
    std::erase(members, member);
    CountAliveGirls();
    if (!PassLeadOn() && leader == member) leader = GetMember(0);
    TeamFormation::UpdateTeamMemberPosition(*this);
}

void TeamFighting::ReplaceBody(const Member& old, bool isAssist) {
    const ObjectRef body = NewGirlObject(old->Object()->Parent(), roomPlayer.lock()->index, old->data->Index);
    body->SetLocalPosition(old->Object()->LocalPosition());
    NewUnderfooting(body);
    const Member member = body->Add<TeamMember>();
    *std::ranges::find(members, old) = member;
    if (leader == old) leader = member;

    DestroyBody(*old);
    member->Init(shared_from_this(), old->data, nullptr);
    Equip(*member);
    member->playerController->SetMoveSkill(moveSkillCharges);
    IgnoreGirlsCollision(true);

    if (isAssist) {
        body->SetActive(false);
        if (const auto agent = member->playerController->navAgent) agent->SetEnabled(true);
    } else {
        leader = member;
        TeamFormation::UpdateTeamMemberPosition(*this);
    }
}

void TeamFighting::TakeHealthPack(int percent) {
    for (const Member& girl : std::vector(members)) {
        if (!girl->IsAlive() || girl->playerController->HasSpecialState(emSpecialState::ForbiddenHP)) continue;

        girl->playerController->OnGetHpPackage();
        const float bonus = girl->playerController->HpPackageRate();
        girl->playerController->AddHPByPer(static_cast<int>(static_cast<float>(percent) * (1 + bonus)));
    }
}

void TeamFighting::HidenSelf(bool bHiden, bool bInfluencesGuide, bool isAllRender, int paramHideSelfWeight) {
    for (const Member& member : GetAliveMemberList())
        member->playerController->character->HidenSelf(bHiden, bInfluencesGuide, isAllRender, paramHideSelfWeight);
}

void TeamFighting::HidenWeapon(bool bHiden, bool isKeepHide) {
    for (const Member& member : GetAliveMemberList())
        member->playerController->character->HidenWeapon(bHiden, isKeepHide);
}

void TeamFighting::OnEnterTeamTrigger(const Ref<GameTrigger>& entered) { trigger = entered; }

void TeamFighting::OnDealTeamTriggerEvent(const Ref<GameTrigger>& handled) {
    if (trigger == handled) trigger = nullptr;
}
} // namespace Game
