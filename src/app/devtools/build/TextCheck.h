#pragma once
#include <string>
#include <vector>

// Compares the texts of the languages with each other, and with the scripts that fill them in.
namespace Game::TextCheck {
// Returns the tables with a language's texts, below the content's folder "Setting".
std::vector<std::string> TablesIn(const std::vector<std::string>& files);

void Run(const std::string& content, const std::vector<std::string>& files);
} // namespace Game::TextCheck
