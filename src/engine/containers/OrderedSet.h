/*
 * Keeps unique keys on top of OrderedTable, where an entry is the constant key itself. The filling
 * constructors and Add go through insert, which looks a key up first because Append doesn't check
 * for duplicates.
 */
#pragma once
#include "engine/containers/OrderedTable.h"
#include <initializer_list>

namespace Engine {
// A set that is walked in the order of first insertion.
template <class Key>
class OrderedSet : public OrderedTable<Key, const Key> {
    using Table = OrderedTable<Key, const Key>;

  public:
    OrderedSet() = default;

    OrderedSet(std::initializer_list<Key> list) {
        for (const Key& key : list) insert(key);
    }

    template <class Iterator>
    OrderedSet(Iterator first, Iterator last) {
        for (; first != last; ++first) insert(*first);
    }

    template <class K = Key>
    std::pair<typename Table::iterator, bool> insert(K&& key) {
        // A key that is already there keeps its place, and the given one isn't moved from.
        if (const auto at = this->find(key); at != this->end()) return {at, false};
        this->Append(std::make_unique<const Key>(std::forward<K>(key)));
        return {this->Last(), true};
    }

    // Whether the key is new.
    template <class K = Key>
    bool Add(K&& key) {
        return insert(std::forward<K>(key)).second;
    }

    // Order doesn't count: {1, 2} equals {2, 1}.
    bool operator==(const OrderedSet& other) const {
        if (this->size() != other.size()) return false;
        for (const Key& key : *this)
            if (!other.contains(key)) return false;
        return true;
    }
};
} // namespace Engine
