// The cool-downs and charges that a girl's skill buttons show.
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"

using namespace Engine;
using namespace Game;
using Online::FightConfig;

namespace {
constexpr int MoveSkillId = SchoolBaseController::MoveSkillId;

bool Holds(const GirlSkillPtr& button, int skillId) { return button && button->skillId == skillId; }

// A client's dash shuts the room server's gate, so that no report from before the dash reopens the client's own. That
// lasts until no girl is about to cast it any more, be it cast or interrupted.
bool ReopenMoveGate(TeamFighting& squad) {
    const auto isCasting = [](const Ref<TeamMember>& member) {
        const SchoolPlayerController& girl = *member->playerController;
        return girl.tacticsSkillId == MoveSkillId && (girl.IsSkill() || girl.GetIsInEvadeState());
    };
    if (!squad.move_sync) squad.move_sync = std::ranges::none_of(squad.members, isCasting);
    return squad.move_sync;
}

// The room server derives the button from the girl's use counts, and sends it to her player.
void PublishButton(SchoolPlayerController& girl, GirlSkill& button) {
    const int skillId = button.skillId;
    button.curCD = Clamp(girl.GetNextCanCastTime(skillId) - Time::Now(), 0, button.maxCD);
    button.currUseCount = girl.UpdateCurrUseCount(skillId);

    TeamMember& member = *girl.member;
    Online::PlayerStatusCD& record = girl.RoomPlayer()->playerStatus->PlayerCD();
    if (skillId != MoveSkillId) {
        member.RepairSkill();
        if (button.curCD > 0 || member.main_sync)
            record.Update(skillId, button.curCD, member.GetIdInTeam(), member.main_syncVersion(), button.currUseCount);
    } else if (member.IsLeader() && ReopenMoveGate(*member.teamFighting)) {
        record.Update(skillId, girl.GetCurrCD(skillId), member.GetIdInTeam(), member.move_syncVersion(),
                      button.currUseCount);
    }
}

// Everybody else counts the button down, but never ahead of the girl's next allowed cast.
void CountButtonDown(SchoolPlayerController& girl, GirlSkill& button) {
    const float step = Time::StepLength();
    button.curCD = std::max(button.curCD, step + girl.GetNextCanCastTime(button.skillId) - Time::Now());
    if (button.curCD <= 0) return;
    button.curCD -= step;
    if (button.curCD > 0) return;

    // A client gets the charges of the move skill from the server.
    const bool regainsCharge = button.skillId != MoveSkillId || !FightConfig::IsOnlineClient();
    if (regainsCharge && !button.IsMaxUseCount()) ++button.currUseCount;
    button.curCD = button.IsMaxUseCount() ? 0 : button.maxCD;
}

void UpdateSkillCD(SchoolPlayerController& girl, const GirlSkillPtr& button) {
    if (!button) return;
    if (FightConfig::IsServer())
        PublishButton(girl, *button);
    else
        CountButtonDown(girl, *button);
}
} // namespace

void SchoolPlayerController::UpdateSkillCDs() {
    UpdateSkillCD(*this, fightingData->tacticalSkill1);
    if (const auto& automatic = member->autoController; automatic && automatic->IsReplaceSkill())
        UpdateSkillCD(*this, automatic->GetReplaceSkill());
}

void SchoolPlayerController::TeamUpdateSkillCD() {
    if (const auto team = Team()) UpdateSkillCD(*this, team->TeamMoveSkill);
}

void SchoolPlayerController::EnterCD(bool success, int skillId, int girlIndex, bool isLocal, bool isMoveSkill) {
    if (FightConfig::IsServer() || !isLocal) {
        OnNotifyUseSkillRet(success, skillId, girlIndex);
        return;
    }

    if (UI_Fight::Ins) UI_Fight::Ins->OnNotifyUseSkillRet(success, skillId, girlIndex);
    if (Holds(fightingData->tacticalSkill1, skillId)) fightingData->tacticalSkill1->EnterCD();
    if (success && isMoveSkill) {
        Team()->TeamMoveSkill->EnterCD();
        LevelAchieve::DashSkillCount(-1);
    }
}

void SchoolPlayerController::OnNotifyUseSkillRet(bool success, int skillId, int) {
    TeamFighting& team = *member->teamFighting;
    if (!success) {
        if (++team.moveCount >= team.AliveGirlCount) team.IsCastMovingSkill = false; // nobody has moved
        return;
    }
    if (skillId == MoveSkillId) {
        if (team.IsCastMovingSkill) team.IsCastMovingSkillSuccess = true;
        return;
    }

    const auto& automatic = member->autoController;
    if (Holds(fightingData->tacticalSkill1, skillId))
        fightingData->tacticalSkill1->EnterCD();
    else if (automatic && Holds(automatic->GetReplaceSkill(), skillId))
        automatic->GetReplaceSkill()->EnterCD();
}

void SchoolPlayerController::ReduceSkillCD(float seconds) {
    if (IsAlive()) DamageCom()->ReduceSkillCD(seconds, /*isRate=*/false, /*ignoreMoveSkill=*/true);
}
