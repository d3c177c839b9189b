/*
 * Unpacks map ids and keeps the player's stars in the `levelList` of `Player::me`, under the
 * packed id.
 */
#include "game/maps/MapList.h"
#include "engine/reflect/Register.h"
#include "game/account/Player.h"

namespace Game {
REGISTER(MapList)

void MapList::GetChapterLevelInfoByMapId(std::uint32_t mapId, int& chapter, int& index, int& diff) {
    chapter = static_cast<int>(mapId >> 16);
    index = static_cast<int>(mapId >> 8 & 0xFF);
    // The id 0x10203 gives chapter 1, index 2 and difficulty 3.
    diff = static_cast<int>(mapId & 0xFF);
}

int MapList::GetLevel(std::uint32_t mapId) { return Player::me ? Player::me->levelList.Get(mapId, -1) : -1; }

void MapList::ReflashLevelList(std::uint32_t mapId, int star) {
    if (Player::me) Player::me->levelList[mapId] = star;
}
} // namespace Game
