/*
 * Tests the order, lookup and walking of OrderedMap, with one check of OrderedSet. A long random
 * run is compared with std::unordered_map, a map is changed in the middle of its own walk, and
 * zeros and NaN serve as keys.
 */
#include "engine/containers/OrderedMap.h"
#include "engine/containers/OrderedSet.h"
#include <gmock/gmock.h>
#include <random>
#include <string>
#include <unordered_map>

namespace Engine {
using testing::ElementsAre;
using testing::Pair;

TEST(OrderedMap, KeepsTheOrderOfFirstInsertion) {
    OrderedMap<std::string, int> map{{"b", 1}, {"a", 2}, {"c", 3}};
    // Assigning to a present key keeps its place, while "a", erased and added again below, moves
    // to the end.
    map["b"] = 7;
    map.erase("a");
    map["a"] = 8;
    EXPECT_THAT(map, ElementsAre(Pair("b", 7), Pair("c", 3), Pair("a", 8)));
    EXPECT_EQ(*map.Find(std::string_view("c")), 3);
    EXPECT_EQ(map.Find("d"), nullptr);
    EXPECT_EQ(map.Get("d", 5), 5);
    EXPECT_THROW(map.at("d"), Error);
    auto copy = map;
    EXPECT_EQ(copy, map);
    copy["e"];
    EXPECT_NE(copy, map);
    EXPECT_THAT((OrderedSet<int>{3, 1, 3, 2}), ElementsAre(3, 1, 2));
}

TEST(OrderedMap, FindsWhatAHashMapFinds) {
    // The fixed seed repeats the same run. With 700 possible keys and about as many removals as
    // insertions, gaps keep arising.
    std::mt19937 random(5);
    OrderedMap<int, int> map;
    std::unordered_map<int, int> expected;
    for (int i = 0; i < 50000; ++i) {
        const int key = static_cast<int>(random() % 700) - 350;
        if (random() % 2) {
            ASSERT_EQ(map.erase(key), expected.erase(key));
        } else {
            map[key] = expected[key] = i;
        }
        ASSERT_EQ(map.size(), expected.size());
    }
    // Stored values are never negative, so -1 can only mean a missing key.
    for (int key = -350; key < 350; ++key)
        ASSERT_EQ(map.Get(key, -1), expected.contains(key) ? expected[key] : -1) << key;
}

TEST(OrderedMap, AWalkSurvivesChanges) {
    OrderedMap<int, int> map;
    for (int i = 0; i < 20; ++i) map[i] = i;
    std::vector<int> seen;
    for (auto& [key, value] : map) {
        seen.push_back(key);
        // Key 0 adds 1000 and removes 2 and itself; key 1 adds 1001 and removes 3 and itself, so
        // the walk goes on at 4. Key 17 spares 19, as -1 is no key. Added keys are left alone, or
        // the walk would never end.
        if (key < 1000) { // replaces itself, and removes the one behind the next
            map[key + 1000] = value;
            map.erase(key + 2 < 19 ? key + 2 : -1);
            map.erase(map.find(key));
        }
    }
    EXPECT_THAT(seen, testing::ElementsAreArray({0,    1,    4,    5,    8,    9,    12,   13,   16,   17,   19,
                                                 1000, 1001, 1004, 1005, 1008, 1009, 1012, 1013, 1016, 1017, 1019}));
}

TEST(OrderedMap, OddKeysFindThemselves) {
    OrderedMap<float, int> map{{0.0f, 1}, {std::nanf(""), 2}};
    // Two entries are too few for the index, so this tests SameKey, not HashOf.
    EXPECT_EQ(map.Get(-0.0f), 1);
    EXPECT_EQ(map.Get(std::nanf("")), 2);

    struct Tree {
        OrderedMap<std::string, Tree> children; // of its own type, not yet complete
    };

    Tree tree;
    tree.children["a"].children["b"];
    EXPECT_EQ(tree.children.at("a").children.size(), 1u);
}
} // namespace Engine
