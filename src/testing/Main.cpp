// The entry point of every test program.
#include "testing/Log.h"
#include <gmock/gmock.h>

namespace {
class LogWatcher : public testing::EmptyTestEventListener {
    // Comes before the fixture is constructed, and OnTestEnd after it is destroyed, so errors from
    // both are judged too.
    void OnTestStart(const testing::TestInfo&) override { Testing::BeginLogWatch(); }

    void OnTestEnd(const testing::TestInfo&) override { Testing::EndLogWatch(); }
};
} // namespace

int main(int count, char** arguments) {
    testing::InitGoogleMock(&count, arguments);
    // GoogleTest owns the watcher. It sends end events in reverse order, so failures are added
    // here before the printer reports the test.
    testing::UnitTest::GetInstance()->listeners().Append(new LogWatcher);
    return RUN_ALL_TESTS();
}
