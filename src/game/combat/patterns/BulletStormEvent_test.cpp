/*
 * Checks how events are read, written and applied, and how a row's extra arguments are read by
 * position. It works on single events, a pattern that was never started and a bare row, so no
 * manager or clock is needed.
 */
#include "engine/Error.h"
#include "game/combat/patterns/BulletStorm.h"
#include "game/combat/patterns/BulletStormEvent.h"
#include "game/config/records/Skills.h"
#include <gmock/gmock.h>

TEST(BulletStormEvents, AreReadOneByOne) {
    // Each text stands beside what ToString makes of the event; an empty string means that the
    // text is refused. The third case shows that names must match in case: "time" becomes None.
    const std::pair<const char*, const char*> cases[] = {
        {"Time,Greater,2,MoveSpeed,Set,6", "Time,Greater,2,MoveSpeed,Set,6,1,0"},
        {"1,3,0.25,3,0,30,-1,0.5,ignored", "Time,Less,0.25,MoveAngle,None,30,-1,0.5"},
        {"time,Equal,,Speed,Add,1", "None,Equal,0,None,Add,1,1,0"},
        {"Time,Greater,x,MoveSpeed,Set,5", ""},
        {"Time,Greater,1,MoveSpeed,Set,5,1.5", ""},
        {"Time,Greater,1,MoveSpeed,Set", ""},
    };
    std::string all;
    for (const auto& [text, expected] : cases) {
        const auto event = BulletStormEvent::CreatFromStr(text);
        EXPECT_EQ(event ? event->ToString() : "", expected) << text;
        all += std::string(text) + "|";
    }
    // Three of the six texts can be read, and the "|" at the end adds no event.
    EXPECT_THAT(BulletStormEvent::CreatAllEvents(all), testing::SizeIs(3));
}

TEST(BulletStormEvents, ApplyTheirOperators) {
    BulletStorm storm;
    const auto apply = [&](const std::string& result) {
        BulletStormEvent::CreatFromStr("Time,Equal,0," + result).value().DoEvent(storm);
    };

    // Each line builds on the one before: 4, then 8, which None leaves alone.
    apply("MoveSpeed,Set,4");
    apply("MoveSpeed,Mul,2");
    apply("MoveSpeed,None,100");
    EXPECT_EQ(storm.moveSpeed, 8);

    apply("LineBulletSpeed,Add,3");
    EXPECT_EQ(storm.lineBulletSpeed, 3) << "a speed that is not set counts as 0";

    apply("StopSpawnNum,Add,3.9");
    apply("StopSpawnNum,Mul,1.5");
    EXPECT_EQ(storm.stopSpawnNum, 4) << "3 times 1.5, without the fraction";
}

TEST(BulletStormRow, ExtraArgumentsGoByPosition) {
    BulletStormCfg row{.AddArgs = "True|0|0.5|true|1|2|SpawnRota|1|False|3|4|5|ignored"};
    row.ReadAddArgs();
    EXPECT_EQ(row.PosOffset, (Engine::Vec2{3, 4}));
    EXPECT_EQ(row.GenAddArgs(), "True|False|0.5|True|1|2|SpawnRota|True|False|3|4|5");

    // The row is used again on purpose: the values read above must give way to defaults where
    // items are missing.
    row.AddArgs = "False|True";
    row.ReadAddArgs();
    EXPECT_EQ(row.GenAddArgs(), "False|True|0|False|0|0|None|False|False|0|0|0");

    // A number that is missing reads as 0, but one that is no number throws.
    row.AddArgs = "True|True|high";
    EXPECT_THROW(row.ReadAddArgs(), Engine::Error);
}
