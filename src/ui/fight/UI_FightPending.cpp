/*
 * Supplies linkable bodies for UI_Fight, covering visibility, messages, skills, auto-fight,
 * character heads and lifecycle hooks. Apart from the empty constructor and destructor, a call
 * passes its method name to NOT_BUILT. Methods with a result then return a value-initialised one:
 * false, an empty vector, a null raw pointer or a default Ref. The bodies neither call each other
 * nor share state, so showing something does not affect what a later query returns.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/fight/UI_Fight.h"

// The qualified name requires PetPanel to have been declared in Game beforehand. Defining it here,
// above the constructor and destructor, makes the type complete for both, which matters to any
// owning smart pointer that has to delete a PetPanel. Keep it above them.
class Game::PetPanel {};

Game::UI_Fight::UI_Fight() {}

// Members are still destroyed after this empty body, in reverse order of declaration. Being
// defined out of line puts that destruction after the PetPanel definition.
Game::UI_Fight::~UI_Fight() {}

auto Game::UI_Fight::SetUIFightEnable(bool) -> void { NOT_BUILT("SetUIFightEnable"); }

auto Game::UI_Fight::ShowAll() -> void { NOT_BUILT("ShowAll"); }

auto Game::UI_Fight::HideAll() -> void { NOT_BUILT("HideAll"); }

auto Game::UI_Fight::ShowContent() -> void { NOT_BUILT("ShowContent"); }

auto Game::UI_Fight::HideContent() -> void { NOT_BUILT("HideContent"); }

auto Game::UI_Fight::ShowMoveJoy() -> void { NOT_BUILT("ShowMoveJoy"); }

auto Game::UI_Fight::HideMoveJoy() -> void { NOT_BUILT("HideMoveJoy"); }

// Returns false whether ShowMoveJoy or HideMoveJoy was called last, since neither stores a state.
auto Game::UI_Fight::MoveJoyIsActive() -> bool {
    NOT_BUILT("MoveJoyIsActive");
    return {};
}

auto Game::UI_Fight::ContentIsActive() -> bool {
    NOT_BUILT("ContentIsActive");
    return {};
}

auto Game::UI_Fight::ReflashUI() -> void { NOT_BUILT("ReflashUI"); }

auto Game::UI_Fight::ShowTime(bool) -> void { NOT_BUILT("ShowTime"); }

auto Game::UI_Fight::ShowOrHideTime(bool) -> void { NOT_BUILT("ShowOrHideTime"); }

auto Game::UI_Fight::ShowGameTime(int) -> void { NOT_BUILT("ShowGameTime"); }

auto Game::UI_Fight::TimeUp() -> void { NOT_BUILT("TimeUp"); }

auto Game::UI_Fight::ShowMsg(const std::string&, float) -> void { NOT_BUILT("ShowMsg"); }

auto Game::UI_Fight::ShowStoryMsg(const std::string&) -> void { NOT_BUILT("ShowStoryMsg"); }

auto Game::UI_Fight::SetProcess(float) -> void { NOT_BUILT("SetProcess"); }

auto Game::UI_Fight::WarnStart() -> void { NOT_BUILT("WarnStart"); }

auto Game::UI_Fight::WarnStop() -> void { NOT_BUILT("WarnStop"); }

auto Game::UI_Fight::Warning() -> void { NOT_BUILT("Warning"); }

auto Game::UI_Fight::OnSkillCutIn(const std::string&) -> void { NOT_BUILT("OnSkillCutIn"); }

// Empty braces give a vector with no elements. A range loop over the result runs zero times, but
// taking its first element would be undefined behaviour, so check for empty first.
auto Game::UI_Fight::GetSkills() -> std::vector<Engine::Ref<Game::FightSkillAim>> {
    NOT_BUILT("GetSkills");
    return {};
}

auto Game::UI_Fight::InitSkills() -> void { NOT_BUILT("InitSkills"); }

auto Game::UI_Fight::SetSkill(const std::shared_ptr<Game::GirlInfo>&, int) -> void { NOT_BUILT("SetSkill"); }

auto Game::UI_Fight::RemoveSkill(int) -> void { NOT_BUILT("RemoveSkill"); }

// The team comes as a raw pointer to const, which carries no ownership and can be null, while the
// skill comes as a shared_ptr by reference. The caller keeps both alive during the call.
auto Game::UI_Fight::SetSkillMoveInfo(const Game::TeamFighting*, const std::shared_ptr<Game::GirlSkill>&) -> void {
    NOT_BUILT("SetSkillMoveInfo");
}

auto Game::UI_Fight::BanSkillByID(int) -> void { NOT_BUILT("BanSkillByID"); }

auto Game::UI_Fight::OpenSkillByID(int) -> void { NOT_BUILT("OpenSkillByID"); }

// An absent vector and a zero vector are different inputs. FightSkillAim::FireSkill takes the same
// optional type, so the distinction can be passed along unchanged.
auto Game::UI_Fight::OnUseSkillByIdx(int, std::optional<Engine::Vec2>) -> void { NOT_BUILT("OnUseSkillByIdx"); }

auto Game::UI_Fight::OnFightSkillUpdate(int, float) -> void { NOT_BUILT("OnFightSkillUpdate"); }

// The two ints after the bool share a type, so the compiler does not catch them in the wrong
// order.
auto Game::UI_Fight::OnNotifyUseSkillRet(bool, int, int) -> void { NOT_BUILT("OnNotifyUseSkillRet"); }

// Returns false, and StopFight does not alter that result.
auto Game::UI_Fight::CanFight() -> bool {
    NOT_BUILT("CanFight");
    return {};
}

auto Game::UI_Fight::StopFight() -> void { NOT_BUILT("StopFight"); }

auto Game::UI_Fight::OnlineStopFight() -> void { NOT_BUILT("OnlineStopFight"); }

auto Game::UI_Fight::ClearOnOffFireState() -> void { NOT_BUILT("ClearOnOffFireState"); }

auto Game::UI_Fight::SwitchDebugSkill() -> void { NOT_BUILT("SwitchDebugSkill"); }

auto Game::UI_Fight::AutoFight() -> void { NOT_BUILT("AutoFight"); }

auto Game::UI_Fight::RequestAutoFight(bool) -> void { NOT_BUILT("RequestAutoFight"); }

auto Game::UI_Fight::CloseAutoFight() -> void { NOT_BUILT("CloseAutoFight"); }

auto Game::UI_Fight::UpdateAutoFight(bool) -> void { NOT_BUILT("UpdateAutoFight"); }

auto Game::UI_Fight::SetSupportMask(float) -> void { NOT_BUILT("SetSupportMask"); }

auto Game::UI_Fight::SetSupportDisable() -> void { NOT_BUILT("SetSupportDisable"); }

// The returned Ref is value-initialised and not tied to the int passed in.
auto Game::UI_Fight::AddGirlHead(int) -> Engine::Ref<Game::FightGirlHead> {
    NOT_BUILT("AddGirlHead");
    return {};
}

// All three parameters are int, so only their position tells them apart at a call.
auto Game::UI_Fight::ChangeGirl(int, int, int) -> void { NOT_BUILT("ChangeGirl"); }

// This overload and the one with an extra bool give NOT_BUILT the same text. They are separate
// functions, and this one does not forward to the other.
auto Game::UI_Fight::HideGirl(int) -> void { NOT_BUILT("HideGirl"); }

auto Game::UI_Fight::HideGirl(int, bool) -> void { NOT_BUILT("HideGirl"); }

// The last parameter is a raw pointer, so the signature transfers no ownership and permits null.
auto Game::UI_Fight::HaveBuffState(int, const std::string&, int, int, Game::DamageCompent*) -> void {
    NOT_BUILT("HaveBuffState");
}

auto Game::UI_Fight::RemoveBuff(int, int) -> void { NOT_BUILT("RemoveBuff"); }

auto Game::UI_Fight::HpShake(int, float) -> void { NOT_BUILT("HpShake"); }

auto Game::UI_Fight::PlayerReborn(int, bool) -> void { NOT_BUILT("PlayerReborn"); }

auto Game::UI_Fight::ShieldBreak() -> void { NOT_BUILT("ShieldBreak"); }

auto Game::UI_Fight::PickShield(int) -> void { NOT_BUILT("PickShield"); }

auto Game::UI_Fight::OnResurrection() -> void { NOT_BUILT("OnResurrection"); }

auto Game::UI_Fight::Created() -> void { NOT_BUILT("Created"); }

auto Game::UI_Fight::Started() -> void { NOT_BUILT("Started"); }

auto Game::UI_Fight::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::UI_Fight::PhysicsStep() -> void { NOT_BUILT("PhysicsStep"); }

auto Game::UI_Fight::LateFrame() -> void { NOT_BUILT("LateFrame"); }

auto Game::UI_Fight::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::UI_Fight::FindNotices() -> void { NOT_BUILT("FindNotices"); }

auto Game::UI_Fight::FindButtons() -> void { NOT_BUILT("FindButtons"); }

auto Game::UI_Fight::FindSquadParts() -> void { NOT_BUILT("FindSquadParts"); }

auto Game::UI_Fight::ShowPet() -> void { NOT_BUILT("ShowPet"); }

auto Game::UI_Fight::ShowMarkers() -> void { NOT_BUILT("ShowMarkers"); }

auto Game::UI_Fight::AddHeads() -> void { NOT_BUILT("AddHeads"); }

auto Game::UI_Fight::SetUp() -> void { NOT_BUILT("SetUp"); }

auto Game::UI_Fight::ShowEnergyCosts() -> void { NOT_BUILT("ShowEnergyCosts"); }

auto Game::UI_Fight::FollowTutorial() -> void { NOT_BUILT("FollowTutorial"); }

auto Game::UI_Fight::BindAutomaticFighters() -> void { NOT_BUILT("BindAutomaticFighters"); }

// Takes one bool and leaves no record of it, so ContentIsActive and MoveJoyIsActive still return
// false afterwards.
auto Game::UI_Fight::SetGroupsActive(bool) -> void { NOT_BUILT("SetGroupsActive"); }

// Being const, it can be called on a const UI_Fight, unlike GetSkills. There is no range check: a
// negative index gets the same value-initialised Ref as any other.
auto Game::UI_Fight::SkillAt(int) const -> Engine::Ref<Game::FightSkillAim> {
    NOT_BUILT("SkillAt");
    return {};
}

auto Game::UI_Fight::HeadOf(int) const -> Engine::Ref<Game::FightGirlHead> {
    NOT_BUILT("HeadOf");
    return {};
}

// Returns a null raw pointer for any argument, so test it before use. The pointer type is to a
// non-const PetPanel even though the method is const, which means constness of UI_Fight does not
// extend to the panel.
auto Game::UI_Fight::PetPanelOf(int) const -> Game::PetPanel* {
    NOT_BUILT("PetPanelOf");
    return {};
}
