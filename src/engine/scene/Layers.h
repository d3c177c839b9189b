#pragma once
#include <cstdint>
#include <initializer_list>
#include <string_view>

// Layers are numbers from 0 to 31, masks have the bit 1 << number. There are more names than numbers, so some share
// one.
namespace Engine::Layers {
int Number(std::string_view name);                                 // -1 for an unknown name
std::string_view Name(int number);                                 // the first name of the number, or ""
std::uint32_t Mask(std::initializer_list<std::string_view> names); // unknown names add nothing

constexpr std::uint32_t MaskOf(int number) { return number < 0 || number > 31 ? 0 : 1u << number; }

inline constexpr std::uint32_t Everything = ~0u;
inline constexpr int Default = 0, IgnoreRaycast = 2, UI = 5, Pawn = 8, PlayerCollider = 10, Destructible = 11,
                     DiyWall = 26, DiyFloor = 27, DropGold = 28;
} // namespace Engine::Layers
