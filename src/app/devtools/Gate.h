#pragma once
#include <string_view>

namespace Game::DevTools {
// Returns true if the developers' tools may run: never before the package's settings are read, nor in a package that
// came without the tools, whatever scripts or scenes ask. Each tool checks this by itself.
bool AreAllowed();

// The same, and logs which tool was refused.
bool Allow(std::string_view tool);
} // namespace Game::DevTools
