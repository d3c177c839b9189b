/*
 * Counts the edits between two words with a table of which only three rows are kept, comparing
 * byte by byte without regard to case.
 */
#include "engine/text/Nearest.h"
#include <cctype>
#include <numeric>
#include <vector>

namespace Engine::Text {
int Distance(std::string_view a, std::string_view b) {
    const auto isSame = [](unsigned char one, unsigned char other) { return std::tolower(one) == std::tolower(other); };
    // Each row has the distances from one beginning of `a` to all beginnings of `b`.
    std::vector<int> before, last(b.size() + 1), row(b.size() + 1);
    std::iota(last.begin(), last.end(), 0);
    for (std::size_t i = 0; i < a.size(); ++i) {
        row[0] = static_cast<int>(i) + 1;
        for (std::size_t j = 0; j < b.size(); ++j) {
            row[j + 1] = std::min({last[j] + !isSame(a[i], b[j]), last[j + 1] + 1, row[j] + 1});
            // A swap leads back two rows and two columns: "Chiar" for "Chair" costs 1, not 2 for
            // wrong letters. While i is 0, `before` is still empty.
            const bool areSwapped = i > 0 && j > 0 && isSame(a[i], b[j - 1]) && isSame(a[i - 1], b[j]);
            if (areSwapped) row[j + 1] = std::min(row[j + 1], before[j - 1] + 1);
        }
        before = last;
        last = row;
    }
    return last.back();
}
} // namespace Engine::Text
