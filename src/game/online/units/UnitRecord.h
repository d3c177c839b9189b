#pragma once
#include "engine/Object.h"
#include "game/online/status/Status.h"

class SchoolPlayerController;

namespace Game {
class DamageCompent;
}

namespace Online {
// The slots of a unit's records.
DEFINE_ENUM(DamageStatusType, std::uint8_t, None, MoveDir, AttackDir, Position, Rotation, Hp, Random, Break, Target, AI,
            Revive, Death, MonPos, SpecialAni, SpecialState, CastSkill, AutoSkill, Skills, Max)

// A record of a DamageStatus. The room server writes it, and a client's Reader applies it to the unit.
class UnitRecord : public Status {
  protected:
    // Throws if the unit has been destroyed.
    std::shared_ptr<Game::DamageCompent> Unit() const;
    // Returns null unless the unit is a girl.
    Engine::Ref<SchoolPlayerController> Girl() const;
};
} // namespace Online
