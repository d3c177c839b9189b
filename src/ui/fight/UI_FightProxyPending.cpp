/*
 * Gives the fight UI proxy its method bodies, so that callers link and each call ends in NOT_BUILT
 * with the method's own name. Arguments are left unnamed and unread, and no method here calls
 * another or stores anything, so calls may come in any order. When NOT_BUILT returns, the queries
 * hand back a value-initialised result: a null pointer, false or an empty list. Those return
 * statements are needed because running off the end of a non-void function is undefined behaviour.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/fight/UI_FightProxy.h"

// The result is a null shared_ptr, so a caller has to test it before reaching into the team.
// GetStateMachineTeam gives the same answer.
auto Game::UI_FightProxy::GetUILocalTeam() -> std::shared_ptr<Game::TeamFighting> {
    NOT_BUILT("GetUILocalTeam");
    return {};
}

auto Game::UI_FightProxy::GetStateMachineTeam() -> std::shared_ptr<Game::TeamFighting> {
    NOT_BUILT("GetStateMachineTeam");
    return {};
}

// Code that branches on this takes the not-a-server side, since the result is false in every
// process.
auto Game::UI_FightProxy::IsServer() -> bool {
    NOT_BUILT("IsServer");
    return {};
}

auto Game::UI_FightProxy::SetUIFightEnable(bool) -> void { NOT_BUILT("SetUIFightEnable"); }

auto Game::UI_FightProxy::ShowAll() -> void { NOT_BUILT("ShowAll"); }

auto Game::UI_FightProxy::HideAll() -> void { NOT_BUILT("HideAll"); }

auto Game::UI_FightProxy::ShowContent() -> void { NOT_BUILT("ShowContent"); }

auto Game::UI_FightProxy::HideContent() -> void { NOT_BUILT("HideContent"); }

auto Game::UI_FightProxy::ShowMoveJoy() -> void { NOT_BUILT("ShowMoveJoy"); }

auto Game::UI_FightProxy::HideMoveJoy() -> void { NOT_BUILT("HideMoveJoy"); }

auto Game::UI_FightProxy::ReflashUI() -> void { NOT_BUILT("ReflashUI"); }

// Stays false even straight after ShowContent, because neither ShowContent nor HideContent records
// anything for it to read.
auto Game::UI_FightProxy::ContentIsActive() -> bool {
    NOT_BUILT("ContentIsActive");
    return {};
}

// StartFight and StopFight leave no state behind, so this gives false before, during and after a
// fight.
auto Game::UI_FightProxy::CanFight() -> bool {
    NOT_BUILT("CanFight");
    return {};
}

auto Game::UI_FightProxy::MoveJoyIsActive() -> bool {
    NOT_BUILT("MoveJoyIsActive");
    return {};
}

auto Game::UI_FightProxy::WarnStart() -> void { NOT_BUILT("WarnStart"); }

auto Game::UI_FightProxy::WarnStop() -> void { NOT_BUILT("WarnStop"); }

auto Game::UI_FightProxy::Warning() -> void { NOT_BUILT("Warning"); }

auto Game::UI_FightProxy::ShowMsg(const std::string&, float) -> void { NOT_BUILT("ShowMsg"); }

auto Game::UI_FightProxy::ShowStoryMsg(const std::string&) -> void { NOT_BUILT("ShowStoryMsg"); }

auto Game::UI_FightProxy::OnSkillCutIn(const std::string&) -> void { NOT_BUILT("OnSkillCutIn"); }

// SetObjDieActive(true) followed by this call still gives false, as the setter drops its argument.
auto Game::UI_FightProxy::GetObjDieActiveSelf() -> bool {
    NOT_BUILT("GetObjDieActiveSelf");
    return {};
}

auto Game::UI_FightProxy::SetObjDieActive(bool) -> void { NOT_BUILT("SetObjDieActive"); }

auto Game::UI_FightProxy::GetFightKillAniInstance() -> Engine::Ref<Game::FightKillAni> {
    NOT_BUILT("GetFightKillAniInstance");
    return {};
}

auto Game::UI_FightProxy::ShowTime(bool) -> void { NOT_BUILT("ShowTime"); }

auto Game::UI_FightProxy::ShowOrHideTime(bool) -> void { NOT_BUILT("ShowOrHideTime"); }

auto Game::UI_FightProxy::ShowGameTime(int) -> void { NOT_BUILT("ShowGameTime"); }

auto Game::UI_FightProxy::TimeUp() -> void { NOT_BUILT("TimeUp"); }

// Returned by value and empty, so a loop over it runs zero times, also after SetSkill.
auto Game::UI_FightProxy::GetSkills() -> std::vector<Engine::Ref<Game::FightSkillAim>> {
    NOT_BUILT("GetSkills");
    return {};
}

auto Game::UI_FightProxy::SetSkill(const std::shared_ptr<Game::GirlInfo>&) -> void { NOT_BUILT("SetSkill"); }

// The optional lets a caller use a skill without giving a point; an empty optional and a filled
// one take the same path here.
auto Game::UI_FightProxy::OnUseSkillByIdx(int, std::optional<Engine::Vec2>) -> void { NOT_BUILT("OnUseSkillByIdx"); }

auto Game::UI_FightProxy::OnFightSkillUpdate(int, float) -> void { NOT_BUILT("OnFightSkillUpdate"); }

auto Game::UI_FightProxy::BanSkillByID(int) -> void { NOT_BUILT("BanSkillByID"); }

auto Game::UI_FightProxy::OpenSKillByID(int) -> void { NOT_BUILT("OpenSKillByID"); }

auto Game::UI_FightProxy::StopFight() -> void { NOT_BUILT("StopFight"); }

auto Game::UI_FightProxy::UpdateAutoFight(bool) -> void { NOT_BUILT("UpdateAutoFight"); }

auto Game::UI_FightProxy::ChangeGirl(int, int) -> void { NOT_BUILT("ChangeGirl"); }

auto Game::UI_FightProxy::HideGirl(int, bool) -> void { NOT_BUILT("HideGirl"); }

// The DamageCompent pointer is neither dereferenced nor kept, so null is accepted and nothing
// depends on how long the object lives.
auto Game::UI_FightProxy::HaveBuffState(int, const std::string&, int, int, Game::DamageCompent*) -> void {
    NOT_BUILT("HaveBuffState");
}

auto Game::UI_FightProxy::RemoveBuff(int, int) -> void { NOT_BUILT("RemoveBuff"); }

// The team arrives as a raw const pointer, which passes no ownership. Neither this method nor the
// shield and resurrection ones below read through it.
auto Game::UI_FightProxy::HpShake(const Game::TeamFighting*, int, float) -> void { NOT_BUILT("HpShake"); }

auto Game::UI_FightProxy::ShieldBreak(const Game::TeamFighting*) -> void { NOT_BUILT("ShieldBreak"); }

auto Game::UI_FightProxy::PickShield(const Game::TeamFighting*, int) -> void { NOT_BUILT("PickShield"); }

auto Game::UI_FightProxy::ShieldShake(const Game::TeamFighting*, float) -> void { NOT_BUILT("ShieldShake"); }

auto Game::UI_FightProxy::OnResurrection(const Game::TeamFighting*) -> void { NOT_BUILT("OnResurrection"); }

auto Game::UI_FightProxy::ShowUIFightPvp(bool) -> void { NOT_BUILT("ShowUIFightPvp"); }

auto Game::UI_FightProxy::StartFight() -> void { NOT_BUILT("StartFight"); }

auto Game::UI_FightProxy::CheckUIStatus() -> void { NOT_BUILT("CheckUIStatus"); }
