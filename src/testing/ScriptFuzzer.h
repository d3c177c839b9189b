#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace Testing {
// Calls whatever scripts can reach with odd arguments: every constructor, method, field and property of every described
// class, on objects of the running game where there are any. New classes take part by themselves.
//
// Each group of statements runs in a copy of this process, so that all start from the same state and none can spoil the
// next. A statement may fail with a script error, but it must not crash, hang, end the program or use up the memory.
class ScriptFuzzer {
  public:
    struct Finding {
        std::string statements; // Lua that shows it; `object(path)` and `new(class)` are helpers of the fuzzer's
        std::string what;       // how the process ended, and where
    };

    explicit ScriptFuzzer(std::uint32_t seed);

    // Goes through the members in a random order, again and again, for this time.
    std::vector<Finding> Run(double seconds);

  private:
    const std::uint32_t seed;
};
} // namespace Testing
