/*
 * Checks the helpers for text, time, numbers, random picks and geometry, mostly at the edges of
 * their ranges. Many need only their arguments, but the time tests first set the device clock or
 * server time, and the grouping of digits depends on the language in PackageInfo. These are global
 * and stay set after the test.
 */
#include "engine/time/Time.h"
#include "game/net/ServerStatus.h"
#include "game/package/PackageInfo.h"
#include "game/utils/Utils.h"
#include <climits>
#include <gmock/gmock.h>

using Engine::Vec3;
using Game::Utils;
using testing::ElementsAre;

TEST(Utils, Sizes) {
    // Each limit still belongs to the smaller unit: 1048576 is 1024 * 1024 and stays in KB, and
    // one byte more turns it into M.
    for (auto [bytes, text] :
         {std::pair(1024, "1024"), {1025, "1.00KB"}, {1048576, "1,024.00KB"}, {1048577, "1.000M"}, {-5000, "-5000"}})
        EXPECT_EQ(Utils::GetByteDesc(bytes), text);
    EXPECT_EQ(Utils::GetByteDesc2(1024), "1024B");
}

TEST(Utils, Dates) {
    // Dates are read eight hours ahead of UTC, so midnight on 1 January 2024 is 1704038400. 08:30
    // adds 30600 seconds. Whatever can't be read gives -1.
    for (auto [text, time] : {std::pair("20240101", 1704038400l),
                              {"2024;01;01", 1704038400l},
                              {"20240101083000", 1704069000l},
                              {"2024010", -1l},
                              {"2024;01;", -1l},
                              {"2024-01-01", -1l},
                              {"20241301", -1l},
                              {"2024010124", -1l},
                              {"", -1l},
                              {"-2024010", -1l}})
        EXPECT_EQ(Utils::ParseTime(text), time) << text;
    EXPECT_EQ(Utils::DateTime("yyyy/MM/dd HH:mm", 1704038400), "2024/01/01 00:00");

    EXPECT_EQ(Utils::Timespan(90061, "d h:m:s"), "01 01:01:01");
    // A unit missing from the format flows into the next smaller one: 3725 seconds are 62 minutes
    // and 5 seconds. Without hours, the minutes even take in the days that are shown: 90061 / 60 =
    // 1501.
    EXPECT_EQ(Utils::Timespan(3725, "m:s"), "62:05");
    EXPECT_EQ(Utils::Timespan(90061, "d m"), "01 1501");
    EXPECT_EQ(Utils::Timespan(-5, "m:s"), "00:00");
}

TEST(Utils, TimeLeft) {
    // The clock counts nanoseconds; the extra half second must not disturb the whole seconds
    // below.
    Engine::Time::SetDeviceClock(1'000'000'000'500'000'000);
    Game::ServerStatus::SetTime(9, 2'000'000'000, 5);
    // The zone of 9 hours makes local time run 9 * 3600 = 32400 seconds ahead.
    EXPECT_EQ(Game::ServerStatus::LocalTime() - Game::ServerStatus::Timestamp(), 32400u);
    EXPECT_THAT(Utils::TimePassFormat(2'000'000'090, false), ElementsAre(1, 0, 0, 1, 30));
    EXPECT_THAT(Utils::TimePassFormat(2'000'000'090, true), ElementsAre(3, 1, 0, 1, 30));
    EXPECT_THAT(Utils::TimePassFormat(2'000'000'000, false), ElementsAre(-1, 0, 0, 0, 0));
    // The time lies 100000 seconds back. Less a full day that is 13600 seconds, which gives the 3,
    // 46 and 40 at the end.
    EXPECT_THAT(Utils::TimePassFormat(1'999'900'000, true), ElementsAre(5, 0, 3, 46, 40));
}

TEST(Utils, RangesMayRunOverNewYear) {
    Engine::Time::SetDeviceClock(1'704'542'400'000'000'000); // 6 January
    // The start is later in the year than the end, so the range runs through 31 December. The next
    // one does too, but is over by 2 January.
    EXPECT_TRUE(Utils::IsCurrTimeInRange("12-20-00-00", "01-10-00-00"));
    EXPECT_FALSE(Utils::IsCurrTimeInRange("12-20-00-00", "01-02-00-00"));
    EXPECT_TRUE(Utils::IsCurrTimeInRange("01-02-00-00", "01-10-00-00"));
}

TEST(Utils, Numbers) {
    EXPECT_EQ(Utils::NumberToChinese("2024年"), "二零二四年");
    // Must come before the language is set, as English groups the digits.
    EXPECT_EQ(Utils::FormatString("1000"), "1000");
    Game::PackageInfo::Instance = std::make_shared<Game::PackageInfo>();
    Game::PackageInfo::Instance->langType = Game::LangType::en_US;
    for (auto [plain, grouped] : {std::pair("999", "999"),
                                  {"1000", "1,000"},
                                  {"-123", "-123"},
                                  {"-1234567.8912", "-1,234,567.8912"},
                                  {"12万", "12万"},
                                  {"", ""}})
        EXPECT_EQ(Utils::FormatString(plain), grouped);
    // Both bit positions are included: 16 to 30 are 15 bits, so 0xABCD loses its top bit and
    // becomes 0x2BCD.
    EXPECT_EQ(Utils::LoadBits(0xABCD1234, 16, 30), 0x2BCDu);
    EXPECT_EQ(Utils::SetBits(0, 1, 1, 1), 2u);
    EXPECT_EQ(Utils::SetBits(0xFFFFFFFF, 0, 0, 0), 0xFFFFFFFEu);
    // The value has 17 bits for a range of 16. The surplus bit is dropped, and the lower half
    // keeps its ones.
    EXPECT_EQ(Utils::SetBits(0xFFFFFFFF, 16, 31, 0x10001), 0x1FFFFu);
    EXPECT_THAT(Utils::String2IntArray("3-5"), ElementsAre(3, 5));
    EXPECT_ANY_THROW(Utils::String2IntArray("3--5"));

    std::vector<Utils::ParamNode> parameters{{&Engine::TypeOf<float>()}, {&Engine::TypeOf<std::string>()}, {nullptr}};
    Utils::String2Params("1.5,a", parameters);
    EXPECT_EQ(parameters[0].value, Engine::Value(1.5f));
    EXPECT_EQ(parameters[1].value, Engine::Value("a"));
}

TEST(Utils, Characters) {
    // Here a Chinese character counts as two, so the length is 1 + 1 + 2. GetStrLen counts it as
    // one.
    EXPECT_EQ(Utils::GetStringLength("ab中"), 4);
    EXPECT_EQ(Utils::GetStrLen("ab中"), 3);
    EXPECT_EQ(Utils::ReverseString("ab中"), "中ba");

    std::string head, middle, end;
    auto cut = [&](std::string_view message) {
        return Utils::GetByteArrayFromChatMsg(message, "CardInfo=", head, middle, end);
    };
    // The three digits before the marker give the length from the marker on, in characters and not
    // bytes: 9 for "CardInfo=" and 3 for what follows make 12.
    EXPECT_TRUE(cut("你好012CardInfo=卡bcworld"));
    EXPECT_THAT((std::vector{head, middle, end}), ElementsAre("你好", "012CardInfo=卡bc", "world"));
    // In turn: a length beyond the end, no digits, too few digits, a sign among them, and no
    // marker.
    for (auto message :
         {"hello099CardInfo=abc", "helloabcCardInfo=abc", "12CardInfo=abc", "1-9CardInfo=abc", "hello"}) {
        EXPECT_FALSE(cut(message)) << message;
        EXPECT_EQ(head, "");
    }
}

TEST(Utils, Picks) {
    EXPECT_EQ(Utils::RandomOneResultByWeight({}), -1);
    EXPECT_EQ(Utils::RandomOneResultByWeight({0, 0}), 0);
    EXPECT_GT(Utils::RandomOneResultByWeight({0, INT_MAX, INT_MAX}), 0) << "the sum exceeds an int";
    int picked[3] = {};
    for (int i = 0; i < 3000; ++i) ++picked[Utils::RandomOneResultByWeight({0, 1, 2})];
    EXPECT_EQ(picked[0], 0);
    // A weight of 2 out of 3 should win 2000 of 3000 draws. The spread is about 26, so chance
    // alone hardly ever breaks the limit of 200.
    EXPECT_NEAR(picked[2], 2000, 200);
    std::vector<int> list{1, 2, 3, 4};
    Utils::SetArrayRandom(list);
    EXPECT_THAT(list, testing::UnorderedElementsAre(1, 2, 3, 4));
    // The result follows the order of the first list and holds each value once.
    EXPECT_THAT(Utils::GetIntersect<int>({1, 2, 2, 3, 1}, {2, 1}), ElementsAre(1, 2));
    EXPECT_TRUE(Utils::ArrIsEmptyOrNull({0, 0}));
}

TEST(Utils, Geometry) {
    // Height is left out: only 3 and 4 count, which gives 5.
    EXPECT_EQ(Utils::Distance({}, {3, 10, 4}), 5);
    // Equal points have no direction, so the start comes back instead of a division by zero.
    EXPECT_EQ(Utils::GetPointByDistance({1, 1, 1}, {1, 1, 1}, 5), (Vec3{1, 1, 1}));
    EXPECT_EQ(Utils::GetPointByDistance({}, {0, 0, 2}, 5), (Vec3{0, 0, 5}));
    const Vec3 a{1, 0, 0}, b{2, 0, 0}, c{3, 0, 0}, d{4, 0, 0};
    EXPECT_EQ(Utils::CalBesselLinePosition(0.5f, a, b, c), b);
    EXPECT_EQ(Utils::CalBesselLinePosition(1, a, b, c, d), d);
    EXPECT_EQ(Utils::CalBesselLinePosition(1.5f, a, b, c, d), c);
    EXPECT_EQ(Utils::CalBesselLinePosition(-1, a, b, c, d), a);
}
