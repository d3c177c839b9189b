#pragma once
#include "online/status/Status.h"

namespace Online {
// The slots of a unit's records.
DEFINE_ENUM(DamageStatusType, std::uint8_t, None, MoveDir, AttackDir, Position, Rotation, Hp, Random, Break, Target, AI,
            Revive, Death, MonPos, SpecialAni, SpecialState, CastSkill, AutoSkill, Skills, Max)
} // namespace Online
