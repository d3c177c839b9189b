#pragma once

namespace Engine {
// Sets all clocks back to the program's start, so that a run in the same process repeats bit for bit. For an empty
// scene only: whatever still waits for a moment of the old clocks waits longer.
void RewindClocks();
} // namespace Engine
