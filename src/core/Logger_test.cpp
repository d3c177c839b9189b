/*
 * Checks which entries pass the logger, how their texts are filled in, and how object pools hand
 * out and take back records. The fixture's listener collects what reaches the engine's log, and
 * the tests compare those lines.
 */
#include "core/Logger.h"
#include "core/ObjectPool.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Call.h"
#include "testing/Log.h"
#include <gmock/gmock.h>

using Game::Logger;
using testing::ElementsAre;

class LoggerTest : public testing::Test {
  protected:
    std::vector<std::string> log;
    Engine::Log::Listener listener{
        [this](std::string_view text, std::string_view, Engine::Log::Kind) { log.emplace_back(text); }};

    std::vector<std::string> WriteAll() {
        log.clear();
        Logger::Error("error");
        Logger::Warn("warning");
        Logger::Info("info");
        Logger::Debug("debug");
        Logger::Exception(std::runtime_error("exception"));
        // Keeps the last word. Without a space, find_last_of gives npos, and npos + 1 is 0, so the
        // whole line stays.
        for (std::string& line : log) line = line.substr(line.find_last_of(' ') + 1);
        return std::exchange(log, {});
    }
};

TEST_F(LoggerTest, TheLevelAndThePackageDecideWhatPasses) {
    Testing::ExpectError("error");
    EXPECT_EQ(WriteAll().size(), 5u);
    Logger::SetLevel(3);
    EXPECT_THAT(WriteAll(), ElementsAre("error", "warning", "info"));
    // Below the 1 of Error, so even errors are dropped.
    Logger::SetLevel(-1);
    EXPECT_THAT(WriteAll(), ElementsAre());
    Logger::SetLevel(6);
    EXPECT_EQ(WriteAll().size(), 5u);
    Logger::keepsOnlyErrors = [] { return true; };
    EXPECT_THAT(WriteAll(), ElementsAre("error"));
}

TEST_F(LoggerTest, FormatsAndNeverFails) {
    Testing::ExpectError("{0} {{x}}");
    Logger::Error("{0} {{x}}");
    Logger::Debug("{0} {{x}}");
    // An index without an argument and an unclosed brace stay as written instead of throwing an
    // error.
    Logger::Info("{1} is {0:F1}, {2} {", 2.0f, "it");
    Logger::Info("level {0}", Logger::Level::Debug);
    const Engine::Value arguments[] = {"{0} of {1}", 2, 3};
    // Only two arguments follow the text; defaults fill the other six, and FromScript cuts them
    // off again.
    Invoke(*Engine::TypeOf<Logger>().FindMethod("Warn"), nullptr, arguments);
    EXPECT_THAT(log, ElementsAre("{0} {{x}}", "{0} {x}", "it is 2.0, {2} {", "level Debug", "2 of 3"));
}

struct Record : Online::PObject {
    static inline std::string calls;

    void OnAdd() override { calls += '+'; }

    void OnFree() override { calls += '-'; }
};

struct SpecialRecord : Record {};

TEST_F(LoggerTest, PoolsReuseTheirRecords) {
    Testing::ExpectError("free error.");
    Online::ObjectPool<Record> pool;
    const auto a = pool.Alloc(), b = pool.Alloc(), c = pool.Alloc();
    pool.Free(a);
    pool.Free(b);
    // Of the two free records, the one freed first comes back first.
    EXPECT_EQ(pool.Alloc(), a);
    EXPECT_EQ(Record::calls, "+++--+");

    // Twice would hand it to two takers.
    pool.Free(b);
    // Both calls log an error and change nothing, so b is counted as free once.
    pool.Free(nullptr);
    EXPECT_THAT(log, ElementsAre("free error.", "free error."));
    EXPECT_EQ(pool.GetUnuseCount(), 1);

    // The free b is no SpecialRecord, so a new record is made and b stays for the next Alloc.
    const std::shared_ptr<SpecialRecord> special = pool.AllocByType<SpecialRecord>();
    EXPECT_EQ(pool.Alloc(), b);
    // The records taken last are freed first, giving b, special, a, c. Taking special out of the
    // middle leaves b, a, c.
    pool.FreeAll(); // in use: c, a, special, b
    EXPECT_EQ(pool.AllocByType<SpecialRecord>(), special);
    EXPECT_EQ(pool.Alloc(), b);
    EXPECT_EQ(pool.Alloc(), a);
    EXPECT_EQ(pool.Alloc(), c);
    pool.Destroy();
    EXPECT_EQ(pool.GetUnuseCount(), 0);
}
