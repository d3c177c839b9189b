/*
 * Provides Fight's empty constructor and its method bodies, which pass their own name to
 * NOT_BUILT. The Foreach methods do not invoke their callback, and the queries answer with false,
 * a null pointer or an empty span. Nothing is stored, so an Init call does not alter what IsInit
 * or GetLocalPlayer returns.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/level/Fight.h"

// Runs while Fight::Ins is being initialised, which can be before main. Code added here must not
// rely on globals defined in other source files, since the order in which those are initialised is
// not fixed.
Game::Fight::Fight() {}

auto Game::Fight::InitLocal() -> void { NOT_BUILT("InitLocal"); }

auto Game::Fight::InitOnlineClient() -> void { NOT_BUILT("InitOnlineClient"); }

auto Game::Fight::InitOnlineServer() -> void { NOT_BUILT("InitOnlineServer"); }

auto Game::Fight::IsInit() const -> bool {
    NOT_BUILT("IsInit");
    return {};
}

auto Game::Fight::Begin() -> void { NOT_BUILT("Begin"); }

auto Game::Fight::End() -> void { NOT_BUILT("End"); }

auto Game::Fight::StartFight(int) -> void { NOT_BUILT("StartFight"); }

auto Game::Fight::OnSpawnPlayerEnd() -> void { NOT_BUILT("OnSpawnPlayerEnd"); }

auto Game::Fight::ForceLoadingEnd() -> void { NOT_BUILT("ForceLoadingEnd"); }

auto Game::Fight::ReconnectRoom() -> void { NOT_BUILT("ReconnectRoom"); }

auto Game::Fight::Update(float) -> void { NOT_BUILT("Update"); }

auto Game::Fight::FixedUpdate(float) -> void { NOT_BUILT("FixedUpdate"); }

auto Game::Fight::LateUpdate() -> void { NOT_BUILT("LateUpdate"); }

auto Game::Fight::GetLocalPlayer() -> std::shared_ptr<Online::RoomPlayer> {
    NOT_BUILT("GetLocalPlayer");
    return {};
}

auto Game::Fight::GetLocalTeam() -> std::shared_ptr<Game::TeamFighting> {
    NOT_BUILT("GetLocalTeam");
    return {};
}

auto Game::Fight::Players() -> std::span<const std::shared_ptr<Online::RoomPlayer>> {
    NOT_BUILT("Players");
    // An empty span has size 0, so a loop over it does nothing. A span does not own its elements,
    // so a non-empty one stays valid just as long as the array it views.
    return {};
}

// The method is const, yet the callback type takes a mutable RoomPlayer, so constness of the Fight
// does not extend to the players.
auto Game::Fight::ForeachPlayer(const std::function<void(Online::RoomPlayer&)>&) const -> void {
    NOT_BUILT("ForeachPlayer");
}

auto Game::Fight::ForeachTeam(const std::function<void(Game::TeamFighting&)>&) const -> void {
    NOT_BUILT("ForeachTeam");
}

auto Game::Fight::ForeachTeamMember(const std::function<void(Game::TeamMember&)>&, bool) const -> void {
    NOT_BUILT("ForeachTeamMember");
}

auto Game::Fight::ForeachDamageCom(const std::function<void(Game::DamageCompent&)>&) const -> void {
    NOT_BUILT("ForeachDamageCom");
}

auto Game::Fight::ForeachVisiblePlayer(const SchoolBaseController&,
                                       const std::function<void(Online::RoomPlayer&)>&) const -> void {
    NOT_BUILT("ForeachVisiblePlayer");
}

auto Game::Fight::ForeachPlayerInView(const Game::DamageCompent&, const std::function<void(Online::RoomPlayer&)>&) const
    -> void {
    NOT_BUILT("ForeachPlayerInView");
}

auto Game::Fight::SetObjState(const Engine::Ref<Engine::SceneObject>&, bool) -> bool {
    NOT_BUILT("SetObjState");
    return {};
}

auto Game::Fight::Init() -> void { NOT_BUILT("Init"); }

auto Game::Fight::CreateServerRoom() -> void { NOT_BUILT("CreateServerRoom"); }
