/*
 * Builds the tree of what stands on what in the shown house: the constructor hangs the fixed items
 * below the house, and InitNodes fills in the furniture from the current item data.
 */
#include "features/cafe/items/NCafeTree.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/settings/NCafeSettingsController.h"

REGISTER(Game::NCafeTreeNode, Game::NCafeTree)

namespace Game {
namespace {
constexpr std::uint32_t RootGuid = 1;
}

NCafeTree::NCafeTree() {
    const NCafeItemPtr house = NCafeManager::Data->GetItem(RootGuid);
    if (!house) Logger::Error("NCafe: the house has no item {0}, on which all others stand", RootGuid);
    root = NCafeTreeNode::New(house, 1);
    for (const std::uint32_t id : NCafeManager::Settings->SystemItems()) {
        // The root must not hang under itself, and an id without an item gets no node.
        const NCafeItemPtr item = id == RootGuid ? nullptr : NCafeManager::Data->GetItem(id);
        if (item) root->AddChild(NCafeTreeNode::New(item, 2));
    }
}

void NCafeTree::InitNodes() {
    std::vector<NCafeItemPtr> placed;
    DestroyNodes();
    for (const auto& [guid, item] : NCafeManager::Data->Items())
        if (item->Parent != 0) placed.push_back(item);
    // Fill skips items that have a node already, as the fixed ones do.
    Fill(placed, &NCafeItem::Guid, &NCafeItem::Parent);
}
} // namespace Game
