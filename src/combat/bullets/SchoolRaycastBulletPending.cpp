/*
 * Defines the raycast bullet with marker-only methods: Frame does not lead to DoRaycast, and
 * DoRaycast consults neither StopsAt nor TakeDamage.
 */
#include "combat/bullets/SchoolRaycastBullet.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::SchoolRaycastBullet)

auto Game::SchoolRaycastBullet::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::SchoolRaycastBullet::DoRaycast() -> void { NOT_BUILT("DoRaycast"); }

auto Game::SchoolRaycastBullet::StopsAt(const Engine::Hit&) -> bool {
    // The hit is not inspected, so a loop that relies on this result to end needs another exit as
    // well.
    NOT_BUILT("StopsAt");
    return {};
}

auto Game::SchoolRaycastBullet::TakeDamage(const Engine::Ref<SchoolBaseController>&) -> bool {
    NOT_BUILT("TakeDamage");
    return {};
}

auto Game::SchoolRaycastBullet::ShowEffect(EPawnMeshMaterialType, const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("ShowEffect");
}

auto Game::SchoolRaycastBullet::ShowHitObstructEffect(const Engine::Ref<Engine::Collider>&) -> void {
    NOT_BUILT("ShowHitObstructEffect");
}
