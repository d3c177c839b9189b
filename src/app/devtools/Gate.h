#pragma once
#include <string_view>

namespace Engine {
class Component;
}

namespace Game::DevTools {
// Returns true if the developers' tools may run: never before the package's settings are read, nor in a package that
// came without the tools, whatever scripts or scenes ask. Each tool checks this by itself.
bool AreAllowed();

// The same, and logs which tool was refused.
bool Allow(std::string_view tool);

// For a tool that is a component, since scripts and scenes can add any: where no tools are allowed, destroys it and
// returns false.
bool Admit(Engine::Component& tool);
} // namespace Game::DevTools
