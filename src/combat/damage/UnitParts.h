#pragma once

namespace Game {
struct UnitParts {};
} // namespace Game
