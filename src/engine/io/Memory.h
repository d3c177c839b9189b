#pragma once
#include <cstddef>

namespace Engine {
// Has the system hand out so much memory now. Later the process finds it ready, and no frame waits for it.
void PrepareMemory(std::size_t bytes);
} // namespace Engine
