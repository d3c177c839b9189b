#pragma once
#include <string>
#include <vector>

// Looks at assets as the game shows them: what is built into the app, Live2D models, state machines with the objects
// that they name, materials and timelines. Packing itself has read the others.
namespace Game::AssetCheck {
void Run(const std::string& content, const std::vector<std::string>& files);
} // namespace Game::AssetCheck
