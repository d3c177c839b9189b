// GoogleTest's headers declare these printers for C++20, but Debian builds its library for an older standard.
#include <gtest/gtest.h>

namespace testing::internal {
void PrintU8StringTo(const std::u8string& text, std::ostream* out) { PrintStringTo({text.begin(), text.end()}, out); }

void PrintTo(const char8_t* text, std::ostream* out) { PrintTo(reinterpret_cast<const char*>(text), out); }
} // namespace testing::internal
