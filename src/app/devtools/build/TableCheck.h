#pragma once
#include "engine/containers/OrderedSet.h"
#include <string>
#include <vector>

// Checks the tables of the content's folder "Setting" beyond what their reading at the game's start tells.
namespace Game::TableCheck {
// Tells which tables a spreadsheet has saved in its own way. Returns false if there are any, since much follows from
// it.
bool AreSavedWell(const std::string& content, const std::vector<std::string>& files);

// Reads the tables that the game reads only when it needs them. `read` has the others, and grows.
void ReadOthers(const std::vector<std::string>& files, const Engine::OrderedSet<std::string>& read);

// Looks at the types, numbers and rows of all. `read` has those whose numbers have been converted.
void Run(const std::string& content, const std::vector<std::string>& files,
         const Engine::OrderedSet<std::string>& read);
} // namespace Game::TableCheck
