// The game's hash map beside the standard and the Boost one, with keys that come in no order.
#include "core/SimpleDictionary.h"
#include <benchmark/benchmark.h>
#include <boost/unordered/unordered_flat_map.hpp>
#include <random>
#include <unordered_map>

using Ours = SimpleDictionary<int, int>;
using Standard = std::unordered_map<int, int>;
using Flat = boost::unordered_flat_map<int, int>;

// For Ours, this overload and the template below fit equally well, and the one that is no template
// wins. So the benchmarks name a single Insert, Read or Erase for all three maps.
static void Insert(Ours& map, int key, int value) { map.Add(key, value); }

static void Insert(auto& map, int key, int value) { map[key] = value; }

// The result isn't checked, here or in the overload below: the key must be in the map.
static int Read(Ours& map, int key) { return *map.Find(key); }

static int Read(auto& map, int key) { return map.find(key)->second; }

static void Erase(Ours& map, int key) { map.Remove(key); }

static void Erase(auto& map, int key) { map.erase(key); }

// The keys come by value, so the caller's list keeps its order. The fixed seed gives the same
// order in every run.
static std::vector<int> Shuffled(std::vector<int> keys, unsigned seed) {
    std::shuffle(keys.begin(), keys.end(), std::mt19937(seed));
    return keys;
}

// Different keys without any pattern: each step can be undone, so no two numbers get the same key.
static std::vector<int> SomeKeys(std::int64_t count) {
    std::vector<int> keys(count);
    for (unsigned i = 0; i < count; ++i) {
        // Odd factors can be undone modulo 2^32, and a right shift leaves the upper bits as they
        // were, from which the lower ones can be restored. For i = 1 the product 0x9e3779b1
        // becomes 0x9e37e786 after the first shift: the upper half is unchanged. The numbers must
        // be unsigned, as the products are meant to wrap around.
        unsigned key = i * 0x9e3779b1;
        key = (key ^ key >> 16) * 0x85ebca6b;
        key = (key ^ key >> 13) * 0xc2b2ae35;
        keys[i] = static_cast<int>(key ^ key >> 16);
    }
    return keys;
}

template <class Map>
static Map Filled(const std::vector<int>& keys) {
    // No space is reserved, so growing from empty is part of what Fill measures.
    Map map;
    for (int key : keys) Insert(map, key, key);
    return map;
}

template <class Map>
static void Lookup(benchmark::State& state) {
    const auto keys = SomeKeys(state.range(0));
    auto map = Filled<Map>(keys);
    std::vector<int> asked(1'000'000); // so many that the processor can't learn their order
    std::mt19937 random(2);
    // Only keys that are in the map are drawn, which Read relies on. With 100 keys each comes up
    // about 10,000 times.
    for (int& key : asked) key = keys[random() % keys.size()];
    for (auto _ : state) {
        int sum = 0;
        for (int key : asked) sum += Read(map, key);
        benchmark::DoNotOptimize(sum);
    }
    // A million lookups per iteration whatever the map's size, so the rates can be compared
    // between sizes.
    state.SetItemsProcessed(state.iterations() * asked.size());
}

template <class Map>
static void Fill(benchmark::State& state) {
    const auto keys = SomeKeys(state.range(0));
    // The map is a temporary that dies at the end of the statement, so destroying it is timed as
    // well.
    for (auto _ : state) benchmark::DoNotOptimize(Filled<Map>(keys));
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

template <class Map>
static void Remove(benchmark::State& state) {
    const auto keys = SomeKeys(state.range(0));
    const auto removed = Shuffled(keys, 2);
    for (auto _ : state) {
        // Erasing empties the map, so each iteration needs a full one, built while the clock
        // stands still.
        state.PauseTiming();
        auto map = Filled<Map>(keys);
        state.ResumeTiming();
        for (int key : removed) Erase(map, key);
        benchmark::DoNotOptimize(map);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

template <class Map>
static void Walk(benchmark::State& state) {
    auto map = Filled<Map>(SomeKeys(state.range(0)));
    for (auto _ : state) {
        int sum = 0;
        // Every value equals its key, so each term is 0 and the sum can't overflow, yet both have
        // to be read.
        for (auto& [key, value] : map) sum += key ^ value;
        benchmark::DoNotOptimize(sum);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

// Nine benchmarks for each operation: three maps at three sizes.
#define COMPARE(operation)                                                                                             \
    BENCHMARK(operation<Ours>)->Arg(100)->Arg(10'000)->Arg(1'000'000);                                                 \
    BENCHMARK(operation<Standard>)->Arg(100)->Arg(10'000)->Arg(1'000'000);                                             \
    BENCHMARK(operation<Flat>)->Arg(100)->Arg(10'000)->Arg(1'000'000);
COMPARE(Lookup)
COMPARE(Fill)
COMPARE(Remove)
COMPARE(Walk)
