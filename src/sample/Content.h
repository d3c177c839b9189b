#pragma once
#include <string>
#include <string_view>

// How the program gets at its content: straight from the folder in which people work on it, or from a package of
// bundles, as on a phone.
namespace Content {
void UseFolder(const std::string& content, const std::string& data);
void UsePackage(const std::string& package, const std::string& data); // raises an Error when there is none

// Replaces the open scene, and lets go of what it alone has used. False when the scene can't be opened; the log has
// said why.
bool ChangeScene(std::string_view name);
} // namespace Content
