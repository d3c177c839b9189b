#pragma once
#include <string>

namespace Game {
class ContentFolder;
struct Release;

// Lays a release out for a new-style package: bundles and sound packs, their states, the tables of what needs what, and
// the stages in which they are downloaded.
namespace NewStyle {
// Both folders end in "/". Throws if something can't be written.
void Write(const Release& release, const ContentFolder& content, const std::string& shippedFolder,
           const std::string& serverRoot);
} // namespace NewStyle
} // namespace Game
