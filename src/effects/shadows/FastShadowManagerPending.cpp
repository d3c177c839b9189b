/*
 * Registers FastShadowComponent. The manager's methods log one warning each and keep no record of
 * units, so adding and deleting have no effect on each other.
 */
#include "effects/shadows/FastShadowManager.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(FastShadowComponent)

auto FastShadowManager::AddShadowSimple(SchoolBaseController&) -> void { NOT_BUILT("AddShadowSimple"); }

auto FastShadowManager::DeleteShadowSimple(SchoolBaseController&) -> void { NOT_BUILT("DeleteShadowSimple"); }

auto FastShadowManager::EnableShadowSimple(int) -> void { NOT_BUILT("EnableShadowSimple"); }

auto FastShadowManager::DisEnableShadowSimple(int) -> void { NOT_BUILT("DisEnableShadowSimple"); }

// False for every index, even after AddShadowSimple.
auto FastShadowManager::Contain(int) -> bool {
    NOT_BUILT("Contain");
    return {};
}
