#pragma once
#include "engine/NotBuilt.h"
#include "engine/math/Color32.h"
#include "engine/scene/Component.h"
#include <array>
#include <utility>

namespace Game {
// The screen of cooperative and PvP rooms, beside UI_Fight.
class UI_FightPvp : public Engine::Component {
  public:
    static inline Engine::Ref<UI_FightPvp> Ins;

    // The colours of the players, in room order.
    static constexpr std::array<Engine::Color32, 3> NameColors{{{0, 191, 0}, {191, 96, 3}, {191, 16, 152}}};

    void UpdateLookStatus(std::pair<std::uint8_t, std::uint8_t> look) { NOT_BUILT("marks the watched player"); }

    void UpdateAutoFight(bool isAuto, bool isForced) { NOT_BUILT("shows the state of automatic fighting"); }
};
} // namespace Game
