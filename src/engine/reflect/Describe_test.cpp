/*
 * Checks what DESCRIBE and DEFINE_ENUM make readable: member names, enumerator names and values,
 * and which classes count as described.
 */
#include "engine/reflect/Describe.h"
#include <gtest/gtest.h>
#include <string>
#include <vector>

namespace {
// Values count on from the last one given: Red is 0, Green 5, Blue 6, and Navy repeats 6.
DEFINE_ENUM(eColour, int, Red, Green = 5, Blue, Navy = Blue)

struct Base {
    int id = 0;
    DESCRIBE(Base, (), id)
};

// It inherits Base's description but has none that names itself, so Described is false for it.
struct Undescribed : Base {};

class Girl : Base {
  public:
    DEFINE_NESTED_ENUM(Mood, std::uint8_t, Calm, Angry = 200)

    void Jump() {}

  private:
    int secret = 0;
    DESCRIBE(Girl, (Base), Jump, secret)
};

struct NameReader {
    std::vector<std::string> names;

    void Member(std::string_view name, auto) { names.emplace_back(name); }
};

TEST(Describe, ListsMembersAndEnumerators) {
    static_assert(Engine::Described<Base> && Engine::Described<Girl> && !Engine::Described<Undescribed>);
    NameReader reader;
    Engine::DescriptionAccess::Read<Girl>(reader);
    EXPECT_EQ(reader.names, (std::vector<std::string>{"Jump", "secret"}));

    auto colours = DescribeEnumerators(static_cast<eColour*>(nullptr));
    ASSERT_EQ(colours.size(), 4u);
    EXPECT_EQ(colours[1].name, "Green");
    EXPECT_EQ(colours[1].value, 5);
    EXPECT_EQ(colours[3].value, 6);
    static_assert(Engine::DescribedEnum<Girl::Mood>);
    EXPECT_EQ(DescribeEnumerators(static_cast<Girl::Mood*>(nullptr))[1].value, 200);
}
} // namespace
