/*
 * Registers BulletStormMgr and BulletStormShowCom and defines their methods. Creation, lookup and
 * removal share no state here: Creat gives a null pointer and stores nothing, so Remove and Clear
 * have nothing to undo. The component's PhysicsStep does not call the manager's Update.
 */
#include "combat/girls/SchoolPlayerController.h"
#include "combat/patterns/BulletStorm.h"
#include "combat/patterns/BulletStormMgr.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(BulletStormMgr)
REGISTER(BulletStormShowCom)

auto BulletStormMgr::Init() -> void { NOT_BUILT("Init"); }

auto BulletStormMgr::FInit() -> void { NOT_BUILT("FInit"); }

auto BulletStormMgr::isInit() -> bool {
    NOT_BUILT("isInit");
    // Stays false after Init has been called, since Init sets no flag; a guard of the form
    // "initialise if not yet done" would therefore run again each time.
    return {};
}

auto BulletStormMgr::Creat(const Engine::Ref<SchoolBaseController>&, int, int, const Engine::Ref<Engine::SceneObject>&,
                           std::optional<Engine::Vec3>, bool) -> std::shared_ptr<BulletStorm> {
    NOT_BUILT("Creat");
    // Null, so check the pointer before using the storm or passing it to GetSkillStromIdx. The
    // optional position lets a caller leave it out, which differs from passing the origin.
    return {};
}

auto BulletStormMgr::Update() -> void { NOT_BUILT("Update"); }

auto BulletStormMgr::Remove(const std::shared_ptr<BulletStorm>&) -> void { NOT_BUILT("Remove"); }

auto BulletStormMgr::RemoveBySkillId(int) -> void { NOT_BUILT("RemoveBySkillId"); }

auto BulletStormMgr::Clear() -> void { NOT_BUILT("Clear"); }

auto BulletStormMgr::RunningCount() -> int {
    NOT_BUILT("RunningCount");
    // Zero both before and after a Creat call.
    return {};
}

auto BulletStormMgr::GetSkillStromIdx(const std::shared_ptr<BulletStorm>&) -> int {
    NOT_BUILT("GetSkillStromIdx");
    // The same 0 comes back for different storms, so it does not identify one.
    return {};
}

auto BulletStormMgr::GetStromByIdx(int, Game::DamageCompent&, int) -> std::shared_ptr<BulletStorm> {
    NOT_BUILT("GetStromByIdx");
    // Null even when the index came from GetSkillStromIdx; the two do not round-trip.
    return {};
}

auto BulletStormShowCom::Enabled() -> void { NOT_BUILT("Enabled"); }

auto BulletStormShowCom::PhysicsStep() -> void { NOT_BUILT("PhysicsStep"); }

auto BulletStormShowCom::Disabled() -> void { NOT_BUILT("Disabled"); }
