/*
 * Maps keys to values on top of OrderedTable, which owns the entries, finds them and keeps their
 * order. Insertions by key end in try_emplace, which looks the key up and appends only a new one,
 * so keys stay unique. Pointers and references to values hold until the entry is removed, even
 * while the map grows.
 */
#pragma once
#include "engine/Error.h"
#include "engine/containers/OrderedTable.h"
#include <initializer_list>
#include <tuple>

namespace Engine {
// The game's ordinary map. It is walked in the order of first insertion:
//     for (auto& [name, girl] : girls)
//     if (Girl* girl = girls.Find(name))
template <class Key, class T>
class OrderedMap : public OrderedTable<Key, std::pair<const Key, T>> {
    using Table = OrderedTable<Key, std::pair<const Key, T>>;

  public:
    using mapped_type = T;
    using Entry = std::pair<const Key, T>;

    OrderedMap() = default;

    // Of entries with the same key the first one wins: {{"a", 1}, {"a", 2}} holds 1.
    OrderedMap(std::initializer_list<Entry> list) {
        for (const Entry& entry : list) try_emplace(entry.first, entry.second);
    }

    // The value, or null.
    template <class K = Key>
    T* Find(const K& key) {
        const auto at = this->find(key);
        return at == this->end() ? nullptr : &at->second;
    }

    template <class K = Key>
    const T* Find(const K& key) const {
        // The cast only shares the code; the lookup changes nothing in the map.
        return const_cast<OrderedMap*>(this)->Find(key);
    }

    // The value, or the given one.
    template <class K = Key>
    T Get(const K& key, T otherwise = T{}) const {
        const T* value = Find(key);
        return value ? *value : std::move(otherwise);
    }

    template <class K = Key>
    T& at(const K& key) {
        if (T* value = Find(key)) return *value;
        throw Error("the map has no such key");
    }

    template <class K = Key>
    const T& at(const K& key) const {
        return const_cast<OrderedMap*>(this)->at(key);
    }

    template <class K = Key>
    T& operator[](K&& key) {
        // A missing key is added with an empty value, so merely reading map["x"] in a map of int
        // inserts 0. Find looks without adding.
        return try_emplace(std::forward<K>(key)).first->second;
    }

    template <class K = Key, class... Arguments>
    std::pair<typename Table::iterator, bool> try_emplace(K&& key, Arguments&&... arguments) {
        // When the key is present, neither it nor the arguments are moved from.
        if (const auto at = this->find(key); at != this->end()) return {at, false};
        // Key and value are built inside the entry, so T need not be movable.
        this->Append(std::make_unique<Entry>(std::piecewise_construct, std::forward_as_tuple(std::forward<K>(key)),
                                             std::forward_as_tuple(std::forward<Arguments>(arguments)...)));
        return {this->Last(), true};
    }

    template <class K = Key, class V = T>
    std::pair<typename Table::iterator, bool> emplace(K&& key, V&& value) {
        return try_emplace(std::forward<K>(key), std::forward<V>(value));
    }

    std::pair<typename Table::iterator, bool> insert(Entry entry) {
        // The key is const inside the entry and is therefore copied; only the value moves.
        return try_emplace(entry.first, std::move(entry.second));
    }

    template <class K = Key, class V = T>
    std::pair<typename Table::iterator, bool> insert_or_assign(K&& key, V&& value) {
        if (const auto at = this->find(key); at != this->end()) {
            // The entry keeps its place in the walk; only erasing and adding it again moves it to
            // the end.
            at->second = std::forward<V>(value);
            return {at, false};
        }
        return try_emplace(std::forward<K>(key), std::forward<V>(value));
    }

    // The same content, in any order.
    bool operator==(const OrderedMap& other) const
        requires requires(const T& a) { a == a; }
    {
        // Keys are unique, so with equal sizes it is enough to find each entry of this map in the
        // other.
        if (this->size() != other.size()) return false;
        for (const auto& [key, value] : *this) {
            const T* there = other.Find(key);
            if (!there || !(*there == value)) return false;
        }
        return true;
    }
};
} // namespace Engine
