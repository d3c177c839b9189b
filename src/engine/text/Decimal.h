#pragma once
#include <string>
#include <string_view>

// A number as decimal digits, which is how rules round: 0.125 to 0.13, not by its binary value.
namespace Engine::Text {
struct Decimal {
    bool negative = false;
    std::string digits; // 0.digits × 10^point; empty for zero
    int point = 0;

    // Reads "-12.5" and "1.25e+07".
    static Decimal From(std::string_view number);
    void Round(int decimals); // halves away from zero
    // At least so many whole digits; between so many decimals.
    std::string Plain(int whole, int fewest, int most, bool groups = false) const;
};
} // namespace Engine::Text
