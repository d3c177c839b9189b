/*
 * Checks SimpleDictionary from outside: the order its entries are walked in, when its table grows,
 * what removal does to that order, and how unusual or missing keys are treated. Entry order is
 * part of the contract here, so most cases compare whole key or value lists and not just lookups.
 * Walk serves the cases that change a map while it is being iterated, and std::unordered_map is
 * the reference in the random run.
 */
#include "core/SimpleDictionary.h"
#include "engine/text/Json.h"
#include <gmock/gmock.h>
#include <limits>
#include <memory>
#include <random>
#include <unordered_map>

using testing::ElementsAre;

template <class TKey, class TValue>
static std::vector<TKey> Walk(const SimpleDictionary<TKey, TValue>& map, auto&& each) {
    std::vector<TKey> seen;
    for (auto& [key, value] : map) {
        // The key is copied before the callback runs, because the callback may remove this very
        // entry.
        seen.push_back(key);
        each(key);
    }
    return seen;
}

TEST(SimpleDictionary, GrowsByTheTableAndReordersBucketByBucket) {
    // A wish is raised to the next table entry (4 to 7, 12 to 17), and -5 still gets the smallest,
    // 3. A wish of 8,000,000 gets a fifth more instead: 9,600,000.
    for (auto [wanted, capacity] :
         {std::pair(-5, 3), {3, 3}, {4, 7}, {12, 17}, {7'199'369, 7'199'369}, {8'000'000, 9'600'000}})
        EXPECT_EQ(SimpleHelper::FindLastPrimes(wanted), capacity) << wanted;

    SimpleDictionary<int, int> map(3);
    // Of three buckets, 3 and 6 share bucket 0 and 1 has its own. The fourth key makes the table
    // grow, which lists bucket 0 with its later key first: 6, 3, then 1, and 2 goes behind.
    for (int key : {3, 6, 1}) map.Add(key, key);
    EXPECT_THAT(map.Keys(), ElementsAre(3, 6, 1));
    map.Add(2, 2);
    EXPECT_THAT(map.Keys(), ElementsAre(6, 3, 1, 2));

    SimpleDictionary<int, int> large;
    std::vector<std::pair<int, int>> growth; // capacity before, count at which it grew
    for (int i = 0; i < 100; ++i) {
        const int before = large.Capacity();
        large.Add(i, i);
        if (large.Capacity() != before) growth.emplace_back(before, i);
    }
    // Growth comes at the first count that reaches nine tenths of the capacity: 0.9 * 11 = 9.9
    // gives 10, and 0.9 * 89 = 80.1 gives 81.
    EXPECT_THAT(growth, ElementsAre(std::pair(0, 0), std::pair(11, 10), std::pair(23, 21), std::pair(47, 43),
                                    std::pair(89, 81)));
    large.Clear();
    EXPECT_EQ(large.Capacity(), 163);
}

TEST(SimpleDictionary, AgreesWithTheStandardMapOverManyRandomSteps) {
    SimpleDictionary<std::string, std::shared_ptr<int>> map;
    std::unordered_map<std::string, int> expected;
    std::mt19937 random(7);
    for (int step = 0; step < 20'000; ++step) {
        // Only 700 keys for 20,000 steps, so keys are overwritten, removed and added again many
        // times. The fixed seed makes each run the same.
        const std::string key = std::to_string(random() % 700);
        if (random() % 3) {
            map.Add(key, std::make_shared<int>(step));
            expected[key] = step;
        } else {
            EXPECT_EQ(map.Remove(key), expected.erase(key) == 1);
        }
    }
    ASSERT_EQ(map.Count(), static_cast<int>(expected.size()));
    for (auto& [key, value] : expected) EXPECT_EQ(*map[key], value);
    for (auto& [key, value] : map) EXPECT_EQ(expected.at(key), *value);
}

TEST(SimpleDictionary, RemovingMovesTheLastEntryAlsoDuringAWalk) {
    SimpleDictionary<std::string, int> map{{"a", 1}, {"b", 2}, {"c", 3}, {"d", 4}};
    auto copy = map;
    // "d" moves into the gap at index 1, which the walk has already passed, so it is not visited.
    EXPECT_THAT(Walk(copy,
                     [&](auto& key) {
                         if (key == "b") copy.Remove("b");
                     }),
                ElementsAre("a", "b", "c"));
    EXPECT_THAT(copy.Keys(), ElementsAre("a", "d", "c"));
    EXPECT_THAT(Walk(map,
                     [&](auto& key) {
                         if (key == "b") map.Add("e", 5);
                     }),
                ElementsAre("a", "b", "c", "d", "e"));
    map.Add("a", 6); // keeps its place
    EXPECT_THAT(map.Values(), ElementsAre(6, 2, 3, 4, 5));
}

TEST(SimpleDictionary, MissingKeys) {
    SimpleDictionary<std::string, int> map{{"a", 1}};
    int value = 7;
    EXPECT_FALSE(map.TryGetValue("b", value));
    // A miss overwrites the caller's variable with the default value; the 7 does not survive.
    EXPECT_EQ(value, 0);
    EXPECT_FALSE(map.Remove("b"));
    try {
        map["b"];
        FAIL();
    } catch (const std::exception& error) {
        EXPECT_STREQ(error.what(), "[SDicionary] read undefine value.");
    }
}

TEST(SimpleDictionary, UnusualKeys) {
    const float nan = std::numeric_limits<float>::quiet_NaN();
    SimpleDictionary<float, int> floats{{0.0f, 1}, {-0.0f, 2}, {nan, 3}, {-nan, 4}};
    // Both zeros are one key, and so are both NaNs although NaN never equals itself in C++. The
    // later value wins each time.
    EXPECT_THAT(floats.Values(), ElementsAre(2, 4));
    SimpleDictionary<int, int> ints{{5, 1}, {5 | std::numeric_limits<int>::min(), 2}}; // one hash
    EXPECT_EQ(ints[5], 1);
    SimpleDictionary<std::shared_ptr<int>, int> objects{{nullptr, 1}};
    EXPECT_TRUE(objects.Remove(nullptr));
}

TEST(SimpleDictionary, StoredKeysAreFoundAgain) {
    SimpleDictionary<std::string, int> map{{"old", 1}};
    map.SetKeys(std::vector<std::string>{"a", "b", "a"});
    // Values are matched to the keys by position, and the repeated "a" keeps both places. A lookup
    // finds the later one, 3.
    map.SetValues(std::vector{1, 2, 3});
    EXPECT_THAT(map.Values(), ElementsAre(1, 2, 3));
    EXPECT_EQ(map["a"], 3);
    EXPECT_EQ(map["b"], 2);
    EXPECT_FALSE(map.ContainsKey("old"));
    EXPECT_ANY_THROW(map.SetValues(std::vector{1, 2}));

    using Map = SimpleDictionary<std::string, int>;
    EXPECT_EQ(Engine::Json::Write(Map{{"x", 1}, {"y", 2}}), R"({"Count":2,"Keys":["x","y"],"Values":[1,2]})");
    EXPECT_EQ(Engine::Json::Read<Map>(R"({"Keys":["x","y"],"Values":[1,2]})").value()["y"], 2);

    map.SetKeys({});
    EXPECT_EQ(map.Count(), 0);
}

// The last reference to an object may go with its entry, and the object's end may use the map.
TEST(SimpleDictionary, ValuesMayUseTheMapWhenTheyEnd) {
    SimpleDictionary<int, std::shared_ptr<void>> map;
    // A shared_ptr made from nullptr with a deleter still runs that deleter, so each value adds
    // its key when its last reference goes.
    auto value = [&](int key) { return std::shared_ptr<void>(nullptr, [&map, key](void*) { map.Add(key, nullptr); }); };
    map.Add(1, value(10));
    map.Remove(1);
    map.Add(2, value(20));
    map.Add(2, nullptr);
    map.Add(3, value(30));
    // By now the map holds 10, 2, 20 and 3. Clearing ends the value of 3, which adds 30 to the map
    // already emptied.
    map.Clear();
    EXPECT_THAT(map.Keys(), ElementsAre(30));
}
