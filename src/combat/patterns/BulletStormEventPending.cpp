/*
 * Defines BulletStormEvent's text conversion, its Check and DoEvent pair, and the per-step method
 * of BulletStormEventRInfo. OnFixedUpdate calls neither Check nor DoEvent here.
 */
#include "combat/patterns/BulletStormEvent.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto BulletStormEvent::CreatAllEvents(std::basic_string_view<char>) -> std::vector<BulletStormEvent> {
    NOT_BUILT("CreatAllEvents");
    // An empty list, whatever the text; CreatFromStr is not called per piece.
    return {};
}

auto BulletStormEvent::CreatFromStr(std::basic_string_view<char>) -> std::optional<BulletStormEvent> {
    NOT_BUILT("CreatFromStr");
    // For std::optional, empty braces mean no value, so has_value() is false and this is not a
    // default-built event.
    return {};
}

auto BulletStormEvent::ToString() const -> std::basic_string<char> {
    NOT_BUILT("ToString");
    return {};
}

auto BulletStormEvent::Check(const BulletStorm&) const -> bool {
    NOT_BUILT("Check");
    return {};
}

// The event is const but the storm is not, so an event may change the storm without changing
// itself.
auto BulletStormEvent::DoEvent(BulletStorm&) const -> void { NOT_BUILT("DoEvent"); }

auto BulletStormEventRInfo::OnFixedUpdate(BulletStorm&) -> void { NOT_BUILT("OnFixedUpdate"); }
