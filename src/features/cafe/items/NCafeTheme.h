#pragma once
#include "game/config/records/Cafe.h"
#include "game/effects/props/NCafeAreaType.h"
#include <memory>

namespace gsproto {
struct decorationTheme;
}

namespace Game {
// A set of furniture with its places that can be applied to a room: one from the shop, or one that the player has made
// from a room.
struct NCafeTheme {
    NCafeTheme() = default;
    explicit NCafeTheme(const gsproto::decorationTheme& data);

    std::uint32_t Guid = 0;                       // given by the server
    std::uint32_t Id = 0;                         // of its template; 0 for one that the player has made
    std::shared_ptr<NCafeThemeTemplate> Template; // null without an id, or if this client lacks it
    std::vector<std::shared_ptr<NCafeThemeItem>> Items;
    std::string Name;
    std::vector<NCafeAreaType> CanPlaceArea; // the rooms that it suits

    DESCRIBE(NCafeTheme, (), Guid, Id, Template, Items, Name, CanPlaceArea)
};
} // namespace Game
