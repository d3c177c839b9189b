#pragma once
#include <string>
#include <string_view>

namespace Game::MissingAsset {
// Returns who asks for an asset that isn't there, to end a message: " (named in Setting/Skill/Bullet.txt:4, asked for
// by Lobby.lua:18)". The files are searched where the content is read unpacked, once for each asset. Empty if unknown.
std::string Source(std::string_view path);
} // namespace Game::MissingAsset
