#pragma once
#include <memory>
#include <vector>

namespace gsproto {
struct ItemInfo;
}

namespace Game {
// Teaches each card among the items what it lacks of its row's skills in "Item/CharacterCard.txt", at level 1.
void TeachCards(const std::vector<std::shared_ptr<gsproto::ItemInfo>>& items);
} // namespace Game
