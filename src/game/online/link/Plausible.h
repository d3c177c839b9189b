#pragma once
#include "engine/math/Rotation.h"

// Limits for the numbers that a client gets from the room server, so that calculating with them can't overflow. Each
// returns an honest value unchanged, and zero for not-a-number.
//
//     position = Plausible(reader.ReadVec3());
namespace Online {
// For times, amounts and counters. Those of all players of a room can still be added up.
int Plausible(int value);
float Plausible(float value);

// For positions, directions and scales.
Engine::Vec2 Plausible(Engine::Vec2 value);
Engine::Vec3 Plausible(Engine::Vec3 value);

// Returns the identity for what is far longer than a rotation.
Engine::Rotation Plausible(Engine::Rotation value);

// For a length in metres, and for the level of a skill or a monster.
float PlausibleLength(float metres);
int PlausibleLevel(int level);
} // namespace Online
