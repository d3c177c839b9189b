#pragma once
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/items/TreeNode.h"

namespace Game {
class NCafeTreeNode : public TreeNode<NCafeTreeNode, NCafeItem> {
  public:
    // Also tells the item, whose earlier node then counts no more.
    static Ptr New(const NCafeItemPtr& item, int depth) { return Create(item, depth); }

    DESCRIBE_CLASS(NCafeTreeNode, ()) {
        MEMBERS(NCafeTreeNode, Depth, Parent, Children, AddChild, RemoveChild, RemoveFromParent, GetAllChild,
                GetRootData, Destroy)
        d.Property("Item", &NCafeTreeNode::Data);
    }
};

// The pieces of the shown house.
class NCafeTree : public PieceTree<NCafeTreeNode, NCafeItem> {
  public:
    NCafeTree(); // with the fixed items alone

    // Builds anew what is below the fixed items.
    void InitNodes();

    DESCRIBE_CLASS(NCafeTree, ()) { MEMBERS(NCafeTree, root, InitNodes, DestroyNodes, GetAllNodes) }
};
} // namespace Game
