/*
 * Checks the distance between words in both directions, and which of the offered words is close
 * enough to be suggested.
 */
#include "engine/text/Nearest.h"
#include <gtest/gtest.h>
#include <vector>

using namespace Engine;

TEST(Nearest, CountsWrongPlaces) {
    struct Case {
        std::string_view a, b;
        int distance;
    };

    const Case cases[] = {{"", "", 0},          {"Child", "child", 0},  {"Chair", "Chiar", 1},
                          {"Chair", "Chir", 1}, {"Chair", "Chaiir", 1}, {"Chair", "Chain", 1},
                          {"", "Cat", 3},       {"Sofa", "Lamp", 4}};
    for (const auto& [a, b, distance] : cases) {
        EXPECT_EQ(Text::Distance(a, b), distance) << a << ", " << b;
        EXPECT_EQ(Text::Distance(b, a), distance) << b << ", " << a;
    }
}

TEST(Nearest, SuggestsOnlyWhatResembles) {
    const std::vector<std::string> words{"clip", "Child", "SetParent"};
    // "clip" comes first and is taken with a distance of 2, below the limit of 3; "Child" then
    // wins with 1, for the swapped letters.
    EXPECT_EQ(Text::Nearest(words, "Chlid"), "Child");
    EXPECT_EQ(Text::Nearest(words, "SetPrnt"), "SetParent");
    EXPECT_EQ(Text::Nearest(words, "Material"), "");
    // For two letters the limit is 2, so a word that shares none isn't taken.
    EXPECT_EQ(Text::Nearest(std::vector<std::string>{"hp", "x"}, "id"), "") << "short words";
    EXPECT_EQ(Text::Nearest(std::vector<std::string>(), "clip"), "");
}
