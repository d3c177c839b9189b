/*
 * Keeps entries in a vector of places in the order of insertion and finds them by key, one by one
 * while there are few and through OrderedIndex after that. Removing an entry leaves a gap, so
 * other places keep their numbers until Close squeezes the gaps out and rebuilds the index. Each
 * place has a rising serial, by which a walk finds its way after places have moved or its entry
 * has gone. Entries are allocated one by one, which keeps their addresses fixed. Derived classes
 * must look a key up before they call Append.
 */
#pragma once
#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <iterator>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// What OrderedMap and OrderedSet share.
namespace Engine {
// Places in the order of insertion, found by hash. It needs no memory while there are few.
class OrderedIndex {
  public:
    static constexpr std::uint32_t None = ~0u;
    static constexpr std::size_t Few = 8;

    // First, At, Add and Remove need slots, so callers ask this before.
    bool Used() const { return !slots.empty(); }

    // Walks the places that may hold a hash: for (slot = First(hash); (place = At(slot, hash)) != None;)
    std::size_t First(std::size_t hash) const { return Mix(hash) & (slots.size() - 1); }

    // Leaves `slot` behind the match, so the next call goes on with further candidates. Only 32
    // bits of the hash are compared; the caller must still compare the keys. The loop ends because
    // Add keeps some slots at None.
    std::uint32_t At(std::size_t& slot, std::size_t hash) const {
        for (;; slot = Next(slot)) {
            const Slot& s = slots[slot];
            if (s.place == None) return None;
            if (s.hash == static_cast<std::uint32_t>(Mix(hash)) && s.place != Removed) {
                slot = Next(slot);
                return s.place;
            }
        }
    }

    void Add(std::size_t hash, std::uint32_t place);
    void Remove(std::size_t hash, std::uint32_t place);
    void Reset(std::size_t expected); // empty, with room for so many; nothing when they are few

  private:
    // Marks a slot whose place was removed. A search passes over it, while None ends the search.
    static constexpr std::uint32_t Removed = None - 1;

    // Keeps the mixed hash, so growing can place the slot again without the key.
    struct Slot {
        std::uint32_t hash = 0, place = None;
    };

    // Integers hash to themselves, so the product spreads regular keys before the low bits choose
    // a slot.
    static std::size_t Mix(std::size_t hash) { return (hash * 0x9E3779B97F4A7C15u) >> 32; }

    // Wraps around at the end, which works only for a power of two: of 32 slots, 31 leads to 0.
    std::size_t Next(std::size_t slot) const { return (slot + 1) & (slots.size() - 1); }

    std::vector<Slot> slots; // a power of two, never full
};

template <class Key>
constexpr bool IsTextKey = std::is_convertible_v<const Key&, std::string_view>;

// A key's own `Hash()` goes before std::hash. Texts of every form hash alike.
template <class Key>
std::size_t HashOf(const Key& key) {
    if constexpr (IsTextKey<Key>)
        return std::hash<std::string_view>{}(key);
    else if constexpr (std::is_enum_v<Key> || std::is_integral_v<Key>)
        return static_cast<std::size_t>(key);
    else if constexpr (std::is_floating_point_v<Key>)
        return key == key ? std::hash<Key>{}(key) : 0;
    else if constexpr (requires { key.Hash(); })
        return key.Hash();
    else
        return std::hash<Key>{}(key);
}

// Must agree with HashOf: keys that are the same here need the same hash. So all NaNs count as one
// key here and hash to 0 there.
template <class A, class B>
bool SameKey(const A& a, const B& b) {
    if constexpr (std::is_floating_point_v<A>)
        return a == b || (a != a && b != b);
    else if constexpr (IsTextKey<A>)
        return std::string_view(a) == std::string_view(b);
    else
        return a == b;
}

// Entries keep their address until they are removed. A walk survives whatever happens to the table meanwhile: it comes
// to entries added behind it and leaves out removed ones.
template <class Key, class Entry>
class OrderedTable {
    struct Place {
        std::uint64_t serial; // grows from place to place, also over gaps
        std::unique_ptr<Entry> entry;
    };

  public:
    using key_type = Key;
    using value_type = Entry;
    using size_type = std::size_t;

    template <class Table, class Item>
    class Walk {
      public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = Entry;
        using difference_type = std::ptrdiff_t;
        using pointer = Item*;
        using reference = Item&;

        Walk() = default;

        operator Walk<const OrderedTable, const Entry>() const {
            Walk<const OrderedTable, const Entry> walk;
            walk.table = table, walk.place = place, walk.serial = serial, walk.item = item;
            return walk;
        }

        Item& operator*() const { return *item; }

        Item* operator->() const { return item; }

        Walk& operator++() {
            // Doesn't touch the item, which may have been destroyed since.
            Go(table->After(place, serial));
            return *this;
        }

        Walk operator++(int) {
            Walk before = *this;
            ++*this;
            return before;
        }

        bool operator==(const Walk& other) const { return item == other.item; }

      private:
        friend OrderedTable;
        template <class, class>
        friend class Walk;

        Walk(Table* t, std::size_t from) : table(t) { Go(from); }

        // Goes to the first entry at or after `to`, over gaps. A `to` beyond the places, such as
        // None from a failed lookup, gives the end.
        void Go(std::size_t to) {
            const auto& all = table->places;
            while (to < all.size() && !all[to].entry) ++to;
            place = to;
            item = to < all.size() ? all[to].entry.get() : nullptr;
            if (item) serial = all[to].serial;
        }

        Table* table = nullptr;
        std::size_t place = 0;
        std::uint64_t serial = 0;
        Item* item = nullptr;
    };

    using iterator = Walk<OrderedTable, Entry>;
    using const_iterator = Walk<const OrderedTable, const Entry>;

    OrderedTable() = default;

    // The copy has no gaps and numbers its serials from 1.
    OrderedTable(const OrderedTable& other) {
        places.reserve(other.count);
        for (const Entry& entry : other) Append(std::make_unique<Entry>(entry));
    }

    OrderedTable(OrderedTable&& other) noexcept { swap(other); }

    // Taking the other by value serves copying and moving alike; the old entries go with the
    // parameter.
    OrderedTable& operator=(OrderedTable other) noexcept {
        swap(other);
        return *this;
    }

    void swap(OrderedTable& other) noexcept {
        std::swap(places, other.places);
        std::swap(index, other.index);
        std::swap(count, other.count);
        std::swap(first, other.first);
        // Both tables go on from the higher serial. Otherwise, if a walk stood at 9 and the table
        // swapped in had reached 3, the next entry would get 4 and be skipped as already passed.
        serials = other.serials = std::max(serials, other.serials);
    }

    iterator begin() { return {this, first}; }

    // The end holds no place, so a range-for, which asks for it once, also gets to entries added
    // during the loop.
    iterator end() { return {}; }

    const_iterator begin() const { return {this, first}; }

    const_iterator end() const { return {}; }

    std::size_t size() const { return count; }

    bool empty() const { return count == 0; }

    void clear() {
        const auto gone = std::exchange(places, {}); // what their destructors do finds an empty table
        index.Reset(0);
        count = first = 0;
    }

    void reserve(std::size_t size) { places.reserve(size); }

    // `key` may be anything that compares with the key: a std::string_view finds a std::string.
    template <class K = Key>
    bool contains(const K& key) const {
        return PlaceOf(key) != OrderedIndex::None;
    }

    template <class K = Key>
    iterator find(const K& key) {
        return {this, PlaceOf(key)};
    }

    template <class K = Key>
    const_iterator find(const K& key) const {
        return {this, PlaceOf(key)};
    }

    // Iterators are left to the overload below, which this template would otherwise win over.
    template <class K = Key>
        requires(!std::is_convertible_v<K, const_iterator>)
    std::size_t erase(const K& key) {
        const std::uint32_t place = PlaceOf(key);
        if (place == OrderedIndex::None) return 0;
        Erase(place);
        return 1;
    }

    iterator erase(const_iterator at) {
        // Looks the key up, as the walk's own place may be out of date after Close. `at` must
        // stand on an entry that still exists.
        const std::uint32_t place = PlaceOf(KeyOf(*at));
        Erase(place);
        // The place is now a gap, or gone with the last entry, so this moves on to the next entry
        // or the end.
        return {this, place};
    }

    template <class Test>
    std::size_t EraseIf(Test&& test) {
        const std::size_t before = count;
        for (auto at = begin(); at != end();) test(*at) ? at = erase(at) : ++at;
        return before - count;
    }

  protected:
    static const Key& KeyOf(const Entry& entry) {
        if constexpr (std::is_same_v<Entry, const Key>)
            return entry;
        else
            return entry.first;
    }

    // Meant for right after Append, when the last place is sure to hold an entry.
    iterator Last() { return {this, places.size() - 1}; }

    void Append(std::unique_ptr<Entry> entry) {
        if (places.capacity() == 0) places.reserve(4);
        // When the vector is full, closes the gaps instead of growing if they are more than a
        // quarter: of 16 places, 11 entries lead to closing and 12 to growth.
        if (places.size() == places.capacity() && count < places.size() - places.size() / 4) Close();
        const Entry& added = *entry;
        places.push_back({++serials, std::move(entry)});
        ++count;
        // Without an index, the ninth place calls Close, which builds one only if more than eight
        // entries remain once the gaps are gone.
        if (index.Used())
            index.Add(HashOf(KeyOf(added)), static_cast<std::uint32_t>(places.size() - 1));
        else if (places.size() > OrderedIndex::Few)
            Close();
    }

  private:
    template <class K>
    std::uint32_t PlaceOf(const K& key) const {
        if constexpr (std::is_arithmetic_v<K> && !std::is_same_v<K, Key>)
            return PlaceOf<Key>(static_cast<Key>(key)); // or equal numbers would hash apart
        else if (index.Used()) {
            const std::size_t hash = HashOf(key);
            std::size_t slot = index.First(hash);
            for (;;) {
                const std::uint32_t place = index.At(slot, hash);
                // The index gives only places that hold an entry, because Erase takes removed ones
                // out.
                if (place == OrderedIndex::None || SameKey(KeyOf(*places[place].entry), key)) return place;
            }
        } else {
            for (std::size_t i = 0; i < places.size(); ++i)
                if (places[i].entry && SameKey(KeyOf(*places[i].entry), key)) return static_cast<std::uint32_t>(i);
            return OrderedIndex::None;
        }
    }

    // If the place still has the walk's serial, nothing has moved and the next one follows.
    // Otherwise a binary search finds the first higher serial: a walk at 2 over the serials 1, 4,
    // 5 goes on at 4.
    std::size_t After(std::size_t place, std::uint64_t serial) const {
        if (place < places.size() && places[place].serial == serial) return place + 1;
        return std::upper_bound(places.begin(), places.end(), serial,
                                [](std::uint64_t s, const Place& p) { return s < p.serial; }) -
               places.begin();
    }

    void Erase(std::size_t place) {
        // The entry lives until the function ends: its key is needed for the hash, and its
        // destructor then finds the table in order.
        const auto gone = std::move(places[place].entry);
        if (index.Used()) index.Remove(HashOf(KeyOf(*gone)), static_cast<std::uint32_t>(place));
        if (--count == 0) {
            places.clear();
            index.Reset(0);
            first = 0;
        } else
            while (!places[first].entry) ++first;
    }

    void Close() { // fills the gaps of removed entries and enters all places anew
        // The order and the serials stay, so walks can find their way again.
        std::erase_if(places, [](const Place& place) { return !place.entry; });
        first = 0;
        index.Reset(places.size());
        if (!index.Used()) return;
        for (std::size_t i = 0; i < places.size(); ++i)
            index.Add(HashOf(KeyOf(*places[i].entry)), static_cast<std::uint32_t>(i));
    }

    std::vector<Place> places; // without an entry where one was removed
    OrderedIndex index;
    std::size_t count = 0, first = 0; // the number of entries, and the place of the first one
    std::uint64_t serials = 0;
};
} // namespace Engine
