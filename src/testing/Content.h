#pragma once
#include <string>
#include <string_view>

// Opens the content for a test at once, without the entry flow: straight from its folder, or from a package of bundles.
namespace Content {
void UseFolder(const std::string& content, const std::string& data);
void UsePackage(const std::string& package, const std::string& data); // raises an Error when there is none

// Replaces the open scene, and lets go of what it alone has used. False when the scene can't be opened; the log has
// said why.
bool ChangeScene(std::string_view name);
} // namespace Content
