/*
 * Gives the members of two trigger classes bodies that do nothing but hand their own name to
 * NOT_BUILT. No parameter is read and no state of either class is touched, so the bodies depend on
 * no order of calls. Those with a result also return an empty value, which satisfies the signature
 * if control gets past the macro.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/triggers/GameTrigger.h"

REGISTER(Game::GameTrigger)
REGISTER(Game::GameTriggerAudio)

auto Game::GameTrigger::CanDealEvent(const Engine::Collider&) -> bool {
    NOT_BUILT("CanDealEvent");
    // The empty braces make false here, so a caller that gets this result sees a refusal.
    return {};
}

auto Game::GameTrigger::DealEvent(const Engine::Collider&) -> void { NOT_BUILT("DealEvent"); }

auto Game::GameTrigger::GetTeamDelayTime() const -> float {
    NOT_BUILT("GetTeamDelayTime");
    // The empty braces make 0.0f, a delay of no length.
    return {};
}

auto Game::GameTrigger::ForceTransferTeamMemberToTrigger() -> void { NOT_BUILT("ForceTransferTeamMemberToTrigger"); }

auto Game::GameTrigger::Check(const Game::TeamMember&, const Game::TeamMember&) -> void { NOT_BUILT("Check"); }

auto Game::GameTrigger::RefreshTeam(const Engine::Value&, const Engine::Value&, const Engine::Value&,
                                    const Engine::Value&) -> void {
    NOT_BUILT("RefreshTeam");
}

auto Game::GameTrigger::Created() -> void { NOT_BUILT("Created"); }

auto Game::GameTrigger::Enabled() -> void { NOT_BUILT("Enabled"); }

auto Game::GameTrigger::Disabled() -> void { NOT_BUILT("Disabled"); }

auto Game::GameTrigger::ContactBegan(Engine::Collider&) -> void { NOT_BUILT("ContactBegan"); }

auto Game::GameTrigger::ContactLasts(Engine::Collider&) -> void { NOT_BUILT("ContactLasts"); }

auto Game::GameTrigger::ContactEnded(Engine::Collider&) -> void { NOT_BUILT("ContactEnded"); }

auto Game::GameTrigger::DealIn(Game::ETriggerType, const Engine::Collider&) -> bool {
    NOT_BUILT("DealIn");
    return {};
}

auto Game::GameTrigger::ForgetLeavingGirl(const Engine::Collider&) -> void { NOT_BUILT("ForgetLeavingGirl"); }

auto Game::GameTrigger::EnterTeam(SchoolPlayerController&) -> bool {
    NOT_BUILT("EnterTeam");
    return {};
}

auto Game::GameTrigger::ReportMissedEnemy(Engine::SceneObject&) const -> void { NOT_BUILT("ReportMissedEnemy"); }

auto Game::GameTriggerAudio::Play() -> void { NOT_BUILT("Play"); }

auto Game::GameTriggerAudio::Stop() -> void { NOT_BUILT("Stop"); }

// The string is the same as in GameTrigger::Created, so the text alone doesn't tell which of the
// two classes was called. The same goes for ContactBegan and ContactEnded below.
auto Game::GameTriggerAudio::Created() -> void { NOT_BUILT("Created"); }

auto Game::GameTriggerAudio::ContactBegan(Engine::Collider&) -> void { NOT_BUILT("ContactBegan"); }

auto Game::GameTriggerAudio::ContactEnded(Engine::Collider&) -> void { NOT_BUILT("ContactEnded"); }
