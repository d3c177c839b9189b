#pragma once
#include <string>
#include <vector>

// What the running test has logged, on any thread. Every test fails when it ends with a logged error or exception that
// it has neither expected nor taken:
//
//     Testing::ExpectError("no table row 7");       // must be logged before the test ends
//     EXPECT_THAT(Testing::TakeErrors(), SizeIs(1)); // or look at what has come so far
namespace Testing {
// Demands at least one error that contains this text, and allows any number of them.
void ExpectError(std::string text);

// Allows errors that contain this text without demanding one, for tests whose input is random.
void AllowError(std::string text);

// Returns the errors and exceptions logged since the last call; they no longer fail the test.
[[nodiscard]] std::vector<std::string> TakeErrors();

// Like TakeErrors, but returns warnings and plain lines as well.
[[nodiscard]] std::vector<std::string> TakeLog();

// Starts and ends the watch over one test. Only the test programs' main calls these.
void BeginLogWatch();
void EndLogWatch();
} // namespace Testing
