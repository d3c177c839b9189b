/*
 * Switches the tactical skills of a fight between short and normal cool-downs. A key press or a
 * script flips the mode, which is then announced and written into the skills of the teams. In an
 * online fight, a client sends its request to the server and changes nothing until the answer
 * arrives through TouchSkillCD(bool).
 */
#include "game/combat/skills/SkillCDDebuger.h"
#include "engine/input/Input.h"
#include "game/combat/skills/SkillData.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/GmCommands.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/Utils.h"

REGISTER(Game::SkillCDDebuger)

namespace Game {
namespace {
using Online::FightConfig;

// In an online fight the room decides, else the package.
bool AreDeveloperCommandsAllowed() { return FightConfig::IsOnline() ? FightConfig::IsOpenGM : Utils::IsEnableGM(); }

// The running cool-down is cut to a moment rather than cleared, and the use count is set one below
// its maximum: 2 for a skill with three uses, 0 for one with a single use.
void Shorten(GirlSkill& skill) {
    constexpr float RestSeconds = 0.1f;
    skill.maxCD = SkillCDDebuger::ShortCDTime;
    skill.curCD = RestSeconds;
    skill.currUseCount = skill.maxUseCount - 1;
}
} // namespace

void SkillCDDebuger::Created() { Ins = this; }

void SkillCDDebuger::Frame() {
    // Pressing both keys in the same frame toggles once.
    if ((Engine::Input::KeyDown('k') || Engine::Input::KeyDown('q')) && AreDeveloperCommandsAllowed()) TouchSkillCD();
}

void SkillCDDebuger::SetShortCD(bool value) {
    if (Ins) Ins->SetIsDebug(value);
}

// Switching off needs no permission; a refused request to switch on leaves the mode off.
void SkillCDDebuger::SetIsDebug(bool value) { _isDebug = value && AreDeveloperCommandsAllowed(); }

void SkillCDDebuger::TouchSkillCD() {
    if (FightConfig::IsOnlineClient()) {
        Online::MessageShortCD::SendToServer();
        return;
    }

    SetIsDebug(!_isDebug);
    Announce();
}

void SkillCDDebuger::TouchSkillCD(bool isShort) {
    // A server or an offline game has already set its mode in the other overload, so the
    // announcement is for clients alone.
    if (!FightConfig::IsOnlineClient() || !FightConfig::IsOpenGM) return;

    _isDebug = isShort;
    Announce();
}

// Must run after the mode has changed, since both the message and the cool-downs follow _isDebug.
void SkillCDDebuger::Announce() {
    MessageBox::Simple(_isDebug ? "短CD模式" : "正常模式");
    ClearSkillCD(_isDebug);
}

void SkillCDDebuger::ClearSkillCD() {
    if (Ins) Ins->ClearSkillCD(/*clear=*/true);
}

void SkillCDDebuger::ClearSkillCD(bool clear) {
    // A server holds the skills of all teams; elsewhere just the local team is changed, if there
    // is one.
    if (FightConfig::IsServer())
        Fight::Ins->ForeachTeam([&](TeamFighting& team) { Deal(team, clear); });
    else if (const auto team = Fight::GetLocalTeam())
        Deal(*team, clear);
}

void SkillCDDebuger::Deal(TeamFighting& team, bool clear) {
    for (const auto& member : team.members) {
        if (!member || !member->data) continue;

        for (const auto& skill : {member->data->tacticalSkill1, member->data->tacticalSkill2}) {
            if (!skill) continue;

            if (clear)
                Shorten(*skill);
            else
                skill->maxCD = SkillData::GetSkillCD(skill->skillId, skill->skillLevel);
        }
    }
}
} // namespace Game
