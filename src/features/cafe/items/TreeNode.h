#pragma once
#include <algorithm>
#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

namespace Game {
// A node of the tree of what stands on what, for the pieces of a cafe or of a room. The tree holds its nodes from the
// root down; nodes and pieces know each other, but keep nobody alive.
template <class Self, class Item>
class TreeNode : public std::enable_shared_from_this<Self> {
  public:
    using Ptr = std::shared_ptr<Self>;

    int Depth = 0; // 1 for the root, 2 for floors and walls, more for what stands on them; 0 for a removed node
    std::weak_ptr<Self> Parent;
    std::vector<Ptr> Children; // in the order in which they were added

    std::shared_ptr<Item> Data() const { return item.lock(); }

    // Hangs a node and all below it under this one. Returns false if it would then hang under itself.
    bool AddChild(const Ptr& node) {
        if (!node || node->Parent.lock().get() == this) return node != nullptr;
        for (Ptr above = this->shared_from_this(); above; above = above->Parent.lock())
            if (above == node) return false;

        const Ptr held = node; // the caller's may be the old parent's entry
        held->RemoveFromParent();
        held->Parent = this->weak_from_this();
        held->Depth = Depth + 1;
        Children.push_back(held);
        for (const Ptr& below : held->GetAllChild()) below->Depth = below->Parent.lock()->Depth + 1;
        return true;
    }

    void RemoveChild(const Ptr& node) {
        const auto at = std::ranges::find(Children, node);
        if (!node || at == Children.end()) return;
        const Ptr held = node;
        held->Depth = 0;
        held->Parent.reset();
        Children.erase(at);
    }

    void RemoveFromParent() {
        const Ptr self = this->shared_from_this();
        if (const Ptr parent = Parent.lock()) parent->RemoveChild(self);
        Parent.reset();
    }

    // Returns all nodes below this one: its children first, then theirs, and so on.
    std::vector<Ptr> GetAllChild() const {
        std::vector<Ptr> all = Children;
        for (std::size_t i = 0; i < all.size(); ++i) {
            const std::vector<Ptr> next = all[i]->Children;
            all.insert(all.end(), next.begin(), next.end());
        }
        return all;
    }

    // Returns the floor or wall that carries this node, or its own piece if that is one.
    std::shared_ptr<Item> GetRootData() const {
        const Self* node = static_cast<const Self*>(this);
        Ptr held;
        while (node->Depth >= 3) {
            const Ptr parent = node->Parent.lock();
            if (!parent) break;
            held = parent;
            node = held.get();
        }
        return node->Data();
    }

    // Takes the node out of the tree, and lets its piece forget it.
    void Destroy() {
        RemoveFromParent();
        if (const std::shared_ptr<Item> own = Data(); own && own->Node.lock().get() == this) own->Node.reset();
        item.reset();
    }

  protected:
    // Also tells the piece, whose earlier node then counts no more.
    static Ptr Create(const std::shared_ptr<Item>& ofItem, int depth) {
        const Ptr node = std::make_shared<Self>();
        node->item = ofItem;
        node->Depth = depth;
        if (ofItem) ofItem->Node = node;
        return node;
    }

  private:
    std::weak_ptr<Item> item;
};

// What stands on what: below the root hang the floors, walls and other fixed pieces, below these the furniture.
template <class Node, class Item>
class PieceTree {
  public:
    using NodePtr = std::shared_ptr<Node>;
    using ItemPtr = std::shared_ptr<Item>;

    void DestroyNodes() { // but for the fixed pieces
        for (const NodePtr& fixed : root->Children)
            for (const NodePtr& node : fixed->GetAllChild()) node->Destroy();
    }

    std::vector<NodePtr> GetAllNodes() const { return root->GetAllChild(); } // what carries something comes before it

    NodePtr root;

  protected:
    // Replaces the furniture. Pieces that stand on nothing in the tree stay out of it. Both members hold ids.
    void Fill(const std::vector<ItemPtr>& pieces, std::uint32_t Item::*id, std::uint32_t Item::*carrier) {
        DestroyNodes();
        std::unordered_map<std::uint32_t, std::vector<ItemPtr>> standingOn;
        for (const ItemPtr& piece : pieces)
            if (!piece->Node.lock()) standingOn[(*piece).*carrier].push_back(piece);

        std::vector<NodePtr> queue = root->Children;
        for (std::size_t i = 0; i < queue.size(); ++i) {
            const NodePtr node = queue[i];
            const auto found = standingOn.find((*node->Data()).*id);
            if (found == standingOn.end()) continue;
            // Taken out, so that pieces that stand on each other in a ring are met once.
            const std::vector<ItemPtr> carried = std::move(found->second);
            standingOn.erase(found);
            for (const ItemPtr& piece : carried) {
                const NodePtr below = Node::New(piece, node->Depth + 1);
                node->AddChild(below);
                queue.push_back(below);
            }
        }
    }
};
} // namespace Game
