#pragma once
#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

template <class TKey, class TValue>
class SimpleDictionary;

// One key with its value, to be taken apart: "auto& [key, value] = entry". The key can't be changed.
template <class TKey, class TValue>
class DictionaryEntry {
  public:
    const TKey& Key() const { return key; }

    TValue& Value() { return value; }

    const TValue& Value() const { return value; }

    template <std::size_t I>
    auto& get() {
        if constexpr (I == 0)
            return Key();
        else
            return Value();
    }

    template <std::size_t I>
    auto& get() const {
        if constexpr (I == 0)
            return Key();
        else
            return Value();
    }

  private:
    friend SimpleDictionary<TKey, TValue>;

    DictionaryEntry(std::uint32_t h, TKey k, TValue v) : hash(h), key(std::move(k)), value(std::move(v)) {}

    std::uint32_t hash;
    int next = -1; // position of the next entry in the same bucket, or -1
    TKey key;
    TValue value;
};

template <class TKey, class TValue>
struct std::tuple_size<DictionaryEntry<TKey, TValue>> : std::integral_constant<std::size_t, 2> {};

template <class TKey, class TValue>
struct std::tuple_element<0, DictionaryEntry<TKey, TValue>> : std::type_identity<const TKey> {};

template <class TKey, class TValue>
struct std::tuple_element<1, DictionaryEntry<TKey, TValue>> : std::type_identity<TValue> {};

struct SimpleHelper {
    // The capacity for `wanted` entries: the next prime of a fixed table.
    static int FindLastPrimes(int wanted);
    [[noreturn]] static void FailRead();
    [[noreturn]] static void FailValues();
};

// The system's hash map. Its entries stand in one row without holes, so walking it is as fast as walking a list:
//
//     for (auto& [key, value] : timers) ...
//
// Removing an entry moves the last one into its place, and growing reorders them all; peers rely on that order. The
// map may change while it is walked: the walk goes on by position.
template <class TKey, class TValue>
class SimpleDictionary {
  public:
    // Texts are looked up without making a std::string.
    using Lookup = std::conditional_t<std::is_same_v<TKey, std::string>, std::string_view, const TKey&>;

    using Entry = DictionaryEntry<TKey, TValue>;

    // Walks by position and asks for the count at every step.
    template <class Map>
    class Enumerator {
      public:
        explicit Enumerator(Map* map) : m_map(map) {}

        auto& operator*() const { return m_map->m_entries[m_index]; }

        void operator++() { ++m_index; }

        bool operator==(std::nullptr_t) const { return m_index >= m_map->m_entries.size(); }

      private:
        Map* m_map;
        std::size_t m_index = 0;
    };

    SimpleDictionary() = default;

    explicit SimpleDictionary(int capacity) { Resize(capacity); }

    SimpleDictionary(std::initializer_list<std::pair<TKey, TValue>> entries) {
        for (auto& [key, value] : entries) Add(key, value);
    }

    // A copy gets its entries one by one, so its order is the other's only as long as it hasn't grown.
    SimpleDictionary(const SimpleDictionary& other) { AddAll(other); }

    SimpleDictionary(SimpleDictionary&& other) noexcept { Swap(other); }

    SimpleDictionary& operator=(SimpleDictionary other) noexcept {
        Swap(other);
        return *this;
    }

    int Count() const { return static_cast<int>(m_entries.size()); }

    int Capacity() const { return static_cast<int>(m_buckets.size()); }

    // Reads a value; fails when the key is missing. Writing goes through Add or Find.
    const TValue& operator[](Lookup key) const {
        const TValue* value = Find(key);
        if (!value) SimpleHelper::FailRead();
        return *value;
    }

    // The value, or null.
    TValue* Find(Lookup key) {
        const int position = FindSlot(Hash(key), key);
        return position < 0 ? nullptr : &m_entries[position].value;
    }

    const TValue* Find(Lookup key) const { return const_cast<SimpleDictionary*>(this)->Find(key); }

    bool TryGetValue(Lookup key, TValue& value) const {
        const TValue* found = Find(key);
        value = found ? *found : TValue();
        return found;
    }

    bool ContainsKey(Lookup key) const { return Find(key); }

    // Inserts the value or overwrites the one that the key has.
    void Add(Lookup key, TValue value) {
        const std::uint32_t hash = Hash(key);
        const int position = FindSlot(hash, key);
        if (position < 0)
            Append(hash, TKey(key), std::move(value));
        else
            std::swap(m_entries[position].value, value); // the old value ends last: its destructor may use the map
    }

    // The key's value, made anew when it is missing.
    TValue& GetOrAdd(Lookup key) {
        const std::uint32_t hash = Hash(key);
        const int position = FindSlot(hash, key);
        return position < 0 ? Append(hash, TKey(key), TValue()) : m_entries[position].value;
    }

    bool Remove(Lookup key) {
        const int position = FindSlot(Hash(key), key);
        if (position < 0) return false;
        Unlink(position);
        const int last = Count() - 1;
        if (position != last) {
            Unlink(last);
            std::swap(m_entries[position], m_entries[last]);
            Link(position);
        }
        [[maybe_unused]] const Entry removed = std::move(m_entries[last]); // ends last, as in Add
        m_entries.pop_back();
        return true;
    }

    // Keeps the capacity.
    void Clear() {
        std::fill(m_buckets.begin(), m_buckets.end(), -1);
        std::vector<Entry> removed;
        removed.swap(m_entries);
        removed.clear();
        if (m_entries.empty()) m_entries.swap(removed); // keeps the storage
    }

    void Dispose() { *this = {}; }

    std::vector<TKey> Keys() const {
        std::vector<TKey> keys;
        keys.reserve(m_entries.size());
        for (const Entry& entry : m_entries) keys.push_back(entry.key);
        return keys;
    }

    std::vector<TValue> Values() const {
        std::vector<TValue> values;
        values.reserve(m_entries.size());
        for (const Entry& entry : m_entries) values.push_back(entry.value);
        return values;
    }

    // Stored maps come back as two lists, the keys first. Of equal keys the later one is found.
    void SetKeys(std::span<const TKey> keys) {
        Clear();
        if (keys.empty()) return;
        Resize(static_cast<int>(keys.size()));
        for (const TKey& key : keys) {
            m_entries.push_back(Entry(Hash(key), key, TValue()));
            Link(Count() - 1);
        }
    }

    void SetValues(std::span<const TValue> values) {
        for (std::size_t i = 0; i < m_entries.size(); ++i) {
            if (i >= values.size()) SimpleHelper::FailValues();
            m_entries[i].value = values[i];
        }
    }

    auto begin() { return Enumerator<SimpleDictionary>(this); }

    auto begin() const { return Enumerator<const SimpleDictionary>(this); }

    std::nullptr_t end() const { return nullptr; }

  private:
    static std::uint32_t Hash(Lookup key) { return HashOf(key) & 0x7fffffff; }

    template <class T>
    static std::uint32_t HashOf(const T& key) {
        if constexpr (std::is_enum_v<T>)
            return HashOf(static_cast<std::underlying_type_t<T>>(key));
        else if constexpr (std::is_same_v<T, float>)
            return key == 0 ? 0 : key != key ? 0x7fc00000 : std::bit_cast<std::uint32_t>(key);
        else if constexpr (std::is_same_v<T, char16_t>)
            return key | key << 16;
        else if constexpr (std::is_integral_v<T> && sizeof(T) <= 4)
            return static_cast<std::uint32_t>(key);
        else if constexpr (std::is_integral_v<T>)
            return Fold(key);
        else if constexpr (requires { key.Hash(); })
            return Fold(key.Hash());
        else
            return Fold(std::hash<T>()(key));
    }

    static std::uint32_t Fold(std::uint64_t hash) { return static_cast<std::uint32_t>(hash ^ hash >> 32); }

    static bool Equal(Lookup a, const TKey& b) {
        if constexpr (std::is_floating_point_v<TKey>)
            return a == b || (a != a && b != b);
        else
            return a == b;
    }

    // hash % Capacity() by two multiplications
    int& Bucket(std::uint32_t hash) {
        const std::uint64_t fraction = m_reciprocal * hash;
        return m_buckets[static_cast<std::uint64_t>((static_cast<unsigned __int128>(fraction) * m_buckets.size()) >>
                                                    64)];
    }

    int FindSlot(std::uint32_t hash, Lookup key) {
        if (m_entries.empty()) return -1;
        int position = Bucket(hash);
        while (position >= 0) {
            const Entry& entry = m_entries[position];
            if (entry.hash == hash && Equal(key, entry.key)) break;
            position = entry.next;
        }
        return position;
    }

    void Link(int position) {
        Entry& entry = m_entries[position];
        int& first = Bucket(entry.hash);
        entry.next = first;
        first = position;
    }

    void Unlink(int position) {
        int* link = &Bucket(m_entries[position].hash);
        while (*link != position) link = &m_entries[*link].next;
        *link = m_entries[position].next;
    }

    TValue& Append(std::uint32_t hash, TKey key, TValue value) {
        if (Count() >= m_threshold) Resize(m_buckets.empty() ? 11 : Count() * 2);
        m_entries.push_back(Entry(hash, std::move(key), std::move(value)));
        Link(Count() - 1);
        return m_entries.back().value;
    }

    // The entries move over bucket by bucket, the last linked one first.
    void Resize(int wanted) {
        const int capacity = SimpleHelper::FindLastPrimes(wanted);
        std::vector<int> buckets(capacity, -1);
        buckets.swap(m_buckets);
        m_reciprocal = ~std::uint64_t(0) / capacity + 1;
        m_threshold = std::min(static_cast<int>(capacity * 0.9) + 1, capacity);
        std::vector<Entry> entries;
        entries.reserve(m_threshold);
        entries.swap(m_entries);
        if (entries.empty()) return;
        for (int position : buckets) {
            for (; position >= 0; position = entries[position].next) {
                m_entries.push_back(std::move(entries[position]));
                Link(Count() - 1);
            }
        }
    }

    void AddAll(const SimpleDictionary& other) {
        for (const Entry& entry : other.m_entries) Add(entry.key, entry.value);
    }

    void Swap(SimpleDictionary& other) noexcept {
        m_buckets.swap(other.m_buckets);
        m_entries.swap(other.m_entries);
        std::swap(m_reciprocal, other.m_reciprocal);
        std::swap(m_threshold, other.m_threshold);
    }

    std::vector<int> m_buckets; // position of each bucket's first entry, or -1
    std::vector<Entry> m_entries;
    std::uint64_t m_reciprocal = 0;
    int m_threshold = 0; // the count at which the next new key makes the map grow
};

// How scripts and data reach the map (engine/reflect/PlainType.h). In JSON it is an object with Count, Keys and Values.
namespace Engine::Json {
struct Form;
extern const Form KeysAndValues;
bool SetForm(const std::type_info& type, const Form& form);
} // namespace Engine::Json

namespace Engine {
template <class T>
struct MapTraits;

template <class TKey, class TValue>
struct MapTraits<SimpleDictionary<TKey, TValue>> {
    using Map = SimpleDictionary<TKey, TValue>;
    using Key = TKey;
    using Mapped = TValue;
    inline static const bool inForm = Json::SetForm(typeid(Map), Json::KeysAndValues);

    static std::size_t Size(const Map& map) {
        static_cast<void>(&inForm); // sets it while the program loads
        return map.Count();
    }

    static TValue* Find(Map& map, const TKey& key) { return map.Find(key); }

    static TValue& Insert(Map& map, const TKey& key) { return map.GetOrAdd(key); }

    static void Remove(Map& map, const TKey& key) { map.Remove(key); }

    static void Clear(Map& map) { map.Clear(); }

    static void Walk(Map& map, auto&& visit) {
        for (auto& [key, value] : map)
            if (!visit(key, value)) return;
    }
};
} // namespace Engine
