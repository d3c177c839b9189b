#include "game/hud/screen/UI_FightProxy.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/modes/UI_BattleFight.h"
#include "game/hud/modes/UI_FightPvp.h"
#include "game/hud/modes/UI_FightVehicle.h"
#include "game/hud/notices/FightKill.h"
#include "game/hud/overlay/HUD.h"
#include "game/hud/screen/FightShieldEnergy.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/online/FightConfig.h"

namespace Game {
using Engine::Ref;
REGISTER(UI_FightProxy)
SCRIPT_LIMITS(UI_FightProxy).NilIfEmpty({"GetSkills"});

// Returns the fight screen, or null if there is none to talk to.
static Ref<UI_Fight> Screen() { return UI_FightProxy::IsServer() ? nullptr : UI_Fight::Ins; }

// Likewise, but only for the local squad.
static Ref<UI_Fight> ScreenOf(const TeamFighting* team) { return team && team->IsLocalTeam() ? Screen() : nullptr; }

std::shared_ptr<TeamFighting> UI_FightProxy::GetUILocalTeam() { return Fight::GetLocalTeam(); }

std::shared_ptr<TeamFighting> UI_FightProxy::GetStateMachineTeam() { return Fight::GetLocalTeam(); }

bool UI_FightProxy::IsServer() { return Online::FightConfig::IsServer(); }

// Showing and hiding

void UI_FightProxy::SetUIFightEnable(bool show) {
    if (Screen()) UI_Fight::SetUIFightEnable(show);
}

void UI_FightProxy::ShowAll() {
    if (Screen()) UI_Fight::ShowAll();
}

void UI_FightProxy::HideAll() {
    if (Screen()) UI_Fight::HideAll();
}

void UI_FightProxy::ShowContent() {
    if (Screen()) UI_Fight::ShowContent();
}

void UI_FightProxy::HideContent() {
    if (Screen()) UI_Fight::HideContent();
}

void UI_FightProxy::ShowMoveJoy() {
    if (Screen()) UI_Fight::ShowMoveJoy();
}

void UI_FightProxy::HideMoveJoy() {
    if (Screen()) UI_Fight::HideMoveJoy();
}

void UI_FightProxy::ReflashUI() {
    if (Screen()) UI_Fight::ReflashUI();
}

bool UI_FightProxy::ContentIsActive() { return IsServer() || UI_Fight::ContentIsActive(); }

bool UI_FightProxy::CanFight() { return IsServer() || UI_Fight::CanFight(); }

bool UI_FightProxy::MoveJoyIsActive() { return IsServer() || UI_Fight::MoveJoyIsActive(); }

// Notices

void UI_FightProxy::WarnStart() {
    if (Screen()) UI_Fight::WarnStart();
}

void UI_FightProxy::WarnStop() {
    if (Screen()) UI_Fight::WarnStop();
}

void UI_FightProxy::Warning() {
    if (Screen()) UI_Fight::Warning();
}

void UI_FightProxy::ShowMsg(const std::string& msgId, float time) {
    if (Screen()) UI_Fight::ShowMsg(msgId, time);
}

void UI_FightProxy::ShowStoryMsg(const std::string& key) {
    if (Screen()) UI_Fight::ShowStoryMsg(key);
}

void UI_FightProxy::OnSkillCutIn(const std::string& imgPath) {
    if (const auto screen = Screen()) screen->OnSkillCutIn(imgPath);
}

bool UI_FightProxy::GetObjDieActiveSelf() { return Screen() && Screen()->objDie->IsSwitchedOn(); }

void UI_FightProxy::SetObjDieActive(bool flag) {
    if (const auto screen = Screen()) screen->objDie->SetActive(flag);
}

Ref<FightKillAni> UI_FightProxy::GetFightKillAniInstance() { return IsServer() ? nullptr : FightKillAni::Instance(); }

// The clock

void UI_FightProxy::ShowTime(bool show) {
    if (const auto screen = Screen()) screen->ShowTime(show);
}

void UI_FightProxy::ShowOrHideTime(bool beginTimer) {
    if (Screen()) UI_Fight::ShowOrHideTime(beginTimer);
}

void UI_FightProxy::ShowGameTime(int second) {
    if (Screen()) UI_Fight::ShowGameTime(second);
}

void UI_FightProxy::TimeUp() {
    if (!IsServer()) UI_Fight::TimeUp();
}

// Buttons

std::vector<Ref<FightSkillAim>> UI_FightProxy::GetSkills() {
    if (IsServer()) return {};
    return UI_Fight::GetSkills();
}

FightButtons UI_FightProxy::ButtonsForKeys() {
    if (UI_BattleFight::Ins) return UI_BattleFight::Ins->ButtonsForKeys();
    if (UI_FightVehicle::CanFight()) return UI_FightVehicle::ins->ButtonsForKeys();
    return Screen() ? UI_Fight::Ins->ButtonsForKeys() : FightButtons();
}

void UI_FightProxy::SetSkill(const GirlInfoPtr& girlInfo) {
    if (const auto screen = Screen()) screen->SetSkill(girlInfo, /*changeIdx=*/0);
}

void UI_FightProxy::OnUseSkillByIdx(int num, std::optional<Engine::Vec2> dir) {
    if (Screen()) UI_Fight::OnUseSkillByIdx(num, dir);
}

void UI_FightProxy::OnFightSkillUpdate(int idx, float deltaTime) {
    if (Screen()) UI_Fight::OnFightSkillUpdate(idx, deltaTime);
}

void UI_FightProxy::BanSkillByID(int skillid) {
    if (Screen()) UI_Fight::BanSkillByID(skillid);
}

void UI_FightProxy::OpenSKillByID(int skillid) {
    if (Screen()) UI_Fight::OpenSkillByID(skillid);
}

void UI_FightProxy::StopFight() {
    if (Screen()) UI_Fight::StopFight();
}

void UI_FightProxy::UpdateAutoFight(bool isAuto) {
    if (const auto screen = Screen()) screen->UpdateAutoFight(isAuto);
}

// Heads

void UI_FightProxy::ChangeGirl(int girlId, int attributeType) {
    if (const auto screen = Screen()) screen->ChangeGirl(girlId, attributeType, /*changeIdx=*/0);
}

void UI_FightProxy::HideGirl(int girlIdx, bool isHiden) {
    if (const auto screen = Screen()) screen->HideGirl(girlIdx, /*isShown=*/isHiden);
}

void UI_FightProxy::HaveBuffState(int girlidx, const std::string& iconPath, int skillId, int super,
                                  DamageCompent* dmg) {
    if (const auto screen = Screen()) screen->HaveBuffState(girlidx, iconPath, skillId, super, dmg);
}

void UI_FightProxy::RemoveBuff(int girlIdx, int skillId) {
    if (const auto screen = Screen()) screen->RemoveBuff(girlIdx, skillId);
}

void UI_FightProxy::HpShake(const TeamFighting* team, int idx, float rate) {
    if (ScreenOf(team)) UI_Fight::HpShake(idx, rate);
}

// The shield bar

void UI_FightProxy::ShieldBreak(const TeamFighting* team) {
    if (const auto screen = ScreenOf(team)) screen->ShieldBreak();
}

void UI_FightProxy::PickShield(const TeamFighting* team, int add) {
    if (const auto screen = ScreenOf(team)) screen->PickShield(add);
}

void UI_FightProxy::OnResurrection(const TeamFighting* team) {
    if (const auto screen = ScreenOf(team)) screen->OnResurrection();
}

void UI_FightProxy::ShieldShake(const TeamFighting* team, float rate) {
    const auto screen = ScreenOf(team);
    if (screen && screen->shieldEnergy) screen->shieldEnergy->ShieldShake(rate);
}

// Online screens

void UI_FightProxy::ShowUIFightPvp(bool val) {
    if (!IsServer() && UI_FightPvp::Ins) UI_FightPvp::Ins->Object()->SetActive(val);
}

void UI_FightProxy::StartFight() {
    if (!IsServer() && UI_BattleFight::Ins) UI_BattleFight::Ins->StartFight();
}

void UI_FightProxy::CheckUIStatus() {
    if (!HUD::ins || !HUD::ins->Object()->IsSwitchedOn()) Lua::Call("PvpClient.FixUIStatus");
}
} // namespace Game
