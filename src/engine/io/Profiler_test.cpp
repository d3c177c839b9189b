/*
 * Switches the profiler's binary log to another file while it runs, then checks the bytes of both
 * files. A switched-off area and a sample added after the end must leave no trace.
 */
#include "engine/io/File.h"
#include "engine/io/Profiler.h"
#include <gtest/gtest.h>

using namespace Engine;

TEST(Profiler, LogChangesItsFileWhileRunning) {
    const std::string log = Path::DataFolder() + "/P";
    Profiler::SetArea(Profiler::Area::Memory, false);
    Profiler::SetArea(Profiler::Area::Gpu, false);
    Profiler::SetLogFile(log + "1");
    Profiler::SetBinaryLog(true);
    EXPECT_FALSE(File::Exists(log + "1.raw"));
    Profiler::SetEnabled(true);
    Profiler::Add(Profiler::Area::Gpu, "left out", 1);
    Profiler::Add(Profiler::Area::Physics, "ab", 0x102);
    Profiler::EndFrame();
    Profiler::SetLogFile(log + "2");
    { Profiler::Sample sample(Profiler::Area::Cpu, "timed"); }
    Profiler::EndFrame();
    EXPECT_EQ(Profiler::LastFrame().at(0).name, "timed");
    Profiler::SetEnabled(false);
    Profiler::Add(Profiler::Area::Physics, "late", 1);

    const Bytes first = File::ReadBytes(log + "1.raw");
    // Four bytes count the samples, 2. Each has its area, the length of its name, the name and
    // eight bytes of value, lowest first: 0x102 gives 2, 1 and six zeros. The value of "frame"
    // isn't known beforehand, so only its size counts.
    const Bytes expected{2, 0, 0, 0, 3, 2, 'a', 'b', 2, 1, 0, 0, 0, 0, 0, 0, 0, 5, 'f', 'r', 'a', 'm', 'e'};
    ASSERT_EQ(first.size(), expected.size() + 8);
    EXPECT_TRUE(std::equal(expected.begin(), expected.end(), first.begin()));
    EXPECT_EQ(File::Length(log + "2.raw"), 4 + 2 * (1 + 1 + 5 + 8));
}
