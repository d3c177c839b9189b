/*
 * Passes the names of the three event methods to NOT_BUILT and queues no event. Optional position
 * and target pointer are left unread, so null is accepted here.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/units/EventRecords.h"

auto Online::DamageStatusCastSkill::Cast(int, int, const Game::DamageCompent*, std::optional<Engine::Vec3>, int, int,
                                         Engine::Vec3, Engine::Rotation, Engine::Rotation) -> void {
    NOT_BUILT("Cast");
}

auto Online::DamageStatusAutoSkill::Update(int, int, int, float, unsigned short, int) -> void { NOT_BUILT("Update"); }

auto Online::DamageStatusAI::Update(int, int, Engine::Vec3, Engine::Rotation) -> void { NOT_BUILT("Update"); }
